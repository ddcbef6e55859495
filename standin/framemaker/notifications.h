// Telling the client what happens. An operation asks before it begins and tells when it is done:
//
//     switch (AskClient(Notification::PreOpenDoc, document, file)) {
//         case Verdict::Cancelled: return 0;  // the error word is set
//         case Verdict::Skip: ...             // without an error, as if the step had been done
//         case Verdict::GoOn: ...
//     }
//     ...
//     TellClient(Notification::PostOpenDoc, document, file);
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

namespace Notification {
inline constexpr int32_t PreOpenDoc = 1;
inline constexpr int32_t PostOpenDoc = 2;
inline constexpr int32_t PreSaveDoc = 5;
inline constexpr int32_t PostSaveDoc = 6;
inline constexpr int32_t PreQuitDoc = 11;
inline constexpr int32_t DirtyDoc = 12;
inline constexpr int32_t ClientCall = 13;
inline constexpr int32_t PreOpenBook = 16;
inline constexpr int32_t PostOpenBook = 17;
inline constexpr int32_t PreSaveBook = 20;
inline constexpr int32_t PostSaveBook = 21;
inline constexpr int32_t PreQuitBook = 24;
inline constexpr int32_t PreQuitSession = 26;
inline constexpr int32_t PostQuitSession = 27;
inline constexpr int32_t PreImport = 38;
inline constexpr int32_t PostImport = 39;
inline constexpr int32_t PostQuitDoc = 40;
inline constexpr int32_t PostQuitBook = 41;
inline constexpr int32_t PreFunction = 42;
inline constexpr int32_t PostFunction = 43;
inline constexpr int32_t PreHypertext = 46;
inline constexpr int32_t PostHypertext = 47;
inline constexpr int32_t PrePrint = 48;
inline constexpr int32_t PostPrint = 49;
inline constexpr int32_t BodyPageAdded = 50;
inline constexpr int32_t BodyPageDeleted = 51;
inline constexpr int32_t PreInsertElement = 52;
inline constexpr int32_t PostInsertElement = 53;
inline constexpr int32_t PreChangeElement = 54;
inline constexpr int32_t PostChangeElement = 55;
inline constexpr int32_t PreWrapElement = 56;
inline constexpr int32_t PostWrapElement = 57;
inline constexpr int32_t PreSetAttrValue = 62;
inline constexpr int32_t PostSetAttrValue = 63;
inline constexpr int32_t PreImportElemDefs = 64;
inline constexpr int32_t PostImportElemDefs = 65;
inline constexpr int32_t PreExport = 67;
inline constexpr int32_t PostExport = 68;
inline constexpr int32_t PreGenerate = 78;
inline constexpr int32_t PostGenerate = 79;
inline constexpr int32_t PreOpenXML = 95;
inline constexpr int32_t PostOpenXML = 96;
inline constexpr int32_t PreSaveXML = 97;
inline constexpr int32_t PostSaveXML = 98;
inline constexpr int32_t PostActiveDocChange = 105;
inline constexpr int32_t PreUpdateXRefs = 106;
inline constexpr int32_t PostUpdateXRefs = 107;
}  // namespace Notification

enum class Verdict { GoOn, Skip, Cancelled };

// `parameter` is the id of the object concerned; a number for the codes 36, 42, 43, 71 and 72.
Verdict AskClient(int32_t code, HostId document, const std::string& text = {},
                  int32_t parameter = 0);
void TellClient(int32_t code, HostId document, const std::string& text = {}, int32_t parameter = 0);

// What both are made of: the client's reply, if it was told and gave one.
std::optional<int32_t> NotifyClient(int32_t code, HostId document, const std::string& text = {},
                                    int32_t parameter = 0);

}  // namespace framemaker
