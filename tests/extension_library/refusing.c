/* For extension_test: a library that doesn't want to start. */
#include "zym_extension.h"

int32_t EOBJgetVersion(int32_t* major, int32_t* minor) {
    *major = 2;
    return *minor = 7;
}

int32_t EOBJinit(ZymObjectWinDll* library, NamedArgList* arguments) {
    return library && arguments ? -1 : 0;
}

int32_t EOBJgetObjCount(void) {
    return 1;
}

int32_t EOBJgetObjName(int32_t index, char* name, int32_t size, int32_t* typeId) {
    name[0] = 'X';
    return size ? *typeId = index : 0;
}
