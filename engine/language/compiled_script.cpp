#include "engine/language/compiled_script.h"

#include <cstddef>
#include <memory>
#include <vector>

#include "base/status.h"
#include "base/streams.h"
#include "base/strings.h"
#include "engine/language/statement_code.h"

namespace {

constexpr char Magic[] = "ZYMP";  // with its NUL
constexpr uint8_t ScrambleKey = 0xB7;
constexpr int32_t FormatVersion = 1;

constexpr int32_t ProcedureTag = 0x0FFFFFFE;
constexpr int32_t EndOfListTag = 0x0FFFFFFD;
constexpr int32_t EndOfFileTag = 0x0FFFFFFF;

struct FileHeader {
    char magic[4];
    uint32_t reserved;
    int32_t version;
    uint8_t one;
    uint8_t isScrambled;
    uint8_t unused[54];
};
static_assert(sizeof(FileHeader) == 68);

// ---- Writing ----

class CompiledScriptWriter {
  public:
    explicit CompiledScriptWriter(OutputTextStream& file) : file_(file) {}

    void WriteScript(const ZymScript& script);

  private:
    void WriteScrambled(std::string bytes);
    void WriteNumber(int32_t number);
    void WriteText(std::string_view text);
    void WriteOption(std::string_view name, std::string_view value);
    void WriteOptions(const ZymOptionList& options);
    void WriteStatement(const ZymCommand& statement);
    void WriteStatements(const ZymCommandList& list);

    OutputTextStream& file_;
};

void CompiledScriptWriter::WriteScrambled(std::string bytes) {
    for (char& byte : bytes) byte = static_cast<char>(byte ^ ScrambleKey);
    file_.WriteString(bytes);
}

void CompiledScriptWriter::WriteNumber(int32_t number) {
    WriteScrambled({reinterpret_cast<const char*>(&number), sizeof number});
}

void CompiledScriptWriter::WriteText(std::string_view text) {
    WriteNumber(static_cast<int32_t>(text.size()));
    WriteScrambled(std::string(text));
}

void CompiledScriptWriter::WriteOption(std::string_view name, std::string_view value) {
    WriteText(name);
    WriteText(value);
}

void CompiledScriptWriter::WriteOptions(const ZymOptionList& options) {
    WriteNumber(static_cast<int32_t>(options.count));
    for (const ZymCommandOption& option : options) WriteOption(option.name, option.value);
}

void CompiledScriptWriter::WriteStatement(const ZymCommand& statement) {
    WriteNumber(statement.code);
    WriteText(View(statement.Name()));
    const ZymOptionList& options = statement.options;
    if (statement.code != StatementCode::Local || options.count != 1 ||
        !StrEqualNoCase(options.first->name.c_str(), PositionalOptionName)) {
        return WriteOptions(options);
    }
    // A single name is stored as an assignment of 0.
    WriteNumber(2);
    WriteOption("VAR", options.first->value);
    WriteOption("EXPR", "0");
}

void CompiledScriptWriter::WriteStatements(const ZymCommandList& list) {
    std::vector<const ZymCommand*> next{list.First()};  // in each list that is open
    while (!next.empty()) {
        const ZymCommand* statement = next.back();
        if (!statement) {
            WriteNumber(EndOfListTag);
            next.pop_back();
            continue;
        }
        next.back() = static_cast<const ZymCommand*>(statement->next);
        WriteStatement(*statement);
        if (statement->code == StatementCode::If) {
            auto& block = static_cast<const ZymIfCommand&>(*statement);
            next.push_back(block.elseCommands.First());
            next.push_back(block.thenCommands.First());
        } else if (statement->code == StatementCode::Loop) {
            next.push_back(static_cast<const ZymLoopCommand&>(*statement).body.First());
        }
    }
}

void CompiledScriptWriter::WriteScript(const ZymScript& script) {
    FileHeader header{{'Z', 'Y', 'M', 'P'}, 0, FormatVersion, 1, 1, {}};
    file_.WriteBlock(&header, sizeof header);
    for (const ZymProc& procedure : Items<ZymProc>(script.procedures)) {
        WriteNumber(ProcedureTag);
        WriteNumber(procedure.kind);
        WriteText(View(procedure.Name()));
        WriteOptions(procedure.parameters);
        WriteStatements(procedure.commands);
    }
    WriteNumber(EndOfFileTag);
}

// ---- Reading ----

// After the first thing that is wrong nothing is read any more: numbers are 0, texts empty.
class CompiledScriptReader {
  public:
    explicit CompiledScriptReader(InputTextStream& file)
        : file_(file), bytesLeft_(file.TotalSize()) {}

    bool ReadScript(ZymScript& script);

  private:
    static constexpr int32_t MaxDepth = 50;

    struct OpenList {
        ZymCommandList* list;
        int32_t depth;
        bool isElse;
    };

    bool ReadBytes(void* bytes, size_t count);
    int32_t ReadNumber();
    std::string ReadText();
    void ReadOptions(ZymOptionList& options);
    void ReadProcedure(ZymScript& script);
    void ReadStatements(ZymCommandList& list);
    void ReadStatement(int32_t code, std::vector<OpenList>& open);
    void RestoreLocal(ZymOptionList& options);

