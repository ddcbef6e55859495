// Ids: the type of an object in the top byte, below it a number. The session counts its documents,
// books, menus, commands and separators; each document counts its own objects from the same start,
// so that equal ids in two documents occur. A number is never used again.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "hostkit/calls.h"

namespace framemaker {

inline constexpr HostId highestNumber = 0xFFFFFF;

constexpr HostId NumberOf(HostId id) {
    return id & highestNumber;
}

class IdCounter {
  public:
    HostId Next(HostObjectType type);
    // The highest one that was given or passed; 0 for none.
    HostId Last(HostObjectType type) const;
    // A document that is read from its file keeps its ids.
    void Pass(HostId id);

  private:
    std::array<uint32_t, 256> last_{};
};

// "Pgf"; the number of a type that the host doesn't know, which clients can name all the same.
std::string TypeText(HostObjectType type);
// "Pgf 3", as the journal writes it; "0" for none.
std::string IdText(HostId id);

}  // namespace framemaker
