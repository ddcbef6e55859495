// Telling the client what happens. An operation asks before it begins and tells when it is done:
//
//     switch (AskClient(Notification::NotePreOpenDoc, document, file)) {
//         case Verdict::Cancelled: return 0;  // the error word is set
//         case Verdict::Skip: ...             // without an error, as if the step had been done
//         case Verdict::GoOn: ...
//     }
//     ...
//     TellClient(Notification::NotePostOpenDoc, document, file);
//
// Only codes that the client asked for are delivered. A callback may call the host again and change
// anything: look documents and objects up afresh afterwards. An operation whose parameter list
// holds DontNotifyAPIClients 1 leaves both calls out.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "hostkit/calls.h"

namespace framemaker {

enum class Verdict { GoOn, Skip, Cancelled };

// `parameter` is the id of the object concerned; a number for the codes 36, 42, 43, 71 and 72.
Verdict AskClient(int32_t code, HostId document, const std::string& text = {},
                  int32_t parameter = 0);
void TellClient(int32_t code, HostId document, const std::string& text = {}, int32_t parameter = 0);

// What both are made of: the client's reply, if it was told and gave one.
std::optional<int32_t> NotifyClient(int32_t code, HostId document, const std::string& text = {},
                                    int32_t parameter = 0);

}  // namespace framemaker
