// Get CondSettings and Get BookConditionalBuildExpression: which conditional text a book shows.
#include <span>

#include "base/status.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"
#include "statements/get/forms.h"
#include "statements/option_rows.h"
#include "values/data_space.h"

namespace {

struct BookRequest {
    IdValue book{};
    HeapText expression;
    const ZymCommandOption* newVar = nullptr;
};
constexpr OptionRow<BookRequest> SettingsOptions[] = {
    {"BookObject", FillField<GetArgAsDocOrBookId, &BookRequest::book>},
    {"NewVar", FillTarget<&BookRequest::newVar>},
};
constexpr OptionRow<BookRequest> ExpressionOptions[] = {
    {"BookObject", FillField<GetArgAsDocOrBookId, &BookRequest::book>},
    {"ExprName", FillField<GetArgAsString, &BookRequest::expression>},
    {"NewVar", FillTarget<&BookRequest::newVar>},
};

int32_t FindBook(BookRequest& request, HostId& book) {
    HostSetError(0);
    book = request.book.object;
    if (!book) book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (HostError()) return HostError();
    return book ? 0 : HostErrors::BadDocId;
}

const HostPropertyRow* ParameterOf(const HostPropVal& setting) {
    const auto number = static_cast<int32_t>(setting.identifier.number);
    return number < 1 ? FindScriptParamByName(setting.identifier.name,
                                              ScriptParamKind::ConditionalSettings)
                      : FindScriptParamByCode(number, ScriptParamKind::ConditionalSettings);
}

}  // namespace

int32_t GetCondSettings(THRSTR* run, ZymCommand* command) {
    BookRequest request;
    HostId book = 0;
    int32_t status = FillFromOptions(run, command, SettingsOptions, request);
    if (!status) status = FindBook(request, book);
    if (status) return status;

    const OwnedRecord<HostPropValList> settings(ConvGetBookConditionalSettings(book));
    if (HostError()) return HostError();
    if (!request.newVar) return 0;
    ZymDataRecord record;
    for (const HostPropVal& setting : std::span(settings.record.items, settings.record.count)) {
        const HostPropertyRow* parameter = ParameterOf(setting);
        if (parameter && parameter->type == setting.value.type)
            SetOrCreateVar(record, run, parameter->name, Value::FromHost(book, setting.value));
    }
    return AssignToExprTarget(run, request.newVar,
                              Value::Adopt<DataType::DataRecord>(std::move(record)));
}

int32_t GetBookCondExpression(THRSTR* run, ZymCommand* command) {
    BookRequest request;
    HostId book = 0;
    int32_t status = FillFromOptions(run, command, ExpressionOptions, request);
    if (!status) status = FindBook(request, book);
    if (status) return status;
    if (!request.expression)
        return ReportCommandParmError(run, command, nullptr, "Missing Expression name");

    const HeapText text(ConvGetBookBuildExpression(book, request.expression.get()));
    status = HostError();
    if (request.newVar) KeepFirstFailure(status, SetVarAsString(run, request.newVar, text.get()));
    return status;
}
