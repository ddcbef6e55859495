// Where two series of texts differ: the paragraphs of two documents, or the words of two
// paragraphs.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <vector>

namespace framemaker {

// What stood from `begin` to `end` in the older series became what stands there in the newer one.
struct Difference {
    size_t olderBegin, olderEnd;
    size_t newerBegin, newerEnd;
};
std::vector<Difference> FindDifferences(std::span<const std::string> older,
                                        std::span<const std::string> newer);

}  // namespace framemaker
