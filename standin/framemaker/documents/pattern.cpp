/*
 * Turns an expression into a small program and runs that over a text. PatternCompiler reads by
 * recursive descent, from Alternatives through Sequence and Repeated to Single, and appends
 * instructions whose targets are absolute positions in the program; wildcards are first rewritten
 * as an expression. FindAll keeps a list of threads in order of preference and moves them on
 * together, character by character, while Follow takes them through the instructions that need no
 * character. Case is folded on both sides: in the sets when compiling, in the text when searching.
 */
#include "standin/framemaker/documents/pattern.h"

#include <algorithm>
#include <string>
#include <utility>

#include "hostkit/characters.h"

namespace framemaker {

namespace {

// The highest code point of Unicode. Texts may hold greater values, which no set matches.
constexpr char32_t lastCharacter = 0x10FFFF;

bool IsWordCharacter(char32_t character) {
    return character == '_' || HostIsLetterOrDigitCode(character);
}
// The ends of the text count as no word: "ab c" has edges at 0, 2, 3 and 4.
bool IsWordEdge(std::u32string_view text, size_t position) {
    const bool before = position > 0 && IsWordCharacter(text[position - 1]);
    const bool behind = position < text.size() && IsWordCharacter(text[position]);
    return before != behind;
}

}  // namespace

// Reads an expression and writes its program, each part behind the one before.
class PatternCompiler {
  public:
    PatternCompiler(std::u32string_view expression, bool mindCase) : rest_(expression) {
        // Must be set before compiling, since Folded() asks for it with each character.
        pattern_.mindCase_ = mindCase;
    }

    std::optional<Pattern> Compile() {
        Alternatives();
        Add(Pattern::Step::Match);
        // Something is left over when a ")" has no "(": Sequence stops there and nobody takes it.
        if (hasFailed_ || !rest_.empty()) return std::nullopt;
        return std::move(pattern_);
    }

  private:
    using Step = Pattern::Step;
    using Set = Pattern::Set;
    using Instruction = Pattern::Instruction;
    using Program = std::vector<Instruction>;

    // Bounds multiply when they are nested: "(a{1000}){1000}" would ask for a million copies.
    static constexpr size_t mostInstructions = 20000;
    // Groups are read by recursion, so this limits the depth of the stack.
    static constexpr int deepest = 200;

    size_t Size() const { return pattern_.program_.size(); }
    void Add(Step step, size_t next = 0, size_t otherwise = 0) {
        // After a failure nothing more is written and Size() stands still, so loops and later
        // accesses must look at hasFailed_.
        if (Size() > mostInstructions) hasFailed_ = true;
        if (!hasFailed_) pattern_.program_.push_back({step, next, otherwise});
    }
    void AddSet(Set set) {
        pattern_.sets_.push_back(std::move(set));
        // Goes on with the instruction behind it. The number of the set travels in `otherwise`, so
        // copies of the instruction share one set.
        Add(Step::Set, Size() + 1, pattern_.sets_.size() - 1);
    }
    bool Take(char32_t character) {
        if (!rest_.starts_with(character)) return false;
        rest_.remove_prefix(1);
        return true;
    }
    char32_t TakeOne() {
        if (rest_.empty()) {
            // The expression ends where a character is needed, as behind a single "\" or in an
            // open "[".
            hasFailed_ = true;
            return 0;
        }
        const char32_t character = rest_[0];
        rest_.remove_prefix(1);
        return character;
    }

    // What was written from `begin` on is taken out, to be written again elsewhere.
    Program Cut(size_t begin) {
        if (begin > Size()) return {};
        Program cut(pattern_.program_.begin() + begin, pattern_.program_.end());
        pattern_.program_.resize(begin);
        return cut;
    }
    void Paste(const Program& part, size_t from) {
        // Targets move with the part: cut from 3 and pasted at 7, a next of 4 becomes 8. Only a
        // fork has a second target; the number of a set must stay as it is.
        const size_t shift = Size() - from;
        for (const Instruction& one : part) {
            const bool isFork = one.step == Step::Fork;
            Add(one.step, one.next + shift, isFork ? one.otherwise + shift : one.otherwise);
        }
    }

