// What stands in a text, listed for clients: strings, anchors, and the begins and ends of
// everything from the flow down to the line. There is no layout: each paragraph is one line, and
// the first text frame shows all of a flow.
#include <algorithm>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/character_properties.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/layout/graphics.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace TextItemType;

constexpr uint32_t inlineComponents = 0x80000000;  // kinds with this bit have a mask of their own

class ItemWriter {
  public:
    // The marking bit is taken out of the mask because each inline kind carries it: left in, it
    // would make Wants true for all of them.
    ItemWriter(const Contents& contents, uint32_t kinds, uint32_t inlineKinds)
        : contents_(contents), kinds_(kinds), inlineKinds_(inlineKinds & ~inlineComponents) {}
    // Frees the strings of items that were never handed over; Take empties the list once the
    // client has them.
    ~ItemWriter() {
        for (HostTextItem& item : items_) FreeRecord(item);
    }

    void WriteObject(const Object& object);
    void WriteRange(Place begin, Place end);
    HostTextItemList Take();

  private:
    bool Wants(uint32_t kind) const {
        return kind & inlineComponents ? kind & inlineKinds_ : kind & kinds_;
    }
    // `object` isn't always an id: for CharPropsChange it holds the mask of changes, and for
    // LineEnd the kind of line end.
    void Write(uint32_t kind, int32_t offset, HostId object) {
        if (!Wants(kind)) return;
        HostTextItem item{offset, kind, {}};
        item.object = object;
        items_.push_back(item);
    }
    void WriteString(int32_t offset);
    void WriteRuns(const TextHolder& holder, int32_t begin, int32_t end);
    void WriteHolder(const TextHolder& holder, int32_t begin, int32_t end);
    void WriteParagraphs(const TextObject& object);
    void WriteFrame(const Object& textFrame);
    void WriteFlow(const Object& flow);

    const Contents& contents_;
    uint32_t kinds_;
    uint32_t inlineKinds_;
    std::vector<HostTextItem> items_;
    std::string string_;  // that is being joined from runs
};

// Ends the string that is being joined; `offset` is where it stops, so its start is found by
// counting back. With "abc" ending at 7, the item gets offset 4. Characters are counted, not
// bytes.
void ItemWriter::WriteString(int32_t offset) {
    if (string_.empty()) return;
    if (Wants(String)) {
        HostTextItem item{offset - CountCharacters(string_), String, {}};
        item.text = StrDup(string_);
        items_.push_back(item);
    }
    // Also when strings aren't wanted, or the text would pile up into the next one.
    string_.clear();
}

void ItemWriter::WriteRuns(const TextHolder& holder, int32_t begin, int32_t end) {
    // Null makes the first run in the range compare with the paragraph, even when the range begins
    // further on in it.
    const PropertyBag* look = nullptr;  // of the text before, or the paragraph's own
    auto [offset, runs] = holder.runs.Around(begin, end);
    for (const Run& run : runs) {
        // Runs are cut to the range. For a run of 6 characters at 10 and a range from 12 to 14,
        // `start` is 10 and characters 2 to 4 of the run are taken, turned into bytes below. Runs
        // with nothing in the range are skipped before they can change `look`.
        int32_t from = std::max(offset, begin), to = std::min(offset + run.length, end);
        int32_t start = std::exchange(offset, offset + run.length);
        if (from >= to) continue;
        // A string is split at a change of look only if the client asks for these changes;
        // otherwise runs of different looks are joined into one.
        if (Wants(CharPropsChange))
            if (uint32_t changes = CharacterChanges(holder, look, run.properties)) {
                WriteString(from);
                Write(CharPropsChange, from, changes);
            }
        look = &run.properties;
        if (run.item) {
            // The text before an item has to be written first, to keep the list in the order of
            // the text.
            WriteString(from);
            Write(run.item, from, run.object);
        } else {
            size_t first = BytesOfCharacters(run.text, from - start);
            size_t last = BytesOfCharacters(run.text, to - start);
            string_.append(run.text, first, last - first);
        }
    }
    // The last run may reach beyond the range, and `offset` with it; the string stops at `end`.
    WriteString(std::min(offset, end));
}

// The begin and the end of the paragraph are part of a text that reaches them.
void ItemWriter::WriteHolder(const TextHolder& holder, int32_t begin, int32_t end) {
    int32_t length = holder.runs.Length();
    bool isParagraph = holder.Type() == ObjectType::Pgf;
    Write(TextObjId, begin, holder.id);
    if (begin == 0 && isParagraph) Write(PgfBegin, 0, holder.id);
    if (begin == 0) Write(LineBegin, 0, 0);
    WriteRuns(holder, begin, end);
    if (end == length) Write(LineEnd, length, HostConstant::HardLineEnd);
    if (end == length && isParagraph) Write(PgfEnd, length, holder.id);
}

void ItemWriter::WriteParagraphs(const TextObject& object) {
    for (Paragraph* paragraph = object.first; paragraph; paragraph = paragraph->next)
        WriteHolder(*paragraph, 0, paragraph->runs.Length());
}

