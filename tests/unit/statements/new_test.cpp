// New, against the stand-in host: what a statement makes there, and what it asks for.
#include "statements/new/makers.h"
#include "tests/unit/framemaker/document_fixture.h"
#include "tests/unit/statements/script_run.h"

namespace {

class NewStatement : public HostFixture {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }
};

// What a menu holds, by tags.
std::string ItemsOf(const char* menuTag) {
    const HostId menu = HostGetNamedObject(0, ObjectType::Menu, menuTag);
    return Walk(menu, HostGetId(0, menu, PropertyCode::FirstMenuItemInMenu),
                PropertyCode::NextMenuItemInMenu);
}

TEST_F(NewStatement, ReportsWhatItDoesNotKnow) {
    ScriptRun script(
        "New Nonsense; New Name('x'); New Book Name('never') Colour(1); New Book; New Rubi;");
    const std::string place = " on command (New) At Line(1) in File(test)\n";
    EXPECT_EQ(session.console,
              "Dorvish: Missing Parm (Object Type) on command (New) "
              "At Line(1) in File(test)\r\n"
              "There is no type Nonsense (Line(1) Col(0) in File(test))\n"
              "Dorvish: Missing Parm (Object Type)" +
                  place + "Dorvish: Invalid Option(Colour) Value(1)" + place +
                  "Dorvish: Missing Parm (File)" + place + "Dorvish: Warning (New ignores Rubi)" +
                  place);
    EXPECT_EQ(session.journal.Count("NewNamedObject"), 0u);
}

TEST_F(NewStatement, FillsMenus) {
    const std::string longName(150, 'n');
    ScriptRun script(
        "New Menu Name('M') Label('Mine') AddTo('FileMenu') NewVar(vMenu);"
        "New Command Name('C') Label('Do it') Code(DoIt) AddTo(vMenu);"
        "New MenuItemSeparator Name('S') AddTo('M');"
        "New Command Name('" +
        longName +
        "') Label('Long') Code(DoIt) AddTo('M');"
        "New Menu Name('" +
        longName +
        "') Label('Long') AddTo('M');"
        "New Menu Name('None') AddTo('M');"
        "Sub DoIt EndSub");
    EXPECT_EQ(ItemsOf("M"), "C S " + longName.substr(0, 99) + " " + longName);
    EXPECT_TRUE(ItemsOf("FileMenu").ends_with("Exit M"));
    EXPECT_EQ(script.run.menuCommands.back().procedureName, "DoIt");
    EXPECT_EQ(script.run.GetErrorCode(), 0);
}

TEST_F(NewStatement, KeepsMenuItemsThatHaveNoPlace) {
    ScriptRun script("New Menu Name('Lost') Label('Lost') AddTo('Nowhere');");
    EXPECT_EQ(script.run.GetErrorCode(), HostErrors::NotMenu);
    EXPECT_NE(HostGetNamedObject(0, ObjectType::Menu, "Lost"), 0u);
}

TEST_F(NewStatement, NamesMenuItemsItself) {
    ScriptRun first(
        "New Menu Name('Holder') Label('Holder');"
        "New Menu Label('a') AddTo('Holder'); New Menu Label('b') AddTo('Holder');");
    const std::string tags = ItemsOf("Holder");
    const int number = std::stoi(tags.substr(strlen("ZYMMENU")));
    const std::string taken = std::to_string(number + 2);
    ScriptRun second("New Menu Name('ZYMMENU" + taken +
                     "') Label('c');"
                     "New Menu Label('d') AddTo('Holder');");
    EXPECT_EQ(ItemsOf("Holder"), tags + " ZYMMENU" + std::to_string(number + 3));
}

class NewInDocument : public DocumentFixture {
  protected:
    static void SetUpTestSuite() {
        OfferEngineServices();
        RegisterHostStatements();
    }

    // What the host is asked to make, with D for the document.
    std::string Requests() {
        const std::string name = "Doc " + std::to_string(document & 0xFFFFFF);
        std::string requests;
        for (std::string line : session.journal.Lines("")) {
            if (!line.starts_with("New") && !line.starts_with("Add")) continue;
            line.resize(line.rfind(" = "));
            for (size_t at; (at = line.find(name)) != std::string::npos;)
                line.replace(at, name.size(), "D");
            requests += line + ";";
        }
        return requests;
    }
};

