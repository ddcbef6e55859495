// Numbers, texts and ids, and lists of them. A kind says how it reads a plain value, one given as a
// number and one given as a character: `New Integer CharValue('A')` makes 65.
#include "base/text.h"
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"

using namespace ValueOption;

namespace {

template <class Item>
struct ItemReaders {
    using Reader = Item (*)(THRSTR* run, const Expression& expression, int32_t* error);

    Reader ReaderOf(int32_t code) const {
        switch (code) {
            case Given:
                return value;
            case IntValue:
                return number;
            case CharValue:
                return character;
        }
        // ReadItems takes null as the sign to pass the option over.
        return nullptr;
    }

    // The braces in NewScalarValue and NewListValue fill these three by position. All have one
    // type, so a change of their order would still compile and would swap the readers.
    Reader value;
    Reader number;
    Reader character;
};

// All values in their order.
template <class Item>
int32_t ReadItems(THRSTR* run, ZymCommand* command, const ItemReaders<Item>& readers,
                  const ZymCommandOption** target, HostList<Item>& items) {
    return WalkValueOptions(run, command, target, [&](int32_t code, ZymCommandOption& option) {
        const auto read = readers.ReaderOf(code);
        if (!read) return 0;
        option.used = 1;
        int32_t error = 0;
        // The record owns the item from the moment it is read, so both failing returns below free
        // it.
        OwnedRecord<Item> item(read(run, &option, &error));
        if (error) return error;
        if (!AdoptIntoList(items, item.record)) return Status::MemoryFailure;
        // The list has taken the item over; once emptied, the record frees nothing when it goes.
        item.record = {};
        return 0;
    });
}

// The last value counts.
template <class Item, class Assign>
int32_t MakeScalar(THRSTR* run, ZymCommand* command, const ItemReaders<Item>& readers,
                   const Assign& assign) {
    const ZymCommandOption* target = nullptr;
    // All values are collected although one is needed: the last is picked, and the list frees them
    // together on return.
    OwnedRecord<HostList<Item>> given;
    if (ReadItems(run, command, readers, &target, given.record) || !target)
        return MissingParameter(run, command, "Data Name");
    const uint32_t count = given.record.count;
    // IntValue(3) IntValue(7) gives 7. Without any value an empty item is assigned: 0 for an
    // Integer, and for a String a null text, which SetVarAsText turns into an empty one.
    return assign(run, target, count ? given.record.items[count - 1] : Item{});
}

template <class Item, class Assign>
int32_t MakeList(THRSTR* run, ZymCommand* command, const ItemReaders<Item>& readers,
                 const Assign& assign) {
    const ZymCommandOption* target = nullptr;
    OwnedRecord<HostList<Item>> items;
    if (ReadItems(run, command, readers, &target, items.record) || !target)
        return MissingParameter(run, command, "Data Name");
    // With nothing but a NewVar this assigns an empty list, which is no error.
    return assign(run, target, items.record);
}

// ---- Characters and their codes, in the engine's encoding ----

int32_t GetArgAsCharCode(THRSTR* run, const Expression& expression, int32_t* error) {
    const HeapText text(GetArgAsString(run, expression, error));
    // Without a text there is nothing to decode and the result is 0; a failure is told by error,
    // not by the number.
    return text ? static_cast<int32_t>(DecodeCharCode(text.get())) : 0;
}

char* NewText(const char* text, int32_t* error) {
    // An error that stands already is kept, and nothing is allocated that the caller would have to
    // free.
    if (*error) return nullptr;
    char* copy = StrDup(text);
    if (!copy) *error = Status::MemoryFailure;
    return copy;
}

// The way back from GetArgAsCharCode: for a String, IntValue(65) gives the text "A". If the number
// cannot be read, the encoding still runs on what came back, but NewText sees the error and
// returns null.
char* GetArgAsCharOfCode(THRSTR* run, const Expression& expression, int32_t* error) {
    const int32_t code = GetArgAsInt(run, expression, error);
    char character[8] = {};
    EncodeCharCode(static_cast<uint32_t>(code), character, sizeof character);
    return NewText(character, error);
}

// ---- Ids ----

// An object that is given by its number belongs to the document that DocObject names.
int32_t NewIdValue(THRSTR* run, ZymCommand* command) {
    const ZymCommandOption* target = nullptr;
    IdValue id{};
    IdValue document{};
    bool isNumber = false;
    const int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            int32_t error = 0;
            switch (code) {
                case Given:
                case CharValue:
                    // The last option decides whether the id is whole or only a number. An id that
                    // follows a number brings its own document, and DocObject no longer matters.
                    isNumber = false;
                    return TakeOption<GetArgAsId>(run, option, &id);
                case IntValue:
                    isNumber = true;
                    return TakeOption<ArgAs<uint32_t, GetArgAsInt>>(run, option, &id.object);
                case DocObject:
                    // The first document found stays; after it, further DocObject options are not
                    // read.
                    if (!document.document)
                        error = TakeOption<GetArgAsDocOrBookId>(run, option, &document);
                    // One that is no document is passed over.
                    return error == Status::InvalidDataType ? 0 : error;
            }
            return 0;
        });
    if (status || !target) return MissingParameter(run, command, "Data Name");
    // The two are joined only after the walk, so DocObject may stand before or behind IntValue.
    // Without a DocObject the document of a number is zero.
    if (isNumber) id.document = document.document;
    return SetVarAsId(run, target, id);
}

