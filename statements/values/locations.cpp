// Places in documents. Of two places that stand in one statement, the first options describe the
// beginning, and the end too until it gets options of its own.
#include "statements/forms.h"
#include "statements/values/value_options.h"
#include "statements/values/values.h"

namespace {

// ---- Locations in text ----

struct NewTextLoc {
    TextLocValue place{};
    const ZymCommandOption* target = nullptr;
};

int32_t TakePlace(THRSTR* run, ZymCommandOption& option, NewTextLoc& made) {
    return TakePlace(run, option, &made.place);
}
int32_t TakeObject(THRSTR* run, ZymCommandOption& option, NewTextLoc& made) {
    IdValue id{};
    const int32_t error = TakeOption<GetArgAsId>(run, option, &id);
    if (!error) made.place = {id.document, {id.object, made.place.location.offset}};
    return error;
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, NewTextLoc& made) {
    return TakeOption<GetArgAsPosition>(run, option, &made.place.location.offset);
}

constexpr OptionRow<NewTextLoc> TextLocOptions[] = {
    {"NewVar", FillTarget<&NewTextLoc::target>}, {"Value", TakePlace},   {"Val", TakePlace},
    {PositionalOptionName, TakePlace},           {"Object", TakeObject}, {"Offset", TakeOffset},
};

// ---- Ranges of text ----

struct NewTextRange {
    TextLocValue begin{};
    TextLocValue end{};
    enum { Nothing, BothObjects, EndAlone } given = Nothing;
    const ZymCommandOption* target = nullptr;
};

int32_t TakeObject(THRSTR* run, ZymCommandOption& option, NewTextRange& made) {
    IdValue id{};
    if (const int32_t error = TakeOption<GetArgAsId>(run, option, &id)) return error;
    const bool isFirst = made.given == NewTextRange::Nothing;
    made.end = {id.document, {id.object, made.end.location.offset}};
    if (isFirst) made.begin = {id.document, {id.object, made.begin.location.offset}};
    made.given = isFirst ? NewTextRange::BothObjects : NewTextRange::EndAlone;
    return 0;
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, NewTextRange& made) {
    int32_t& offset = made.end.location.offset;
    if (const int32_t error = TakeOption<GetArgAsPosition>(run, option, &offset)) return error;
    if (made.given != NewTextRange::EndAlone) made.begin.location.offset = offset;
    made.given = NewTextRange::EndAlone;
    return 0;
}
template <auto Place>
int32_t TakeEnd(THRSTR* run, ZymCommandOption& option, NewTextRange& made) {
    made.given = NewTextRange::EndAlone;
    return TakePlace(run, option, &(made.*Place));
}
int32_t TakePlace(THRSTR* run, ZymCommandOption& option, NewTextRange& made) {
    if (const int32_t error = TakePlace(run, option, &made.end)) return error;
    if (made.given == NewTextRange::Nothing) made.begin = made.end;
    made.given = NewTextRange::EndAlone;
    return 0;
}

constexpr OptionRow<NewTextRange> TextRangeOptions[] = {
    {"NewVar", FillTarget<&NewTextRange::target>},
    {"Object", TakeObject},
    {"Offset", TakeOffset},
    {"Begin", TakeEnd<&NewTextRange::begin>},
    {"End", TakeEnd<&NewTextRange::end>},
    {"TextLoc", TakePlace},
};

// ---- Locations among elements ----

int32_t DifferentDocuments(THRSTR* run, const ZymCommand* command) {
    return ReportRunError(run, command, "Different Documents", Status::InvalidObject);
}

struct NewElementLoc {
    ZymCommand* command;
    ElementLocValue place{};
    const ZymCommandOption* target = nullptr;
};

template <auto Element>
int32_t TakeElement(THRSTR* run, ZymCommandOption& option, NewElementLoc& made) {
    IdValue id{};
    if (const int32_t error = TakeOption<GetArgAsId>(run, option, &id)) return error;
    made.place.location.*Element = id.object;
    return JoinDocument(&made.place.document, id.document) ? DifferentDocuments(run, made.command)
                                                           : 0;
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, NewElementLoc& made) {
    return TakeOption<GetArgAsInt>(run, option, &made.place.location.offset);
}

constexpr OptionRow<NewElementLoc> ElementLocOptions[] = {
    {"NewVar", FillTarget<&NewElementLoc::target>},
    {"Parent", TakeElement<&HostElementLocation::parent>},
    {"Child", TakeElement<&HostElementLocation::child>},
    {"Offset", TakeOffset},
};

// ---- Ranges of elements ----

struct NewElementRange {
    ZymCommand* command;
    ElementRangeValue elements{};
    // How far the beginning is described; what comes then describes the end.
    enum Given { Nothing, WithParent, WithChild, Complete } given = Nothing;
    uint32_t endDocument = 0;
    const ZymCommandOption* target = nullptr;
};

template <auto Element, NewElementRange::Given With>
int32_t TakeElement(THRSTR* run, ZymCommandOption& option, NewElementRange& made) {
    auto& [document, range] = made.elements;
    IdValue id{};
    if (const int32_t error = TakeOption<GetArgAsId>(run, option, &id)) return error;
    if (JoinDocument(&document, id.document)) return DifferentDocuments(run, made.command);
    made.endDocument = id.document;
    const bool isOfBegin = made.given < With;
    HostElementLocation& described = isOfBegin ? range.begin : range.end;
    described.*Element = id.object;
    made.given = isOfBegin ? With : NewElementRange::Complete;
    return 0;
}
int32_t TakeOffset(THRSTR* run, ZymCommandOption& option, NewElementRange& made) {
    auto& [begin, end] = made.elements.range;
    if (const int32_t error = TakeOption<GetArgAsInt>(run, option, &end.offset)) return error;
    if (made.given != NewElementRange::Complete) begin.offset = end.offset;
    made.given = NewElementRange::Complete;
    return 0;
}

constexpr OptionRow<NewElementRange> ElementRangeOptions[] = {
    {"NewVar", FillTarget<&NewElementRange::target>},
    {"Parent", TakeElement<&HostElementLocation::parent, NewElementRange::WithParent>},
    {"Child", TakeElement<&HostElementLocation::child, NewElementRange::WithChild>},
    {"Offset", TakeOffset},
};

}  // namespace

