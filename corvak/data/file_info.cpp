#include "corvak/data/file_info.h"

#include "corvak/data/date_time.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

EFileInfo::EFileInfo() : ExtObject(ExtTypeId::FileInfo) {}

// ---- Members ----

static const char* const shown[] = {
    "FileName",   "FilePresent", "FileLength",   "FileTitle",  "FileRoot", "FilePath",
    "FileURL",    "IsDots",      "CreateTime",   "AccessTime", "ModTime",  "IsVALID",
    "IsReadOnly", "IsDirectory", "IsCompressed", "IsSystem",   "IsHidden", "IsTemporary",
    "IsNormal",   "IsArchived",  nullptr};

const Property EFileInfo::properties[] = {
    {"FileName", Reads<&EFileInfo::GetName>, Writes<&EFileInfo::SetPattern>},
    {"FilePresent", Reads<&EFileInfo::present_>, [](ExtObject&, const Value&) { return 0; }},
    {"FileLength", Reads<&EFileInfo::GetLength>},
    {"FileTitle", Reads<&EFileInfo::GetTitle>},
    {"FileRoot", Reads<&EFileInfo::root_>},
    {"FilePath", Reads<&EFileInfo::GetPath>},
    {"FileUrl", Reads<&EFileInfo::GetUrl>},
    {"IsDots", Reads<&EFileInfo::IsDots>},
    {"CreateTime", Reads<&EFileInfo::GetTime<&WIN32_FIND_DATAW::ftCreationTime>>},
    {"AccessTime", Reads<&EFileInfo::GetTime<&WIN32_FIND_DATAW::ftLastAccessTime>>},
    {"ModTime", Reads<&EFileInfo::GetTime<&WIN32_FIND_DATAW::ftLastWriteTime>>},
    {"IsValid", Reads<&EFileInfo::found_>},
    {"IsReadOnly", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_READONLY>>},
    {"IsDirectory", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_DIRECTORY>>},
    {"IsCompressed", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_COMPRESSED>>},
    {"IsSystem", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_SYSTEM>>},
    {"IsHidden", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_HIDDEN>>},
    {"IsTemporary", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_TEMPORARY>>},
    {"IsNormal", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_NORMAL>>},
    {"IsArchived", Reads<&EFileInfo::HasAttribute<FILE_ATTRIBUTE_ARCHIVE>>},
};
const Method EFileInfo::methods[] = {
    {"GetNext", Calls<&EFileInfo::GetNext>},
    {"Refresh", Calls<&EFileInfo::Refresh>},
};
const Members EFileInfo::members{properties, methods, shown};

int32_t EFileInfo::Create(Arguments values) {
    const int32_t status = TakeOptions(values, "FileName", pattern_);
    if (!pattern_.empty()) StartSearch();
    return status;
}

// Without a current file there is nothing to tell but that.
int32_t EFileInfo::GetProperty(std::string_view name, Result& result) {
    if (present_ || IsOneOf("FILEPRESENT|ISVALID", name))
        return ExtObject::GetProperty(name, result);
    return MakePropertyReference(name, result);
}

int32_t EFileInfo::SetProperty(std::string_view name, const Value& value) {
    const int32_t status = ExtObject::SetProperty(name, value);
    return status == Status::UnknownProperty ? Status::InvalidProperty : status;
}

int32_t EFileInfo::Run(std::string_view method, Arguments arguments, Result& result) {
    ExtObject::Run(method, arguments, result);
    return 0;
}

// ---- The search ----

void EFileInfo::SetPattern(const std::string& pattern) {
    pattern_ = pattern;
    StartSearch();
}

// The folder of a pattern, in full.
static std::wstring FolderOf(const std::wstring& pattern) {
    std::wstring path(GetFullPathNameW(pattern.c_str(), 0, nullptr, nullptr), 0);
    path.resize(
        GetFullPathNameW(pattern.c_str(), static_cast<DWORD>(path.size()), path.data(), nullptr));
    return path.substr(0, path.find_last_of(L"\\/"));
}

void EFileInfo::StartSearch() {
    EndSearch();
    const std::wstring pattern = SystemTextToWide(pattern_);
    search_ = FindFirstFileW(pattern.c_str(), &file_);
    found_ = present_ = search_ != INVALID_HANDLE_VALUE;
    if (!found_) return;
    root_ = SystemTextFromWide(FolderOf(pattern));
    hasNext_ = FindNextFileW(search_, &next_);
}

void EFileInfo::EndSearch() {
    if (search_ != INVALID_HANDLE_VALUE) FindClose(search_);
    search_ = INVALID_HANDLE_VALUE;
    found_ = present_ = hasNext_ = false;
}

int32_t EFileInfo::GetNext(Result& result) {
    present_ = hasNext_;
    if (hasNext_) {
        file_ = next_;
        hasNext_ = FindNextFileW(search_, &next_);
    }
    return result.Set(present_);
}

int32_t EFileInfo::Refresh(Result& result) {
    StartSearch();
    return result.Set(present_);
}

// ---- The current file ----

std::string EFileInfo::GetName() const {
    return SystemTextFromWide(file_.cFileName);
}

int32_t EFileInfo::GetLength(Result& result) const {
    return SetNumber(result, file_.nFileSizeHigh * 0x1p32 + file_.nFileSizeLow);
}

std::string EFileInfo::GetTitle() const {
    const std::wstring name = file_.cFileName;
    return SystemTextFromWide(name.substr(0, name.rfind(L'.')));
}

std::string EFileInfo::GetPath() const {
    return present_ ? root_ + "\\" + GetName() : "";
}

bool EFileInfo::IsDots() const {
    const std::wstring name = file_.cFileName;
    return HasAttribute<FILE_ATTRIBUTE_DIRECTORY>() && (name == L"." || name == L"..");
}

template <FILETIME WIN32_FIND_DATAW::*time>
int32_t EFileInfo::GetTime(Result& result) {
    const FILETIME& stamp = file_.*time;
    if (!stamp.dwLowDateTime && !stamp.dwHighDateTime) return 0;  // the file system keeps none
    return result.Set(new EDateTime(Date::FromLocalTimeOf(stamp)));
}

}  // namespace corvak
