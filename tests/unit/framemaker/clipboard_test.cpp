// Copying, cutting and pasting, called as the engine calls the host.
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

enum Flag { removeCells = 2, keepHidden = 4, insertAfter = 8, visibleOnly = 16, replaceCells = 32 };

class Clipboard : public DocumentFixture {
  protected:
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
    void Select(HostId begin, int32_t beginOffset, HostId end, int32_t endOffset) {
        HostSetTextRange(0, document, TextSelection, {{begin, beginOffset}, {end, endOffset}});
    }
    HostId Last() { return Get(Get(Get(document, MainFlowInDoc), FirstTextFrameInFlow), LastPgf); }

    // A table after the first paragraph whose cells hold "a", "b" and so on.
    HostId NewTable(int32_t rows, int32_t columns) {
        HostId table = HostNewTable(document, "", columns, rows, 0, 0, {first, 0});
        char text[] = "a";
        for (HostId cell = FirstCellOf(table); cell; cell = Get(cell, NextCellInTbl)) {
            HostAddText(document, {cell, 0}, text);
            ++*text;
        }
        return table;
    }
    HostId FirstCellOf(HostId table) { return Get(Get(table, FirstRowInTbl), FirstCellInRow); }
    // "ab cd" for two rows.
    std::string CellsOf(HostId table) {
        std::string text;
        for (HostId row = Get(table, FirstRowInTbl); row; row = Get(row, NextRowInTbl)) {
            if (!text.empty()) text += ' ';
            for (HostId cell = Get(row, FirstCellInRow); cell; cell = Get(cell, NextCellInRow)) {
                std::string itsText = TextFrom(Get(cell, FirstPgf));
                text += itsText.empty() ? "." : itsText;
            }
        }
        return text;
    }
};

TEST_F(Clipboard, TextKeepsItsParagraphsAndTheirLook) {
    HostAddText(document, {first, 0}, "one\ntwo\nthree");
    HostId two = Get(first, NextPgfInFlow), three = Last();
    HostSetString(document, two, Name, "Heading");
    Select(first, 1, three, 2);
    EXPECT_EQ(HostCopySelection(document, 0), 0);
    Select(three, 5, three, 5);
    EXPECT_EQ(HostPaste(document, 0), 0);
    EXPECT_EQ(TextFrom(first), "one|two|threene|two|th");
    HostTextRange selection = HostGetTextRange(0, document, TextSelection);
    EXPECT_EQ(selection.begin.object, Last());
    EXPECT_EQ(selection.end.offset, 2);
    EXPECT_EQ(TextAndFree(HostGetString(document, Get(Last(), PrevPgfInFlow), Name)), "Heading");

    Select(first, 1, Last(), 1);
    EXPECT_EQ(HostCutSelection(document, 0), 0);
    EXPECT_EQ(TextFrom(first), "oh");
    Select(first, 0, first, 2);
    EXPECT_EQ(HostPaste(document, 0), 0);
    EXPECT_EQ(TextFrom(first), "ne|two|threene|two|t");
}

TEST_F(Clipboard, TextBringsWhatIsAnchoredInItToOtherDocuments) {
    HostAddText(document, {first, 0}, "xy");
    HostId table = NewTable(1, 2);
    HostId color = HostNewNamedObject(document, ObjectType::Color, "Mine");
    HostSetId(document, table, TblHFColor, color);
    Select(first, 0, first, 2);
    HostCopySelection(document, 0);
    HostId source = document;
    DocumentFixture::SetUp();
    EXPECT_EQ(HostPaste(document, 0), 0);
    framemaker::CloseAndForget(source);
    EXPECT_EQ(TextFrom(first), "x");
    HostId copy = Get(document, FirstTblInDoc);
    EXPECT_EQ(CellsOf(copy), "ab");
    EXPECT_EQ(HostGetTextLocation(document, copy, TextLoc).object, first);
    EXPECT_EQ(Get(copy, TblHFColor), HostGetNamedObject(document, ObjectType::Color, "Mine"));
    EXPECT_EQ(HostGetInt(document, copy, TblNumCols), 2);
}

