/*
 * Builds the values that stand for something to be called: a Sub found through its script, or a
 * method together with its object.
 */
#include "values/called_values.h"

#include "values/zym_object.h"

Value MakeSubValue(std::string_view scriptName, std::string_view subName, ZymScript* script,
                   ZymProc* procedure) {
    SubVarValue sub;
    sub.scriptName = scriptName;
    sub.subName = subName;
    // The procedure is a plain pointer, so this link has to tell whether its script still lives.
    sub.script = Link<SharedScript>(SharedScript::Of(script));
    sub.procedure = procedure;
    return Value::Adopt<DataType::SubVar>(std::move(sub));
}

Value MakeMethodValue(ZymObjectInterface* object, std::string_view method, Value data) {
    SubVarValue sub;
    sub.object = Value(object);
    sub.subName = method;
    sub.methodData = std::move(data);
    return Value::Adopt<DataType::SubVar>(std::move(sub));
}
