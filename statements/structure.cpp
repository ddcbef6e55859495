// Demote, Split, Merge, Wrap, Unwrap and Promote: FrameMaker does them to what is selected. So the
// statement selects what it names, and gives the user's selection back afterwards.
#include <optional>

#include "engine/language/statement_code.h"
#include "engine/run/executor.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/operations/kept_selection.h"
#include "hostkit/error_word.h"
#include "statements/forms.h"

namespace {

struct StructureChange {
    ZymCommand* command;
    HostId document = 0;
    std::optional<HostElementRange> elements;
    std::optional<HostTextRange> text;
    HeapText definitionName;
    HostId definition = 0;
    bool intoLast = false;
};

int32_t TakeElement(THRSTR* run, ZymCommandOption& option, StructureChange& change) {
    IdValue element{};
    if (const int32_t status = TakeOption<GetArgAsId>(run, option, &element)) return status;
    if (!element.object) return Status::MissingObject;
    if (const int32_t status = JoinDocument(&change.document, element.document)) return status;
    const HostId parent = HostGetId(element.document, element.object, PropertyCode::ParentElement);
    const HostId next =
        HostGetId(element.document, element.object, PropertyCode::NextSiblingElement);
    if (!change.elements)
        change.elements = HostElementRange{{parent, element.object, 0}, {parent, next, 0}};
    return 0;
}

int32_t TakeElementRange(THRSTR* run, ZymCommandOption& option, StructureChange& change) {
    ElementRangeValue given{};
    if (const int32_t status = TakeOption<GetArgAsElementRange>(run, option, &given)) return status;
    const HostElementLocation& begin = given.range.begin;
    if (!begin.parent && !begin.child) return Status::MissingObject;
    change.elements = given.range;
    return JoinDocument(&change.document, given.document);
}

int32_t TakeTextRange(THRSTR* run, ZymCommandOption& option, StructureChange& change) {
    TextRangeValue given{};
    if (const int32_t status = TakeRange(run, option, &given)) return status;
    change.text = given.range;
    return JoinDocument(&change.document, given.document);
}

int32_t TakeDefinition(THRSTR* run, ZymCommandOption& option, StructureChange& change) {
    IdValue definition{};
    if (const int32_t status = TakeOption<GetArgAsId>(run, option, &definition)) return status;
    change.definition = definition.object;
    return JoinDocument(&change.document, definition.document);
}

constexpr OptionRow<StructureChange> Options[] = {
    {"DocObject", FillDocument<&StructureChange::document>},
    {"BookObject", FillDocument<&StructureChange::document>},
    {"Element", TakeElement},
    {"ElementRange", TakeElementRange},
    {"ElementDefname", FillField<GetArgAsString, &StructureChange::definitionName>},
    {"ElementDef", TakeDefinition},
    {"IntoFirst", Ignore, SetField<&StructureChange::intoLast, false>},
    {"IntoLast", Ignore, SetField<&StructureChange::intoLast, true>},
    {PositionalOptionName, Miss},
    {"TextRange", TakeTextRange},
};

int32_t Select(const StructureChange& change) {
    const HostId document = change.document;
    HostSetError(0);
    if (change.text)
        HostSetTextRange(document, document, PropertyCode::TextSelection, *change.text);
    else if (change.elements)
        HostSetElementRange(document, document, PropertyCode::ElementSelection, *change.elements);
    return HostError();
}

int32_t ChangeSelected(int32_t statement, const StructureChange& change) {
    const HostId document = change.document;
    switch (statement) {
        case StatementCode::Demote:
            return HostDemoteElement(document);
        case StatementCode::Split:
            return HostSplitElement(document);
        case StatementCode::Merge:
            return change.intoLast ? HostMergeIntoLast(document) : HostMergeIntoFirst(document);
        case StatementCode::Wrap:
            return HostWrapElement(document, change.definition);
        case StatementCode::Unwrap:
            return HostUnwrapElement(document);
    }
    return HostPromoteElement(document);
}

}  // namespace

int32_t ExecElementCommand(THRSTR* run, ZymCommand* command) {
    StructureChange change{command};
    if (const int32_t status = FillFromOptions(run, command, Options, change, nullptr))
        return status;
    if (!change.document) change.document = ActiveDocumentOrBook();
    if (!change.document) return HostErrors::BadDocId;
    if (change.definitionName) {
        HostSetError(0);
        change.definition = ConvGetNamedObject(change.document, ObjectType::ElementDef,
                                               change.definitionName.get());
        if (!change.definition) return HostError() ? HostError() : HostErrors::NameNotFound;
    }
    std::optional<KeptSelection> kept;
    if (change.text || change.elements) kept.emplace(change.document);
    if (const int32_t status = Select(change)) return status;
    HostSetError(0);
    ChangeSelected(command->code, change);
    return HostError();
}
