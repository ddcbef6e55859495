/*
 * Keeps the drawn objects of a document in trees, where each one stands in the chain of its group
 * or, without a group, in that of its frame. Creation, changes of group and changes of order all
 * end in InsertInto, which sets the links and the frame together; an object that already has a
 * place is first removed from its old chain. The way up over the frames then tells the page or the
 * anchor that something belongs to. Detach undoes the links and lists the children that have to go
 * too.
 */
#include "standin/framemaker/layout/graphics.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/objects/tree.h"
#include "standin/framemaker/objects/type_chain.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Two sets of links, so that a group's members don't show up in the chain of its frame.
// SetNeighbour takes them as template arguments and tells them apart by address.
constexpr TreeLinks frameLinks = {.parent = FrameParent,
                                  .firstChild = FirstGraphicInFrame,
                                  .lastChild = LastGraphicInFrame,
                                  .next = NextGraphicInFrame,
                                  .previous = PrevGraphicInFrame};
constexpr TreeLinks groupLinks = {.parent = GroupParent,
                                  .firstChild = FirstGraphicInGroup,
                                  .lastChild = LastGraphicInGroup,
                                  .next = NextGraphicInGroup,
                                  .previous = PrevGraphicInGroup};

// What can stand in a frame, and anchored frames.
constexpr HostObjectType graphicTypes[] = {
    ObjectType::UFrame,  ObjectType::Group,     ObjectType::Arc,       ObjectType::Rectangle,
    ObjectType::Ellipse, ObjectType::RoundRect, ObjectType::Polyline,  ObjectType::Polygon,
    ObjectType::Line,    ObjectType::TextLine,  ObjectType::TextFrame, ObjectType::Inset,
    ObjectType::Math,    ObjectType::MathML,    ObjectType::AFrame};

bool IsFrame(const Object& object) {
    return object.Type() == ObjectType::UFrame || object.Type() == ObjectType::AFrame;
}
bool IsGroup(const Object& object) {
    return object.Type() == ObjectType::Group;
}

// Whatever isn't a group is treated as a frame, so check the type before passing another kind of
// object.
Tree ChildrenOf(Contents& contents, Object& parent) {
    return {contents, parent, IsGroup(parent) ? groupLinks : frameLinks};
}

// Its group or, without one, its frame; null for the uppermost frames.
Object* ParentOf(const Contents& contents, const Object& graphic) {
    HostId group = graphic.Id(GroupParent);
    return contents.Find(group ? group : graphic.Id(FrameParent));
}

// Follows the frames alone and needn't look at groups, since members carry the frame of their
// group. An object without a frame is returned itself, so the result may be something other than a
// frame, such as a table.
const Object& UppermostFrame(const Contents& contents, const Object& graphic) {
    const Object* frame = &graphic;
    while (const Object* outer = contents.Find(frame->Id(FrameParent))) frame = outer;
    return *frame;
}

// Puts the graphic behind previous in the chain, or first for 0. The links of a group don't
// include the frame, so it is set here; otherwise members of a group would lose their way up to
// the page.
void InsertInto(Contents& contents, Object& parent, HostId previous, Object& graphic) {
    ChildrenOf(contents, parent).Insert(parent.id, previous, graphic.id);
    HostId frame = IsGroup(parent) ? parent.Id(FrameParent) : parent.id;
    graphic.Set(FrameParent, Value::Id(frame));
}

// Takes the graphic out of its chain and lists its direct children. A child that is a frame or
// group lists its own ones when it is detached in turn.
void LeaveParent(HostId document, Object& graphic, std::vector<HostId>& doomed) {
    Contents& contents = *FindContents(document);
    if (Object* parent = ParentOf(contents, graphic))
        ChildrenOf(contents, *parent).Remove(graphic.id);
    // Other types have no children, and ChildrenOf would take them for frames.
    if (!IsFrame(graphic) && !IsGroup(graphic)) return;
    Tree children = ChildrenOf(contents, graphic);
    for (HostId child = children.First(graphic.id); child; child = children.Next(child))
        doomed.push_back(child);
}

