// Delete: every option names one thing to delete, and they go one after the other. Each value is
// read in its turn, since the first marker of a document is another one when the first has gone.
// But all names and words are looked at before: what is misspelt must cost nothing. The words
// TableRows, TableCols and Text make the rest of the statement options of their own.
#include <algorithm>

#include "base/format.h"
#include "engine/client/script_menu_items.h"
#include "engine/members/members.h"
#include "engine/run/executor.h"
#include "engine/state/engine_state.h"
#include "engine/state/file_channels.h"
#include "engine/state/late_events.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "statements/forms.h"
#include "values/conversions.h"
#include "values/zym_object.h"

namespace {

// ---- Forms with options of their own ----

// An object of that type, or the report that it is none.
int32_t TakeObject(THRSTR* run, ZymCommand* command, ZymCommandOption& option, HostObjectType type,
                   const char* report, IdValue* object) {
    IdValue id{};
    if (const int32_t status = TakeOption<GetArgAsId>(run, option, &id)) return status;
    if (HostTypeOf(id.object) != type)
        return ReportRunError(run, command, report, Status::InvalidDataType);
    *object = id;
    return 0;
}

struct DeletedRows {
    ZymCommand* command;
    IdValue table{};
    IdValue row{};
    int32_t count = 1;
};
int32_t TakeTable(THRSTR* run, ZymCommandOption& option, DeletedRows& rows) {
    return TakeObject(run, rows.command, option, ObjectType::Tbl, "Table", &rows.table);
}
int32_t TakeRow(THRSTR* run, ZymCommandOption& option, DeletedRows& rows) {
    return TakeObject(run, rows.command, option, ObjectType::Row, "Row", &rows.row);
}

constexpr OptionRow<DeletedRows> RowsOptions[] = {
    {"Object", TakeTable},
    {"TableObject", TakeTable},
    {"Table", TakeTable},
    {"RowObject", TakeRow, nullptr, Takes::One},
    {PositionalOptionName, TakeRow, nullptr, Takes::One},
    {"NumRows", FillField<GetArgAsDeletedNumber, &DeletedRows::count>},
    {"StartRow", Ignore},
};

int32_t DeleteTableRows(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    DeletedRows rows{command};
    if (const int32_t status = FillFromOptions(run, command, RowsOptions, rows, word))
        return status;
    const IdValue &table = rows.table, &row = rows.row;
    if (!table.object) return MissingParameter(run, command, "Table");
    if (!row.object) return MissingParameter(run, command, "Row");
    if (row.document != table.document)
        return ReportRunError(run, command, "Table and Row different documents",
                              Status::InvalidDataType);
    return HostErrorOf(HostDeleteRows, table.document, table.object, row.object, rows.count);
}

struct DeletedColumns {
    ZymCommand* command;
    IdValue table{};
    int32_t start = -1;
    int32_t count = 1;
};
int32_t TakeTable(THRSTR* run, ZymCommandOption& option, DeletedColumns& columns) {
    return TakeObject(run, columns.command, option, ObjectType::Tbl, "Invalid Table Object",
                      &columns.table);
}

constexpr OptionRow<DeletedColumns> ColumnsOptions[] = {
    {"Object", TakeTable},
    {"TableObject", TakeTable},
    {"Table", TakeTable},
    {"StartCol", FillField<GetArgAsDeletedNumber, &DeletedColumns::start>, nullptr, Takes::One},
    {PositionalOptionName, FillField<GetArgAsDeletedNumber, &DeletedColumns::start>, nullptr,
     Takes::One},
    {"NumCols", FillField<GetArgAsDeletedNumber, &DeletedColumns::count>},
};

int32_t DeleteTableCols(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    DeletedColumns columns{command};
    if (const int32_t status = FillFromOptions(run, command, ColumnsOptions, columns, word))
        return status;
    const IdValue& table = columns.table;
    if (!table.object || columns.start < 0) return MissingParameter(run, command, "Table Data");
    return HostErrorOf(HostDeleteColumns, table.document, table.object, columns.start,
                       columns.count);
}

// The places come one after the other: the first is the beginning, the next one the end.
struct DeletedText {
    ZymCommand* command;
    TextRangeValue text{};
    int32_t placesGiven = 0;  // 1: an object, which an offset may follow; 2: the whole beginning
    bool isGiven = false;

