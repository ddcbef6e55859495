/*
 * Writes the arguments and results of calls as short text added to the end of a journal line.
 * Simple values end in WriteNumber, WriteText or WriteId; structs have WriteValue overloads that
 * put their fields together from these, and lists and records go through WriteArgument, which
 * chooses by the C++ type. A plain number and an id have the same type there, so a struct that
 * holds ids writes them with WriteId itself.
 */
#include "standin/framemaker/journal_text.h"

#include <vector>

#include "host/symbols/numbers.h"
#include "standin/framemaker/ids.h"

namespace framemaker {

namespace {
// "{a, b, c}" of any mixture of values.
template <class... Values>
void WriteRecord(std::string& line, const Values&... values) {
    // The brace serves as the first separator: 1 and 2 become "{1, 2}". At least one value is
    // needed, or the opening brace is missing.
    const char* separator = "{";
    ((line += separator, WriteArgument(line, values), separator = ", "), ...);
    line += '}';
}

void WriteId(std::string& line, HostId id) {
    line += IdText(id);
}

// Looking a code up in the tables takes too long for every call of a script.
std::vector<const char*> NamesOfProperties() {
    // Indexed by code, with null where no property has that code. A code listed under several
    // types keeps the name that comes last.
    std::vector<const char*> names;
    for (const HostObjectTypeRow& type : HostObjectTypeIndex)
        for (uint32_t i = 0; i < type.rowCount; ++i) {
            size_t code = type.properties[i].code;
            if (code >= names.size()) names.resize(code + 1);
            names[code] = type.properties[i].name;
        }
    return names;
}

void WriteProperty(std::string& line, uint32_t code) {
    // Built at the first call and kept. A code beyond the end or in a gap is written as its
    // number.
    static const std::vector<const char*> names = NamesOfProperties();
    if (code < names.size() && names[code])
        line += names[code];
    else
        line += std::to_string(code);
}
}  // namespace

void WriteNumber(std::string& line, int64_t value) {
    line += std::to_string(value);
}

// The meaning picks the form: the same value may come out as "Pgf 3", as a property's name, as a
// type's name or as a bare number.
void WriteNumber(std::string& line, uint32_t value, Meaning meaning) {
    switch (meaning) {
        case Meaning::Document:
        case Meaning::Object:
            return WriteId(line, value);
        case Meaning::Property:
            return WriteProperty(line, value);
        case Meaning::ObjectType:
            line += TypeText(value);
            return;
        case Meaning::Plain:
            line += std::to_string(value);
    }
}

// Null and empty text stay apart: null without quotes, and "" with them. A newline becomes a
// backslash and n, since it would otherwise break the journal's line in two; other characters go
// in unchanged.
void WriteText(std::string& line, const char* text) {
    if (!text) {
        line += "null";
        return;
    }
    line += '"';
    for (; *text; ++text) {
        if (*text == '\n')
            line += "\\n";
        else
            line += *text;
    }
    line += '"';
}

void WriteValue(std::string& line, const HostPoint& value) {
    WriteRecord(line, value.x, value.y);
}
void WriteValue(std::string& line, const HostTab& value) {
    WriteRecord(line, value.position, value.alignment, value.leader, value.decimal);
}
void WriteValue(std::string& line, const HostTextLocation& value) {
    WriteId(line, value.object);
    line += '@';
    WriteNumber(line, value.offset);
}
void WriteValue(std::string& line, const HostTextRange& value) {
    WriteValue(line, value.begin);
    line += "..";
    WriteValue(line, value.end);
}
// Parent, child and offset, such as "0/0@0" when nothing is set: an id of 0 is written as "0".
void WriteValue(std::string& line, const HostElementLocation& value) {
    WriteId(line, value.parent);
    line += '/';
    WriteId(line, value.child);
    line += '@';
    WriteNumber(line, value.offset);
}
void WriteValue(std::string& line, const HostElementRange& value) {
    WriteValue(line, value.begin);
    line += "..";
    WriteValue(line, value.end);
}
// The type says which member holds the value: the text for a String, and for the other types the
// object's id.
void WriteValue(std::string& line, const HostTextItem& value) {
    WriteNumber(line, value.offset);
    line += ':';
    if (value.type == TextItemType::String)
        WriteText(line, value.text);
    else
        WriteId(line, value.object);
}
void WriteValue(std::string& line, const HostElementCatalogEntry& value) {
    WriteId(line, value.object);
    line += ':';
    WriteNumber(line, value.flags);
}
// The fields go through WriteArgument, so the name comes out in quotes, a list in braces and flags
// as a number.
void WriteValue(std::string& line, const HostAttribute& value) {
    WriteRecord(line, value.name, value.values, value.flags, value.allowed);
}
void WriteValue(std::string& line, const HostAttributeEx& value) {
    WriteRecord(line, value.name, value.values, value.originalValues, value.flags, value.allowed,
                value.overrideKind);
}
void WriteValue(std::string& line, const HostAttributeDef& value) {
    WriteRecord(line, value.name, value.required, value.flags, value.type, value.choices,
                value.defaults, value.rangeMinimum, value.rangeMaximum);
}

// `type` tells which member counts, and the others must not be read. Metrics are written as the
// raw integers they are stored as, without a unit.
void WriteValue(std::string& line, const HostTypedValue& value) {
    switch (value.type) {
        case DataType::Integer:
        case DataType::Metric:
            return WriteNumber(line, value.integer);
        case DataType::String:
            return WriteText(line, value.text);
        case DataType::Id:
            return WriteId(line, value.object);
        case DataType::Metrics:
            return WriteValue(line, value.metrics);
        case DataType::Strings:
            return WriteValue(line, value.strings);
        case DataType::Points:
            return WriteValue(line, value.points);
        case DataType::Tabs:
            return WriteValue(line, value.tabs);
        case DataType::TextLoc:
            return WriteValue(line, value.location);
        case DataType::TextRange:
            return WriteValue(line, value.range);
        case DataType::ElementCatalog:
            return WriteValue(line, value.elementCatalog);
        case DataType::Ints:
            return WriteValue(line, value.ints);
        case DataType::UBytes:
            return WriteValue(line, value.bytes);
        case DataType::UInts:
            return WriteValue(line, value.uints);
        case DataType::AttributeDefs:
            return WriteValue(line, value.attributeDefs);
        case DataType::Attributes:
            return WriteValue(line, value.attributes);
        case DataType::ElementRange:
            // Held by pointer, unlike the text range above, so null is possible and is written as
            // "null".
            return value.elementRange ? WriteValue(line, *value.elementRange)
                                      : WriteText(line, nullptr);
        case DataType::AttributesEx:
            return WriteValue(line, value.attributesEx);
        // A type without a case still leaves a word, so that the "=" before it doesn't stand
        // alone.
        default:
            line += "nothing";
    }
}

void WriteValue(std::string& line, const HostPropVal& value) {
    // The number goes before the name when both are given. With neither, the entry begins at the
    // "=".
    if (value.identifier.number)
        WriteNumber(line, value.identifier.number, Meaning::Property);
    else if (value.identifier.name)
        line += value.identifier.name;
    line += '=';
    WriteValue(line, value.value);
}

// Like a list of properties, but the codes are looked up among the parameters of `kind`, which
// ParametersOf gives for the call. The same code can mean another thing for another kind, so
// WriteProperty would give wrong names here. A code that isn't found is written as its number.
void WriteParameters(std::string& line, const HostPropValList& list, int32_t kind) {
    line += '{';
    for (uint32_t i = 0; i < list.count; ++i) {
        const HostPropVal& entry = list.items[i];
        auto code = static_cast<int32_t>(entry.identifier.number);
        const HostPropertyRow* row = FindScriptParamByCode(code, kind);
        if (i) line += ", ";
        line += row ? row->name : std::to_string(code);
        line += '=';
        WriteValue(line, entry.value);
    }
    line += '}';
}

// Width and height come first, then columns, margins and the rest, in a fixed order: a reader of
// the journal has only the place of a value to tell it by.
void WriteValue(std::string& line, const HostPageLayout& value) {
    WriteRecord(line, value.width, value.height, value.columns, value.columnGap, value.topMargin,
                value.bottomMargin, value.leftInsideMargin, value.rightOutsideMargin,
                value.sidedness, value.visible);
}
void WriteValue(std::string& line, const HostComparison& value) {
    // Written out by hand because WriteRecord would give both ids as plain numbers: it passes no
    // meaning on.
    line += '{';
    WriteId(line, value.summary);
    line += ", ";
    WriteId(line, value.composite);
    line += '}';
}

}  // namespace framemaker
