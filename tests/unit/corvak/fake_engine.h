// The engine as the extension library sees it, small: cells, handles and the three tables. Tests
// use the library's objects through the same exports as the engine, but as plainly as a script:
//
//     Object date = New("EDATETIME", {{"VALUE", "20240229"}});
//     EXPECT_EQ(date["YEAR"], 2024);
//     EXPECT_EQ(date.Call("ADD", {{"VALUE", "0001000000"}}), "20240301000000");
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <iosfwd>
#include <string>
#include <utility>
#include <variant>
#include <vector>

#include "include/zym_extension.h"

class Object;

// A routine of a script. It gets the variables of the event.
struct Routine {
    std::string name;
    bool operator==(const Routine&) const = default;
};

// A value of a script. `std::monostate` is Null; `Nothing` stands where no value was set.
struct Nothing {
    bool operator==(const Nothing&) const = default;
};
using Numbers = std::vector<int32_t>;
using Texts = std::vector<std::string>;
class Thing
    : public std::variant<std::monostate, Nothing, int32_t, double, std::string, Texts, Numbers,
                          std::vector<uint32_t>, uint64_t, ZymObjectInterface*, Routine> {
  public:
    using variant::variant;
    Thing(const char* text) : variant(std::string(text)) {}
    Thing(const Object& object);
    template <class Content>
    const Content& As() const {
        return std::get<Content>(*this);
    }
    friend bool operator==(const Thing& a, const Thing& b) {
        return static_cast<const variant&>(a) == static_cast<const variant&>(b);
    }
};
std::ostream& operator<<(std::ostream& out, const Thing& thing);

using NamedThings = std::vector<std::pair<std::string, Thing>>;

// A script's variable that holds an object of the library. It keeps the object.
class Object {
  public:
    explicit Object(ZymObjectInterface* handle = nullptr);
    Object(const Thing& thing);
    Object(const Object& other) : Object(other.handle_) {}
    Object& operator=(Object other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Object();

    ZymObjectInterface* Handle() const { return handle_; }
    bool IsLive() const;
    // Each keeps its status in `lastStatus`.
    Thing operator[](const char* property) const;
    Thing operator[](const Thing& index) const;
    int32_t Set(const char* property, const Thing& value) const;
    Thing Call(const char* method, const NamedThings& arguments = {}) const;
    Thing Default() const;
    Thing ToText(int32_t type = 3) const;
    Texts PropertyNames(int32_t kind = 0) const;
    void Delete() const;

  private:
    ZymObjectInterface* handle_;
};
inline int32_t lastStatus;

Object New(const char* type, const NamedThings& values = {});
// The object that a type's bare name stands for.
Object GetDefaultObject(const char* type);

// Every test begins with a library that was just loaded, and ends without values or objects.
class CorvakTest : public testing::Test {
  protected:
    CorvakTest();
    ~CorvakTest() override;

    // As the engine does now and then: objects that nobody reaches go.
    static void CollectGarbage();
    // What a call left behind that ended early. The engine does that after every call.
    static void DropLooseValues();
};

struct FakeEngine {
    uint32_t encoding = 3;  // of scripts: 3 the Windows code page, 16 UTF-8
    std::string printed;
    // What routines do.
    std::function<int32_t(const Routine&, const NamedThings& variables)> onCall;
    THRSTR* lastRun = nullptr;  // of the last event
};
inline FakeEngine fakeEngine;
