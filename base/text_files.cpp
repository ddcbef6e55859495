/*
 * Reads a file into a string whose lines end with LF, and writes a string back line end by line
 * end; the stream's status goes to the caller.
 */
#include "base/text_files.h"

#include "base/streams.h"

std::optional<std::string> ReadTextFile(const char* path, int32_t* status) {
    FileInputTextStream file;
    int32_t opened = file.Open(path, 2000);
    if (status) *status = opened;
    if (opened != 0) return {};
    file.SkipByteOrderMark();

    std::string text;
    text.reserve(file.TotalSize());
    while (true) {
        uint8_t byte = file.ReadByte();
        // At the end, the byte just read is no part of the text.
        if (file.AtEnd()) return text;
        if (byte == '\r') {
            byte = '\n';
            if (file.PeekByte() == '\n') file.ReadByte();
        }
        text += static_cast<char>(byte);
    }
}

int32_t WriteTextFile(std::string_view text, const char* path, bool append) {
    FileOutputTextStream file;
    int32_t opened = file.Open(path, 4000, append);
    if (opened != 0) return opened;
    for (size_t i = 0; i < text.size(); ++i) {
        // The CR of a pair is dropped; its LF writes the one line end.
        if (text.substr(i, 2) == "\r\n") continue;
        if (text[i] == '\n' || text[i] == '\r')
            file.WriteNewline();
        else
            file.WriteBlock(&text[i], 1);
    }
    return file.Close();
}
