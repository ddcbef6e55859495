// What tells the three text controls apart.
#include <richedit.h>

#include "base/libraries.h"
#include "corvak/forms/controls/clipboard_text.h"
#include "corvak/forms/controls/text_control.h"

namespace corvak {

// ---- One line ----

static const char* const shownOfEdit[] = {"Text",           "SelectedText", "HorzAutoScroll",
                                          "VertAutoScroll", "IsModified",   "StartSel",
                                          "EndSel",         "OnChange",     nullptr};

const Property EEdit::properties[] = {
    {"HorzAutoScroll", Reads<&EEdit::horizontalScroll_>,
     Writes<&EEdit::SetFlag<&EEdit::horizontalScroll_, ES_AUTOHSCROLL>>},
    {"VertAutoScroll", Reads<&EEdit::verticalScroll_>,
     Writes<&EEdit::SetFlag<&EEdit::verticalScroll_, ES_AUTOVSCROLL>>},
};
const Members EEdit::members{properties, {}, shownOfEdit, &ETextControl::members};

// A single line always scrolls. Otherwise it would take no more than it can show.
DWORD EEdit::WindowStyle() const {
    const bool scrolls = horizontalScroll_ || !LineEnd();
    return WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | (scrolls ? ES_AUTOHSCROLL : 0) |
           (verticalScroll_ ? ES_AUTOVSCROLL : 0);
}

EControl::KeyUse EEdit::UseCharacter(wchar_t character, bool ctrl) {
    constexpr wchar_t ctrlA = 1;
    if (!ctrl || character != ctrlA) return KeyUse::FormFirst;
    SetSelection({0, -1});
    return KeyUse::Done;
}

// ---- Several lines ----

static const char* const shownOfMultiLineEdit[] = {
    "Text",       "SelectedText", "HorzAutoScroll", "VertAutoScroll", "IsModified", "CurrentLine",
    "CurrentCol", "LineCount",    "StartSel",       "EndSel",         "OnChange",   nullptr};

const Property EMEdit::properties[] = {
    {"HorzAutoScroll", Reads<&EMEdit::horizontalScroll_>,
     Writes<&EMEdit::SetScroll<&EMEdit::horizontalScroll_>>},
    {"VertAutoScroll", Reads<&EMEdit::verticalScroll_>,
     Writes<&EMEdit::SetScroll<&EMEdit::verticalScroll_>>},
};
const Members EMEdit::members{
    properties, {}, shownOfMultiLineEdit, &ETextControl::membersWithLines};

DWORD EMEdit::WindowStyle() const {
    return EEdit::WindowStyle() | WS_VSCROLL | ES_MULTILINE;
}

EControl::KeyUse EMEdit::UseCharacter(wchar_t character, bool ctrl) {
    if (!ctrl && character == L'\r') return KeyUse::Control;
    return EEdit::UseCharacter(character, ctrl);
}

// ---- Text with looks ----

static const char* const shownOfRichEdit[] = {
    "Text",     "SelectedText", "IsModified", "CurrentLine", "CurrentCol", "LineCount",
    "StartSel", "EndSel",       "OnChange",   "OnSelChange", nullptr};

const Property ERichEdit::properties[] = {
    {"OnSelChange", Reads<&ERichEdit::onSelChange_>, Writes<&ERichEdit::onSelChange_>},
};
const Method ERichEdit::methods[] = {
    {"PasteRtf", Calls<&ERichEdit::PasteRtf>},
    {"FindText", Calls<&ERichEdit::FindText>},
};
const Members ERichEdit::members{properties, methods, shownOfRichEdit,
                                 &ETextControl::membersWithLines};

void ERichEdit::MarkChildren() {
    ETextControl::MarkChildren();
    onSelChange_.MarkData();
}

const wchar_t* ERichEdit::WindowClass() const {
    // The library registers the class.
    static const HMODULE library = LoadSystemLibrary(L"riched20.dll");
    return library ? L"RichEdit20W" : L"EDIT";
}

DWORD ERichEdit::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | WS_HSCROLL | WS_VSCROLL |
           ES_SELECTIONBAR | ES_MULTILINE | ES_AUTOHSCROLL | ES_AUTOVSCROLL | ES_NOHIDESEL |
           ES_WANTRETURN | ES_SAVESEL;
}

void ERichEdit::OnWindowMade() {
    Send(EM_EXLIMITTEXT, 0, INT32_MAX);
    Send(EM_SETOPTIONS, ECOOP_OR, ECO_AUTOWORDSELECTION);
    Send(EM_SETEVENTMASK, 0, ENM_CHANGE | ENM_SELCHANGE);
}

bool ERichEdit::OnNotify(NMHDR& notification, LRESULT&) {
    return notification.code == EN_SELCHANGE && FireChange(onSelChange_);
}

// WM_GETTEXT and WM_SETTEXT have line ends of their own; these messages leave them as they are.
static constexpr UINT utf16 = 1200;

