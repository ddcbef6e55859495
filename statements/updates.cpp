// Update, Print and Generate: FrameMaker's own operations on whole documents and books.
#include <algorithm>

#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"
#include "statements/operation_parameters.h"

namespace {

// ---- Update of a document ----

using StepCall = int32_t(HostId document);
template <const auto& Call>
int32_t Do(HostId document) {
    return Call(document);
}
// In the order in which they are carried out, behind the cross-references.
constexpr StepCall* Steps[] = {
    Do<HostRedisplay>,
    Do<HostReformat>,
    Do<HostRehyphenate>,
    Do<HostResetEquationSettings>,
    Do<HostResetReferenceFrames>,
    Do<HostRestartParagraphNumbering>,
    Do<HostUpdateVariables>,
};

struct DocumentUpdate {
    ZymCommand* command;
    HostId document = 0;
    bool steps[std::size(Steps)] = {};
    bool xrefs = false;
    uint32_t xrefFlags = 0;
    bool insets = false;
    HostId inset = 0;  // 0: all
};

int32_t TakeInset(THRSTR* run, ZymCommandOption& option, DocumentUpdate& update) {
    IdValue inset{};
    if (int32_t status = TakeOption<GetArgAsId>(run, option, &inset)) return status;
    if (!inset.object) return Status::MissingObject;  // not all of them
    update.insets = true;
    update.inset = HostTypeOf(inset.object) == ObjectType::Doc ? 0 : inset.object;
    return JoinDocument(&update.document, DocumentOf(inset));
}

template <const auto& Call>
int32_t RequestStep(THRSTR*, ZymCommandOption&, DocumentUpdate& update) {
    constexpr StepCall* step = Do<Call>;
    update.steps[std::ranges::find(Steps, step) - Steps] = true;
    return 0;
}
// With a value a word changes nothing.
template <const auto& Call>
constexpr OptionRow<DocumentUpdate> StepRow(const char* name) {
    return {name, Ignore, RequestStep<Call>};
}
template <uint32_t Flag>
constexpr OptionRow<DocumentUpdate> XRefRow(const char* name) {
    return {name, Ignore, AddFlag<&DocumentUpdate::xrefFlags, Flag>};
}

constexpr OptionRow<DocumentUpdate> UpdateOptions[] = {
    {PositionalOptionName, Miss},
    {"DocObject", FillDocument<&DocumentUpdate::document>},
    {"BookObject", Ignore},
    {"Book", Ignore},
    StepRow<HostRedisplay>("REDISPLAY"),
    StepRow<HostReformat>("FORMATTING"),
    StepRow<HostRehyphenate>("HYPHENATING"),
    StepRow<HostResetEquationSettings>("RESETEQUATIONSETTINGS"),
    StepRow<HostResetEquationSettings>("RESETEQNSETTINGS"),
    StepRow<HostResetReferenceFrames>("RESETREFFRAMES"),
    StepRow<HostRestartParagraphNumbering>("RESTARTPGFNUMS"),
    StepRow<HostUpdateVariables>("VARIABLES"),
    {"TextInset", TakeInset, SetField<&DocumentUpdate::insets, true>},
    {"XRef", Ignore, SetField<&DocumentUpdate::xrefs, true>},
    {"XRefs", Ignore, SetField<&DocumentUpdate::xrefs, true>},
    XRefRow<8>("FORCEUPDATE"),
    XRefRow<1>("INTERNAL"),
    XRefRow<2>("OPENDOCS"),
    XRefRow<4>("CLOSEDDOCS"),
    XRefRow<7>("EVERYTHING"),
};

int32_t UpdateDocument(THRSTR* run, ZymCommand* command) {
    DocumentUpdate update{command};
    int32_t status = FillFromOptions(run, command, UpdateOptions, update, nullptr);
    if (!status) status = NeedDocument(&update.document);
    if (status) return status;

    // All are carried out; the first failure counts.
    if (update.xrefs) status = HostUpdateXRefs(update.document, update.xrefFlags);
    for (size_t i = 0; i < std::size(Steps); ++i)
        if (update.steps[i]) KeepFirstFailure(status, Steps[i](update.document));
    if (update.insets) {
        HostSetError(0);
        HostUpdateTextInset(update.document, update.inset);
        KeepFirstFailure(status, HostError());
    }
    return status;
}

// ---- Update of a book ----

struct BookUpdate {
    OwnedRecord<HostPropValList> list;
    HostId book = 0;
    ReturnTargets returns;
};

int32_t UpdateWholeBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<BookUpdate> Options[] = {
        {"Invisible", nullptr, SetParameter<UpdateBookParameter::MakeVisible, 0>},
        {"Visible", nullptr, SetParameter<UpdateBookParameter::MakeVisible, 1>},
        {"BookObject", FillDocument<&BookUpdate::book>},
        {"ReturnStatus", FillReturned<&ReturnTargets::status>},
    };
    HostSetError(0);
    BookUpdate update{.list = OwnedRecord(ConvGetUpdateBookDefaults())};
    if (HostError()) return Status::MemoryFailure;
    SetParamInt(update.list.record, UpdateBookParameter::AlertUserAboutFailure, 1);
    int32_t status = FillFromOperationOptions(run, command, Options, update, word,
                                              {ScriptParamKind::UpdateBook, ObjectType::Book});
    if (status) return status;
    HostId book = update.book;
    if (!book) book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (!book) {
        run->Warn("There is no book to update");
        return 0;
    }

