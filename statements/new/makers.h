// What makes FrameMaker's things for the New statement: the makers of statements/new/rows.cpp.
#pragma once

#include "engine/run/executor.h"
#include "hostkit/calls.h"

// Everything that stands in a document or a book, and books themselves. The kind is the type of
// object; ObjectType::Row and ObjectType::Cell add rows and columns.
int32_t NewHostObject(THRSTR* run, ZymCommand* command, int32_t type);
int32_t NewXmlDocument(THRSTR* run, ZymCommand* command, int32_t kind);
int32_t NewTextCommand(THRSTR* run, ZymCommand* command, int32_t kind);
// Menus, commands and separators.
int32_t NewMenuObject(THRSTR* run, ZymCommand* command, int32_t type);

// The flow that a new paragraph goes to when the script names no place: the main one, else the
// first that is shown on a body page; 0 when there is none.
HostId DefaultPgfFlow(HostId document);
// The type of page that a frame stands on or, where its frames end without one, the type of the
// outermost.
HostObjectType FramePageKind(HostId document, HostId frame);
