#include "engine/run/system_variables.h"

#include "core/code_names.h"
#include "core/documents.h"
#include "core/program_info.h"
#include "core/status.h"
#include "core/strings.h"
#include "core/text.h"
#include "engine/client/engine_state.h"
#include "engine/run/execution.h"
#include "engine/run/identifiers.h"
#include "engine/run/run_state.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"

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

int32_t SetCell(THRSTR* run, DPKTSTR* packet, RunCell& cell) {
    return WantsValue(run) ? packet->SetInteger(cell.Get()) : packet->SetVarDataReference(&cell);
}

int32_t SetName(THRSTR* run, DPKTSTR* packet, const ENamedDoubleListObject* named) {
    char* name = named ? StrDup(named->Name()) : nullptr;
    if (!name) return packet->SetString("NoName");
    if (!run->GetPlatformEncodingMode()) ConvertToHostCharset(name);
    return packet->AdoptString(name);
}

int32_t AdoptKitText(DPKTSTR* packet, char* text) {
    return text ? packet->AdoptString(text) : packet->SetString("");
}

int32_t SetElementCatalog(DPKTSTR* packet) {
    const HostId document = ActiveDocumentOrBook();
    if (!document) return Status::ItemNotFound;
    ElementCatalogValue catalog{document, HostGetElementCatalog(document)};
    const int32_t status = packet->SetElementCatalog(&catalog);
    FreeMemory(catalog.list.items);
    return status;
}

int32_t AdoptNames(DPKTSTR* packet, HostStringList names) {
    return packet->AdoptStrings(&names);
}

int32_t SetObject(THRSTR* run, DPKTSTR* packet, ZymObjectInterface* object) {
    if (!object) return packet->SetNull();
    return WantsValue(run) ? packet->AttachZymObject(object)
                           : packet->MakeZymObjectReferenceTo(object);
}

int32_t SetErrorMessage(THRSTR* run, DPKTSTR* packet) {
    const int32_t code = run->GetErrorCode();
    if (code != Status::RegularExpressionError) return packet->SetString(ErrorCodeText(code));
    return packet->SetString(run->regexErrorText.empty() ? "Regular Expresssion Error"
                                                         : run->regexErrorText.c_str());
}

}  // namespace

int32_t SystemVariableCode(const char* name) {
    uint32_t found = 0;
    const int32_t code = LookupCodeByName(SystemVariableTable, name, &found);
    return found ? code : 1;
}

int32_t GetSystemVariable(THRSTR* run, int32_t code, DPKTSTR* packet) {
    switch (code) {
        case System::Session:
            return packet->SetId({0, 0});
        case System::ErrorCode:
            return SetCell(run, packet, run->errorCode);
        case System::ErrorMsg:
            return SetErrorMessage(run, packet);
        case System::FdkVersion:
            return packet->SetInteger(programInfo.hostVersion);
        case System::VersionMajor:
            return packet->SetInteger(programInfo.majorVersion);
        case System::VersionMinor:
            return packet->SetInteger(programInfo.minorVersion);
        case System::ProductRevision:
            return packet->SetString(programInfo.revisionText.c_str());
        case System::BuildNumber:
            return packet->SetInteger(programInfo.buildNumber);
        case System::Quote:
            return packet->SetString("'");
        case System::BackSlash:
        case System::DirSep:
            return packet->SetString("\\");
        case System::ClientDir:
            return AdoptKitText(packet, HostGetClientDirectory());
        case System::CharTab:  // a backspace, and scripts rely on it
            return packet->SetString("\b");
        case System::CharCr:
            return packet->SetString("\r");
        case System::CharLf:
            return packet->SetString("\n");
        case System::ThisProc:
            return packet->SetString(run->currentProcedure && run->currentProcedure->Name()
                                         ? run->currentProcedure->Name()
                                         : "NoName");
        case System::ThisScript:
            return SetName(run, packet, execution.script);
        case System::MainScript:
            return SetName(run, packet, execution.mainScript);
        case System::TextItemNames:
            return AdoptNames(packet, TextItemNameList());
        case System::NotificationNames:
            return AdoptNames(packet, NotificationNameList());
        case System::CharPropChangeNames:
            return AdoptNames(packet, CharPropsFlagNameList());
        case System::InstallName:
            return SetName(run, packet, run);
        case System::EltCat:
            return SetElementCatalog(packet);
        case System::ClientName:
            return AdoptKitText(packet, HostGetClientName());
        case System::InstalledScripts:
            return AdoptNames(packet, engineState->GetInstalledScriptNames(true, true));
        case System::InstalledStandardScripts:
            return AdoptNames(packet, engineState->GetInstalledScriptNames(true, false));
        case System::InstalledEventScripts:
            return AdoptNames(packet, engineState->GetInstalledScriptNames(false, true));
        case System::Args:
            return SetObject(run, packet, GetArgListObject(&run->dataSpace));
        case System::Null:
            return packet->SetNull();
        case System::PlatformEncodingMode:
            return SetCell(run, packet, run->platformEncodingMode);
        case System::DeclareVarMode:
            return SetCell(run, packet, run->declareVarMode);
        case System::QuickEvalMode:
            return SetCell(run, packet, run->quickEvalMode);
        case System::ShortLogicalEvalMode:
            return SetCell(run, packet, run->shortLogicalEvalMode);
        case System::EDefKyxVM:
            return run->defaultVMObject ? packet->AttachZymObject(run->defaultVMObject.get())
                                        : packet->SetNull();
        default:
            return Status::VariableNotFound;
    }
}
