// eXRCvt
#include "base/strings.h"
#include "engine/state/run_state.h"
#include "engine/state/struct_contexts.h"
#include "host/symbols/numbers.h"
#include "objects/structured/conversion_members.h"
#include "objects/structured/struct_objects.h"
#include "values/list_values.h"

namespace {

using namespace StructMethods;

using ReadObject = Conversion<DataType::StructReadObject>;

// ---- The event ----

Result Convert(const ReadObject& object) {
    THRSTR* run = RunOrCurrent(object.run);
    const HostReadEvent* event = GetStructReadContext(run, object);
    if (!event) return Failure{Status::MissingObject};  // it is no longer there
    const int32_t answer = StructApiDefaultReadEvent(reinterpret_cast<uint64_t>(event), object);
    if (run) run->structRead.result = answer;
    return Value(answer);
}

// Null when the event is not about an element.
const HostStructAttributeList* SourceAttributes(uint64_t object) {
    const HostReadEvent* event = GetStructReadContext(execution.run, object);
    const bool isElement = event && (event->type == StructReadEvent::SrEvtBeginElement ||
                                     event->type == StructReadEvent::SrEvtEndElement);
    return isElement ? &event->attributes : nullptr;
}

Value GetSrcAttrList(const ReadObject& object) {
    return AttrListToDataList(object.run, SourceAttributes(object));
}
Value GetSrcAttrCount(uint64_t object) {
    const HostStructAttributeList* attributes = SourceAttributes(object);
    return attributes ? Value(static_cast<int32_t>(attributes->count)) : Value();
}
Value GetSrcAttrNameList(uint64_t object) {
    const HostStructAttributeList* attributes = SourceAttributes(object);
    return attributes ? NamesOf(*attributes) : Value();
}

// The case of the name counts. The last one of a name holds.
class SourceAttribute {
  public:
    SourceAttribute(uint64_t object, const char* name) {
        const HostStructAttributeList* attributes = SourceAttributes(object);
        for (uint32_t i = 0; attributes && i < attributes->count; ++i)
            if (StrEqual(attributes->items[i].name, name)) found_ = &attributes->items[i];
    }
    explicit operator bool() const { return found_; }
    const HostStructAttribute& operator*() const { return *found_; }

  private:
    const HostStructAttribute* found_ = nullptr;
};

// ---- Attributes and properties of the object ----

// A record that FrameMaker gave, as a value of the script.
template <uint32_t Type>
Value CopyOfHostRecord(ContentOf<Type>& record) {
    if (ConvertsTexts()) ConvertFromHostInPlace(record);
    return Value::CopyOf<Type>(record);
}

Value GetCVAttr(uint64_t object, const char* name) {
    StructApiSetErrorCode(0);
    auto attribute = GiveBackLater<StructApiFreeReadCVAttr>(StructApiGetReadCVAttr(object, name));
    const bool isThere = !StructApiGetErrorCode() && attribute->name && *attribute->name;
    return isThere ? CopyOfHostRecord<DataType::AttributeEx>(*attribute) : Value();
}
Value GetCVAttrList(uint64_t object) {
    StructApiSetErrorCode(0);
    auto attributes =
        GiveBackLater<StructApiFreeReadCVAttrList>(StructApiGetReadCVAttrList(object));
    return StructApiGetErrorCode() ? Value()
                                   : CopyOfHostRecord<DataType::AttributesEx>(*attributes);
}

template <auto store, class Record>
int32_t Store(uint64_t object, const Record& record) {
    const ToHost<Record> converted(record);
    if (!converted.IsComplete()) throw std::bad_alloc();
    return store(object, &converted.Get());
}
int32_t SetCVAttr(uint64_t object, const Value& attribute) {
    return Store<StructApiSetReadCVAttr>(
        object, attribute.Is(DataType::Attribute)
                    ? AttributeExFromAttribute(attribute.As<DataType::Attribute>())
                    : attribute.As<DataType::AttributeEx>());
}
int32_t SetCVAttrList(uint64_t object, const Value& attributes) {
    if (attributes.Is(DataType::AttributesEx))
        return Store<StructApiSetReadCVAttrList>(object, attributes.As<DataType::AttributesEx>());
    // The texts stay those of the plain list.
    const HostAttributeList& plain = attributes.As<DataType::Attributes>();
    std::vector<HostAttributeEx> extended;
    for (uint32_t i = 0; i < plain.count; ++i)
        extended.push_back(AttributeExFromAttribute(plain.items[i]));
    return Store<StructApiSetReadCVAttrList>(object,
                                             HostAttributeExList{plain.count, extended.data()});
}

Value GetInsertedTablePartElementName(uint64_t object, int32_t part) {
    StructApiSetErrorCode(0);
    const StructOwned<char> name(StructApiGetInsertedTablePartElementName(object, part));
    if (StructApiGetErrorCode()) return Value();
    return ValueOfStruct(name ? static_cast<const char*>(name.get()) : "");
}

using AttributeFlag = CodeOf<AttrFlagCodeByName>;
using Property = CodeOf<ConvPropCodeByName>;
using TablePart = CodeOf<TablePartCodeByName>;
using Attribute = ValueOfType<DataType::AttributeEx, DataType::Attribute>;
using Attributes = ValueOfType<DataType::AttributesEx, DataType::Attributes>;

constexpr ObjectMethod methods[] = {
    {"Convert", Ask<Convert, ReadObject>},
    {"GetSrcAttrList", Ask<GetSrcAttrList, ReadObject>},
    {"GetSrcAttrCount", Ask<GetSrcAttrCount, ReadObject>},
    {"GetSrcAttrNameList", AskTexts<GetSrcAttrNameList, ReadObject>},
    {"GetSrcAttrValue", Ask<Of<SourceAttribute, GetValueAt>, ReadObject, Text, OptionalInteger>},
    {"GetSrcAttrValueList", Ask<Of<SourceAttribute, GetValues>, ReadObject, Text>},
    {"GetSrcAttrValueCount", Ask<Of<SourceAttribute, CountValues>, ReadObject, Text>},
    {"GetSrcAttrFlags", Ask<Of<SourceAttribute, GetFlags>, ReadObject, Text>},
    {"IsSrcAttrFlagSet", Ask<Of<SourceAttribute, IsFlagSet>, ReadObject, Text, AttributeFlag>},
    {"GetCVAttr", Ask<GetCVAttr, ReadObject, Text>},
    {"SetCVAttr", Ask<SetCVAttr, ReadObject, Attribute>},
    {"GetCVAttrList", Ask<GetCVAttrList, ReadObject>},
    {"SetCVAttrList", Ask<SetCVAttrList, ReadObject, Attributes>},
    {"GetPropNameList", Ask<GetPropNameList<StructApiGetReadPropNameList>, ReadObject>},
    {"GetPropValue", Ask<StructApiGetReadPropValue, ReadObject, Property>},
    {"SetPropValue", Ask<StructApiSetReadPropValue, ReadObject, Property, Text>},
    {"GetInsertedTablePartElementName",
     Ask<GetInsertedTablePartElementName, ReadObject, TablePart>},
    {"SetInsertedTablePartElementName",
     Ask<StructApiSetInsertedTablePartElementName, ReadObject, TablePart, Text>},
};

}  // namespace

const ObjectMembers& EXRConvZymObject::Members() const {
    static constexpr ObjectMembers members{{}, methods};
    return members;
}
