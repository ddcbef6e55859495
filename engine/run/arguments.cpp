#include "engine/run/arguments.h"

#include <memory>
#include <optional>

#include "core/conversions.h"
#include "core/data_packet.h"
#include "core/documents.h"
#include "core/format.h"
#include "core/pointers.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/zym_object.h"
#include "engine/language/script.h"
#include "engine/members/members.h"
#include "engine/run/evaluator.h"
#include "engine/run/run_state.h"
#include "engine/run/shortcuts.h"

namespace {

void Report(int32_t* error, int32_t status) {
    if (error) *error = status;
}

// The prepared form of an expression: kept with its option, or made for this one evaluation.
class Prepared {
  public:
    explicit Prepared(const Expression& expression) {
        if (!expression.Prepared()) {
            transient_.emplace(expression.Text());
            form_ = &*transient_;
            return;
        }
        std::unique_ptr<PreparedForm>& kept = expression.Prepared()->form;
        if (!kept) kept = std::make_unique<PreparedExpression>(expression.Text());
        form_ = static_cast<PreparedExpression*>(kept.get());
    }
    const PreparedExpression& operator*() const { return *form_; }

  private:
    std::optional<PreparedExpression> transient_;
    const PreparedExpression* form_;
};

DPKTSTR* Evaluate(THRSTR* run, const Expression& expression, int32_t mode, int32_t* error) {
    const Prepared prepared(expression);
    int32_t number = 0;
    if (mode == EvaluationMode::Value && (*prepared).isWholeNumbers && !(*prepared).BareName() &&
        CountWholeNumbers(run, *prepared, (*prepared).steps, &number))
        return MakeResultInteger(run, nullptr, number, error);
    const EvaluatorLease evaluator;
    if (!evaluator) {
        Report(error, Status::InternalError);
        return nullptr;
    }
    return evaluator->Evaluate(run, *prepared, mode, error);
}

// The value of an expression, converted; released when it goes out of scope. The wanted type is
// given, or chosen by the type that the value has.
class ConvertedArgument {
  public:
    template <class Type>
    ConvertedArgument(THRSTR* run, const Expression& expression, Type type, int32_t* error)
        : packet_(GetConverted(run, expression, type, error)) {}
    ConvertedArgument(const ConvertedArgument&) = delete;
    ConvertedArgument& operator=(const ConvertedArgument&) = delete;
    ~ConvertedArgument() { ReleaseDataPacket(packet_); }

    explicit operator bool() const { return packet_ != nullptr; }
    DPKTSTR* operator->() const { return packet_; }
    DPKTSTR* Get() const { return packet_; }

    template <class Type>
    static DPKTSTR* GetConverted(THRSTR* run, const Expression& expression, Type type,
                                 int32_t* error) {
        int32_t status = 0;
        DPKTSTR* value = EvalExprValue(run, expression, &status);
        DPKTSTR* converted = nullptr;
        if (value) {
            converted = ConvertPacketToType(run, TypeFor(value->typeCode, type), value, &status,
                                            ResultMode::Reuse);
            if (converted != value) ReleaseDataPacket(value);
        }
        // Some conversions answer neither a value nor an error.
        if (!converted && !status) status = Status::InvalidDataType;
        Report(error, status);
        return converted;
    }

  private:
    static uint32_t TypeFor(uint32_t, uint32_t type) { return type; }
    static uint32_t TypeFor(uint32_t valueType, uint32_t (*choose)(uint32_t valueType)) {
        return choose(valueType);
    }

    DPKTSTR* packet_;
};

// Reads one field of the converted value; an empty one on failure.
template <class Field>
Field Get(THRSTR* run, const Expression& expression, uint32_t type, Field DPKTSTR::Value::*field,
          int32_t* error) {
    const ConvertedArgument argument(run, expression, type, error);
    return argument ? argument->value.*field : Field{};
}

}  // namespace

Expression::Expression(const ZymCommandOption* option)
    : text_(option ? option->value.c_str() : nullptr),
      prepared_(option ? &option->prepared : nullptr) {}

// ---- Evaluation ----

DPKTSTR* EvalExpr(THRSTR* run, Expression expression, int32_t* error) {
    return Evaluate(run, expression, EvaluationMode::Value, error);
}

DPKTSTR* EvalExprToTarget(THRSTR* run, Expression expression, int32_t* error) {
    return Evaluate(run, expression, EvaluationMode::Target, error);
}

DPKTSTR* EvalExprValue(THRSTR* run, Expression expression, int32_t* error) {
    int32_t status = 0;
    DPKTSTR* packet = EvalExpr(run, expression, &status);
    if (packet) packet = DereferencePointer(run, packet, true, &status);
    if (!packet && !status) packet = MakeResultNull(run, nullptr, &status);
    Report(error, status);
    if (!status) return packet;
    ReleaseDataPacket(packet);
    return nullptr;
}