TEST_F(Clipboard, ElementsFindTheirPlaceInTheTree) {
    HostAddText(document, {first, 0}, "ab");
    HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "Part");
    HostId root = HostNewElement(document, definition, {first, 0});
    HostId part = HostNewElement(document, definition, {first, endOffset});
    HostId second = HostGetTextRange(document, part, TextRange).begin.object;
    HostAddText(document, {second, 1}, "x");
    HostTextRange range = HostGetTextRange(document, part, TextRange);
    HostSetTextRange(0, document, TextSelection, {{first, 2}, range.end});
    EXPECT_EQ(HostCopySelection(document, 0), 0);
    Select(first, 1, first, 1);
    EXPECT_EQ(HostPaste(document, 0), 0);
    EXPECT_EQ(TextFrom(first), "b|xab|x");
    HostId copy = Get(root, FirstChildElement);
    EXPECT_EQ(Get(copy, NextSiblingElement), part);
    EXPECT_EQ(Get(copy, ElementDef), definition);
    EXPECT_EQ(Get(copy, ParentElement), root);
}

TEST_F(Clipboard, ElementsBringTheirDefinitionsToOtherDocuments) {
    HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "Part");
    HostNewSubObject(document, definition, TextFmtRules);
    HostId root = HostNewElement(document, definition, {first, 0});
    HostSetElementRange(0, document, ElementSelection, {{0, root, 0}, {0, 0, 0}});
    EXPECT_EQ(HostCopySelection(document, 0), 0);
    HostId source = document;
    DocumentFixture::SetUp();
    EXPECT_EQ(HostPaste(document, 0), 0);
    framemaker::CloseAndForget(source);
    HostId copy = HostGetNamedObject(document, ObjectType::ElementDef, "Part");
    OwnedRecord<HostIntList> rules(HostGetInts(document, copy, TextFmtRules));
    ASSERT_EQ(rules.record.count, 1u);
    EXPECT_EQ(Get(static_cast<HostId>(rules.record.items[0]), ElementDef), copy);
}

TEST_F(Clipboard, CellsGoWhereTheFlagsSay) {
    struct Case {
        int32_t rows[2], columns[2];  // that are copied from "abc def ghi"
        int32_t target[2];            // where the selection is
        uint32_t flags;
        const char* result;
    };
    for (const Case& one : {
             Case{{0, 0}, {0, 2}, {1, 1}, 0, "abc abc def ghi"},
             Case{{0, 0}, {0, 2}, {1, 1}, insertAfter, "abc def abc ghi"},
             Case{{0, 0}, {0, 2}, {1, 0}, replaceCells, "abc abc ghi"},
             Case{{0, 2}, {1, 1}, {0, 0}, 0, "babc edef hghi"},
             Case{{0, 2}, {1, 1}, {0, 2}, insertAfter, "abcb defe ghih"},
             Case{{0, 1}, {0, 1}, {1, 1}, 0, "abc dab gde"},
             Case{{0, 1}, {0, 1}, {2, 2}, 0, "abc def gha"},
         }) {
        HostId table = NewTable(3, 3);
        HostSelectCells(document, table, one.rows[0], one.rows[1], one.columns[0], one.columns[1]);
        EXPECT_EQ(HostCopySelection(document, 0), 0);
        HostSelectCells(document, table, one.target[0], one.target[0], one.target[1],
                        one.target[1]);
        EXPECT_EQ(HostPaste(document, one.flags), 0);
        EXPECT_EQ(CellsOf(table), one.result);
        HostDeleteObject(document, table);
    }
}

