// Typed values as bytes: a tag and what belongs to it, one after the other, numbers with their
// lowest byte first. Texts have their length and their terminator with them.
//
// For programs that exchange values with the engine. So far the product has none.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

// Each operation answers 0, or 2 when there is no room; then nothing was written.
class FmExpBuildInterChgT {
  public:
    // With a growth step below 1 there is room for the initial size only.
    FmExpBuildInterChgT(int32_t initialSize, int32_t growthStep)
        : room_(growthStep < 1 ? initialSize : SIZE_MAX) {}

    // Tags 5, 7, 8 and 10 have one number, 11 two, 12 three and 13 five; 2 has none.
    int32_t PutWords(uint8_t tag, std::initializer_list<int32_t> words);
    int32_t PutByteAndWord(uint8_t byte, int32_t word);  // tag 1
    int32_t PutBoolean(bool value) { return PutWords(value ? 4 : 3, {}); }
    int32_t PutFloat(float value);                   // tag 14
    int32_t PutDouble(double value);                 // tag 15
    int32_t PutText(uint8_t tag, const char* text);  // tags 18 to 23; null is an empty text
    int32_t PutAll(const FmExpBuildInterChgT& other) { return Put(other.bytes_); }

    const std::string& Bytes() const { return bytes_; }

  private:
    int32_t Put(std::string_view item);

    std::string bytes_;
    size_t room_;
};

struct InterchangeValue {
    // The tag; but 6 for every boolean, 7, 14 or 15 for a number that came as a text.
    int32_t type = 0;
    int32_t next = 0;       // where the next item stands
    int32_t words[5] = {};  // numbers, or a boolean
    double real = 0;
    std::string text;  // or a block
};

class FmRetrieveInterChgT {
  public:
    explicit FmRetrieveInterChgT(std::string_view bytes) : bytes_(bytes) {}
    // 0, or 2 at the end and for what is no whole item.
    int32_t Read(int32_t position, InterchangeValue* value) const;

  private:
    std::string_view bytes_;
};
