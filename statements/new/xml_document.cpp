// New Xml: a structured document for an application, with its first element.
#include "base/status.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "statements/new/makers.h"
#include "statements/operation_parameters.h"

namespace {

struct NewXml {
    OwnedRecord<HostPropValList> list;
    const ZymCommandOption* newVar = nullptr;
    ReturnTargets returns;
};

int32_t Hide(THRSTR*, ZymCommandOption&, NewXml& made) {
    return SetParamInt(made.list.record, NewXmlParameter::Visible, 0);
}

// Visible is a parameter of the operation.
constexpr OptionRow<NewXml> Options[] = {
    {"NewVar", FillTarget<&NewXml::newVar>},
    {"Invisible", nullptr, Hide},
    {"ReturnStatus", FillReturned<&ReturnTargets::status>},
};

int32_t MakeDocument(THRSTR* run, ZymCommand* command) {
    HostSetError(0);
    NewXml made{.list = OwnedRecord(ConvGetNewXmlDocumentDefaults())};
    if (HostError()) return Status::MemoryFailure;
    int32_t status = FillFromOperationOptions(run, command, Options, made, command->options.first,
                                              {ScriptParamKind::NewXmlDocument, ObjectType::Doc});
    if (status) return status;

    OwnedRecord<HostPropValList> returned;
    HostSetError(0);
    const HostId document = ConvNewXmlDocument(made.list.record, &returned.record);
    status = HostError();
    if (document) KeepFirstFailure(status, ApplyPropertyOptions(run, command, document, document));
    if (made.newVar) KeepFirstFailure(status, SetVarAsId(run, made.newVar, {document, document}));
    KeepFirstFailure(status,
                     AssignReturned(run, made.returns, &returned.record, FileSupportStatusNames));
    return status;
}

}  // namespace

int32_t NewXmlDocument(THRSTR* run, ZymCommand* command, int32_t) {
    return KeepAsErrorCode(run, MakeDocument(run, command));
}
