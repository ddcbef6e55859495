#include "base/format.h"
#include "base/numbers.h"
#include "base/text.h"
#include "objects/services/text_services.h"

namespace {

class Formatter {
  public:
    Formatter(std::string_view format, FormatValues& values) : rest_(format), values_(values) {}

    std::string Run() {
        while (!rest_.empty() && !values_.hasFailed) {
            if (const char character = Take(); character != '%')
                out_ += character;
            else if (IsNext("%"))
                out_ += Take();
            else
                Piece();
        }
        return std::move(out_);
    }

  private:
    bool IsNext(std::string_view characters) const {
        return !rest_.empty() && characters.find(rest_.front()) != std::string_view::npos;
    }
    char Take() {
        const char character = rest_.front();
        rest_.remove_prefix(1);
        return character;
    }

    // Digits, or a "*" and the next value: nothing below 0.
    int32_t Number() {
        if (IsNext("*")) {
            Take();
            return std::max(values_.TakeCount(), 0);
        }
        int32_t number = 0;
        while (IsNext("0123456789")) number = std::min(number * 10 + (Take() - '0'), MostWidth);
        return number;
    }

    void Piece() {
        std::string piece = "%";
        int32_t width = 0;
        int32_t precision = MostWidth;
        while (IsNext("# +-0*")) {
            if (IsNext("*"))
                width = Number();
            else
                piece += Take();
        }
        if (width == 0) width = Number();
        if (width > 0) piece += FormatText("%d", std::min(width, MostWidth));
        if (IsNext(".")) {
            piece += Take();
            precision = std::min(Number(), MostWidth);
            if (precision > 0) piece += FormatText("%d", precision);
        }
        if (!rest_.empty()) Value(piece, Take(), precision);
    }

    void Value(std::string piece, char conversion, int32_t precision) {
        const std::string_view letter(&conversion, 1);
        if (std::string_view("dioxXu").find(letter) != std::string_view::npos) {
            AppendFormatted(out_, piece + conversion, {values_.TakeInteger()});
        } else if (std::string_view("eEfFgG").find(letter) != std::string_view::npos) {
            AppendFormatted(out_, piece + conversion, {values_.TakeReal()});
        } else if (std::string_view("cCsS").find(letter) != std::string_view::npos) {
            std::optional<std::string> text = values_.TakeText();
            if (!text) return;
            if (conversion == 'c' || conversion == 'C')
                text->resize(GetCharByteLength(text->c_str()));
            else if (precision < MostWidth)
                CutText(*text, precision);
            AppendFormatted(out_, piece + 's', {*text});
        }
    }

    static constexpr int32_t MostWidth = 1'000'000;

    std::string_view rest_;
    FormatValues& values_;
    std::string out_;
};

}  // namespace

std::string FormatValuesBy(std::string_view format, FormatValues& values) {
    return Formatter(format, values).Run();
}
