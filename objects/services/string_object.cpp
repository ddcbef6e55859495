#include "objects/services/string_object.h"

#include <new>

#include "base/paths.h"
#include "base/text.h"
#include "base/text_files.h"
#include "base/text_search.h"
#include "engine/state/run_state.h"
#include "host/symbols/symbols.h"
#include "hostkit/encodings.h"
#include "objects/services/given.h"
#include "objects/services/text_services.h"
#include "values/conversions.h"
#include "values/engine_services.h"

namespace {

// ---- Methods that make a text of a text ----

template <char* (*Copy)(const char* text)>
Value InCase(const Value& text) {
    char* copy = Copy(text.Characters());
    return copy ? Value::FromHeapText(copy) : throw std::bad_alloc();
}
Value PlatformToFrame(const Value& text) {
    return Value(ToHostCharset(std::string(text.AsText())));
}
Value FrameToPlatform(const Value& text) {
    return Value(FromHostCharset(std::string(text.AsText())));
}
Value Reverse(const Value& text) {
    return Value(ReverseString(std::string(text.AsText())));
}

template <auto Function>
Result OfText(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    return given.Answer(Function(given.SharedText(0)));
}

// The second text says which characters, or is absent.
template <auto Function>
Result OfCharacters(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const Value text = given.SharedText(0);
    return given.Answer(Value(Function(text.Characters(), given.Text(1).c_str())));
}

template <ReplaceMode Mode>
Result Replace(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    std::string text = given.Text(0);
    const std::string pattern = given.Text(1);
    return given.Answer(Value(ReplaceInString(std::move(text), pattern, given.Text(2), Mode)));
}

template <bool IsStrict>
Result GetSubString(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const Value text = given.SharedText(0);
    const int32_t start = given.Integer(1, 1);
    return given.Answer(
        Value(SubString(text.TextOf(), start, given.Integer(2, INT32_MAX), IsStrict)));
}

Result Insert(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0) || !given.Has(1)) return Value();
    const Value text = given.SharedText(0), insert = given.SharedText(1);
    return given.Answer(Value(InsertString(text.TextOf(), insert.AsText(), given.Integer(2, 1))));
}

Result Split(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const Value text = given.SharedText(0);
    return given.Answer(StringsValue(ToStringList(text.AsText(), given.Text(1).c_str())));
}

Result CountCharacters(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    return given.Answer(Value(given.SharedText(0).TextOf().CountCharacters()));
}

Result IsUtf8(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    const bool isValid = given.Has(0) && IsValidUtf8(given.SharedText(0).AsText());
    return given.Answer(Value(int32_t{isValid}));
}

// ---- Comparing and finding ----

// -1, 0 or 1; without a second text the first is greater.
Result Order(THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    bool ignoresCase = false;
    int32_t count = -1;
    for (size_t i = 2; i < given.Count(); ++i) {
        if (given.Is(i, "NOCASE")) ignoresCase = true;
        if (!arguments[i].value.Is(DataType::String)) count = given.Integer(i, count);
    }
    const Value text = given.SharedText(0);
    if (!given.Has(1)) return given.Answer(Value(1));
    const Value other = given.SharedText(1);
    return given.Answer(
        Value(CompareStrings(text.Characters(), other.Characters(), ignoresCase, count)));
}

Result Compare(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    return Order(run, arguments);
}
Result Equal(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Result order = Order(run, arguments);
    if (order && !order->IsNull()) return Value(int32_t{order->AsInteger() == 0});
    return order;
}

template <SearchWay::Place Place>
Result HasPart(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const bool ignoresCase = given.Count() > 2 && given.Is(2, "NOCASE");
    const Value text = given.SharedText(0), part = given.SharedText(1);
    const int32_t found = FindTextInString(text.TextOf(), part.Characters(), 0,
                                           {.ignoresCase = ignoresCase, .place = Place});
    return given.Answer(Value(int32_t{found >= 0}));
}

// The position from 1; 0 without a match, and for arguments that can't be used.
Result Find(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0) || !given.Has(1)) return Value(0);
    SearchWay way;
    int32_t start = 0;
    for (size_t i = 2; i < given.Count(); ++i) {
        way.ignoresCase |= given.Is(i, "NoCase");
        way.backward |= given.Is(i, "Back");
        way.wholeWord |= given.Is(i, "Word");
        if (!arguments[i].value.Is(DataType::String)) start = given.Integer(i, start);
    }
    const Value text = given.SharedText(0), pattern = given.SharedText(1);
    const int32_t found = FindTextInString(text.TextOf(), pattern.Characters(), start, way);
    return Value(given.status ? 0 : found + 1);
}

