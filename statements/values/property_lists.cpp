// A list of properties, as FrameMaker's objects take and give them. Every option that is not one of
// the statement's own is a property: `New PropertyList NewVar(vList) SpaceAbove(6pt) KeepWithNext`.
#include "engine/members/value_members.h"
#include "host/operations/given_properties.h"
#include "host/symbols/symbols.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"
#include "values/conversions.h"

namespace {

struct NewPropertyList {
    HostId document = 0;
    std::deque<PropertyOption> properties;
    const ZymCommandOption* target = nullptr;
};

int32_t TakeObject(THRSTR* run, ZymCommandOption& option, NewPropertyList& made) {
    IdValue id{};
    const int32_t status = TakeOption<GetArgAsId>(run, option, &id);
    made.document = id.document;
    return status;
}

constexpr OptionRow<NewPropertyList> Options[] = {
    {"NewVar", FillTarget<&NewPropertyList::target>},
    {"Object", TakeObject},
    {"DocObject", TakeObject},
};

int32_t TakeProperty(THRSTR* run, ZymCommandOption& option, NewPropertyList& made) {
    const HostPropertyRow* row =
        FindPropertyByName(option.IsPositional() ? option.value.c_str() : option.name.c_str());
    return row ? TakePropertyOption(run, option, *row, made.properties) : Status::InvalidProperty;
}

}  // namespace

int32_t TakePropertyOption(THRSTR* run, ZymCommandOption& option, const HostPropertyRow& row,
                           std::deque<PropertyOption>& properties) {
    option.used = 1;
    const bool bare = option.IsPositional();
    auto& [property, document] = properties.emplace_back();
    property.record.identifier.number = static_cast<uint32_t>(row.code);
    property.record.value.type = bare ? DataType::Integer : row.type;
    if (bare) return 0;
    Result value = EvalAsProperty(run, &option, row);
    if (!value) return value.Status();
    value = GivenTo(run, row, *value);
    if (LacksFont(value)) {
        properties.pop_back();
        return 0;
    }
    document = DocumentOfValue(*value);
    return ConvertValueToHost(run, *value, &property.record.value);
}

int32_t NewPropListValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewPropertyList made;
    const auto takeProperty = [&](ZymCommandOption& option) {
        return TakeProperty(run, option, made);
    };
    if (const int32_t status =
            FillFromOptions(run, command, Options, made, command->options.first, takeProperty))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    OwnedRecord<PropertyListValue> list({made.document, {}});
    for (auto& [property, document] : made.properties)
        if (const int32_t status =
                PutProperty(list.record, property.record, document ? document : made.document))
            return status;
    return AssignValue<DataType::PropertyList>(run, made.target, list.record);
}
