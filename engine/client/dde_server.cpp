#include "engine/client/dde_server.h"

void StartDdeServer() {}
void StopDdeServer() {}
