/*
 * Writes to standard error what went wrong and where, then ends the process with code 3. Each way
 * of stopping first notes its thread, so that IsReporting holds while the stacks are described,
 * and finishes in EndProgram. An access violation comes to OnFault first, which lets the heap
 * explain it; if the address isn't one of the heap's, the search goes on and may end in OnCrash.
 */
#include "tests/checking_heap/reports.h"

#include <windows.h>

#include <cstdio>
#include <exception>
#include <string>

#include "tests/checking_heap/checking_heap.h"

namespace {

DWORD reportingThread = 0;
// A fixed buffer, so that printing the note at the end needs no memory from the heap.
char note[300] = "";

void Print(const char* heading, const CallStack& stack) {
    std::fprintf(stderr, "%s\n%s", heading, Describe({stack})[0].c_str());
}

[[noreturn]] void EndProgram() {
    if (*note) std::fprintf(stderr, "%s\n", note);
    if (const CallStack* failed = TheHeap().failures.last)
        Print("The last allocation that failed:", *failed);
    std::fflush(stdout);
    std::fflush(stderr);
    // Runs no destructors and no exit handlers, and flushes nothing, hence the two flushes before
    // it.
    TerminateProcess(GetCurrentProcess(), 3);
    __builtin_unreachable();
}

[[noreturn]] void StopCrashed(DWORD code, const CallStack& stack) {
    reportingThread = GetCurrentThreadId();
    std::fprintf(stderr, "The program crashed with code %lX.\n", code);
    Print("  There:", stack);
    EndProgram();
}

LONG WINAPI OnCrash(EXCEPTION_POINTERS* fault) {
    StopCrashed(fault->ExceptionRecord->ExceptionCode, StackOf(*fault->ContextRecord));
}

LONG CALLBACK OnFault(EXCEPTION_POINTERS* fault) {
    const EXCEPTION_RECORD& record = *fault->ExceptionRecord;
    // The second parameter of an access violation is the address that was touched; the first tells
    // reading from writing.
    if (record.ExceptionCode == EXCEPTION_ACCESS_VIOLATION && record.NumberParameters > 1)
        TheHeap().ExplainFault(reinterpret_cast<char*>(record.ExceptionInformation[1]),
                               StackOf(*fault->ContextRecord));
    return EXCEPTION_CONTINUE_SEARCH;
}

}  // namespace

void StopAtBlock(const char* what, const Block* block, const CallStack* stack) {
    reportingThread = GetCurrentThreadId();
    if (block)
        std::fprintf(stderr, "A block of %zu bytes is %s.\n", block->size, what);
    else
        std::fprintf(stderr, "Memory is %s.\n", what);
    Print("  Now:", stack ? *stack : CurrentCallStack());
    if (block)
        Print(block->maker == Maker::New ? "  Made by new:" : "  Made by HostAllocate:",
              *block->made);
    if (block && block->freed) Print("  Freed:", *block->freed);
    EndProgram();
}

void StopHangingThread(void* thread) {
    reportingThread = GetCurrentThreadId();
    // The thread has to stand still before its registers are read. It is never resumed, as the
    // process ends here.
    SuspendThread(thread);
    CONTEXT context{};
    // Tells GetThreadContext which registers to fill in, so it is set before the call.
    context.ContextFlags = CONTEXT_FULL;
    GetThreadContext(thread, &context);
    DWORD code = STILL_ACTIVE;
    GetExitCodeThread(thread, &code);
    // Wine ends a thread whose stack is used up, without a word.
    std::fprintf(stderr, "The program hangs%s.\n",
                 code == STILL_ACTIVE ? "" : ": its main thread ended, as after a stack overflow");
    Print("  There:", StackOf(context));
    EndProgram();
}

void SetHeapNote(const std::string& text) {
    // Cuts the text after 299 characters; "%s" keeps percent signs in it as they are.
    std::snprintf(note, sizeof note, "%s", text.c_str());
}

void ReportCrashes() {
    SetUnhandledExceptionFilter(OnCrash);
    std::set_terminate([] { StopCrashed(0, CurrentCallStack()); });
}

void ReportFaults() {
    // The 1 puts the handler in front of those already there, and ahead of handlers on the stack.
    AddVectoredExceptionHandler(1, OnFault);
}

bool IsReporting() {
    return reportingThread && reportingThread == GetCurrentThreadId();
}
