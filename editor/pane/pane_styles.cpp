#include "editor/pane/pane_styles.h"

#include "editor/core/zed_ovoved.h"

namespace {

constexpr int32_t StyleCount = 128;

StyleSpec Definition(const ZedOVOved& editor, std::string_view language, int32_t style) {
    return StyleSpec(editor.EditorProperties.LookupExpanded(StyleKey(language, style)));
}

void ApplyDefaultStyle(const ZedOVOved& editor, const Pane& pane, std::string_view language) {
    ApplyStyleSpec(pane, STYLE_DEFAULT, Definition(editor, language, STYLE_DEFAULT),
                   editor.options.characterSet);
}

// One font for every text, whatever the language says; the margin keeps its own.
void ApplyMonospaceFont(const ZedOVOved& editor) {
    StyleSpec spec(editor.EditorProperties.LookupExpanded("font.monospace"));
    spec.specified &= StyleSpec::Font | StyleSpec::Size;
    for (int32_t style = 0; style < StyleCount; ++style)
        if (style != STYLE_LINENUMBER)
            ApplyStyleSpec(editor.panes.editor, style, spec, editor.options.characterSet);
}

}  // namespace

uint32_t ColourSetting(const ZedOVOved& editor, std::string_view key, uint32_t otherwise) {
    const std::string text = editor.EditorProperties.LookupExpanded(key);
    return text.empty() ? otherwise : ParseColour(text);
}

void ApplyStyleSpec(const Pane& pane, int32_t style, const StyleSpec& spec, int32_t characterSet) {
    const auto set = [&](StyleSpec::Field field, uint32_t message, intptr_t value) {
        if (spec.Specifies(field)) pane.Send(message, style, value);
    };
    set(StyleSpec::Italics, SCI_STYLESETITALIC, spec.italics);
    set(StyleSpec::Bold, SCI_STYLESETBOLD, spec.bold);
    set(StyleSpec::Font, SCI_STYLESETFONT, reinterpret_cast<intptr_t>(spec.font.c_str()));
    set(StyleSpec::Fore, SCI_STYLESETFORE, spec.ForeColour());
    set(StyleSpec::Back, SCI_STYLESETBACK, spec.BackColour());
    set(StyleSpec::Size, SCI_STYLESETSIZE, spec.size);
    set(StyleSpec::EolFilled, SCI_STYLESETEOLFILLED, spec.eolFilled);
    set(StyleSpec::Underlined, SCI_STYLESETUNDERLINE, spec.underlined);
    set(StyleSpec::Case, SCI_STYLESETCASE, spec.letterCase);
    set(StyleSpec::Visible, SCI_STYLESETVISIBLE, spec.visible);
    set(StyleSpec::Changeable, SCI_STYLESETCHANGEABLE, spec.changeable);
    pane.Send(SCI_STYLESETCHARACTERSET, style, intptr_t{characterSet});
}

void ApplyLanguageStyles(const ZedOVOved& editor, const Pane& pane, std::string_view language) {
    for (int32_t style = 0; style < StyleCount; ++style)
        if (style != STYLE_DEFAULT)
            ApplyStyleSpec(pane, style, Definition(editor, language, style),
                           editor.options.characterSet);
}

// What stands in the default style when the others are cleared is the base of all of them.
void ApplyFontSettings(const ZedOVOved& editor) {
    const Pane &text = editor.panes.editor, &output = editor.panes.output;
    for (const Pane* pane : {&text, &output}) {
        pane->Send(SCI_STYLERESETDEFAULT);
        ApplyDefaultStyle(editor, *pane, "*");
    }
    ApplyDefaultStyle(editor, text, editor.language);
    text.Send(SCI_STYLECLEARALL);
    ApplyLanguageStyles(editor, text, "*");
    ApplyLanguageStyles(editor, text, editor.language);

    ApplyDefaultStyle(editor, output, "errorlist");
    output.Send(SCI_STYLECLEARALL);
    ApplyLanguageStyles(editor, output, "*");
    ApplyLanguageStyles(editor, output, "errorlist");

    if (editor.buffers.ShownBuffer().monospaced) ApplyMonospaceFont(editor);
}
