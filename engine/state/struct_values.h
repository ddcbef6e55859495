// What FrameMaker's functions for structured import and export answer, as values of scripts, and
// the current documents of both.
//
// A `char*` and a path were made for the client, and go back to FrameMaker here; a `const char*`
// stays FrameMaker's. No text and no path read Null.
#pragma once

#include <memory>

#include "host/operations/struct_functions.h"
#include "values/value.h"

struct GiveBackToStruct {
    void operator()(char* text) const { StructApiFreeString(text); }
    void operator()(HostFilePath* path) const { StructApiFreeFilePath(path); }
};
template <class Block>
using StructOwned = std::unique_ptr<Block, GiveBackToStruct>;

// A record that a function answered, until the end of the block.
template <auto giveBack, class Record>
class StructRecord {
  public:
    explicit StructRecord(Record given) : record_(given) {}
    StructRecord(const StructRecord&) = delete;
    StructRecord& operator=(const StructRecord&) = delete;
    ~StructRecord() { giveBack(&record_); }
    Record* operator->() { return &record_; }
    const Record* operator->() const { return &record_; }
    Record& operator*() { return record_; }
    const Record& operator*() const { return record_; }

  private:
    Record record_;
};
template <auto giveBack, class Record>
StructRecord<giveBack, Record> GiveBackLater(Record given) {
    return StructRecord<giveBack, Record>(given);
}

inline Value ValueOfStruct(int32_t number) {
    return Value(number);
}
Value ValueOfStruct(const char* text);
Value ValueOfStruct(char* text);
Value ValueOfStruct(HostFilePath* path);
// Of a document or a book; Null for none.
inline Value ValueOfStruct(HostId document) {
    return document ? Value(IdValue{document, document}) : Value();
}

// Null for no conversion object.
template <uint32_t Type>
Value ConversionObject(uint64_t object) {
    return object ? Value::Adopt<Type>(object) : Value();
}

// ---- What is imported or exported; 0 for none ----

HostId GetSrDocObject();
HostId GetSrDocOrBookObject();
HostId GetSrFlowObject();
HostId GetSwDocObject();
HostId GetSwDocOrBookObject();