    int32_t AddPlace(const TextLocValue& place) {
        (placesGiven == 0 ? text.range.begin : text.range.end) = place.location;
        placesGiven = 2;
        return JoinDocument(&text.document, place.document);
    }
    int32_t AddOffset(int32_t offset) {
        (placesGiven < 2 ? text.range.begin : text.range.end).offset = offset;
        placesGiven = 2;
        return 0;
    }
    int32_t AddObject(IdValue object) {
        if (!object.object) return Status::MissingObject;
        (placesGiven == 0 ? text.range.begin : text.range.end).object = object.object;
        placesGiven = placesGiven == 0 ? 1 : 2;
        return JoinDocument(&text.document, object.document);
    }
    int32_t Report(THRSTR* run, const char* option, int32_t status) {
        isGiven = true;
        return status ? ReportRunError(run, command, option, status) : 0;
    }
};
int32_t TakePlace(THRSTR* run, ZymCommandOption& option, DeletedText& deleted) {
    TextLocValue place{};
    const int32_t status = TakePlace(run, option, &place);
    return deleted.Report(run, "TextLoc", status ? status : deleted.AddPlace(place));
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, DeletedText& deleted) {
    int32_t offset = 0;
    const int32_t status = TakeOption<GetArgAsDeletedNumber>(run, option, &offset);
    return deleted.Report(run, "Text Offset", status ? status : deleted.AddOffset(offset));
}
int32_t TakeTextObject(THRSTR* run, ZymCommandOption& option, DeletedText& deleted) {
    IdValue object{};
    const int32_t status = TakeOption<GetArgAsId>(run, option, &object);
    return deleted.Report(run, "Pgf Object", status ? status : deleted.AddObject(object));
}
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, DeletedText& deleted) {
    return deleted.Report(run, "TextRange", TakeRange(run, option, &deleted.text));
}

constexpr OptionRow<DeletedText> TextOptions[] = {
    {"Location", TakePlace},    {"TextLoc", TakePlace},   {"Offset", TakeOffset},
    {"Object", TakeTextObject}, {"TextRange", TakeRange},
};

int32_t DeleteText(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    DeletedText given{command};
    if (const int32_t status = FillFromOptions(run, command, TextOptions, given, word))
        return status;
    HostId& document = given.text.document;
    HostTextRange& range = given.text.range;
    if (given.isGiven) {
        // Whoever names a place never means the user's selection.
        if (!document || !range.begin.object) return Status::MissingObject;
        if (!range.end.object)
            range.end = {range.begin.object, std::max(range.begin.offset, range.end.offset)};
    } else {
        if (const int32_t status = NeedDocument(&document)) return status;
        HostSetError(0);
        range = HostGetTextRange(document, document, PropertyCode::TextSelection);
        if (const int32_t error = HostError()) return error;
    }
    const int32_t status = HostDeleteText(document, range);
    return status ? ReportRunError(run, command, "Delete Text", status) : 0;
}

using FormStep = int32_t(THRSTR* run, ZymCommand* command, const ZymCommandOption* word);
template <const auto& Options>
int32_t Check(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    IgnoredOptions none;  // of what is deleted
    return CheckOptions(run, command, Options, word, none);
}
struct DeleteForm {
    const char* name;
    FormStep* check;
    FormStep* carryOut;
};
constexpr DeleteForm Forms[] = {
    {"TableRow", Check<RowsOptions>, DeleteTableRows},
    {"TableRows", Check<RowsOptions>, DeleteTableRows},
    {"TableColumn", Check<ColumnsOptions>, DeleteTableCols},
    {"TableColumns", Check<ColumnsOptions>, DeleteTableCols},
    {"TableCols", Check<ColumnsOptions>, DeleteTableCols},
    {"TableCol", Check<ColumnsOptions>, DeleteTableCols},
    {"Text", Check<TextOptions>, DeleteText},
};

const DeleteForm* FindDeleteForm(const char* word) {
    for (const DeleteForm& form : Forms)
        if (StrEqualNoCase(form.name, word)) return &form;
    TellKnownNames(word, Forms);
    return nullptr;
}

// ---- One thing after the other ----

// What becomes of the text of a condition that is deleted.
enum TagAction : int32_t { AskUser, MakeUnconditional, DeleteTheText };

struct Deletion {
    ZymCommand* command;
    ZymCommandOption* option;
    int32_t action = DeleteTheText;  // of a condition
};

bool IsMenuItem(HostId object) {
    const HostObjectType type = HostTypeOf(object);
    return type == ObjectType::Menu || type == ObjectType::Command ||
           type == ObjectType::MenuItemSeparator;
}

int32_t DeleteVariable(THRSTR* run, ZymCommandOption& option, Deletion&) {
    DeleteVarFromScopes(run->dataSpace, option.value);
    return 0;
}

int32_t DeleteFileOrFolder(THRSTR* run, ZymCommandOption& option, Deletion&) {
    Value path;
    if (const int32_t status = TakeText(run, option, &path)) return status;
    HostDeleteFile(HostPathOf(run, path.Characters()).get());
    if (ConvPathExists(path.Characters()))
        run->Warn(FormatText("%s can't be deleted", path.AsText()));
    return 0;
}

