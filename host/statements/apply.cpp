// Apply: the layout of a page, properties of text, conditions.
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/forms.h"
#include "host/statements/statements.h"
#include "hostkit/error_word.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/list_values.h"

namespace {

// ---- Pages ----

bool IsPage(HostId object) {
    const HostObjectType type = HostTypeOf(object);
    return type >= ObjectType::BodyPage && type <= ObjectType::HiddenPage;
}

// A page, or the name of a master page in the document in front.
int32_t TakePage(THRSTR* run, ZymCommandOption& option, IdValue* page) {
    const Result value = EvalExprValue(run, &option);
    if (value && value->Is(DataType::Id)) {
        *page = value->AsId();
        return IsPage(page->object) ? 0 : Status::InvalidObject;
    }
    HostId document = 0;
    if (const int32_t status = NeedDocument(&document)) return status;
    return TakeNamedObject(run, option, ObjectType::MasterPage, document, page);
}

int32_t ApplyPageLayout(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Source, Target };
    static constexpr CodeNameRow Words[] = {
        {Source, "SOURCEPAGE"}, {Target, "DESTPAGE"}, {0, nullptr}};
    IdValue pages[2] = {};
    // Without the layout there is nothing to do; without the target the current page would change.
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        const int32_t status = TakePage(run, option, &pages[code]);
        return code == Source && status == HostErrors::NameNotFound ? 0 : status;
    };
    if (const int32_t status = WalkOptions(run, command, Words, take, word)) return status;
    if (!pages[Source].object) {
        run->Fail(Status::MissingRequiredParameter,
                  "No source page specified on Apply Pagelayout command");
        return MissingParameter(run, command, "Missing Page");
    }
    HostId document = pages[Target].document;
    if (const int32_t status = JoinDocument(&document, pages[Source].document)) return status;
    if (!pages[Target].object) {
        HostSetError(0);
        pages[Target].object = HostGetId(document, document, PropertyCode::CurrentPage);
        if (const int32_t error = HostError()) return error;
    }
    return HostApplyPageLayout(document, pages[Target].object, pages[Source].object);
}

// ---- Properties of text ----

int32_t SetConditions(const TextRangeValue& text, const std::vector<HeapText>& names) {
    std::vector<int32_t> conditions;
    for (const HeapText& name : names) {
        if (!*name) continue;
        HostSetError(0);
        const HostId condition = ConvGetNamedObject(text.document, ObjectType::CondFmt, name.get());
        if (!condition) return HostError() ? HostError() : HostErrors::NameNotFound;
        conditions.push_back(static_cast<int32_t>(condition));
    }
    HostPropVal property{};
    property.identifier.number = PropertyCode::InCond;
    property.value.type = DataType::Ints;
    property.value.ints = {static_cast<uint32_t>(conditions.size()), conditions.data()};
    return HostErrorOf(ConvSetTextVal, text.document, text.range, property);
}

int32_t ApplyTextProperties(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Document, Properties, Range, Condition };
    static constexpr CodeNameRow Words[] = {{Document, "DOCOBJECT"},  {Properties, "PROPERTIES"},
                                            {Range, "RANGE"},         {Range, "TEXTRANGE"},
                                            {Condition, "COND"},      {Condition, "CONDFMT"},
                                            {Condition, "CONDITION"}, {0, nullptr}};
    HostId document = 0;
    OwnedRecord<PropertyListValue> properties;
    TextRangeValue text{};
    std::vector<HeapText> conditions;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case Document:
                return TakeDocument(run, option, &document);
            case Properties:
                return TakeOption<GetArgAsPropertyList>(run, option, &properties);
            case Range: {
                const int32_t failed = TakeNamedRange(run, option, &text);
                return failed ? failed : JoinDocument(&document, text.document);
            }
        }
        HeapText name;
        const int32_t status = TakeOption<GetArgAsString>(run, option, &name);
        if (name) conditions.push_back(std::move(name));
        return status;
    };
    int32_t status = WalkOptions(run, command, Words, take, word);
    if (status) return status;
    const HostPropValList& list = properties.record.list;
    if (!list.count && conditions.empty())
        return MissingParameter(run, command, "Missing Properties or conditions");
    if (!text.document) {
        if ((status = NeedDocument(&document))) return status;
        HostSetError(0);
        text = {document, HostGetTextRange(document, document, PropertyCode::TextSelection)};
        if (const int32_t error = HostError()) return error;
    }
    // FrameMaker would format the character behind an empty range.
    if (text.range.begin == text.range.end) return 0;
    if (!conditions.empty() && (status = SetConditions(text, conditions))) return status;
    if (!list.count) return 0;
    return HostErrorOf(ConvSetTextProps, text.document, text.range, list);
}

// ---- Attribute expressions ----

