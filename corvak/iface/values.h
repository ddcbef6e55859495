// Values of scripts, as the library's objects meet them: `Value` reads one that was passed in,
// `Result` gives one back, `EVarData` keeps one.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>
#include <vector>

#include "corvak/iface/callbacks.h"

namespace corvak {

class ExtObject;

// A value that the engine passed in. Reading converts it where that is possible.
//
//     std::string name;
//     if (const int32_t status = value.Get(name)) return status;
//
// `Get` answers 0, or a negative code and leaves the target as it was.
class Value {
  public:
    Value() = default;
    explicit Value(DPKTSTR* cell) : cell_(cell) {}

    uint32_t Type() const { return cell_ ? cell_->typeCode : 0; }
    bool Is(uint32_t type) const { return Type() == type; }
    bool IsNull() const { return !cell_ || Is(extension::ZymTypeNull); }
    bool IsGiven() const;  // neither Null nor an empty text
    DPKTSTR* Cell() const { return cell_; }

    int32_t Get(int32_t& number) const;
    int32_t Get(bool& flag) const;  // from any number
    int32_t Get(double& number) const;
    int32_t Get(std::string& text) const;
    int32_t Get(std::vector<std::string>& texts) const;
    int32_t Get(std::vector<int32_t>& numbers) const;
    int32_t Get(uint64_t& handle) const;  // of Handle values only
    int32_t Get(Value& value) const;      // the value itself

    // The library's object that the value refers to, or null. `Get` wants an object of that class:
    //     EPanel* panel = value.Object<EPanel>();
    ExtObject* Object() const;
    template <class Class>
    Class* Object() const {
        return dynamic_cast<Class*>(Object());
    }

  private:
    template <class Target, class Reader>
    int32_t Read(uint32_t type, Target& target, Reader reader) const;

    DPKTSTR* cell_ = nullptr;
};

// A place for one value, in an object of the library: event handlers, user data, a field's value.
// The object marks it in `MarkChildren`.
class EVarData : private extension::EVarData {
  public:
    EVarData() : extension::EVarData{} {}
    EVarData(const EVarData&) = delete;
    EVarData& operator=(const EVarData&) = delete;
    ~EVarData();

    // The slot keeps a copy. Without a value it becomes empty.
    int32_t SetData(const Value& value);
    // The slot takes the cell over. It must be nobody else's.
    void TakeData(DPKTSTR* cell);
    // A new value in the same cell.
    void SetNull();
    void Set(int32_t number);
    void Set(double number);
    void Set(const std::string& text);
    void Set(const std::vector<uint32_t>& numbers);

    // The cell itself; null for an empty slot. Null is also what stands in place of a dead object.
    DPKTSTR* GetData() const;
    // The cell leaves the slot and is the caller's.
    DPKTSTR* DetachData();
    void MarkData() const { MarkHostValue(data); }

  private:
    friend class Result;
    template <class Entry, class... Arguments>
    void Store(Entry entry, Arguments... arguments);
};

// Where a property, a method or a conversion puts its value. What is not set stays as it was.
class Result {
  public:
    explicit Result(extension::DataPacket* holder) : holder_(holder) {}

    int32_t SetNull();
    int32_t Set(int32_t number);
    int32_t Set(bool flag) { return Set(static_cast<int32_t>(flag)); }
    int32_t Set(double number);
    int32_t Set(const std::string& text) { return Set(text.c_str()); }
    int32_t Set(const char* text);
    int32_t Set(const std::vector<std::string>& texts);
    int32_t Set(const std::vector<int32_t>& numbers);
    int32_t Set(const ExtObject* object);  // Null without one
    // The value in the slot, which stays the slot's; Null from an empty one.
    int32_t Set(const EVarData& slot);
    int32_t SetHandle(uint64_t handle);
    // The slot's value, for what scripts do with a part of it.
    int32_t SetReference(EVarData& slot);
    // A method, as a value that can be called later.
    int32_t SetMethod(const ExtObject& object, const std::string& name);
    // A cell that nobody else has.
    void Take(DPKTSTR* cell) {
        if (holder_) holder_->packet = cell;
    }

  private:
    template <class Entry, class... Arguments>
    int32_t Build(Entry entry, Arguments... arguments);

    extension::DataPacket* holder_;
};

// For numbers that may be too large for an Integer, or no whole ones: they are Reals then.
template <class Place>
auto SetNumber(Place& place, double number) {
    const bool isInteger =
        number >= INT32_MIN && number <= INT32_MAX && number == std::trunc(number);
    return isInteger ? place.Set(static_cast<int32_t>(number)) : place.Set(number);
}

}  // namespace corvak
