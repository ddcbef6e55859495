#include "standin/framemaker/structured/element_attributes.h"

#include <algorithm>
#include <charconv>
#include <span>

#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

static constexpr const char* markerTarget = "marker type=\"";

std::vector<ConversionAttribute> AttributesOf(const Object& element) {
    const Value* stored = element.Find(PropertyCode::AttributesEx);
    if (!stored) return {};
    const HostAttributeExList& list = stored->Record().attributesEx;
    std::vector<ConversionAttribute> attributes;
    for (const HostAttributeEx& item : std::span(list.items, list.count)) {
        ConversionAttribute& attribute = attributes.emplace_back();
        attribute.name = item.name ? item.name : "";
        attribute.flags = StructAttributeFlag::ValueSpecified;
        for (const char* value : std::span(item.values.items, item.values.count))
            attribute.values.push_back(value ? value : "");
    }
    return attributes;
}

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
    if (kept == attributes.end()) kept = attributes.insert(kept, {.name = name, .values = {}});
    const std::string xml = AttributesToXml(part.attributes);
    kept->values.push_back(NameFromXml(xml).substr(xml.empty() ? 0 : 1));
    const auto count = static_cast<int32_t>(kept->values.size());
    StoreAttributes(element, attributes);
    return count;
}

// The end of a comment or instruction can't be a part of its text.
static std::string Without(std::string text, std::string_view end) {
    for (size_t at = text.find(end); at != text.npos; at = text.find(end, at))
        text.insert(at + 1, " ");
    if (end == "--" && text.ends_with('-')) text += ' ';
    return text;
}

std::string MarkerToXml(const std::string& type, const std::string& text) {
    if (type == commentMarker) return "<!--" + Without(NameToXml(text), "--") + "-->";
    const std::string instruction =
        type == instructionMarker ? text : markerTarget + type + "\" " + text;
    return "<?" + Without(NameToXml(instruction), "?>") + "?>";
}

MarkerMarkup MarkerFromInstruction(const std::string& instruction) {
    const size_t begin = std::string_view(markerTarget).size();
    const size_t end = instruction.find("\" ", begin);
    if (!instruction.starts_with(markerTarget) || end == instruction.npos)
        return {instructionMarker, instruction};
    return {instruction.substr(begin, end - begin), instruction.substr(end + 2)};
}

std::string AttributesToXml(const std::vector<ConversionAttribute>& attributes) {
    std::string xml;
    for (const ConversionAttribute& attribute : attributes)
        xml += ' ' + NameToXml(attribute.name) + "=\"" + ValueToXml(attribute.Value()) + '"';
    return xml;
}

// References by hexadecimal numbers are characters that the encoding lacks: they stay.
static std::string ValueFromXml(std::string_view xml) {
    std::string value;
    while (!xml.empty()) {
        unsigned character = 0;
        const char* const end = xml.data() + xml.size();
        if (xml.starts_with("&#")) {
            const auto [behind, error] = std::from_chars(xml.data() + 2, end, character);
            if (error == std::errc() && character < 0x80 && behind != end && *behind == ';') {
                value += NameFromXml(std::string(1, static_cast<char>(character)));
                xml.remove_prefix(behind + 1 - xml.data());
                continue;
            }
        }
        value += xml[0];
        xml.remove_prefix(1);
    }
    return value;
}

std::vector<ConversionAttribute> AttributesFromXml(std::string_view xml) {
    std::vector<ConversionAttribute> attributes;
    for (size_t begin = xml.find("=\""); begin != xml.npos; begin = xml.find("=\"")) {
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
