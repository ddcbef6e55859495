// Assigning to members and elements, of whatever they are a part.
//
// There is one way for all: a part whose place the engine can reach is changed there; any other is
// read, changed and put back, by the row of its member, into its list, its object or FrameMaker. A
// text, a list or a record on the way is thereby changed in the variable that holds it.
#include "base/format.h"
#include "base/stack_guard.h"
#include "base/text.h"
#include "base/utilities.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/conversions.h"
#include "values/data_list.h"
#include "values/data_space.h"
#include "values/engine_services.h"
#include "values/list_items.h"
#include "values/zym_object.h"

namespace {

using Keys = std::span<const PartKey>;

// The new value in the type that its place has.
Result ConvertNewValue(THRSTR* run, uint32_t type, Value value) {
    if (!type) return value;
    Result converted = ConvertGiven(run, type, std::move(value));
    if (!converted && type == DataType::Id) return Failure{Status::WrongDataType};
    return converted;
}

// What a value of these types stands for is changed itself; the value stays.
bool StandsForAnother(const Value& value) {
    return value.Is(DataType::Id) || value.Is(DataType::ZymObject) ||
           value.Is(DataType::StructReadObject) || value.Is(DataType::StructWriteObject) ||
           value.IsPointer() || value.IsReference();
}
bool IsPlace(const Value& value) {
    return IsOfDocument(value.Type()) && !value.Is(DataType::Id);
}

// Its text and its properties are the document's.
bool IsDocumentsOwn(const Value& place, Keys keys) {
    const Member* member = keys[0].isIndex ? nullptr : MeaningOf(place, keys[0].value).row;
    return member && (EqualNoCase(member->name, "Text") || EqualNoCase(member->name, "Props"));
}
bool Stays(const Value& value, Keys keys) {
    return StandsForAnother(value) || (IsPlace(value) && IsDocumentsOwn(value, keys));
}

// Changes a part that was read, and has it put back where that is needed.
template <class PutBack>
int32_t ChangePart(THRSTR* run, Result part, Keys rest, Value value, PutBack putBack) {
    if (!part) return part.Status();
    const bool stays = Stays(*part, rest);
    const Value former = IsPlace(*part) ? *part : Value();
    const int32_t status = AssignPart(run, *part, rest, std::move(value));
    if (status || stays) return status;
    // What the place leads to was changed, such as its object.
    return part->SharesContent(former) ? 0 : putBack(part.Take());
}

// ---- Members ----

// Scripts rely on it that nothing happens. But who assigns to the font of a text expects it to look
// so.
int32_t ChangeNothing(THRSTR* run, const Value& whole, std::string_view member) {
    engineServices.warn(RunOrCurrent(run), FormatText("%s has no %s that could be changed",
                                                      GetValueTypeName(whole), member));
    return 0;
}

// Of a whole text, whose parts look different: they keep all that isn't assigned.
int32_t AssignProperty(THRSTR* run, Value& text, const Member& properties, Keys keys, Value value) {
    Value changed =
        Value::Adopt<DataType::PropertyList>({DocumentOfValue(text), HostPropValList{}});
    if (keys.size() > 1) {
        Result property = GetValueProperty(run, text, keys[0].value);
        if (!property) return property.Status();
        if (const int32_t status = AssignPart(run, *property, keys.subspan(1), std::move(value)))
            return status;
        value = property.Take();
    }
    const int32_t status = AssignPart(run, changed, keys.first(1), std::move(value));
    return status ? status : properties.set(run, text, changed);
}

int32_t AssignMember(THRSTR* run, Value& whole, const Member& member, Keys rest, Value value) {
    if (rest.empty()) {
        // What is imported or exported is given such members without a word.
        const bool isConverted =
            whole.Is(DataType::StructReadObject) || whole.Is(DataType::StructWriteObject);
        if (!member.set) return isConverted ? 0 : ChangeNothing(run, whole, member.name);
        const Result converted = ConvertNewValue(run, member.takes, std::move(value));
        return converted ? member.set(run, whole, *converted) : converted.Status();
    }
    if (!member.get && member.takes == DataType::PropertyList)
        return AssignProperty(run, whole, member, rest, std::move(value));
    if (!member.get) return 0;
    return ChangePart(run, member.get(run, whole), rest, std::move(value), [&](const Value& part) {
        return member.set ? member.set(run, whole, part) : 0;
    });
}

int32_t AssignNamed(THRSTR* run, Value& whole, Keys keys, Value value) {
    if (keys[0].isIndex) return Status::OutOfRange;
    const Member* member = MeaningOf(whole, keys[0].value).row;
    return member ? AssignMember(run, whole, *member, keys.subspan(1), std::move(value))
                  : ChangeNothing(run, whole, keys[0].value.AsText());
}

// ---- Objects of FrameMaker ----

// What is no member of the value itself is a property of the host's object.
int32_t AssignInHostObject(THRSTR* run, Value& whole, Keys keys, Value value) {
    if (keys[0].isIndex) return Status::OutOfRange;
    const Value& name = keys[0].value;
    if (!name.Is(DataType::VarName)) return Status::WrongDataType;
    const MemberMeaning meaning = MeaningOf(whole, name);
    if (meaning.row) return AssignNamed(run, whole, keys, std::move(value));
    if (whole.NamesNothing()) return Status::MissingObject;
    const IdValue id = whole.AsId();
    const HostPropertyRow* property = meaning.property;
    if (keys.size() == 1)
        return property ? SetHostObjectProperty(run, id, property, value) : Status::ReadOnly;
    Result part = property ? Result(ReadHostProperty(id, property))
                           : GetComputedHostProperty(run, id, name.Characters());
    if (part.Status() == NoMember.status) return Status::InvalidProperty;
    return ChangePart(
        run, std::move(part), keys.subspan(1), std::move(value), [&](const Value& changed) {
            return property ? SetHostObjectProperty(run, id, property, changed) : Status::ReadOnly;
        });
}

// ---- Script objects ----

int32_t AssignInObject(THRSTR* run, ZymObjectInterface* target, Keys keys, Value value) {
    ObjectCall object{target};
    const PartKey& key = keys[0];
    if (key.isIndex && object->ExposesDataPointer()) {
        if (Value* data = object->FindPlace(nullptr, false))
            return AssignPart(run, *data, keys, std::move(value));
        Result data = object->GetDataPointer(run);
        if (!data) return Status::NoIndex;
        return ChangePart(run, std::move(data), keys, std::move(value), [&](Value changed) {
            return object->SetDataPointer(run, std::move(changed));
        });
    }
    const auto set = [&](Value part) {
        return key.isIndex ? object->SetValueByIndex(run, key.value, std::move(part))
                           : object->SetValueByProperty(run, key.value, std::move(part));
    };
    if (keys.size() == 1) return set(std::move(value));
    const Keys rest = keys.subspan(1);
    if (Value* place = object->FindPlace(&key.value, key.isIndex))
        return AssignPart(run, *place, rest, std::move(value));
    Value whole(target);
    return ChangePart(run, GetPart(run, whole, key), rest, std::move(value), set);
}

// ---- Lists and records ----

// An index that names no element takes the new value in: before the first, after the last, or, for
// 2.5, between the second and the third.
struct Place {
    Place(const Value& index, int32_t count)
        : error(NormalizeListIndex(index, count, &position, &isNew)) {}
    int32_t position = 0;
    bool isNew = false;
    int32_t error;
};

int32_t AssignCharacter(THRSTR* run, Value& text, Keys keys, Value value) {
    if (!keys[0].isIndex) return Status::InvalidProperty;
    const Result converted = ConvertNewValue(run, DataType::String, std::move(value));
    if (!converted) return converted.Status();
    const Place place(keys[0].value, text.TextOf().CountCharacters());
    if (place.error) return Status::OutOfRange;
    const char* character = text.TextOf().FindCharacter(place.position - 1);
    const auto at =
        character ? static_cast<uint32_t>(character - text.Characters()) : text.TextOf().length;
    // The first character of the new text takes the place of the one at the index; an index that
    // names none takes the whole text in. A text can be put into itself.
    const Value held = *converted;
    std::string_view piece = held.AsText();
    if (!place.isNew) piece = piece.substr(0, GetCharByteLength(piece.data()));
    text.ReplaceText(at, place.isNew ? 0 : GetCharByteLength(character), {&piece, 1});
    return 0;
}

bool TakesWholeElements(uint32_t listType) {
    return listType != DataType::FontList && listType != DataType::CombinedFontList;
}

int32_t AssignInHostList(THRSTR* run, Value& list, Keys keys, Value value) {
    if (list.Is(DataType::ElementCatalog) || list.Is(DataType::TextItemList))
        return Status::ReadOnly;
    // Texts and combined fonts accept a member, and nothing changes.
    const bool acceptsMembers = list.Is(DataType::Strings) || list.Is(DataType::CombinedFontList);
    if (!keys[0].isIndex) return list.Is(DataType::Strings) ? 0 : Status::OutOfRange;
    const auto find = [&] {
        return Place(keys[0].value, static_cast<int32_t>(CountListItems(list)));
    };
    if (const int32_t error = find().error)
        return list.Is(DataType::Strings) ? Status::OutOfRange : error;
    // The character of a text that the list has not is the whole new text.
    const bool isCharacter = keys.size() == 2 && keys[1].isIndex && list.Is(DataType::Strings);
    if (keys.size() > 1 && !(isCharacter && find().isNew)) {
        if (find().isNew) return Status::OutOfRange;
        if (!keys[1].isIndex && acceptsMembers) return 0;
        if (!keys[1].isIndex && !MembersOfType(ElementTypeOf(list.Type())))
            return Status::InvalidProperty;
        const auto index = static_cast<uint32_t>(find().position - 1);
        return ChangePart(run, ListItem(list, index), keys.subspan(1), std::move(value),
                          [&](const Value& element) {
                              if (index >= CountListItems(list)) return Status::OutOfRange;
                              SetListItem(list, index, element);
                              return 0;
                          });
    }
    if (!TakesWholeElements(list.Type())) return Status::OutOfRange;
    const Result converted = ConvertNewValue(run, ElementTypeOf(list.Type()), std::move(value));
    if (!converted) return converted.Status();
    const Place place = find();
    const auto index = static_cast<uint32_t>(place.position - 1);
    if (list.Is(DataType::PropertyList) && place.isNew) return Status::OutOfRange;
    place.isNew ? InsertListItem(list, index, *converted) : SetListItem(list, index, *converted);
    return 0;
}

int32_t AssignInPropertyList(THRSTR* run, Value& list, Keys keys, Value value) {
    if (keys[0].isIndex) return AssignInHostList(run, list, keys, std::move(value));
    const MemberMeaning meaning = MeaningOf(list, keys[0].value);
    if (meaning.row) return AssignNamed(run, list, keys, std::move(value));
    if (!meaning.property) return ChangeNothing(run, list, keys[0].value.AsText());
    if (keys.size() == 1) return SetPropertyNamed(run, list, *meaning.property, value);
    return ChangePart(
        run, GetValueProperty(run, list, keys[0].value), keys.subspan(1), std::move(value),
        [&](const Value& part) { return SetPropertyNamed(run, list, *meaning.property, part); });
}

int32_t AssignInRecord(THRSTR* run, Value& whole, Keys keys, Value value) {
    const Value& key = keys[0].value;
    const bool isName = key.Is(DataType::VarName) || (keys[0].isIndex && key.Is(DataType::String));
    if (!isName && !keys[0].isIndex) return 0;
    if (!isName && !key.Is(DataType::Integer)) return Status::WrongDataType;
    ZymDataRecord& record = whole.Change<DataType::DataRecord>();
    EVar* field = isName ? record.Find(NameKey(key.AsText())) : record.At(key.AsInteger() - 1);
    if (keys.size() > 1) {
        Value* place = field ? field->ForChange(field->GetData().Type()) : nullptr;
        return place ? AssignPart(run, *place, keys.subspan(1), std::move(value))
                     : Status::OutOfRange;
    }
    if (field) return field->SetData(run, std::move(value));
    if (!isName) return Status::OutOfRange;
    SetOrCreateVar(record, run, key.AsText(), std::move(value));
    return 0;
}

int32_t AssignInDataList(THRSTR* run, Value& whole, Keys keys, Value value) {
    if (!keys[0].isIndex) return Status::InvalidProperty;
    ZymDataList& list = whole.Change<DataType::DataList>();
    const Place place(keys[0].value, list.count);
    if (place.error) return Status::WrongDataType;
    if (keys.size() > 1) {
        Value* element = place.isNew ? nullptr : list.PlaceAt(place.position);
        if (!element) return place.isNew ? Status::OutOfRange : Status::InvalidObject;
        return AssignPart(run, *element, keys.subspan(1), std::move(value));
    }
    return place.isNew ? list.InsertAt(place.position, std::move(value), list.increment)
                       : list.SetValueAt(place.position, std::move(value));
}

}  // namespace

