/*
 * Finds the C++ class for an object from the type that its id carries. MakeObject walks a constant
 * table of type ranges and calls the maker in the first row that covers the type; a type without a
 * row becomes a plain Object. Other code casts objects by their type alone, with static_cast, so a
 * type whose objects hold more than properties must have its row here.
 */
#include "standin/framemaker/documents/classes.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/format_rules.h"
#include "standin/framemaker/layout/insets.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

template <class Made>
std::unique_ptr<Object> Make(HostId id) {
    return std::make_unique<Made>(id);
}

// The types from first to last, both included, share a maker, so a range relies on the numeric
// order of the host's types. The maker is a plain function pointer, which lets the table be
// constexpr.
struct ClassRow {
    HostObjectType first;  // of a range of types
    HostObjectType last;
    std::unique_ptr<Object> (*make)(HostId id);
};

// Types that aren't here keep nothing but their properties.
constexpr ClassRow classes[] = {
    {ObjectType::BookComponent, ObjectType::BookComponent, Make<Component>},
    {ObjectType::BodyPage, ObjectType::HiddenPage, Make<Page>},
    {ObjectType::TextLine, ObjectType::TextLine, Make<TextLine>},
    {ObjectType::Inset, ObjectType::Inset, Make<Inset>},
    {ObjectType::UFrame, ObjectType::Math, Make<Graphic>},
    {ObjectType::MathML, ObjectType::MathML, Make<Graphic>},
    {ObjectType::AFrame, ObjectType::AFrame, Make<AnchoredFrame>},
    {ObjectType::Marker, ObjectType::Marker, Make<Anchored>},
    {ObjectType::Fn, ObjectType::Fn, Make<TextObject>},
    {ObjectType::XRef, ObjectType::XRef, Make<Anchored>},
    {ObjectType::Var, ObjectType::Var, Make<Anchored>},
    {ObjectType::Flow, ObjectType::Flow, Make<TextFlow>},
    {ObjectType::Pgf, ObjectType::Pgf, Make<Paragraph>},
    {ObjectType::Tbl, ObjectType::Tbl, Make<Table>},
    {ObjectType::Row, ObjectType::Row, Make<Row>},
    {ObjectType::Cell, ObjectType::Cell, Make<Cell>},
    {ObjectType::ElementDef, ObjectType::ElementDef, Make<DefinitionPart>},
    {ObjectType::Element, ObjectType::Element, Make<Element>},
    {ObjectType::FmtRule, ObjectType::FmtRuleClause, Make<DefinitionPart>},
    {ObjectType::TiFlow, ObjectType::TiApiClient, Make<Anchored>},
    {ObjectType::SubCol, ObjectType::SubCol, Make<TextFrameColumn>},
    {ObjectType::InlineComponent, ObjectType::InlineComponent, Make<Anchored>},
    {ObjectType::Column, ObjectType::Column, Make<Column>},
};

}  // namespace

std::unique_ptr<Object> MakeObject(HostId id) {
    HostObjectType type = HostTypeOf(id);
    // The first match wins, so a row for one type within a wider range must stand before that
    // range.
    for (const ClassRow& row : classes)
        if (type >= row.first && type <= row.last) return row.make(id);
    return Make<Object>(id);
}

}  // namespace framemaker
