// The records of structured import and export as values of scripts: an attribute, a piece of text
// and the definition of an entity are DataRecords, their lists DataLists.
#pragma once

#include "hostkit/structured_records.h"
#include "values/data_list.h"

// Null for none.
Value EntityDefToRecord(THRSTR* run, const HostEntityDef* definition);
Value AttrToRecord(THRSTR* run, const HostStructAttribute* attribute);
Value AttrListToDataList(THRSTR* run, const HostStructAttributeList* attributes);
Value TextItemToRecord(THRSTR* run, const HostStructTextItem& item);
Value TextListToDataList(THRSTR* run, const HostStructTextList* texts);

// These fill an empty list, which the caller gives back to FrameMaker whatever they answer. What is
// no record becomes an empty entry.
int32_t DataListToAttrList(THRSTR* run, const ZymDataList& list,
                           HostStructAttributeList* attributes);
int32_t DataListToTextList(THRSTR* run, const ZymDataList& list, HostStructTextList* texts);

// What a script gives for several texts, as a list of them: its elements, or the value itself as
// the only one. Null for Null.
Result TextsOf(THRSTR* run, Value value);
// A list of FrameMaker's own, of such a list; null for Null.
HostStructStrings* NewStructTexts(const Value& texts);