int32_t SetVarAsText(THRSTR* run, const Expression& target, const char* text) {
    return SetVarAsString(run, target, text ? text : "");
}

}  // namespace

// A kind that is not listed returns 0 and sets no variable.
int32_t NewScalarValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    switch (kind) {
        case DataType::Integer:
            return MakeScalar<int32_t>(run, command, {GetArgAsInt, GetArgAsInt, GetArgAsCharCode},
                                       SetVarAsInt);
        case DataType::Metric:
            // Metrics make no difference between the three ways to give a value: each option is
            // read by the same function.
            return MakeScalar<HostMetric>(run, command,
                                          {GetArgAsMetric, GetArgAsMetric, GetArgAsMetric},
                                          AssignValue<DataType::Metric>);
        case DataType::Real:
            return MakeScalar<double>(run, command, {GetArgAsReal, GetArgAsReal, GetArgAsReal},
                                      SetVarAsReal);
        case DataType::String:
            return MakeScalar<char*>(
                run, command, {GetArgAsString, GetArgAsCharOfCode, GetArgAsString}, SetVarAsText);
        case DataType::Id:
            return NewIdValue(run, command);
    }
    return 0;
}

int32_t NewListValue(THRSTR* run, ZymCommand* command, int32_t kind) {
    switch (kind) {
        case DataType::Metrics:
            return MakeList<HostMetric>(run, command,
                                        {GetArgAsMetric, GetArgAsMetric, GetArgAsMetric},
                                        AssignValue<DataType::Metrics>);
        case DataType::Strings:
            return MakeList<char*>(run, command,
                                   {GetArgAsString, GetArgAsCharOfCode, GetArgAsString},
                                   AssignValue<DataType::Strings>);
        case DataType::Ints:
            return MakeList<int32_t>(run, command, {GetArgAsInt, GetArgAsInt, GetArgAsCharCode},
                                     AssignValue<DataType::Ints>);
        case DataType::UInts: {
            // A reader has to return exactly the item type, so ArgAs wraps the int reader into one
            // that returns uint32_t.
            constexpr auto number = ArgAs<uint32_t, GetArgAsInt>;
            return MakeList<uint32_t>(run, command,
                                      {number, number, ArgAs<uint32_t, GetArgAsCharCode>},
                                      AssignValue<DataType::UInts>);
        }
        case DataType::UBytes: {
            constexpr auto number = ArgAs<uint8_t, GetArgAsInt>;
            // CharValue takes the first byte of the text here instead of the character code, which
            // can be too large for uint8_t.
            return MakeList<uint8_t>(run, command,
                                     {number, number, ArgAs<uint8_t, GetArgAsFirstByte>},
                                     AssignValue<DataType::UBytes>);
        }
    }
    return 0;
}
