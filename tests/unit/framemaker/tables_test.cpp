// Tables, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;
using Ids = std::vector<HostId>;

class Tables : public DocumentFixture {
  protected:
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
    int32_t Number(HostId object, HostProperty property) {
        return HostGetInt(document, object, property);
    }
    HostId NewTable(int32_t columns, int32_t body, int32_t heading, int32_t footing) {
        return HostNewTable(document, "", columns, body, heading, footing, {first, 0});
    }
    Ids Chain(HostId first, HostProperty next) {
        Ids chain;
        for (HostId id = first; id; id = Get(id, next)) chain.push_back(id);
        return chain;
    }
    Ids Rows(HostId table) { return Chain(Get(table, FirstRowInTbl), NextRowInTbl); }
    HostId Cell(HostId table, size_t row, size_t column) {
        return Chain(Get(Rows(table)[row], FirstCellInRow), NextCellInRow)[column];
    }
    // A row of "HBBF" for each table: the parts that its rows belong to.
    std::string Parts(HostId table) {
        std::string parts;
        for (HostId row : Rows(table)) parts += "HBF"[Number(row, RowType)];
        return parts;
    }

    // One letter for each cell, row by row: S for the first cell of a straddle, s for those under
    // it.
    std::string Straddles(HostId table) {
        std::string map;
        for (HostId row : Rows(table)) {
            if (!map.empty()) map += ' ';
            for (HostId cell : Chain(Get(row, FirstCellInRow), NextCellInRow))
                map += Number(cell, CellIsStraddled) ? 's'
                       : Number(cell, CellNumRowsStraddled) * Number(cell, CellNumColsStraddled) > 1
                           ? 'S'
                           : '.';
        }
        return map;
    }
};

TEST_F(Tables, NewTablesHaveTheSizeThatWasAskedFor) {
    struct Case {
        const char* format;
        int32_t columns, body, heading, footing;
        int32_t error;
        const char* parts;
        int32_t columnsMade;
    };
    for (const Case& one :
         {Case{"", 2, 1, 2, 1, 0, "HHBF", 2}, Case{"Format A", -1, -1, -1, -1, 0, "HBBBB", 5},
          Case{"", 3, 0, 1, 0, 0, "H", 3},
          Case{"Narrow", 2, 1, 0, 0, HostErrors::NameNotFound, "", 0},
          Case{"", 0, 1, 0, 0, HostErrors::OutOfRange, "", 0},
          Case{"", 2, -2, 1, 0, HostErrors::OutOfRange, "", 0},
          Case{"", 2000, 1000, 0, 0, HostErrors::OutOfRange, "", 0}}) {
        session.error = 0;
        HostId table = HostNewTable(document, one.format, one.columns, one.body, one.heading,
                                    one.footing, {first, 0});
        EXPECT_EQ(HostError(), one.error);
        EXPECT_EQ(table != 0, one.error == 0);
        if (!table) continue;
        EXPECT_EQ(Parts(table), one.parts);
        EXPECT_EQ(Number(table, TblNumCols), one.columnsMade);
        EXPECT_EQ(TextAndFree(HostGetString(document, table, TblTag)), "Format A");
    }
}

TEST_F(Tables, CellsAreLinkedInAllDirections) {
    HostId table = NewTable(2, 2, 0, 0);
    HostId cells[] = {Cell(table, 0, 0), Cell(table, 0, 1), Cell(table, 1, 0), Cell(table, 1, 1)};
    EXPECT_EQ(Chain(cells[0], NextCellInTbl), Ids(cells, cells + 4));
    EXPECT_EQ(Get(cells[1], CellBelowInCol), cells[3]);
    EXPECT_EQ(Get(cells[2], CellAboveInCol), cells[0]);
    EXPECT_EQ(Get(cells[1], CellBelowInCol), cells[3]);
    EXPECT_EQ(Get(cells[0], CellAboveInCol), 0u);
    EXPECT_EQ(Get(Get(cells[3], CellRow), RowTbl), table);
    EXPECT_EQ(Get(cells[3], CellColumn), HostGetTableColumn(document, table, 1));
    EXPECT_EQ(HostGetTableColumn(document, table, 2), 0u);
    // Through all tables of the text.
    HostId before = NewTable(1, 1, 0, 0);
    EXPECT_EQ(Get(Cell(before, 0, 0), NextCell), cells[0]);
    EXPECT_EQ(Get(cells[0], PrevCell), Cell(before, 0, 0));
    EXPECT_EQ(Get(cells[2], PrevCell), cells[1]);
}

