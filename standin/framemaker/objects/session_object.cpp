/*
 * Fills the session's own object with what clients read about the product, its fonts, filters and
 * folders. The constructor stores the fixed values and leaves the folders to SetEncoding, since
 * their bytes depend on the encoding chosen. The rules at the end keep clients from changing the
 * product's facts.
 */
#include "standin/framemaker/objects/session_object.h"

#include "base/text.h"
#include "base/windows_api.h"

#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

Value FolderText(DWORD (*ask)(DWORD, wchar_t*), uint32_t encoding) {
    // Asked with no room, both Windows calls answer the size with the final NUL; with enough room,
    // the length without it. So "C:\Temp\" gives 9, then 8, and the resize cuts the NUL off. The
    // loop then leaves "C:\Temp", while "C:\" keeps its backslash, without which it would no
    // longer name the root.
    std::wstring path(ask(0, nullptr), 0);
    path.resize(ask(static_cast<DWORD>(path.size()), path.data()));
    while (path.ends_with(L'\\') && !path.ends_with(L":\\")) path.pop_back();
    return Value::String(HostTextFromWide(path, encoding));
}

}  // namespace

SelfObject::SelfObject() : Object(0) {
    using namespace PropertyCode;
    Set(ProductName, Value::String("Adobe FrameMaker"));
    Set(VersionMajor, Value::Integer(15));
    SetEncoding("FrameRoman");
    Set(UseFMConsoleForErrorLog, Value::Integer(1));  // there is no window for it
    Set(FontFamilyNames, Value::Strings({"Times New Roman", "Arial", "Courier New", "Symbol"}));
    Set(FontVariationNames, Value::Strings({"Regular", "Narrow"}));
    Set(FontWeightNames, Value::Strings({"Regular", "Bold"}));
    Set(FontAngleNames, Value::Strings({"Regular", "Italic", "Oblique"}));
    // The characters 9 to 12 are the id of the format.
    Set(ImportFilters, Value::Strings({"Import  GIF  image", "Import  TEXT plain text",
                                       "Import  RTF  rich text"}));
    Set(ExportFilters, Value::Strings({"Export  GIF  image", "Export  TEXT plain text"}));
}

void SelfObject::SetEncoding(const char* name) {
    using namespace PropertyCode;
    Set(DialogEncodingName, Value::String(name));
    const uint32_t encoding = GetConversionEncoding(HostFindEncoding(name));
    // The stored texts are already converted, so a change of encoding has to read the folders
    // anew.
    Set(FMCurrentDir, FolderText(GetCurrentDirectoryW, encoding));
    Set(TmpDir, FolderText(GetTempPathW, encoding));
}

void AddSessionRules(PropertyRules& rules) {
    using namespace PropertyCode;
    for (HostProperty property :
         {ProductName, VersionMajor, VersionMinor, VersionRevision, FontFamilyNames,
          FontVariationNames, FontWeightNames, FontAngleNames, ImportFilters, ExportFilters})
        rules.Protect(ObjectType::Session, property);
}

}  // namespace framemaker
