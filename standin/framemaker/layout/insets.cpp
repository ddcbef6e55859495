/*
 * Gives access to the facets of insets, by name or within the lists of all properties. The calls
 * by name share FindFacet, which checks the object, the name and the type and sets the error word.
 * GetProps and SetProps wrap the general calls and add the facets to them. ServeInsets puts these
 * wrappers into the call table, so it has to run after the general calls are served there, or they
 * would replace the wrappers.
 */
#include "standin/framemaker/layout/insets.h"

#include <span>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// Null, with the error word set, when there is no such object.
Inset* FindInset(HostId document, HostId id) {
    Object* object = FindObject(document, id);
    if (!object) return nullptr;
    if (object->Type() == ObjectType::Inset) return static_cast<Inset*>(object);
    Fail(HostErrors::BadPropNum);
    return nullptr;
}

const Value* FindFacet(HostId document, HostId id, const char* name, uint32_t type) {
    const Inset* inset = FindInset(document, id);
    if (!inset) return nullptr;
    // A null name is looked up as an empty one, since a null pointer can't be compared with the
    // strings in the map.
    auto facet = inset->facets.find(name ? name : "");
    if (facet == inset->facets.end()) return Fail(HostErrors::BadPropNum), nullptr;
    // The type must match exactly; an integer facet isn't read as a metric.
    if (facet->second.Record().type == type) return &facet->second;
    return Fail(HostErrors::BadPropType), nullptr;
}

// 0 may be the value or a failure, and the error word tells which.
int32_t GetIntByName(HostId document, HostId object, const char* name) {
    const Value* facet = FindFacet(document, object, name, DataType::Integer);
    return facet ? facet->Record().integer : 0;
}
HostMetric GetMetricByName(HostId document, HostId object, const char* name) {
    const Value* facet = FindFacet(document, object, name, DataType::Metric);
    return facet ? facet->Record().metric : 0;
}
HostByteList GetBytesByName(HostId document, HostId object, const char* name) {
    const Value* facet = FindFacet(document, object, name, DataType::UBytes);
    return facet ? NextChunk(document, object, name, facet->Record().bytes) : HostByteList{};
}

// ---- In the list of all properties facets have a name and no number ----

const HostCallTable& Plain() {
    // A table of its own, filled at the first use. Calling through the table that ServeInsets
    // changes would lead back into the wrappers here without end.
    static const HostCallTable calls = [] {
        HostCallTable calls{};
        ServeProperties(calls);
        return calls;
    }();
    return calls;
}

HostPropValList GetProps(HostId document, HostId id) {
    HostPropValList list = Plain().GetProps(document, id);
    if (HostTypeOf(id) != ObjectType::Inset || !list.items) return list;
    const Inset& inset = *FindInset(document, id);
    HostPropValList all = MakeParameterList(list.count + inset.facets.size());
    // When there is no room for the longer list, the caller still gets the numbered properties.
    if (!all.items) return list;
    for (const HostPropVal& entry : std::span(list.items, list.count))
        all.items[all.count++] = entry;
    // Frees just the array. Its entries were copied as they are, so what they point to now belongs
    // to the new list.
    HostFree(list.items);
    // Number 0 marks a facet. Name and value are copied, so that the list doesn't depend on the
    // inset afterwards.
    for (const auto& [name, value] : inset.facets)
        all.items[all.count++] = {{0, StrDup(name)}, value.Copy()};
    return all;
}

// Entries with a name and no number are stored as facets, where a known name gets the new value,
// even one of another type. The whole list then goes to the general call, whose result is
// returned.
int32_t SetProps(HostId document, HostId id, const HostPropValList& properties) {
    if (HostTypeOf(id) == ObjectType::Inset)
        if (Inset* inset = FindInset(document, id))
            for (const HostPropVal& entry : std::span(properties.items, properties.count))
                if (!entry.identifier.number && entry.identifier.name)
                    inset->facets[entry.identifier.name] = Value::Of(entry.value);
    return Plain().SetProps(document, id, properties);
}

}  // namespace

void ServeInsets(HostCallTable& calls) {
    calls.GetIntByName = GetIntByName;
    calls.GetMetricByName = GetMetricByName;
    calls.GetBytesByName = GetBytesByName;
    calls.GetProps = GetProps;
    calls.SetProps = SetProps;
}

}  // namespace framemaker
