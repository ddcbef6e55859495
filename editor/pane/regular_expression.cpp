#include "editor/pane/regular_expression.h"

#include <algorithm>
#include <optional>

#include "base/escapes.h"
#include "base/numbers.h"

// ---- Reading an expression ----

class RegularExpression::Reader {
  public:
    Reader(RegularExpression& expression, std::string_view text, bool posix)
        : expression_(expression), rest_(text), posix_(posix) {}

    // False when it makes no sense.
    bool Read() {
        if (Skip("^")) Add(Kind::LineStart);
        while (!rest_.empty())
            if (!ReadPiece()) return false;
        return openParts_.empty();
    }

  private:
    bool Skip(std::string_view text) {
        if (!rest_.starts_with(text)) return false;
        rest_.remove_prefix(text.size());
        return true;
    }
    bool Add(Kind kind, size_t part = 0) {
        expression_.pieces_.push_back({.kind = kind, .part = part});
        return true;
    }
    bool ReadPiece();
    bool ReadAmount(char amount);
    bool OpenPart();
    bool ClosePart();
    bool RepeatPart();
    bool ReadSet(LetterSet& letters);
    uint32_t TakeLetter();
    std::optional<uint32_t> ReadLetter(LetterSet& letters);

    RegularExpression& expression_;
    std::string_view rest_;
    bool posix_;
    std::vector<size_t> openParts_;
    size_t parts_ = 0;
};

bool RegularExpression::Reader::ReadPiece() {
    const char first = rest_[0];
    if (first == '*' || first == '+' || first == '?') return ReadAmount(first);
    if (rest_ == "$") return Skip("$") && Add(Kind::LineEnd);
    if (Skip("\\<")) return Add(Kind::WordStart);
    if (Skip("\\>")) return Add(Kind::WordEnd);
    if (Skip(posix_ ? "(" : "\\(")) return OpenPart();
    if (Skip(posix_ ? ")" : "\\)")) return ClosePart();
    if (first == '\\' && rest_.size() > 1 && rest_[1] >= '1' && rest_[1] <= '9')
        return RepeatPart();

    LetterSet letters;
    if (Skip("."))
        letters.isInverted = true;
    else if (Skip("[")) {
        if (!ReadSet(letters)) return false;
    } else if (const auto letter = ReadLetter(letters))
        letters.ranges.push_back({*letter, *letter});
    for (uint32_t code = 0; code < letters.ascii.size(); ++code)
        letters.ascii[code] = code != '\r' && code != '\n' && expression_.LooksUp(letters, code);
    expression_.pieces_.push_back({.letters = std::move(letters)});
    return true;
}

// A second one adds nothing, unless it is the "?" that asks for less.
bool RegularExpression::Reader::ReadAmount(char amount) {
    std::vector<Piece>& pieces = expression_.pieces_;
    if (pieces.empty() || pieces.back().kind != Kind::Letter) return false;
    rest_.remove_prefix(1);
    if (pieces.back().isOptional) return true;
    if (amount == '+') pieces.push_back(Piece(pieces.back()));
    pieces.back().isOptional = true;
    pieces.back().isRepeated = amount != '?';
    pieces.back().isLazy = Skip("?");
    return true;
}

bool RegularExpression::Reader::OpenPart() {
    if (++parts_ == expression_.parts_.size()) return false;
    openParts_.push_back(parts_);
    return Add(Kind::Part, parts_);
}
bool RegularExpression::Reader::ClosePart() {
    if (openParts_.empty()) return false;
    Add(Kind::PartEnd, openParts_.back());
    openParts_.pop_back();
    return true;
}
bool RegularExpression::Reader::RepeatPart() {
    const size_t part = rest_[1] - '0';
    if (part > parts_ || std::ranges::count(openParts_, part)) return false;
    rest_.remove_prefix(2);
    expression_.remembersSteps_ = false;
    return Add(Kind::SameAsPart, part);
}

