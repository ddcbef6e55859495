// One set of the editor's settings: texts by name, read from a property file.
//
//     # A comment
//     tabsize=4
//     file.patterns.script=*.dvq;*.inc
//     keywords.$(file.patterns.script)=If Loop EndIf
//     if PLAT_WIN
//      command.help=$(FilePath)
//     import another
//
// A backslash at the end of a line joins the next one. Nothing is trimmed, so blanks around a "="
// belong to the name and to the value. Sets are chained: what one doesn't define is looked up in
// its base.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "base/file_path.h"

class EditorPropertyFile {
  public:
    struct Value {
        std::string text;
        bool isSetting = true;  // "$(key)" in it means another one
    };

    explicit EditorPropertyFile(const EditorPropertyFile* base = nullptr, bool lowerKeys = false)
        : base_(base), lowerKeys_(lowerKeys) {}
    EditorPropertyFile(const EditorPropertyFile&) = delete;
    EditorPropertyFile& operator=(const EditorPropertyFile&) = delete;

    void Define(std::string key, std::string value);
    // What the user has written, selected or named: it is used as it stands, whatever it looks
    // like.
    void DefineText(std::string key, std::string text);
    void DefineNumber(std::string key, int32_t number);
    void DefineLine(std::string_view line);  // "key=value"; a key alone has the value "1"
    void Remove(const std::string& key) { values_.erase(key); }
    void Clear() { values_.clear(); }

    // As it was written; empty without a definition.
    std::string Lookup(std::string_view key) const;
    // With every "$(key)" replaced. One that leads back to itself is empty.
    std::string LookupExpanded(std::string_view key) const;
    int32_t LookupNumber(std::string_view key, int32_t otherwise = 0) const;
    // The value of the first key that is `keyBase` and patterns for this file name. A file name
    // serves with its extension in lower case (`FileNameForPatterns`).
    std::string LookupByFile(std::string_view keyBase, std::string_view fileName) const;
    std::string LookupByFileExpanded(std::string_view keyBase, std::string_view fileName) const;
    // Any text with "$(key)" in it, such as a command line.
    std::string Expand(std::string_view text) const;

    // The set's own definitions, for those who go through all of them.
    using Definitions = std::map<std::string, Value, std::less<>>;
    const Definitions& Values() const { return values_; }

    // Imported files stand in `importDirectory`; without one, imports are ignored. Every file that
    // could be opened is added to `imported`. False when the file itself could not.
    bool ReadPropertyFile(const FilePath& path, const FilePath& importDirectory = {},
                          FilePathList* imported = nullptr);
    void ReadPropertyText(std::string_view text, const FilePath& importDirectory = {},
                          FilePathList* imported = nullptr);

  private:
    struct Expansion;
    struct Reading;
    void Read(std::string_view text, Reading& reading);
    void Import(std::string_view name, Reading& reading);
    std::string Expand(std::string_view text, Expansion& expansion) const;
    std::string Expand(const Value* value, Expansion& expansion) const;
    const Value* Find(std::string_view key) const;
    const Value* FindByFile(std::string_view keyBase, std::string_view fileName) const;
    bool MatchesFile(std::string_view patterns, std::string_view fileName) const;

    Definitions values_;
    const EditorPropertyFile* base_;
    bool lowerKeys_;
};
