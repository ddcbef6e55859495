/*
 * Fills a property set with the present date and time and with the date, time and attributes of
 * one file. Dates and times are written by the user's locale. The three values of the file start
 * as empty strings and are defined in either case, so a missing file gives empty values and not
 * undefined ones.
 */
#include "editor/files/file_properties.h"

#include "base/encodings.h"
#include "base/file_path.h"
#include "base/windows_api.h"
#include "editor/settings/property_file.h"

namespace {

std::string DateText(const SYSTEMTIME& time) {
    wchar_t text[100] = L"";
    GetDateFormatW(LOCALE_USER_DEFAULT, DATE_SHORTDATE, &time, nullptr, text, 100);
    return WideToText(text);
}
std::string TimeText(const SYSTEMTIME& time) {
    wchar_t text[100] = L"";
    GetTimeFormatW(LOCALE_USER_DEFAULT, 0, &time, nullptr, text, 100);
    return WideToText(text);
}

}  // namespace

void FillFileProperties(const FilePath& path, EditorPropertyFile& properties) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    properties.Define("CurrentDate", DateText(now));
    properties.Define("CurrentTime", TimeText(now));

    WIN32_FILE_ATTRIBUTE_DATA data;
    std::string date, time, attributes;
    if (path.Exists() &&
        GetFileAttributesExW(TextToWide(path.AsText()).c_str(), GetFileExInfoStandard, &data)) {
        FILETIME local;
        SYSTEMTIME written;
        // The system keeps the write time in UTC. Without this step "FileTime" would not match the
        // local clock that "CurrentTime" uses.
        FileTimeToLocalFileTime(&data.ftLastWriteTime, &local);
        FileTimeToSystemTime(&local, &written);
        date = DateText(written);
        time = TimeText(written);
        // The letters add up in this order: a hidden read-only file gives "RH".
        if (data.dwFileAttributes & FILE_ATTRIBUTE_READONLY) attributes += 'R';
        if (data.dwFileAttributes & FILE_ATTRIBUTE_HIDDEN) attributes += 'H';
        if (data.dwFileAttributes & FILE_ATTRIBUTE_SYSTEM) attributes += 'S';
    }
    properties.Define("FileDate", date);
    properties.Define("FileTime", time);
    properties.Define("FileAttr", attributes);
}
