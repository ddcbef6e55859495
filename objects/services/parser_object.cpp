#include "objects/services/parser_object.h"

#include "base/code_names.h"
#include "base/text.h"
#include "objects/services/given.h"

namespace {

using Kind = TokenInputStream::Kind;

constexpr uint32_t BufferSize = 2000;
constexpr CodeNameRow KindNames[] = {{-1, "ERR"}, {0, "EOS"}, {1, "CHR"},  {2, "STR"},
                                     {3, "DLM"},  {4, "EOL"}, {0, nullptr}};

// ERR for a name that is none.
Kind KindByName(const std::string& name) {
    uint32_t isFound = 0;
    const int32_t code = LookupCodeByName(KindNames, name.c_str(), &isFound);
    return isFound ? static_cast<Kind>(code) : Kind::Error;
}

}  // namespace

const ObjectMembers& ParserZymObject::Members() const {
    using Parser = ParserZymObject;
    using Tokens = TokenInputStream;
    static constexpr ObjectProperty properties[] = {
        {"ObjectName", Get<&Parser::GetObjectName>},
        {"ObjectSize", Get<&Parser::GetSize>},
        {"Size", Get<&Parser::GetSize>},
        {"Count", Get<&Parser::GetSize>},
        {"CurrToken", Get<&Parser::GetToken>},
        {"CurrTokenType", Get<&Parser::GetTokenType>},
        {"QuoteCharList", Get<&Parser::GetText<&Tokens::QuoteChars>>,
         Set<&Parser::SetText<&Tokens::SetQuoteChars>>},
        {"LastUsedQuoteChar", Get<&Parser::GetText<&Tokens::LastQuote>>},
        {"DelimiterList", Get<&Parser::GetText<&Tokens::Delimiters>>,
         Set<&Parser::SetText<&Tokens::SetDelimiters>>},
        {"CurrLine", Get<&Parser::GetNumber<&Tokens::Line>>},
        {"CurrPos", Get<&Parser::GetNumber<&Tokens::Column>>},
        {"AtEos", Get<&Parser::IsAtEnd>},
        {"ErrorCode", Get<&Parser::GetErrorCode>},
        {"InputFile", Get<&Parser::GetFile>, Set<&Parser::SetFile>},
        {"InputString", Get<&Parser::GetString>, Set<&Parser::SetString>},
        {"MaxTokenSize", Get<&Parser::GetTokenSize>, Set<&Parser::SetTokenSize>},
        {"WhiteSpaceCount", Get<&Parser::GetNumber<&Tokens::SpacesSkipped>>},
        {"BeginBlockComment", Get<&Parser::GetText<&Tokens::BlockCommentStart>>,
         Set<&Parser::SetText<&Tokens::SetBlockCommentStart>>},
        {"EndBlockComment", Get<&Parser::GetText<&Tokens::BlockCommentEnd>>,
         Set<&Parser::SetText<&Tokens::SetBlockCommentEnd>>},
        {"LineComment", Get<&Parser::GetText<&Tokens::LineComment>>,
         Set<&Parser::SetText<&Tokens::SetLineComment>>},
    };
    static constexpr ObjectMethod methods[] = {
        {"GetNextToken", Call<&Parser::GetNextToken>},
        {"GetNextTokenSkip", Call<&Parser::GetNextTokenSkip>},
        {"PutBackToken", Call<&Parser::PutBackToken>},
        {"Rewind", Call<&Parser::Rewind>},
    };
    static constexpr const char* shown[] = {
        "CurrToken", "CurrTokenType", "QuoteChar", "DelimiterList", "CurrLine",    "CurrPos",
        "AtEos",     "ErrorCode",     "InputFile", "InputString",   "MaxTokenSize"};
    static constexpr ObjectMembers members{properties, methods, shown};
    return members;
}

