// The tokens of a script as the compiler wants them: line breaks left out, include files in place
// of their directives, and a place for each error.
//
// A directive reads `<#INCLUDE 'common.dvq'>` and may stand wherever a token may.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/language/errors.h"
#include "engine/language/script.h"
#include "engine/language/token_scanner.h"

// Compile errors, as codes of a script's error list.
namespace CompileError {
inline constexpr int32_t InvalidCommand = -1;
inline constexpr int32_t Syntax = -2;
inline constexpr int32_t Block = -3;
inline constexpr int32_t Procedure = -4;
inline constexpr int32_t MissingProcName = -5;
inline constexpr int32_t UnexpectedDelimiter = -6;
inline constexpr int32_t Memory = -9;
inline constexpr int32_t Include = -10;
inline constexpr int32_t Internal = -99;
}  // namespace CompileError

// Where include files come from.
class IncludeFiles {
  public:
    virtual ~IncludeFiles() = default;
    // The path of the file that a script names, or an empty text.
    virtual std::string Find(const std::string& name, const std::string& includingFile) = 0;
    // Null when it cannot be opened.
    virtual std::unique_ptr<InputTextStream> Open(const std::string& path) = 0;
};

class ScriptSource {
  public:
    ScriptSource(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                 IncludeFiles& includes);

    // After a directive that failed there is nothing but the end.
    ScriptToken GetToken();
    void PushBackToken(ScriptToken token) { scanner_.PushBackToken(std::move(token)); }
    // The next token, which stays.
    ScriptToken PeekToken();

    const char* SourceName() const { return scanner_.SourceName(); }
    // The include file that is being read, as the script keeps it; null in the script itself.
    const char* IncludeFile() const { return includeFile_; }
    // Does the character stand directly behind the last token?
    bool IsNextCharacter(char character) const { return scanner_.IsNextCharacter(character); }

    // Adds the error at the current token and answers its code.
    int32_t ReportCompileError(int32_t code, const std::string& message) {
        return ReportCompileError(code, message, SourceName(), tokenPosition_);
    }
    int32_t ReportCompileError(int32_t code, const std::string& message, const char* file,
                               SourcePosition position);
    // What is probably a mistake, in a script that runs nevertheless.
    void Warn(const std::string& message, SourcePosition position) {
        errors_.AddWarning(message, SourceName(), position.line, position.column);
    }

  private:
    struct Includer {
        InputTextStream* stream;
        SourcePosition position;
        const char* includeFile;
        std::unique_ptr<InputTextStream> included;
    };

    ScriptToken GetPlainToken();
    bool FinishInclude();
    bool CompileDirective();
    bool OpenInclude(const std::string& quotedName);
    bool IsOpenInclude(const std::string& path) const;
    bool Refuse(int32_t code, const std::string& message);

    ZymScript& script_;
    ZymErrorHandler& errors_;
    IncludeFiles& includes_;
    ScriptTokenScanner scanner_;
    std::vector<Includer> includeStack_;  // who waits for the end of an include file
    const char* includeFile_ = nullptr;
    SourcePosition tokenPosition_;
    bool stopped_ = false;
    bool toldOfTabs_ = false;  // the first one is enough
};
