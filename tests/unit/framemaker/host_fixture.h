// A session whose client the test plays itself: it calls the host through the kit, as the engine
// does, and sets the callbacks that it wants to hear.
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "host/symbols/numbers.h"
#include "hostkit/memory.h"
#include "hostkit/records.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

inline std::string TextAndFree(char* text) {
    std::string copy = text ? text : "null";
    HostFree(text);
    return copy;
}

// The names of a chain, such as "New Open Exit". Items of a menu take the menu as document.
inline std::string Walk(HostId document, HostId item, HostProperty next) {
    std::string names;
    for (; item; item = HostGetId(document, item, next))
        names += (names.empty() ? "" : " ") +
                 TextAndFree(HostGetString(document, item, PropertyCode::Name));
    return names;
}

class HostFixture : public testing::Test {
  protected:
    HostFixture() {
        framemaker::ConnectClient([](const HostCallTable* calls, HostCallbacks* callbacks) {
            hostCalls = calls;
            *callbacks = {};
            return 0;
        });
    }
    ~HostFixture() override { framemaker::ForgetSession(); }

    framemaker::Session& session = framemaker::TheSession();
};
