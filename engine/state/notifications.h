// Which of the host's notifications somebody wants. The host sends only those that were asked for.
#pragma once

#include <cstdint>

inline constexpr int32_t HighestNotification = 171;

// Counted: the host is asked with the first user and told to stop with the last. The engine itself
// uses some codes for as long as it runs.
void AddNotificationUser(int32_t code);
void RemoveNotificationUser(int32_t code);
// A host that starts the engine hasn't been asked for any.
void ForgetNotificationUsers();
