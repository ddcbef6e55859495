// The engine as the host starts it, asks it and ends it. Every test has a start of its own, with
// folders of its own, and writes the options and the scripts that it wants first.
#pragma once

#include <cstdlib>
#include <utility>

#include "base/program_info.h"
#include "base/text_settings.h"
#include "engine/language/script_settings.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "include/zym_client.h"
#include "objects/model/built_in_types.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"
#include "statements/statements.h"
#include "tests/unit/support/test_folder.h"
#include "values/data_space.h"

class Client : public TestFolder {
  protected:
    Client() {
        _putenv_s("APPDATA", Path("User").c_str());
        _putenv_s("ALLUSERSPROFILE", Path("Shared").c_str());
        std::filesystem::create_directories(folder_ / "Client");
    }
    ~Client() override {
        Quit();
        framemaker::ForgetSession();
        GlobalDataSpace.DeleteAll();  // lives as long as the process
    }

    // Without a banner and without alerts, unless the options say otherwise.
    void Start(const std::string& options = "") {
        Store(OptionsFile,
              "[General]\nSignonScreen=No\nSignonMessage=No\n"
              "[ErrorHandling]\nRunErrorDisplay=No\nCompileErrorDisplay=No\n" +
                  options);
        StartWithoutOptions();
    }
    void StartWithoutOptions() { StartWithoutOptions(Path("Client")); }
    void StartWithoutOptions(const std::string& clientDirectory) {
        // A second start in one process would find the settings of the first.
        programInfo = {};
        textSettings = {};
        scriptSettings = {};
        userAbortInterval = {50};
        RegisterHostStatements();
        ProvideObjectTypes();
        session.clientDirectory = clientDirectory;
        framemaker::ConnectClient([](const HostCallTable* calls, HostCallbacks* callbacks) {
            hostCalls = calls;
            *callbacks = {HostInitialize, HostNotify, HostCommand, HostMessage};
            return 0;
        });
        framemaker::StartClient();
    }
    // With the options that the last session left.
    void StartAgain() {
        framemaker::ForgetSession();
        framemaker::TheSession();  // a new one in the same place
        StartWithoutOptions();
    }
    int32_t Quit() { return framemaker::QuitSession(true); }

    // What was printed since the last time.
    std::string Console() { return std::exchange(session.console, ""); }
    std::string Run(const std::string& text) {
        Console();
        framemaker::CallBack([&] { ZYMrunmemscript(text.c_str(), nullptr); });
        return Console();
    }

    static constexpr char OptionsFile[] = "User/Norvane/Zym/v7/Fm150/dorvis.ini";
    framemaker::Session& session = framemaker::TheSession();
};
