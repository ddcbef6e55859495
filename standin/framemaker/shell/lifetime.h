// The life of a session: its client is registered and started, and later asked to let go.
//
//     MainWindow window(...);               // the client looks for it
//     ConnectClient(F_ApiClientInit);       // or the entry of a loaded library
//     StartClient();
//     ...                                   // work, each call into the client through CallBack
//     QuitSession(false);
#pragma once

#include <cstdint>

#include "hostkit/calls.h"

namespace framemaker {

// False when the two were not built for each other.
bool ConnectClient(HostClientEntry entry);

// Tells the client that it is being initialised and that the host has finished its own start.
void StartClient();

// 0, or why the session goes on: the client or the user was against it. The session is over when
// the outermost callback has returned, since a script runs on after its Quit.
int32_t QuitSession(bool dropChanges);

// Tells the client that a command is over, and that the user has the turn.
void ReturnToUser();

// Called when a callback has returned.
void EndSessionWhenIdle();

}  // namespace framemaker
