// What installed scripts are told: the host's notifications, menu commands, messages and calls of
// other clients. Each goes to a procedure of a resident run, which may answer with Return.
//
// An event may install and uninstall scripts, also the one that is handling it.
#pragma once

#include <cstdint>
#include <string_view>

struct THRSTR;

// The run gets no more events.
void RemoveInstalledRun(THRSTR& run);

void RunNotifyEvent(int32_t code, uint32_t document, const char* fileName, int32_t parameter);
void RunAfterFrameInitEvent();
// False when no script defined the command.
bool RunMenuCommandEvent(int32_t commandNumber);
// -2529 when there is no such script.
int32_t RunClientCallEvent(const char* scriptName, uint32_t document, const char* text,
                           int32_t parameter);
void RunMessageEvent(const char* scriptName, uint32_t document, uint32_t object, const char* text);
// -2406 when there is no such script. `answer` gets what it returned, or 0.
int32_t SendNoteClientCallToScript(const char* scriptName, uint32_t document, std::string_view text,
                                   int32_t* answer);

// Asks every Event script whether the host may quit; the first refusal ends it.
bool PollCanTerminate();
void TerminateInstalledScripts();
