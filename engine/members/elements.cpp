// Elements: `value[index]`.
#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"
#include "engine/members/members.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/list_items.h"
#include "values/zym_object.h"

namespace {

Result GetTextElement(const Value& value, const Value& index) {
    std::string_view element;
    if (!FindTextElement(value, index, &element)) return Failure{Status::OutOfRange};
    return Value(element);
}

Result GetListItem(const Value& value, const Value& index) {
    const int32_t position = FindListPosition(index, CountListItems(value));
    return position ? Result(ListItem(value, static_cast<uint32_t>(position - 1)))
                    : Failure{Status::OutOfRange};
}

Result GetDataListItem(const Value& value, const Value& index) {
    const ZymDataList& list = value.As<DataType::DataList>();
    int32_t position = 0;
    bool notAnElement = false;
    const int32_t error = NormalizeListIndex(index, list.count, &position, &notAnElement);
    if (error) return Failure{error};
    return notAnElement ? Result(Value::Missing(Absence::NeverSet)) : list.GetValueAt(position);
}

// A field by its name or by its number.
Result GetFieldAt(const Value& value, const Value& index) {
    const ZymDataRecord& record = value.As<DataType::DataRecord>();
    EVar* field = index.Is(DataType::String) ? record.Find(NameKey(index.AsText()))
                                             : record.At(index.AsInteger() - 1);
    return field ? field->GetData() : Value::Missing(Absence::NeverSet);
}

// Everything else is a single element.
Result GetSingle(const Value& value, const Value& index) {
    return index.AsInteger() == 1 ? value : Value(0);
}

// An index that is no number yet may be an object, whose number can come from a script.
template <auto Get>
Result GetByNumber(THRSTR* run, const Value& value, const Value& index) {
    if (index.Is(DataType::Integer)) return Get(value, index);
    const Value whole = value;
    const Result number = ConvertValue(run, DataType::Integer, index);
    return Get(whole, number ? *number : Value(0));
}

// An object that has no index of its own may have a value that does.
Result GetOfObject(THRSTR* run, ZymObjectInterface* target, const Value& index) {
    ObjectCall object{target};
    if (object->ExposesDataPointer()) {
        const Result data = object->GetDataPointer(run);
        return data ? GetValueElement(run, *data, index) : Failure{Status::NoIndex};
    }
    Result element = object->GetValueByIndex(run, index);
    if (element.Status() != Status::NoIndex) return element;
    const Result data = object->GetDataPointer(run);
    return data ? GetValueElement(run, *data, index) : element;
}

}  // namespace

bool FindTextElement(const Value& value, const Value& index, std::string_view* element) {
    const bool isText = value.Is(DataType::String);
    if (!isText && !value.Is(DataType::Strings)) return false;
    const uint32_t count = isText ? static_cast<uint32_t>(value.TextOf().CountCharacters())
                                  : value.As<DataType::Strings>().count;
    const int32_t position = FindListPosition(index, count);
    if (!position) return false;
    if (!isText) {
        *element = View(value.As<DataType::Strings>().items[position - 1]);
        return true;
    }
    const char* character = value.TextOf().FindCharacter(position - 1);
    if (character) *element = {character, static_cast<size_t>(GetCharByteLength(character))};
    return character;
}

Result GetValueElement(THRSTR* run, const Value& value, const Value& index) {
    switch (value.Type()) {
        case DataType::String:
        case DataType::Strings:
            return GetTextElement(value, index);
        case DataType::DataList:
            return GetDataListItem(value, index);
        case DataType::DataRecord:
            return index.Is(DataType::String) ? GetFieldAt(value, index)
                                              : GetByNumber<GetFieldAt>(run, value, index);
        case DataType::ZymObject:
            if (ZymObjectInterface* object = value.AsObject())
                return GetOfObject(run, object, index);
    }
    if (IsHostList(value.Type())) return GetListItem(value, index);
    if (!value.IsReference() && !value.Is(DataType::VarName))
        return GetByNumber<GetSingle>(run, value, index);
    const Result reached = FollowReference(run, value, false);
    return reached ? GetValueElement(run, *reached, index) : reached;
}
