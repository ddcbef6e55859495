// What clients read of the objects that stand in a text.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/xref_sources.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

const Anchored& AnchoredOf(const Target& target) {
    return static_cast<const Anchored&>(*target.object);
}

// An object that isn't in a text gives the empty location, as LocationOf answers {} when begin is
// null.
Value GetTextLocation(const Target& target) {
    HostTypedValue location{.type = DataType::TextLoc};
    location.location = LocationOf(AnchoredOf(target));
    return Value(location);
}

// The range takes in the object's own begin and end items, so its end lies one behind the end
// item.
Value GetTextRange(const Target& target) {
    HostTypedValue range{.type = DataType::TextRange};
    range.range = RangeOf(AnchoredOf(target));
    return Value(range);
}

// 0 for an object that isn't anchored or stands in a text line, since ContainerOf knows no
// container for either.
Value GetTextFrame(const Target& target) {
    const TextObject* container = ContainerOf(AnchoredOf(target));
    return Value::Id(container ? TextFrameOf(*FindContents(target.document), *container) : 0);
}

Value GetTextObject(const Target& target) {
    const TextObject* container = ContainerOf(AnchoredOf(target));
    return Value::Id(container ? HolderAsSeen(*FindContents(target.document), *container) : 0);
}

// AFrame is one of the types PutInIndex lists. For a type that isn't listed, NextAnchored would
// answer null whatever stands in the text.
Value GetNext(const Target& target) {
    return IdOrNone(NextAnchored(AnchoredOf(target)));
}
Value GetPrevious(const Target& target) {
    return IdOrNone(PreviousAnchored(AnchoredOf(target)));
}

// Footnotes count through their text.
Value GetNumber(const Target& target) {
    return Value::Integer(NumberOf(AnchoredOf(target)));
}
// Made from the same number as FnNum, so the two can't differ: footnote 3 gives "3", and one that
// isn't in an index gives "0".
Value GetNumberText(const Target& target) {
    return Value::String(std::to_string(GetNumber(target).Record().integer));
}

// The new type has to be a MarkerType of the same document. Anything else is refused before the
// marker is touched, so it keeps its old type.
int32_t SetMarkerType(const Target& target, const Value& value) {
    const Object* type = FindContents(target.document)->Find(value.Record().object);
    if (!type || type->Type() != ObjectType::MarkerType) return HostErrors::BadObjId;
    target.object->Set(MarkerTypeId, Value::Id(type->id));
    return 0;
}
int32_t SetMarkerText(const Target& target, const Value& value) {
    ChangeMarkerText(*FindContents(target.document), *target.object, value);
    return 0;
}
// Read from the marker's type at each call, never kept on the marker, so it follows when
// SetMarkerType puts in another type. Without a type it is 0.
Value GetOldNumber(const Target& target) {
    const Object* type = FindContents(target.document)->Find(target.object->Id(MarkerTypeId));
    return Value::Integer(type ? type->Int(OldTypeNum) : 0);
}

}  // namespace

void AddAnchorRules(PropertyRules& rules) {
    // The split follows the anchor items: these four types have one item for begin and end, so a
    // location says it all. Those of the next loop have a pair of items and need a range.
    // AnchoredOf casts without a check, so these rules may be derived for anchored types alone.
    for (HostObjectType type :
         {ObjectType::Marker, ObjectType::Fn, ObjectType::AFrame, ObjectType::Tbl})
        rules.Derive(type, TextLoc, GetTextLocation);
    for (HostObjectType type : {ObjectType::XRef, ObjectType::Var, ObjectType::Element,
                                ObjectType::TiFlow, ObjectType::TiText, ObjectType::TiTextTable,
                                ObjectType::TiApiClient, ObjectType::InlineComponent})
        rules.Derive(type, TextRange, GetTextRange);
    for (HostObjectType type : {ObjectType::Fn, ObjectType::AFrame}) {
        rules.Derive(type, InTextFrame, GetTextFrame);
        rules.Derive(type, InTextObj, GetTextObject);
    }
    rules.Derive(ObjectType::Fn, FnNum, GetNumber);
    rules.Derive(ObjectType::Fn, FnAnchorString, GetNumberText);
    rules.Derive(ObjectType::Marker, MarkerTypeId, nullptr, SetMarkerType);
    rules.Derive(ObjectType::Marker, MarkerText, nullptr, SetMarkerText);
    rules.Derive(ObjectType::Marker, OldTypeNum, GetOldNumber);
    rules.Derive(ObjectType::AFrame, NextAFrame, GetNext);
    rules.Derive(ObjectType::AFrame, PrevAFrame, GetPrevious);
}

}  // namespace framemaker
