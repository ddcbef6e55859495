#include "corvak/data/active_x_object.h"

#include <ole2.h>

#include <algorithm>
#include <vector>

#include "corvak/data/date_time.h"
#include "corvak/data/time_span.h"
#include "corvak/iface/ext_types.h"
#include "corvak/iface/system_texts.h"

namespace corvak {

EActiveXObject::EActiveXObject(ComReference<IDispatch> server)
    : ExtObject(ExtTypeId::ActiveXObject), server_(std::move(server)) {}

const Method EActiveXObject::methods[] = {
    {"ZymGetProperty", Calls<&EActiveXObject::ZymGetProperty>},
    {"ZymGetPropertyByIndex", Calls<&EActiveXObject::ZymGetPropertyByIndex>},
    {"ZymSetProperty", Calls<&EActiveXObject::ZymSetProperty>},
    {"ZymSetPropertyByIndex", Calls<&EActiveXObject::ZymSetPropertyByIndex>},
    {"ZymRunMethod", Calls<&EActiveXObject::ZymRunMethod>},
    {"ZymGetIdFromName", Calls<&EActiveXObject::ZymGetIdFromName>},
};
const Members EActiveXObject::members{{}, methods};

// ---- Values ----

namespace {

// Clears what a server put there.
struct Answer : VARIANT {
    Answer() { VariantInit(this); }
    Answer(const Answer&) = delete;
    Answer& operator=(const Answer&) = delete;
    ~Answer() { VariantClear(this); }
};

constexpr HRESULT notUtf8 = HRESULT_FROM_WIN32(ERROR_NO_UNICODE_TRANSLATION);

// Each makes a value as COM wants it; whoever gets it clears it.
VARIANT Refused(HRESULT why) {
    VARIANT variant{};
    variant.vt = VT_ERROR;
    variant.scode = why;
    return variant;
}
VARIANT Number(double number, VARTYPE type = VT_R8) {
    VARIANT variant{};
    variant.vt = type;
    variant.dblVal = number;
    return variant;
}
VARIANT Number(int32_t number) {
    VARIANT variant{};
    variant.vt = VT_I4;
    variant.lVal = number;
    return variant;
}
VARIANT Text(const std::string& text) {
    if (!ReachesWindowsWhole(text)) return Refused(notUtf8);
    VARIANT variant{};
    variant.vt = VT_BSTR;
    variant.bstrVal = SysAllocString(SystemTextToWide(text).c_str());
    return variant;
}

// An array of anything; an element that can't be had refuses the whole.
template <class Items, class Convert>
VARIANT Array(const Items& items, Convert convert) {
    Answer array;
    array.parray = SafeArrayCreateVector(VT_VARIANT, 0, items.count);
    if (!array.parray) return Refused(E_OUTOFMEMORY);
    array.vt = VT_ARRAY | VT_VARIANT;
    auto* places = static_cast<VARIANT*>(array.parray->pvData);
    for (uint32_t i = 0; i < items.count; ++i) {
        places[i] = convert(items.items[i]);
        if (places[i].vt == VT_ERROR) return Refused(places[i].scode);
    }
    return std::exchange(static_cast<VARIANT&>(array), VARIANT{});
}

VARIANT VariantOf(const Value& value, int depth = 0);

VARIANT VariantOfList(const Value& value, int depth) {
    constexpr int deepest = 20;  // a list may hold itself
    int32_t error = 0;
    DPKTSTR* list = depth < deepest
                        ? ConvertHostValue(extension::ZymTypeDataList, value.Cell(), &error)
                        : nullptr;
    if (!list) return Refused(DISP_E_TYPEMISMATCH);
    const VARIANT variant = Array(
        list->value.list, [depth](DPKTSTR* cell) { return VariantOf(Value(cell), depth + 1); });
    ReleaseHostValue(list);
    return variant;
}

// Dates, fields, and the engine's own lists. Other objects mean nothing to another program.
VARIANT VariantOfObject(const Value& value, int depth) {
    if (const auto* other = value.Object<EActiveXObject>()) {
        VARIANT variant{};
        variant.vt = VT_DISPATCH;
        variant.pdispVal = other->Server();
        if (variant.pdispVal) variant.pdispVal->AddRef();
        return variant;
    }
    if (const auto* date = value.Object<EDateTime>())
        return date->GetDate().status == TimeStatus::Valid ? Number(date->GetDate().days, VT_DATE)
                                                           : Refused(DISP_E_TYPEMISMATCH);
    if (const auto* span = value.Object<ETimeSpan>()) return Number(span->GetSpan().days);
    if (ExtObject* object = value.Object()) {
        extension::DataPacket held{};
        Result result(&held);
        return object->GetDefaultValue(result) ? Refused(DISP_E_TYPEMISMATCH)
                                               : VariantOf(Value(held.packet), depth);
    }
    return VariantOfList(value, depth);
}

VARIANT VariantOf(const Value& value, int depth) {
    const auto number = [](int32_t number) { return Number(number); };
    const auto real = [](uint32_t number) { return Number(static_cast<double>(number)); };
    const auto points = [](HostMetric length) { return Number(length / 65536.0); };
    if (value.IsNull()) {
        VARIANT variant{};
        variant.vt = VT_NULL;
        return variant;
    }
    const auto& held = value.Cell()->value;
    switch (value.Type()) {
        case extension::ZymTypeInteger:
            return Number(held.integer);
        case extension::ZymTypeReal:
            return Number(held.real);
        case extension::ZymTypeMetric:
            return points(held.metric);
        case extension::ZymTypeString:
            return Text(held.text ? held.text : "");
        case extension::ZymTypeStrings:
            return Array(held.strings, [](const char* text) { return Text(text ? text : ""); });
        case extension::ZymTypeInts:
            return Array(held.ints, number);
        case extension::ZymTypeUBytes:
            return Array(held.ubytes, number);
        case extension::ZymTypeUInts:
            return Array(held.uints, real);
        case extension::ZymTypeMetrics:
            return Array(held.metrics, points);
        case extension::ZymTypeDataList:
            return VariantOfList(value, depth);
        case extension::ZymTypeHandle:  // of a window; these need 32 bits
            return Number(static_cast<int32_t>(held.handle));
        case extension::ZymTypeZymObject:
            return VariantOfObject(value, depth);
        default:
            return Refused(DISP_E_TYPEMISMATCH);
    }
}

// Arguments of a call. COM wants the last one first.
class DispatchArguments {
  public:
    explicit DispatchArguments(std::span<const Value> values) : variants_(values.size()) {
        std::transform(values.rbegin(), values.rend(), variants_.begin(),
                       [](const Value& value) { return VariantOf(value); });
        parameters_.rgvarg = variants_.data();
        parameters_.cArgs = static_cast<UINT>(variants_.size());
    }
    ~DispatchArguments() {
        for (VARIANT& variant : variants_) VariantClear(&variant);
    }
    // The last argument, as the caller sees it, has a role instead of a place.
    DispatchArguments& Name(DISPID* role) {
        parameters_.rgdispidNamedArgs = role;
        parameters_.cNamedArgs = 1;
        return *this;
    }
    DispatchArguments& Unname() {
        parameters_.cNamedArgs = 0;
        return *this;
    }
    HRESULT Invoke(IDispatch* server, DISPID member, WORD kind, VARIANT* result) {
        for (const VARIANT& variant : variants_)
            if (variant.vt == VT_ERROR) return variant.scode;
        return server->Invoke(member, IID_NULL, LOCALE_SYSTEM_DEFAULT, kind, &parameters_, result,
                              nullptr, nullptr);
    }

