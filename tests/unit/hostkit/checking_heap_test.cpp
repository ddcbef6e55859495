// The heap that all tests rely on must itself notice what it is there for.
#include "tests/checking_heap/checking_heap.h"

#include <gtest/gtest.h>

#include <cstring>
#include <new>

#include "hostkit/memory.h"

namespace {

volatile char sink;

char* Text(size_t size = 13) {
    auto* text = static_cast<char*>(HostAllocate(size));
    std::memset(text, 'x', size);
    return text;
}
char* FreedText() {
    char* text = Text();
    HostFree(text);
    return text;
}

TEST(CheckingHeapDeathTest, StopsTheProgramAtEachMisuse) {
    const struct {
        const char* message;
        void (*misuse)();
    } cases[] = {
        {"13 bytes is used past its end", [] { sink = Text()[13]; }},
        {"written in front of its beginning",
         [] {
             char* text = Text();
             text[-1] = 0;
             HostFree(text);
         }},
        {"used after it was freed", [] { sink = FreedText()[5]; }},
        {"freed twice", [] { HostFree(FreedText()); }},
        {"is no block", [] { HostFree(Text() + 1); }},
        {"freed by HostFree, but made by new", [] { HostFree(new int); }},
        {"deleted, but made by HostAllocate", [] { ::operator delete(Text()); }},
    };
    for (const auto& c : cases) EXPECT_EXIT(c.misuse(), testing::ExitedWithCode(3), c.message);
}

TEST(CheckingHeap, ListsWhatWasNotFreed) {
    const HeapMark mark;
    char* text = Text();
    HostFree(Text());
    EXPECT_EQ(mark.CountLive(), 1u);
    EXPECT_TRUE(mark.ListLive().starts_with("1 blocks, 13 bytes"));
    HostFree(text);
    EXPECT_FALSE(mark.HasGrown());
}

TEST(CheckingHeap, LetsOneAllocationFail) {
    const FailingAllocation failing(1);
    HostOwned<void> first(HostAllocate(1));
    EXPECT_FALSE(failing.HasFailed());
    EXPECT_THROW(::operator delete(::operator new(1)), std::bad_alloc);
    EXPECT_TRUE(failing.HasFailed());
    EXPECT_TRUE(HostOwned<void>(HostAllocate(1)));
}

}  // namespace
