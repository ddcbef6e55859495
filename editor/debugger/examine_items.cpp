#include "editor/debugger/examine_items.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"
#include "base/utilities.h"
#include "engine/run/arguments.h"
#include "engine/state/run_state.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "values/conversions.h"

namespace {

constexpr int32_t MostChildren = 1000;
constexpr int32_t PropertyKinds = 6;

// Hides the variables that stand in front of those of a list.
class ScopeOfList {
  public:
    ScopeOfList(EDataSpace& space, ExamineItemKind list)
        : space_(space), former_(space.call), withoutLocals_(former_->parms) {
        if (list == ExamineItemKind::Parameters) space.call = &withoutLocals_;
        if (list == ExamineItemKind::ScriptVariables || list == ExamineItemKind::GlobalVariables)
            space.call = &empty_;
    }
    ScopeOfList(const ScopeOfList&) = delete;
    ScopeOfList& operator=(const ScopeOfList&) = delete;
    ~ScopeOfList() { space_.call = former_; }

  private:
    EDataSpace& space_;
    CallSpace* const former_;
    CallSpace withoutLocals_, empty_;
};

// Looking at a value leaves no trace in the run: neither errors nor their codes, nor the variables
// that unknown names become. A function that is called for it may be cancelled; the script goes on.
class Glance {
  public:
    Glance(THRSTR* run, const std::string& expression)
        : event_(run),
          run_(run),
          errorCode_(run->GetErrorCode()),
          hostError_(HostError()),
          variables_(CountVariables()),
          value_(EvalExprValue(run, expression.c_str())) {}
    Glance(const Glance&) = delete;
    Glance& operator=(const Glance&) = delete;
    ~Glance() {
        EVarList& list = run_->dataSpace.runVars;
        while (CountVariables() > variables_) list.Delete(list.At(list.Count() - 1));
        run_->errors.ClearErrors();
        run_->SetErrorCode(errorCode_);
        HostSetError(hostError_);
    }
    const Result& Seen() const { return value_; }
    bool HasMadeVariable() const { return CountVariables() > variables_; }

  private:
    int32_t CountVariables() const { return run_->dataSpace.runVars.Count(); }

    const EventScope event_;  // destroyed last
    THRSTR* run_;
    const int32_t errorCode_, hostError_, variables_;
    const Result value_;
};

ExamineView ViewExpression(THRSTR* run, const ExamineItem& item) {
    const ExamineView empty{item.label + "-Empty", false};
    const ScopeOfList scope(run->dataSpace, item.list);
    const Glance glance(run, item.expression);
    // A name that means nothing becomes a variable with 0, which would look like a value.
    const NameKey name(TrimBlanks(item.expression));
    const bool isUnknown = glance.HasMadeVariable() && run->dataSpace.runVars.Find(name);
    if (!glance.Seen() || isUnknown) return empty;
    const Value& value = *glance.Seen();
    constexpr uint32_t WithoutParts[] = {DataType::Null, DataType::Real, DataType::Integer,
                                         DataType::Metric};
    return {FormatValueForExamine(value, item.label.c_str()),
            std::ranges::find(WithoutParts, value.Type()) == std::end(WithoutParts)};
}

// ---- The parts of a value ----

class Parts {
  public:
    Parts(THRSTR* run, const ExamineItem& parent) : run_(run), parent_(parent) {}
    std::vector<ExamineItem> List();

  private:
    int32_t AddCharacters(const char* at);  // answers how many there are
    void AddElements(const Value& value, int32_t count);
    void AddProperties(const Value& value);
    void Add(const std::string& label, const std::string& rest) {
        parts_.push_back(
            {ExamineItemKind::Expression, label, parent_.expression + rest, parent_.list});
    }

