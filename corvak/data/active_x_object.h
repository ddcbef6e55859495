// `EACTIVEXOBJECT`: drives another program's objects through COM automation, by the names of their
// properties and methods.
//
// What COM says of a failure stands in the object (ErrorCode, ErrorMsg).
#pragma once

#include "base/windows_api.h"

#include <oaidl.h>

#include "corvak/iface/com_reference.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class EActiveXObject : public ExtObject {
  public:
    explicit EActiveXObject(ComReference<IDispatch> server = {});

    int32_t Create(Arguments values) override;
    const Members& GetMembers() const override { return members; }
    std::string Text() const override;
    int32_t Run(std::string_view method, Arguments arguments, Result& result) override;
    int32_t GetProperty(std::string_view name, Result& result) override;
    int32_t SetProperty(std::string_view name, const Value& value) override;
    int32_t GetByIndex(const Value& index, Result& result) override;
    int32_t SetByIndex(const Value& index, const Value& value) override;
    int32_t CopyFrom(Result&) override { return 0; }

    IDispatch* Server() const { return server_.Get(); }

  private:
    // ---- For scripts that name a member by its number, or one that a property hides ----
    int32_t ZymGetProperty(Arguments arguments, Result& result);
    int32_t ZymGetPropertyByIndex(Arguments arguments, Result& result);
    int32_t ZymSetProperty(Arguments arguments);
    int32_t ZymSetPropertyByIndex(Arguments arguments);
    int32_t ZymRunMethod(Arguments arguments, Result& result);
    int32_t ZymGetIdFromName(Arguments arguments, Result& result);

    void KeepError(HRESULT status);
    void Connect(const std::string& program);
    DISPID FindMember(std::string_view name) const;  // DISPID_UNKNOWN, -1, without one
    DISPID MemberOf(const Value& identifier);
    int32_t CallMethod(DISPID member, Arguments arguments, Result& result);
    int32_t PutProperty(DISPID member, std::initializer_list<Value> indexAndValue);
    int32_t GetServerProperty(DISPID member, const Value* index, Result& result);
    int32_t SetResult(const VARIANT& value, Result& result);

    static const Method methods[];
    static const Members members;

    ComReference<IDispatch> server_;
    std::string programId_;
    std::string classId_;
};

}  // namespace corvak
