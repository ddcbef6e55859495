#include "base/log_file.h"

#include <ctime>

#include "base/format.h"
#include "base/paths.h"
#include "base/program_info.h"
#include "base/streams.h"
#include "base/strings.h"

namespace {

std::string Heading() {
    std::time_t now = std::time(nullptr);
    return FormatText("%s %d.%d%s  LogFile   %s", programInfo.productName, programInfo.majorVersion,
                      programInfo.minorVersion, programInfo.revisionText, std::ctime(&now));
}

void AppendToLogFile(const char* text) {
    const char* path = programInfo.logFile.c_str();
    if (!*path) return;
    bool isNew = !FileExists(path);
    FileOutputTextStream file;
    if (file.Open(path, 1000, !isNew) != 0) return;
    if (isNew) WriteTextToChannel(&file, Heading().c_str(), true);
    WriteTextToChannel(&file, text, true);
}

}  // namespace

void WriteLogLine(const char* text, bool display, bool console) {
    AppendToLogFile(text);
    std::string line = FormatText("%s: %s\n", programInfo.productName, View(text));
    if (console) programServices.printToConsole(line.c_str());
    if (display) programServices.showNote(text);
}
