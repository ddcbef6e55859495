// Words, quoted texts, delimiters and line ends out of a text, by rules that a script can change.
//
// Nothing is an error: a quoted text that isn't closed ends with its line. Characters are those of
// the encoding that the engine runs in, so that half a character is never taken for a delimiter.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "base/streams.h"

class TokenInputStream {
  public:
    // Scripts see the names ERR, EOS, CHR, STR, DLM and EOL.
    enum class Kind : int32_t { Error = -1, End, Word, Quoted, Delimiter, LineEnd };
    static constexpr size_t LongestMarker = 30;  // what is longer is cut

    // Without an input there is nothing but the end. The stream stays the caller's.
    explicit TokenInputStream(InputTextStream* input = nullptr) : input_(input) {}
    void SetInput(InputTextStream* input) {
        input_ = input;
        Reset();
    }
    // Begins again at the start of the input. A token that was given back is forgotten.
    void Reset();

    void SetDelimiters(std::string_view characters) { delimiters_ = characters; }
    void SetQuoteChars(std::string_view characters) { quotes_ = characters; }
    void SetLineComment(std::string_view marker) { lineComment_ = Marker(marker); }
    void SetBlockCommentStart(std::string_view marker) { blockStart_ = Marker(marker); }
    void SetBlockCommentEnd(std::string_view marker) { blockEnd_ = Marker(marker); }
    const std::string& Delimiters() const { return delimiters_; }
    const std::string& QuoteChars() const { return quotes_; }
    const std::string& LineComment() const { return lineComment_; }
    const std::string& BlockCommentStart() const { return blockStart_; }
    const std::string& BlockCommentEnd() const { return blockEnd_; }

    // At most size - 1 bytes of the token are kept, in whole characters.
    Kind NextToken(std::string& text, size_t size);
    // Has the end been read? The last word is read up to it, so then there is nothing to come but a
    // token that was given back. That doesn't count: who gives back the last one again and again
    // would never end.
    bool AtEnd() const {
        return held_.kind == Class::End || (ahead_.empty() && (!input_ || input_->AtEnd()));
    }
    // The next call answers this token; one can wait.
    void PushBack(std::string text, Kind kind) { pushedBack_.emplace(std::move(text), kind); }

    // ---- About the last token that was read ----

    // Where it begins, from 0; of a quoted text the quote.
    int32_t Line() const { return start_.line; }
    int32_t Column() const { return start_.column; }
    int32_t SpacesSkipped() const { return spacesSkipped_; }
    const std::string& LastQuote() const { return lastQuote_; }  // that closed it; or empty

  private:
    enum class Class : uint8_t { None, End, LineEnd, Ordinary, Delimiter, Space };
    struct Place {
        int32_t line = 0;
        int32_t column = 0;
    };
    struct Character {
        Class kind = Class::None;
        std::string bytes;
        Place place;
    };

    static std::string Marker(std::string_view text);
    bool Look(size_t count);
    bool IsNext(std::string_view marker);
    void Pass(std::string_view marker);
    bool SkipComment();
    Character Read(bool isQuoted);
    Kind ReadToken(std::string& text);

    InputTextStream* input_;
    std::string ahead_;  // bytes that have been looked at
    Character held_;     // ended the last token, and is read first
    Place place_;        // of the next character
    Place start_;
    int32_t spacesSkipped_ = 0;
    std::string lastQuote_;
    std::optional<std::pair<std::string, Kind>> pushedBack_;

    std::string delimiters_ = "<>,;#%&*()+=-|?/:!^~";
    std::string quotes_ = "\"'";
    std::string lineComment_;
    std::string blockStart_;
    std::string blockEnd_;
};