int32_t NewTextLocValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewTextLoc made;
    if (const int32_t status = FillFromValueOptions(run, command, TextLocOptions, made))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    if (!made.place.document || !made.place.location.object)
        return ReportRunError(run, command, "Object Missing", Status::MissingObject);
    return SetVarAsTextLoc(run, made.target, made.place);
}

int32_t NewTextRangeValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewTextRange made;
    if (const int32_t status = FillFromValueOptions(run, command, TextRangeOptions, made))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    const TextLocValue &begin = made.begin, &end = made.end;
    if (!begin.document || !begin.location.object) return MissingParameter(run, command, "Object");
    if (begin.document != end.document) return DifferentDocuments(run, command);
    return AssignValue<DataType::TextRange>(run, made.target,
                                            {begin.document, {begin.location, end.location}});
}

int32_t NewElementLocValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewElementLoc made{command};
    if (const int32_t status = FillFromValueOptions(run, command, ElementLocOptions, made))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::ElementLoc>(run, made.target, made.place);
}

int32_t NewElementRangeValue(THRSTR* run, ZymCommand* command, int32_t) {
    NewElementRange made{command};
    if (const int32_t status = FillFromValueOptions(run, command, ElementRangeOptions, made))
        return status;
    if (!made.target) return MissingParameter(run, command, "Data Name");
    const uint32_t document = made.elements.document;
    if (!document) return MissingParameter(run, command, "Object");
    if (document != made.endDocument) return DifferentDocuments(run, command);
    return AssignValue<DataType::ElementRange>(run, made.target, made.elements);
}
