/*
 * Carries the settings into the two panes and into editor.options. ApplyAllSettings is the full
 * pass: it settles the language first, because later steps look things up by it, then works
 * through tables and helpers, and loads the extension's script last. ReadStartupFlags and
 * ApplyStartupSettings handle what that pass leaves alone, such as zoom and the choice to wrap.
 * The pass reads margin widths that ReadStartupFlags stores, and ApplyStartupSettings reads the
 * wrap style that the pass stores, so the order is flags, full pass, startup settings.
 */
#include "editor/shell/settings_pass.h"

#include <cstdlib>

#include "base/format.h"
#include "base/strings.h"
#include "base/whole_files.h"
#include "editor/core/zed_ovoved.h"
#include "editor/extensions/extension.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/text_layout_settings.h"
#include "editor/pane/api_word_list.h"
#include "editor/pane/find_state.h"
#include "editor/pane/macros.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_lexer.h"
#include "editor/pane/pane_styles.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/command_names.h"
#include "editor/shell/tools_menu.h"

namespace {

// ---- Numbers and flags that go where they are told ----

enum class To { Editor, Output, Both };

// Each test excludes the other pane's sole case, so To::Both passes both of them and the message
// goes out twice.
void Send(ZedOVOved& editor, To to, uint32_t message, uintptr_t first, intptr_t second = 0) {
    if (to != To::Output) editor.panes.editor.Send(message, first, second);
    if (to != To::Editor) editor.panes.output.Send(message, first, second);
}

// One setting whose number goes unchanged into a message's first parameter. A message that wants
// its value in the second parameter can't be a row here.
struct NumberRow {
    const char* key;
    int32_t otherwise;
    To to;
    uint32_t message;
};
// ApplyAllSettings sends these on every pass, set or not, so a setting that was removed falls back
// to its default here. For the component an alpha of 256 means opaque drawing, and a dwell time of
// 10000000 means that no dwelling is reported.
constexpr NumberRow PaneNumbers[] = {
    {"dwell.period", 10000000, To::Editor, SCI_SETMOUSEDWELLTIME},
    {"caret.width", 1, To::Both, SCI_SETCARETWIDTH},
    {"caret.line.back.alpha", 256, To::Editor, SCI_SETCARETLINEBACKALPHA},
    {"edge.column", 0, To::Editor, SCI_SETEDGECOLUMN},
    {"edge.mode", 0, To::Editor, SCI_SETEDGEMODE},
    {"selection.alpha", 256, To::Both, SCI_SETSELALPHA},
    {"autocomplete.choose.single", 0, To::Editor, SCI_AUTOCSETCHOOSESINGLE},
    {"print.magnification", 0, To::Editor, SCI_SETPRINTMAGNIFICATION},
    {"print.colour.mode", 0, To::Editor, SCI_SETPRINTCOLOURMODE},
    {"buffered.draw", 1, To::Editor, SCI_SETBUFFEREDDRAW},
    {"two.phase.draw", 1, To::Editor, SCI_SETTWOPHASEDRAW},
    {"cache.layout", 0, To::Editor, SCI_SETLAYOUTCACHE},
    {"output.cache.layout", 0, To::Output, SCI_SETLAYOUTCACHE},
    {"tab.indents", 1, To::Editor, SCI_SETTABINDENTS},
    {"backspace.unindents", 1, To::Editor, SCI_SETBACKSPACEUNINDENTS},
    {"wrap.visual.flags", 0, To::Editor, SCI_SETWRAPVISUALFLAGS},
    {"wrap.visual.flags.location", 0, To::Editor, SCI_SETWRAPVISUALFLAGSLOCATION},
    {"wrap.visual.startindent", 0, To::Editor, SCI_SETWRAPSTARTINDENT},
    {"fold.flags", 0, To::Editor, SCI_SETFOLDFLAGS},
    {"horizontal.scroll.width", 2000, To::Editor, SCI_SETSCROLLWIDTH},
    {"output.horizontal.scroll.width", 2000, To::Output, SCI_SETSCROLLWIDTH},
    {"horizontal.scrollbar", 1, To::Editor, SCI_SETHSCROLLBAR},
    {"output.horizontal.scrollbar", 1, To::Output, SCI_SETHSCROLLBAR},
    {"end.at.last.line", 1, To::Editor, SCI_SETENDATLASTLINE},
    {"caret.sticky", 0, To::Editor, SCI_SETCARETSTICKY},
};

// The pointer to member lets one loop in ReadFlags fill different fields of EditorOptions.
struct FlagRow {
    const char* key;
    bool otherwise;
    bool EditorOptions::*flag;
};
// Read again on each full pass, unlike StartupFlags.
constexpr FlagRow Flags[] = {
    {"clear.before.execute", false, &EditorOptions::clearBeforeExecute},
    {"time.commands", false, &EditorOptions::timeCommands},
    {"braces.check", false, &EditorOptions::bracesCheck},
    {"braces.sloppy", false, &EditorOptions::bracesSloppy},
    {"indent.opening", false, &EditorOptions::indentOpening},
    {"indent.closing", false, &EditorOptions::indentClosing},
    {"tabbar.hide.one", false, &EditorOptions::tabbarHideOne},
};
// Read by ReadStartupFlags and not by ApplyAllSettings, so a full pass doesn't set the view back
// to what the settings say.
constexpr FlagRow StartupFlags[] = {
    {"split.vertical", false, &EditorOptions::splitVertical},
    {"check.if.already.open", false, &EditorOptions::checkIfAlreadyOpen},
    {"wrap", false, &EditorOptions::wrap},
    {"output.wrap", false, &EditorOptions::wrapOutput},
    {"view.indentation.whitespace", true, &EditorOptions::indentationWhitespaceVisible},
    {"statusbar.visible", false, &EditorOptions::statusbarVisible},
    {"toolbar.visible", false, &EditorOptions::toolbarVisible},
    {"tabbar.visible", false, &EditorOptions::tabbarVisible},
    {"tabbar.multiline", false, &EditorOptions::tabbarMultiline},
    {"line.margin.visible", false, &EditorOptions::lineNumbers},
};

template <size_t Count>
void ReadFlags(ZedOVOved& editor, const FlagRow (&rows)[Count]) {
    // A number other than 0 turns the flag on, so "2" counts like "1".
    for (const FlagRow& row : rows)
        editor.options.*row.flag = editor.EditorProperties.LookupNumber(row.key, row.otherwise);
}

// ---- Colours ----

// On with a colour, off without.
struct ColourRow {
    const char* key;
    To to;
    uint32_t message;
};
// These messages take a switch first and a colour second. ApplyColours sends them without a
// colour, too, which takes back one that was set earlier.
constexpr ColourRow OptionalColours[] = {
    {"selection.fore", To::Both, SCI_SETSELFORE},
    {"fold.margin.colour", To::Both, SCI_SETFOLDMARGINCOLOUR},
    {"fold.margin.highlight.colour", To::Both, SCI_SETFOLDMARGINHICOLOUR},
    {"whitespace.fore", To::Both, SCI_SETWHITESPACEFORE},
    {"whitespace.back", To::Both, SCI_SETWHITESPACEBACK},
};

// Turns 0xRRGGBB into the component's order, which has red in the lowest byte: 0xFFDADA becomes
// 0xDADAFF. Bits above the lower 24 have to be 0, since the last shift would let them through.
constexpr uint32_t Colour(uint32_t rgb) {
    return (rgb & 0xFF) << 16 | (rgb & 0xFF00) | rgb >> 16;
}

void ApplyColours(ZedOVOved& editor) {
    // The component leaves indicators from 8 up to its container; lower ones belong to lexers.
    constexpr int FindMarkIndicator = 8, RoundBox = 7;
    const EditorPropertyFile& properties = editor.EditorProperties;
    const Pane& pane = editor.panes.editor;
    for (const ColourRow& row : OptionalColours) {
        const std::string colour = properties.Lookup(row.key);
        // With an empty setting the first parameter is false, and the colour 0 beside it has no
        // effect.
        Send(editor, row.to, row.message, !colour.empty(), ColourSetting(editor, row.key, 0));
    }
    // The selection goes without a background of its own just when "selection.fore" is set and
    // "selection.back" isn't. With neither set it gets the grey 0xC0C0C0, so it can still be seen.
    const bool hasBack = !properties.Lookup("selection.back").empty();
    Send(editor, To::Both, SCI_SETSELBACK, hasBack || properties.Lookup("selection.fore").empty(),
         ColourSetting(editor, "selection.back", Colour(0xC0C0C0)));
    pane.Send(SCI_SETCARETFORE, ColourSetting(editor, "caret.fore", 0));
    pane.Send(SCI_SETEDGECOLOUR, ColourSetting(editor, "edge.colour", Colour(0xFFDADA)));
    // The colour is sent only along with a visible caret line; without the setting the line is
    // switched off and its old colour doesn't matter.
    const bool marksCaretLine = !properties.Lookup("caret.line.back").empty();
    pane.Send(SCI_SETCARETLINEVISIBLE, marksCaretLine);
    if (marksCaretLine)
        pane.Send(SCI_SETCARETLINEBACK, ColourSetting(editor, "caret.line.back", 0));
    // Without the setting the indicator keeps the look it had.
    if (!properties.Lookup("find.mark").empty()) {
        pane.Send(SCI_INDICSETFORE, FindMarkIndicator,
                  intptr_t{ColourSetting(editor, "find.mark", 0)});
        pane.Send(SCI_INDICSETSTYLE, FindMarkIndicator, intptr_t{RoundBox});
    }
}

// ---- Carets ----

enum CaretPolicy { Slop = 1, Strict = 4, Even = 8, Jumps = 16 };

// The names are joined without a dot, as in "caret.policy.xslop". With nothing set, slop and even
// are on, which gives 1 | 8 = 9.
int32_t ReadPolicy(const ZedOVOved& editor, const std::string& prefix) {
    const auto flag = [&](const char* name, int32_t otherwise, CaretPolicy bit) {
        return editor.EditorProperties.LookupNumber(prefix + name, otherwise) ? bit : 0;
    };
    return flag("slop", 1, Slop) | flag("strict", 0, Strict) | flag("even", 1, Even) |
           flag("jumps", 0, Jumps);
}

void ApplyCaret(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    const Pane& pane = editor.panes.editor;
    // The second parameter is the size of the zone kept free round the caret, in pixels here and
    // in lines for the vertical policy below.
    pane.Send(SCI_SETXCARETPOLICY, ReadPolicy(editor, "caret.policy.x"),
              intptr_t{properties.LookupNumber("caret.policy.width", 50)});
    pane.Send(SCI_SETYCARETPOLICY, ReadPolicy(editor, "caret.policy.y"),
              intptr_t{properties.LookupNumber("caret.policy.lines")});
    // Built by hand because the policy for visible lines knows just these two bits; ReadPolicy
    // would add Even by default.
    const int32_t visible = (properties.LookupNumber("visible.policy.strict") ? Strict : 0) |
                            (properties.LookupNumber("visible.policy.slop", 1) ? Slop : 0);
    pane.Send(SCI_SETVISIBLEPOLICY, visible,
              intptr_t{properties.LookupNumber("visible.policy.lines")});
    // An empty setting gives the terminating 0, with which the component shows control characters
    // by their names. The cast keeps a character above 0x7F from being widened as a negative
    // number.
    pane.Send(SCI_SETCONTROLCHARSYMBOL,
              static_cast<uint8_t>(properties.Lookup("control.char.symbol").c_str()[0]));
    // Looked up as text first, since 0 is a meaningful period, a caret that doesn't blink, and
    // must differ from no setting. Without one the panes keep their period.
    if (!properties.Lookup("caret.period").empty())
        Send(editor, To::Both, SCI_SETCARETPERIOD, properties.LookupNumber("caret.period"));
}

void ApplyCodePages(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    EditorOptions& options = editor.options;
    // The editor's code page follows the shown buffer, and it has to be known before the output
    // pane's, which falls back to it.
    options.codePage = CodePageOfEncoding(editor, editor.buffers.ShownBuffer().encoding);
    options.characterSet = properties.LookupNumber("character.set", 1);
    editor.panes.editor.Send(SCI_SETCODEPAGE, options.codePage);
    editor.panes.output.Send(SCI_SETCODEPAGE,
                             properties.LookupNumber("output.code.page", options.codePage));
}

// ---- The language ----

constexpr const char* LexerProperties[] = {
    "asp.default.language",
    "fold",
    "fold.at.else",
    "fold.comment",
    "fold.comment.yaml",
    "fold.compact",
    "fold.directive",
    "fold.html",
    "fold.html.preprocessor",
    "fold.perl.package",
    "fold.perl.pod",
    "fold.preprocessor",
    "fold.quotes.python",
    "fold.sql.only.begin",
    "fold.verilog.flags",
    "html.tags.case.sensitive",
    "lexer.caml.magic",
    "lexer.cpp.allow.dollars",
    "lexer.d.fold.at.else",
    "lexer.metapost.comment.process",
    "lexer.metapost.interface.default",
    "lexer.sql.backticks.identifier",
    "lexer.tex.auto.if",
    "lexer.tex.comment.process",
    "lexer.tex.interface.default",
    "lexer.tex.use.keywords",
    "nsis.ignorecase",
    "nsis.uservars",
    "ps.level",
    "ps.tokenize",
    "sql.backslash.escapes",
    "styling.within.preprocessor",
    "tab.timmy.whinge.level",
};

// Chooses the lexer for the current file and gives it keywords and properties. editor.language is
// set here, and ReadTypingAids builds the names of its settings from it, so it has to run later.
void ApplyLanguage(ZedOVOved& editor) {
    constexpr int ErrorListLexer = 10;
    const Pane& pane = editor.panes.editor;
    // The library is loaded before a lexer is chosen by name, as the name may be that of a lexer
    // inside it.
    if (const std::string path = editor.LexerLibrary(editor.FileNameForPatterns()); !path.empty())
        pane.Send(SCI_LOADLEXERLIBRARY, 0, path.c_str());
    editor.language = editor.ByFile("lexer.");
    editor.lexer->ReadSettings(editor);
    // With the container lexer the pane asks for styles by SCN_STYLENEEDED, and
    // HandlePaneNotification answers. An empty language leads to StyleByExtension there, a lexer
    // of its own to lexer->StyleNeeded.
    if (editor.language.empty() || editor.lexer->HasOwnLexer())
        pane.Send(SCI_SETLEXER, SCLEX_CONTAINER);
    else
        pane.Send(SCI_SETLEXERLANGUAGE, 0, editor.language.c_str());
    editor.panes.output.Send(SCI_SETLEXER, ErrorListLexer);
    // Set 0 reads "keywords.", set 1 "keywords2." and set 8 "keywords9.". Empty lists are sent as
    // well, or the words of the previous language would stay.
    for (int32_t set = 0; set < 9; ++set) {
        const std::string key = set ? FormatText("keywords%d.", set + 1) : "keywords.";
        pane.Send(SCI_SETKEYWORDS, set, editor.ByFile(key).c_str());
    }
    // The message takes two strings, so the key's address travels in the integer parameter. Empty
    // values are sent, too, and clear what an earlier pass had set.
    for (const char* key : LexerProperties)
        pane.Send(SCI_SETPROPERTY, reinterpret_cast<uintptr_t>(key),
                  editor.EditorProperties.Lookup(key).c_str());
}

// Joins the files of a list separated by semicolons. Empty items and files that can't be read are
// skipped without a word, so "a.api;;b.api" gives the text of two files.
std::string LoadApiFiles(const std::string& list) {
    std::string text, file;
    // The line break after each file keeps its last line from running into the first line of the
    // next.
    for (const std::string& path : SplitText(list, ";"))
        if (!path.empty() && ReadWholeFile(path, file)) text += file + "\n";
    return text;
}

void ApplyFilesOfLanguage(ZedOVOved& editor) {
    const std::string api = editor.ByFile("api.");
    // The files are read again just when the list differs from the last one; a change inside a
    // listed file isn't noticed here.
    if (api != editor.apiFiles) {
        editor.apiFiles = api;
        editor.api->SetText(LoadApiFiles(api));
    }
    const std::string abbreviations = editor.ByFile("abbreviations.");
    // Without a setting the default file is used. As above, the same path as before means no
    // loading.
    const FilePath file =
        abbreviations.empty() ? editor.DefaultAbbreviationFile() : FilePath(abbreviations);
    if (!file.SamePathAs(editor.AbbreviationFile)) {
        editor.AbbreviationFile = file;
        editor.LoadAbbreviationFile();
    }
}

// ---- Typing ----

// Settings name the word characters of ASCII. Letters beyond it belong to words, too, and all other
// characters there count as such.
std::string WithOtherLetters(std::string characters) {
    // The counter is wider than a byte, because a byte could not pass 0xFF and the loop would not
    // end. It adds 128 characters.
    for (int32_t byte = 0x80; byte <= 0xFF; ++byte) characters += static_cast<char>(byte);
    return characters;
}

// Reads what call tips and completion need for the language that ApplyLanguage has chosen. Part of
// it stays in editor.options for the typing code, and part is told to the panes.
void ReadTypingAids(ZedOVOved& editor) {
    EditorOptions& options = editor.options;
    const EditorPropertyFile& properties = editor.EditorProperties;
    // Looks for the language's own setting first and then for the one with a star: for "cpp",
    // "autocomplete.cpp.fillups" and then "autocomplete.*.fillups". An empty own setting counts as
    // missing, so it can't switch off the common one.
    const auto ofLanguage = [&](const char* pattern) {
        const std::string own = properties.LookupExpanded(FormatText(pattern, editor.language));
        return own.empty() ? properties.LookupExpanded(FormatText(pattern, "*")) : own;
    };
    options.braceStyle = properties.LookupNumber("braces." + editor.language + ".style");
    options.callTipIgnoreCase = editor.LanguageSetting("calltip.*.ignorecase") == "1";
    options.callTipWordCharacters = WithOtherLetters(
        editor.LanguageSetting("calltip.*.word.characters", DefaultWordCharacters));
    options.callTipParametersStart = editor.LanguageSetting("calltip.*.parameters.start", "(");
    options.callTipParametersEnd = editor.LanguageSetting("calltip.*.parameters.end", ")");
    options.callTipParametersSeparators =
        editor.LanguageSetting("calltip.*.parameters.separators", ",;");
    options.callTipEndDefinition = editor.LanguageSetting("calltip.*.end.definition");
    options.autoCompleteStartCharacters = ofLanguage("autocomplete.%s.start.characters");
    options.autoCompleteFillUps = ofLanguage("autocomplete.%s.fillups");
    options.autoCompleteIgnoreCase = ofLanguage("autocomplete.%s.ignorecase") == "1";
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_AUTOCSETFILLUPS, 0, options.autoCompleteFillUps.c_str());
    pane.Send(SCI_AUTOCSETIGNORECASE, options.autoCompleteIgnoreCase);
    // The output pane's completion ignores case whatever the setting says.
    editor.panes.output.Send(SCI_AUTOCSETIGNORECASE, true);
    // The list stays open when the caret goes back to where it was opened, and accepting an entry
    // keeps the rest of the word behind the caret.
    pane.Send(SCI_AUTOCSETCANCELATSTART, false);
    pane.Send(SCI_AUTOCSETDROPRESTOFWORD, false);
}

