#include "engine/run/shortcuts.h"

#include "core/data_space.h"
#include "engine/run/evaluator.h"
#include "engine/run/identifiers.h"
#include "engine/run/run_state.h"
#include "engine/run/whole_numbers.h"

namespace {

constexpr int32_t kStackSize = 16;

// How many operands more there are after a step.
int32_t StackEffect(const PreparedStep& step) {
    switch (step.kind) {
        case PreparedStep::PushInteger:
        case PreparedStep::PushLiteral:
        case PreparedStep::PushName:
        case PreparedStep::PushNull:
            return 1;
        case PreparedStep::Call:
            return -step.value;
        case PreparedStep::Apply:
            return IsPrefixOperator(step.value) ? 0 : -1;
        default:
            return 0;
    }
}

bool IsWholeNumberStep(const PreparedStep& step) {
    int32_t ignored = 0;
    switch (step.kind) {
        case PreparedStep::PushInteger:
        case PreparedStep::PushName:
        case PreparedStep::CloseList:
            return true;
        case PreparedStep::Apply:
            return CombineIntegers(step.value, 1, 1, &ignored) ||
                   ChangeInteger(step.value, 1, &ignored);
        default:
            return false;
    }
}

// The end of the longest part that begins at this step, works with whole numbers and gives one.
size_t EndOfCount(const std::vector<PreparedStep>& steps, size_t begin) {
    size_t end = begin;
    int32_t depth = 0;
    for (size_t i = begin; i < steps.size() && IsWholeNumberStep(steps[i]); ++i) {
        depth += StackEffect(steps[i]);
        if (depth < 1 || depth > kStackSize) break;
        if (depth == 1) end = i + 1;
    }
    return end;
}

// The first operand stays visible: it may be what the expression is about.
void MarkCounts(std::vector<PreparedStep>& steps) {
    for (size_t i = 1; i < steps.size(); ++i) {
        const size_t count = EndOfCount(steps, i) - i;
        if (count < 3) continue;
        steps.insert(steps.begin() + i, {PreparedStep::Count, static_cast<int32_t>(count)});
        i += count;
    }
}

// Additions to the name that the expression begins with. The name must not stand anywhere else,
// since its text changes.
std::vector<size_t> FindAdditions(const PreparedExpression& expression) {
    const std::vector<PreparedStep>& steps = expression.steps;
    if (steps.size() < 3 || steps[0].kind != PreparedStep::PushName) return {};
    const NameId name = expression.FirstName();
    std::vector<size_t> additions;
    int32_t depth = 1;
    for (size_t i = 1; i < steps.size(); ++i) {
        const PreparedStep& step = steps[i];
        depth += StackEffect(step);
        const bool isSameName =
            step.kind == PreparedStep::PushName && expression.names[step.value].id == name;
        if (isSameName || step.kind == PreparedStep::Fail || depth < 1) return {};
        if (depth > 1) continue;
        if (step.kind != PreparedStep::Apply || step.value != Operator::Add) return {};
        additions.push_back(i);
    }
    return depth == 1 ? additions : std::vector<size_t>();
}

}  // namespace

void FindShortcuts(PreparedExpression& expression) {
    std::vector<PreparedStep>& steps = expression.steps;
    expression.isWholeNumbers = !steps.empty() && EndOfCount(steps, 0) == steps.size();
    if (!expression.isWholeNumbers) MarkCounts(steps);
    expression.additions = FindAdditions(expression);
    steps.shrink_to_fit();  // a script may have a hundred thousand expressions
}

// The value of a variable, also of one that a parameter refers to.
static const DPKTSTR* ValueOf(const EVar* variable) {
    const DPKTSTR* value = variable ? variable->data : nullptr;
    if (value && value->typeCode == DataType::VarDataReference) {
        const EVarData* slot = value->Slot();
        value = slot ? slot->data : nullptr;
    }
    return value;
}

bool CountWholeNumbers(THRSTR* run, const PreparedExpression& expression,
                       std::span<const PreparedStep> steps, int32_t* result) {
    int32_t stack[kStackSize];
    int32_t* top = stack;
    for (const PreparedStep& step : steps) {
        if (step.kind == PreparedStep::PushInteger) {
            *top++ = step.value;
        } else if (step.kind == PreparedStep::PushName) {
            const PreparedName& name = expression.names[step.value];
            const DPKTSTR* value = ValueOf(FindPlainVariable(run, name.id));
            if (!value || value->typeCode != DataType::Integer) return false;
            *top++ = value->value.integer;
        } else if (step.kind == PreparedStep::Apply &&
                   !ChangeInteger(step.value, top[-1], &top[-1])) {
            --top;
            CombineIntegers(step.value, top[-1], top[0], &top[-1]);
        }
    }
    *result = stack[0];
    return true;
}

static bool AssignWholeNumber(THRSTR* run, EVar* variable, const PreparedExpression& expression) {
    int32_t number = 0;
    if (!variable->CanChangeInPlace(DataType::Integer) ||
        !CountWholeNumbers(run, expression, expression.steps, &number))
        return false;
    variable->data->SetInteger(number);
    return true;
}

bool AssignShortcut(THRSTR* run, const PreparedExpression& target,
                    const PreparedExpression& expression, DPKTSTR** value, int32_t* error) {
    const PreparedName* name = target.BareName();
    EVar* variable = name ? FindPlainVariable(run, name->id) : nullptr;
    if (!variable) return false;
    *error = 0;
    *value = nullptr;
    if (expression.isWholeNumbers && AssignWholeNumber(run, variable, expression)) return true;
    const bool isAddition = !expression.additions.empty() && expression.FirstName() == name->id &&
                            variable->GetDataType() == DataType::String;
    if (!isAddition) return false;
    const EvaluatorLease evaluator;
    if (!evaluator) return false;
    *value = evaluator->AddToVariable(run, expression, error);
    return true;
}