TEST_F(Clipboard, CellsBecomeATableInText) {
    HostId table = NewTable(2, 2);
    for (int32_t left : {0, 1}) {
        HostSelectCells(document, table, 0, 1, left, 1);
        HostCopySelection(document, 0);
        Select(first, 0, first, 0);
        EXPECT_EQ(HostPaste(document, 0), 0);
        HostId copy = Get(document, FirstTblInDoc);
        while (HostId next = Get(copy, NextTblInDoc)) copy = next;
        EXPECT_EQ(CellsOf(copy), left ? "b d" : "ab cd");
        EXPECT_EQ(Get(copy, TopRowSelection), 0u);
        EXPECT_EQ(HostGetTextLocation(document, copy, TextLoc).object, first);
    }
}

TEST_F(Clipboard, ClearedCells) {
    HostId table = NewTable(2, 2);
    HostSelectCells(document, table, 0, 0, 0, 1);
    EXPECT_EQ(HostClearSelection(document, 0), 0);
    EXPECT_EQ(CellsOf(table), ".. cd");
    EXPECT_EQ(HostClearSelection(document, removeCells), 0);
    EXPECT_EQ(CellsOf(table), "cd");
    HostSelectCells(document, table, 0, 0, 0, 0);
    EXPECT_EQ(HostCutSelection(document, removeCells), 0);
    EXPECT_EQ(CellsOf(table), "d");
    HostSelectCells(document, table, 0, 0, 0, 0);
    EXPECT_EQ(HostCutSelection(document, removeCells), 0);
    EXPECT_EQ(HostIsValidObject(document, table), 0);
}

TEST_F(Clipboard, HiddenTextCanStay) {
    HostId condition = HostNewNamedObject(document, ObjectType::CondFmt, "Secret");
    HostSetInt(document, condition, CondFmtIsShown, 0);
    HostAddText(document, {first, 0}, "seen hidden seen");
    int32_t id = static_cast<int32_t>(condition);
    HostPropVal entry{{InCond, nullptr}, {.type = DataType::Ints}};
    entry.value.ints = {1, &id};
    HostSetTextProperty(document, {{first, 5}, {first, 12}}, entry);
    Select(first, 0, first, endOffset);
    HostCopySelection(document, visibleOnly);
    HostClearSelection(document, keepHidden);
    EXPECT_EQ(TextFrom(first), "hidden ");
    Select(first, 0, first, 0);
    HostPaste(document, 0);
    EXPECT_EQ(TextFrom(first), "seen seenhidden ");
}

TEST_F(Clipboard, TheStackBringsOlderContentsBack) {
    HostAddText(document, {first, 0}, "ab");
    Select(first, 0, first, 1);
    HostCopySelection(document, 0);
    HostPushClipboard();
    Select(first, 1, first, 2);
    HostCutSelection(document, 0);
    EXPECT_EQ(HostPopClipboard(), 0);
    HostPaste(document, 0);
    EXPECT_EQ(TextFrom(first), "aa");
    EXPECT_EQ(HostPopClipboard(), HostErrors::BadOperation);
}

TEST_F(Clipboard, NothingIsSelectedOrCopied) {
    session.clipboard = nullptr;
    Select(first, 0, first, 0);
    constexpr int32_t error = HostErrors::BadSelectionForOperation;
    EXPECT_EQ(HostPaste(document, 0), error);
    EXPECT_EQ(HostCopySelection(document, 0), error);
    EXPECT_EQ(HostCutSelection(document, 0), error);
    EXPECT_EQ(HostClearSelection(document, 0), error);

    HostAddText(document, {first, 0}, "x");
    Select(first, 0, first, 1);
    EXPECT_EQ(HostCopySelection(document, 0), 0);
    HostId footnote = HostNewAnchoredObject(document, ObjectType::Fn, {first, 0});
    Select(Get(footnote, FirstPgf), 0, Get(footnote, FirstPgf), 0);
    HostDeleteObject(document, footnote);
    EXPECT_EQ(HostPaste(document, 0), error);
}

}  // namespace
