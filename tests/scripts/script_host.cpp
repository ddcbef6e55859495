#include "tests/scripts/script_host.h"

#include "engine/client/installed_scripts.h"
#include "engine/state/engine_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "include/zym_client.h"
#include "objects/model/built_in_types.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"
#include "standin/framemaker/shell/menus.h"
#include "statements/statements.h"
#include "vm/binding/script_objects.h"

namespace fs = std::filesystem;

static constexpr HostObjectType menuItemTypes[] = {ObjectType::Menu, ObjectType::Command,
                                                   ObjectType::MenuItemSeparator};

ScriptHost::TemporaryFolder::TemporaryFolder() {
    _putenv_s("TMP", Folder().string().c_str());
}

// As new users begin.
static std::vector<Assignment> InUtf8(std::vector<Assignment> options) {
    options.push_back({L"General.Encoding", L"UTF-8"});
    return options;
}

ScriptHost::ScriptHost(const std::vector<Assignment>& options, const char* clientDirectory)
    : profile_(InUtf8(options), HostEncoding::Utf8) {
    framemaker::TheSession().self.SetEncoding("UTF-8");
    framemaker::TheSession().clientDirectory = fs::absolute(clientDirectory).string();
    _putenv_s("KyxLoc", KYX_FOLDER);
    RegisterHostStatements();
    ProvideObjectTypes();
    ProvideVirtualMachine();
    framemaker::ConnectClient([](const HostCallTable* calls, HostCallbacks* callbacks) {
        hostCalls = calls;
        *callbacks = {HostInitialize, HostNotify, HostCommand, HostMessage};
        return 0;
    });
    framemaker::StartClient();
    installedScripts_ = engineState->scriptManager.installedRuns.count;
    for (HostObjectType type : menuItemTypes)
        if (const framemaker::Object* last = framemaker::SessionObjects().Last(type))
            lastMenuItems_[type] = last->id;
}

ScriptHost::~ScriptHost() {
    framemaker::QuitSession(true);
}

void ScriptHost::Run(const std::string& path) {
    framemaker::CallBack([&] { ZYMrunfilescript(path.c_str(), nullptr); });
    TidyUp();
}

void ScriptHost::TidyUp() {
    framemaker::CloseAllDocuments(true);
    while (engineState && !engineState->scriptManager.standardItems.empty())
        UninstallInstalledScript(
            std::string(engineState->scriptManager.standardItems.front().name).c_str());
    while (engineState && engineState->scriptManager.installedRuns.count > installedScripts_) {
        const auto* last = static_cast<THRSTR*>(engineState->scriptManager.installedRuns.tail);
        UninstallInstalledScript(std::string(last->Name()).c_str());
    }
    for (HostObjectType type : menuItemTypes)
        while (const framemaker::Object* last = framemaker::SessionObjects().Last(type)) {
            if (last->id == lastMenuItems_[type]) break;
            framemaker::DeleteMenuItem(0, last->id);
        }
    framemaker::TheSession().clipboard.reset();
    framemaker::TheSession().clipboardStack.clear();
    framemaker::TheSession().answers.Clear();
    framemaker::TheSession().journal.Clear();
    framemaker::TheSession().console.clear();
}

fs::path ScriptHost::Folder() {
    return fs::path(std::getenv("APPDATA")).parent_path();
}
