// What the session says about itself. Which documents are open is documents/ to tell.
#include "core/windows_api.h"

#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

Value FolderText(DWORD (*ask)(DWORD, wchar_t*)) {
    std::wstring path(ask(0, nullptr), 0);
    path.resize(ask(static_cast<DWORD>(path.size()), path.data()));
    while (path.ends_with(L'\\') && !path.ends_with(L":\\")) path.pop_back();
    return Value::String(HostTextFromWide(path, HostEncoding::FrameRoman));
}

void SetFirstValues(Object& session) {
    using namespace PropertyCode;
    session.Set(ProductName, Value::String("Adobe FrameMaker"));
    session.Set(VersionMajor, Value::Integer(15));
    session.Set(DialogEncodingName, Value::String("FrameRoman"));
    session.Set(FMCurrentDir, FolderText(GetCurrentDirectoryW));
    session.Set(TmpDir, FolderText(GetTempPathW));
    session.Set(FontFamilyNames,
                Value::Strings({"Times New Roman", "Arial", "Courier New", "Symbol"}));
    session.Set(FontVariationNames, Value::Strings({"Regular", "Narrow"}));
    session.Set(FontWeightNames, Value::Strings({"Regular", "Bold"}));
    session.Set(FontAngleNames, Value::Strings({"Regular", "Italic", "Oblique"}));
    // The characters 9 to 12 are the id of the format.
    session.Set(ImportFilters, Value::Strings({"Import  GIF  image", "Import  TEXT plain text",
                                               "Import  RTF  rich text"}));
    session.Set(ExportFilters, Value::Strings({"Export  GIF  image", "Export  TEXT plain text"}));
}

}  // namespace

Object& SessionObject() {
    static Object session(0);
    static const bool filled = (SetFirstValues(session), true);
    (void)filled;
    return session;
}

void AddSessionRules(PropertyRules& rules) {
    using namespace PropertyCode;
    for (HostProperty property :
         {ProductName, VersionMajor, VersionMinor, VersionRevision, FontFamilyNames,
          FontVariationNames, FontWeightNames, FontAngleNames, ImportFilters, ExportFilters})
        rules.Protect(ObjectType::Session, property);
}

}  // namespace framemaker
