#include "objects/services/utility_object.h"

#include <array>

#include "engine/client/installed_scripts.h"
#include "engine/members/members.h"
#include "engine/run/arguments.h"
#include "engine/state/engine_state.h"
#include "host/symbols/symbols.h"
#include "objects/services/given.h"
#include "objects/services/text_services.h"
#include "values/collection.h"
#include "values/data_space.h"
#include "values/engine_services.h"
#include "values/list_items.h"
#include "values/list_objects.h"
#include "values/structure.h"

namespace {

// ---- Texts and numbers ----

// The values behind a format, one after the other.
class ArgumentValues : public FormatValues {
  public:
    explicit ArgumentValues(Given& given) : given_(given) {}

    int32_t TakeInteger() override { return IsText() ? FirstByte() : TakeCount(); }
    double TakeReal() override { return IsText() ? FirstByte() : Checked(given_.Real(next_++)); }
    int32_t TakeCount() override { return Checked(given_.Integer(next_++)); }
    std::optional<std::string> TakeText() override {
        const size_t index = next_++;
        if (!given_.Has(index)) return std::nullopt;
        return Checked(given_.Text(index));
    }

  private:
    bool IsText() const {
        return given_.Has(next_) && given_.arguments[next_].value.Is(DataType::String);
    }
    int32_t FirstByte() {
        return static_cast<unsigned char>(*given_.arguments[next_++].value.Characters());
    }
    template <class Taken>
    Taken Checked(Taken taken) {
        hasFailed = given_.status != 0;
        return taken;
    }

    Given& given_;
    size_t next_ = 1;
};

UTILITY(FormatString) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string format = given.Text(0);
    if (given.status) return Value();
    ArgumentValues values(given);
    return Value(FormatValuesBy(format, values));
}

// Numbers that are texts count only beside one that isn't.
UTILITY(IntToString) {
    std::vector<int32_t> codes;
    bool hasNumber = false;
    const auto addCode = [&](const Value& value) {
        const Result code = ConvertValue(run, DataType::Integer, value);
        if (!code) return;
        hasNumber |= !value.IsNull() && !value.Is(DataType::String);
        if (code->AsInteger()) codes.push_back(code->AsInteger());  // 0 would end the text
    };
    for (const NamedArgument& argument : arguments) {
        const bool isList = argument.value.Is(DataType::Ints);  // as StringToInt gives one
        if (!isList) addCode(argument.value);
        for (uint32_t i = 0; isList && i < CountListItems(argument.value); ++i)
            addCode(ListItem(argument.value, i));
    }
    return Value(hasNumber ? CodesToString(codes) : "");
}

UTILITY(StringToInt) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::vector<int32_t> codes = StringToCodes(given.Text(0));
    return given.Answer(codes.size() == 1 ? Value(codes[0]) : IntsValue(codes));
}

UTILITY(IToS) {
    Given given(run, arguments);
    const std::string text = IntegerToString(given.Integer(0), given.Integer(1, 10));
    return Value(given.status ? "" : text.c_str());
}
UTILITY(SToI) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string text = given.Text(0);
    return Value(StringToInteger(text, given.Integer(1, 10)));
}

template <double (*Function)(double, int32_t)>
UTILITY(ToDecimals) {
    Given given(run, arguments);
    const double value = given.Real(0);
    if (given.status) return Failure{given.status};
    const int32_t digits = given.Integer(1, 5);
    return given.Answer(Value(Function(value, digits)));
}

UTILITY(GetRGB) {
    Given given(run, arguments);
    int32_t colour = 0;
    for (size_t i = 0; i < 3; ++i) colour |= (given.Integer(i) & 255) << (8 * i);
    return given.Answer(Value(colour));
}
template <int32_t Shift>
UTILITY(GetPart) {
    Given given(run, arguments);
    return given.Answer(Value(given.Integer(0) >> Shift & 255));
}

// ---- Values ----

UTILITY(StringList) {
    std::vector<std::string> texts;
    for (const NamedArgument& argument : arguments) texts.push_back(TakeArgAsString(run, argument));
    return StringsValue(texts);
}
UTILITY(IntList) {
    std::vector<int32_t> numbers;
    for (const NamedArgument& argument : arguments) numbers.push_back(TakeArgAsInt(run, argument));
    return IntsValue(numbers);
}

UTILITY(Evaluate) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string expression = given.Text(0);
    if (given.status) return Failure{given.status};
    return EvalExprValue(RunOrCurrent(run), expression.c_str());
}

UTILITY(Convert) {
    Given given(run, arguments);
    uint32_t isKnown = 0;
    const uint32_t type = DataTypeCodeByName(given.Text(1).c_str(), &isKnown);
    return isKnown ? ConvertValue(run, type, given.Take(0)).Take() : Value();
}

