/*
 * Cuts a stream into tokens in three layers. Look fetches bytes into ahead_, Read takes one
 * character from there and classifies it, and ReadToken gathers characters until one ends the
 * token. That character waits in held_ and is taken before anything in ahead_. NextToken answers a
 * token that was pushed back before it reads on.
 */
#include "base/token_input.h"

#include <tuple>

#include "base/text.h"

namespace {

constexpr size_t LongestCharacter = 4;

bool Contains(std::string_view set, std::string_view character) {
    return FindInText(set, character) != std::string_view::npos;
}

}  // namespace

std::string TokenInputStream::Marker(std::string_view text) {
    std::string marker(text);
    CutText(marker, LongestMarker);
    return marker;
}

void TokenInputStream::Reset() {
    if (input_) input_->Rewind();
    ahead_.clear();
    held_ = {};
    pushedBack_.reset();
    place_ = start_ = {};
}

// ---- Characters ----

// Are there so many bytes? A zero byte is the end.
bool TokenInputStream::Look(size_t count) {
    // Reading stops at a zero byte, which stays at the back of ahead_, so the next look finds the
    // end again.
    while (input_ && ahead_.size() < count && (ahead_.empty() || ahead_.back())) {
        const char byte = static_cast<char>(input_->ReadByte());
        ahead_ += byte;
    }
    return ahead_.size() >= count && ahead_[count - 1];
}

bool TokenInputStream::IsNext(std::string_view marker) {
    // An unset marker is empty and matches nothing; Look needs a count of at least 1.
    return !marker.empty() && Look(marker.size()) && ahead_.starts_with(marker);
}

void TokenInputStream::Pass(std::string_view marker) {
    ahead_.erase(0, marker.size());
    place_.column += static_cast<int32_t>(marker.size());
}

// Comments count lines and characters like everything else.
bool TokenInputStream::SkipComment() {
    const bool isLine = IsNext(lineComment_);
    if (!isLine && !IsNext(blockStart_)) return false;
    if (!isLine) Pass(blockStart_);
    // A line comment takes its line end with it. Without an end marker, a block comment runs to
    // the end of the text.
    while (isLine || !IsNext(blockEnd_)) {
        const Class kind = Read(true).kind;
        if (kind == Class::End || (isLine && kind == Class::LineEnd)) return true;
    }
    Pass(blockEnd_);
    return true;
}

TokenInputStream::Character TokenInputStream::Read(bool isQuoted) {
    if (!Look(1)) return {Class::End, {}, place_};
    // GetCharByteLength needs the whole character in view. Near the end there may be fewer bytes,
    // so the answer is ignored.
    Look(LongestCharacter);
    Character character{Class::Ordinary, ahead_.substr(0, GetCharByteLength(ahead_.c_str())),
                        place_};
    ahead_.erase(0, character.bytes.size());
    ++place_.column;
    std::string& bytes = character.bytes;
    if (bytes == "\r" || bytes == "\n") {
        if (bytes == "\r" && Look(1) && ahead_[0] == '\n') ahead_.erase(0, 1);
        place_ = {place_.line + 1, 0};
        return {Class::LineEnd, "\n", character.place};
    }
    // Tabs and other control characters are blanks from here on, in quoted texts too.
    if (static_cast<unsigned char>(bytes[0]) < ' ') bytes[0] = ' ';
    if (isQuoted) return character;
    if (bytes == " ")
        character.kind = Class::Space;
    else if (Contains(delimiters_, bytes))
        character.kind = Class::Delimiter;
    return character;
}

// ---- Tokens ----

TokenInputStream::Kind TokenInputStream::NextToken(std::string& text, size_t size) {
    Kind kind;
    if (pushedBack_) {
        std::tie(text, kind) = *std::exchange(pushedBack_, std::nullopt);
    } else {
        text.clear();
        kind = ReadToken(text);
    }
    // What is cut off is lost, as it has already left the stream: with size 10, at most nine bytes
    // stay.
    CutText(text, size ? size - 1 : 0);
    return kind;
}

// What ends a token is held back for the next one. So is a comment: it divides like a blank.
TokenInputStream::Kind TokenInputStream::ReadToken(std::string& text) {
    spacesSkipped_ = 0;
    lastQuote_.clear();
    std::string quote;
    while (true) {
        const bool isFresh = held_.kind == Class::None;
        // A comment right behind a word ends it but stays in ahead_, and the next call skips it.
        // While a character is held this must wait, since that one stands before the comment.
        if (isFresh && quote.empty() && !text.empty() &&
            (IsNext(lineComment_) || IsNext(blockStart_)))
            return Kind::Word;
        if (isFresh && quote.empty() && SkipComment()) continue;
        Character next = isFresh ? Read(!quote.empty()) : std::exchange(held_, {});
        // Moves along over skipped blanks and stays at the opening quote or the first character.
        if (text.empty() && quote.empty()) start_ = next.place;

        if (next.kind == Class::Ordinary) {
            const bool isQuote = Contains(quotes_, next.bytes);
            if (quote.empty() && isQuote && text.empty()) {
                quote = next.bytes;
            } else if (!quote.empty() && next.bytes == quote) {
                lastQuote_ = quote;
                return Kind::Quoted;
            } else if (quote.empty() && isQuote) {
                held_ = next;
                return Kind::Word;
            } else {
                text += next.bytes;
            }
            continue;
        }
        if (next.kind == Class::Space && text.empty()) {
            ++spacesSkipped_;
            continue;
        }
        // A line end or the end of the input also closes an open quoted text; lastQuote_ then
        // stays empty.
        if (!text.empty()) {
            held_ = next;
            return quote.empty() ? Kind::Word : Kind::Quoted;
        }
        if (next.kind == Class::End) {
            // Held again, so that the next call answers End as well.
            held_ = next;
            return Kind::End;
        }
        text = next.bytes;
        return next.kind == Class::LineEnd ? Kind::LineEnd : Kind::Delimiter;
    }
}
