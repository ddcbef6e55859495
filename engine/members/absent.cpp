// Values have no members and elements to assign yet, nor computed ones.
#include "core/status.h"
#include "engine/members/members.h"

int32_t SetValueProperty(THRSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*) {
    return Status::InvalidProperty;
}
int32_t SetHostObjectProperty(THRSTR*, IdValue, const HostPropertyRow*, DPKTSTR*) {
    return Status::InvalidProperty;
}
int32_t SetHostObjectPropertyByName(THRSTR*, IdValue, const char*, DPKTSTR*) {
    return Status::InvalidProperty;
}
DPKTSTR* GetComputedHostProperty(THRSTR*, DPKTSTR*, IdValue, DPKTSTR*, int32_t*) {
    return nullptr;
}
DPKTSTR* GetDocComputedProperty(THRSTR*, DPKTSTR*, uint32_t, uint32_t) {
    return nullptr;
}
uint32_t ComputedPropertyCode(uint32_t, const char*) {
    return 1;
}
