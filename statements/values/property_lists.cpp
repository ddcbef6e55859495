// A list of properties, as FrameMaker's objects take and give them. Every option that is not one of
// the statement's own is a property: `New PropertyList NewVar(vList) SpaceAbove(6pt) KeepWithNext`.
#include "host/operations/given_properties.h"
#include "host/symbols/symbols.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"
#include "values/conversions.h"

namespace {

struct NewPropertyList {
    OwnedRecord<PropertyListValue> properties;
    const ZymCommandOption* target = nullptr;
};

int32_t TakeObject(THRSTR* run, ZymCommandOption& option, NewPropertyList& made) {
    IdValue id{};
    const int32_t status = TakeOption<GetArgAsId>(run, option, &id);
    made.properties.record.document = id.document;
    return status;
}

constexpr OptionRow<NewPropertyList> Options[] = {
    {"NewVar", FillTarget<&NewPropertyList::target>},
    {"Object", TakeObject},
    {"DocObject", TakeObject},
};

int32_t AddProperty(THRSTR* run, ZymCommandOption& option, PropertyListValue& properties) {
    const HostPropertyRow* row =
        FindPropertyByName(option.IsPositional() ? option.value.c_str() : option.name.c_str());
    return row ? AddPropertyOption(run, option, *row, properties) : Status::InvalidProperty;
}

}  // namespace

int32_t AddPropertyOption(THRSTR* run, ZymCommandOption& option, const HostPropertyRow& row,
                          PropertyListValue& properties) {
    option.used = 1;
    const bool bare = option.IsPositional();
    OwnedRecord<HostPropVal> property;
    property.record.identifier.number = static_cast<uint32_t>(row.code);
    property.record.value.type = bare ? DataType::Integer : row.type;
    if (!bare) {
        const Result value = EvalExprValue(run, &option);
        int32_t error =
            value ? ConvertValueToHost(run, *value, &property.record.value) : value.Status();
        if (!error) error = MoveToDocument(DocumentOfValue(*value), properties);
        if (error) return error;
    }
    if (!AdoptIntoList(properties.list, property.record)) return Status::MemoryFailure;
    property.record = {};
    return 0;
}

int32_t NewPropListValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewPropertyList made;
    const auto addProperty = [&](ZymCommandOption& option) {
        return AddProperty(run, option, made.properties.record);
    };
    if (const int32_t status =
            FillFromOptions(run, command, Options, made, command->options.first, addProperty))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::PropertyList>(run, made.target, made.properties.record);
}
