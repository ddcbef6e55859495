// Memory and 8-bit strings, null-safe: every function answers something sensible for null.
//
// A heap string is a block of the host kit's allocator; whoever gets one frees it with
// `FreeMemory`.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "hostkit/records.h"

void* AllocMemory(size_t size);
void* AllocZeroedArray(size_t count, size_t size);
char* AllocString(size_t length);
void FreeMemory(void* block);
void ClearMemory(void* block, size_t size);
void CopyMemoryBlock(void* destination, const void* source, size_t size);

char* StrDup(const char* text);
char* StrDup(std::string_view text);
uint32_t StrLength(const char* text);
int32_t StrEqual(const char* a, const char* b);
int32_t StrEqualNoCase(const char* a, const char* b);
int32_t StrNEqual(const char* a, const char* b, int32_t n);
int32_t StrNEqualNoCase(const char* a, const char* b, int32_t n);
int32_t StrNCompare(const char* a, const char* b, int32_t n);
int32_t StrNCompareNoCase(const char* a, const char* b, int32_t n);
void StrNCopy(char* destination, const char* source, size_t size);
const char* StrFindChar(const char* text, char character);
const char* StrFindLastChar(const char* text, char character);
const char* StrFindString(const char* text, const char* pattern);
int32_t StrFindAnyChar(const char* text, const char* set);
void StrReverse(char* text);

// Upper and lower case of one byte, as the host's tables have them.
char UpperCase(char character);
char FoldCase(char character);
inline std::string_view View(const char* text) {
    return text ? text : std::string_view();
}

// Owns a heap string.
struct FreeWithKit {
    void operator()(void* block) const { FreeMemory(block); }
};
using HeapText = std::unique_ptr<char, FreeWithKit>;

// ---- The host's lists of strings and numbers ----

void InitStringsList(HostStringList* list, int32_t count);
int32_t NewHostStringList(int32_t count, HostStringList* list);
void FreeHostStringList(HostStringList* list);
void CopyHostStringList(HostStringList* out, const HostStringList* list);
int32_t NewHostIntList(int32_t count, HostIntList* list);
int32_t NewHostUIntList(int32_t count, HostUIntList* list);
void FreeHostIntList(HostIntList* list);
void FreeHostUIntList(HostUIntList* list);
void CopyHostIntList(HostIntList* out, const HostIntList* list);
void CopyHostUIntList(HostUIntList* out, const HostUIntList* list);
int32_t FindStringInList(const HostStringList* list, const char* text);
int32_t FindIntInList(const HostIntList* list, int32_t value);
void InsertStringInList(HostStringList* out, const HostStringList* list, const char* text,
                        int32_t position, bool sorted);
void InsertIntInList(HostIntList* out, const HostIntList* list, int32_t value, int32_t position,
                     bool sorted);
void DeleteStringFromList(HostStringList* out, const HostStringList* list, int32_t index);
void DeleteIntFromList(HostIntList* out, const HostIntList* list, int32_t index);
void SplitDelimitedText(HostStringList* out, const char* text, const char* separator,
                        bool skipLeadingBlanks);
char* JoinHostStrings(const HostStringList* list, const char* separator);
