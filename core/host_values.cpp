// Values of scripts in the form that the host keeps in properties.
#include "core/conversions.h"
#include "core/result_packets.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/type_table.h"
#include "hostkit/kit.h"

using Value = DPKTSTR::Value;

namespace {

// Texts and lists are still the cell's.
struct HostForm {
    HostTypedValue value;
    HostElementRange elements;  // the host's value points here
};

constexpr TypeTable<void (*)(const Value& value, HostForm* form)> hostForms = {
    {DataType::Integer,
     [](const Value& value, HostForm* form) { form->value.integer = value.integer; }},
    {DataType::Metric,
     [](const Value& value, HostForm* form) { form->value.metric = value.metric; }},
    {DataType::String,
     [](const Value& value, HostForm* form) {
         form->value.text = value.text ? value.text : const_cast<char*>("");
     }},
    {DataType::Id,
     [](const Value& value, HostForm* form) { form->value.object = value.id.object; }},
    {DataType::Metrics,
     [](const Value& value, HostForm* form) { form->value.metrics = value.metrics; }},
    {DataType::Strings,
     [](const Value& value, HostForm* form) { form->value.strings = value.strings; }},
    {DataType::Points,
     [](const Value& value, HostForm* form) { form->value.points = value.points; }},
    {DataType::Tabs, [](const Value& value, HostForm* form) { form->value.tabs = value.tabs; }},
    {DataType::Ints, [](const Value& value, HostForm* form) { form->value.ints = value.ints; }},
    {DataType::UBytes, [](const Value& value, HostForm* form) { form->value.bytes = value.bytes; }},
    {DataType::UInts, [](const Value& value, HostForm* form) { form->value.uints = value.uints; }},
    {DataType::TextLoc,
     [](const Value& value, HostForm* form) {
         form->value.location = {value.textLoc.object, value.textLoc.offset};
     }},
    {DataType::TextRange,
     [](const Value& value, HostForm* form) {
         const TextRangeValue& range = value.textRange;
         form->value.range = {{range.beginObject, range.beginOffset},
                              {range.endObject, range.endOffset}};
     }},
    {DataType::ElementRange,
     [](const Value& value, HostForm* form) {
         const ElementRangeValue& range = value.elementRange;
         form->elements = {{range.beginParent, range.beginChild, range.beginOffset},
                           {range.endParent, range.endChild, range.endOffset}};
         form->value.elementRange = &form->elements;
     }},
};

int32_t Store(const DPKTSTR& cell, HostTypedValue* value) {
    HostForm form{.value = {.type = cell.typeCode}};
    hostForms[cell.typeCode](cell.value, &form);
    const bool complete = MakeOwnCopy(form.value);
    if (complete) std::swap(*value, form.value);
    FreeRecord(form.value);
    return complete ? 0 : Status::MemoryFailure;
}

}  // namespace

int32_t PacketToHostValue(DPKTSTR* cell, HostPropVal* property) {
    switch (cell->typeCode) {
        case DataType::Integer:
        case DataType::Metric:
        case DataType::Id:
        case DataType::TextLoc:
        case DataType::TextRange:
            return Store(*cell, &property->value);
        case DataType::String: {
            const HostTypedValue& former = property->value;
            const bool isSame =
                former.type == DataType::String && StrEqual(former.text, cell->value.text);
            return isSame ? 0 : Store(*cell, &property->value);
        }
        case DataType::Real: {  // the host knows lengths only
            FreeRecord(property->value);
            property->value = {.type = DataType::Metric};
            property->value.metric = PointsToMetric(cell->value.real);
            return 0;
        }
    }
    return Status::InvalidDataType;
}

int32_t ConvertPacketToHostValue(THRSTR* run, DPKTSTR* cell, HostTypedValue* value) {
    HostSetError(0);
    if (!hostForms[value->type]) return Status::UnknownProperty;
    int32_t error = 0;
    DPKTSTR* converted = ConvertPacketToType(run, value->type, cell, &error, ResultMode::Reuse);
    if (!converted) return error ? error : Status::InvalidDataType;
    error = Store(*converted, value);
    return error ? error : HostError();
}
