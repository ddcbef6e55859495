// The stand-in host with the engine, started in this process, for tests that run scripts.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "hostkit/calls.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/shell/form_user.h"
#include "standin/framemaker/shell/window.h"
#include "standin/program/profile.h"

class ScriptHost {
  public:
    // The engine finds its libraries in the folder of the product, or in another one.
    explicit ScriptHost(const std::vector<Assignment>& options = {},
                        const char* clientDirectory = "../../product");
    ScriptHost(const ScriptHost&) = delete;
    ~ScriptHost();

    void Run(const std::string& path);
    // After a run: no documents are open, no menu items were added, no script was installed, no
    // answers wait, and nothing was printed.
    void TidyUp();
    // Holds the engine's options and nothing else that matters; it goes with the host.
    static std::filesystem::path Folder();

  private:
    // What scripts write goes with the host, too. The window makes the session, which looks for the
    // folder then.
    struct TemporaryFolder {
        TemporaryFolder();
    };

    RunProfile profile_;
    TemporaryFolder temporaryFolder_;
    framemaker::MainWindow window_{false};
    framemaker::FormUser user_{HostEncoding::Utf8, false};
    // What was there before any script.
    std::map<HostObjectType, HostId> lastMenuItems_;
    int32_t installedScripts_ = 0;
};
