// Values have no members and elements yet: reading or setting one is an error.
#include "core/status.h"
#include "engine/members/members.h"

static DPKTSTR* Refuse(int32_t* error, int32_t status) {
    if (error) *error = status;
    return nullptr;
}
DPKTSTR* GetValueProperty(THRSTR*, DPKTSTR*, DPKTSTR*, int32_t* error) {
    return Refuse(error, Status::InvalidProperty);
}
DPKTSTR* GetValueElement(THRSTR*, DPKTSTR*, DPKTSTR*, int32_t* error) {
    return Refuse(error, Status::NoIndex);
}
int32_t SetValueProperty(THRSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*, DPKTSTR*) {
    return Status::InvalidProperty;
}
int32_t SetHostObjectProperty(THRSTR*, IdValue, const HostPropertyRow*, DPKTSTR*) {
    return Status::InvalidProperty;
}
int32_t SetHostObjectPropertyByName(THRSTR*, IdValue, const char*, DPKTSTR*) {
    return Status::InvalidProperty;
}
uint32_t GetPropertyCodeForType(const DPKTSTR*, uint32_t) {
    return 1;
}
uint32_t GetGenericPropertyCode(const DPKTSTR*) {
    return 1;
}
uint32_t LookupPropertyCode(const char*, int32_t) {
    return 1;
}
DPKTSTR* GetComputedHostProperty(THRSTR*, DPKTSTR*, IdValue, DPKTSTR*, int32_t* error) {
    return Refuse(error, Status::InvalidProperty);
}
DPKTSTR* GetDocComputedProperty(THRSTR*, DPKTSTR*, uint32_t, uint32_t) {
    return nullptr;
}
uint32_t ComputedPropertyCode(uint32_t, const char*) {
    return 1;
}