    void Alternatives() {
        if (++depth_ > deepest) hasFailed_ = true;
        const size_t begin = Size();
        Sequence();
        while (!hasFailed_ && Take('|')) {
            const Program first = Cut(begin);
            // "a|b" becomes 0: fork to 1 or 3, 1: a, 2: jump to 4, 3: b. The left side is
            // preferred. With a third alternative all of this is cut again and becomes the left
            // side of a new fork.
            Add(Step::Fork, begin + 1, begin + first.size() + 2);
            Paste(first, begin);
            const size_t jump = Size();
            Add(Step::Jump);
            Sequence();
            // The target of the jump is known only now that the right side is written. After a
            // failure the jump itself may not be there.
            if (!hasFailed_) pattern_.program_[jump].next = Size();
        }
        --depth_;
    }
    void Sequence() {
        while (!hasFailed_ && !rest_.empty() && rest_[0] != '|' && rest_[0] != ')') Repeated();
    }

    void Repeated() {
        const size_t begin = Size();
        Single();
        constexpr int32_t unlimited = -1;
        // A loop, as a repetition can be repeated: "a{2}{3}" takes the two copies as one part and
        // makes six.
        while (!hasFailed_ && !rest_.empty()) {
            int32_t least = 0, most = unlimited;
            if (Take('+'))
                least = 1;
            else if (Take('?'))
                most = 1;
            else if (!Take('*') && !TakeBounds(least, most))
                return;
            const bool isLazy = Take('?');
            Repeat(Cut(begin), begin, least, most, isLazy);
        }
    }
    // "{2}", "{2,}", "{2,5}"; anything else in braces is text.
    bool TakeBounds(int32_t& least, int32_t& most) {
        // Reads from a copy, so that for text such as "{x}" nothing has been taken when this
        // returns false.
        std::u32string_view text = rest_;
        auto number = [&](int32_t& value) {
            const size_t before = text.size();
            value = 0;
            // Capped at each digit, so that a long number can't overflow.
            for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1))
                value = std::min<int32_t>(value * 10 + (text[0] - '0'), mostInstructions);
            return text.size() != before;
        };
        if (!text.starts_with(U'{')) return false;
        text.remove_prefix(1);
        if (!number(least)) return false;
        most = least;
        if (text.starts_with(U',')) {
            text.remove_prefix(1);
            // For "{2,}", where no digits follow the comma; number() has set it to 0.
            if (!number(most)) most = -1;
        }
        if (!text.starts_with(U'}')) return false;
        rest_ = text.substr(1);
        // Bounds the wrong way round, such as "{5,2}", make the whole pattern fail instead of
        // being text.
        hasFailed_ = hasFailed_ || (most >= 0 && most < least);
        return true;
    }
    // "a{2,4}" is written as two copies and two optional ones. For "{0}" nothing is written and
    // the part is gone.
    void Repeat(const Program& part, size_t from, int32_t least, int32_t most, bool isLazy) {
        auto fork = [&](size_t inside, size_t behind) {
            // The first way of a fork is the preferred one, so lazy and greedy differ only in the
            // order.
            isLazy ? Add(Step::Fork, behind, inside) : Add(Step::Fork, inside, behind);
        };
        for (int32_t i = 0; i < least && !hasFailed_; ++i) Paste(part, from);
        if (most < 0) {
            const size_t begin = Size();
            // "a*" at 0 becomes 0: fork to 1 or 3, 1: a, 2: jump to 0. "a+" has one more copy in
            // front.
            fork(begin + 1, begin + part.size() + 2);
            Paste(part, from);
            Add(Step::Jump, begin);
        }
        for (int32_t i = least; i < most && !hasFailed_; ++i) {
            fork(Size() + 1, Size() + part.size() + 1);
            Paste(part, from);
        }
    }

    void Single() {
        const char32_t character = TakeOne();
        switch (character) {
            case '(':
                // "(?:" is the same as "(", since groups are not remembered; other uses of "(?"
                // fail.
                if (Take('?') && !Take(':')) hasFailed_ = true;
                Alternatives();
                hasFailed_ = !Take(')') || hasFailed_;
                return;
            case '[':
                return AddSet(TakeSet());
            case '.':
                return AddSet({{{0, lastCharacter}}});
            case '^':
                return Add(Step::Begin, Size() + 1);
            case '$':
                return Add(Step::End, Size() + 1);
            case '\\':
                return Escaped();
            // There is nothing before it to repeat, as at the start or behind "(" or "|".
            case '*':
            case '+':
            case '?':
                hasFailed_ = true;
                return;
            default:
                // A mere character is a set of one, so that the search has a single kind of step
                // that takes characters.
                return AddSet({{{Folded(character), Folded(character)}}});
        }
    }
    char32_t Folded(char32_t character) const {
        return pattern_.mindCase_ ? character : HostFoldCaseCode(character);
    }

    // False for a mere character.
    static bool IsClass(char32_t letter, Set& set) {
        switch (letter | 0x20) {
            case 'd':
                set.ranges = {{'0', '9'}};
                break;
            case 's':
                set.ranges = {
                    {'\x08', '\r'}, {0x10, 0x14}, {' ', ' '}, {0xA0, 0xA0}, {0x2000, 0x200A}};
                break;
            case 'w':
                // A fixed table, whereas word edges ask the host about letters and digits; the two
                // need not agree on each character.
                set.ranges = {{'0', '9'},
                              {'A', 'Z'},
                              {'_', '_'},
                              {'a', 'z'},
                              {0xAA, 0xAA},
                              {0xB5, 0xB5},
                              {0xBA, 0xBA},
                              {0xC0, 0xD6},
                              {0xD8, 0xF6},
                              {0xF8, 0x1FFF},
                              {0x2C00, lastCharacter}};
                break;
            default:
                return false;
        }
        // The bit 0x20 tells small letters from capitals: "\D" has the ranges of "\d", inverted.
        set.isInverted = !(letter & 0x20);
        return true;
    }
    char32_t Control(char32_t letter) const {
        switch (letter) {
            case 't':
                return '\x08';  // the host's tab
            case 'n':
                return '\x09';  // and its end of a line
            default:
                // Other escaped characters stand for themselves, such as "\." for a dot.
                return Folded(letter);
        }
    }
    void Escaped() {
        const char32_t letter = TakeOne();
        Set set;
        if (letter == 'b' || letter == 'B')
            return Add(letter == 'b' ? Step::WordEdge : Step::NoWordEdge, Size() + 1);
        if (!IsClass(letter, set)) set.ranges = {{Control(letter), Control(letter)}};
        AddSet(std::move(set));
    }

    Set TakeSet() {
        Set set{.ranges = {}, .isInverted = Take('^')};
        // A "]" in first place is a member: "[]a]" holds "]" and "a". Without a closing "]"
        // TakeOne() fails at the end and stops the loop.
        for (bool isFirst = true; !hasFailed_ && (isFirst || !Take(']')); isFirst = false) {
            char32_t first = TakeOne();
            Set inner;
            if (first == '\\') {
                first = TakeOne();
                if (IsClass(first, inner)) {
                    // The set has one inversion for all its ranges, so "\D" can't be one member
                    // among others.
                    hasFailed_ = hasFailed_ || inner.isInverted;
                    set.ranges.insert(set.ranges.end(), inner.ranges.begin(), inner.ranges.end());
                    continue;
                }
                first = Control(first);
            }
            char32_t last = first;
            // A "-" right before the "]" is a member, not a range: "[a-]" holds "a" and "-".
            if (rest_.size() > 1 && rest_[0] == '-' && rest_[1] != ']') {
                TakeOne();
                last = TakeOne();
                if (last == '\\') last = Control(TakeOne());
            }
            set.ranges.push_back({Folded(first), Folded(last)});
        }
        return set;
    }

    std::u32string_view rest_;
    Pattern pattern_;
    // Once set it is never taken back, and Compile() then returns nothing.
    bool hasFailed_ = false;
    int depth_ = 0;
};

