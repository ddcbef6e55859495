// What scripts of the engine hold of the virtual machine: a KyxVM stands for a session, a KyxObject
// for one of its values.
//
// A session is made when a KyxVM is first used, and ends with it. While a script of the machine is
// running the object counts as called, so that a Delete waits.
#pragma once

#include <memory>
#include <unordered_map>

#include "engine/state/run_state.h"
#include "vm/binding/session.h"

class KyxObject_ZymObject;

class KyxVM_ZymObject : public ZymObjectInterface {
  public:
    // The default object of a run is the run's own, not the collector's.
    explicit KyxVM_ZymObject(THRSTR* defaultOf = nullptr);
    ~KyxVM_ZymObject() override;

    int32_t SetUp(THRSTR* run, Arguments values);
    const ObjectMembers& Members() const override;
    Result RunMethod(THRSTR* run, std::string_view method, Arguments arguments) override;
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    int32_t Delete(THRSTR* run, uint32_t reserved) override;
    int32_t FreeContents() override;
    void MarkChildren() override;

    // Null without a usable library.
    KyxFm::KYxSessionT* Connect(THRSTR* run);

    // ---- For the values of this session ----

    // A call of an object's method, or without an object of a function. -2405 when it fails.
    Result CallVm(THRSTR* run, KyxHandle object, const std::string& method, Arguments arguments);
    // What an object has under that name, or without an object the top level.
    Result GetVmMember(THRSTR* run, ZymObjectInterface& holder, KyxHandle object,
                       const std::string& name);
    int32_t SetVmMember(THRSTR* run, KyxHandle object, const std::string& name, const Value& value);
    Result ReadStrings(KyxHandle array) const;
    // 0 for a value that the machine has nothing for.
    KyxHandle ToVm(const Value& value);
    Value FromVm(KyxHandle value);
    bool IsTrueOrFalse(KyxHandle value, bool& truth) const;
    void Forget(KyxHandle value);  // its wrapper is gone

    // The native behind references to procedures of scripts.
    static int32_t RunSubReference(KYxCallFrameT* frame);

  private:
    // A procedure that a script of the machine can call, in the run that handed it over.
    struct SubReference {
        Value sub;
        Link<THRSTR> run;
    };

    Result CallVm(KyxHandle object, const std::u16string& method,
                  const std::vector<KyxHandle>& arguments);
    void DefineSubReferences();
    KyxHandle MakeSubReference(const Value& sub);
    Value Wrap(KyxHandle value);
    int32_t CallBack(const SubReference& reference, KYxCallFrameT& frame);

    Result GetErrorCode(THRSTR*) { return Value(errorCode_); }
    Result GetCreateFmObjects(THRSTR*) { return Value(int32_t{createsFmObjects_}); }
    int32_t SetCreateFmObjects(THRSTR* run, Value value);
    template <bool truth>
    Result GetTruth(THRSTR* run);
    Result GetKyxOption(THRSTR* run, Arguments arguments);
    Result SetKyxOption(THRSTR* run, Arguments arguments);
    Result RunKyxScript(THRSTR* run, Arguments arguments);

    const Link<THRSTR> defaultOf_;
    std::unique_ptr<KyxFm::KYxSessionT> session_;
    KyxHandle root_ = 0;
    KyxHandle true_ = 0;
    KyxHandle false_ = 0;
    KyxHandle subReferenceClass_ = 0;  // 0 when it could not be defined
    bool createsFmObjects_ = true;
    int32_t errorCode_ = 0;
    std::unordered_map<KyxHandle, KyxObject_ZymObject*> wrappers_;
    std::vector<SubReference> subs_;
};

class KyxObject_ZymObject : public ZymObjectInterface {
  public:
    // Takes over a hold of the value.
    KyxObject_ZymObject(KyxVM_ZymObject& owner, KyxHandle value);
    ~KyxObject_ZymObject() override;

    const ObjectMembers& Members() const override;
    Result RunMethod(THRSTR* run, std::string_view method, Arguments arguments) override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    Result GetValueByProperty(THRSTR* run, const Value& name) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    Result ConvertToDataType(THRSTR* run, uint32_t target) override;
    int32_t GetBoolean() override;
    std::string Describe(THRSTR* run) override;
    int32_t FreeContents() override;
    void MarkChildren() override { owner_.Mark(); }

    KyxHandle VmValue() const { return value_; }
    bool BelongsTo(const KyxVM_ZymObject* owner) const { return owner_.Get() == owner; }

  private:
    // Null when the session has ended.
    KyxVM_ZymObject* ReadyOwner(THRSTR* run) const;
    Result RunNothing(THRSTR*, Arguments) { return Value(); }
    Result GetErrorCode(THRSTR*) { return Value(0); }

    ObjectReference<KyxVM_ZymObject> owner_;
    KyxHandle value_;
};

// Hands the virtual machine to the engine (engine/services/vm_services.h).
void ProvideVirtualMachine();