int32_t AssignPart(THRSTR* run, Value& whole, Keys keys, Value value) {
    if (keys.empty()) {
        if (whole.IsReference())
            return AssignThroughPointer(run, Value(whole), {}, std::move(value));
        whole = std::move(value);
        return 0;
    }
    switch (whole.Type()) {
        case DataType::String:
            return AssignCharacter(run, whole, keys, std::move(value));
        case DataType::Id:
            return AssignInHostObject(run, whole, keys, std::move(value));
        case DataType::PropertyList:
            return AssignInPropertyList(run, whole, keys, std::move(value));
        case DataType::DataRecord:
            return AssignInRecord(run, whole, keys, std::move(value));
        case DataType::DataList:
            return AssignInDataList(run, whole, keys, std::move(value));
        case DataType::ElementCatalogEntry:
            return Status::ReadOnly;
        case DataType::TextItem:
            return keys[0].isIndex ? Status::OutOfRange : Status::ReadOnly;
        case DataType::ZymObject:
            if (ZymObjectInterface* object = whole.AsObject())
                return AssignInObject(run, object, keys, std::move(value));
            return Status::InvalidObject;
    }
    if (whole.IsReference()) return AssignThroughPointer(run, Value(whole), keys, std::move(value));
    if (IsHostList(whole.Type())) return AssignInHostList(run, whole, keys, std::move(value));
    if (whole.IsPointer() && !keys[0].isIndex) {
        if (!MeaningOf(whole, keys[0].value).row) return Status::InvalidProperty;
        // Its one member is what it points to. A part of that is changed where it stands.
        if (keys.size() > 1)
            return AssignThroughPointer(run, Value(whole).WithType(whole.Type() + 1),
                                        keys.subspan(1), std::move(value));
    }
    return MembersOfType(whole.Type()) ? AssignNamed(run, whole, keys, std::move(value))
                                       : Status::InvalidObject;
}

