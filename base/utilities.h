// Small helpers on texts, numbers and measurement units, and the list of options and parameters.
//
// New texts are heap strings, new lists belong to the caller.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "hostkit/records.h"

// ---- Texts ----

std::string_view TrimBlanks(std::string_view text, bool leading = true, bool trailing = true);
// The items between delimiters; an empty last one does not count.
HostStringList SplitAtChar(const char* text, char delimiter, bool skipLeadingBlanks);
// Words between blanks; a word between double quotes may hold blanks or be empty.
HostStringList SplitCommandLine(const char* text);
// Replaces in place what the pattern matches exactly, from left to right, never inside a
// replacement.
void ReplaceAllOccurrences(std::string& text, std::string_view pattern,
                           std::string_view replacement);
char* StrNDup(const char* text, int32_t n);
void UpperCaseInPlace(char* text);
void LowerCaseInPlace(char* text);
void ReplaceCharInPlace(char* text, char from, char to);
void ConvertSlashesToBackslashes(char* text);

// ---- Numbers ----

// Reads digits as long as they belong to the radix (2 to 36); the value wraps at 32 bits.
uint32_t ParseIntInRadix(uint32_t radix, std::string_view text);
std::string FormatIntInRadix(uint32_t radix, int64_t value);

// ---- Measurement units ----

// Lengths: a metric in single precision, as the host computes it; points toward zero.
double MetricToPoints(HostMetric metric);
HostMetric PointsToMetric(double points);
// Metric units per unit; 0 when there is none of that name.
HostMetric LookupUnitFactor(std::string_view unit);
// The unit that ends the text, and how long its name is.
HostMetric FindUnitSuffix(std::string_view text, uint32_t* suffixLength = nullptr);
inline bool HasUnitSuffix(std::string_view text) {
    return FindUnitSuffix(text) != 0;
}
// The length that a text such as "1.5cm" names; a whole number of units when `decimals` is 0. False
// when no unit ends the text.
bool ParseMetricWithUnit(std::string_view text, HostMetric* metric, int32_t decimals = -1);
// Does a text begin with a number, but go on with something else than a unit? "1/2in" and "3
// yards".
bool IsBrokenMeasurement(std::string_view text);

// ---- Single lists of records that begin with `next` ----

template <class Node>
struct CSListHeader {
    Node* first = nullptr;
    Node* last = nullptr;
    uint32_t count = 0;
};

template <class Node>
Node* PopCSList(CSListHeader<Node>* list) {
    if (!list || !list->first) return nullptr;
    Node* node = list->first;
    list->first = node->next;
    if (!list->first) list->last = nullptr;
    --list->count;
    return node;
}

template <class Node>
int32_t AppendToCSList(CSListHeader<Node>* list, Node* node) {
    if (!list || !node) return -1;
    node->next = nullptr;
    (list->last ? list->last->next : list->first) = node;
    list->last = node;
    ++list->count;
    return 0;
}
