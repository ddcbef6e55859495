#include "tests/checking_heap/call_stack.h"

#include <windows.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <sstream>
#include <utility>
#include <vector>

namespace {

struct CloseHandleOf {
    void operator()(HANDLE handle) const { CloseHandle(handle); }
};
using OwnedHandle = std::unique_ptr<void, CloseHandleOf>;

// Wine runs the machine's own programs, but it can neither wait for them nor give them a pipe. So
// the tool writes into a file, and two addresses without a function tell that it is through.
class Addr2Line {
  public:
    static constexpr char Separator[] = " 0";
    static constexpr char Nothing[] = "?? ??:0";

    explicit Addr2Line(const std::string& addresses) {
        char folder[MAX_PATH], name[MAX_PATH];
        GetTempPathA(sizeof folder, folder);
        GetTempFileNameA(folder, "a2l", 0, name);
        SECURITY_ATTRIBUTES inherited{sizeof inherited, nullptr, TRUE};
        file_.reset(CreateFileA(name, GENERIC_READ | GENERIC_WRITE,
                                FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, &inherited,
                                CREATE_ALWAYS, FILE_FLAG_DELETE_ON_CLOSE, nullptr));
        STARTUPINFOA info{sizeof info};
        info.dwFlags = STARTF_USESTDHANDLES;
        info.hStdOutput = info.hStdError = file_.get();
        PROCESS_INFORMATION process{};
        std::string command =
            "addr2line -f -C -i -p -e \"" + Program() + "\"" + addresses + Separator;
        // Not through the program's import table, where a test may keep it from starting others.
        auto* start = reinterpret_cast<decltype(&CreateProcessA)>(
            GetProcAddress(GetModuleHandleA("kernel32"), "CreateProcessA"));
        started_ = start("Z:\\usr\\bin\\x86_64-w64-mingw32-addr2line", command.data(), nullptr,
                         nullptr, TRUE, 0, nullptr, nullptr, &info, &process);
    }

    // Empty when the tool is missing or fails.
    std::string Output() const {
        const std::string end = std::string(Nothing) + "\n" + Nothing + "\n";
        for (int tries = 0; started_ && tries < 500; ++tries) {
            std::string text = Read();
            if (text.ends_with(end)) return text;
            Sleep(20);
        }
        return "";
    }

  private:
    static std::string Program() {
        char path[MAX_PATH];
        GetModuleFileNameA(nullptr, path, sizeof path);
        std::string text = path + 2;  // Wine's drive Z is the root
        std::ranges::replace(text, '\\', '/');
        return text;
    }
    std::string Read() const {
        std::string text(GetFileSize(file_.get(), nullptr), '\0');
        OVERLAPPED fromStart{};
        DWORD count = 0;
        ReadFile(file_.get(), text.data(), static_cast<DWORD>(text.size()), &count, &fromStart);
        text.resize(count);
        return text;
    }

    OwnedHandle file_;
    bool started_;
};

bool IsInside(const std::string& line, const char* part) {
    return line.find(part) != std::string::npos;
}

bool IsOfProgram(void* address) {
    MEMORY_BASIC_INFORMATION place{};
    return VirtualQuery(address, &place, sizeof place) &&
           place.AllocationBase == GetModuleHandleA(nullptr);
}

}  // namespace

CallStack CurrentCallStack() {
    CallStack stack{};
    RtlCaptureStackBackTrace(1, stack.frames.size(), stack.frames.data(), nullptr);
    return stack;
}

CallStack StackOf(CONTEXT context) {
    CallStack stack{};
    for (void*& frame : stack.frames) {
        if (!context.Rip) break;
        // The innermost function stands at its instruction, the others behind their calls.
        frame = reinterpret_cast<void*>(context.Rip + (&frame == stack.frames.data()));
        DWORD64 base;
        if (auto* function = RtlLookupFunctionEntry(context.Rip, &base, nullptr)) {
            void* data;
            DWORD64 establisher;
            RtlVirtualUnwind(UNW_FLAG_NHANDLER, base, context.Rip, function, &context, &data,
                             &establisher, nullptr);
        } else {
            context.Rip = *reinterpret_cast<DWORD64*>(context.Rsp);
            context.Rsp += sizeof(DWORD64);
        }
    }
    return stack;
}

std::vector<std::string> Describe(const std::vector<CallStack>& stacks) {
    std::vector<std::string> texts;
    std::string all;
    for (const CallStack& stack : stacks) {
        std::string& addresses = texts.emplace_back();
        for (void* frame : stack.frames) {
            if (!IsOfProgram(frame)) continue;
            char text[32];
            std::snprintf(text, sizeof text, " %p", static_cast<char*>(frame) - 1);  // in the call
            addresses += text;
        }
        all += addresses + Addr2Line::Separator;
    }
    std::istringstream lines(Addr2Line(all).Output());
    for (std::string& text : texts) {
        const std::string addresses = std::exchange(text, "");
        bool isTests = false;
        for (std::string line; std::getline(lines, line) && line != Addr2Line::Nothing;) {
            if (IsInside(line, "tests/checking_heap/") || IsInside(line, "/include/c++/")) continue;
            isTests |= !text.empty() && IsInside(line, "testing::");
            if (!isTests) text += "    " + line + "\n";
        }
        if (text.empty()) text = "   " + addresses + "\n";
    }
    return texts;
}