HostId NewGraphicObject(HostId document, HostObjectType type, HostId parentId) {
    Contents* contents = FindContents(document);
    Object* parent = contents ? FindObject(document, parentId) : nullptr;
    if (!parent) return 0;
    // Anchored frames are in the list for the chains over the document, but they need a place in a
    // text, which this call doesn't get.
    if (std::ranges::count(graphicTypes, type) == 0 || type == ObjectType::AFrame)
        return Fail(HostErrors::BadNew), 0;
    // The comma drops the error number from Fail, so that the caller gets 0 and not a number that
    // looks like an id.
    if (!IsFrame(*parent) && !IsGroup(*parent)) return Fail(HostErrors::NotFrame), 0;
    Object& made = AddGraphic(*contents, type, *parent);
    if (type == ObjectType::TextFrame) AddFlow(*contents, made);
    MarkModified(document);
    return made.id;
}

// ---- Groups: an object joins one of its own frame, or leaves it with 0 ----

int32_t SetGroup(const Target& target, const Value& value) {
    Contents& contents = *FindContents(target.document);
    Object& graphic = *target.object;
    Object* old = ParentOf(contents, graphic);
    HostId wanted = value.Record().object;
    // Without this, setting the same group again would move the object in front of all other
    // members. It also makes sure that for 0 the old parent is a group and not a frame.
    if (wanted == graphic.Id(GroupParent)) return 0;
    if (!old) return HostErrors::PageFrame;
    Object* group = contents.Find(wanted);
    // A group to join must have the same frame as the object. IsWithin keeps a group from joining
    // itself or one of its own members, which would make a ring that no frame leads to.
    if (!wanted) {
        // Where the group stands, which may be in a group itself.
        group = ParentOf(contents, *old);
    } else if (!group || !IsGroup(*group) || group->Id(FrameParent) != graphic.Id(FrameParent) ||
               ChildrenOf(contents, *group).IsWithin(wanted, graphic.id)) {
        return HostErrors::BadNewGroup;
    }
    // The chains are first touched here, after all checks, so a refused change leaves them whole.
    ChildrenOf(contents, *old).Remove(graphic.id);
    // A joining object is drawn in front of the other members. A leaving one comes right after its
    // old group: out of B in the chain A, B, C it makes A, B, object, C.
    HostId previous = wanted ? ChildrenOf(contents, *group).Last(group->id) : old->id;
    InsertInto(contents, *group, previous, graphic);
    return 0;
}

// ---- The order in which the objects of a frame or group are drawn ----

// Behind the next one or in front of the previous one. 0 makes it the last or the first of all.
template <const TreeLinks& links, bool isNext>
int32_t SetNeighbour(const Target& target, const Value& value) {
    Contents& contents = *FindContents(target.document);
    Object& graphic = *target.object;
    Object* parent = ParentOf(contents, graphic);
    // Frame links can be set for objects directly in a frame, and group links for members of a
    // group. The comparison refuses the chain that the object doesn't stand in.
    if (!parent || IsGroup(*parent) != (&links == &groupLinks)) return HostErrors::BadOperation;
    const HostId id = value.Record().object;
    const Object* neighbour = contents.Find(id);
    // A neighbour from another parent would tie two chains together, and the object can't be its
    // own neighbour. 0 passes, as it stands for an end of the chain.
    if (id && (!neighbour || neighbour == &graphic || ParentOf(contents, *neighbour) != parent))
        return HostErrors::BadObjId;
    Tree siblings = ChildrenOf(contents, *parent);
    // Must come before the neighbour's link is read. In A, B, C, setting C as the next of B would
    // otherwise find B itself in front of C; with B gone it finds A, and B goes back between them.
    siblings.Remove(graphic.id);
    // InsertInto wants the object to stand behind: that is the given one for a new previous, and
    // the one before it for a new next.
    const HostId previous = !isNext     ? id
                            : neighbour ? neighbour->Id(links.previous)
                                        : siblings.Last(parent->id);
    InsertInto(contents, *parent, previous, graphic);
    return 0;
}

