// The attributes that elements keep, as conversions handle them.
#pragma once

#include <vector>

#include "standin/framemaker/objects/object.h"
#include "standin/framemaker/structured/conversion.h"

namespace framemaker {

// Those set on the element itself. All count as specified.
std::vector<ConversionAttribute> AttributesOf(const Object& element);
void StoreAttributes(Object& element, const std::vector<ConversionAttribute>& attributes);

// What a file says of a table's columns has no object of its own. It stays with the table's element
// as attributes whose names are those of the source elements, with one value for each of them: its
// attributes as they stand in XML.
constexpr std::string_view tableMarkup[] = {"tgroup", "colspec", "spanspec"};
// Its number among those of its name, from 1.
int32_t AddTableMarkup(Object& element, const ConversionObject& part, const std::string& name);

// Comments and processing instructions are markers of these types. Other markers are instructions
// in XML, which name the type.
inline constexpr const char* instructionMarker = "XML Instruction";
inline constexpr const char* commentMarker = "XML Comment";
std::string MarkerToXml(const std::string& type, const std::string& text);
struct MarkerMarkup {
    std::string type;
    std::string text;
};
MarkerMarkup MarkerFromInstruction(const std::string& instruction);

// ' name="value"' for each.
std::string AttributesToXml(const std::vector<ConversionAttribute>& attributes);
// Those that AttributesToXml wrote, in the host's encoding.
std::vector<ConversionAttribute> AttributesFromXml(std::string_view xml);

}  // namespace framemaker
