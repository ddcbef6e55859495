/*
 * Keeps tracked changes as conditions on the text: one condition marks what was added, another
 * what was deleted but still stands there. Editing calls ask whether tracking is on and then mark
 * the text through TrackAdded or TrackDeleted, which make the conditions when they are first
 * needed. Accepting or rejecting everything is the same step with the two conditions swapped: the
 * text under one goes, and the other is taken off the text that stays. No state is held here;
 * everything is in the document, and the conditions are found by name each time.
 */
#include "standin/framemaker/documents/tracked_changes.h"

#include <algorithm>

#include "hostkit/calls.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr const char* added = AddedTextCondition;
constexpr const char* deleted = DeletedTextCondition;

HostId FindCondition(const Contents& contents, const char* name) {
    const Object* condition = contents.FindNamed(ObjectType::CondFmt, name);
    return condition ? condition->id : 0;
}

// One that the document already has under this name is used again, so there is no second one
// beside it.
HostId MakeCondition(Contents& contents, const char* name) {
    if (const HostId known = FindCondition(contents, name)) return known;
    Object& condition = contents.Make(ObjectType::CondFmt);
    condition.Set(Name, Value::String(name));
    condition.Set(CondFmtIsShown, Value::Integer(1));
    return condition.id;
}

auto RunsUnder(HostId condition) {
    return [=](const Run& run) { return IsUnder(run.properties, condition); };
}

// Whatever other conditions it is under.
void DeleteTextUnder(Contents& contents, HostId condition) {
    // Collected over the whole walk and deleted at the end, since the walk needs each object still
    // there to find the next one.
    std::vector<HostId> doomed;
    for (HostObjectType type : {ObjectType::Pgf, ObjectType::TextLine})
        for (Object* object = contents.First(type); object; object = contents.Next(object->id)) {
            auto& holder = static_cast<TextHolder&>(*object);
            CutRuns(contents, holder, 0, holder.runs.Length(), RunsUnder(condition), doomed);
        }
    DeleteFrom(contents.file.id, std::move(doomed));
}

// The text under one condition goes, that under the other one becomes text like all.
int32_t Settle(HostId document, const char* going, const char* staying) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    int32_t error = 0;
    if (const HostId condition = FindCondition(*contents, going)) {
        // Comes before the condition is deleted, because the text is found by it.
        DeleteTextUnder(*contents, condition);
        error = Services().DeleteConditionTag(document, condition, DeleteConditionalText);
    }
    const HostId condition = FindCondition(*contents, staying);
    if (condition && !error)
        error = Services().DeleteConditionTag(document, condition, MakeUnconditional);
    return error;
}

int32_t AcceptAllChanges(HostId document) {
    return Settle(document, deleted, added);
}
int32_t RejectAllChanges(HostId document) {
    return Settle(document, added, deleted);
}

int32_t ClearChangeBars(HostId document) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    auto clear = [](PropertyBag& properties) {
        // Only where the property is present already, so that no other text gets one of its own.
        if (properties.Find(ChangeBar)) properties.Set(ChangeBar, Value::Integer(0));
    };
    for (HostObjectType type : {ObjectType::Pgf, ObjectType::TextLine})
        for (Object* object = contents->First(type); object; object = contents->Next(object->id)) {
            auto& holder = static_cast<TextHolder&>(*object);
            clear(holder.properties);
            // The runs are gone through for a change only if one of them has the property.
            const bool hasBars = std::ranges::any_of(holder.runs.All(), [](const Run& run) {
                return run.properties.Find(ChangeBar) != nullptr;
            });
            if (hasBars) holder.runs.ChangeProperties(0, holder.runs.Length(), clear);
        }
    MarkModified(document);
    return 0;
}

}  // namespace

bool TracksChanges(const Contents& contents) {
    return contents.file.Int(TrackChangesOn) != 0;
}

PropertyBag LookOfNewText(const Contents& contents, Place place) {
    const auto [holder, offset] = place;
    // The look of the character before the place, so at offset 5 that of character 4; at the start
    // of the text it is that of the first one.
    PropertyBag look = holder->runs.PropertiesAt(std::max(offset - 1, 0));
    if (ConditionsOf(look).empty()) return look;
    // Text added next to deleted text isn't deleted itself.
    SetCondition(look, FindCondition(contents, deleted), false);
    const HostId addition = FindCondition(contents, added);
    // In the midst of an addition it is a part of that.
    const bool isWithin = offset > 0 && offset < holder->runs.Length() &&
                          IsUnder(holder->runs.PropertiesAt(offset), addition);
    if (!isWithin && !TracksChanges(contents)) SetCondition(look, addition, false);
    return look;
}

// Carries the marks of `before` over to `look`; it sets conditions but takes none off.
void KeepTracked(const Contents& contents, const PropertyBag& before, PropertyBag& look) {
    for (const char* name : {added, deleted})
        if (const HostId condition = FindCondition(contents, name); IsUnder(before, condition))
            SetCondition(look, condition, true);
}

bool IsDeletedText(const Contents& contents, const PropertyBag& properties) {
    return std::ranges::any_of(ConditionsOf(properties), [&](HostId id) {
        const Object* condition = contents.Find(id);
        // An id that leads to no condition counts as not deleted.
        return condition && condition->Text(Name) == deleted;
    });
}

void TrackAdded(Contents& contents, Place begin, Place end) {
    SetCondition(begin, end, MakeCondition(contents, added), true);
}

// Text that was itself a tracked addition is really cut, the rest stays under the condition for
// deleted text. For a range from 2 to 8 with an addition from 4 to 6, two characters go and four
// stay marked. Paragraphs aren't joined, and the caller has to delete the doomed.
void TrackDeleted(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed) {
    const HostId own = MakeCondition(contents, added);
    const HostId condition = MakeCondition(contents, deleted);
    TextHolder* holder = begin.holder;
    while (holder) {
        const bool isLast = holder == end.holder;
        const int32_t from = holder == begin.holder ? begin.offset : 0;
        const int32_t to = isLast ? end.offset : holder->runs.Length();
        // Marked before the cut, since cutting shortens the text and `to` would then lie too far
        // on.
        SetCondition({holder, from}, {holder, to}, condition, true);
        CutRuns(contents, *holder, from, to, RunsUnder(own), doomed);
        // Only paragraphs get here with more to follow; a text line is the last one at once.
        holder = isLast ? nullptr : static_cast<Paragraph*>(holder)->next;
    }
}

void ServeTrackedChanges(HostCallTable& calls) {
    calls.AcceptAllChanges = AcceptAllChanges;
    calls.RejectAllChanges = RejectAllChanges;
    calls.ClearChangeBars = ClearChangeBars;
}

}  // namespace framemaker
