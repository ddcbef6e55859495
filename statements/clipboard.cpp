// Clear, Copy, Cut and Paste, and the clipboard's stack.
#include <optional>

#include "engine/language/statement_code.h"
#include "engine/run/executor.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"

namespace {

// What a keyword asks of the host, and of which statements it can be asked.
struct ClipboardKeyword {
    const char* name;
    uint32_t flag;
    bool clearAndCut;
    bool copy;
    bool paste;
};
constexpr ClipboardKeyword Keywords[] = {
    {"Interactive", 1, true, true, true},         {"CutTableCells", 2, true, false, false},
    {"CutTblCells", 2, true, false, false},       {"DontDeleteHiddenText", 4, true, false, true},
    {"DontDeleteHidden", 4, true, false, true},   {"InsertBelowRight", 8, false, false, true},
    {"VisibleOnly", 16, true, true, true},        {"ReplaceCells", 32, false, false, true},
    {"DontApplyAllRows", 64, false, false, true},
};

int32_t ParseClipboardKeyword(int32_t statement, const char* word, uint32_t* flags) {
    for (const ClipboardKeyword& each : Keywords) {
        if (!StrEqualNoCase(each.name, word)) continue;
        const bool isUsed = statement == StatementCode::Copy    ? each.copy
                            : statement == StatementCode::Paste ? each.paste
                                                                : each.clearAndCut;
        if (isUsed) *flags |= each.flag;
        return 0;
    }
    TellKnownNames(word, Keywords);
    return Status::ItemNotFound;
}

// The text of the range instead of what the user has selected.
int32_t SelectRange(const TextRangeValue& text, HostId* document) {
    const auto& [begin, end] = text.range;
    if (!text.document || !begin.object || !end.object) return Status::MissingObject;
    if (const int32_t status = JoinDocument(document, text.document)) return status;
    return HostErrorOf(HostSetTextRange, *document, *document, PropertyCode::TextSelection,
                       text.range);
}

struct Clipping {
    ZymCommand* command;
    HostId document = 0;
    std::optional<TextRangeValue> text;
    uint32_t flags = 0;
};
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, Clipping& clipping) {
    return TakeRange(run, option, &clipping.text.emplace());
}
int32_t TakeKeyword(THRSTR* run, ZymCommandOption& option, Clipping& clipping) {
    ZymCommand* const command = clipping.command;
    if (!ParseClipboardKeyword(command->code, option.value.c_str(), &clipping.flags)) return 0;
    return ReportCommandParmError(run, command, &option, "Invalid Clipboard Option");
}
int32_t TakeKeywords(THRSTR* run, ZymCommandOption& option, Clipping& clipping) {
    OwnedRecord<HostStringList> keywords;
    int32_t status = TakeOption<GetArgAsStrings>(run, option, &keywords);
    for (uint32_t i = 0; !status && i < keywords.record.count; ++i)
        status = ParseClipboardKeyword(clipping.command->code, keywords.record.items[i],
                                       &clipping.flags);
    return status;
}

int32_t ClipboardTextCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Clipping> Options[] = {
        {"DocObject", FillDocument<&Clipping::document>},
        {"TextRange", TakeRange},
        {"Options", TakeKeywords},
        {PositionalOptionName, TakeKeyword},
    };
    Clipping asked{command};
    auto& document = asked.document;
    int32_t status = FillFromOptions(run, command, Options, asked, word);
    if (!status)
        status = asked.text ? SelectRange(*asked.text, &document) : NeedDocument(&document);
    if (status) return status;
    switch (command->code) {
        case StatementCode::Clear:
            return HostClearSelection(document, asked.flags);
        case StatementCode::Copy:
            return HostCopySelection(document, asked.flags);
        case StatementCode::Cut:
            return HostCutSelection(document, asked.flags);
    }
    return HostPaste(document, asked.flags);
}

struct ChangeBars {
    HostId document = 0;
};

int32_t ClearChangeBarsCommand(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<ChangeBars> Options[] = {
        {"DocObject", FillDocument<&ChangeBars::document>}};
    ChangeBars bars;
    int32_t status = FillFromOptions(run, command, Options, bars, word);
    if (!status) status = NeedDocument(&bars.document);
    return status ? status : HostClearChangeBars(bars.document);
}

constexpr FormRow Forms[] = {
    {"Text", ClipboardTextCommand},
    {"TextSelection", ClipboardTextCommand},
    {"ChangeBars", ClearChangeBarsCommand},
};

}  // namespace

int32_t ExecClipboardCommand(THRSTR* run, ZymCommand* command) {
    return RunForm(run, command, Forms, "");
}
int32_t ExecPopClipboardCommand(THRSTR* run, ZymCommand* command) {
    const int32_t status = IgnoreOptions(run, command);
    return status ? status : HostErrorOf(HostPopClipboard);
}
int32_t ExecPushClipboardCommand(THRSTR* run, ZymCommand* command) {
    const int32_t status = IgnoreOptions(run, command);
    return status ? status : HostErrorOf(HostPushClipboard);
}
