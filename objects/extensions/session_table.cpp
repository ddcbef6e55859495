#include "base/program_info.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/text_settings.h"
#include "engine/client/event_delivery.h"
#include "engine/state/engine_state.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "hostkit/encodings.h"
#include "objects/extensions/callback_tables.h"
#include "objects/extensions/cells.h"
#include "objects/extensions/library_object.h"
#include "objects/extensions/safe_entry.h"
#include "values/engine_services.h"

namespace {

// ---- What libraries know ----

// A library keeps the run and the script that its object was made in.
template <class Target>
class KnownTargets {
  public:
    void Add(Target* target) {
        if (!target || (!known_.empty() && known_.back().Get() == target)) return;
        std::erase_if(known_, [=](const auto& link) { return !link || link.Get() == target; });
        known_.emplace_back(target);
    }
    bool Has(Target* target) const {
        return target &&
               std::ranges::any_of(known_, [=](const auto& link) { return link.Get() == target; });
    }

  private:
    std::vector<Link<Target>> known_;
};
KnownTargets<THRSTR> knownRuns;
KnownTargets<SharedScript> knownScripts;

}  // namespace

void ShowToLibrary(THRSTR* run) {
    knownRuns.Add(run);
    if (run) knownScripts.Add(run->currentScript);
}
THRSTR* FromLibrary(THRSTR* run) {
    return knownRuns.Has(run) ? run : engineServices.currentRun();
}
ZymScript* FromLibrary(ZymScript* script) {
    return knownScripts.Has(SharedScript::Of(script)) ? script : nullptr;
}

namespace {

// ---- Calls of scripts ----

// The variables of a call. Their cells are used up; one of them may stand there twice.
class CallVariables {
  public:
    explicit CallVariables(extension::NamedArgList* list) {
        if (!list || !list->items || list->count < 1) return;
        const std::span items(list->items, list->count);
        for (const extension::NamedArg& item : items)
            variables_.push_back({View(item.name), ValueIn(item.value)});
        for (extension::NamedArg& item : items)
            ReleaseDataPacket(std::exchange(item.value, nullptr));
    }
    operator Arguments() { return variables_; }