void ReadCharactersAndIndentation(ZedOVOved& editor) {
    EditorOptions& options = editor.options;
    const Pane& pane = editor.panes.editor;
    // Resets the character classes first. The two sets below are sent just when there are settings
    // for them, so those of the previous file's language would stay otherwise.
    pane.Send(SCI_SETCHARSDEFAULT);
    const std::string words = editor.ByFile("word.characters.");
    // The option gets the default characters when the file has no setting, while the pane then
    // keeps its own defaults from the reset above.
    options.wordCharacters = WithOtherLetters(words.empty() ? DefaultWordCharacters : words);
    if (!words.empty()) pane.Send(SCI_SETWORDCHARS, 0, options.wordCharacters.c_str());
    options.whitespaceCharacters = editor.ByFile("whitespace.characters.");
    // Has to come after SCI_SETWORDCHARS, which sets the whitespace characters back to their
    // defaults.
    if (!options.whitespaceCharacters.empty())
        pane.Send(SCI_SETWHITESPACECHARS, 0, options.whitespaceCharacters.c_str());
    // The number is the width of a tab in pixels, not a style. The message also makes tips use the
    // style meant for call tips.
    pane.Send(SCI_CALLTIPUSESTYLE, 32);

    // atoi gives 0 for an empty setting, so both numbers are 0 where nothing is set.
    options.indentMaintain = atoi(editor.ByFile("indent.maintain.").c_str());
    options.statementLookback = atoi(editor.ByFile("statement.lookback.").c_str());
    options.statementIndent = ReadStyleAndWords(editor.ByFile("statement.indent."));
    options.statementEnd = ReadStyleAndWords(editor.ByFile("statement.end."));
    options.blockStart = ReadStyleAndWords(editor.ByFile("block.start."));
    options.blockEnd = ReadStyleAndWords(editor.ByFile("block.end."));
    // Just the first character counts; an empty setting gives 0, the string's end.
    options.preprocessorSymbol = editor.ByFile("preprocessor.symbol.").c_str()[0];
    options.preprocessorStart = editor.ByFile("preprocessor.start.");
    options.preprocessorMiddle = editor.ByFile("preprocessor.middle.");
    options.preprocessorEnd = editor.ByFile("preprocessor.end.");
}