// ---- Chains over the whole document ----

Object* FirstInDocument(const Contents& contents) {
    return FirstOfTypes(contents, graphicTypes);
}
Object* NextInDocument(const Contents& contents, const Object& graphic) {
    return NextOfTypes(contents, graphicTypes, graphic);
}

// The given graphic itself is tested first. GetNextSelected therefore passes the one after its
// object; passing the object would return a selected one again and again.
Value FirstSelected(const Contents& contents, Object* graphic) {
    while (graphic && !graphic->Int(GraphicIsSelected))
        graphic = NextInDocument(contents, *graphic);
    return IdOrNone(graphic);
}

// The target is the document object here, which leads to the contents itself; the getters for
// graphics look them up by document.
Value GetFirstInDocument(const Target& target) {
    return IdOrNone(FirstInDocument(*target.object->contents));
}
Value GetNextInDocument(const Target& target) {
    return IdOrNone(NextInDocument(*FindContents(target.document), *target.object));
}
Value GetFirstSelected(const Target& target) {
    const Contents& contents = *target.object->contents;
    return FirstSelected(contents, FirstInDocument(contents));
}
Value GetNextSelected(const Target& target) {
    const Contents& contents = *FindContents(target.document);
    return FirstSelected(contents, NextInDocument(contents, *target.object));
}

// The columns of a text frame stand where it does.
Value GetFrameOfColumn(const Target& target) {
    const Object* textFrame =
        FindContents(target.document)->Find(target.object->Id(ParentTextFrame));
    return Value::Id(textFrame->Id(FrameParent));
}

Value CountPoints(const Target& target) {
    const Value* points = target.object->Find(Points);
    return Value::Integer(points ? static_cast<int32_t>(points->Record().points.count) : 0);
}

}  // namespace

// A text frame stands in a flow as well as in the drawing tree and has to leave both.
void Graphic::Detach(HostId document, std::vector<HostId>& doomed) {
    LeaveParent(document, *this, doomed);
    if (Type() == ObjectType::TextFrame) LeaveFlow(*FindContents(document), *this, doomed);
}
// The base class takes care of the text, and LeaveParent of the place in the drawing. Leaving out
// either would keep links to an object that is gone.
void TextLine::Detach(HostId document, std::vector<HostId>& doomed) {
    TextHolder::Detach(document, doomed);
    LeaveParent(document, *this, doomed);
}
// An anchored frame is the top of its own tree, so LeaveParent has no chain to take it from, but
// it lists what is drawn inside.
void AnchoredFrame::Detach(HostId document, std::vector<HostId>& doomed) {
    Anchored::Detach(document, doomed);
    LeaveParent(document, *this, doomed);
}
// Gets no parent and so ends the way up. PageOfGraphic and PageOfText read the page from here.
Object& AddPageFrame(Contents& contents, HostId page) {
    Object& frame = contents.Make<Graphic>(ObjectType::UFrame);
    frame.Set(PageFramePage, Value::Id(page));
    return frame;
}

// Needs a frame or group as the parent and doesn't check it; NewGraphicObject does so before it
// calls this.
Object& AddGraphic(Contents& contents, HostObjectType type, Object& parent) {
    Object& made = contents.Add(MakeObject(contents.NextId(type)));
    InsertInto(contents, parent, ChildrenOf(contents, parent).Last(parent.id), made);
    return made;
}

HostId PageOfGraphic(const Contents& contents, const Object& graphic) {
    return UppermostFrame(contents, graphic).Id(PageFramePage);
}