    THRSTR* run_;
    const ExamineItem& parent_;
    std::vector<ExamineItem> parts_;
};

int32_t Parts::AddCharacters(const char* at) {
    int32_t count = 0;
    for (; *at; at = GetNextChar(at)) {
        if (++count > MostChildren) continue;
        parts_.push_back({ExamineItemKind::Character, FormatText("[%d]", count),
                          std::string(at, GetNextChar(at))});
    }
    return count;
}

void Parts::AddElements(const Value& value, int32_t count) {
    const ZymDataRecord* record =
        value.Is(DataType::DataRecord) ? &value.As<DataType::DataRecord>() : nullptr;
    for (int32_t i = 1; i <= std::min(count, MostChildren); ++i) {
        const std::string index = FormatText("[%d]", i);
        const EVar* member = record ? record->At(i - 1) : nullptr;
        Add(member ? std::string(member->Name()) : index, index);
    }
}

void Parts::AddProperties(const Value& value) {
    if (value.Is(DataType::Id)) {
        uint32_t count = 0;
        const HostPropertyTable rows = FindObjectPropTable(HostTypeOf(value.AsId().object), &count);
        for (uint32_t i = 0; rows && i < count; ++i)
            Add(rows[i].name, std::string(".") + rows[i].name);
        return;
    }
    for (int32_t kind = 0; kind < PropertyKinds; ++kind)
        for (const std::string& name : GetValuePropertyNames(value, kind)) Add(name, "." + name);
}

std::vector<ExamineItem> Parts::List() {
    const ScopeOfList scope(run_->dataSpace, parent_.list);
    const Glance glance(run_, parent_.expression);
    if (!glance.Seen()) return {};
    const Value& value = *glance.Seen();
    int32_t count = 0;
    if (!GetValueChildCount(value, &count)) count = 0;
    if (value.Is(DataType::String))
        count = AddCharacters(value.Characters());
    else
        AddElements(value, count);
    if (count > MostChildren)
        parts_.push_back(
            {ExamineItemKind::Message, FormatText("%d more", count - MostChildren), ""});
    AddProperties(value);
    return std::move(parts_);
}

// ---- Variables ----

std::vector<ExamineItem> VariablesOf(const EVarList& list, ExamineItemKind kind) {
    std::vector<ExamineItem> children;
    for (const EVar* variable : list) {
        const std::string name(variable->Name());
        children.push_back({ExamineItemKind::Expression, name, name, kind});
    }
    if (children.empty())
        children.push_back({ExamineItemKind::Message, "No Variables Present", ""});
    return children;
}

std::vector<ExamineItem> ListsOfVariables() {
    return {{ExamineItemKind::GlobalVariables, "Global Variables", ""},
            {ExamineItemKind::ScriptVariables, "Script Variables", ""},
            {ExamineItemKind::LocalVariables, "Local Variables", ""},
            {ExamineItemKind::Parameters, "Parm Variables", ""}};
}

uint32_t CodeOf(const std::string& character) {
    uint32_t code = 0;
    for (const char byte : character) code = code << 8 | static_cast<uint8_t>(byte);
    return code;
}

}  // namespace

ExamineView ViewExamineItem(THRSTR* run, const ExamineItem& item) {
    switch (item.kind) {
        case ExamineItemKind::Expression:
        case ExamineItemKind::Watch:
            return ViewExpression(run, item);
        case ExamineItemKind::Message:
            return {item.label, false};
        case ExamineItemKind::Character: {
            const uint32_t code = CodeOf(item.expression);
            return {FormatText("%s %s  (%d,0x%X)", item.label, item.expression, code, code), false};
        }
        default:
            return {item.label, true};
    }
}

std::vector<ExamineItem> ChildrenOfExamineItem(THRSTR* run, const ExamineItem& item) {
    const EDataSpace& space = run->dataSpace;
    switch (item.kind) {
        case ExamineItemKind::DataSpace:
            return ListsOfVariables();
        case ExamineItemKind::GlobalVariables:
            return VariablesOf(GlobalDataSpace, item.kind);
        case ExamineItemKind::ScriptVariables:
            return VariablesOf(space.runVars, item.kind);
        case ExamineItemKind::LocalVariables:
            return VariablesOf(space.call->localVars, item.kind);
        case ExamineItemKind::Parameters:
            return VariablesOf(*space.call->parms, item.kind);
        case ExamineItemKind::Expression:
        case ExamineItemKind::Watch:
            return Parts(run, item).List();
        default:
            return {};
    }
}