// The component's own numbers of keys.
constexpr int32_t HomeKey = 304, EndKey = 305;

// By "wrap.aware.home.end.keys" and "vc.home.key": both, the first alone, the second alone,
// neither.
struct KeyRow {
    int32_t key, modifiers;
    uint32_t messages[4];
};
// Rows repeat a message where the component makes no difference: End has no form that stops at the
// text, so its columns are equal in pairs, and the rectangular Home has none for wrapped lines, so
// its last two columns repeat the first two.
constexpr KeyRow HomeAndEnd[] = {
    {HomeKey, 0, {SCI_VCHOMEWRAP, SCI_HOMEWRAP, SCI_VCHOME, SCI_HOME}},
    {HomeKey,
     KeyModifier::Shift,
     {SCI_VCHOMEWRAPEXTEND, SCI_HOMEWRAPEXTEND, SCI_VCHOMEEXTEND, SCI_HOMEEXTEND}},
    {HomeKey,
     KeyModifier::Shift | KeyModifier::Alt,
     {SCI_VCHOMERECTEXTEND, SCI_HOMERECTEXTEND, SCI_VCHOMERECTEXTEND, SCI_HOMERECTEXTEND}},
    {EndKey, 0, {SCI_LINEENDWRAP, SCI_LINEENDWRAP, SCI_LINEEND, SCI_LINEEND}},
    {EndKey,
     KeyModifier::Shift,
     {SCI_LINEENDWRAPEXTEND, SCI_LINEENDWRAPEXTEND, SCI_LINEENDEXTEND, SCI_LINEENDEXTEND}},
};

