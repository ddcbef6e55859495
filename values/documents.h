// Which document or book an object of FrameMaker belongs to.
#pragma once

#include "base/status.h"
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

// Ids count from the same start in every document, so one that is taken into another document
// names something else there. Whatever a script names together therefore joins the document that
// was named first, and an object of another one is refused. What has no document joins any.
inline int32_t JoinDocument(HostId* document, HostId joining) {
    if (!*document) *document = joining;
    return joining && joining != *document ? Status::InvalidObject : 0;
}

// What is meant where nothing is named: the document in front, else the book; 0 when none is open.
inline HostId ActiveDocumentOrBook() {
    const HostId document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return document ? document : HostGetId(0, 0, PropertyCode::ActiveBook);
}
