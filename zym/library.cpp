// Puts the parts of the system together: what each folder offers to the engine is handed in here,
// before the host calls for the first time.
#include "base/guarded.h"
#include "base/windows_api.h"
#include "editor/debugger/connection.h"
#include "objects/model/built_in_types.h"
#include "statements/statements.h"
#include "vm/binding/script_objects.h"

BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*) {
    if (reason != DLL_PROCESS_ATTACH) return TRUE;
    return Guarded(FALSE, [] {
        RegisterHostStatements();
        ProvideObjectTypes();
        ConnectEditor();
        ProvideVirtualMachine();
        return TRUE;
    });
}
