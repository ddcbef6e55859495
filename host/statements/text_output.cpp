// Write and Display: texts to the console, an alert, the log file or a file that the run has open.
#include <optional>

#include "base/log_file.h"
#include "base/status.h"
#include "engine/language/report_output.h"
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/option_walk.h"
#include "host/statements/statements.h"

namespace {

enum Option : int32_t { Text = 1, Target, Accepted };

// The last four change nothing.
constexpr CodeNameRow OptionNames[] = {
    {Text, PositionalOptionName}, {Target, "Object"},    {Target, "File"},
    {Accepted, "Console"},        {Accepted, "Display"}, {Accepted, "NoLineFeed"},
    {Accepted, "LineFeed"},       {0, nullptr},
};

// The host's objects take no text this way.
int32_t WriteTextToObject(IdValue, const char*) {
    return Status::MissingObject;
}

// Where the texts of one statement go. A destination serves every text behind it.
class TextOutput {
  public:
    TextOutput(THRSTR* run, bool alert) : run_(run), alert_(alert) {}

    // CONSOLE, DISPLAY and LOGFILE stand for themselves.
    bool TakeKeyword(std::string_view word) {
        for (auto [name, flag] : {std::pair("CONSOLE", &console_), std::pair("DISPLAY", &alert_),
                                  std::pair("LOGFILE", &logFile_)}) {
            if (!EqualNoCase(word, name)) continue;
            *flag = true;
            return true;
        }
        return false;
    }

    int32_t TakeTarget(const ZymCommandOption* option) {
        int32_t error = 0;
        const FileOrObject target = GetArgAsFileOrObject(run_, option, &error);
        if (error) return Status::InvalidDataType;
        if (target.channel == NoChannel) {
            object_ = target.object;
            return 0;
        }
        run_->GetChannel(target.channel, &error);
        if (!error) channel_ = target.channel;
        return error;
    }

    // Every destination gets the text, whatever became of those before it.
    int32_t Write(const char* text) {
        if (!console_ && !alert_ && !logFile_ && !object_ && channel_ == NoChannel) console_ = true;
        int32_t status = 0;
        const auto note = [&status](int32_t result) {
            if (status >= 0 && result) status = result;
        };
        if (console_) WriteToConsole(text);
        if (alert_ && ConvAlert(*text ? text : " ", AlertStyle::Note) != 0) note(2);
        if (channel_ != NoChannel) note(WriteToChannel(text));
        if (logFile_) WriteLogLine(text, false, false);
        if (object_) note(WriteTextToObject(*object_, text));
        return status;
    }

  private:
    static void WriteToConsole(const char* text) {
        constexpr uint32_t LongestLine = 250;
        if (StrLength(text) > LongestLine)
            PrintLongConsoleText(text);
        else
            ConvConsolePrint(text);
        ConvConsolePrint("\n");
    }

    // A function that made one of the texts may have closed the file.
    int32_t WriteToChannel(const char* text) {
        int32_t error = 0;
        const FileChannel* channel = run_->GetChannel(channel_, &error);
        return channel ? WriteTextToChannel(channel->output.get(), text, true) : error;
    }

    THRSTR* run_;
    bool console_ = false;
    bool alert_;
    bool logFile_ = false;
    std::optional<IdValue> object_;
    int32_t channel_ = NoChannel;
};

int32_t WriteTexts(THRSTR* run, ZymCommand* command, bool alert) {
    TextOutput output(run, alert);
    return WalkOptions(run, command, OptionNames, [&](int32_t code, ZymCommandOption& option) {
        if (code == Accepted) return 0;
        option.used = 1;
        if (code == Target) return output.TakeTarget(&option);
        if (output.TakeKeyword(option.value)) return 0;
        HeapText text;
        if (TakeOption<GetArgAsString>(run, option, &text))
            return InvalidOption(run, command, option);
        return output.Write(text ? text.get() : "");
    });
}

}  // namespace

// In lines that the console can take, broken between characters.
void PrintLongConsoleText(const char* text) {
    constexpr size_t LongestLine = 129;
    std::string line;
    const auto print = [&line] {
        if (!line.ends_with('\n')) line += '\n';
        ConvConsolePrint(line.c_str());
        line.clear();
    };
    while (*text) {
        const uint32_t length = GetCharByteLength(text);
        if (line.size() + length > LongestLine) print();
        line.append(text, length);
        text += length;
        if (line.size() == LongestLine || line.ends_with('\n')) print();
    }
    if (!line.empty()) ConvConsolePrint(line.c_str());
}

int32_t ExecWriteCommand(THRSTR* run, ZymCommand* command) {
    return WriteTexts(run, command, false);
}
int32_t ExecDisplayCommand(THRSTR* run, ZymCommand* command) {
    return WriteTexts(run, command, true);
}
