// Memory and 8-bit strings, null-safe: every function answers something sensible for null.
//
// A heap string is a block of the host kit's allocator, as everything that crosses to the host or
// to an extension library; whoever gets one frees it with `FreeMemory`. Text that stays inside is
// `std::string`.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "hostkit/memory.h"
#include "hostkit/records.h"

// ---- Memory: null when there is none ----

void* AllocMemory(size_t size);
void* AllocZeroedArray(size_t count, size_t size);
char* AllocString(size_t length);  // all zero
void FreeMemory(void* block);

// Owns a heap string.
using HeapText = HostOwned<char>;

// ---- Strings ----

char* StrDup(const char* text);
char* StrDup(std::string_view text);
inline char* StrDup(const std::string& text) {
    return StrDup(std::string_view(text));
}
inline std::string_view View(const char* text) {
    return text ? text : std::string_view();
}
// Such a text can't be part of a line in a file: what follows would be a line of its own.
inline bool HasLineEnd(std::string_view text) {
    return text.find_first_of("\r\n") != text.npos;
}

uint32_t StrLength(const char* text);
// Two nulls are equal, null and an empty text are not.
bool StrEqual(const char* a, const char* b);
bool StrEqualNoCase(const char* a, const char* b);
bool StrNEqual(const char* a, const char* b, int32_t n);
bool StrNEqualNoCase(const char* a, const char* b, int32_t n);
// Both are 0 for two nulls, and -1 when only one is null.
int32_t StrNCompare(const char* a, const char* b, int32_t n);
int32_t StrNCompareNoCase(const char* a, const char* b, int32_t n);
// At most size - 1 bytes and a terminator.
void StrNCopy(char* destination, const char* source, size_t size);
const char* StrFindChar(const char* text, char character);
const char* StrFindLastChar(const char* text, char character);
const char* StrFindString(const char* text, const char* pattern);
// The position, from 1, of the first character that is in the set; -1 without one.
int32_t StrFindAnyChar(const char* text, const char* set);

// The host's tables: one byte a character.
char UpperCase(char character);
char FoldCase(char character);
// Texts: a character of two bytes has no case.
bool EqualNoCase(std::string_view a, std::string_view b);
std::string FoldedText(std::string_view text);

// ---- The host's lists of strings and numbers ----
//
// An operation that makes a list leaves the one that it reads as it is, and fills `out` whatever
// that held before.

void InitStringsList(HostStringList* list, int32_t count);
int32_t NewHostStringList(int32_t count, HostStringList* list);
int32_t NewHostIntList(int32_t count, HostIntList* list);
int32_t NewHostUIntList(int32_t count, HostUIntList* list);
void FreeHostStringList(HostStringList* list);
void FreeHostIntList(HostIntList* list);
void FreeHostUIntList(HostUIntList* list);
void CopyHostStringList(HostStringList* out, const HostStringList* list);
void CopyHostIntList(HostIntList* out, const HostIntList* list);
void CopyHostUIntList(HostUIntList* out, const HostUIntList* list);
HostStringList MakeHostStringList(const std::vector<std::string>& texts);

// The index of the first equal item, or -1.
int32_t FindStringInList(const HostStringList* list, const char* text);
int32_t FindIntInList(const HostIntList* list, int32_t value);
// Before the item at the position (outside the list: at the end) or, when the list is sorted,
// before the first that is not less.
void InsertStringInList(HostStringList* out, const HostStringList* list, const char* text,
                        int32_t position, bool sorted = false);
void InsertIntInList(HostIntList* out, const HostIntList* list, int32_t value, int32_t position,
                     bool sorted = false);
// An index outside the list gives an empty one.
void DeleteStringFromList(HostStringList* out, const HostStringList* list, int32_t index);
void DeleteIntFromList(HostIntList* out, const HostIntList* list, int32_t index);

// The items between separators; an empty last one does not count.
std::vector<std::string> SplitText(std::string_view text, std::string_view separator,
                                   bool skipLeadingBlanks = false);
void SplitDelimitedText(HostStringList* out, const char* text, const char* separator,
                        bool skipLeadingBlanks = false);
char* JoinHostStrings(const HostStringList* list, const char* separator);
