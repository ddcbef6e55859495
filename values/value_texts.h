// Pieces that the texts of values and the debugger's views share.
#pragma once

#include <string>

#include "base/format.h"
#include "base/strings.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/called_values.h"
#include "values/engine_services.h"

inline std::string TextOr(const char* text, const char* otherwise = "") {
    return text ? text : otherwise;
}
inline std::string TextOr(const HeapText& text, const char* otherwise = "") {
    return TextOr(text.get(), otherwise);
}
inline std::string PathOr(const std::string& path, const char* otherwise) {
    return path.empty() ? otherwise : path;
}
inline std::string ObjectTypeName(uint32_t object) {
    return TextOr(ObjectTypeNameByCode(HostTypeOf(object)), "Unknown");
}
inline std::string TextItemName(const HostTextItem& item) {
    return TextOr(TextItemNameByCode(item.type), "UNKNOWN");
}
inline const char* PropertyNameByCode(uint32_t code) {
    const HostPropertyRow* property = code ? FindPropertyByCode(code) : nullptr;
    return property ? property->name : nullptr;
}

// Without the brackets around them.
std::string TabText(const HostTab& tab);
std::string PointText(const HostPoint& point);
std::string ScriptVarText(const ScriptVarValue& script);
// `object` stands before a method of a script object.
std::string SubVarText(const SubVarValue& sub, const char* object);
