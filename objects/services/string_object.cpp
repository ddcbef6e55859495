#include "objects/services/string_object.h"

#include "core/engine_services.h"
#include "core/paths.h"
#include "core/text.h"
#include "core/text_files.h"
#include "core/text_search.h"
#include "engine/run/run_state.h"
#include "host/symbols/symbols.h"
#include "hostkit/encodings.h"
#include "objects/services/given.h"
#include "objects/services/text_services.h"

namespace {

// ---- Methods that make a text of a text ----

std::string ToUpperCase(const std::string& text) {
    return std::string(View(HeapText(UpperCaseCopy(text.c_str())).get()));
}
std::string ToLowerCase(const std::string& text) {
    return std::string(View(HeapText(LowerCaseCopy(text.c_str())).get()));
}
std::string PlatformToFrame(const std::string& text) {
    return ToHostCharset(text);
}
std::string FrameToPlatform(const std::string& text) {
    return FromHostCharset(text);
}
std::string Reverse(const std::string& text) {
    return ReverseString(text);
}

template <auto Function>
Result OfText(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    return given.Answer(Value(Function(given.Text(0))));
}

// The second text says which characters, or is absent.
template <auto Function>
Result OfCharacters(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string text = given.Text(0);
    return given.Answer(Value(Function(text, given.Text(1))));
}

template <ReplaceMode Mode>
Result Replace(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string text = given.Text(0);
    const std::string pattern = given.Text(1);
    return given.Answer(Value(ReplaceInString(text, pattern, given.Text(2), Mode)));
}

template <bool IsStrict>
Result GetSubString(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    const std::string text = given.Text(0);
    const int32_t start = given.Integer(1, 1);
    const auto part = SubString(text, start, given.Integer(2, INT32_MAX), IsStrict);
    return given.Answer(part ? Value(*part) : Value());
}

Result Insert(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0) || !given.Has(1)) return Value();
    const std::string text = given.Text(0);
    const std::string insert = given.Text(1);
    return given.Answer(Value(InsertString(text, insert, given.Integer(2, 1))));
}

Result Split(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const std::string text = given.Text(0);
    return given.Answer(StringsValue(ToStringList(text, given.Text(1))));
}

Result CountCharacters(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    return given.Answer(Value(CountChars(given.Text(0).c_str())));
}

Result IsUtf8(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    return given.Answer(Value(int32_t{given.Has(0) && IsValidUtf8(given.Text(0))}));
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
    const std::string text = given.Text(0);
    if (!given.Has(1)) return given.Answer(Value(1));
    return given.Answer(Value(CompareStrings(text, given.Text(1), ignoresCase, count)));
}

Result Compare(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    return Order(run, arguments);
}
Result Equal(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Result order = Order(run, arguments);
    if (order && !order->IsNull()) return Value(int32_t{order->AsInteger() == 0});
    return order;
}

template <auto Match>
Result HasPart(ZymObjectInterface&, THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value();
    const SearchWay way{.ignoresCase = given.Count() > 2 && given.Is(2, "NOCASE")};
    const std::string text = given.Text(0);
    return given.Answer(Value(int32_t{Match(text, given.Text(1), way) >= 0}));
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
    const std::string text = given.Text(0);
    const int32_t found = FindTextInString(text, given.Text(1), start, way);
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
        appends |= given.Is(i, "APPEND");
    }
    if (!given.Has(0) || !given.Has(1)) return Value();
    const std::string path = PathOf(run, given.Text(0));
    const std::string text = given.Text(1);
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
    const std::string text = given.Text(0);
    uint32_t isKnown = 0;
    const uint32_t to = FontEncodingCodeByName(given.Text(1).c_str(), &isKnown);
    if (!isKnown) return given.Answer(Value());
    uint32_t from = FontEncodingCodeByName(given.Text(2).c_str(), &isKnown);
    if (!isKnown) from = GetRunConversionEncoding(run && run->GetPlatformEncodingMode());
    return given.Answer(Value(from == to ? text : HostConvertText(text, from, to)));
}

}  // namespace

const ObjectMembers& EStringZymObject::Members() const {
    static constexpr ObjectMethod methods[] = {
        {"ToUpperCase", OfText<ToUpperCase>},
        {"ToLowerCase", OfText<ToLowerCase>},
        {"ToStringList", Split},
        {"Reverse", OfText<Reverse>},
        {"SubString", GetSubString<false>},
        {"SubStringStrict", GetSubString<true>},
        {"Compare", Compare},
        {"Equal", Equal},
        {"Equals", Equal},
        {"IsPrefix", HasPart<MatchStringPrefix>},
        {"IsSuffix", HasPart<MatchStringSuffix>},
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
