// Members of FrameMaker's objects that the engine computes from several properties: lists of names,
// first and last paragraphs, the selected cells of a table, the scripts behind menu commands.
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/members/value_members.h"
#include "engine/state/script_manager.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "values/documents.h"
#include "values/list_values.h"

namespace {

using namespace PropertyCode;

struct Computation {
    HostId document;
    HostId object;
    uint32_t code;
};
using Compute = Result(const Computation& asked);

struct ComputedMember {
    HostObjectType type;
    uint32_t code;
    const char* name;
    Compute* compute;
};

Result AnswerInteger(int32_t number) {
    return Value(number);
}
Result AnswerId(const Computation& asked, HostId object) {
    return Value(IdValue{asked.document, object});
}
Result AnswerObject(const Computation& asked, HostId object) {
    return object ? AnswerId(asked, object) : Result(Value::Missing());
}

// An operation on the object that answers another one.
template <HostId (*Find)(HostId document, HostId object)>
Result FindObject(const Computation& asked) {
    return AnswerObject(asked, Find(asked.document, asked.object));
}

// ---- Names ----

// Appends the names of a chain's objects.
template <class Filter>
void AppendNames(HostStringList& names, HostId document, HostId item, HostProperty next,
                 HostProperty nameOf, Filter wanted) {
    for (; item; item = HostGetId(document, item, next)) {
        if (!wanted(item)) continue;
        OwnedRecord<char*> name(ConvGetString(document, item, nameOf));
        if (!name.record) name.record = StrDup("");
        if (!name.record || !AdoptIntoList(names, name.record)) throw std::bad_alloc();
        name.record = nullptr;
    }
}

Result AnswerNames(OwnedRecord<HostStringList>& names) {
    return Value::Adopt<DataType::Strings>(std::exchange(names.record, {}));
}

template <HostProperty First, HostProperty Next, HostProperty NameOf = Name>
Result ListNames(const Computation& asked) {
    OwnedRecord<HostStringList> names;
    const HostId first = HostGetId(asked.document, asked.document, First);
    AppendNames(names.record, asked.document, first, Next, NameOf, [](HostId) { return true; });
    return AnswerNames(names);
}

// Formats of variables: the system's, the user's, or both, one after the other.
template <bool System, bool User>
Result ListVariableFormats(const Computation& asked) {
    OwnedRecord<HostStringList> names;
    const HostId first = HostGetId(asked.document, asked.document, FirstVarFmtInDoc);
    const auto append = [&](bool system) {
        AppendNames(names.record, asked.document, first, NextVarFmtInDoc, Name, [&](HostId format) {
            return (HostGetInt(asked.document, format, SystemVar) != 0) == system;
        });
    };
    if (System) append(true);
    if (User) append(false);
    return AnswerNames(names);
}

// ---- Paragraphs ----

Result AnswerFirstPgf(const Computation& asked, HostId flow) {
    const HostId frame = HostGetId(asked.document, flow, FirstTextFrameInFlow);
    return frame ? AnswerId(asked, HostGetId(asked.document, frame, FirstPgf))
                 : AnswerObject(asked, 0);
}
// Frames at the end of a flow may be empty.
Result AnswerLastPgf(const Computation& asked, HostId flow) {
    HostId frame = HostGetId(asked.document, flow, LastTextFrameInFlow);
    if (!frame) return AnswerObject(asked, 0);
    HostId paragraph = 0;
    for (; frame && !paragraph; frame = HostGetId(asked.document, frame, PrevTextFrameInFlow))
        paragraph = HostGetId(asked.document, frame, LastPgf);
    return AnswerId(asked, paragraph);
}

template <Result (*Answer)(const Computation& asked, HostId flow)>
Result InMainFlow(const Computation& asked) {
    const HostId flow = HostGetId(asked.document, asked.document, MainFlowInDoc);
    return flow ? Answer(asked, flow) : AnswerObject(asked, 0);
}
template <Result (*Answer)(const Computation& asked, HostId flow)>
Result InFlow(const Computation& asked) {
    return Answer(asked, asked.object);
}

HostId SelectedPgf(HostId document, HostId) {
    return HostGetTextRange(document, document, TextSelection).begin.object;
}
// The cell in which the selection begins.
HostId SelectedPgfCell(HostId document, HostId) {
    const HostId paragraph = SelectedPgf(document, document);
    const HostId holder = paragraph ? HostGetId(document, paragraph, InTextObj) : 0;
    return HostTypeOf(holder) == ObjectType::Cell ? holder : 0;
}
HostId SelectedCell(HostId document, HostId) {
    const HostId table = HostGetId(document, document, SelectedTbl);
    return table ? GetFirstSelectedCell(document, table) : 0;
}

Result AnswerPgfRange(const Computation& asked) {
    return Value(TextRangeValue{asked.document,
                                {{asked.object, 0}, {asked.object, HostConstant::OBJENDOFFSET}}});
}

// ---- The rest ----

Result AnswerRowHasSelection(const Computation& asked) {
    return AnswerInteger(RowHasSelection(asked.document, asked.object));
}
Result AnswerIsCellSelected(const Computation& asked) {
    return AnswerInteger(IsCellSelected(asked.document, asked.object) == 1);
}

// The codes are those of the properties of installed scripts.
Result AnswerScriptOfCommand(const Computation& asked) {
    return GetCommandScriptProperty(static_cast<int32_t>(asked.code), asked.object);
}

constexpr ComputedMember members[] = {
    {ObjectType::Doc, 14, "FirstPgfInMainFlow", InMainFlow<AnswerFirstPgf>},
    {ObjectType::Doc, 15, "LastPgfInMainFlow", InMainFlow<AnswerLastPgf>},
    {ObjectType::Doc, 2, "DocPgfFmtNameList", ListNames<FirstPgfFmtInDoc, NextPgfFmtInDoc>},
    {ObjectType::Doc, 3, "DocCharFmtNameList", ListNames<FirstCharFmtInDoc, NextCharFmtInDoc>},
    {ObjectType::Doc, 4, "DocTblFmtNameList", ListNames<FirstTblFmtInDoc, NextTblFmtInDoc, TblTag>},
    {ObjectType::Doc, 5, "DocCondFmtNameList", ListNames<FirstCondFmtInDoc, NextCondFmtInDoc>},
    {ObjectType::Doc, 6, "DocXRefFmtNameList", ListNames<FirstXRefFmtInDoc, NextXRefFmtInDoc>},
    {ObjectType::Doc, 7, "DocVarFmtNameSystemList", ListVariableFormats<true, false>},
    {ObjectType::Doc, 8, "DocVarFmtNameUserList", ListVariableFormats<false, true>},
    {ObjectType::Doc, 9, "DocVarFmtNameList", ListVariableFormats<true, true>},
    {ObjectType::Doc, 10, "DocMarkerTypeNameList",
     ListNames<FirstMarkerTypeInDoc, NextMarkerTypeInDoc>},
    {ObjectType::Doc, 11, "DocMasterPageNameList", ListNames<FirstMasterPageInDoc, PageNext>},
    {ObjectType::Doc, 12, "DocRefPageNameList", ListNames<FirstRefPageInDoc, PageNext>},
    {ObjectType::Doc, 13, "DocElementDefNameList",
     ListNames<FirstElementDefInDoc, NextElementDefInDoc>},
    {ObjectType::Doc, 16, "CurrentPgf", FindObject<SelectedPgf>},
    {ObjectType::Doc, 17, "PgfCell", FindObject<SelectedPgfCell>},
    {ObjectType::Doc, 18, "SelectedTblCell", FindObject<SelectedCell>},
    {ObjectType::Pgf, 2, "TextRange", AnswerPgfRange},
    {ObjectType::Flow, 2, "FirstPgfInFlow", InFlow<AnswerFirstPgf>},
    {ObjectType::Flow, 3, "LastPgfInFlow", InFlow<AnswerLastPgf>},
    {ObjectType::Tbl, 2, "FirstCellInTbl", FindObject<GetFirstCellInTable>},
    {ObjectType::Tbl, 3, "LastCellInTbl", FindObject<GetLastCellInTable>},
    {ObjectType::Tbl, 4, "FirstSelectedCellInTbl", FindObject<GetFirstSelectedCell>},
    {ObjectType::Tbl, 5, "LastSelectedCellInTbl", FindObject<GetLastSelectedCell>},
    {ObjectType::Row, 2, "LastCellInRow", FindObject<GetLastCellInRow>},
    {ObjectType::Row, 3, "RowHasSelection", AnswerRowHasSelection},
    {ObjectType::Cell, 2, "NextSelectedCellInTbl", FindObject<GetNextSelectedCell>},
    {ObjectType::Cell, 3, "PrevSelectedCellInTbl", FindObject<GetPrevSelectedCell>},
    {ObjectType::Cell, 5, "IsCellSelected", AnswerIsCellSelected},
    {ObjectType::Cell, 4, "PrevCellInTbl", FindObject<GetPrevCellInTable>},
    {ObjectType::Cell, 6, "CellTbl", FindObject<GetCellTable>},
    {ObjectType::Command, InstalledScriptProperty::ScriptName, "ScriptName", AnswerScriptOfCommand},
    {ObjectType::Command, InstalledScriptProperty::ScriptFileName, "ScriptFileName",
     AnswerScriptOfCommand},
    {ObjectType::Command, InstalledScriptProperty::AlwaysInstall, "AlwaysInstall",
     AnswerScriptOfCommand},
    {ObjectType::Command, InstalledScriptProperty::CmdSrcType, "CmdSrcType", AnswerScriptOfCommand},
};

template <class Matches>
const ComputedMember* FindComputed(HostObjectType type, Matches matches) {
    for (const ComputedMember& member : members)
        if (member.type == type && matches(member)) return &member;
    return nullptr;
}
const ComputedMember* FindComputedByName(HostObjectType type, const char* name) {
    return FindComputed(type, [&](const ComputedMember& member) {
        return name && StrEqualNoCase(member.name, name);
    });
}

}  // namespace