std::wstring ERichEdit::Shown() const {
    GETTEXTLENGTHEX measured{GTL_NUMCHARS | GTL_PRECISE, utf16};
    const LRESULT length = Send(EM_GETTEXTLENGTHEX, reinterpret_cast<WPARAM>(&measured));
    std::wstring text(length > 0 ? length : 0, 0);
    GETTEXTEX wanted{static_cast<DWORD>((text.size() + 1) * sizeof(wchar_t)), GT_DEFAULT, utf16};
    const LRESULT copied = Send(EM_GETTEXTEX, reinterpret_cast<WPARAM>(&wanted),
                                reinterpret_cast<LPARAM>(text.data()));
    text.resize(copied);
    return text;
}

void ERichEdit::Put(const std::wstring& text, DWORD flags) {
    SETTEXTEX how{flags, utf16};
    Send(EM_SETTEXTEX, reinterpret_cast<WPARAM>(&how), reinterpret_cast<LPARAM>(text.c_str()));
}

void ERichEdit::Show(const std::wstring& text) {
    Put(text, ST_DEFAULT);
    Send(EM_SETMODIFY, false);
}

void ERichEdit::ReplaceSelection(const std::wstring& text) {
    Put(text, ST_SELECTION | ST_KEEPUNDO);
}

int32_t ERichEdit::LineOf(int32_t place) const {
    return static_cast<int32_t>(Send(EM_EXLINEFROMCHAR, 0, place));
}

void ERichEdit::PasteRtf(Result& result) {
    const UINT format = RegisterClipboardFormatW(L"Rich Text Format");
    result.Set(0);
    if (GetWindow()) {
        Send(format ? EM_PASTESPECIAL : WM_PASTE, format);
        return;
    }
    DWORD error = 0;
    std::wstring text = TextToWide(BytesOnClipboard(nullptr, format, error));
    if (text.empty() && !error) text = TextOnClipboard(nullptr, error);
    if (error) SetSystemError(static_cast<int32_t>(error));
    if (!text.empty()) Insert(text);
}

// ---- Finding ----

namespace {
struct Search {
    std::optional<std::string> text;
    std::optional<int32_t> start;
    DWORD flags = FR_DOWN | FR_MATCHCASE;

    int32_t Read(std::string_view name, const Value& value);
    int32_t ReadKeyword(std::string_view keyword, bool set);
    int32_t ReadUnnamed(const Value& value);
    void Set(DWORD flag, bool set) { flags = set ? flags | flag : flags & ~flag; }
};
}  // namespace

int32_t Search::ReadKeyword(std::string_view keyword, bool set) {
    if (IsOneOf("CASE", keyword))
        Set(FR_MATCHCASE, set);
    else if (IsOneOf("NOCASE", keyword))
        Set(FR_MATCHCASE, !set);
    else if (IsOneOf("WORD", keyword))
        Set(FR_WHOLEWORD, set);
    else if (IsOneOf("NOWORD", keyword))
        flags = set ? flags & ~FR_WHOLEWORD : flags;
    else if (!IsOneOf("FORWARD|BACK", keyword))  // the search always goes forward
        return Status::InvalidParameter;
    return 0;
}

// From the second argument on: a number is where the search begins, a text is a keyword.
int32_t Search::ReadUnnamed(const Value& value) {
    if (value.IsNull()) return 0;
    if (value.Is(extension::ZymTypeInteger)) {
        start.emplace();
        return value.Get(*start);
    }
    std::string keyword;
    if (value.Get(keyword)) return Status::InvalidDataType;
    return ReadKeyword(keyword, true);
}

int32_t Search::Read(std::string_view name, const Value& value) {
    if (IsOneOf("TEXT|FUNCARG1", name)) {
        text.emplace();
        return value.Get(*text) ? Status::InvalidDataType : 0;
    }
    int32_t number = 0;
    if (IsOneOf("STARTPOS", name)) {
        if (value.Get(number)) return Status::InvalidDataType;
        start = number;
        return 0;
    }
    if (IsOneOf("FUNCARG2|FUNCARG3|FUNCARG4|FUNCARG5", name)) return ReadUnnamed(value);
    if (const int32_t status = ReadKeyword(name, false)) return status;
    if (value.Get(number)) return Status::InvalidDataType;
    return ReadKeyword(name, number != 0);
}

int32_t ERichEdit::FindText(Arguments arguments, Result& result) {
    result.Set(-1);
    if (!GetWindow()) return Status::MissingObject;
    Search search;
    for (const extension::NamedArg& argument : arguments)
        if (const int32_t status =
                search.Read(argument.name ? argument.name : "", Value(argument.value)))
            return status;
    if (!search.text) return Status::MissingRequiredParameter;

    const std::wstring text = TextToWide(*search.text);
    FINDTEXTEXW request{};
    request.chrg = {search.start ? PlaceOf(*search.start) : GetSelection().start, -1};
    request.lpstrText = text.c_str();
    const auto place = static_cast<int32_t>(
        Send(EM_FINDTEXTEXW, search.flags, reinterpret_cast<LPARAM>(&request)));
    if (place < 0) return result.Set(place);
    SetSelection({static_cast<int32_t>(request.chrgText.cpMin),
                  static_cast<int32_t>(request.chrgText.cpMax)});
    return result.Set(CharactersUpTo(place));
}

}  // namespace corvak
