#include "statements/new/object_request.h"

#include "host/symbols/numbers.h"
#include "statements/forms.h"
#include "values/conversions.h"
#include "values/list_values.h"

namespace {

using Request = ObjectRequest;

// ---- Options that also say in which document or book to work ----

template <auto Field, auto Getter = GetArgAsId>
int32_t TakeObject(THRSTR* run, ZymCommandOption& option, Request& request) {
    IdValue id{};
    if (int32_t status = TakeOption<Getter>(run, option, &id)) return status;
    request.*Field = id.object;
    return request.BringDocument(id.document);
}

// Without one the new object comes at the beginning. So does the first of a loop that remembers its
// last object in an element, or asks a Function for it; but what a Function doesn't find may have
// been in another document than the one in front.
int32_t TakePrevious(THRSTR* run, ZymCommandOption& option, Request& request) {
    option.used = 1;
    Result given = EvalGiven(run, &option, NoneGiven::AsNeverSet);
    if (given && given->HasNoResult()) {
        request.needsDocument = true;
        return 0;
    }
    if (given) given = ConvertGiven(run, DataType::Id, given.Take());
    if (!given) return given.Status();
    const IdValue id = given->AsId();
    request.previous = id.object;
    const int32_t status = request.BringDocument(id.document);
    if (!request.book) request.book = request.documentOfObjects;
    return status;
}

int32_t TakeTextLocation(THRSTR* run, ZymCommandOption& option, Request& request) {
    std::optional<TextRangeValue> place;
    const int32_t status = TakeGivenRange(run, option, &place, NoneGiven::AsCursor);
    if (status || !place) return status;
    request.textLocation = place->range.begin;
    return request.BringDocument(place->document);
}

int32_t TakeElementLocation(THRSTR* run, ZymCommandOption& option, Request& request) {
    Value value;
    if (int32_t status = TakeValue(run, option, &value)) return status;
    const Result place = ConvertGiven(run, DataType::ElementLoc, value);
    if (!place) return place.Status();
    request.elementLocation = place->As<DataType::ElementLoc>().location;
    // A value without a document got the one in front.
    return request.BringDocument(DocumentOfValue(value));
}

// These don't move a statement that has its document.
template <auto Field>
int32_t TakeDocument(THRSTR* run, ZymCommandOption& option, Request& request) {
    IdValue id{};
    const int32_t status = TakeOption<GetArgAsDocOrBookId>(run, option, &id);
    if (!(request.*Field)) request.*Field = id.document;
    return status;
}

int32_t TakeElementDef(THRSTR* run, ZymCommandOption& option, Request& request) {
    const int32_t status = TakeOption<GetArgAsId>(run, option, &request.elementDef);
    if (!request.document) request.document = request.elementDef.document;
    return status;
}

// ---- The others ----

// Of what has a name, these are made without it: there it is a property like the others.
bool IsNamedLater(HostObjectType type) {
    return type == ObjectType::Pgf || type == ObjectType::Flow || type == ObjectType::UFrame ||
           type == ObjectType::BodyPage || type == ObjectType::TiApiClient;
}

int32_t TakeName(THRSTR* run, ZymCommandOption& option, Request& request) {
    if (IsNamedLater(request.type)) return 0;
    request.nameOption = &option;
    return TakeOption<GetArgAsName>(run, option, &request.name);
}

// Where rows and columns are added. Of everything else it is a property: how its text runs.
int32_t TakeDirection(THRSTR* run, ZymCommandOption& option, Request& request) {
    const bool isPlace = request.type == ObjectType::Row || request.type == ObjectType::Cell;
    return isPlace ? TakeOption<GetArgAsInt>(run, option, &request.direction) : 0;
}

// A paragraph has one format, an inline component has several.
int32_t TakeParagraphFormat(THRSTR* run, ZymCommandOption& option, Request& request) {
    const int32_t status = TakeOption<GetArgAsString>(run, option, &request.paragraphFormat);
    if (status) return status;
    const char* name = request.paragraphFormat.get();
    return InsertIntoList(request.paragraphFormats.record, name) ? 0 : Status::MemoryFailure;
}
int32_t TakeParagraphFormats(THRSTR* run, ZymCommandOption& option, Request& request) {
    OwnedRecord<HostStringList> names;
    if (int32_t status = TakeOption<GetArgAsStrings>(run, option, &names)) return status;
    for (uint32_t i = 0; i < names.record.count; ++i)
        if (!InsertIntoList(request.paragraphFormats.record, names.record.items[i]))
            return Status::MemoryFailure;
    return 0;
}

int32_t TakeRuleList(THRSTR* run, ZymCommandOption& option, Request& request) {
    constexpr CodeNameRow lists[] = {
        {PropertyCode::TextFmtRules, "TextFmtRules"},
        {PropertyCode::ObjectFmtRules, "ObjectFmtRules"},
        {PropertyCode::PrefixRules, "PrefixRules"},
        {PropertyCode::SuffixRules, "SuffixRules"},
        {PropertyCode::FirstPgfRules, "FirstPgfRules"},
        {PropertyCode::LastPgfRules, "LastPgfRules"},
        {PropertyCode::SubFmtRule, "SubFmtRule"},
        {PropertyCode::FmtRuleClauses, "FmtRuleClauses"},
        {0, nullptr},
    };
    HeapText name;
    const int32_t status = TakeOption<GetArgAsString>(run, option, &name);
    request.ruleList = static_cast<HostProperty>(LookupCodeByName(lists, name.get()));
    return status;
}

constexpr OptionRow<Request> Options[] = {
    {"Name", TakeName},
    {"File", TakeName},
    {"Format", FillField<GetArgAsString, &Request::format>},
    {"TextLoc", TakeTextLocation},
    {"Location", TakeTextLocation},
    {"DocObject", TakeDocument<&Request::document>},
    {"BookObject", TakeDocument<&Request::book>},
    {"NewVar", FillTarget<&Request::newVar>},
    {"Parent", TakeObject<&Request::parent>},
    {"ParentObject", TakeObject<&Request::parent>},
    {"PrevObject", TakePrevious},
    {"NumCols", FillField<GetArgAsInt, &Request::columns>},
    {"BodyRows", FillField<GetArgAsInt, &Request::bodyRows>},
    {"HeaderRows", FillField<GetArgAsInt, &Request::headingRows>},
    {"FooterRows", FillField<GetArgAsInt, &Request::footingRows>},
    {"TableObject", TakeObject<&Request::table>},
    {"Direction", TakeDirection},
    {"RowObject", TakeObject<&Request::row, GetArgAsObject>},
    {"StartCol", FillField<GetArgAsPosition, &Request::startColumn>},
    {"StartRow", Ignore},
    {"PgfFmtName", TakeParagraphFormat},
    {"PgfFmtNameList", TakeParagraphFormats},
    {"Text", FillField<GetArgAsString, &Request::text>},
    {"EndTextLocVar", FillTarget<&Request::textEndVar>},
    {"MarkerName", FillField<GetArgAsString, &Request::markerType>},
    {"ElementDef", TakeElementDef},
    {"ElementDefName", FillField<GetArgAsString, &Request::elementDefName>},
    {"ElementLoc", TakeElementLocation},
    {"RuleType", TakeRuleList},
    {"BookCompType", FillField<GetArgAsInt, &Request::bookComponentType>},
    {"InlineCompType", FillField<GetArgAsInt, &Request::inlineComponentType>},
    {"InlineComponentType", FillField<GetArgAsInt, &Request::inlineComponentType>},
    {"AddHyperLinks", FillField<GetArgAsSwitch, &Request::hyperlinks>},
};

}  // namespace

ObjectRequest::ObjectRequest(HostObjectType type)
    : type(type),
      columns(type == ObjectType::Cell ? 1 : -1),
      direction(type == ObjectType::Cell ? HostConstant::Right : HostConstant::Below) {}

int32_t ObjectRequest::BringDocument(HostId other) {
    if (other) document = other;
    return JoinDocument(&documentOfObjects, other);
}

int32_t ObjectRequest::Read(THRSTR* run, ZymCommand* command) {
    const int32_t status =
        FillFromOptions(run, command, Options, *this, command->options.first,
                        LeaveProperties(run, command, static_cast<int32_t>(type)));
    return !status && needsDocument && !document && !book ? Status::MissingObject : status;
}
