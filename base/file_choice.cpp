#include "base/file_choice.h"

#include "base/paths.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "hostkit/calls.h"

namespace {

enum class Mode { Open = 1, Save = 2 };

bool Choose(std::string* path, Mode mode, const char* title, const char* name, const char* filter) {
    HeapText folder(DupConvertedToHost(programInfo.scriptFolder.c_str()));
    HeapText proposed(DupConvertedToHost(name));
    char* chosen = nullptr;
    int32_t answer = HostChooseFile(&chosen, title, folder.get(), proposed.get(),
                                    static_cast<int32_t>(mode), nullptr, filter);
    HeapText owner(chosen);
    if (answer != 0 || !chosen) return false;
    ConvertFromHostCharset(chosen);
    *path = chosen;

    std::string directory = GetDirectoryPart(chosen);
    if (directory.ends_with('\\')) {
        programInfo.scriptFolder = directory.substr(0, directory.size() - 1);
        programInfo.choicesChanged = true;
    }
    return true;
}

}  // namespace

int32_t ChooseScriptFile(std::string* path) {
    return Choose(path, Mode::Open, "Select a Script", "", "*.*") ? 0 : Status::MissingFile;
}

int32_t ChooseSaveFile(std::string* path, const char* title, const char* defaultName) {
    return Choose(path, Mode::Save, title, defaultName, nullptr) ? 0 : -1;
}
