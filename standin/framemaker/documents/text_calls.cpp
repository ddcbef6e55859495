// Text that clients add and delete.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// Paragraphs come in the order of the lines. What follows the place moves once, into the last one.
Place InsertText(Contents& contents, Place place, std::string_view text) {
    // Taken before anything is inserted, so that every line gets the look of the place itself.
    PropertyBag look = LookOfNewText(contents, place);
    auto insert = [&](Place at, std::string_view line) {
        return line.empty() ? at : InsertRuns(contents, at, {Run::Of(line, look)});
    };
    bool hasParagraphs = place.holder->Type() == ObjectType::Pgf;
    // A text line can't be split, so a newline stays in its text as a character.
    size_t end = hasParagraphs ? text.find('\n') : text.npos;
    if (end == text.npos) return insert(place, text);
    std::string_view firstLine = text.substr(0, end);
    auto& first = static_cast<Paragraph&>(*place.holder);
    Paragraph* last = &first;
    // Each round drops the line before it and adds one paragraph. For "a\nb\nc" the first round
    // fills a paragraph with "b", the second adds an empty one and leaves "c" in `text`.
    while (true) {
        text.remove_prefix(end + 1);
        end = text.find('\n');
        last = &AddParagraph(contents, *first.container, last);
        if (end == text.npos) break;
        insert({last, 0}, text.substr(0, end));
    }
    // The rest of the first paragraph moves before the first line goes in, while `place.offset`
    // still marks where that rest begins. The last line then goes in front of the moved text, and
    // its end is the place returned.
    MoveText(contents, first, place.offset, {last, 0});
    insert(place, firstLine);
    return insert({last, 0}, text);
}

void AddChangeBar(HostId document, Place begin, Place end) {
    const HostTextRange added{{begin.holder->id, begin.offset}, {end.holder->id, end.offset}};
    // Nothing was inserted, for instance because the text was null or empty.
    if (added.begin == added.end) return;
    Services().SetTextProperty(
        document, added,
        {{PropertyCode::ChangeBar, nullptr}, {.type = DataType::Integer, .integer = 1}});
}

HostTextLocation AddText(HostId document, HostTextLocation location, const char* text) {
    Contents* contents = FindContents(document);
    Place place = contents ? FindPlace(*contents, location) : Place{};
    if (!place.holder) return {};
    // Stepped out of a field first and then into the elements there; `begin` stays valid as the
    // start of the new text, because all of it goes in behind this place.
    const Place begin = InsideElements(*contents, AfterField(place));
    if (CheckLock(*contents, begin, begin)) return {};
    place = InsertText(*contents, begin, text ? text : "");
    if (TracksChanges(*contents)) TrackAdded(*contents, begin, place);
    if (contents->file.Int(PropertyCode::AutoChangeBars)) AddChangeBar(document, begin, place);
    MarkModified(document);
    return {place.holder->id, place.offset};
}

// Text that is taken out leaves the elements that it fills.
void LeaveElementsAround(const Contents& contents, Place& begin, Place& end) {
    if (begin.holder == end.holder) {
        begin = InsideElements(contents, begin);
        end = InsideElements(contents, end);
        return;
    }
    // Across paragraphs, each element that begins right at `begin` and ends right before `end` is
    // left out, from the outermost inwards. With a begin item at 3 and a range up to offset 8 of
    // the last paragraph, where the element ends too, the range shrinks to 4 and 7, and the next
    // item is tried. The first other item or text stops this.
    auto [offset, runs] = begin.holder->runs.Around(begin.offset, begin.holder->runs.Length());
    for (const Run& run : runs) {
        if (run.length && offset == begin.offset) {
            if (run.item != TextItemType::ElementBegin) break;
            const Element& element = *FindElement(contents, run.object);
            if (element.end != end.holder || RangeOf(element).end.offset != end.offset) break;
            ++begin.offset;
            --end.offset;
        }
        offset += run.length;
    }
}

int32_t DeleteText(HostId document, const HostTextRange& range) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    Place begin, end;
    if (int32_t error = FindRange(*contents, range, begin, end)) return error;
    // A place that would have to move to get in front of a field lies within it, and a field can't
    // be deleted in part.
    if (BeforeField(begin).offset != begin.offset || BeforeField(end).offset != end.offset)
        return Fail(HostErrors::BadDelete);
    LeaveElementsAround(*contents, begin, end);
    // Happens also when only the begins and ends of elements were in the range: they stay, and the
    // document isn't marked as modified.
    if (begin.holder == end.holder && begin.offset == end.offset) return 0;
    if (int32_t error = CheckLock(*contents, begin, end)) return error;
    std::vector<HostId> doomed;
    // With tracking on, the text mostly stays and is only marked. Either way `doomed` collects the
    // objects that lose their place, and they are deleted once the text is done.
    if (TracksChanges(*contents))
        TrackDeleted(*contents, begin, end, doomed);
    else
        CutText(*contents, begin, end, doomed);
    DeleteFrom(document, std::move(doomed));
    MarkModified(document);
    return 0;
}

}  // namespace

void ServeText(HostCallTable& calls) {
    calls.AddText = AddText;
    calls.DeleteText = DeleteText;
}

}  // namespace framemaker
