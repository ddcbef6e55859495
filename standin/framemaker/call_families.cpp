/*
 * Builds two tables of host calls. Services holds the functions that the families entered, and
 * ClientCalls holds wrappers around them for the client. A call through a wrapper writes its name
 * and inputs to the journal and clears its outputs. Its answer then comes from a test's wish, the
 * serving function or a check of the ids, after which the result joins the journal and changes are
 * told. The rows of call_rows.inc are expanded twice, for the texts and for the wrappers, so both
 * follow one list.
 */
#include "standin/framemaker/call_families.h"

#include <new>
#include <utility>

#include "host/symbols/numbers.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/journal_text.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/object.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

// Filled at the first use and constant from then on. The Serve functions must not ask for
// Services() while they run, since that would enter the initialisation of the same static again;
// they may do so in the calls that they enter.
const HostCallTable& Services() {
    static const HostCallTable services = [] {
        HostCallTable calls{};
        ServeClient(calls);
        ServeDialogs(calls);
        ServeMenus(calls);
        ServeFunctions(calls);
        ServeProperties(calls);
        ServeCatalogue(calls);
        ServeParameterLists(calls);
        ServeBooks(calls);
        ServeConditions(calls);
        ServeLayout(calls);
        ServeClipboard(calls);
        ServeDocuments(calls);
        ServeFiles(calls);
        return calls;
    }();
    return services;
}

