#include "standin/framemaker/answers.h"

#include <algorithm>

#include "base/strings.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

struct Kind {
    const char* name;
    Dialog dialog;
    bool takesNumber;
    std::vector<std::string> words;  // none: it takes any text
};

const std::vector<Kind>& Kinds() {
    static const std::vector<Kind> kinds = {
        {"alert", Dialog::Alert, true, {"ok", "yes", "no", "cancel"}},
        {"prompt", Dialog::Prompt, true, {}},
        {"list", Dialog::List, true, {"cancel"}},
        {"file", Dialog::File, true, {}},
        {"close", Dialog::Close, false, {"yes", "no", "cancel"}},
        {"form", Dialog::Form, false, {}}};
    return kinds;
}

bool IsNumber(const std::string& text) {
    return !text.empty() && text.find_first_not_of("0123456789") == text.npos;
}

}  // namespace

std::optional<Dialog> DialogByName(const std::string& name) {
    for (const Kind& kind : Kinds())
        if (EqualNoCase(kind.name, name)) return kind.dialog;
    return std::nullopt;
}

std::string DialogNames() {
    std::string names;
    for (const Kind& kind : Kinds()) names += (names.empty() ? "" : ", ") + std::string(kind.name);
    return names;
}

std::string WhatCanBeAnswered(Dialog dialog, const std::string& answer) {
    const Kind& kind = *std::ranges::find(Kinds(), dialog, &Kind::dialog);
    if (kind.words.empty() || (kind.takesNumber && IsNumber(answer))) return {};
    std::string known = kind.takesNumber ? "a number" : "";
    for (const std::string& word : kind.words) {
        if (EqualNoCase(word, answer)) return {};
        known += (known.empty() ? "" : ", ") + word;
    }
    return known;
}

std::optional<Answer> Ask(const Question& question) {
    Session& session = TheSession();
    auto answer = session.answers.Take(question.dialog);
    if (!answer && session.person) answer = session.person(question);
    return answer;
}

void Answers::Queue(Dialog dialog, std::string text) {
    queues_[dialog].push_back(std::move(text));
}

std::optional<Answer> Answers::Take(Dialog dialog) {
    auto& queue = queues_[dialog];
    if (queue.empty()) return std::nullopt;
    std::string text = std::move(queue.front());
    queue.pop_front();
    bool cancelled = EqualNoCase(text, "cancel");
    return Answer{std::move(text), cancelled};
}

}  // namespace framemaker