int32_t AssignThroughPointer(THRSTR* run, const Value& designator, Keys more, Value value) {
    if (designator.Is(DataType::ZymObject)) {
        ObjectCall object{designator.AsObject()};
        if (!object) return Status::InternalError;
        if (!more.empty()) return AssignInObject(run, &*object, more, std::move(value));
        const int32_t status = object->SetDefaultValue(run, std::move(value), 1);
        return status == ObjectHasNone ? Status::ReadOnly : status;
    }
    if (!designator.IsReference()) return Status::ReadOnly;
    if (!HasStackLeft()) return Status::InternalError;
    const Value held = designator;
    const Reference& reference = ReferenceOf(held);
    std::vector<PartKey> all;
    Keys keys = more;
    if (!reference.keys.empty()) {
        all = reference.keys;
        all.insert(all.end(), more.begin(), more.end());
        keys = all;
    }
    if (held.Is(DataType::FrameObjectReference)) {
        const IdValue id = reference.hostId;
        Value object(id);
        if (!reference.property)
            return keys.empty() ? Status::InternalError
                                : AssignPart(run, object, keys, std::move(value));
        if (keys.empty()) return SetHostObjectProperty(run, id, reference.property, value);
        return ChangePart(run, ReadHostProperty(id, reference.property), keys, std::move(value),
                          [&](const Value& changed) {
                              return SetHostObjectProperty(run, id, reference.property, changed);
                          });
    }
    if (held.Is(DataType::ZymObjectReference)) {
        if (!reference.value.AsObject()) return Status::InternalError;
        return keys.empty()
                   ? AssignThroughPointer(run, Value(reference.value), {}, std::move(value))
                   : AssignInObject(run, reference.value.AsObject(), keys, std::move(value));
    }
    if (EVarData* slot = reference.slot.Get())
        return AssignToSlot(run, *slot, keys, std::move(value));
    // What a function gives can't be changed, but what that, or something in it, stands for can.
    Result part = reference.value;
    if (part->IsNull()) return keys.empty() ? Status::InternalError : Status::InvalidObject;
    for (; part && keys.size() > 1 && !Stays(*part, keys); keys = keys.subspan(1))
        part = GetPart(run, Value(*part), keys[0]);
    return ChangePart(run, std::move(part), keys, std::move(value),
                      [](const Value&) { return Status::ReadOnly; });
}

