// eSys: Windows, for scripts. There is one object, which "eSystem" names as well.
#pragma once

#include <string>

#include "objects/services/environment.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

// A run may change what isn't the product's own, and the engine's options, with this level only.
inline constexpr int32_t RequiredPrivilege = 3857;
bool IsPrivileged(THRSTR* run);  // null: the current one

class ESystemObject : public ZymObjectInterface {
  public:
    ESystemObject() : ZymObjectInterface("eSys", false) { kind = ObjectKind::eSys; }

    const ObjectMembers& Members() const override;
    // A method that it doesn't have does nothing.
    Result RunMethod(THRSTR* run, std::string_view method, Arguments arguments) override;

    // What Windows refused last; it stays until the next time, or until a script assigns ERRORCODE.
    // Without a message it has Windows' own.
    void Record(WindowsError error, const std::string& message = {});
    // 0, or -2510 for an error, which is recorded.
    Value Report(WindowsError error, const std::string& message = {});
    // The same for what a script has copied, moved or written. When it doesn't look at the answer,
    // it is warned: what it does next may rely on that.
    Value ReportWork(THRSTR* run, WindowsError error, const std::string& message = {});

    int32_t errorCode = 0;
    std::string errorMessage;  // empty: "No Error"
};

class ESystemObjectFactory : public ServiceObjectFactory {
  public:
    using ServiceObjectFactory::ServiceObjectFactory;
    // New gives the one that is there.
    Result NewObject(THRSTR* run, Arguments arguments) override {
        IgnoreAll(arguments);
        return GetDefaultObject(run, arguments);
    }
};

// ---- The methods, by what they work on ----

#define SYSTEM_METHOD(name)                                                                \
    Result name([[maybe_unused]] ZymObjectInterface& object, [[maybe_unused]] THRSTR* run, \
                [[maybe_unused]] Arguments arguments)
namespace SystemMethods {
// system_files.cpp
SYSTEM_METHOD(GetEnvVar);
SYSTEM_METHOD(SetEnvvar);
SYSTEM_METHOD(ExpandEnvStrings);
SYSTEM_METHOD(CreateDir);
SYSTEM_METHOD(DeleteDir);
SYSTEM_METHOD(FileExist);
SYSTEM_METHOD(MoveFiles);
SYSTEM_METHOD(CopyFiles);
SYSTEM_METHOD(DeleteFiles);
SYSTEM_METHOD(RenameFiles);
SYSTEM_METHOD(GetFullPathname);
SYSTEM_METHOD(ExtractPathname);
SYSTEM_METHOD(ExtractFilename);
SYSTEM_METHOD(ExtractFileExtension);
SYSTEM_METHOD(RemoveFileExtension);
SYSTEM_METHOD(RunProgram);
SYSTEM_METHOD(SetLocale);
SYSTEM_METHOD(Idle);
// system_settings.cpp
SYSTEM_METHOD(CreateRegistrySubKey);
SYSTEM_METHOD(GetRegistryKeyValue);
SYSTEM_METHOD(SetRegistryKeyValue);
SYSTEM_METHOD(GetAllRegistrySubKeys);
SYSTEM_METHOD(GetAllRegistryKeyValueNames);
SYSTEM_METHOD(DeleteRegistrySubKey);
SYSTEM_METHOD(DeleteRegistryValueName);
SYSTEM_METHOD(GetIniKeyValue);
SYSTEM_METHOD(SetIniKeyValue);
SYSTEM_METHOD(GetAllIniSections);
SYSTEM_METHOD(GetAllIniKeys);
SYSTEM_METHOD(DeleteIniKey);
SYSTEM_METHOD(DeleteIniSection);
// system_display.cpp
SYSTEM_METHOD(GetFontCharsetList);
SYSTEM_METHOD(GetFontInfo);
SYSTEM_METHOD(GetDefFontEncoding);
SYSTEM_METHOD(SetDefFontEncoding);
SYSTEM_METHOD(GetEncodingForFamily);
SYSTEM_METHOD(GetSupportedEncodings);
SYSTEM_METHOD(IsEncodingSupported);
SYSTEM_METHOD(SaveCurrPrintInfo);
SYSTEM_METHOD(RestoreCurrPrintInfo);
SYSTEM_METHOD(FindWindow);
SYSTEM_METHOD(SendMessageToWindow);
SYSTEM_METHOD(SendMessageToControl);
SYSTEM_METHOD(DrawMenuBar);
}  // namespace SystemMethods
