// How statement handlers read their arguments and deliver their results.
//
// A handler walks the options of its statement, and hands an option whose value it wants to one of
// the getters; options such as NewVar(...) hold a target expression, to which one of the setters
// assigns. `error` may be null everywhere; it is set to 0 or to a negative code.
#pragma once

#include "engine/language/script.h"
#include "values/value.h"

struct HostPropertyRow;

// An expression: a text, or an option, which keeps what was prepared at its first evaluation.
class Expression {
  public:
    Expression(const char* text) : text_(text) {}
    Expression(const ZymCommandOption* option)
        : text_(option ? option->value.c_str() : nullptr),
          prepared_(option ? &option->prepared : nullptr) {}
    Expression(const char* text, PreparedSlot* prepared) : text_(text), prepared_(prepared) {}

    const char* Text() const { return text_; }
    PreparedSlot* Prepared() const { return prepared_; }

  private:
    const char* text_ = nullptr;
    PreparedSlot* prepared_ = nullptr;
};

// The value of an expression: `EvalExpr` leaves objects as they are, `EvalExprValue` takes the
// value that an object stands for. `EvalExprToTarget` answers a reference to what the expression
// names, for an assignment.
Result EvalExpr(THRSTR* run, const Expression& expression);
Result EvalExprValue(THRSTR* run, const Expression& expression);
Result EvalExprToTarget(THRSTR* run, const Expression& expression);
// The value that an option gives to a property of FrameMaker. `No` written there is 0, as in other
// options that are on or off.
Result EvalAsProperty(THRSTR* run, const Expression& expression, const HostPropertyRow& property);
// What an option may say when it names no object and no place. Nobody means the document in front
// or the cursor by a misspelt property, so the getters refuse that, and each row says what else it
// takes.
enum class NoneGiven {
    Refused,
    AsNull,
    AsNeverSet,  // also 0 and what was never set: so begins a loop that remembers its last place
    AsCursor,    // also 0, and a parameter that the call of a Sub left out: New writes there then
};
// The value, or Null when that says that none is given.
Result EvalGiven(THRSTR* run, const Expression& expression, NoneGiven none);
// The value as that type.
Result EvalExprAs(THRSTR* run, const Expression& expression, uint32_t type);
int32_t AssignToExprTarget(THRSTR* run, const Expression& target, Value value);

// Getters: the value converted to the wanted type; 0, null or an empty record with a negative code.
int32_t GetArgAsBool(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
int32_t GetArgAsInt(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
// Of an option that is on or off: `No` written there is 0, not the constant of that name, which
// is 3.
int32_t GetArgAsSwitch(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
double GetArgAsReal(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
HostMetric GetArgAsMetric(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
HostPoint GetArgAsPoint(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
HostTab GetArgAsTab(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
char* GetArgAsString(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
IdValue GetArgAsId(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
uint32_t DocOrBookOf(IdValue id, int32_t* error = nullptr);  // 0 when it names neither
IdValue GetArgAsDocOrBookId(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
int32_t GetArgAsFileChannel(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
HostStringList GetArgAsStrings(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
HostIntList GetArgAsInts(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
PropertyListValue GetArgAsPropertyList(THRSTR* run, const Expression& expression,
                                       int32_t* error = nullptr);
ElementLocValue GetArgAsElementLoc(THRSTR* run, const Expression& expression,
                                   int32_t* error = nullptr);
ElementRangeValue GetArgAsElementRange(THRSTR* run, const Expression& expression,
                                       int32_t* error = nullptr);
// An object's Id (kind 4, no text) or a text (kind 3); kind 0 with a negative code.
char* GetArgAsIdOrString(THRSTR* run, const Expression& expression, uint32_t* kind, IdValue* id,
                         int32_t* error = nullptr);

// Getters that refuse what isn't there, such as a misspelt property or what was searched in vain.
// Converted, it would mean something else: an empty name the document's own file or every
// condition, 0 the first column or character, and a place without an object the user's selection.
// Null itself is nothing that is missing: it means that none is given.
char* GetArgAsName(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
char* GetArgAsFileName(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
int32_t GetArgAsPosition(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
IdValue GetArgAsObject(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
// Of what will be deleted: neither Null nor an unset variable is the first column or character, nor
// is an object.
int32_t GetArgAsDeletedNumber(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
TextLocValue GetArgAsTextLoc(THRSTR* run, const Expression& expression, int32_t* error = nullptr);
TextRangeValue GetArgAsTextRange(THRSTR* run, const Expression& expression,
                                 int32_t* error = nullptr);

// A file that the run has open or, without a channel, an object of FrameMaker. One getter for both,
// since a second evaluation could open a second file.
inline constexpr int32_t NoChannel = -1;
struct FileOrObject {
    int32_t channel = NoChannel;
    IdValue object{};
};
FileOrObject GetArgAsFileOrObject(THRSTR* run, const Expression& expression,
                                  int32_t* error = nullptr);

// Setters: each assigns a new value of its type to what the target names.
inline int32_t SetVarAsInt(THRSTR* run, const Expression& target, int32_t value) {
    return AssignToExprTarget(run, target, Value(value));
}
inline int32_t SetVarAsReal(THRSTR* run, const Expression& target, double value) {
    return AssignToExprTarget(run, target, Value(value));
}
inline int32_t SetVarAsString(THRSTR* run, const Expression& target, const char* value) {
    return AssignToExprTarget(run, target, Value(value));
}
inline int32_t SetVarAsId(THRSTR* run, const Expression& target, IdValue value) {
    return AssignToExprTarget(run, target, Value(value));
}
inline int32_t SetVarAsTextLoc(THRSTR* run, const Expression& target, const TextLocValue& value) {
    return AssignToExprTarget(run, target, Value(value));
}
inline int32_t SetVarAsFileChannel(THRSTR* run, const Expression& target, int32_t channel) {
    return AssignToExprTarget(run, target, Value::File(channel));
}
inline int32_t SetVarAsStrings(THRSTR* run, const Expression& target, const HostStringList* value) {
    return AssignToExprTarget(run, target, Value::CopyOf<DataType::Strings>(*value));
}

// Assignments from expressions, with their trace lines.
int32_t SetVarFromExpr(THRSTR* run, const Expression& target, const Expression& value);
int32_t SetLocalVarFromExpr(THRSTR* run, const char* name, const Expression* value);
int32_t SetGlobalVarFromExpr(THRSTR* run, const char* name, const Expression* value);
int32_t SetHostPropertyFromExpr(THRSTR* run, IdValue id, const HostPropertyRow& property,
                                const Expression& value);
