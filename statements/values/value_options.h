// What the makers of values have in common. Each reads the options after the word that names its
// kind, and gives the value to the variable of NewVar.
#pragma once

#include <deque>

#include "base/status.h"
#include "hostkit/calls.h"
#include "statements/option_rows.h"
#include "values/list_values.h"

// Most kinds accept the options of the others, and don't read them.
bool IsOptionOfValues(const ZymCommandOption& option);
template <class Record, size_t count>
int32_t FillFromValueOptions(THRSTR* run, ZymCommand* command,
                             const OptionRow<Record> (&rows)[count], Record& record) {
    return FillFromOptions(
        run, command, rows, record, command->options.first, [&](ZymCommandOption& option) {
            return IsOptionOfValues(option) ? 0 : InvalidOption(run, command, option);
        });
}

// A property of FrameMaker as an option gives it, and the document that the value belongs to. A
// bare name stands for the value 0.
struct PropertyOption {
    OwnedRecord<HostPropVal> property;
    HostId document = 0;
};
int32_t TakePropertyOption(THRSTR* run, ZymCommandOption& option, const HostPropertyRow& row,
                           std::deque<PropertyOption>& properties);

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
