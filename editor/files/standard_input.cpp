// Text and names of files that another program writes to the editor.
#include "base/strings.h"
#include "base/windows_api.h"
#include "editor/core/zed_ovoved.h"
#include "editor/files/buffer_encoding.h"
#include "editor/files/documents.h"

namespace {

constexpr int MostPolls = 4;
constexpr DWORD PollInterval = 2500;

// A program that is only about to write gets some time.
bool StandardInputEmpty() {
    const HANDLE input = GetStdHandle(STD_INPUT_HANDLE);
    if (!input || input == INVALID_HANDLE_VALUE) return true;
    const DWORD type = GetFileType(input);
    if (type == FILE_TYPE_CHAR || type == FILE_TYPE_UNKNOWN) return true;
    if (type != FILE_TYPE_PIPE) return false;
    for (int i = 0; i < MostPolls; ++i) {
        DWORD available = 0;
        if (!PeekNamedPipe(input, nullptr, 0, nullptr, &available, nullptr)) return true;
        if (available) return false;
        Sleep(PollInterval);
    }
    return true;
}

std::string ReadStandardInput() {
    std::string text, block(0x20000, '\0');
    const HANDLE input = GetStdHandle(STD_INPUT_HANDLE);
    for (DWORD length;
         ReadFile(input, block.data(), static_cast<DWORD>(block.size()), &length, nullptr) &&
         length;)
        text.append(block, 0, length);
    return text;
}

}  // namespace

void OpenFromStandardInput(ZedOVOved& editor, bool toOutput) {
    if (StandardInputEmpty()) return;
    editor.OpenDocument({});
    const auto [text, encoding] = ReadFileText(editor, ReadStandardInput());
    Pane& pane = toOutput ? editor.panes.output : editor.panes.editor;
    pane.Send(SCI_BEGINUNDOACTION);
    pane.Send(SCI_CLEARALL);
    pane.Send(SCI_ADDTEXT, text.size(), text.c_str());
    pane.Send(SCI_ENDUNDOACTION);
    if (toOutput) {
        editor.ShowOutputPane();
    } else {
        OpenBuffer& buffer = editor.buffers.ShownBuffer();
        buffer.encoding = encoding;
        buffer.languageOverride = "x.txt";
        editor.ApplyAllSettings();
        editor.RedrawAll();
    }
    pane.Send(SCI_SETSEL, 0, 0);
}

void OpenListFromStandardInput(ZedOVOved& editor) {
    if (StandardInputEmpty()) return;
    for (std::string& line : SplitText(ReadStandardInput(), "\n")) {
        if (line.ends_with('\r')) line.pop_back();
        if (!line.empty()) editor.OpenDocument(std::move(line), OpenQuiet);
    }
}
