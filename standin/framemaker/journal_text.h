// Arguments and results as the journal writes them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

#include "host/symbols/symbols.h"
#include "hostkit/calls.h"

namespace framemaker {

// What a parameter means, read from its declaration in hostkit/call_rows.inc.
enum class Meaning { Plain, Document, Object, Property, ObjectType };

// Goes by the type at the beginning and, for an id, the parameter's name at the end. "HostId
// document" is a Document, "HostId id" an Object and "uint32_t flags" Plain. The names are
// compared with the space before them, so that only a whole name fits; a new name for a document
// parameter has to be added here to count as one.
constexpr Meaning MeaningOf(std::string_view declaration) {
    auto named = [&](std::string_view name) { return declaration.ends_with(name); };
    if (declaration.starts_with("HostProperty")) return Meaning::Property;
    if (declaration.starts_with("HostObjectType")) return Meaning::ObjectType;
    if (!declaration.starts_with("HostId")) return Meaning::Plain;
    if (named(" document") || named(" book") || named(" target") || named(" source") ||
        named(" older") || named(" newer") || named(" sourceDocument"))
        return Meaning::Document;
    return Meaning::Object;
}

// Drops one declaration up to its ", " for each step of `index`, then takes what is left up to the
// next one. In "HostId document, uint32_t flags" index 1 leaves "uint32_t flags". `index` must be
// below the number of declarations; the last has no ", " after it, and the whole rest is taken.
constexpr Meaning MeaningOfParameter(std::string_view declarations, size_t index) {
    while (index-- > 0) declarations.remove_prefix(declarations.find(", ") + 2);
    return MeaningOf(declarations.substr(0, declarations.find(", ")));
}

// The parameter lists of the host's file operations name other things than lists of properties do:
// the ScriptParamKind of a call's lists, or 0.
constexpr int32_t ParametersOf(std::string_view call) {
    struct Row {
        std::string_view call;
        int32_t kind;
    };
    constexpr Row rows[] = {{"Open", ScriptParamKind::Open},
                            {"Save", ScriptParamKind::Save},
                            {"Import", ScriptParamKind::Import},
                            {"Export", ScriptParamKind::Export},
                            {"UpdateBook", ScriptParamKind::UpdateBook},
                            {"NewXmlDocument", ScriptParamKind::NewXmlDocument},
                            {"ApplyBookConditionalSettings", ScriptParamKind::ConditionalSettings},
                            {"ApplyBookBuildExpressions", ScriptParamKind::Expressions}};
    // The name must match in full, as it stands in the rows of calls.
    for (const Row& row : rows)
        if (row.call == call) return row.kind;
    return 0;
}

void WriteParameters(std::string& line, const HostPropValList& list, int32_t kind);
// For numbers that can't be ids or codes; the next overload takes a meaning for those that can.
void WriteNumber(std::string& line, int64_t value);
void WriteNumber(std::string& line, uint32_t value, Meaning meaning);
void WriteText(std::string& line, const char* text);

// A struct that is to be written as an argument needs an overload here, ahead of the templates
// that call it.
void WriteValue(std::string& line, const HostPoint& value);
void WriteValue(std::string& line, const HostTab& value);
void WriteValue(std::string& line, const HostTextLocation& value);
void WriteValue(std::string& line, const HostTextRange& value);
void WriteValue(std::string& line, const HostElementLocation& value);
void WriteValue(std::string& line, const HostElementRange& value);
void WriteValue(std::string& line, const HostTextItem& value);
void WriteValue(std::string& line, const HostElementCatalogEntry& value);
void WriteValue(std::string& line, const HostAttribute& value);
void WriteValue(std::string& line, const HostAttributeEx& value);
void WriteValue(std::string& line, const HostAttributeDef& value);
void WriteValue(std::string& line, const HostTypedValue& value);
void WriteValue(std::string& line, const HostPropVal& value);
void WriteValue(std::string& line, const HostPageLayout& value);
void WriteValue(std::string& line, const HostComparison& value);

// Declared ahead because lists and their items call each other. The default meaning stands here
// and may not be repeated at the definition.
template <class Value>
void WriteArgument(std::string& line, const Value& value, Meaning meaning = Meaning::Plain);

template <class Item>
void WriteValue(std::string& line, const HostList<Item>& list) {
    line += '{';
    for (uint32_t i = 0; i < list.count; ++i) {
        if (i) line += ", ";
        // Items get no meaning, so a list of uint32_t is written as plain numbers even if they are
        // ids. An empty list gives "{}".
        WriteArgument(line, list.items[i]);
    }
    line += '}';
}

template <class Value>
void WriteArgument(std::string& line, const Value& value, Meaning meaning) {
    // The types are compared exactly, and uint32_t must come before the other integers to keep its
    // meaning. Those are widened to int64_t, which also writes a byte as a number and not as a
    // character. Of a void* only "block" or "null" is told, as an address would differ from run to
    // run.
    if constexpr (std::is_same_v<Value, const char*> || std::is_same_v<Value, char*>)
        WriteText(line, value);
    else if constexpr (std::is_same_v<Value, void*>)
        line += value ? "block" : "null";
    else if constexpr (std::is_same_v<Value, uint32_t>)
        WriteNumber(line, value, meaning);
    else if constexpr (std::is_integral_v<Value>)
        WriteNumber(line, int64_t{value});
    else
        WriteValue(line, value);
}

}  // namespace framemaker
