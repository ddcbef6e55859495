#include "core/conversions.h"

#include "core/converters.h"
#include "core/engine_services.h"
#include "core/strings.h"
#include "core/type_table.h"
#include "core/zym_object.h"

namespace {

// ---- Script objects and procedures ----

// Objects convert themselves, so these get the values that refer to one.
bool RefersToObject(const DPKTSTR& cell) {
    return cell.IsNull() || cell.typeCode == DataType::ZymObjectPointer ||
           cell.typeCode == DataType::ZymObjectReference;
}
template <const auto& MakeResult>
DPKTSTR* ConvertToObject(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    return RefersToObject(*cell) ? MakeResult(run, cell, cell->Object(), error, mode)
                                 : NoSuchForm(error);
}

// A text names a procedure of the script that is running.
DPKTSTR* ConvertPacketToSubVar(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    if (cell->typeCode != DataType::String) return NoSuchForm(error);
    const char* name = cell->value.text;
    if (View(name).empty()) {
        *error = Status::MissingSubroutine;
        return nullptr;
    }
    const ScriptProcedure found = engineServices.findProcedure(RunOrCurrent(run), name);
    return MakeResultSubVarByName(run, cell, found.scriptName, name, found.script, found.procedure,
                                  error, mode);
}

// A channel belongs to its run and has no second form, nor a copy.
DPKTSTR* ConvertPacketToFile(THRSTR*, DPKTSTR* cell, int32_t* error, uint32_t) {
    return cell->typeCode == DataType::File ? nullptr : NoSuchForm(error);
}

constexpr TypeTable<Converter*> converters = {
    {DataType::Integer, ConvertPacketToInteger},
    {DataType::Metric, ConvertPacketToMetric},
    {DataType::String, ConvertPacketToString},
    {DataType::Id, ConvertPacketToId},
    {DataType::Metrics, ConvertPacketToMetrics},
    {DataType::Strings, ConvertPacketToStrings},
    {DataType::Points, ConvertPacketToPoints},
    {DataType::Tabs, ConvertPacketToTabs},
    {DataType::TextLoc, ConvertPacketToTextLoc},
    {DataType::TextRange, ConvertPacketToTextRange},
    {DataType::Attributes, ConvertPacketToAttributes},
    {DataType::ElementRange, ConvertPacketToElementRange},
    {DataType::AttributesEx, ConvertPacketToAttributesEx},
    {DataType::Real, ConvertPacketToReal},
    {DataType::Tab, ConvertPacketToTab},
    {DataType::Point, ConvertPacketToPoint},
    {DataType::File, ConvertPacketToFile},
    {DataType::ZymObject, ConvertToObject<MakeResultZymObject>},
    {DataType::ElementLoc, ConvertPacketToElementLoc},
    {DataType::Attribute, ConvertPacketToAttribute},
    {DataType::AttributeEx, ConvertPacketToAttributeEx},
    {DataType::SubVar, ConvertPacketToSubVar},
    {DataType::ZymObjectPointer, ConvertToObject<MakeResultZymObjectPointerTo>},
    {DataType::ZymObjectReference, ConvertToObject<MakeResultZymObjectReferenceTo>},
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
    if (!cell) return NoSuchForm(error);
    cell->DropDeadObject();
    if (cell->typeCode == target && mode != ResultMode::Fresh) return cell;
    if (cell->typeCode == DataType::ZymObject) return ConvertObject(run, target, cell, error, mode);
    Converter* convert = converters[target];
    return convert ? convert(run, cell, error, mode) : NoSuchForm(error);
}

}  // namespace

DPKTSTR* ConvertPacketToType(THRSTR* run, uint32_t target, DPKTSTR* cell, int32_t* error,
                             uint32_t mode) {
    int32_t status = 0;
    DPKTSTR* result = Convert(run, target, cell, &status, mode);
    if (error) *error = status;
    return result;
}