TEST_F(Tables, RowsAreAddedWhereTheyBelong) {
    HostId table = NewTable(1, 1, 1, 0);
    HostId heading = Rows(table)[0], body = Rows(table)[1];
    struct Case {
        HostId row;
        int32_t place, count;
        const char* parts;
    };
    for (const Case& one : {Case{heading, HostConstant::Footing, 1, "HBF"},
                            Case{heading, HostConstant::Heading, 2, "HHHBF"},
                            Case{heading, HostConstant::Body, 1, "HHHBBF"},
                            Case{heading, HostConstant::Above, 1, "HHHHBBF"},
                            Case{body, HostConstant::Below, 1, "HHHHBBBF"}}) {
        EXPECT_EQ(HostAddRows(document, one.row, one.place, one.count), 0);
        EXPECT_EQ(Parts(table), one.parts);
    }
    EXPECT_EQ(Rows(table)[1], heading);
    EXPECT_EQ(Number(table, TblNumRows), 8);
    EXPECT_EQ(HostAddRows(document, body, HostConstant::Left, 1), HostErrors::OutOfRange);
    EXPECT_EQ(HostAddRows(document, body, HostConstant::Below, INT32_MAX), HostErrors::OutOfRange);
    EXPECT_EQ(HostDeleteRows(document, table, body, 4), 0);
    EXPECT_EQ(Parts(table), "HHHH");
    EXPECT_EQ(HostIsValidObject(document, body), 0);
    EXPECT_EQ(HostDeleteRows(document, table, heading, 4), HostErrors::OutOfRange);
}

TEST_F(Tables, ColumnsAreAddedAndDeleted) {
    HostId table = NewTable(2, 2, 0, 0);
    HostId left = Cell(table, 1, 0), right = Cell(table, 1, 1);
    EXPECT_EQ(HostAddColumns(document, table, 0, HostConstant::Right, 2), 0);
    EXPECT_EQ(HostAddColumns(document, table, 0, HostConstant::Left, 1), 0);
    EXPECT_EQ(Number(table, TblNumCols), 5);
    EXPECT_EQ(Number(left, CellColNum), 1);
    EXPECT_EQ(Number(right, CellColNum), 4);
    EXPECT_EQ(Cell(table, 1, 4), right);
    EXPECT_EQ(HostGetMetric(document, table, TblWidth), 5 * 72 << 16);
    EXPECT_EQ(HostAddColumns(document, table, 5, HostConstant::Right, 1), HostErrors::OutOfRange);
    EXPECT_EQ(HostAddColumns(document, table, 0, HostConstant::Right, INT32_MAX),
              HostErrors::OutOfRange);
    EXPECT_EQ(HostDeleteColumns(document, table, 1, 3), 0);
    EXPECT_EQ(Number(right, CellColNum), 1);
    EXPECT_EQ(Get(right, CellColumn), Get(table, LastColumnInTbl));
    EXPECT_EQ(Number(Get(table, LastColumnInTbl), ColumnNum), 1);
    EXPECT_EQ(HostIsValidObject(document, left), 0);
    EXPECT_EQ(HostDeleteColumns(document, table, 1, 2), HostErrors::OutOfRange);
    EXPECT_EQ(HostDeleteColumns(document, table, 0, 2), HostErrors::OutOfRange);
}

TEST_F(Tables, StraddlesFollowRowsAndColumns) {
    HostId table = NewTable(3, 4, 0, 0);
    EXPECT_EQ(HostStraddleCells(document, Cell(table, 1, 1), 2, 2), 0);
    EXPECT_EQ(Straddles(table), "... .Ss .ss ...");
    EXPECT_EQ(HostStraddleCells(document, Cell(table, 0, 0), 2, 2), HostErrors::OutOfRange);
    EXPECT_EQ(HostStraddleCells(document, Cell(table, 3, 2), 1, 2), HostErrors::OutOfRange);

    HostAddRows(document, Rows(table)[1], HostConstant::Below, 1);
    HostAddColumns(document, table, 2, HostConstant::Left, 1);
    HostAddColumns(document, table, 1, HostConstant::Left, 1);
    EXPECT_EQ(Straddles(table), "..... ..Sss ..sss ..sss .....");
    HostDeleteColumns(document, table, 1, 2);
    HostDeleteRows(document, table, Rows(table)[0], 2);
    EXPECT_EQ(Straddles(table), ".Ss .ss ...");

    EXPECT_EQ(HostUnstraddleCells(document, Cell(table, 1, 2), 1, 1), 0);
    EXPECT_EQ(Straddles(table), "... ... ...");
}

