// Properties of FrameMaker's objects as members of script objects.
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/values/names.h"
#include "vm/values/objects.h"

namespace KyxFm {

namespace {

// An item has its neighbours in one menu.
HostId DocumentFor(const VmObjectIds& object, HostProperty property) {
    const bool isNeighbour = property == PropertyCode::NextMenuItemInMenu ||
                             property == PropertyCode::PrevMenuItemInMenu;
    return object.IsOfMenu() && !isNeighbour ? 0 : object.document;
}

// Most lists of integers hold objects.
bool HoldsObjects(HostProperty property) {
    return property != PropertyCode::FontFamilyAttributes &&
           property != PropertyCode::GeneralRuleErrorOffsets;
}

void RequireKind(const KYxSessionT& session, KyxHandle value, uint32_t type) {
    const auto fits = [&] {
        switch (type) {
            case DataType::Integer:
                return session.IsInteger(value);
            case DataType::Id:
                return session.IsInstanceOf(value, FmClass::FmObject);
            case DataType::Metrics:
            case DataType::Strings:
            case DataType::Points:
            case DataType::Tabs:
            case DataType::Ints:
            case DataType::AttributeDefs:
            case DataType::Attributes:
            case DataType::AttributesEx:
                return session.IsArray(value);
            case DataType::TextLoc:
                return session.IsInstanceOf(value, FmClass::FmTextLoc);
            case DataType::TextRange:
                return session.IsInstanceOf(value, FmClass::FmTextRange);
            case DataType::ElementRange:
                return session.IsInstanceOf(value, FmClass::FmElementRange);
            default:
                return !session.IsNull(value);
        }
    };
    if (!fits()) throw VmError{KyxStatus::InvalidDataType};
}

void SetInHost(HostId document, HostId object, HostProperty property, const HostTypedValue& value) {
    switch (value.type) {
        case DataType::Integer:
            return void(HostSetInt(document, object, property, value.integer));
        case DataType::Metric:
            return void(HostSetMetric(document, object, property, value.metric));
        case DataType::String:
            return void(ConvSetString(document, object, property, value.text));
        case DataType::Id:
            return void(HostSetId(document, object, property, value.object));
        case DataType::Metrics:
            return void(HostSetMetrics(document, object, property, value.metrics));
        case DataType::Strings:
            return void(ConvSetStrings(document, object, property, value.strings));
        case DataType::Points:
            return void(HostSetPoints(document, object, property, value.points));
        case DataType::Tabs:
            return void(ConvSetTabs(document, object, property, value.tabs));
        case DataType::TextLoc:
            return void(HostSetTextLocation(document, object, property, value.location));
        case DataType::TextRange:
            return void(HostSetTextRange(document, object, property, value.range));
        case DataType::Ints:
            return void(HostSetInts(document, object, property, value.ints));
        case DataType::AttributeDefs:
            return void(ConvSetAttributeDefs(document, object, value.attributeDefs));
        case DataType::Attributes:
            return void(ConvSetAttributes(document, object, value.attributes));
        case DataType::AttributesEx:
            return void(ConvSetAttributesEx(document, object, value.attributesEx));
        case DataType::ElementRange:
            return void(HostSetElementRange(document, object, property, *value.elementRange));
    }
}

}  // namespace

KyxHandle GetFmPropertyAsVm(const KYxSessionT& session, const VmObjectIds& object, int32_t code) {
    const auto [type, property] = TypedPropertyCode::Of(code);
    if (type == DataType::UBytes) return 0;
    if (type == DataType::Bad || type == DataType::ElementCatalog) return session.NewNull();
    OwnedRecord<HostTypedValue> value;
    GetTypedPropValue(&value.record, DocumentFor(object, property), object.object, type, property);
    if (HostError()) {
        switch (type) {
            case DataType::Metrics:
            case DataType::Points:
            case DataType::Tabs:
                throw VmError{KyxStatus::NotFound};
            case DataType::TextLoc:
            case DataType::TextRange:
            case DataType::ElementRange:
                return 0;
        }
        value.record.type = type;  // and empty
    }
    return MakeVmFromTypedValue(session, object.DocumentOfMembers(), HoldsObjects(property),
                                value.record);
}

bool ReadVmProperty(const KYxSessionT& session, KyxHandle value, uint32_t type, HostId document,
                    HostTypedValue& result) {
    if (!ReadVmValueAs(session, value, type, result)) return false;
    if (type != DataType::Id || !session.IsInstanceOf(value, FmClass::FmObject)) return true;
    const IdValue given{GetObjectIds(session, value).document, result.object};
    const int32_t error = TakeIntoDocument(document, given, &result.object);
    HostSetError(error);
    return !error;
}

void SetFmPropertyFromVm(const KYxSessionT& session, const VmObjectIds& object, int32_t code,
                         KyxHandle value) {
    const auto [type, property] = TypedPropertyCode::Of(code);
    const HostId document = DocumentFor(object, property);
    HostSetError(0);
    if (type == DataType::Bad) return;
    RequireKind(session, value, type);
    OwnedRecord<HostTypedValue> read;
    if (ReadVmProperty(session, value, type, document, read.record))
        SetInHost(document, object.object, property, read.record);
}

}  // namespace KyxFm
