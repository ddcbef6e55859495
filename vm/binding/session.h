// A session: one instance of the virtual machine, and everything that is kept for it.
//
// Its operations reach the instance through the library's table. They throw a VmError where the
// library refuses; a native function ends with its status then (native_call.h). Those named Find
// answer 0 instead.
#pragma once

#include <array>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/client/event_delivery.h"
#include "engine/state/notifications.h"
#include "hostkit/calls.h"
#include "values/zym_object.h"
#include "vm/binding/class_rows.h"
#include "vm/binding/library_calls.h"
#include "vm/binding/texts.h"

namespace KyxFm {

class KYxConnectT;

struct VmError : std::exception {
    explicit VmError(int32_t status) : status(status) {}
    const char* what() const noexcept override;

    int32_t status;
};

// A menu, command or separator that a script made. The numbers of commands are the host's.
struct EFmMenuObjectT {
    HostId id;
    HostObjectType kind;
    int32_t commandNumber;
};

class KYxSessionT {
    // An operation with a result, and one without.
    template <class Function, class... Arguments>
    auto Ask(const Function& function, const Arguments&... arguments) const {
        int32_t status = KyxStatus::Success;
        const auto result = function(instance_, arguments..., &status);
        if (status) throw VmError{status};
        return result;
    }
    template <class Function, class... Arguments>
    void Tell(const Function& function, const Arguments&... arguments) const {
        if (const int32_t status = function(instance_, arguments...)) throw VmError{status};
    }

  public:
    KYxSessionT(KYxConnectT& connection, KyxInstance instance, std::string name);
    ~KYxSessionT();
    KYxSessionT(const KYxSessionT&) = delete;
    KYxSessionT& operator=(const KYxSessionT&) = delete;

    // Natives know nothing but this key. Null for one that has ended.
    static KYxSessionT* Find(KyxInstance instance);
    static const std::vector<KYxSessionT*>& All();

    // The instance goes, and what the host has of its scripts. The session answers InvalidHdl from
    // then on.
    void EndInstance();
    KyxInstance Instance() const { return instance_; }
    KYxConnectT* Connection() const { return connection_; }

    VmTextSettings texts;
    std::string scriptName;
    bool isKeptActive = false;                   // scripts read and set it
    int32_t openCalls = 0;                       // see OpenCall
    ZymObjectInterface* scriptObject = nullptr;  // that scripts of the engine hold
    Link<THRSTR> ownerRun;                       // whose default object it is, if it is one

    // ---- Script classes (class_rows.h) ----

    void RegisterFmClasses();
    const KYxExtCDBaseT& Class(FmClass cls) const { return classes_[static_cast<size_t>(cls)]; }
    // Null for a type of object that has none; type 0 is any object.
    const KYxExtCDBaseT* ClassForObjectType(HostObjectType type) const;

    // ---- New values ----

    // What a member answers that has nothing to give.
    KyxHandle NewSpecialValue() const { return Ask(VmNewSpecialValue, 2); }
    KyxHandle NewNull() const { return Ask(VmNewNull); }
    KyxHandle NewBoolean(bool truth) const { return Ask(VmNewBoolean, truth ? 1 : 0); }
    KyxHandle NewInteger(int64_t value) const { return Ask(VmNewInteger, value); }
    KyxHandle NewReal(double value) const { return Ask(VmNewReal, value); }
    KyxHandle NewString(std::string_view text) const {
        return Ask(VmNewString, ToVmText(text, texts).c_str());
    }
    KyxHandle NewArray(size_t count) const;
    KyxHandle NewObject(const KYxExtCDBaseT& cls) const { return Ask(VmNewObject, cls.id); }
    KyxHandle NewNativeAccessor(KyxNative native, int32_t argument) const {
        return Ask(VmNewNativeAccessor, native, argument);
    }

    // ---- Reading values ----

    bool ToBoolean(KyxHandle value) const { return Ask(VmToBoolean, value) != 0; }
    int64_t ToInteger(KyxHandle value) const { return Ask(VmToInteger, value); }
    double ToReal(KyxHandle value) const { return Ask(VmToReal, value); }
    std::string ToString(KyxHandle value) const;
    std::optional<std::string> FindString(KyxHandle value) const;
    std::string GetClassTree(KyxHandle value) const;  // such as "Integer<Object<"
    KyxHandle GetArgument(KyxHandle arguments, int32_t index) const {
        return Ask(VmGetArgument, arguments, index);
    }

    uint64_t GetNativeData(KyxHandle object) const { return Ask(VmGetNativeData, object); }
    void SetNativeData(KyxHandle object, uint64_t data) const {
        Tell(VmSetNativeData, object, data);
    }
    KyxHandle FindField(KyxHandle object, const char16_t* name) const {
        return VmGetField(instance_, object, name);
    }
    void SetField(KyxHandle object, const char16_t* name, KyxHandle value) const {
        Ask(VmSetField, object, name, value, 1, 0);
    }

