/*
 * Moves, inserts and cuts runs of text while keeping the selection, the anchors of objects, the
 * index of a text and the element tree in step with them. Taking out goes through CutFrom and
 * putting in through InsertRuns, while MoveText shifts text between holders without releasing what
 * is anchored in it. Objects and paragraphs that CutText takes out aren't deleted here but listed
 * in doomed for the caller.
 */
#include "standin/framemaker/documents/editing.h"

#include <algorithm>
#include <iterator>
#include <unordered_set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/elements.h"

namespace framemaker {

namespace {

std::vector<Run> CutFrom(Contents& contents, TextHolder& holder, int32_t begin, int32_t end) {
    contents.selection.Removed(holder.id, begin, end);
    return holder.runs.Cut(begin, end);
}

void Append(std::vector<Run>& runs, std::vector<Run> more) {
    runs.insert(runs.end(), std::make_move_iterator(more.begin()),
                std::make_move_iterator(more.end()));
}

// They are in no tree until they join one. In the order of the text.
std::vector<Element*> TakeElements(const Contents& contents, TextObject& text) {
    std::vector<Element*> elements;
    for (const Paragraph* paragraph = text.first; paragraph; paragraph = paragraph->next)
        for (const Run& run : paragraph->runs.All())
            if (run.item == TextItemType::ElementBegin)
                elements.push_back(FindElement(contents, run.object));
    for (Element* element : elements) element->root = nullptr;
    text.Set(PropertyCode::HighestLevelElement, Value::Id(0));
    return elements;
}

}  // namespace

// An offset of 0 or less moves everything. Splitting 10 characters at 3 into an empty paragraph
// exchanges the two texts and brings 0 to 3 back; splitting at 7 moves 7 to 10.
void MoveText(Contents& contents, Paragraph& from, int32_t offset, Place to) {
    contents.selection.Moved(from.id, offset, {to.holder->id, to.offset});
    // Of a text that is divided only the shorter part is moved: the ends of all elements around may
    // stand in the other one.
    const bool isShorter = offset > 0 && offset < from.runs.Length() - offset;
    if (isShorter && !to.holder->runs.Length()) {
        from.ExchangeText(*to.holder);
        std::vector<Run> text = to.holder->runs.Cut(0, offset);
        SetHolder(contents, text, from);
        from.runs.Insert(0, std::move(text));
        return;
    }
    std::vector<Run> text = from.runs.Cut(std::max(offset, 0), from.runs.Length());
    SetHolder(contents, text, *to.holder);
    to.holder->runs.Insert(to.offset, std::move(text));
}

Place InsertRuns(Contents& contents, Place place, std::vector<Run> runs) {
    if (runs.empty()) return place;
    int32_t length = 0;
    for (const Run& run : runs) length += run.length;
    contents.selection.Inserted(place.holder->id, place.offset, length);
    // Holders are set before the runs go in, index and tree afterwards, when the items stand in
    // the text. For runs of 2 and 3 put in at 4, the place returned is 9.
    std::vector<HostId> anchored = SetHolder(contents, runs, *place.holder);
    place.holder->runs.Insert(place.offset, std::move(runs));
    for (HostId object : anchored) {
        PutInIndex(*static_cast<Anchored*>(contents.Find(object)));
        if (Element* element = FindElement(contents, object)) JoinTree(contents, *element);
    }
    return {place.holder, place.offset + length};
}

Paragraph& SplitParagraph(Contents& contents, Paragraph& paragraph, int32_t offset) {
    Paragraph& made = AddParagraph(contents, *paragraph.container, &paragraph);
    MoveText(contents, paragraph, offset, {&made, 0});
    return made;
}

// From offset 4 of one paragraph to 2 of the second after it, the first is cut from 4 on, the
// middle one whole and the last up to 2. What is left of the later paragraphs joins the first at
// 4. The loop asks the first for its next each time, as the one before has been unlinked.
void CutText(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed) {
    bool isWithinOne = begin.holder == end.holder;
    int32_t firstEnd = isWithinOne ? end.offset : begin.holder->runs.Length();
    std::vector<Run> cut = CutFrom(contents, *begin.holder, begin.offset, firstEnd);
    while (!isWithinOne) {
        Paragraph& next = *static_cast<Paragraph*>(begin.holder)->next;
        isWithinOne = &next == end.holder;
        int32_t nextEnd = isWithinOne ? end.offset : next.runs.Length();
        Append(cut, CutFrom(contents, next, 0, nextEnd));
        MoveText(contents, next, -1, begin);
        Unlink(next);
        doomed.push_back(next.id);
    }
    // Items of objects that have just one end in the cut go back in, so that these objects keep
    // both ends.
    InsertRuns(contents, begin, ReleaseAnchors(contents, std::move(cut), doomed));
}

void ReleaseText(Contents& contents, Anchored& object) {
    HostTextRange range = RangeOf(object);
    // The end is cut first: both items may stand in one paragraph, where cutting the beginning
    // would shift the offset of the end.
    CutFrom(contents, *object.end, range.end.offset - 1, range.end.offset);
    CutFrom(contents, *object.begin, range.begin.offset, range.begin.offset + 1);
    object.begin = object.end = nullptr;
}

void ReleaseAnchor(Contents& contents, HostId object, std::vector<HostId>& doomed) {
    auto& anchored = *static_cast<Anchored*>(contents.Find(object));
    if (TextObject* container = std::exchange(anchored.listedIn, nullptr)) {
        container->areNumbered = false;
        container->anchors.erase(anchored.inIndex);
    }
    anchored.begin = anchored.end = nullptr;
    doomed.push_back(object);
}

// Returns items alone, without any text. Of begin A, begin B, end B, the second sight of B marks
// it whole and it is released, while the beginning of A is returned.
std::vector<Run> ReleaseAnchors(Contents& contents, std::vector<Run> runs,
                                std::vector<HostId>& doomed) {
    std::unordered_set<HostId> begun;
    std::unordered_set<HostId> whole;
    for (const Run& run : runs) {
        if (!run.item) continue;
        if (IsSingleItem(run.item) || begun.contains(run.object)) whole.insert(run.object);
        begun.insert(run.object);
    }
    std::erase_if(runs, [&](const Run& run) { return !run.item || whole.contains(run.object); });
    for (HostId object : whole) ReleaseAnchor(contents, object, doomed);
    return runs;
}

void MoveParagraphs(Contents& contents, TextObject& from, TextObject& to) {
    if (from.first == from.last && !from.first->runs.Length()) return;
    std::vector<Element*> elements = TakeElements(contents, from);
    // The uppermost element there reaches to the end of all text.
    std::vector<Run> end;
    if (const Element* root = FindElement(contents, to.Id(PropertyCode::HighestLevelElement))) {
        // Its end item, one long, is taken out and put back behind the paragraphs that arrive, so
        // that they come to lie within the element.
        Place place = ContentEnd(*root);
        end = CutFrom(contents, *place.holder, place.offset, place.offset + 1);
    }
    AnchorIndex moved = std::exchange(from.anchors, {});
    while (from.first) {
        Paragraph& paragraph = *from.first;
        Unlink(paragraph);
        Link(paragraph, to, to.last);
    }
    InsertRuns(contents, {to.last, to.last->runs.Length()}, std::move(end));
    for (Anchored* object : moved) PutInIndex(*object);
    for (Element* element : elements) JoinTree(contents, *element);
    // A text object keeps at least one paragraph; the test at the top reads the first without
    // asking whether there is one.
    AddParagraph(contents, from, nullptr);
}

}  // namespace framemaker
