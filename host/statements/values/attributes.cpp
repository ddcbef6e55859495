// Attributes of elements and their definitions. A name begins each record of a list; the options
// that follow it are its parts.
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"

namespace {

// NewVar keeps the number of ValueOption::NewVar and the words after it count on from there, so no
// two words of this enum share a code.
enum Word : int32_t {
    NewVar = ValueOption::NewVar,
    Name,
    // of attributes
    Text,
    AllowSpecial,
    OriginalValue,
    OverrideKind,
    // of definitions
    Choice,
    Default,
    Required,
    Flag,
    Type,
    RangeMinimum,
    RangeMaximum,
};

// Several spellings lead to one code, so Value(a) Val(b) and a plain c all add to the values of
// the same attribute. The row with the null name ends the table.
constexpr CodeNameRow AttributeWords[] = {
    {Name, "AttrName"},
    {NewVar, "NewVar"},
    {Text, "Value"},
    {Text, "Val"},
    {Text, PositionalOptionName},
    {AllowSpecial, "AllowSpecial"},
    {AllowSpecial, "AllowAsSpecial"},
    {OriginalValue, "OrigValue"},
    {OverrideKind, "OFlag"},
    {0, nullptr},
};
constexpr CodeNameRow DefinitionWords[] = {
    {Name, "AttrDefName"},
    {NewVar, "NewVar"},
    {Choice, "Choice"},
    {Choice, PositionalOptionName},
    {Default, "Default"},
    {Required, "Required"},
    {Flag, "Flag"},
    {Type, "Type"},
    {Type, "AttrType"},
    {RangeMinimum, "RangeMin"},
    {RangeMaximum, "RangeMax"},
    {0, nullptr},
};

int32_t AppendText(THRSTR* run, ZymCommandOption& option, HostStringList& texts) {
    HeapText text;
    if (const int32_t error = TakeOption<GetArgAsString>(run, option, &text)) return error;
    // Until the list has adopted the text, HeapText owns it and frees it on the early return. Once
    // adopted, the text has to be released here, or both owners would free it.
    if (!AdoptIntoList(texts, text.get())) return Status::MemoryFailure;
    text.release();
    return 0;
}

// ---- What each option adds to its record ----

template <class Attribute>
int32_t TakeAttributePart(THRSTR* run, int32_t code, ZymCommandOption& option,
                          Attribute& attribute) {
    int32_t number = 0;
    int32_t error = 0;
    switch (code) {
        case Text:
            return AppendText(run, option, attribute.values);
        case AllowSpecial:
            error = TakeOption<GetArgAsInt>(run, option, &number);
            // A nonzero number sets the mark and zero leaves it alone, so AllowSpecial(1)
            // AllowSpecial(0) still ends with 1.
            if (number) attribute.allowed = 1;
            return error;
    }
    // The branch is compiled only for HostAttributeEx, so HostAttribute needs neither field. For a
    // plain attribute the two words reach the end and add nothing.
    if constexpr (std::is_same_v<Attribute, HostAttributeEx>) {
        switch (code) {
            case OriginalValue:
                return AppendText(run, option, attribute.originalValues);
            case OverrideKind:
                return TakeOption<ArgAs<uint8_t, GetArgAsInt>>(run, option,
                                                               &attribute.overrideKind);
        }
    }
    return 0;
}

// The first text counts: after RangeMin(1) a RangeMin(5) is not even read. Overwriting the pointer
// would lose the earlier text.
int32_t TakeFirstText(THRSTR* run, ZymCommandOption& option, char** text) {
    return *text ? 0 : TakeOption<GetArgAsString>(run, option, text);
}

int32_t TakeDefinitionPart(THRSTR* run, int32_t code, ZymCommandOption& option,
                           HostAttributeDef& definition) {
    int32_t number = 0;
    int32_t error = 0;
    switch (code) {
        case Choice:
            return AppendText(run, option, definition.choices);
        case Default:
            return AppendText(run, option, definition.defaults);
        case Required:
            error = TakeOption<GetArgAsInt>(run, option, &number);
            // Here the last option counts, since zero is stored too: Required(1) Required(0) ends
            // as false.
            if (!error) definition.required = number != 0;
            return error;
        case Flag:
            error = TakeOption<GetArgAsInt>(run, option, &number);
            // Flags add up bit by bit: Flag(1) Flag(4) gives 5, and no later option can clear a
            // bit.
            definition.flags |= static_cast<uint32_t>(number);
            return error;
        case Type:
            return TakeOption<ArgAs<uint32_t, GetArgAsInt>>(run, option, &definition.type);
        case RangeMinimum:
            return TakeFirstText(run, option, &definition.rangeMinimum);
        case RangeMaximum:
            return TakeFirstText(run, option, &definition.rangeMaximum);
    }
    return 0;
}

// ---- The frame of all six kinds ----

int32_t CountNames(CodeNameTable words, ZymCommand* command) {
    int32_t count = 0;
    for (ZymCommandOption& option : command->options) {
        uint32_t found = 0;
        // The first option is told by its address, not by its name, and is left out because it is
        // no part of the value.
        if (&option != command->options.first && OptionCode(words, option, &found) == Name) ++count;
    }
    return count;
}

// Each name begins a record, and the options behind it go to that record through takePart. In a
// list, AttrName(a) Value(x) Value(y) AttrName(b) makes a with the values x and y, and b with
// none. The flag isList decides whether more than one name is allowed and which assign function
// gets the result.
template <class Record, class AssignOne, class AssignList>
int32_t MakeRecords(THRSTR* run, ZymCommand* command, bool isList, CodeNameTable words,
                    int32_t (*takePart)(THRSTR*, int32_t, ZymCommandOption&, Record&),
                    const AssignOne& assignOne, const AssignList& assignList) {
    const int32_t names = CountNames(words, command);
    // These two checks leave a single kind with exactly one name and a list with at least one. The
    // last line relies on it when it reads the first item without looking at the count.
    if (!names) return MissingParameter(run, command, "Missing Name ");
    if (names > 1 && !isList) return MissingParameter(run, command, "Duplicate Names");

    const ZymCommandOption* target = nullptr;
    ItemSeries<Record> series;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        Record& current = series.current.record;
        if (code != Name) return takePart(run, code, option, current);
        const int32_t error = series.BeginItem();
        return error ? error : TakeOption<GetArgAsString>(run, option, &current.name);
    };
    int32_t status = WalkValueOptions(run, command, &target, take, words);
    // No name follows the last record, so it has to be closed here before the items are read.
    if (!status) status = series.CloseItem();
    if (status || !target) return MissingParameter(run, command, "Data Name");
    const HostList<Record>& records = series.items.record;
    return isList ? assignList(run, target, records) : assignOne(run, target, *records.items);
}

}  // namespace

// Any kind but Attributes makes one attribute, and a second AttrName is then reported as a
// duplicate.
int32_t NewAttributeValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<HostAttribute>(run, command, kind == DataType::Attributes, AttributeWords,
                                      TakeAttributePart, AssignValue<DataType::Attribute>,
                                      AssignValue<DataType::Attributes>);
}

int32_t NewAttributeExValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<HostAttributeEx>(
        run, command, kind == DataType::AttributesEx, AttributeWords, TakeAttributePart,
        AssignValue<DataType::AttributeEx>, AssignValue<DataType::AttributesEx>);
}

int32_t NewAttributeDefValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    return MakeRecords<HostAttributeDef>(
        run, command, kind == DataType::AttributeDefs, DefinitionWords, TakeDefinitionPart,
        AssignValue<DataType::AttributeDef>, AssignValue<DataType::AttributeDefs>);
}
