/*
 * Decides whether a change of text would reach into a locked inset, and serves the calls and
 * derived properties by which clients walk, empty and dissolve insets. A check first makes sure
 * that the document has insets and that locks are on, then compares the places with the locked
 * insets of the same container, and then climbs through the tables, footnotes or frames around the
 * text. Calls that edit have to ask before they change anything, since a check changes nothing
 * itself but the error word. The only state kept here is the count of living LocksOff objects,
 * which holds for all documents at once.
 */
#include "standin/framemaker/documents/text_insets.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/layout/graphics.h"
#include "standin/framemaker/objects/type_chain.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr HostObjectType insetTypes[] = {ObjectType::TiFlow, ObjectType::TiText,
                                         ObjectType::TiTextTable, ObjectType::TiApiClient};

// Null, with the error word set, when it is no text inset.
Anchored* FindInset(HostId document, HostId id) {
    Object* object = FindObject(document, id);
    // A null object goes straight back, so BadObjId is set only for an object of another type.
    if (!object || std::ranges::count(insetTypes, object->Type()))
        return static_cast<Anchored*>(object);
    Fail(HostErrors::BadObjId);
    return nullptr;
}

// The text between the begin and the end item, which take one character each: an inset that ranges
// from 5 to 12 has its inside from 6 to 11. Both are equal when the inset is empty.
struct Inside {
    explicit Inside(const Anchored& inset)
        : begin{inset.begin, RangeOf(inset).begin.offset + 1},
          end{inset.end, RangeOf(inset).end.offset - 1} {}
    Place begin;
    Place end;
};

int32_t DeleteTextInsetContents(HostId document, HostId id) {
    Anchored* inset = FindInset(document, id);
    if (!inset) return TheSession().error;
    Contents& contents = *FindContents(document);
    const Inside text(*inset);
    if (int32_t error = CheckLock(contents, text.begin, text.end)) return error;
    std::vector<HostId> doomed;
    // The begin and end items lie outside these places, so the inset itself stays, empty.
    CutText(contents, text.begin, text.end, doomed);
    DeleteFrom(document, std::move(doomed));
    MarkModified(document);
    return 0;
}

// The text stays as if it had been typed.
int32_t ConvertTextInsetToText(HostId document, HostId id) {
    Anchored* inset = FindInset(document, id);
    if (!inset) return TheSession().error;
    if (int32_t error = CheckLock(*FindContents(document), *inset)) return error;
    // Has to come before the deletion, since DeleteFrom takes an object out together with what it
    // holds.
    ReleaseText(*FindContents(document), *inset);
    DeleteFrom(document, id);
    MarkModified(document);
    return 0;
}

Value GetFirst(const Target& target) {
    return IdOrNone(FirstOfTypes(*target.object->contents, insetTypes));
}
Value GetNext(const Target& target) {
    return IdOrNone(NextOfTypes(*FindContents(target.document), insetTypes, *target.object));
}

// ---- Locks ----

int32_t locksOff = 0;

// Both places must be in the container of the inset, or their order means nothing. For an inset
// from 5 to 12, a mere place is inside from 6 to 11, both included, while 5 and 12 are free. A
// range from 8 to 20 touches a part; one from 5 to 12 or wider takes the inset as a whole, and one
// from 12 on leaves it alone, so neither is held back.
bool TouchesPartOf(const Anchored& inset, Place begin, Place end) {
    const Inside text(inset);
    if (begin.holder == end.holder && begin.offset == end.offset)
        return IsInOrder(text.begin, begin) && IsInOrder(end, text.end);
    const bool isWhole = IsInOrder(begin, {text.begin.holder, text.begin.offset - 1}) &&
                         IsInOrder({text.end.holder, text.end.offset + 1}, end);
    return !isWhole && !IsInOrder(end, text.begin) && !IsInOrder(text.end, begin);
}

bool IsLocked(const Contents& contents, Place begin, Place end) {
    if (begin.holder->Type() != ObjectType::Pgf) return false;
    const TextObject* container = static_cast<const Paragraph*>(begin.holder)->container;
    // Goes through the insets of the whole document, whatever their container; the test for the
    // container comes before the places are compared.
    for (const Object* one = FirstOfTypes(contents, insetTypes); one;
         one = NextOfTypes(contents, insetTypes, *one)) {
        const auto& inset = static_cast<const Anchored&>(*one);
        if (inset.Int(TiLocked) && ContainerOf(inset) == container &&
            TouchesPartOf(inset, begin, end))
            return true;
    }
    return false;
}

// Or what holds the text around it: a table, a footnote, a frame.
bool IsLocked(const Contents& contents, const Anchored* object) {
    // Each step tests the range of an anchor in the text where it stands, then goes on to what
    // holds that text. So a cell's text is locked when its table, or a footnote around that table,
    // stands in a locked inset. Null gives false.
    for (; object; object = AnchorAround(contents, *object->begin)) {
        const HostTextRange range = RangeOf(*object);
        if (IsLocked(contents, {object->begin, range.begin.offset},
                     {object->end, range.end.offset}))
            return true;
    }
    return false;
}

// Only a quick way out for documents without insets; whether one of them is locked is left to
// IsLocked.
bool HasLocks(const Contents& contents) {
    return !locksOff && FirstOfTypes(contents, insetTypes);
}

// Asks IsLocked directly, so the property keeps its value while a LocksOff is there.
Value GetTableIsLocked(const Target& target) {
    return Value::Integer(
        IsLocked(*FindContents(target.document), static_cast<const Anchored*>(target.object)));
}

}  // namespace

int32_t CheckLock(const Contents& contents, Place begin, Place end) {
    // Looking around `begin` is enough, as both places stand in the same text.
    const bool isLocked =
        HasLocks(contents) && (IsLocked(contents, begin, end) ||
                               IsLocked(contents, AnchorAround(contents, *begin.holder)));
    return isLocked ? Fail(HostErrors::ReadOnly) : 0;
}

int32_t CheckLock(const Contents& contents, const Object& object) {
    if (!HasLocks(contents)) return 0;
    // A paragraph or text line counts with all of its text; an empty one is tested as a mere
    // place.
    if (TextHolder* text = FindTextHolder(contents, object.id))
        return CheckLock(contents, {text, 0}, {text, text->runs.Length()});
    const Anchored* anchored = AnchorAround(contents, object);
    if (!IsLocked(contents, anchored)) return 0;
    // The nearest anchor chooses the error, even if it is something further out that stands in the
    // locked inset. It can't be null here, since IsLocked is false for null.
    return Fail(anchored->Type() == ObjectType::Tbl      ? HostErrors::TableInLockedTi
                : anchored->Type() == ObjectType::AFrame ? HostErrors::GraphicInLockedTi
                                                         : HostErrors::ReadOnly);
}

LocksOff::LocksOff() {
    ++locksOff;
}
LocksOff::~LocksOff() {
    --locksOff;
}

void AddTextInsetRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Tbl, TblInLockedTi, GetTableIsLocked);
    rules.Derive(ObjectType::Doc, FirstTiInDoc, GetFirst);
    for (HostObjectType type : insetTypes) rules.Derive(type, NextTiInDoc, GetNext);
}

void ServeTextInsets(HostCallTable& calls) {
    calls.DeleteTextInsetContents = DeleteTextInsetContents;
    calls.ConvertTextInsetToText = ConvertTextInsetToText;
}

}  // namespace framemaker