// The type that a part has, whatever is assigned to it; 0 when it takes any.
static uint32_t TypeOfPart(const Value& whole, const PartKey& key) {
    if (whole.Is(DataType::DataRecord)) return 0;
    if (key.isIndex) {
        if (whole.Is(DataType::String)) return DataType::String;
        return IsHostList(whole.Type()) ? ElementTypeOf(whole.Type()) : 0;
    }
    const MemberMeaning meaning = MeaningOf(whole, key.value);
    if (meaning.row) return meaning.row->set ? meaning.row->takes : 0;
    const bool isEntry = whole.Is(DataType::PropertyList) && meaning.property;
    return isEntry ? TypeOfPropertyNamed(whole, *meaning.property) : 0;
}

// An object's form as a text or a number can come from a script, which may change what the keys
// lead through. So a part that has a type of its own gets that form, not the object.
static Result FormForPart(THRSTR* run, EVarData& slot, Keys keys, Value value) {
    const Link<EVarData> held(&slot);
    Value* whole = slot.ForChangeInside();
    const Value* holder = whole ? FindPart(*whole, keys.first(keys.size() - 1), true) : nullptr;
    const uint32_t type = holder ? TypeOfPart(*holder, keys.back()) : 0;
    if (!type) return value;
    Result form = ConvertNewValue(run, type, std::move(value));
    return held ? form : Failure{Status::InternalError};
}

