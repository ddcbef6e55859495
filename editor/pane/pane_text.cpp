#include "editor/pane/pane_text.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "base/encodings.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"

namespace {

int32_t Ask(const Pane& pane, uint32_t message, uintptr_t first = 0) {
    return static_cast<int32_t>(pane.Send(message, first));
}

char CharacterAt(const Pane& pane, int32_t position) {
    return static_cast<char>(pane.Send(SCI_GETCHARAT, position));
}

void StripLineEnd(std::string& text) {
    if (text.ends_with("\r\n"))
        text.resize(text.size() - 2);
    else if (text.ends_with('\r') || text.ends_with('\n'))
        text.pop_back();
}

// Names of files, and properties, have the encoding of paths.
std::string PathText(const std::string& utf8) {
    return WideToText(Utf8ToWide(utf8));
}

}  // namespace

// ---- Any pane ----

int32_t DocumentLength(const Pane& pane) {
    return Ask(pane, SCI_GETLENGTH);
}
int32_t LineOfPosition(const Pane& pane, int32_t position) {
    return Ask(pane, SCI_LINEFROMPOSITION, position);
}
int32_t LineStart(const Pane& pane, int32_t line) {
    return Ask(pane, SCI_POSITIONFROMLINE, line);
}
int32_t CaretLine(const Pane& pane) {
    return LineOfPosition(pane, Ask(pane, SCI_GETCURRENTPOS));
}
int32_t CaretOffsetInLine(const Pane& pane) {
    return Ask(pane, SCI_GETCURRENTPOS) - LineStart(pane, CaretLine(pane));
}
int32_t LineLength(const Pane& pane, int32_t line) {
    return Ask(pane, SCI_GETLINEENDPOSITION, line) - LineStart(pane, line);
}
int32_t FirstVisibleDocumentLine(const Pane& pane) {
    return Ask(pane, SCI_DOCLINEFROMVISIBLE, Ask(pane, SCI_GETFIRSTVISIBLELINE));
}

TextRange GetSelectionRange(const Pane& pane) {
    return {Ask(pane, SCI_GETSELECTIONSTART), Ask(pane, SCI_GETSELECTIONEND)};
}
void SetSelectionRange(const Pane& pane, int32_t anchor, int32_t caret) {
    pane.Send(SCI_SETSEL, anchor, caret);
}

std::string LineEnd(const Pane& pane) {
    const intptr_t mode = pane.Send(SCI_GETEOLMODE);
    return mode == SC_EOL_CRLF ? "\r\n" : mode == SC_EOL_CR ? "\r" : "\n";
}

std::string GetPaneRange(const Pane& pane, int32_t start, int32_t end) {
    const int32_t length = DocumentLength(pane);
    start = std::clamp(start, 0, length);
    end = std::clamp(end, start, length);
    const auto text = reinterpret_cast<const char*>(
        start < end ? pane.Send(SCI_GETRANGEPOINTER, start, end - start) : 0);
    return text ? std::string(text, end - start) : "";
}
std::string GetPaneLine(const Pane& pane, int32_t line) {
    return GetPaneRange(pane, LineStart(pane, line), Ask(pane, SCI_GETLINEENDPOSITION, line));
}
std::string CopyLineText(const Pane& pane, int32_t line, int32_t mostBytes) {
    if (line < 0) line = CaretLine(pane);
    const int32_t start = LineStart(pane, line);
    return GetPaneRange(pane, start, start + std::min(LineLength(pane, line), mostBytes));
}
bool HasTwoByteCharacters(int32_t codePage) {
    CPINFO info{};
    return codePage != SC_CP_UTF8 && GetCPInfo(codePage, &info) && info.MaxCharSize == 2;
}
std::string WithoutSecondBytes(std::string text, int32_t codePage) {
    if (!HasTwoByteCharacters(codePage)) return text;
    for (size_t at = 0; at < text.size(); ++at)
        if (FirstCharacterLength(std::string_view(text).substr(at), codePage) == 2) {
            text[at + 1] = text[at];
            ++at;
        }
    return text;
}

int32_t GetLineIndent(const Pane& pane, int32_t line) {
    return Ask(pane, SCI_GETLINEINDENTATION, line);
}
int32_t GetLineIndentPos(const Pane& pane, int32_t line) {
    return Ask(pane, SCI_GETLINEINDENTPOSITION, line);
}

void SetLineIndent(const Pane& pane, int32_t line, int32_t indent) {
    if (indent < 0) return;
    const TextRange selection = GetSelectionRange(pane);
    const int32_t before = GetLineIndentPos(pane, line);
    pane.Send(SCI_SETLINEINDENTATION, line, indent);
    const int32_t after = GetLineIndentPos(pane, line);
    const auto adjusted = [&](int32_t position) {
        if (position >= before) return position + after - before;
        return std::min(position, after);
    };
    SetSelectionRange(pane, adjusted(selection.start), adjusted(selection.end));
}

bool IsBlankRange(const Pane& pane, int32_t start, int32_t end) {
    return GetPaneRange(pane, start, end).find_first_not_of(" \t") == std::string::npos;
}

// ---- Words ----

bool IsWordCharForSelection(const ZedOVOved&, char character) {
    return character && !strchr("\t\n\r !\"#$%&'()*+,-./:;<=>?@[\\]^`{|}~", character);
}
bool IsFileNameCharForSelection(const ZedOVOved&, char character) {
    return character && !strchr("\t\n\r \"$%'*,;<>?[]^`{|}", character);
}
bool IsLexerWordCharForSelection(const ZedOVOved& editor, char character) {
    const std::string& characters = editor.options.wordCharacters;
    if (characters.empty()) return IsWordCharForSelection(editor, character);
    return character && characters.find(character) != characters.npos;
}

