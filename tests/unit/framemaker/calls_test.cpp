// All calls at once, made from their rows: whatever else is wrong with a call, a document that
// isn't open comes first.
#include <tuple>

#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/journal_text.h"
#include "tests/unit/framemaker/host_fixture.h"

using namespace framemaker;

namespace {

template <auto Entry>
constexpr std::string_view parametersOf;
#define HOST_CALL(result, name, ...) \
    template <>                      \
    constexpr std::string_view parametersOf<&HostCallTable::name> = #__VA_ARGS__;
#include "hostkit/call_rows.inc"
#undef HOST_CALL

// An empty value for a parameter, or room for what the call hands out.
template <class Parameter>
struct Argument {
    std::remove_cvref_t<Parameter> value{};
    Parameter Get() { return value; }
};
template <class Pointee>
struct Argument<Pointee*> {
    OwnedRecord<std::remove_const_t<Pointee>> room;
    Pointee* Get() { return &room.record; }
};
template <>
struct Argument<void*> {
    void* Get() { return nullptr; }
};

constexpr HostId closedDocument = ObjectType::Doc << 24 | 99;

// Whether there is a document to name.
template <class Parameter>
bool NameDocument(Argument<Parameter>& argument, Meaning meaning) {
    if constexpr (std::is_same_v<Parameter, HostId>)
        if (meaning == Meaning::Document) argument.value = closedDocument;
    return meaning == Meaning::Document;
}

template <auto Entry, class Result, class... Parameters, size_t... index>
void ExpectBadDocument(Result (*call)(Parameters...), const char* name,
                       std::index_sequence<index...>) {
    std::tuple<Argument<Parameters>...> arguments;
    bool hasDocument =
        (NameDocument(std::get<index>(arguments), MeaningOfParameter(parametersOf<Entry>, index)) |
         ... | false);
    if (!hasDocument) return;
    HostSetError(0);
    call(std::get<index>(arguments).Get()...);
    EXPECT_EQ(HostError(), HostErrors::BadDocId) << name;
}

template <auto Entry, class Result, class... Parameters>
void ExpectBadDocument(Result (*call)(Parameters...), const char* name) {
    ExpectBadDocument<Entry>(call, name, std::index_sequence_for<Parameters...>());
}

class Calls : public HostFixture {};

TEST_F(Calls, LookForTheirDocumentFirst) {
#define HOST_CALL(result, name, ...)                \
    if (std::string_view(#name) != "IsValidObject") \
        ExpectBadDocument<&HostCallTable::name>(hostCalls->name, #name);
#include "hostkit/call_rows.inc"
#undef HOST_CALL
}

}  // namespace
