/*
 * Keeps the tree below an element definition consistent while its parts are made, deleted and
 * copied. The table of parts drives all of this: it says which property of a parent holds which
 * parts, and Held and Hold read and write that property whether it is a list or a single id.
 * NewSubObject links a new part from both sides where the part has a property for its parent;
 * Detach undoes the parent's link and dooms the parts below. CopyDefinition clears the old parts
 * of the copy and then rebuilds the tree recursively. Parts with a name count as shared
 * throughout, so they are neither deleted nor duplicated with a holder.
 */
#include "standin/framemaker/documents/format_rules.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Through which property an object holds parts of which type, and through which they know it.
struct PartRow {
    HostObjectType parent;
    HostProperty property;  // a list of ids, or one id
    HostObjectType part;
    HostProperty parentOfPart;
};
// Several rows can have the same parent, part and link back, as the six lists of an element
// definition do. The link of a rule therefore does not tell which list holds it, and each list has
// to be searched. The 0 in the last row means that a change list has no link to its holder.
constexpr PartRow parts[] = {
    {ObjectType::ElementDef, TextFmtRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::ElementDef, ObjectFmtRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::ElementDef, PrefixRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::ElementDef, SuffixRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::ElementDef, FirstPgfRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::ElementDef, LastPgfRules, ObjectType::FmtRule, ElementDef},
    {ObjectType::FmtRule, FmtRuleClauses, ObjectType::FmtRuleClause, FmtRule},
    {ObjectType::FmtRuleClause, SubFmtRule, ObjectType::FmtRule, FmtRuleClause},
    {ObjectType::FmtRuleClause, FmtChangeList, ObjectType::FmtChangeList, 0},
};

// Answers a copy of the ids, so the property may change while a caller goes through them. A single
// id comes back as one entry even if it is 0, so entries have to be looked up before they are used
// as objects.
std::vector<int32_t> Held(const Object& parent, HostProperty property) {
    const Value* value = parent.Find(property);
    if (!value) return {};
    const HostTypedValue& record = value->Record();
    if (record.type == DataType::Id) return {record.integer};
    return {record.ints.items, record.ints.items + record.ints.count};
}

// The declared type of the property decides between id and list, since the property may not be set
// yet. A property for one id takes the last entry, or 0 if there is none.
void Hold(Object& parent, HostProperty property, std::vector<int32_t> held) {
    if (FindProperty(parent.Type(), property)->type == DataType::Id) {
        parent.Set(property, Value::Id(held.empty() ? 0 : held.back()));
        return;
    }
    HostTypedValue list{.type = DataType::Ints};
    list.ints = {static_cast<uint32_t>(held.size()), held.data()};
    parent.Set(property, Value::Of(list));
}

// A change list that stands in the catalogue has other users.
bool IsPartOnly(const Object* part) {
    return part && part->Text(Name).empty();
}

// Adds a part at the end of the named property. A pair of parent type and property without a row
// in the table is refused with BadNew.
HostId NewSubObject(HostId document, HostId parentId, HostProperty property) {
    Object* parent = FindObject(document, parentId);
    if (!parent) return 0;
    for (const PartRow& row : parts) {
        if (row.parent != parent->Type() || row.property != property) continue;
        Contents& contents = *FindContents(document);
        Object& part = contents.Add(MakeObject(contents.NextId(row.part)));
        if (row.parentOfPart) part.Set(row.parentOfPart, Value::Id(parentId));
        // A list of 5 and 7 becomes 5, 7 and the new id. A property for one id that held 5 gives 5
        // and the new id here, of which Hold keeps the new one.
        std::vector<int32_t> held = Held(*parent, property);
        held.push_back(static_cast<int32_t>(part.id));
        Hold(*parent, property, std::move(held));
        MarkModified(document);
        return part.id;
    }
    return Fail(HostErrors::BadNew), 0;
}

}  // namespace

// Looks at each row from both sides: as a parent, this object dooms the unnamed parts it holds; as
// a part, it takes its id out of the property of its parent.
void DefinitionPart::Detach(HostId document, std::vector<HostId>& doomed) {
    const Contents& contents = *FindContents(document);
    for (const PartRow& row : parts) {
        if (row.parent == Type())
            for (int32_t part : Held(*this, row.property))
                if (IsPartOnly(contents.Find(part))) doomed.push_back(part);
        Object* parent = row.part == Type() ? contents.Find(Id(row.parentOfPart)) : nullptr;
        // A format rule can hang on an element definition or on a clause, so the object found has
        // to be of the parent type of this row.
        if (!parent || parent->Type() != row.parent) continue;
        std::vector<int32_t> held = Held(*parent, row.property);
        // Only a property that did hold the id is written back, which leaves the other lists of
        // the parent alone.
        if (std::erase(held, static_cast<int32_t>(id))) Hold(*parent, row.property, held);
    }
}

void CopyDefinition(Copier& copier, const Contents& from, const Object& source, Contents& to,
                    Object& copy) {
    const HostId document = to.file.id;
    for (const PartRow& row : parts) {
        if (row.parent != copy.Type()) continue;
        // The old parts have to go while the copy still names them, because Hold puts the new ids
        // in their place below.
        for (int32_t part : Held(copy, row.property))
            if (IsPartOnly(to.Find(part))) DeleteFrom(document, part);
    }
    copier.CopyLook(source, copy);
    for (const PartRow& row : parts) {
        if (row.parent != copy.Type()) continue;
        std::vector<int32_t> copies;
        for (int32_t id : Held(source, row.property)) {
            const Object* part = from.Find(id);
            if (!part) continue;
            // A named part is taken from the target document if one of that name stands there, and
            // its content is then left alone. An unnamed part is made anew each time.
            Object* made = IsPartOnly(part) ? nullptr : to.FindNamed(row.part, part->Text(Name));
            if (!made) {
                made = &to.Add(MakeObject(to.NextId(row.part)));
                // The recursion ends at change lists, which are the parent in no row. The link
                // back is set afterwards, so it names the parent in the target document whatever
                // the copying put there.
                CopyDefinition(copier, from, *part, to, *made);
                if (row.parentOfPart) made->Set(row.parentOfPart, Value::Id(copy.id));
            }
            copies.push_back(static_cast<int32_t>(made->id));
        }
        Hold(copy, row.property, std::move(copies));
    }
}

void ServeFormatRules(HostCallTable& calls) {
    calls.NewSubObject = NewSubObject;
}

}  // namespace framemaker
