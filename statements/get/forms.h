// The forms of Get, chosen by its first word. Each reads something and gives it to the variable of
// NewVar.
#pragma once

#include "engine/run/executor.h"

int32_t GetMember(THRSTR* run, ZymCommand* command);
int32_t GetObjectByName(THRSTR* run, ZymCommand* command);
int32_t GetStringPiece(THRSTR* run, ZymCommand* command);
int32_t GetTextList(THRSTR* run, ZymCommand* command);
int32_t GetTextProperties(THRSTR* run, ZymCommand* command);
int32_t GetCondSettings(THRSTR* run, ZymCommand* command);
int32_t GetBookCondExpression(THRSTR* run, ZymCommand* command);