    OwnedRecord<HostPropValList> returned;
    status = HostErrorOf(ConvUpdateBook, book, update.list.record, &returned.record);
    if (!status) status = ApplyPropertyOptions(run, command, book, book);
    KeepFirstFailure(status,
                     AssignReturned(run, update.returns, &returned.record, UpdateBookStatusNames));
    return status;
}

int32_t UpdateBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    return KeepAsErrorCode(run, UpdateWholeBook(run, command, word));
}

// ---- Print ----

struct Printing {
    HostId document = 0;
};

int32_t PrintDocOrBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Printing> Options[] = {
        {"DocObject", FillDocument<&Printing::document>},
        {"BookObject", FillDocument<&Printing::document>},
    };
    Printing printing;
    int32_t status = FillFromOptions(run, command, Options, printing, word);
    if (!status) status = NeedDocument(&printing.document, ActiveAfter(word));
    return status ? status : HostPrint(printing.document);
}

int32_t PrintNothing(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    ReportIgnoredOption(run, command, *word);
    return 0;
}

// ---- Generate ----

struct Generation {
    ZymCommand* command;
    HostId book = 0;
    bool isInteractive = false;
    bool isVisible = true;
};

int32_t GenerateBookFiles(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr OptionRow<Generation> Options[] = {
        {"BookObject", FillDocument<&Generation::book>},
        {"Interactive", nullptr, SetField<&Generation::isInteractive, true>},
        {"NonInteractive", nullptr, SetField<&Generation::isInteractive, false>},
        {"Invisible", nullptr, SetField<&Generation::isVisible, false>},
        {"Visible", nullptr, SetField<&Generation::isVisible, true>},
        {PositionalOptionName, Miss},
    };
    Generation asked{command};
    int32_t status = FillFromOptions(run, command, Options, asked, word);
    if (!status) status = NeedDocument(&asked.book, PropertyCode::ActiveBook);
    return status ? status
                  : HostGenerateBookFiles(asked.book, asked.isInteractive, asked.isVisible);
}

constexpr FormRow UpdateForms[] = {{"Book", UpdateBook}};
constexpr FormRow PrintForms[] = {
    {"Document", PrintDocOrBook}, {"Book", PrintDocOrBook}, {"TextFile", PrintNothing}};
constexpr FormRow GenerateForms[] = {{"BookFiles", GenerateBookFiles}};

}  // namespace

int32_t ExecUpdateCommand(THRSTR* run, ZymCommand* command) {
    StatementForm* form = FindForm(command, UpdateForms);
    return form ? form(run, command, command->options.first) : UpdateDocument(run, command);
}
int32_t ExecPrintCommand(THRSTR* run, ZymCommand* command) {
    StatementForm* form = FindForm(command, PrintForms);
    return form ? form(run, command, command->options.first)
                : PrintDocOrBook(run, command, nullptr);
}
int32_t ExecGenerateCommand(THRSTR* run, ZymCommand* command) {
    StatementForm* form = FindForm(command, GenerateForms);
    return form ? form(run, command, command->options.first)
                : GenerateBookFiles(run, command, nullptr);
}