// `end` must come at or after `begin` in the same text, since the loop follows `next` until it
// meets the holder of `end`. Only the first paragraph starts at `begin.offset`, those between are
// written whole, and the last one stops at `end.offset`. A text line is its own begin and end, so
// the cast to a paragraph is never reached for it.
void ItemWriter::WriteRange(Place begin, Place end) {
    const TextHolder* holder = begin.holder;
    for (int32_t offset = begin.offset; holder != end.holder; offset = 0) {
        WriteHolder(*holder, offset, holder->runs.Length());
        holder = static_cast<const Paragraph*>(holder)->next;
    }
    WriteHolder(*holder, begin.holder == end.holder ? begin.offset : 0, end.offset);
}

void ItemWriter::WriteFrame(const Object& textFrame) {
    Write(TextFrameBegin, 0, textFrame.id);
    for (HostId id = textFrame.Id(FirstSubCol); id; id = contents_.Find(id)->Id(NextSubCol)) {
        Write(SubColBegin, 0, id);
        // A column that shows no text still gets its begin and end.
        if (TextObject* text = ShownText(contents_, *contents_.Find(id))) WriteParagraphs(*text);
        Write(SubColEnd, 0, id);
    }
    Write(TextFrameEnd, 0, textFrame.id);
}

void ItemWriter::WriteFlow(const Object& flow) {
    Write(FlowBegin, 0, flow.id);
    // Frames that follow each other on one page share its begin and end. Frames on pages 7, 7 and
    // 9 give one begin and end of 7 around two frames, then those of 9. A frame on no page, with 0
    // here, closes the page before it and opens none.
    HostId page = 0;
    for (HostId id = flow.Id(FirstTextFrameInFlow); id;
         id = contents_.Find(id)->Id(NextTextFrameInFlow)) {
        const Object& textFrame = *contents_.Find(id);
        HostId itsPage = PageOfGraphic(contents_, textFrame);
        if (itsPage != page) {
            if (page) Write(PageEnd, 0, page);
            if (itsPage) Write(PageBegin, 0, itsPage);
            page = itsPage;
        }
        WriteFrame(textFrame);
    }
    if (page) Write(PageEnd, 0, page);
    Write(FlowEnd, 0, flow.id);
}

void ItemWriter::WriteObject(const Object& object) {
    switch (object.Type()) {
        case ObjectType::Doc:
            for (Object* flow = contents_.First(ObjectType::Flow); flow;
                 flow = contents_.Next(flow->id))
                WriteFlow(*flow);
            return;
        case ObjectType::Flow:
            return WriteFlow(object);
        case ObjectType::TextFrame:
            return WriteFrame(object);
        case ObjectType::SubCol:
            if (TextObject* text = ShownText(contents_, object)) WriteParagraphs(*text);
            return;
    }
    // The order of these tests matters: a TextObject is Anchored too, and a footnote should give
    // the paragraphs it holds, not the character that anchors it.
    if (const TextHolder* holder = FindTextHolder(contents_, object.id))
        return WriteHolder(*holder, 0, holder->runs.Length());
    if (const TextObject* text = FindTextObject(contents_, object.id))
        return WriteParagraphs(*text);
    // What spans text.
    if (const auto* anchored = dynamic_cast<const Anchored*>(&object);
        anchored && anchored->begin) {
        HostTextRange range = RangeOf(*anchored);
        return WriteRange({anchored->begin, range.begin.offset}, {anchored->end, range.end.offset});
    }
    Fail(HostErrors::NotTextObject);
}

// Hands the items to the client, with the strings they point to. If there is no memory the list is
// empty, and the items stay here for the destructor to free.
HostTextItemList ItemWriter::Take() {
    HostTextItemList list{};
    if (items_.empty()) return list;
    list.items =
        static_cast<HostTextItem*>(HostAllocateZeroed(items_.size(), sizeof(HostTextItem)));
    if (!list.items) return list;
    list.count = static_cast<uint32_t>(items_.size());
    std::ranges::copy(items_, list.items);
    // The strings now belong to the list; without this the destructor would free them under the
    // client.
    items_.clear();
    return list;
}

HostTextItemList GetTextItems(HostId document, HostId id, uint32_t kinds, uint32_t inlineKinds) {
    Object* object = FindObject(document, id);
    if (!object) return {};
    // An object with contents of its own, as a document has, is listed from those; any other from
    // the contents of `document`.
    Contents* contents = object->contents ? object->contents.get() : FindContents(document);
    if (!contents) return {};
    ItemWriter writer(*contents, kinds, inlineKinds);
    writer.WriteObject(*object);
    return writer.Take();
}

HostTextItemList GetTextItemsInRange(HostId document, const HostTextRange& range, uint32_t kinds,
                                     uint32_t inlineKinds) {
    Contents* contents = FindContents(document);
    Place begin, end;
    // Also keeps WriteRange to places that stand in one text and in order.
    if (!contents || FindRange(*contents, range, begin, end)) return {};
    ItemWriter writer(*contents, kinds, inlineKinds);
    writer.WriteRange(begin, end);
    return writer.Take();
}

}  // namespace

void ServeTextItems(HostCallTable& calls) {
    calls.GetTextItems = GetTextItems;
    calls.GetTextItemsInRange = GetTextItemsInRange;
}

}  // namespace framemaker
