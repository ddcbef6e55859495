#include "standin/framemaker/documents/whole_structure.h"

#include "host/symbols/numbers.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// What can have an element in a table: the table itself, its parts in their order, rows and cells.
enum Part { Whole, Title, Heading, Body, Footing };
struct Spot {
    const Object* object = nullptr;
    Part part = Whole;  // of a table
};

Part PartOf(const Object& row) {
    const int32_t type = row.Int(RowType);
    return type == HostConstant::ROWHEADING ? Heading
           : type == HostConstant::ROWBODY  ? Body
                                            : Footing;
}

HostId ElementAt(Spot spot) {
    if (spot.object->Type() == ObjectType::Cell)
        return spot.object->Int(CellIsStraddled) ? 0 : spot.object->Id(HighestLevelElement);
    if (spot.object->Type() == ObjectType::Row) return spot.object->Id(PropertyCode::Element);
    constexpr HostProperty elements[] = {PropertyCode::Element, HighestLevelElement,
                                         TblHeaderElement, TblBodyElement, TblFooterElement};
    return spot.object->Id(elements[spot.part]);
}

class TableWalk {
  public:
    TableWalk(const Contents& contents, Way way) : contents_(contents), isBack_(way == Way::Back) {}

    // The first element in it, however deep: not each row or part has one.
    HostId ElementWithin(Spot spot) const {
        for (Spot inner = Inner(spot); inner.object; inner = Beside(inner)) {
            if (HostId element = ElementAt(inner)) return element;
            if (HostId element = ElementWithin(inner)) return element;
        }
        return 0;
    }
    HostId ElementBeside(Spot spot) const {
        for (;;) {
            for (Spot next = Beside(spot); next.object; next = Beside(next)) {
                if (HostId element = ElementAt(next)) return element;
                if (HostId element = ElementWithin(next)) return element;
            }
            spot = Outer(spot);
            if (!spot.object || ElementAt(spot)) return 0;
        }
    }
    HostId ElementAround(Spot spot) const {
        do spot = Outer(spot);
        while (spot.object && !ElementAt(spot));
        return spot.object ? ElementAt(spot) : 0;
    }

  private:
    const Object* Follow(const Object& from, HostProperty link) const {
        return contents_.Find(from.Id(link));
    }

    Spot Outer(Spot spot) const {
        const HostObjectType type = spot.object->Type();
        if (type == ObjectType::Cell) return {Follow(*spot.object, CellRow)};
        if (type == ObjectType::Row) return {Follow(*spot.object, RowTbl), PartOf(*spot.object)};
        return spot.part == Whole ? Spot{} : Spot{spot.object};
    }
    Spot Beside(Spot spot) const {
        const HostObjectType type = spot.object->Type();
        if (type == ObjectType::Cell)
            return {Follow(*spot.object, isBack_ ? PrevCellInRow : NextCellInRow)};
        if (type == ObjectType::Row) {
            const Object* next = Follow(*spot.object, isBack_ ? PrevRowInTbl : NextRowInTbl);
            return {next && PartOf(*next) == PartOf(*spot.object) ? next : nullptr};
        }
        if (spot.part == Whole || spot.part == (isBack_ ? Title : Footing)) return {};
        return {spot.object, static_cast<Part>(spot.part + (isBack_ ? -1 : 1))};
    }
    Spot Inner(Spot spot) const {
        const HostObjectType type = spot.object->Type();
        if (type == ObjectType::Cell) return {};
        if (type == ObjectType::Row) {
            const Object* cell = Follow(*spot.object, FirstCellInRow);
            while (const Object* next = isBack_ && cell ? Follow(*cell, NextCellInRow) : nullptr)
                cell = next;
            return {cell};
        }
        if (spot.part == Whole) return {spot.object, isBack_ ? Footing : Title};
        const Object* row = Follow(*spot.object, isBack_ ? LastRowInTbl : FirstRowInTbl);
        while (row && PartOf(*row) != spot.part)
            row = Follow(*row, isBack_ ? PrevRowInTbl : NextRowInTbl);
        return {row};
    }

    const Contents& contents_;
    const bool isBack_;
};

// Where an element stands that has no parent in its text. No object: in no table.
Spot SpotOf(const Contents& contents, const Element& element) {
    if (element.root) {
        const HostObjectType type = element.root->Type();
        if (type == ObjectType::Tbl) return {element.root, Title};
        return {type == ObjectType::Cell ? element.root : nullptr};
    }
    const Object* object = contents.Find(element.Id(PropertyCode::Object));
    if (!object || object->Type() != ObjectType::Tbl) return {object};
    for (Part part : {Heading, Body, Footing})
        if (ElementAt({object, part}) == element.id) return {object, part};
    return {};
}

}  // namespace

Element* RepeatedInFootnote(const Contents& contents, const Element& element) {
    const Object* footnote = contents.Find(element.Id(PropertyCode::Object));
    if (!footnote || footnote->Type() != ObjectType::Fn) return nullptr;
    Element* uppermost = FindElement(contents, footnote->Id(HighestLevelElement));
    const bool isRepeated = uppermost && uppermost->Id(ElementDef) == element.Id(ElementDef);
    return isRepeated ? uppermost : nullptr;
}

HostId ParentInStructure(const Contents& contents, const Element& element) {
    const Element* parent = FindElement(contents, element.Id(ParentElement));
    if (element.root && element.root->Type() == ObjectType::Fn) {
        const Element* footnote = FindElement(contents, element.root->Id(PropertyCode::Element));
        const bool isHidden = footnote && parent == RepeatedInFootnote(contents, *footnote);
        if (!parent || isHidden) return footnote ? footnote->id : 0;
    }
    if (parent) return parent->id;
    const Spot spot = SpotOf(contents, element);
    return spot.object ? TableWalk(contents, Way::Forward).ElementAround(spot) : 0;
}

HostId ChildInStructure(const Contents& contents, const Element& element, Way way) {
    const HostProperty link = way == Way::Back ? LastChildElement : FirstChildElement;
    if (HostId child = element.Id(link)) return child;
    const Object* object = contents.Find(element.Id(PropertyCode::Object));
    if (!object) return 0;
    if (object->Type() == ObjectType::Fn) {
        const Element* repeated = RepeatedInFootnote(contents, element);
        return repeated ? repeated->Id(link) : object->Id(HighestLevelElement);
    }
    if (object->Type() != ObjectType::Tbl && object->Type() != ObjectType::Row) return 0;
    const Spot spot = element.root ? Spot{object} : SpotOf(contents, element);
    return spot.object ? TableWalk(contents, way).ElementWithin(spot) : 0;
}

HostId SiblingInStructure(const Contents& contents, const Element& element, Way way) {
    const HostProperty link = way == Way::Back ? PrevSiblingElement : NextSiblingElement;
    if (const HostId sibling = element.Id(link)) return sibling;
    if (element.Id(ParentElement)) return 0;
    const Spot spot = SpotOf(contents, element);
    return spot.object ? TableWalk(contents, way).ElementBeside(spot) : 0;
}

}  // namespace framemaker
