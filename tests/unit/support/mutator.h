// Changes texts at random, and always in the same way unless --gtest_random_seed asks for another:
// bytes of a std::string, or words of a std::vector<std::string>.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

template <class Text>
class Mutator {
  public:
    // `pieces` are worth a try anywhere.
    Mutator(std::vector<Text> samples, std::vector<Text> pieces)
        : samples_(std::move(samples)), pieces_(std::move(pieces)) {}

    // The limit must not be 0, since the remainder would divide by it. Samples, pieces and both
    // vectors therefore have to be non-empty.
    size_t Below(size_t limit) { return random_() % limit; }
    const Text& Sample() { return Pick(samples_); }
    Text Next() {
        Text text = Sample();
        Change(text, 1 + Below(6));
        return text;
    }
    // Stops early once a change has emptied the text, because ChangeOnce needs an element to pick
    // a place.
    void Change(Text& text, size_t changes) {
        for (; changes > 0 && !text.empty(); --changes) ChangeOnce(text);
    }

  private:
    const Text& Pick(const std::vector<Text>& texts) { return texts[Below(texts.size())]; }

    void ChangeOnce(Text& text) {
        const auto place = text.begin() + Below(text.size());
        const Text& other = Sample();
        switch (Below(6)) {
            case 0:
                *place = other[Below(other.size())];
                break;
            case 1:
                // Removes at most 39 elements, and possibly none: with 3 left after the place,
                // Below(3) gives 0 to 2.
                text.erase(place, place + Below(std::min<size_t>(40, text.end() - place)));
                break;
            case 2:
                // The copy is needed because inserting a range of a container into itself isn't
                // allowed.
                Insert(text, place, Text(text));
                break;
            case 3:
                text.erase(place, text.end());
                break;
            case 4: {
                const Text& piece = Pick(pieces_);
                text.insert(place, piece.begin(), piece.end());
                break;
            }
            case 5:
                Insert(text, place, other);
        }
    }
    void Insert(Text& text, typename Text::iterator place, const Text& source) {
        // Takes a run of at most 39 elements that starts inside the source, so the source must
        // have at least one.
        const auto begin = source.begin() + Below(source.size());
        text.insert(place, begin, begin + Below(std::min<size_t>(40, source.end() - begin)));
    }

    std::vector<Text> samples_;
    std::vector<Text> pieces_;
    // Without the flag the seed is 20000; a flag of 5 makes it 20005.
    std::mt19937 random_{20'000u + GTEST_FLAG_GET(random_seed)};
};
