#include "engine/run/arguments.h"

#include <memory>

#include "base/format.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/run/evaluator.h"
#include "engine/run/parameters.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "values/conversions.h"
#include "values/documents.h"
#include "values/zym_object.h"

namespace {

void Report(int32_t* error, int32_t status) {
    if (error) *error = status;
}

// The prepared form of an expression: kept with its option, or made for this one evaluation.
class Prepared {
  public:
    explicit Prepared(const Expression& expression) {
        std::unique_ptr<PreparedForm>& form =
            expression.Prepared() ? expression.Prepared()->form : transient_;
        if (!form) form = std::make_unique<PreparedExpression>(expression.Text());
        form_ = static_cast<PreparedExpression*>(form.get());
    }
    const PreparedExpression& operator*() const { return *form_; }

  private:
    std::unique_ptr<PreparedForm> transient_;
    const PreparedExpression* form_;
};

Result Convert(THRSTR* run, Result value, uint32_t type) {
    return value && !value->Is(type) ? ConvertGiven(run, type, value.Take()) : value;
}

// Reads what the converted value holds; an empty one on failure.
template <uint32_t Type>
ContentOf<Type> ReadAs(THRSTR* run, Result given, int32_t* error) {
    const Result value = Convert(run, std::move(given), Type);
    Report(error, value.Status());
    if (!value) return {};
    ContentOf<Type> content = value->As<Type>();
    MakeOwnContent(content);
    return content;
}
template <uint32_t Type>
ContentOf<Type> Read(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadAs<Type>(run, EvalExprValue(run, expression), error);
}
char* ReadText(const Result& value, int32_t* error) {
    Report(error, value.Status());
    if (!value) return nullptr;
    char* text = StrDup(value->AsText());
    return text ? text : throw std::bad_alloc();
}
Result RefuseMissing(Result value) {
    return value && LacksObject(*value) ? Failure{Status::MissingObject} : std::move(value);
}
template <uint32_t Type>
ContentOf<Type> ReadNamed(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadAs<Type>(run, RefuseMissing(EvalExprValue(run, expression)), error);
}

}  // namespace

// ---- Evaluation ----

Result EvalExpr(THRSTR* run, const Expression& expression) {
    return Evaluate(run, *Prepared(expression), false);
}
Result EvalExprValue(THRSTR* run, const Expression& expression) {
    return Evaluate(run, *Prepared(expression));
}
// A misspelt variable reads 0 as well, but nobody gave it that.
static bool IsCursor(THRSTR* run, const Expression& expression, const Value& value) {
    if (IsLeftOut(run, value)) return true;
    if (!value.Is(DataType::Integer) || value.AsInteger() || value.WasNeverSet()) return false;
    run->Warn(FormatText("The cursor counts, since %s is 0", expression.Text()));
    return true;
}
Result EvalGiven(THRSTR* run, const Expression& expression, NoneGiven none) {
    Result value = EvalExprValue(run, expression);
    if (!value) return value;
    const bool isPlain =
        value->Is(DataType::Integer) || value->Is(DataType::Real) || value->Is(DataType::String);
    const bool isZero = isPlain && !value->NamesNothing() && !IsTrue(*value);
    const bool isNone = (none == NoneGiven::AsNeverSet && (isZero || value->WasNeverSet())) ||
                        (none == NoneGiven::AsCursor && IsCursor(run, expression, *value));
    return isNone ? Value() : std::move(value);
}
Result EvalExprAs(THRSTR* run, const Expression& expression, uint32_t type) {
    return Convert(run, EvalExprValue(run, expression), type);
}
Result EvalExprToTarget(THRSTR* run, const Expression& expression) {
    return EvaluatePlace(run, *Prepared(expression));
}
int32_t AssignToExprTarget(THRSTR* run, const Expression& target, Value value) {
    if (!target.Text()) return Status::InternalError;
    return Assign(run, *Prepared(target), std::move(value));
}

