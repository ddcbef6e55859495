// Open for the components of books.
#include "host/operations/host_calls.h"
#include "host/statements/open_close.h"
#include "host/statements/option_walk.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/record_copies.h"

// The option must name an object of that type.
static int32_t TakeObject(THRSTR* run, ZymCommandOption& option, HostObjectType type,
                          IdValue* object) {
    const int32_t status = TakeOption<GetArgAsId>(run, option, object);
    if (status) return status;
    return HostTypeOf(object->object) == type ? 0 : Status::InvalidDataType;
}

int32_t OpenAllBookComponents(THRSTR* run, ZymCommand* command, const ZymCommandOption* skipped) {
    enum { BookObject = 1, CompList, OpenedCompList };
    static constexpr CodeNameRow words[] = {{BookObject, "BookObject"},
                                            {CompList, "CompList"},
                                            {OpenedCompList, "OpenedCompList"},
                                            {0, nullptr}};
    IdValue book{};
    const ZymCommandOption* allVar = nullptr;
    const ZymCommandOption* openedVar = nullptr;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        return code == BookObject ? TakeObject(run, option, ObjectType::Book, &book)
                                  : TakeTarget(option, code == CompList ? &allVar : &openedVar);
    };
    int32_t status = WalkOptions(run, command, words, take, skipped);
    if (status) return status;
    if (!book.object) book.object = HostGetId(0, 0, PropertyCode::ActiveBook);
    if (!book.object) return ReportCommandParmError(run, command, nullptr, "Missing Book");

    OwnedRecord<HostStringList> all;
    OwnedRecord<HostStringList> opened;
    ConvOpenAllComponents(book.object, &all.record, &opened.record);
    if (allVar) status = SetVarAsStrings(run, allVar, &all.record);
    if (!status && openedVar) status = SetVarAsStrings(run, openedVar, &opened.record);
    return status;
}

int32_t OpenBookComponent(THRSTR* run, ZymCommand* command, const ZymCommandOption* skipped) {
    enum { CompObject = 1, NewVar };
    static constexpr CodeNameRow words[] = {
        {CompObject, "CompObject"}, {NewVar, "NewVar"}, {0, nullptr}};
    IdValue component{};
    const ZymCommandOption* newVar = nullptr;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        return code == CompObject ? TakeObject(run, option, ObjectType::BookComponent, &component)
                                  : TakeTarget(option, &newVar);
    };
    if (const int32_t status = WalkOptions(run, command, words, take, skipped)) return status;
    if (!component.object)
        return ReportCommandParmError(run, command, nullptr, "Missing Book Component");

    HostSetError(0);
    const HostId document = HostOpenComponent(component.document, component.object);
    const int32_t status = HostError();
    return status || !newVar ? status : SetVarAsId(run, newVar, {document, document});
}
