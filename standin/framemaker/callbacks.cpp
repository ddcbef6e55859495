#include "standin/framemaker/callbacks.h"

#include <utility>

#include "standin/framemaker/session.h"

namespace framemaker {

std::optional<int32_t> CallBack(const std::function<void()>& callback) {
    Session& session = TheSession();
    auto outerReply = std::exchange(session.reply, std::nullopt);
    ++session.callbackDepth;
    callback();
    --session.callbackDepth;
    return std::exchange(session.reply, outerReply);
}

}  // namespace framemaker
