// Apply: the layout of a page, properties of text, conditions.
#include "engine/run/executor.h"
#include "engine/state/late_events.h"
#include "engine/state/run_state.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/list_values.h"

namespace {

// ---- Pages ----

bool IsPage(HostId object) {
    // Relies on the order of the types: those from BodyPage to HiddenPage must be pages and
    // nothing else.
    const HostObjectType type = HostTypeOf(object);
    return type >= ObjectType::BodyPage && type <= ObjectType::HiddenPage;
}

// A page, or the name of a master page in the document in front.
int32_t TakePage(THRSTR* run, ZymCommandOption& option, IdValue* page) {
    // A value that is an id is taken as the object itself, and must be a page. Anything else goes
    // on as a name, including an expression that has no value.
    const Result value = EvalExprValue(run, &option);
    if (value && value->Is(DataType::Id)) {
        *page = value->AsId();
        return IsPage(page->object) ? 0 : Status::InvalidObject;
    }
    HostId document = 0;
    if (const int32_t status = NeedDocument(&document)) return status;
    return TakeNamedObject(run, option, ObjectType::MasterPage, document, page);
}

// A source is required; a target without an object stands for the current page.
struct PageLayout {
    IdValue source{};
    IdValue target{};
};
// Without the layout there is nothing to do; without the target the current page would change.
int32_t TakeSource(THRSTR* run, ZymCommandOption& option, PageLayout& layout) {
    const int32_t status = TakePage(run, option, &layout.source);
    // A name that isn't found is no error at this point: ApplyPageLayout has its own message for a
    // source without an object. TakeTarget passes the same status on, as a mistyped target must
    // not turn into the current page.
    return status == HostErrors::NameNotFound ? 0 : status;
}
int32_t TakeTarget(THRSTR* run, ZymCommandOption& option, PageLayout& layout) {
    return TakePage(run, option, &layout.target);
}

// Collects both pages, settles on one document, fills in the current page if no target was given,
// and applies the layout last. A failure on the way therefore leaves the page unchanged.
int32_t ApplyPageLayout(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<PageLayout> Options[] = {
        {"SourcePage", TakeSource},
        {"DestPage", TakeTarget},
    };
    PageLayout layout;
    if (const int32_t status = FillFromOptions(run, command, Options, layout, word)) return status;
    if (!layout.source.object) {
        run->Fail(Status::MissingRequiredParameter,
                  "No source page specified on Apply Pagelayout command");
        return MissingParameter(run, command, "Missing Page");
    }
    HostId document = layout.target.document;
    // The target's document comes first and is joined with the source's, so the lookup of the
    // current page below already has the right one.
    if (const int32_t status = JoinDocument(&document, layout.source.document)) return status;
    if (!layout.target.object) {
        // The host keeps its last error until it is cleared. Without this an older error would be
        // taken for one of the lookup.
        HostSetError(0);
        layout.target.object = HostGetId(document, document, PropertyCode::CurrentPage);
        if (const int32_t error = HostError()) return error;
    }
    return HostApplyPageLayout(document, layout.target.object, layout.source.object);
}

// ---- Properties of text ----

int32_t SetConditions(const TextRangeValue& text, const std::vector<HeapText>& names) {
    std::vector<int32_t> conditions;
    for (const HeapText& name : names) {
        // Empty names are passed over. If there are no others, the list that is set is empty, and
        // the text ends up with no condition.
        if (!*name) continue;
        HostSetError(0);
        const HostId condition = ConvGetNamedObject(text.document, ObjectType::CondFmt, name.get());
        // An error of the host says more than a missing name, so it goes first.
        if (!condition) return HostError() ? HostError() : HostErrors::NameNotFound;
        conditions.push_back(static_cast<int32_t>(condition));
    }
    HostPropVal property{};
    property.identifier.number = PropertyCode::InCond;
    property.value.type = DataType::Ints;
    // Points into the vector, which must live until the property has been set; nothing is to be
    // freed here.
    property.value.ints = {static_cast<uint32_t>(conditions.size()), conditions.data()};
    return HostErrorOf(ConvSetTextProperty, text.document, text.range, property);
}

// What the options of ApplyTextProperties leave behind. The list of properties may own memory,
// which goes with this record on every way out.
struct TextFormat {
    HostId document = 0;
    OwnedRecord<PropertyListValue> properties;
    TextRangeValue text{};
    // Names, not ids: the document they belong to is known only after all options are read.
    std::vector<HeapText> conditions;
};
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, TextFormat& format) {
    return TakeRange(run, option, &format.text);
}
int32_t TakeCondition(THRSTR* run, ZymCommandOption& option, TextFormat& format) {
    HeapText name;
    const int32_t status = TakeOption<GetArgAsName>(run, option, &name);
    // Adds instead of replacing, so several conditions may be given, under any of the three option
    // names that lead here.
    if (name) format.conditions.push_back(std::move(name));
    return status;
}

