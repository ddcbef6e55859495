// An XML file as what happens in it from its begin to its end, for the import to walk through.
//
// Names and values are in the host's encoding. References to entities with a mere text stay
// references; those with markup, and files that are referred to, are there with all that they hold.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "host/symbols/numbers.h"

namespace framemaker {

struct SourceAttribute {
    std::string name;
    std::string value;
    uint32_t flags;  // of StructAttributeFlag
};

struct SourceEvent {
    int32_t type;  // of StructReadEvent
    std::string text;
    std::vector<SourceAttribute> attributes;
    int32_t line = 0;
    size_t partner = 0;     // where the element or entity ends, or where it began
    bool isMixed = false;   // an element with text of its own
    bool isInline = false;  // an element that stands in the text of another one
};

struct SourceEntity {
    std::string name;
    std::string text;
    bool isParameter;
    bool isExternal;
    std::string publicId;
    std::string systemId;
    std::string notation;
    std::string declaredIn;  // the file
};

struct XmlDeclarations {
    std::string docType;
    std::string publicId;
    std::string systemId;
    std::string subset;  // as it stands in the file, in UTF-8
    std::vector<SourceEntity> entities;
    std::vector<std::string> elements;
    std::vector<std::string> notations;
    std::vector<std::string> unknownEntities;      // of files that can't be read
    std::map<std::string, std::string> mereTexts;  // that references show, by the entity's name

    const SourceEntity* FindEntity(std::string_view name, bool isParameter = false) const;
};

struct XmlSource {
    std::vector<SourceEvent> events;
    XmlDeclarations declarations;
    std::string version;
    std::string encoding;
    int32_t standalone = HostConstant::XMLSTANDALONENODEC;

    std::string error;  // empty when the file could be read
    std::string errorFile;
    int32_t errorLine = 0;
    std::vector<std::pair<std::string, std::string>> warnings;  // place and text
};

// Which file stands for an entity: the one that its declaration names, or another one.
using FindEntityFile =
    std::function<std::string(const SourceEntity& entity, const std::string& file)>;

XmlSource ReadXml(const std::string& file, std::string_view bytes, const FindEntityFile& findFile);

// Whether a text is XML that can be read; otherwise why not, and in which line.
std::string WhyNotWellFormed(std::string_view utf8, int32_t& line);

// Tells elements that are paragraphs from those in a text, and drops the white space that only
// arranges the file. ReadXml does it.
void SettleSpace(std::vector<SourceEvent>& events);

}  // namespace framemaker