    InputTextStream& file_;
    uint64_t bytesLeft_;
    FileHeader header_{};
    bool failed_ = false;
};

bool CompiledScriptReader::ReadBytes(void* bytes, size_t count) {
    failed_ = failed_ || count > bytesLeft_ || file_.ReadBlock(bytes, count) != count;
    if (failed_) return false;
    bytesLeft_ -= count;
    if (!header_.isScrambled) return true;
    for (size_t i = 0; i < count; ++i) static_cast<uint8_t*>(bytes)[i] ^= ScrambleKey;
    return true;
}

int32_t CompiledScriptReader::ReadNumber() {
    int32_t number = 0;
    return ReadBytes(&number, sizeof number) ? number : 0;
}

std::string CompiledScriptReader::ReadText() {
    int32_t length = ReadNumber();
    if (length < 1) return {};
    failed_ |= static_cast<uint32_t>(length) > bytesLeft_;
    if (failed_) return {};
    std::string text(static_cast<size_t>(length), '\0');
    ReadBytes(text.data(), text.size());
    return text;
}

void CompiledScriptReader::ReadOptions(ZymOptionList& options) {
    int32_t count = ReadNumber();
    failed_ |= count < 0;
    for (; count > 0 && !failed_; --count) {
        std::string name = ReadText();
        options.Append(name, ReadText());
    }
}

void CompiledScriptReader::RestoreLocal(ZymOptionList& options) {
    if (header_.version != FormatVersion || options.count != 2) return;
    const ZymCommandOption& name = *options.first;
    const ZymCommandOption& value = *name.next;
    if (name.name != "VAR" || value.name != "EXPR" || value.value != "0") return;
    std::string variable = name.value;
    options.Clear();
    options.Append(PositionalOptionName, variable);
}

std::unique_ptr<ZymCommand> MakeStatement(int32_t code, const std::string& keyword) {
    if (code == StatementCode::If) return std::make_unique<ZymIfCommand>(code);
    if (code == StatementCode::Loop) return std::make_unique<ZymLoopCommand>();
    return std::make_unique<ZymCommand>(code, keyword.c_str());
}

void CompiledScriptReader::ReadStatement(int32_t code, std::vector<OpenList>& open) {
    std::unique_ptr<ZymCommand> statement = MakeStatement(code, ReadText());
    statement->line = -1;
    ReadOptions(statement->options);
    if (code == StatementCode::Debug) return;  // without a source there is nothing to debug

    // A chain of ElseIf lies in itself as deep as it is long; it counts as one block.
    auto [list, depth, isElse] = open.back();
    int32_t innerDepth = isElse && list->count == 0 ? depth : depth + 1;
    switch (code) {
        case StatementCode::If: {
            auto& block = static_cast<ZymIfCommand&>(*statement);
            open.push_back({&block.elseCommands, innerDepth, true});
            open.push_back({&block.thenCommands, innerDepth, false});
            failed_ |= !block.Condition();
            break;
        }
        case StatementCode::Loop: {
            auto& block = static_cast<ZymLoopCommand&>(*statement);
            block.ParseLoopOptions();
            open.push_back({&block.body, innerDepth, false});
            break;
        }
        case StatementCode::Set:
            failed_ |= statement->options.count < 2;
            break;
        case StatementCode::Local:
            RestoreLocal(statement->options);
            break;
    }
    failed_ |= open.back().depth > MaxDepth;
    list->AddTail(statement.release());
}

void CompiledScriptReader::ReadStatements(ZymCommandList& list) {
    std::vector<OpenList> open{{&list, 0, false}};
    while (!open.empty() && !failed_) {
        int32_t code = ReadNumber();
        if (code == EndOfListTag) {
            open.pop_back();
        } else if (!failed_) {
            ReadStatement(code, open);
        }
    }
}

void CompiledScriptReader::ReadProcedure(ZymScript& script) {
    int32_t kind = ReadNumber();
    auto* procedure = new ZymProc(ReadText().c_str(), kind);
    script.AddProc(procedure);
    ReadOptions(procedure->parameters);
    ReadStatements(procedure->commands);
}

bool CompiledScriptReader::ReadScript(ZymScript& script) {
    FileHeader header;
    if (!ReadBytes(&header, sizeof header)) return false;
    header_ = header;
    while (!failed_) {
        int32_t tag = ReadNumber();
        if (tag == EndOfFileTag) return true;
        if (tag != ProcedureTag) return false;
        ReadProcedure(script);
    }
    return false;
}

}  // namespace

bool IsCompiledScript(InputTextStream& stream) {
    char start[sizeof Magic] = {};
    stream.ReadBlock(start, sizeof start);
    stream.Rewind();
    return StrNEqualNoCase(start, Magic, sizeof Magic) != 0;
}

int32_t WriteCompiledScript(const ZymScript& script, OutputTextStream& file) {
    CompiledScriptWriter(file).WriteScript(script);
    return file.Flush();
}

int32_t ReadCompiledScript(ZymScript& script, InputTextStream& file) {
    bool isWhole = CompiledScriptReader(file).ReadScript(script);
    if (!isWhole) script.ClearProcedures();
    script.loaded = 1;
    return isWhole ? 0 : Status::CompileError;
}
