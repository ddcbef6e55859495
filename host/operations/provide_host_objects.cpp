#include "host/operations/provide_host_objects.h"

#include "core/engine_services.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/symbols.h"

void ProvideHostObjects() {
    engineServices.hostPropertyName = [](const HostPropertyRow* property) {
        return property->name;
    };
    engineServices.readHostText = [](uint32_t document, uint32_t object, uint32_t property) {
        return ConvGetString(document, object, property);
    };
    engineServices.objectTypeName = [](uint32_t type) { return ObjectTypeNameByCode(type); };
    engineServices.textItemName = [](uint32_t type) { return TextItemNameByCode(type); };
    engineServices.propertyNameByCode = [](uint32_t code) -> const char* {
        const HostPropertyRow* property = code ? FindPropertyByCode(code) : nullptr;
        return property ? property->name : nullptr;
    };
}