void AssignKeys(ZedOVOved& editor) {
    const bool minds = editor.EditorProperties.LookupNumber("wrap.aware.home.end.keys");
    const bool toText = editor.EditorProperties.LookupNumber("vc.home.key", 1);
    // Picks the column in the order given at KeyRow. With "wrap.aware.home.end.keys" at 1 and
    // "vc.home.key" at 0 it is 0 + 1 = 1, and Home sends SCI_HOMEWRAP.
    const size_t column = (minds ? 0 : 2) + (toText ? 0 : 1);
    for (const KeyRow& row : HomeAndEnd)
        AssignEditorKey(editor, row.key, row.modifiers, row.messages[column]);
    AssignEditorKey(editor, 'L', KeyModifier::Control | KeyModifier::Shift, SCI_LINEDELETE);
}

// ---- Margins and markers ----

enum MarkerShape {
    // These are the component's numbers of shapes. Names without a value count on from the one
    // before, from Minus = 7 to CircleMinusConnected = 21, so a name put in between would shift
    // those after it.
    Circle,
    RoundRectangle,
    Arrow,
    ArrowDown = 6,
    Minus,
    Plus,
    VerticalLine,
    Corner,
    Tee,
    BoxPlus,
    BoxPlusConnected,
    BoxMinus,
    BoxMinusConnected,
    CurvedCorner,
    CurvedTee,
    CirclePlus,
    CirclePlusConnected,
    CircleMinus,
    CircleMinusConnected,
    // Stands last but has a value of its own, below ArrowDown; it draws nothing.
    NoShape = 5,
};

