// Names and numbers that the script classes translate, beside those of host/symbols.
#pragma once

#include <cstdint>
#include <string>

#include "base/code_names.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"

namespace KyxFm {

// ---- Names by code: "Unknown" without one ----

const char* VmStatusName(int32_t status);
const char* TabTypeName(int32_t type);
const char* AttributeTypeName(int32_t type);
const char* ValidityFlagsName(int32_t flags);
const char* TextItemTypeName(int32_t type);
const char* CharPropsFlagNameAt(int32_t index);

// ---- Codes by name: 0 and not found without one ----

// A property of any type of object, with the type of its value.
struct TypedPropertyCode {
    uint32_t type;
    HostProperty property;

    static TypedPropertyCode Of(int32_t packed) {
        return {static_cast<uint32_t>(packed) >> 16, static_cast<uint32_t>(packed) & 0xFFFF};
    }
};
int32_t PropertyCodeByName(const std::string& name, bool& found);
int32_t ExtraVConstantByName(const char* name, uint32_t* found);
// How long the unit is; 0 for an unknown one.
HostMetric UnitFactorByName(const std::string& name);

// A parameter of one of the operations of property_list.h.
const HostPropertyRow* ScriptParamRow(int32_t kind, const char* name);

// The host's description of a filter, by the four characters of its format; empty without one.
std::string ImportFilterByFormat(const std::string& format);
std::string ExportFilterByFormat(const std::string& format);

}  // namespace KyxFm
