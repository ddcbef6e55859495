#include "standin/framemaker/files/differences.h"

#include <algorithm>
#include <unordered_map>

namespace framemaker {

namespace {

// Compares all with all where that is little work. Larger series are taken apart at the texts that
// occur once in each of them.
class Comparison {
  public:
    Comparison(std::span<const std::string> older, std::span<const std::string> newer)
        : older_(older), newer_(newer) {}

    void Compare(Difference part) {
        while (part.olderBegin < part.olderEnd && part.newerBegin < part.newerEnd &&
               older_[part.olderBegin] == newer_[part.newerBegin])
            ++part.olderBegin, ++part.newerBegin;
        while (part.olderBegin < part.olderEnd && part.newerBegin < part.newerEnd &&
               older_[part.olderEnd - 1] == newer_[part.newerEnd - 1])
            --part.olderEnd, --part.newerEnd;
        const size_t rows = part.olderEnd - part.olderBegin;
        const size_t columns = part.newerEnd - part.newerBegin;
        constexpr size_t mostCells = 4'000'000;
        if (!rows || !columns)
            Add(part);
        else if (rows <= mostCells / columns)
            CompareAll(part);
        else
            Divide(part);
    }

    std::vector<Difference> found;

  private:
    // Neighbours are one.
    void Add(const Difference& part) {
        if (part.olderBegin == part.olderEnd && part.newerBegin == part.newerEnd) return;
        if (!found.empty() && found.back().olderEnd == part.olderBegin &&
            found.back().newerEnd == part.newerBegin) {
            found.back().olderEnd = part.olderEnd;
            found.back().newerEnd = part.newerEnd;
        } else {
            found.push_back(part);
        }
    }

    void CompareAll(const Difference& part) {
        const size_t rows = part.olderEnd - part.olderBegin;
        const size_t columns = part.newerEnd - part.newerBegin;
        // How many texts are common from a pair of places on.
        std::vector<uint32_t> common((rows + 1) * (columns + 1));
        auto at = [&](size_t row, size_t column) -> uint32_t& {
            return common[row * (columns + 1) + column];
        };
        auto isSame = [&](size_t row, size_t column) {
            return older_[part.olderBegin + row] == newer_[part.newerBegin + column];
        };
        for (size_t row = rows; row-- > 0;)
            for (size_t column = columns; column-- > 0;)
                at(row, column) = isSame(row, column)
                                      ? at(row + 1, column + 1) + 1
                                      : std::max(at(row + 1, column), at(row, column + 1));
        for (size_t row = 0, column = 0; row < rows || column < columns;) {
            if (row < rows && column < columns && isSame(row, column)) {
                ++row, ++column;
                continue;
            }
            const bool isGone =
                column == columns || (row < rows && at(row + 1, column) >= at(row, column + 1));
            const size_t older = part.olderBegin + row, newer = part.newerBegin + column;
            Add({older, older + isGone, newer, newer + !isGone});
            ++(isGone ? row : column);
        }
    }

    struct Occurrence {
        size_t olderCount = 0, older = 0;
        size_t newerCount = 0, newer = 0;
    };
    void Divide(const Difference& part) {
        std::unordered_map<std::string_view, Occurrence> occurrences;
        for (size_t i = part.olderBegin; i < part.olderEnd; ++i) {
            Occurrence& one = occurrences[older_[i]];
            ++one.olderCount;
            one.older = i;
        }
        for (size_t i = part.newerBegin; i < part.newerEnd; ++i) {
            Occurrence& one = occurrences[newer_[i]];
            ++one.newerCount;
            one.newer = i;
        }
        Difference rest = part;
        bool isDivided = false;
        for (size_t i = part.olderBegin; i < part.olderEnd; ++i) {
            const Occurrence& one = occurrences[older_[i]];
            if (one.olderCount != 1 || one.newerCount != 1 || one.newer < rest.newerBegin) continue;
            // A text that has moved far would hide all that it passed.
            constexpr size_t farthest = 1000;
            const size_t olderStep = i - rest.olderBegin, newerStep = one.newer - rest.newerBegin;
            if (std::max(olderStep, newerStep) > std::min(olderStep, newerStep) + farthest)
                continue;
            isDivided = true;
            Compare({rest.olderBegin, i, rest.newerBegin, one.newer});
            rest.olderBegin = i + 1;
            rest.newerBegin = one.newer + 1;
        }
        isDivided ? Compare(rest) : Add(rest);
    }

    std::span<const std::string> older_;
    std::span<const std::string> newer_;
};

}  // namespace

std::vector<Difference> FindDifferences(std::span<const std::string> older,
                                        std::span<const std::string> newer) {
    Comparison comparison(older, newer);
    comparison.Compare({0, older.size(), 0, newer.size()});
    return std::move(comparison.found);
}

}  // namespace framemaker