// Works on the given range, or on the selection if there is none. Conditions are set before
// properties, and if they fail the properties aren't touched.
int32_t ApplyTextProperties(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<TextFormat> Options[] = {
        {"DocObject", FillDocument<&TextFormat::document>},
        {"Properties", FillField<GetArgAsPropertyList, &TextFormat::properties>},
        {"Range", TakeRange},
        {"TextRange", TakeRange},
        {"Cond", TakeCondition},
        {"CondFmt", TakeCondition},
        {"Condition", TakeCondition},
    };
    TextFormat format;
    int32_t status = FillFromOptions(run, command, Options, format, word);
    if (status) return status;
    // References, not copies: the lines below fill in document and text.
    auto& [document, properties, text, conditions] = format;
    const HostPropValList& list = properties.record.list;
    // Either is enough; a command with neither is an error, even if it names a range.
    if (!list.count && conditions.empty())
        return MissingParameter(run, command, "Missing Properties or conditions");
    // The range decides, and the command goes on after the warning.
    if (text.document && document && document != text.document)
        run->Warn("Apply ignores DocObject, since the range is in another document");
    // A range knows its document. Without one the selection is taken, in DocObject or else in the
    // document in front.
    if (!text.document) {
        if ((status = NeedDocument(&document))) return status;
        HostSetError(0);
        text = {document, HostGetTextRange(document, document, PropertyCode::TextSelection)};
        if (const int32_t error = HostError()) return error;
    }
    // FrameMaker would format the character behind an empty range.
    if (text.range.begin == text.range.end) return 0;
    // Lives to the end of the method, so that it spans both the conditions and the properties.
    const LateEvents late;
    if (!conditions.empty() && (status = SetConditions(text, conditions))) return status;
    // Only conditions were given, and they are set.
    if (!list.count) return 0;
    return GiveProperties(properties.record, ConvSetTextProperties, text.document, text.range);
}

// ---- Attribute expressions ----

struct AttributeFilter {
    IdValue expression{};
    IdValue condition{};
    // Matters only together with a condition; without one the host isn't given it.
    int32_t removes = 0;
};
// The object or its name in the document in front.
template <HostObjectType Type, auto Field>
int32_t FillNamedObject(THRSTR* run, ZymCommandOption& option, AttributeFilter& filter) {
    const HostId front = HostGetId(0, 0, PropertyCode::ActiveDoc);  // an object needs none there
    return TakeNamedObject(run, option, Type, front, &(filter.*Field));
}
// One function under one name for the three spellings of the option, which thereby can't drift
// apart.
constexpr auto TakeFilterCondition =
    FillNamedObject<ObjectType::CondFmt, &AttributeFilter::condition>;

// The expression is required, the condition is not. Which of the two host calls is made depends on
// the condition alone.
int32_t ApplyAttrExpression(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<AttributeFilter> Options[] = {
        {"AttrExpr", FillNamedObject<ObjectType::AttrCondExpr, &AttributeFilter::expression>},
        {"Cond", TakeFilterCondition},
        {"CondFmt", TakeFilterCondition},
        {"Condition", TakeFilterCondition},
        {"Remove", FillField<GetArgAsSwitch, &AttributeFilter::removes>},
        {"RemovePrev", FillField<GetArgAsSwitch, &AttributeFilter::removes>},
    };
    AttributeFilter filter;
    if (const int32_t status = FillFromOptions(run, command, Options, filter, word)) return status;
    const auto& [expression, condition, removes] = filter;
    if (!expression.object) {
        run->Fail(Status::MissingRequiredParameter,
                  "No Attribute Expression specified on Apply AttrExpr command");
        return MissingParameter(run, command, "Missing Expression");
    }
    // Both objects must be usable in one document, which is the one the host call gets.
    HostId document = expression.document;
    if (const int32_t status = JoinDocument(&document, condition.document)) return status;
    // Cleared before the call, because the result is read from the host's error and not from what
    // the call returns.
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
    // Frees what the conversion has allocated if one of the steps below fails.
    OwnedRecord<HostPropVal> parameter;
    parameter.record.identifier.number = static_cast<uint32_t>(row.code);
    // The type comes from the row and not from the value; the conversion is handed the record with
    // it already set.
    parameter.record.value.type = row.type;
    const int32_t status = ConvertValueToHost(run, value, &parameter.record.value);
    if (status) return status;
    if (!AdoptIntoList(list, parameter.record)) return Status::MemoryFailure;
    // The list owns the contents now. If the record kept them, they would be freed twice.
    parameter.record = {};
    return 0;
}

