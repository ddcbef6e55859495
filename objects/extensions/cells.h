// Values as extension libraries see them: cells (include/zym_extension.h).
//
// The engine makes a cell for each value that it hands to a library or gets from one, and takes the
// value out again as soon as it has the cell back. A library can keep a cell in a slot of its own.
// Others that it leaves behind go when its call has returned.
//
// Libraries keep addresses too long, and free twice. So the memory of a cell is always one's: when
// the cell is gone it reads Null, and only after a while it becomes another one.
#pragma once

#include "include/zym_extension.h"
#include "values/value.h"

using extension::DPKTSTR;

// A new cell that stands in no slot.
DPKTSTR* AcquireDataPacket(Value value = {});
// The cell at an address that a library came with; null when there is none.
DPKTSTR* FindDataPacket(DPKTSTR* address);
// Null for no cell.
const Value& ValueIn(DPKTSTR* address);
// The cell's slot keeps it.
void SetCell(DPKTSTR* cell, Value value);
// A cell for each element of a DataList, since one may be long: only for a library that asks.
void ShowElements(DPKTSTR* cell);
// 4: no cell; 3: a slot's, which stays; 2: gone, at the latest with its last `PassedCell`.
int32_t ReleaseDataPacket(DPKTSTR* address);

// A call into a library. When it ends, the loose cells go that were made meanwhile.
class CellScope {
  public:
    CellScope();
    ~CellScope();
    CellScope(const CellScope&) = delete;
    CellScope& operator=(const CellScope&) = delete;

  private:
    const uint64_t first_;
};

// A cell that a library gets for the time of a call. The library may put it into one of its slots.
class PassedCell {
  public:
    explicit PassedCell(Value value);
    ~PassedCell();
    PassedCell(const PassedCell&) = delete;
    PassedCell& operator=(const PassedCell&) = delete;
    DPKTSTR* Get() const { return cell_; }

  private:
    DPKTSTR* const cell_;
};
