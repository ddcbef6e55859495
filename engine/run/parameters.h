// From the arguments of a call to the parameter variables of the procedure.
#pragma once

#include "engine/run/calls.h"

using ParameterSpace = std::unique_ptr<ZymParmDataSpace>;

// Each answers the status of the first argument that can't be had. Without it nothing may run: the
// body would do its work with 0 instead, and with the wrong text.
//
// Arguments of a Function go by their position; what is missing gets its default value.
int32_t BindFunctionArguments(THRSTR* run, ZymScript* script, const ZymProc* function,
                              const std::span<CallArgument>& arguments, ZymParmDataSpace& space);
// Arguments of a Run statement bring their names: the option's own, or PARM1, PARM2 ...
int32_t BindRunArguments(THRSTR* run, const ZymCommand* statement, const ZymProc* sub,
                         ZymParmDataSpace& space);
// What a Sub declares with a default, and got no argument for. Another name without an argument
// means the script's variable, and so does this one when the script gave that a value: most Subs
// are older than the defaults, and share the variables of their script.
int32_t BindSubDefaults(THRSTR* run, ZymScript* script, const ZymProc* sub,
                        ZymParmDataSpace& space);
// Was the value read from a parameter of a Sub that its call left out, and the script has no such
// variable? It reads 0, but counts as not given, like the Null that a Function gets there. A call
// with an argument that the Sub doesn't declare may have meant that one, so it left out nothing.
bool IsLeftOut(const THRSTR* run, const Value& value);
// The values move into the variables.
void BindNamedArguments(THRSTR* run, Arguments arguments, ZymParmDataSpace& space);

// The argument as a value of its own: references are followed.
Result ValueOfArgument(THRSTR* run, CallArgument& argument);
