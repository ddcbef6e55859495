#include <utility>

#include "base/format.h"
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

    // What stands between the "%" and the letter.
    struct Shape {
        std::string flags;
        int32_t width = 0;
        int32_t precision = -1;

        std::string Printf(char conversion) const {
            std::string format = '%' + flags;
            if (width > 0) format += FormatText("%d", width);
            if (precision >= 0) format += FormatText(".%d", precision);
            return format + conversion;
        }
    };

    void Piece() {
        Shape shape;
        while (IsNext("# +-0*")) {
            if (IsNext("*"))
                shape.width = std::min(Number(), MostWidth);
            else
                shape.flags += Take();
        }
        if (shape.width == 0) shape.width = Number();
        if (IsNext(".")) {
            Take();
            shape.precision = std::min(Number(), MostWidth);
        }
        if (!rest_.empty()) Value(shape, Take());
    }

    void Value(Shape shape, char conversion) {
        const std::string_view letter(&conversion, 1);
        if (std::string_view("dioxXu").find(letter) != std::string_view::npos) {
            AppendFormatted(out_, shape.Printf(conversion), {values_.TakeInteger()});
        } else if (std::string_view("eEfFgG").find(letter) != std::string_view::npos) {
            AppendFormatted(out_, shape.Printf(conversion), {values_.TakeReal()});
        } else if (std::string_view("cCsS").find(letter) != std::string_view::npos) {
            std::optional<std::string> text = values_.TakeText();
            if (!text) return;
            int32_t longest = std::exchange(shape.precision, -1);
            if (conversion == 'c' || conversion == 'C') longest = 1;
            if (longest >= 0) text->resize(GetCharsByteLength(text->c_str(), longest));
            // Columns are as wide as many characters, but the library counts bytes.
            if (shape.width > 0)
                shape.width += static_cast<int32_t>(text->size()) - CountChars(text->c_str());
            AppendFormatted(out_, shape.Printf('s'), {*text});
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
