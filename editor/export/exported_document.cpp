/*
 * Turns the bytes of a text in some code page into characters with one style each, which is the
 * form the exporters walk through. Line ends become a single '\n' and other control characters
 * except tabs are dropped, so exporters needn't handle them. The rest serves the same exporters:
 * titles, style definitions, the set of styles in use and column settings. Style numbers wrap at
 * `ExportStyles::Count` wherever they serve as an index here.
 */
#include "editor/export/exported_document.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/utf8.h"
#include "base/windows_api.h"
#include "editor/settings/property_file.h"

namespace {

constexpr uint32_t Utf8CodePage = 65001;

// The text must not be empty. A byte that begins no valid UTF-8 sequence stands for itself with
// length 1, so a damaged text still moves forward.
Utf8Character FirstCharacter(std::string_view text, uint32_t codePage) {
    uint8_t byte = static_cast<uint8_t>(text[0]);
    if (byte < 0x80) return {byte, 1};
    if (codePage == Utf8CodePage) {
        Utf8Character character = FirstUtf8Character(text);
        return character.length ? character : Utf8Character{byte, 1};
    }
    size_t length = FirstCharacterLength(text, codePage);
    std::wstring wide = CodePageToWide(text.substr(0, length), codePage);
    return {wide.empty() ? uint32_t{byte} : wide[0], length};
}

}  // namespace

ExportedDocument::ExportedDocument(FilePath path, std::string_view text, std::string_view styles,
                                   uint32_t codePage)
    : path(std::move(path)), isUtf8(codePage == Utf8CodePage) {
    characters.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        // A character of several bytes takes the style of its first byte, and "\r\n" that of its
        // '\r'.
        uint8_t style = at < styles.size() ? static_cast<uint8_t>(styles[at]) : 0;
        // Skipping the '\r' makes the pair one line end: "a\r\n\rb" becomes 'a', '\n', '\n', 'b'.
        if (text.substr(at).starts_with("\r\n")) ++at;
        Utf8Character character = FirstCharacter(text.substr(at), codePage);
        if (character.code == '\r') character.code = '\n';
        // None of the formats has other control characters.
        const bool isControl =
            character.code < ' ' || (character.code >= 127 && character.code < 160);
        if (!isControl || character.code == '\t' || character.code == '\n')
            characters.push_back({character.code, style});
        // Dropped characters count here too, or the loop would never get past them.
        at += character.length;
    }
}

std::u32string ExportedDocument::Title(bool fullPath) const {
    FilePath name = fullPath ? path.AbsoluteForm() : path.NamePart();
    std::string text = WideToUtf8(TextToWide(name.AsText()));
    std::u32string title;
    for (std::string_view rest = text; !rest.empty();) {
        Utf8Character character = FirstCharacter(rest, Utf8CodePage);
        title += character.code;
        rest.remove_prefix(character.length);
    }
    return title;
}

ExportStyles::ExportStyles(const EditorPropertyFile& settings, const std::string& language) {
    for (size_t style = 0; style < Count; ++style) {
        // The order matters: the language comes second so that its definition lies on top.
        for (const std::string& name : {std::string("*"), language}) {
            styles_[style].Parse(
                settings.LookupExpanded(StyleKey(name, static_cast<int32_t>(style))));
        }
    }
}

std::array<bool, ExportStyles::Count> UsedStyles(const ExportedDocument& document) {
    std::array<bool, ExportStyles::Count> used{};
    for (const ExportedCharacter& each : document.characters) {
        // Style 130 marks entry 2, the same one that `ExportStyles` answers for 130.
        used[each.style % ExportStyles::Count] = true;
    }
    return used;
}

int32_t TabSize(const EditorPropertyFile& settings, const char* key, int32_t otherwise) {
    constexpr int32_t Widest = 1000;  // as in the editor pane
    int32_t size = settings.LookupNumber(key, 0);
    // A negative size also gives the default; 5000 is cut to 1000.
    return size > 0 ? std::min(size, Widest) : otherwise;
}
