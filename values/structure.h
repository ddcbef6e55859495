// EStructure: a record whose members scripts add, read, assign and remove by name. And Args, which
// shows a running procedure its own parameters.
#pragma once

#include "values/data_space.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

class StructZymObject : public ZymObjectInterface {
  public:
    StructZymObject();
    // Each initial value becomes a member of that name.
    int32_t SetUp(THRSTR* run, Arguments arguments);

    const ObjectMembers& Members() const override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    // What is no property of the object itself is a member of the structure.
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    Value* FindPlace(const Value* key, bool isIndex) override;
    std::vector<std::string> GetPropertyNameList(int32_t listKind) override;
    void MarkChildren() override { members.MarkValues(); }
    int32_t FreeContents() override;

    EVarList members;

  private:
    Result GetNames(THRSTR* run);
    Result GetCount(THRSTR* run);
    Result AddMember(THRSTR* run, Arguments arguments);
    Result AddMemberWithName(THRSTR* run, Arguments arguments);
    Result GetMemberWithName(THRSTR* run, Arguments arguments);
    Result RemoveMember(THRSTR* run, Arguments arguments);
};

// Belongs to the parameter list that it shows.
class ArgListZymObject : public ZymObjectInterface {
  public:
    explicit ArgListZymObject(ZymParmDataSpace* parameters)
        : ZymObjectInterface("", false), parameters(parameters) {}

    const ObjectMembers& Members() const override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;

    ZymParmDataSpace* parameters;

  private:
    Result GetTypeName(THRSTR* run);
    Result GetCount(THRSTR* run);
};

using StructObjectFactory = NewObjectFactory<StructZymObject>;
