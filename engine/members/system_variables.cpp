#include "engine/members/system_variables.h"

#include "base/code_names.h"
#include "base/program_info.h"
#include "base/status.h"
#include "base/strings.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "values/documents.h"

namespace {

namespace System {
enum {
    Session = 2,
    ErrorCode,
    ErrorMsg,
    FdkVersion,
    VersionMajor,
    VersionMinor,
    ProductRevision,
    BuildNumber,
    Quote,
    BackSlash,
    ClientDir,
    CharTab = 14,
    CharCr,
    CharLf,
    ThisProc,
    ThisScript,
    MainScript,
    TextItemNames,
    NotificationNames,
    CharPropChangeNames,
    InstallName,
    DirSep,
    EltCat,
    ClientName,
    InstalledScripts,
    InstalledStandardScripts,
    InstalledEventScripts,
    Args,
    Null,
    PlatformEncodingMode,
    DeclareVarMode,
    QuickEvalMode,
    ShortLogicalEvalMode,
    EDefKyxVM
};
}  // namespace System

constexpr CodeNameRow SystemVariableTable[] = {
    {System::Session, "Session"},
    {System::ErrorCode, "ErrorCode"},
    {System::ErrorMsg, "ErrorMsg"},
    {System::FdkVersion, "FdkVersion"},
    {System::VersionMajor, "DvqVersionMajor"},
    {System::VersionMinor, "DvqVersionMinor"},
    {System::ProductRevision, "ProductRevision"},
    {System::BuildNumber, "DvqBuildNumber"},
    {System::Quote, "Quote"},
    {System::BackSlash, "BackSlash"},
    {System::BackSlash, "BKSL"},
    {System::ClientDir, "ClientDir"},
    {System::CharTab, "CharTab"},
    {System::CharCr, "CharCr"},
    {System::CharLf, "CharLf"},
    {System::ThisProc, "ThisProc"},
    {System::ThisScript, "ThisScript"},
    {System::MainScript, "MainScript"},
    {System::TextItemNames, "TextItemNameList"},
    {System::NotificationNames, "NotificationNameList"},
    {System::CharPropChangeNames, "CharPropChangeNameList"},
    {System::InstallName, "InstallName"},
    {System::DirSep, "PlatDirSep"},
    {System::DirSep, "DirSep"},
    {System::DirSep, "FolderSep"},
    {System::EltCat, "EltCat"},
    {System::ClientName, "ClientName"},
    {System::InstalledScripts, "InstalledScriptList"},
    {System::InstalledStandardScripts, "InstalledStandardScriptList"},
    {System::InstalledEventScripts, "InstalledEventScriptList"},
    {System::Args, "Args"},
    {System::Null, "Null"},
    {System::PlatformEncodingMode, "PlatformEncodingMode"},
    {System::DeclareVarMode, "DeclareVarMode"},
    {System::QuickEvalMode, "QuickEvalMode"},
    {System::ShortLogicalEvalMode, "ShortLogicalEvalMode"},
    {System::EDefKyxVM, "EDefKyxVM"},
    {0, nullptr},
};

Value NameOf(THRSTR* run, const ENamedDoubleListObject* named) {
    if (!named || !named->Name()) return Value("NoName");
    return Value(run->FromEngineText(named->Name()));
}

Result GetElementCatalog() {
    const HostId document = ActiveDocumentOrBook();
    if (!document) return Failure{Status::ItemNotFound};
    return Value::Adopt<DataType::ElementCatalog>({document, HostGetElementCatalog(document)});
}

Value NamesOf(const HostStringList& names) {
    return Value::Adopt<DataType::Strings>(names);
}

Value InstalledScripts(THRSTR* run, bool standardScripts, bool eventScripts) {
    std::vector<std::string> names =
        engineState->GetInstalledScriptNames(standardScripts, eventScripts);
    for (std::string& name : names) name = run->FromEngineText(std::move(name));
    return NamesOf(MakeHostStringList(names));
}

Value ErrorMessageOf(int32_t code) {
    if (code == Status::RegularExpressionError) return Value("Regular Expresssion Error");
    return Value(ErrorCodeText(code));
}

}  // namespace

int32_t SystemVariableCode(const char* name) {
    uint32_t found = 0;
    const int32_t code = LookupCodeByName(SystemVariableTable, name, &found);
    return found ? code : 1;
}

EVarData* FindSystemCell(THRSTR* run, int32_t code) {
    switch (code) {
        case System::ErrorCode:
            return &run->errorCode;
        case System::PlatformEncodingMode:
            return &run->platformEncodingMode;
        case System::DeclareVarMode:
            return &run->declareVarMode;
        case System::QuickEvalMode:
            return &run->quickEvalMode;
        case System::ShortLogicalEvalMode:
            return &run->shortLogicalEvalMode;
    }
    return nullptr;
}

Result GetSystemVariable(THRSTR* run, int32_t code) {
    if (EVarData* cell = FindSystemCell(run, code)) return cell->GetData();
    switch (code) {
        case System::Session:
            return Value(IdValue{0, 0});
        case System::ErrorMsg:
            return ErrorMessageOf(run->GetErrorCode());
        case System::FdkVersion:
            return Value(programInfo.hostVersion);
        case System::VersionMajor:
            return Value(programInfo.majorVersion);
        case System::VersionMinor:
            return Value(programInfo.minorVersion);
        case System::ProductRevision:
            return Value(programInfo.revisionText);
        case System::BuildNumber:
            return Value(programInfo.buildNumber);
        case System::Quote:
            return Value("'");
        case System::BackSlash:
        case System::DirSep:
            return Value("\\");
        case System::ClientDir:
            return Value::FromHeapText(ConvGetClientDirectory());
        case System::CharTab:  // a backspace, and scripts rely on it
            return Value("\b");
        case System::CharCr:
            return Value("\r");
        case System::CharLf:
            return Value("\n");
        case System::ThisProc:
            return Value(run->currentProcedure && run->currentProcedure->Name()
                             ? run->currentProcedure->Name()
                             : "NoName");
        case System::ThisScript:
            return NameOf(run, execution.script);
        case System::MainScript:
            return NameOf(run, execution.mainScript);
        case System::TextItemNames:
            return NamesOf(TextItemNameList());
        case System::NotificationNames:
            return NamesOf(NotificationNameList());
        case System::CharPropChangeNames:
            return NamesOf(CharPropsFlagNameList());
        case System::InstallName:
            return NameOf(run, run);
        case System::EltCat:
            return GetElementCatalog();
        case System::ClientName:
            return Value::FromHeapText(ConvGetClientName());
        case System::InstalledScripts:
            return InstalledScripts(run, true, true);
        case System::InstalledStandardScripts:
            return InstalledScripts(run, true, false);
        case System::InstalledEventScripts:
            return InstalledScripts(run, false, true);
        case System::Args:
            return Value(GetArgListObject(run->dataSpace));
        case System::Null:
            return Value();
        case System::EDefKyxVM:
            return Value(run->defaultVMObject.get());
        default:
            return Failure{Status::VariableNotFound};
    }
}
