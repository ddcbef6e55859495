#include <algorithm>

#include "core/strings.h"
#include "engine/language/errors.h"
#include "engine/language/script_source.h"

namespace {

// What kind of compile error a code stands for; null for any other code.
const char* CompileErrorKindText(int32_t code) {
    switch (code) {
        case CompileError::InvalidCommand:
            return "Invalid Command Name";
        case CompileError::Syntax:
            return "Syntax Error";
        case CompileError::Block:
            return "Block Error";
        case CompileError::Procedure:
            return "Procedure Error";
        case CompileError::MissingProcName:
            return "Missing Sub/Proc/Func Name";
        case CompileError::UnexpectedDelimiter:
            return "Unexpected Delimiter";
        case CompileError::Internal:
            return "*Internal Error*";
    }
    return nullptr;
}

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
    const char* text = CompileErrorKindText(code);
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

void ZymErrorHandler::AddError(int32_t code, const char* message) {
    AddMessage(code, message, ErrorSeverity::Error);
}

void ZymErrorHandler::AddMessage(int32_t code, const char* text, int32_t severity) {
    AddError(ErrorKind::Run, code, text, "", 0, 0, severity);
}

const char* ZymErrorHandler::GetErrorText(int32_t code) {
    return CompileErrorKindText(code);
}

void ZymErrorHandler::ClearErrors() {
    ErrorListBase::ClearErrors();
    lastCode = 0;
}