void SetupMarker(const Pane& pane, int marker, int shape, uint32_t fore, uint32_t back) {
    pane.Send(SCI_MARKERDEFINE, marker, intptr_t{shape});
    pane.Send(SCI_MARKERSETFORE, marker, intptr_t{fore});
    pane.Send(SCI_MARKERSETBACK, marker, intptr_t{back});
}

// The component reserves 25 to 31 for folding: 31 is an open header, 30 a closed one, 29 a line
// inside, 28 the last line, 25 and 26 a closed and an open header within another fold, and 27 the
// end of such an inner fold. The shapes in FoldScheme go by position in this array, so the two
// orders have to match.
constexpr int FoldMarkers[] = {31, 30, 29, 28, 25, 26, 27};
struct FoldScheme {
    int shapes[7];  // of the markers above
    uint32_t fore, back;
};
// "fold.symbols" is the index. The colours go to the pane without Colour(), which is right for
// greys, whose bytes are equal in either order; another colour would have to be turned round.
constexpr FoldScheme FoldSchemes[] = {
    {{ArrowDown, Arrow, NoShape, NoShape, NoShape, NoShape, NoShape}, 0x000000, 0x000000},
    {{Minus, Plus, NoShape, NoShape, NoShape, NoShape, NoShape}, 0xFFFFFF, 0x000000},
    {{CircleMinus, CirclePlus, VerticalLine, CurvedCorner, CirclePlusConnected,
      CircleMinusConnected, CurvedTee},
     0xFFFFFF,
     0x404040},
    {{BoxMinus, BoxPlus, VerticalLine, Corner, BoxPlusConnected, BoxMinusConnected, Tee},
     0xFFFFFF,
     0x808080},
};

