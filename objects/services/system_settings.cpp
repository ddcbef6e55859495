// eSys: the registry and INI files.
#include "base/status.h"
#include "engine/state/run_state.h"
#include "objects/services/given.h"
#include "objects/services/ini_files.h"
#include "objects/services/named.h"
#include "objects/services/registry.h"
#include "objects/services/system_object.h"
#include "values/engine_services.h"

namespace {

ESystemObject& System(ZymObjectInterface& object) {
    return static_cast<ESystemObject&>(object);
}

Value Missing() {
    return Value(Status::MissingRequiredParameter);
}

// ---- The registry ----

constexpr Named::Names SubKey = {"FuncArg3", "SUBKEY"};
constexpr Named::Names ValueName = {"FuncArg3", "VALUENAME"};

// The place that a method's arguments name. Nothing for an unknown group, and for a change that the
// run isn't allowed to make.
std::optional<RegistryPlace> PlaceOf(ZymObjectInterface& object, THRSTR* run, Named& given,
                                     bool isChanged) {
    const std::optional<std::string> group = given.Text({"FuncArg1", "GROUP"});
    const std::optional<std::string> key = given.Text({"FuncArg2", "KEY"});
    if (given.status) return std::nullopt;
    std::optional<RegistryPlace> place =
        FindRegistryPlace(group ? group->c_str() : nullptr, key ? key->c_str() : nullptr);
    if (!place) {
        engineServices.warn(RunOrCurrent(run), "Unknown registry group: " + *group);
    } else if (isChanged && !place->isProducts && !IsPrivileged(run)) {
        constexpr WindowsError accessDenied = 5;
        System(object).Record(accessDenied);
        engineServices.warn(RunOrCurrent(run), "Scripts can't change the registry group " + *group);
        return std::nullopt;
    }
    return place;
}

using ListNames = WindowsError (*)(const RegistryPlace&, std::optional<std::vector<std::string>>*);

Result ListRegistry(ZymObjectInterface& object, THRSTR* run, Arguments arguments, ListNames list) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, false);
    if (!place) return Value();
    std::optional<std::vector<std::string>> names;
    const Value status = System(object).Report(list(*place, &names));
    if (!names) return Value();
    return status.AsInteger() ? status : StringsValue(*names);
}

// Nothing for a value that can't be made a text.
std::optional<RegistryValue> RegistryValueOf(THRSTR* run, const Value& value) {
    if (value.Is(DataType::Integer)) return value.AsInteger();
    if (value.Is(DataType::Strings)) {
        const HostStringList& list = value.As<DataType::Strings>();
        std::vector<std::string> texts;
        for (uint32_t i = 0; i < list.count; ++i) texts.emplace_back(View(list.items[i]));
        return texts;
    }
    const Result text = ConvertValue(run, DataType::String, value);
    if (!text) return std::nullopt;
    return std::string(text->AsText());
}

}  // namespace

namespace SystemMethods {

SYSTEM_METHOD(CreateRegistrySubKey) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, true);
    const std::optional<std::string> subKey = given.Text(SubKey);
    if (!place || !subKey || (!place->isProducts && place->path.empty())) return Value();
    if (const WindowsError error = CreateRegistryKey(*place, *subKey)) System(object).Record(error);
    return Value();
}

SYSTEM_METHOD(GetRegistryKeyValue) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, false);
    if (!place) return Value();
    std::optional<RegistryValue> value;
    if (const WindowsError error =
            ReadRegistryValue(*place, given.Text(ValueName).value_or(""), &value))
        System(object).Record(error);
    if (!value) return Value();
    if (const auto* texts = std::get_if<std::vector<std::string>>(&*value))
        return StringsValue(*texts);
    if (const auto* number = std::get_if<int32_t>(&*value)) return Value(*number);
    return Value(std::get<std::string>(*value));
}

