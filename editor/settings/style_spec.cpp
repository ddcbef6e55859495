/*
 * Turns the texts of style definitions and colours into values. Parse cuts a definition at its
 * commas, and ParseItem stores each piece in its field and marks it in `specified`. Fields that
 * aren't named keep their values, so several definitions can be laid on top of each other. Items
 * with unknown names are ignored.
 */
#include "editor/settings/style_spec.h"

#include <algorithm>

#include "base/numbers.h"

namespace {

struct Switch {
    std::string_view name;
    bool StyleSpec::*field;
    StyleSpec::Field flag;
};
// Each can be switched off by "not" in front of its name.
constexpr Switch Switches[] = {
    {"italics", &StyleSpec::italics, StyleSpec::Italics},
    {"bold", &StyleSpec::bold, StyleSpec::Bold},
    {"eolfilled", &StyleSpec::eolFilled, StyleSpec::EolFilled},
    {"underlined", &StyleSpec::underlined, StyleSpec::Underlined},
    {"visible", &StyleSpec::visible, StyleSpec::Visible},
    {"changeable", &StyleSpec::changeable, StyleSpec::Changeable},
};

void ParseItem(StyleSpec& spec, std::string_view name, const std::string& value) {
    if (name == "font") {
        spec.font = value;
        // Commas part the items, so a name with one is written with "|".
        std::replace(spec.font.begin(), spec.font.end(), '|', ',');
        spec.specified |= StyleSpec::Font;
    } else if (name == "fore") {
        spec.fore = value;
        spec.specified |= StyleSpec::Fore;
    } else if (name == "back") {
        spec.back = value;
        spec.specified |= StyleSpec::Back;
    } else if (name == "size") {
        spec.size = ParseInteger(value.c_str());
        spec.specified |= StyleSpec::Size;
    } else if (name == "case") {
        // Only the first letter counts: "upper" gives 1, "lower" gives 2 and anything else 0.
        spec.letterCase = value.starts_with('u') ? 1 : value.starts_with('l') ? 2 : 0;
        spec.specified |= StyleSpec::Case;
    }
    bool on = !name.starts_with("not");
    if (!on) name.remove_prefix(3);
    for (const Switch& each : Switches) {
        if (name != each.name) continue;
        spec.*each.field = on;
        // "notbold" sets the flag as well: it says something about the field, and so can undo an
        // earlier "bold".
        spec.specified |= each.flag;
    }
}

}  // namespace

uint32_t ParseColour(std::string_view text) {
    auto byteAt = [text](size_t at) {
        auto digit = [text](size_t i) -> uint32_t {
            return i < text.size() ? std::max(HexDigitValue(text[i]), 0) : 0;
        };
        return digit(at) << 4 | digit(at + 1);
    };
    // In "#0000FF" the pair at 5 is blue and ends up highest, as 0xFF0000. The character at 0 is
    // passed over without a look at it.
    return byteAt(1) | byteAt(3) << 8 | byteAt(5) << 16;
}

void StyleSpec::Parse(std::string_view definition) {
    while (!definition.empty()) {
        std::string_view item = definition.substr(0, definition.find(','));
        // The 1 is for the comma, which the last item lacks; hence the limit. "size:10,bold"
        // leaves "bold", and then nothing.
        definition.remove_prefix(std::min(item.size() + 1, definition.size()));
        // Without a colon the whole item is the name, and the value is empty.
        size_t colon = std::min(item.find(':'), item.size());
        ParseItem(*this, item.substr(0, colon),
                  std::string(item.substr(std::min(colon + 1, item.size()))));
    }
}

std::string StyleKey(std::string_view language, int32_t style) {
    return "style." + std::string(language) + "." + std::to_string(style);
}