TEST_F(NewInDocument, AsksTheHost) {
    constexpr std::pair<const char*, const char*> cases[] = {
        {"New Marker MarkerName('Index');", "NewAnchoredObject(D, Marker, Pgf 1@0);"},
        {"New AFrame TextLoc(vPlace);", "NewAnchoredObject(D, AFrame, Pgf 1@3);"},
        {"New Var Format('x');", "NewAnchoredFormattedObject(D, Var, \"x\", Pgf 1@0);"},
        {"New Table;", "NewTable(D, \"\", -1, -1, -1, -1, Pgf 1@0);"},
        {"New Table Format('A') NumCols(2) BodyRows(1) HeaderRows(0) FooterRows(4);",
         "NewTable(D, \"A\", 2, 1, 0, 4, Pgf 1@0);"},
        {"New InlineComponent PgfFmtName('a') PgfFmtNameList('b') PgfFmtName('c') "
         "InlineCompType(2);",
         "NewInlineComponent(D, 2, {\"a\", \"b\", \"c\"}, 1, Pgf 1@0);"},
        {"New Flow Parent(vFrame);", "NewGraphicObject(D, TextFrame, UFrame 5);"},
        {"New Pgf;", "NewSeriesObject(D, Pgf, Flow 1);"},
        {"New Pgf PrevObject(vPgf);", "NewSeriesObject(D, Pgf, Pgf 1);"},
        {"New ElementDef Name('E') NewVar(vE); New Element ElementDef(vE);"
         "New Element ElementDefName('E') ElementLoc(vInside);",
         "NewNamedObject(D, ElementDef, \"E\");NewElement(D, ElementDef 1, Pgf 1@0);"
         "NewElementInHierarchy(D, ElementDef 1, Pgf 1/0@7);"},
        {"New ElementDef Name('E') NewVar(vE); New FormatRule Parent(vE);"
         "New FormatRule Parent(vE) RuleType('prefixrules'); New FormatRuleClause Parent(vE);"
         "New FormatChangeList Parent(vE); New FormatChangeList Name('F');",
         "NewNamedObject(D, ElementDef, \"E\");NewSubObject(D, ElementDef 1, TextFmtRules);"
         "NewSubObject(D, ElementDef 1, PrefixRules);NewSubObject(D, ElementDef 1, FmtRuleClauses);"
         "NewSubObject(D, ElementDef 1, FmtChangeList);NewNamedObject(D, FmtChangeList, \"F\");"},
        {"New Text 'abc' Object(vPgf) Offset(2);", "AddText(D, Pgf 1@2, \"abc\");"},
        {"New Text 'abc';", "AddText(D, Pgf 1@0, \"abc\");"},
        {"New Var; New Line; New Color; New TableRows; New Element; New Text; New Marker "
         "Mraker(1);",
         ""},
    };
    for (auto [statement, requests] : cases) {
        SCOPED_TRACE(statement);
        HostAddText(document, {first, 0}, "text");
        HostSetTextRange(document, document, PropertyCode::TextSelection, {{first, 0}, {first, 0}});
        session.journal.Clear();
        ScriptRun script(
            "vPgf = ActiveDoc.FirstPgfInDoc; vFrame = ActiveDoc.FirstBodyPageInDoc.PageFrame;"
            "New TextLoc Object(vPgf) Offset(3) NewVar(vPlace);"
            "New ElementLoc Parent(vPgf) Offset(7) NewVar(vInside);" +
            std::string(statement));
        EXPECT_EQ(Requests(), requests);
        TearDown();
        SetUp();
    }
}

TEST_F(NewInDocument, MakesNothingWithoutAPlace) {
    HostSetTextRange(document, document, PropertyCode::TextSelection, {});
    session.journal.Clear();
    ScriptRun script("New Marker NewVar(vMarker); New Table; vIsNone = vMarker.Valid;");
    EXPECT_EQ(Requests(), "");
    EXPECT_EQ(script.Number("vIsNone"), 0);
    EXPECT_EQ(script.run.GetErrorCode(), 0);
}

// Without a main flow.
TEST_F(NewInDocument, PutsParagraphsOnABodyPage) {
    using namespace PropertyCode;
    const HostId flow = HostGetId(document, document, MainFlowInDoc);
    HostDeleteObject(document, HostGetId(document, flow, FirstTextFrameInFlow));
    ASSERT_EQ(HostGetId(document, document, MainFlowInDoc), 0u);
    HostId flows[2];
    for (int i = 0; i < 2; ++i) {
        const HostId page =
            HostGetId(document, document, i ? FirstBodyPageInDoc : FirstMasterPageInDoc);
        const HostId outer = HostNewGraphicObject(document, ObjectType::UFrame,
                                                  HostGetId(document, page, PageFrame));
        const HostId frame = HostNewGraphicObject(document, ObjectType::TextFrame, outer);
        flows[i] = HostGetId(document, frame, PropertyCode::Flow);
    }
    EXPECT_EQ(HostGetId(document, document, FirstFlowInDoc), flows[0]);
    EXPECT_EQ(DefaultPgfFlow(document), flows[1]);
}

TEST_F(NewInDocument, KeepsTheFirstFailure) {
    session.journal.WishResult("AddText", HostErrors::OffsetNotFound);
    ScriptRun script("New Pgf Text('x') SpaceBelow(1pt) NewVar(vPgf); vIsThere = vPgf.Valid;");
    EXPECT_EQ(script.run.GetErrorCode(), HostErrors::OffsetNotFound);
    EXPECT_EQ(script.Number("vIsThere"), 1);
    ScriptRun component("New BookComponent BookObject(ActiveDoc) Name('x');");
    EXPECT_EQ(component.run.GetErrorCode(), -66);
}

TEST_F(NewStatement, NeedsADocumentOrBook) {
    for (const char* statement : {"New Marker;", "New Text 'x';", "New BookComponent Name('x');"})
        EXPECT_EQ(ScriptRun(statement).run.GetErrorCode(), HostErrors::BadDocId) << statement;
}

}  // namespace
