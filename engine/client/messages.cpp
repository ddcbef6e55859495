#include "engine/client/messages.h"

#include <string>

#include "core/status.h"
#include "core/strings.h"
#include "core/utilities.h"
#include "engine/client/engine_state.h"
#include "engine/client/events.h"
#include "engine/run/run_state.h"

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
    return RunScriptFile(words.items[1], {.runName = "MsgFileScript",
                                          .runMode = RunMode::Ordinary,
                                          .parameters = TakeArguments(words)});
}

int32_t RunMessageText(const HostStringList& words) {
    if (View(words.items[1]).empty()) return 0;
    return RunScriptMemory(words.items[1], {.runName = "MsgMemScript",
                                            .runMode = RunMode::Ordinary,
                                            .parameters = TakeArguments(words)});
}

int32_t RunCommand(const std::string& text) {
    constexpr struct {
        const char* word;
        int32_t (*run)(const HostStringList& words);
    } Commands[] = {{"RunFileScript", RunMessageFile}, {"RunScriptText", RunMessageText}};
    HostStringList words = SplitCommandLine(text.c_str());
    int32_t status = 0;
    for (const auto& command : Commands)
        if (words.count >= 2 && StrEqualNoCase(words.items[0], command.word))
            status = command.run(words);
    FreeHostStringList(&words);
    return status;
}

}  // namespace

void HandleMessage(const char* text, uint32_t document, uint32_t object) {
    const Message message(text);
    if (message.word.empty()) return;
    if (message.IsCommand())
        RunCommand(message.rest);
    else
        RunMessageEvent(message.word.c_str(), document, object, message.rest.c_str());
}

int32_t HandleClientCallMessage(uint32_t document, const char* text, int32_t parameter) {
    if (!text) return 0;
    const Message message(text);
    if (message.word.empty()) return Status::ItemNotFound;
    if (message.IsCommand()) return RunCommand(message.rest);
    return RunClientCallEvent(message.word.c_str(), document, message.rest.c_str(), parameter);
}
