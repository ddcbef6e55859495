// What a machine's scripts work with. Small values stand in a Value itself; the others are cells.
// Texts go with the last value that holds them, all other cells live as long as the machine.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "vm/library/function_table.h"

namespace kyx {

struct Function;
class Machine;

// A name of a script, by its number in the machine's list of names.
using Name = uint32_t;

enum class Type : uint8_t {
    None,  // no value
    Null,
    Undefined,
    Boolean,
    Integer,
    Number,
    String,
    Array,
    Object,
    Class,
    Method,
    Arguments,  // of a native's call, while it lasts
};

struct Text;
struct Array;
struct Object;
struct Class;
struct Method;
struct Value;
using Arguments = std::vector<Value>;

struct Cell {
    virtual ~Cell() = default;
    KyxHandle handle = 0;  // once one was asked for
};

struct Value {
    Type type = Type::None;
    union {
        int64_t integer = 0;
        bool truth;
        double number;
        Text* text;
        Array* array;
        Object* object;
        Class* cls;
        Method* method;
        const Arguments* arguments;
    };

    Value() = default;
    explicit Value(Type plain) : type(plain) {}
    explicit Value(int64_t value) : type(Type::Integer), integer(value) {}
    explicit Value(double value) : type(Type::Number), number(value) {}
    explicit Value(bool value) : type(Type::Boolean), truth(value) {}
    explicit Value(Text* value) : type(Type::String), text(value) { Hold(); }
    explicit Value(Array* value) : type(Type::Array), array(value) {}
    explicit Value(Object* value) : type(Type::Object), object(value) {}
    explicit Value(Class* value) : type(Type::Class), cls(value) {}
    explicit Value(Method* value) : type(Type::Method), method(value) {}
    explicit Value(const Arguments* value) : type(Type::Arguments), arguments(value) {}

    Value(const Value& other) : type(other.type), integer(other.integer) { Hold(); }
    Value(Value&& other) noexcept
        : type(std::exchange(other.type, Type::None)), integer(other.integer) {}
    Value& operator=(Value other) noexcept {
        std::swap(type, other.type);
        std::swap(integer, other.integer);
        return *this;
    }
    ~Value();

    explicit operator bool() const { return type != Type::None; }
    bool IsNumeric() const { return type == Type::Integer || type == Type::Number; }
    double AsNumber() const {
        return type == Type::Integer ? static_cast<double>(integer) : number;
    }
    Cell* AsCell() const;  // null for a small value

  private:
    void Hold() const;
};

// Named values in the order in which they were set. Most objects have a few.
class Fields {
  public:
    Value* Find(Name name) {
        if (!places_) {
            for (auto& field : fields_)
                if (field.first == name) return &field.second;
            return nullptr;
        }
        const auto found = places_->find(name);
        return found == places_->end() ? nullptr : &fields_[found->second].second;
    }
    void Set(Name name, Value value) {
        if (Value* field = Find(name)) {
            *field = value;
            return;
        }
        fields_.emplace_back(name, value);
        if (places_)
            places_->emplace(name, fields_.size() - 1);
        else if (fields_.size() > few)
            MakeIndex();
    }
    const std::vector<std::pair<Name, Value>>& All() const { return fields_; }

  private:
    static constexpr size_t few = 8;
    void MakeIndex() {
        places_ = std::make_unique<std::unordered_map<Name, size_t>>();
        for (size_t i = 0; i < fields_.size(); ++i) places_->emplace(fields_[i].first, i);
    }

    std::vector<std::pair<Name, Value>> fields_;
    std::unique_ptr<std::unordered_map<Name, size_t>> places_;
};

struct Characters {
    explicit Characters(size_t& allLengths) : allLengths(allLengths) {}
    Characters(const Characters&) = delete;
    ~Characters() { allLengths -= text.size(); }

    std::u16string text;
    size_t& allLengths;  // of all characters of the machine
};

// The first ones of its characters. The others belong to texts that were made by adding to this
// one: a script that adds to a text again and again doesn't copy it each time.
struct Text : Cell {
    Text(std::shared_ptr<Characters> characters, size_t length)
        : characters(std::move(characters)), length(length) {}
    std::u16string_view View() const { return {characters->text.data(), length}; }

    const std::shared_ptr<Characters> characters;
    const size_t length;
    uint32_t holders = 0;
};

inline void Value::Hold() const {
    if (type == Type::String) ++text->holders;
}
inline Value::~Value() {
    if (type == Type::String && --text->holders == 0) delete text;
}

struct Array : Cell {
    std::vector<Value> items;
    Class* elementClass = nullptr;
};

struct Object : Cell {
    explicit Object(Class& cls) : cls(&cls) {}
    Class* const cls;
    Fields fields;
    uint64_t nativeData = 0;
};

using BuiltIn = Value (*)(Machine& machine, Value self, const Arguments& arguments);

// A def, a native function or a function of the machine itself.
struct Method : Cell {
    Name name = 0;
    bool isMember = false;  // called when the member is read, and with a value when it is set
    const Function* function = nullptr;
    KyxNative native = nullptr;
    int32_t tag = 0;
    BuiltIn builtIn = nullptr;
};

struct Class : Cell {
    Name name = 0;
    KyxSymbol symbol = 0;
    Class* base = nullptr;
    bool isOfScript = false;
    bool hasPlainValues = false;  // such as Integer: there are no objects of it
    Fields methods;
    Fields members;  // of the class itself: methods, fields and the classes inside
    KyxResolver instanceResolver = nullptr;
    KyxResolver classResolver = nullptr;

    bool IsA(const Class* other) const {
        for (const Class* at = this; at; at = at->base)
            if (at == other) return true;
        return false;
    }
};

inline Cell* Value::AsCell() const {
    switch (type) {
        case Type::String:
            return text;
        case Type::Array:
            return array;
        case Type::Object:
            return object;
        case Type::Class:
            return cls;
        case Type::Method:
            return method;
        default:
            return nullptr;
    }
}

}  // namespace kyx
