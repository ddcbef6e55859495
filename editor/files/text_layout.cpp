#include "editor/files/text_layout.h"

#include <algorithm>
#include <array>

LineEndCounts CountLineEndKinds(std::string_view text) {
    LineEndCounts counts;
    for (size_t at = text.find_first_of("\r\n"); at != std::string_view::npos;
         at = text.find_first_of("\r\n", at + 1)) {
        if (text[at] == '\n') {
            ++counts.lf;
        } else if (text.substr(at + 1).starts_with('\n')) {
            ++counts.crLf;
            ++at;
        } else {
            ++counts.cr;
        }
    }
    return counts;
}

std::optional<int32_t> MostFrequentEolMode(const LineEndCounts& counts) {
    if (counts.cr == counts.lf && counts.lf == counts.crLf) return std::nullopt;
    int32_t most = std::max({counts.cr, counts.lf, counts.crLf});
    if (counts.lf == most) return EolMode::Lf;
    return counts.cr == most ? EolMode::Cr : EolMode::CrLf;
}

std::optional<int32_t> EolModeFromName(std::string_view name) {
    if (name == "LF") return EolMode::Lf;
    if (name == "CR") return EolMode::Cr;
    if (name == "CRLF") return EolMode::CrLf;
    return std::nullopt;
}

namespace {

// Counts the steps from each line's indentation to the next one's.
class IndentationSteps {
  public:
    void TakeLine(int32_t blanks, bool beginsWithTab) {
        if (blanks > 0) {
            if (blanks == indent_ && step_) {
                ++counts_[*step_];
            } else if (blanks > indent_ && indent_ != Unknown) {
                step_ = blanks - indent_;
                if (*step_ > WidestStep) step_.reset();
                if (step_) ++counts_[*step_];
            }
            indent_ = blanks;
        } else if (beginsWithTab) {
            ++counts_[0];
            indent_ = Unknown;
        } else {
            indent_ = 0;
        }
    }
    std::optional<int32_t> MostFrequent() const {
        auto most = std::max_element(counts_.begin(), counts_.end());
        if (*most == 0) return std::nullopt;
        return static_cast<int32_t>(most - counts_.begin());
    }

  private:
    static constexpr int32_t WidestStep = 8, Unknown = -1;
    std::array<int32_t, WidestStep + 1> counts_{};  // the first one: lines that begin with a tab
    int32_t indent_ = 0;
    std::optional<int32_t> step_;
};

}  // namespace

std::optional<int32_t> MostFrequentIndentation(std::string_view text) {
    IndentationSteps steps;
    while (!text.empty()) {
        size_t blanks = std::min(text.find_first_not_of(' '), text.size());
        text.remove_prefix(blanks);
        // A line of blanks only tells nothing.
        if (!text.empty() && text[0] != '\r' && text[0] != '\n') {
            steps.TakeLine(static_cast<int32_t>(blanks), text[0] == '\t');
        }
        size_t end = text.find_first_of("\r\n");
        text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
    }
    return steps.MostFrequent();
}