std::optional<Pattern> Pattern::FromExpression(std::u32string_view expression, bool mindCase) {
    return PatternCompiler(expression, mindCase).Compile();
}

// "colo?r*" becomes "colo\wr\w*", and "a|b" becomes "a\W+b".
std::optional<Pattern> Pattern::FromWildcards(std::u32string_view wildcards, bool mindCase) {
    std::u32string expression;
    bool isInSet = false;
    for (char32_t character : wildcards) {
        if (isInSet) {
            // In a set of wildcards the backslash is an ordinary character, so it is doubled for
            // the compiler.
            if (character == '\\') expression += character;
            isInSet = character != ']';
            expression += character;
        } else if (character == '[') {
            isInSet = true;
            expression += character;
        } else if (character == '*') {
            expression += U"\\w*";
        } else if (character == '?') {
            expression += U"\\w";
        } else if (character == '|') {
            expression += U"\\W+";
        } else if (character == '^' || character == '$') {
            expression += character;
        } else {
            // Letters and digits must stay bare, since a backslash would turn "d" or "b" into
            // something else.
            if (!HostIsLetterOrDigitCode(character)) expression += '\\';
            expression += character;
        }
    }
    return FromExpression(expression, mindCase);
}

// ---- Searching ----

bool Pattern::Contains(const Set& set, char32_t character) const {
    // Checked before the inversion, or "[^a]" would match such values.
    if (character > lastCharacter) return false;  // what stands for no character at all
    const bool isIn = std::ranges::any_of(set.ranges, [=](const Range& range) {
        return character >= range.first && character <= range.last;
    });
    return isIn != set.isInverted;
}