int32_t ApplyAttrExpression(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Expression, Condition, Remove };
    static constexpr CodeNameRow Words[] = {{Expression, "AttrExpr"},
                                            {Condition, "Cond"},
                                            {Condition, "CondFmt"},
                                            {Condition, "Condition"},
                                            {Remove, "Remove"},
                                            {Remove, "RemovePrev"},
                                            {0, nullptr}};
    IdValue expression{}, condition{};
    int32_t removes = 0;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        if (code == Remove) return TakeOption<GetArgAsInt>(run, option, &removes);
        HostId document = 0;
        if (const int32_t status = NeedDocument(&document)) return status;
        return code == Expression
                   ? TakeNamedObject(run, option, ObjectType::AttrCondExpr, document, &expression)
                   : TakeNamedObject(run, option, ObjectType::CondFmt, document, &condition);
    };
    if (const int32_t status = WalkOptions(run, command, Words, take, word)) return status;
    if (!expression.object) {
        run->Fail(Status::MissingRequiredParameter,
                  "No Attribute Expression specified on Apply AttrExpr command");
        return MissingParameter(run, command, "Missing Expression");
    }
    HostId document = expression.document;
    if (const int32_t status = JoinDocument(&document, condition.document)) return status;
    HostSetError(0);
    if (condition.object)
        HostApplyAttributeExpressionAsCondition(document, expression.object, condition.object,
                                                removes != 0);
    else
        HostApplyAttributeExpression(document, expression.object);
    return HostError();
}

// ---- Conditions of a book ----

// Adds the parameter with the value as FrameMaker wants it.
int32_t AddParameter(THRSTR* run, HostPropValList& list, const HostPropertyRow& row,
                     const Value& value) {
    OwnedRecord<HostPropVal> parameter;
    parameter.record.identifier.number = static_cast<uint32_t>(row.code);
    parameter.record.value.type = row.type;
    const int32_t status = ConvertValueToHost(run, value, &parameter.record.value);
    if (status) return status;
    if (!AdoptIntoList(list, parameter.record)) return Status::MemoryFailure;
    parameter.record = {};
    return 0;
}

int32_t ApplyBookCondSettings(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Book, Settings };
    static constexpr CodeNameRow Words[] = {
        {Book, "BookObject"}, {Settings, "PROPERTIES"}, {Settings, "Settings"}, {0, nullptr}};
    HostId book = 0;
    Value settings;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        if (code == Book) return TakeDocument(run, option, &book);
        option.used = 1;
        return Keep(EvalExprValue(run, &option), settings);
    };
    int32_t status = WalkOptions(run, command, Words, take, word);
    if (status) return status;
    if (!settings.Is(DataType::DataRecord))
        return MissingParameter(run, command, "Missing Properties or conditions");
    if ((status = NeedDocument(&book, PropertyCode::ActiveBook))) return status;
    const ZymDataRecord& record = settings.As<DataType::DataRecord>();
    OwnedRecord<HostPropValList> list;
    for (EVar* field : record) {
        const HostPropertyRow* row = FindScriptParamByName(std::string(field->Name()).c_str(),
                                                           ScriptParamKind::ConditionalSettings);
        if (!row || field->GetData().IsNull()) continue;
        if ((status = AddParameter(run, list.record, *row, field->GetData()))) return status;
    }
    if (!record.Count()) return 0;
    return HostErrorOf(ConvApplyBookConditionalSettings, book, list.record);
}

int32_t ApplyBookBuildExprs(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Added, Deleted, Book };
    static constexpr CodeNameRow Words[] = {
        {Book, "BookObject"}, {Added, "AddEditTags"}, {Deleted, "DeleteTags"}, {0, nullptr}};
    HostId book = 0;
    OwnedRecord<HostStringList> tags[2];
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        return code == Book ? TakeDocument(run, option, &book)
                            : TakeOption<GetArgAsStrings>(run, option, &tags[code]);
    };
    int32_t status = WalkOptions(run, command, Words, take, word);
    if (status) return status;
    if (!tags[Added].record.count && !tags[Deleted].record.count)
        return MissingParameter(run, command, "Missing Properties or tags");
    if ((status = NeedDocument(&book, PropertyCode::ActiveBook))) return status;
    OwnedRecord<HostPropValList> list;
    constexpr const char* Names[] = {"AddEditExpressions", "DeleteExpressions"};
    for (const int32_t which : {Added, Deleted}) {
        const HostPropertyRow* row =
            FindScriptParamByName(Names[which], ScriptParamKind::Expressions);
        const Value value = Value::CopyOf<DataType::Strings>(tags[which].record);
        if ((status = AddParameter(run, list.record, *row, value))) return status;
    }
    return HostErrorOf(ConvApplyBookBuildExpressions, book, list.record);
}

constexpr FormRow Forms[] = {
    {"PAGELAYOUT", ApplyPageLayout},
    {"TEXTPROPS", ApplyTextProperties},
    {"TEXTPROPERTIES", ApplyTextProperties},
    {"AttrExpr", ApplyAttrExpression},
    {"AttrExpression", ApplyAttrExpression},
    {"CondSettings", ApplyBookCondSettings},
    {"BookConditionalSettings", ApplyBookCondSettings},
    {"BookCondBuildExprs", ApplyBookBuildExprs},
    {"BookConditionalBuildExpressions", ApplyBookBuildExprs},
};

}  // namespace

int32_t ExecApplyCommand(THRSTR* run, ZymCommand* command) {
    return RunForm(run, command, Forms, "Missing Parm");
}
