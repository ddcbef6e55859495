#include "editor/files/buffer_encoding.h"

#include <algorithm>
#include <string_view>

#include "base/encoded_text.h"
#include "base/encodings.h"
#include "base/utf8.h"
#include "base/windows_api.h"
#include "base/windows_text.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/pane/markers.h"
#include "editor/pane/pane_text.h"
#include "editor/settings/localisation.h"

namespace {

struct Converted {
    std::string text;
    bool isWhole = true;  // nothing had to be replaced
};

Converted ToUtf8(std::string_view text, int32_t codePage) {
    const std::wstring wide = CodePageToWide(text, codePage);
    return {WideToUtf8(wide), WideToCodePage(wide, codePage) == text};
}

// How much of it is UTF-8 before the first byte that is not.
size_t Utf8Length(std::string_view text) {
    size_t length = 0;
    while (length < text.size()) {
        const Utf8Character character = FirstUtf8Character(text.substr(length));
        if (character.length < 2 && static_cast<uint8_t>(text[length]) >= 0x80) break;
        length += character.length;
    }
    return length;
}

// Bytes that are no UTF-8 were read wrongly: they are of the code page already.
Converted FromUtf8(std::string_view text, int32_t codePage) {
    Converted converted;
    while (!text.empty()) {
        const size_t length = Utf8Length(text);
        const std::wstring wide = Utf8ToWide(text.substr(0, length));
        const std::string bytes = WideToCodePage(wide, codePage);
        if (CodePageToWide(bytes, codePage) != wide) converted.isWhole = false;
        converted.text.append(bytes).append(text.substr(length, 1));
        text.remove_prefix(std::min(length + 1, text.size()));
    }
    return converted;
}

}  // namespace

int32_t CodePageOfEncoding(const ZedOVOved& editor, int32_t encoding) {
    if (encoding != BufferEncoding::Default) return SC_CP_UTF8;
    const int32_t codePage = editor.EditorProperties.LookupNumber("code.page");
    return IsValidCodePage(codePage) ? codePage : CP_ACP;
}

int32_t NamedEncoding(const ZedOVOved& editor) {
    const int32_t encoding = editor.buffers.ShownBuffer().encoding;
    if (encoding != BufferEncoding::Default) return encoding;
    return CodePageOfEncoding(editor, encoding) == SC_CP_UTF8 ? BufferEncoding::Utf8ByCookie
                                                              : BufferEncoding::WindowsCodePage;
}

FileText ReadFileText(const ZedOVOved& editor, std::string_view bytes) {
    BomTextReader reader;
    std::string text(reader.Convert(bytes));
    text += reader.ConvertRest();
    int32_t encoding = reader.DetectedEncoding();
    if (encoding == BufferEncoding::Default) encoding = CodingCookieOf(text);
    if (CodePageOfEncoding(editor, encoding) != SC_CP_UTF8) return {text, encoding};

    std::string utf8 = ReadAsUtf8(text);
    const bool isOld =
        encoding == BufferEncoding::Default && utf8 != text && InWindowsCodePage(utf8) == text;
    return {utf8, isOld ? BufferEncoding::WindowsCodePage : encoding};
}

std::string TextForTool(const ZedOVOved& editor, const std::string& utf8) {
    const bool isOld = editor.buffers.ShownBuffer().encoding == BufferEncoding::WindowsCodePage;
    return isOld ? InWindowsCodePage(utf8).value_or(utf8) : editor.EncodeDialogText(utf8);
}
std::string TextFromTool(const ZedOVOved& editor, const std::string& bytes) {
    return editor.options.codePage == SC_CP_UTF8 ? ReadAsUtf8(bytes) : bytes;
}

void TakeEncoding(ZedOVOved& editor, int32_t encoding) {
    editor.buffers.ShownBuffer().encoding = encoding;
    editor.options.codePage = CodePageOfEncoding(editor, encoding);
    editor.panes.editor.Send(SCI_SETCODEPAGE, editor.options.codePage);
}

void ReplaceDocument(ZedOVOved& editor, const std::string& text) {
    Pane& pane = editor.panes.editor;
    // Clearing the text would take them away.
    const LineMarkers markers = ReadLineMarkers(pane);
    pane.Send(SCI_SETREADONLY, false);
    {
        const UndoGroup undo(pane);
        pane.Send(SCI_CLEARALL);
        pane.Send(SCI_ALLOCATE, text.size() + 1000);
        pane.Send(SCI_ADDTEXT, text.size(), text.c_str());
    }
    pane.Send(SCI_SETREADONLY, editor.readOnly);
    SetLineMarkers(pane, markers);
}

void ChangeEncoding(ZedOVOved& editor, int32_t encoding) {
    if (encoding == NamedEncoding(editor)) return;
    OpenBuffer& buffer = editor.buffers.ShownBuffer();
    const Pane& pane = editor.panes.editor;
    const bool isOld = encoding == BufferEncoding::WindowsCodePage;
    if (isOld && CodePageOfEncoding(editor, BufferEncoding::Default) != SC_CP_UTF8)
        encoding = BufferEncoding::Default;
    const int32_t from = CodePageOfEncoding(editor, buffer.encoding);
    const int32_t to = CodePageOfEncoding(editor, encoding);
    const std::string text = GetPaneRange(pane, 0, DocumentLength(pane));
    const bool stays = from == to || (to == SC_CP_UTF8 && IsUtf8(text));
    const auto convert = [&](std::string_view part) {
        if (encoding == BufferEncoding::WindowsCodePage) {
            const Converted old = FromUtf8(part, CP_ACP);
            return Converted{ToUtf8(old.text, CP_ACP).text, old.isWhole};
        }
        if (stays) return Converted{std::string(part)};
        return to == SC_CP_UTF8 ? ToUtf8(part, from) : FromUtf8(part, to);
    };
    const Converted converted = convert(text);
    if (!converted.isWhole &&
        editor.ShowMessageBox(
            FormatTranslatedMessage(editor,
                                    "The text has characters that the new encoding lacks. They "
                                    "would be replaced. Should the encoding be changed?"),
            MB_YESNO | MB_ICONWARNING) != IDYES)
        return;

    TakeEncoding(editor, encoding);
    if (converted.text != text) {
        ViewPosition view = SaveViewPosition(editor);
        for (int32_t* place : {&view.selectionStart, &view.selectionEnd})
            *place = static_cast<int32_t>(convert(text.substr(0, *place)).text.size());
        ReplaceDocument(editor, converted.text);
        RestoreViewPosition(editor, view);
    }
    // It would bring back bytes of the former encoding.
    if (from != to) pane.Send(SCI_EMPTYUNDOBUFFER);
    // The file has the former encoding until it is saved.
    buffer.changedForGood = !buffer.path.IsUntitled() || !text.empty();
    pane.Send(SCI_SETSAVEPOINT);
}
