/*
 * Calls script methods with host objects and prepares references to such methods. For a document
 * or book, its own id serves as both document and owner of the walk; the tag supplies the chain's
 * two properties, and objects go to the method one by one until the chain ends or a call stops it.
 * Making a method reference is a separate path that leaves existing references unchanged.
 */
#include "vm/classes/object_call.h"

#include "host/operations/object_walk.h"

namespace KyxFm {

bool InvokeWith(VmCall& call, KyxHandle method, KyxHandle value) {
    int32_t answer = 0;
    // Starts as a failure, so a call that never sets the status ends the walk.
    call.status = KyxStatus::InternalError;
    VmInvoke(call.session.Instance(), call.scope, call.self, method, nullptr, 1, &value,
             &call.status, &answer);
    return answer != 1 && !call.status;
}

KyxHandle ForEachObject(VmCall& call, HostId document, HostId owner) {
    const KYxSessionT& session = call.session;
    if (!call.Has(0)) return session.NewInteger(0);
    const KyxHandle method = call.Argument(0);
    if (!session.IsInstanceOf(method, u"MethodClass")) throw VmError{KyxStatus::InvalidDataType};
    ObjectWalk walk({document, owner}, document, FirstOf(call.tag), NextOf(call.tag));
    int32_t count = 0;
    while (!walk.MoveToNext() && walk.Object()) {
        // Counted before the call, so the object that stops the walk is included: stopping at the
        // third gives 3.
        ++count;
        if (!InvokeWith(call, method, MakeVmObject(session, document, walk.Object()))) break;
    }
    return session.NewInteger(count);
}

KyxHandle ForEachInFile(VmCall& call) {
    const HostId self = SelfId(call);
    return ForEachObject(call, self, self);
}

KyxHandle ReadMethodRef(const VmCall& call, KyxHandle method) {
    const KYxSessionT& session = call.session;
    if (session.IsInstanceOf(method, u"MethodRef")) return method;
    if (!session.IsInstanceOf(method, u"MethodClass")) return 0;
    const KyxHandle cls = session.FindMember(call.scope, 0, u"MethodRef");
    return cls ? session.CallMethod(call.scope, cls, u"make", {call.self, method}) : 0;
}

}  // namespace KyxFm
