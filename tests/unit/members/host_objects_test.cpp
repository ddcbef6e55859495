// Members of FrameMaker's objects, in a document of the stand-in host.
#include "tests/unit/framemaker/document_fixture.h"
#include "tests/unit/members/member_fixture.h"

namespace {

// An expression and the text it must give, or "Null", or "error" with its code.
struct Case {
    const char* expression;
    const char* result;
};

class HostMembers : public DocumentFixture {
  protected:
    // Runs once before the first test of the suite. The document itself belongs to each test.
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
    // One script serves all cases, since these expressions only read. The variables of the set-up
    // are therefore the same objects throughout.
    void Check(std::span<const Case> cases, const char* setUp) {
        ScriptRun script(setUp);
        for (const Case& c : cases)
            EXPECT_EQ(TextOfExpression(script, c.expression), c.result) << c.expression;
    }
};

// Inside an expression, = compares, so vPgf.Doc = vDoc gives 1. Names ignore case. An unknown
// property of the paragraph itself reads as Null, but the same name in its property list is an
// error.
TEST_F(HostMembers, AreRead) {
    // The line break makes two paragraphs, which the cases with NextPgfInFlow need.
    HostAddText(document, {first, 0}, "First\nSecond one");
    const Case cases[] = {
        {"vDoc.ObjectName", "Doc"},
        {"vPgf.ObjectName", "Pgf"},
        {"vPgf.Name", "Body"},
        {"vPgf.name.Size", "4"},
        {"vPgf.Text", "First"},
        {"vPgf.NextPgfInFlow.Text", "Second one"},
        {"vDoc.MainFlowInDoc.FirstPgfInFlow.NextPgfInFlow.Text", "Second one"},
        {"vPgf.Doc = vDoc", "1"},
        {"vPgf.IsObject + vPgf.Valid + vPgf.Size", "3"},
        {"vPgf.Colour", "Null"},
        {"vPgf.EltCat", "error -2511"},
        {"vPgf.TextRange.End.Offset", "1342177280"},
        {"vPgf.TextRange.Text", "First"},
        {"vPgf.Props.Name", "Body"},
        {"vPgf.Props.Colour", "error -2527"},
        {"vDoc.DocCondFmtNameList.Size", "1"},
        {"vDoc.docmasterpagenamelist", "STRINGLIST Count(2)|Left|Right"},
        {"vDoc.CurrentPgf.Text", "Second one"},
        {"vDoc.PgfCell", "Null"},
    };
    Check(cases, "vDoc = ActiveDoc; vPgf = FirstPgfInDoc;");
}

// Here the order of the cases matters: each has a new script, but all share one document, and what
// one changes the next one finds. The tab list of two entries must be assigned before its second
// entry can be changed, and position 9 then appends a third.
TEST_F(HostMembers, AreAssigned) {
    HostAddText(document, {first, 0}, "First\nSecond one");
    const std::pair<const char*, Case> cases[] = {
        {"vPgf.FontSize = 20", {"vPgf.FontSize", "20.000000pts"}},
        {"vPgf.fontsize = '1in'", {"vPgf.FontSize", "72.000000pts"}},
        {"vPgf.Name = 'New'", {"vPgf.Name", "New"}},
        {"vDoc.FirstPgfInDoc.Name = 'Other'", {"vPgf.Name", "Other"}},
        {"vPgf.Nonsense = 1", {"ErrorCode", "-2523"}},
        {"vDoc.EltCat = 1", {"ErrorCode", "-2523"}},
        {"vPgf[1] = 1", {"ErrorCode", "-2528"}},
        {"vPgf.Doc = 'x'", {"ErrorCode", "-2505"}},
        {"vPgf.Tabs = vTabs", {"vPgf.Tabs.Size", "2"}},
        {"vPgf.Tabs[2].Leader = '-'", {"vPgf.Tabs[2].Leader", "-"}},
        {"vDoc.FirstPgfInDoc.Tabs[2].Leader = '+'", {"vPgf.Tabs[2].Leader", "+"}},
        {"vDoc.FirstPgfInDoc.Tabs[9] = vTabs[1]", {"vPgf.Tabs.Size", "3"}},
        {"vProps.FontSize = 9; vPgf.Props = vProps", {"vPgf.FontSize", "9.000000pts"}},
        {"vProps.Language = 7", {"vProps.Language", "7"}},
        {"vRange.Text = 'Changed'", {"vPgf.Text", "Changed"}},
        {"vDoc.TextSelection.Begin.Offset = 2", {"vDoc.TextSelection.Begin.Offset", "2"}},
        {"vDoc.TextSelection.End.Offset = 4", {"vDoc.TextSelection.Text", "co"}},
        {"vRange.Begin.Offset = 3; vRange.End = vPgf", {"vRange.End.Offset", "0"}},
        {"vRange.Begin = vElsewhere", {"ErrorCode", "-2505"}},
    };
    // The selection is also moved in two cases. It lies in "Second one": begin 2 is kept in the
    // document, and end 4 then selects the characters 2 and 3, "co".
    for (const auto& [statement, expected] : cases) {
        // The set-up reads vRange and vProps afresh from the changed document. Both are copies, so
        // a change to vProps reaches the paragraph only when the whole list is assigned back. Doc
        // of vElsewhere is set to the session, which makes it a location that a range of this
        // document must refuse.
        ScriptRun script(
            "vDoc = ActiveDoc; vPgf = FirstPgfInDoc; vRange = vPgf.TextRange;"
            "vProps = vPgf.Props; New TabList NewVar(vTabs) X(1) X(2);"
            "vElsewhere = vRange.Begin; vElsewhere.Doc = Session;" +
            std::string(statement) + ";");
        // The expression is mostly another path to the same object than the statement used, which
        // shows that the change reached the document and not just a variable.
        EXPECT_EQ(TextOfExpression(script, expected.expression), expected.result) << statement;
    }
}

// Rows and columns of the host count from 0, so the last of three columns is number 2.
TEST_F(HostMembers, OfTablesAndText) {
    HostAddText(document, {first, 0}, "Hello");
    // Three columns and two rows, anchored at offset 5, just behind the five letters of "Hello".
    const HostId table = HostNewTable(document, "", 3, 2, 0, 0, {first, 5});
    // Selects the columns 1 and 2 of row 0. The first cell and the last row thus stay outside, and
    // the selected cells have exactly one step from first to last.
    HostSelectCells(document, table, 0, 0, 1, 2);
    const Case cases[] = {
        {"vTbl.FirstCellInTbl.CellColNum", "0"},
        {"vTbl.LastCellInTbl.PrevCellInTbl.CellColNum", "1"},
        {"vTbl.FirstSelectedCellInTbl.CellColNum", "1"},
        {"vTbl.FirstSelectedCellInTbl.NextSelectedCellInTbl = vTbl.LastSelectedCellInTbl", "1"},
        {"vTbl.FirstSelectedCellInTbl.PrevSelectedCellInTbl", "Null"},
        {"vTbl.FirstCellInTbl.IsCellSelected", "0"},
        {"vTbl.LastSelectedCellInTbl.IsCellSelected", "1"},
        {"vTbl.FirstRowInTbl.RowHasSelection", "1"},
        {"vTbl.LastRowInTbl.RowHasSelection", "0"},
        {"vTbl.FirstRowInTbl.LastCellInRow.CellColNum", "2"},
        {"vTbl.FirstCellInTbl.CellTbl = vTbl", "1"},
        {"vTbl.FirstCellInTbl.Pgf = vPgf", "1"},
        {"vTbl.Page.ObjectName", "BodyPage"},
        {"vLoc.FontSize", "12.000000pts"},
        {"vLoc.Text + vLoc.TextRange1.Text", "H"},
        {"vLoc.Object = vPgf", "1"},
        {"vLoc.Props.FontSize", "12.000000pts"},
        {"vLoc.InTextFrame.ObjectName", "TextFrame"},
        {"vLoc.Colour", "error -2527"},
        {"vLoc.ApplyEOPRules", "error -2527"},
        {"vPgf.TextRange.FontSize", "12.000000pts"},
        {"vPgf.TextRange.Offset", "0"},
        {"FirstCommandInSession.CmdSrcType", "Other"},
        {"FirstCommandInSession.ScriptName", "Null"},
    };
    // vPgf and vLoc are taken after the table exists. vLoc is the start of the paragraph's range,
    // so the text behind it begins with "H".
    Check(cases,
          "vPgf = FirstPgfInDoc; vTbl = FirstTblInDoc; vLoc = vPgf.TextRange.Begin;"
          "vDoc = ActiveDoc;");
}

// Builds a section with one paragraph element in it, then reads and changes the element selection.
TEST_F(HostMembers, OfElements) {
    // An element needs a definition in the document first. Definitions are listed in the order
    // they were made, Section before Para.
    const auto define = [&](const char* name) {
        return HostNewNamedObject(document, ObjectType::ElementDef, name);
    };
    // A location of zeros names no parent, so this becomes the top element. It must exist before
    // the next line can use it as a parent.
    const HostId root = HostNewElementInHierarchy(document, define("Section"), {0, 0, 0});
    const HostId one = HostNewElementInHierarchy(document, define("Para"), {root, 0, 0});
    HostAddText(document, HostElementToTextLocation(document, {one, 0, 0}), "text");
    // Both ends lie in the paragraph element, at the offsets 0 and 2, which selects "te" of
    // "text".
    HostSetElementRange(document, document, PropertyCode::ElementSelection,
                        {{one, 0, 0}, {one, 0, 2}});
    const Case cases[] = {
        {"vRange.Begin.Parent.ElementDef.Name", "Para"},
        {"vRange.End.Offset", "2"},
        {"vRange.EndOffset", "2"},
        {"vRange.Text", "te"},
        {"vRange.Begin.TextRange1.Text", "t"},
        {"vRange.Size", "1"},
        {"vDoc.DocElementDefNameList", "STRINGLIST Count(2)|Section|Para"},
        {"vDoc.EltCat.Size", "2"},
        {"vRange.Colour", "Null"},
    };
    Check(cases, "vDoc = ActiveDoc; vRange = vDoc.ElementSelection;");
    // This changes the document, so it comes after the reading cases. 'new' replaces the selected
    // "te" and leaves "newxt". The end moved to 3 must survive the assignment of a text location
    // as the new beginning.
    ScriptRun script(
        "vDoc = ActiveDoc; vRange = vDoc.ElementSelection; vRange.Text = 'new';"
        "vRange.End.Offset = 3; vRange.Begin = vDoc.FirstPgfInDoc.TextRange.Begin;");
    EXPECT_EQ(TextOfExpression(script, "vRange.EndOffset"), "3");
    // Read through the document and not through vRange, to see what was really stored.
    EXPECT_EQ(TextOfExpression(script, "vDoc.ElementSelection.Begin.Parent.Text"), "newxt");
}

}  // namespace
