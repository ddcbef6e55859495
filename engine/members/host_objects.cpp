// Members of FrameMaker's objects, and their properties, read and assigned.
#include "core/conversions.h"
#include "core/list_values.h"
#include "core/strings.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "host/kit/host_calls.h"
#include "host/kit/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/kit.h"

bool IsDocumentOrBook(uint32_t object) {
    const HostObjectType type = HostTypeOf(object);
    return type == ObjectType::Doc || type == ObjectType::Book;
}

DPKTSTR* GetDocument(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const uint32_t document = value->value.id.document;
    return MakeResultId(run, value, {document, document}, error);
}

int32_t SetDocument(const MemberAssignment& assignment) {
    const IdValue id = assignment.value->value.id;
    const bool isDocument = HostTypeOf(id.object) == ObjectType::Doc;
    assignment.target.id.document = id.document ? id.document : isDocument ? id.object : 0;
    return 0;
}

DPKTSTR* MakeResultOfDocument(THRSTR* run, DPKTSTR* offered, uint32_t document,
                              const HostTypedValue& value, int32_t* error) {
    const bool isOwnDocument = value.type == DataType::Id && IsDocumentOrBook(value.object);
    return MakeResultFromHostValue(run, offered, isOwnDocument ? value.object : document, &value,
                                   error);
}

DPKTSTR* GetHostPropertyByName(THRSTR* run, DPKTSTR* value, DPKTSTR* name, int32_t* error) {
    const IdValue id = value->value.id;
    const char* text = NameText(name);
    if (!text) return nullptr;
    const auto type = static_cast<int32_t>(HostTypeOf(id.object));
    if (const HostPropertyRow* property = FindObjectProperty(type, text))
        return MakeResultFrameObjectReferenceTo(run, value, id, property, error);
    return GetComputedHostProperty(run, value, id, name, error);
}

namespace {

DPKTSTR* GetElementCatalog(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const uint32_t object = value->value.id.object;
    if (!IsDocumentOrBook(object)) {
        *error = Status::InvalidDataType;
        return nullptr;
    }
    OwnedRecord<HostTypedValue> catalog;
    catalog.record = {.type = DataType::ElementCatalog};
    catalog.record.elementCatalog = HostGetElementCatalog(object);
    return MakeResultFromHostValue(run, value, object, &catalog.record, error);
}

// The page or the paragraph that holds the object.
template <HostId (*Find)(HostId document, HostId object)>
DPKTSTR* GetHolder(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    return MakeResultId(run, value, {id.document, Find(DocumentOf(id), id.object)}, error);
}

DPKTSTR* GetAllProperties(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    HostSetError(0);
    HostPropValList properties = ConvGetProps(DocumentOf(id), id.object);
    *error = HostError();
    if (!*error) return MakeResultAdoptPropertyList(run, value, DocumentOf(id), &properties, error);
    FreeRecord(properties);
    return nullptr;
}

DPKTSTR* GetObjectText(THRSTR* run, DPKTSTR* value, int32_t* error) {
    const IdValue id = value->value.id;
    HostSetError(0);
    const OwnedRecord items(ConvGetText(DocumentOf(id), id.object, TextItemType::String));
    char* text = TextItemsToString(items.record, error);
    return text ? MakeResultAdoptString(run, value, text, error) : nullptr;
}

constexpr Member idRows[] = {
    {"Text", 30, GetObjectText},
    {"Doc", MemberCode::Document, GetDocument, DataType::Id, SetDocument},
    {"Page", 26, GetHolder<GetObjectPage>},
    {"Pgf", 27, GetHolder<GetObjectPgf>},
    {"Props", MemberCode::Properties, GetAllProperties, DataType::PropertyList,
     [](const MemberAssignment& assignment) {
         const IdValue id = assignment.target.id;
         HostSetError(0);
         ConvSetProps(DocumentOf(id), id.object, assignment.value->value.propertyList.list);
         return HostError();
     },
     "Properties"},
    {"Menu", MemberCode::Menu, GetDocument, DataType::Id,
     [](const MemberAssignment& assignment) {
         assignment.target.id.document = assignment.value->value.id.object;
         return 0;
     }},
    {"EltCat", 21, GetElementCatalog, 0, [](const MemberAssignment&) { return Status::ReadOnly; }},
};

}  // namespace

constinit const ValueMembers idMembers{nullptr, idRows, GetHostPropertyByName};
