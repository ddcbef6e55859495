// Calling the client back, also through its run exports. Callbacks nest: a notification can come
// out of a call that a running callback made, and each has a reply of its own.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

namespace framemaker {

// The reply that the client set last, if any.
std::optional<int32_t> CallBack(const std::function<void()>& callback);

}  // namespace framemaker
