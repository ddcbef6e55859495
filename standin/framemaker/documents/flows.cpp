// Text frames with their columns, and the flows that they are linked to.

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// An object that is not found is passed over in silence. AddColumn and the unlinking code below
// rely on this when they pass the id of a neighbour without testing that it is still there.
void SetId(const Contents& contents, HostId object, HostProperty property, HostId value) {
    if (Object* found = contents.Find(object)) found->Set(property, Value::Id(value));
}

// ---- Columns: a text frame has at least one ----

void AddColumn(Contents& contents, Object& textFrame) {
    auto& column = contents.Make<TextFrameColumn>(ObjectType::SubCol);
    // The old end of the chain has to be read before LastSubCol is overwritten, because the new
    // column links back to it. In an empty frame it is 0, and the new column then becomes the
    // first and the last at once.
    HostId previous = textFrame.Id(LastSubCol);
    column.Set(ParentTextFrame, Value::Id(textFrame.id));
    column.Set(PrevSubCol, Value::Id(previous));
    SetId(contents, previous, NextSubCol, column.id);
    if (!previous) textFrame.Set(FirstSubCol, Value::Id(column.id));
    textFrame.Set(LastSubCol, Value::Id(column.id));
}

int32_t CountColumns(const Contents& contents, const Object& textFrame) {
    int32_t count = 0;
    // The chain ends at a zero NextSubCol. Each id before that must be found in the contents,
    // since the result of Find is used at once.
    for (HostId column = textFrame.Id(FirstSubCol); column;
         column = contents.Find(column)->Id(NextSubCol))
        ++count;
    return count;
}

Value GetNumColumns(const Target& target) {
    return Value::Integer(CountColumns(*FindContents(target.document), *target.object));
}

// Reaches the wanted number at the end of the chain, so the columns in front keep their ids. Going
// from 1 to 3 appends two columns; going from 3 to 1 deletes the last one twice. A number outside
// 1 to 10 is refused before anything has changed.
int32_t SetNumColumns(const Target& target, const Value& value) {
    constexpr int32_t mostColumns = 10;
    int32_t wanted = value.Record().integer;
    if (wanted < 1 || wanted > mostColumns) return HostErrors::OutOfRange;
    Contents& contents = *FindContents(target.document);
    int32_t count = CountColumns(contents, *target.object);
    for (; count < wanted; ++count) AddColumn(contents, *target.object);
    // LastSubCol is read anew on each pass. This works because TextFrameColumn::Detach moves it
    // back to the column before the deleted one.
    for (; count > wanted; --count) DeleteFrom(target.document, target.object->Id(LastSubCol));
    return 0;
}

// ---- What a text frame or column shows ----

template <bool first>
Value GetPgf(const Target& target) {
    // ShownText gives null for a frame or column at which no text begins, and then neither end has
    // a paragraph to answer.
    TextObject* text = ShownText(*FindContents(target.document), *target.object);
    return IdOrNone(text ? (first ? text->first : text->last) : nullptr);
}

// The template arguments choose the kind of anchored object and the end of the text from which it
// is sought, so that one function serves four properties.
template <HostObjectType type, bool first>
Value GetAnchored(const Target& target) {
    TextObject* text = ShownText(*FindContents(target.document), *target.object);
    if (!text) return Value::Id(0);
    return IdOrNone(first ? FirstAnchored(*text, type) : LastAnchored(*text, type));
}

// A flow that is gone is nobody's main flow.
Value GetMainFlow(const Target& target) {
    return IdOrNone(target.object->contents->Find(target.object->Id(MainFlowInDoc)));
}

// The id must be that of a flow and must be found in these contents. Otherwise the main flow stays
// as it was.
int32_t SetMainFlow(const Target& target, const Value& value) {
    HostId flow = value.Record().object;
    if (HostTypeOf(flow) != ObjectType::Flow || !target.object->contents->Find(flow))
        return HostErrors::BadObjId;
    target.object->Set(MainFlowInDoc, Value::Id(flow));
    return 0;
}

}  // namespace

// Closes the gap that the column leaves. With columns A, B and C, deleting B links A and C to each
// other; deleting C gives A no next column and makes A the last of the frame. When the only column
// goes, both ends of the frame become 0.
void TextFrameColumn::Detach(HostId document, std::vector<HostId>&) {
    const Contents& contents = *FindContents(document);
    HostId frame = Id(ParentTextFrame), previous = Id(PrevSubCol), next = Id(NextSubCol);
    previous ? SetId(contents, previous, NextSubCol, next)
             : SetId(contents, frame, FirstSubCol, next);
    next ? SetId(contents, next, PrevSubCol, previous)
         : SetId(contents, frame, LastSubCol, previous);
}

// Expects a frame that is in no flow: both ends of the new flow are set to it, but its own links
// to a previous and a next frame are left as they are. The flow starts with one paragraph, so
// callers can use its first paragraph at once.
TextFlow& AddFlow(Contents& contents, Object& textFrame) {
    auto& flow = contents.Make<TextFlow>(ObjectType::Flow);
    flow.Set(FirstTextFrameInFlow, Value::Id(textFrame.id));
    flow.Set(LastTextFrameInFlow, Value::Id(textFrame.id));
    textFrame.Set(Flow, Value::Id(flow.id));
    if (!textFrame.Id(FirstSubCol)) AddColumn(contents, textFrame);
    AddParagraph(contents, flow, nullptr);
    return flow;
}

