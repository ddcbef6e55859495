// Methods of the objects for structured import and export, as rows of their tables.
//
// Nearly all hand their arguments to one function, of FrameMaker's table or of our own. A row names
// it, and how each of its parameters is taken from the script's arguments:
//
//     {"GetQuantity", Require<StructApiGetQuantity, CodeOf<QuantityCodeByName>>},
//     {"GetNextElementName", Ask<StructApiGetNextElementName, Text>},
//
// They differ in what happens when an argument is missing or names nothing: `Ask` gives Null, and
// `Require` fails. What the function answers becomes a value by its type.
#pragma once

#include <optional>
#include <tuple>

#include "engine/members/members.h"
#include "engine/state/struct_values.h"
#include "host/operations/text_conversion.h"
#include "hostkit/calls.h"
#include "objects/structured/records.h"
#include "values/conversions.h"
#include "values/engine_services.h"
#include "values/zym_object.h"

namespace StructMethods {

class ArgumentReader {
  public:
    ArgumentReader(THRSTR* run, Arguments arguments, int32_t lackStatus)
        : run(run), arguments_(arguments), lackStatus_(lackStatus) {}

    // Null when no more were given.
    const NamedArgument* Next() {
        const bool isThere = next_ < arguments_.size();
        return isThere ? &arguments_[next_++] : nullptr;
    }
    // The next one as it is, without being converted; Null when it was not given.
    Value NextValue() {
        const NamedArgument* argument = Next();
        if (!argument) return Value();
        Result value = FollowReference(run, argument->value, false);
        Fail(value.Status());
        return value.Take();
    }
    // The method can't do its work without what is missing here.
    void Lack() {
        isComplete = false;
        Fail(lackStatus_);
    }
    // The same, and nothing else that was given counts.
    void LackAll() {
        arguments_ = {};
        Lack();
    }
    void Fail(int32_t error) { KeepFirstFailure(status, error); }

    THRSTR* const run;
    int32_t status = 0;
    bool isComplete = true;

  private:
    Arguments arguments_;
    size_t next_ = 0;
    int32_t lackStatus_;
};

// ---- How parameters are taken ----

// A text, in FrameMaker's characters.
struct HostText {
    operator const char*() const { return text.c_str(); }
    std::string text;
};
inline HostText TakeText(ArgumentReader& reader, const NamedArgument& argument) {
    int32_t error = 0;
    std::string text = TakeArgAsString(reader.run, argument, &error);
    reader.Fail(error);
    return {ConvertsTexts() ? ToHostCharset(std::move(text)) : std::move(text)};
}

struct Text {
    static HostText Take(ArgumentReader& reader) {
        if (const NamedArgument* argument = reader.Next()) return TakeText(reader, *argument);
        reader.Lack();
        return {};
    }
};
struct TextOrEmpty {
    static HostText Take(ArgumentReader& reader) {
        const NamedArgument* argument = reader.Next();
        return argument ? TakeText(reader, *argument) : HostText();
    }
};

// The code of a name, ignoring case.
template <int32_t (*codeByName)(const char* name, uint32_t* found)>
struct CodeOf {
    static int32_t Take(ArgumentReader& reader) {
        const HostText name = Text::Take(reader);
        uint32_t found = 0;
        const int32_t code = codeByName(name, &found);
        if (!found) reader.Lack();
        return code;
    }
};

struct OptionalInteger {
    static std::optional<int32_t> Take(ArgumentReader& reader) {
        const NamedArgument* argument = reader.Next();
        if (!argument) return {};
        int32_t error = 0;
        const int32_t number = TakeArgAsInt(reader.run, *argument, &error);
        reader.Fail(error);
        return number;
    }
};

template <uint32_t... Types>
struct ValueOfType {
    static Value Take(ArgumentReader& reader) {
        Value value = reader.NextValue();
        if (!(value.Is(Types) || ...)) reader.Lack();
        return value;
    }
};

// An object of FrameMaker, of that type.
template <HostObjectType type>
struct ObjectOfType {
    static IdValue Take(ArgumentReader& reader) {
        Value value = reader.NextValue();
        if (value.IsNull()) reader.Lack();
        if (reader.status || value.IsNull()) return {};
        const Result object = ConvertValue(reader.run, DataType::Id, std::move(value));
        reader.Fail(object.Status());
        if (!object) return {};
        const IdValue id = object->AsId();
        if (HostTypeOf(id.object) != type) reader.Fail(Status::InvalidDataType);
        if (!id.document || !id.object) reader.Lack();
        return id;
    }
};

// The conversion object that the method works on; the functions of the table take its handle.
template <uint32_t Type>
struct Conversion {
    operator uint64_t() const { return handle; }
    static Conversion Take(ArgumentReader& reader) {
        const Conversion conversion = TakeOptional(reader);
        if (!conversion.isGiven) reader.LackAll();
        if (!conversion.handle) reader.Lack();
        return conversion;
    }
    static Conversion TakeOptional(ArgumentReader& reader) {
        const Value value = reader.NextValue();
        if (value.IsNull()) return {reader.run};
        if (value.Is(Type)) return {reader.run, value.As<Type>(), true};
        reader.Fail(Status::InvalidDataType);
        return {reader.run, 0, true};
    }

    THRSTR* run = nullptr;
    uint64_t handle = 0;
    bool isGiven = false;
};

// ---- What functions answer ----

inline Result ResultOf(Value value) {
    return value;
}
inline Result ResultOf(Result result) {
    return result;
}
inline Result ResultOf(HostStringList texts) {
    if (ConvertsTexts()) ConvertFromHostInPlace(texts);
    return Value::Adopt<DataType::Strings>(texts);
}
inline Result ResultOf(const HostEntityDef* definition) {
    return EntityDefToRecord(nullptr, definition);
}
template <class Answer>
requires requires(Answer answer) {
    ValueOfStruct(answer);
}
Result ResultOf(Answer answer) {
    return ValueOfStruct(answer);
}

// ---- The rows ----

template <auto function, class... Parameters>
Result CallWith(ArgumentReader reader) {
    // The braces keep the order of the arguments.
    const std::tuple<decltype(Parameters::Take(reader))...> taken{Parameters::Take(reader)...};
    if (reader.status) return Failure{reader.status};
    if (!reader.isComplete) return Value();
    if constexpr (std::is_void_v<decltype(std::apply(function, taken))>) {
        std::apply(function, taken);
        return Value();
    } else {
        return ResultOf(std::apply(function, taken));
    }
}

template <auto function, class... Parameters>
Result Ask(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    return CallWith<function, Parameters...>(ArgumentReader(run, arguments, 0));
}
// A text that FrameMaker hasn't is empty here.
template <auto function, class... Parameters>
Result Require(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Result result = CallWith<function, Parameters...>(
        ArgumentReader(run, arguments, Status::MissingRequiredParameter));
    using Answer = decltype(function(
        std::declval<decltype(Parameters::Take(std::declval<ArgumentReader&>()))>()...));
    constexpr bool isText = std::is_same_v<Answer, const char*>;
    return isText && result && result->IsNull() ? Value("") : result;
}
// The same as `Ask`, but there is always a list of texts.
template <auto function, class... Parameters>
Result AskTexts(ZymObjectInterface& object, THRSTR* run, Arguments arguments) {
    Result result = Ask<function, Parameters...>(object, run, arguments);
    return result && result->IsNull() ? Value::Adopt<DataType::Strings>({}) : result;
}

template <auto function>
Result Read(ZymObjectInterface&, THRSTR*) {
    return ResultOf(function());
}

}  // namespace StructMethods
