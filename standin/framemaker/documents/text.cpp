#include "standin/framemaker/documents/text.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// ---- Ranks: a paragraph comes before another one when its rank is lower ----

constexpr uint64_t firstRank = uint64_t{1} << 62;
constexpr uint64_t usualGap = 1 << 20;

// Spreads the followers of a paragraph, as few of them as make enough room. However paragraphs are
// added, that is a small number on average.
void MakeRoomAfter(Paragraph& paragraph) {
    uint64_t count = 1;
    Paragraph* end = paragraph.next;
    for (; end && end->rank - paragraph.rank <= count * count; end = end->next) ++count;
    uint64_t gap = end ? (end->rank - paragraph.rank) / count : usualGap;
    uint64_t rank = paragraph.rank;
    for (Paragraph* next = paragraph.next; next != end; next = next->next) next->rank = rank += gap;
}

uint64_t RankBetween(Paragraph* previous, Paragraph* next) {
    if (!previous) return next ? next->rank - usualGap : firstRank;
    if (!next) return previous->rank + usualGap;
    if (next->rank - previous->rank < 2) MakeRoomAfter(*previous);
    return previous->rank + (next->rank - previous->rank) / 2;
}

// ---- Paragraphs ----

// How the first paragraph of a container looks.
const Object* UsualFormat(const Contents& contents) {
    return contents.First(ObjectType::PgfFmt);
}

void CopyLook(const Contents& contents, const Paragraph* neighbour, Paragraph& made) {
    const Object* model = neighbour ? neighbour : UsualFormat(contents);
    if (!model) return;
    made.properties = model->properties;
    made.Set(UserString, Value::String(""));  // a note about the other paragraph
}

bool HoldsParagraphs(HostObjectType type) {
    return type == ObjectType::Flow || type == ObjectType::Cell || type == ObjectType::Fn ||
           type == ObjectType::Tbl;
}

}  // namespace

bool IsInOrder(Place begin, Place end) {
    if (begin.holder == end.holder) return begin.offset <= end.offset;
    if (begin.holder->Type() != ObjectType::Pgf || end.holder->Type() != ObjectType::Pgf)
        return false;
    auto& first = static_cast<Paragraph&>(*begin.holder);
    auto& last = static_cast<Paragraph&>(*end.holder);
    return first.container == last.container && first.rank < last.rank;
}

Paragraph& AddParagraph(Contents& contents, TextObject& container, Paragraph* previous) {
    Paragraph* next = previous ? previous->next : container.first;
    Paragraph& made = contents.Make<Paragraph>(ObjectType::Pgf);
    if (previous || next)
        contents.MoveAfter(made, previous ? previous : contents.Previous(next->id));
    CopyLook(contents, previous ? previous : next, made);
    Link(made, container, previous);
    return made;
}

void Link(Paragraph& paragraph, TextObject& container, Paragraph* previous) {
    NumbersHaveChanged();
    Paragraph* next = previous ? previous->next : container.first;
    paragraph.container = &container;
    paragraph.previous = previous;
    paragraph.next = next;
    paragraph.rank = RankBetween(previous, next);
    (previous ? previous->next : container.first) = &paragraph;
    (next ? next->previous : container.last) = &paragraph;
}

void Unlink(Paragraph& paragraph) {
    NumbersHaveChanged();
    TextObject& container = *paragraph.container;
    (paragraph.previous ? paragraph.previous->next : container.first) = paragraph.next;
    (paragraph.next ? paragraph.next->previous : container.last) = paragraph.previous;
    paragraph.container = nullptr;
    paragraph.previous = paragraph.next = nullptr;
}

TextHolder* FindTextHolder(const Contents& contents, HostId object) {
    HostObjectType type = HostTypeOf(object);
    if (type != ObjectType::Pgf && type != ObjectType::TextLine) return nullptr;
    return static_cast<TextHolder*>(contents.Find(object));
}

Paragraph* FindParagraph(const Contents& contents, HostId object) {
    if (HostTypeOf(object) != ObjectType::Pgf) return nullptr;
    return static_cast<Paragraph*>(contents.Find(object));
}

TextObject* FindTextObject(const Contents& contents, HostId object) {
    if (!HoldsParagraphs(HostTypeOf(object))) return nullptr;
    return static_cast<TextObject*>(contents.Find(object));
}

Place FindPlace(const Contents& contents, HostTextLocation location) {
    Object* object = contents.Find(location.object);
    if (!object) return Fail(HostErrors::BadObjId), Place{};
    HostId text = object->Type() == ObjectType::TextFrame ? object->Id(Flow) : location.object;
    TextHolder* holder = FindTextHolder(contents, text);
    if (TextObject* container = FindTextObject(contents, text)) holder = container->first;
    if (!holder) return Fail(HostErrors::NotTextObject), Place{};
    int32_t length = holder->runs.Length();
    if (IsEndOfObject(location)) return {holder, length};
    if (location.offset < 0 || location.offset > length)
        return Fail(HostErrors::OffsetNotFound), Place{};
    return {holder, location.offset};
}

int32_t FindRange(const Contents& contents, const HostTextRange& range, Place& begin, Place& end) {
    if (!range.begin.object || !range.end.object) return Fail(HostErrors::BadRange);
    begin = FindPlace(contents, range.begin);
    if (!begin.holder) return TheSession().error;
    end = FindPlace(contents, range.end);
    if (!end.holder) return TheSession().error;
    return IsInOrder(begin, end) ? 0 : Fail(HostErrors::BadRange);
}

HolderLink::HolderLink(TextHolder* holder) {
    if (!holder) return;
    if (!holder->owner) holder->owner = std::make_unique<TextOwner>(holder);
    owner_ = holder->owner.get();
}

HolderLink::operator Paragraph*() const {
    return static_cast<Paragraph*>(operator->());
}

void TextHolder::ExchangeText(TextHolder& other) {
    runs.Exchange(other.runs);
    std::swap(owner, other.owner);
    if (owner) owner->holder = this;
    if (other.owner) other.owner->holder = &other;
}

// ---- Going ----

void TextHolder::Detach(HostId document, std::vector<HostId>& doomed) {
    for (const Run& run : runs.All())
        if (run.item) ReleaseAnchor(*FindContents(document), run.object, doomed);
}

// What began before the paragraph ends before it now, and what goes on behind it begins there.
void Paragraph::Detach(HostId document, std::vector<HostId>& doomed) {
    if (!container) return TextHolder::Detach(document, doomed);
    Contents& contents = *FindContents(document);
    if (!previous && !next) AddParagraph(contents, *container, this);
    Paragraph *before = previous, *after = next;
    Place heir = after ? Place{after, 0} : Place{before, before->runs.Length()};
    contents.selection.Removed(id, 0, runs.Length());
    contents.selection.Moved(id, -1, {heir.holder->id, heir.offset});
    auto reachingOut = ReleaseAnchors(contents, runs.Cut(0, runs.Length()), doomed);
    Unlink(*this);
    Place begins{after, 0};
    for (Run& run : reachingOut) {
        if (IsEndItem(run.item))
            InsertRuns(contents, {before, before->runs.Length()}, {std::move(run)});
        else
            begins = InsertRuns(contents, begins, {std::move(run)});
    }
}

void TextObject::Detach(HostId document, std::vector<HostId>& doomed) {
    Anchored::Detach(document, doomed);
    while (first) {
        doomed.push_back(first->id);
        Unlink(*first);
    }
}

}  // namespace framemaker
