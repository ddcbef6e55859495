// Who called: a list of return addresses, and its text with functions and lines.
#pragma once

#include <array>
#include <string>
#include <vector>

struct CallStack {
    std::array<void*, 20> frames;  // the innermost first; unused ones are null

    bool operator==(const CallStack&) const = default;
};

CallStack CurrentCallStack();
// Of a thread that was stopped there.
struct _CONTEXT;
CallStack StackOf(_CONTEXT context);
// One line a function, from the one that called the allocator to the test's own. Where the
// program's debug information can't be read, the lines hold addresses that addr2line resolves.
std::vector<std::string> Describe(const std::vector<CallStack>& stacks);
