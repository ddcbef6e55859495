// What the makers of values have in common. Each reads the options after the word that names its
// kind, and gives the value to the variable of NewVar.
#pragma once

#include "base/status.h"
#include "host/statements/option_walk.h"
#include "values/list_values.h"

// One table serves most kinds: an option that a kind has no use for is accepted and not read.
namespace ValueOption {
enum : int32_t {
    NewVar,
    Given,
    IntValue,
    CharValue,
    X,
    Y,
    TabPosition,
    TabLeader,
    TabDecimal,
    TabType,
    DocObject,
    Object,
    Offset,
    Begin,
    End,
    TextLoc,
    Parent,
    Child,
};
}  // namespace ValueOption
extern const CodeNameRow ValueOptions[];

// Shows `take` every option but the one that names the variable.
template <class Take>
int32_t WalkValueOptions(THRSTR* run, ZymCommand* command, const ZymCommandOption** target,
                         Take take, CodeNameTable words = ValueOptions) {
    return WalkOptions(
        run, command, words,
        [&](int32_t code, ZymCommandOption& option) {
            return code == ValueOption::NewVar ? TakeTarget(option, target) : take(code, option);
        },
        command->options.first);
}

// A property of FrameMaker, with the option's value; a bare name stands for the value 0.
int32_t AddPropertyOption(THRSTR* run, ZymCommandOption& option, const HostPropertyRow& row,
                          HostPropValList& list);

template <uint32_t Type>
int32_t AssignValue(THRSTR* run, const Expression& target, const ContentOf<Type>& content) {
    return AssignToExprTarget(run, target, Value::CopyOf<Type>(content));
}

// A getter's value in a narrower type.
template <class Number, auto Getter>
Number ArgAs(THRSTR* run, const Expression& expression, int32_t* error) {
    return static_cast<Number>(Getter(run, expression, error));
}
// The first byte of a text; 0 when it is empty.
inline int32_t GetArgAsFirstByte(THRSTR* run, const Expression& expression, int32_t* error) {
    const HeapText text(GetArgAsString(run, expression, error));
    return text ? static_cast<uint8_t>(*text.get()) : 0;
}

// A list whose items are described one after the other: an option of a certain kind begins each.
// What stands before the first such option belongs to the first item.
template <class Item>
class ItemSeries {
  public:
    explicit ItemSeries(const Item& blank = {}) : current(blank), blank_(blank) {}

    int32_t BeginItem() {
        const int32_t status = CloseItem();
        begun_ = true;
        return status;
    }
    int32_t CloseItem() {
        if (!begun_) return 0;
        if (!AdoptIntoList(items.record, current.record)) return Status::MemoryFailure;
        current.record = blank_;
        begun_ = false;
        return 0;
    }

    OwnedRecord<Item> current;
    OwnedRecord<HostList<Item>> items;

  private:
    const Item blank_;
    bool begun_ = false;
};