  private:
    std::vector<VARIANT> variants_;
    DISPPARAMS parameters_{};
};

}  // namespace

int32_t EActiveXObject::SetResult(const VARIANT& value, Result& result) {
    double currency = 0;
    switch (value.vt) {
        case VT_I1:
            return result.Set(static_cast<int32_t>(value.cVal));
        case VT_I2:
            return result.Set(static_cast<int32_t>(value.iVal));
        case VT_UI1:
            return result.Set(static_cast<int32_t>(value.bVal));
        case VT_UI2:
            return result.Set(static_cast<int32_t>(value.uiVal));
        case VT_I4:
        case VT_UI4:
        case VT_INT:
        case VT_UINT:
            return result.Set(static_cast<int32_t>(value.lVal));
        case VT_I8:
            return SetNumber(result, static_cast<double>(value.llVal));
        case VT_UI8:
            return SetNumber(result, static_cast<double>(value.ullVal));
        case VT_BOOL:
            return result.Set(value.boolVal != VARIANT_FALSE);
        case VT_R4:
            return result.Set(static_cast<double>(value.fltVal));
        case VT_R8:
            return result.Set(value.dblVal);
        case VT_CY:
            VarR8FromCy(value.cyVal, &currency);
            return result.Set(currency);
        case VT_BSTR:
            return result.Set(SystemTextFromWide({value.bstrVal, SysStringLen(value.bstrVal)}));
        case VT_DISPATCH:
            if (!value.pdispVal) return result.SetNull();
            value.pdispVal->AddRef();
            return result.Set(new EActiveXObject(ComReference<IDispatch>(value.pdispVal)));
        default:
            return result.SetNull();
    }
}

void EActiveXObject::KeepError(HRESULT status) {
    SetError(status, status == notUtf8 ? notUtf8Message : HResultText(status));
}

// ---- The server ----

int32_t EActiveXObject::Create(Arguments values) {
    const int32_t status = TakeOptions(values, "ProgId, ClassId", programId_, classId_);
    if (!programId_.empty()) Connect(programId_);
    return status;
}

std::string EActiveXObject::Text() const {
    return "EActiveXObject{" + (programId_.empty() ? classId_ : programId_) + "}";
}

// An instance that is running already, or a new one.
static HRESULT FindServer(const CLSID& id, IUnknown** server) {
    if (SUCCEEDED(GetActiveObject(id, nullptr, server)) && *server) return S_OK;
    const auto create = [&](DWORD context) {
        return CoCreateInstance(id, nullptr, context, IID_IUnknown,
                                reinterpret_cast<void**>(server));
    };
    constexpr DWORD here = CLSCTX_INPROC_SERVER | CLSCTX_INPROC_HANDLER | CLSCTX_LOCAL_SERVER;
    HRESULT status = create(here | CLSCTX_REMOTE_SERVER);
    if (status == E_INVALIDARG) status = create(here);
    return SUCCEEDED(status) ? OleRun(*server) : status;
}

void EActiveXObject::Connect(const std::string& program) {
    static const HRESULT initialised = OleInitialize(nullptr);  // the host may have done it before
    (void)initialised;
    const std::wstring name = SystemTextToWide(program);
    CLSID id;
    ComReference<IUnknown> server;
    HRESULT status = name.front() == '{' ? CLSIDFromString(name.c_str(), &id)
                                         : CLSIDFromProgID(name.c_str(), &id);
    if (SUCCEEDED(status)) status = FindServer(id, server.Place());
    if (SUCCEEDED(status))
        status = server->QueryInterface(IID_IDispatch, reinterpret_cast<void**>(server_.Place()));
    if (FAILED(status)) KeepError(status);
}

DISPID EActiveXObject::FindMember(std::string_view name) const {
    std::wstring text = SystemTextToWide(std::string(name));
    wchar_t* names[] = {text.data()};
    DISPID member = DISPID_UNKNOWN;
    const HRESULT status =
        server_->GetIDsOfNames(IID_NULL, names, 1, LOCALE_SYSTEM_DEFAULT, &member);
    return SUCCEEDED(status) ? member : DISPID_UNKNOWN;
}

int32_t EActiveXObject::CallMethod(DISPID member, Arguments arguments, Result& result) {
    std::vector<Value> values;
    for (const extension::NamedArg& argument : arguments) values.emplace_back(argument.value);
    DispatchArguments call(values);
    Answer answer;
    HRESULT status = call.Invoke(server_.Get(), member, DISPATCH_METHOD, &answer);
    if (FAILED(status)) {
        // It may be a property with arguments. If it is neither, the method's own reason counts.
        const HRESULT asProperty =
            call.Invoke(server_.Get(), member, DISPATCH_PROPERTYGET, &answer);
        if (SUCCEEDED(asProperty) || status == DISP_E_MEMBERNOTFOUND) status = asProperty;
    }
    if (FAILED(status)) {
        KeepError(status);
        return 0;
    }
    return SetResult(answer, result);
}

int32_t EActiveXObject::GetServerProperty(DISPID member, const Value* index, Result& result) {
    DispatchArguments call({index, index ? 1u : 0u});
    DISPID place = 0;
    Answer answer;
    const auto get = [&] {
        return SUCCEEDED(call.Invoke(server_.Get(), member, DISPATCH_PROPERTYGET, &answer));
    };
    // Some servers know the index by its name only, others by its place.
    if (index) call.Name(&place);
    if (!get() && !(index && (call.Unname(), get()))) return Status::InvalidProperty;
    return SetResult(answer, result);
}

int32_t EActiveXObject::PutProperty(DISPID member, std::initializer_list<Value> indexAndValue) {
    DISPID role = DISPID_PROPERTYPUT;
    const HRESULT status = DispatchArguments({indexAndValue.begin(), indexAndValue.size()})
                               .Name(&role)
                               .Invoke(server_.Get(), member, DISPATCH_PROPERTYPUT, nullptr);
    if (FAILED(status)) KeepError(status);
    return 0;
}

// ---- Members by name ----

static int32_t NotConnected(Result& result) {
    result.SetNull();
    return Status::InvalidObject;
}

int32_t EActiveXObject::Run(std::string_view method, Arguments arguments, Result& result) {
    if (!server_) return NotConnected(result);
    if (members.FindMethod(method)) return ExtObject::Run(method, arguments, result);
    const DISPID member = FindMember(method);
    return member == DISPID_UNKNOWN ? Status::MissingSubroutine
                                    : CallMethod(member, arguments, result);
}

int32_t EActiveXObject::GetProperty(std::string_view name, Result& result) {
    if (!server_) return NotConnected(result);
    if (!members.FindMethod(name)) {
        const DISPID member = FindMember(name);
        if (member == DISPID_UNKNOWN) return Status::InvalidProperty;
        if (!GetServerProperty(member, nullptr, result)) return 0;
    }
    return result.SetMethod(*this, std::string(name));
}

int32_t EActiveXObject::SetProperty(std::string_view name, const Value& value) {
    if (!server_) return Status::InvalidObject;
    if (members.FindMethod(name)) return Status::ReadOnly;
    const DISPID member = FindMember(name);
    return member == DISPID_UNKNOWN ? Status::InvalidProperty : PutProperty(member, {value});
}

int32_t EActiveXObject::GetByIndex(const Value& index, Result& result) {
    return server_ ? GetServerProperty(DISPID_VALUE, &index, result) : NotConnected(result);
}

int32_t EActiveXObject::SetByIndex(const Value& index, const Value& value) {
    return server_ ? PutProperty(DISPID_VALUE, {index, value}) : Status::InvalidObject;
}

// ---- Members by number ----

DISPID EActiveXObject::MemberOf(const Value& identifier) {
    DISPID member = DISPID_UNKNOWN;
    std::string name;
    if (identifier.Is(extension::ZymTypeInteger)) {
        member = identifier.Cell()->value.integer;
    } else if (identifier.Is(extension::ZymTypeString)) {
        identifier.Get(name);
        member = FindMember(name);
    } else {
        SetError(Status::MissingSubroutine, "Missing Subroution");
    }
    return member;
}

int32_t EActiveXObject::ZymGetProperty(Arguments arguments, Result& result) {
    if (arguments.size() < 1) return Status::MissingRequiredParameter;
    const DISPID member = MemberOf(Value(arguments[0].value));
    return member < 0 ? Status::InvalidProperty : GetServerProperty(member, nullptr, result);
}

int32_t EActiveXObject::ZymGetPropertyByIndex(Arguments arguments, Result& result) {
    if (arguments.size() < 1) return Status::MissingRequiredParameter;
    return GetByIndex(Value(arguments[0].value), result);
}

int32_t EActiveXObject::ZymSetProperty(Arguments arguments) {
    if (arguments.size() < 2) return Status::MissingRequiredParameter;
    const DISPID member = MemberOf(Value(arguments[0].value));
    return member < 0 ? Status::InvalidProperty : PutProperty(member, {Value(arguments[1].value)});
}

int32_t EActiveXObject::ZymSetPropertyByIndex(Arguments arguments) {
    if (arguments.size() < 2) return Status::MissingRequiredParameter;
    return SetByIndex(Value(arguments[0].value), Value(arguments[1].value));
}

int32_t EActiveXObject::ZymRunMethod(Arguments arguments, Result& result) {
    if (arguments.size() < 1) return Status::MissingRequiredParameter;
    const DISPID member = MemberOf(Value(arguments[0].value));
    return member < 0 ? Status::InvalidProperty : CallMethod(member, arguments.subspan(1), result);
}

int32_t EActiveXObject::ZymGetIdFromName(Arguments arguments, Result& result) {
    if (arguments.size() < 1) return Status::MissingRequiredParameter;
    return result.Set(static_cast<int32_t>(MemberOf(Value(arguments[0].value))));
}

}  // namespace corvak