// The settings stay an ordinary value here, since their fields are translated one by one later.
struct ConditionalSettings {
    HostId book = 0;
    Value settings;
};

// Translates the fields of a data record into parameters of the host and applies them in one call,
// so a field that can't be converted stops the command before the book changes.
int32_t ApplyBookCondSettings(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<ConditionalSettings> Options[] = {
        {"BookObject", FillDocument<&ConditionalSettings::book>},
        {"Properties", FillValue<&ConditionalSettings::settings>},
        {"Settings", FillValue<&ConditionalSettings::settings>},
    };
    ConditionalSettings given;
    int32_t status = FillFromOptions(run, command, Options, given, word);
    if (status) return status;
    auto& [book, settings] = given;
    // Also catches settings that weren't given at all.
    if (!settings.Is(DataType::DataRecord))
        return MissingParameter(run, command, "Missing Properties or conditions");
    // Without BookObject the active book is taken.
    if ((status = NeedDocument(&book, PropertyCode::ActiveBook))) return status;
    const ZymDataRecord& record = settings.As<DataType::DataRecord>();
    OwnedRecord<HostPropValList> list;
    for (EVar* field : record) {
        const HostPropertyRow* row = FindScriptParamByName(std::string(field->Name()).c_str(),
                                                           ScriptParamKind::ConditionalSettings);
        // Fields with unknown names or without a value are passed over, not reported.
        if (!row || field->GetData().IsNull()) continue;
        if ((status = AddParameter(run, list.record, *row, field->GetData()))) return status;
    }
    // A record without fields is nothing to do, and no error.
    if (!record.Count()) return 0;
    return HostErrorOf(ConvApplyBookConditionalSettings, book, list.record);
}

// Tags to add or edit and tags to delete, kept apart because they become two parameters.
struct BuildExpressions {
    HostId book = 0;
    OwnedRecord<HostStringList> added;
    OwnedRecord<HostStringList> deleted;
};

// Hands both lists of tags to the host in one call, as parameters built the same way as the
// conditional settings.
int32_t ApplyBookBuildExprs(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<BuildExpressions> Options[] = {
        {"BookObject", FillDocument<&BuildExpressions::book>},
        {"AddEditTags", FillField<GetArgAsStrings, &BuildExpressions::added>},
        {"DeleteTags", FillField<GetArgAsStrings, &BuildExpressions::deleted>},
    };
    BuildExpressions given;
    int32_t status = FillFromOptions(run, command, Options, given, word);
    if (status) return status;
    auto& [book, added, deleted] = given;
    // One list is enough. The other then goes to the host empty, since the loop below adds both
    // parameters in any case.
    if (!added.record.count && !deleted.record.count)
        return MissingParameter(run, command, "Missing Properties or tags");
    if ((status = NeedDocument(&book, PropertyCode::ActiveBook))) return status;
    OwnedRecord<HostPropValList> list;
    for (const auto& [name, tags] :
         {std::pair("AddEditExpressions", &added), std::pair("DeleteExpressions", &deleted)}) {
        // These are the host's names, which differ from those of the options: AddEditTags becomes
        // AddEditExpressions, DeleteTags becomes DeleteExpressions.
        const HostPropertyRow* row = FindScriptParamByName(name, ScriptParamKind::Expressions);
        const Value value = Value::CopyOf<DataType::Strings>(tags->record);
        if ((status = AddParameter(run, list.record, *row, value))) return status;
    }
    return HostErrorOf(ConvApplyBookBuildExpressions, book, list.record);
}

// A short and a long name of a form lead to the same function, so a change to one holds for both.
constexpr FormRow Forms[] = {
    {"PageLayout", ApplyPageLayout},
    {"TextProps", ApplyTextProperties},
    {"TextProperties", ApplyTextProperties},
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
