#include "objects/extensions/library.h"

#include "base/platform.h"
#include "base/script_search.h"
#include "base/windows_api.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/library_call.h"
#include "values/object_manager.h"

// ---- One type of a library ----

namespace {

class WinDllZymObjectFactory : public ZymObjectFactory {
  public:
    WinDllZymObjectFactory(const char* typeName, int32_t typeId, const LibraryExports& exports)
        : ZymObjectFactory(typeName), typeId_(typeId), exports_(exports) {}

    int32_t GetTypeId() override { return typeId_; }
    Result NewObject(THRSTR* run, Arguments arguments) override {
        return Make(run, exports_.EOBJnew, arguments);
    }
    Result GetDefaultObject(THRSTR* run, Arguments arguments) override {
        return Make(run, exports_.EOBJgetDefaultObject, arguments);
    }

  private:
    Result Make(THRSTR* run, decltype(&extension::EOBJnew) make, Arguments arguments) {
        if (!make) return Failure{Status::MissingObject};
        LibraryCall call(run);
        PassedArguments values(arguments);
        const int32_t status =
            make(call.Run(), call.Script(), typeId_, Name(), values, call.Result());
        values.MarkIgnored(arguments);
        // An object that was made without one of the values.
        ::Result made = call.Answer(0);
        if (!status || !made->AsObject()) return call.Answer(status);
        if (call.Run()) call.Run()->HandleCommandError(call.Run()->currentStatement, status);
        return made;
    }

    const int32_t typeId_;
    const LibraryExports& exports_;
};

}  // namespace

// ---- The library ----

int32_t ZymObjectWinDll::Load(const char* fileName, ZymObjectManager& manager) {
    const std::string path = LocateProgramFile(fileName);
    if (path.empty()) return 0;
    HINSTANCE module = LoadLibraryLogged(path.c_str());
    if (!module) return Status::MissingSubroutine;
    Bind(module);
    Init(manager);
    return 0;
}

void ZymObjectWinDll::Bind(void* module) {
    const auto find = [module](const char* name, auto& function) {
        auto* handle = static_cast<HMODULE>(module);
        FARPROC address = GetProcAddress(handle, name);
        if (!address) address = GetProcAddress(handle, (std::string("_") + name).c_str());
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(address);
    };
#define FIND(name) find(#name, exports_.name);
    LIBRARY_EXPORTS(FIND)
#undef FIND
    if (exports_.EOBJgetComponentType) componentType = exports_.EOBJgetComponentType();
    if (exports_.EOBJgetVersion) exports_.EOBJgetVersion(&versionMajor, &versionMinor);
}

int32_t ZymObjectWinDll::Init(ZymObjectManager& manager) {
    if (exports_.EOBJsetCallbackFunctions)
        exports_.EOBJsetCallbackFunctions(&HostMemoryTable(), &PacketTable(), &SessionTable(), 0,
                                          0);
    extension::NamedArgList none{};
    const int32_t status =
        exports_.EOBJinit ? exports_.EOBJinit(this, &none) : Status::MissingSubroutine;
    if (status || !exports_.EOBJgetObjCount || !exports_.EOBJgetObjName) return status;
    const int32_t count = exports_.EOBJgetObjCount();
    for (int32_t i = 1; i <= count; ++i) {
        char name[100] = {};
        int32_t typeId = 0;
        exports_.EOBJgetObjName(i, name, sizeof name, &typeId);
        name[sizeof name - 1] = 0;
        if (*name) manager.AddFactory(new WinDllZymObjectFactory(name, typeId, exports_));
    }
    return 0;
}

int32_t ZymObjectWinDll::DeleteAll(THRSTR* run) const {
    if (!exports_.EOBJdeleteAll) return Status::MissingObject;
    const CellScope cells;  // the run is in its destructor: nothing here may fail
    return exports_.EOBJdeleteAll(run, 0);
}
