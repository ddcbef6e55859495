// Find with FromTextLoc: each option becomes an entry of the list that tells the host what to find.
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/find/find.h"
#include "statements/forms.h"
#include "values/list_values.h"

namespace {

// Entries that aren't properties of characters.
enum FindEntry : uint32_t {
    Text = 1,
    ElementTag = 2,
    PgfTag = 4,
    CharTag = 5,
    TableTag = 6,
    ObjectKind = 8,
    MarkerType = 9,
    MarkerText = 10,
    XRefFormat = 11,
    VariableName = 12,
    InConditions = 13,
    NotInConditions = 14,
    Flags = 15,
    Wrap = 16,
    RegExFlavor = 17,
    ObjectStyleTag = 18,
};
enum FindFlag : int32_t {
    MindCase = 1,
    WholeWords = 2,
    WildCards = 4,
    Backward = 8,
    RegEx = 16,
};

struct HostSearch {
    ZymCommand* command;
    TextLocValue start{};
    HeapText pattern;
    OwnedRecord<HostPropValList> entries;
    int32_t flags = 0;
    bool noWrap = false;
    // They are looked up when the document is known.
    HeapText color;
    HeapText combinedFont;
    const ZymCommandOption* status = nullptr;
    const ZymCommandOption* range = nullptr;
    const ZymCommandOption* elementRange = nullptr;
};

// ---- Entries ----

// Takes the value over.
int32_t AddEntry(HostSearch& search, uint32_t code, const HostTypedValue& value) {
    OwnedRecord<HostPropVal> entry({.identifier = {code, nullptr}, .value = value});
    if (!AdoptIntoList(search.entries.record, entry.record)) return Status::MemoryFailure;
    entry.record = {};
    return 0;
}
int32_t AddNumber(HostSearch& search, uint32_t code, int32_t number) {
    return AddEntry(search, code, {.type = DataType::Integer, .integer = number});
}

template <uint32_t Code>
int32_t AddText(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    HeapText text;
    if (int32_t status = TakeOption<GetArgAsString>(run, option, &text)) return status;
    return AddEntry(search, Code, {.type = DataType::String, .text = text.release()});
}

template <uint32_t Code>
int32_t AddInt(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    int32_t number = 0;
    const int32_t status = TakeOption<GetArgAsInt>(run, option, &number);
    return status ? status : AddNumber(search, Code, number);
}
template <uint32_t Code>
int32_t AddTruth(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    int32_t number = 0;
    const int32_t status = TakeOption<GetArgAsSwitch>(run, option, &number);
    return status ? status : AddNumber(search, Code, number != 0);
}
template <uint32_t Code>
int32_t AddMetric(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    HostMetric length = 0;
    const int32_t status = TakeOption<GetArgAsMetric>(run, option, &length);
    return status ? status : AddEntry(search, Code, {.type = DataType::Metric, .metric = length});
}

template <uint32_t Code>
int32_t AddTexts(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    OwnedRecord<HostStringList> texts;
    if (int32_t status = TakeOption<GetArgAsStrings>(run, option, &texts)) return status;
    HostTypedValue value{.type = DataType::Strings, .strings = texts.record};
    texts.record = {};
    return AddEntry(search, Code, value);
}

// The host wants a tag, the name of an attribute and its value, whatever of them counts.
int32_t AddElement(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    OwnedRecord<HostStringList> texts;
    if (int32_t status = TakeOption<GetArgAsStrings>(run, option, &texts)) return status;
    HostStringList& list = texts.record;
    while (list.count > HostConstant::NumFindElementItems)
        RemoveFromList(list, static_cast<int32_t>(list.count) - 1);
    while (list.count < HostConstant::NumFindElementItems)
        if (!InsertIntoList(list, "")) return Status::MemoryFailure;
    HostTypedValue value{.type = DataType::Strings, .strings = list};
    list = {};
    return AddEntry(search, ElementTag, value);
}

template <uint32_t Code, int32_t (EngineState::*FindName)(const char* name) const>
int32_t AddFontName(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    HeapText name;
    if (int32_t status = TakeOption<GetArgAsString>(run, option, &name)) return status;
    const int32_t index = engineState ? (engineState.get()->*FindName)(name.get()) : -1;
    return index < 0 ? Status::ItemNotFound : AddNumber(search, Code, index);
}

template <int32_t Kind>
int32_t AddKind(THRSTR*, ZymCommandOption&, HostSearch& search) {
    return AddNumber(search, ObjectKind, Kind);
}

// ---- Flags ----

template <int32_t Flag>
int32_t AddFlag(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    int32_t on = 0;
    const int32_t status = TakeSwitch(run, option, &on);
    if (!status && on) search.flags |= Flag;
    return status;
}
int32_t TakeNoWrap(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    int32_t on = 0;
    const int32_t status = TakeSwitch(run, option, &on);
    if (!status && on) search.noWrap = true;
    return status;
}

int32_t TakeStart(THRSTR* run, ZymCommandOption& option, HostSearch& search) {
    const int32_t status = TakePlace(run, option, &search.start, NoneGiven::AsNeverSet);
    if (!status && !search.start.location.object)
        run->Warn("Find begins at the cursor of the document in front");
    return status;
}
// The active document's selection, where a search begins anyway.
int32_t TakeSelection(THRSTR*, ZymCommandOption&, HostSearch&) {
    return 0;
}

using namespace HostConstant;
constexpr OptionRow<HostSearch> Rows[] = {
    {"FromTextLoc", TakeStart, TakeSelection},
    {"String", FillField<GetArgAsString, &HostSearch::pattern>},
    {"Text", FillField<GetArgAsString, &HostSearch::pattern>},
    {"PgfTag", AddText<PgfTag>},
    {"CharTag", AddText<CharTag>},
    {"Table", AddText<TableTag>, AddKind<FindAnyTable>},
    {"Marker", AddText<MarkerType>, AddKind<FindAnyMarker>},
    {"MarkerText", AddText<MarkerText>},
    {"XRef", AddText<XRefFormat>, AddKind<FindAnyXRef>},
    {"Variable", AddText<VariableName>, AddKind<FindAnyVariable>},
    {"InCond", AddTexts<InConditions>},
    {"CondTextInCond", AddTexts<InConditions>},
    {"NotInCond", AddTexts<NotInConditions>},
    {"CondTextNotInCond", AddTexts<NotInConditions>},
    {"Element", AddElement},
    {"ObjectStyleTag", AddText<ObjectStyleTag>},

    {"UnresolvedXRef", nullptr, AddKind<FindUnresolvedXRef>},
    {"TextInset", nullptr, AddKind<FindAnyTextInset>},
    {"UnresolvedTextInset", nullptr, AddKind<FindUnresolvedTextInset>},
    {"Pub", nullptr, AddKind<FindAnyPub>},
    {"AFrame", nullptr, AddKind<FindAnchoredFrame>},
    {"AnchoredFrame", nullptr, AddKind<FindAnchoredFrame>},
    {"Footnote", nullptr, AddKind<FindFootnote>},
    {"AutoHyphen", nullptr, AddKind<FindAutomaticHyphen>},
    {"Rubi", nullptr, AddKind<FindAnyRubi>},
    {"PgfFormatOverride", nullptr, AddKind<FindPgfFormatOverride>},
    {"CharFormatOverride", nullptr, AddKind<FindCharacterFormatOverride>},
    {"TableFormatOverride", nullptr, AddKind<FindTableFormatOverride>},

    {"FontFamily", AddFontName<PropertyCode::FontFamily, &EngineState::FindFontFamily>},
    {"FontAngle", AddFontName<PropertyCode::FontAngle, &EngineState::FindFontAngle>},
    {"FontWeight", AddFontName<PropertyCode::FontWeight, &EngineState::FindFontWeight>},
    {"FontVariation", AddFontName<PropertyCode::FontVariation, &EngineState::FindFontVariation>},
    {"CombinedFontFamily", FillField<GetArgAsString, &HostSearch::combinedFont>},
    {"Color", FillField<GetArgAsString, &HostSearch::color>},
    {"FontSize", AddMetric<PropertyCode::FontSize>},
    {"Spread", AddMetric<PropertyCode::Spread>},
    {"Stretch", AddMetric<PropertyCode::Stretch>},
    {"Language", AddInt<PropertyCode::Language>},
    {"Underlining", AddInt<PropertyCode::Underlining>},
    {"OverLine", AddTruth<PropertyCode::Overline>},
    {"StrikeThrough", AddTruth<PropertyCode::Strikethrough>},
    {"ChangeBar", AddTruth<PropertyCode::ChangeBar>},
    {"Capitalization", AddInt<PropertyCode::Capitalization>},
    {"Position", AddInt<PropertyCode::Position>},
    {"Tsume", AddInt<PropertyCode::Tsume>},

    {"Case", AddFlag<MindCase>, AddFlag<MindCase>},
    {"Word", AddFlag<WholeWords>, AddFlag<WholeWords>},
    {"WholeWord", AddFlag<WholeWords>, AddFlag<WholeWords>},
    {"Back", AddFlag<Backward>, AddFlag<Backward>},
    {"Backward", AddFlag<Backward>, AddFlag<Backward>},
    {"WildCard", AddFlag<WildCards>, AddFlag<WildCards>},
    {"UseRegEx", AddFlag<RegEx>, AddFlag<RegEx>},
    {"NoWrap", TakeNoWrap, TakeNoWrap},
    {"RegExFlavor", AddInt<RegExFlavor>},
    {"RegExFlavour", AddInt<RegExFlavor>},

    {"ReturnStatus", FillTarget<&HostSearch::status>},
    {"ReturnRange", FillTarget<&HostSearch::range>},
    {"ReturnElementRange", FillTarget<&HostSearch::elementRange>},
};
constexpr FindOptions Options(Rows);

// ---- The search ----

int32_t FindStart(TextLocValue& start) {
    HostSetError(0);
    if (!start.document) start.document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    const HostId document = start.document;
    if (!document) return Status::MissingObject;
    if (!start.location.object)
        start.location = HostGetTextRange(document, document, PropertyCode::TextSelection).begin;
    return HostError();
}

int32_t AddNamed(HostSearch& search, uint32_t code, HostObjectType type, const HeapText& name) {
    if (!name) return 0;
    const HostId object = ConvGetNamedObject(search.start.document, type, name.get());
    if (!object) return Status::ItemNotFound;
    return AddEntry(search, code, {.type = DataType::Id, .object = object});
}

// What doesn't depend on the order of the options.
int32_t CompleteEntries(HostSearch& search) {
    int32_t status = 0;
    if (search.pattern)
        status =
            AddEntry(search, Text, {.type = DataType::String, .text = search.pattern.release()});
    if (!status) status = AddNamed(search, PropertyCode::Color, ObjectType::Color, search.color);
    if (!status)
        status = AddNamed(search, PropertyCode::CombinedFontFamily, ObjectType::CombinedFontDefn,
                          search.combinedFont);
    if (!status && search.flags) status = AddNumber(search, Flags, search.flags);
    if (!status && search.noWrap) status = AddNumber(search, Wrap, 0);
    return status;
}

bool HasNothingToFind(const HostSearch& search) {
    return !search.entries.record.count && !search.pattern && !search.color &&
           !search.combinedFont && !search.flags && !search.noWrap;
}

ElementRangeValue SelectedElements(HostId document) {
    return {document, HostGetElementRange(document, document, PropertyCode::ElementSelection)};
}

int32_t Search(THRSTR* run, HostSearch& search) {
    int32_t status = FindStart(search.start);
    if (!status) status = CompleteEntries(search);
    if (status) return status;
    const HostId document = search.start.document;
    HostSetError(0);
    const HostTextRange found =
        ConvFindText(document, search.start.location, search.entries.record);
    status = HostError();
    if (!status && search.range)
        status = AssignToExprTarget(run, search.range, Value(TextRangeValue{document, found}));
    if (!status && search.elementRange)
        status = AssignToExprTarget(run, search.elementRange, Value(SelectedElements(document)));
    if (!status && search.status) status = SetVarAsInt(run, search.status, 1);
    return status;
}

}  // namespace

int32_t HostFind(THRSTR* run, ZymCommand* command) {
    HostSearch search{command};
    if (int32_t status = FillFromOptions(run, command, Options.rows, search, nullptr))
        return status;
    if (HasNothingToFind(search)) return Status::MissingRequiredParameter;
    return Search(run, search);
}
