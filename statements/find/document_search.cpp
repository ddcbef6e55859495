#include "statements/find/document_search.h"

#include <new>

#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"

namespace {

// The texts of an object, one after the other.
struct TextChain {
    HostId first = 0;
    HostProperty next = 0;  // 0: there is only one
};

int32_t ChainOf(IdValue object, TextChain& chain) {
    const auto [document, id] = object;
    switch (HostTypeOf(id)) {
        case ObjectType::Doc:
            chain = {HostGetId(document, id, PropertyCode::FirstPgfInDoc),
                     PropertyCode::NextPgfInDoc};
            return HostError();
        case ObjectType::Flow: {
            const HostId frame = HostGetId(document, id, PropertyCode::FirstTextFrameInFlow);
            chain = {HostGetId(document, frame, PropertyCode::FirstPgf),
                     PropertyCode::NextPgfInFlow};
            return HostError();
        }
        case ObjectType::TextLine:
        case ObjectType::Pgf:
            chain = {id};
            return 0;
        default:
            return Status::InvalidDataType;
    }
}

// Only the host knows the order of paragraphs.
int32_t AskOrder(HostId document, const HostTextLocation& one, const HostTextLocation& other,
                 bool* isInOrder) {
    *isInOrder = one.offset <= other.offset;
    if (one.object == other.object) return 0;
    HostSetError(0);
    const OwnedRecord<HostTextItemList> none(
        HostGetTextItemsInRange(document, {one, other}, TextItemType::FlowBegin, 0));
    *isInOrder = HostError() != HostErrors::BadRange;
    if (!*isInOrder) HostSetError(0);
    return HostError();
}

// No object: the search would begin behind its end, or outside of its text.
int32_t FindBegin(const DocumentSearch& search, const TextChain& chain, HostTextLocation* begin) {
    const HostId document = search.object.document;
    const HostTextLocation start = search.start.location;
    const HostTextRange range = search.inRange.range;
    *begin = range.begin.object ? range.begin : HostTextLocation{chain.first, 0};
    if (!range.end.object) {
        if (start.object)
            *begin = chain.next || start.object == chain.first ? start : HostTextLocation{};
        return 0;
    }
    bool isInOrder = true;
    int32_t status = start.object ? AskOrder(document, start, *begin, &isInOrder) : 0;
    if (!isInOrder) *begin = start;
    if (!status) status = AskOrder(document, *begin, range.end, &isInOrder);
    if (!isInOrder) *begin = {};
    return status;
}

std::string TextOfItems(const HostTextItemList& items) {
    const HeapText text(TextItemsToString(items));
    if (!text) throw std::bad_alloc();
    return text.get();
}

// The letters beside a range show whether a word is whole.
int32_t LettersBeside(HostId document, const HostTextRange& range) {
    const auto& [begin, end] = range;
    const HostTextLocation textEnd = {end.object, HostConstant::OBJENDOFFSET};
    std::string before, behind;
    if (begin.offset) before = TextOfRange({document, {{begin.object, 0}, begin}});
    if (end != textEnd) behind = TextOfRange({document, {end, textEnd}});
    const char* const last = GetPrevChar(before.c_str() + before.size(), before.c_str());
    return (last && IsWordChar(last) ? TextMode::AfterLetter : 0) |
           (IsWordChar(behind.c_str()) ? TextMode::BeforeLetter : 0);
}

// In one text, from a place to the end that is given.
int32_t FindInText(const std::string& pattern, HostId document, const HostTextRange& range,
                   SearchWay way, TextRangeValue* found) {
    const OwnedRecord<TextItemListValue> items(
        {document, ConvGetTextForRange(document, range, TextItemType::String)});
    if (way.wholeWord) way.beside = LettersBeside(document, range);
    if (HostError()) return HostError();
    const Value text(TextOfItems(items.record.list));
    const int32_t index = FindTextInString(text.TextOf(), pattern.c_str(), 0, way);
    if (index < 0) return 0;
    int32_t error = 0;
    *found = TextRangeOfChars(items.record, {document, range.begin.object}, index,
                              CountChars(pattern.c_str()), &error);
    return error;
}

}  // namespace

std::string TextOfRange(const TextRangeValue& place) {
    if (!place.range.begin.object) return {};
    const OwnedRecord<HostTextItemList> items(
        ConvGetTextForRange(place.document, place.range, TextItemType::String));
    return TextOfItems(items.record);
}

int32_t FindInDocument(const std::string& pattern, const DocumentSearch& search,
                       TextRangeValue* found) {
    *found = {};
    HostSetError(0);
    const HostId document = search.object.document;
    const HostTextLocation end = search.inRange.range.end;
    // The paragraphs of a range follow each other in a flow.
    TextChain chain{.next = PropertyCode::NextPgfInFlow};
    if (!end.object)
        if (int32_t status = ChainOf(search.object, chain)) return status;
    HostTextLocation place{};
    if (int32_t status = FindBegin(search, chain, &place)) return status;

    while (place.object) {
        const bool isLast = place.object == end.object;
        const HostTextLocation textEnd = {place.object,
                                          isLast ? end.offset : HostConstant::OBJENDOFFSET};
        const int32_t status = FindInText(pattern, document, {place, textEnd}, search.way, found);
        if (status || found->range.begin.object || isLast || !chain.next) return status;
        place = {HostGetId(document, place.object, chain.next), 0};
    }
    return HostError();
}