UTILITY(GetPropertyValue) {
    Given given(run, arguments);
    const std::string name = given.Text(1);
    if (given.status || name.empty() || !given.Has(0)) return Value();
    Result value = GetValueProperty(run, given.Take(0), Value::Name(name));
    return value ? FollowReference(run, value.Take(), false).Take() : Value();
}
UTILITY(SetPropertyValue) {
    Given given(run, arguments);
    const std::string name = given.Text(1);
    if (given.status || name.empty() || !given.Has(0)) return Value();
    const PartKey key{Value::Name(name), false};
    if (EVarData* variable = arguments[0].variable) {
        AssignToSlot(run, *variable, {&key, 1}, given.Take(2));
    } else {
        Value whole = given.Take(0);
        AssignPart(run, whole, {&key, 1}, given.Take(2));
    }
    return Value();
}

UTILITY(FCode) {
    Given given(run, arguments);
    return given.Answer(Value(FCodeByName(given.Text(0).c_str())));
}

UTILITY(GetFileNameFromSearchPath) {
    Given given(run, arguments);
    if (!engineState || !given.Has(0)) return Value();
    const std::string name = given.Text(0);
    const std::string extensions = given.Text(1);
    if (given.status) return Failure{given.status};
    return Value(engineState->FindFileOnSearchPath(name.c_str(),
                                                   given.Has(1) ? extensions.c_str() : nullptr));
}

template <int32_t Property>
UTILITY(OfScript) {
    Given given(run, arguments);
    const std::string name = given.Text(0);
    return given.Has(0) && !given.status ? GetInstalledScriptProperty(Property, name.c_str())
                                         : Value();
}

// ---- Containers with their contents ----

UTILITY(MakeArray) {
    const ObjectReference<ZymFixedArrayObject> made(new ZymFixedArrayObject);
    const auto count = static_cast<int32_t>(arguments.size());
    if (const int32_t error = made->SetUpCount(count, 0)) return Failure{error};
    for (int32_t i = 0; i < count; ++i)
        made->elements.SetValueAt(i + 1, std::move(arguments[i].value));
    return made.AsValue();
}

template <class List>
UTILITY(MakeList) {
    constexpr int32_t usual = 10;
    const ObjectReference<List> made(new List);
    const auto count = static_cast<int32_t>(arguments.size());
    if (const int32_t error = made->SetUpCount(count ? count : usual, usual)) return Failure{error};
    for (NamedArgument& argument : arguments)
        made->elements.Append(std::move(argument.value), made->increment);
    return made.AsValue();
}

// The last value becomes the first member.
UTILITY(MakeCollection) {
    const ObjectReference<CollectionZymObject> made(new CollectionZymObject);
    for (NamedArgument& argument : arguments)
        made->InsertMember(run, nullptr, true, std::move(argument.value));
    return made.AsValue();
}

// Names and values in turn.
UTILITY(MakeStructure) {
    const ObjectReference<StructZymObject> made(new StructZymObject);
    Given given(run, arguments);
    for (size_t i = 0; i < given.Count(); i += 2) {
        given.status = 0;
        const std::string name = given.Text(i);
        if (!given.status) SetOrCreateVar(made->members, run, name, given.Take(i + 1));
    }
    return given.Answer(made.AsValue());
}

constexpr ObjectMethod OwnMethods[] = {
    {"GetPropertyValue", GetPropertyValue},
    {"SetPropertyValue", SetPropertyValue},
    {"FormatString", FormatString},
    {"StringList", StringList},
    {"IntList", IntList},
    {"Evaluate", Evaluate},
    {"IntToString", IntToString},
    {"CPToString", IntToString},
    {"StringToInt", StringToInt},
    {"StringToCP", StringToInt},
    {"IToS", IToS},
    {"SToI", SToI},
    {"EArray", MakeArray},
    {"EVector", MakeList<ZymVectorObject>},
    {"EStackList", MakeList<ZymStackListObject>},
    {"ECollection", MakeCollection},
    {"EStructure", MakeStructure},
    {"FCode", FCode},
    {"Round", ToDecimals<RoundTo>},
    {"Truncate", ToDecimals<TruncateTo>},
    {"GetFileNameFromSearchPath", GetFileNameFromSearchPath},
    {"GetRGB", GetRGB},
    {"GetRGBRed", GetPart<0>},
    {"GetRGBGreen", GetPart<8>},
    {"GetRGBBlue", GetPart<16>},
    {"Convert", Convert},
    {"GetScriptFileName", OfScript<InstalledScriptProperty::ScriptFileName>},
    {"GetScriptCommandObject", OfScript<InstalledScriptProperty::Command>},
    {"IsScriptAlwaysInstalled", OfScript<InstalledScriptProperty::AlwaysInstall>},
    {"GetCmdSrcType", OfScript<InstalledScriptProperty::CmdSrcType>},
};

}  // namespace

const ObjectMembers& EDataZymObject::Members() const {
    static const std::vector<ObjectMethod> methods = [] {
        std::vector<ObjectMethod> all(std::begin(OwnMethods), std::end(OwnMethods));
        const std::span host = HostUtilities();
        all.insert(all.end(), host.begin(), host.end());
        return all;
    }();
    static const ObjectMembers members{{}, methods};
    return members;
}