// ---- Getters ----

int32_t GetArgAsBool(THRSTR* run, const Expression& expression, int32_t* error) {
    int32_t status = 0;
    const bool isTrue = EvaluateTruth(run, *Prepared(expression), &status);
    Report(error, status);
    return isTrue;
}
int32_t GetArgAsInt(THRSTR* run, const Expression& expression, int32_t* error) {
    int32_t status = 0;
    const int32_t number = EvaluateInteger(run, *Prepared(expression), &status);
    Report(error, status);
    return number;
}
static bool IsNo(const Expression& expression) {
    return EqualNoCase(View(expression.Text()), "No");
}
int32_t GetArgAsSwitch(THRSTR* run, const Expression& expression, int32_t* error) {
    if (!IsNo(expression)) return GetArgAsInt(run, expression, error);
    Report(error, 0);
    return 0;
}
double GetArgAsReal(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Real>(run, expression, error);
}
HostMetric GetArgAsMetric(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Metric>(run, expression, error);
}
HostPoint GetArgAsPoint(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Point>(run, expression, error);
}
IdValue GetArgAsId(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Id>(run, expression, error);
}
IdValue GetArgAsObject(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadNamed<DataType::Id>(run, expression, error);
}
TextLocValue GetArgAsTextLoc(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadNamed<DataType::TextLoc>(run, expression, error);
}
TextRangeValue GetArgAsTextRange(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadNamed<DataType::TextRange>(run, expression, error);
}
int32_t GetArgAsFileChannel(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::File>(run, expression, error);
}
ElementLocValue GetArgAsElementLoc(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::ElementLoc>(run, expression, error);
}
ElementRangeValue GetArgAsElementRange(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::ElementRange>(run, expression, error);
}
HostStringList GetArgAsStrings(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Strings>(run, expression, error);
}
HostIntList GetArgAsInts(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::Ints>(run, expression, error);
}
PropertyListValue GetArgAsPropertyList(THRSTR* run, const Expression& expression, int32_t* error) {
    return Read<DataType::PropertyList>(run, expression, error);
}

HostTab GetArgAsTab(THRSTR* run, const Expression& expression, int32_t* error) {
    int32_t status = 0;
    const HostTab tab = Read<DataType::Tab>(run, expression, &status);
    Report(error, status);
    return status ? HostTab{0, 1, nullptr, 0} : tab;
}

char* GetArgAsString(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadText(EvalExprAs(run, expression, DataType::String), error);
}
char* GetArgAsName(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadText(Convert(run, RefuseMissing(EvalExprValue(run, expression)), DataType::String),
                    error);
}
int32_t GetArgAsPosition(THRSTR* run, const Expression& expression, int32_t* error) {
    return ReadAs<DataType::Integer>(
        run, RefuseMissing(EvalGiven(run, expression, NoneGiven::AsNeverSet)), error);
}
int32_t GetArgAsDeletedNumber(THRSTR* run, const Expression& expression, int32_t* error) {
    Result value = EvalExprValue(run, expression);
    if (value && (value->ReadsNull() || value->WasNeverSet() || value->Is(DataType::Id)))
        value = Failure{Status::InvalidDataType};
    return ReadAs<DataType::Integer>(run, std::move(value), error);
}
char* GetArgAsFileName(THRSTR* run, const Expression& expression, int32_t* error) {
    Result value = EvalExprValue(run, expression);
    if (value && LacksFileName(*value)) value = Failure{HostErrors::MissingFile};
    return ReadText(Convert(run, std::move(value), DataType::String), error);
}

// What lies in a document doesn't name it, nor does an object that isn't there: the next document
// behind the last one is an Id in that one.
uint32_t DocOrBookOf(IdValue id, int32_t* error) {
    const bool isNamed = IsDocumentOrBook(id.object);
    Report(error, isNamed ? 0 : id.object ? Status::InvalidDataType : Status::MissingObject);
    return isNamed ? id.object : 0;
}