int32_t DeleteScriptObject(THRSTR* run, const Value& place, ZymObjectInterface* object) {
    // Some objects live on; the variable is Null then, too.
    if (Value* variable = FindDesignated(place)) *variable = Value();
    return engineState ? engineState->DeleteObject(run, object) : Status::InternalError;
}

int32_t DeleteObject(THRSTR* run, ZymCommandOption& option, Deletion& deletion) {
    const Result place = EvalExprToTarget(run, &option);
    const Result value = place ? FollowReference(run, *place, false) : place;
    if (value && value->IsNull()) return 0;
    if (ZymObjectInterface* object = value ? value->AsObject() : nullptr)
        return DeleteScriptObject(run, *place, object);
    const Result converted = value ? ConvertValue(run, DataType::Id, *value) : value;
    if (!converted) return MissingParameter(run, deletion.command, "Object");
    const IdValue id = converted->AsId();
    if (!id.document && IsMenuItem(id.object))
        return IsMadeByScript(id.object) ? TakeAwayMenuItem(id.object) : HostErrors::BadDelete;
    if (!id.document || !id.object) return 0;
    return HostErrorOf(HostDeleteObject, id.document, id.object);
}

int32_t DeleteTag(THRSTR* run, ZymCommandOption& option, Deletion& deletion) {
    IdValue tag{};
    if (TakeOption<GetArgAsId>(run, option, &tag))
        return MissingParameter(run, deletion.command, "DeleteCondTag");
    return HostDeleteConditionTag(tag.document, tag.object, deletion.action);
}

int32_t DeleteTextOfRange(THRSTR* run, ZymCommandOption& option, Deletion& deletion) {
    TextRangeValue text{};
    if (TakeRange(run, option, &text)) return MissingParameter(run, deletion.command, "Object");
    return HostErrorOf(HostDeleteText, text.document, text.range);
}

int32_t DeleteInsetContents(THRSTR* run, ZymCommandOption& option, Deletion& deletion) {
    IdValue inset{};
    if (TakeOption<GetArgAsId>(run, option, &inset))
        return MissingParameter(run, deletion.command, "InsetObject");
    return HostDeleteTextInsetContents(inset.document, inset.object);
}

constexpr OptionRow<Deletion> Options[] = {
    {"Var", DeleteVariable},
    {"Variable", DeleteVariable},
    {"File", DeleteFileOrFolder},
    {"Object", DeleteObject},
    {"Text", DeleteTextOfRange},
    {"TiContents", DeleteInsetContents},
    {"TextInsetContents", DeleteInsetContents},
    {"CondTag", DeleteTag},
};

int32_t ReadAction(THRSTR* run, ZymCommand* command, ZymCommandOption& option, int32_t* action) {
    static constexpr CodeNameRow Actions[] = {
        {AskUser, "ASK"}, {MakeUnconditional, "UNCOND"}, {DeleteTheText, "DELETE"}, {0, nullptr}};
    HeapText word;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &word)) return status;
    uint32_t found = 0;
    *action = LookupCodeByName(Actions, word.get(), &found);
    return found ? 0 : InvalidOption(run, command, option);
}

// What a statement deletes, once all its names and words were looked at.
struct Plan {
    std::vector<Deletion> things;
    const DeleteForm* form = nullptr;  // of the options behind its word
    const ZymCommandOption* word = nullptr;
};

int32_t MakePlan(THRSTR* run, ZymCommand* command, Plan& plan) {
    for (ZymCommandOption* option = command->options.first; option; option = option->next) {
        if (option->IsPositional()) {
            plan.form = FindDeleteForm(option->value.c_str());
            plan.word = option;
            return plan.form ? plan.form->check(run, command, option)
                             : InvalidOption(run, command, *option);
        }
        const OptionRow<Deletion>* row = RowOf(Options, *option);
        if (!row) return InvalidOption(run, command, *option);
        Deletion& thing = plan.things.emplace_back(command, option);
        if (row->take != DeleteTag || !option->next || !EqualNoCase(option->next->name, "ACTION"))
            continue;
        option = option->next;
        if (const int32_t status = ReadAction(run, command, *option, &thing.action)) return status;
    }
    return 0;
}

}  // namespace

int32_t ExecDeleteCommand(THRSTR* run, ZymCommand* command) {
    Plan plan;
    if (const int32_t status = MakePlan(run, command, plan)) return status;
    const LateEvents late;
    for (Deletion& thing : plan.things)
        if (const int32_t status = RowOf(Options, *thing.option)->take(run, *thing.option, thing))
            return status;
    return plan.form ? plan.form->carryOut(run, command, plan.word) : 0;
}
