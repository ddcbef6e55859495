// Variables, their lists, and the records that are made of them.
#include <algorithm>
#include <cmath>
#include <new>

#include "base/format.h"
#include "base/strings.h"
#include "values/collector.h"
#include "values/conversions.h"
#include "values/data_space.h"
#include "values/documents.h"
#include "values/engine_services.h"
#include "values/reference.h"
#include "values/zym_object.h"

// ---- Slots ----

int32_t EVarData::ConvertAndSet(THRSTR* run, Value value) {
    if (flags & Constant) return Status::ReadOnly;
    if (flags & ByReference) return engineServices.assignThrough(run, value_, std::move(value));
    Result converted = ConvertValue(run, declaredType, std::move(value));
    value_ = converted.Take();
    return converted.Status();
}

void EVarData::DropDeadObject() {
    if (value_.HasLostObject()) value_ = Value::Missing();
}

// A value can reach itself through references, and a chain of references can be longer than the
// stack.
class Description {
  public:
    explicit Description(EVarData& slot) : slot_(slot) {
        slot_.flags |= EVarData::BeingDescribed;
        ++nested_;
    }
    ~Description() {
        slot_.flags &= ~EVarData::BeingDescribed;
        --nested_;
    }
    static bool MustEnd(const EVarData& slot) {
        return slot.flags & EVarData::BeingDescribed || nested_ == 100;
    }

  private:
    static inline int nested_ = 0;
    EVarData& slot_;
};

std::string EVarData::Describe() {
    if (Description::MustEnd(*this)) return "...";
    const Description running(*this);
    const std::string text = "VarData=" + TextOfValue(nullptr, GetData());
    if (!(flags & Named)) return text;
    return FormatText("Name(%s)-%s", static_cast<EVar*>(this)->Name(), text);
}

// ---- Variables ----

EVar::EVar(Value nameValue, Value value)
    : EVarData(std::move(value)),
      name(std::move(nameValue)),
      id(name.KnownName() ? name.KnownName() : FindName(Name())),
      hash(id ? nameUses[id].hash : HashOfName(Name())) {
    flags = Named;
}

std::string EVar::FormatNameValue(THRSTR* run) {
    return FormatText("%s(%s)\n", Name(), TextOfValue(run, GetData()));
}

// ---- Lists ----

EVarList::EVarList(const EVarList& source) : EVarList() {
    for (const EVar* variable : source) Add(std::make_unique<EVar>(*variable));
}

EVarList::EVarList(EVarList&& other) noexcept
    : count_(std::exchange(other.count_, 0)),
      room_(std::exchange(other.room_, static_cast<uint32_t>(std::size(few_)))),
      index_(std::move(other.index_)),
      indexPlaces_(other.indexPlaces_) {
    std::copy_n(other.few_, std::size(few_), few_);
    if (other.items_ != other.few_) items_ = std::exchange(other.items_, other.few_);
}

EVar* EVarList::Add(std::unique_ptr<EVar> variable) {
    if (count_ == room_) {
        const uint32_t room = room_ * 2;
        auto* larger = static_cast<EVar**>(HostAllocate(room * sizeof(EVar*)));
        if (!larger) throw std::bad_alloc();
        std::copy_n(items_, count_, larger);
        if (items_ != few_) HostFree(items_);
        items_ = larger;
        room_ = room;
    }
    if (index_) AddToIndex(variable.get());
    return items_[count_++] = variable.release();
}

void EVarList::Delete(EVar* variable) {
    EVar** place = std::find(items_, items_ + count_, variable);
    if (place == items_ + count_) return;
    std::copy(place + 1, items_ + count_, place);
    --count_;
    if (index_) RemoveFromIndex(variable);
    KnownNames::ForgetAll();
    delete variable;
}

void EVarList::DeleteAll() {
    const uint32_t count = std::exchange(count_, 0);
    index_.reset();
    EVar** const items = std::exchange(items_, few_);
    room_ = std::size(few_);
    for (uint32_t i = 0; i < count; ++i) delete items[i];
    if (items != few_) HostFree(items);
}

void EVarList::MarkValues() const {
    CountMarkedValues(count_);
    for (const EVar* variable : *this) variable->MarkData();
}

HostStringList EVarList::GetNames() const {
    std::vector<std::string> names;
    for (const EVar* variable : *this) names.emplace_back(variable->Name());
    return MakeHostStringList(names);
}

