// The collector frees script objects that nobody refers to.
//
// What a collection costs follows what was made and dropped since the last one, not what the script
// keeps:
// - Every value that refers to an object counts as a reference. An object without references is a
//   candidate, and so is each new one; only candidates are looked at.
// - What remains are rings, objects that keep each other. One can only have come off when an object
//   lost a reference and kept others. Those losses are counted, and once they outweigh the effort
//   of the last full look, there is another. At the end of a run there always is.
//
// The full look needs no list of roots. It takes from each object's references those that come from
// other objects; whoever has some left is referred to from outside, by a variable, a value at work
// or C++ code, and keeps everything that it reaches. So an owner that the collector knows nothing
// of keeps its objects, too.
//
// Freeing an object can run scripts. A collection that is asked for meanwhile waits until the one
// at hand is over, and an object whose operation is running is left for later.
#pragma once

#include "base/lists.h"
#include "values/value.h"

class ZymObjectInterface;

void CollectGarbage();
// Did an object come, or lose a reference, since the last collection?
inline bool isGarbageLikely = false;
// Looks for rings, too. For the end of a run.
void CollectAllGarbage();

int32_t AddToLiveObjectList(ZymObjectInterface* object);
int32_t RemoveFromLiveObjectList(ZymObjectInterface* object);
int32_t CountLiveObjects();
// Lists the live objects on the console; answers how many no value refers to.
int32_t DumpLiveObjects();

// ---- For the base class of objects and for values ----

// The object lost one reference.
void NoteLostReference(ZymObjectInterface* object);
// The next collection looks at the object.
void NoteDeletedObject(ZymObjectInterface* object);
// A reference to an object was met, and a block whose parts can hold some.
void MarkObjectLink(const LinkRecord* link);
// Whoever marks many values in a row says how many: they are part of what the look costs.
void CountMarkedValues(size_t count);
void MarkBlock(ContentBlock* block, void (*markParts)(const SharedBlock* block));
