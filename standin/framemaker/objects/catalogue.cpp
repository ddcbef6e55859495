// Finding, making and deleting objects by what all of them have: a type, a name, a number.
#include <algorithm>
#include <utility>

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/names.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/menus.h"

namespace framemaker {

namespace {

// What the session holds belongs to document 0.
ObjectSpace* SpaceOf(HostId document) {
    // Document 0 gives a space without a lookup. For other ids the result can be null, so callers
    // test it.
    return document ? FindContents(document) : &SessionObjects();
}

HostId GetNamedObject(HostId document, HostObjectType type, const char* name) {
    // Menu items are looked up in the session, whatever document is passed.
    ObjectSpace* space = SpaceOf(IsMenuItem(type) ? 0 : document);
    if (!space) return 0;
    Object* object = space->FindNamed(type, name ? name : "");
    if (object) return object->id;
    // A missing menu item gives 0 without an error being set, unlike the other types.
    if (!IsMenuItem(type)) Fail(HostErrors::NameNotFound);
    return 0;
}

HostId GetUniqueObject(HostId document, HostObjectType type, int32_t uniqueNumber) {
    ObjectSpace* space = SpaceOf(document);
    if (!space) return 0;
    // Puts the id together again from its parts, the type above the lower 24 bits and the number
    // in them: type 3 with number 5 gives 0x03000005. GetUniqueNumber hands out the number half.
    Object* object = space->Find(type << 24 | NumberOf(uniqueNumber));
    return object ? object->id : (Fail(HostErrors::NameNotFound), 0);
}

// The number tells an object from all others of its type, also when the document is opened again.
Value GetUniqueNumber(const Target& target) {
    return Value::Integer(static_cast<int32_t>(NumberOf(target.object->id)));
}

// Without their definition they would have no name.
bool HasElements(const Contents& contents, const Object& definition) {
    // Stops at the first element that uses the definition. Running off the end, or finding no
    // elements at all, leaves null and means false.
    const Object* element = contents.First(ObjectType::Element);
    while (element && element->Id(PropertyCode::ElementDef) != definition.id)
        element = contents.Next(element->id);
    return element != nullptr;
}

// Used twice: NewNamedObject refuses types that are not listed, and AddCatalogueRules puts Rename
// in charge of the name for all but three of them.
constexpr HostObjectType namedTypes[] = {ObjectType::Book,          ObjectType::MasterPage,
                                         ObjectType::RefPage,       ObjectType::XRefFmt,
                                         ObjectType::VarFmt,        ObjectType::PgfFmt,
                                         ObjectType::CharFmt,       ObjectType::CondFmt,
                                         ObjectType::Color,         ObjectType::TblFmt,
                                         ObjectType::RulingFmt,     ObjectType::ElementDef,
                                         ObjectType::FmtChangeList, ObjectType::MenuItemSeparator,
                                         ObjectType::MarkerType,    ObjectType::AttrCondExpr,
                                         ObjectType::GraphicsFmt};

// Books, pages and TblFmt objects have makers of their own; the rest get the next free id of their
// type and a few starting values. The name is left to NewNamedObject, which has checked it by
// then.
Object& MakeNamed(HostId document, ObjectSpace& space, HostObjectType type) {
    if (type == ObjectType::Book) return OpenNew(type, true);
    if (IsPage(type)) return AddPage(document, type, space.Last(type));
    if (type == ObjectType::TblFmt) return AddTableFormat(space);
    // Looked up before the new object is added; in a space without such objects it would otherwise
    // find the new one.
    const Object* first = space.First(type);
    Object& object = space.Add(MakeObject(space.NextId(type)));
    // Copies all properties of the first PgfFmt, its name included, which NewNamedObject then
    // overwrites.
    if (type == ObjectType::PgfFmt && first) object.properties = first->properties;
    // A new condition starts out as shown.
    if (type == ObjectType::CondFmt) object.Set(PropertyCode::CondFmtIsShown, Value::Integer(1));
    if (type == ObjectType::ElementDef)
        object.Set(PropertyCode::ElementDefType, Value::Integer(HostConstant::FOCONTAINER));
    return object;
}

HostId NewNamedObject(HostId document, HostObjectType type, const char* name) {
    // These two types can be made with document 0, where SpaceOf gives the objects of the session.
    bool needsDocument = type != ObjectType::Book && type != ObjectType::MenuItemSeparator;
    ObjectSpace* space = needsDocument ? FindContents(document) : SpaceOf(document);
    if (!space) return 0;
    // The tests run before anything is made, so a refused call leaves no object behind. The first
    // one that fails decides the error: a type that can't be named is reported even if the name is
    // empty too.
    if (std::ranges::count(namedTypes, type) == 0) return Fail(HostErrors::TypeUnNamed), 0;
    if (!name || !*name) return Fail(HostErrors::BadName), 0;
    if (space->FindNamed(type, name)) return Fail(HostErrors::DupName), 0;
    Object& object = MakeNamed(document, *space, type);
    // Set stores the name without the test for duplicates that Rename makes, so that test has to
    // come before.
    object.Set(PropertyCode::Name, Value::String(name));
    if (document) MarkModified(document);
    return object.id;
}

// Walks the markers up to the first one of this type, so an unused type costs a walk through all
// of them.
bool IsUsed(const Contents& contents, const Object& markerType) {
    for (const Object* marker = contents.First(ObjectType::Marker); marker;
         marker = contents.Next(marker->id))
        if (marker->Id(PropertyCode::MarkerTypeId) == markerType.id) return true;
    return false;
}

// 0, or why a client may not delete an object.
int32_t WhyItStays(const Contents& contents, const Object& object) {
    // Cells and SubCols are refused whatever their state; definitions and marker types only while
    // something uses them, colors and variable formats only when their flag is set. Types without
    // a case here are left to WhyPageStays.
    switch (object.Type()) {
        case ObjectType::Cell:
        case ObjectType::SubCol:
            return HostErrors::BadDelete;
        case ObjectType::ElementDef:
            return HasElements(contents, object) ? HostErrors::BadDelete : 0;
        case ObjectType::Color:
            return object.Int(PropertyCode::ReservedColor) ? HostErrors::ReservedColor : 0;
        case ObjectType::VarFmt:
            return object.Int(PropertyCode::SystemVar) ? HostErrors::BadDelete : 0;
        case ObjectType::MarkerType:  // no index would find its markers
            return IsUsed(contents, object) ? HostErrors::BadDelete : 0;
        default:
            return WhyPageStays(contents, object);
    }
}

// A row goes with its element, too.
HostId RowOf(const Contents& contents, const Object& object) {
    if (object.Type() == ObjectType::Row) return object.id;
    const bool isElement = object.Type() == ObjectType::Element;
    // An element's Object property holds the id of what it stands for, which may be of another
    // type or missing. Only the id of a row that can still be found is returned, otherwise 0.
    const HostId row = isElement ? object.Id(PropertyCode::Object) : 0;
    return HostTypeOf(row) == ObjectType::Row && contents.Find(row) ? row : 0;
}

int32_t DeleteObject(HostId document, HostId id) {
    Object* object = FindObject(document, id);
    // No new error is set here; the one the session holds is returned.
    if (!object) return TheSession().error;
    // Has to come before the next test, which refuses everything in document 0, where menu items
    // are kept.
    if (IsMenuItem(HostTypeOf(id))) return DeleteMenuItem(document, id);
    // Neither what the session holds nor the document's own object can be deleted by this call.
    if (!document || document == id) return Fail(HostErrors::BadDelete);
    const Contents& contents = *FindContents(document);
    if (int32_t error = WhyItStays(contents, *object)) return Fail(error);
    if (int32_t error = CheckLock(contents, *object)) return error;
    // Rows, columns and conditions are handed to the calls made for them, and their result is
    // returned at once. The steps further down, such as MarkModified, don't run for these.
    if (const HostId row = RowOf(contents, *object))
        return Services().DeleteRows(document, contents.Find(row)->Id(PropertyCode::RowTbl), row,
                                     1);
    if (object->Type() == ObjectType::Column)
        return Services().DeleteColumns(document, object->Id(PropertyCode::ColumnTbl),
                                        object->Int(PropertyCode::ColumnNum), 1);
    if (object->Type() == ObjectType::CondFmt)
        return Services().DeleteConditionTag(document, id, MakeUnconditional);
    DeleteFrom(document, id);
    MarkModified(document);
    // The type is read from the id because the object must not be touched after DeleteFrom.
    if (HostTypeOf(id) == ObjectType::BodyPage)
        TellClient(Notification::NoteBodyPageDeleted, document, {}, static_cast<int32_t>(id));
    return 0;
}

// ---- Chains of all objects of a type ----

struct ChainRow {
    // Ties a type to the property that names its first object and to the one in which each object
    // names the next.
    HostProperty first;  // of the document or book
    HostObjectType type;
    HostProperty next;  // of each object
};

using namespace PropertyCode;
// The order of the lines carries no meaning, since AddChains takes them all and gets their number
// from std::size.
constexpr ChainRow chains[] = {
    {FirstAttrCondExprInDoc, ObjectType::AttrCondExpr, NextAttrCondExprInDoc},
    {FirstCharFmtInDoc, ObjectType::CharFmt, NextCharFmtInDoc},
    {FirstColorInDoc, ObjectType::Color, NextColorInDoc},
    {FirstCombinedFontDefnInDoc, ObjectType::CombinedFontDefn, NextCombinedFontDefnInDoc},
    {FirstCondFmtInDoc, ObjectType::CondFmt, NextCondFmtInDoc},
    {FirstElementDefInDoc, ObjectType::ElementDef, NextElementDefInDoc},
    {FirstFlowInDoc, ObjectType::Flow, NextFlowInDoc},
    {FirstFmtChangeListInDoc, ObjectType::FmtChangeList, NextFmtChangeListInDoc},
    {FirstFnInDoc, ObjectType::Fn, NextFnInDoc},
    {FirstGraphicsFmtInDoc, ObjectType::GraphicsFmt, NextGraphicsFmtInDoc},
    {FirstInlineComponentInDoc, ObjectType::InlineComponent, NextInlineComponentInDoc},
    {FirstMarkerInDoc, ObjectType::Marker, NextMarkerInDoc},
    {FirstMarkerTypeInDoc, ObjectType::MarkerType, NextMarkerTypeInDoc},
    {FirstPgfFmtInDoc, ObjectType::PgfFmt, NextPgfFmtInDoc},
    {FirstPgfInDoc, ObjectType::Pgf, NextPgfInDoc},
    {FirstRubiInDoc, ObjectType::Rubi, NextRubiInDoc},
    {FirstRulingFmtInDoc, ObjectType::RulingFmt, NextRulingFmtInDoc},
    {FirstTblFmtInDoc, ObjectType::TblFmt, NextTblFmtInDoc},
    {FirstTblInDoc, ObjectType::Tbl, NextTblInDoc},
    {FirstVarFmtInDoc, ObjectType::VarFmt, NextVarFmtInDoc},
    {FirstVarInDoc, ObjectType::Var, NextVarInDoc},
    {FirstXRefFmtInDoc, ObjectType::XRefFmt, NextXRefFmtInDoc},
    {FirstXRefInDoc, ObjectType::XRef, NextXRefInDoc},
};

// Made once for each line of `chains`, so the function knows its type without being told.
// GetFirst<0> gives the first AttrCondExpr, or none if there are none.
template <size_t row>
Value GetFirst(const Target& target) {
    return IdOrNone(target.object->contents->First(chains[row].type));
}

template <size_t... row>
void AddChains(PropertyRules& rules, std::index_sequence<row...>) {
    // The folds run once over the whole table: for each holder to add the first links, then for
    // each type to add the next ones. DeriveIfThere is used for holders because Doc and Book need
    // not both have a property.
    for (HostObjectType holder : {ObjectType::Doc, ObjectType::Book})
        (rules.DeriveIfThere(holder, chains[row].first, GetFirst<row>), ...);
    (rules.Derive(chains[row].type, chains[row].next, GetNextInFile), ...);
}

}  // namespace

int32_t Rename(const Target& target, const Value& value) {
    const char* name = value.Record().text;
    const ObjectSpace& space = *FindContents(target.document);
    // Without a name there is nothing to search for, so the object stands in as its own namesake
    // and passes the test below.
    const Object* namesake =
        name && *name ? space.FindNamed(target.object->Type(), name) : target.object;
    // Giving an object the name it already has is allowed, because the search then finds the
    // object itself. The error is returned, and the old name stays.
    if (namesake && namesake != target.object) return HostErrors::DupName;
    target.object->Set(PropertyCode::Name, value);
    return 0;
}

void AddCatalogueRules(PropertyRules& rules) {
    AddChains(rules, std::make_index_sequence<std::size(chains)>());
    // A type fills the 8 bits above the number in an id, so 0 to 255 covers all that can occur.
    for (HostObjectType type = 0; type < 256; ++type)
        rules.DeriveIfThere(type, Unique, GetUniqueNumber);
    // Only a setter is given. It keeps names unique within a type when a client changes them
    // later, as NewNamedObject does when they are first given.
    for (HostObjectType type : namedTypes)
        if (type != ObjectType::Book && type != ObjectType::MenuItemSeparator &&
            type != ObjectType::GraphicsFmt)  // whose name clients can't read
            rules.Derive(type, Name, nullptr, Rename);
}

// Clients reach the functions above through these four entries; the property rules are added
// separately by AddCatalogueRules.
void ServeCatalogue(HostCallTable& calls) {
    calls.GetNamedObject = GetNamedObject;
    calls.GetUniqueObject = GetUniqueObject;
    calls.NewNamedObject = NewNamedObject;
    calls.DeleteObject = DeleteObject;
}

}  // namespace framemaker
