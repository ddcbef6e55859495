#include "base/interchange.h"

#include <algorithm>
#include <cstring>

#include "base/numbers.h"
#include "base/strings.h"

namespace {

constexpr int32_t Ready = 0;
constexpr int32_t Failed = 2;

namespace Tag {
constexpr uint8_t ByteAndWord = 1, False = 3, True = 4, Boolean = 6, Integer = 7, Float = 14,
                  Double = 15, Block = 17, Text = 18, OtherText = 19, BooleanText = 20,
                  IntegerText = 21, FloatText = 22, DoubleText = 23;
}

template <class Value>
std::string BytesOf(Value value) {
    return {reinterpret_cast<char*>(&value), sizeof value};
}

// How many numbers follow a tag; -1 for one of another kind.
int32_t WordsAfter(uint8_t tag) {
    switch (tag) {
        case 2:
        case Tag::False:
        case Tag::True:
            return 0;
        case 5:
        case Tag::Integer:
        case 8:
        case 10:
            return 1;
        case 11:
            return 2;
        case 12:
            return 3;
        case 13:
            return 5;
        default:
            return -1;
    }
}

}  // namespace

// ---- Writing ----

int32_t FmExpBuildInterChgT::Put(std::string_view item) {
    if (item.size() > room_ - std::min(bytes_.size(), room_)) return Failed;
    bytes_ += item;
    return Ready;
}

int32_t FmExpBuildInterChgT::PutWords(uint8_t tag, std::initializer_list<int32_t> words) {
    std::string item = BytesOf(tag);
    for (int32_t word : words) item += BytesOf(word);
    return Put(item);
}
int32_t FmExpBuildInterChgT::PutByteAndWord(uint8_t byte, int32_t word) {
    return Put(BytesOf(Tag::ByteAndWord) + BytesOf(byte) + BytesOf(word));
}
int32_t FmExpBuildInterChgT::PutFloat(float value) {
    return Put(BytesOf(Tag::Float) + BytesOf(value));
}
int32_t FmExpBuildInterChgT::PutDouble(double value) {
    return Put(BytesOf(Tag::Double) + BytesOf(value));
}
int32_t FmExpBuildInterChgT::PutText(uint8_t tag, const char* text) {
    const auto length = static_cast<int32_t>(View(text).size() + 1);
    return Put(BytesOf(tag) + BytesOf(length) + std::string(View(text)) + '\0');
}

// ---- Reading ----

namespace {

class ItemReader {
  public:
    explicit ItemReader(std::string_view rest) : rest_(rest) {}

    template <class Value>
    Value Take() {
        Value value{};
        const std::string_view bytes = TakeBytes(sizeof value);
        std::memcpy(&value, bytes.data(), bytes.size());
        return value;
    }
    std::string_view TakeBytes(size_t count) {
        isWhole &= count <= rest_.size();
        const std::string_view bytes = rest_.substr(0, isWhole ? count : 0);
        rest_.remove_prefix(bytes.size());
        return bytes;
    }
    size_t Left() const { return rest_.size(); }
    bool isWhole = true;

  private:
    std::string_view rest_;
};

void TakeText(ItemReader& item, uint8_t tag, InterchangeValue& value) {
    value.text = item.TakeBytes(item.Take<uint32_t>());
    if (tag == Tag::Block) return;
    value.text.resize(std::min(value.text.find('\0'), value.text.size()));
    const char* text = value.text.c_str();
    if (tag == Tag::BooleanText)
        value.type = Tag::Boolean, value.words[0] = UpperCase(*text) == 'T';
    if (tag == Tag::IntegerText) value.type = Tag::Integer, value.words[0] = ParseInteger(text);
    if (tag == Tag::FloatText) value.type = Tag::Float, value.real = float(ParseReal(text));
    if (tag == Tag::DoubleText) value.type = Tag::Double, value.real = ParseReal(text);
}

}  // namespace

int32_t FmRetrieveInterChgT::Read(int32_t position, InterchangeValue* value) const {
    const size_t start = std::max(position, 0);
    if (start >= bytes_.size()) return Failed;
    ItemReader item(bytes_.substr(start));
    const auto tag = item.Take<uint8_t>();
    *value = {.type = tag};
    if (const int32_t count = WordsAfter(tag); count >= 0) {
        for (int32_t i = 0; i < count; ++i) value->words[i] = item.Take<int32_t>();
        if (tag == Tag::False || tag == Tag::True)
            value->type = Tag::Boolean, value->words[0] = tag == Tag::True;
    } else if (tag == Tag::ByteAndWord) {
        value->words[0] = item.Take<uint8_t>();
        value->words[1] = item.Take<int32_t>();
    } else if (tag == Tag::Boolean) {
        value->words[0] = item.Take<uint8_t>() != 0;
    } else if (tag == Tag::Float) {
        value->real = item.Take<float>();
    } else if (tag == Tag::Double) {
        value->real = item.Take<double>();
    } else if (tag >= Tag::Block && tag <= Tag::DoubleText) {
        TakeText(item, tag, *value);
    } else {
        return Failed;
    }
    value->next = static_cast<int32_t>(bytes_.size() - item.Left());
    return item.isWhole ? Ready : Failed;
}