// "]" and "-" are letters where they can't mean anything else.
bool RegularExpression::Reader::ReadSet(LetterSet& letters) {
    letters.isInverted = Skip("^");
    for (bool isFirst = true; isFirst || !Skip("]"); isFirst = false) {
        if (rest_.empty()) return false;
        const auto first = ReadLetter(letters);
        if (!first) continue;
        auto last = first;
        if (rest_.size() > 1 && rest_[0] == '-' && rest_[1] != ']') {
            Skip("-");
            last = ReadLetter(letters);
            if (!last) letters.ranges.push_back({'-', '-'});
        }
        letters.ranges.push_back({*first, last.value_or(*first)});
    }
    return true;
}

uint32_t RegularExpression::Reader::TakeLetter() {
    const Letters::Letter letter = expression_.letters_.First(rest_);
    rest_.remove_prefix(letter.length);
    return letter.code;
}

// Nothing for a class such as "\d", which is in the set then.
std::optional<uint32_t> RegularExpression::Reader::ReadLetter(LetterSet& letters) {
    const uint32_t letter = TakeLetter();
    if (letter != '\\' || rest_.empty()) return letter;
    const uint32_t escaped = TakeLetter();
    if (escaped >= 0x80) return escaped;
    const char name = static_cast<char>(escaped);
    if (std::string_view("dDsSwW").find(name) != std::string_view::npos) {
        letters.classes += name;
        return {};
    }
    if (const char control = ControlOfEscape(name)) return control;
    const bool isNumber = name == 'x' && rest_.size() > 1 && HexDigitValue(rest_[0]) >= 0 &&
                          HexDigitValue(rest_[1]) >= 0;
    if (!isNumber) return escaped;
    const uint32_t code = HexDigitValue(rest_[0]) * 16 + HexDigitValue(rest_[1]);
    rest_.remove_prefix(2);
    return code;
}

RegularExpression::RegularExpression(std::string_view expression, Letters letters, Syntax syntax)
    : letters_(std::move(letters)), matchCase_(syntax.matchCase) {
    if (!Reader(*this, expression, syntax.posix).Read()) {
        pieces_.clear();
    } else if (syntax.wholeWord) {
        pieces_.insert(pieces_.begin(), {.kind = Kind::WordEdge});
        pieces_.push_back({.kind = Kind::WordEdge});
    }
}

// ---- Letters ----

bool RegularExpression::LooksUp(const LetterSet& letters, uint32_t code) const {
    const auto isInRange = [&](uint32_t each) {
        return std::ranges::any_of(letters.ranges, [each](const auto& range) {
            return range.first <= each && each <= range.second;
        });
    };
    const auto isOfClass = [&](char name) {
        switch (name) {
            case 'd':
                return code >= '0' && code <= '9';
            case 's':
                return code == ' ' || (code >= '\t' && code <= '\r');
            default:
                return letters_.KindOf(code) == Letters::Kind::OfWord;
        }
    };
    const bool isIn =
        isInRange(code) ||
        (!matchCase_ && (isInRange(LowerCaseLetter(code)) || isInRange(UpperCaseLetter(code)))) ||
        std::ranges::any_of(letters.classes, [&](char name) {
            const bool isLower = name >= 'a';
            return isOfClass(isLower ? name : name + ('a' - 'A')) == isLower;
        });
    return isIn != letters.isInverted;
}

// Its length; 0 for another one.
size_t RegularExpression::MatchLetter(const LetterSet& letters, size_t at) const {
    if (at >= end_) return 0;
    const auto byte = static_cast<uint8_t>(text_[at]);
    if (byte < letters.ascii.size()) return letters.ascii[byte];
    const Letters::Letter letter = letters_.First(text_.substr(at));
    return LooksUp(letters, letter.code) ? letter.length : 0;
}

// ---- Places ----

Letters::Kind RegularExpression::KindBefore(size_t at) const {
    if (at == 0) return Letters::Kind::Blank;
    return letters_.KindOf(letters_.Last(text_.substr(0, at)).code);
}
Letters::Kind RegularExpression::KindBehind(size_t at) const {
    if (at == text_.size()) return Letters::Kind::Blank;
    return letters_.KindOf(letters_.First(text_.substr(at)).code);
}

