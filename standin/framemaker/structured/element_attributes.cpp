/*
 * Carries attributes between three forms: the record an element stores, the list that conversions
 * use, and XML text. Table markup goes through all of them: AddTableMarkup writes the attributes
 * of a source element as XML, brings that into the host's encoding and stores it as one value of
 * an attribute, which AttributesFromXml can take apart again. Markers other than comments make a
 * similar round trip through the text of an instruction. Each writer and its reader must therefore
 * change together.
 */
#include "standin/framemaker/structured/element_attributes.h"

#include <algorithm>
#include <charconv>
#include <span>
#include <utility>

#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

// MarkerToXml writes this prefix and MarkerFromInstruction expects it to the letter. If it
// changes, markers in files exported earlier come back as plain instructions.
static constexpr const char* markerTarget = "marker type=\"";

std::vector<ConversionAttribute> AttributesOf(const Object& element) {
    const Value* stored = element.Find(PropertyCode::AttributesEx);
    if (!stored) return {};
    const HostAttributeExList& list = stored->Record().attributesEx;
    std::vector<ConversionAttribute> attributes;
    for (const HostAttributeEx& item : std::span(list.items, list.count)) {
        if (!item.values.count) continue;  // it was taken from the element
        ConversionAttribute& attribute = attributes.emplace_back();
        attribute.name = item.name ? item.name : "";
        attribute.flags = StructAttributeFlag::ValueSpecified;
        for (const char* value : std::span(item.values.items, item.values.count))
            attribute.values.push_back(value ? value : "");
    }
    return attributes;
}

// Replaces the whole property, so whoever wants to add something reads the list with AttributesOf
// first, as AddTableMarkup does. The record only points: to the names in attributes and to the
// lists in values and items, which must all stay until Set is done.
void StoreAttributes(Object& element, const std::vector<ConversionAttribute>& attributes) {
    std::vector<HostAttributeEx> items;
    std::vector<Value> values;  // the items lend them
    for (const ConversionAttribute& attribute : attributes) {
        values.push_back(Value::Strings(attribute.values));
        items.push_back({.name = const_cast<char*>(attribute.name.c_str()),
                         .values = values.back().Record().strings,
                         .originalValues = {},
                         .flags = 0,
                         .allowed = 1,
                         .overrideKind = 0});
    }
    HostTypedValue record{.type = DataType::AttributesEx};
    record.attributesEx = {static_cast<uint32_t>(items.size()), items.data()};
    element.properties.Set(PropertyCode::AttributesEx, Value::Of(record));
}

int32_t AddTableMarkup(Object& element, const ConversionObject& part, const std::string& name) {
    std::vector<ConversionAttribute> attributes = AttributesOf(element);
    auto kept = std::ranges::find(attributes, name, &ConversionAttribute::name);
    // insert may move the items, so its result takes the place of the old iterator.
    if (kept == attributes.end()) kept = attributes.insert(kept, {.name = name, .values = {}});
    const std::string xml = AttributesToXml(part.attributes);
    // AttributesToXml puts a space before each attribute, and the first one is dropped here. A
    // part without attributes still adds an empty value, so that the numbers of later parts stay
    // right: the second colspec gets 2 even if the first said nothing.
    kept->values.push_back(NameFromXml(xml).substr(xml.empty() ? 0 : 1));
    const auto count = static_cast<int32_t>(kept->values.size());
    StoreAttributes(element, attributes);
    return count;
}

// The end of a comment or instruction can't be a part of its text.
static std::string Without(std::string text, std::string_view end) {
    // The search goes on from the same place, not behind the match, to catch overlaps: "a---b"
    // becomes "a- --b" and then "a- - -b". Likewise "?>" becomes "? >".
    for (size_t at = text.find(end); at != text.npos; at = text.find(end, at))
        text.insert(at + 1, " ");
    // A last hyphen would join the "-->" that follows and make "--->", which XML forbids. An
    // instruction may end in a question mark, so it needs no such space.
    if (end == "--" && text.ends_with('-')) text += ' ';
    return text;
}

