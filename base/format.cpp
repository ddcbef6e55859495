#include "base/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/numbers.h"

namespace {

struct Piece {
    bool left = false;
    bool plus = false;
    bool blank = false;
    bool prefix = false;
    bool zeros = false;
    uint32_t width = 0;
    int32_t precision = -1;  // none given
    char conversion = 0;
};

bool IsUpper(char conversion) {
    return conversion >= 'A' && conversion <= 'Z';
}

void ToUpper(std::string& text) {
    for (char& character : text)
        if (character >= 'a' && character <= 'z') character -= 'a' - 'A';
}

const char* SignOf(const Piece& piece, bool negative) {
    return negative ? "-" : piece.plus ? "+" : piece.blank ? " " : "";
}

// Zeros go between the sign and the digits, blanks around both.
void AppendPadded(std::string& out, const Piece& piece, std::string_view sign,
                  std::string_view body, bool zeros) {
    size_t length = sign.size() + body.size();
    size_t padding = piece.width > length ? piece.width - length : 0;
    if (!piece.left && !zeros) out.append(padding, ' ');
    out += sign;
    if (!piece.left && zeros) out.append(padding, '0');
    out += body;
    if (piece.left) out.append(padding, ' ');
}

void AppendText(std::string& out, const Piece& piece, std::string_view text) {
    if (piece.precision >= 0) text = text.substr(0, piece.precision);
    AppendPadded(out, piece, "", text, false);
}

std::string Digits(uint64_t value, int base, int32_t atLeast) {
    char digits[64];
    char* end = std::to_chars(digits, std::end(digits), value, base).ptr;
    if (value == 0 && atLeast == 0) end = digits;
    auto count = static_cast<int32_t>(end - digits);
    return std::string(std::max(atLeast - count, 0), '0').append(digits, end);
}

void AppendInteger(std::string& out, const Piece& piece, const FormatArgument& value) {
    auto pattern = static_cast<uint64_t>(value.integer);
    bool isDecimal = piece.conversion == 'd' || piece.conversion == 'i';
    bool negative = isDecimal && value.kind == FormatArgument::Kind::Signed && value.integer < 0;
    if (negative) pattern = -pattern;
    if (value.size < 8) pattern &= (uint64_t{1} << 8 * value.size) - 1;

    int base = piece.conversion == 'o'                              ? 8
               : piece.conversion == 'x' || piece.conversion == 'X' ? 16
                                                                    : 10;
    std::string body = Digits(pattern, base, piece.precision);
    std::string sign = isDecimal ? SignOf(piece, negative) : "";
    if (piece.prefix && base == 8 && !body.starts_with('0')) body.insert(0, 1, '0');
    if (piece.prefix && base == 16 && pattern) sign = "0x";
    if (piece.conversion == 'X') {
        ToUpper(body);
        ToUpper(sign);
    }
    AppendPadded(out, piece, sign, body, piece.zeros && piece.precision < 0);
}

// The flag "#": the point stays without decimals, and in the general form the zeros at the end do.
void KeepPoint(std::string& body, bool isGeneral, int32_t precision) {
    size_t end = std::min(body.find('e'), body.size());
    if (body.find('.') == std::string::npos) body.insert(end++, 1, '.');
    if (!isGeneral) return;
    size_t first = std::min(body.find_first_of("123456789"), end);
    if (first == end) first = 0;
    auto digits = std::count_if(body.begin() + first, body.begin() + end,
                                [](char character) { return character != '.'; });
    if (digits < precision) body.insert(end, precision - digits, '0');
}

void AppendReal(std::string& out, const Piece& piece, double value) {
    char kind = IsUpper(piece.conversion) ? piece.conversion + ('a' - 'A') : piece.conversion;
    auto format = kind == 'e'   ? std::chars_format::scientific
                  : kind == 'g' ? std::chars_format::general
                                : std::chars_format::fixed;
    int32_t precision = piece.precision < 0 ? 6 : piece.precision;
    std::string body(350 + size_t(precision), '\0');
    body.resize(
        std::to_chars(body.data(), body.data() + body.size(), std::fabs(value), format, precision)
            .ptr -
        body.data());
    if (piece.prefix && std::isfinite(value)) KeepPoint(body, kind == 'g', precision);
    if (IsUpper(piece.conversion)) ToUpper(body);
    bool negative = std::signbit(value) && !std::isnan(value);
    AppendPadded(out, piece, SignOf(piece, negative), body, piece.zeros && std::isfinite(value));
}

void AppendValue(std::string& out, const Piece& piece, const FormatArgument& value) {
    using Kind = FormatArgument::Kind;
    bool wantsReal = std::string_view("eEfFgG").find(piece.conversion) != std::string_view::npos;
    if (value.kind == Kind::Text) {
        AppendText(out, piece, value.text);
    } else if (piece.conversion == 'c') {
        // Character 0 prints as nothing: it would end the text.
        char character = static_cast<char>(value.integer);
        AppendText(out, piece, std::string_view(&character, character ? 1 : 0));
    } else if (piece.conversion == 'p') {
        out += FormatText("%.16X", static_cast<uint64_t>(value.integer));
    } else if (wantsReal) {
        AppendReal(out, piece, value.kind == Kind::Real ? value.real : double(value.integer));
    } else {
        AppendInteger(out, piece,
                      value.kind == Kind::Real ? FormatArgument(RealToInteger(value.real)) : value);
    }
}

// Reads one format language piece, from behind its "%" on.
class PieceReader {
  public:
    PieceReader(std::string_view format, const FormatArgument*& next, const FormatArgument* end)
        : rest_(format), next_(next), end_(end) {}

