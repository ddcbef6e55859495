// Conversions: one row a target type. Here stand the numbers and the text.
#include <cmath>

#include "core/conversions.h"
#include "core/data_type_rows.h"
#include "core/format.h"
#include "core/numbers.h"
#include "core/pointers.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "core/zym_object.h"
#include "hostkit/metrics.h"
#include "hostkit/record_copies.h"

double MetricToPoints(HostMetric metric) {
    return HostMetricToPoints(metric);
}
HostMetric PointsToMetric(double points) {
    return RealToInteger(points * 65536.0);
}

HostTab CopyHostTab(const HostTab& tab) {
    HostTab copy = tab;
    MakeOwnCopy(copy);
    return copy;
}
HostTabList CopyHostTabs(const HostTabList& list) {
    HostTabList copy = list;
    MakeOwnCopy(copy);
    return copy;
}
HostAttributeDef* CopyHostAttributeDef(const HostAttributeDef* definition) {
    if (!definition) return nullptr;
    auto* copy = static_cast<HostAttributeDef*>(AllocMemory(sizeof(HostAttributeDef)));
    if (!copy) return nullptr;
    *copy = *definition;
    if (MakeOwnCopy(*copy)) return copy;
    FreeRecord(*copy);
    FreeMemory(copy);
    return nullptr;
}
HostPropValList CopyHostPropValsWithSpare(const HostPropValList& list, uint32_t spare) {
    HostPropValList copy{};
    const uint32_t count = list.count + spare;
    copy.items = static_cast<HostPropVal*>(AllocZeroedArray(count, sizeof(HostPropVal)));
    if (!copy.items) return copy;
    copy.count = count;
    for (uint32_t i = 0; i < list.count; ++i) {
        copy.items[i] = list.items[i];
        MakeOwnCopy(copy.items[i]);
    }
    return copy;
}

namespace {

// A value as a number; false for a type that has none.
bool ReadNumber(const DPKTSTR& cell, double* number) {
    switch (cell.typeCode) {
        case DataType::Integer:
            *number = cell.value.integer;
            return true;
        case DataType::Metric:
            *number = MetricToPoints(cell.value.metric);
            return true;
        case DataType::Real:
            *number = cell.value.real;
            return true;
        case DataType::String:
            *number = ParseReal(cell.value.text);
            return true;
        case DataType::Null:
            *number = 0;
            return true;
    }
    return false;
}

DPKTSTR* ToInteger(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    double number;
    if (cell->typeCode == DataType::String)
        return MakeResultInteger(run, cell, ParseInteger(cell->value.text), error, mode);
    if (!ReadNumber(*cell, &number)) return nullptr;
    return MakeResultInteger(run, cell, RealToInteger(number), error, mode);
}
DPKTSTR* ToReal(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    double number;
    return ReadNumber(*cell, &number) ? MakeResultReal(run, cell, number, error, mode) : nullptr;
}
DPKTSTR* ToMetric(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    double number;
    if (!ReadNumber(*cell, &number)) return nullptr;
    return MakeResultMetric(run, cell, PointsToMetric(number), error, mode);
}

std::string PointerText(HeapText description) {
    return std::string(View(description.get()));
}

bool ReadText(THRSTR* run, const DPKTSTR& cell, std::string* text) {
    const DPKTSTR::Value& value = cell.value;
    switch (cell.typeCode) {
        case DataType::VarDataPointer:
        case DataType::VarDataReference:
            if (EVarData* slot = cell.Slot())
                *text = "Pointer->{" + PointerText(HeapText(slot->Describe())) + "}";
            return true;
        case DataType::DataPacketPointer:
        case DataType::DataPacketReference:
        case DataType::FrameObjectPointer:
        case DataType::FrameObjectReference:
        case DataType::ZymObjectPointer:
        case DataType::ZymObjectReference:
            if (value.pointer) *text = PointerText(HeapText(value.pointer->Describe(run)));
            return true;
        case DataType::Null:
            return true;
        case DataType::Integer:
            *text = std::to_string(cell.value.integer);
            return true;
        case DataType::Metric:
            *text = FormatReal(MetricToPoints(cell.value.metric)) + "pts";
            return true;
        case DataType::Real:
            *text = FormatReal(cell.value.real);
            return true;
        case DataType::String:
        case DataType::VarName:
            *text = View(cell.value.text);
            return true;
    }
    return false;
}
DPKTSTR* ToString(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    std::string text;
    return ReadText(run, *cell, &text) ? MakeResultString(run, cell, text.c_str(), error, mode)
                                       : nullptr;
}

struct Conversion {
    uint32_t target;
    // Null without an error means that the source has no such form.
    DPKTSTR* (*convert)(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode);
};
constexpr Conversion conversions[] = {
    {DataType::Integer, ToInteger},
    {DataType::Metric, ToMetric},
    {DataType::String, ToString},
    {DataType::Real, ToReal},
};

// An object converts itself, into the cell that refers to it when that is free.
DPKTSTR* ConvertObject(THRSTR* run, uint32_t target, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    const PacketGuard held(cell);
    ObjectCall object{cell->Object()};
    DataPacket result(mode != ResultMode::Fresh && cell->IsReusable() ? cell : nullptr);
    *error = object->ConvertToDataType(run, target, &result);
    return *error ? nullptr : result.packet;
}

DPKTSTR* Convert(THRSTR* run, uint32_t target, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    cell->DropDeadObject();
    if (cell->typeCode == target && mode != ResultMode::Fresh) return cell;
    if (cell->typeCode == DataType::ZymObject) return ConvertObject(run, target, cell, error, mode);
    for (const Conversion& row : conversions) {
        if (row.target != target) continue;
        DPKTSTR* result = row.convert(run, cell, error, mode);
        if (result || *error) return result;
    }
    *error = Status::InvalidDataType;
    return nullptr;
}

}  // namespace

DPKTSTR* ConvertPacketToType(THRSTR* run, uint32_t target, DPKTSTR* cell, int32_t* error,
                             uint32_t mode) {
    int32_t status = cell ? 0 : Status::InvalidDataType;
    DPKTSTR* result = cell ? Convert(run, target, cell, &status, mode) : nullptr;
    if (error) *error = status;
    return result;
}

template <class Value>
static int32_t Order(Value a, Value b) {
    return a == b ? 0 : a > b ? 1 : -1;
}

int32_t ComparePackets(DPKTSTR* a, DPKTSTR* b, int32_t* error, uint32_t caseFlag, uint32_t) {
    if (error) *error = 0;
    if (a->typeCode != b->typeCode) return -2;
    switch (a->typeCode) {
        case DataType::Null:
            return 0;
        case DataType::Integer:
        case DataType::Metric:
            return Order(a->value.integer, b->value.integer);
        case DataType::Real:
            return Order(a->value.real, b->value.real);
        case DataType::String:
        case DataType::VarName: {
            const int32_t order = caseFlag ? CompareText(a->value.text, b->value.text)
                                           : CompareTextNoCase(a->value.text, b->value.text);
            return Order(order, 0);
        }
        case DataType::ZymObject: {
            ObjectCall object{a->Object()};
            return object ? object->CompareObjects(b->Object()) : b->Object() != nullptr;
        }
    }
    return -2;
}

int32_t GetValueSize(DPKTSTR* cell) {
    auto* size = RowOfDataType(cell->typeCode).size;
    return size ? size(cell->value) : 1;
}
