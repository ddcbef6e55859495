// The makers of values, each for one or several kinds: the type of the value that it makes.
#pragma once

#include "engine/run/executor.h"

int32_t NewScalarValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewListValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewTabValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewPointValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewPointListValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewTabListValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewTextLocValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewTextRangeValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewElementLocValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewElementRangeValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewPropListValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewScriptRefValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewAttributeValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewAttributeExValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewAttributeDefValue(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewDataRecordValue(THRSTR* run, ZymCommand* command, int32_t kind);  // of ZymDataRecord
int32_t NewDataListValue(THRSTR* run, ZymCommand* command, int32_t kind);
