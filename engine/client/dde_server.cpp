#include "engine/client/dde_server.h"

#include <utility>

#include "base/code_names.h"
#include "base/dde_request.h"
#include "base/format.h"
#include "base/guarded.h"
#include "base/windows_api.h"
#include "engine/client/script_requests.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

#include <ddeml.h>

namespace {

constexpr int32_t RunScript = 1;
constexpr int32_t RunScriptMem = 2;
constexpr int32_t RunParmScript = 3;
constexpr CodeNameRow DdeCommandTable[] = {{RunScript, "RUNSCRIPT"},
                                           {RunScriptMem, "RUNSCRIPTMEM"},
                                           {RunParmScript, "RUNPARMSCRIPT"},
                                           {0, nullptr}};

struct Server {
    DWORD instance = 0;  // 0 while there is none
    HSZ names[2] = {};
};
Server server;
bool DdeRunActive = false;  // a script runs that was started by DDE

int32_t CommandOf(HSZ topic) {
    char name[100] = {};
    DdeQueryStringA(server.instance, topic, name, sizeof name, CP_WINANSI);
    return LookupCodeByName(DdeCommandTable, name);
}

bool DdeOnConnect(HSZ topic, HSZ service) {
    return CommandOf(topic) && (DdeCmpStringHandles(service, server.names[0]) == 0 ||
                                DdeCmpStringHandles(service, server.names[1]) == 0);
}

std::optional<DdeRequest> ReadRequest(int32_t command, std::string_view data) {
    if (command == RunParmScript) return ReadDdeParameters(data);
    std::optional<std::string> text = ReadDdeText(data);
    if (!text || text->empty()) return std::nullopt;
    return command == RunScript ? DdeRequest{.file = *text} : DdeRequest{.script = *text};
}

std::optional<DdeRequest> ReadRequest(int32_t command, HDDEDATA data) {
    DWORD size = 0;
    const BYTE* bytes = data ? DdeAccessData(data, &size) : nullptr;
    if (!bytes) return std::nullopt;
    auto request = ReadRequest(command, {reinterpret_cast<const char*>(bytes), size});
    DdeUnaccessData(data);
    return request;
}

// False when there is no such file, or it is no script. Errors of the run are told as for any
// other.
bool Run(const DdeRequest& request) {
    std::vector<const char*> arguments;
    for (const std::string& argument : request.arguments) arguments.push_back(argument.c_str());
    ScriptRequest run{.runName = "DDECallbackScript",
                      .runMode = RunMode::Ordinary,
                      .parameters = NumberArguments(arguments)};
    const int32_t status = request.file.empty()
                               ? RunScriptMemory(request.script.c_str(), std::move(run))
                               : RunScriptFile(request.file.c_str(), std::move(run));
    return status == 0;
}

uintptr_t DdeOnExecute(HSZ topic, HDDEDATA data) {
    const int32_t command = CommandOf(topic);
    if (!command || !engineState) return DDE_FNOTPROCESSED;
    const std::optional<DdeRequest> request = ReadRequest(command, data);
    if (!request) return DDE_FNOTPROCESSED;
    if (DdeRunActive) return DDE_FBUSY;
    struct Running {
        Running() { DdeRunActive = true; }
        ~Running() { DdeRunActive = false; }
    } running;
    return Run(*request) ? DDE_FACK : DDE_FNOTPROCESSED;
}

HDDEDATA CALLBACK DdeCallback(UINT type, UINT, HCONV, HSZ topic, HSZ service, HDDEDATA data,
                              ULONG_PTR, ULONG_PTR) {
    const uintptr_t answer = Guarded<uintptr_t>(0, [&]() -> uintptr_t {
        if (type == XTYP_CONNECT) return DdeOnConnect(topic, service);
        return type == XTYP_EXECUTE ? DdeOnExecute(topic, data) : 0;
    });
    return reinterpret_cast<HDDEDATA>(answer);
}

}  // namespace

void StartDdeServer() {
    if (DdeInitializeA(&server.instance, DdeCallback, APPCLASS_STANDARD, 0) != DMLERR_NO_ERROR) {
        server.instance = 0;
        return;
    }
    const std::string name = "NorvScriptFM";
    const std::string versioned =
        name + FormatText("%02d%02d", HostGetInt(0, 0, PropertyCode::VersionMajor),
                          HostGetInt(0, 0, PropertyCode::VersionMinor));
    bool isRegistered = true;
    for (size_t i = 0; const std::string& each : {name, versioned}) {
        HSZ& handle = server.names[i++];
        handle = DdeCreateStringHandleA(server.instance, each.c_str(), CP_WINANSI);
        isRegistered &= DdeNameService(server.instance, handle, nullptr, DNS_REGISTER) != nullptr;
    }
    if (!isRegistered) StopDdeServer();
}

void StopDdeServer() {
    if (!server.instance) return;
    // The conversation that asked for the end still waits for its answer, and goes with the
    // process.
    if (DdeRunActive) {
        DdeNameService(server.instance, nullptr, nullptr, DNS_UNREGISTER);
        server = {};
        return;
    }
    for (HSZ& name : server.names)
        DdeFreeStringHandle(server.instance, std::exchange(name, nullptr));
    DdeUninitialize(std::exchange(server.instance, 0));
}
