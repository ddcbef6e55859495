// Lets other programs start scripts by Dynamic Data Exchange.
#pragma once

// Without a server these do nothing, and nobody can connect.
void StartDdeServer();
void StopDdeServer();
