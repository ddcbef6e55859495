// Reading and moving in a pane's text: lines, ranges, the selection, the word at the caret.
//
// Positions are bytes and lines count from 0. A position outside the text counts as its nearer end.
#pragma once

#include <cstdint>
#include <string>

#include "editor/core/panes.h"

class ZedOVOved;

struct TextRange {
    int32_t start, end;
    bool IsEmpty() const { return start == end; }
};

// ---- Any pane ----

int32_t DocumentLength(const Pane& pane);
int32_t CaretLine(const Pane& pane);
int32_t CaretOffsetInLine(const Pane& pane);
int32_t LineLength(const Pane& pane, int32_t line);  // without its end
int32_t FirstVisibleDocumentLine(const Pane& pane);
int32_t LineOfPosition(const Pane& pane, int32_t position);
int32_t LineStart(const Pane& pane, int32_t line);
TextRange GetSelectionRange(const Pane& pane);
void SetSelectionRange(const Pane& pane, int32_t anchor, int32_t caret);

std::string LineEnd(const Pane& pane);  // that new lines get

std::string GetPaneRange(const Pane& pane, int32_t start, int32_t end);
std::string GetPaneLine(const Pane& pane, int32_t line);  // without its end
// A negative line is that of the caret. At most `mostBytes` of it.
std::string CopyLineText(const Pane& pane, int32_t line, int32_t mostBytes);
bool HasTwoByteCharacters(int32_t codePage);
// For whoever looks for single characters in a text: the second byte of an East Asian one, which
// can look like any, is replaced by the first.
std::string WithoutSecondBytes(std::string text, int32_t codePage);

int32_t GetLineIndent(const Pane& pane, int32_t line);  // in columns
int32_t GetLineIndentPos(const Pane& pane, int32_t line);
// Keeps the selection on its text. A negative indentation does nothing.
void SetLineIndent(const Pane& pane, int32_t line, int32_t indent);
bool IsBlankRange(const Pane& pane, int32_t start, int32_t end);

// ---- Words ----

bool IsWordCharForSelection(const ZedOVOved& editor, char character);
bool IsFileNameCharForSelection(const ZedOVOved& editor, char character);
// By the settings of the file.
bool IsLexerWordCharForSelection(const ZedOVOved& editor, char character);
using CharacterClass = bool (*)(const ZedOVOved& editor, char character);

// An empty range is widened over characters of the class; the range says how far.
std::string GrabExtendedRange(const ZedOVOved& editor, const Pane& pane, TextRange& range,
                              CharacterClass belongs, bool stripLineEnd);
// Of the focused pane. Without a class it is the selection alone.
std::string GrabSelectionExtended(ZedOVOved& editor, CharacterClass belongs, bool stripLineEnd);
std::string GrabSelectionOrWord(ZedOVOved& editor, bool stripLineEnd);
std::string GrabSelectionOrFileName(ZedOVOved& editor);
// Where a line of a tags file points: a number or a text, behind a tab that follows the selection.
std::string ReadTagAddressAfterSelection(ZedOVOved& editor);
// "CurrentSelection", "CurrentWord" and where they are, for commands that name them.
void PublishSelectionProperties(ZedOVOved& editor);

// ---- The editor pane's view ----

// Unfolds what hides the lines.
void RevealRange(ZedOVOved& editor, int32_t start, int32_t end, bool enforcePolicy);
void GoToLineRevealed(ZedOVOved& editor, int32_t line);
void SetWhitespaceView(ZedOVOved& editor, bool show);
// Modifiers: `KeyModifier` in settings/command_names.h.
void AssignEditorKey(ZedOVOved& editor, int32_t key, int32_t modifiers, uint32_t message);
// After anything that changes how wide the numbers are, or whether they are shown.
void UpdateLineNumberMargin(ZedOVOved& editor);