    Piece Read() {
        Piece piece;
        while (ReadFlag(piece)) rest_.remove_prefix(1);
        int32_t width = ReadNumber();
        piece.left |= width < 0;
        piece.width = static_cast<uint32_t>(std::abs(int64_t{width}));
        if (Take(".")) piece.precision = ReadNumber();
        while (Take("h") || Take("l") || Take("I64")) {
        }
        if (!rest_.empty()) piece.conversion = rest_.front();
        if (!rest_.empty()) rest_.remove_prefix(1);
        return piece;
    }
    std::string_view Rest() const { return rest_; }

  private:
    bool ReadFlag(Piece& piece) {
        switch (rest_.empty() ? 0 : rest_.front()) {
            case '-':
                return piece.left = true;
            case '+':
                return piece.plus = true;
            case ' ':
                return piece.blank = true;
            case '#':
                return piece.prefix = true;
            case '0':
                return piece.zeros = true;
            default:
                return false;
        }
    }
    int32_t ReadNumber() {
        if (Take("*")) return next_ == end_ ? 0 : static_cast<int32_t>(next_++->integer);
        int32_t number = 0;
        auto end = std::from_chars(rest_.data(), rest_.data() + rest_.size(), number).ptr;
        rest_.remove_prefix(end - rest_.data());
        return number;
    }
    bool Take(std::string_view word) {
        if (!rest_.starts_with(word)) return false;
        rest_.remove_prefix(word.size());
        return true;
    }

    std::string_view rest_;
    const FormatArgument*& next_;
    const FormatArgument* end_;
};

}  // namespace

void AppendFormatted(std::string& out, std::string_view format,
                     std::initializer_list<FormatArgument> values) {
    const FormatArgument* next = values.begin();
    while (true) {
        size_t percent = format.find('%');
        out += format.substr(0, percent);
        if (percent == std::string_view::npos) return;
        PieceReader reader(format.substr(percent + 1), next, values.end());
        Piece piece = reader.Read();
        format = reader.Rest();
        if (piece.conversion == '%') {
            out += '%';
        } else if (piece.conversion && next != values.end()) {
            AppendValue(out, piece, *next++);
        }
    }
}
