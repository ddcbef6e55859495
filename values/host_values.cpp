// Values of scripts in the form that the host keeps in properties.
#include "base/status.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "values/conversions.h"
#include "values/type_table.h"

namespace {

// Texts and lists are still the value's.
struct HostForm {
    HostTypedValue value;
    HostElementRange elements;  // the host's value points here
};

constexpr TypeTable<void (*)(const Value& value, HostForm* form)> hostForms = {
    {DataType::Integer,
     [](const Value& value, HostForm* form) { form->value.integer = value.AsInteger(); }},
    {DataType::Metric,
     [](const Value& value, HostForm* form) { form->value.metric = value.As<DataType::Metric>(); }},
    {DataType::String,
     [](const Value& value, HostForm* form) {
         form->value.text = const_cast<char*>(value.Characters());
     }},
    {DataType::Id,
     [](const Value& value, HostForm* form) { form->value.object = value.AsId().object; }},
    {DataType::Metrics,
     [](const Value& value, HostForm* form) {
         form->value.metrics = value.As<DataType::Metrics>();
     }},
    {DataType::Strings,
     [](const Value& value, HostForm* form) {
         form->value.strings = value.As<DataType::Strings>();
     }},
    {DataType::Points,
     [](const Value& value, HostForm* form) { form->value.points = value.As<DataType::Points>(); }},
    {DataType::Tabs,
     [](const Value& value, HostForm* form) { form->value.tabs = value.As<DataType::Tabs>(); }},
    {DataType::Ints,
     [](const Value& value, HostForm* form) { form->value.ints = value.As<DataType::Ints>(); }},
    {DataType::UBytes,
     [](const Value& value, HostForm* form) { form->value.bytes = value.As<DataType::UBytes>(); }},
    {DataType::UInts,
     [](const Value& value, HostForm* form) { form->value.uints = value.As<DataType::UInts>(); }},
    {DataType::TextLoc,
     [](const Value& value, HostForm* form) {
         form->value.location = value.As<DataType::TextLoc>().location;
     }},
    {DataType::TextRange,
     [](const Value& value, HostForm* form) {
         form->value.range = value.As<DataType::TextRange>().range;
     }},
    {DataType::ElementRange,
     [](const Value& value, HostForm* form) {
         form->elements = value.As<DataType::ElementRange>().range;
         form->value.elementRange = &form->elements;
     }},
};

void Store(const Value& value, HostTypedValue* host) {
    HostForm form{.value = {.type = value.Type()}, .elements = {}};
    hostForms[value.Type()](value, &form);
    MakeOwnContent(form.value);
    std::swap(*host, form.value);
    FreeRecord(form.value);
}

}  // namespace

int32_t ValueToHostProperty(const Value& value, HostPropVal* property) {
    switch (value.Type()) {
        case DataType::Integer:
        case DataType::Metric:
        case DataType::String:
        case DataType::Id:
        case DataType::TextLoc:
        case DataType::TextRange:
            Store(value, &property->value);
            return 0;
        case DataType::Real:  // the host knows lengths only
            Store(Value::Metric(PointsToMetric(value.AsReal())), &property->value);
            return 0;
    }
    return Status::InvalidDataType;
}

int32_t ConvertValueToHost(THRSTR* run, const Value& value, HostTypedValue* host) {
    HostSetError(0);
    if (!hostForms[host->type]) return Status::UnknownProperty;
    const Result converted = ConvertValue(run, host->type, value);
    if (!converted) return converted.Status();
    Store(*converted, host);
    return HostError();
}