int32_t AssignToExprTarget(THRSTR* run, Expression target, DPKTSTR* value) {
    if (!value || !target.Text()) return Status::InternalError;
    PacketGuard held(value);  // the target may call functions
    int32_t error = 0;
    DPKTSTR* designator = EvalExprToTarget(run, target, &error);
    if (error) return error;
    return AssignThroughPointer(run, designator, held.HandOver(), true);
}

DPKTSTR* DerefZymObjectValue(THRSTR* run, DPKTSTR* packet, int32_t* error) {
    if (!packet || packet->typeCode != DataType::ZymObject || !packet->Object()) {
        Report(error, Status::InvalidObject);
        return packet;
    }
    DataPacket holder(packet);
    Report(error, holder.GetObjectDefault(run));
    return holder.packet;
}

// ---- Getters ----

DPKTSTR* GetArgValue(THRSTR* run, Expression expression, int32_t* error) {
    return EvalExprValue(run, expression, error);
}

int32_t GetArgAsBool(THRSTR* run, Expression expression, int32_t* error) {
    DPKTSTR* value = EvalExprValue(run, expression, error);
    const bool truth = value && value->GetBoolean();
    ReleaseDataPacket(value);
    return truth;
}

int32_t GetArgAsInt(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::Integer, &DPKTSTR::Value::integer, error);
}
double GetArgAsReal(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::Real, &DPKTSTR::Value::real, error);
}
HostMetric GetArgAsMetric(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::Metric, &DPKTSTR::Value::metric, error);
}
HostPoint GetArgAsPoint(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::Point, &DPKTSTR::Value::point, error);
}
IdValue GetArgAsId(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::Id, &DPKTSTR::Value::id, error);
}
TextLocValue GetArgAsTextLoc(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::TextLoc, &DPKTSTR::Value::textLoc, error);
}
TextRangeValue GetArgAsTextRange(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::TextRange, &DPKTSTR::Value::textRange, error);
}
int32_t GetArgAsFileChannel(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::File, &DPKTSTR::Value::integer, error);
}
ElementLocValue GetArgAsElementLoc(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::ElementLoc, &DPKTSTR::Value::elementLoc, error);
}
ElementRangeValue GetArgAsElementRange(THRSTR* run, Expression expression, int32_t* error) {
    return Get(run, expression, DataType::ElementRange, &DPKTSTR::Value::elementRange, error);
}

HostTab GetArgAsTab(THRSTR* run, Expression expression, int32_t* error) {
    const ConvertedArgument argument(run, expression, DataType::Tab, error);
    if (!argument) return {0, 1, nullptr, 0};
    HostTab tab = argument->value.tab;
    tab.leader = StrDup(tab.leader);
    return tab;
}

char* GetArgAsString(THRSTR* run, Expression expression, int32_t* error) {
    const ConvertedArgument argument(run, expression, DataType::String, error);
    if (!argument) return nullptr;
    char* text = StrDup(View(argument->value.text));
    if (!text) Report(error, Status::MemoryFailure);
    return text;
}

HostStringList GetArgAsStrings(THRSTR* run, Expression expression, int32_t* error) {
    const ConvertedArgument argument(run, expression, DataType::Strings, error);
    HostStringList list{};
    if (argument) CopyHostStringList(&list, &argument->value.strings);
    return list;
}

HostIntList GetArgAsInts(THRSTR* run, Expression expression, int32_t* error) {
    const ConvertedArgument argument(run, expression, DataType::Ints, error);
    HostIntList list{};
    if (argument) CopyHostIntList(&list, &argument->value.ints);
    return list;
}

// A place that is no document or book itself does not name one, though it lies in one.
uint32_t DocOrBookOf(IdValue id) {
    const uint32_t document = id.object ? id.object : id.document;
    return IsDocumentOrBook(document) ? document : 0;
}

IdValue GetArgAsDocOrBookId(THRSTR* run, Expression expression, int32_t* error) {
    int32_t status = 0;
    const uint32_t document = DocOrBookOf(GetArgAsId(run, expression, &status));
    if (!document && !status) status = Status::InvalidDataType;
    Report(error, status);
    return {document, document};
}

#define ZYM_PACKET_GETTER(name, type)                                         \
    DPKTSTR* name(THRSTR* run, Expression expression, int32_t* error) {       \
        return ConvertedArgument::GetConverted(run, expression, type, error); \
    }