namespace {

// Declared without a body, so that a wrapper for an entry without a row fails to compile.
template <auto Entry>
struct Row;
// The declaration is kept as text, because the meaning of an id isn't in its type. A result of
// type HostId is read as "HostId object", in the form of a parameter with its name.
#define HOST_CALL(result, name, ...)                                     \
    template <>                                                          \
    struct Row<&HostCallTable::name> {                                   \
        static constexpr std::string_view call = #name;                  \
        static constexpr std::string_view parameters{#__VA_ARGS__};      \
        static constexpr Meaning meaning = MeaningOf(#result " object"); \
    };
#include "hostkit/call_rows.inc"
#undef HOST_CALL

// Through these the host answers; the journal shows them beside the result.
template <class Parameter>
inline constexpr bool isOutput =
    std::is_pointer_v<Parameter> && !std::is_same_v<Parameter, void*> &&
    !std::is_const_v<std::remove_pointer_t<Parameter>>;

// The ids of a call that nobody serves: whether its documents are open and its objects exist.
// An object of 0 means none or all, and is the caller's affair.
int32_t CheckId(HostId id, Meaning meaning, HostId& document) {
    // When no family serves IsValidObject, ids pass unchecked. A document is looked up as an
    // object of itself.
    const HostCallTable& services = Services();
    if (meaning == Meaning::Document) {
        // The first document that isn't 0 stays the one in which later objects are looked up. A
        // second one is checked too, but doesn't take its place.
        if (!document) document = id;
        return !id || !services.IsValidObject || services.IsValidObject(id, id)
                   ? 0
                   : HostErrors::BadDocId;
    }
    if (meaning != Meaning::Object || !id) return 0;
    return !services.IsValidObject || services.IsValidObject(document, id) ? 0
                                                                           : HostErrors::BadObjId;
}

// Overwrites entries that the list already has, and adds none when the status is missing from it.
void ReplaceStatus(HostPropValList* returned, const std::vector<int32_t>& codes) {
    constexpr uint32_t statusCodes = 3;
    for (uint32_t i = 0; i < returned->count; ++i) {
        HostPropVal& entry = returned->items[i];
        if (entry.identifier.number != statusCodes) continue;
        HostTypedValue wished{.type = DataType::Ints};
        // This points into the vector of the caller, so the record gets a copy of its own before
        // it goes into the list. The const_cast is there because the field has no const.
        wished.ints = {static_cast<uint32_t>(codes.size()), const_cast<int32_t*>(codes.data())};
        FreeRecord(entry.value);
        MakeOwnCopy(wished);
        entry.value = wished;
    }
}

// What a test wished for, or the answer of a call that nobody serves.
template <class Result>
Result AnswerWith(int32_t code) {
    // The code itself is returned where the result is an int32_t. With another type a negative
    // code goes to Fail and the client gets an empty result.
    if (code < 0) Fail(code);
    if constexpr (std::is_same_v<Result, int32_t>) return code;
    return Result();
}

template <class Argument>
void WriteInput(std::string& line, const Argument& argument, Meaning meaning, int32_t parameters) {
    if constexpr (!isOutput<Argument>) {
        // Looks at the line and not at the index, as outputs are skipped: for an output followed
        // by 5 and 7 the line reads "(5, 7".
        if (!line.ends_with('(')) line += ", ";
        if constexpr (std::is_same_v<Argument, HostPropValList>)
            if (parameters) return WriteParameters(line, argument, parameters);
        WriteArgument(line, argument, meaning);
    }
}

template <class Argument>
void WriteOutput(std::string& line, Argument argument) {
    if constexpr (isOutput<Argument>) {
        line += ", ";
        WriteArgument(line, *argument);
    }
}

template <class Argument>
void ClearOutput(Argument argument) {
    if constexpr (isOutput<Argument>) *argument = {};
}

template <class Argument>
int32_t CheckArgument(Argument argument, Meaning meaning, HostId& document) {
    if constexpr (std::is_same_v<Argument, HostId>) return CheckId(argument, meaning, document);
    return 0;
}

template <class Argument>
void GrantStatus(Argument argument, const std::vector<int32_t>& codes) {
    if constexpr (std::is_same_v<Argument, HostPropValList*>) ReplaceStatus(argument, codes);
}

// A call is served with or without a line about it.
template <class Writing>
void WriteIfThereIsMemory(Writing write) {
    try {
        write();
    } catch (const std::bad_alloc&) {
    }
}

// One entry of the client's table: the journal around the function that serves the call.
template <auto Entry>
struct Journalled;
template <class Result, class... Parameters, Result (*HostCallTable::*Entry)(Parameters...)>
struct Journalled<Entry> {
    // The specialization takes the type of the entry apart, so that Call has just the signature of
    // the entry and can stand in its place.
    static constexpr std::string_view call = Row<Entry>::call;

    // No exception crosses the border between host and client.
    static Result Call(Parameters... arguments) {
        try {
            return Call(std::index_sequence_for<Parameters...>(), arguments...);
        } catch (const std::bad_alloc&) {
            // Memory that runs out in the serving function ends up here, past the lines that
            // append the result, so the journal's line stops at the arguments.
            return AnswerWith<Result>(HostErrors::SystemError);
        }
    }

  private:
    template <size_t Index>
    static constexpr Meaning meaning = MeaningOfParameter(Row<Entry>::parameters, Index);

    template <size_t... Index>
    static Result Call(std::index_sequence<Index...>, Parameters... arguments) {
        Journal& journal = TheSession().journal;
        // Stays 0 when the line couldn't be begun. Otherwise it lets Append find the line again
        // after nested calls have begun lines of their own.
        uint64_t serial = 0;
        WriteIfThereIsMemory([&] {
            serial = journal.Begin(call, [&](std::string& line) {
                line += call;
                line += '(';
                (WriteInput(line, arguments, meaning<Index>, ParametersOf(call)), ...);
                line += ')';
            });
        });
        (ClearOutput(arguments), ...);  // a call that fails leaves nothing undefined

        if constexpr (std::is_void_v<Result>) {
            Answer<Index...>(arguments...);
            TellOfChanges();
        } else {
            Result result = Answer<Index...>(arguments...);
            WriteIfThereIsMemory([&] {
                journal.Append(serial, [&](std::string& line) {
                    line += " = ";
                    WriteArgument(line, result, Row<Entry>::meaning);
                    (WriteOutput(line, arguments), ...);
                });
            });
            // Comes after the result is in the journal, since a client that hears of changes can
            // make further calls.
            TellOfChanges();
            return result;
        }
    }

    template <size_t... Index>
    static Result Answer(Parameters... arguments) {
        Journal& journal = TheSession().journal;
        // A wish replaces the whole call: the serving function doesn't run, and a status wished
        // for the same call isn't taken.
        if (auto wish = journal.TakeResult(call)) return AnswerWith<Result>(*wish);
        auto serve = Services().*Entry;
        if (!serve) {
            [[maybe_unused]] HostId document = 0;
            // Arguments are checked from left to right and the first error stays. For a document
            // and an object, the document is noted first and the object is then looked up in it;
            // if the document isn't open, the object isn't checked.
            int32_t error = 0;
            ((error = error ? error : CheckArgument(arguments, meaning<Index>, document)), ...);
            return AnswerWith<Result>(error);
        }
        auto status = journal.TakeStatus(call);
        if (!status) return serve(arguments...);
        if constexpr (!std::is_void_v<Result>) {
            // The function has to run first, because the wished codes replace a value in the list
            // that it returns.
            Result result = serve(arguments...);
            (GrantStatus(arguments, *status), ...);
            return result;
        }
    }
};

}  // namespace

// The address of the session's error is taken once, so the session has to stay where it is. The
// initializers follow the order of the rows, which must be that of the fields.
const HostCallTable& ClientCalls() {
    static const HostCallTable calls = {
        .size = sizeof(HostCallTable),
        .errorWord = &TheSession().error,
#define HOST_CALL(result, name, ...) .name = Journalled<&HostCallTable::name>::Call,
#include "hostkit/call_rows.inc"
#undef HOST_CALL
    };
    return calls;
}

}  // namespace framemaker
