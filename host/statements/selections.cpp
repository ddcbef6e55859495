// Straddle and Select: cells of a table, and a choice by quick keys.
#include "host/operations/host_calls.h"
#include "host/statements/forms.h"
#include "host/statements/statements.h"
#include "hostkit/error_word.h"

namespace {

// An object of that type; any other is refused.
int32_t TakeObject(THRSTR* run, ZymCommandOption& option, HostObjectType type, IdValue* object) {
    IdValue id{};
    if (const int32_t status = TakeOption<GetArgAsId>(run, option, &id)) return status;
    if (HostTypeOf(id.object) != type) return Status::InvalidObject;
    *object = id;
    return 0;
}

int32_t StraddleTableCells(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Cell, Rows, Columns, Word, On, Off };
    static constexpr CodeNameRow Words[] = {
        {Cell, "CELLOBJECT"}, {Rows, "NUMROWS"}, {Columns, "NUMCOLS"}, {Word, PositionalOptionName},
        {On, "ON"},           {Off, "OFF"},      {0, nullptr}};
    IdValue cell{};
    int32_t rows = 1, columns = 1;
    bool isStraddled = true;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case Cell:
                return TakeObject(run, option, ObjectType::Cell, &cell);
            case Rows:
                return TakeOption<GetArgAsInt>(run, option, &rows);
            case Columns:
                return TakeOption<GetArgAsInt>(run, option, &columns);
            case Word:
                code = LookupCodeByName(Words, option.value.c_str());
                isStraddled = code == On;
                if (code >= On) return 0;
        }
        return InvalidOption(run, command, option);
    };
    if (const int32_t status = WalkOptions(run, command, Words, take, word)) return status;
    if (!cell.object) return MissingParameter(run, command, "MissingTableCell");
    return isStraddled ? HostStraddleCells(cell.document, cell.object, rows, columns)
                       : HostUnstraddleCells(cell.document, cell.object, rows, columns);
}

int32_t SelectTableCells(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Top, Bottom, Left, Right, Table, WholeTable, Word };
    static constexpr CodeNameRow Words[] = {
        {Table, "TABLEOBJECT"},      {Top, "TOPROW"},     {Bottom, "BOTTOMROW"},
        {Left, "LEFTCOL"},           {Right, "RIGHTCOL"}, {Word, PositionalOptionName},
        {WholeTable, "SELECTTABLE"}, {0, nullptr}};
    IdValue table{};
    int32_t bounds[4] = {};
    bool isWhole = false;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        if (code <= Right) return TakeOption<GetArgAsInt>(run, option, &bounds[code]);
        if (code == Table) return TakeObject(run, option, ObjectType::Tbl, &table);
        isWhole = code == Word && LookupCodeByName(Words, option.value.c_str()) == WholeTable;
        return isWhole ? 0 : InvalidOption(run, command, option);
    };
    if (const int32_t status = WalkOptions(run, command, Words, take, word)) return status;
    if (!table.object) return MissingParameter(run, command, "MissingTable");
    constexpr auto AllOfTable = static_cast<int32_t>(0x80000000);
    if (isWhole) return HostSelectCells(table.document, table.object, AllOfTable, 0, 0, 0);
    return HostSelectCells(table.document, table.object, bounds[Top],
                           std::max(bounds[Top], bounds[Bottom]), bounds[Left],
                           std::max(bounds[Left], bounds[Right]));
}

struct QuickKeyChoice {
    HostId document = 0;
    OwnedRecord<HostStringList> texts;
    HeapText prompt;
    const ZymCommandOption* target = nullptr;
};
int32_t FillDocument(THRSTR* run, ZymCommandOption& option, QuickKeyChoice& choice) {
    return TakeDocument(run, option, &choice.document);
}

int32_t SelectQuickKey(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<QuickKeyChoice> Options[] = {
        {"DOCOBJECT", FillDocument},
        {"LIST", FillField<GetArgAsStrings, &QuickKeyChoice::texts>},
        {"PROMPT", FillField<GetArgAsString, &QuickKeyChoice::prompt>},
        {"RETURNSTRING", FillTarget<&QuickKeyChoice::target>},
        {"RETURNVAR", FillTarget<&QuickKeyChoice::target>},
        {"NEWVAR", FillTarget<&QuickKeyChoice::target>},
    };
    QuickKeyChoice choice;
    if (const int32_t status = FillFromOptions(run, command, Options, choice, word)) return status;
    const HostStringList& texts = choice.texts.record;
    if (!texts.count) return MissingParameter(run, command, "Missing String List");
    if (const int32_t status = NeedDocument(&choice.document)) return status;
    HostSetError(0);
    const int32_t index =
        ConvQuickKeys(choice.document, choice.prompt ? choice.prompt.get() : "Quick:", texts);
    if (const int32_t error = HostError()) return error;
    const bool isChosen = index >= 0 && static_cast<uint32_t>(index) < texts.count;
    return isChosen && choice.target ? SetVarAsString(run, choice.target, texts.items[index]) : 0;
}

constexpr FormRow StraddleForms[] = {{"TABLECELLS", StraddleTableCells}};
constexpr FormRow SelectForms[] = {{"TABLECELLS", SelectTableCells}, {"QUICKKEYS", SelectQuickKey}};

// Without one of its words a statement is about cells.
template <size_t count>
int32_t RunCellForm(THRSTR* run, ZymCommand* command, const FormRow (&rows)[count]) {
    const ZymCommandOption* first = command->options.first;
    if (!first) return MissingParameter(run, command, "Missing Parm");
    StatementForm* form = FindForm(command, rows);
    return form ? form(run, command, first) : rows[0].run(run, command, nullptr);
}

}  // namespace

int32_t ExecStraddleCommand(THRSTR* run, ZymCommand* command) {
    return RunCellForm(run, command, StraddleForms);
}
int32_t ExecSelectCommand(THRSTR* run, ZymCommand* command) {
    return RunCellForm(run, command, SelectForms);
}
