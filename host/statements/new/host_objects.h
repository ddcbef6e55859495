// New for what stands in FrameMaker's documents and books: paragraphs, tables, markers, frames,
// formats, pages, elements, and books themselves.
#pragma once

#include "host/statements/statements.h"
#include "hostkit/calls.h"

// `type` is the type of object; ObjectType::Row and ObjectType::Cell add rows and columns.
int32_t NewHostObject(THRSTR* run, ZymCommand* command, int32_t type);

// The flow that a new paragraph goes to when the script names no place: the main one, else the
// first that is shown on a body page; 0 when there is none.
HostId DefaultPgfFlow(HostId document);
// The type of page that a frame stands on or, where its frames end without one, the type of the
// outermost.
HostObjectType FramePageKind(HostId document, HostId frame);
