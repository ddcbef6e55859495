#include "standin/framemaker/files/disk.h"

#include <algorithm>

#include "base/safe_file.h"
#include "base/windows_api.h"

#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "hostkit/files.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

namespace {

std::wstring Wide(const std::string& name) {
    return HostTextToWide(name, TextEncoding());
}

HostChannel* Open(const std::string& name, const char* mode) {
    HostSetFileNameEncoding(TextEncoding());
    return HostOpenChannel(HostPathFromText(name.c_str()).get(), mode);
}

bool BeginsAtRoot(const std::string& name) {
    return name.starts_with('\\') || name.starts_with('/') || (name.size() > 1 && name[1] == ':');
}

}  // namespace

std::string FullName(const std::string& name, const std::string& namedBy) {
    if (name.empty()) return name;
    std::string whole = name;
    if (!BeginsAtRoot(name))
        whole = (namedBy.empty() ? SessionObject().Text(PropertyCode::FMCurrentDir)
                                 : namedBy + "\\..") +
                '\\' + name;
    std::wstring path(GetFullPathNameW(Wide(whole).c_str(), 0, nullptr, nullptr), 0);
    path.resize(GetFullPathNameW(Wide(whole).c_str(), static_cast<DWORD>(path.size()), path.data(),
                                 nullptr));
    return HostTextFromWide(path, TextEncoding());
}

std::string NameSeenFrom(const std::string& namedBy, const std::string& name) {
    size_t common = 0;  // folders
    for (size_t end = name.find('\\'); end != name.npos; end = name.find('\\', end + 1)) {
        if (!IsSameFile(name.substr(0, end + 1), namedBy.substr(0, end + 1))) break;
        common = end + 1;
    }
    if (!common || name.starts_with("\\\\")) return name;
    std::string seen;
    for (const char character : namedBy.substr(common))
        if (character == '\\') seen += "../";
    seen += name.substr(common);
    std::ranges::replace(seen, '\\', '/');
    return seen;
}

bool IsSameFile(const std::string& name, const std::string& other) {
    return !name.empty() && CompareStringOrdinal(Wide(name).c_str(), -1, Wide(other).c_str(), -1,
                                                 TRUE) == CSTR_EQUAL;
}

bool IsFile(const std::string& name) {
    return !(GetFileAttributesW(Wide(name).c_str()) & FILE_ATTRIBUTE_DIRECTORY);
}

std::optional<std::string> ReadWhole(const std::string& name) {
    HostChannel* channel = Open(name, "r");
    if (!channel) return std::nullopt;
    constexpr size_t step = 1 << 20;
    std::string bytes;
    size_t done = 0;
    for (size_t count = step; count == step; done += count) {
        bytes.resize(done + step);
        count = HostReadChannel(channel, bytes.data() + done, step);
    }
    bytes.resize(done);
    HostCloseChannel(channel);
    return bytes;
}

std::string ReadBegin(const std::string& name, size_t most) {
    HostChannel* channel = Open(name, "r");
    if (!channel) return {};
    std::string bytes(most, 0);
    bytes.resize(HostReadChannel(channel, bytes.data(), most));
    HostCloseChannel(channel);
    return bytes;
}

bool WriteWhole(const std::string& name, std::string_view bytes) {
    SafeFile file(Wide(name));
    HostChannel* channel = Open(HostTextFromWide(file.Begin(), TextEncoding()), "w");
    if (!channel) return false;
    bool isWhole = HostWriteChannel(channel, bytes.data(), bytes.size()) == bytes.size();
    isWhole = HostFlushChannel(channel) && isWhole;
    isWhole = HostCloseChannel(channel) && isWhole;
    return isWhole && file.PutInPlace();
}

}  // namespace framemaker
