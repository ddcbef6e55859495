/*
 * Asks for a file through the program's chooser, starting in the script folder, and keeps the
 * chosen folder for the next time.
 */
#include "core/file_choice.h"

#include "core/error_codes.h"
#include "core/paths.h"
#include "core/program_info.h"
#include "core/strings.h"

namespace {

// Without a chooser the path is empty, which counts as no choice.
bool Choose(const FileChoice& choice, std::string* path) {
    *path = programInfo.chooseFile ? programInfo.chooseFile(choice) : "";
    std::string folder = GetDirectoryPart(path->c_str());
    if (folder.ends_with('\\')) {
        programInfo.scriptFolder = folder.substr(0, folder.size() - 1);
        programInfo.optionsChanged = true;
    }
    return !path->empty();
}

}  // namespace

int32_t ChooseScriptFile(std::string* path) {
    FileChoice choice{"Select a Script", programInfo.scriptFolder, "", "*.*", false};
    return Choose(choice, path) ? 0 : Errors::MissingFile;
}

int32_t ChooseSaveFile(std::string* path, const char* title, const char* defaultName) {
    FileChoice choice{std::string(View(title)), programInfo.scriptFolder,
                      std::string(View(defaultName)), "", true};
    return Choose(choice, path) ? 0 : -1;
}
