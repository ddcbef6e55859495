// What the exporters read: a text with the style of each character and the fold level of each line.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/file_path.h"
#include "editor/settings/style_spec.h"

class EditorPropertyFile;

struct ExportedCharacter {
    char32_t code;  // '\n' for every line end
    uint8_t style;
};

struct ExportedDocument {
    // `styles` has a style for each byte of the text; 65001 is the code page of UTF-8.
    ExportedDocument(FilePath path, std::string_view text, std::string_view styles,
                     uint32_t codePage = 0);

    FilePath path;
    std::vector<ExportedCharacter> characters;
    bool isUtf8;
    std::string language;             // names the definitions of its styles: "dvq"
    std::vector<int32_t> foldLevels;  // of the lines; only a page that can be folded needs them

    std::u32string Title(bool fullPath) const;
};

inline constexpr uint8_t DefaultStyle = 32;

// The definition of every style: that of the language on top of that for all languages.
class ExportStyles {
  public:
    ExportStyles(const EditorPropertyFile& settings, const std::string& language);
    const StyleSpec& operator[](size_t style) const { return styles_[style % styles_.size()]; }
    static constexpr size_t Count = 128;

  private:
    std::array<StyleSpec, Count> styles_;
};
// Which styles the characters have.
std::array<bool, ExportStyles::Count> UsedStyles(const ExportedDocument& document);

// "tabsize" and what else counts columns: 0 reads as the default.
int32_t TabSize(const EditorPropertyFile& settings, const char* key, int32_t otherwise);
