// FmObject, the class of all of FrameMaker's objects, and FmFile, that of documents and books.
#include "host/operations/objects.h"
#include "base/strings.h"
#include "host/operations/given_properties.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "values/documents.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"
#include "vm/values/names.h"
#include "vm/values/text_operations.h"

namespace KyxFm {

namespace {

constexpr int32_t NoObject = -2;  // the result for an object whose id is 0

// An argument counts as an attempt to assign. Callers run this before they do any work, so a
// refused call changes nothing.
void RefuseArguments(const VmCall& call) {
    if (call.Has(0)) throw VmError{KyxStatus::ReadOnly};
}

// ---- Members ----

KyxHandle AccessProperty(VmCall& call) {
    // One function serves all host properties: the tag holds the property code that
    // FindObjectMember put into the row.
    const VmObjectIds self = Self(call);
    if (!call.Has(0)) return GetFmPropertyAsVm(call.session, self, call.tag);
    SetFmPropertyFromVm(call.session, self, call.tag, call.Argument(0));
    // An assignment gives back the value as the script passed it, not as the host may have stored
    // it.
    return call.Argument(0);
}

// The search is a template argument, so each member row gets its own native function without
// needing the tag. An object with no holder gives the special value, not null.
template <HostId (*find)(HostId document, HostId object)>
KyxHandle FindHolder(VmCall& call) {
    const VmObjectIds self = Self(call);
    const HostId holder = find(self.document, self.object);
    return holder ? MakeVmObject(call.session, self.document, holder)
                  : call.session.NewSpecialValue();
}

KyxHandle IsValid(VmCall& call) {
    const VmObjectIds self = Self(call);
    return call.session.NewBoolean(HostIsValidObject(self.document, self.object) != 0);
}

constexpr MemberRow Members[] = {
    {"page", Native<FindHolder<GetObjectPage>>},
    {"pgf", Native<FindHolder<GetObjectPgf>>},
    {"isValidFrameObject", Native<IsValid>},
};

// ---- The object itself ----

KyxHandle ToString(VmCall& call) {
    const VmObjectIds self = Self(call);
    RefuseArguments(call);
    return call.session.NewString(FormatObjectName(call.session, self.document, self.object));
}

KyxHandle GetDocument(VmCall& call) {
    const VmObjectIds self = Self(call);
    RefuseArguments(call);
    // The document is itself wrapped with document 0, since documents and books stand in no
    // document.
    return MakeVmObject(call.session, 0, DocumentOf({self.document, self.object}));
}

KyxHandle Delete(VmCall& call) {
    const VmObjectIds self = Self(call);
    RefuseArguments(call);
    // The method returns no value, so the host's error word is the only place where a failed
    // deletion shows. Clearing it keeps an earlier error from being taken for this one.
    HostSetError(0);
    HostDeleteObject(self.document, self.object);
    return 0;
}

// The direction is 1 for the plain operator and -1 for the one with swapped operands. With ids 5
// and 9 the order is -1, so <=> gives -1 and <=>R gives 1.
template <int direction>
KyxHandle Compare(VmCall& call) {
    const KYxSessionT& session = call.session;
    // Anything but another FmObject has no ids to compare, so the runtime's comparison by identity
    // decides.
    if (!call.Has(0) || !session.IsInstanceOf(call.Argument(0), FmClass::FmObject))
        return call.CompareIdentity();
    const VmObjectIds self = Self(call), other = GetObjectIds(session, call.Argument(0));
    const auto order = [](HostId a, HostId b) { return a < b ? -1 : a > b; };
    const int byObject = order(self.object, other.object);
    // The document only breaks a tie between equal object ids. For menu objects it is left out, so
    // two of them with the same id are equal whatever document they carry.
    const int byDocument = self.IsOfMenu() ? 0 : order(self.document, other.document);
    return session.NewInteger(direction * (byObject ? byObject : byDocument));
}

// ---- Its text ----

KyxHandle GetText(VmCall& call) {
    const VmObjectIds self = Self(call);
    HostSetError(0);
    const OwnedRecord<HostTextItemList> items(ConvGetText(
        self.DocumentOfMembers(), self.object, TextItemType::String | TextItemType::LineBegin));
    // The error is checked before the list is read, so a failed request gives the special value
    // and not an empty string.
    if (HostError()) return call.session.NewSpecialValue();
    const HeapText text(TextItemsToString(items.record));
    return call.session.NewString(View(text.get()));
}

KyxHandle GetTextItems(VmCall& call) {
    constexpr uint32_t allKinds = 0x4FFFFFFF;
    const VmObjectIds self = Self(call);
    // The script can narrow the kinds of text items through its arguments; the constant is what
    // applies otherwise.
    const uint32_t kinds = call.FlagsFrom(0, allKinds);
    HostSetError(0);
    const OwnedRecord<HostTextItemList> items(
        ConvGetText(self.DocumentOfMembers(), self.object, kinds));
    return HostError() ? call.session.NewSpecialValue()
                       : MakeVmTextItemArray(call.session, self.DocumentOfMembers(), items.record);
}

// The places in front of an object's text and behind it. No object: there is no such place.
constexpr int32_t BehindText = HostConstant::OBJENDOFFSET - 1;

// Finds the first or last paragraph of a flow through its text frames. The result has object 0
// when there is none, which AddText takes as no place.
HostTextLocation PlaceInFlow(const VmObjectIds& flow, bool atEnd) {
    const HostId document = flow.document;
    if (!atEnd) {
        const HostId frame = HostGetId(document, flow.object, PropertyCode::FirstTextFrameInFlow);
        // Only the first frame is looked at here, and its paragraph is not asked for when the flow
        // has no frame.
        return {frame ? HostGetId(document, frame, PropertyCode::FirstPgf) : 0, 0};
    }
    HostId frame = HostGetId(document, flow.object, PropertyCode::LastTextFrameInFlow);
    // The last frames of a flow can be without paragraphs, so the search goes backwards. If the
    // last two of four frames are empty, the place is behind the last paragraph of the second.
    for (; frame; frame = HostGetId(document, frame, PropertyCode::PrevTextFrameInFlow))
        if (const HostId last = HostGetId(document, frame, PropertyCode::LastPgf))
            return {last, BehindText};
    return {};
}

HostTextLocation PlaceInText(const VmObjectIds& object, bool atEnd) {
    // Used for paragraphs and cells, where the place is made from a paragraph id. Documents and
    // elements bring their own offsets from a text range, and flows set theirs in PlaceInFlow.
    const int32_t offset = atEnd ? BehindText : 0;
    switch (HostTypeOf(object.object)) {
        case ObjectType::Doc: {
            // For a document, front and end mean the two ends of the current selection, not of its
            // whole text. The document's own id is read with document 0.
            const HostTextRange selection =
                HostGetTextRange(0, object.object, PropertyCode::TextSelection);
            return atEnd ? selection.end : selection.begin;
        }
        case ObjectType::Flow:
            return PlaceInFlow(object, atEnd);
        case ObjectType::Pgf:
            return {object.object, offset};
        case ObjectType::Cell:
            // A cell holds its text in paragraphs, so the end is in its last one and the front in
            // its first.
            return {HostGetId(object.document, object.object,
                              atEnd ? PropertyCode::LastPgf : PropertyCode::FirstPgf),
                    offset};
        case ObjectType::Element: {
            const HostTextRange range =
                HostGetTextRange(object.document, object.object, PropertyCode::TextRange);
            return atEnd ? range.end : range.begin;
        }
        // Object types without a case have no place for text and give object 0.
        default:
            return {};
    }
}

template <bool atEnd>
KyxHandle AddText(VmCall& call) {
    const VmObjectIds self = Self(call);
    const HostId document = self.DocumentOfMembers();
    // The front or the end is fixed at compile time: addText and appendText are the two instances
    // of this function.
    HostTextLocation place = PlaceInText(self, atEnd);
    // Without an argument nothing is inserted and the call just reports the place. If an insertion
    // is tried and fails, the method returns no value.
    if (place.object && call.Has(0) && !InsertText(call, document, place)) return 0;
    return TextLocOrSpecial(call.session, {document, place});
}

// ---- Its properties ----

void SetProperties(const VmCall& call, const VmObjectIds& self) {
    // The source may be a Struct, a property list or another FmObject. A source of another kind
    // changes nothing and raises no error here.
    const KYxSessionT& session = call.session;
    const KyxHandle source = call.Argument(0);
    // A list is given together with the document it comes from, because the ids in it may belong
    // to another document than the target. The outcome goes into the host's error word, where the
    // script can read it.
    const auto give = [&](HostId home, const HostPropValList& list) {
        const HostId document = DocumentOf({self.document, self.object});
        HostSetError(GiveProperties({home, list}, ConvSetProps, document, self.object));
    };
    if (session.IsInstanceOf(source, u"Struct")) {
        // The builder owns the list made from the Struct, so give must run before this block ends.
        FmPropValsBuilder properties(PropertyListKind::Properties);
        properties.FillFromStruct(session, source);
        give(properties.document, properties.list.record);
    } else if (const FmPropValsBuilder* properties = PropertyListOf(session, source)) {
        give(properties->document, properties->list.record);
    } else if (session.IsInstanceOf(source, FmClass::FmObject)) {
        const VmObjectIds other = GetObjectIds(session, source);
        HostSetError(0);
        const OwnedRecord<HostPropValList> list(ConvGetProps(other.document, other.object));
        // If the other object's properties cannot be read, the target stays as it is and the
        // host's error from the reading remains set.
        if (!HostError()) give(DocumentOf({other.document, other.object}), list.record);
    }
}

KyxHandle AccessProperties(VmCall& call) {
    const VmObjectIds self = Self(call);
    if (call.Has(0)) {
        SetProperties(call, self);
        // The argument comes back even if the properties were refused; only the host's error word
        // tells the difference.
        return call.Argument(0);
    }
    HostSetError(0);
    OwnedRecord<HostPropValList> list(ConvGetProps(self.document, self.object));
    // A list without entries is treated like a failure and gives the error result, which is then 0
    // if the host reported no error.
    return HostError() || !list.record.count
               ? ErrorResult(call.session)
               : MakeVmPropVals(call.session, self.DocumentOfMembers(), list.record);
}

// ---- What is made of it ----

KyxHandle MakeGraphic(VmCall& call) {
    const VmObjectIds self = Self(call);
    HostSetError(0);
    // The tag is the type of the new object, set by the method's row, and this object becomes its
    // parent. A result of 0 from the host turns into the special value.
    return ObjectOrSpecial(call.session, self.document,
                           HostNewGraphicObject(self.document, call.tag, self.object));
}

void SetInteger(FmPropValsBuilder& parameters, HostProperty number, int32_t value) {
    // Changes an entry only if the list has it; a missing parameter is not added.
    if (HostPropVal* entry = parameters.Find(number)) entry->value.integer = value;
}

KyxHandle Export(VmCall& call) {
    const VmObjectIds self = Self(call);
    // The order matters: the host's defaults come first, the script's arguments from the second on
    // replace them, and the fixed entries below are set last so that the script cannot override
    // them.
    FmPropValsBuilder parameters(PropertyListKind::Export);
    parameters.StartWithDefaults();
    parameters.FillFromArguments(call, 1);
    const std::string file = call.TextAt(0);
    // Without a file name, or for an object that stands in no document, the host is not called and
    // the method has no value.
    if (file.empty() || !self.document) return 0;
    SetInteger(parameters, ExportParameter::Export, 1);
    SetInteger(parameters, ExportParameter::ExportObjectId, static_cast<int32_t>(self.object));
    HostSetError(0);
    OwnedRecord<HostPropValList> returned;
    // The result is the number that the export call returns, not the host's error word.
    return call.session.NewInteger(ConvExport(self.document, self.object, file.c_str(),
                                              parameters.list.record, &returned.record));
}

// The type travels in the row's tag, which lets MakeGraphic serve all the make methods.
template <HostObjectType type>
constexpr MethodRow Graphic(const char16_t* name) {
    return {name, Native<MakeGraphic>, type};
}

constexpr MethodRow Methods[] = {
    {u"toString", Native<ToString>},
    {u"docObject", Native<GetDocument>},
    {u"delete", Native<Delete>},
    {u"text", Native<GetText>},
    {u"<=>", Native<Compare<1>>},
    {u"<=>R", Native<Compare<-1>>},
    {u"addText", Native<AddText<false>>},
    {u"appendText", Native<AddText<true>>},
    {u"properties", Native<AccessProperties>},
    {u"textItems", Native<GetTextItems>},
    Graphic<ObjectType::TextFrame>(u"makeTextFrame"),
    Graphic<ObjectType::UnanchoredFrame>(u"makeUnanchoredFrame"),
    Graphic<ObjectType::Group>(u"makeGroup"),
    Graphic<ObjectType::Arc>(u"makeArc"),
    Graphic<ObjectType::Rectangle>(u"makeRectangle"),
    Graphic<ObjectType::Ellipse>(u"makeEllipse"),
    Graphic<ObjectType::RoundRect>(u"makeRoundRect"),
    Graphic<ObjectType::Polyline>(u"makePolyline"),
    Graphic<ObjectType::Polygon>(u"makePolygon"),
    Graphic<ObjectType::Line>(u"makeLine"),
    Graphic<ObjectType::TextLine>(u"makeTextLine"),
    Graphic<ObjectType::Math>(u"makeMath"),
    Graphic<ObjectType::Inset>(u"makeInset"),
    {u"export", Native<Export>},
};

// ---- Documents and books as files ----

KyxHandle Open(VmCall& call) {
    // Does not use the object it is called on. A missing or empty file name ends the call with
    // MissingParm before any parameters are built.
    const std::string file = RequiredText(call, 0);
    FmPropValsBuilder parameters(PropertyListKind::Open);
    parameters.StartWithDefaults();
    parameters.FillFromArguments(call, 1);
    HostSetError(0);
    OwnedRecord<HostPropValList> returned;
    const HostId opened = ConvOpen(file.c_str(), parameters.list.record, &returned.record);
    return ObjectOrSpecial(call.session, 0, opened);
}

KyxHandle Save(VmCall& call) {
    const HostId self = SelfId(call);
    const std::string file = RequiredText(call, 0);
    FmPropValsBuilder parameters(PropertyListKind::Save);
    parameters.StartWithDefaults();
    parameters.FillFromArguments(call, 1);
    HostSetError(0);
    OwnedRecord<HostPropValList> returned;
    const HostId saved = ConvSave(self, file.c_str(), parameters.list.record, &returned.record);
    // The result is made from the id that the host returns for the saved file, and not from this
    // object. An id of 0 gives the special value.
    return ObjectOrSpecial(call.session, 0, saved);
}

// The host's error after an operation on this file, and on another one that must be there too.
template <class Operation>
KyxHandle Operate(const VmCall& call, bool isPossible, Operation operation) {
    // Returns before the error word is cleared and without calling the host. Closing a file whose
    // id is 0 therefore gives -2.
    if (!isPossible) return call.session.NewInteger(NoObject);
    HostSetError(0);
    operation();
    return ErrorResult(call.session);
}

KyxHandle Close(VmCall& call) {
    const HostId self = SelfId(call);
    // Unless the script passes a true value, the host is not told to drop unsaved changes.
    const bool dropsChanges = call.TruthAt(0, false);
    return Operate(call, self != 0, [&] { HostClose(self, dropsChanges); });
}

KyxHandle Print(VmCall& call) {
    const HostId self = SelfId(call);
    return Operate(call, self != 0, [&] { HostPrint(self); });
}

// A missing source or one of another class throws. An object of the right class may still have id
// 0, which the callers leave to the check in Operate.
HostId SourceOf(const VmCall& call, const char16_t* cls) {
    if (!call.Has(0) || !call.session.IsInstanceOf(call.Argument(0), cls))
        throw VmError{KyxStatus::InvalidDataType};
    return GetObjectIds(call.session, call.Argument(0)).object;
}

KyxHandle ImportFormats(VmCall& call) {
    constexpr uint32_t allFormats = 0x2FFF;
    const HostId self = SelfId(call), source = SourceOf(call, u"FmDoc");
    const uint32_t flags = call.FlagsFrom(1, allFormats);
    return Operate(call, self && source, [&] { HostImportFormats(self, source, flags); });
}

KyxHandle ImportElementDefs(VmCall& call) {
    // Any FmFile will do as the source here, so a book is accepted too, while ImportFormats
    // insists on an FmDoc.
    const HostId self = SelfId(call), source = SourceOf(call, u"FmFile");
    const uint32_t flags = call.FlagsFrom(1, 0);
    return Operate(call, self && source, [&] { HostImportElementDefs(self, source, flags); });
}

constexpr MethodRow FileMethods[] = {
    {u"open", Native<Open>, 0, true},
    {u"save", Native<Save>},
    {u"close", Native<Close>},
    {u"print", Native<Print>},
    {u"importFormats", Native<ImportFormats>},
    {u"importElementDefs", Native<ImportElementDefs>},
};

}  // namespace

constinit const std::span<const MethodRow> FmObjectMethods = Methods;
constinit const std::span<const MethodRow> FmFileMethods = FileMethods;

MemberRow FindObjectMember(const std::string& name) {
    bool found = false;
    // Host properties are looked up first, so one of them would hide a member of the same name in
    // the table. The flag, not the code, says whether the name is known.
    const int32_t code = PropertyCodeByName(name, found);
    // The row is made on the spot and its name stays empty, since the search is already done. The
    // code becomes the tag that AccessProperty reads.
    return found ? MemberRow{"", Native<AccessProperty>, code} : FindMemberRow(Members, name);
}

}  // namespace KyxFm
