#include "engine/client/messages.h"

#include <charconv>
#include <string>

#include "base/platform.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/utilities.h"
#include "engine/client/events.h"
#include "engine/client/script_requests.h"
#include "engine/client/struct_events.h"
#include "engine/state/run_state.h"
#include "host/operations/struct_functions.h"
#include "hostkit/calls.h"
#include "hostkit/record_copies.h"

namespace {

struct Message {
    explicit Message(const char* text) {
        const std::string_view all = TrimBlanks(View(text), true, false);
        const size_t end = all.find(' ');
        word = all.substr(0, end);
        if (end != std::string_view::npos) rest = TrimBlanks(all.substr(end), true, false);
    }
    bool IsCommand() const { return EqualNoCase(word, "CMD"); }

    std::string word;
    std::string rest;
};

// Every word behind the path or text becomes a parameter.
ParameterSpace TakeArguments(const HostStringList& words) {
    return NumberArguments({words.items + 2, words.items + words.count});
}

int32_t RunMessageFile(const HostStringList& words) {
    return RunScriptFile(FromHostCharset(words.items[1]).c_str(),
                         {.runName = "MsgFileScript",
                          .runMode = RunMode::Ordinary,
                          .parameters = TakeArguments(words)});
}

int32_t RunMessageText(const HostStringList& words) {
    if (View(words.items[1]).empty()) return 0;
    return RunScriptMemory(words.items[1], {.runName = "MsgMemScript",
                                            .runMode = RunMode::Ordinary,
                                            .parameters = TakeArguments(words)});
}

// Addresses and handles of structured import and export; 0 for what is no decimal number.
uint64_t Number(const char* word) {
    const std::string_view digits = View(word);
    const char* end = digits.data() + digits.size();
    uint64_t number = 0;
    return std::from_chars(digits.data(), end, number).ptr == end ? number : 0;
}

int32_t TakeStructFunctions(const HostStringList& words) {
    const uint64_t address = Number(words.items[1]);
    if (CanReadMemory(address, (HighestStructSlot + 1) * sizeof(StructFunction)))
        SetStructFuncs(reinterpret_cast<const void*>(address));
    return 0;
}

int32_t HandOutStructCallbacks(const HostStringList&) {
    HostSetReply(GetStructCallbackTable());
    return 0;
}

int32_t RunReadEvent(const HostStringList& words) {
    const uint64_t event = Number(words.items[2]);
    if (!CanReadMemory(event, sizeof(HostReadEvent))) return 0;
    return StructReadEvent(words.items[1], event, Number(words.items[3]));
}
int32_t RunWriteEvent(const HostStringList& words) {
    return StructWriteEvent(words.items[1], Number(words.items[2]), Number(words.items[3]));
}
// Whoever wants the file that the script names uses the table.
int32_t RunEntityHandler(const HostStringList& words) {
    StructEntityHandler(words.items[1], words.items[2], words.items[3], words.items[4]);
    return 0;
}

struct Command {
    const char* word;
    uint32_t wordCount;  // with its arguments
    int32_t (*run)(const HostStringList& words);
    bool isForMessages;  // also outside of client calls
};
constexpr Command Commands[] = {
    {"RunFileScript", 2, RunMessageFile, true},
    {"RunScriptText", 2, RunMessageText, true},
    {"ReadStructMsg", 4, RunReadEvent, false},
    {"WriteStructMsg", 4, RunWriteEvent, false},
    {"StructFuncs", 2, TakeStructFunctions, false},
    {"EntityHandler", 5, RunEntityHandler, false},
    {"GetStructCBFuncs", 1, HandOutStructCallbacks, false},
};

int32_t RunCommand(const std::string& text, bool isMessage) {
    OwnedRecord<HostStringList> list;
    list.record = SplitCommandLine(text.c_str());
    const HostStringList& words = list.record;
    for (const Command& command : Commands)
        if (words.count >= command.wordCount && StrEqualNoCase(words.items[0], command.word) &&
            (command.isForMessages || !isMessage))
            return command.run(words);
    return 0;
}

}  // namespace

void HandleMessage(const char* text, uint32_t document, uint32_t object) {
    const Message message(text);
    if (message.word.empty()) return;
    if (message.IsCommand())
        RunCommand(message.rest, true);
    else
        RunMessageEvent(FromHostCharset(message.word).c_str(), document, object,
                        message.rest.c_str());
}

int32_t HandleClientCallMessage(uint32_t document, const char* text, int32_t parameter) {
    if (!text) return 0;
    const Message message(text);
    if (message.word.empty()) return Status::ItemNotFound;
    if (message.IsCommand()) return RunCommand(message.rest, false);
    return RunClientCallEvent(FromHostCharset(message.word).c_str(), document, message.rest.c_str(),
                              parameter);
}
