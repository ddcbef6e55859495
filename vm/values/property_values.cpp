// FmPropVals: a property list in a script's hands. Its members are the host's properties, and its
// native word leads to the list.
#include <memory>

#include "vm/values/names.h"
#include "vm/values/text_operations.h"

namespace KyxFm {

FmPropValsBuilder* PropertyListOf(const KYxSessionT& session, KyxHandle propVals) {
    // The native word of another object is no address.
    if (!session.IsInstanceOf(propVals, FmClass::FmPropVals)) return nullptr;
    return reinterpret_cast<FmPropValsBuilder*>(session.GetNativeData(propVals));
}

namespace {

// The object's former list goes.
void Replace(const KYxSessionT& session, KyxHandle propVals,
             std::unique_ptr<FmPropValsBuilder> list) {
    if (!session.IsInstanceOf(propVals, FmClass::FmPropVals))
        throw VmError{KyxStatus::InvalidDataType};
    const std::unique_ptr<FmPropValsBuilder> former(PropertyListOf(session, propVals));
    session.SetNativeData(propVals, reinterpret_cast<uint64_t>(list.release()));
}

KyxHandle AccessProperty(VmCall& call) {
    FmPropValsBuilder* list = PropertyListOf(call.session, call.self);
    if (!list) return 0;
    const auto [type, property] = TypedPropertyCode::Of(call.tag);
    if (call.Has(0)) {
        list->SetEntry(call.session, property, type, call.Argument(0));
        return call.Argument(0);
    }
    const HostPropVal* entry = list->Find(property);
    return entry ? MakeVmFromTypedValue(call.session, list->document, true, entry->value) : 0;
}

}  // namespace

KyxHandle InitPropVals(VmCall& call) {
    const KYxSessionT& session = call.session;
    auto list = std::make_unique<FmPropValsBuilder>(PropertyListKind::Properties);
    for (int32_t i = 0; call.Has(i); ++i) {
        const KyxHandle source = call.Argument(i);
        if (session.IsInstanceOf(source, u"Struct")) {
            list->FillFromStruct(session, source);
        } else if (session.IsInstanceOf(source, FmClass::FmObject)) {
            const VmObjectIds ids = GetObjectIds(session, source);
            list->document = ids.document ? ids.document : ids.object;
        }
    }
    Replace(session, call.self, std::move(list));
    return 0;
}

KyxHandle DeletePropVals(VmCall& call) {
    Replace(call.session, call.self, nullptr);
    return 0;
}

KyxHandle MakeVmPropVals(const KYxSessionT& session, HostId document, HostPropValList& list) {
    const KyxHandle propVals = session.NewObject(session.Class(FmClass::FmPropVals));
    auto builder = std::make_unique<FmPropValsBuilder>(PropertyListKind::Properties, document);
    std::swap(builder->list.record, list);
    Replace(session, propVals, std::move(builder));
    return propVals;
}

MemberRow FindPropValsMember(const std::string& name) {
    bool found = false;
    const int32_t code = PropertyCodeByName(name, found);
    return found ? MemberRow{"", Native<AccessProperty>, code} : MemberRow{};
}

}  // namespace KyxFm
