// What clients call during structured import and export: a member for each function, which the
// files beside this one fill in.
#pragma once

#include <string>
#include <vector>

#include "hostkit/calls.h"
#include "hostkit/files.h"
#include "hostkit/structured_records.h"

struct HostStructStrings {
    std::vector<std::string> texts;
};

namespace framemaker {

struct StructCalls {
#define STRUCT_CALL(slot, result, name, ...) result (*name)(__VA_ARGS__) = nullptr;
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
};
const StructCalls& ServedStructCalls();

void ServeConversionAttributes(StructCalls& calls);
void ServeConversionFields(StructCalls& calls);
void ServeConversionObjects(StructCalls& calls);
void ServeConversions(StructCalls& calls);
void ServeVocabulary(StructCalls& calls);
void ServeWriting(StructCalls& calls);

// "" for null.
inline std::string Text(const char* text) {
    return text ? text : "";
}
// The client frees it.
HostFilePath* PathOf(const std::string& name);
// The characters of XML by their numbers; null for others.
const char* DelimiterText(int32_t delimiter);

}  // namespace framemaker