void EVarList::AddToIndex(EVar* variable) const {
    // The next search makes a larger one, of all variables with this one.
    if (count_ * 2 >= indexPlaces_) return index_.reset();
    uint32_t place = variable->hash & (indexPlaces_ - 1);
    while (index_[place]) place = (place + 1) & (indexPlaces_ - 1);
    index_[place] = variable;
}
// Those behind it move up, unless they would stand before the place where their search begins.
void EVarList::RemoveFromIndex(const EVar* variable) const {
    const uint32_t mask = indexPlaces_ - 1;
    uint32_t hole = variable->hash & mask;
    while (index_[hole] != variable) hole = (hole + 1) & mask;
    for (uint32_t place = (hole + 1) & mask; index_[place]; place = (place + 1) & mask) {
        const uint32_t wanted = index_[place]->hash & mask;
        if (((place - wanted) & mask) < ((place - hole) & mask)) continue;
        index_[hole] = index_[place];
        hole = place;
    }
    index_[hole] = nullptr;
}
void EVarList::MakeIndex(uint32_t places) const {
    while (places < count_ * 2 + 2) places *= 2;
    index_ = std::make_unique<EVar*[]>(places);
    indexPlaces_ = places;
    for (EVar* variable : *this) {
        uint32_t place = variable->hash & (places - 1);
        while (index_[place]) place = (place + 1) & (places - 1);
        index_[place] = variable;
    }
}
EVar* EVarList::FindInIndex(const NameKey& name) const {
    if (!index_) MakeIndex(64);
    for (uint32_t place = name.hash; EVar* variable = index_[place & (indexPlaces_ - 1)]; ++place)
        if (name.IsName(variable->hash, variable->id, variable->Name())) return variable;
    return nullptr;
}

static EVar* SetOrAdd(EVarList& list, THRSTR* run, EVar* known, Value name, Value value) {
    if (!known) return list.Add(std::make_unique<EVar>(std::move(name), std::move(value)));
    known->SetData(run, std::move(value));
    return known;
}
EVar* SetOrCreateVar(EVarList& list, THRSTR* run, std::string_view name, Value value) {
    EVar* known = list.Find(NameKey(name));
    return SetOrAdd(list, run, known, known ? Value() : Value::Name(name), std::move(value));
}
EVar* SetOrCreateVar(EVarList& list, THRSTR* run, const Value& name, Value value) {
    return SetOrAdd(list, run, list.Find(name.AsName()), name, std::move(value));
}

bool DeleteVarByName(EVarList& list, std::string_view name) {
    EVar* variable = list.Find(NameKey(name));
    if (variable) list.Delete(variable);
    return variable;
}

int32_t LockVars(EVarList& list) {
    for (EVar* variable : list) variable->flags |= EVarData::Constant;
    return list.Count();
}

// Of a Real a caller gets 65536 times its value, and may hand that in again.
static Value FromCaller(uint32_t document, const HostTypedValue& host) {
    if (host.type == DataType::Real) return Value(host.integer / 65536.0);
    return Value::FromHost(document, host);
}
static void GiveToCaller(THRSTR* run, const EVar& variable, double real, HostTypedValue* host) {
    if (!(std::abs(real) < 32768))
        return engineServices.warn(
            run, FormatText("%s is too large for the caller: %f", variable.Name(), real));
    FreeRecord(*host);
    host->type = DataType::Real;
    host->integer = static_cast<int32_t>(real * 65536);
}

void LoadPropValsIntoVars(EVarList& list, THRSTR* run, const HostPropValList* values) {
    const uint32_t document = values && values->count ? ActiveDocumentOrBook() : 0;
    for (uint32_t i = 0; values && i < values->count; ++i) {
        const HostPropVal& entry = values->items[i];
        if (!entry.identifier.name) continue;
        SetOrCreateVar(list, run, entry.identifier.name, FromCaller(document, entry.value));
    }
}

void StoreVarsToPropVals(EVarList& list, THRSTR* run, HostPropValList* values) {
    for (uint32_t i = 0; values && i < values->count; ++i) {
        HostPropVal& entry = values->items[i];
        if (!entry.identifier.name) continue;
        EVar* variable = list.Find(NameKey(entry.identifier.name));
        if (!variable) continue;
        const Value& value = variable->GetData();
        if (value.Is(DataType::Real))
            GiveToCaller(run, *variable, value.AsReal(), &entry.value);
        else
            ValueToHostProperty(value, &entry);
    }
}

// ---- Records ----

std::string DataRecordToText(const ZymDataRecord& record, THRSTR* run) {
    std::string text = FormatText("DataRecord Count(%ld)\n", record.Count());
    for (EVar* variable : record) text += variable->FormatNameValue(run);
    return text;
}

int32_t CompareDataRecordKey(const ZymDataRecord& record, const Value& value) {
    const char* key = record.kind == ZymDataRecord::Attribute  ? "AttrName"
                      : record.kind == ZymDataRecord::TextItem ? "TextItemType"
                                                               : nullptr;
    if (!key) return -1;
    EVar* held = record.Find(NameKey(key));
    return held ? CompareValues(held->GetData(), value, true) : 0;
}