// To all instructions that wait for a character, the preferred ones first.
void Pattern::Follow(std::vector<Thread>& threads, std::vector<size_t>& seen, size_t round,
                     Thread thread, std::u32string_view text, size_t position) const {
    std::vector<size_t> open{thread.at};
    while (!open.empty()) {
        const size_t at = open.back();
        open.pop_back();
        // Each instruction is entered once in a round, by the most preferred way. This also ends
        // loops that take no character, as in "(a*)*".
        if (std::exchange(seen[at], round) == round) continue;
        const Instruction& one = program_[at];
        switch (one.step) {
            case Step::Fork:
                // Pushed first and so popped last: the preferred way is followed to its end before
                // this one.
                open.push_back(one.otherwise);
                open.push_back(one.next);
                break;
            case Step::Jump:
                open.push_back(one.next);
                break;
            case Step::Begin:
                if (position == 0) open.push_back(one.next);
                break;
            case Step::End:
                if (position == text.size()) open.push_back(one.next);
                break;
            case Step::WordEdge:
            case Step::NoWordEdge:
                if (IsWordEdge(text, position) == (one.step == Step::WordEdge))
                    open.push_back(one.next);
                break;
            default:
                // Sets and matches stay in the list until FindAll looks at them.
                threads.push_back({at, thread.begin});
        }
    }
}

std::vector<Pattern::Span> Pattern::FindAll(std::u32string_view text) const {
    std::vector<Span> found;
    std::vector<Thread> threads, next;
    // Rounds count from 1, so 0 means not seen yet.
    std::vector<size_t> seen(program_.size(), 0);
    size_t round = 0;
    for (size_t from = 0; from < text.size();) {
        std::optional<Span> match;
        threads.clear();
        ++round;
        // Runs up to the end of the text itself, where a match or "$" can still come.
        for (size_t position = from; position <= text.size(); ++position) {
            // An earlier begin goes before a later one.
            if (!match) Follow(threads, seen, round, {0, position}, text, position);
            if (threads.empty() && match) break;
            next.clear();
            // This round also holds for the start at the next position, so a later begin can't add
            // an instruction that an earlier one has reached.
            ++round;
            for (const Thread& thread : threads) {
                const Instruction& one = program_[thread.at];
                if (one.step == Step::Match) {
                    if (thread.begin == position) continue;  // it holds nothing
                    // Preferred threads have moved on before this and may still replace the match:
                    // "a+" in "aaa" finds 0 to 1, then 0 to 2, then 0 to 3.
                    match = Span{thread.begin, position};
                    break;  // those behind are less preferred
                }
                if (position == text.size()) continue;
                const char32_t character = text[position];
                if (Contains(sets_[one.otherwise], mindCase_ || character > lastCharacter
                                                       ? character
                                                       : HostFoldCaseCode(character)))
                    Follow(next, seen, round, {one.next, thread.begin}, text, position + 1);
            }
            threads.swap(next);
        }
        // Every later begin has been tried on the way, so there is nothing more to find.
        if (!match) break;
        found.push_back(*match);
        // Matches hold at least one character, so this moves on. The text isn't cut: "^" and word
        // edges still see what lies before.
        from = match->end;
    }
    return found;
}

}  // namespace framemaker
