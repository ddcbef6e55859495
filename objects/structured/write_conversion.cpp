// eXWCvt
#include <algorithm>

#include "engine/state/run_state.h"
#include "engine/state/struct_contexts.h"
#include "host/symbols/numbers.h"
#include "objects/structured/conversion_members.h"
#include "objects/structured/struct_objects.h"
#include "values/list_values.h"

namespace {

using namespace StructMethods;

using WriteObject = Conversion<DataType::StructWriteObject>;

// ---- The event ----

struct OptionalObject {
    static WriteObject Take(ArgumentReader& reader) { return WriteObject::TakeOptional(reader); }
};

Result Convert(const WriteObject& object) {
    StructApiSetErrorCode(0);
    THRSTR* run = RunOrCurrent(object.run);
    const HostWriteEvent* event = GetStructWriteContext(run, object);
    if (!event && object.isGiven) return Failure{Status::MissingObject};  // no longer there
    if (!event) return Value(StructApiGetErrorCode());
    const int32_t answer = StructApiDefaultWriteEvent(reinterpret_cast<uint64_t>(event), object);
    if (run) run->structWrite.result = answer;
    return Value(answer);
}

Value GetSrcAttrList(const WriteObject& object) {
    const HostWriteEvent* event = GetStructWriteContext(RunOrCurrent(object.run), object);
    const bool isElement = event && (event->type == StructWriteEvent::SwEvtBeginElement ||
                                     event->type == StructWriteEvent::SwEvtEndElement);
    if (!isElement) return Value();
    Value attributes = Value::CopyOf<DataType::AttributesEx>(event->attributes);
    if (ConvertsTexts()) ConvertFromHostInPlace(attributes.Change<DataType::AttributesEx>());
    return attributes;
}

// ---- Arguments ----

Value TakeTexts(ArgumentReader& reader) {
    Result texts = TextsOf(reader.run, reader.NextValue());
    reader.Fail(texts.Status());
    return texts ? texts.Take() : Value();
}
struct OptionalTexts {
    static Value Take(ArgumentReader& reader) {
        const Value texts = TakeTexts(reader);
        return texts.IsNull() ? NoTexts() : texts;
    }
};
struct Texts {
    static Value Take(ArgumentReader& reader) {
        Value texts = TakeTexts(reader);
        if (texts.IsNull()) reader.Lack();
        return texts;
    }
};

// Names of flags, as bits; unknown ones add nothing.
struct Flags {
    static std::optional<uint32_t> Take(ArgumentReader& reader) {
        const Value names = TakeTexts(reader);
        if (names.IsNull()) return {};
        return AttrFlagNamesToBits(names.As<DataType::Strings>());
    }
};

// ---- Conversion attributes ----

class ConversionAttribute {
  public:
    ConversionAttribute(uint64_t object, const char* name) {
        StructApiSetErrorCode(0);
        record_ = StructApiGetWriteCVAttr(object, name);
        isThere_ = !StructApiGetErrorCode();
    }
    ConversionAttribute(const ConversionAttribute&) = delete;
    ConversionAttribute& operator=(const ConversionAttribute&) = delete;
    ~ConversionAttribute() { StructApiFreeWriteCVAttr(&record_); }
    explicit operator bool() const { return isThere_; }
    HostStructAttribute& operator*() { return record_; }
    const HostStructAttribute& operator*() const { return record_; }