  private:
    std::vector<NamedArgument> variables_;
};

int32_t CallSubReference(THRSTR* run, extension::DataPacket* routine,
                         extension::NamedArgList* list) {
    if (!run || !routine) return 0;
    const Value called = ValueIn(routine->packet);
    CallVariables variables(list);
    const ResidentHold hold(run);
    const EventScope event(run);
    return run->CallSubReference(called, variables);
}

DPKTSTR* RunRoutine(THRSTR* run, ZymScript* script, const char* routine,
                    extension::NamedArgList* list) {
    if (!run || !script || !routine) return nullptr;
    CallVariables variables(list);
    const ResidentHold hold(run);
    int32_t returned = 0;
    run->RunProcWithArgs(script, routine, &returned, variables);
    return AcquireDataPacket(Value(returned));
}

// A library calls this before and after it shows a form, with what it was given before as the
// second value: not 0 when the form opened from another one.
int32_t SwapRunDebugSuppress(THRSTR* run, int32_t suppress) {
    execution.waitsForUser = suppress && !execution.waitsForUser;
    return run && run->debugger ? std::exchange(run->debugger->suppressed, suppress) : 0;
}

// ---- Texts ----

int32_t ConversionEncoding(THRSTR* run) {
    return static_cast<int32_t>(
        GetRunConversionEncoding(run && run->GetPlatformEncodingMode() != 0));
}

// FrameRoman is the host's; a run's texts are in the Windows code page then.
uint32_t EncodingForWide(THRSTR* run) {
    const auto encoding = static_cast<uint32_t>(ConversionEncoding(run));
    return encoding ? encoding : HostEncoding::Ansi;
}

// With room for two more characters.
uint16_t* ToWide(THRSTR* run, const char* text) {
    const std::wstring wide = HostTextToWide(View(text), EncodingForWide(run));
    auto* copy = static_cast<uint16_t*>(AllocZeroedArray(wide.size() + 2, sizeof(uint16_t)));
    if (copy) std::copy(wide.begin(), wide.end(), copy);
    return copy;
}

char* FromWide(THRSTR* run, const uint16_t* text) {
    const std::wstring_view wide(text ? reinterpret_cast<const wchar_t*>(text) : L"");
    return StrDup(HostTextFromWide(wide, EncodingForWide(run)));
}

void AddTextFunctions(extension::SessionCallbacks& table) {
    table.SessionApiCharByteLength = Entry<GetCharByteLength>;
    table.SessionApiEncodeChar = Entry<EncodeCharCode>;
    table.SessionApiDecodeChar = Entry<DecodeCharCode>;
    table.SessionApiNextChar = Entry<GetNextChar>;
    table.SessionApiPrevChar = Entry<GetPrevChar>;
    table.SessionApiCopyChar = Entry<CopyCharAt>;
    table.SessionApiCompareChar = Entry<CompareCharAt>;
    table.SessionApiCharPointer = Entry<GetCharPointer>;
    table.SessionApiDupChar = Entry<DupCharAt>;
    table.SessionApiCharIndex = Entry<GetCharIndex>;
    table.SessionApiCountChars = Entry<CountChars>;
    table.SessionApiCharsByteLength = Entry<GetCharsByteLength>;
    table.SessionApiCompareText = Entry<CompareText>;
    table.SessionApiCompareTextNoCase = Entry<CompareTextNoCase>;
    table.SessionApiCompareTextN = Entry<CompareTextN>;
    table.SessionApiCompareTextNNoCase = Entry<CompareTextNNoCase>;
    table.SessionApiTextEquals =
        Entry<[](const char* a, const char* b, int32_t) { return TextEquals(a, b); }>;
    table.SessionApiTextEqualsNoCase =
        Entry<[](const char* a, const char* b, int32_t) { return TextEqualsNoCase(a, b); }>;
    table.SessionApiTextEqualsN = Entry<TextEqualsN>;
    table.SessionApiTextEqualsNNoCase = Entry<TextEqualsNNoCase>;
    table.SessionApiToHostCharset = Entry<ConvertToHostCharset>;
    table.SessionApiFromHostCharset = Entry<ConvertFromHostCharset>;
    table.SessionApiUpperCaseChar = Entry<UpperCaseChar>;
    table.SessionApiLowerCaseChar = Entry<LowerCaseChar>;
    table.SessionApiUpperCaseCopy = Entry<UpperCaseCopy>;
    table.SessionApiLowerCaseCopy = Entry<LowerCaseCopy>;
    table.SessionApiSubstring = Entry<SubstringByChars>;
    table.SessionApiDeleteChars = Entry<DeleteChars>;
    table.SessionApiInsertText = Entry<InsertTextAt>;
    table.SessionApiToWide = Entry<ToWide>;
    table.SessionApiFromWide = Entry<FromWide>;
}

// ---- The table ----

extension::SessionCallbacks MakeTable() {
    extension::SessionCallbacks table{1, 10};
    AddTextFunctions(table);
    table.SessionApiPrint = Entry<[](const char* text) {
        if (text) programServices.printToConsole(text);
        return 0;
    }>;
    table.SessionApiAlert = Entry<[](const char* message, int32_t type) {
        ConvAlert(message, type);
        return 0;
    }>;
    table.SessionApiRunRoutine = Entry<RunRoutine>;
    table.SessionApiCallSubReference = Entry<CallSubReference>;
    table.SessionApiRegisterObject = Entry<NewWinDllZymObject>;
    table.SessionApiGetObjectHandle = Entry<GetWinDllObjectHandle>;
    table.SessionApiUnregisterObject = Entry<MarkWinDllObjectDeleted>;
    table.SessionApiFindFile = Entry<[](const char* name, const char* extensions) -> char* {
        if (!engineState || !name) return nullptr;
        const std::string path = engineState->FindFileOnSearchPath(name, extensions);
        return path.empty() ? nullptr : StrDup(path);
    }>;
    table.SessionApiSwapDebugSuppress = Entry<SwapRunDebugSuppress>;
    table.SessionApiEncodingMode = Entry<[] { return textSettings.EncodingMode; }>;
    table.SessionApiConversionEncoding = Entry<ConversionEncoding>;
    return table;
}

}  // namespace

const extension::SessionCallbacks& SessionTable() {
    static const extension::SessionCallbacks table = MakeTable();
    return table;
}
