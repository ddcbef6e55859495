// Patterns for searches: regular expressions, and the simpler wildcards.
//
// The time for a text grows with its length times that of the pattern, whatever the pattern says:
// all ways through it are followed at once.
#pragma once

#include <cstddef>
#include <optional>
#include <string_view>
#include <vector>

namespace framemaker {

class Pattern {
  public:
    // Nothing when the pattern is wrong or too large.
    static std::optional<Pattern> FromExpression(std::u32string_view expression, bool mindCase);
    // * stands for any characters of a word, ? for one, | for blanks and punctuation, [ab] and
    // [^ab] for one of them or one of the others, ^ and $ for the ends of the paragraph.
    static std::optional<Pattern> FromWildcards(std::u32string_view wildcards, bool mindCase);

    struct Span {
        size_t begin;
        size_t end;
    };
    // Those that hold characters, one behind the other.
    std::vector<Span> FindAll(std::u32string_view text) const;

  private:
    friend class PatternCompiler;
    enum class Step { Set, Fork, Jump, Begin, End, WordEdge, NoWordEdge, Match };
    struct Range {
        char32_t first;
        char32_t last;
    };
    struct Set {
        std::vector<Range> ranges;
        bool isInverted = false;
    };
    struct Instruction {
        Step step;
        size_t next = 0;       // of a fork the way that is preferred
        size_t otherwise = 0;  // of a fork; of a set its number
    };
    struct Thread {
        size_t at;
        size_t begin;
    };

    bool Contains(const Set& set, char32_t character) const;
    void Follow(std::vector<Thread>& threads, std::vector<size_t>& seen, size_t round,
                Thread thread, std::u32string_view text, size_t position) const;

    std::vector<Instruction> program_;
    std::vector<Set> sets_;
    bool mindCase_ = true;
};

}  // namespace framemaker