  private:
    HostStructAttribute record_{};
    bool isThere_;
};

Value GetCVAttrCount(uint64_t object) {
    const auto attributes =
        GiveBackLater<StructApiFreeWriteCVAttrList>(StructApiGetWriteCVAttrList(object));
    return Value(static_cast<int32_t>(attributes->count));
}
Value GetCVAttrNameList(uint64_t object) {
    const auto attributes =
        GiveBackLater<StructApiFreeWriteCVAttrList>(StructApiGetWriteCVAttrList(object));
    return NamesOf(*attributes);
}

int32_t AddCVAttr(uint64_t object, const char* name, const Value& values,
                  std::optional<uint32_t> flags) {
    const ToHost<HostStringList> texts(values.As<DataType::Strings>());
    if (!texts.IsComplete()) throw std::bad_alloc();
    StructApiSetErrorCode(0);
    return StructApiAddCVAttr(object, name, &texts.Get(), flags.value_or(0));
}
int32_t DeleteCVAttr(uint64_t object, const char* name) {
    StructApiSetErrorCode(0);
    return StructApiDeleteCVAttr(object, name);
}

Value SetCVAttrValue(uint64_t object, const char* name, const Value& values) {
    ConversionAttribute attribute(object, name);
    if (!attribute) return Value();
    StructApiFreeStringList(std::exchange((*attribute).values, nullptr));
    (*attribute).values = NewStructTexts(values);
    return Value(StructApiSetWriteCVAttr(object, &*attribute));
}
int32_t SetCVAttrFlags(uint64_t object, const char* name, std::optional<uint32_t> flags) {
    ConversionAttribute attribute(object, name);
    if (!attribute || !flags) return 0;
    (*attribute).flags = *flags;
    return StructApiSetWriteCVAttr(object, &*attribute);
}

Value GetCVAttrList(const WriteObject& object) {
    StructApiSetErrorCode(0);
    const auto attributes =
        GiveBackLater<StructApiFreeWriteCVAttrList>(StructApiGetWriteCVAttrList(object));
    return StructApiGetErrorCode() ? Value() : AttrListToDataList(object.run, &*attributes);
}

// Hands a list of records over; the host's list goes whatever happens.
template <auto convert, auto store, auto giveBack, class List>
Result StoreList(const WriteObject& object, const Value& records) {
    auto list = GiveBackLater<giveBack>(List{});
    const int32_t error = convert(object.run, records.As<DataType::DataList>(), &*list);
    if (error) return Failure{error};
    StructApiSetErrorCode(0);
    return Value(store(object, &*list));
}
constexpr auto SetCVAttrList = StoreList<DataListToAttrList, StructApiSetWriteCVAttrList,
                                         StructApiFreeWriteCVAttrList, HostStructAttributeList>;
constexpr auto SetCVTextList = StoreList<DataListToTextList, StructApiSetCVTextList,
                                         StructApiFreeCVTextList, HostStructTextList>;

// ---- Tables and text ----

// At most four parts, in their order; a name that is none leaves its place empty.
int32_t SetTableScanOrder(uint64_t object, const Value& parts) {
    const HostStringList& names = parts.As<DataType::Strings>();
    TableScanOrder order{};
    for (uint32_t i = 0; i < std::min<uint32_t>(names.count, std::size(order.parts)); ++i) {
        uint32_t found = 0;
        const int32_t part = TablePartCodeByName(names.items[i], &found);
        if (found) order.parts[i] = part;
    }
    StructApiSetErrorCode(0);
    return StructApiSetTableScanOrder(object, &order);
}

constexpr uint32_t plainText = 1;

Value GetCVText(uint64_t object) {
    StructApiSetErrorCode(0);
    const auto texts = GiveBackLater<StructApiFreeCVTextList>(StructApiGetCVTextList(object));
    if (StructApiGetErrorCode()) return Value();
    std::string joined;
    for (uint32_t i = 0; i < texts->count; ++i) {
        const HostStructTextItem& item = texts->items[i];
        if (item.kind == plainText && item.text) joined += item.text;
    }
    return ValueOfStruct(joined.c_str());
}
int32_t SetCVText(uint64_t object, const char* text) {
    HostStructTextItem item{plainText, {const_cast<char*>(text)}};
    const HostStructTextList texts{1, &item};
    StructApiSetErrorCode(0);
    return StructApiSetCVTextList(object, &texts);
}
Value GetCVTextList(const WriteObject& object) {
    StructApiSetErrorCode(0);
    const auto texts = GiveBackLater<StructApiFreeCVTextList>(StructApiGetCVTextList(object));
    return StructApiGetErrorCode() ? Value() : TextListToDataList(object.run, &*texts);
}

using AttributeFlag = CodeOf<AttrFlagCodeByName>;
using Property = CodeOf<ConvPropCodeByName>;
using Records = ValueOfType<DataType::DataList>;

constexpr ObjectMethod methods[] = {
    {"Convert", Ask<Convert, OptionalObject>},
    {"GetSrcAttrList", Ask<GetSrcAttrList, WriteObject>},
    {"GetCVAttrCount", Ask<GetCVAttrCount, WriteObject>},
    {"GetCVAttrNameList", AskTexts<GetCVAttrNameList, WriteObject>},
    {"AddCVAttr", Ask<AddCVAttr, WriteObject, Text, OptionalTexts, Flags>},
    {"DeleteCVAttr", Ask<DeleteCVAttr, WriteObject, Text>},
    {"GetCVAttrValueCount", Ask<Of<ConversionAttribute, CountValues>, WriteObject, Text>},
    {"GetCVAttrValue",
     Ask<Of<ConversionAttribute, GetValueAt>, WriteObject, Text, OptionalInteger>},
    {"GetCVAttrValueList", Ask<Of<ConversionAttribute, GetValues>, WriteObject, Text>},
    {"SetCVAttrValue", Ask<SetCVAttrValue, WriteObject, Text, Texts>},
    {"GetCVAttrFlags", Ask<Of<ConversionAttribute, GetFlags>, WriteObject, Text>},
    {"SetCVAttrFlags", Ask<SetCVAttrFlags, WriteObject, Text, Flags>},
    {"IsCVAttrFlagSet", Ask<Of<ConversionAttribute, IsFlagSet>, WriteObject, Text, AttributeFlag>},
    {"GetCVAttrList", Ask<GetCVAttrList, WriteObject>},
    {"SetCVAttrList", Ask<SetCVAttrList, WriteObject, Records>},
    {"GetPropNameList", Ask<GetPropNameList<StructApiGetWritePropNameList>, WriteObject>},
    {"GetPropValue", Ask<StructApiGetWritePropValue, WriteObject, Property>},
    {"SetTableScanOrder", Ask<SetTableScanOrder, WriteObject, Texts>},
    {"GetCVText", Ask<GetCVText, WriteObject>},
    {"SetCVText", Ask<SetCVText, WriteObject, Text>},
    {"GetCVTextList", Ask<GetCVTextList, WriteObject>},
    {"SetCVTextList", Ask<SetCVTextList, WriteObject, Records>},
};

}  // namespace

const ObjectMembers& EXWConvZymObject::Members() const {
    static constexpr ObjectMembers members{{}, methods};
    return members;
}
