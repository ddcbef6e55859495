// Statements whose first word chooses one of several forms: `Execute Wait`, `Apply PageLayout`.
#pragma once

#include <optional>

#include "base/status.h"
#include "hostkit/error_word.h"
#include "statements/option_rows.h"
#include "values/documents.h"

// `word` was read before; it is null for a form that takes all options.
using StatementForm = int32_t(THRSTR* run, ZymCommand* command, const ZymCommandOption* word);
struct FormRow {
    const char* name;
    StatementForm* run;
};

// The form that the first word names; null without one.
template <size_t count>
StatementForm* FindForm(const ZymCommand* command, const FormRow (&rows)[count]) {
    const ZymCommandOption* first = command->options.first;
    if (!first || !first->IsPositional()) return nullptr;
    for (const FormRow& row : rows)
        if (StrEqualNoCase(row.name, first->value.c_str())) return row.run;
    TellKnownNames(first->value.c_str(), rows);
    return nullptr;
}

// For statements that need such a word.
template <size_t count>
int32_t RunForm(THRSTR* run, ZymCommand* command, const FormRow (&rows)[count],
                const char* missing) {
    const ZymCommandOption* first = command->options.first;
    if (!first) return MissingParameter(run, command, missing);
    StatementForm* form = FindForm(command, rows);
    return form ? form(run, command, first) : InvalidOption(run, command, *first);
}

// ---- Documents ----

inline int32_t TakeDocument(THRSTR* run, ZymCommandOption& option, HostId* document) {
    IdValue id{};
    const int32_t status = TakeOption<GetArgAsDocOrBookId>(run, option, &id);
    return status ? status : JoinDocument(document, id.object);
}
template <auto Field, class Record>
int32_t FillDocument(THRSTR* run, ZymCommandOption& option, Record& record) {
    return TakeDocument(run, option, &(record.*Field));
}
// Where no option named a document, the one in front is meant.
inline int32_t NeedDocument(HostId* document, HostProperty active = PropertyCode::ActiveDoc) {
    if (*document) return 0;
    HostSetError(0);
    *document = HostGetId(0, 0, active);
    if (const int32_t error = HostError()) return error;
    return *document ? 0 : HostErrors::BadDocId;
}
// After the word Book that is the active book.
inline HostProperty ActiveAfter(const ZymCommandOption* word) {
    const bool isBook = word && EqualNoCase(word->value, "Book");
    return isBook ? PropertyCode::ActiveBook : PropertyCode::ActiveDoc;
}

// An object of that type.
template <HostObjectType Type, auto Field, int32_t Refusal = Status::InvalidObject, class Record>
int32_t FillObject(THRSTR* run, ZymCommandOption& option, Record& record) {
    IdValue id{};
    if (const int32_t status = TakeOption<GetArgAsId>(run, option, &id)) return status;
    if (HostTypeOf(id.object) != Type) return Refusal;
    record.*Field = id;
    return 0;
}

// ---- Places ----

// What the option names in a text: nothing when none is given, and a range without an object when
// it is another value without a place, such as what a search without success leaves.
int32_t TakeGivenRange(THRSTR* run, ZymCommandOption& option, std::optional<TextRangeValue>* range,
                       NoneGiven none);
// Where none may be given, the cursor or the whole text is meant, and what they have stays.
int32_t TakeRange(THRSTR* run, ZymCommandOption& option, TextRangeValue* range,
                  NoneGiven none = NoneGiven::Refused);
int32_t TakePlace(THRSTR* run, ZymCommandOption& option, TextLocValue* place,
                  NoneGiven none = NoneGiven::Refused);

// ---- Objects ----

// An object that the option gives itself, or by its name in `document`. One of another type is
// refused; `notFound` is the answer when there is none of that name.
int32_t TakeNamedObject(THRSTR* run, ZymCommandOption& option, HostObjectType type, HostId document,
                        IdValue* object, int32_t notFound = HostErrors::NameNotFound);
