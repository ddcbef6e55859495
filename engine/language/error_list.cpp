#include <algorithm>

#include "base/code_names.h"
#include "base/strings.h"
#include "engine/language/errors.h"
#include "engine/language/script_source.h"

namespace {

constexpr CodeNameRow CompileErrorKindTable[] = {
    {CompileError::InvalidCommand, "Invalid Command Name"},
    {CompileError::Syntax, "Syntax Error"},
    {CompileError::Block, "Block Error"},
    {CompileError::Procedure, "Procedure Error"},
    {CompileError::MissingProcName, "Missing Sub/Proc/Func Name"},
    {CompileError::UnexpectedDelimiter, "Unexpected Delimiter"},
    {CompileError::Internal, "*Internal Error*"},
    {},
};

}  // namespace

ZymErrorListItem::ZymErrorListItem(int32_t kind, int32_t code, const char* text, const char* file,
                                   int32_t line, int32_t column, int32_t severity)
    : ErrorListItemBase(code, text),
      kind(kind),
      severity(severity),
      line(line),
      column(column),
      fileName(View(file)) {}

const char* ZymErrorListItem::GetErrorText() {
    const char* text = LookupNameByCode(CompileErrorKindTable, code);
    return text ? text : "Unknown";
}

void ZymErrorListItem::FormatWithPosition(EStrBuf& out, bool withFile) const {
    out.Clear();
    if (withFile) {
        out.AppendFormat("%s (Line(%ld) Col(%ld) in File(%s))", message, line, column, fileName);
    } else {
        out.AppendFormat("%s (Line(%ld) Col(%ld))", message, line, column);
    }
}

void ZymErrorHandler::AddError(int32_t kind, int32_t code, const char* text, const char* file,
                               int32_t line, int32_t column, int32_t severity) {
    if (count >= Capacity) return;
    AddTail(new ZymErrorListItem(kind, code, text, file, line, column, severity));
    lastCode = code;
    highestSeverity = std::max(highestSeverity, severity);
}

void ZymErrorHandler::AddWarning(const std::string& text, const char* file, int32_t line,
                                 int32_t column) {
    if (warnings.size() >= Capacity) return;
    const ZymErrorListItem warning(ErrorKind::Compile, 0, text.c_str(), file, line, column,
                                   ErrorSeverity::Warning);
    EStrBuf message;
    warning.FormatWithPosition(message, !warning.fileName.empty());
    warnings.emplace_back(message.TextOrEmpty());
}

void ZymErrorHandler::AddError(int32_t code, const char* message) {
    AddMessage(code, message, ErrorSeverity::Error);
}

void ZymErrorHandler::AddMessage(int32_t code, const char* text, int32_t severity) {
    AddError(ErrorKind::Run, code, text, "", 0, 0, severity);
}

const char* ZymErrorHandler::GetErrorText(int32_t code) {
    return LookupNameByCode(CompileErrorKindTable, code);
}

void ZymErrorHandler::ClearErrors() {
    ErrorListBase::ClearErrors();
    lastCode = 0;
}
