#include "engine/language/listing.h"

#include "base/format.h"
#include "base/streams.h"
#include "base/strings.h"
#include "engine/language/statement_code.h"

namespace {

class ListingWriter {
  public:
    explicit ListingWriter(OutputTextStream& file) : file_(file) {}

    void WriteLine(const std::string& text) {
        file_.WriteString(text);
        file_.WriteNewline();
    }
    void WriteProcedure(const ZymProc& procedure);

  private:
    void WriteLineAt(int32_t line, int32_t column, int indentation, const std::string& text);
    void WriteStatements(const ZymCommandList& list, int indentation);
    void WriteStatement(const ZymCommand& statement, int indentation);
    void WriteIf(const ZymIfCommand& block, int indentation);
    void WriteLoop(const ZymLoopCommand& block, int indentation);

    OutputTextStream& file_;
};

const char* ProcedureKindName(int32_t kind) {
    if (kind == StatementCode::Event) return "Event";
    return kind == StatementCode::Function ? "Function" : "Sub";
}

std::string OptionText(const ZymCommandOption& option) {
    if (option.IsPositional()) return " " + option.value + " ";
    return FormatText(" %s(%s) ", option.name, option.value);
}

std::string OptionsInARow(const ZymCommand& statement) {
    std::string text;
    for (const ZymCommandOption& option : statement.options) text += OptionText(option);
    return text;
}

bool KeepsOptionsOnItsLine(int32_t code) {
    return code == StatementCode::Close || code == StatementCode::MsgBox ||
           code == StatementCode::Display || code == StatementCode::Run;
}

void ListingWriter::WriteLineAt(int32_t line, int32_t column, int indentation,
                                const std::string& text) {
    std::string position = line > 0 ? FormatText("(%d,%d)", line, column) : "     ";
    WriteLine(position + std::string(indentation, ' ') + text);
}

void ListingWriter::WriteIf(const ZymIfCommand& block, int indentation) {
    WriteLineAt(block.line, block.column, indentation,
                FormatText("%s %s", block.Name(), block.Condition()->value));
    WriteStatements(block.thenCommands, indentation + 3);
    if (block.elseCommands.count) {
        WriteLineAt(0, 0, indentation, "Else");
        WriteStatements(block.elseCommands, indentation + 3);
    }
    WriteLineAt(block.endLine, block.endColumn, indentation, "EndIf");
}

void ListingWriter::WriteLoop(const ZymLoopCommand& block, int indentation) {
    WriteLineAt(block.line, block.column, indentation, "LOOP" + OptionsInARow(block));
    WriteStatements(block.body, indentation + 3);
    WriteLineAt(block.endLine, block.endColumn, indentation, "EndLoop");
}

void ListingWriter::WriteStatement(const ZymCommand& statement, int indentation) {
    auto write = [&](const std::string& text) {
        WriteLineAt(statement.line, statement.column, indentation, text);
    };
    const ZymCommandOption* first = statement.options.first;
    std::string text(View(statement.Name()));
    switch (statement.code) {
        case StatementCode::If:
            return WriteIf(static_cast<const ZymIfCommand&>(statement), indentation);
        case StatementCode::Loop:
            return WriteLoop(static_cast<const ZymLoopCommand&>(statement), indentation);
        case StatementCode::Set:
            return write(FormatText("SET   %s = %s", first->value, first->next->value));
        case StatementCode::LeaveLoop:
        case StatementCode::LeaveSub:
            return write(first ? text + " " + first->value : text);
        case StatementCode::Debug: {
            auto& marker = static_cast<const ZymDebugCommand&>(statement);
            return write(FormatText("Debug  Type-%s  SourceFile-%s", marker.DebugKindName(),
                                    marker.sourceFile.empty() ? "NULL" : marker.sourceFile));
        }
    }
    if (KeepsOptionsOnItsLine(statement.code)) return write(text + OptionsInARow(statement));
    write(text);
    for (const ZymCommandOption& option : statement.options) {
        WriteLineAt(0, 0, indentation + 6, OptionText(option));
    }
}

void ListingWriter::WriteStatements(const ZymCommandList& list, int indentation) {
    for (const ZymCommand& statement : Items<ZymCommand>(list)) {
        WriteStatement(statement, indentation);
    }
}

void ListingWriter::WriteProcedure(const ZymProc& procedure) {
    const char* kind = ProcedureKindName(procedure.kind);
    WriteLine("");
    WriteLine(FormatText("%s %s  // with %ld statements", kind, procedure.Name(),
                         procedure.commands.count));
    WriteStatements(procedure.commands, 3);
    WriteLine(std::string("End") + kind);
}

}  // namespace

int32_t WriteScriptListing(const ZymScript& script, const char* productName,
                           OutputTextStream& file) {
    ListingWriter writer(file);
    writer.WriteLine(";");
    writer.WriteLine("/*");
    writer.WriteLine(FormatText("   %s Script (%s) with %ld procedures", productName, script.Name(),
                                script.procedures.count));
    writer.WriteLine("*/");
    for (const ZymProc& procedure : Items<ZymProc>(script.procedures)) {
        writer.WriteProcedure(procedure);
    }
    return file.Flush();
}
