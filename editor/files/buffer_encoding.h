// The encoding of the current buffer, and its text in it.
//
// The pane holds UTF-8 for every Unicode encoding, and for the default one the bytes of
// "code.page". So the text changes together with the encoding. Where the default is UTF-8, too, the
// pane never holds anything else: old files in the Windows code page are converted, both ways.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class ZedOVOved;

// What the pane holds then; 0 is that of the system.
int32_t CodePageOfEncoding(const ZedOVOved& editor, int32_t encoding);
// That of the shown buffer, by its name: the default is UTF-8 or the Windows code page.
int32_t NamedEncoding(const ZedOVOved& editor);

struct FileText {
    std::string text;  // for the pane
    int32_t encoding;
};
FileText ReadFileText(const ZedOVOved& editor, std::string_view bytes);
// For a program that is to get a part of the text, and gives something back for it. UTF-16 is for
// files only.
std::string TextForTool(const ZedOVOved& editor, const std::string& utf8);
std::string TextFromTool(const ZedOVOved& editor, const std::string& bytes);

// For a text that is about to come, in the encoding of its file.
void TakeEncoding(ZedOVOved& editor, int32_t encoding);
// Can be undone. Bookmarks and breakpoints keep their lines.
void ReplaceDocument(ZedOVOved& editor, const std::string& text);

// The buffer's file gets the encoding with the next save. Asks before characters are lost. Bytes
// stay when they are valid in the new encoding: choosing it puts right what was read wrongly.
void ChangeEncoding(ZedOVOved& editor, int32_t encoding);
