// The client at a conversion: it receives the table of functions, and hands out one of its own,
// through which it hears of events.
#pragma once

#include <cstddef>
#include <string>

#include "standin/framemaker/structured/conversion.h"

namespace framemaker {

class StructClient {
  public:
    // Exchanges the tables. A client that doesn't take part leaves everything to the host.
    StructClient();
    // Nobody hears of the conversion.
    explicit StructClient(std::nullptr_t) {}

    // The client's answer: 0, or a code of StructApiError.
    int32_t Tell(Conversion& conversion, const HostReadEvent& event, ConversionObject& object);
    int32_t Tell(Conversion& conversion, const HostWriteEvent& event, ConversionObject& object);

    // The file for an external entity, which the client may replace.
    std::string FindFile(const Conversion& conversion, const SourceEntity& entity,
                         const std::string& file) const;

  private:
    struct Callbacks {
        int32_t version;
        int32_t count;
        int32_t (*readEvent)(const char* script, uint64_t event, uint64_t object);
        int32_t (*writeEvent)(const char* script, uint64_t event, uint64_t object);
        char* (*findEntity)(const char* script, const char* entity, int32_t isGeneral,
                            const char* file);
        void (*free)(void* text);
    };

    template <class Event>
    int32_t Tell(Conversion& conversion, const Event& event, ConversionObject& object,
                 int32_t (*Callbacks::*callback)(const char*, uint64_t, uint64_t));

    const Callbacks* callbacks_ = nullptr;
};

// The functions by their slots, for the client's messages.
const void* StructFunctionTable();

}  // namespace framemaker
