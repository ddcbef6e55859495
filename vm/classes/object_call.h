// What the members of FrameMaker's objects have in common.
#pragma once

#include "vm/values/objects.h"
#include "vm/values/text_operations.h"

namespace KyxFm {

inline VmObjectIds Self(const VmCall& call) {
    return GetObjectIds(call.session, call.self);
}
// Documents and books stand in no document: their members are read with their own id.
inline HostId SelfId(const VmCall& call) {
    return Self(call).object;
}

inline std::string RequiredText(const VmCall& call, int32_t index) {
    std::string text = call.TextAt(index);
    if (text.empty()) throw VmError{KyxStatus::MissingParm};
    return text;
}

inline KyxHandle ObjectOrNull(const KYxSessionT& session, HostId document, HostId object) {
    return object ? MakeVmObject(session, document, object) : session.NewNull();
}

// A chain of objects, as one number that a method row or a member row can carry: the property that
// leads to the first one, and the one that leads on.
constexpr int32_t Chain(HostProperty first, HostProperty next) {
    return static_cast<int32_t>(first << 16 | next);
}
constexpr HostProperty FirstOf(int32_t chain) {
    return static_cast<uint32_t>(chain) >> 16;
}
constexpr HostProperty NextOf(int32_t chain) {
    return static_cast<uint32_t>(chain) & 0xFFFF;
}

// Calls the method in the first argument with one value. False when it wants no more.
bool InvokeWith(VmCall& call, KyxHandle method, KyxHandle value);
// With each object of the chain that the tag holds. The result is the number of calls.
KyxHandle ForEachObject(VmCall& call, HostId document, HostId owner);

KyxHandle ForEachInFile(VmCall& call);  // of a document or a book
constexpr MethodRow Iterator(const char16_t* name, HostProperty first, HostProperty next) {
    return {name, Native<ForEachInFile, KyxStatus::InternalError>, Chain(first, next)};
}

// The reference to a method: the argument itself, or one made of a plain method. 0 for others.
KyxHandle ReadMethodRef(const VmCall& call, KyxHandle method);

}  // namespace KyxFm
