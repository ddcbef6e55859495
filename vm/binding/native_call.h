// A native function as its author sees it. It takes a VmCall and answers the result, 0 for none;
// what it throws becomes the status that the machine is told.
//
//     KyxHandle CountPages(VmCall& call) { ... }
//     {u"countPages", Native<CountPages>}
#pragma once

#include <string>

#include "base/guarded.h"
#include "base/status.h"
#include "vm/binding/session.h"

namespace KyxFm {

class VmCall {
  public:
    VmCall(KYxSessionT& session, const KYxCallFrameT& frame)
        : session(session),
          self(frame.self),
          scope(frame.arguments),
          tag(frame.tag),
          count(frame.argumentCount) {}

    bool Has(int32_t index) const { return index < count; }
    KyxHandle Argument(int32_t index) const {
        const KyxHandle value = session.GetArgument(scope, index);
        if (!value) throw VmError{KyxStatus::InternalErrorMissingValue};
        return value;
    }
    // Without the argument these answer the default.
    std::string TextAt(int32_t index, const char* otherwise = "") const {
        return Has(index) ? session.ToString(Argument(index)) : otherwise;
    }
    int32_t IntegerAt(int32_t index, int32_t otherwise) const;
    bool TruthAt(int32_t index, bool otherwise) const {
        return Has(index) ? session.ToBoolean(Argument(index)) : otherwise;
    }
    // All arguments from there on, or-ed together.
    uint32_t FlagsFrom(int32_t index, uint32_t otherwise) const;

    // Passes the call on to the method that the machine has for every value.
    KyxHandle CompareIdentity() const;
    [[noreturn]] void Raise(const char16_t* cls, const char16_t* message,
                            int32_t status = 0) const {
        session.RaiseErrorByName(scope, cls, message);
        throw VmError{status};
    }

    KYxSessionT& session;
    const KyxHandle self;
    const KyxHandle scope;  // its arguments
    const int32_t tag;
    const int32_t count;
    int32_t status = KyxStatus::Success;  // told beside the result
};

// The machine is written in C: nothing is thrown through it.
template <class Work>
int32_t ServeVm(Work work) noexcept {
    try {
        return work();
    } catch (const VmError& error) {
        return error.status;
    } catch (...) {
        return TellThrown() == Status::MemoryFailure ? KyxStatus::MemoryFailure
                                                     : KyxStatus::InternalError;
    }
}

using NativeFunction = KyxHandle (*)(VmCall& call);
int32_t RunNative(NativeFunction function, int32_t withoutSession, KYxCallFrameT* frame) noexcept;

template <NativeFunction function, int32_t withoutSession = KyxStatus::Success>
int32_t Native(KYxCallFrameT* frame) {
    return RunNative(function, withoutSession, frame);
}

// ---- Members that are computed ----

struct MemberRow {
    const char* name;
    KyxNative native;
    int32_t argument = 0;
};

// Answers the question for a member. `Find` gives its row, or one without a native.
int32_t ResolveWith(MemberRow (*find)(const std::string& name), KYxResolveFrameT* frame) noexcept;
template <MemberRow (*find)(const std::string& name)>
int32_t Resolve(KYxResolveFrameT* frame) {
    return ResolveWith(find, frame);
}

using FmMemberTable = std::span<const MemberRow>;
MemberRow FindMemberRow(FmMemberTable rows, const std::string& name);

// A 32-bit number, or OutOfRange.
int32_t Narrow32(int64_t value);

}  // namespace KyxFm
