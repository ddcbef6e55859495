// Delete: every option names one thing to delete, and they go one after the other. The words
// TableRows, TableCols and Text make the rest of the statement options of their own.
#include <algorithm>

#include "engine/client/engine_state.h"
#include "engine/members/members.h"
#include "engine/run/file_channels.h"
#include "engine/run/run_state.h"
#include "host/statements/forms.h"
#include "host/statements/statements.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "values/conversions.h"
#include "values/zym_object.h"

namespace {

// ---- Forms with options of their own ----

// Those behind the word that chose the form.
template <class Take>
int32_t WalkRest(THRSTR* run, ZymCommand* command, const ZymCommandOption* word,
                 CodeNameTable words, Take take) {
    for (ZymCommandOption* option = word->next; option; option = option->next) {
        uint32_t found = 0;
        const int32_t code = OptionCode(words, *option, &found);
        const int32_t status = found ? take(code, *option) : InvalidOption(run, command, *option);
        if (status) return status;
    }
    return 0;
}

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

int32_t DeleteTableRows(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Table, Row, Count, Unused };
    static constexpr CodeNameRow Words[] = {{Table, "OBJECT"},
                                            {Table, "TABLEOBJECT"},
                                            {Table, "TABLE"},
                                            {Row, "ROWOBJECT"},
                                            {Row, PositionalOptionName},
                                            {Count, "NUMROWS"},
                                            {Unused, "STARTROW"},
                                            {0, nullptr}};
    IdValue table{}, row{};
    int32_t count = 1;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case Table:
                return TakeObject(run, command, option, ObjectType::Tbl, "Table", &table);
            case Row:
                return TakeObject(run, command, option, ObjectType::Row, "Row", &row);
            case Count:
                return TakeOption<GetArgAsInt>(run, option, &count);
        }
        return 0;
    };
    if (const int32_t status = WalkRest(run, command, word, Words, take)) return status;
    if (!table.object) return MissingParameter(run, command, "Table");
    if (!row.object) return MissingParameter(run, command, "Row");
    if (row.document != table.document)
        return ReportRunError(run, command, "Table and Row different documents",
                              Status::InvalidDataType);
    return HostErrorOf(HostDeleteRows, table.document, table.object, row.object, count);
}

int32_t DeleteTableCols(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Table, Start, Count };
    static constexpr CodeNameRow Words[] = {
        {Table, "OBJECT"},   {Table, "TABLEOBJECT"},        {Table, "TABLE"},
        {Start, "STARTCOL"}, {Start, PositionalOptionName}, {Count, "NUMCOLS"},
        {0, nullptr}};
    IdValue table{};
    int32_t start = -1;
    int32_t count = 1;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        if (code == Table)
            return TakeObject(run, command, option, ObjectType::Tbl, "Invalid Table Object",
                              &table);
        return TakeOption<GetArgAsInt>(run, option, code == Start ? &start : &count);
    };
    if (const int32_t status = WalkRest(run, command, word, Words, take)) return status;
    if (!table.object || start < 0) return MissingParameter(run, command, "Table Data");
    return HostErrorOf(HostDeleteColumns, table.document, table.object, start, count);
}

// The places come one after the other: the first is the beginning, the next one the end.
struct DeletedText {
    TextRangeValue text{};
    int32_t placesGiven = 0;  // 1: an object, which an offset may follow; 2: the whole beginning
    bool isGiven = false;

    int32_t AddPlace(const TextLocValue& place) {
        (placesGiven == 0 ? text.range.begin : text.range.end) = place.location;
        placesGiven = 2;
        return JoinDocument(&text.document, place.document);
    }
    void AddOffset(int32_t offset) {
        (placesGiven < 2 ? text.range.begin : text.range.end).offset = offset;
        placesGiven = 2;
    }
    int32_t AddObject(IdValue object) {
        if (!object.object) return Status::MissingObject;
        (placesGiven == 0 ? text.range.begin : text.range.end).object = object.object;
        placesGiven = placesGiven == 0 ? 1 : 2;
        return JoinDocument(&text.document, object.document);
    }
};

int32_t DeleteText(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Place, Offset, Object, Range };
    static constexpr CodeNameRow Words[] = {{Place, "LOCATION"},  {Place, "TEXTLOC"},
                                            {Offset, "OFFSET"},   {Object, "OBJECT"},
                                            {Range, "TEXTRANGE"}, {0, nullptr}};
    static constexpr const char* Reports[] = {"TextLoc", "Text Offset", "Pgf Object", "TextRange"};
    DeletedText given;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        TextLocValue place{};
        int32_t offset = 0;
        IdValue object{};
        given.isGiven = true;
        int32_t status = 0;
        switch (code) {
            case Place:
                status = TakeNamedPlace(run, option, &place);
                if (!status) status = given.AddPlace(place);
                break;
            case Offset:
                status = TakeOption<GetArgAsInt>(run, option, &offset);
                if (!status) given.AddOffset(offset);
                break;
            case Object:
                status = TakeOption<GetArgAsId>(run, option, &object);
                if (!status) status = given.AddObject(object);
                break;
            default:
                status = TakeNamedRange(run, option, &given.text);
        }
        return status ? ReportRunError(run, command, Reports[code], status) : 0;
    };
    if (const int32_t status = WalkRest(run, command, word, Words, take)) return status;
    auto [document, range] = given.text;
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

