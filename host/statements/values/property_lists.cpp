// A list of properties, as FrameMaker's objects take and give them. Every option that is not one of
// the statement's own is a property: `New PropertyList NewVar(vList) SpaceAbove(6pt) KeepWithNext`.
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"

namespace {

constexpr CodeNameRow Words[] = {
    {ValueOption::NewVar, "NewVar"},
    {ValueOption::Object, "Object"},
    {ValueOption::Object, "DocObject"},
    {0, nullptr},
};

int32_t AddProperty(THRSTR* run, ZymCommandOption& option, HostPropValList& list) {
    // A bare property such as KeepWithNext has its name in the value of the option; one that is
    // given a value has it in the name.
    const HostPropertyRow* row =
        FindPropertyByName(option.IsPositional() ? option.value.c_str() : option.name.c_str());
    return row ? AddPropertyOption(run, option, *row, list) : Status::InvalidProperty;
}

}  // namespace

int32_t AddPropertyOption(THRSTR* run, ZymCommandOption& option, const HostPropertyRow& row,
                          HostPropValList& list) {
    option.used = 1;
    const bool bare = option.IsPositional();
    OwnedRecord<HostPropVal> property;
    property.record.identifier.number = static_cast<uint32_t>(row.code);
    // The type is set before the value is read, and ConvertValueToHost then gets this same record.
    // A bare option has no expression to evaluate, so it skips the conversion.
    property.record.value.type = bare ? DataType::Integer : row.type;
    if (!bare) {
        const Result value = EvalExprValue(run, &option);
        const int32_t error =
            value ? ConvertValueToHost(run, *value, &property.record.value) : value.Status();
        if (error) return error;
    }
    if (!AdoptIntoList(list, property.record)) return Status::MemoryFailure;
    // The list owns the contents now. Emptying the record keeps OwnedRecord from freeing them; on
    // the failing path above it still does.
    property.record = {};
    return 0;
}

int32_t NewPropListValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    OwnedRecord<PropertyListValue> properties;
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        if (&option == command->options.first) continue;
        uint32_t isWord = 0;
        const int32_t code = OptionCode(Words, option, &isWord);
        int32_t status = 0;
        // The flag decides, not the code: an option that Words does not contain is looked up as a
        // property, and an unknown name ends the statement with InvalidProperty.
        if (!isWord) {
            status = AddProperty(run, option, properties.record.list);
        } else if (code == ValueOption::NewVar) {
            status = TakeTarget(option, &target);
        } else {
            IdValue id{};
            status = TakeOption<GetArgAsId>(run, option, &id);
            // Only the document of the object is kept; with several Object options the last one
            // counts.
            properties.record.document = id.document;
        }
        if (status) return status;
    }
    if (!target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::PropertyList>(run, target, properties.record);
}
