#include "standin/framemaker/callbacks.h"

#include <utility>

#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

namespace framemaker {

std::optional<int32_t> CallBack(const std::function<void()>& callback) {
    TellOfChanges();  // or the client would hear of them amid the first thing that it does
    Session& session = TheSession();
    auto outerReply = std::exchange(session.reply, std::nullopt);
    ++session.callbackDepth;
    callback();
    --session.callbackDepth;
    auto reply = std::exchange(session.reply, outerReply);
    EndSessionWhenIdle();
    return reply;
}

}  // namespace framemaker