Result ParserZymObject::GetValueByProperty(THRSTR* run, const Value& property) {
    const bool isMember = !property.Is(DataType::VarName) ||
                          Members().FindProperty(property.AsText()) ||
                          Members().FindMethod(property.AsText());
    return isMember ? ZymObjectInterface::GetValueByProperty(run, property) : Value();
}

// ---- Properties ----

template <ParserZymObject::SetRule Rule>
int32_t ParserZymObject::SetText(THRSTR* run, Value value) {
    const Result text = ConvertValue(run, DataType::String, std::move(value));
    if (text) (tokens_.*Rule)(text->AsText());
    return text.Status();
}

Result ParserZymObject::GetTokenType(THRSTR*) {
    return Value(LookupNameByCode(KindNames, static_cast<int32_t>(kindOfToken_)));
}
Result ParserZymObject::IsAtEnd(THRSTR*) {
    return Value(int32_t{tokens_.AtEnd()});
}

int32_t ParserZymObject::SetTokenSize(THRSTR* run, Value value) {
    const Result size = ConvertValue(run, DataType::Integer, std::move(value));
    if (!size || size->AsInteger() < 1) return size.Status();
    tokenSize_ = size->AsInteger();
    CutText(token_, *tokenSize_ - 1);
    return 0;
}

// ---- The input: a file that can't be opened is none ----

int32_t ParserZymObject::SetFile(THRSTR* run, Value value) {
    Result path = ConvertValue(run, DataType::String, std::move(value));
    if (!path) return path.Status();
    file_ = path.Take();
    tokens_.SetInput(nullptr);
    input_.reset();
    auto input = std::make_unique<FileInputTextStream>();
    if (input->Open(file_.Characters(), BufferSize)) return 0;
    input->SkipByteOrderMark();
    input_ = std::move(input);
    tokens_.SetInput(input_.get());
    return 0;
}

int32_t ParserZymObject::SetString(THRSTR* run, Value value) {
    Result text = ConvertValue(run, DataType::String, std::move(value));
    if (!text) return text.Status();
    tokens_.SetInput(nullptr);
    input_.reset();
    text_ = text.Take();
    auto input = std::make_unique<MemBufInputTextStream>();
    if (input->Open(text_.Characters(), text_.AsText().size(), BufferSize)) throw std::bad_alloc();
    input_ = std::move(input);
    tokens_.SetInput(input_.get());
    return 0;
}

// ---- Tokens: 1 at the end, -1 for none, else 0 ----

int32_t ParserZymObject::ReadToken() {
    kindOfToken_ = tokens_.NextToken(token_, tokenSize_ ? *tokenSize_ : SIZE_MAX);
    return kindOfToken_ == Kind::End ? 1 : kindOfToken_ == Kind::Error ? -1 : 0;
}

Result ParserZymObject::GetNextToken(THRSTR*, Arguments) {
    return Value(ReadToken());
}

Result ParserZymObject::GetNextTokenSkip(THRSTR* run, Arguments arguments) {
    uint32_t skipped = 0;  // a bit for each kind
    for (const NamedArgument& argument : arguments) {
        const Kind named = KindByName(TakeArgAsString(run, argument));
        if (named > Kind::End) skipped |= 1 << static_cast<int32_t>(named);
    }
    int32_t answer;
    do answer = ReadToken();
    while (answer == 0 && skipped >> static_cast<int32_t>(kindOfToken_) & 1);
    return Value(answer);
}

Result ParserZymObject::PutBackToken(THRSTR* run, Arguments arguments) {
    Given given(run, arguments);
    if (!given.Has(0)) return Value(-1);
    std::string text = given.Text(0);
    if (given.status) return Value(-1);
    const std::string kindName = given.Text(1);
    tokens_.PushBack(std::move(text),
                     given.Has(1) && !given.status ? KindByName(kindName) : Kind::Word);
    return Value(0);
}

Result ParserZymObject::Rewind(THRSTR*, Arguments) {
    tokens_.Reset();
    return Value(0);
}