std::string GrabExtendedRange(const ZedOVOved& editor, const Pane& pane, TextRange& range,
                              CharacterClass belongs, bool stripLineEnd) {
    if (range.IsEmpty() && belongs) {
        const int32_t length = DocumentLength(pane);
        // The first byte of a character tells.
        const auto before = [&] { return Ask(pane, SCI_POSITIONBEFORE, range.start); };
        while (range.start > 0 && belongs(editor, CharacterAt(pane, before())))
            range.start = before();
        while (range.end < length && belongs(editor, CharacterAt(pane, range.end)))
            range.end = Ask(pane, SCI_POSITIONAFTER, range.end);
    }
    std::string text = editor.DecodeDialogText(GetPaneRange(pane, range.start, range.end));
    if (stripLineEnd) StripLineEnd(text);
    return text;
}

std::string GrabSelectionExtended(ZedOVOved& editor, CharacterClass belongs, bool stripLineEnd) {
    const Pane& pane = editor.panes.Focused();
    TextRange range = GetSelectionRange(pane);
    return GrabExtendedRange(editor, pane, range, belongs, stripLineEnd);
}
std::string GrabSelectionOrWord(ZedOVOved& editor, bool stripLineEnd) {
    return GrabSelectionExtended(editor, IsLexerWordCharForSelection, stripLineEnd);
}
std::string GrabSelectionOrFileName(ZedOVOved& editor) {
    return PathText(GrabSelectionExtended(editor, IsFileNameCharForSelection, true));
}

std::string ReadTagAddressAfterSelection(ZedOVOved& editor) {
    const Pane& pane = editor.panes.Focused();
    const int32_t end = GetSelectionRange(pane).end;
    const int32_t line = LineOfPosition(pane, end);
    // The character at the selection's end is not looked at.
    std::string text =
        GetPaneRange(pane, end + 1, static_cast<int32_t>(pane.Send(SCI_GETLINEENDPOSITION, line)));
    for (size_t tab = 0; (tab = text.find('\t', tab)) != text.npos; ++tab) {
        const std::string address = text.substr(tab + 1);
        if (address.starts_with("/^")) return address.substr(2, address.find("$/", 2) - 2);
        if (!address.empty() && isdigit(static_cast<uint8_t>(address[0])))
            return address.substr(0, address.find_first_not_of("0123456789"));
    }
    return "";
}

void PublishSelectionProperties(ZedOVOved& editor) {
    EditorPropertyFile& properties = editor.EditorProperties;
    properties.DefineText("CurrentSelection",
                          PathText(GrabSelectionExtended(editor, nullptr, false)));
    properties.DefineText("CurrentWord", PathText(GrabSelectionOrWord(editor, true)));
    const Pane& pane = editor.panes.Focused();
    const TextRange range = GetSelectionRange(pane);
    properties.DefineNumber("SelectionStartLine", LineOfPosition(pane, range.start) + 1);
    properties.DefineNumber("SelectionStartColumn", Ask(pane, SCI_GETCOLUMN, range.start) + 1);
    properties.DefineNumber("SelectionEndLine", LineOfPosition(pane, range.end) + 1);
    properties.DefineNumber("SelectionEndColumn", Ask(pane, SCI_GETCOLUMN, range.end) + 1);
}

// ---- The editor pane's view ----

void RevealRange(ZedOVOved& editor, int32_t start, int32_t end, bool enforcePolicy) {
    const Pane& pane = editor.panes.editor;
    const auto [first, last] =
        std::minmax({LineOfPosition(pane, start), LineOfPosition(pane, end)});
    for (int32_t line = first; line <= last; ++line)
        pane.Send(enforcePolicy ? SCI_ENSUREVISIBLEENFORCEPOLICY : SCI_ENSUREVISIBLE, line);
}

void GoToLineRevealed(ZedOVOved& editor, int32_t line) {
    const Pane& pane = editor.panes.editor;
    pane.Send(SCI_ENSUREVISIBLEENFORCEPOLICY, line);
    pane.Send(SCI_GOTOLINE, line);
}

void SetWhitespaceView(ZedOVOved& editor, bool show) {
    enum { Invisible, Always, AfterIndentation };
    editor.panes.editor.Send(SCI_SETVIEWWS, !show ? Invisible
                                            : editor.options.indentationWhitespaceVisible
                                                ? Always
                                                : AfterIndentation);
}

void AssignEditorKey(ZedOVOved& editor, int32_t key, int32_t modifiers, uint32_t message) {
    editor.panes.editor.Send(SCI_ASSIGNCMDKEY, key | modifiers << 16, message);
}

void UpdateLineNumberMargin(ZedOVOved& editor) {
    const Pane& pane = editor.panes.editor;
    const EditorOptions& options = editor.options;
    intptr_t width = 0;
    if (options.lineNumbers) {
        int32_t digits = options.lineNumbersWidth;
        if (options.lineNumbersExpand) {
            const auto needed = std::to_string(pane.Send(SCI_GETLINECOUNT)).size();
            digits = std::max(digits, static_cast<int32_t>(needed));
        }
        width = 4 + digits * pane.Send(SCI_TEXTWIDTH, STYLE_LINENUMBER, "9");
    }
    pane.Send(SCI_SETMARGINWIDTHN, 0, width);
}
