// Its scripts have a command a line: a word and the rest.
#include <cstdlib>
#include <fstream>
#include <string>

#include "base/windows_api.h"
#include "hostkit/calls.h"
#include "hostkit/memory.h"
#include "include/zym_client.h"

namespace {

uint32_t errors = 0;

void Print(const std::string& text) {
    HostPrintToConsole((text + "\n").c_str());
}

std::string ArgumentValue(const HostPropValList& arguments, const std::string& name) {
    for (uint32_t i = 0; i < arguments.count; ++i)
        if (name == arguments.items[i].identifier.name) return arguments.items[i].value.text;
    return "";
}

void ShowFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    Print(std::string(std::istreambuf_iterator<char>(file), {}));
}

}  // namespace

void HostInitialize(int32_t code) {
    if (code == 1) HostRequestNotification(26, true);
    Print("initialised " + std::to_string(code));
}
void HostNotify(int32_t code, uint32_t, const char*, int32_t) {
    Print("notified " + std::to_string(code));
}
void HostCommand(int32_t) {}
void HostMessage(const char*, uint32_t, uint32_t) {}

uint32_t ZYMreportederrors() {
    return errors;
}

int32_t ZYMrunfilescript(const char* path, HostPropValList* arguments) {
    std::ifstream file(path);
    for (std::string word, rest; file >> word && std::getline(file >> std::ws, rest);) {
        if (word == "print") Print(rest);
        if (word == "argument") Print(ArgumentValue(*arguments, rest));
        if (word == "alert") Print(std::to_string(HostAlert(rest.c_str(), 0)));
        if (word == "options") ShowFile(std::getenv("APPDATA") + rest);
        if (word == "error") ++errors;
        if (word == "clipboard") Print(std::to_string(CountClipboardFormats()));
        if (word == "crash") RaiseException(EXCEPTION_ACCESS_VIOLATION, 0, 0, nullptr);
        if (word == "quit") HostClose(0, true);
    }
    return 0;
}
