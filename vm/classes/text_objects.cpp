// Pages, flows, paragraphs, elements and text insets.
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"

namespace KyxFm {

namespace {

using namespace PropertyCode;

// ---- Pages ----

KyxHandle ApplyLayout(VmCall& call) {
    const VmObjectIds self = Self(call);
    // Stays 0 without an argument, and the host then gets 0 as the source page.
    HostId source = 0;
    if (call.Has(0)) {
        // The class is checked before the ids are taken, so an object of another class ends the
        // call with InvalidDataType and its id does not reach the host.
        if (!call.session.IsInstanceOf(call.Argument(0), FmClass::FmPage))
            throw VmError{KyxStatus::InvalidDataType};
        source = GetObjectIds(call.session, call.Argument(0)).object;
    }
    HostSetError(0);
    return call.session.NewInteger(HostApplyPageLayout(self.document, self.object, source));
}

KyxHandle MakeNextBodyPage(VmCall& call) {
    const VmObjectIds self = Self(call);
    // Clears the host's error first, so that one left by an earlier call cannot be taken for the
    // outcome of this one.
    HostSetError(0);
    return ObjectOrSpecial(call.session, self.document,
                           HostNewSeriesObject(self.document, ObjectType::BodyPage, self.object));
}

// ---- Flows and paragraphs ----

KyxHandle MakePgf(VmCall& call) {
    // Self is a flow or a paragraph: both method tables lead here, and the host gets its id as it
    // is.
    const VmObjectIds self = Self(call);
    const std::string text = call.TextAt(0);
    HostSetError(0);
    const HostId pgf = HostNewSeriesObject(self.document, ObjectType::Pgf, self.object);
    // The result is made before the text goes in, so it rests on the making of the paragraph
    // alone. The text is added at offset 0, and only if there is a paragraph to hold it.
    const KyxHandle result = ObjectOrSpecial(call.session, self.document, pgf);
    if (pgf && !text.empty()) ConvAddText(self.document, {pgf, 0}, text.c_str());
    return result;
}

// Goes from the flow to its first or last text frame and from there to that frame's first or last
// paragraph. The template argument picks the end.
template <bool last>
KyxHandle PgfInFlow(VmCall& call) {
    const auto [document, self] = Self(call);
    // Any other type of object has no such member here; 0 is the handle that stands for none.
    if (HostTypeOf(self) != ObjectType::Flow) return 0;
    HostId frame = HostGetId(document, self, last ? LastTextFrameInFlow : FirstTextFrameInFlow);
    if (!frame) return 0;
    HostId pgf = HostGetId(document, frame, last ? LastPgf : FirstPgf);
    // The last frame may hold no paragraph, so the search goes back frame by frame until one has a
    // last paragraph or the frames run out. With frames A, B and C of which only A has text, it
    // asks C, B, then A. For the first paragraph the condition fails at once and only the first
    // frame counts.
    while (last && !pgf && (frame = HostGetId(document, frame, PrevTextFrameInFlow)))
        pgf = HostGetId(document, frame, LastPgf);
    return ObjectOrNull(call.session, document, pgf);
}

// An argument that is missing or no integer gives the default instead of an error.
int32_t OffsetAt(const VmCall& call, int32_t index, int32_t otherwise) {
    const bool isGiven = call.Has(index) && call.session.IsInteger(call.Argument(index));
    return isGiven ? call.IntegerAt(index, otherwise) : otherwise;
}

KyxHandle ToTextLoc(VmCall& call) {
    const VmObjectIds self = Self(call);
    return MakeVmTextLoc(call.session, {self.document, {self.object, OffsetAt(call, 0, 0)}});
}

// Serves the method toTextRange and the member textRange. Read as a member it has no arguments, so
// the range goes from offset 0 to OBJENDOFFSET; toTextRange(3) begins at 3 and keeps that end.
KyxHandle ToTextRange(VmCall& call) {
    const VmObjectIds self = Self(call);
    const int32_t begin = OffsetAt(call, 0, 0);
    const int32_t end = OffsetAt(call, 1, HostConstant::OBJENDOFFSET);
    return MakeVmTextRange(call.session,
                           {self.document, {{self.object, begin}, {self.object, end}}});
}

// ---- Elements ----

KyxHandle IsTextDefinition(VmCall& call) {
    const VmObjectIds self = Self(call);
    HostSetError(0);
    const int32_t type = HostGetInt(self.document, self.object, ElementDefType);
    // The error is looked at before the type, since a failed read must not be answered with true
    // or false.
    return HostError() ? ErrorResult(call.session) : call.session.NewBoolean(type == 0);
}

KyxHandle ListAttributeDefs(VmCall& call) {
    const VmObjectIds self = Self(call);
    HostSetError(0);
    // The list lives until the function returns, so the array below is made from it while its
    // texts still exist.
    const OwnedRecord<HostAttributeDefList> list(ConvGetAttributeDefs(self.document, self.object));
    return HostError() ? ErrorResult(call.session)
                       : MakeVmAttributeDefArray(call.session, list.record);
}

KyxHandle AccessAttributes(VmCall& call) {
    const KYxSessionT& session = call.session;
    const VmObjectIds self = Self(call);
    // With an argument the attributes are set and the answer is the host's error; without one they
    // are read.
    if (call.Has(0)) {
        if (!session.IsArray(call.Argument(0))) throw VmError{KyxStatus::InvalidDataType};
        OwnedRecord<HostAttributeList> list;
        ReadVmAttributeList(session, call.Argument(0), list.record);
        // Cleared after the script's array has been read, so that the error returned belongs to
        // ConvSetAttributes.
        HostSetError(0);
        ConvSetAttributes(self.document, self.object, list.record);
        return ErrorResult(session);
    }
    HostSetError(0);
    const OwnedRecord<HostAttributeList> list(ConvGetAttributes(self.document, self.object));
    return HostError() ? ErrorResult(session) : MakeVmAttributeArray(session, list.record);
}

// ---- Text insets ----

template <const auto& operation>
KyxHandle OperateOnInset(VmCall& call) {
    // The host function is a template argument, so each one gets a native function of its own and
    // its status goes back to the script as an integer.
    const VmObjectIds self = Self(call);
    return call.session.NewInteger(operation(self.document, self.object));
}

// ---- The tables ----

constexpr MethodRow PageMethods[] = {{u"applyPageLayout", Native<ApplyLayout>}};
constexpr MethodRow BodyPageMethods[] = {{u"makeBodyPage", Native<MakeNextBodyPage>}};
constexpr MethodRow FlowMethods[] = {{u"makePgf", Native<MakePgf>}};
constexpr MethodRow PgfMethods[] = {
    {u"makePgf", Native<MakePgf>},
    {u"toTextLoc", Native<ToTextLoc>},
    {u"toTextRange", Native<ToTextRange>},
};
constexpr MethodRow ElementDefMethods[] = {
    {u"isText", Native<IsTextDefinition>},
    {u"attrDefList", Native<ListAttributeDefs>},
};
constexpr MethodRow ElementMethods[] = {{u"attrList", Native<AccessAttributes>}};
constexpr MethodRow InsetMethods[] = {
    {u"deleteContents", Native<OperateOnInset<HostDeleteTextInsetContents>>},
    {u"update", Native<OperateOnInset<HostUpdateTextInset>>},
};

constexpr MemberRow FlowMembers[] = {
    {"firstPgfInFlow", Native<PgfInFlow<false>>},
    {"lastPgfInFlow", Native<PgfInFlow<true>>},
};
constexpr MemberRow PgfMembers[] = {{"textRange", Native<ToTextRange>}};

}  // namespace

// The tables above are local to this source; these spans carry their address and length out of it.
// They are set at compile time, so no other static object can meet them empty during start-up.
constinit const std::span<const MethodRow> FmPageMethods = PageMethods;
constinit const std::span<const MethodRow> FmBodyPageMethods = BodyPageMethods;
constinit const std::span<const MethodRow> FmFlowMethods = FlowMethods;
constinit const std::span<const MethodRow> FmPgfMethods = PgfMethods;
constinit const std::span<const MethodRow> FmElementDefMethods = ElementDefMethods;
constinit const std::span<const MethodRow> FmElementMethods = ElementMethods;
constinit const std::span<const MethodRow> FmTextInsetMethods = InsetMethods;

MemberRow FindFlowMember(const std::string& name) {
    return FindOwnOrObjectMember(FlowMembers, name);
}
MemberRow FindPgfMember(const std::string& name) {
    return FindOwnOrObjectMember(PgfMembers, name);
}

}  // namespace KyxFm