// ---- One thing after the other ----

enum Option : int32_t {
    Variable,
    File,
    Object,
    Text,
    InsetContents,
    CondTag,
    Word,
};
constexpr CodeNameRow Words[] = {
    {Variable, "VAR"},
    {Variable, "VARIABLE"},
    {File, "FILE"},
    {Object, "OBJECT"},
    {Text, "TEXT"},
    {InsetContents, "TICONTENTS"},
    {InsetContents, "TEXTINSETCONTENTS"},
    {CondTag, "CondTag"},
    {Word, PositionalOptionName},
    {0, nullptr},
};
constexpr FormRow Forms[] = {
    {"TABLEROW", DeleteTableRows},
    {"TABLEROWS", DeleteTableRows},
    {"TABLECOLUMN", DeleteTableCols},
    {"TABLECOLUMNS", DeleteTableCols},
    {"TABLECOLS", DeleteTableCols},
    {"TABLECOL", DeleteTableCols},
    {"TEXT", DeleteText},
};

StatementForm* FindDeleteForm(const char* word) {
    for (const FormRow& row : Forms)
        if (StrEqualNoCase(row.name, word)) return row.run;
    TellKnownNames(word, Forms);
    return nullptr;
}

int32_t DeleteFileOrFolder(THRSTR* run, ZymCommandOption& option) {
    HeapText path;
    if (const int32_t status = TakeOption<GetArgAsString>(run, option, &path)) return status;
    HostDeleteFile(HostPathOf(run, path.get()).get());
    return 0;
}

int32_t DeleteObject(THRSTR* run, ZymCommand* command, ZymCommandOption& option) {
    const Result place = EvalExprToTarget(run, &option);
    const Result value = place ? FollowReference(run, *place, false) : place;
    if (value && value->IsNull()) return 0;
    if (ZymObjectInterface* object = value ? value->AsObject() : nullptr) {
        // Some objects live on; the variable is Null then, too.
        if (Value* variable = FindDesignated(*place)) *variable = Value();
        return engineState ? engineState->DeleteObject(run, object) : Status::InternalError;
    }
    const Result converted = value ? ConvertValue(run, DataType::Id, *value) : value;
    if (!converted) return MissingParameter(run, command, "Object");
    const IdValue id = converted->AsId();
    if (!id.document || !id.object) return 0;
    return HostErrorOf(HostDeleteObject, id.document, id.object);
}

// An ACTION behind the tag tells what becomes of the text.
int32_t DeleteTag(THRSTR* run, ZymCommand* command, ZymCommandOption& option) {
    enum { Ask, MakeUnconditional, DeleteTheText };
    IdValue tag{};
    if (TakeOption<GetArgAsId>(run, option, &tag))
        return MissingParameter(run, command, "DeleteCondTag");
    int32_t action = DeleteTheText;
    if (option.next && EqualNoCase(option.next->name, "ACTION")) {
        HeapText word;
        if (const int32_t status = TakeOption<GetArgAsString>(run, *option.next, &word))
            return status;
        if (StrEqualNoCase(word.get(), "UNCOND")) action = MakeUnconditional;
        if (StrEqualNoCase(word.get(), "ASK")) action = Ask;
    }
    return HostDeleteConditionTag(tag.document, tag.object, action);
}

int32_t DeleteOne(THRSTR* run, ZymCommand* command, int32_t code, ZymCommandOption& option) {
    switch (code) {
        case Variable:
            DeleteVarFromScopes(run->dataSpace, option.value);
            return 0;
        case File:
            return DeleteFileOrFolder(run, option);
        case Object:
            return DeleteObject(run, command, option);
        case Text: {
            TextRangeValue text{};
            if (TakeNamedRange(run, option, &text)) return MissingParameter(run, command, "Object");
            return HostErrorOf(HostDeleteText, text.document, text.range);
        }
        case InsetContents: {
            IdValue inset{};
            if (TakeOption<GetArgAsId>(run, option, &inset))
                return MissingParameter(run, command, "InsetObject");
            return HostDeleteTextInsetContents(inset.document, inset.object);
        }
    }
    return DeleteTag(run, command, option);
}

}  // namespace

int32_t ExecDeleteCommand(THRSTR* run, ZymCommand* command) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption* option = command->options.first; option; option = option->next) {
        if (option->used) continue;  // the action of a tag
        uint32_t found = 0;
        const int32_t code = OptionCode(Words, *option, &found);
        if (!found) return InvalidOption(run, command, *option);
        if (code == Word) {
            StatementForm* form = FindDeleteForm(option->value.c_str());
            return form ? form(run, command, option) : InvalidOption(run, command, *option);
        }
        if (const int32_t status = DeleteOne(run, command, code, *option)) return status;
    }
    return 0;
}
