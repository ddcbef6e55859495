/*
 * Gathers what the begin events of an import show of each tag, then finds or makes the element
 * definitions in the document when they are asked for. The constructor has to see the events
 * first, because a new definition gets its attributes and its inline formatting from them. IsUsual
 * compares against the same collected attributes.
 */
#include "standin/framemaker/structured/element_definitions.h"

#include <algorithm>

#include "standin/framemaker/call_families.h"

namespace framemaker {

using namespace StructReadEvent;

namespace {

using namespace PropertyCode;

// Builds the list of attribute definitions from pointers into attributes and usual, so both must
// stay unchanged until the property is set.
void SetAttributes(Object& definition, const std::vector<SourceAttribute>& attributes) {
    std::vector<HostAttributeDef> definitions;
    std::vector<char*> usual;
    usual.reserve(attributes.size());  // its items are pointed to
    for (const SourceAttribute& attribute : attributes) {
        using namespace StructAttributeFlag;
        // An attribute marked both as ID and as reference counts as an ID, as that is asked first.
        const int32_t type = attribute.flags & IsId      ? HostConstant::ATUNIQUEID
                             : attribute.flags & IsIDRef ? HostConstant::ATUNIQUEIDREF
                                                         : HostConstant::ATSTRING;
        HostAttributeDef made{.name = const_cast<char*>(attribute.name.c_str()),
                              .type = static_cast<uint32_t>(type)};
        usual.push_back(const_cast<char*>(attribute.value.c_str()));
        // A value that the file didn't specify came from a declared default, so it becomes the
        // default here. One that was specified says nothing of a default, and the definition gets
        // none.
        if (!(attribute.flags & ValueSpecified)) made.defaults = {1, &usual.back()};
        definitions.push_back(made);
    }
    HostTypedValue value{.type = DataType::AttributeDefs};
    value.attributeDefs = {static_cast<uint32_t>(definitions.size()), definitions.data()};
    definition.Set(AttributeDefs, Value::Of(value));
}

}  // namespace

// The first sighting of an attribute in any element of a tag decides its flags and value, and
// later ones with the same name are passed over. Whether the tag is inline follows its last begin
// event.
ElementDefinitions::ElementDefinitions(Contents& contents, const std::vector<SourceEvent>& events)
    : contents_(contents) {
    for (const SourceEvent& event : events) {
        if (event.type != SrEvtBeginElement) continue;
        Known& known = known_[event.text];
        known.isInline = event.isInline;
        for (const SourceAttribute& attribute : event.attributes)
            if (std::ranges::find(known.attributes, attribute.name, &SourceAttribute::name) ==
                known.attributes.end())
                known.attributes.push_back(attribute);
    }
}

// Looks by the remembered id, then by name, and makes a definition only if both fail. One that the
// document already has is taken as it is: neither type nor the collected attributes are applied to
// it. A tag that no event showed gets an entry here, without attributes and not inline.
const Object& ElementDefinitions::Get(const std::string& tag, int32_t type) {
    Known& known = known_[tag];
    const Object* found = contents_.Find(known.definition);
    if (!found) found = contents_.FindNamed(ObjectType::ElementDef, tag);
    if (!found) found = &Make(tag, type, known);
    known.definition = found->id;
    return *found;
}

// False for a tag that isn't known and for a value that the file specified, even if it equals the
// usual one.
bool ElementDefinitions::IsUsual(const std::string& tag,
                                 const ConversionAttribute& attribute) const {
    auto known = known_.find(tag);
    if (known == known_.end() || attribute.flags & StructAttributeFlag::ValueSpecified)
        return false;
    auto usual =
        std::ranges::find(known->second.attributes, attribute.name, &SourceAttribute::name);
    return usual != known->second.attributes.end() && usual->value == attribute.Value();
}

Object& ElementDefinitions::Make(const std::string& tag, int32_t type, const Known& known) {
    const HostId document = contents_.file.id;
    const HostId id = Services().NewNamedObject(document, ObjectType::ElementDef, tag.c_str());
    Object& made = *contents_.Find(id);
    made.Set(ElementDefType, Value::Integer(type));
    made.Set(ElementInCatalog, Value::Integer(1));
    // The format is named only if the document has a paragraph format called like the tag, so no
    // definition refers to one that isn't there.
    if (contents_.FindNamed(ObjectType::PgfFmt, tag))
        made.Set(ElementPgfFormat, Value::String(tag));
    SetAttributes(made, known.attributes);
    if (!known.isInline) return made;
    // An inline element needs a chain of objects: the rule belongs to the definition and the
    // clause to the rule, and it is the clause that makes the element a text range rather than a
    // paragraph.
    const HostId rule = Services().NewSubObject(document, id, TextFmtRules);
    const HostId clause = Services().NewSubObject(document, rule, FmtRuleClauses);
    contents_.Find(clause)->Set(IsTextRange, Value::Integer(1));
    return made;
}

}  // namespace framemaker
