/*
 * Evaluates a named option into a text place, a text range or an object id. An option is marked as
 * used before it is evaluated, so a failing one is marked too. The output is written only on
 * success, so a value the caller had there survives a failure.
 */
#include "host/statements/forms.h"

#include "core/conversions.h"
#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"

template <uint32_t Type>
static int32_t TakeNamed(THRSTR* run, ZymCommandOption& option, ContentOf<Type>* place) {
    option.used = 1;
    const Result value = EvalExprValue(run, &option);
    if (!value) return value.Status();
    if (!DocumentOfValue(*value) || !IsTrue(*value)) return Status::MissingObject;
    const Result converted = ConvertValue(run, Type, *value);
    if (converted) *place = converted->template As<Type>();
    return converted.Status();
}
int32_t TakeNamedPlace(THRSTR* run, ZymCommandOption& option, TextLocValue* place) {
    return TakeNamed<DataType::TextLoc>(run, option, place);
}
int32_t TakeNamedRange(THRSTR* run, ZymCommandOption& option, TextRangeValue* range) {
    return TakeNamed<DataType::TextRange>(run, option, range);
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
        // Cleared first, so that the HostError read below belongs to this lookup and not to an
        // earlier call.
        HostSetError(0);
        found = {document, ConvGetNamedObject(document, type, name.get())};
        if (const int32_t failed = HostError()) return failed;
        if (!found.object) return notFound;
    }
    // Checked for names and ids alike, as a script can give the id of an object of another type.
    if (HostTypeOf(found.object) != type) return Status::InvalidObject;
    *object = found;
    return 0;
}
