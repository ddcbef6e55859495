#include "objects/structured/records.h"

#include <algorithm>
#include <new>

#include "base/code_names.h"
#include "base/text.h"
#include "engine/members/members.h"
#include "engine/state/struct_values.h"
#include "host/operations/text_conversion.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/list_items.h"

namespace {

constexpr uint32_t entityDefinition = 5;  // a kind of record, beside those of ZymDataRecord
constexpr uint32_t flagBits[] = {1, 2, 4, 8, 16, 32};

Value TextOrEmpty(const char* text) {
    return text ? ValueOfStruct(text) : Value("");
}

// ---- Towards the script ----

template <class Item, class Make>
Value ToDataList(const HostList<Item>& items, Make make) {
    constexpr int32_t step = 10;
    ZymDataList list(std::max(static_cast<int32_t>(items.count), step), step);
    for (uint32_t i = 0; i < items.count; ++i) list.Append(make(items.items[i]), step);
    return Value::Adopt<DataType::DataList>(std::move(list));
}

Value ValuesOf(const HostStructStrings* texts) {
    constexpr int32_t step = 10;
    const int32_t count = StructApiStringListCount(texts);
    ZymDataList list(std::max(count, step), step);
    for (int32_t i = 0; i < count; ++i)
        if (const char* text = StructApiStringListItem(texts, i))
            list.Append(ValueOfStruct(text), step);
    return Value::Adopt<DataType::DataList>(std::move(list));
}

class RecordMaker {
  public:
    RecordMaker(THRSTR* run, uint32_t kind) : run_(run), record_(kind) {}
    RecordMaker& Add(const char* name, Value value) {
        SetOrCreateVar(record_, run_, name, std::move(value));
        return *this;
    }
    Value Take() { return Value::Adopt<DataType::DataRecord>(std::move(record_)); }

  private:
    THRSTR* run_;
    ZymDataRecord record_;
};

// ---- Towards FrameMaker ----

// Null when the record has no such field.
Value FieldOf(const ZymDataRecord& record, const char* name) {
    EVar* field = record.Find(NameKey(name));
    return field ? field->GetData() : Value();
}

int32_t RecordFlagIsSet(const ZymDataRecord& record, uint32_t bit) {
    const Value flag = FieldOf(record, AttrFlagNameByCode(static_cast<int32_t>(bit)));
    return flag.Is(DataType::Integer) && flag.AsInteger() != 0;
}

char* StructTextOf(const Value& text) {
    const ToHost<char*> converted(const_cast<char*>(text.Characters()));
    char* copy = converted.IsComplete() ? StructApiDupString(converted.Get()) : nullptr;
    return copy ? copy : throw std::bad_alloc();
}

class StructTexts {
  public:
    explicit StructTexts(int32_t room) : texts_(StructApiNewStringList(std::max(room, 1))) {
        if (!texts_) throw std::bad_alloc();
    }
    StructTexts(const StructTexts&) = delete;
    StructTexts& operator=(const StructTexts&) = delete;
    ~StructTexts() {
        if (texts_) StructApiFreeStringList(texts_);
    }
    void Add(const char* text) {
        const ToHost<char*> converted(const_cast<char*>(text));
        if (!converted.IsComplete()) throw std::bad_alloc();
        StructApiAppendString(texts_, converted.Get());
    }
    HostStructStrings* Release() { return std::exchange(texts_, nullptr); }

  private:
    HostStructStrings* texts_;
};

int32_t RecordToAttr(THRSTR* run, const ZymDataRecord& record, HostStructAttribute& attribute) {
    const Value name = FieldOf(record, "AttrName");
    if (name.Is(DataType::String)) attribute.name = StructTextOf(name);
    for (uint32_t bit : flagBits)
        if (RecordFlagIsSet(record, bit)) attribute.flags |= bit;
    const Result values = TextsOf(run, FieldOf(record, "AttrValues"));
    if (values) attribute.values = NewStructTexts(*values);
    return values.Status();
}

constexpr uint32_t plainText = 1, characterNumber = 2;
constexpr CodeNameRow textItemTypes[] = {{plainText, "Text"},
                                         {characterNumber, "NumericCharRef"},
                                         {3, "NamedCharRef"},
                                         {4, "EntityRef"},
                                         {0, nullptr}};

int32_t RecordToTextItem(THRSTR* run, const ZymDataRecord& record, HostStructTextItem& item) {
    const Value type = FieldOf(record, "TextItemType"), data = FieldOf(record, "TextData");
    const Result text = data.IsNull() ? Value("") : ConvertValue(run, DataType::String, data);
    if (!text) return text.Status();
    uint32_t found = 0;
    const int32_t kind =
        type.Is(DataType::String) ? LookupCodeByName(textItemTypes, type.Characters(), &found) : 0;
    item.kind = found ? static_cast<uint32_t>(kind) : plainText;
    char* const converted = StructTextOf(*text);
    // The record has room for one byte: a longer character goes as a text.
    if (const uint32_t length = GetCharByteLength(converted);
        item.kind == characterNumber && length > 1) {
        converted[length] = 0;
        item.kind = plainText;
    }
    if (item.kind == characterNumber) {
        item.character = static_cast<uint8_t>(*converted);
        StructApiFreeString(converted);
    } else {
        item.text = converted;
    }
    return 0;
}

template <class Item, class Fill>
int32_t FillHostList(THRSTR* run, const ZymDataList& list, HostList<Item>& into, Fill fill) {
    if (!list.count) return 0;
    const auto count = static_cast<uint32_t>(list.count);
    into.items = static_cast<Item*>(StructApiAlloc(count * sizeof(Item), 0));
    if (!into.items) throw std::bad_alloc();
    std::fill_n(into.items, count, Item{});
    into.count = count;
    for (uint32_t i = 0; i < count; ++i) {
        Result element = list.GetValueAt(static_cast<int32_t>(i) + 1);
        if (element) element = FollowReference(run, element.Take(), false);
        if (!element) return element.Status();
        if (!element->Is(DataType::DataRecord)) continue;
        if (const int32_t error = fill(run, element->As<DataType::DataRecord>(), into.items[i]))
            return error;
    }
    return 0;
}

}  // namespace