    void ArrayAppend(KyxHandle array, KyxHandle value) const { Tell(VmArrayAppend, array, value); }
    int32_t ArrayLength(KyxHandle array) const { return Ask(VmArrayLength, array); }
    KyxHandle ArrayGet(KyxHandle array, int32_t index) const {
        return Ask(VmArrayGet, array, index);
    }
    KyxHandle GetArrayClass(KyxHandle array) const { return Ask(VmGetArrayClass, array); }
    void SetArrayClass(KyxHandle array, KyxHandle cls) const { Tell(VmSetArrayClass, array, cls); }

    void HoldValue(KyxHandle value) const { VmHoldValue(instance_, value); }
    void ReleaseValue(KyxHandle value) const { VmReleaseValue(instance_, value); }

    // ---- Classes of values ----

    bool IsInstanceOf(KyxHandle value, const char16_t* cls) const {
        return VmIsInstanceOf(instance_, value, cls, 0) != 0;
    }
    bool IsInstanceOf(KyxHandle value, FmClass cls) const {
        return IsInstanceOf(value, Class(cls));
    }
    bool IsInstanceOf(KyxHandle value, const KYxExtCDBaseT& cls) const {
        return cls.id && VmIsInstanceOf(instance_, value, nullptr, cls.symbol);
    }
    bool ClassIsA(KyxHandle cls, const char16_t* name) const {
        return cls && VmClassIsA(instance_, cls, name, 0);
    }
    bool IsFmObjectOfType(KyxHandle value, HostObjectType type) const {
        const KYxExtCDBaseT* cls = ClassForObjectType(type);
        return cls && IsInstanceOf(value, *cls);
    }
    bool IsNull(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::Null); }
    bool IsUndefined(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::Undefined); }
    bool IsBoolean(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::Boolean); }
    bool IsInteger(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::Integer); }
    bool IsString(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::String); }
    bool IsArray(KyxHandle value) const { return IsOfBasicClass(value, BasicClass::Array); }

    // ---- Members and calls. Without an object they are the scope's own ----

    KyxHandle CallMethod(KyxHandle scope, KyxHandle object, const char16_t* name,
                         const std::vector<KyxHandle>& arguments = {}) const;
    KyxHandle FindMember(KyxHandle scope, KyxHandle object, const char16_t* name) const {
        return VmGetMember(instance_, scope, object, name);
    }
    void RaiseErrorByName(KyxHandle scope, const char16_t* cls, const char16_t* message) const;

    // ---- Events ----

    void AddNotification(int32_t code);
    void RemoveNotification(int32_t code);
    bool WantsNotification(int32_t code) const {
        return code >= 1 && code <= HighestNotification && notifications_[code] > 0;
    }
    // Made on first use; 0 when that fails.
    KyxHandle GetEventManager();
    KyxHandle EventManager() const { return eventManager_; }  // 0 before

    // ---- Menus ----

    // Null when the host refuses. An empty name is replaced by one of our own.
    const EFmMenuObjectT* NewMenuObject(HostObjectType kind, const std::string& name,
                                        const std::string& label, const std::string& shortcut);
    const EFmMenuObjectT* FindMenuObject(HostId id) const;
    void DeleteMenuObject(HostId id);
    bool MadeCommand(int32_t number) const;
    // The reference to the method that a command calls.
    void BindCommand(KyxHandle scope, int32_t number, KyxHandle method);
    KyxHandle BoundMethod(KyxHandle scope, int32_t number);

  private:
    enum class BasicClass { Null, Undefined, Boolean, Integer, String, Array };

    bool IsOfBasicClass(KyxHandle value, BasicClass cls) const;
    void RegisterClass(KYxExtCDBaseT& cls);

    KYxConnectT* connection_;
    KyxInstance instance_;
    std::array<KYxExtCDBaseT, FmClassCount> classes_ = {};
    mutable std::array<KyxSymbol, 6> basicClasses_ = {};  // 0 until asked for
    std::array<int32_t, HighestNotification + 1> notifications_ = {};
    std::vector<std::unique_ptr<EFmMenuObjectT>> menuObjects_;
    KyxHandle eventManager_ = 0;
};

// Around every call that may run a script. Meanwhile neither the session nor the connection ends,
// though the script deletes the session's object or uninstalls the script that it belongs to: that
// is left to the end of the last call.
class OpenCall {
  public:
    explicit OpenCall(KYxSessionT& session);
    ~OpenCall();
    OpenCall(const OpenCall&) = delete;

  private:
    KYxSessionT& session_;
    const ResidentHold run_;
    const ObjectCall object_;
};

}  // namespace KyxFm
