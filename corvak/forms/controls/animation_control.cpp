#include "corvak/forms/controls/animation_control.h"

#include <commctrl.h>

#include "corvak/forms/controls/answers.h"

namespace corvak {

void EAnimateCtrl::MarkChildren() {
    EControl::MarkChildren();
    onStartPlay_.MarkData();
    onStopPlay_.MarkData();
}

static const char* const shown[] = {"Centered",    "AutoPlay",   "Transparent",
                                    "OnStartPlay", "OnStopPlay", nullptr};

const Property EAnimateCtrl::properties[] = {
    {"Centered", Reads<&EAnimateCtrl::centered_>,
     Writes<&EAnimateCtrl::SetFlag<&EAnimateCtrl::centered_>>},
    {"AutoPlay", Reads<&EAnimateCtrl::autoPlay_>,
     Writes<&EAnimateCtrl::SetFlag<&EAnimateCtrl::autoPlay_>>},
    {"Transparent", Reads<&EAnimateCtrl::transparent_>,
     Writes<&EAnimateCtrl::SetFlag<&EAnimateCtrl::transparent_>>},
    {"OnStartPlay", Reads<&EAnimateCtrl::onStartPlay_>, Writes<&EAnimateCtrl::onStartPlay_>},
    {"OnStopPlay", Reads<&EAnimateCtrl::onStopPlay_>, Writes<&EAnimateCtrl::onStopPlay_>},
};
const Method EAnimateCtrl::methods[] = {
    {"Open", AnswersError<&EAnimateCtrl::Open>, "FileName"},
    {"Play", AnswersError<&EAnimateCtrl::Play>, "From, To, RepCount"},
    {"Seek", AnswersError<&EAnimateCtrl::Seek>, "To"},
    {"Stop", AnswersError<&EAnimateCtrl::Stop>},
    {"Close", AnswersError<&EAnimateCtrl::Close>},
};
const Members EAnimateCtrl::members{properties, methods, shown, &EControl::members};

DWORD EAnimateCtrl::WindowStyle() const {
    return WS_CHILD | WS_VISIBLE | (centered_ ? ACS_CENTER : 0) |
           (transparent_ ? ACS_TRANSPARENT : 0) | (autoPlay_ ? ACS_AUTOPLAY : 0);
}

bool EAnimateCtrl::OnCommand(int32_t code) {
    if (code == ACN_START) return FireHandler(onStartPlay_);
    return code == ACN_STOP && FireHandler(onStopPlay_);
}

int32_t EAnimateCtrl::Open(const std::string& fileName, Result& result) {
    const std::wstring path = TextToWide(fileName);
    return result.Set(
        static_cast<int32_t>(Send(ACM_OPENW, reinterpret_cast<WPARAM>(GetModuleHandleW(nullptr)),
                                  reinterpret_cast<LPARAM>(path.c_str()))));
}

int32_t EAnimateCtrl::Play(int32_t from, const std::optional<int32_t>& to,
                           const std::optional<int32_t>& times, Result& result) {
    constexpr int32_t lastFrame = 0xFFFF;
    return result.Set(static_cast<int32_t>(
        Send(ACM_PLAY, times.value_or(1), MAKELONG(from, to.value_or(lastFrame)))));
}

int32_t EAnimateCtrl::Seek(int32_t to, Result& result) {
    return result.Set(static_cast<int32_t>(Send(ACM_PLAY, 0, MAKELONG(to, to))));
}

int32_t EAnimateCtrl::Stop(Result& result) {
    return result.Set(static_cast<int32_t>(Send(ACM_STOP)));
}

int32_t EAnimateCtrl::Close(Result& result) {
    return result.Set(static_cast<int32_t>(Send(ACM_OPENW)));
}

}  // namespace corvak
