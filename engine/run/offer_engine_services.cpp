#include "engine/run/offer_engine_services.h"

#include "base/program_info.h"
#include "engine/language/report_output.h"
#include "engine/members/identifiers.h"
#include "engine/members/members.h"
#include "engine/state/engine_state.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "engine/state/struct_contexts.h"
#include "host/operations/host_calls.h"
#include "host/operations/struct_functions.h"
#include "host/symbols/symbols.h"
#include "values/engine_services.h"
#include "values/structure.h"

static ScriptProcedure FindProcedure(THRSTR* run, std::string_view name) {
    ZymScript* script = run ? run->currentScript : nullptr;
    if (!script) return {};
    return {std::string(View(script->Name())), script, script->FindProc(name)};
}

// A parameter by reference that got a value can't be assigned.
static int32_t AssignToReference(THRSTR* run, const Value& reference, Value value) {
    if (!reference.IsReference() && !reference.Is(DataType::ZymObject))
        return Status::InvalidDataType;
    return AssignThroughPointer(run, reference, {}, std::move(value));
}

static const char* FontName(FontPart part, uint32_t place) {
    const int32_t index = static_cast<int32_t>(place);
    if (!engineState) return nullptr;
    switch (part) {
        case FontPart::Family:
            return engineState->GetFontFamilyName(index);
        case FontPart::Variation:
            return engineState->GetFontVariationName(index);
        case FontPart::Weight:
            return engineState->GetFontWeightName(index);
        default:
            return engineState->GetFontAngleName(index);
    }
}

static StructObjectNames StructReadNames(uint64_t object) {
    const HostReadEvent* event = GetStructReadContext(execution.run, object);
    return {SrObjNameByCode(StructApiGetReadCVObjType(object)),
            event ? SrEvtNameByCode(event->type) : nullptr};
}
static StructObjectNames StructWriteNames(uint64_t object) {
    const HostWriteEvent* event = GetStructWriteContext(execution.run, object);
    return {SwObjNameByCode(StructApiGetWriteCVObjType(object)),
            event ? SwEvtNameByCode(event->type) : nullptr};
}

void OfferEngineServices() {
    EngineServices& services = engineServices;
    services.currentRun = [] { return execution.run; };
    services.setErrorCode = [](THRSTR* run, int32_t code) { run->SetErrorCode(code); };
    services.warn = [](THRSTR* run, const std::string& text) {
        if (run) run->Warn(text);
    };
    services.mustDeclareVariables = [](THRSTR* run) { return run->GetDeclareVarMode() != 0; };
    programServices.usesPlatformEncoding = [] {
        return execution.run && execution.run->GetPlatformEncodingMode() != 0;
    };
    services.findProcedure = FindProcedure;
    services.channelFileName = [](int32_t channel) {
        return execution.run ? execution.run->GetChannelFileName(channel) : nullptr;
    };
    services.fontName = FontName;
    services.structReadNames = StructReadNames;
    services.structWriteNames = StructWriteNames;
    services.assignThrough = AssignToReference;
    services.isReservedName = IsReservedName;
    services.newArgListObject = [](ZymParmDataSpace* parameters) -> ZymObjectInterface* {
        return new ArgListZymObject(parameters);
    };
    services.readHostText = [](uint32_t document, uint32_t object, uint32_t property) {
        return ConvGetString(document, object, property);
    };
    services.markServiceObjects = [] {
        if (engineState) engineState->MarkObjectSingletons();
    };
    programServices.printToConsole = [](const char* text) { ReportToConsole(text); };
    programServices.showNote = [](const char* text) { ReportInAlert(text, AlertStyle::Note); };
}
