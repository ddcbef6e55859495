#include "vm/binding/script_objects.h"

#include <algorithm>

#include "base/encodings.h"
#include "base/text_settings.h"
#include "engine/services/vm_services.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/object_manager.h"
#include "vm/binding/connection.h"
#include "vm/binding/events.h"
#include "vm/values/objects.h"

using namespace KyxFm;

namespace {

// The code page of the texts that the engine has now.
uint32_t EngineCodePage() {
    constexpr uint32_t pages[] = {0, 932, 949, 950, 936, 65001};  // by the host's index
    return pages[std::clamp(textSettings.HostEncodingIndex, 0, 5)];
}

std::u16string VmName(const std::string& name, const KYxSessionT& session) {
    return ToVmText(name, session.texts);
}

// One value by any of its names. Other arguments are wrong.
struct TextArgument {
    std::initializer_list<const char*> names;
    std::string* text;
};
int32_t ReadTexts(THRSTR* run, Arguments arguments, std::initializer_list<TextArgument> wanted) {
    int32_t status = 0;
    for (const NamedArgument& argument : arguments) {
        const auto* found = std::find_if(wanted.begin(), wanted.end(), [&](const auto& row) {
            return IsNamed(argument, row.names);
        });
        if (found == wanted.end())
            status = Status::InvalidParameter;
        else
            *found->text = TakeArgAsString(run, argument, &status);
    }
    return status;
}

}  // namespace

// ---- The session ----

KyxVM_ZymObject::KyxVM_ZymObject(THRSTR* defaultOf)
    : ZymObjectInterface("KyxVM", defaultOf == nullptr), defaultOf_(defaultOf) {
    kind = ObjectKind::KyxVM;
    pinned = defaultOf != nullptr;
}

KyxVM_ZymObject::~KyxVM_ZymObject() {
    FreeContents();
}

int32_t KyxVM_ZymObject::SetUp(THRSTR* run, Arguments values) {
    const int32_t status = ZymObjectInterface::SetUp(run, values);
    if (!status) Connect(run);
    return status;
}

KYxSessionT* KyxVM_ZymObject::Connect(THRSTR* run) {
    if (session_ && !session_->Instance()) FreeContents();  // the host has ended the connection
    if (!session_) {
        if (!Connection()) ConnectToVM();
        if (Connection()) session_ = Connection()->NewSession(createsFmObjects_);
        if (!session_) return nullptr;
        session_->scriptObject = this;
        session_->ownerRun = defaultOf_;
        root_ = VmGetRootObject(session_->Instance());
        true_ = VmNewBoolean(session_->Instance(), 1);
        false_ = VmNewBoolean(session_->Instance(), 0);
        DefineSubReferences();
    }
    run = RunOrCurrent(run);
    session_->texts.codePage = EngineCodePage();
    session_->texts.isFrameRoman =
        !session_->texts.codePage && !(run && run->GetPlatformEncodingMode());
    return session_.get();
}

int32_t KyxVM_ZymObject::FreeContents() {
    if (!session_) return 0;
    // Each takes itself out of the list.
    while (!wrappers_.empty()) {
        KyxObject_ZymObject* wrapper = wrappers_.begin()->second;
        wrappers_.erase(wrappers_.begin());
        DeleteZymObject(nullptr, wrapper);
    }
    if (session_->Instance() && root_) VmReleaseRootObject(session_->Instance(), root_);
    const std::unique_ptr<KYxSessionT> ended = std::move(session_);
    root_ = true_ = false_ = subReferenceClass_ = 0;
    subs_.clear();
    return 0;
}

int32_t KyxVM_ZymObject::Delete(THRSTR*, uint32_t) {
    FreeContents();
    return pinned ? Status::ReadOnly : 0;
}

void KyxVM_ZymObject::MarkChildren() {
    for (const SubReference& reference : subs_) reference.sub.Mark();
}

// ---- Members ----

