// Attributes of elements and their definitions. A name begins each record of a list; the options
// that follow it are its parts.
#include "statements/values/value_options.h"
#include "statements/values/values.h"

namespace {

template <class Record>
struct NewRecords {
    ItemSeries<Record> series;
    const ZymCommandOption* target = nullptr;

    Record& Current() { return series.current.record; }
};

// ---- What each option adds to its record ----

template <class Record>
int32_t BeginRecord(THRSTR* run, ZymCommandOption& option, NewRecords<Record>& made) {
    const int32_t error = made.series.BeginItem();
    return error ? error : TakeOption<GetArgAsString>(run, option, &made.Current().name);
}

template <auto Texts, class Record>
int32_t AppendText(THRSTR* run, ZymCommandOption& option, NewRecords<Record>& made) {
    HeapText text;
    if (const int32_t error = TakeOption<GetArgAsString>(run, option, &text)) return error;
    if (!AdoptIntoList(made.Current().*Texts, text.get())) return Status::MemoryFailure;
    text.release();
    return 0;
}
template <auto Text, class Record>
int32_t FillFirstText(THRSTR* run, ZymCommandOption& option, NewRecords<Record>& made) {
    char*& text = made.Current().*Text;
    return text ? 0 : TakeOption<GetArgAsString>(run, option, &text);
}
template <class Number, auto Part, class Record>
int32_t FillNumber(THRSTR* run, ZymCommandOption& option, NewRecords<Record>& made) {
    return TakeOption<ArgAs<Number, GetArgAsInt>>(run, option, &(made.Current().*Part));
}

template <class Attribute>
int32_t AllowSpecial(THRSTR* run, ZymCommandOption& option, NewRecords<Attribute>& made) {
    int32_t isAllowed = 0;
    const int32_t error = TakeOption<GetArgAsSwitch>(run, option, &isAllowed);
    if (isAllowed) made.Current().allowed = 1;
    return error;
}

using NewAttributeDefs = NewRecords<HostAttributeDef>;
int32_t TakeRequired(THRSTR* run, ZymCommandOption& option, NewAttributeDefs& made) {
    int32_t isRequired = 0;
    const int32_t error = TakeOption<GetArgAsSwitch>(run, option, &isRequired);
    if (!error) made.Current().required = isRequired != 0;
    return error;
}
int32_t TakeFlag(THRSTR* run, ZymCommandOption& option, NewAttributeDefs& made) {
    int32_t number = 0;
    const int32_t error = TakeOption<GetArgAsInt>(run, option, &number);
    made.Current().flags |= static_cast<uint32_t>(number);
    return error;
}

using NewAttributes = NewRecords<HostAttribute>;
constexpr OptionRow<NewAttributes> AttributeOptions[] = {
    {"AttrName", BeginRecord},
    {"NewVar", FillTarget<&NewAttributes::target>},
    {"Value", AppendText<&HostAttribute::values>},
    {"Val", AppendText<&HostAttribute::values>},
    {PositionalOptionName, AppendText<&HostAttribute::values>},
    {"AllowSpecial", AllowSpecial},
    {"AllowAsSpecial", AllowSpecial},
    {"OrigValue", Ignore},
    {"OFlag", Ignore},
};

using NewAttributesEx = NewRecords<HostAttributeEx>;
constexpr OptionRow<NewAttributesEx> AttributeExOptions[] = {
    {"AttrName", BeginRecord},
    {"NewVar", FillTarget<&NewAttributesEx::target>},
    {"Value", AppendText<&HostAttributeEx::values>},
    {"Val", AppendText<&HostAttributeEx::values>},
    {PositionalOptionName, AppendText<&HostAttributeEx::values>},
    {"AllowSpecial", AllowSpecial},
    {"AllowAsSpecial", AllowSpecial},
    {"OrigValue", AppendText<&HostAttributeEx::originalValues>},
    {"OFlag", FillNumber<uint8_t, &HostAttributeEx::overrideKind>},
};

constexpr OptionRow<NewAttributeDefs> AttributeDefOptions[] = {
    {"AttrDefName", BeginRecord},
    {"NewVar", FillTarget<&NewAttributeDefs::target>},
    {"Choice", AppendText<&HostAttributeDef::choices>},
    {PositionalOptionName, AppendText<&HostAttributeDef::choices>},
    {"Default", AppendText<&HostAttributeDef::defaults>},
    {"Required", TakeRequired},
    {"Flag", TakeFlag},
    {"Type", FillNumber<uint32_t, &HostAttributeDef::type>},
    {"AttrType", FillNumber<uint32_t, &HostAttributeDef::type>},
    {"RangeMin", FillFirstText<&HostAttributeDef::rangeMinimum>},
    {"RangeMax", FillFirstText<&HostAttributeDef::rangeMaximum>},
};

// ---- The frame of all six kinds ----

template <class Record, size_t count>
int32_t CountNames(const OptionRow<NewRecords<Record>> (&rows)[count], const ZymCommand* command) {
    int32_t names = 0;
    for (const ZymCommandOption* option = command->options.first->next; option;
         option = option->next) {
        const int32_t row = FindOptionRow<NewRecords<Record>>(rows, *option);
        names += row >= 0 && rows[row].take == BeginRecord<Record>;
    }
    return names;
}

template <uint32_t One, uint32_t List, class Record, size_t count>
int32_t MakeRecords(THRSTR* run, ZymCommand* command, int32_t kind,
                    const OptionRow<NewRecords<Record>> (&rows)[count]) {
    const int32_t names = CountNames(rows, command);
    if (!names) return MissingParameter(run, command, "Missing Name ");
    if (names > 1 && kind == One) return MissingParameter(run, command, "Duplicate Names");

    NewRecords<Record> made;
    int32_t status = FillFromOptions(run, command, rows, made);
    if (!status) status = made.series.CloseItem();
    if (status || !made.target) return MissingParameter(run, command, "Data Name");
    const HostList<Record>& records = made.series.items.record;
    return kind == One ? AssignValue<One>(run, made.target, *records.items)
                       : AssignValue<List>(run, made.target, records);
}

}  // namespace

int32_t NewAttributeValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<DataType::Attribute, DataType::Attributes>(run, command, kind,
                                                                  AttributeOptions);
}
int32_t NewAttributeExValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<DataType::AttributeEx, DataType::AttributesEx>(run, command, kind,
                                                                      AttributeExOptions);
}
int32_t NewAttributeDefValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<DataType::AttributeDef, DataType::AttributeDefs>(run, command, kind,
                                                                        AttributeDefOptions);
}
