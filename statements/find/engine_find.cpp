// Find without FromTextLoc: a text in a text or in a document, or a member in a list.
#include <algorithm>
#include <optional>

#include "base/text.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/find/document_search.h"
#include "statements/find/find.h"
#include "statements/find/list_search.h"
#include "statements/forms.h"
#include "values/conversions.h"

namespace {

struct EngineSearch {
    ZymCommand* command;
    HeapText pattern;
    // Where to search: a text, a list or a part of a document.
    Value text;
    std::optional<Value> list;
    IdValue object{};
    TextRangeValue inRange{};
    ZymCommandOption* start = nullptr;  // a number or a place

    bool ignoresCase = false;
    bool wholeWord = false;
    bool backward = false;
    bool prefix = false;
    bool suffix = false;

    ZymCommandOption* member = nullptr;
    int32_t step = 1;
    bool bisects = false;
    std::optional<OwnedRecord<HostIntList>> order;

    bool scrolls = false;
    bool centers = false;
    TextRangeValue shown{};

    const ZymCommandOption* returnPos = nullptr;
    const ZymCommandOption* returnString = nullptr;
    const ZymCommandOption* returnStatus = nullptr;
    const ZymCommandOption* returnRange = nullptr;
    const ZymCommandOption* returnLength = nullptr;

    SearchWay Way() const {
        using enum SearchWay::Place;
        return {ignoresCase, wholeWord, backward, prefix ? Start : suffix ? End : Anywhere};
    }
    std::string Pattern() const { return std::string(View(pattern.get())); }
};

// ---- Options ----

// `Meaning` is what the flag becomes when the option is on.
template <auto Flag, bool Meaning = true>
int32_t TakeFlag(THRSTR* run, ZymCommandOption& option, EngineSearch& search) {
    int32_t on = 0;
    if (int32_t status = TakeSwitch(run, option, &on)) return status;
    search.*Flag = on ? Meaning : !Meaning;
    return 0;
}

// It is read when it is known what is searched.
template <auto Field>
int32_t TakeLater(THRSTR*, ZymCommandOption& option, EngineSearch& search) {
    search.*Field = &option;
    return 0;
}

int32_t TakeObject(THRSTR* run, ZymCommandOption& option, EngineSearch& search) {
    TextRangeValue text{};
    const int32_t status = TakeRange(run, option, &text, NoneGiven::AsNull);
    search.object = {text.document, text.range.begin.object};
    return status;
}
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, EngineSearch& search) {
    return TakeRange(run, option, &search.inRange, NoneGiven::AsNull);
}

int32_t TakeList(THRSTR* run, ZymCommandOption& option, EngineSearch& search) {
    return TakeValue(run, option, &search.list.emplace());
}
int32_t TakeOrder(THRSTR* run, ZymCommandOption& option, EngineSearch& search) {
    return TakeOption<GetArgAsInts>(run, option, &search.order.emplace());
}

template <auto Flag, bool Meaning = true>
constexpr OptionRow<EngineSearch> FlagRow(const char* name) {
    return {name, TakeFlag<Flag, Meaning>, TakeFlag<Flag, Meaning>};
}

constexpr OptionRow<EngineSearch> Rows[] = {
    {"String", FillField<GetArgAsString, &EngineSearch::pattern>},
    {"Text", FillField<GetArgAsString, &EngineSearch::pattern>},
    {"InObject", TakeObject},
    {"InRange", TakeRange},
    {"InString", FillText<&EngineSearch::text>},
    {"InList", TakeList},
    {"Start", TakeLater<&EngineSearch::start>},

    FlagRow<&EngineSearch::ignoresCase, false>("Case"),
    FlagRow<&EngineSearch::ignoresCase>("Nocase"),
    FlagRow<&EngineSearch::wholeWord>("Word"),
    FlagRow<&EngineSearch::wholeWord>("WholeWord"),
    FlagRow<&EngineSearch::backward>("Back"),
    FlagRow<&EngineSearch::backward>("BackWard"),
    FlagRow<&EngineSearch::prefix>("Prefix"),
    FlagRow<&EngineSearch::suffix>("Suffix"),
    {"RegEx", Ignore, Ignore},

    {"Member", TakeLater<&EngineSearch::member>},
    {"ByCount", FillField<GetArgAsInt, &EngineSearch::step>},
    FlagRow<&EngineSearch::bisects>("Binary"),
    FlagRow<&EngineSearch::bisects>("BinarySearch"),
    {"Indirect", TakeOrder},

    FlagRow<&EngineSearch::scrolls>("ScrollTo"),
    FlagRow<&EngineSearch::centers>("Center"),
    {"Location", FillField<GetArgAsTextRange, &EngineSearch::shown>},
    {"TextRange", FillField<GetArgAsTextRange, &EngineSearch::shown>},

    {"ReturnPos", FillTarget<&EngineSearch::returnPos>},
    {"ReturnString", FillTarget<&EngineSearch::returnString>},
    {"ReturnStatus", FillTarget<&EngineSearch::returnStatus>},
    {"ReturnRange", FillTarget<&EngineSearch::returnRange>},
    {"ReturnLength", FillTarget<&EngineSearch::returnLength>},
};
constexpr FindOptions Options(Rows);

