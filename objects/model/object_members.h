// The members that a class of script objects shows to scripts: one row a property, one a method.
//
//     const ObjectProperty<ESystemObject> ESystemObject::properties[] = {
//         {"ObjectName", &ESystemObject::GetObjectName},
//         {"Locale", &ESystemObject::GetLocale, &ESystemObject::SetLocale},
//     };
//
// A property without a setter is read only. A method that is read like a property gives a value
// that can be called later. What is neither goes to `GetOtherMember` and `SetOtherMember`.
//
// A class whose `shownProperties` list names, up to a null, has those shown in the debugger.
#pragma once

#include <span>

#include "core/code_names.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/typed_values.h"

template <class Object>
struct ObjectProperty {
    const char* name;
    int32_t (Object::*get)(THRSTR* run, DataPacket* result);
    int32_t (Object::*set)(THRSTR* run, DataPacket* value) = nullptr;
};

template <class Object>
struct ObjectMethod {
    const char* name;
    int32_t (Object::*call)(THRSTR* run, NamedArgList* arguments, DataPacket* result);
};

// The first row of that name, ignoring case.
template <class Row>
const Row* FindMember(std::span<const Row> rows, const char* name) {
    for (const Row& row : rows)
        if (name && StrEqualNoCase(row.name, name)) return &row;
    TellKnownNames(name, rows);
    return nullptr;
}

// `Object` declares the functions `Properties()` and `Methods()`, which answer its rows.
template <class Object, class Base = ZymObjectInterface>
class ObjectWithMembers : public Base {
  public:
    using Property = ObjectProperty<Object>;
    using Method = ObjectMethod<Object>;
    using Base::Base;

    int32_t RunMethod(THRSTR* run, const char* method, NamedArgList* arguments,
                      DataPacket* result) override {
        const Method* row = FindMember(std::span<const Method>(Object::Methods()), method);
        return row ? (Self()->*row->call)(run, arguments, result) : Status::MissingSubroutine;
    }
    int32_t GetValueByProperty(THRSTR* run, DataPacket* name, DataPacket* result) override {
        if (!name->IsType(DataType::VarName)) return Status::InvalidProperty;
        const char* text = name->packet->value.text;
        if (const Property* row = FindProperty(text)) return (Self()->*row->get)(run, result);
        if (FindMember(std::span<const Method>(Object::Methods()), text))
            return result->SetSubVar(run, this, text);
        return GetOtherMember(run, text, result);
    }
    int32_t SetValueByProperty(THRSTR* run, DataPacket* name, DataPacket* value) override {
        if (!name->IsType(DataType::VarName)) return Status::InvalidProperty;
        const char* text = name->packet->value.text;
        const Property* row = FindProperty(text);
        if (!row) return SetOtherMember(run, text, value);
        return row->set ? (Self()->*row->set)(run, value) : Status::ReadOnly;
    }
    const char* const* GetPropertyNameList(int32_t listKind, uint32_t* callerFrees) override {
        *callerFrees = 0;
        if constexpr (requires { Object::shownProperties; })
            if (listKind == 0) return Object::shownProperties;
        return nullptr;
    }

  protected:
    virtual int32_t GetOtherMember(THRSTR*, const char*, DataPacket*) {
        return Status::InvalidProperty;
    }
    virtual int32_t SetOtherMember(THRSTR*, const char*, DataPacket*) {
        return Status::InvalidProperty;
    }
    int32_t GetObjectName(THRSTR* run, DataPacket* result) {
        return result->SetString(run, this->name);
    }

  private:
    Object* Self() { return static_cast<Object*>(this); }
    static const Property* FindProperty(const char* name) {
        return FindMember(std::span<const Property>(Object::Properties()), name);
    }
};
