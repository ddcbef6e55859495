#include "vm/binding/session.h"

#include <algorithm>

#include "vm/binding/connection.h"
#include "vm/values/names.h"

namespace KyxFm {

namespace {

std::vector<KYxSessionT*> sessions;  // the newest first

}  // namespace

const char* VmError::what() const noexcept {
    return VmStatusName(status);
}

// ---- From its start to its end ----

KYxSessionT::KYxSessionT(KYxConnectT& connection, KyxInstance instance, std::string name)
    : scriptName(std::move(name)), connection_(&connection), instance_(instance) {
    sessions.insert(sessions.begin(), this);
}

KYxSessionT::~KYxSessionT() {
    EndInstance();
    std::erase(sessions, this);
}

KYxSessionT* KYxSessionT::Find(KyxInstance instance) {
    const auto found = std::ranges::find(sessions, instance, &KYxSessionT::instance_);
    return instance && found != sessions.end() ? *found : nullptr;
}

const std::vector<KYxSessionT*>& KYxSessionT::All() {
    return sessions;
}

void KYxSessionT::EndInstance() {
    if (!instance_) return;
    for (int32_t code = 1; code <= HighestNotification; ++code)
        if (notifications_[code] > 0) {
            notifications_[code] = 1;
            RemoveNotification(code);
        }
    while (!menuObjects_.empty()) DeleteMenuObject(menuObjects_.back()->id);
    if (eventManager_) ReleaseValue(std::exchange(eventManager_, 0));
    // Objects that go with the instance may call natives, which look the session up.
    ++openCalls;
    VmDestroyInstance(instance_);
    --openCalls;
    instance_ = 0;
    connection_ = nullptr;
}

OpenCall::OpenCall(KYxSessionT& session)
    : session_(session), run_(session.ownerRun.Get()), object_(session.scriptObject) {
    ++session_.openCalls;
}

OpenCall::~OpenCall() {
    --session_.openCalls;
    FinishDisconnecting();
}

// ---- Values ----

KyxHandle KYxSessionT::NewArray(size_t count) const {
    return Ask(VmNewArray, static_cast<int32_t>(count), count < 31 ? 10 : 30);
}

std::string KYxSessionT::ToString(KyxHandle value) const {
    int32_t length = 0;
    Tell(VmToString, value, nullptr, 0, &length);
    if (length < 1) return {};
    std::u16string text(length, u'\0');
    Tell(VmToString, value, text.data(), length, &length);
    text.resize(text.find(u'\0'));
    return FromVmText(text, texts);
}

std::optional<std::string> KYxSessionT::FindString(KyxHandle value) const {
    int32_t length = 0;
    if (!value || VmToString(instance_, value, nullptr, 0, &length)) return {};
    return ToString(value);
}

std::string KYxSessionT::GetClassTree(KyxHandle value) const {
    return ToString(CallMethod(0, value, u"classTree"));
}

bool KYxSessionT::IsOfBasicClass(KyxHandle value, BasicClass cls) const {
    static constexpr const char16_t* Names[] = {u"NullClass", u"UndefinedClass", u"Boolean",
                                                u"Integer",   u"String",         u"Array"};
    const auto index = static_cast<size_t>(cls);
    KyxSymbol& symbol = basicClasses_[index];
    if (!symbol) symbol = VmNameToSymbol(instance_, Names[index]);
    return symbol && VmIsInstanceOf(instance_, value, nullptr, symbol) != 0;
}

// ---- Members and calls ----

KyxHandle KYxSessionT::CallMethod(KyxHandle scope, KyxHandle object, const char16_t* name,
                                  const std::vector<KyxHandle>& arguments) const {
    return Ask(VmCallMethod, scope, object, name, static_cast<int32_t>(arguments.size()),
               arguments.data());
}

void KYxSessionT::RaiseErrorByName(KyxHandle scope, const char16_t* cls,
                                   const char16_t* message) const {
    if (const KyxHandle error = FindMember(scope, 0, cls))
        VmRaiseError(instance_, scope, error, message, 0);
}

// ---- Script classes ----

void KYxSessionT::RegisterClass(KYxExtCDBaseT& cls) {
    const ClassRow& row = *cls.row;
    const auto idOf = [&](FmClass other) {
        return other == FmClass::None ? KyxHandle{0} : Class(other).id;
    };
    cls.symbol = VmNameToSymbol(instance_, row.name);
    cls.id = VmDefineClass(instance_, idOf(row.enclosing), row.name, idOf(row.base));
    if (!cls.id) return;
    cls.handlers.instanceMembers = row.instanceMembers;
    cls.handlers.classMembers = row.classMembers;
    if (row.instanceMembers || row.classMembers) VmAttachHandlers(instance_, cls.id, &cls.handlers);
    for (const MethodRow& method : row.methods)
        (method.isOfClass
             ? VmDefineStaticMethod(instance_, cls.id, method.name, method.native, method.tag, 1)
             : VmDefineMethod(instance_, cls.id, method.name, method.native, method.tag, 1));
}

void KYxSessionT::RegisterFmClasses() {
    for (size_t i = 0; i < FmClassCount; ++i) {
        classes_[i].row = &ClassRows[i];
        RegisterClass(classes_[i]);
        // Its constants have no class in front of their names.
        if (i == static_cast<size_t>(FmClass::v)) VmUseClass(instance_, 0, classes_[i].id);
    }
}

const KYxExtCDBaseT* KYxSessionT::ClassForObjectType(HostObjectType type) const {
    if (!type) return &Class(FmClass::FmObject);
    const auto ofType = std::ranges::find_if(
        classes_, [type](const KYxExtCDBaseT& cls) { return cls.row && cls.row->type == type; });
    return ofType == classes_.end() ? nullptr : &*ofType;
}

// ---- Events ----

// Both counts are of the requests that scripts made: one can be withdrawn twice at most by mistake.
void KYxSessionT::AddNotification(int32_t code) {
    if (code < 1 || code > HighestNotification) return;
    if (++notifications_[code] == 1) AddNotificationUser(code);
}

void KYxSessionT::RemoveNotification(int32_t code) {
    if (!WantsNotification(code)) return;
    if (--notifications_[code] == 0) RemoveNotificationUser(code);
}

KyxHandle KYxSessionT::GetEventManager() {
    if (eventManager_) return eventManager_;
    int32_t status = 0;
    const KyxHandle root = VmGetRootObject(instance_, &status);
    if (status || !root) return 0;
    try {
        CallMethod(root, 0, u"import", {NewString("FmEventManager")});
        if (const KyxHandle cls = FindMember(root, 0, u"FmEventManager"))
            eventManager_ = CallMethod(root, cls, u"make");
        if (eventManager_) HoldValue(eventManager_);
    } catch (const VmError&) {
        eventManager_ = 0;
    }
    VmReleaseRootObject(instance_, root);
    return eventManager_;
}

void KYxSessionT::BindCommand(KyxHandle scope, int32_t number, KyxHandle method) {
    if (const KyxHandle manager = GetEventManager(); manager && number)
        CallMethod(scope, manager, u"updateMenuCommandWatcher", {NewInteger(number), method});
}

KyxHandle KYxSessionT::BoundMethod(KyxHandle scope, int32_t number) {
    const KyxHandle manager = number ? GetEventManager() : 0;
    return manager ? CallMethod(scope, manager, u"getMenuCommandMR", {NewInteger(number)}) : 0;
}

}  // namespace KyxFm
