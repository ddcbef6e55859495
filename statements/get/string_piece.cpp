// Get String: a piece of a text, without some of its characters, with others in their place.
// Whatever the order of the options, the steps have their own.
#include <algorithm>
#include <new>
#include <vector>

#include "base/text.h"
#include "base/text_search.h"
#include "statements/get/forms.h"
#include "statements/option_rows.h"

namespace {

struct Replacement {
    ReplaceMode mode;
    HeapText pattern;
    HeapText replacement;
};

struct StringPiece {
    ZymCommand* command;
    Value text;
    int32_t start = 1;
    int32_t end = -1;  // that of the text
    HeapText leading;
    HeapText trailing;
    HeapText removed;
    std::vector<Replacement> replacements;
    bool upperCase = false;
    bool lowerCase = false;
    bool reverse = false;
    bool platformToFrame = false;
    bool frameToPlatform = false;
    const ZymCommandOption* newVar = nullptr;
};

// ---- Options ----

struct FlagWord {
    const char* name;
    bool StringPiece::*flag;
};
constexpr FlagWord FlagWords[] = {
    {"Reverse", &StringPiece::reverse},
    {"UpperCase", &StringPiece::upperCase},
    {"LowerCase", &StringPiece::lowerCase},
    {"PlatformToFrame", &StringPiece::platformToFrame},
    {"FrameToPlatform", &StringPiece::frameToPlatform},
};

int32_t TakeFlag(THRSTR* run, ZymCommandOption& option, StringPiece& piece) {
    option.used = 1;
    for (const FlagWord& word : FlagWords) {
        if (!StrEqualNoCase(word.name, option.value.c_str())) continue;
        piece.*word.flag = true;
        return 0;
    }
    TellKnownNames(option.value, FlagWords);
    return InvalidOption(run, piece.command, option);
}

template <ReplaceMode Mode>
int32_t TakePattern(THRSTR* run, ZymCommandOption& option, StringPiece& piece) {
    Replacement& made = piece.replacements.emplace_back(Mode);
    return TakeOption<GetArgAsString>(run, option, &made.pattern);
}
int32_t TakeReplacement(THRSTR* run, ZymCommandOption& option, StringPiece& piece) {
    if (piece.replacements.empty()) return InvalidOption(run, piece.command, option);
    return TakeOption<GetArgAsString>(run, option, &piece.replacements.back().replacement);
}

constexpr OptionRow<StringPiece> Options[] = {
    {"FromString", FillText<&StringPiece::text>},
    {"StartPos", FillField<GetArgAsInt, &StringPiece::start>},
    {"EndPos", FillField<GetArgAsInt, &StringPiece::end>},
    {"NewVar", FillTarget<&StringPiece::newVar>},
    {"RemoveChar", FillField<GetArgAsString, &StringPiece::removed>},
    {"RemoveChars", FillField<GetArgAsString, &StringPiece::removed>},
    {"RemoveLeading", FillField<GetArgAsString, &StringPiece::leading>},
    {"RemoveTrailing", FillField<GetArgAsString, &StringPiece::trailing>},
    {"ReplaceAll", TakePattern<ReplaceMode::All>},
    {"ReplaceFirst", TakePattern<ReplaceMode::First>},
    {"ReplaceLast", TakePattern<ReplaceMode::Last>},
    {"With", TakeReplacement},
    // A flag is a word: with a value it does nothing.
    {"Reverse", Ignore},
    {"UpperCase", Ignore},
    {"LowerCase", Ignore},
    {"PlatformToFrame", Ignore},
    {"FrameToPlatform", Ignore},
    {PositionalOptionName, TakeFlag},
};

// ---- Steps ----

std::string Cut(TextBlock& text, int32_t start, int32_t end) {
    const int32_t count = text.CountCharacters();
    if (end < 0 || end > count) end = count;
    start = std::max(start, 1);
    if (start > end) return "";
    return std::string(FindPiece(text, start - 1, end - start + 1));
}

bool IsOneOf(const HeapText& set, const char* character) {
    return set && FindCharForward(set.get(), character, TextMode::Exact);
}

std::string RemoveCharacters(const std::string& text, const StringPiece& piece) {
    const char* begin = text.c_str();
    while (*begin && IsOneOf(piece.leading, begin)) begin = GetNextChar(begin);
    std::string kept;
    size_t end = 0;  // behind the last character that may not be stripped
    for (const char* p = begin; *p; p = GetNextChar(p)) {
        if (!IsOneOf(piece.removed, p)) kept.append(p, GetCharByteLength(p));
        if (!IsOneOf(piece.trailing, p)) end = kept.size();
    }
    kept.resize(end);
    return kept;
}

std::string InCase(const std::string& text, char* (*convert)(const char* text)) {
    const HeapText converted(convert(text.c_str()));
    if (!converted) throw std::bad_alloc();
    return converted.get();
}

std::string Replace(std::string text, const StringPiece& piece) {
    for (const ReplaceMode mode : {ReplaceMode::First, ReplaceMode::Last, ReplaceMode::All})
        for (const Replacement& each : piece.replacements)
            if (each.mode == mode)
                text = ReplaceInString(std::move(text), View(each.pattern.get()),
                                       View(each.replacement.get()), mode);
    return text;
}

std::string MakePiece(const StringPiece& piece) {
    std::string text = RemoveCharacters(Cut(piece.text.TextOf(), piece.start, piece.end), piece);
    if (piece.upperCase) text = InCase(text, UpperCaseCopy);
    if (piece.lowerCase) text = InCase(text, LowerCaseCopy);
    text = Replace(std::move(text), piece);
    if (piece.reverse) ReverseTextInPlace(text.data(), static_cast<int32_t>(text.size()));
    if (piece.platformToFrame) text = ToHostCharset(std::move(text));
    if (piece.frameToPlatform) text = FromHostCharset(std::move(text));
    return text;
}

}  // namespace

int32_t GetStringPiece(THRSTR* run, ZymCommand* command) {
    StringPiece piece{command};
    if (int32_t status = FillFromOptions(run, command, Options, piece)) return status;
    if (piece.text.IsNull()) return ReportCommandParmError(run, command, nullptr, "FromString");
    return piece.newVar ? AssignToExprTarget(run, piece.newVar, Value(MakePiece(piece))) : 0;
}
