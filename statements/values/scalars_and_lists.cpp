// Numbers, texts and ids, and lists of them. A kind says how it reads a plain value, one given as a
// number and one given as a character: `New Integer CharValue('A')` makes 65.
#include "base/text.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"

namespace {

// ---- Characters and their codes, in the engine's encoding ----

int32_t GetArgAsCharCode(THRSTR* run, const Expression& expression, int32_t* error) {
    const HeapText text(GetArgAsString(run, expression, error));
    return text ? static_cast<int32_t>(DecodeCharCode(text.get())) : 0;
}

char* NewText(const char* text, int32_t* error) {
    if (*error) return nullptr;
    char* copy = StrDup(text);
    if (!copy) *error = Status::MemoryFailure;
    return copy;
}

char* GetArgAsCharOfCode(THRSTR* run, const Expression& expression, int32_t* error) {
    const int32_t code = GetArgAsInt(run, expression, error);
    char character[8] = {};
    EncodeCharCode(static_cast<uint32_t>(code), character, sizeof character);
    return NewText(character, error);
}

// ---- Values in their order ----

template <class Item>
struct NewItems {
    OwnedRecord<HostList<Item>> items;
    const ZymCommandOption* target = nullptr;
};

template <auto Read, class Item>
int32_t AddItem(THRSTR* run, ZymCommandOption& option, NewItems<Item>& made) {
    option.used = 1;
    int32_t error = 0;
    OwnedRecord<Item> item(Read(run, &option, &error));
    if (error) return error;
    if (!AdoptIntoList(made.items.record, item.record)) return Status::MemoryFailure;
    item.record = {};
    return 0;
}

// How a plain value is read, one given as a number, and one given as a character.
template <class Item, auto Value, auto Number, auto Character>
constexpr OptionRow<NewItems<Item>> ItemOptions[] = {
    {"NewVar", FillTarget<&NewItems<Item>::target>},
    {"Value", AddItem<Value>},
    {"Val", AddItem<Value>},
    {PositionalOptionName, AddItem<Value>},
    {"IntValue", AddItem<Number>},
    {"CharValue", AddItem<Character>},
};

// The last value counts.
template <class Item, auto Value, auto Number = Value, auto Character = Value>
int32_t MakeScalar(THRSTR* run, ZymCommand* command,
                   int32_t (*assign)(THRSTR* run, const Expression& target, Item value)) {
    NewItems<Item> made;
    if (FillFromValueOptions(run, command, ItemOptions<Item, Value, Number, Character>, made) ||
        !made.target)
        return MissingParameter(run, command, "Data Name");
    const uint32_t count = made.items.record.count;
    return assign(run, made.target, count ? made.items.record.items[count - 1] : Item{});
}

template <uint32_t Type, class Item, auto Value, auto Number = Value, auto Character = Value>
int32_t MakeList(THRSTR* run, ZymCommand* command) {
    NewItems<Item> made;
    if (FillFromValueOptions(run, command, ItemOptions<Item, Value, Number, Character>, made) ||
        !made.target)
        return MissingParameter(run, command, "Data Name");
    return AssignValue<Type>(run, made.target, made.items.record);
}

int32_t SetVarAsMetric(THRSTR* run, const Expression& target, HostMetric value) {
    return AssignValue<DataType::Metric>(run, target, value);
}
int32_t SetVarAsText(THRSTR* run, const Expression& target, char* text) {
    return SetVarAsString(run, target, text ? text : "");
}

// ---- Ids ----

// An object that is given by its number belongs to the document that DocObject names.
struct NewId {
    IdValue id{};
    IdValue document{};
    bool isNumber = false;
    const ZymCommandOption* target = nullptr;
};

int32_t TakeId(THRSTR* run, ZymCommandOption& option, NewId& made) {
    made.isNumber = false;
    return TakeOption<GetArgAsId>(run, option, &made.id);
}
int32_t TakeNumber(THRSTR* run, ZymCommandOption& option, NewId& made) {
    made.isNumber = true;
    return TakeOption<ArgAs<uint32_t, GetArgAsInt>>(run, option, &made.id.object);
}
// One that is no document is passed over.
int32_t TakeDocument(THRSTR* run, ZymCommandOption& option, NewId& made) {
    if (made.document.document) return 0;
    const int32_t error = TakeOption<GetArgAsDocOrBookId>(run, option, &made.document);
    return error == Status::InvalidDataType || error == Status::MissingObject ? 0 : error;
}

constexpr OptionRow<NewId> IdOptions[] = {
    {"NewVar", FillTarget<&NewId::target>},
    {"Value", TakeId},
    {"Val", TakeId},
    {PositionalOptionName, TakeId},
    {"CharValue", TakeId},
    {"IntValue", TakeNumber},
    {"DocObject", TakeDocument},
};

int32_t NewIdValue(THRSTR* run, ZymCommand* command) {
    NewId made;
    if (FillFromValueOptions(run, command, IdOptions, made) || !made.target)
        return MissingParameter(run, command, "Data Name");
    if (made.isNumber) made.id.document = made.document.document;
    return SetVarAsId(run, made.target, made.id);
}

}  // namespace

int32_t NewScalarValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    switch (kind) {
        case DataType::Integer:
            return MakeScalar<int32_t, GetArgAsInt, GetArgAsInt, GetArgAsCharCode>(run, command,
                                                                                   SetVarAsInt);
        case DataType::Metric:
            return MakeScalar<HostMetric, GetArgAsMetric>(run, command, SetVarAsMetric);
        case DataType::Real:
            return MakeScalar<double, GetArgAsReal>(run, command, SetVarAsReal);
        case DataType::String:
            return MakeScalar<char*, GetArgAsString, GetArgAsCharOfCode, GetArgAsString>(
                run, command, SetVarAsText);
        case DataType::Id:
            return NewIdValue(run, command);
    }
    return 0;
}

int32_t NewListValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    switch (kind) {
        case DataType::Metrics:
            return MakeList<DataType::Metrics, HostMetric, GetArgAsMetric>(run, command);
        case DataType::Strings:
            return MakeList<DataType::Strings, char*, GetArgAsString, GetArgAsCharOfCode,
                            GetArgAsString>(run, command);
        case DataType::Ints:
            return MakeList<DataType::Ints, int32_t, GetArgAsInt, GetArgAsInt, GetArgAsCharCode>(
                run, command);
        case DataType::UInts: {
            constexpr auto number = ArgAs<uint32_t, GetArgAsInt>;
            return MakeList<DataType::UInts, uint32_t, number, number,
                            ArgAs<uint32_t, GetArgAsCharCode>>(run, command);
        }
        case DataType::UBytes: {
            constexpr auto number = ArgAs<uint8_t, GetArgAsInt>;
            return MakeList<DataType::UBytes, uint8_t, number, number,
                            ArgAs<uint8_t, GetArgAsFirstByte>>(run, command);
        }
    }
    return 0;
}
