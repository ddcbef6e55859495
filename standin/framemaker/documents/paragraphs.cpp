// What clients read of paragraphs and of the objects that hold them.
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The cast is unchecked: getters entered for other types, too, must test the type first.
const Paragraph& PgfOf(const Target& target) {
    return static_cast<const Paragraph&>(*target.object);
}
// Holds for the types that FirstPgf and LastPgf are entered for below: cells, footnotes and
// tables.
const TextObject& ContainerOf(const Target& target) {
    return static_cast<const TextObject&>(*target.object);
}

Value GetNextInFlow(const Target& target) {
    return IdOrNone(PgfOf(target).next);
}
Value GetPreviousInFlow(const Target& target) {
    return IdOrNone(PgfOf(target).previous);
}

// Text lines stand in no text object.
Value GetTextFrame(const Target& target) {
    // The getter is entered for more types than paragraphs, and those objects have no `container`
    // to follow.
    if (target.object->Type() != ObjectType::Pgf) return Value::Id(0);
    return Value::Id(TextFrameOf(*FindContents(target.document), *PgfOf(target).container));
}

Value GetTextObject(const Target& target) {
    if (target.object->Type() != ObjectType::Pgf) return Value::Id(0);
    return Value::Id(HolderAsSeen(*FindContents(target.document), *PgfOf(target).container));
}

Value GetFirstPgf(const Target& target) {
    return IdOrNone(ContainerOf(target).first);
}
Value GetLastPgf(const Target& target) {
    return IdOrNone(ContainerOf(target).last);
}

Value CountTabs(const Target& target) {
    // An object without the property has no tabs and gives 0.
    const Value* tabs = target.object->Find(Tabs);
    return Value::Integer(tabs ? static_cast<int32_t>(tabs->Record().tabs.count) : 0);
}

}  // namespace

// A flow is not shown to clients as the holder of its text: they get the first column in its first
// text frame instead, or 0 if it has no frame. Other containers, such as cells, stand for
// themselves.
HostId HolderAsSeen(const Contents& contents, const TextObject& container) {
    if (container.Type() != ObjectType::Flow) return container.id;
    const Object* frame = contents.Find(container.Id(FirstTextFrameInFlow));
    return frame ? frame->Id(FirstSubCol) : 0;
}

void AddParagraphRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Pgf, NextPgfInFlow, GetNextInFlow);
    rules.Derive(ObjectType::Pgf, PrevPgfInFlow, GetPreviousInFlow);
    // The same two getters serve all these types, which is why they check for a paragraph
    // themselves.
    for (HostObjectType type :
         std::initializer_list<HostObjectType>{ObjectType::Pgf, TextLocationProperties}) {
        rules.Derive(type, InTextFrame, GetTextFrame);
        rules.Derive(type, InTextObj, GetTextObject);
    }
    for (HostObjectType type : {ObjectType::Cell, ObjectType::Fn, ObjectType::Tbl}) {
        rules.Derive(type, FirstPgf, GetFirstPgf);
        rules.Derive(type, LastPgf, GetLastPgf);
    }
    // Paragraphs and their formats keep tabs under the same property, so one getter counts for
    // both.
    for (HostObjectType type : {ObjectType::Pgf, ObjectType::PgfFmt})
        rules.Derive(type, NumTabs, CountTabs);
}

}  // namespace framemaker
