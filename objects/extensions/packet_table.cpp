#include <cstring>
#include <type_traits>

#include "base/strings.h"
#include "engine/run/arguments.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/cells.h"
#include "objects/extensions/safe_entry.h"
#include "values/called_values.h"
#include "values/collection.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/list_objects.h"
#include "values/zym_object.h"

namespace {

// ---- Setters: without a cell nothing happens ----

int32_t Set(DPKTSTR* cell, Value value) {
    if (cell) SetCell(cell, std::move(value));
    return 0;
}

// A record or a list, which is copied. The library's records are those of the engine by other
// names, which may keep something more behind.
template <uint32_t code>
constexpr auto SetCopy = []<class Source>(DPKTSTR* cell, const Source* source) -> int32_t {
    if (!cell) return 0;
    if (!source) return Status::WrongDataType;
    static_assert(std::is_trivially_copyable_v<ContentOf<code>> &&
                  sizeof *source <= sizeof(ContentOf<code>));
    ContentOf<code> content{};
    std::memcpy(&content, source, sizeof *source);
    return Set(cell, Value::CopyOf<code>(content));
};

// The library's list, which is empty afterwards. It may have a count without items.
template <uint32_t code>
Value AdoptList(ContentOf<code>& list) {
    if (!list.items) list.count = 0;
    return Value::Adopt<code>(std::exchange(list, {}));
}

int32_t AdoptStrings(DPKTSTR* cell, HostStringList* list) {
    if (!cell) return 0;
    return list ? Set(cell, AdoptList<DataType::Strings>(*list)) : Status::WrongDataType;
}

int32_t SetNull(DPKTSTR* cell) {
    if (!cell) return Status::PacketNotPresent;
    return Set(cell, {});
}

// A value whose object is gone reads Null, and so does the cell from now on.
int32_t DropDeadObject(DPKTSTR* cell) {
    if (!cell) return Status::PacketNotPresent;
    const Value& value = ValueIn(cell);
    if (value.Is(DataType::ZymObject) && !value.AsObject()) SetCell(cell, {});
    return 0;
}

void AddSetters(extension::PacketCallbacks& table) {
    table.PacketApiResetToNull = Entry<SetNull>;
    table.PacketApiClear = Entry<SetNull>;
    table.PacketApiSetInteger =
        Entry<[](DPKTSTR* cell, int32_t number) { return Set(cell, Value(number)); }>;
    table.PacketApiSetReal =
        Entry<[](DPKTSTR* cell, double number) { return Set(cell, Value(number)); }>;
    table.PacketApiSetMetric =
        Entry<[](DPKTSTR* cell, HostMetric metric) { return Set(cell, Value::Metric(metric)); }>;
    table.PacketApiSetString =
        Entry<[](DPKTSTR* cell, const char* text) { return Set(cell, Value(text)); }>;
    table.PacketApiAdoptString =
        Entry<[](DPKTSTR* cell, char* text) { return Set(cell, Value::FromHeapText(text)); }>;
    table.PacketApiSetId = Entry<[](DPKTSTR* cell, uint64_t id) {
        return Set(cell,
                   Value(IdValue{static_cast<uint32_t>(id), static_cast<uint32_t>(id >> 32)}));
    }>;
    table.PacketApiSetTextLoc = Entry<SetCopy<DataType::TextLoc>>;
    table.PacketApiSetTextRange = Entry<SetCopy<DataType::TextRange>>;
    table.PacketApiSetElementLoc = Entry<SetCopy<DataType::ElementLoc>>;
    table.PacketApiSetElementRange = Entry<SetCopy<DataType::ElementRange>>;
    table.PacketApiSetAttribute = Entry<SetCopy<DataType::Attribute>>;
    table.PacketApiSetAttributes = Entry<SetCopy<DataType::Attributes>>;
    table.PacketApiSetAttributeDef = Entry<SetCopy<DataType::AttributeDef>>;
    table.PacketApiSetAttributeDefs = Entry<SetCopy<DataType::AttributeDefs>>;
    table.PacketApiSetElementCatalogEntry = Entry<SetCopy<DataType::ElementCatalogEntry>>;
    table.PacketApiSetElementCatalog = Entry<SetCopy<DataType::ElementCatalog>>;
    table.PacketApiNoOp = Entry<[] { return 0; }>;
    table.PacketApiSetPoint = Entry<SetCopy<DataType::Point>>;
    table.PacketApiSetTab = Entry<SetCopy<DataType::Tab>>;
    table.PacketApiSetUInts = Entry<SetCopy<DataType::UInts>>;
    table.PacketApiSetMetrics = Entry<SetCopy<DataType::Metrics>>;
    table.PacketApiSetStrings = Entry<SetCopy<DataType::Strings>>;
    table.PacketApiAdoptStrings = Entry<AdoptStrings>;
    table.PacketApiSetPoints = Entry<SetCopy<DataType::Points>>;
    table.PacketApiSetTabs = Entry<SetCopy<DataType::Tabs>>;
    table.PacketApiCopyTabs = Entry<[](HostTabList* to, const HostTabList* from) {
        if (to) *to = from ? *from : HostTabList{};
        if (to) MakeOwnContent(*to);
        return to;
    }>;
    table.PacketApiSetInts = Entry<SetCopy<DataType::Ints>>;
    table.PacketApiSetUBytes = Entry<SetCopy<DataType::UBytes>>;
    table.PacketApiSetTextItem = Entry<SetCopy<DataType::TextItem>>;
    table.PacketApiSetTextItemList = Entry<SetCopy<DataType::TextItemList>>;
    table.PacketApiSetProperty = Entry<SetCopy<DataType::Property>>;
    table.PacketApiSetPropertyList = Entry<SetCopy<DataType::PropertyList>>;
    table.PacketApiSetFromHostValue =
        Entry<[](DPKTSTR* cell, uint32_t document, const HostTypedValue* value) {
            if (cell && !value) return Status::WrongDataType;
            return cell ? Set(cell, Value::FromHost(document, *value)) : 0;
        }>;
    table.PacketApiSetFile =
        Entry<[](DPKTSTR* cell, int32_t channel) { return Set(cell, Value::File(channel)); }>;
    table.PacketApiSetZymObject = Entry<[](DPKTSTR* cell, ZymObjectInterface* object) {
        return Set(cell, object ? Value(object) : Value());
    }>;
    table.PacketApiSetFont = Entry<SetCopy<DataType::Font>>;
    table.PacketApiSetFontList = Entry<SetCopy<DataType::FontList>>;
    table.PacketApiSetCombinedFont = Entry<SetCopy<DataType::CombinedFont>>;
    table.PacketApiSetCombinedFontList = Entry<SetCopy<DataType::CombinedFontList>>;
    table.PacketApiSetLibVar = Entry<[](DPKTSTR* cell, const char* path) {
        return Set(cell, Value::Adopt<DataType::LibVar>(LibVarValue{path ? path : ""}));
    }>;
    table.PacketApiSetScriptVar = Entry<[](DPKTSTR* cell, const char* path, ZymScript* script) {
        return Set(cell,
                   Value::Adopt<DataType::ScriptVar>(ScriptVarValue(path ? path : "", script)));
    }>;
    table.PacketApiSetSubVarByName = Entry<[](DPKTSTR* cell, const char* scriptName,
                                              const char* routine, ZymScript* script, ZymProc*) {
        return Set(cell, MakeSubValue(View(scriptName), View(routine), script,
                                      script ? script->FindProc(View(routine)) : nullptr));
    }>;
    table.PacketApiSetSubVar =
        Entry<[](DPKTSTR* cell, ZymObjectInterface* object, const char* method) {
            return Set(cell, MakeMethodValue(object, method ? method : ""));
        }>;
    table.PacketApiSetHandle =
        Entry<[](DPKTSTR* cell, uint64_t handle) { return Set(cell, Value::Handle(handle)); }>;
    table.PacketApiDropDeadObject = Entry<DropDeadObject>;
}

// ---- Results ----

// The value stands in the cell that was offered or, when that may not be changed, in a new one.
DPKTSTR* Answer(DPKTSTR* cell, Value value, int32_t mode) {
    if (!cell || cell->binding || mode != extension::ZymReuseCell)
        return AcquireDataPacket(std::move(value));
    SetCell(cell, std::move(value));
    return cell;
}

// Without a run there are no results.
template <class Make>
DPKTSTR* AnswerInRun(THRSTR* run, DPKTSTR* cell, int32_t* error, int32_t mode, Make make) {
    if (error) *error = 0;
    return run ? Answer(cell, make(), mode) : nullptr;
}

// A result whose value is made of one thing. No text is an empty one, nothing else is Null.
template <auto make>
constexpr auto ResultOf =
    []<class Source>(THRSTR* run, DPKTSTR* cell, Source source, int32_t* error, int32_t mode) {
        return AnswerInRun(run, cell, error, mode, [source] { return make(source); });
    };

template <uint32_t code>
constexpr auto ListCopy =
    []<class List>(const List* list) { return list ? Value::CopyOf<code>(*list) : Value(); };
template <uint32_t code>
constexpr auto AdoptedList =
    []<class List>(List* list) { return list ? AdoptList<code>(*list) : Value(); };

// The slot's own cell: what a script assigns to a part of the value goes there.
DPKTSTR* AnswerSlot(THRSTR* run, DPKTSTR* cell, extension::EVarData* slot, int32_t* error,
                    int32_t mode) {
    DPKTSTR* held = slot ? FindDataPacket(slot->data) : nullptr;
    if (run && held && held->binding && mode == extension::ZymReuseCell) {
        if (error) *error = 0;
        return held;
    }
    return AnswerInRun(run, cell, error, mode, [held] { return ValueIn(held); });
}

// What a script's list holds, for a library, which can't ask the object.
Result ElementsOf(ZymObjectInterface* object) {
    ZymDataList elements;
    if (const auto* list = dynamic_cast<ListObject*>(object)) {
        static_cast<ZymVarDataList&>(elements) = list->elements;
    } else if (const auto* collection = dynamic_cast<CollectionZymObject*>(object)) {
        for (const CollectionMemberLink& link : Items<CollectionMemberLink>(collection->members))
            elements.Append(link.member->value, elements.increment);
    } else {
        return Failure{Status::InvalidDataType};
    }
    return Value::Adopt<DataType::DataList>(std::move(elements));
}

DPKTSTR* ConvertCell(THRSTR* run, uint32_t type, DPKTSTR* cell, int32_t* error, int32_t mode) {
    if (error) *error = 0;
    if (!run || !cell) return nullptr;
    if (cell->typeCode == type && mode == extension::ZymReuseCell) return cell;
    const Value& value = ValueIn(cell);
    const bool isList = type == DataType::DataList && value.Is(DataType::ZymObject);
    Result converted = isList ? ElementsOf(value.AsObject()) : ConvertValue(run, type, value);
    if (error) *error = converted.Status();
    return converted ? Answer(cell, converted.Take(), mode) : nullptr;
}

DPKTSTR* Convert(THRSTR* run, uint32_t type, DPKTSTR* cell, int32_t* error, int32_t mode) {
    DPKTSTR* converted = ConvertCell(run, type, cell, error, mode);
    if (converted && type == DataType::DataList) ShowElements(converted);
    return converted;
}

DPKTSTR* EvaluateArgument(THRSTR* run, const char* expression, int32_t* error, int32_t) {
    if (!run || !expression) return nullptr;
    Result value = EvalExprValue(run, expression);
    if (error) *error = value.Status();
    return value ? AcquireDataPacket(value.Take()) : nullptr;
}

void AddResults(extension::PacketCallbacks& table) {
    table.PacketApiConvert = Entry<Convert>;
    table.PacketApiResultNull = Entry<[](THRSTR* run, DPKTSTR* cell, int32_t* error, int32_t mode) {
        return AnswerInRun(run, cell, error, mode, [] { return Value(); });
    }>;
    table.PacketApiResultInteger = Entry<ResultOf<[](int32_t number) { return Value(number); }>>;
    table.PacketApiResultReal = Entry<ResultOf<[](double number) { return Value(number); }>>;
    table.PacketApiResultString = Entry<ResultOf<[](const char* text) { return Value(text); }>>;
    table.PacketApiResultAdoptString = Entry<ResultOf<Value::FromHeapText>>;
    table.PacketApiResultStrings = Entry<ResultOf<ListCopy<DataType::Strings>>>;
    table.PacketApiResultAdoptStrings = Entry<ResultOf<AdoptedList<DataType::Strings>>>;
    table.PacketApiResultInts = Entry<ResultOf<ListCopy<DataType::Ints>>>;
    table.PacketApiResultAdoptInts = Entry<ResultOf<AdoptedList<DataType::Ints>>>;
    table.PacketApiResultVarDataReference = Entry<AnswerSlot>;
    table.PacketApiResultZymObject = Entry<
        ResultOf<[](ZymObjectInterface* object) { return object ? Value(object) : Value(); }>>;
    table.PacketApiResultSubVar = Entry<[](THRSTR* run, DPKTSTR* cell, ZymObjectInterface* object,
                                           const char* method, int32_t* error, int32_t mode) {
        return AnswerInRun(run, cell, error, mode,
                           [=] { return MakeMethodValue(object, method ? method : ""); });
    }>;
    table.PacketApiResultHandle = Entry<ResultOf<Value::Handle>>;
}

// ---- The table ----

extension::PacketCallbacks MakeTable() {
    extension::PacketCallbacks table{1, 43};
    AddSetters(table);
    AddResults(table);
    table.PacketApiNewPacket = Entry<[] { return AcquireDataPacket(); }>;
    table.PacketApiGetBoolean =
        Entry<[](DPKTSTR* cell) { return static_cast<int32_t>(cell && IsTrue(ValueIn(cell))); }>;
    table.PacketApiNotSupported = Entry<[] { return Status::InternalError; }>;
    table.PacketApiNewValue = Entry<[](int32_t* error) {
        if (error) *error = 0;
        return AcquireDataPacket();
    }>;
    table.PacketApiFreeValue = Entry<ReleaseDataPacket>;
    table.PacketApiCopyValue =
        Entry<[](DPKTSTR* cell) { return cell ? AcquireDataPacket(ValueIn(cell)) : nullptr; }>;
    table.GetArgValue = Entry<EvaluateArgument>;
    table.PacketApiMarkValue = Entry<[](DPKTSTR* cell) { ValueIn(cell).Mark(); }>;
    table.PacketApiMarkObject = Entry<[](ZymObjectInterface* object) {
        if (object) object->Mark();
    }>;
    return table;
}

}  // namespace

const extension::PacketCallbacks& PacketTable() {
    static const extension::PacketCallbacks table = MakeTable();
    return table;
}
