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
// goes on meaning the script's variable.
int32_t BindSubDefaults(THRSTR* run, ZymScript* script, const ZymProc* sub,
                        ZymParmDataSpace& space);
// The values move into the variables.
void BindNamedArguments(THRSTR* run, Arguments arguments, ZymParmDataSpace& space);

// The argument as a value of its own: references are followed.
Result ValueOfArgument(THRSTR* run, CallArgument& argument);
