// ETextParser: a text, or a file, token by token.
#pragma once

#include <memory>
#include <optional>

#include "base/token_input.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

class ParserZymObject : public ZymObjectInterface {
  public:
    ParserZymObject() : ZymObjectInterface("ETextParser") {
        kind = ObjectKind::ETextParser;
        freedWithoutReferences = true;
    }

    const ObjectMembers& Members() const override;
    // A name that is no member reads Null.
    Result GetValueByProperty(THRSTR* run, const Value& name) override;

  private:
    using SetRule = void (TokenInputStream::*)(std::string_view);
    using GetRule = const std::string& (TokenInputStream::*)() const;
    template <GetRule Rule>
    Result GetText(THRSTR*) {
        return Value((tokens_.*Rule)());
    }
    template <SetRule Rule>
    int32_t SetText(THRSTR* run, Value value);
    template <int32_t (TokenInputStream::*Number)() const>
    Result GetNumber(THRSTR*) {
        return Value((tokens_.*Number)());
    }

    Result GetSize(THRSTR*) { return Value(1); }
    Result GetErrorCode(THRSTR*) { return Value(0); }
    Result GetToken(THRSTR*) { return Value(token_); }
    Result GetTokenType(THRSTR*);
    Result IsAtEnd(THRSTR*);
    Result GetFile(THRSTR*) { return file_; }
    int32_t SetFile(THRSTR* run, Value value);
    Result GetString(THRSTR*) { return text_; }
    int32_t SetString(THRSTR* run, Value value);
    Result GetTokenSize(THRSTR*) { return Value(tokenSize_.value_or(300)); }
    int32_t SetTokenSize(THRSTR* run, Value value);

    int32_t ReadToken();
    Result GetNextToken(THRSTR* run, Arguments arguments);
    Result GetNextTokenSkip(THRSTR* run, Arguments arguments);
    Result PutBackToken(THRSTR* run, Arguments arguments);
    Result Rewind(THRSTR* run, Arguments arguments);

    // Texts that scripts assigned; Null before. A text is read where it stands.
    Value file_;
    Value text_;
    std::unique_ptr<InputTextStream> input_;
    TokenInputStream tokens_;
    std::string token_;
    TokenInputStream::Kind kindOfToken_ = TokenInputStream::Kind::Error;
    // Until a script sets it, it reads 300 and tokens are whole.
    std::optional<int32_t> tokenSize_;
};

using ParserObjectFactory = NewObjectFactory<ParserZymObject>;
