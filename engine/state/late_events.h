// Some statements work on places in a text with several calls. The first one may tell event scripts
// that the document has its first change, and what they write then moves the places. So they are
// told when the last call is done.
#pragma once

#include <cstdint>

class LateEvents {
  public:
    LateEvents();
    LateEvents(const LateEvents&) = delete;
    LateEvents& operator=(const LateEvents&) = delete;
    ~LateEvents();

    // What HostNotify got. True when it gets that again later.
    static bool Keep(int32_t code, uint32_t document, const char* text, int32_t parameter);
};