void ApplyFolding(ZedOVOved& editor) {
    constexpr int Symbols = 0, FoldMargin = 2;
    // Bits 25 to 31, the markers in FoldMarkers. Bookmarks and other markers with lower numbers
    // don't appear in this margin.
    constexpr uint32_t FoldMask = 0xFE000000;
    const Pane& pane = editor.panes.editor;
    const EditorOptions& options = editor.options;
    // Changes of folds are reported in any case, since HandleModified acts on them. With
    // "undo.redo.lazy" the pane is silent about text changes, so ShowWhatCanBeUndone isn't called
    // for each of them.
    int events = SC_MOD_CHANGEFOLD;
    if (!editor.EditorProperties.LookupNumber("undo.redo.lazy"))
        events |= SC_MOD_INSERTTEXT | SC_MOD_DELETETEXT | SC_LASTSTEPINUNDOREDO;
    pane.Send(SCI_SETMODEVENTMASK, events);
    pane.Send(SCI_SETMARGINTYPEN, FoldMargin, intptr_t{Symbols});
    // A width of 0 hides the margin and leaves foldMarginWidth as it is for later.
    pane.Send(SCI_SETMARGINWIDTHN, FoldMargin,
              intptr_t{options.foldMargin ? options.foldMarginWidth : 0});
    pane.Send(SCI_SETMARGINMASKN, FoldMargin, intptr_t{FoldMask});
    // Without this the pane sends no SCN_MARGINCLICK for the margin, and clicks there could not
    // fold.
    pane.Send(SCI_SETMARGINSENSITIVEN, FoldMargin, intptr_t{true});
    // Unsigned, so a negative number becomes a huge one and fails the same test as one that is too
    // large. In both cases the fold markers stay as they were.
    const size_t scheme = editor.EditorProperties.LookupNumber("fold.symbols");
    if (scheme >= std::size(FoldSchemes)) return;
    const FoldScheme& chosen = FoldSchemes[scheme];
    for (size_t i = 0; i < std::size(FoldMarkers); ++i)
        SetupMarker(pane, FoldMarkers[i], chosen.shapes[i], chosen.fore, chosen.back);
}

