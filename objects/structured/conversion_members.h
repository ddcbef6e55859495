// What the methods of eXRCvt and of eXWCvt have in common.
#pragma once

#include "host/symbols/symbols.h"
#include "objects/structured/method_calls.h"

namespace StructMethods {

// ---- Lists of texts ----

inline Value NoTexts() {
    return Value::Adopt<DataType::Strings>({});
}
void AddText(Value& texts, const char* text);

// The names of the conversion properties that have a value; Null for none. They go back to
// FrameMaker.
Value NamesOfProperties(HostConversionPropertyList properties);
template <auto ask>
Value GetPropNameList(uint64_t object) {
    return NamesOfProperties(ask(object));
}

template <class Attribute>
Value NamesOf(const HostList<Attribute>& attributes) {
    Value names = NoTexts();
    for (uint32_t i = 0; i < attributes.count; ++i) AddText(names, attributes.items[i].name);
    return names;
}

// ---- What is asked of one attribute ----

int32_t CountValues(const HostStructAttribute& attribute);
// From 1, which is the first one's when no position is given; Null for none there.
Value GetValueAt(const HostStructAttribute& attribute, std::optional<int32_t> position);
Value GetValues(const HostStructAttribute& attribute);
Value GetFlags(const HostStructAttribute& attribute);
int32_t IsFlagSet(const HostStructAttribute& attribute, int32_t flag);

// The function for a row. `Attribute` finds the one that the script names: it is made of the
// conversion object and the name, and is false when there is none.
template <class Attribute, auto ask>
constexpr auto Of = [](uint64_t object, const char* name, const auto&... more) {
    const Attribute attribute(object, name);
    return attribute ? ResultOf(ask(*attribute, more...)) : Value();
};

}  // namespace StructMethods