TEST_F(Tables, AStraddleHoldsTheTextOfItsCells) {
    HostId table = NewTable(2, 1, 0, 0);
    HostId left = Cell(table, 0, 0), right = Cell(table, 0, 1);
    HostId moved = Get(right, FirstPgf);
    HostAddText(document, {moved, 0}, "right");
    HostStraddleCells(document, left, 1, 2);
    EXPECT_EQ(Get(left, LastPgf), moved);
    EXPECT_NE(Get(right, FirstPgf), 0u);
}

TEST_F(Tables, ElementsOfStraddledCellsStandInOneTree) {
    HostId table = NewTable(2, 1, 0, 0);
    HostId left = Cell(table, 0, 0), right = Cell(table, 0, 1);
    HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "Part");
    HostId root = HostNewElement(document, definition, {left, 0});
    HostId moved = HostNewElement(document, definition, {right, 0});
    HostStraddleCells(document, left, 1, 2);
    EXPECT_EQ(Get(left, HighestLevelElement), root);
    EXPECT_EQ(Get(root, FirstChildElement), moved);
    EXPECT_EQ(Get(right, HighestLevelElement), 0u);
    EXPECT_EQ(HostGetTextRange(document, root, TextRange).end.object, Get(left, LastPgf));
}

TEST_F(Tables, FootnotesFollowEachOtherThroughTheCells) {
    HostId table = NewTable(2, 2, 0, 0);
    EXPECT_EQ(Get(table, FirstFn), 0u);
    Ids notes;
    for (HostId cell : {Cell(table, 0, 1), Cell(table, 1, 0), Cell(table, 1, 0)})
        notes.push_back(HostNewAnchoredObject(document, ObjectType::Fn, {cell, endOffset}));
    EXPECT_EQ(Chain(Get(table, FirstFn), NextFn), notes);
    EXPECT_EQ(Get(notes[1], PrevFn), notes[0]);
    EXPECT_EQ(Get(Get(first, InTextFrame), FirstCell), Cell(table, 0, 0));
    EXPECT_EQ(Get(notes[0], InTextFrame), Get(first, InTextFrame));
}

TEST_F(Tables, SelectedCells) {
    HostId table = NewTable(3, 3, 0, 0);
    EXPECT_EQ(HostSelectCells(document, table, 1, 2, 0, 1), 0);
    EXPECT_EQ(Get(document, SelectedTbl), table);
    EXPECT_EQ(Get(table, TopRowSelection), Rows(table)[1]);
    EXPECT_EQ(Get(table, BottomRowSelection), Rows(table)[2]);
    EXPECT_EQ(Number(table, RightColNum), 1);
    EXPECT_EQ(Get(table, LastColumnInSelection), HostGetTableColumn(document, table, 1));
    EXPECT_EQ(HostSelectCells(document, table, 1, 3, 0, 1), HostErrors::OutOfRange);
    EXPECT_EQ(HostSelectCells(document, table, INT32_MIN, 0, 0, 0), 0);
    EXPECT_EQ(Number(table, RightColNum), 2);
    HostDeleteObject(document, table);
    EXPECT_EQ(Get(document, SelectedTbl), 0u);
}

TEST_F(Tables, PartsAreDeletedOnlyAsWholeRowsAndColumns) {
    HostId table = NewTable(2, 2, 0, 0);
    EXPECT_EQ(HostDeleteObject(document, Cell(table, 0, 0)), HostErrors::BadDelete);
    EXPECT_EQ(HostDeleteObject(document, Rows(table)[0]), 0);
    EXPECT_EQ(HostDeleteObject(document, Get(table, FirstColumnInTbl)), 0);
    EXPECT_EQ(Chain(Cell(table, 0, 0), NextCellInTbl).size(), 1u);
    EXPECT_EQ(HostDeleteObject(document, Rows(table)[0]), HostErrors::OutOfRange);
}

TEST_F(Tables, TablesGoWithTheirAnchorAndAllOfTheirParts) {
    HostId table = NewTable(2, 2, 1, 0);
    HostId parts[] = {Rows(table)[0], Cell(table, 1, 1), Get(table, FirstColumnInTbl),
                      Get(Cell(table, 1, 1), FirstPgf)};
    EXPECT_EQ(HostDeleteObject(document, table), 0);
    for (HostId part : parts) EXPECT_EQ(HostIsValidObject(document, part), 0);
    EXPECT_EQ(Get(document, FirstTblInDoc), 0u);
}

}  // namespace
