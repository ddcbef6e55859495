// What the value core needs to read FrameMaker's objects (core/engine_services.h). The engine calls
// this once at its start.
#pragma once

void ProvideHostObjects();
