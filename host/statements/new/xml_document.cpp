// New Xml: a structured document for an application, with its first element.
#include "base/status.h"
#include "host/operations/host_calls.h"
#include "host/statements/new/makers.h"
#include "host/statements/operation_parameters.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"

namespace {

enum Option : int32_t { NewVar, Invisible, ReturnStatus };

// Visible is a parameter of the operation.
constexpr CodeNameRow Words[] = {
    {NewVar, "NewVar"},
    {Invisible, "Invisible"},
    {ReturnStatus, "ReturnStatus"},
    {0, nullptr},
};

int32_t MakeDocument(THRSTR* run, ZymCommand* command) {
    HostSetError(0);
    OwnedRecord<HostPropValList> list(ConvGetNewXmlDocumentDefaultParams());
    if (HostError()) return Status::MemoryFailure;

    const ZymCommandOption* newVar = nullptr;
    ReturnTargets returns;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        if (option.IsPositional() != (code == Invisible))
            return InvalidOption(run, command, option);
        if (code == NewVar) return TakeTarget(option, &newVar);
        if (code == ReturnStatus) return TakeTarget(option, &returns.status);
        option.used = 1;
        return SetParamInt(list.record, NewXmlParameter::Visible, 0);
    };
    const OperationWords known = {Words, ScriptParamKind::NewXmlDocument, ObjectType::Doc};
    int32_t status =
        WalkOperationOptions(run, command, known, list.record, take, command->options.first);
    if (status) return status;

    OwnedRecord<HostPropValList> returned;
    HostSetError(0);
    const HostId document = ConvNewXmlDocument(list.record, &returned.record);
    status = HostError();
    if (document) KeepFirstFailure(status, ApplyPropertyOptions(run, command, document, document));
    if (newVar) KeepFirstFailure(status, SetVarAsId(run, newVar, {document, document}));
    KeepFirstFailure(status,
                     AssignReturned(run, returns, &returned.record, FileSupportStatusNames));
    return status;
}

}  // namespace

int32_t NewXmlDocument(THRSTR* run, ZymCommand* command, int32_t) {
    return KeepAsErrorCode(run, MakeDocument(run, command));
}
