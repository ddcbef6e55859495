#include "host/operations/replaced_text.h"

#include <algorithm>
#include <ranges>
#include <span>
#include <vector>

#include "base/text.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"

namespace {

// Cross-references and variables show a text that the host makes.
bool IsInField(HostId document, HostTextLocation place) {
    constexpr uint32_t begins = TextItemType::XRefBegin | TextItemType::VarBegin;
    constexpr uint32_t ends = TextItemType::XRefEnd | TextItemType::VarEnd;
    const OwnedRecord fields(
        ConvGetTextForRange(document, {{place.object, 0}, place}, begins | ends));
    const auto& [count, items] = fields.record;
    return count && items[count - 1].type & begins;
}

struct Stretch : HostTextRange {
    bool isEdge = false;  // an element begins or ends there
    // The end of a paragraph alone reaches to the beginning of the next.
    bool HasCharacters() const { return !isEdge && end.offset > 0; }
};

// The characters of a range, without what is anchored among them: stretches in the order of the
// text, each in one paragraph and of one look. Ends of paragraphs and edges of elements stand
// alone.
std::vector<Stretch> CharactersOf(HostId document, const HostTextRange& range) {
    using namespace TextItemType;
    constexpr uint32_t anchors = MarkerAnchor | FnAnchor | FrameAnchor | TblAnchor;
    std::vector<Stretch> stretches;
    Stretch stretch{{range.begin, range.begin}};
    const auto beginNext = [&](HostTextLocation place) {
        if (stretch.begin != stretch.end) stretches.push_back(stretch);
        stretch = {{place, place}};
    };
    bool isInField = false;
    constexpr uint32_t fields = XRefBegin | XRefEnd | VarBegin | VarEnd;
    constexpr uint32_t elements = ElementBegin | ElementEnd;
    const OwnedRecord items(ConvGetTextForRange(
        document, range, String | CharPropsChange | fields | PgfBegin | elements | anchors));
    for (const HostTextItem& item : std::span(items.record.items, items.record.count)) {
        switch (item.type) {
            case String:
                stretch.end.offset = item.offset + CountChars(item.text);
                break;
            case CharPropsChange:
                if (!isInField && stretch.end.offset) beginNext(stretch.end);
                break;
            case XRefBegin:
            case VarBegin:
                isInField = true;
                break;
            case XRefEnd:
            case VarEnd:
                isInField = false;
                stretch.end.offset = item.offset + 1;
                break;
            case PgfBegin:
                if (item.object == stretch.end.object) break;
                beginNext(stretch.end);
                stretch.end = {item.object, 0};
                beginNext(stretch.end);
                break;
            case ElementBegin:
            case ElementEnd:
                beginNext({stretch.end.object, item.offset});
                ++stretch.end.offset;
                stretch.isEdge = true;
                [[fallthrough]];
            default:
                beginNext({stretch.end.object, item.offset + 1});
        }
    }
    beginNext(range.end);
    return stretches;
}

// The text of a stretch that is under one of the conditions which mark changes, as they are
// tracked.
auto IsMarkedAs(HostId document, const char* change) {
    const HostId condition = ConvGetNamedObject(document, ObjectType::CondFmt, change);
    HostSetError(0);
    return [=](const HostTextRange& stretch) {
        const auto [object, end] = stretch.end;
        if (!condition || end == 0) return false;
        const OwnedRecord found(
            ConvGetTextProperty(document, {object, end - 1}, PropertyCode::InCond));
        const auto& [count, conditions] = found.record.ints;
        return std::ranges::count(std::span(conditions, count), static_cast<int32_t>(condition)) !=
               0;
    };
}

// Where a place is when that text before it is gone.
void MoveFor(const HostTextRange& deleted, HostTextLocation& place) {
    const auto& [begin, end] = deleted;
    if (place.object == end.object && place.offset >= end.offset)
        place = {begin.object, begin.offset + place.offset - end.offset};
}

// What is deleted while changes are tracked stays in the text, but for what was added meanwhile.
// The place behind it, since a search from its beginning would find it for ever.
HostTextLocation PlaceBehindDeleted(HostId document, const HostTextRange& range) {
    std::vector<Stretch> old = CharactersOf(document, range);
    std::erase_if(old, [](const Stretch& stretch) { return stretch.isEdge; });
    const auto isAdded = IsMarkedAs(document, AddedTextCondition);
    HostTextLocation place = old.empty() ? range.begin : old.back().end;
    for (const Stretch& stretch : old | std::views::reverse)
        if (isAdded(stretch)) MoveFor(stretch, place);
    return place;
}

}  // namespace

// The host gives new text the look and the conditions of the character in front of it. So it comes
// behind the first of the old ones before these are deleted.
int32_t ReplaceText(HostId document, HostTextRange& range, const char* text) {
    HostSetError(0);
    if (IsInField(document, range.begin) || IsInField(document, range.end))
        return HostErrors::BadDelete;
    HostTextRange covered{range.begin, range.begin};
    const auto cover = [&](int32_t error) {
        if (!error) range = covered;
        return error;
    };
    const bool tracksChanges = HostGetInt(document, document, PropertyCode::TrackChangesOn);
    if (!*text) {
        if (tracksChanges) covered.begin = covered.end = PlaceBehindDeleted(document, range);
        return cover(HostErrorOf(HostDeleteText, document, range));
    }
    std::vector<Stretch> old = CharactersOf(document, range);
    if (HostError()) return HostError();
    const bool isEmpty = std::ranges::none_of(old, &Stretch::HasCharacters);
    // It is in the text still.
    std::erase_if(old, IsMarkedAs(document, DeletedTextCondition));
    const auto model = std::ranges::find_if(old, &Stretch::HasCharacters);
    if (!isEmpty && model == old.end()) return HostErrors::BadDelete;
    const auto add = [&](HostTextLocation place) {
        if (HostError()) return;
        // Where a paragraph begins or ends the host puts it into the elements there. So its first
        // line tells where it begins.
        const std::string_view all = text;
        const std::string line(all.substr(0, all.find('\n')));
        auto& [begin, end] = covered;
        end = ConvAddText(document, place, line.c_str());
        begin = {end.object, end.offset - CountChars(line.c_str())};
        if (!HostError() && line.size() < all.size())
            end = ConvAddText(document, end, text + line.size());
    };
    const auto isAdded = IsMarkedAs(document, AddedTextCondition);
    // From the last one on, so that the places of the others stay right.
    for (auto stretch = old.end(); stretch != old.begin();) {
        if (--stretch == model) add(stretch->end);
        // An element goes only when all of it is deleted at once.
        if (stretch - model > 1 && stretch[-1].end == stretch->begin) {
            stretch[-1].end = stretch->end;
            stretch[-1].isEdge = false;
            continue;
        }
        if (stretch->isEdge) continue;
        const bool goes = !tracksChanges || isAdded(*stretch);
        if (!HostError()) HostDeleteText(document, *stretch);
        if (!goes) continue;
        MoveFor(*stretch, covered.begin);
        MoveFor(*stretch, covered.end);
    }
    if (model == old.end()) add(range.begin);
    return cover(HostError());
}
