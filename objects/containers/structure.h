// EStructure: a record whose members scripts add, read, assign and remove by name. And Args, which
// shows a running procedure its own parameters.
#pragma once

#include "core/data_space.h"
#include "objects/model/object_manager.h"
#include "objects/model/object_members.h"

class StructZymObject : public ObjectWithMembers<StructZymObject> {
  public:
    StructZymObject();
    // Each initial value becomes a member of that name.
    int32_t SetUp(THRSTR* run, NamedArgList* list);

    int32_t GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) override;
    int32_t SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) override;
    // The names of the members, made for the caller.
    const char* const* GetPropertyNameList(int32_t listKind, uint32_t* callerFrees) override;
    void MarkChildren() override { MarkVarValues(&members); }
    int32_t FreeContents() override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods();

    // Assigns to the member of that name, or appends it.
    int32_t SetMember(THRSTR* run, const char* memberName, DataPacket* value);
    int32_t RemoveMemberByName(THRSTR* run, const char* memberName);

    EVarList members;

  protected:
    int32_t GetOtherMember(THRSTR* run, const char* memberName, DataPacket* result) override;
    int32_t SetOtherMember(THRSTR* run, const char* memberName, DataPacket* value) override;

  private:
    int32_t GetNames(THRSTR* run, DataPacket* result);
    int32_t GetCount(THRSTR* run, DataPacket* result);
    int32_t AddMember(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t AddMemberWithName(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t GetMemberWithName(THRSTR* run, NamedArgList* arguments, DataPacket* result);
    int32_t RemoveMember(THRSTR* run, NamedArgList* arguments, DataPacket* result);
};

// Belongs to the parameter list that it shows.
class ArgListZymObject : public ObjectWithMembers<ArgListZymObject> {
  public:
    explicit ArgListZymObject(ZymParmDataSpace* parameters);

    int32_t GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) override;
    int32_t SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) override;
    static std::span<const Property> Properties();
    static std::span<const Method> Methods() { return {}; }

    ZymParmDataSpace* parameters;

  private:
    int32_t GetTypeName(THRSTR* run, DataPacket* result);
    int32_t GetCount(THRSTR* run, DataPacket* result);
};

using StructObjectFactory = NewObjectFactory<StructZymObject>;
