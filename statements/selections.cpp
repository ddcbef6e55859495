// Straddle and Select: cells of a table, and a choice by quick keys.
#include "engine/run/executor.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"

namespace {

struct Straddle {
    IdValue cell{};
    int32_t rows = 1;
    int32_t columns = 1;
    bool isOn = true;
};

int32_t StraddleTableCells(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Straddle> Options[] = {
        {"CellObject", FillObject<ObjectType::Cell, &Straddle::cell>},
        {"NumRows", FillField<GetArgAsInt, &Straddle::rows>},
        {"NumCols", FillField<GetArgAsInt, &Straddle::columns>},
        {"On", nullptr, SetField<&Straddle::isOn, true>},
        {"Off", nullptr, SetField<&Straddle::isOn, false>},
    };
    Straddle straddle;
    if (const int32_t status = FillFromOptions(run, command, Options, straddle, word))
        return status;
    const auto& [cell, rows, columns, isOn] = straddle;
    if (!cell.object) return MissingParameter(run, command, "MissingTableCell");
    return isOn ? HostStraddleCells(cell.document, cell.object, rows, columns)
                : HostUnstraddleCells(cell.document, cell.object, rows, columns);
}

struct CellSelection {
    IdValue table{};
    int32_t top = 0;
    int32_t bottom = 0;
    int32_t left = 0;
    int32_t right = 0;
    bool isWhole = false;
};

int32_t SelectTableCells(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<CellSelection> Options[] = {
        {"TableObject", FillObject<ObjectType::Tbl, &CellSelection::table>},
        {"TopRow", FillField<GetArgAsPosition, &CellSelection::top>},
        {"BottomRow", FillField<GetArgAsPosition, &CellSelection::bottom>},
        {"LeftCol", FillField<GetArgAsPosition, &CellSelection::left>},
        {"RightCol", FillField<GetArgAsPosition, &CellSelection::right>},
        {"SelectTable", nullptr, SetField<&CellSelection::isWhole, true>},
    };
    CellSelection cells;
    if (const int32_t status = FillFromOptions(run, command, Options, cells, word)) return status;
    const auto& [table, top, bottom, left, right, isWhole] = cells;
    if (!table.object) return MissingParameter(run, command, "MissingTable");
    constexpr auto AllOfTable = static_cast<int32_t>(0x80000000);
    if (isWhole) return HostSelectCells(table.document, table.object, AllOfTable, 0, 0, 0);
    return HostSelectCells(table.document, table.object, top, std::max(top, bottom), left,
                           std::max(left, right));
}

struct QuickKeyChoice {
    HostId document = 0;
    OwnedRecord<HostStringList> texts;
    HeapText prompt;
    const ZymCommandOption* target = nullptr;
};

int32_t SelectQuickKey(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<QuickKeyChoice> Options[] = {
        {"DocObject", FillDocument<&QuickKeyChoice::document>},
        {"List", FillField<GetArgAsStrings, &QuickKeyChoice::texts>},
        {"Prompt", FillField<GetArgAsString, &QuickKeyChoice::prompt>},
        {"ReturnString", FillTarget<&QuickKeyChoice::target>},
        {"ReturnVar", FillTarget<&QuickKeyChoice::target>},
        {"NewVar", FillTarget<&QuickKeyChoice::target>},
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

constexpr FormRow StraddleForms[] = {{"TableCells", StraddleTableCells}};
constexpr FormRow SelectForms[] = {{"TableCells", SelectTableCells}, {"QuickKeys", SelectQuickKey}};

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
