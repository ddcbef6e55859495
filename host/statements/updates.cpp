// Update, Print and Generate: FrameMaker's own operations on whole documents and books.
#include "engine/run/run_state.h"
#include "host/operations/host_calls.h"
#include "host/statements/forms.h"
#include "host/statements/operation_parameters.h"
#include "host/statements/statements.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"

namespace {

// ---- Update of a document ----

template <const auto& Call>
int32_t Do(HostId document) {
    return Call(document);
}
// In the order in which they are carried out, behind the cross-references.
constexpr int32_t (*Steps[])(HostId document) = {
    Do<HostRedisplay>,
    Do<HostReformat>,
    Do<HostRehyphenate>,
    Do<HostResetEquationSettings>,
    Do<HostResetReferenceFrames>,
    Do<HostRestartParagraphNumbering>,
    Do<HostUpdateVariables>,
};

namespace UpdateWord {
// The codes from 0 on are those steps.
enum : int32_t { Document = 20, Book, Word, TextInset, XRefs, XRefFlags = 100 };
}  // namespace UpdateWord
constexpr CodeNameRow UpdateWords[] = {
    {UpdateWord::Word, PositionalOptionName},
    {UpdateWord::Document, "DOCOBJECT"},
    {UpdateWord::Book, "BOOKOBJECT"},
    {UpdateWord::Book, "BOOK"},
    {0, "REDISPLAY"},
    {1, "FORMATTING"},
    {2, "HYPHENATING"},
    {3, "RESETEQUATIONSETTINGS"},
    {3, "RESETEQNSETTINGS"},
    {4, "RESETREFFRAMES"},
    {5, "RESTARTPGFNUMS"},
    {6, "VARIABLES"},
    {UpdateWord::TextInset, "TEXTINSET"},
    {UpdateWord::XRefs, "XREF"},
    {UpdateWord::XRefs, "XREFS"},
    {UpdateWord::XRefFlags + 8, "FORCEUPDATE"},
    {UpdateWord::XRefFlags + 1, "INTERNAL"},
    {UpdateWord::XRefFlags + 2, "OPENDOCS"},
    {UpdateWord::XRefFlags + 4, "CLOSEDDOCS"},
    {UpdateWord::XRefFlags + 7, "EVERYTHING"},
    {0, nullptr},
};

struct DocumentUpdate {
    HostId document = 0;
    bool steps[std::size(Steps)] = {};
    bool xrefs = false;
    uint32_t xrefFlags = 0;
    bool insets = false;
    HostId inset = 0;  // 0: all
};

bool RequestUpdate(DocumentUpdate& update, const char* word) {
    uint32_t found = 0;
    const int32_t code = LookupCodeByName(UpdateWords, word, &found);
    if (!found || code == UpdateWord::Document || code == UpdateWord::Book ||
        code == UpdateWord::Word)
        return false;
    if (code >= UpdateWord::XRefFlags)
        update.xrefFlags |= static_cast<uint32_t>(code - UpdateWord::XRefFlags);
    else if (code == UpdateWord::XRefs)
        update.xrefs = true;
    else if (code == UpdateWord::TextInset)
        update.insets = true;
    else
        update.steps[code] = true;
    return true;
}

int32_t UpdateDocument(THRSTR* run, ZymCommand* command) {
    DocumentUpdate update;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        switch (code) {
            case UpdateWord::Document:
                return TakeDocument(run, option, &update.document);
            case UpdateWord::TextInset: {
                IdValue inset{};
                if (int32_t status = TakeOption<GetArgAsId>(run, option, &inset)) return status;
                if (!inset.object) return Status::MissingObject;  // not all of them
                update.insets = true;
                update.inset = HostTypeOf(inset.object) == ObjectType::Doc ? 0 : inset.object;
                return JoinDocument(&update.document, DocumentOf(inset));
            }
            case UpdateWord::Word:
                if (RequestUpdate(update, option.value.c_str())) return 0;
                return MissingParameter(run, command, option.value.c_str());
        }
        return 0;
    };
    int32_t status = WalkOptions(run, command, UpdateWords, take);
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

int32_t UpdateWholeBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    HostSetError(0);
    OwnedRecord<HostPropValList> list(ConvGetUpdateBookDefaultParams());
    if (HostError()) return Status::MemoryFailure;
    SetParamInt(list.record, UpdateBookParameter::AlertUserAboutFailure, 1);

