// The objects that an import or an export is at, and what becomes of them.
#include "base/strings.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/structured/conversion.h"
#include "standin/framemaker/structured/struct_calls.h"
#include "standin/framemaker/structured/table_rows.h"

namespace framemaker {

namespace {

using namespace StructApiError;

// ---- Objects: import and export have the same functions ----

template <auto member>
auto Get(uint64_t handle)
    -> std::remove_cvref_t<decltype(std::declval<ConversionObject>().*member)> {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return {};
    return object->*member;
}

int32_t SetReadProcessingFlags(uint64_t handle, int32_t flags) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    if (flags < 0 || flags > StructProcessing::UnwrapAndDropContent)
        return FailStruct(InvalidValue);
    object->flags = flags;
    return 0;
}

void SetReadPrivateData(uint64_t handle, char* text) {
    if (ConversionObject* object = Conversion::Find(handle)) object->privateData = text;
}

int32_t SetCVInsertLoc(uint64_t handle, const HostInsertLocation* location) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    object->insertLocation = *location;
    object->isPlaced = true;
    return 0;
}

template <class Event>
const Event* GetEvent(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object ? static_cast<const Event*>(object->event) : nullptr;
}

template <ConversionObject* ConversionObject::*neighbour>
uint64_t GetNeighbour(uint64_t handle) {
    const ConversionObject* object = Conversion::Find(handle);
    return object && object->*neighbour ? (object->*neighbour)->Handle() : 0;
}

template <bool isReading>
uint64_t GetCurrent() {
    Conversion* conversion = Conversion::Current(isReading);
    const ConversionObject* object = conversion ? conversion->Innermost() : nullptr;
    return object ? object->Handle() : 0;
}
template <bool isReading>
uint64_t GetCurrentOfType(int32_t type) {
    Conversion* conversion = Conversion::Current(isReading);
    const ConversionObject* object = conversion ? conversion->FindOfType(type) : nullptr;
    return object ? object->Handle() : 0;
}

template <bool isReading>
int32_t DefaultEvent(uint64_t, uint64_t handle) {
    Conversion* conversion = Conversion::Current(isReading);
    ConversionObject* object = Conversion::Find(handle);
    if (!conversion || !object) return FailStruct(InvalidConversionObject);
    const int32_t error = conversion->Convert(*object);
    return error ? FailStruct(error) : 0;
}

template <bool isReading>
void Cancel() {
    if (Conversion* conversion = Conversion::Current(isReading)) conversion->isCancelled = true;
}

// ---- Tables ----

char* GetInsertedTablePartElementName(uint64_t handle, int32_t part) {
    const ConversionObject* object = Conversion::Find(handle);
    if (!object) return nullptr;
    auto name = object->insertedParts.find(part);
    return name != object->insertedParts.end() ? StrDup(name->second) : nullptr;
}
void SetInsertedTablePartElementName(uint64_t handle, int32_t part, const char* name) {
    if (ConversionObject* object = Conversion::Find(handle))
        object->insertedParts[part] = Text(name);
}
int32_t AddTableRows(HostId document, HostId row, int32_t place, int32_t count) {
    return AddPlainRows(document, row, place, count);
}

int32_t SetTableScanOrder(uint64_t handle, const TableScanOrder* order) {
    ConversionObject* object = Conversion::Find(handle);
    if (!object) return StructError();
    if (object->type != StructWriteObject::SwObjTable) return FailStruct(WrongObjectType);
    for (int32_t part : order->parts)
        if (part < 0 || part > StructTablePart::Footing) return FailStruct(InvalidRowScanOrder);
    object->scanOrder = *order;
    return 0;
}

}  // namespace

void ServeConversionObjects(StructCalls& calls) {
    calls.DefaultReadEvent = DefaultEvent<true>;
    calls.GetReadEvent = GetEvent<HostReadEvent>;
    calls.GetReadPrivateData = Get<&ConversionObject::privateData>;
    calls.SetReadPrivateData = SetReadPrivateData;
    calls.GetCurReadConvObjOfType = GetCurrentOfType<true>;
    calls.GetCurReadConvObj = GetCurrent<true>;
    calls.GetReadParent = GetNeighbour<&ConversionObject::parent>;
    calls.GetReadChild = GetNeighbour<&ConversionObject::child>;
    calls.CancelReadOperation = Cancel<true>;
    calls.CancelCurReadBatchFile = Cancel<true>;
    calls.GetReadCVObjType = Get<&ConversionObject::type>;
    calls.GetCVInsertLoc = Get<&ConversionObject::insertLocation>;
    calls.SetCVInsertLoc = SetCVInsertLoc;
    calls.GetCVElement = Get<&ConversionObject::element>;
    calls.GetReadProcessingFlags = Get<&ConversionObject::flags>;
    calls.SetReadProcessingFlags = SetReadProcessingFlags;
    calls.GetCVFmObj = Get<&ConversionObject::object>;
    calls.GetInsertedTablePartElementName = GetInsertedTablePartElementName;
    calls.SetInsertedTablePartElementName = SetInsertedTablePartElementName;
    calls.SetTableRowUsed = UseTablePart;
    calls.RowInUse = IsTablePartUsed;
    calls.AddTableRows = AddTableRows;
    calls.SetTableCellUsed = UseTablePart;
    calls.CellInUse = IsTablePartUsed;
    calls.DefaultWriteEvent = DefaultEvent<false>;
    calls.GetWriteProcessingFlags = Get<&ConversionObject::flags>;
    calls.SetWriteProcessingFlags = SetReadProcessingFlags;
    calls.GetWriteEvent = GetEvent<HostWriteEvent>;
    calls.GetWritePrivateData = Get<&ConversionObject::privateData>;
    calls.SetWritePrivateData = SetReadPrivateData;
    calls.GetCurWriteConvObjOfType = GetCurrentOfType<false>;
    calls.GetCurWriteConvObj = GetCurrent<false>;
    calls.GetWriteParent = GetNeighbour<&ConversionObject::parent>;
    calls.GetWriteChild = GetNeighbour<&ConversionObject::child>;
    calls.CancelWriteOperation = Cancel<false>;
    calls.CancelCurWriteBatchFile = Cancel<false>;
    calls.GetWriteCVObjType = Get<&ConversionObject::type>;
    calls.SetTableScanOrder = SetTableScanOrder;
}

}  // namespace framemaker
