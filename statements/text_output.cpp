// Write and Display: texts to the console, an alert, the log file or a file that the run has open.
#include <optional>

#include "base/log_file.h"
#include "base/status.h"
#include "engine/language/report_output.h"
#include "engine/members/identifiers.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "statements/option_rows.h"

namespace {

// The host's objects take no text this way.
int32_t WriteTextToObject(IdValue, const char*) {
    return Status::MissingObject;
}

// Where the texts of one statement go. A destination serves every text behind it.
struct TextOutput {
    ZymCommand* command;
    bool alert;
    bool console = false;
    bool logFile = false;
    std::optional<IdValue> object;
    int32_t channel = NoChannel;
};

int32_t TakeTarget(THRSTR* run, ZymCommandOption& option, TextOutput& output) {
    FileOrObject target;
    if (TakeOption<GetArgAsFileOrObject>(run, option, &target)) return Status::InvalidDataType;
    if (target.channel == NoChannel) {
        output.object = target.object;
        return 0;
    }
    int32_t error = 0;
    run->GetChannel(target.channel, &error);
    if (!error) output.channel = target.channel;
    return error;
}

// Longer texts go to the host's console in pieces, broken between characters.
void PrintLongConsoleText(const char* text) {
    constexpr size_t LongestLine = 129;
    std::string line;
    const auto print = [&line] {
        if (!line.ends_with('\n')) line += '\n';
        ConvPrintToConsole(line.c_str());
        line.clear();
    };
    while (*text) {
        const uint32_t length = GetCharByteLength(text);
        if (*text != '\n' && line.size() + length > LongestLine) print();
        line.append(text, length);
        text += length;
        if (line.ends_with('\n')) print();
    }
    if (!line.empty()) ConvPrintToConsole(line.c_str());
}

void WriteToConsole(const char* text) {
    constexpr uint32_t LongestLine = 250;
    if (StrLength(text) > LongestLine)
        PrintLongConsoleText(text);
    else
        ConvPrintToConsole(text);
    ConvPrintToConsole("\n");
}

// A function that made one of the texts may have closed the file.
int32_t WriteToChannel(THRSTR* run, int32_t id, const char* text) {
    int32_t error = 0;
    const FileChannel* channel = run->GetChannel(id, &error);
    return channel ? WriteTextToChannel(channel->output.get(), text, true) : error;
}

// Every destination gets the text, whatever became of those before it.
int32_t WriteText(THRSTR* run, TextOutput& output, const char* text) {
    if (!output.console && !output.alert && !output.logFile && !output.object &&
        output.channel == NoChannel)
        output.console = true;
    int32_t status = 0;
    const auto note = [&status](int32_t result) {
        if (status >= 0 && result) status = result;
    };
    if (output.console) WriteToConsole(text);
    if (output.alert && ConvAlert(*text ? text : " ", AlertStyle::Note) != 0) note(2);
    if (output.channel != NoChannel) note(WriteToChannel(run, output.channel, text));
    if (output.logFile) WriteLogLine(text, false, false);
    if (output.object) note(WriteTextToObject(*output.object, text));
    return status;
}

int32_t TakeText(THRSTR* run, ZymCommandOption& option, TextOutput& output) {
    HeapText text;
    if (TakeOption<GetArgAsString>(run, option, &text))
        return InvalidOption(run, output.command, option);
    return WriteText(run, output, text ? text.get() : "");
}

// Each text is a line of its own. But a variable may have that name.
int32_t IgnoreWord(THRSTR* run, ZymCommandOption& option, TextOutput& output) {
    return ClassifyName(run, option.value) == NameKind::Unknown
               ? IgnoreOption(run, output.command, option)
               : TakeText(run, option, output);
}

constexpr OptionRow<TextOutput> Options[] = {
    {PositionalOptionName, TakeText},
    {"Object", TakeTarget},
    {"File", TakeTarget},
    {"Console", Ignore, SetField<&TextOutput::console, true>},
    {"Display", Ignore, SetField<&TextOutput::alert, true>},
    {"LogFile", nullptr, SetField<&TextOutput::logFile, true>},
    {"NoLineFeed", Ignore, IgnoreWord},
    {"LineFeed", Ignore, IgnoreWord},
};

// Each text is written before the next option is looked at: a file shall not lack it because of a
// wrong one.
int32_t WriteTexts(THRSTR* run, ZymCommand* command, bool alert) {
    TextOutput output{.command = command, .alert = alert};
    return FillFromOptions(run, command, Options, output, nullptr, RefuseOthers(run, command));
}

}  // namespace

int32_t ExecWriteCommand(THRSTR* run, ZymCommand* command) {
    return WriteTexts(run, command, false);
}
int32_t ExecDisplayCommand(THRSTR* run, ZymCommand* command) {
    return WriteTexts(run, command, true);
}
