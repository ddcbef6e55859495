#include "objects/services/system_object.h"

#include "base/format.h"
#include "base/platform.h"
#include "engine/state/run_state.h"
#include "objects/services/given.h"
#include "objects/services/printers.h"
#include "values/engine_services.h"

bool IsPrivileged(THRSTR* run) {
    run = RunOrCurrent(run);
    return run && run->GetPrivilegeCell() == RequiredPrivilege;
}

void ESystemObject::Record(WindowsError error, const std::string& message) {
    errorCode = static_cast<int32_t>(error);
    errorMessage = message.empty() ? GetSystemErrorText(error) : message;
    if (errorMessage.empty()) errorMessage = FormatText("Error %d", errorCode);  // the shell's own
}

Value ESystemObject::Report(WindowsError error, const std::string& message) {
    if (!error) return Value(0);
    Record(error, message);
    return Value(Status::InvalidOperation);
}

Value ESystemObject::ReportWork(THRSTR* run, WindowsError error, const std::string& message) {
    const Value answer = Report(error, message);
    run = RunOrCurrent(run);
    if (error && !(run && run->UsesAnswers()))
        engineServices.warn(run, errorMessage.substr(0, errorMessage.find_last_not_of("\r\n") + 1));
    return answer;
}

Result ESystemObject::RunMethod(THRSTR* run, std::string_view method, Arguments arguments) {
    return Members().FindMethod(method) ? ZymObjectInterface::RunMethod(run, method, arguments)
                                        : Value();
}

namespace {

ESystemObject& System(ZymObjectInterface& object) {
    return static_cast<ESystemObject&>(object);
}

template <std::string (*Text)()>
Result GetText(ZymObjectInterface&, THRSTR*) {
    return Value(Text());
}
template <ScreenSize Which>
Result GetSize(ZymObjectInterface&, THRSTR*) {
    return Value(GetScreenSize(Which));
}

int32_t SetCurrentDirectory(ZymObjectInterface& object, THRSTR* run, Value value) {
    const Result path = ConvertValue(run, DataType::String, std::move(value));
    if (!path) return path.Status();
    if (const WindowsError error = SetCurrentDirectoryText(path->Characters()))
        System(object).Record(error);
    return 0;
}

// ---- Errors ----

Result GetErrorCode(ZymObjectInterface& object, THRSTR*) {
    return Value(System(object).errorCode);
}
int32_t SetErrorCode(ZymObjectInterface& object, THRSTR* run, Value value) {
    const Result code = ConvertValue(run, DataType::Integer, std::move(value));
    if (!code) return code.Status();
    System(object).errorCode = code->AsInteger();
    System(object).errorMessage.clear();
    return 0;
}
Result GetErrorMessage(ZymObjectInterface& object, THRSTR*) {
    const std::string& message = System(object).errorMessage;
    return Value(message.empty() ? "No Error" : message.c_str());
}

// ---- Printing: what goes wrong is told in the run's ErrorCode ----

void Tell(THRSTR* run, int32_t status) {
    run = RunOrCurrent(run);
    if (status && run) run->SetErrorCode(status);
}

Result GetPrinterList(ZymObjectInterface&, THRSTR*) {
    return StringsValue(LocalPrinters());
}
int32_t SetDefaultPrinter(ZymObjectInterface&, THRSTR* run, Value value) {
    const Result name = ConvertValue(run, DataType::String, std::move(value));
    if (name) SetDefaultPrinterText(name->Characters());
    return name.Status();
}

Result GetCurrentPrinter(ZymObjectInterface&, THRSTR* run) {
    std::string name;
    const int32_t status = ReadCurrentPrinter(&name);
    Tell(run, status);
    return status ? Value() : Value(name);
}
int32_t SetCurrentPrinter(ZymObjectInterface&, THRSTR* run, Value value) {
    const Result name = ConvertValue(run, DataType::String, std::move(value));
    Tell(run, name ? WriteCurrentPrinter(name->Characters()) : Status::InvalidDataType);
    return name.Status();
}

template <PrintSettingName Name>
Result GetPrintSetting(ZymObjectInterface&, THRSTR* run) {
    std::optional<PrintSetting> setting;
    Tell(run, ReadPrintSetting(Name, &setting));
    if (!setting) return Value();
    return std::visit([](const auto& content) { return Value(content); }, *setting);
}
template <PrintSettingName Name>
int32_t SetPrintSetting(ZymObjectInterface&, THRSTR* run, Value value) {
    const bool isNumber = IsPrintSettingNumber(Name);
    const Result content =
        ConvertValue(run, isNumber ? DataType::Integer : DataType::String, std::move(value));
    if (!content) {
        Tell(run, Status::InvalidDataType);
        return content.Status();
    }
    Tell(run, WritePrintSetting(Name, isNumber ? PrintSetting(content->AsInteger())
                                               : PrintSetting(std::string(content->AsText()))));
    return 0;
}

}  // namespace