    enum { Invisible, Visible, Book, ReturnStatus };
    static constexpr CodeNameRow Words[] = {
        {Invisible, "INVISIBLE"},       {Visible, "VISIBLE"}, {Book, "BOOKOBJECT"},
        {ReturnStatus, "ReturnStatus"}, {0, nullptr},
    };
    HostId book = 0;
    ReturnTargets returns;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        const bool isBare = code == Invisible || code == Visible;
        if (option.IsPositional() != isBare) return InvalidOption(run, command, option);
        if (code == Book) return TakeDocument(run, option, &book);
        if (code == ReturnStatus) return TakeTarget(option, &returns.status);
        option.used = 1;
        SetParamInt(list.record, UpdateBookParameter::MakeVisible, code == Visible);
        return 0;
    };
    const OperationWords known = {Words, ScriptParamKind::UpdateBook, ObjectType::Book};
    int32_t status = WalkOperationOptions(run, command, known, list.record, take, word);
    if (status) return status;
    if (!book) book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (!book) return 0;

    OwnedRecord<HostPropValList> returned;
    status = HostErrorOf(ConvUpdateBook, book, list.record, &returned.record);
    if (!status) status = ApplyPropertyOptions(run, command, book, book);
    KeepFirstFailure(status, AssignReturned(run, returns, &returned.record, UpdateBookStatusNames));
    return status;
}

int32_t UpdateBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    return KeepAsErrorCode(run, UpdateWholeBook(run, command, word));
}

// ---- Print ----

int32_t PrintDocOrBook(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    static constexpr CodeNameRow Words[] = {{0, "DOCOBJECT"}, {0, "BOOKOBJECT"}, {0, nullptr}};
    HostId document = 0;
    const auto take = [&](int32_t, ZymCommandOption& option) {
        return TakeDocument(run, option, &document);
    };
    int32_t status = WalkOptions(run, command, Words, take, word);
    if (!status) status = NeedDocument(&document);
    return status ? status : HostPrint(document);
}

int32_t PrintNothing(THRSTR*, ZymCommand*, const ZymCommandOption*) {
    return 0;
}

// ---- Generate ----

int32_t GenerateBookFiles(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    enum { Book, Word, Interactive, NonInteractive, Invisible, Visible };
    static constexpr CodeNameRow Words[] = {{Book, "BOOKOBJECT"},
                                            {Interactive, "INTERACTIVE"},
                                            {NonInteractive, "NONINTERACTIVE"},
                                            {Invisible, "INVISIBLE"},
                                            {Visible, "VISIBLE"},
                                            {Word, PositionalOptionName},
                                            {0, nullptr}};
    HostId book = 0;
    bool isInteractive = false;
    bool isVisible = true;
    const auto take = [&](int32_t code, ZymCommandOption& option) -> int32_t {
        if (code == Book) return TakeDocument(run, option, &book);
        if (code != Word) return InvalidOption(run, command, option);
        const int32_t chosen = LookupCodeByName(Words, option.value.c_str());
        if (chosen < Interactive) return MissingParameter(run, command, option.value.c_str());
        (chosen <= NonInteractive ? isInteractive : isVisible) =
            chosen == Interactive || chosen == Visible;
        return 0;
    };
    int32_t status = WalkOptions(run, command, Words, take, word);
    if (!status) status = NeedDocument(&book, PropertyCode::ActiveBook);
    return status ? status : HostGenerateBookFiles(book, isInteractive, isVisible);
}

constexpr FormRow UpdateForms[] = {{"BOOK", UpdateBook}};
constexpr FormRow PrintForms[] = {
    {"DOCUMENT", PrintDocOrBook}, {"BOOK", PrintDocOrBook}, {"TEXTFILE", PrintNothing}};
constexpr FormRow GenerateForms[] = {{"BOOKFILES", GenerateBookFiles}};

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
