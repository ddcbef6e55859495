// Return outside a Function: what FrameMaker gets for the notification that the script is handling.
#include "base/code_names.h"
#include "engine/language/errors.h"
#include "engine/run/arguments.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

namespace {

constexpr CodeNameRow Replies[] = {
    {-10001, "CANCEL"},
    {-10001, "CANCELOPERATION"},
    {-10002, "TIDIALOG"},
    {-10004, "SKIPSTEP"},
    {-10007, "DisplayedXRefDialog"},
    {-10008, "ClosedXRefDialog"},
    {-10009, "DisplayedModelessDialogForNonContainerElem"},
    {-10010, "CancelInsertElementOperation"},
    {-10013, "UpdateDITAReferenceSuccess"},
    {-10014, "UpdateDITAReferenceFailed"},
    {-10015, "UpdateDITAReferenceFailedInvalidElementType"},
    {-10016, "UpdateDITAReferenceFailedCannotResolveReference"},
    {-10017, "UpdateDITAReferenceFailedCannotFindReferencedFile"},
    {-10018, "UpdateDITAReferenceFailedCannotOpenReferencedFile"},
    {-10019, "UpdateDITAReferenceFailedCannotConvertToFMObject"},
    {-10020, "KeyCatalogLoaded"},
    {0, "VALUE"},
    {0, nullptr},
};

}  // namespace

// `Return Cancel`, `Return Value(5)`, `Return Document(vDoc)`. Only the first option counts.
int32_t ExecReturnCommand(THRSTR* run, ZymCommand* command) {
    ZymCommandOption* option = command->options.first;
    if (!option) return ReportCommandParmError(run, command, nullptr, "Missing Parm");
    option->used = 0;
    // An event whose caller wants a value instead, such as the file of an entity.
    if (run->dataSpace.call->hasResult) {
        Result value = EvalExprValue(run, option);
        if (value) SetResultVar(run->dataSpace, run, value.Take());
        return value.Status();
    }

    const bool positional = option->IsPositional();
    const std::string& word = positional ? option->value : option->name;
    const bool isDocument = EqualNoCase(word, "DOCUMENT");
    int32_t reply = 0;
    int32_t error = 0;
    uint32_t known = 1;
    if (positional)
        reply = isDocument ? static_cast<int32_t>(HostGetId(0, 0, PropertyCode::ActiveDoc))
                           : LookupCodeByName(Replies, word.c_str(), &known);
    else if (isDocument)
        reply = static_cast<int32_t>(GetArgAsDocOrBookId(run, option, &error).document);
    else if (EqualNoCase(word, "VALUE"))
        reply = GetArgAsInt(run, option, &error);
    else
        known = 0;

    if (!known) return ReportCommandParmError(run, command, option, nullptr);
    option->used = 1;
    if (error) return error;
    run->returnValueSet = 1;
    run->returnValue = reply;
    return 0;
}