// Turns the object step by step into one from which the frames can be climbed. The paragraph comes
// first, since its container may be a cell or a flow: a paragraph in a cell becomes the cell, then
// its table, which has no frame around it and is the answer itself.
const Anchored* AnchorAround(const Contents& contents, const Object& object) {
    const Object* part = &object;
    if (part->Type() == ObjectType::Pgf) part = static_cast<const Paragraph*>(part)->container;
    if (part->Type() == ObjectType::Cell || part->Type() == ObjectType::Row ||
        part->Type() == ObjectType::Column)
        part = &TableOf(contents, *part);
    // A flow has no place of its own, so its first text frame stands for it; a flow without one
    // gives null.
    if (part->Type() == ObjectType::Flow) part = contents.Find(part->Id(FirstTextFrameInFlow));
    // The cast fails for the frame of a page, and this is how things on a page come out as null.
    const auto* anchored =
        part ? dynamic_cast<const Anchored*>(&UppermostFrame(contents, *part)) : nullptr;
    // Something of an anchored type that isn't in a text has no begin and doesn't count.
    return anchored && anchored->begin ? anchored : nullptr;
}

// Each round goes out by one anchor. For a paragraph in a text frame inside of an anchored frame,
// the first round ends at that frame and goes on with the text where it begins; the second one
// climbs from there to the frame of the page.
HostId PageOfText(const Contents& contents, const TextHolder& text) {
    const TextHolder* holder = &text;
    while (holder) {
        const Object* graphic = holder;
        if (holder->Type() == ObjectType::Pgf)
            graphic = contents.Find(
                TextFrameOf(contents, *static_cast<const Paragraph*>(holder)->container));
        // Text that no text frame shows stands on no page.
        if (!graphic) return 0;
        const Object& frame = UppermostFrame(contents, *graphic);
        if (frame.Type() != ObjectType::AFrame) return frame.Id(PageFramePage);
        holder = static_cast<const Anchored&>(frame).begin;
    }
    return 0;
}

void AddGraphicRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Doc, FirstGraphicInDoc, GetFirstInDocument);
    rules.Derive(ObjectType::Doc, FirstSelectedGraphicInDoc, GetFirstSelected);
    for (HostObjectType type : graphicTypes) {
        rules.Derive(type, NextGraphicInDoc, GetNextInDocument);
        rules.Derive(type, NextSelectedGraphicInDoc, GetNextSelected);
        // InsertInto sets the frame together with the links. Set on its own, it would no longer
        // match the chain that the object stands in.
        rules.Protect(type, FrameParent);
        rules.KeepsFile(type, GraphicIsSelected);
        // The rules below are for objects with a parent, and an anchored frame has neither a group
        // nor neighbours.
        if (type == ObjectType::AFrame) continue;
        // These have no getter, as the tree stores the links. Setting one needs code, because the
        // other objects in the chain have to change along with it.
        rules.Derive(type, GroupParent, nullptr, SetGroup);
        rules.Derive(type, NextGraphicInFrame, nullptr, SetNeighbour<frameLinks, true>);
        rules.Derive(type, PrevGraphicInFrame, nullptr, SetNeighbour<frameLinks, false>);
        rules.Derive(type, NextGraphicInGroup, nullptr, SetNeighbour<groupLinks, true>);
        rules.Derive(type, PrevGraphicInGroup, nullptr, SetNeighbour<groupLinks, false>);
    }
    for (HostObjectType type : {ObjectType::Polyline, ObjectType::Polygon, ObjectType::Line})
        rules.Derive(type, NumPoints, CountPoints);
    rules.Protect(ObjectType::UFrame, PageFramePage);
    rules.Derive(ObjectType::SubCol, FrameParent, GetFrameOfColumn);
}

void ServeGraphics(HostCallTable& calls) {
    calls.NewGraphicObject = NewGraphicObject;
}

}  // namespace framemaker