// The header gives 15 columns, 15 rows, 4 colours and 1 character for a pixel, so each row has to
// keep 15 characters. The first line must stay, too: by it the component tells a picture's text
// from an array of lines.
constexpr char BookmarkPicture[] = R"(/* XPM */
static char *bookmark[] = {
"15 15 4 1",
"  c None",
". c #0B4A8A",
"+ c #3F8FD9",
"o c #A9D2F7",
"               ",
"   .........   ",
"   .ooooooo.   ",
"   .o+++++o.   ",
"   .o+++++o.   ",
"   .o+++++o.   ",
"   .o+++++o.   ",
"   .o+++++o.   ",
"   .o+++++o.   ",
"   .o++.++o.   ",
"   .o+. .+o.   ",
"   .o.   .o.   ",
"   ..     ..   ",
"   .       .   ",
"               "};
)";

void ApplyMarkers(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const EditorPropertyFile& properties = editor.EditorProperties;
    // Takes defaults as 0xRRGGBB and reads settings such as "stoppoint.fore" and "stoppoint.back"
    // from the common start of their names.
    const auto setup = [&](int marker, int shape, const std::string& name, uint32_t fore,
                           uint32_t back) {
        SetupMarker(pane, marker, shape, ColourSetting(editor, name + ".fore", Colour(fore)),
                    ColourSetting(editor, name + ".back", Colour(back)));
    };
    setup(ExecutionPointMarker, Arrow, "stoppoint", 0xFF0000, 0xFFFF00);
    setup(BreakpointMarker, RoundRectangle, "breakpoint", 0xFF0000, 0xFFFF00);
    setup(BookmarkMarker, Circle, "bookmark", 0x00007F, 0x80FFFF);
    pane.Send(SCI_MARKERSETALPHA, BookmarkMarker,
              intptr_t{properties.LookupNumber("bookmark.alpha", 256)});
    // A picture from the settings wins. Otherwise the built-in one replaces the circle defined
    // above, unless "bookmark.fore" is set: then the circle stays, as a picture would not show the
    // chosen colour.
    const std::string picture = properties.Lookup("bookmark.pixmap");
    // The component takes anything else for the addresses of lines.
    if (picture.starts_with("/* XPM */"))
        pane.Send(SCI_MARKERDEFINEPIXMAP, BookmarkMarker, picture.c_str());
    else if (properties.Lookup("bookmark.fore").empty())
        pane.Send(SCI_MARKERDEFINEPIXMAP, BookmarkMarker, BookmarkPicture);
}

void ApplyMargins(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    EditorOptions& options = editor.options;
    // The component ignores the first parameter of these two messages; the width goes into the
    // second.
    Send(editor, To::Both, SCI_SETMARGINLEFT, 0, properties.LookupNumber("blank.margin.left", 1));
    Send(editor, To::Both, SCI_SETMARGINRIGHT, 0, properties.LookupNumber("blank.margin.right", 1));
    editor.panes.editor.Send(SCI_SETMARGINWIDTHN, 1,
                             intptr_t{options.margin ? options.marginWidth : 0});
    // The text holds a number and perhaps a plus sign: for "4+" atoi stops at the sign and gives
    // 4, and the sign lets the margin grow with the line count. A missing or zero width becomes 4.
    const std::string width = properties.Lookup("line.margin.width");
    options.lineNumbersWidth = atoi(width.c_str());
    if (!options.lineNumbersWidth) options.lineNumbersWidth = 4;
    options.lineNumbersExpand = width.find('+') != width.npos;
    // Comes after the options above have been filled.
    UpdateLineNumberMargin(editor);
}

