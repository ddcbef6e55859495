// What clients ask about the language of the file: the words of XML, and what the file declares.
// The texts stay the host's.
#pragma once

#include "hostkit/structured_records.h"

namespace framemaker {

const char* GetDelimiterString(int32_t delimiter);
const char* GetReservedName(int32_t name);
int32_t GetQuantity(int32_t quantity);
int32_t GetOptionalFeature(int32_t feature);
int32_t GetEntityNamecase();
int32_t GetGeneralNamecase();
const char* GetLcnmstrt();
const char* GetUcnmstrt();
const char* GetLcnmchar();
const char* GetUcnmchar();
const char* GetAppinfo();

const char* GetDocTypeName();
const char* GetFirstElementName();
const char* GetNextElementName(const char* name);
const char* GetFirstNotationName();
const char* GetNextNotationName(const char* name);
// Kinds: 1 general, 2 parameter entities.
const char* GetFirstEntityName(int32_t kind);
const char* GetNextEntityName(int32_t kind, const char* name);
const HostEntityDef* GetEntityDef(int32_t kind, const char* name);
const HostEntityDef* GetDefaultEntityDef();
int32_t IsGeneralEntityDefined(const char* name);
int32_t IsGeneralEntityNameUsed(const char* name);

}  // namespace framemaker