ZYM_PACKET_GETTER(GetArgAsAttribute, DataType::Attribute)
ZYM_PACKET_GETTER(GetArgAsAttributes, DataType::Attributes)
ZYM_PACKET_GETTER(GetArgAsAttributeEx, DataType::AttributeEx)
ZYM_PACKET_GETTER(GetArgAsAttributesEx, DataType::AttributesEx)
ZYM_PACKET_GETTER(GetArgAsAttributeDef, DataType::AttributeDef)
ZYM_PACKET_GETTER(GetArgAsAttributeDefs, DataType::AttributeDefs)
ZYM_PACKET_GETTER(GetArgAsFont, DataType::Font)
ZYM_PACKET_GETTER(GetArgAsCombinedFont, DataType::CombinedFont)
#undef ZYM_PACKET_GETTER

ZymObjectInterface* GetArgAsObject(THRSTR* run, Expression expression, int32_t* error) {
    DPKTSTR* value = EvalExpr(run, expression, error);
    if (value) value = DereferencePointer(run, value, false, error);
    ZymObjectInterface* object = value ? value->Object() : nullptr;
    ReleaseDataPacket(value);
    return object;
}

char* GetArgAsIdOrString(THRSTR* run, Expression expression, uint32_t* kind, IdValue* id,
                         int32_t* error) {
    const ConvertedArgument argument(
        run, expression,
        [](uint32_t type) {
            const bool isPlace =
                type == DataType::Id || type == DataType::TextLoc || type == DataType::TextRange;
            return isPlace ? DataType::Id : DataType::String;
        },
        error);
    *kind = argument ? argument->typeCode : 0;
    *id = *kind == DataType::Id ? argument->value.id : IdValue{};
    return *kind == DataType::String ? StrDup(View(argument->value.text)) : nullptr;
}

FileOrObject GetArgAsFileOrObject(THRSTR* run, Expression expression, int32_t* error) {
    const ConvertedArgument argument(
        run, expression,
        [](uint32_t type) { return type == DataType::File ? DataType::File : DataType::Id; },
        error);
    if (!argument) return {};
    return argument->typeCode == DataType::File ? FileOrObject{argument->value.integer, {}}
                                                : FileOrObject{NoChannel, argument->value.id};
}

// ---- Setters ----

int32_t SetVarAsScriptVar(THRSTR* run, Expression target, const char* path, ZymScript* script) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultScriptVar(run, nullptr, path, script, &error, ResultMode::Fresh);
    return error ? error : AssignToExprTarget(run, target, packet);
}

int32_t SetVarAsOwnedScriptVar(THRSTR* run, Expression target, ZymScript* script) {
    int32_t error = 0;
    DPKTSTR* packet = MakeResultOwnedScriptVar(run, nullptr, script, &error, ResultMode::Fresh);
    return error ? error : AssignToExprTarget(run, target, packet);
}

// One line for an assignment, while the run traces its data.
static void TraceAssignment(THRSTR* run, const char* statement, const char* target,
                            DPKTSTR* value) {
    if (!IsTraced(run, &TraceObject::TraceData)) return;
    const HeapText text(value->GetTextCopy(run));
    TraceLine(run, FormatText("ETrace--%s(%s) To(%s)", statement, target, text.get()));
}

int32_t SetVarFromExpr(THRSTR* run, Expression target, Expression value) {
    int32_t error = 0;
    DPKTSTR* packet = nullptr;
    const bool isTraced = IsTraced(run, &TraceObject::TraceData);
    if (isTraced || !target.Prepared() || !value.Prepared() ||
        !AssignShortcut(run, *Prepared(target), *Prepared(value), &packet, &error))
        packet = EvalExprValue(run, value, &error);
    if (error || !packet) return error;
    TraceAssignment(run, "SetVar", target.Text(), packet);
    return AssignToExprTarget(run, target, packet);
}

static int32_t DeclareVar(THRSTR* run, const char* name, const Expression* value, const char* trace,
                          decltype(&SetLocalVar) setVar) {
    int32_t error = 0;
    DPKTSTR* packet =
        value ? EvalExprValue(run, *value, &error) : MakeResultNull(run, nullptr, &error);
    if (error) return error;
    TraceAssignment(run, trace, name, packet);
    setVar(&run->dataSpace, run, name, packet, &error);
    return error;
}

int32_t SetLocalVarFromExpr(THRSTR* run, const char* name, const Expression* value) {
    return DeclareVar(run, name, value, "SetLocalVar", &SetLocalVar);
}

int32_t SetGlobalVarFromExpr(THRSTR* run, const char* name, const Expression* value) {
    return DeclareVar(run, name, value, "SetGlobalVar", &SetGlobalVar);
}

int32_t SetHostPropertyFromExpr(THRSTR* run, IdValue id, const char* property, Expression value) {
    int32_t error = 0;
    DPKTSTR* packet = EvalExprValue(run, value, &error);
    if (error) return error;
    return SetHostObjectPropertyByName(run, id, property, packet);
}
