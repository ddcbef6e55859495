// What clients ask about the language of the file: the words of XML, and what the file declares.
// The texts stay the host's.
#include <algorithm>
#include <iterator>

#include "host/symbols/symbols.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/struct_calls.h"

namespace framemaker {

namespace {

// By their numbers, from 1.
constexpr const char* delimiters[] = {"&",  "--", "&#", "]",  "[", "]",  "[", "&", "</", ")", "(",
                                      "\"", "'",  ">",  "<!", "-", "]]", "/", "?", "|",  "%", "?>",
                                      "<?", "+",  ";",  "*",  "#", ",",  "<", ">", "="};
static_assert(std::size(delimiters) == StructDelimiter::ValueIndicator);

const XmlDeclarations* Declared() {
    const Conversion* conversion = Conversion::Current(true);
    if (!conversion) conversion = Conversion::Current(false);
    return conversion ? &conversion->declarations : nullptr;
}

const char* NextName(std::vector<std::string> XmlDeclarations::*names, const char* previous) {
    const XmlDeclarations* declared = Declared();
    if (!declared) return nullptr;
    const std::vector<std::string>& all = declared->*names;
    auto next = all.begin();
    if (previous && *previous) {
        next = std::ranges::find(all, previous);
        if (next != all.end()) ++next;
    }
    return next != all.end() ? next->c_str() : nullptr;
}

char* Lend(const std::string& text) {
    return const_cast<char*>(text.c_str());
}

const char* GetReservedName(int32_t name) {
    return ReservedNameByCode(name);
}

// XML limits nothing.
int32_t GetQuantity(int32_t) {
    return 99999999;
}
// Of the features of its ancestor, XML has the short form of empty elements only.
int32_t GetOptionalFeature(int32_t feature) {
    return feature == StructFeature::ShortTag;
}
// The case of names counts.
int32_t GetNamecase() {
    return 0;
}
// No characters are added to those that names can have.
const char* GetAddedCharacters() {
    return "";
}
const char* GetAppinfo() {
    return nullptr;
}

const char* GetDocTypeName() {
    const XmlDeclarations* declared = Declared();
    return declared && !declared->docType.empty() ? declared->docType.c_str() : nullptr;
}
const char* GetFirstElementName() {
    return NextName(&XmlDeclarations::elements, nullptr);
}
const char* GetNextElementName(const char* name) {
    return NextName(&XmlDeclarations::elements, name);
}
const char* GetFirstNotationName() {
    return NextName(&XmlDeclarations::notations, nullptr);
}
const char* GetNextNotationName(const char* name) {
    return NextName(&XmlDeclarations::notations, name);
}

const char* GetNextEntityName(int32_t kind, const char* name) {
    const XmlDeclarations* declared = Declared();
    if (!declared) return nullptr;
    bool isBehind = !name || !*name;
    for (const SourceEntity& entity : declared->entities) {
        if (entity.isParameter != (kind == StructEntityKind::Parameter)) continue;
        if (isBehind) return entity.name.c_str();
        isBehind = entity.name == name;
    }
    return nullptr;
}
const char* GetFirstEntityName(int32_t kind) {
    return GetNextEntityName(kind, nullptr);
}

const HostEntityDef* GetEntityDef(int32_t kind, const char* name) {
    static HostEntityDef record;
    const XmlDeclarations* declared = Declared();
    const SourceEntity* entity =
        declared && name ? declared->FindEntity(name, kind == StructEntityKind::Parameter)
                         : nullptr;
    if (!entity) return nullptr;
    record = {.name = Lend(entity->name),
              .text = Lend(entity->text),
              .scope = static_cast<uint32_t>(kind),
              .type = static_cast<uint32_t>(entity->notation.empty() ? StructEntityType::Text
                                                                     : StructEntityType::NData),
              .isExternal = entity->isExternal,
              .publicId = Lend(entity->publicId),
              .systemId = Lend(entity->systemId),
              .notation = Lend(entity->notation),
              .dataAttributes = {}};
    return &record;
}
const HostEntityDef* GetDefaultEntityDef() {
    return nullptr;
}

int32_t IsGeneralEntityDefined(const char* name) {
    return GetEntityDef(StructEntityKind::General, name) != nullptr;
}

}  // namespace

const char* DelimiterText(int32_t delimiter) {
    const bool isThere = delimiter > 0 && delimiter <= std::ssize(delimiters);
    return isThere ? delimiters[delimiter - 1] : nullptr;
}

void ServeVocabulary(StructCalls& calls) {
    calls.IsGeneralEntityNameUsed = IsGeneralEntityDefined;
    calls.IsGeneralEntityDefined = IsGeneralEntityDefined;
    calls.GetLcnmstrt = GetAddedCharacters;
    calls.GetUcnmstrt = GetAddedCharacters;
    calls.GetLcnmchar = GetAddedCharacters;
    calls.GetUcnmchar = GetAddedCharacters;
    calls.GetEntityNamecase = GetNamecase;
    calls.GetGeneralNamecase = GetNamecase;
    calls.GetQuantity = GetQuantity;
    calls.GetDelimiterString = DelimiterText;
    calls.GetReservedName = GetReservedName;
    calls.GetOptionalFeature = GetOptionalFeature;
    calls.GetAppinfo = GetAppinfo;
    calls.GetFirstEntityName = GetFirstEntityName;
    calls.GetNextEntityName = GetNextEntityName;
    calls.GetEntityDef = GetEntityDef;
    calls.GetDefaultEntityDef = GetDefaultEntityDef;
    calls.GetFirstNotationName = GetFirstNotationName;
    calls.GetNextNotationName = GetNextNotationName;
    calls.GetDocTypeName = GetDocTypeName;
    calls.GetFirstElementName = GetFirstElementName;
    calls.GetNextElementName = GetNextElementName;
}

}  // namespace framemaker