std::string MarkerToXml(const std::string& type, const std::string& text) {
    if (type == commentMarker) return "<!--" + Without(NameToXml(text), "--") + "-->";
    // An instruction marker holds its target in its own text. For another type, such as Index with
    // the text cats, this gives: marker type="Index" cats.
    const std::string instruction =
        type == instructionMarker ? text : markerTarget + type + "\" " + text;
    return "<?" + Without(NameToXml(instruction), "?>") + "?>";
}

// Splits at the first quote that a space follows. In: marker type="Index" cats, the type begins at
// 13 and the quote stands at 18, so the type is Index and the text starts at 20. Anything that
// lacks the prefix or that quote stays a plain instruction with its whole text. An instruction
// shorter than the prefix is no problem, as find gives npos for a start behind the end.
MarkerMarkup MarkerFromInstruction(const std::string& instruction) {
    const size_t begin = std::string_view(markerTarget).size();
    const size_t end = instruction.find("\" ", begin);
    if (!instruction.starts_with(markerTarget) || end == instruction.npos)
        return {instructionMarker, instruction};
    return {instruction.substr(begin, end - begin), instruction.substr(end + 2)};
}

// The result is empty or begins with a space, so it can follow a tag name directly.
std::string AttributesToXml(const std::vector<ConversionAttribute>& attributes) {
    std::string xml;
    for (const ConversionAttribute& attribute : attributes)
        xml += ' ' + NameToXml(attribute.name) + "=\"" + ValueToXml(attribute.Value()) + '"';
    return xml;
}

// The character of a reference that ValueToXml writes; 0 for others, such as those by hexadecimal
// numbers: they are characters that the encoding lacks.
static char CharacterOf(std::string_view name) {
    constexpr std::pair<std::string_view, char> named[] = {
        {"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'}};
    for (const auto& [known, character] : named)
        if (name == known) return character;
    unsigned number = 0;
    if (!name.starts_with('#')) return 0;
    const char* const end = name.data() + name.size();
    // The number has to fill the rest of the name: "#65" gives A, while "#65x" stops early and
    // "#x41" fails at the x, and both give 0.
    const auto [behind, error] = std::from_chars(name.data() + 1, end, number);
    return error == std::errc() && behind == end && number < 0x80 ? static_cast<char>(number) : 0;
}

static std::string ValueFromXml(std::string_view xml) {
    std::string value;
    while (!xml.empty()) {
        // Without a semicolon, or with a reference that CharacterOf doesn't know, only the
        // ampersand is copied and the rest follows as plain text: "a&amp;b&#xE9;" becomes
        // "a&b&#xE9;".
        const size_t end = xml[0] == '&' ? xml.find(';') : xml.npos;
        const char character = end == xml.npos ? 0 : CharacterOf(xml.substr(1, end - 1));
        // The text around is in the host's encoding already, so just the decoded character has to
        // be converted.
        value += character ? NameFromXml(std::string(1, character)) : std::string(1, xml[0]);
        xml.remove_prefix(character ? end + 1 : 1);
    }
    return value;
}

// Looks for each equals sign with a quote behind it, takes what stands before it as the name, and
// goes on behind the closing quote. This works with or without a leading space. It relies on
// quotes within values being written as references, since the next quote ends the value.
std::vector<ConversionAttribute> AttributesFromXml(std::string_view xml) {
    std::vector<ConversionAttribute> attributes;
    for (size_t begin = xml.find("=\""); begin != xml.npos; begin = xml.find("=\"")) {
        // If the closing quote is missing, the value runs to the end of the text, and the min
        // below keeps the step within it.
        const size_t end = std::min(xml.find('"', begin + 2), xml.size());
        const size_t name = std::min(xml.find_first_not_of(' '), begin);
        attributes.push_back({std::string(xml.substr(name, begin - name)),
                              {ValueFromXml(xml.substr(begin + 2, end - begin - 2))},
                              StructAttributeFlag::ValueSpecified});
        xml.remove_prefix(std::min(end + 1, xml.size()));
    }
    return attributes;
}

}  // namespace framemaker
