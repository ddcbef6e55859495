// Which document or book an object of FrameMaker belongs to.
#pragma once

#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "values/value.h"

inline bool IsDocumentOrBook(HostId object) {
    const HostObjectType type = HostTypeOf(object);
    return type == ObjectType::Doc || type == ObjectType::Book;
}

// A document or a book is its own document.
inline HostId DocumentOf(IdValue id) {
    return IsDocumentOrBook(id.object) ? id.object : id.document;
}

// What is meant where nothing is named: the document in front, else the book; 0 when none is open.
inline HostId ActiveDocumentOrBook() {
    const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return document ? document : HostGetId(0, 0, PropertyCode::ActiveBook);
}
