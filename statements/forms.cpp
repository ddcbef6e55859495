#include "statements/forms.h"

#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"
#include "values/conversions.h"
#include "values/converters.h"

int32_t TakeGivenRange(THRSTR* run, ZymCommandOption& option, std::optional<TextRangeValue>* range,
                       NoneGiven none) {
    option.used = 1;
    const Result value = EvalGiven(run, &option, none);
    if (!value) return value.Status();
    if (value->NamesNothing()) return Status::MissingObject;
    if (value->ReadsNull()) return none == NoneGiven::Refused ? Status::MissingObject : 0;
    TextRangeValue& given = range->emplace(TextRangeValue{DocumentOfValue(*value), {}});
    return IsTrue(*value) && !ReadTextRange(*value, &given) ? Status::InvalidDataType : 0;
}
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, TextRangeValue* range, NoneGiven none) {
    std::optional<TextRangeValue> given;
    const int32_t status = TakeGivenRange(run, option, &given, none);
    if (status || !given) return status;
    const bool hasPlace = given->range.begin.object != 0;
    if (!hasPlace || (!given->document && none == NoneGiven::Refused)) return Status::MissingObject;
    *range = *given;
    return 0;
}
int32_t TakePlace(THRSTR* run, ZymCommandOption& option, TextLocValue* place, NoneGiven none) {
    TextRangeValue text{place->document, {place->location, place->location}};
    const int32_t status = TakeRange(run, option, &text, none);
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
