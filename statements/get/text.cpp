// Get TextList and Get TextProperties: what stands in a text of a document, and how it looks.
#include "base/status.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/get/forms.h"
#include "statements/option_rows.h"

namespace {

// ---- Items ----

struct TextList {
    ZymCommand* command;
    IdValue object{};
    TextRangeValue inRange{};
    uint32_t items = 0;
    uint32_t inlineComponents = 0;
    const ZymCommandOption* newVar = nullptr;
};

bool AddItemType(const char* name, TextList& list) {
    uint32_t found = 0;
    const int32_t item = TextItemCodeByName(name, &found);
    if (found) {
        list.items |= static_cast<uint32_t>(item);
        return true;
    }
    const int32_t component = InlineComponentCodeByName(name, &found);
    list.inlineComponents |= static_cast<uint32_t>(component);
    return found;
}

int32_t TakeItemType(THRSTR* run, ZymCommandOption& option, TextList& list) {
    option.used = 1;
    return AddItemType(option.value.c_str(), list) ? 0 : InvalidOption(run, list.command, option);
}
int32_t TakeItemTypes(THRSTR* run, ZymCommandOption& option, TextList& list) {
    OwnedRecord<HostStringList> names;
    if (int32_t status = TakeOption<GetArgAsStrings>(run, option, &names)) return status;
    for (uint32_t i = 0; i < names.record.count; ++i)
        if (!AddItemType(names.record.items[i], list))
            return InvalidOption(run, list.command, option);
    return 0;
}

constexpr OptionRow<TextList> ListOptions[] = {
    {"InObject", FillField<GetArgAsId, &TextList::object>},
    {"InRange", FillField<GetArgAsTextRange, &TextList::inRange>},
    {"NewVar", FillTarget<&TextList::newVar>},
    {"ItemTypeList", TakeItemTypes},
    {PositionalOptionName, TakeItemType},
};

// ---- Look ----

struct TextPlace {
    IdValue document{};
    TextLocValue place{};
    const ZymCommandOption* newVar = nullptr;
};
constexpr OptionRow<TextPlace> PlaceOptions[] = {
    {"DocObject", FillField<GetArgAsDocOrBookId, &TextPlace::document>},
    {"TextLoc", FillField<GetArgAsTextLoc, &TextPlace::place>},
    {"NewVar", FillTarget<&TextPlace::newVar>},
};

int32_t FindSelection(HostId document, TextLocValue& place) {
    HostSetError(0);
    if (!document) document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    if (HostError()) return HostError();
    if (!document) return HostErrors::BadDocId;
    place = {document, HostGetTextRange(document, document, PropertyCode::TextSelection).begin};
    return HostError();
}

}  // namespace

int32_t GetTextList(THRSTR* run, ZymCommand* command) {
    TextList list{command};
    if (int32_t status = FillFromOptions(run, command, ListOptions, list)) return status;
    if (!list.object.object && !list.inRange.range.begin.object)
        return ReportCommandParmError(run, command, nullptr, "Missing Object");
    if (!list.items && !list.inlineComponents) list.items = TextItemType::String;

    HostSetError(0);
    TextItemListValue found{};
    if (list.object.object) {
        found.document = list.object.document;
        found.list =
            ConvGetTextItems(found.document, list.object.object, list.items, list.inlineComponents);
    } else {
        found.document = list.inRange.document;
        found.list = ConvGetTextItemsInRange(found.document, list.inRange.range, list.items,
                                             list.inlineComponents);
    }
    Value items = Value::Adopt<DataType::TextItemList>(found);
    if (HostError()) return HostError();
    return list.newVar ? AssignToExprTarget(run, list.newVar, std::move(items)) : 0;
}

int32_t GetTextProperties(THRSTR* run, ZymCommand* command) {
    TextPlace asked;
    if (int32_t status = FillFromOptions(run, command, PlaceOptions, asked)) return status;
    if (!asked.place.location.object)
        if (int32_t status = FindSelection(asked.document.object, asked.place)) return status;

    HostSetError(0);
    const HostId document = asked.place.document;
    Value properties = Value::Adopt<DataType::PropertyList>(
        {document, ConvGetTextProperties(document, asked.place.location)});
    int32_t status = HostError();
    if (asked.newVar)
        KeepFirstFailure(status, AssignToExprTarget(run, asked.newVar, std::move(properties)));
    return status;
}
