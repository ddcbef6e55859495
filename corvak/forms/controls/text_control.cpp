#include "corvak/forms/controls/text_control.h"

#include <algorithm>

#include "corvak/forms/controls/answers.h"
#include "corvak/forms/controls/clipboard_text.h"
#include "corvak/forms/controls/window_text.h"

namespace corvak {

ETextControl::ETextControl(int32_t typeId) : EControl(typeId) {
    background_.value = 0x00FFFFFF;
}

void ETextControl::MarkChildren() {
    EControl::MarkChildren();
    onChange_.MarkData();
}

// ---- Members ----

const Property ETextControl::properties[] = {
    {"Text", Reads<&ETextControl::GetText>, Writes<&ETextControl::SetText>},
    {"SelText|SelectedText", Reads<&ETextControl::GetSelectedText>,
     Writes<&ETextControl::SetSelectedText>},
    {"IsModified", Reads<&ETextControl::GetModified>, Writes<&ETextControl::SetModified>},
    {"StartSel", Reads<&ETextControl::GetStart>, Writes<&ETextControl::SetStart>},
    {"EndSel", Reads<&ETextControl::GetEnd>, Writes<&ETextControl::SetEnd>},
    {"OnChange", Reads<&ETextControl::onChange_>, Writes<&ETextControl::onChange_>},
};
const Method ETextControl::methods[] = {
    {"InsertText", AnswersStatus<&ETextControl::InsertText>, "Text"},
    {"Undo", Calls<&ETextControl::Undo>},
    {"Clear", Calls<&ETextControl::Clear>},
    {"Cut", Calls<&ETextControl::Cut>},
    {"Copy", Calls<&ETextControl::Copy>},
    {"Paste", Calls<&ETextControl::Paste>},
    {"SelectAll", Calls<&ETextControl::SelectAll>},
    {"LoadTextFromFile|LoadFromTextFile", AnswersStatus<&ETextControl::LoadTextFromFile>,
     "FileName"},
    {"SaveTextToFile", AnswersStatus<&ETextControl::SaveTextToFile>},
};
const Members ETextControl::members{properties, methods, nullptr, &EControl::members};

const Property ETextControl::lineProperties[] = {
    {"LineCount", Reads<&ETextControl::GetLineCount>},
    {"CurrentLine", Reads<&ETextControl::GetCurrentLine>, Writes<&ETextControl::SetCurrentLine>},
    {"CurrentCol", Reads<&ETextControl::GetCurrentColumn>, Writes<&ETextControl::SetCurrentColumn>},
};
const Method ETextControl::lineMethods[] = {
    {"GetLine", Calls<&ETextControl::GetLine>, "Number"},
};
const Members ETextControl::membersWithLines{lineProperties, lineMethods, nullptr,
                                             &ETextControl::members};

// ---- The window ----

int32_t ETextControl::ContentWidth() const {
    return ScaleByFont(numChars_ > 0 ? numChars_ : 12, 1).cx;
}

int32_t ETextControl::ContentHeight() const {
    if (numLines_ > 1) return numLines_ * (GetFontMetrics().height + 4);
    return MeasureText("M").cy + 8;
}

void ETextControl::OnWindowMade() {
    Send(EM_SETLIMITTEXT);  // the most that there can be, instead of 30,000 characters
}

void ETextControl::SaveWindowState() {
    const std::wstring shown = Shown();
    const Selection selection = GetSelection();
    const auto placeInStored = [&](int32_t place) {
        return static_cast<int32_t>(ForScript(shown.substr(0, place)).size());
    };
    selection_ = {placeInStored(selection.start), placeInStored(selection.end)};
    text_ = ForScript(shown);
    modified_ = GetModified();
    lineCount_ = GetLineCount();
}

void ETextControl::RestoreWindowState() {
    const auto placeInWindow = [&](int32_t place) {
        return static_cast<int32_t>(ForWindow(text_.substr(0, place)).size());
    };
    restoring_ = true;
    Show(ForWindow(text_));
    SetSelection({placeInWindow(selection_.start), placeInWindow(selection_.end)});
    SetModified(modified_);
    restoring_ = false;
}

bool ETextControl::OnCommand(int32_t code) {
    if (code != EN_CHANGE || changing_) return false;
    changing_ = true;
    const bool fired = FireChange(onChange_);
    changing_ = false;
    return fired;
}

std::wstring ETextControl::Shown() const {
    return corvak::WindowText(GetWindow());
}

void ETextControl::Show(const std::wstring& text) {
    Send(WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

void ETextControl::ReplaceSelection(const std::wstring& text) {
    Send(EM_REPLACESEL, true, reinterpret_cast<LPARAM>(text.c_str()));
}

// ---- Texts ----

static std::wstring WithLineEnds(const std::wstring& text, const wchar_t* lineEnd) {
    std::wstring changed;
    changed.reserve(text.size());
    for (size_t place = 0; place < text.size(); ++place) {
        const wchar_t character = text[place];
        if (character == L'\r' && place + 1 < text.size() && text[place + 1] == L'\n') continue;
        if (character == L'\r' || character == L'\n')
            changed += lineEnd;
        else
            changed += character;
    }
    return changed;
}

std::wstring ETextControl::ForWindow(const std::wstring& text) const {
    return LineEnd() ? WithLineEnds(text, LineEnd()) : text;
}

std::wstring ETextControl::ForScript(const std::wstring& text) const {
    return LineEnd() ? WithLineEnds(text, feedsOnly_ ? L"\n" : L"\r\n") : text;
}

void ETextControl::NoteLineEnds(const std::wstring& text) {
    if (text.find(L'\n') != text.npos) feedsOnly_ = text.find(L'\r') == text.npos;
}

std::wstring ETextControl::GetWideText() const {
    return GetWindow() ? ForScript(Shown()) : text_;
}

std::string ETextControl::GetText() const {
    return TextFromWide(GetWideText());
}

void ETextControl::SetText(const std::string& text) {
    const std::wstring wide = TextToWide(text);
    NoteLineEnds(wide);
    if (GetWindow() && changing_)
        Correct(wide);
    else if (GetWindow())
        Show(ForWindow(wide));
    else
        text_ = wide;
}

// The text may have become shorter than the selection.
std::wstring ETextControl::GetStoredSelection() const {
    const int32_t length = static_cast<int32_t>(text_.size());
    const int32_t start = std::min(selection_.start, length);
    return text_.substr(start, std::max(0, selection_.end - start));
}

// The caret stands behind the new text then, as in a window.
void ETextControl::ReplaceStored(Selection selection, const std::wstring& text) {
    const int32_t length = static_cast<int32_t>(text_.size());
    const int32_t start = std::min(selection.start, length);
    text_.replace(start, std::max(0, selection.end - start), text);
    selection_.start = selection_.end = start + static_cast<int32_t>(text.size());
}

std::string ETextControl::GetSelectedText() const {
    if (!GetWindow()) return TextFromWide(GetStoredSelection());
    const Selection selection = GetSelection();
    return TextFromWide(
        ForScript(Shown().substr(selection.start, selection.end - selection.start)));
}

void ETextControl::SetSelectedText(const std::string& text) {
    const std::wstring wide = TextToWide(text);
    NoteLineEnds(wide);
    if (GetWindow())
        ReplaceSelection(ForWindow(wide));
    else
        ReplaceStored(selection_, wide);
}

// Without a window what is selected stays.
void ETextControl::Insert(const std::wstring& text) {
    NoteLineEnds(text);
    if (GetWindow())
        ReplaceSelection(ForWindow(text));
    else
        ReplaceStored({selection_.start, selection_.start}, text);
}

void ETextControl::InsertText(const std::optional<std::string>& text) {
    if (text) Insert(TextToWide(*text));
}

bool ETextControl::GetModified() const {
    return GetWindow() ? Send(EM_GETMODIFY) != 0 : modified_;
}

void ETextControl::SetModified(bool modified) {
    modified_ = modified;
    Send(EM_SETMODIFY, modified);
}

// ---- The selection ----

ETextControl::Selection ETextControl::GetSelection() const {
    if (!GetWindow()) return selection_;
    DWORD start = 0, end = 0;
    Send(EM_GETSEL, reinterpret_cast<WPARAM>(&start), reinterpret_cast<LPARAM>(&end));
    return {static_cast<int32_t>(start), static_cast<int32_t>(end)};
}

void ETextControl::SetSelection(Selection selection) {
    if (!GetWindow()) {
        selection_ = selection;
        return;
    }
    Send(EM_SETSEL, selection.start, selection.end);
    Send(EM_SCROLLCARET);
}

// A pair of units is one character.
static bool IsSecondOfPair(std::wstring_view text, size_t place) {
    return place && place < text.size() && IS_SURROGATE_PAIR(text[place - 1], text[place]);
}

static int32_t CountCharacters(std::wstring_view text) {
    int32_t count = 0;
    for (size_t place = 0; place < text.size(); ++place) count += !IsSecondOfPair(text, place);
    return count;
}

static size_t SkipCharacters(std::wstring_view text, int32_t count) {
    size_t place = 0;
    for (; count > 0 && place < text.size(); --count)
        place += IsSecondOfPair(text, place + 1) ? 2 : 1;
    return place;
}

// Without a window, places behind the text are kept: it may still come.
int32_t ETextControl::CharactersUpTo(int32_t place) const {
    if (GetWindow()) return CountCharacters(ForScript(Shown().substr(0, place)));
    const int32_t behind = std::max(0, place - static_cast<int32_t>(text_.size()));
    return CountCharacters(std::wstring_view(text_).substr(0, place)) + behind;
}

int32_t ETextControl::PlaceOf(int32_t characters) const {
    if (GetWindow()) {
        const std::wstring text = ForScript(Shown());
        return static_cast<int32_t>(
            ForWindow(text.substr(0, SkipCharacters(text, characters))).size());
    }
    return static_cast<int32_t>(SkipCharacters(text_, characters)) +
           std::max(0, characters - CountCharacters(text_));
}

// While somebody types: the caret keeps its distance from the end, lines stay where he sees them,
// and what he has modified stays so.
void ETextControl::Correct(const std::wstring& text) {
    if (ForWindow(text) == Shown()) return;
    const auto length = [&] { return CountCharacters(GetWideText()); };
    const Selection selection = GetSelection();
    const int32_t behindStart = length() - CharactersUpTo(selection.start);
    const int32_t behindEnd = length() - CharactersUpTo(selection.end);
    const LRESULT firstLine = Send(EM_GETFIRSTVISIBLELINE);
    const bool modified = GetModified();
    Show(ForWindow(text));
    Send(EM_LINESCROLL, 0, firstLine - Send(EM_GETFIRSTVISIBLELINE));
    SetSelection({PlaceOf(length() - behindStart), PlaceOf(length() - behindEnd)});
    SetModified(modified);
}

void ETextControl::SetStart(int32_t position) {
    const int32_t start = PlaceOf(std::max(0, position - 1));
    SetSelection({start, std::max(start, GetSelection().end)});
}

void ETextControl::SetEnd(int32_t position) {
    const int32_t end = PlaceOf(std::max(0, position - 1));
    SetSelection({std::min(GetSelection().start, end), end});
}

void ETextControl::SelectAll(Result& result) {
    if (GetWindow())
        SetSelection({0, -1});
    else
        selection_ = {0, static_cast<int32_t>(text_.size())};
    result.Set(0);
}

// ---- Lines ----

int32_t ETextControl::GetLineCount() const {
    return GetWindow() ? static_cast<int32_t>(Send(EM_GETLINECOUNT)) : lineCount_;
}

int32_t ETextControl::LineOf(int32_t place) const {
    return static_cast<int32_t>(Send(EM_LINEFROMCHAR, place));
}

int32_t ETextControl::StartOfLine(int32_t line) const {
    return static_cast<int32_t>(Send(EM_LINEINDEX, line));
}

// The window finds the size of the buffer in its first character. A line that is longer than that
// can tell is cut out of the whole text.
std::wstring ETextControl::ShownLine(int32_t line) const {
    const int32_t start = StartOfLine(line);
    const LRESULT length = Send(EM_LINELENGTH, start);
    if (length > UINT16_MAX) return Shown().substr(start, length);
    std::wstring text(length, static_cast<wchar_t>(length));
    if (length) text.resize(Send(EM_GETLINE, line, reinterpret_cast<LPARAM>(text.data())));
    return text;
}

int32_t ETextControl::GetCurrentLine() const {
    return GetWindow() ? LineOf(GetSelection().start) + 1 : 1;
}

void ETextControl::SetCurrentLine(int32_t line) {
    if (!GetWindow()) return;
    const int32_t start = StartOfLine(std::max(1, std::min(line, GetLineCount())) - 1);
    SetSelection({start, start});
}

int32_t ETextControl::GetCurrentColumn() const {
    if (!GetWindow()) return 1;
    const int32_t place = GetSelection().start, line = LineOf(place);
    return CountCharacters(ShownLine(line).substr(0, place - StartOfLine(line))) + 1;
}

void ETextControl::SetCurrentColumn(int32_t column) {
    if (!GetWindow()) return;
    const int32_t line = LineOf(GetSelection().start);
    const int32_t place =
        StartOfLine(line) + static_cast<int32_t>(SkipCharacters(ShownLine(line), column - 1));
    SetSelection({place, place});
}

// The text of a line, counted from 1, up to its end.
static std::optional<std::wstring> FindLine(const std::wstring& text, int32_t number) {
    size_t start = 0;
    while (--number > 0) {
        start = text.find(L'\n', start) + 1;
        if (!start) return {};
    }
    std::wstring line = text.substr(start, text.find(L'\n', start) - start);
    if (line.ends_with(L'\r')) line.pop_back();
    return line;
}

int32_t ETextControl::GetLine(const std::optional<int32_t>& number, Result& result) {
    const int32_t wanted = number.value_or(1);
    if (wanted <= 0) return Status::OutOfRange;
    if (!GetWindow()) {
        const std::optional<std::wstring> line = FindLine(text_, wanted);
        return line ? result.Set(TextFromWide(*line)) : Status::OutOfRange;
    }
    if (wanted > GetLineCount()) return Status::OutOfRange;
    return result.Set(TextFromWide(ShownLine(wanted - 1)));
}

// ---- Editing ----

void ETextControl::Undo(Result& result) {
    Send(EM_UNDO);
    result.Set(GetWindow() ? 0 : Status::MissingObject);
}

void ETextControl::Clear(Result& result) {
    if (GetWindow())
        Send(WM_CLEAR);
    else
        ReplaceStored(selection_, L"");
    result.Set(0);
}

void ETextControl::Copy(Result& result) {
    if (GetWindow())
        Send(WM_COPY);
    else
        CopyToClipboard(nullptr, GetStoredSelection());
    result.Set(0);
}

void ETextControl::Cut(Result& result) {
    if (GetWindow()) {
        Send(WM_CUT);
        result.Set(0);
        return;
    }
    Copy(result);
    Clear(result);
}

void ETextControl::Paste(Result& result) {
    DWORD error = 0;
    if (GetWindow())
        Send(WM_PASTE);
    else if (const std::wstring text = TextOnClipboard(nullptr, error); !text.empty())
        Insert(text);
    if (error) SetSystemError(static_cast<int32_t>(error));
    result.Set(0);
}

// ---- Files ----

int32_t ETextControl::LoadTextFromFile(const std::optional<std::string>& fileName) {
    if (!fileName) return Status::MissingFile;
    std::string text;
    if (const int32_t status = file_.Read(*fileName, text)) return status;
    Send(WM_SETREDRAW, false);
    SetText(text);
    if (!GetWindow()) return 0;
    Send(WM_SETREDRAW, true);
    ApplyVisible();  // drawing again shows a hidden window
    InvalidateRect(GetWindow(), nullptr, true);
    return 0;
}

int32_t ETextControl::SaveTextToFile(Arguments arguments) {
    std::optional<std::string> fileName;
    bool append = false;
    for (const extension::NamedArg& argument : arguments) {
        const std::string_view name = argument.name ? argument.name : "";
        const Value value(argument.value);
        std::string text;
        if (IsOneOf("FILENAME|FUNCARG1", name)) {
            if (value.Get(text)) return Status::InvalidDataType;
            fileName = text;
        } else if (IsOneOf("APPEND", name)) {
            append = true;
        } else if (IsOneOf("FUNCARG2", name)) {
            if (!value.Is(extension::ZymTypeString) || value.Get(text) || !IsOneOf("APPEND", text))
                return Status::InvalidParameter;
            append = true;
        }
    }
    if (!fileName) return Status::MissingFile;
    return file_.Write(TextFromWide(WithLineEnds(GetWideText(), L"\r\n")), *fileName, append);
}

}  // namespace corvak
