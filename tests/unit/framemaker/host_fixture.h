// A session whose client the test plays itself: it calls the host through the kit, as the engine
// does, and sets the callbacks that it wants to hear.
#pragma once

#include <gtest/gtest.h>

#include "hostkit/kit.h"
#include "standin/framemaker/services.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

class HostFixture : public testing::Test {
  protected:
    void SetUp() override {
        framemaker::ConnectClient([](const HostCallTable* calls, HostCallbacks* callbacks) {
            hostCalls = calls;
            *callbacks = {};
            return 0;
        });
        session.console.clear();
        session.wantedNotifications = {};
        session.journal.Clear();
        session.answers.Clear();
        session.error = 0;
    }

    framemaker::Session& session = framemaker::TheSession();
};
