// A session of the virtual machine in the host, with the machine's library from the build.
#pragma once

#include <cstdlib>

#include "base/strings.h"
#include "tests/unit/framemaker/host_fixture.h"
#include "tests/unit/support/test_folder.h"
#include "vm/binding/connection.h"

class SessionFixture : public WithFolder<HostFixture> {
  protected:
    SessionFixture() { _putenv_s("KyxLoc", KYX_FOLDER); }
    ~SessionFixture() override {
        EndSession();
        KyxFm::Disconnect();
    }

    void SetUp() override {
        ASSERT_EQ(ConnectToVM(), 0) << host.console;
        vm = KyxFm::Connection()->NewSession(true);
        ASSERT_TRUE(vm);
        // Where a script may leave files.
        const KyxHandle folder = vm->NewString(folder_.string());
        VmSetMember(vm->Instance(), 0, 0, u"folder", folder);
    }
    // Nothing may stay held but the event manager, which the session itself lets go.
    void EndSession() {
        if (vm && vm->Instance()) {
            EXPECT_EQ(Held(), vm->EventManager() ? "1" : "0");
        }
        vm.reset();
    }
    static std::string Held() {
        std::string held;
        KyxFm::Connection()->GetOption("Held", held);
        return held;
    }

    // What a script prints, without the mark in front of every line.
    std::string Run(const std::string& path) {
        using namespace KyxFm;
        host.console.clear();
        {
            const OpenCall open(*vm);
            const KyxHandle name = vm->NewString(path);
            VmCallMethod(vm->Instance(), 0, 0, u"startRun", 1, &name, &status);
        }
        std::string printed = std::exchange(host.console, "");
        constexpr std::string_view mark = "KyxFm-";
        for (size_t at = 0; (at = printed.find(mark, at)) != printed.npos;)
            printed.erase(at, mark.size());
        return printed;
    }
    std::string RunText(const std::string& script) {
        Store("a.ulx", script);
        std::string printed = Run(Path("a.ulx"));
        for (size_t at; (at = printed.find(Path("a.ulx"))) != printed.npos;)
            printed.replace(at, Path("a.ulx").size(), "a");
        return printed;
    }

    framemaker::Session& host = framemaker::TheSession();
    std::unique_ptr<KyxFm::KYxSessionT> vm;
    int32_t status = 0;
};
