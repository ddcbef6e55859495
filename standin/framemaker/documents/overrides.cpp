/*
 * Tells whether a paragraph or table differs from the format it is named after, by comparing the
 * property entries of both. Clients read the answer for paragraphs as a property that is worked
 * out on each read.
 */
#include "standin/framemaker/documents/overrides.h"

#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Whether one has a value that the other one could have, too, and hasn't.
bool HasMore(const Object& one, const Object& other) {
    return std::ranges::any_of(one.properties.Entries(), [&](const PropertyBag::Entry& entry) {
        // A property that the other type doesn't have, or that is read-only there, can't count as
        // a difference.
        const Property* property = FindProperty(other.Type(), entry.property);
        const Value* value = other.Find(entry.property);
        const bool isCommon = property && !property->readOnly && entry.property != Name &&
                              entry.property != UserString;
        // A value missing on the other side equals an empty one.
        return isCommon && !(value ? *value == entry.value : entry.value.IsEmpty());
    });
}

Value GetFormatOverride(const Target& target) {
    return Value::Integer(HasOverride(*FindContents(target.document), *target.object));
}

}  // namespace

bool HasOverride(const Contents& contents, const Object& paragraphOrTable) {
    const bool isTable = paragraphOrTable.Type() == ObjectType::Tbl;
    // Tables name their format in another property than paragraphs do. If there is no such format,
    // nothing is overridden.
    const Object* format = contents.FindNamed(isTable ? ObjectType::TblFmt : ObjectType::PgfFmt,
                                              paragraphOrTable.Text(isTable ? TblTag : Name));
    // Asked both ways, since HasMore sees only the entries of its first argument.
    return format && (HasMore(*format, paragraphOrTable) || HasMore(paragraphOrTable, *format));
}

void AddOverrideRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Pgf, FormatOverride, GetFormatOverride);
}

}  // namespace framemaker
