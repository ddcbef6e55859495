// Open for the components of books.
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"
#include "statements/forms.h"
#include "statements/open_close.h"

namespace {

struct OpenedBook {
    IdValue book{};
    const ZymCommandOption* allVar = nullptr;
    const ZymCommandOption* openedVar = nullptr;
};
constexpr OptionRow<OpenedBook> BookOptions[] = {
    {"BookObject", FillObject<ObjectType::Book, &OpenedBook::book, Status::InvalidDataType>},
    {"CompList", FillTarget<&OpenedBook::allVar>},
    {"OpenedCompList", FillTarget<&OpenedBook::openedVar>},
};

struct OpenedComponent {
    IdValue component{};
    const ZymCommandOption* newVar = nullptr;
};
constexpr OptionRow<OpenedComponent> ComponentOptions[] = {
    {"CompObject",
     FillObject<ObjectType::BookComponent, &OpenedComponent::component, Status::InvalidDataType>},
    {"NewVar", FillTarget<&OpenedComponent::newVar>},
};

}  // namespace

int32_t OpenAllBookComponents(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    OpenedBook asked;
    int32_t status = FillFromOptions(run, command, BookOptions, asked, word);
    if (status) return status;
    HostId book = asked.book.object;
    if (!book) book = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (!book) return ReportCommandParmError(run, command, nullptr, "Missing Book");

    OwnedRecord<HostStringList> all;
    OwnedRecord<HostStringList> opened;
    ConvOpenAllComponents(book, &all.record, &opened.record);
    if (asked.allVar) status = SetVarAsStrings(run, asked.allVar, &all.record);
    if (!status && asked.openedVar) status = SetVarAsStrings(run, asked.openedVar, &opened.record);
    return status;
}

int32_t OpenBookComponent(THRSTR* run, ZymCommand* command, const ZymCommandOption* word) {
    OpenedComponent asked;
    if (const int32_t status = FillFromOptions(run, command, ComponentOptions, asked, word))
        return status;
    if (!asked.component.object)
        return ReportCommandParmError(run, command, nullptr, "Missing Book Component");

    HostSetError(0);
    const HostId document = HostOpenComponent(asked.component.document, asked.component.object);
    const int32_t status = HostError();
    return status || !asked.newVar ? status : SetVarAsId(run, asked.newVar, {document, document});
}
