// The look of a style, as property files define it: "font:Courier New,size:10,fore:#0000FF,bold".
//
// A definition says only what it changes: `specified` tells which fields it named, and the others
// keep what a pane or a printer has.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Red in the lowest byte, as Windows and the editing component have it. Digits that are missing or
// aren't hexadecimal count as 0.
uint32_t ParseColour(std::string_view text);

struct StyleSpec {
    enum Field : uint32_t {
        Font = 1,
        Size = 2,
        Fore = 4,
        Back = 8,
        Bold = 0x10,
        Italics = 0x20,
        EolFilled = 0x40,
        Underlined = 0x80,
        Case = 0x100,
        Visible = 0x200,
        Changeable = 0x400,
    };

    StyleSpec() = default;
    explicit StyleSpec(std::string_view definition) { Parse(definition); }
    // Puts a definition on top of what stands here.
    void Parse(std::string_view definition);

    bool Specifies(uint32_t fields) const { return specified & fields; }
    uint32_t ForeColour() const { return ParseColour(fore); }
    uint32_t BackColour() const { return ParseColour(back); }

    std::string font;
    int32_t size = 0;  // in points
    std::string fore = "#000000", back = "#FFFFFF";
    bool bold = false, italics = false, eolFilled = false, underlined = false;
    int32_t letterCase = 0;  // 1 upper, 2 lower
    bool visible = true, changeable = true;
    uint32_t specified = 0;
};

// The key of a style's definition: "style.dvq.5". "*" stands for every language.
std::string StyleKey(std::string_view language, int32_t style);
