/*
 * Copies objects, runs and looks between documents in two rounds. Add makes an empty copy of an
 * object and, through AddParts, of what belongs to it, and notes old and new id in copies_.
 * FillAdded then sets the properties and links the paragraphs, and puts the runs in last. Since
 * copies_ knows the new ids by then, Translate can lead references to them. The map lasts as long
 * as the Copier, so an object asked for twice, or whose ends stand in different paragraphs, has
 * one copy.
 */
#include "standin/framemaker/documents/copies.h"

#include <algorithm>
#include <utility>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/format_rules.h"
#include "standin/framemaker/layout/insets.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The chains of what belongs to an object. Paragraphs and anchored objects have links of their own.
struct Parts {
    HostObjectType type;
    HostProperty first;
    HostProperty next;
};
constexpr Parts parts[] = {
    {ObjectType::Tbl, FirstRowInTbl, NextRowInTbl},
    {ObjectType::Tbl, FirstColumnInTbl, NextColumnInTbl},
    {ObjectType::Row, FirstCellInRow, NextCellInRow},
    {ObjectType::UFrame, FirstGraphicInFrame, NextGraphicInFrame},
    {ObjectType::AFrame, FirstGraphicInFrame, NextGraphicInFrame},
    {ObjectType::Group, FirstGraphicInGroup, NextGraphicInGroup},
    {ObjectType::TextFrame, FirstSubCol, NextSubCol},
};

// References to objects of these types survive the copying, by name. Others become 0 unless their
// object was copied.
constexpr HostObjectType catalogueTypes[] = {
    ObjectType::XRefFmt,    ObjectType::VarFmt,      ObjectType::PgfFmt,
    ObjectType::CharFmt,    ObjectType::CondFmt,     ObjectType::Color,
    ObjectType::TblFmt,     ObjectType::RulingFmt,   ObjectType::ElementDef,
    ObjectType::MarkerType, ObjectType::GraphicsFmt, ObjectType::CombinedFontDefn};

// Its flow, when the frame is the one that shows the text.
HostId FlowShownIn(const Object& object) {
    bool shows = object.Type() == ObjectType::TextFrame && !object.Id(PrevTextFrameInFlow);
    return shows ? object.Id(Flow) : 0;
}

}  // namespace

std::vector<Run> Copier::CopyRuns(std::vector<Run> runs) {
    for (const Run& run : runs)
        if (run.item) Add(run.object);
    FillAdded();
    return Translate(std::move(runs));
}

void Copier::CopyText(const TextObject& from, TextObject& to) {
    Paragraph* copy = to.first;
    for (Paragraph* paragraph = from.first; paragraph; paragraph = paragraph->next) {
        // The empty paragraph of the target takes the first text, and the rest are added behind
        // it, so that none is left over.
        if (paragraph != from.first) copy = &AddParagraph(to_, to, copy);
        copy->properties = Translate(paragraph->properties);
        InsertRuns(to_, {copy, 0}, CopyRuns(paragraph->runs.Copy()));
    }
    // The uppermost element may stand for the cell.
    if (from.Type() == ObjectType::Cell && to.Type() == ObjectType::Cell)
        to.Set(Element, Value::Id(from.Id(Element) ? to.Id(HighestLevelElement) : 0));
}

Object& Copier::CopyObject(const Object& object) {
    Add(object.id);
    FillAdded();
    return *to_.Find(copies_[object.id]);
}

// Works on the settable properties that the target's type knows. Those that the source lacks are
// reset to the empty value of their type, and the others are translated.
void Copier::CopyLook(const Object& from, Object& to) {
    // Set changes the bag of the target, so the walk goes over a copy.
    const PropertyBag before = to.properties;
    for (const PropertyBag::Entry& entry : before.Entries()) {
        const Property* property = FindProperty(to.Type(), entry.property);
        if (property && !property->readOnly && !from.Find(entry.property))
            to.Set(entry.property, EmptyValue(property->type));
    }
    for (const PropertyBag::Entry& entry : from.properties.Entries()) {
        const Property* property = FindProperty(to.Type(), entry.property);
        if (property && !property->readOnly)
            to.Set(entry.property, Translate(entry.property, entry.value));
    }
}

void Copier::CopyRowLook(const Object& from, Object& to) {
    CopyLook(from, to);
    const Object* element = from_.Find(from.Id(PropertyCode::Element));
    if (!element) return;
    Object& copy = CopyObject(*element);
    // Row and element name each other, so both links are set to the new pair.
    copy.Set(PropertyCode::Object, Value::Id(to.id));
    to.Set(PropertyCode::Element, Value::Id(copy.id));
}

// With first 2, count 2 and firstThere 0, columns 2 and 3 lend their look and width to columns 0
// and 1. Both tables must reach that far. The widths are one list on the table, so they are
// gathered in the loop and set once.
void Copier::CopyColumnLooks(const Object& from, int32_t first, int32_t count, Object& to,
                             int32_t firstThere) {
    const std::vector<HostMetric> widths = WidthsOf(from);
    std::vector<HostMetric> widthsThere = WidthsOf(to);
    for (int32_t i = 0; i < count; ++i) {
        CopyLook(*ColumnAt(from_, from, first + i), *ColumnAt(to_, to, firstThere + i));
        widthsThere[firstThere + i] = widths[first + i];
    }
    to.Set(TblColWidths, Value::Metrics(widthsThere));
}

