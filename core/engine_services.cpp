/*
 * Defines the one service table, which starts with its default answers.
 */
#include "core/engine_services.h"

EngineServices engineServices;
