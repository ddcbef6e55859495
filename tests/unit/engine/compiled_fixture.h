// Compiled scripts as blocks of bytes.
#pragma once

#include <string>
#include <vector>

#include "base/streams.h"
#include "engine/language/compiled_script.h"

inline std::string CompiledBytes(const ZymScript& script) {
    std::string bytes(1 << 16, '\0');
    MemBufOutputTextStream file;
    file.Open(bytes.data(), bytes.size(), 64);
    WriteCompiledScript(script, file);
    return bytes.substr(0, bytes.find_last_not_of('\0') + 1);  // the end mark has no 0
}

// The same file as plain bytes: its header says so, and its key is what hides the first tag.
inline std::string Unscrambled(std::string bytes) {
    constexpr size_t HeaderSize = 68;
    constexpr size_t ScrambledFlag = 13;
    char key = bytes[HeaderSize] ^ '\xFE';
    for (size_t i = HeaderSize; i < bytes.size(); ++i) bytes[i] ^= key;
    bytes[ScrambledFlag] = 0;
    return bytes;
}

// Lengths, counts and marks, for tests that change such files.
inline const std::vector<std::string> NumbersInCompiledFiles = {
    std::string("\xFF\xFF\xFF\x7F", 4), std::string("\0\0\0\0", 4),
    std::string("\xFD\xFF\xFF\x0F", 4), std::string("\x0F\0\0\0", 4), std::string("\x12\0\0\0", 4)};

struct ReadBack {
    explicit ReadBack(const std::string& bytes) {
        MemBufInputTextStream file;
        file.Open(bytes.data(), bytes.size(), 64);
        isCompiled = IsCompiledScript(file);
        status = ReadCompiledScript(script, file);
    }
    ZymScript script{"test"};
    bool isCompiled;
    int32_t status;
};
