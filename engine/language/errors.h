// Errors of compilations and runs: the lists that gather them, and the reporters that show them
// where the options say: log file, editor, alert, console.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/lists.h"
#include "base/string_buffer.h"

class ZymCommand;
struct THRSTR;
struct Thrown;
struct ZymCommandOption;

namespace ErrorKind {
inline constexpr int32_t Compile = 1;
inline constexpr int32_t Run = 2;
}  // namespace ErrorKind

namespace ErrorSeverity {
inline constexpr int32_t Message = 1;
inline constexpr int32_t Warning = 2;
inline constexpr int32_t Error = 3;
inline constexpr int32_t Severe = 4;
inline constexpr int32_t Fatal = 5;
}  // namespace ErrorSeverity

class ZymErrorListItem : public ErrorListItemBase {
  public:
    ZymErrorListItem(int32_t kind, int32_t code, const char* text, const char* file, int32_t line,
                     int32_t column, int32_t severity);
    // What kind of compile error the code stands for; "Unknown" for any other code.
    const char* GetErrorText() override;
    // The text with its place in the source, with or without the file's name.
    void FormatWithPosition(EStrBuf& out, bool withFile) const;

    int32_t kind;
    int32_t severity;
    int32_t line;
    int32_t column;
    std::string fileName;
};

// Keeps the first 100 errors.
class ZymErrorHandler : public ErrorListBase {
  public:
    static constexpr int32_t Capacity = 100;

    void AddError(int32_t code, const char* message) override;
    void AddError(int32_t kind, int32_t code, const char* text, const char* file, int32_t line,
                  int32_t column, int32_t severity);
    void AddMessage(int32_t code, const char* text, int32_t severity);
    const char* GetErrorText(int32_t code) override;  // null for an unknown code
    void ClearErrors() override;
    // What is probably a mistake, in a script that runs nevertheless.
    void AddWarning(const std::string& text, const char* file, int32_t line, int32_t column);

    std::vector<std::string> warnings;  // with their places
    int32_t lastCode = 0;
    int32_t highestSeverity = 0;
};

// Shows the errors of a compilation, with the name of the file that each stands in when the script
// came from one.
void ReportCompileErrors(const ZymErrorHandler& errors, bool fromFile, bool toEditor);

void ReportCompileWarnings(const ZymErrorHandler& errors, bool toEditor);

// Nobody needs to hear of that status again.
bool IsReportedAlready(int32_t code);
// Reports a statement's failure and tells the executor what to do: -2004 to go on, -2999 when the
// user stopped the run. Codes that were reported already come back unchanged.
int32_t ReportRunError(THRSTR* run, const ZymCommand* statement, const char* extraText,
                       int32_t code);
// Reports an option that the statement does not know, or a parameter that it lacks: -2003, or -2999
// when the user stopped the run. Pass null for what does not apply.
int32_t ReportCommandParmError(THRSTR* run, const ZymCommand* statement,
                               const ZymCommandOption* option, const char* missingParameter);
// Tells of an option that the statement can do without, and goes on.
void ReportIgnoredOption(THRSTR* run, const ZymCommand* statement, const ZymCommandOption& option);
// Is it the call of a Sub, or an assignment? Behind a forgotten semicolon that is the next
// statement, and would be lost.
bool IsNextStatement(const THRSTR& run, const ZymCommandOption& option);
// Refuses the next statement, also a function that is called there, and tells of any other option.
int32_t IgnoreOption(THRSTR* run, const ZymCommand* statement, const ZymCommandOption& option);
// Tells of an exception that came to the border of the library. The statement is named that set off
// the work, if there is one.
void ReportThrown(const Thrown& thrown) noexcept;
// Tells what is probably a mistake in a statement that goes on nevertheless: without an alert, once
// in a run for each place, and `ErrorCode` stays as it is. Scripts of many years rely on what they
// have always got.
void ReportRunWarning(THRSTR* run, const ZymCommand* statement, const std::string& text);
