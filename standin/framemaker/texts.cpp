#include "standin/framemaker/texts.h"

#include "hostkit/memory.h"

namespace framemaker {

char* NewText(std::string_view text) {
    char* copy = static_cast<char*>(HostAllocate(text.size() + 1));
    if (!copy) return nullptr;
    text.copy(copy, text.size());
    copy[text.size()] = 0;
    return copy;
}

}  // namespace framemaker
