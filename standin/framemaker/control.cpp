#include "standin/framemaker/control.h"

#include <cstdlib>
#include <sstream>

#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

namespace framemaker {

namespace {

struct Words {
    std::string first;
    std::string rest;
};

Words SplitFirst(const std::string& text) {
    size_t end = text.find(' ');
    if (end == std::string::npos) return {text, ""};
    return {text.substr(0, end), text.substr(end + 1)};
}

int32_t Number(const std::string& text) {
    return static_cast<int32_t>(std::strtol(text.c_str(), nullptr, 10));
}

int32_t QueueAnswer(const std::string& arguments) {
    auto [kind, value] = SplitFirst(arguments);
    auto dialog = DialogByName(kind);
    if (!dialog || !WhatCanBeAnswered(*dialog, value).empty())
        return Fail(HostErrors::BadParameter);
    TheSession().answers.Queue(*dialog, value);
    return 0;
}

int32_t WishResult(const std::string& arguments) {
    auto [call, code] = SplitFirst(arguments);
    TheSession().journal.WishResult(call, Number(code));
    return 0;
}

int32_t WishStatus(const std::string& arguments) {
    auto [call, rest] = SplitFirst(arguments);
    std::istringstream numbers(rest);
    std::vector<int32_t> codes;
    for (int32_t code; numbers >> code;) codes.push_back(code);
    TheSession().journal.WishStatus(call, codes);
    return 0;
}

int32_t CountCalls(const std::string& call) {
    return static_cast<int32_t>(TheSession().journal.Count(call));
}

int32_t ShowCalls(const std::string& call) {
    std::string text;
    for (const std::string& line : TheSession().journal.Lines(call)) text += line + '\n';
    PrintOnConsole(text);
    return 0;
}

int32_t Clear(const std::string&) {
    TheSession().journal.Clear();
    TheSession().answers.Clear();
    return 0;
}

int32_t Cancel(const std::string&) {
    TheSession().cancelPending = true;
    return 0;
}

int32_t Choose(const std::string& number) {
    ChooseCommand(Number(number));
    return 0;
}

int32_t Notify(const std::string& arguments) {
    auto [code, text] = SplitFirst(arguments);
    return NotifyClient(Number(code), 0, text).value_or(0);
}

int32_t SendMessage(const std::string& text) {
    Session& session = TheSession();
    if (!session.client.message) return 0;
    return CallBack([&] { session.client.message(text.c_str(), 0, 0); }).value_or(0);
}

struct Command {
    const char* word;
    int32_t (*run)(const std::string& arguments);
};

constexpr Command commands[] = {
    {"answer", QueueAnswer},  // KIND VALUE: the next dialog of that kind
    {"result", WishResult},   // NAME CODE: the next call of that name does nothing and answers CODE
    {"status", WishStatus},   // NAME CODES: the status codes of its next return list
    {"count", CountCalls},    // NAME
    {"show", ShowCalls},      // NAME: the journal's lines, on the console
    {"clear", Clear},         // the journal and the answers
    {"cancel", Cancel},       // as if the user had asked to stop
    {"command", Choose},      // NUMBER
    {"notify", Notify},       // CODE TEXT: the answer is the reply
    {"message", SendMessage},  // TEXT
};

}  // namespace

int32_t Control(const std::string& message) {
    auto [word, arguments] = SplitFirst(message);
    for (const Command& command : commands)
        if (word == command.word) return command.run(arguments);
    return Fail(HostErrors::BadParameter);
}

void ChooseCommand(int32_t number) {
    Session& session = TheSession();
    if (!session.client.command) return;
    CallBack([&] { session.client.command(number); });
    if (!session.callbackDepth) ReturnToUser();  // else a command around it goes on
}

}  // namespace framemaker