// ---- First all copies are made, so that references can lead to them ----

void Copier::Add(HostId id) {
    const Object* object = from_.Find(id);
    // Ids that lead to no object are passed over, as are those already copied. A copy is noted
    // before its parts are followed, so a path that leads back to it ends here.
    if (!object || copies_.contains(id)) return;
    copies_[id] = to_.Add(MakeObject(to_.NextId(object->Type()))).id;
    added_.push_back(id);
    AddParts(*object);
}

void Copier::AddParts(const Object& object) {
    for (const Parts& chain : parts) {
        if (chain.type != object.Type()) continue;
        for (HostId id = object.Id(chain.first); id; id = from_.Find(id)->Id(chain.next)) Add(id);
    }
    Add(FlowShownIn(object));
    if (object.Type() == ObjectType::Row) Add(object.Id(PropertyCode::Element));
    if (object.Type() == ObjectType::Tbl)
        for (HostProperty part : {TblHeaderElement, TblBodyElement, TblFooterElement})
            Add(object.Id(part));
    if (const TextObject* text = FindTextObject(from_, object.id))
        for (Paragraph* paragraph = text->first; paragraph; paragraph = paragraph->next)
            Add(paragraph->id);
    if (const TextHolder* holder = FindTextHolder(from_, object.id))
        for (const Run& run : holder->runs.All())
            if (run.item) Add(run.object);
}

void Copier::FillAdded() {
    // The list is taken over as a whole first, since filling may copy definitions, which are
    // handed this same copier and could add to it.
    std::vector<HostId> added = std::exchange(added_, {});
    for (HostId id : added) Fill(*from_.Find(id), *to_.Find(copies_[id]));
    // The runs wait until all paragraphs are linked into their texts, because InsertRuns enters
    // the anchored objects in the index and the element tree.
    for (HostId id : added)
        if (const TextHolder* holder = FindTextHolder(from_, id))
            InsertRuns(to_, {FindTextHolder(to_, copies_[id]), 0}, Translate(holder->runs.Copy()));
}

void Copier::Fill(const Object& object, Object& copy) {
    copy.properties = Translate(object.properties);
    copy.Set(GraphicIsSelected, Value::Integer(0));
    if (object.Type() == ObjectType::Inset)
        static_cast<Inset&>(copy).facets = static_cast<const Inset&>(object).facets;
    if (const TextObject* text = FindTextObject(from_, object.id)) {
        TextObject& container = *FindTextObject(to_, copy.id);
        for (Paragraph* paragraph = text->first; paragraph; paragraph = paragraph->next)
            Link(*FindParagraph(to_, copies_[paragraph->id]), container, container.last);
    }
    // The copies of text frames that were linked show texts of their own.
    if (object.Type() == ObjectType::TextFrame) {
        copy.Set(PrevTextFrameInFlow, Value::Id(0));
        copy.Set(NextTextFrameInFlow, Value::Id(0));
        // Of two linked frames the first brings the flow with all of its text; the second gets a
        // flow made for it.
        if (!FlowShownIn(object)) AddFlow(to_, copy);
    }
    // The links between frames are cut, so the first frame of a copied flow is also its last.
    if (HostId frame = copy.Id(FirstTextFrameInFlow))
        copy.Set(LastTextFrameInFlow, Value::Id(frame));
}

// ---- References ----

std::vector<Run> Copier::Translate(std::vector<Run> runs) {
    for (Run& run : runs) {
        run.properties = Translate(run.properties);
        if (run.item) run.object = copies_[run.object];
    }
    return runs;
}

PropertyBag Copier::Translate(const PropertyBag& properties) {
    PropertyBag copy = properties;  // shares the values until one is set
    // Values that are neither ids nor the list of conditions stay shared as they are.
    for (const PropertyBag::Entry& entry : properties.Entries())
        if (entry.value.Record().type == DataType::Id || entry.property == InCond)
            copy.Set(entry.property, Translate(entry.property, entry.value));
    return copy;
}

Value Copier::Translate(HostProperty property, const Value& value) {
    if (value.Record().type == DataType::Id) return Value::Id(Translate(value.Record().object));
    if (property != InCond) return value;
    HostTypedValue conditions = value.Copy();
    for (uint32_t i = 0; i < conditions.ints.count; ++i)
        conditions.ints.items[i] =
            static_cast<int32_t>(Translate(static_cast<HostId>(conditions.ints.items[i])));
    return Value(conditions);
}

// Tried in this order: a copy made already, an object of the same name in the other document, a
// new copy of the definition. The new id is noted before CopyDefinition runs, so that a definition
// which leads back to itself finds it instead of being copied again.
HostId Copier::Translate(HostId reference) {
    if (auto copy = copies_.find(reference); copy != copies_.end()) return copy->second;
    const Object* object = from_.Find(reference);
    if (!object || std::ranges::count(catalogueTypes, object->Type()) == 0) return 0;
    const Object* namesake = to_.FindNamed(object->Type(), object->Text(Name));
    if (namesake) return copies_[reference] = namesake->id;
    Object& copy = to_.Add(MakeObject(to_.NextId(object->Type())));
    copies_[reference] = copy.id;
    CopyDefinition(*this, from_, *object, to_, copy);
    return copy.id;
}

}  // namespace framemaker
