#include "engine/state/notifications.h"

#include <array>

#include "hostkit/calls.h"

static std::array<int32_t, HighestNotification + 1> users{};

void AddNotificationUser(int32_t code) {
    if (++users.at(code) == 1) HostRequestNotification(code, true);
}

void ForgetNotificationUsers() {
    users = {};
}

void RemoveNotificationUser(int32_t code) {
    if (--users.at(code) == 0) HostRequestNotification(code, false);
}
