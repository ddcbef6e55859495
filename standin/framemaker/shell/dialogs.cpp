// The host's dialogs, as far as the client sees them; answers.h tells who answers.
#include <algorithm>
#include <cmath>
#include <cstdio>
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

// Fail's own answer is dropped: the caller returns 1 for the cancel, and the reason stands in the
// error word.
int32_t Cancelled() {
    Fail(HostErrors::Canceled);
    return 1;
}

int32_t Number(const std::string& text) {
    // Text that doesn't start with a number gives 0, so "yes" reads as 0.
    return static_cast<int32_t>(std::strtol(text.c_str(), nullptr, 10));
}

// What a person types as a whole number, which may go on: "3 columns".
std::optional<int32_t> TypedNumber(const std::string& text) {
    char* rest = nullptr;
    const int32_t number = std::strtol(text.c_str(), &rest, 10);
    // strtol leaves rest at the start when it found no digits. So "3 columns" gives 3, while
    // "columns" and "" give nothing, which Number would turn into 0.
    return rest != text.c_str() ? std::optional(number) : std::nullopt;
}

// "2.5", "2,5 cm", "1in", or "85.04pts" as the client writes metrics: in the default unit unless
// the text names one.
std::optional<HostMetric> TypedLength(std::string text, HostMetric defaultUnit) {
    struct Unit {
        const char* name;
        double points;
    };
    static constexpr Unit units[] = {{"pt", 1},         {"pts", 1},        {"in", 72}, {"\"", 72},
                                     {"cm", 72 / 2.54}, {"mm", 72 / 25.4}, {"pc", 12}, {"pica", 12},
                                     {"dd", 1.07},      {"cc", 12.84}};
    // Both "2,5" and "2.5" are read, but not a comma for thousands: "1,000.5" becomes "1.000.5",
    // and the ".5" left over is no unit.
    std::ranges::replace(text, ',', '.');
    char* rest = nullptr;
    const double value = std::strtod(text.c_str(), &rest);
    if (rest == text.c_str()) return std::nullopt;
    std::string name = rest + std::strspn(rest, " ");
    name.erase(name.find_last_not_of(' ') + 1);
    const Unit* known =
        std::ranges::find_if(units, [&](const Unit& unit) { return EqualNoCase(unit.name, name); });
    if (!name.empty() && known == std::end(units)) return std::nullopt;
    // The default unit is already a metric, while the table counts in points: "1in" is 72 times
    // HostOnePoint, and "2" is twice the default unit.
    const double length = value * (name.empty() ? defaultUnit : known->points * HostOnePoint);
    // Written as a negation so that NaN, which strtod can read from text, is refused along with
    // lengths too great for the type.
    if (!(std::abs(length) < INT32_MAX)) return std::nullopt;
    return static_cast<HostMetric>(std::llround(length));
}

std::string Text(const char* text) {
    return text ? text : "";
}

// What was typed, or the default text; nothing when the prompt was cancelled.
std::optional<std::string> TypedText(const char* prompt, const char* defaultText) {
    auto answer =
        Ask({.dialog = Dialog::Prompt, .text = Text(prompt), .initial = Text(defaultText)});
    // When nobody answers, the default text counts as if it had been typed.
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
    // Cancel is the third button of style 6, hence 2; in the other styles it gives 1, the same as
    // "no".
    if (answer->cancelled) return style == yesNoCancel ? 2 : 1;
    if (EqualNoCase(answer->text, "no")) return 1;
    return Number(answer->text);
}

// Asks until `read` understands the answer. Without one the default text counts, whatever it says.
// Nothing is 0.
template <class Read>
int32_t PromptFor(int32_t* value, const char* prompt, const char* defaultText, Read read) {
    Question question{.dialog = Dialog::Prompt, .text = Text(prompt), .initial = Text(defaultText)};
    bool isRefused = false;
    while (auto answer = Ask(question)) {
        if (answer->cancelled) return Cancelled();
        const std::optional<int32_t> typed = read(answer->text);
        *value = typed.value_or(0);
        // An empty answer is accepted as 0; only other text that can't be read is asked for again.
        if (typed || answer->text.empty()) return confirmed;
        isRefused = true;
        // After "abc" the next prompt names it as the trouble and offers "abc" as its initial
        // text.
        question.text = "'" + answer->text + "' is no number.\n" + Text(prompt);
        question.initial = answer->text;
    }
    // Reached when Ask has no answer to give. After a refusal the default no longer counts, and
    // the call ends as a cancel. Without one, question.initial still holds the default text, and
    // if that can't be read the value is 0.
    if (isRefused) {
        std::fprintf(stderr, "framemaker: '%s' was cancelled, since '%s' is no number\n",
                     Text(prompt).c_str(), question.initial.c_str());
        return Cancelled();
    }
    *value = read(question.initial).value_or(0);
    return confirmed;
}

int32_t PromptInt(int32_t* value, const char* prompt, const char* defaultText) {
    return PromptFor(value, prompt, defaultText, TypedNumber);
}

int32_t PromptMetric(HostMetric* value, const char* prompt, const char* defaultText,
                     HostMetric defaultUnit) {
    return PromptFor(value, prompt, defaultText,
                     [&](const std::string& text) { return TypedLength(text, defaultUnit); });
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
    // A null item becomes an empty text rather than being left out, so positions stay those of the
    // client's list.
    for (uint32_t i = 0; i < items.count; ++i) question.items.push_back(Text(items.items[i]));
    return Ask(question);
}

int32_t ScrollBox(int32_t* index, const char* title, const HostStringList& items,
                  int32_t initialIndex) {
    auto answer = AskForItem(title, items, initialIndex);
    // A cancel leaves the client's index untouched. With no answer at all the initial index
    // counts, and a negative one becomes 0.
    if (answer && answer->cancelled) return Cancelled();
    *index = answer ? Number(answer->text) : std::max(initialIndex, 0);
    return confirmed;
}

int32_t QuickKeys(HostId document, const char* prompt, const HostStringList& texts) {
    if (!FindContents(document)) return -1;
    auto answer = AskForItem(prompt, texts, 0);
    // No answer means the first text, at 0; that is why a cancel needs -1 and can't use the 1 of
    // the other dialogs, which is a position here.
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
    // No answer counts as a cancel here, even if a default name was given, and the client's path
    // is left untouched.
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
