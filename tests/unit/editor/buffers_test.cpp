#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

#include "editor/core/open_buffers.h"
#include "editor/files/recent_files.h"
#include "editor/files/text_layout.h"

namespace {

// Two plain lists say what the table should be.
struct TableModel {
    std::vector<std::string> open{""}, used{""};
    size_t current = 0;

    void Touch(const std::string& name) {
        std::erase(used, name);
        used.insert(used.begin(), name);
    }
};

TEST(OpenBufferTable, KeepsTheOrderOfTabsAndOfUse) {
    std::mt19937 random(7);
    OpenBufferTable table;
    table.Allocate(6);
    TableModel model;
    int made = 0;
    for (int step = 0; step < 20000; ++step) {
        const int action = random() % 4;
        if (action == 0 && table.HasFreeBufferSlot()) {
            const std::string name = "C:\\" + std::to_string(++made);
            table.Add();
            table.ShownBuffer().path = name;
            if (!table.ShownBuffer().document) table.ShownBuffer().document = made;
            model.open.push_back(name);
            model.current = model.open.size() - 1;
            model.Touch(name);
        } else if (action == 1 && table.Length() > 1) {
            table.RemoveCurrent();
            const std::string name = model.open[model.current];
            std::erase(model.open, name);
            std::erase(model.used, name);
            model.current = std::min(model.current, model.open.size() - 1);
            model.Touch(model.open[model.current]);
        } else if (action == 2) {
            const int32_t index = random() % table.Length();
            table.MakeCurrent(index);
            table.MoveToTop(index);
            model.current = index;
            model.Touch(model.open[index]);
        } else {
            const size_t steps = random() % 4;
            for (size_t i = 0; i < steps; ++i) table.MakeCurrent(table.NextInUseOrder(1));
            table.CommitUseOrder();
            const std::string name = model.used[steps % model.used.size()];
            if (steps) model.current = std::ranges::find(model.open, name) - model.open.begin();
            model.Touch(name);
            table.MakeCurrent(static_cast<int32_t>(model.current));
        }
        ASSERT_EQ(static_cast<size_t>(table.Length()), model.open.size());
        ASSERT_EQ(static_cast<size_t>(table.CurrentIndex()), model.current);
        for (int32_t i = 0; i < table.Length(); ++i)
            ASSERT_EQ(table[i].path.Text(), model.open[i]) << step;
    }
    // No document was lost or given to two buffers.
    std::set<intptr_t> documents;
    for (int32_t i = 0; i < table.Size(); ++i)
        EXPECT_TRUE(!table[i].document || documents.insert(table[i].document).second);
}

TEST(RecentFiles, KeepTheLatestTen) {
    RecentFiles files;
    for (int i = 1; i <= 11; ++i) files.Push("C:\\" + std::to_string(i), {});
    EXPECT_EQ(files.Count(), 10);
    EXPECT_EQ(files[0].path.Text(), "C:\\11");
    EXPECT_EQ(files[9].path.Text(), "C:\\2");
    files.Push("c:\\5", {3, 4});
    EXPECT_EQ(files.Count(), 10);
    EXPECT_EQ(files[0].view.selectionEnd, 4);
    EXPECT_EQ(files[9].path.Text(), "C:\\2");
    files.Drop("C:\\5");
    files.Drop("");
    files.Push("untitled", {});
    EXPECT_EQ(files.Count(), 9);
}

TEST(TextLayout, IsGuessed) {
    struct Case {
        const char* text;
        std::optional<int32_t> eolMode, indentation;
    };
    for (const Case& each :
         std::initializer_list<Case>{{"", {}, {}},
                                     {"a\r\nb\nc\n", EolMode::Lf, {}},
                                     {"a\r\nb\r\nc\r", EolMode::CrLf, {}},
                                     {"a\r\n\rb\r", EolMode::Cr, {}},
                                     {"a\r\nb\rc\n", {}, {}},
                                     {"a\n    b\n        c\n            d", EolMode::Lf, 4},
                                     {"a\n\tb\n\t\tc\n  d\n", EolMode::Lf, 0},
                                     {"a\n                    b\n", EolMode::Lf, {}},
                                     {"a\n  b\n  c\n   \n  d\ne", EolMode::Lf, 2}}) {
        EXPECT_EQ(MostFrequentEolMode(CountLineEndKinds(each.text)), each.eolMode) << each.text;
        EXPECT_EQ(MostFrequentIndentation(each.text), each.indentation) << each.text;
    }
}

}  // namespace