Result TextsOf(THRSTR* run, Value value) {
    if (value.IsNull()) return value;
    const bool isList =
        value.Is(DataType::DataList) || value.AsObject() || IsHostList(value.Type());
    if (isList) return ConvertValue(run, DataType::Strings, std::move(value));
    const Result text = ConvertValue(run, DataType::String, std::move(value));
    if (!text) return text;
    char* only = const_cast<char*>(text->Characters());
    return Value::CopyOf<DataType::Strings>({1, &only});
}

HostStructStrings* NewStructTexts(const Value& texts) {
    if (texts.IsNull()) return nullptr;
    const HostStringList& list = texts.As<DataType::Strings>();
    StructTexts made(static_cast<int32_t>(list.count));
    for (uint32_t i = 0; i < list.count; ++i) made.Add(list.items[i]);
    return made.Release();
}

Value AttrToRecord(THRSTR* run, const HostStructAttribute* attribute) {
    if (!attribute) return Value();
    RecordMaker record(run, ZymDataRecord::Attribute);
    record.Add("AttrName", TextOrEmpty(attribute->name))
        .Add("AttrValues", ValuesOf(attribute->values));
    for (uint32_t bit : flagBits)
        record.Add(AttrFlagNameByCode(static_cast<int32_t>(bit)),
                   Value(int32_t{(attribute->flags & bit) != 0}));
    return record.Take();
}
Value AttrListToDataList(THRSTR* run, const HostStructAttributeList* attributes) {
    if (!attributes) return Value();
    return ToDataList(*attributes, [run](const HostStructAttribute& attribute) {
        return AttrToRecord(run, &attribute);
    });
}

Value EntityDefToRecord(THRSTR* run, const HostEntityDef* definition) {
    if (!definition) return Value();
    return RecordMaker(run, entityDefinition)
        .Add("EntityName", TextOrEmpty(definition->name))
        .Add("EntityText", TextOrEmpty(definition->text))
        .Add("EntityScope", Value(EntityKindNameByCode(static_cast<int32_t>(definition->scope))))
        .Add("EntityType", Value(EntityTypeNameByCode(static_cast<int32_t>(definition->type))))
        .Add("IsExternal", Value(definition->isExternal))
        .Add("PubId", TextOrEmpty(definition->publicId))
        .Add("SysId", TextOrEmpty(definition->systemId))
        .Add("NName", TextOrEmpty(definition->notation))
        .Add("DataAttrVals", AttrListToDataList(run, &definition->dataAttributes))
        .Take();
}

Value TextItemToRecord(THRSTR* run, const HostStructTextItem& item) {
    const char* type = LookupNameByCode(textItemTypes, static_cast<int32_t>(item.kind));
    const char character[] = {static_cast<char>(item.character), 0};
    const char* text = item.kind == characterNumber ? character : item.text;
    return RecordMaker(run, ZymDataRecord::TextItem)
        .Add("TextItemType", Value(type ? type : "Unknown"))
        .Add("TextData", TextOrEmpty(type ? text : nullptr))
        .Take();
}
Value TextListToDataList(THRSTR* run, const HostStructTextList* texts) {
    if (!texts) return Value();
    return ToDataList(
        *texts, [run](const HostStructTextItem& item) { return TextItemToRecord(run, item); });
}

int32_t DataListToAttrList(THRSTR* run, const ZymDataList& list,
                           HostStructAttributeList* attributes) {
    return FillHostList(run, list, *attributes, RecordToAttr);
}
int32_t DataListToTextList(THRSTR* run, const ZymDataList& list, HostStructTextList* texts) {
    return FillHostList(run, list, *texts, RecordToTextItem);
}