uint32_t ComputedPropertyCode(uint32_t objectType, const char* name) {
    const ComputedMember* member = FindComputedByName(objectType, name);
    return member ? member->code : MemberCode::None;
}

std::vector<const char*> ComputedPropertyNames(uint32_t objectType) {
    std::vector<const char*> names;
    for (const ComputedMember& member : members)
        if (member.type == objectType) names.push_back(member.name);
    return names;
}

// Of an object that isn't there, a list of names is empty, but names nothing. A number is a plain
// 0: it would still name nothing when another one has taken its place.
static Result ComputeMember(const ComputedMember& member, HostId document, HostId object) {
    HostSetError(0);
    Result result = member.compute({document, object, member.code});
    const bool isMissing = HostError() && !HostIsValidObject(document, object);
    return result && isMissing && !result->Is(DataType::Integer) ? Value::Missing(result.Take())
                                                                 : std::move(result);
}

Result GetDocComputedProperty(THRSTR*, uint32_t code, uint32_t document) {
    const ComputedMember* member = FindComputed(
        ObjectType::Doc, [&](const ComputedMember& each) { return each.code == code; });
    return member ? ComputeMember(*member, document, document) : NoMember;
}

Result GetComputedHostProperty(THRSTR*, IdValue id, const char* name) {
    const ComputedMember* member = FindComputedByName(HostTypeOf(id.object), name);
    return member ? ComputeMember(*member, DocumentOf(id), id.object) : NoMember;
}