// ---- Results ----

// Those that the script asked for, until one fails.
class Results {
  public:
    explicit Results(THRSTR* run) : run_(run) {}

    Results& Give(const ZymCommandOption* target, Value value) {
        if (target && !status_) status_ = AssignToExprTarget(run_, target, std::move(value));
        return *this;
    }
    int32_t Status() const { return status_; }

  private:
    THRSTR* run_;
    int32_t status_ = 0;
};

// The position in a list or a text. What was never set begins at the beginning.
int32_t TakeStart(THRSTR* run, const EngineSearch& search, int32_t* start) {
    if (!search.start) return 0;
    Value given;
    if (const int32_t status = TakeValue(run, *search.start, &given)) return status;
    if (given.WasNeverSet()) return 0;
    const Result position = ConvertValue(run, DataType::Integer, std::move(given));
    if (position) *start = position->AsInteger();
    return position.Status();
}

// ---- Lists ----

int32_t FindMember(THRSTR* run, EngineSearch& search) {
    if (!search.member) return Status::MissingRequiredParameter;
    int32_t start = 1;
    if (const int32_t status = TakeStart(run, search, &start)) return status;
    if (start < 1) return Status::OutOfRange;
    const ListSearch way = {start - 1, search.step, search.bisects,
                            search.order ? &search.order->record : nullptr};
    int32_t found = -1;
    if (int32_t status = FindInList(run, *search.list, search.member, way, &found)) return status;
    return Results(run)
        .Give(search.returnPos, Value(found + 1))
        .Give(search.returnStatus, Value(found < 0 ? 0 : 1))
        .Status();
}

// ---- Texts ----

int32_t FindInString(THRSTR* run, EngineSearch& search) {
    int32_t start = 1;
    if (const int32_t status = TakeStart(run, search, &start)) return status;
    TextBlock& text = search.text.TextOf();
    const std::string pattern = search.Pattern();
    const int32_t last = std::max(text.CountCharacters(), 1);
    const bool isOver = start > last && !search.backward;
    const int32_t index = isOver ? -1
                                 : FindTextInString(text, pattern.c_str(),
                                                    std::clamp(start, 1, last) - 1, search.Way());

    const int32_t length = CountChars(pattern.c_str());
    std::string_view found;
    if (index >= 0) found = FindPiece(text, index, length);
    return Results(run)
        .Give(search.returnPos, Value(index + 1))
        .Give(search.returnLength, Value(length))
        .Give(search.returnString, Value(found))
        .Give(search.returnStatus, Value(index < 0 ? 0 : 1))
        .Status();
}

// ---- Documents ----

// A place and a range bring their document along.
int32_t FindPlaces(THRSTR* run, EngineSearch& search, DocumentSearch& where) {
    where = {search.object, search.inRange, {}, search.Way()};
    if (search.start)
        if (int32_t status = TakePlace(run, *search.start, &where.start, NoneGiven::AsNeverSet))
            return status;
    HostId document = 0;
    for (const HostId named :
         {where.object.document, where.inRange.document, where.start.document}) {
        if (document && named && named != document) return Status::InvalidObject;
        if (!document) document = named;
    }
    if (where.object.object) return 0;
    if (!document) document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    where.object = {document, document};
    return document ? 0 : HostErrors::BadDocId;
}

int32_t FindInDocument(THRSTR* run, EngineSearch& search) {
    DocumentSearch where;
    if (int32_t status = FindPlaces(run, search, where)) return status;
    TextRangeValue found{};
    const std::string pattern = search.Pattern();
    if (!pattern.empty())
        if (int32_t status = FindInDocument(pattern, where, &found)) return status;

    // Without a text to find, a place is shown that the script knows.
    const TextRangeValue& shown = pattern.empty() ? search.shown : found;
    if (search.scrolls && shown.range.begin.object) {
        const HostId document = shown.document ? shown.document : where.object.document;
        if (const int32_t error =
                HostErrorOf(HostScrollToText, document, shown.range, search.centers))
            return error;
    }
    Results results(run);
    results.Give(search.returnRange, Value(found));
    if (search.returnString) results.Give(search.returnString, Value(TextOfRange(found)));
    return results.Give(search.returnStatus, Value(found.range.begin.object ? 1 : 0)).Status();
}

}  // namespace

int32_t EngineFind(THRSTR* run, ZymCommand* command) {
    EngineSearch search{command};
    if (int32_t status = FillFromOptions(run, command, Options.rows, search, nullptr))
        return status;
    if (search.list) return FindMember(run, search);
    return search.text.IsNull() ? FindInDocument(run, search) : FindInString(run, search);
}