IdValue GetArgAsDocOrBookId(THRSTR* run, const Expression& expression, int32_t* error) {
    int32_t status = 0;
    const IdValue id = GetArgAsId(run, expression, &status);
    const uint32_t document = status ? 0 : DocOrBookOf(id, &status);
    Report(error, status);
    return {document, document};
}

char* GetArgAsIdOrString(THRSTR* run, const Expression& expression, uint32_t* kind, IdValue* id,
                         int32_t* error) {
    Result value = EvalExprValue(run, expression);
    const bool isPlace = value && (value->Is(DataType::Id) || value->Is(DataType::TextLoc) ||
                                   value->Is(DataType::TextRange) || value->NamesNothing());
    value = Convert(run, std::move(value), isPlace ? DataType::Id : DataType::String);
    Report(error, value.Status());
    *kind = value ? value->Type() : 0;
    *id = *kind == DataType::Id ? value->AsId() : IdValue{};
    return *kind == DataType::String ? StrDup(value->AsText()) : nullptr;
}

FileOrObject GetArgAsFileOrObject(THRSTR* run, const Expression& expression, int32_t* error) {
    Result value = EvalExprValue(run, expression);
    const bool isFile = value && value->Is(DataType::File);
    value = Convert(run, std::move(value), isFile ? DataType::File : DataType::Id);
    Report(error, value.Status());
    if (!value) return {};
    return isFile ? FileOrObject{value->AsInteger(), {}} : FileOrObject{NoChannel, value->AsId()};
}

// ---- Assignments ----

// One line for an assignment, while the run traces its data.
static void TraceAssignment(THRSTR* run, const char* statement, const char* target,
                            const char* source, const Value& value) {
    if (!IsTraced(run, &TraceObject::TraceData)) return;
    const bool isSecret = NamesPassword(View(target)) || NamesPassword(View(source));
    TraceLine(run, FormatText("ETrace--%s(%s) To(%s)", statement, target,
                              isSecret ? "***" : TextOfValue(run, value)));
}

int32_t SetVarFromExpr(THRSTR* run, const Expression& target, const Expression& value) {
    const Prepared place(target), source(value);
    if (!IsTraced(run, &TraceObject::TraceData)) return Assign(run, *place, *source);
    Result result = Evaluate(run, *source);
    if (!result) return result.Status();
    TraceAssignment(run, "SetVar", target.Text(), value.Text(), *result);
    return Assign(run, *place, result.Take());
}

static int32_t DeclareVar(THRSTR* run, const char* name, const Expression* value, const char* trace,
                          decltype(&SetLocalVar) setVar) {
    Result initial = value ? EvalExprValue(run, *value) : Result(Value());
    if (!initial) return initial.Status();
    TraceAssignment(run, trace, name, value ? value->Text() : nullptr, *initial);
    return setVar(run->dataSpace, run, name, initial.Take());
}

int32_t SetLocalVarFromExpr(THRSTR* run, const char* name, const Expression* value) {
    return DeclareVar(run, name, value, "SetLocalVar", &SetLocalVar);
}

int32_t SetGlobalVarFromExpr(THRSTR* run, const char* name, const Expression* value) {
    return DeclareVar(run, name, value, "SetGlobalVar", &SetGlobalVar);
}

Result EvalAsProperty(THRSTR* run, const Expression& expression, const HostPropertyRow& property) {
    const bool isNo = property.type == DataType::Integer && IsNo(expression);
    return isNo ? Result(Value(0)) : EvalExprValue(run, expression);
}
int32_t SetHostPropertyFromExpr(THRSTR* run, IdValue id, const HostPropertyRow& property,
                                const Expression& value) {
    const Result result = EvalAsProperty(run, value, property);
    return result ? SetHostObjectProperty(run, id, &property, *result) : result.Status();
}
