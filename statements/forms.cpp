#include "statements/forms.h"

#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "values/conversions.h"
#include "values/converters.h"

int32_t TakeGivenRange(THRSTR* run, ZymCommandOption& option, std::optional<TextRangeValue>* range,
                       Evaluation* evaluate) {
    option.used = 1;
    const Result value = evaluate(run, &option);
    if (!value) return value.Status();
    if (value->NamesNothing()) return Status::MissingObject;
    if (value->ReadsNull()) return 0;
    TextRangeValue& given = range->emplace(TextRangeValue{DocumentOfValue(*value), {}});
    return IsTrue(*value) && !ReadTextRange(*value, &given) ? Status::InvalidDataType : 0;
}
int32_t TakeRangeOrNull(THRSTR* run, ZymCommandOption& option, TextRangeValue* range,
                        Evaluation* evaluate) {
    std::optional<TextRangeValue> given;
    const int32_t status = TakeGivenRange(run, option, &given, evaluate);
    if (status || !given) return status;
    if (!given->range.begin.object) return Status::MissingObject;
    *range = *given;
    return 0;
}
int32_t TakeNamedRange(THRSTR* run, ZymCommandOption& option, TextRangeValue* range) {
    TextRangeValue given{};
    if (const int32_t status = TakeRangeOrNull(run, option, &given)) return status;
    if (!given.document) return Status::MissingObject;
    *range = given;
    return 0;
}
int32_t TakeNamedPlace(THRSTR* run, ZymCommandOption& option, TextLocValue* place) {
    TextRangeValue text{};
    const int32_t status = TakeNamedRange(run, option, &text);
    if (!status) *place = {text.document, text.range.begin};
    return status;
}

int32_t TakePlaceOrNull(THRSTR* run, ZymCommandOption& option, TextLocValue* place,
                        Evaluation* evaluate) {
    TextRangeValue text{place->document, {place->location, place->location}};
    const int32_t status = TakeRangeOrNull(run, option, &text, evaluate);
    if (!status) *place = {text.document, text.range.begin};
    return status;
}

int32_t TakeNamedObject(THRSTR* run, ZymCommandOption& option, HostObjectType type, HostId document,
                        IdValue* object, int32_t notFound) {
    option.used = 1;
    uint32_t kind = 0;
    int32_t error = 0;
    IdValue found{};
    const HeapText name(GetArgAsIdOrString(run, &option, &kind, &found, &error));
    if (error) return error;
    if (name) {
        HostSetError(0);
        found = {document, ConvGetNamedObject(document, type, name.get())};
        if (const int32_t failed = HostError()) return failed;
        if (!found.object) return notFound;
    }
    if (HostTypeOf(found.object) != type) return Status::InvalidObject;
    *object = found;
    return 0;
}
