#include "base/log_file.h"

#include <ctime>

#include "base/encodings.h"
#include "base/format.h"
#include "base/program_info.h"
#include "base/streams.h"
#include "base/strings.h"
#include "base/windows_api.h"
#include "hostkit/files.h"

namespace {

std::string Heading() {
    std::time_t now = std::time(nullptr);
    return FormatText("%s %d.%d%s  LogFile   %s", programInfo.productName, programInfo.majorVersion,
                      programInfo.minorVersion, programInfo.revisionText, std::ctime(&now));
}

// False when it is there already.
bool MakeFile(const char* path) {
    const HANDLE file =
        CreateFileW(TextToWide(path).c_str(), GENERIC_WRITE, FILE_SHARE_READ | FILE_SHARE_WRITE,
                    nullptr, CREATE_NEW, FILE_ATTRIBUTE_NORMAL, nullptr);
    return file != INVALID_HANDLE_VALUE && CloseHandle(file);
}

// Several sessions write to one log, also from other machines: nobody replaces it, and what belongs
// together is written at once.
void AppendToLogFile(const char* text) {
    const char* path = programInfo.logFile.c_str();
    if (!*path) return;
    const HostReplacingTurn turn;
    const std::string heading = MakeFile(path) ? Heading() : "";
    FileOutputTextStream file;
    const size_t room = heading.size() + View(text).size() + 10;
    if (file.Open(path, static_cast<uint32_t>(room), true) != 0) return;
    if (!heading.empty()) WriteTextToChannel(&file, heading.c_str(), true);
    WriteTextToChannel(&file, text, true);
}

}  // namespace

void WriteLogLine(const char* text, bool display, bool console) {
    AppendToLogFile(text);
    std::string line = FormatText("%s: %s\n", programInfo.productName, View(text));
    if (console) programServices.printToConsole(line.c_str());
    if (display) programServices.showNote(text);
}
