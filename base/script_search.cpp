#include "base/script_search.h"

#include "base/paths.h"
#include "base/platform.h"
#include "base/program_info.h"
#include "base/strings.h"
#include "base/utilities.h"

namespace {

std::string IfFileExists(std::string path) {
    return FileExists(path.c_str()) ? std::move(path) : std::string();
}

}  // namespace

std::string LocateProgramFile(const char* name) {
    if (HasDirectoryPart(name) && FileExists(name)) return name;
    std::string found = FindFileInInstallDir(name);
    return found.empty() ? FindFileByEnvironment(name) : found;
}

std::string FindFileInInstallDir(const char* name, const char* subdirectory) {
    std::string directory = programInfo.engineDirectory;
    if (subdirectory) directory.append(subdirectory).append("\\");
    return IfFileExists(directory + GetFileNamePart(name));
}

std::string FindFileByEnvironment(const char* name) {
    std::string variable = "ZYM5_" + GetFileNamePart(name, true);
    UpperCaseInPlace(variable.data());
    return IfFileExists(CopyEnvironmentVariable(variable.c_str()));
}

std::string FindFileWithExtensions(const char* name, const std::vector<std::string>& extensions) {
    bool hasExtension = GetFileNamePart(name).find('.') != std::string::npos;
    if (extensions.empty() || hasExtension) return IfFileExists(std::string(View(name)));
    for (const std::string& extension : extensions) {
        if (extension.empty()) continue;
        std::string path(View(name));
        if (extension.front() != '.') path += '.';
        path += extension;
        if (FileExists(path.c_str())) return path;
    }
    return {};
}

std::string FindFileInDirs(const char* name, const std::vector<std::string>& directories,
                           const std::vector<std::string>& extensions) {
    if (directories.empty() || HasDirectoryPart(name))
        return FindFileWithExtensions(name, extensions);
    for (const std::string& directory : directories) {
        std::string path =
            directory.empty() ? std::string(View(name)) : JoinPath(directory.c_str(), name);
        path = FindFileWithExtensions(path.c_str(), extensions);
        if (!path.empty()) return path;
    }
    return {};
}

std::string FindFileAlongPath(const char* name, const std::vector<std::string>& directories,
                              const char* extensions) {
    return FindFileInDirs(name, directories, SplitText(View(extensions), ",", true));
}