const ObjectMembers& ESystemObject::Members() const {
    using namespace SystemMethods;
#define PRINT_SETTING(name)                                         \
    {                                                               \
        "CurrPrint" #name, GetPrintSetting<PrintSettingName::name>, \
            SetPrintSetting<PrintSettingName::name>                 \
    }
    static constexpr ObjectProperty properties[] = {
        {"CURRDIR", GetText<CurrentDirectory>, ::SetCurrentDirectory},
        {"CURRDIRECTORY", GetText<CurrentDirectory>, ::SetCurrentDirectory},
        {"WINDOWSDIR", GetText<WindowsDirectory>},
        {"WINDOWSDIRECTORY", GetText<WindowsDirectory>},
        {"USERNAME", GetText<UserName>},
        {"COMPUTERNAME", GetText<ComputerName>},
        {"ScreenWidth", GetSize<ScreenSize::Width>},
        {"ScreenHeight", GetSize<ScreenSize::Height>},
        {"ScreenClientWidth", GetSize<ScreenSize::ClientWidth>},
        {"ScreenClientHeight", GetSize<ScreenSize::ClientHeight>},
        {"ScreenCaptionAreaHeight", GetSize<ScreenSize::CaptionHeight>},
        {"ERRORCODE", GetErrorCode, SetErrorCode},
        {"ERRORMSG", GetErrorMessage},
        {"PrinterList", GetPrinterList},
        {"DefaultPrinter", GetText<DefaultPrinter>, SetDefaultPrinter},
        {"CurrentPrinter", GetCurrentPrinter, SetCurrentPrinter},
        PRINT_SETTING(Orientation),
        PRINT_SETTING(PaperSize),
        PRINT_SETTING(Scale),
        PRINT_SETTING(NumCopies),
        PRINT_SETTING(PaperSource),
        PRINT_SETTING(Quality),
        PRINT_SETTING(Color),
    };
#undef PRINT_SETTING
    static constexpr ObjectMethod methods[] = {
        {"GetEnvVar", GetEnvVar},
        {"SetEnvvar", SetEnvvar},
        {"ExpandEnvStrings", ExpandEnvStrings},
        {"CreateDir", CreateDir},
        {"CreateDirectory", CreateDir},
        {"DeleteDir", DeleteDir},
        {"DeleteDirectory", DeleteDir},
        {"FileExist", FileExist},
        {"MoveFile", MoveFiles},
        {"MoveFiles", MoveFiles},
        {"CopyFile", CopyFiles},
        {"CopyFiles", CopyFiles},
        {"DeleteFile", DeleteFiles},
        {"DeleteFiles", DeleteFiles},
        {"RenameFile", RenameFiles},
        {"RenameFiles", RenameFiles},
        {"GetFullPathname", GetFullPathname},
        {"ExtractPathname", SystemMethods::ExtractPathname},
        {"ExtractFilename", ExtractFilename},
        {"ExtractFileExtension", SystemMethods::ExtractFileExtension},
        {"RemoveFileExtension", SystemMethods::RemoveFileExtension},
        {"CreateRegistrySubKey", CreateRegistrySubKey},
        {"GetRegistryKeyValue", GetRegistryKeyValue},
        {"SetRegistryKeyValue", SetRegistryKeyValue},
        {"GetAllRegistrySubKeys", GetAllRegistrySubKeys},
        {"GetAllRegistryKeyValueNames", GetAllRegistryKeyValueNames},
        {"DeleteRegistrySubKey", DeleteRegistrySubKey},
        {"DeleteRegistryValueName", DeleteRegistryValueName},
        {"GetIniKeyValue", GetIniKeyValue},
        {"SetIniKeyValue", SetIniKeyValue},
        {"GetAllIniSections", GetAllIniSections},
        {"GetAllIniKeys", GetAllIniKeys},
        {"DeleteIniKey", SystemMethods::DeleteIniKey},
        {"DeleteIniSection", SystemMethods::DeleteIniSection},
        {"RunProgram", SystemMethods::RunProgram},
        {"Idle", Idle},
        {"SetLocale", SystemMethods::SetLocale},
        {"GetFontCharsetList", SystemMethods::GetFontCharsetList},
        {"GetFontInfo", SystemMethods::GetFontInfo},
        {"GetDefFontEncoding", GetDefFontEncoding},
        {"SetDefFontEncoding", SetDefFontEncoding},
        {"GetEncodingForFamily", GetEncodingForFamily},
        {"GetSupportedEncodings", GetSupportedEncodings},
        {"IsEncodingSupported", IsEncodingSupported},
        {"SaveCurrPrintInfo", SystemMethods::SaveCurrPrintInfo},
        {"RestoreCurrPrintInfo", SystemMethods::RestoreCurrPrintInfo},
        {"FindWindow", SystemMethods::FindWindow},
        {"SendMessageToWindow", SystemMethods::SendMessageToWindow},
        {"SendMessageToControl", SystemMethods::SendMessageToControl},
        {"DrawMenuBar", SystemMethods::DrawMenuBar},
    };
    static constexpr const char* shown[] = {"WindowsDirectory",
                                            "CurrDirectory",
                                            "UserName",
                                            "ComputerName",
                                            "ScreenWidth",
                                            "ScreenHeight",
                                            "ScreenClientWidth",
                                            "ScreenClientHeight",
                                            "ScreenCaptionAreaHeight",
                                            "ErrorCode",
                                            "ErrorMsg",
                                            "PrinterList",
                                            "DefaultPrinter",
                                            "CurrentPrinter",
                                            "CurrPrintOrientation",
                                            "CurrPrintPaperSize",
                                            "CurrPrintScale",
                                            "CurrPrintNumCopies",
                                            "CurrPrintPaperSource",
                                            "CurrPrintQuality",
                                            "CurrPrintColor"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}
