/*
 * Cuts a command line into arguments and works through them in two passes, one before there is a
 * window and one with it. The first pass applies options until it meets an argument that opens a
 * file, and leaves that one and the rest to the second. The second skips the same leading options
 * and begins to evaluate at that file, so that a leading setting isn't applied twice. At its end
 * it sees to it that some document is shown, and only then prints.
 */
#include "editor/shell/command_line.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

#include "base/encodings.h"
#include "base/escapes.h"
#include "editor/dialogs/printing.h"
#include "editor/files/buffers.h"
#include "editor/files/documents.h"
#include "editor/files/recent_files.h"
#include "editor/files/sessions.h"
#include "editor/shell/zaroz_win.h"
#include "editor/tools/file_search.h"

namespace {

// "open:C:\a.dvq" but not "tabsize=4".
bool IsDirectorCommand(const std::string& text) {
    // The scan stops at the first character that is neither a letter nor a point, and only a colon
    // there makes a verb: "tabsize=4" stops at "=". The cast is needed because isalpha is
    // undefined for negative values.
    const auto ends = [](char c) { return !isalpha(static_cast<uint8_t>(c)) && c != '.'; };
    const auto end = std::ranges::find_if(text, ends);
    return end != text.begin() && end != text.end() && *end == ':';
}

bool OpensFile(const std::string& command) {
    return command.starts_with("open:") || command.starts_with("loadsession:");
}

// The first buffer gets its document before anything is read into the editor. The session comes
// back only if several buffers and session saving are both switched on.
void RestoreRecentAndSession(ZarOZWin& editor, bool withSession) {
    const EditorPropertyFile& properties = editor.EditorProperties;
    AttachFirstDocument(editor);
    if (properties.LookupNumber("save.recent")) ReadRecentFile(editor);
    if (withSession && properties.LookupNumber("buffers") &&
        properties.LookupNumber("save.session"))
        ReadSessionFile(editor, {});
}

// "-grep wc~~ *.dvq text": searches below the current folder, for whoever reads standard output.
void SearchForCaller(const ZarOZWin& editor, const std::vector<std::string>& arguments, size_t at) {
    // Three operands must follow: with "-grep" at index 0, fewer than four arguments do nothing.
    if (at + 3 >= arguments.size()) return;
    FileSearch search{.text = arguments[at + 3],
                      .codePage = editor.DefaultCodePage(),
                      .fileTypes = arguments[at + 2],
                      .flags = SearchFlagsFromLetters(arguments[at + 1])};
    UnescapeText(search.text);
    search.text = WideToUtf8(TextToWide(search.text.c_str()));
    search.found = [](const std::string& lines) {
        // Written by length and flushed at once, so that a caller on a pipe gets each result as it
        // is found.
        fwrite(lines.data(), 1, lines.size(), stdout);
        fflush(stdout);
    };
    SearchDirectory(search, FilePath::WorkingDirectory());
}

// A start without a file shows an empty one.
void FinishStart(ZarOZWin& editor) {
    // A file argument has already restored the recent files, but without the session. The session
    // is read here only if the first buffer is still without a document.
    if (!editor.buffers[0].document) RestoreRecentAndSession(editor, true);
    const OpenBuffer& shown = editor.buffers.ShownBuffer();
    if (editor.currentPath.IsUntitled() && editor.buffers.Length() == 1 && !shown.dirty)
        editor.OpenDocument({});
}

}  // namespace

// A quote counts only where an argument begins: a "b c" gives a and b c, whereas x="b c" is cut at
// the blank. A pair of quotes with nothing between them gives no argument.
std::vector<std::string> SplitCommandLine(const std::string& text) {
    std::vector<std::string> arguments;
    for (size_t at = 0; (at = text.find_first_not_of(" \t\r\n", at)) != text.npos;) {
        const bool quoted = text[at] == '"';
        const size_t start = at + quoted;
        // Without a closing quote, the argument runs to the end of the text.
        const size_t end =
            std::min(text.find_first_of(quoted ? "\"" : " \t\r\n", start), text.size());
        if (end > start) arguments.push_back(text.substr(start, end - start));
        at = std::min(end + 1, text.size());
    }
    return arguments;
}

void EvaluateCommandLine(ZarOZWin& editor, const std::vector<std::string>& arguments,
                         CommandLinePhase phase) {
    const bool hasWindow = phase == CommandLinePhase::WithWindow;
    bool evaluating = !hasWindow, prints = false;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        const bool isOption = argument.starts_with('-') || argument.starts_with('/');
        const std::string option = isOption ? argument.substr(1) : "";
        const bool opens = !isOption || OpensFile(option);
        // In "-tabsize=4 b.dvq -p" the first pass sets the tab size and returns here at b.dvq; the
        // second skips the tab size, opens b.dvq and notes the print.
        if (opens && !hasWindow) return;
        evaluating = evaluating || opens;
        if (!isOption) {
            if (!editor.buffers[0].document) RestoreRecentAndSession(editor, false);
            if (!FilePath(argument).Exists() && OpenMissingName(editor, argument)) continue;
            editor.OpenDocument(argument, OpenQuiet);
        } else if (option.empty() || option == "-") {
            if (hasWindow) OpenFromStandardInput(editor, !option.empty());
        } else if (option == "p" || option == "P") {
            prints = true;
        } else if (option == "grep") {
            // What follows is the operands of the search, so neither pass reads on as if they were
            // files.
            if (!hasWindow) SearchForCaller(editor, arguments, i);
            break;
        } else if (option.starts_with('@')) {
            if (hasWindow) OpenListFromStandardInput(editor);
        } else if (!evaluating) {
            continue;
        } else if (IsDirectorCommand(option)) {
            PerformDirectorCommand(editor, option);
        } else {
            editor.EditorProperties.ReadPropertyText(option, FilePath::WorkingDirectory());
        }
        if (hasWindow && !editor.window) return;  // closed by a command
        editor.StartExtensions();                 // an option may have asked for them
    }
    // Printing waits until every argument is done and a document is shown, wherever "-p" stood.
    if (!hasWindow || !editor.window) return;
    FinishStart(editor);
    if (prints) PrintDocument(editor, false);
}
