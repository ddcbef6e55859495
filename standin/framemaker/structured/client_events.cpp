#include "standin/framemaker/structured/client_events.h"

#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/session.h"

namespace framemaker {

StructClient::StructClient() {
    const auto table = reinterpret_cast<uintptr_t>(StructFunctionTable());
    CallOwnClient(("CMD StructFuncs " + std::to_string(table)).c_str());
    // The reply is a number of 32 bits, so the client's table lies below 4 GB.
    const auto reply = static_cast<uint32_t>(CallOwnClient("CMD GetStructCBFuncs"));
    callbacks_ = reinterpret_cast<const Callbacks*>(static_cast<uintptr_t>(reply));
    if (callbacks_ && (callbacks_->version != 1 || callbacks_->count < 4)) callbacks_ = nullptr;
}

template <class Event>
int32_t StructClient::Tell(Conversion& conversion, const Event& event, ConversionObject& object,
                           int32_t (*Callbacks::*callback)(const char*, uint64_t, uint64_t)) {
    constexpr int32_t replyCancel = -10001;
    object.event = &event;
    int32_t answer = 0;
    if (callbacks_) {
        auto reply = CallBack([&] {
            answer = (callbacks_->*callback)(conversion.application.c_str(),
                                             reinterpret_cast<uint64_t>(&event), object.Handle());
        });
        if (reply == replyCancel) conversion.isCancelled = true;
    } else {
        answer = conversion.Convert(object);
    }
    object.event = nullptr;
    return answer;
}

int32_t StructClient::Tell(Conversion& conversion, const HostReadEvent& event,
                           ConversionObject& object) {
    return Tell(conversion, event, object, &Callbacks::readEvent);
}
int32_t StructClient::Tell(Conversion& conversion, const HostWriteEvent& event,
                           ConversionObject& object) {
    return Tell(conversion, event, object, &Callbacks::writeEvent);
}

std::string StructClient::FindFile(const Conversion& conversion, const SourceEntity& entity,
                                   const std::string& file) const {
    if (!callbacks_) return file;
    std::string found = file;
    CallBack([&] {
        char* replaced = callbacks_->findEntity(conversion.application.c_str(), entity.name.c_str(),
                                                !entity.isParameter, file.c_str());
        if (!replaced) return;
        found = replaced;
        callbacks_->free(replaced);
    });
    return found;
}

}  // namespace framemaker
