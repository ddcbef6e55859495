#include "standin/framemaker/answers.h"

#include "standin/framemaker/session.h"

namespace framemaker {

std::optional<Dialog> DialogByName(const std::string& name) {
    static const std::map<std::string, Dialog> names = {{"alert", Dialog::Alert},
                                                        {"prompt", Dialog::Prompt},
                                                        {"list", Dialog::List},
                                                        {"file", Dialog::File},
                                                        {"close", Dialog::Close}};
    auto found = names.find(name);
    if (found == names.end()) return std::nullopt;
    return found->second;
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
    bool cancelled = text == "cancel";
    return Answer{std::move(text), cancelled};
}

}  // namespace framemaker
