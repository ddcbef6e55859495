// Text insets: text that came from a file and remembers it.
#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/objects/type_chain.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr HostObjectType insetTypes[] = {ObjectType::TiFlow, ObjectType::TiText,
                                         ObjectType::TiTextTable, ObjectType::TiApiClient};

// Null, with the error word set, when it is no text inset.
Anchored* FindInset(HostId document, HostId id) {
    Object* object = FindObject(document, id);
    if (!object || std::ranges::count(insetTypes, object->Type()))
        return static_cast<Anchored*>(object);
    Fail(HostErrors::BadObjId);
    return nullptr;
}

int32_t DeleteTextInsetContents(HostId document, HostId id) {
    Anchored* inset = FindInset(document, id);
    if (!inset) return TheSession().error;
    HostTextRange range = RangeOf(*inset);
    std::vector<HostId> doomed;
    CutText(*FindContents(document), {inset->begin, range.begin.offset + 1},
            {inset->end, range.end.offset - 1}, doomed);
    DeleteFrom(document, std::move(doomed));
    MarkModified(document);
    return 0;
}

// The text stays as if it had been typed.
int32_t ConvertTextInsetToText(HostId document, HostId id) {
    Anchored* inset = FindInset(document, id);
    if (!inset) return TheSession().error;
    ReleaseText(*FindContents(document), *inset);
    DeleteFrom(document, id);
    MarkModified(document);
    return 0;
}

Value GetFirst(const Target& target) {
    return IdOrNone(FirstOfTypes(*target.object->contents, insetTypes));
}
Value GetNext(const Target& target) {
    return IdOrNone(NextOfTypes(*FindContents(target.document), insetTypes, *target.object));
}

}  // namespace

void AddTextInsetRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Doc, FirstTiInDoc, GetFirst);
    for (HostObjectType type : insetTypes) rules.Derive(type, NextTiInDoc, GetNext);
}

void ServeTextInsets(HostCallTable& calls) {
    calls.DeleteTextInsetContents = DeleteTextInsetContents;
    calls.ConvertTextInsetToText = ConvertTextInsetToText;
}

}  // namespace framemaker