int32_t AssignToSlot(THRSTR* run, EVarData& slot, Keys keys, Value value) {
    if (keys.empty()) return slot.SetData(run, std::move(value));
    // The letters of a constant text are constant, too.
    const bool isConstant = slot.flags & EVarData::Constant;
    if (isConstant && slot.GetData().Is(DataType::String)) return Status::ReadOnly;
    if (value.Is(DataType::ZymObject)) {
        Result form = FormForPart(run, slot, keys, std::move(value));
        if (!form) return form.Status();
        value = form.Take();
    }
    Value* whole = slot.ForChangeInside();
    return whole ? AssignPart(run, *whole, keys, std::move(value))
                 : AssignThroughPointer(run, Value(slot.GetData()), keys, std::move(value));
}

Value* FindPart(Value& whole, Keys keys, bool isForInside) {
    Value* place = &whole;
    for (const PartKey& key : keys) {
        if (ZymObjectInterface* object = place->AsObject()) {
            place = object->FindPlace(&key.value, key.isIndex);
        } else if (place->Is(DataType::DataRecord) &&
                   key.value.Is(key.isIndex ? DataType::String : DataType::VarName)) {
            EVar* field = place->Change<DataType::DataRecord>().Find(NameKey(key.value.AsText()));
            place = field ? field->ForChange(field->GetData().Type()) : nullptr;
        } else if (place->Is(DataType::DataList) && key.isIndex &&
                   key.value.Is(DataType::Integer)) {
            place = place->Change<DataType::DataList>().PlaceAt(key.value.AsInteger());
        } else if (place->IsPointer() && !key.isIndex && MeaningOf(*place, key.value).row) {
            // The one member of a pointer is what it points to.
            place = FindDesignated(Value(*place).WithType(place->Type() + 1),
                                   isForInside || &key != &keys.back());
        } else {
            return nullptr;
        }
        if (!place) return nullptr;
    }
    return place;
}

Value* FindDesignated(const Value& designator, bool isForInside) {
    if (!designator.IsReference()) return nullptr;
    const Reference& reference = ReferenceOf(designator);
    Value object;
    Value* whole = nullptr;
    if (designator.Is(DataType::ZymObjectReference)) {
        object = reference.value;
        whole = &object;
    }
    const bool isInside = isForInside || !reference.keys.empty();
    if (EVarData* slot = reference.slot.Get())
        whole = slot->flags & EVarData::ByReference ? FindDesignated(slot->GetData(), isInside)
                : isInside                          ? slot->ForChangeInside()
                                                    : slot->ForChange(slot->GetData().Type());
    Value* place = whole ? FindPart(*whole, reference.keys, isForInside) : nullptr;
    return place == &object || (place && place->IsReference()) ? nullptr : place;
}
