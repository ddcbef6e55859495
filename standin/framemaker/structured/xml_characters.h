// Texts between XML, which is UTF-8 here, and the host's encoding, which may lack characters.
//
// What the encoding lacks is kept as a reference, such as "&#x3A9;", and becomes the character
// again in XML. In running text it can't stand so: there SplitText tells it apart.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace framemaker {

// For names and values of attributes.
std::string NameFromXml(std::string_view utf8);

struct TextPiece {
    std::string text;
    char32_t character = 0;  // that the encoding lacks, instead of a text
};
std::vector<TextPiece> SplitText(std::string_view utf8);
// "#x3A9": the name that such a character goes by, as an entity.
std::string ReferenceName(char32_t character);

// UTF-8, with all that is markup written as references. In the value of an attribute line ends and
// tabs are, too.
std::string TextToXml(std::string_view text);
std::string ValueToXml(std::string_view text);
// The text of an entity in its declaration. It is read there, and again at each reference.
std::string EntityToXml(std::string_view text);
std::string NameToXml(std::string_view text);
// The mere characters.
std::string TextToUtf8(std::string_view text);
// <!DOCTYPE ...>. The name and the subset, which may be empty like the identifiers, are XML
// already.
std::string DocTypeToXml(const std::string& name, std::string_view publicId,
                         std::string_view systemId, const std::string& subset);
// References to these entities, " name name ", that stood in the value of an attribute.
std::string RestoreEntities(std::string xml, std::string_view names);
bool IsXmlName(std::string_view name);

// Bytes of a file in UTF-8: its mark or its declaration names the encoding.
std::string FileToUtf8(std::string_view bytes);

}  // namespace framemaker
