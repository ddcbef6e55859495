#include "statements/new_rows.h"
#include "statements/values/values.h"
#include "values/data_space.h"

namespace {

constexpr NewRow Rows[] = {
    {"Integer", NewScalarValue, DataType::Integer},
    {"Metric", NewScalarValue, DataType::Metric},
    {"String", NewScalarValue, DataType::String},
    {"Object", NewScalarValue, DataType::Id},
    {"Real", NewScalarValue, DataType::Real},
    {"Tab", NewTabValue},
    {"Point", NewPointValue},
    {"MetricList", NewListValue, DataType::Metrics},
    {"StringList", NewListValue, DataType::Strings},
    {"IntList", NewListValue, DataType::Ints},
    {"UIntList", NewListValue, DataType::UInts},
    {"UByteList", NewListValue, DataType::UBytes},
    {"PointList", NewPointListValue},
    {"TabList", NewTabListValue},
    {"TextLoc", NewTextLocValue},
    {"TextRange", NewTextRangeValue},
    {"ElementLoc", NewElementLocValue},
    {"ElementRange", NewElementRangeValue},
    {"PropList", NewPropListValue},
    {"PropertyList", NewPropListValue},
    {"LibVar", NewScriptRefValue, DataType::LibVar},
    {"ScriptVar", NewScriptRefValue, DataType::ScriptVar},
    {"SubVar", NewScriptRefValue, DataType::SubVar},
    {"Attribute", NewAttributeValue, DataType::Attribute},
    {"AttributeList", NewAttributeValue, DataType::Attributes},
    {"AttributeEx", NewAttributeExValue, DataType::AttributeEx},
    {"AttributeExList", NewAttributeExValue, DataType::AttributesEx},
    {"AttributeDef", NewAttributeDefValue, DataType::AttributeDef},
    {"AttributeDefList", NewAttributeDefValue, DataType::AttributeDefs},
    {"DataRecord", NewDataRecordValue, ZymDataRecord::Plain},
    {"StructuredAttribute", NewDataRecordValue, ZymDataRecord::Attribute},
    {"StructuredTextItem", NewDataRecordValue, ZymDataRecord::TextItem},
    {"DataList", NewDataListValue},
};

}  // namespace

const std::span<const NewRow> NewValueRows = Rows;