// ---- Files and encodings ----

// Paths are in the engine's own encoding for a run that says so, else in the host's.
std::string PathOf(THRSTR* run, std::string path) {
    return run ? run->ToEngineText(std::move(path)) : FromHostCharset(std::move(path));
}

// A file that can't be read or written is told in ErrorCode.
Result LoadFromTextFile(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    run = RunOrCurrent(run);
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string path = PathOf(run, given.Text(0));
    if (given.status) return Failure{given.status};
    int32_t status = 0;
    const std::optional<std::string> text = ReadTextFile(path.c_str(), &status);
    if (text) return Value(*text);
    if (run) run->SetErrorCode(status);
    return Value();
}

Result SaveToTextFile(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    run = RunOrCurrent(run);
    Given given(run, arguments);
    bool appends = false;
    for (size_t i = 2; i < given.Count(); ++i) {
        if (given.Has(i) && !arguments[i].value.Is(DataType::String))
            return Failure{Status::InvalidDataType};
        if (given.Is(i, "APPEND"))
            appends = true;
        else if (!given.Text(i).empty())  // A misspelt word mustn't empty the file.
            return Failure{Status::InvalidParameter};
    }
    if (!given.Has(0) || !given.Has(1)) return Value();
    if (LacksFileName(arguments[0].value)) return Failure{Status::MissingFile};
    const std::string path = PathOf(run, given.Text(0));
    const Value held = given.SharedText(1);
    const std::string_view text = held.AsText();
    if (given.status) return Failure{given.status};
    const bool isNew = !appends || !FileExists(path.c_str());
    const int32_t status = WriteTextFile(text, path.c_str(), !isNew);
    if (status && run) run->SetErrorCode(status);
    return Value(status ? 0 : static_cast<int32_t>(text.size()));
}

Result ConvertText(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    run = RunOrCurrent(run);
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const Value text = given.SharedText(0);
    uint32_t isKnown = 0;
    const auto find = [&](size_t index) {
        const std::string name = given.Text(index);
        const uint32_t encoding = FontEncodingCodeByName(name.c_str(), &isKnown);
        if (!isKnown && given.Has(index) && run) run->Warn("Unknown encoding: " + name);
        return encoding;
    };
    const uint32_t to = find(1);
    if (!isKnown) return given.Answer(Value());
    uint32_t from = find(2);
    if (!isKnown) from = GetRunConversionEncoding(run && run->GetPlatformEncodingMode());
    return given.Answer(from == to ? text : Value(HostConvertText(text.AsText(), from, to)));
}

}  // namespace

const ObjectMembers& EStringZymObject::Members() const {
    static constexpr ObjectMethod methods[] = {
        {"ToUpperCase", OfText<InCase<UpperCaseCopy>>},
        {"ToLowerCase", OfText<InCase<LowerCaseCopy>>},
        {"ToStringList", Split},
        {"Reverse", OfText<Reverse>},
        {"SubString", GetSubString<false>},
        {"SubStringStrict", GetSubString<true>},
        {"Compare", Compare},
        {"Equal", Equal},
        {"Equals", Equal},
        {"IsPrefix", HasPart<SearchWay::Place::Start>},
        {"IsSuffix", HasPart<SearchWay::Place::End>},
        {"RemoveLeading", OfCharacters<RemoveLeading>},
        {"RemoveTrailing", OfCharacters<RemoveTrailing>},
        {"RemoveChars", OfCharacters<RemoveChars>},
        {"ReplaceAll", Replace<ReplaceMode::All>},
        {"ReplaceFirst", Replace<ReplaceMode::First>},
        {"ReplaceLast", Replace<ReplaceMode::Last>},
        {"PlatformToFrame", OfText<PlatformToFrame>},
        {"FrameToPlatform", OfText<FrameToPlatform>},
        {"FindString", Find},
        {"InsertString", Insert},
        {"CharCount", CountCharacters},
        {"LoadFromTextFile", LoadFromTextFile},
        {"SaveToTextFile", SaveToTextFile},
        {"ConvertText", ConvertText},
        {"IsValidUTF8", IsUtf8},
    };
    static constexpr ObjectMembers members{{}, methods};
    return members;
}
