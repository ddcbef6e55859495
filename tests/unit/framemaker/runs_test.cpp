// A text of a thousand runs, in blocks, is the same as one character after the other.
#include <random>

#include "standin/framemaker/documents/runs.h"
#include "tests/unit/framemaker/host_fixture.h"

namespace {

using namespace framemaker;

struct Character {
    char text;  // 0 for a marker
    HostId marker;
    int32_t size;

    bool operator==(const Character&) const = default;
};
using Characters = std::vector<Character>;

PropertyBag LookOf(int32_t size) {
    PropertyBag look;
    look.Set(PropertyCode::FontSize, Value::Integer(size));
    return look;
}
int32_t SizeOf(const PropertyBag& look) {
    return look.Find(PropertyCode::FontSize)->Record().integer;
}

template <class Range>
Characters Spell(const Range& runs) {
    Characters all;
    for (const Run& run : runs) {
        if (run.item) all.push_back({0, run.object, SizeOf(run.properties)});
        for (char text : run.text) all.push_back({text, 0, SizeOf(run.properties)});
    }
    return all;
}

bool AreJoined(const Runs& runs) {
    const Run* last = nullptr;
    for (const Run& run : runs.All()) {
        if (last && !run.item && !last->item && run.properties == last->properties) return false;
        last = &run;
    }
    return true;
}

class LongText : public HostFixture {};

TEST_F(LongText, IsTheSameInBlocks) {
    std::mt19937 random;
    auto below = [&](size_t limit) { return static_cast<int32_t>(random() % limit); };
    Runs runs;
    Characters text;
    HostId markers = 0;
    for (int step = 0; step < 1500; ++step) {
        const int32_t begin = below(text.size() + 1);
        const int32_t end = begin + below(std::min<size_t>(text.size() - begin, 300) + 1);
        const int32_t size = below(3);
        const auto first = text.begin() + begin, last = text.begin() + end;
        if (step % 100 == 0) {
            EXPECT_EQ(Spell(runs.Copy(begin, end)), Characters(first, last));
            EXPECT_EQ(Spell(runs.Cut(begin, end)), Characters(first, last));
            text.erase(first, last);
        } else if (step % 100 == 1) {
            runs.ChangeProperties(begin, end, [&](PropertyBag& look) { look = LookOf(size); });
            for (auto each = first; each != last; ++each) each->size = size;
        } else {
            std::vector more{framemaker::Run::Of("ab", LookOf(size))};
            for (int count = below(4); count > 0; --count)
                more.push_back(
                    framemaker::Run::Item(TextItemType::MarkerAnchor, ++markers, LookOf(size)));
            const Characters added = Spell(more);
            text.insert(first, added.begin(), added.end());
            runs.Insert(begin, std::move(more));
        }
        ASSERT_EQ(runs.Length(), std::ssize(text)) << "step " << step;
        ASSERT_EQ(Spell(runs.All()), text) << "step " << step;
        ASSERT_TRUE(AreJoined(runs)) << "step " << step;
        if (text.empty()) continue;
        const int32_t at = below(text.size());
        EXPECT_EQ(SizeOf(runs.PropertiesAt(at)), text[at].size);
        EXPECT_EQ(runs.Find(TextItemType::MarkerAnchor, text[at].marker),
                  text[at].marker ? at : -1);
        const Runs::Found marker = runs.FindBefore(at, TextItemType::MarkerAnchor);
        const auto before = std::find_if(text.rend() - at, text.rend(),
                                         [](const Character& each) { return each.marker; });
        EXPECT_EQ(marker.run ? marker.offset : -1, text.rend() - before - 1);
    }
    EXPECT_GT(std::ranges::distance(runs.All()), 1000);
}

}  // namespace
