// FmDoc.
#include "base/code_names.h"
#include "base/strings.h"
#include "host/operations/host_calls.h"
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/metrics.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"

namespace KyxFm {

namespace {

using namespace PropertyCode;

// Passes a missing object on as 0 without asking the host, so that steps can be strung together: a
// document without a main flow gives no frame, and one without a text selection gives no text
// object.
HostId Next(HostId document, HostId object, HostProperty property) {
    return object ? HostGetId(document, object, property) : 0;
}

// ---- New documents ----

constexpr HostMetric Millimetres(int32_t count) {
    // The constant covers ten millimetres, not one, which keeps a digit more; the division comes
    // last for the same reason. A margin of 25 is 1857713 * 25 / 10, about 4644282.
    constexpr HostMetric ten = 1857713;
    return HostMultiplyDivide(ten, count, 10);
}
constexpr HostMetric Points(int32_t count) {
    return count * HostOnePoint;
}

// Takes points, 72 to the inch: 612 by 792 is a page of 8.5 by 11 inches, and the margin of 72 is
// one inch on each side.
HostPageLayout InchPage(int32_t width, int32_t height) {
    const HostMetric margin = Points(72);
    return {Points(width), Points(height), 1, Points(18), margin, margin, margin, margin, 0, true};
}
HostPageLayout MetricPage(int32_t width, int32_t height) {
    const HostMetric margin = Millimetres(25);
    return {Millimetres(width),
            Millimetres(height),
            1,
            Millimetres(10),
            margin,
            margin,
            margin,
            margin,
            0,
            true};
}

HostPageLayout LayoutByName(const std::string& name) {
    constexpr CodeNameRow names[] = {
        {0, "Portrait"}, {1, "Landscape"}, {2, "USLetter"}, {3, "USLegal"}, {4, "Tabloid"},
        {5, "A3"},       {6, "A4"},        {7, "A5"},       {8, "B5"},      {0, nullptr}};
    // Portrait and USLetter have no case, because both are the default page of 612 by 792 points;
    // a code that the cases don't know ends there too. Landscape is the same page turned, 792 by
    // 612.
    switch (LookupCodeByName(names, name.c_str())) {
        case 1:
            return InchPage(792, 612);
        case 3:
            return InchPage(612, 1008);
        case 4:
            return InchPage(792, 1224);
        case 5:
            return MetricPage(297, 420);
        case 6:
            return MetricPage(210, 297);
        case 7:
            return MetricPage(148, 210);
        case 8:
            return MetricPage(176, 250);
        default:
            return InchPage(612, 792);
    }
}

KyxHandle MakeDocByType(VmCall& call) {
    HostPageLayout layout = LayoutByName(call.TextAt(0));
    // Set after the layout is chosen, so that the script's second argument has the last word;
    // without one the document is visible.
    layout.visible = call.TruthAt(1, true);
    HostSetError(0);
    return ObjectOrSpecial(call.session, 0, HostNewCustomDocument(layout));
}

// ---- Selections ----

KyxHandle SelectedTextLoc(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    // A document's own properties are read with 0 as the document and its id as the object.
    // Objects inside it are read with its id in front, as in Next.
    const HostTextRange selection = HostGetTextRange(0, self, TextSelection);
    // An error and a range that begins in no object both mean that there is no text selection.
    // Otherwise the location is the start of the range, and its end is dropped.
    return HostError() || !selection.begin.object
               ? call.session.NewSpecialValue()
               : MakeVmTextLoc(call.session, {self, selection.begin});
}
KyxHandle SelectedTextRange(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    const HostTextRange selection = HostGetTextRange(0, self, TextSelection);
    return HostError() || !selection.begin.object
               ? call.session.NewSpecialValue()
               : MakeVmTextRange(call.session, {self, selection});
}
KyxHandle SelectedElementLoc(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    const HostElementRange selection = HostGetElementRange(0, self, ElementSelection);
    // For elements the test is on child: a range that begins at no child gives the special value,
    // whatever else it holds.
    return HostError() || !selection.begin.child
               ? call.session.NewSpecialValue()
               : MakeVmElementLoc(call.session, {self, selection.begin});
}
KyxHandle SelectedElementRange(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    const HostElementRange selection = HostGetElementRange(0, self, ElementSelection);
    return HostError() || !selection.begin.child
               ? call.session.NewSpecialValue()
               : MakeVmElementRange(call.session, {self, selection});
}
KyxHandle SelectedTable(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    return ObjectOrSpecial(call.session, self, HostGetId(0, self, SelectedTbl));
}

// ---- Commands that take flags or nothing ----

template <auto operation>
KyxHandle Command(VmCall& call) {
    const HostId self = SelfId(call);
    const uint32_t flags = call.FlagsFrom(0, 0);
    HostSetError(0);
    // The choice falls at compile time. An operation that takes just the document is called
    // without the flags, so flags passed by a script have no effect on it.
    if constexpr (std::is_invocable_v<decltype(operation), HostId, uint32_t>)
        operation(self, flags);
    else
        operation(self);
    return ErrorResult(call.session);
}

// Fixes the second argument of HostUpdateTextInset at 0, in place of a single inset, and so gives
// the call the one-parameter form that Command accepts.
constexpr auto UpdateAllInsets = [](HostId document) { HostUpdateTextInset(document, 0); };

KyxHandle WrapSelectedElement(VmCall& call) {
    const HostId self = SelfId(call);
    // A definition that the document lacks is made on the spot, so wrapping can add to its element
    // definitions.
    const HostId definition = FindOrMakeElementDef(self, RequiredText(call, 0));
    if (!definition) throw VmError{KyxStatus::InvalidDataType};
    HostWrapElement(self, definition);
    return ErrorResult(call.session);
}

KyxHandle RunHypertext(VmCall& call) {
    const HostId self = SelfId(call);
    const std::string command = RequiredText(call, 0);
    HostSetError(0);
    ConvRunHypertextCommand(self, command.c_str());
    return ErrorResult(call.session);
}

// ---- Objects with names: the tag is their type ----

template <const auto& find>
KyxHandle ByName(VmCall& call) {
    const HostId self = SelfId(call);
    const std::string name = RequiredText(call, 0);
    HostSetError(0);
    // The object type comes from the tag of the method's row: getColor and makeColor both arrive
    // with ObjectType::Color and differ in find alone.
    return ObjectOrSpecial(call.session, self, find(self, call.tag, name.c_str()));
}

template <HostObjectType type>
constexpr MethodRow Getter(const char16_t* name) {
    // ByName gets the type back as call.tag, so one instance of it serves all getters; Maker does
    // the same with a second instance.
    return {name, Native<ByName<ConvGetNamedObject>>, type};
}
template <HostObjectType type>
constexpr MethodRow Maker(const char16_t* name) {
    return {name, Native<ByName<ConvNewNamedObject>>, type};
}

KyxHandle MakeFirstBodyPage(VmCall& call) {
    const HostId self = SelfId(call);
    HostSetError(0);
    return ObjectOrSpecial(call.session, self, HostNewSeriesObject(self, ObjectType::BodyPage, 0));
}

// ---- Chains ----

enum class Variables { All, OfSystem, OfUser };

template <Variables wanted = Variables::All>
KyxHandle ListNames(VmCall& call) {
    const KYxSessionT& session = call.session;
    const HostId self = SelfId(call);
    std::vector<HostId> objects;
    // The tag holds two properties. The first is asked of the document itself, hence the 0; the
    // next ones are asked of objects inside it, until a 0 ends the chain.
    for (HostId at = HostGetId(0, self, FirstOf(call.tag)); at;
         at = HostGetId(self, at, NextOf(call.tag))) {
        // SystemVar is read only when a filter asks for it, so lists of other kinds, such as
        // paragraph formats, never request a property that has to do with variables.
        const bool isOfSystem = wanted != Variables::All && HostGetInt(self, at, SystemVar) != 0;
        // A system variable gives isOfSystem true: OfSystem compares true with true and keeps it,
        // OfUser compares true with false and leaves it out.
        if (wanted == Variables::All || isOfSystem == (wanted == Variables::OfSystem))
            objects.push_back(at);
    }
    const KyxHandle names = session.NewArray(objects.size());
    for (const HostId object : objects) {
        const HeapText name(ConvGetString(self, object, Name));
        session.ArrayAppend(names, session.NewString(::View(name.get())));
    }
    session.SetArrayClass(names, session.FindMember(call.scope, 0, u"String"));
    return names;
}

template <Variables wanted = Variables::All>
constexpr MemberRow Names(const char* name, HostProperty first, HostProperty next) {
    // Chain packs both properties into the row's single tag, and ListNames takes them apart again
    // with FirstOf and NextOf.
    return {name, Native<ListNames<wanted>>, Chain(first, next)};
}

// ---- Places that scripts ask for again and again ----

template <bool last>
KyxHandle PgfInMainFlow(VmCall& call) {
    const HostId self = SelfId(call);
    const HostId flow = HostGetId(0, self, MainFlowInDoc);
    HostId frame = Next(self, flow, last ? LastTextFrameInFlow : FirstTextFrameInFlow);
    if (!frame) return 0;
    HostId pgf = HostGetId(self, frame, last ? LastPgf : FirstPgf);
    // The last frame can be without paragraphs, so the search goes back frame by frame. With three
    // frames of which the last two are empty, LastPgf gives 0 twice and then the last paragraph of
    // the first frame. When the first paragraph is wanted, last is false and only the first frame
    // is looked at.
    while (last && !pgf && (frame = HostGetId(self, frame, PrevTextFrameInFlow)))
        pgf = HostGetId(self, frame, LastPgf);
    return ObjectOrNull(call.session, self, pgf);
}

KyxHandle SelectedCell(VmCall& call) {
    const HostId self = SelfId(call);
    const HostId table = HostGetId(0, self, SelectedTbl);
    // The cells are asked for only when a table is selected; otherwise 0 goes straight to
    // ObjectOrNull.
    return ObjectOrNull(call.session, self, table ? GetFirstSelectedCell(self, table) : 0);
}

HostId CurrentPgf(HostId document) {
    return HostGetTextRange(0, document, TextSelection).begin.object;
}
HostId CurrentCell(HostId document) {
    const HostId holder = Next(document, CurrentPgf(document), InTextObj);
    // Text also stands outside cells, for instance straight in a text frame, so the type is
    // checked before the id is taken for a cell.
    return HostTypeOf(holder) == ObjectType::Cell ? holder : 0;
}
HostId CurrentTable(HostId document) {
    const HostId cell = CurrentCell(document);
    // Goes by way of the cell that holds the paragraph, so pgfTable depends on the text selection,
    // while tbl reads SelectedTbl.
    return cell ? GetCellTable(document, cell) : 0;
}
template <HostId (*find)(HostId document)>
KyxHandle Current(VmCall& call) {
    const HostId self = SelfId(call);
    return ObjectOrNull(call.session, self, find(self));
}

// Rows can share a chain: the three lists of variable formats walk the same objects and differ in
// the filter, and the lists of master and reference pages both go on by PageNext and differ in
// where they start.
constexpr MemberRow DocMembers[] = {
    {"firstPgfInMainFlow", Native<PgfInMainFlow<false>>},
    {"lastPgfInMainFlow", Native<PgfInMainFlow<true>>},
    {"selectedTblCell", Native<SelectedCell>},
    {"currentPgf", Native<Current<CurrentPgf>>},
    {"pgfCell", Native<Current<CurrentCell>>},
    {"pgfTable", Native<Current<CurrentTable>>},
    Names("docPgfFmtNameList", FirstPgfFmtInDoc, NextPgfFmtInDoc),
    Names("docCharFmtNameList", FirstCharFmtInDoc, NextCharFmtInDoc),
    Names("docTblFmtNameList", FirstTblFmtInDoc, NextTblFmtInDoc),
    Names("docCondFmtNameList", FirstCondFmtInDoc, NextCondFmtInDoc),
    Names("docXRefFmtNameList", FirstXRefFmtInDoc, NextXRefFmtInDoc),
    Names<Variables::OfSystem>("docVarFmtNameSystemList", FirstVarFmtInDoc, NextVarFmtInDoc),
    Names<Variables::OfUser>("docVarFmtNameUserList", FirstVarFmtInDoc, NextVarFmtInDoc),
    Names("docVarFmtNameList", FirstVarFmtInDoc, NextVarFmtInDoc),
    Names("docMarkerTypeNameList", FirstMarkerTypeInDoc, NextMarkerTypeInDoc),
    Names("docMasterPageNameList", FirstMasterPageInDoc, PageNext),
    Names("docRefPageNameList", FirstRefPageInDoc, PageNext),
    Names("docElementDefNameList", FirstElementDefInDoc, NextElementDefInDoc),
};

// makeDocByType is the one row written with the last field set; MakeDocByType never asks for
// SelfId, since there is no document yet. Another type of named object needs just a Getter and a
// Maker row, and another chain an Iterator row.
constexpr MethodRow DocMethods[] = {
    {u"makeDocByType", Native<MakeDocByType>, 0, true},
    {u"tl", Native<SelectedTextLoc>},
    {u"tr", Native<SelectedTextRange>},
    {u"el", Native<SelectedElementLoc>},
    {u"er", Native<SelectedElementRange>},
    {u"tbl", Native<SelectedTable>},
    {u"hyperTextCommand", Native<RunHypertext>},
    {u"makeBodyPage", Native<MakeFirstBodyPage>},
    {u"clearSel", Native<Command<HostClearSelection>>},
    {u"clearAllChangebars", Native<Command<HostClearChangeBars>>},
    {u"copySel", Native<Command<HostCopySelection>>},
    {u"demoteElement", Native<Command<HostDemoteElement>>},
    {u"mergeIntoFirst", Native<Command<HostMergeIntoFirst>>},
    {u"mergeIntoLast", Native<Command<HostMergeIntoLast>>},
    {u"pasteSel", Native<Command<HostPaste>>},
    {u"promoteElement", Native<Command<HostPromoteElement>>},
    {u"redisplay", Native<Command<HostRedisplay>>},
    {u"reformat", Native<Command<HostReformat>>},
    {u"rehyphenate", Native<Command<HostRehyphenate>>},
    {u"resetEqnSettings", Native<Command<HostResetEquationSettings>>},
    {u"resetReferenceFrames", Native<Command<HostResetReferenceFrames>>},
    {u"restartPgfNumbering", Native<Command<HostRestartParagraphNumbering>>},
    {u"splitElement", Native<Command<HostSplitElement>>},
    {u"unwrapElement", Native<Command<HostUnwrapElement>>},
    {u"updateVariables", Native<Command<HostUpdateVariables>>},
    {u"updateXRefs", Native<Command<HostUpdateXRefs>>},
    {u"updateAllTextInsets", Native<Command<UpdateAllInsets>>},
    {u"wrapElement", Native<WrapSelectedElement>},
    Getter<ObjectType::CharFmt>(u"getCharFormat"),
    Getter<ObjectType::Color>(u"getColor"),
    Getter<ObjectType::CondFmt>(u"getCondFormat"),
    Getter<ObjectType::ElementDef>(u"getElementDef"),
    Getter<ObjectType::MasterPage>(u"getMasterPage"),
    Getter<ObjectType::PgfFmt>(u"getPgfFormat"),
    Getter<ObjectType::RefPage>(u"getRefPage"),
    Getter<ObjectType::TblFmt>(u"getTableFormat"),
    Getter<ObjectType::VarFmt>(u"getVarFormat"),
    Getter<ObjectType::XRefFmt>(u"getXRefFormat"),
    Getter<ObjectType::MarkerType>(u"getMarkerType"),
    Getter<ObjectType::RulingFmt>(u"getRulingFormat"),
    Maker<ObjectType::CharFmt>(u"makeCharFormat"),
    Maker<ObjectType::Color>(u"makeColor"),
    Maker<ObjectType::CondFmt>(u"makeCondFormat"),
    Maker<ObjectType::ElementDef>(u"makeElementDef"),
    Maker<ObjectType::MasterPage>(u"makeMasterPage"),
    Maker<ObjectType::PgfFmt>(u"makePgfFormat"),
    Maker<ObjectType::RefPage>(u"makeRefPage"),
    Maker<ObjectType::TblFmt>(u"makeTableFormat"),
    Maker<ObjectType::VarFmt>(u"makeVarFormat"),
    Maker<ObjectType::XRefFmt>(u"makeXRefFormat"),
    Maker<ObjectType::MarkerType>(u"makeMarkerType"),
    Maker<ObjectType::RulingFmt>(u"makeRulingFormat"),
    Iterator(u"forEachPgf", FirstPgfInDoc, NextPgfInDoc),
    Iterator(u"forEachMarkerType", FirstMarkerTypeInDoc, NextMarkerTypeInDoc),
    Iterator(u"forEachMarker", FirstMarkerInDoc, NextMarkerInDoc),
    Iterator(u"forEachVar", FirstVarInDoc, NextVarInDoc),
    Iterator(u"forEachVarFmt", FirstVarFmtInDoc, NextVarFmtInDoc),
    Iterator(u"forEachXRef", FirstXRefInDoc, NextXRefInDoc),
    Iterator(u"forEachXRefFmt", FirstXRefFmtInDoc, NextXRefFmtInDoc),
    Iterator(u"forEachFn", FirstFnInDoc, NextFnInDoc),
    Iterator(u"forEachTable", FirstTblInDoc, NextTblInDoc),
    Iterator(u"forEachFlow", FirstFlowInDoc, NextFlowInDoc),
    Iterator(u"forEachPgfFmt", FirstPgfFmtInDoc, NextPgfFmtInDoc),
    Iterator(u"forEachCharFmt", FirstCharFmtInDoc, NextCharFmtInDoc),
    Iterator(u"forEachCondFmt", FirstCondFmtInDoc, NextCondFmtInDoc),
    Iterator(u"forEachTableFmt", FirstTblFmtInDoc, NextTblFmtInDoc),
    Iterator(u"forEachRulingFmt", FirstRulingFmtInDoc, NextRulingFmtInDoc),
    Iterator(u"forEachColor", FirstColorInDoc, NextColorInDoc),
    Iterator(u"forEachBodyPage", FirstBodyPageInDoc, PageNext),
    Iterator(u"forEachMasterPage", FirstMasterPageInDoc, PageNext),
    Iterator(u"forEachRefPage", FirstRefPageInDoc, PageNext),
    Iterator(u"forEachCombinedFontDefn", FirstCombinedFontDefnInDoc, NextCombinedFontDefnInDoc),
    Iterator(u"forEachElementDef", FirstElementDefInDoc, NextElementDefInDoc),
    Iterator(u"forEachFmtChangeList", FirstFmtChangeListInDoc, NextFmtChangeListInDoc),
};

}  // namespace

// A const object at namespace scope would be visible in this file alone; the extern declaration in
// class_methods.h, which has to be included first, gives the span external linkage.
constinit const std::span<const MethodRow> FmDocMethods = DocMethods;

MemberRow FindDocMember(const std::string& name) {
    return FindOwnOrObjectMember(DocMembers, name);
}

}  // namespace KyxFm
