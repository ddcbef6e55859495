// Places in documents. Of two places that stand in one statement, the first options describe the
// beginning, and the end too until it gets options of its own.
#include "host/statements/forms.h"
#include "host/statements/values/value_options.h"
#include "host/statements/values/values.h"

using namespace ValueOption;

namespace {

int32_t DifferentDocuments(THRSTR* run, const ZymCommand* command) {
    return ReportRunError(run, command, "Different Documents", Status::InvalidObject);
}

}  // namespace

int32_t NewTextLocValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    TextLocValue place{};
    const int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            int32_t error = 0;
            IdValue id{};
            switch (code) {
                case Given:
                    return TakeNamedPlace(run, option, &place);
                case Object:
                    error = TakeOption<GetArgAsId>(run, option, &id);
                    // The offset read so far is carried over, so Offset(5) Object(x) makes the
                    // same place as Object(x) Offset(5).
                    if (!error) place = {id.document, {id.object, place.location.offset}};
                    return error;
                case Offset:
                    return TakeOption<GetArgAsInt>(run, option, &place.location.offset);
            }
            return 0;
        });
    if (status) return status;
    if (!target) return MissingParameter(run, command, "Data Name");
    // An offset alone is no place: document and object start as zero, and an earlier option must
    // have filled both.
    if (!place.document || !place.location.object)
        return ReportRunError(run, command, "Object Missing", Status::MissingObject);
    return SetVarAsTextLoc(run, target, place);
}

// The first options fill both ends, and given tells when the end goes its own way. With Object(a)
// Offset(3) Object(b) Offset(7), a and 3 are set at both ends, then b and 7 only at the end, which
// makes the range from a at 3 to b at 7.
int32_t NewTextRangeValue(THRSTR* run, ZymCommand* command, int32_t) {
    // BothObjects means that one Object has set both ends and an Offset still counts for both.
    // EndAlone means that the beginning is settled for Object, Offset and TextLoc; only Begin
    // still changes it.
    enum { Nothing, BothObjects, EndAlone } given = Nothing;
    const ZymCommandOption* target = nullptr;
    TextLocValue begin{};
    TextLocValue end{};
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        int32_t error = 0;
        IdValue id{};
        TextLocValue place{};
        switch (code) {
            case Object:
                error = TakeOption<GetArgAsId>(run, option, &id);
                if (error) return error;
                // The end takes every Object and keeps its offset. After Object(a) Offset(3), an
                // Object(b) without an Offset therefore ends the range in b at 3.
                end = {id.document, {id.object, end.location.offset}};
                if (given == Nothing) begin = {id.document, {id.object, begin.location.offset}};
                given = given == Nothing ? BothObjects : EndAlone;
                return 0;
            case Offset:
                error = TakeOption<GetArgAsInt>(run, option, &end.location.offset);
                if (error) return error;
                if (given != EndAlone) begin.location.offset = end.location.offset;
                break;
            case Begin:
                error = TakeNamedPlace(run, option, &begin);
                break;
            case End:
                error = TakeNamedPlace(run, option, &end);
                break;
            case TextLoc:
                error = TakeNamedPlace(run, option, &place);
                if (error) return error;
                end = place;
                // A single TextLoc(p) makes a range from p to p; a second one moves only the end.
                if (given == Nothing) begin = place;
                break;
            default:
                return 0;
        }
        // Offset, Begin, End and TextLoc come here. Object returns before, because it has to leave
        // BothObjects standing for the Offset that follows it.
        given = EndAlone;
        return error;
    };
    const int32_t status = WalkValueOptions(run, command, &target, take);
    if (status) return status;
    if (!target) return MissingParameter(run, command, "Data Name");
    if (!begin.document || !begin.location.object) return MissingParameter(run, command, "Object");
    // The value has room for one document with two locations, so ends in two documents cannot be
    // stored.
    if (begin.document != end.document) return DifferentDocuments(run, command);
    return AssignValue<DataType::TextRange>(run, target,
                                            {begin.document, {begin.location, end.location}});
}

int32_t NewElementLocValue(THRSTR* run, ZymCommand* command, int32_t) {
    const ZymCommandOption* target = nullptr;
    ElementLocValue place{};
    const int32_t status =
        WalkValueOptions(run, command, &target, [&](int32_t code, ZymCommandOption& option) {
            if (code == Offset) return TakeOption<GetArgAsInt>(run, option, &place.location.offset);
            if (code != Parent && code != Child) return 0;
            IdValue id{};
            const int32_t error = TakeOption<GetArgAsId>(run, option, &id);
            if (error) return error;
            (code == Parent ? place.location.parent : place.location.child) = id.object;
            // The parent and the child share one document field, so an id that does not fit the
            // document held there ends the walk.
            return JoinDocument(&place.document, id.document) ? DifferentDocuments(run, command)
                                                              : 0;
        });
    if (status) return status;
    if (!target) return MissingParameter(run, command, "Data Name");
    return AssignValue<DataType::ElementLoc>(run, target, place);
}

// Parent, Child and Offset describe the beginning in that order, and then the end. Parent(p)
// Child(c) Offset(2) Parent(q) Child(d) Offset(5) begins at p, c, 2 and ends at q, d, 5.
int32_t NewElementRangeValue(THRSTR* run, ZymCommand* command, int32_t) {
    // How far the beginning is described; what comes then describes the end.
    enum { Nothing, WithParent, WithChild, Complete } given = Nothing;
    const ZymCommandOption* target = nullptr;
    ElementRangeValue made{};
    // Both names refer into made, so what the lambda writes through them is what the last line
    // assigns.
    auto& [document, range] = made;
    uint32_t endDocument = 0;
    const auto take = [&](int32_t code, ZymCommandOption& option) {
        if (code == Offset) {
            const int32_t error = TakeOption<GetArgAsInt>(run, option, &range.end.offset);
            if (error) return error;
            // The offset goes to the end first and is copied to the beginning until that is
            // complete, so a single Offset(2) puts 2 at both.
            if (given != Complete) range.begin.offset = range.end.offset;
            given = Complete;
            return 0;
        }
        if (code != Parent && code != Child) return 0;
        IdValue id{};
        const int32_t error = TakeOption<GetArgAsId>(run, option, &id);
        if (error) return error;
        if (JoinDocument(&document, id.document)) return DifferentDocuments(run, command);
        endDocument = id.document;
        const bool isParent = code == Parent;
        // The steps are compared by their order in the enum, so the beginning takes a Parent only
        // as its first id. Child(c) Parent(p) puts p at the end, and so does a second Parent.
        if (given < (isParent ? WithParent : WithChild)) {
            (isParent ? range.begin.parent : range.begin.child) = id.object;
            given = isParent ? WithParent : WithChild;
        } else {
            (isParent ? range.end.parent : range.end.child) = id.object;
            given = Complete;
        }
        return 0;
    };
    const int32_t status = WalkValueOptions(run, command, &target, take);
    if (status) return status;
    if (!target) return MissingParameter(run, command, "Data Name");
    if (!document) return MissingParameter(run, command, "Object");
    if (document != endDocument) return DifferentDocuments(run, command);
    return AssignValue<DataType::ElementRange>(run, target, made);
}
