// The host's dialogs, as far as the client sees them; answers.h tells who answers.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/metrics.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/object.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

constexpr int32_t confirmed = 0;

int32_t Cancelled() {
    Fail(HostErrors::Canceled);
    return 1;
}

int32_t Number(const std::string& text) {
    return static_cast<int32_t>(std::strtol(text.c_str(), nullptr, 10));
}

// "2.5", "12 pt", "1in", or "85.04pts" as the client writes metrics: in the default unit unless the
// text names one.
HostMetric Length(const std::string& text, HostMetric defaultUnit) {
    struct Unit {
        const char* name;
        double points;
    };
    static constexpr Unit units[] = {{"pt", 1},         {"pts", 1},        {"in", 72}, {"\"", 72},
                                     {"cm", 72 / 2.54}, {"mm", 72 / 25.4}, {"pc", 12}, {"pica", 12},
                                     {"dd", 1.07},      {"cc", 12.84}};
    char* rest = nullptr;
    double value = std::strtod(text.c_str(), &rest);
    while (*rest == ' ') ++rest;
    double unit = defaultUnit;
    for (const Unit& known : units)
        if (!std::strcmp(rest, known.name)) unit = known.points * HostOnePoint;
    return static_cast<HostMetric>(std::llround(value * unit));
}

std::string Text(const char* text) {
    return text ? text : "";
}

// What was typed, or the default text; nothing when the prompt was cancelled.
std::optional<std::string> TypedText(const char* prompt, const char* defaultText) {
    auto answer =
        Ask({.dialog = Dialog::Prompt, .text = Text(prompt), .initial = Text(defaultText)});
    if (!answer) return Text(defaultText);
    if (answer->cancelled) return std::nullopt;
    return answer->text;
}

// Styles: 0 OK and Cancel, 1 Cancel and OK, 2 a note, 3 a warning, 4 Yes and No, 5 No and Yes, 6
// Yes, No and Cancel, 7 "don't show again" and OK.
int32_t Alert(const char* text, int32_t style) {
    constexpr int32_t yesNoCancel = 6;
    auto answer = Ask({.dialog = Dialog::Alert, .text = Text(text), .style = style});
    if (!answer) return 0;
    if (answer->cancelled) return style == yesNoCancel ? 2 : 1;
    if (EqualNoCase(answer->text, "no")) return 1;
    return Number(answer->text);
}

int32_t PromptInt(int32_t* value, const char* prompt, const char* defaultText) {
    auto text = TypedText(prompt, defaultText);
    if (!text) return Cancelled();
    *value = Number(*text);
    return confirmed;
}

int32_t PromptMetric(HostMetric* value, const char* prompt, const char* defaultText,
                     HostMetric defaultUnit) {
    auto text = TypedText(prompt, defaultText);
    if (!text) return Cancelled();
    *value = Length(*text, defaultUnit);
    return confirmed;
}

int32_t PromptString(char** value, const char* prompt, const char* defaultText) {
    auto text = TypedText(prompt, defaultText);
    if (!text) return Cancelled();
    *value = StrDup(*text);
    return confirmed;
}

std::optional<Answer> AskForItem(const char* title, const HostStringList& items, int32_t initial) {
    Question question{
        .dialog = Dialog::List, .text = Text(title), .initial = std::to_string(initial)};
    for (uint32_t i = 0; i < items.count; ++i) question.items.push_back(Text(items.items[i]));
    return Ask(question);
}

int32_t ScrollBox(int32_t* index, const char* title, const HostStringList& items,
                  int32_t initialIndex) {
    auto answer = AskForItem(title, items, initialIndex);
    if (answer && answer->cancelled) return Cancelled();
    *index = answer ? Number(answer->text) : std::max(initialIndex, 0);
    return confirmed;
}

int32_t QuickKeys(HostId document, const char* prompt, const HostStringList& texts) {
    if (!FindContents(document)) return -1;
    auto answer = AskForItem(prompt, texts, 0);
    if (!answer) return 0;
    if (!answer->cancelled) return Number(answer->text);
    Fail(HostErrors::Canceled);
    return -1;
}

int32_t ChooseFile(char** path, const char* title, const char* directory, const char* defaultName,
                   int32_t mode, const char*, const char*) {
    auto answer = Ask({.dialog = Dialog::File,
                       .text = Text(title),
                       .initial = Text(defaultName),
                       .style = mode,
                       .folder = Text(directory)});
    if (!answer || answer->cancelled) return Cancelled();
    *path = StrDup(answer->text);
    return confirmed;
}

}  // namespace

void ServeDialogs(HostCallTable& calls) {
    calls.Alert = Alert;
    calls.PromptInt = PromptInt;
    calls.PromptMetric = PromptMetric;
    calls.PromptString = PromptString;
    calls.ScrollBox = ScrollBox;
    calls.QuickKeys = QuickKeys;
    calls.ChooseFile = ChooseFile;
}

}  // namespace framemaker
