#include "host/statements/forms.h"

#include "host/operations/host_calls.h"
#include "hostkit/error_word.h"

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