// Puts the frame behind previousFrame, which must belong to the same flow, or at the start of the
// flow when it is null. Put behind A in a flow of A and C, the frame gets A as previous and C as
// next, and both of them are turned towards it.
void JoinFlow(Contents& contents, Object& textFrame, Object& flow, Object* previousFrame) {
    HostId previous = previousFrame ? previousFrame->id : 0;
    // Read before the links of the previous frame or of the flow are changed, or the rest of the
    // chain would be lost.
    HostId next = previous ? previousFrame->Id(NextTextFrameInFlow) : flow.Id(FirstTextFrameInFlow);
    textFrame.Set(Flow, Value::Id(flow.id));
    textFrame.Set(PrevTextFrameInFlow, Value::Id(previous));
    textFrame.Set(NextTextFrameInFlow, Value::Id(next));
    previous ? previousFrame->Set(NextTextFrameInFlow, Value::Id(textFrame.id))
             : flow.Set(FirstTextFrameInFlow, Value::Id(textFrame.id));
    next ? SetId(contents, next, PrevTextFrameInFlow, textFrame.id)
         : flow.Set(LastTextFrameInFlow, Value::Id(textFrame.id));
    if (!textFrame.Id(FirstSubCol)) AddColumn(contents, textFrame);
}

// Takes the frame out of the chain of its flow and adds its columns to the doomed. The flow is
// doomed too when this was its only frame, as it then has nowhere to be shown.
void LeaveFlow(Contents& contents, Object& textFrame, std::vector<HostId>& doomed) {
    for (HostId column = textFrame.Id(FirstSubCol); column;
         column = contents.Find(column)->Id(NextSubCol))
        doomed.push_back(column);
    HostId flow = textFrame.Id(Flow);
    HostId previous = textFrame.Id(PrevTextFrameInFlow), next = textFrame.Id(NextTextFrameInFlow);
    previous ? SetId(contents, previous, NextTextFrameInFlow, next)
             : SetId(contents, flow, FirstTextFrameInFlow, next);
    next ? SetId(contents, next, PrevTextFrameInFlow, previous)
         : SetId(contents, flow, LastTextFrameInFlow, previous);
    textFrame.Set(Flow, Value::Id(0));
    // A frame in no flow can have no neighbours either. The test of the flow keeps a zero id from
    // being added to the doomed.
    if (!previous && !next && flow) doomed.push_back(flow);
}

// The frames are only collected here and their links are not touched, so the walk can go on from
// each of them to the next.
void TextFlow::Detach(HostId document, std::vector<HostId>& doomed) {
    const Contents& contents = *FindContents(document);
    for (HostId frame = Id(FirstTextFrameInFlow); frame;
         frame = contents.Find(frame)->Id(NextTextFrameInFlow))
        doomed.push_back(frame);
    TextObject::Detach(document, doomed);
}

// The whole text of a flow counts as shown where it begins. If frames A and B of one flow have two
// columns each, A and its first column answer the flow; the second column of A, B and both columns
// of B answer null.
TextObject* ShownText(const Contents& contents, const Object& frameOrColumn) {
    const Object* frame = &frameOrColumn;
    if (frame->Type() == ObjectType::SubCol) {
        if (frame->Id(PrevSubCol)) return nullptr;
        frame = contents.Find(frame->Id(ParentTextFrame));
    }
    bool isFirst = frame && !frame->Id(PrevTextFrameInFlow);
    return isFirst ? FindTextObject(contents, frame->Id(Flow)) : nullptr;
}

// The first and last paragraphs, footnotes and anchored frames are worked out from the flow when
// they are asked for, so edits to the text need not update frames or columns. The two protected
// properties are links that belong to the chains and would contradict them if they were changed
// alone.
void AddFlowRules(PropertyRules& rules) {
    for (HostObjectType type : {ObjectType::TextFrame, ObjectType::SubCol}) {
        rules.Derive(type, FirstPgf, GetPgf<true>);
        rules.Derive(type, LastPgf, GetPgf<false>);
        rules.Derive(type, FirstFn, GetAnchored<ObjectType::Fn, true>);
        rules.Derive(type, LastFn, GetAnchored<ObjectType::Fn, false>);
        rules.Derive(type, FirstAFrame, GetAnchored<ObjectType::AFrame, true>);
        rules.Derive(type, LastAFrame, GetAnchored<ObjectType::AFrame, false>);
    }
    rules.Derive(ObjectType::TextFrame, NumColumns, GetNumColumns, SetNumColumns);
    rules.Protect(ObjectType::TextFrame, Flow);
    rules.Protect(ObjectType::SubCol, ParentTextFrame);
    rules.Derive(ObjectType::Doc, MainFlowInDoc, GetMainFlow, SetMainFlow);
}

}  // namespace framemaker
