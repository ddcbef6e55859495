// The value slot: variables and the numbers of a run are slots. It converts what is assigned to its
// declared type, and refuses assignment when it is constant.
#pragma once

#include "base/link.h"
#include "values/value.h"

struct THRSTR;

class EVarData {
  public:
    // Bits of `flags`.
    static constexpr uint8_t Constant = 1;
    static constexpr uint8_t BeingDescribed = 2;
    // The value is a reference to the caller's variable; what is assigned goes there.
    static constexpr uint8_t ByReference = 4;
    static constexpr uint8_t Named = 8;  // it is an EVar

    EVarData() = default;
    explicit EVarData(Value value) : value_(std::move(value)) {}
    EVarData(const EVarData& source)
        : value_(source.value_),
          declaredType(source.declaredType),
          flags(source.flags & (Constant | Named)) {}
    EVarData& operator=(const EVarData&) = delete;

    int32_t SetData(THRSTR* run, Value value) {
        const bool takesAll = !(flags & (Constant | ByReference));
        if (!takesAll || (declaredType && !value.Is(declaredType)))
            return ConvertAndSet(run, std::move(value));
        value_ = std::move(value);
        return 0;
    }
    // A value that refers to a script object which is gone becomes Null.
    const Value& GetData() {
        if (value_.Type() >= DataType::ZymObject) DropDeadObject();
        return value_;
    }
    // The short ways for a slot that holds a whole number; false for any other.
    bool ReadInteger(int32_t* number) const {
        *number = value_.AsInteger();
        return value_.Is(DataType::Integer);
    }
    bool ReplaceInteger(const Value& number) {
        if (!value_.Is(DataType::Integer) || flags & (Constant | ByReference)) return false;
        value_.SetInteger(number);
        return true;
    }
    bool IsNumber() const { return value_.Is(DataType::Integer) || value_.Is(DataType::Real); }
    Value TakeData() { return std::move(value_); }
    // The value itself, for a change where it stands, when it may be one of that type. Null for a
    // slot that wants to see every assignment.
    Value* ForChange(uint32_t type) {
        const bool takesAll = !(flags & (Constant | ByReference));
        return takesAll && (!declaredType || declaredType == type) ? &value_ : nullptr;
    }
    // The same for a change of what stands in it: a constant list stays that list.
    Value* ForChangeInside() {
        GetData();
        return flags & ByReference ? nullptr : &value_;
    }
    // It stays for another use, as new as if it had gone: who referred to it reads Null.
    void Renew() {
        links_.EmptyLinks();
        value_ = Value();
        declaredType = 0;
        flags &= Named;
    }
    std::string Describe();
    void MarkData() const { value_.Mark(); }
    LinkRecord* HoldLink() { return links_.HoldLink(this); }

  private:
    int32_t ConvertAndSet(THRSTR* run, Value value);
    void DropDeadObject();

    Value value_;
    LinkTarget<EVarData> links_;

  public:
    uint16_t declaredType = 0;
    uint8_t flags = 0;
};