SYSTEM_METHOD(SetRegistryKeyValue) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, true);
    if (!place) return Value();
    const std::string name = given.Text(ValueName).value_or("");
    const NamedArgument* argument = given.Find({"FuncArg4", "VALUE"});
    if (!argument) return Missing();
    const std::optional<RegistryValue> value = RegistryValueOf(run, argument->value);
    if (!value) return Value();
    return System(object).ReportWork(run, WriteRegistryValue(*place, name, *value));
}

SYSTEM_METHOD(GetAllRegistrySubKeys) {
    return ListRegistry(object, run, arguments, ListRegistryKeys);
}
SYSTEM_METHOD(GetAllRegistryKeyValueNames) {
    return ListRegistry(object, run, arguments, ListRegistryValues);
}

SYSTEM_METHOD(DeleteRegistrySubKey) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, true);
    const std::optional<std::string> subKey = given.Text(SubKey);
    if (!place) return Value();
    if (!subKey || subKey->empty()) return Missing();  // Windows would delete the key itself
    return System(object).Report(DeleteRegistryKey(*place, *subKey));
}

SYSTEM_METHOD(DeleteRegistryValueName) {
    Named given(run, arguments);
    const std::optional<RegistryPlace> place = PlaceOf(object, run, given, true);
    if (!place) return Value();
    return System(object).Report(DeleteRegistryValue(*place, given.Text(ValueName).value_or("")));
}

}  // namespace SystemMethods

// ---- INI files ----

namespace {

struct IniRequest {
    IniRequest(THRSTR* run, Arguments arguments) : given(run, arguments) {
        file = given.Text({"FuncArg1", "FILE"});
        section = given.Text({"FuncArg2", "SECTION"});
        key = given.Text({"FuncArg3", "KEY"});
        place = {file.value_or(""), section.value_or(""), key.value_or(""),
                 given.Integer({"FuncArg5", "USEANSI"}, 0) != 0};
    }

    Named given;
    std::optional<std::string> file, section, key;
    IniPlace place;
};

// A success leaves the result as it was.
Result Changed(ZymObjectInterface& object, bool isComplete, const IniRequest& request,
               WindowsError (*change)(const IniPlace&)) {
    if (request.given.status) return Failure{request.given.status};
    if (!isComplete) return Failure{Status::MissingRequiredParameter};
    const WindowsError error = change(request.place);
    return error ? System(object).Report(error) : Value();
}

}  // namespace

namespace SystemMethods {

SYSTEM_METHOD(GetIniKeyValue) {
    IniRequest request(run, arguments);
    const std::string otherwise = request.given.Text({"FuncArg4", "DEFAULT"}).value_or("");
    if (request.given.status) return Failure{request.given.status};
    if (!request.file || !request.section || !request.key) return Missing();
    return Value(GetIniValue(request.place, otherwise));
}

SYSTEM_METHOD(SetIniKeyValue) {
    IniRequest request(run, arguments);
    const std::optional<std::string> value = request.given.Text({"FuncArg4", "VALUE"});
    if (request.given.status) return Failure{request.given.status};
    if (!request.file || !request.section || !request.key || !value)
        return Failure{Status::MissingRequiredParameter};
    const WindowsError error = SetIniValue(request.place, *value);
    return error ? System(object).ReportWork(run, error) : Value();
}

SYSTEM_METHOD(GetAllIniSections) {
    const IniRequest request(run, arguments);
    return request.file ? StringsValue(ListIniSections(request.place))
                        : Value(Status::InvalidOperation);
}
SYSTEM_METHOD(GetAllIniKeys) {
    const IniRequest request(run, arguments);
    return request.file ? StringsValue(ListIniKeys(request.place))
                        : Value(Status::InvalidOperation);
}

SYSTEM_METHOD(DeleteIniKey) {
    const IniRequest request(run, arguments);
    return Changed(object, request.file && request.section && request.key, request, ::DeleteIniKey);
}
SYSTEM_METHOD(DeleteIniSection) {
    const IniRequest request(run, arguments);
    return Changed(object, request.file && request.section, request, ::DeleteIniSection);
}

}  // namespace SystemMethods
