// FmBook and FmBookComponent.
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"

namespace KyxFm {

namespace {

using namespace PropertyCode;

KyxHandle MakeBook(VmCall& call) {
    HostSetError(0);
    const HostId book = ConvNewNamedObject(0, ObjectType::Book, call.TextAt(0).c_str());
    return ObjectOrSpecial(call.session, 0, book);
}

KyxHandle Generate(VmCall& call) {
    const HostId self = SelfId(call);
    // The arguments are read before the error word is cleared, so that ErrorResult reports the
    // generation and not something left over from earlier.
    const bool isInteractive = call.TruthAt(0, false), makesVisible = call.TruthAt(1, false);
    HostSetError(0);
    HostGenerateBookFiles(self, isInteractive, makesVisible);
    return ErrorResult(call.session);
}

KyxHandle UpdateBook(VmCall& call) {
    const HostId self = SelfId(call);
    FmPropValsBuilder parameters(PropertyListKind::UpdateBook);
    // The defaults go in before the script's arguments, so that an argument can replace a default
    // and the rest stay filled.
    parameters.StartWithDefaults();
    parameters.FillFromArguments(call, 0);
    HostSetError(0);
    // Receives the list that the host hands back and releases it on return; the script gets just
    // the error.
    OwnedRecord<HostPropValList> returned;
    ConvUpdateBook(self, parameters.list.record, &returned.record);
    return ErrorResult(call.session);
}

KyxHandle MakeComponent(const VmCall& call, HostId book, HostId previous) {
    const std::string name = call.TextAt(0);
    HostSetError(0);
    const HostId component = HostNewSeriesObject(book, ObjectType::BookComponent, previous);
    // The result is made before the name is set, so a name that the host refuses doesn't change
    // what the script gets.
    const KyxHandle result = ObjectOrSpecial(call.session, book, component);
    if (component && !name.empty()) ConvSetString(book, component, Name, name.c_str());
    return result;
}
KyxHandle MakeFirstComponent(VmCall& call) {
    return MakeComponent(call, SelfId(call), 0);
}
KyxHandle MakeNextComponent(VmCall& call) {
    const VmObjectIds self = Self(call);
    // The document of a component is its book, and the component itself is the one that the new
    // one follows.
    return MakeComponent(call, self.document, self.object);
}

constexpr MethodRow BookMethods[] = {
    {u"make", Native<MakeBook>, 0, true},
    {u"generate", Native<Generate>},
    {u"updateBook", Native<UpdateBook>},
    {u"makeBookComp", Native<MakeFirstComponent>},
    Iterator(u"forEachComponent", FirstComponentInBook, NextBookComponentInDFSOrder),
    Iterator(u"forEachElementDef", FirstElementDefInDoc, NextElementDefInDoc),
    Iterator(u"forEachFmtChangeList", FirstFmtChangeListInDoc, NextFmtChangeListInDoc),
};
constexpr MethodRow ComponentMethods[] = {{u"makeBookComp", Native<MakeNextComponent>}};

}  // namespace

// constinit has both spans set before any dynamic initialisation, so tables built elsewhere can
// use them whatever the order of start-up.
constinit const std::span<const MethodRow> FmBookMethods = BookMethods;
constinit const std::span<const MethodRow> FmBookComponentMethods = ComponentMethods;

}  // namespace KyxFm