bool RegularExpression::IsPlace(Kind kind, size_t at) const {
    const char before = at > 0 ? text_[at - 1] : '\n',
               behind = at < text_.size() ? text_[at] : '\r';
    const bool isInLineEnd = before == '\r' && behind == '\n';
    using enum Letters::Kind;
    switch (kind) {
        case Kind::LineStart:
            return (before == '\r' || before == '\n') && !isInLineEnd;
        case Kind::LineEnd:
            return (behind == '\r' || behind == '\n') && !isInLineEnd;
        case Kind::WordStart:
            return KindBefore(at) != OfWord && KindBehind(at) == OfWord;
        case Kind::WordEnd:
            return KindBefore(at) == OfWord && KindBehind(at) != OfWord;
        default:
            return KindBefore(at) != KindBehind(at) || KindBefore(at) == Blank;
    }
}

// ---- Matching ----

bool RegularExpression::MatchPiece(const Piece& piece, size_t& at) {
    switch (piece.kind) {
        case Kind::Letter: {
            const size_t length = MatchLetter(piece.letters, at);
            at += length;
            return length;
        }
        case Kind::Part:
            parts_[piece.part].start = at;
            return true;
        case Kind::PartEnd:
            parts_[piece.part].end = at;
            return true;
        case Kind::SameAsPart: {
            const std::string_view part = TextOf(parts_[piece.part]);
            if (!text_.substr(at, end_ - at).starts_with(part)) return false;
            at += part.size();
            return true;
        }
        default:
            return IsPlace(piece.kind, at);
    }
}

bool RegularExpression::IsNew(const Step& step) {
    if (!remembersSteps_) return true;
    const size_t distance = step.at < start_ ? start_ - step.at : step.at - start_;
    const size_t index = distance * pieces_.size() + step.piece;
    if (index >= tried_.size()) tried_.resize(index + 1);
    const bool isNew = !tried_[index];
    tried_[index] = true;
    return isNew;
}

// Goes on until a piece doesn't match. Where there are two ways, the other one is kept for later.
bool RegularExpression::Follow(Step step) {
    while (step.piece < pieces_.size()) {
        const Piece& piece = pieces_[step.piece];
        if (!piece.isOptional) {
            if (!MatchPiece(piece, step.at)) return false;
            ++step.piece;
            continue;
        }
        if (!IsNew(step)) return false;
        const Step without{step.piece + 1, step.at};
        const size_t length = MatchLetter(piece.letters, step.at);
        if (length) {
            const Step with{piece.isRepeated ? step.piece : step.piece + 1, step.at + length};
            others_.push_back(piece.isLazy ? with : without);
            step = piece.isLazy ? without : with;
        } else {
            step = without;
        }
    }
    parts_[0].end = step.at;
    return true;
}

bool RegularExpression::MatchFrom(size_t start) {
    parts_[0].start = start;
    others_.clear();
    bool matches = Follow({0, start});
    while (!matches && !others_.empty()) {
        const Step step = others_.back();
        others_.pop_back();
        matches = Follow(step);
    }
    return matches;
}

bool RegularExpression::Search(std::string_view text, size_t start, size_t end) {
    if (pieces_.empty()) return false;
    text_ = text;
    start_ = start;
    end_ = std::max(start, end);
    tried_.clear();
    const bool forwards = start < end;
    for (size_t at = start; !MatchFrom(at);) {
        if (forwards ? at >= end : at <= end) return false;
        at = forwards ? at + letters_.First(text.substr(at)).length
                      : at - letters_.Last(text.substr(0, at)).length;
    }
    return true;
}

bool RegularExpression::Matches(std::string_view text, Range range) {
    if (pieces_.empty()) return false;
    text_ = text;
    start_ = range.start;
    end_ = range.end;
    tried_.clear();
    return MatchFrom(range.start) && parts_[0].end == range.end;
}

std::string RegularExpression::Replacement(std::string_view replacement) const {
    std::string text;
    while (!replacement.empty()) {
        const size_t length = letters_.First(replacement).length;
        const char escaped =
            length == 1 && replacement[0] == '\\' && replacement.size() > 1 ? replacement[1] : '\0';
        const bool isPart = escaped >= '0' && escaped <= '9';
        const char control = escaped == '\\' ? '\\' : ControlOfEscape(escaped);
        if (isPart)
            text += TextOf(parts_[escaped - '0']);
        else if (control)
            text += control;
        else
            text += replacement.substr(0, length);
        replacement.remove_prefix(isPart || control ? 2 : length);
    }
    return text;
}
