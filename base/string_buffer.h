// A growing text that is built piece by piece: messages, descriptions, statements.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/format.h"

// Wraps a std::string and keeps one more fact, `used_`: whether a text was ever cleared away. With
// it Text can answer null for an untouched buffer but "" for one that was filled and emptied. Null
// texts add nothing.
class EStrBuf {
  public:
    EStrBuf() = default;
    EStrBuf(const char* text) { AppendString(text); }
    EStrBuf(const char* text, int32_t n) { AppendN(text, n); }

    EStrBuf& operator=(const char* text) { return Assign(text); }
    EStrBuf& Assign(const char* text) {
        Clear();
        AppendString(text);
        return *this;
    }
    void Clear() {
        // Must be noted before the text goes. After "ab" and Clear, Text answers ""; clearing a
        // fresh buffer leaves it null.
        used_ |= !text_.empty();
        text_.clear();
    }
    // Resets used_ as well, so Text answers null again, unlike after Clear.
    void Free() { *this = EStrBuf(); }

    void AppendChar(char character) { text_ += character; }
    void AppendString(const char* text) {
        if (text) text_ += text;
    }
    void AppendString(std::string_view text) { text_ += text; }
    void AppendString(const std::string& text) { text_ += text; }
    void AppendN(const char* text, int32_t n);
    void AppendBuffer(const EStrBuf& other) { text_ += other.text_; }
    template <class... Values>
    void AppendFormat(std::string_view format, const Values&... values) {
        AppendFormatted(text_, format, {FormatArgument(values)...});
    }

    // Null as long as nothing was appended.
    const char* Text() const { return text_.empty() && !used_ ? nullptr : text_.c_str(); }
    const char* TextOrEmpty() const { return text_.c_str(); }
    const std::string& String() const { return text_; }
    int32_t Length() const { return static_cast<int32_t>(text_.size()); }

  private:
    std::string text_;
    bool used_ = false;
};
