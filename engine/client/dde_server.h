// Lets other programs start scripts by Dynamic Data Exchange. They connect to "NorvScriptFM", or to
// that name with the host's version behind it, and execute on one of three topics: a script's file,
// its text, or a block with arguments (base/dde_request.h).
//
// A request is served when the host looks for messages, also while a script runs; but while a
// script runs that was started in this way, another one is told that the server is busy.
#pragma once

// Without a server nobody can connect; nothing else misses it.
void StartDdeServer();
void StopDdeServer();
