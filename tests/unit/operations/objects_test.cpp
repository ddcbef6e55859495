#include "host/operations/objects.h"

#include <gtest/gtest.h>

#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "tests/unit/operations/fake_host.h"

namespace {

namespace Property = PropertyCode;

constexpr HostId Document = Object(ObjectType::Doc, 1);

constexpr HostId Cell(int32_t row, int32_t column) {
    return Object(ObjectType::Cell, row * 16 + column);
}
constexpr HostId Row(int32_t row) {
    return Object(ObjectType::Row, row);
}
constexpr HostId Table = Object(ObjectType::Tbl, 1);

// Four rows (1 to 4) of three columns (0 to 2).
class Tables : public testing::Test {
  protected:
    void SetUp() override {
        auto& properties = FakeHost::properties;
        properties[{Table, Property::FirstRowInTbl}] = Row(1);
        properties[{Table, Property::LastRowInTbl}] = Row(4);
        properties[{Table, Property::TblNumCols}] = 3;
        for (int32_t row = 1; row <= 4; ++row) {
            properties[{Row(row), Property::RowTbl}] = Table;
            properties[{Row(row), Property::NextRowInTbl}] = row < 4 ? Row(row + 1) : 0;
            properties[{Row(row), Property::PrevRowInTbl}] = row > 1 ? Row(row - 1) : 0;
            properties[{Row(row), Property::FirstCellInRow}] = Cell(row, 0);
            for (int32_t column = 0; column < 3; ++column) {
                const HostId cell = Cell(row, column);
                const HostId below = row < 4 ? Cell(row + 1, 0) : 0;
                const HostId next = column < 2 ? Cell(row, column + 1) : 0;
                properties[{cell, Property::CellRow}] = Row(row);
                properties[{cell, Property::CellColNum}] = column;
                properties[{cell, Property::NextCellInRow}] = next;
                properties[{cell, Property::NextCellInTbl}] = next ? next : below;
                properties[{cell, Property::PrevCellInRow}] = column ? Cell(row, column - 1) : 0;
            }
        }
        Select(0, 0, 0, 0);
    }
    static void Select(HostId top, HostId bottom, int32_t left, int32_t right) {
        FakeHost::properties[{Table, Property::TopRowSelection}] = top;
        FakeHost::properties[{Table, Property::BottomRowSelection}] = bottom;
        FakeHost::properties[{Table, Property::LeftColNum}] = left;
        FakeHost::properties[{Table, Property::RightColNum}] = right;
    }
    FakeHost host;
};

TEST_F(Tables, HaveCellsAtTheirCorners) {
    EXPECT_EQ(GetFirstCellInTable(Document, Table), Cell(1, 0));
    EXPECT_EQ(GetLastCellInTable(Document, Table), Cell(4, 2));
    EXPECT_EQ(GetPrevCellInTable(Document, Cell(2, 0)), Cell(1, 2));
    EXPECT_EQ(GetPrevCellInTable(Document, Cell(1, 0)), 0u);
    EXPECT_EQ(GetNthCellInRow(Document, Row(2), 3), 0u);
    EXPECT_EQ(GetNthRowInTable(Document, Table, -1), Row(1));
    EXPECT_EQ(GetFirstSelectedCell(Document, Table), 0u);
    EXPECT_EQ(IsCellSelected(Document, Cell(1, 0)), 0);

    FakeHost::properties[{Table, Property::TblNumCols}] = 0;
    EXPECT_EQ(GetLastCellInRow(Document, Row(1)), 0u);
}

TEST_F(Tables, WalkTheSelectedCellsBothWays) {
    Select(Row(2), Row(3), 1, 2);
    EXPECT_EQ(IsCellSelected(Document, Cell(2, 0)), -1);
    EXPECT_EQ(IsCellSelected(Document, Cell(4, 1)), 0);

    const HostId selected[] = {Cell(2, 1), Cell(2, 2), Cell(3, 1), Cell(3, 2)};
    EXPECT_EQ(GetFirstSelectedCell(Document, Table), selected[0]);
    EXPECT_EQ(GetLastSelectedCell(Document, Table), selected[3]);
    for (int32_t i = 0; i < 3; ++i) {
        EXPECT_EQ(GetNextSelectedCell(Document, selected[i]), selected[i + 1]);
        EXPECT_EQ(GetPrevSelectedCell(Document, selected[i + 1]), selected[i]);
    }
    EXPECT_EQ(GetNextSelectedCell(Document, selected[3]), 0u);
    EXPECT_EQ(GetPrevSelectedCell(Document, selected[0]), 0u);
}

TEST(Containers, LeadToPageAndParagraph) {
    FakeHost host;
    const HostId page = Object(ObjectType::BodyPage, 1);
    const HostId pageFrame = Object(ObjectType::UFrame, 2);
    const HostId textFrame = Object(ObjectType::TextFrame, 3);
    const HostId paragraph = Object(ObjectType::Pgf, 4);
    const HostId marker = Object(ObjectType::Marker, 5);
    auto& properties = FakeHost::properties;
    properties[{pageFrame, Property::PageFramePage}] = page;
    properties[{textFrame, Property::FrameParent}] = pageFrame;
    properties[{paragraph, Property::InTextFrame}] = textFrame;
    properties[{marker, Property::TextLoc}] = paragraph;

    for (HostId object : {page, pageFrame, textFrame, paragraph, marker})
        EXPECT_EQ(GetObjectPage(Document, object), page);
    EXPECT_EQ(GetObjectPage(Document, 0), 0u);
    EXPECT_EQ(GetObjectPgf(Document, marker), paragraph);
    EXPECT_EQ(GetObjectPgf(Document, textFrame), 0u);
    EXPECT_EQ(HostError(), 0);
}

TEST(Properties, HaveNoValueOfAnUnknownType) {
    FakeHost host;
    HostTypedValue value;
    GetTypedPropValue(&value, Document, Table, DataType::UBytes, Property::Name);
    EXPECT_EQ(value.type, 0u);
    EXPECT_EQ(HostError(), HostErrors::BadPropType);
}

TEST(TextItems, LeadFromCharactersToPlaces) {
    const HostId first = Object(ObjectType::Pgf, 1);
    const HostId second = Object(ObjectType::Pgf, 2);
    char one[] = "one", two[] = "two", six[] = "six";
    HostTextItem items[] = {{0, TextItemType::String, {one}},
                            {4, TextItemType::String, {two}},  // an anchor stands between them
                            {0, TextItemType::PgfBegin, {.object = second}},
                            {0, TextItemType::String, {six}}};
    const TextItemListValue list = {Document, {4, items}};
    EXPECT_STREQ(HeapText(TextItemsToString(list.list)).get(), "onetwosix");

    int32_t error = 0;
    const TextRangeValue found =
        TextRangeOfChars(list, {Document, first}, 2, 5, &error);  // "etwos"
    EXPECT_EQ(error, 0);
    EXPECT_EQ(found, (TextRangeValue{Document, {{first, 2}, {second, 1}}}));
    TextRangeOfChars(list, {Document, first}, 9, 1, &error);
    EXPECT_EQ(error, -2522);
}

}  // namespace
