// Regular expressions, written as those of the editing component. That one compares bytes, though,
// of which an ä may have two; here each letter counts as one.
//
//     .   [a-z_]   [^a-z]         one of many letters
//     \d \s \w   \D \S \W         a digit, a blank, a letter of a word; or anything else
//     \t   \x41   \.              this letter
//     *   +   ?   *?   +?         how often the one before comes; with ? behind it rather less
//     \(...\)   \1                a part, and the same text once more
//     ^   $   \<   \>             the start and the end of a line, or of a word
//
// In the POSIX syntax ( and ) make a part, and \( is a bracket. A match lies within a line.
#pragma once

#include <array>
#include <bitset>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "editor/pane/letters.h"

class RegularExpression {
  public:
    struct Syntax {
        bool matchCase = false, wholeWord = false, posix = false;
    };
    // An invalid one matches nothing.
    RegularExpression(std::string_view expression, Letters letters, Syntax syntax);

    struct Range {
        size_t start = 0, end = 0;
    };
    // The next match between two places of a text; a start behind the end searches backwards.
    bool Search(std::string_view text, size_t start, size_t end);
    // Is there a match from here to there?
    bool Matches(std::string_view text, Range range);
    Range Match() const { return parts_[0]; }
    // For the last match: "\1" is a part of it, and "\t" a tab.
    std::string Replacement(std::string_view replacement) const;

  private:
    class Reader;

    struct LetterSet {
        std::bitset<0x80> ascii;
        // For the others.
        std::vector<std::pair<uint32_t, uint32_t>> ranges;
        std::string classes;  // by the letter behind the backslash
        bool isInverted = false;
    };
    enum class Kind {
        Letter,
        Part,
        PartEnd,
        SameAsPart,
        LineStart,
        LineEnd,
        WordStart,
        WordEnd,
        WordEdge,  // not in the midst of one
    };
    struct Piece {
        Kind kind = Kind::Letter;
        LetterSet letters;
        size_t part = 0;
        bool isOptional = false, isRepeated = false, isLazy = false;
    };
    struct Step {
        size_t piece, at;
    };

    bool LooksUp(const LetterSet& letters, uint32_t code) const;
    Letters::Kind KindBefore(size_t at) const;
    Letters::Kind KindBehind(size_t at) const;
    bool IsPlace(Kind kind, size_t at) const;
    std::string_view TextOf(Range part) const {
        return text_.substr(part.start, part.end - part.start);
    }
    size_t MatchLetter(const LetterSet& letters, size_t at) const;
    bool MatchPiece(const Piece& piece, size_t& at);
    bool Follow(Step step);
    bool IsNew(const Step& step);
    bool MatchFrom(size_t start);

    Letters letters_;
    bool matchCase_;
    bool remembersSteps_ = true;
    std::vector<Piece> pieces_;

    std::string_view text_;
    size_t start_ = 0, end_ = 0;   // of the search; no match goes beyond
    std::array<Range, 10> parts_;  // the first is the whole match
    std::vector<Step> others_;     // to be tried when the way that is followed leads nowhere
    // What has led nowhere does so from every start: without this, long lines would take for ever.
    std::vector<bool> tried_;
};
