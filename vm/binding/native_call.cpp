#include "vm/binding/native_call.h"

#include "base/code_names.h"
#include "base/strings.h"

namespace KyxFm {

int32_t Narrow32(int64_t value) {
    if (value < INT32_MIN || value > INT32_MAX) throw VmError{KyxStatus::OutOfRange};
    return static_cast<int32_t>(value);
}

int32_t VmCall::IntegerAt(int32_t index, int32_t otherwise) const {
    return Has(index) ? Narrow32(session.ToInteger(Argument(index))) : otherwise;
}

uint32_t VmCall::FlagsFrom(int32_t index, uint32_t otherwise) const {
    if (!Has(index)) return otherwise;
    uint32_t flags = 0;
    for (; Has(index); ++index) flags |= static_cast<uint32_t>(session.ToInteger(Argument(index)));
    return flags;
}

KyxHandle VmCall::CompareIdentity() const {
    return session.CallMethod(scope, self, u"z$", {Has(0) ? Argument(0) : KyxHandle{0}});
}

// The machine knows an instance that has no session any more.
static void RaiseMissingSession(const KYxCallFrameT& frame) {
    const KyxHandle error = VmGetMember(frame.instance, frame.arguments, 0, u"InternalError");
    if (error) VmRaiseError(frame.instance, frame.arguments, error, u"Cannot find session", 0);
}

int32_t RunNative(NativeFunction function, int32_t withoutSession, KYxCallFrameT* frame) noexcept {
    KYxSessionT* session = KYxSessionT::Find(frame->instance);
    if (!session) {
        if (withoutSession) RaiseMissingSession(*frame);
        return withoutSession;
    }
    return ServeVm([&] {
        VmCall call(*session, *frame);
        frame->result = function(call);
        return call.status;
    });
}

int32_t ResolveWith(MemberRow (*find)(const std::string& name), KYxResolveFrameT* frame) noexcept {
    const KYxSessionT* session = KYxSessionT::Find(frame->instance);
    if (!session) return KyxStatus::NotFound;
    return ServeVm([&] {
        const MemberRow row = find(FromVmText(frame->name, session->texts));
        if (!row.name) return KyxStatus::NotFound;
        // Without a function the argument is the member's value.
        frame->handler = row.native ? session->NewNativeAccessor(row.native, row.argument)
                                    : session->NewInteger(row.argument);
        frame->handlerFlags = row.native ? KyxHandlerFlags::Accessor : KyxHandlerFlags::Value;
        frame->found = 1;
        return KyxStatus::Success;
    });
}

MemberRow FindMemberRow(FmMemberTable rows, const std::string& name) {
    for (const MemberRow& row : rows)
        if (EqualNoCase(row.name, name)) return row;
    TellKnownNames(name, rows);
    return {};
}

}  // namespace KyxFm
