#include "host/kit/services.h"

#include "core/engine_services.h"
#include "host/kit/objects.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/kit.h"

void ProvideHostObjects() {
    engineServices.readHostProperty = [](THRSTR*, IdValue id, const HostPropertyRow* property,
                                         HostTypedValue* value) {
        GetTypedPropValue(value, id.document, id.object, property->type, property->code);
        return HostError();
    };
    engineServices.hostPropertyName = [](const HostPropertyRow* property) {
        return property->name;
    };
    engineServices.activeDocument = []() -> uint32_t {
        const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
        return document ? document : HostGetId(0, 0, PropertyCode::ActiveBook);
    };
}
