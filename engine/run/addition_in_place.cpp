#include "engine/run/addition_in_place.h"

#include <optional>

#include "engine/run/evaluation.h"
#include "engine/run/evaluator.h"
#include "engine/run/operators.h"
#include "engine/run/whole_numbers.h"
#include "values/conversions.h"
#include "values/list_items.h"

namespace {

class AdditionInPlace {
  public:
    AdditionInPlace(THRSTR* run, const PreparedExpression& target, const PreparedExpression& source,
                    const PreparedStep* next)
        : run_(run),
          target_(target),
          source_(source),
          addition_(*source.firstAddition),
          evaluation_(run, source, next) {}

    int32_t CarryOut(const PreparedStep* next);

  private:
    bool AddHere();
    int32_t HoldFormer();
    bool HoldFormerList();
    int32_t Lengthen(const Value& addition);
    int32_t LengthenElement(std::string_view addition);

    THRSTR* const run_;
    const PreparedExpression& target_;
    const PreparedExpression& source_;
    const PreparedStep& addition_;  // of `a`; x is on its left
    ZymExpressionEval evaluation_;
    // The text that x held when `a` was added, or the list of texts in which it stands.
    std::optional<Value> former_;
    int32_t formerPosition_ = 0;  // in that list, from 1
};

int32_t AdditionInPlace::CarryOut(const PreparedStep* next) {
    for (const PreparedStep* step = next; step != source_.End(); ++step) {
        const bool isAddition = step == &addition_;
        if (isAddition && step + 1 == source_.End() && AddHere()) return 0;
        if (const int32_t status = isAddition ? HoldFormer() : evaluation_.CarryOut(*step))
            return status;
    }
    Result value = evaluation_.TakeValue(true);
    if (!value) return value.Status();
    return former_ ? Lengthen(*value) : Assign(run_, target_, value.Take());
}

// Nothing comes after `a`, and both are texts or whole numbers that are there already.
bool AdditionInPlace::AddHere() {
    Value* sum = evaluation_.FindPlainForChange(addition_.left);
    const Value* added = sum ? evaluation_.FindPlain(addition_.right) : nullptr;
    if (!added || !added->Is(sum->Type()) || added == sum) return false;
    if (sum->Is(DataType::Integer))
        sum->SetInteger(Wrap(int64_t{sum->AsInteger()} + added->AsInteger()));
    else if (sum->Is(DataType::String))
        sum->AppendText(added->AsText());
    else
        return false;
    return true;
}

// The addition of `a`. Unless x is a text, it's one like any other.
int32_t AdditionInPlace::HoldFormer() {
    Result added = evaluation_.Read(addition_.right, true);
    if (!added) return added.Status();
    if (!HoldFormerList()) {
        Result former = evaluation_.Read(addition_.left, true);
        if (!former) return former.Status();
        if (!former->Is(DataType::String))
            return evaluation_.Write(
                addition_, ApplyInfixOperator(run_, addition_.code, former.Take(), *added));
        former_ = former.Take();
    }
    if (!added->Is(DataType::String)) added = ConvertValue(run_, DataType::String, added.Take());
    return evaluation_.Write(addition_, std::move(added));
}

// `vList[i] = vList[i] + a`, where the list holds nothing but texts.
bool AdditionInPlace::HoldFormerList() {
    if (addition_.left.kind != PreparedOperand::Part) return false;
    const PreparedPart& part = source_.PartOf(addition_.left);
    if (part.keys.size() > 1 || !part.keys.front().isIndex) return false;
    const Value* list = evaluation_.FindWhole(part);
    const Value* index = evaluation_.FindKey(part.keys.front());
    if (!list || !list->Is(DataType::Strings) || !index) return false;
    formerPosition_ = FindListPosition(*index, CountListItems(*list));
    if (formerPosition_) former_ = *list;
    return formerPosition_;
}

// The text goes behind the former one, which isn't copied unless x got another one meanwhile.
int32_t AdditionInPlace::Lengthen(const Value& addition) {
    if (former_->Is(DataType::Strings)) return LengthenElement(addition.AsText());
    Value* text = evaluation_.FindForChange(addition_.left);
    if (!text || !text->Is(DataType::String) || &text->TextOf() != &former_->TextOf()) {
        former_->AppendText(addition.AsText());
        return Assign(run_, target_, std::move(*former_));
    }
    former_.reset();  // nobody else holds the text then
    text->AppendText(addition.AsText());
    return 0;
}

int32_t AdditionInPlace::LengthenElement(std::string_view addition) {
    const auto item = static_cast<uint32_t>(formerPosition_ - 1);
    const PreparedPart& part = source_.PartOf(addition_.left);
    const Value* index = evaluation_.FindKey(part.keys.front());
    Value* list = evaluation_.FindWholeForChange(part.base);
    if (list && list->Is(DataType::Strings) && index &&
        &list->As<DataType::Strings>() == &former_->As<DataType::Strings>() &&
        FindListPosition(*index, CountListItems(*list)) == formerPosition_) {
        former_.reset();  // nobody else holds the list then
        AppendToListItem(*list, item, addition);
        return 0;
    }
    Value text = ListItem(*former_, item);
    text.AppendText(addition);
    return Assign(run_, target_, std::move(text));
}

}  // namespace

int32_t AddInPlace(THRSTR* run, const PreparedExpression& target, const PreparedExpression& source,
                   const PreparedStep* next) {
    return AdditionInPlace(run, target, source, next).CarryOut(next);
}