const ObjectMembers& KyxVM_ZymObject::Members() const {
    using VM = KyxVM_ZymObject;
    static constexpr ObjectProperty properties[] = {
        {"CreateFmObjects", Get<&VM::GetCreateFmObjects>, Set<&VM::SetCreateFmObjects>},
        {"BoolTrueValue", Get<&VM::GetTruth<true>>},
        {"BoolFalseValue", Get<&VM::GetTruth<false>>},
        {"ErrorCode", Get<&VM::GetErrorCode>},
        {"ObjectName", Get<&VM::GetObjectName>},
    };
    static constexpr ObjectMethod methods[] = {
        {"GetKyxOption", Call<&VM::GetKyxOption>},
        {"SetKyxOption", Call<&VM::SetKyxOption>},
        {"RunKyxScript", Call<&VM::RunKyxScript>},
    };
    static constexpr const char* const shown[] = {"ErrorCode",     "ObjectName",
                                                  "ObjectSize",    "CreateFmObjects",
                                                  "BoolTrueValue", "BoolFalseValue"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

Result KyxVM_ZymObject::RunMethod(THRSTR* run, std::string_view method, Arguments arguments) {
    Connect(run);
    if (Members().FindMethod(method))
        if (Result result = ZymObjectInterface::RunMethod(run, method, arguments);
            result.Status() != Status::MissingSubroutine)
            return result;
    return CallVm(run, 0, std::string(method), arguments);
}

Result KyxVM_ZymObject::GetValueByProperty(THRSTR* run, const Value& name) {
    Connect(run);
    Result own = ZymObjectInterface::GetValueByProperty(run, name);
    if (own || !name.Is(DataType::VarName)) return own;
    return GetVmMember(run, *this, 0, std::string(name.AsText()));
}

int32_t KyxVM_ZymObject::SetValueByProperty(THRSTR* run, const Value& name, Value value) {
    if (!name.Is(DataType::VarName) && !name.Is(DataType::String)) return Status::InvalidProperty;
    if (const ObjectProperty* row = Members().FindProperty(name.AsText()))
        return row->set ? row->set(*this, run, std::move(value)) : Status::ReadOnly;
    return Connect(run) ? SetVmMember(run, 0, std::string(name.AsText()), value)
                        : Status::InvalidProperty;
}

int32_t KyxVM_ZymObject::SetCreateFmObjects(THRSTR* run, Value value) {
    const Result number = ConvertValue(run, DataType::Integer, std::move(value));
    if (number) createsFmObjects_ = number->AsInteger() != 0;
    return number.Status();
}

template <bool truth>
Result KyxVM_ZymObject::GetTruth(THRSTR* run) {
    Connect(run);
    const KyxHandle value = truth ? true_ : false_;
    return value ? Wrap(value) : Value();
}

Result KyxVM_ZymObject::GetKyxOption(THRSTR* run, Arguments arguments) {
    Connect(run);
    errorCode_ = 0;
    std::string name, text;
    if (const int32_t status =
            ReadTexts(run, arguments, {{{"FuncArg1", "OptionName", "Name"}, &name}}))
        return Failure{status};
    if (name.empty() || !Connection()) return Value();
    errorCode_ = Connection()->GetOption(name, text);
    return Value(text);
}

Result KyxVM_ZymObject::SetKyxOption(THRSTR* run, Arguments arguments) {
    Connect(run);
    errorCode_ = 0;
    std::string name, text;
    if (const int32_t status = ReadTexts(run, arguments,
                                         {{{"FuncArg1", "OptionName", "Name"}, &name},
                                          {{"FuncArg2", "Value", "OptionValue"}, &text}}))
        return Failure{status};
    if (name.empty() || arguments.size() < 2 || !Connection()) return Value();
    errorCode_ = Connection()->SetOption(name, text);
    return Value(text);
}

Result KyxVM_ZymObject::RunKyxScript(THRSTR* run, Arguments arguments) {
    Connect(run);
    errorCode_ = 0;
    std::string file, unused;
    if (const int32_t status = ReadTexts(run, arguments,
                                         {{{"FuncArg1", "FileName", "Name"}, &file},
                                          {{"FuncArg2", "Value", "OptionValue"}, &unused}}))
        return Failure{status};
    if (file.empty()) return Value();
    if (!session_) return Value(0);
    // A path isn't in the character set of other texts.
    const std::wstring path = TextToWide(file.c_str());
    const KyxHandle name =
        VmNewString(session_->Instance(), std::u16string(path.begin(), path.end()).c_str());
    Result result = CallVm(0, u"startRun", {name});
    return result ? result : Value();  // the status stands in ErrorCode
}

// ---- Calls ----

Result KyxVM_ZymObject::CallVm(THRSTR* run, KyxHandle object, const std::string& method,
                               Arguments arguments) {
    if (!Connect(run)) return Failure{Status::MissingSubroutine};
    std::vector<KyxHandle> values;
    for (const NamedArgument& argument : arguments) {
        const KyxHandle value = ToVm(argument.value);
        values.push_back(value ? value : VmNewNull(session_->Instance()));
    }
    return CallVm(object, VmName(method, *session_), values);
}

Result KyxVM_ZymObject::CallVm(KyxHandle object, const std::u16string& method,
                               const std::vector<KyxHandle>& arguments) {
    const OpenCall open(*session_);
    for (const KyxHandle value : arguments) session_->HoldValue(value);
    errorCode_ = 0;
    const KyxHandle result =
        VmCallMethod(session_->Instance(), root_, object, method.c_str(),
                     static_cast<int32_t>(arguments.size()), arguments.data(), &errorCode_);
    Result converted = Value();
    if (errorCode_)
        converted = Failure{Status::MissingSubroutine};
    else if (result)
        converted = FromVm(result);
    for (const KyxHandle value : arguments) session_->ReleaseValue(value);
    return converted;
}

Result KyxVM_ZymObject::ReadStrings(KyxHandle array) const {
    try {
        OwnedRecord<HostStringList> strings;
        ReadVmStringList(*session_, array, strings.record);
        return Value::Adopt<DataType::Strings>(std::exchange(strings.record, {}));
    } catch (const VmError&) {
        return Failure{Status::InvalidDataType};
    }
}

Result KyxVM_ZymObject::GetVmMember(THRSTR* run, ZymObjectInterface& holder, KyxHandle object,
                                    const std::string& name) {
    constexpr int32_t isValue = 2, isMethod = 3;
    if (!Connect(run)) return Failure{Status::InvalidProperty};
    const OpenCall open(*session_);
    const std::u16string member = VmName(name, *session_);
    const int32_t kind = VmGetMemberKind(session_->Instance(), root_, object, member.c_str());
    if (kind == isMethod) return MakeMethodValue(&holder, name);
    if (kind != isValue) return Failure{Status::InvalidProperty};
    const KyxHandle value = session_->FindMember(root_, object, member.c_str());
    return value ? FromVm(value) : Value();
}

int32_t KyxVM_ZymObject::SetVmMember(THRSTR* run, KyxHandle object, const std::string& name,
                                     const Value& value) {
    if (!Connect(run)) return Status::InvalidProperty;
    const OpenCall open(*session_);
    const KyxHandle converted = ToVm(value);
    const KyxHandle given = converted ? converted : VmNewNull(session_->Instance());
    session_->HoldValue(given);
    int32_t status = 0;
    VmSetMember(session_->Instance(), root_, object, VmName(name, *session_).c_str(), given,
                &status);
    session_->ReleaseValue(given);
    return status ? Status::InvalidProperty : 0;
}

// ---- Wrapped values ----

Value KyxVM_ZymObject::Wrap(KyxHandle value) {
    KyxObject_ZymObject*& wrapper = wrappers_[value];
    if (!wrapper) {
        session_->HoldValue(value);
        wrapper = new KyxObject_ZymObject(*this, value);
    }
    return Value(wrapper);
}

void KyxVM_ZymObject::Forget(KyxHandle value) {
    wrappers_.erase(value);
    if (session_ && session_->Instance()) session_->ReleaseValue(value);
}

bool KyxVM_ZymObject::IsTrueOrFalse(KyxHandle value, bool& truth) const {
    truth = value == true_;
    return truth || value == false_;
}

// ---- What the engine is given ----

void ProvideVirtualMachine() {
    vmServices.newDefaultObject = [](THRSTR* run) {
        return std::unique_ptr<ZymObjectInterface>(std::make_unique<KyxVM_ZymObject>(run));
    };
    vmServices.newFactory = []() -> ZymObjectFactory* {
        return new NewObjectFactory<KyxVM_ZymObject>("KyxVM");
    };
    vmServices.setMainWindow = KyxFm::SetMainWindow;
    vmServices.disconnect = KyxFm::Disconnect;
    vmServices.searchPathChanged = [] { SetVMSearchPath(); };
    vmServices.notify = NotifySessions;
    vmServices.runCommand = RunCommandInSessions;
    vmServices.sendMessage = SendMessageToSessions;
}
