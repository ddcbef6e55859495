#include "values/conversions.h"

#include "values/called_values.h"
#include "values/converters.h"
#include "values/engine_services.h"
#include "values/reference.h"
#include "values/type_table.h"
#include "values/zym_object.h"

namespace {

// Objects convert themselves, so this gets the values that refer to one.
Result ConvertToObject(THRSTR*, const Value& value) {
    if (value.IsNull()) return Value();
    const bool isPointer =
        value.Is(DataType::ZymObjectPointer) || value.Is(DataType::ZymObjectReference);
    return isPointer ? Result(ReferenceOf(value).value) : NoSuchForm;
}

// A text names a procedure of the script that is running.
Result ConvertToSub(THRSTR* run, const Value& value) {
    if (!value.Is(DataType::String)) return NoSuchForm;
    if (value.AsText().empty()) return Failure{Status::MissingSubroutine};
    const ScriptProcedure found = engineServices.findProcedure(RunOrCurrent(run), value.AsText());
    return MakeSubValue(found.scriptName, value.AsText(), found.script, found.procedure);
}

constexpr TypeTable<Converter*> converters = {
    {DataType::Integer, ConvertToInteger},
    {DataType::Metric, ConvertToMetric},
    {DataType::String, ConvertToString},
    {DataType::Id, ConvertToId},
    {DataType::Metrics, ConvertToMetrics},
    {DataType::Strings, ConvertToStrings},
    {DataType::Points, ConvertToPoints},
    {DataType::Tabs, ConvertToTabs},
    {DataType::TextLoc, ConvertToTextLoc},
    {DataType::TextRange, ConvertToTextRange},
    {DataType::Attributes, ConvertToAttributes},
    {DataType::ElementRange, ConvertToElementRange},
    {DataType::AttributesEx, ConvertToAttributesEx},
    {DataType::Real, ConvertToReal},
    {DataType::Tab, ConvertToTab},
    {DataType::Point, ConvertToPoint},
    {DataType::ZymObject, ConvertToObject},
    {DataType::ElementLoc, ConvertToElementLoc},
    {DataType::Attribute, ConvertToAttribute},
    {DataType::AttributeEx, ConvertToAttributeEx},
    {DataType::SubVar, ConvertToSub},
};

}  // namespace

Result ConvertValue(THRSTR* run, uint32_t type, Value value) {
    if (value.Is(type)) return value;
    if (value.Is(DataType::ZymObject)) {
        ObjectCall object{value.AsObject()};
        if (object) {
            Result converted = object->ConvertToDataType(run, type);
            // An extension library may answer anything, and whoever asks reads it as that type.
            if (converted && !converted->Is(type)) return Failure{Status::InvalidDataType};
            return converted;
        }
        value = Value();
    }
    Converter* convert = converters[type];
    return convert ? convert(run, value) : NoSuchForm;
}

Result ConvertGiven(THRSTR* run, uint32_t type, Value value) {
    if (IsOfDocument(type) && value.IsNull() && value.NamesNothing())
        return Failure{Status::MissingObject};
    return ConvertValue(run, type, std::move(value));
}

std::string TextOfValue(THRSTR* run, const Value& value) {
    if (value.Is(DataType::String)) return std::string(value.AsText());
    const Result text = ConvertValue(RunOrCurrent(run), DataType::String, value);
    return text ? std::string(text->AsText()) : std::string();
}