// "extension." names it, beside the file, at home, or wherever the name leads.
void LoadScriptOfExtension(ZedOVOved& editor) {
    // Without an extension the name stays empty, and nothing is looked for.
    const FilePath name = editor.extension ? FilePath(editor.ByFile("extension.")) : FilePath();
    if (!name.HasPath()) return;
    // The first file that exists is loaded and the others are not tried, so a script beside the
    // file hides one of the same name at home.
    for (const FilePath& path : {FilePath(editor.currentPath.DirectoryPart(), name),
                                 FilePath(editor.homeDirectory, name), name}) {
        if (!path.Exists()) continue;
        editor.Tell(&Extension::LoadScript, path);
        return;
    }
}

}  // namespace

void ReadStartupFlags(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    EditorOptions& options = editor.options;
    ReadFlags(editor, StartupFlags);
    // A width of 0 hides the margin, but 20 is stored as its width, so that showing it later gives
    // one that can be seen. The fold margin below works alike, except that it is shown when
    // nothing is set.
    const int32_t margin = atoi(properties.Lookup("margin.width").c_str());
    options.margin = margin != 0;
    options.marginWidth = margin ? margin : 20;
    const int32_t foldMargin = properties.LookupNumber("fold.margin.width", 14);
    options.foldMargin = foldMargin != 0;
    options.foldMarginWidth = foldMargin ? foldMargin : 14;
    editor.find->matchCase = properties.LookupNumber("find.replace.matchcase");
    editor.find->regExp = properties.LookupNumber("find.replace.regexp");
    editor.find->escapes = properties.LookupNumber("find.replace.escapes");
    editor.find->wrap = properties.LookupNumber("find.replace.wrap", 1);
}

// Depends on the wrap flags from ReadStartupFlags and on the wrap style from ApplyAllSettings; run
// before them, it would use whatever those fields held.
void ApplyStartupSettings(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    const EditorOptions& options = editor.options;
    const Pane &pane = editor.panes.editor, &output = editor.panes.output;
    SetWhitespaceView(editor, properties.LookupNumber("view.whitespace"));
    pane.Send(SCI_SETINDENTATIONGUIDES, properties.LookupNumber("view.indentation.guides"));
    pane.Send(SCI_SETVIEWEOL, properties.LookupNumber("view.eol"));
    pane.Send(SCI_SETZOOM, properties.LookupNumber("magnification"));
    output.Send(SCI_SETZOOM, properties.LookupNumber("output.magnification"));
    // Mode 0 turns wrapping off; the style matters only while it is on.
    pane.Send(SCI_SETWRAPMODE, options.wrap ? options.wrapStyle : 0);
    output.Send(SCI_SETWRAPMODE, options.wrapOutput ? options.wrapStyle : 0);
}

void ApplyAllSettings(ZedOVOved& editor) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    // Old scripts go before new settings are applied, and LoadScriptOfExtension brings in the one
    // for this file at the end, when the panes are set up.
    editor.Tell(&Extension::ClearScripts);
    ApplyLanguage(editor);
    // Both names stand for the same directory. They are defined before ApplyFilesOfLanguage, whose
    // settings hold paths.
    editor.EditorProperties.DefineText("RorudAdivuvaZira", editor.homeDirectory.Text());
    editor.EditorProperties.DefineText("ZarozUserHome", editor.homeDirectory.Text());
    ApplyFilesOfLanguage(editor);
    // With "eol.auto" on, the property doesn't override the line ends in use.
    if (!properties.LookupNumber("eol.auto")) ApplyEolModeProperty(editor);
    ApplyCodePages(editor);
    editor.options.wrapStyle = properties.LookupNumber("wrap.style", 1);
    editor.options.outputScroll = properties.LookupNumber("output.scroll", 1);
    for (const NumberRow& row : PaneNumbers)
        Send(editor, row.to, row.message, properties.LookupNumber(row.key, row.otherwise));
    ReadFlags(editor, Flags);
    ApplyCaret(editor);
    ApplyColours(editor);
    ReadTypingAids(editor);
    // Fonts come before the margins, because the width of the line number margin goes with the
    // size of the text, as its update on SCN_ZOOM shows.
    ApplyFontSettings(editor);
    ApplyMargins(editor);
    ReadCharactersAndIndentation(editor);
    AssignKeys(editor);
    RebuildToolsMenu(editor, editor.macros->enabled);
    ApplyFolding(editor);
    ApplyMarkers(editor);
    LoadScriptOfExtension(editor);
}
