// What statements and values ask about FrameMaker's objects, in several steps: the value of a
// property whatever its type, the page or paragraph that holds an object, the cells of a table,
// texts.
//
// An object is a document and a 32-bit id. "None" is 0 throughout.
#pragma once

#include "hostkit/calls.h"
#include "values/value.h"

// ---- Properties ----

// The value in the type that the property has; type 0 and the host's error when there is none.
// Texts are converted if the run wants it.
void GetTypedPropValue(HostTypedValue* value, HostId document, HostId object, uint32_t valueType,
                       HostProperty property);
// Bytes come from the host in chunks; these are all. The property has a number or a name.
HostByteList GetWholeUBytesProp(HostId document, HostId object, HostPropertyIdentifier property);

// ---- Where an object stands ----

HostId GetObjectPage(HostId document, HostId object);
HostId GetObjectPgf(HostId document, HostId object);

// ---- Tables: rows and cells count from 0 ----

HostId GetCellTable(HostId document, HostId cell);
HostId GetNthCellInRow(HostId document, HostId row, int32_t n);
bool IsRowOfTable(HostId document, HostId row, HostId table);
HostId GetNthRowInTable(HostId document, HostId table, int32_t n);
HostId GetLastCellInRow(HostId document, HostId row);
HostId GetFirstCellInTable(HostId document, HostId table);
HostId GetLastCellInTable(HostId document, HostId table);
HostId GetPrevCellInTable(HostId document, HostId cell);

// Tables remember which rows and columns are selected. The table and its first and last selected
// row are looked up where they are 0.
bool RowHasSelection(HostId document, HostId row, HostId table = 0, HostId top = 0,
                     HostId bottom = 0);
// 1 yes; 0 its row isn't selected; -1 its row is, its column isn't.
int32_t IsCellSelected(HostId document, HostId cell, HostId table = 0, HostId top = 0,
                       HostId bottom = 0);
HostId GetFirstSelectedCell(HostId document, HostId table);
HostId GetLastSelectedCell(HostId document, HostId table);
HostId GetNextSelectedCell(HostId document, HostId cell);
HostId GetPrevSelectedCell(HostId document, HostId cell);

// ---- Text items ----

// The texts of a list of items in one new heap text.
char* TextItemsToString(const HostTextItemList& items, int32_t* error = nullptr);
// Where `count` characters of that text stand in the document, from character `first` on. `object`
// holds those items that stand before the first paragraph of the list.
TextRangeValue TextRangeOfChars(const TextItemListValue& items, IdValue object, int32_t first,
                                int32_t count, int32_t* error = nullptr);
