#include "engine/language/script_source.h"

#include <algorithm>
#include <utility>

#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"

ScriptSource::ScriptSource(ZymScript& script, InputTextStream& stream, ZymErrorHandler& errors,
                           IncludeFiles& includes)
    : script_(script), errors_(errors), includes_(includes), scanner_(&stream) {
    scanner_.SetKeepQuotes(true);
}

// Neither follows directives nor leaves an include file.
ScriptToken ScriptSource::GetPlainToken() {
    for (;;) {
        ScriptToken token = scanner_.NextToken();
        if (token.kind == ScriptToken::NewLine) continue;
        tokenPosition_ = token.position;
        // A tab is one character in documents and another in files.
        if (token.hasTab && !std::exchange(toldOfTabs_, true))
            Warn("A tab in a text counts as a space: write CharTab, or 9s for a file",
                 token.position);
        return token;
    }
}

ScriptToken ScriptSource::GetToken() {
    while (!stopped_) {
        ScriptToken token = GetPlainToken();
        if (token.kind == ScriptToken::End && FinishInclude()) continue;
        if (!token.IsDelimiter('<')) return token;

        ScriptToken next = GetPlainToken();
        if (!next.IsDelimiter('#')) {
            tokenPosition_ = token.position;
            PushBackToken(std::move(next));
            return token;
        }
        stopped_ = !CompileDirective();
    }
    return {};
}

ScriptToken ScriptSource::PeekToken() {
    ScriptToken token = GetToken();
    PushBackToken(token);
    return token;
}

bool ScriptSource::FinishInclude() {
    if (includeStack_.empty()) return false;
    scanner_.SwitchTo(includeStack_.back().stream, includeStack_.back().position);
    includeFile_ = includeStack_.back().includeFile;
    includeStack_.pop_back();
    return true;
}

bool ScriptSource::CompileDirective() {
    ScriptToken name = GetPlainToken();
    if (name.kind != ScriptToken::Word) {
        return Refuse(CompileError::Syntax,
                      FormatText("Expecting a Compiler Directive name, found - %s", name.text));
    }
    if (!StrEqualNoCase(name.text.c_str(), "INCLUDE")) {
        return Refuse(CompileError::Syntax,
                      FormatText("Invalid Compiler Directive - %s", name.text));
    }
    ScriptToken file = GetPlainToken();
    if (file.kind != ScriptToken::String) {
        return Refuse(
            CompileError::Include,
            FormatText("Expecting a string with an enclosed file name, found - %s", file.text));
    }
    return OpenInclude(file.text);
}

bool ScriptSource::OpenInclude(const std::string& quotedName) {
    std::string name = quotedName.substr(1, quotedName.size() - 2);
    std::string path = includes_.Find(name, SourceName());
    if (path.empty()) {
        return Refuse(CompileError::Include, FormatText("Include File - %s -- Not Found", name));
    }
    if (IsOpenInclude(path)) {
        return Refuse(CompileError::Include,
                      FormatText("Circular Include File Reference - %s", path));
    }
    ScriptFile includeFile(path);
    std::unique_ptr<InputTextStream> included = includes_.Open(path);
    if (!included || !included->IsOpen()) {
        return Refuse(CompileError::Include,
                      FormatText("Error Opening Include file - %s", quotedName));
    }
    included->SetName(path.c_str());
    included->BeginScript();

    ScriptToken bracket = GetPlainToken();
    if (!bracket.IsDelimiter('>')) {
        ReportCompileError(
            CompileError::Syntax,
            FormatText("Expecting an ending bracket(%s), found %s", ">", bracket.text));
        PushBackToken(std::move(bracket));
    }
    InputTextStream* stream = included.get();
    includeStack_.push_back(
        {scanner_.Stream(), scanner_.Position(), includeFile_, std::move(included)});
    scanner_.SwitchTo(stream, {});
    includeFile_ = script_.files.emplace_back(std::move(includeFile)).path.AsText();
    return true;
}

bool ScriptSource::IsOpenInclude(const std::string& path) const {
    auto isPath = [file = FilePath(path)](const char* name) { return file.SamePathAs(name); };
    return isPath(SourceName()) ||
           std::any_of(includeStack_.begin(), includeStack_.end(),
                       [&](const Includer& includer) { return isPath(includer.stream->Name()); });
}

bool ScriptSource::Refuse(int32_t code, const std::string& message) {
    ReportCompileError(code, message);
    return false;
}

int32_t ScriptSource::ReportCompileError(int32_t code, const std::string& message, const char* file,
                                         SourcePosition position) {
    script_.errorCode = Status::CompileError;
    script_.compileErrorKind = code;
    errors_.AddError(ErrorKind::Compile, code, message.c_str(), file, position.line,
                     position.column, ErrorSeverity::Fatal);
    return code;
}
