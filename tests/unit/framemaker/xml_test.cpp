// XML files as structured documents and back, without and with a client that takes part.
#include <algorithm>
#include <functional>
#include <random>

#include "base/expat.h"
#include "base/strings.h"
#include "base/windows_api.h"
#include "host/operations/struct_functions.h"
#include "host/symbols/symbols.h"
#include "hostkit/error_word.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/structured/struct_calls.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/framemaker/file_fixture.h"
#include "tests/unit/support/cpu_time.h"

namespace {

using namespace PropertyCode;

// OpenXml and Saved make up the round trip of most tests: a string becomes a.xml and a document,
// and the document becomes b.xml and a string again. Both work on the fixture's document, which a
// test may close and replace in between. Saved always overwrites the same file.
class Xml : public FileFixture {
  protected:
    // Expat is loaded before anything is read; without it the assertion ends the setup and the
    // test doesn't run. The document that the base made is closed, so that what a test opens is
    // the only one and checks for documents left open are exact.
    void SetUp() override {
        FileFixture::SetUp();
        ASSERT_TRUE(LoadExpat()) << "libexpat.dll isn't there";
        HostClose(document, true);
    }
    // The fixed name matters to tests that look for "a.xml:" with a line number on the console. If
    // opening fails, document becomes 0 as well.
    HostId OpenXml(const std::string& xml) {
        Store("a.xml", xml);
        return document = Open("a.xml");
    }
    // What the document is saved as, without the first line.
    std::string Saved() {
        // A failed saving is returned as text too, so a comparison shows the error code, and a
        // test that expects a failure can compare with it.
        if (!Save(document, "b.xml")) return "error " + std::to_string(HostError());
        const std::string xml = Stored("b.xml");
        // Were there no line end, find would give npos, adding 1 would wrap to 0, and the whole
        // text would be returned.
        return xml.substr(xml.find('\n') + 1);
    }
    std::string AllText() {
        return TextFrom(
            HostGetId(document, HostGetId(document, document, FirstFlowInDoc), HighestLevelElement)
                ? HostGetId(document, document, FirstPgfInDoc)
                : 0);
    }
};

TEST_F(Xml, ComesBackAsItWas) {
    // Each xml is written just as saving lays it out, since it is compared character by character.
    // text joins the paragraphs with "|"; a line end within a paragraph shows there as a tab, an
    // empty element beside paragraphs as an empty one, and a character that the encoding lacks as
    // "?", though it comes back in the file.
    const struct {
        const char* what;
        std::string xml;
        std::string text;  // of the paragraphs
    } cases[] = {
        {"paragraphs", "<a>\n<p>one</p>\n<p>two</p>\n</a>\n", "one|two"},
        {"text in a text", "<a>\n<p>x <b>y</b> z</p>\n<p><b>v</b> <b>w</b></p>\n</a>\n",
         "x y z|v w"},
        {"elements without text of their own in a text",
         "<a>\n<p>(<g><k>x</k><k>y</k></g>)</p>\n<p>z\n<l>\n<i>\n<p>v</p>\n</i>\n</l></p>\n</a>\n",
         "(xy)|z|v"},
        {"nothing but elements that are known to stand in a text",
         "<a>\n<para><emphasis>x</emphasis><emphasis>y</emphasis></para>\n</a>\n", "xy"},
        {"words of which each has an element of its own",
         "<a>\n<p><b>x</b> <i>y</i></p>\n<para><k>z</k> <emphasis>v</emphasis></para>\n"
         "<p>u <l><?j?></l> w</p>\n</a>\n",
         "x y|z v|u  w"},
        {"a paragraph beside a text", "<a>\n<p>x</p>\n<l>\n<i>y\n<p>z</p></i>\n</l>\n</a>\n",
         "x|y|z"},
        {"attributes", "<a id=\"i\">\n<p k=\"1 &lt;&quot;&#10;\" l=\"\">t</p>\n</a>\n", "t"},
        {"empty elements", "<a>\n<p>x<br/>y</p>\n<e/>\n</a>\n", "xy|"},
        {"markup in the text", "<a>1 &lt; 2 &amp; 3</a>\n", "1 < 2 & 3"},
        {"lines", "<a>\n<screen>x  y\n z</screen>\n</a>\n", "x  y\t z"},
        {"nothing but blanks between elements", "<a>\n<screen>\n<b>x</b>  <c/>\n</screen>\n</a>\n",
         "\tx  \t"},
        {"a footnote that keeps its lines",
         "<a>x<footnote xml:space=\"preserve\">y</footnote></a>\n", "x"},
        {"comments and instructions",
         "<!--c-->\n<?i j?>\n<a>\n<p>x<!--d--><?k?>y</p>\n</a>\n<!--e-->\n", "xy"},
        {"comments between paragraphs", "<a><!--c-->\n<p>x</p><!--d-->\n<p>y</p>\n</a>\n", "x|y"},
        {"a document type",
         "<!DOCTYPE a PUBLIC \"p\" \"s\" [<!--c--><?i j?><!ENTITY e \"ee\">]>\n<a>x &e; &u;</a>\n",
         "x ee &u;"},
        {"characters that the encoding lacks",
         "<a k=\"\xCE\xA9\">\xC3\xA4&#x3a9;\xE2\x82\xAC</a>\n", "\x8A?\xF5"},
        {"sections",
         "<a>\n<s>\n<t>T</t>\n<p>x</p>\n<s>\n<t>U</t>\n</s>\n</s>\n<s>\n<t>V</t>\n</s>\n</a>\n",
         "T|x|U|V"},
        {"what a table has before its rows",
         "<a>\n<table>\n<title>T</title>\n<i>x</i>\n<tgroup cols=\"1\">\n"
         "<colspec colname=\"c\"/>\n<tbody>\n<row>\n<entry>1</entry>\n</row>\n</tbody>\n"
         "</tgroup>\n</table>\n</a>\n",
         "x|"},
        {"a table with two groups of columns",
         "<a>\n<table>\n<tgroup cols=\"1\">\n<row>\n<entry>1</entry>\n</row>\n</tgroup>\n"
         "<tgroup cols=\"2\">\n<row>\n<entry>2</entry>\n</row>\n</tgroup>\n</table>\n</a>\n",
         "1|2"},
        {"a table with rows in a row",
         "<a>\n<table>\n<tgroup cols=\"1\">\n<row>\n<entrytbl cols=\"1\">\n<row>\n"
         "<entry>1</entry>\n</row>\n</entrytbl>\n</row>\n</tgroup>\n</table>\n</a>\n",
         "1"},
    };
    // After the first round trip the saved file is opened and saved once more. That finds what the
    // first reading lost or added without changing the first output.
    for (auto& [what, xml, text] : cases) {
        ASSERT_NE(OpenXml(xml), 0u) << what;
        EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)), text) << what;
        const std::string saved = Saved();
        EXPECT_EQ(saved, xml) << what;
        HostClose(document, true);
        document = Open("b.xml");
        EXPECT_EQ(Saved(), saved) << what;
        HostClose(document, true);
    }
}

TEST_F(Xml, TablesAreTables) {
    const std::string xml =
        "<s>\n<p>x</p>\n<table frame=\"all\">\n<title>T</title>\n<tgroup cols=\"3\" "
        "align=\"left\">\n<colspec colname=\"a\"/>\n<colspec colname=\"b\"/>\n<colspec "
        "colname=\"c\" align=\"&quot;&#9; \xCE\xA9\"/>\n<thead>\n<row>\n<entry>1</entry>\n<entry "
        "namest=\"b\" "
        "nameend=\"c\">2</entry>\n</row>\n</thead>\n<tbody>\n<row id=\"r\">\n<entry "
        "morerows=\"1\">3</entry>\n<entry>4</entry>\n<entry>\n<p>5</p>\n<p>6</p>\n</entry>\n"
        "</row>\n<row>\n<entry>7</entry>\n<entry/>\n</row>\n</tbody>\n</tgroup>\n</table>\n"
        "<p>y</p>\n</s>\n";
    ASSERT_NE(OpenXml(xml), 0u);
    const HostId table = HostGetId(document, document, FirstTblInDoc);
    // One row of the heading and two of the body.
    EXPECT_EQ(HostGetInt(document, table, TblNumRows), 3);
    EXPECT_EQ(HostGetInt(document, table, TblNumCols), 3);
    const HostId row = HostGetId(document, table, FirstRowInTbl);
    EXPECT_EQ(HostGetInt(document, row, RowType), HostConstant::ROWHEADING);
    // The second cell of the heading goes from column b to column c by its namest and nameend, so
    // it straddles two. In the last row there are just two entries because morerows of the cell
    // above fills the first column.
    const HostId cell =
        HostGetId(document, HostGetId(document, row, FirstCellInRow), NextCellInRow);
    EXPECT_EQ(HostGetInt(document, cell, CellNumColsStraddled), 2);
    EXPECT_EQ(Saved(), xml);

    // It is a document like any other, too.
    ASSERT_NE(Save(document, "c.fm"), 0u);
    HostClose(document, true);
    document = Open("c.fm");
    ASSERT_NE(document, 0u);
    EXPECT_EQ(Saved(), xml);
    // The id comes from the first document and still names the table in the one opened from c.fm,
    // so ids outlast saving and opening.
    HostDeleteObject(document, table);
    EXPECT_EQ(Saved(), "<s>\n<p>x</p>\n<p>y</p>\n</s>\n");
}

TEST_F(Xml, ReferencesFootnotesAndGraphicsAreObjects) {
    const std::string xml =
        "<s>\n<t id=\"here\">Title</t>\n<p>See <xref linkend=\"here\"/>, a note<footnote>\n<p>n"
        "</p>\n<p>o</p>\n</footnote>, <inlinegraphic fileref=\"a.gif\"/></p>\n</s>\n";
    // The length is given because the data has zeros in it, at which a plain string would end.
    // Behind the signature a GIF has its width and height, low byte first: 0x20 and 0x10 are 32 by
    // 16, and the inset must be 32 wide below.
    Store("a.gif", std::string("GIF89a\x20\0\x10\0", 10));
    ASSERT_NE(OpenXml(xml), 0u);
    const HostId xref = HostGetId(document, document, FirstXRefInDoc);
    EXPECT_EQ(HostGetInt(document, xref, XRefIsUnresolved), 0);
    const HostId second =
        HostGetId(document, HostGetId(document, document, FirstPgfInDoc), NextPgfInFlow);
    // The reference shows its text. The footnote and the graphic are objects of their own and
    // leave none in the paragraph, hence the two commas and the blank at the end.
    EXPECT_EQ(TextOf(second), "See Title on page 1, a note, ");
    const HostId note = HostGetId(document, document, FirstFnInDoc);
    EXPECT_EQ(TextFrom(HostGetId(document, note, FirstPgf)), "n|o");
    // The list also holds graphics that aren't insets. The type of an object stands in the top 8
    // bits of its id, so the search needs no further call for it.
    HostId inset = HostGetId(document, document, FirstGraphicInDoc);
    while (inset >> 24 != ObjectType::Inset) inset = HostGetId(document, inset, NextGraphicInDoc);
    EXPECT_EQ(HostGetMetric(document, inset, Width), 32 << 16);
    EXPECT_EQ(Saved(), xml);
}

TEST_F(Xml, FilesAndEntitiesGoIn) {
    Store("part.xml", "<p>part &e;</p>");
    // f is a file that itself uses e, m holds markup, n holds m and a paragraph more, and the file
    // of g doesn't exist.
    ASSERT_NE(OpenXml("<!DOCTYPE a [<!ENTITY f SYSTEM 'part.xml'><!ENTITY g SYSTEM 'none.xml'>"
                      "<!ENTITY e 'ee'><!ENTITY m '<p>m<b>&e;</b></p>'><!ENTITY n '&m;<p>n</p>'>]>"
                      "<a>&f;&m;&n;<p>&g;</p>&n;</a>"),
              0u);
    // In order: the file with e replaced, m, the two paragraphs of n, the reference g as it was
    // written, and n again. One file that can't be read is told on the console and doesn't stop
    // the rest.
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)),
              "part ee|mee|mee|n|&g;|mee|n");
    EXPECT_TRUE(session.console.ends_with("a.xml:1: the file of the entity g can't be read\n"))
        << session.console;
}

TEST_F(Xml, FilesStayReferencesUntilTheirTextChanges) {
    // An entity may hold what no document could: here a comment and two elements side by side.
    Store("one.xml", "<!--c--><s><p>one</p></s><s/>");
    Store("two.txt", "x\n y");
    const std::string begin =
        "<!DOCTYPE a [<!ENTITY one SYSTEM \"one.xml\"><!ENTITY two SYSTEM \"two.txt\">]>\n<a>";
    const std::string end = "\n<codeblock>&two;</codeblock>\n<p>z</p>\n</a>\n";
    OpenXml(begin + "&one;" + end);
    EXPECT_EQ(Saved(), begin + "&one;" + end);
    // Also by way of a document.
    Save(document, "b.fm");
    HostClose(document, true);
    document = Open("b.fm");
    EXPECT_EQ(Saved(), begin + "&one;" + end);
    // The change falls into what came from one.xml, so its whole content is written out in place
    // of the reference. two.txt is untouched and stays "&two;".
    HostAddText(document,
                {HostGetId(document, document, FirstPgfInDoc), HostConstant::OBJENDOFFSET}, "!");
    EXPECT_EQ(Saved(), begin + "<!--c-->\n<s>\n<p>one!</p>\n</s>\n<s/>" + end);
    // From another folder the references would lead nowhere.
    Store("sub/b.xml", "");
    // The declarations name the files relative to the folder of the XML file. Saved in sub,
    // "two.txt" would mean sub/two.txt, so the content is written out instead.
    ASSERT_NE(Save(document, "sub\\b.xml"), 0u);
    EXPECT_NE(Stored("sub/b.xml").find("<codeblock>x\n y</codeblock>"), std::string::npos);
}

TEST_F(Xml, FilesCanGetADocumentType) {
    // Either property is enough to get a document type. With the system id alone there still has
    // to be a name, since XML knows no document type without one.
    const std::pair<HostProperty, const char*> types[] = {
        {XmlDocType, "<!DOCTYPE a>\n"},
        {XmlSystemId, "<!DOCTYPE a SYSTEM \"a\">\n"},
    };
    for (const auto& [property, type] : types) {
        OpenXml("<a>x</a>");
        HostSetString(document, document, property, "a");
        EXPECT_EQ(Saved(), type + std::string("<a>x</a>\n"));
        HostClose(document, true);
    }
}

TEST_F(Xml, EntitiesThatAreMereTextsStayReferences) {
    // In the declaration of both, "&#38;" becomes "&" when it is declared, which leaves "&#38;" as
    // its text; that becomes "&" when it is used. A single escape would leave a bare "&" there,
    // which is not well-formed.
    const std::string declared =
        "<!DOCTYPE a [<!ENTITY company \"Smith &amp; Sons\"><!ENTITY both \"&company; &#38;#38; "
        "&company;\"><!ENTITY less \"&lt;&company;&gt;\">]>\n";
    ASSERT_NE(OpenXml(declared + "<a>&company;, &both;, &less;</a>"), 0u);
    const HostId paragraph = HostGetId(document, document, FirstPgfInDoc);
    EXPECT_EQ(TextFrom(paragraph), "Smith & Sons, Smith & Sons & Smith & Sons, <Smith & Sons>");
    // less isn't kept as a whole, as its text has escaped characters around another entity. It
    // comes out as these characters with the reference to company between them.
    EXPECT_EQ(Saved(), declared + "<a>&company;, &both;, &lt;&company;&gt;</a>\n");

    // Those that are made here can be read again, whatever they hold.
    const HostId format = HostNewNamedObject(document, ObjectType::VarFmt, "limit");
    // The value has a percent sign, a less-than sign, an ampersand and quotation marks, which all
    // mean something in an entity declaration and must be escaped there.
    HostSetString(document, format, Fmt, "50 % < 1 & \"2\"");
    // Offset 0 is the boundary of the root element, so 1 is the place in front of the first word.
    ASSERT_NE(HostNewAnchoredFormattedObject(document, ObjectType::Var, "limit", {paragraph, 1}),
              0u);
    const std::string text = TextFrom(paragraph);
    EXPECT_TRUE(text.starts_with("50 % < 1 & \"2\"Smith")) << text;
    const std::string saved = Saved();
    HostClose(document, true);
    document = Open("b.xml");
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)), text);
    EXPECT_EQ(Saved(), saved);
}

TEST_F(Xml, PastedElementsStandBetweenOthers) {
    OpenXml("<a><p>1</p><p>2</p><s><p>3</p></s></a>");
    const HostId root =
        HostGetId(document, HostGetId(document, document, MainFlowInDoc), HighestLevelElement);
    const HostId second =
        HostGetId(document, HostGetId(document, root, FirstChildElement), NextSiblingElement);
    const HostId third = HostGetId(document, second, NextSiblingElement);
    // A range goes from in front of one child to in front of another, and child 0 means the end of
    // the parent. This one holds just the third child.
    HostSetElementRange(0, document, ElementSelection, {{root, third, 0}, {root, 0, 0}});
    ASSERT_EQ(HostCopySelection(document, 0), 0);
    // Both ends are in front of the second child, which makes it an insertion point with nothing
    // selected.
    HostSetElementRange(0, document, ElementSelection, {{root, second, 0}, {root, second, 0}});
    ASSERT_EQ(HostPaste(document, 0), 0);
    EXPECT_EQ(Saved(), "<a>\n<p>1</p>\n<s>\n<p>3</p>\n</s>\n<p>2</p>\n<s>\n<p>3</p>\n</s>\n</a>\n");
}

TEST_F(Xml, PastedTablesStandBetweenParagraphs) {
    const std::string table =
        "<table>\n<tgroup cols=\"1\">\n<colspec colname=\"c1\"/>\n<tbody>\n<row>\n"
        "<entry>x</entry>\n</row>\n</tbody>\n</tgroup>\n</table>\n";
    const std::string one = "<p>1</p>\n", two = "<p>2</p>\n";
    for (int32_t place = 0; place < 3; ++place) {
        OpenXml("<a>\n" + one + two + table + "</a>\n");
        const HostId root =
            HostGetId(document, HostGetId(document, document, MainFlowInDoc), HighestLevelElement);
        const HostId first = HostGetId(document, root, FirstChildElement);
        const HostId second = HostGetId(document, first, NextSiblingElement);
        const HostId third = HostGetId(document, second, NextSiblingElement);
        HostSetElementRange(0, document, ElementSelection, {{root, third, 0}, {root, 0, 0}});
        ASSERT_EQ(HostCopySelection(document, 0), 0);
        // The table is pasted in front of this child. For place 1 that is the second paragraph, so
        // one, table, two and then the original table are expected; begins has the part before the
        // original.
        const HostId next = std::array{first, second, third}[place];
        HostSetElementRange(0, document, ElementSelection, {{root, next, 0}, {root, next, 0}});
        ASSERT_EQ(HostPaste(document, 0), 0);
        const std::string begins[] = {table + one + two, one + table + two, one + two + table};
        EXPECT_EQ(Saved(), "<a>\n" + begins[place] + table + "</a>\n") << place;
        HostClose(document, true);
    }
}

TEST_F(Xml, ColumnsKeepWhatIsSaidOfThem) {
    const std::string begin = "<a>\n<table>\n<tgroup cols=\"";
    const std::string first = "\">\n<colspec colname=\"c1\" colwidth=\"1*\"/>\n";
    const std::string last = "<colspec colname=\"c2\" colwidth=\"3*\"/>\n<tbody>\n<row>\n";
    const std::string end = "</row>\n</tbody>\n</tgroup>\n</table>\n</a>\n";
    const std::string xml = begin + "2" + first + last + "<entry/>\n<entry/>\n" + end;
    OpenXml(xml);
    const HostId table = HostGetId(document, document, FirstTblInDoc);
    // One column is added to the right of column 0. It gets the first free name, c3, and no width,
    // while c1 and c2 keep both. The cols attribute and the row follow.
    ASSERT_EQ(HostAddColumns(document, table, 0, HostConstant::Right, 1), 0);
    EXPECT_EQ(Saved(), begin + "3" + first + "<colspec colname=\"c3\"/>\n" + last +
                           "<entry/>\n<entry/>\n<entry/>\n" + end);
    // Takes out the added column, first and last being 1, and the file is what it was.
    ASSERT_EQ(HostDeleteColumns(document, table, 1, 1), 0);
    EXPECT_EQ(Saved(), xml);
}

TEST_F(Xml, DeclarationsMayStandInOtherFiles) {
    std::filesystem::create_directory("sub");
    // part.xml is named relative to this file and not to a.xml, so it means sub/part.xml.
    Store("sub/all.ent",
          "<!ENTITY v '1.2'><!ENTITY m '<b>m</b>'><!ENTITY part SYSTEM 'part.xml'>"
          "<!ATTLIST p k CDATA 'usual'>");
    Store("sub/part.xml", "<p>part &v;</p>");
    // Neither the document type's own file nor none.ent can be had. Reading goes on without them,
    // and since they might have declared it, the undeclared entity below is no error but stays as
    // written.
    const std::string declarations =
        "<!DOCTYPE a SYSTEM \"http://nowhere/a.dtd\" [<!ENTITY % none SYSTEM \"none.ent\"> %none;"
        "<!ENTITY % all SYSTEM \"sub/all.ent\"> %all;<!ENTITY own \"o\">]>\n";
    ASSERT_NE(OpenXml(declarations + "<a><p x='&v;'>&v; &m; &own; &unknown;</p>&part;</a>"), 0u);
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)), "1.2 m o &unknown;|part 1.2");
    // In the text v stays a reference, but an attribute holds just its value. m has markup and is
    // written out. The default value of k, declared in all.ent, isn't written as if the paragraph
    // had it.
    EXPECT_EQ(Saved(), declarations +
                           "<a>\n<p x=\"1.2\">&v; <b>m</b> &own; &unknown;</p>\n"
                           "&part;\n</a>\n");
}

TEST(StructFunctions, AreAllServed) {
    const framemaker::StructCalls& served = framemaker::ServedStructCalls();
// Each row of the included list becomes one expectation that the table has a function under that
// name, so a row without an implementation fails here by name. The macro is undefined afterwards
// because the list is made to be included with differing definitions.
#define STRUCT_CALL(slot, result, name, ...) EXPECT_TRUE(served.name) << #name;
#include "hostkit/struct_rows.inc"
#undef STRUCT_CALL
}

TEST_F(Xml, MayBeNestedDeeply) {
    const std::pair<std::string, std::string> cases[] = {
        {"<b>", "</b>"},
        {"<s><p>x</p>", "</s>"},
        {"<footnote>x", "</footnote>"},
        {"<table><tgroup cols='1'><tbody><row><entry>", "</entry></row></tbody></tgroup></table>"},
    };
    // Lives through the whole loop, so that the time limit measures the reading and saving of all
    // cases alike.
    const UncheckedBlocks unchecked;
    for (const auto& [begin, end] : cases) {
        std::string xml = "<a>x";
        // With 20'000 levels, a step that goes up to the root for each element would do some 200
        // million moves, and one that calls itself for each level would use up the stack.
        for (int i = 0; i < 20'000; ++i) xml += begin;
        for (int i = 0; i < 20'000; ++i) xml += end;
        xml += "</a>";
        const double start = CpuSeconds();
        ASSERT_NE(OpenXml(xml), 0u) << begin;
        const std::string saved = Saved();
        EXPECT_LT(CpuSeconds() - start, 5) << begin;
        // Elements may be added on the way but not lost. One "<" less is allowed because the
        // innermost empty element, such as "<b></b>", is written as "<b/>".
        EXPECT_GE(std::ranges::count(saved, '<'), std::ranges::count(xml, '<') - 1) << begin;
        HostClose(document, true);
    }
}

// A few lines whose last entity holds a thousand million times what the first one does.
std::string NestedEntities(const std::string& first) {
    std::string declared = "<!ENTITY e0 '" + first + "'>";
    for (int i = 1; i < 10; ++i) {
        declared += "<!ENTITY e" + std::to_string(i) + " '";
        for (int count = 0; count < 10; ++count) declared += "&e" + std::to_string(i - 1) + ';';
        declared += "'>";
    }
    return "<!DOCTYPE a [" + declared + "]><a>&e9;</a>";
}

TEST_F(Xml, WhatIsWrongIsToldAndLeavesNothing) {
    // In order: an element left open, no root element, entities that hold each other, an entity
    // that opens an element closed outside it, an attribute given twice, and entities that grow
    // beyond measure, once with text and once with elements.
    const std::string cases[] = {
        "<a><b></a>",
        "<?xml version='1.0'?>",
        "<!DOCTYPE a [<!ENTITY x '&y;<b/>'><!ENTITY y '&x;<b/>'>]><a>&x;</a>",
        "<!DOCTYPE a [<!ENTITY x '<b>'>]><a>&x;</b></a>",
        "<a b='1' b='2'/>",
        NestedEntities("x"),
        NestedEntities("<b/>"),
    };
    for (const std::string& xml : cases) {
        // Both keep what the case before left, so they are cleared to show that this one reports
        // its own error.
        session.error = 0;
        session.console.clear();
        EXPECT_EQ(OpenXml(xml), 0u) << xml;
        EXPECT_EQ(HostError(), HostErrors::BadFileType) << xml;
        EXPECT_NE(session.console.find("a.xml:1: "), std::string::npos) << session.console;
        // The half-read document has to be closed again, not just withheld from the caller.
        EXPECT_EQ(HostGetId(0, 0, FirstOpenDoc), 0u) << xml;
    }
    // A plain text has no elements and so can't be XML. Saving must refuse with this status
    // instead of writing something.
    Store("text.txt", "text");
    document = Open("text.txt");
    EXPECT_EQ(Save(document, "b.xml", {{SaveParameter::FileType, HostConstant::SaveFmtXml}}), 0u);
    EXPECT_EQ(status, std::vector<int32_t>{SaveStatus::Unstructured});
}

// ---- A client that takes part ----

// It writes all events down, and changes what the test asks for.
class XmlEvents : public Xml {
  protected:
    // The host gets the bare address of this table, so order and types of the members are part of
    // the interface. count is the number of functions that follow and has to change with them.
    struct Callbacks {
        int32_t version = 1;
        int32_t count = 4;
        int32_t (*read)(const char*, uint64_t, uint64_t) = Read;
        int32_t (*write)(const char*, uint64_t, uint64_t) = Write;
        char* (*findEntity)(const char*, const char*, int32_t, const char*) = FindEntity;
        void (*free)(void*) = HostFree;
    };
    using Change = std::function<void(int32_t event, uint64_t object, const std::string& name)>;

    // events, change and convert are static and would otherwise keep their values from the test
    // before. The notification must be switched on too, or the host wouldn't ask the client for
    // its table.
    void SetUp() override {
        Xml::SetUp();
        events.clear();
        change = nullptr;
        convert = true;
        session.wantedNotifications[Notification::NoteClientCall] = true;
        // Two messages connect both sides. The first brings the address of the host's functions as
        // a decimal number, which SetStructFuncs takes over; the second asks for the table of this
        // client, whose address goes back as the reply.
        session.client.notify = [](int32_t, uint32_t, const char* text, int32_t) {
            const std::string message = text;
            const std::string functions = "CMD StructFuncs ";
            if (message.starts_with(functions))
                SetStructFuncs(
                    reinterpret_cast<const void*>(std::stoull(message.substr(functions.size()))));
            if (message == "CMD GetStructCBFuncs")
                HostSetReply(static_cast<int32_t>(reinterpret_cast<uintptr_t>(Table())));
        };
    }
    void TearDown() override {
        // The functions are given up before the base takes down what they work on.
        SetStructFuncs(nullptr);
        Xml::TearDown();
    }

    // The address goes through a number of 32 bits.
    static Callbacks* Table() {
        // Made once and kept for the whole run, since each test hands out the same address.
        static Callbacks* const table = [] {
            void* memory = nullptr;
            // An ordinary allocation in a 64-bit process may lie above 32 bits and would be cut
            // off in the reply. So fixed low addresses are tried in steps of 64 KB, the
            // granularity of VirtualAlloc, until one is free.
            for (uintptr_t at = 0x20000000; !memory; at += 0x10000)
                memory = VirtualAlloc(reinterpret_cast<void*>(at), sizeof(Callbacks),
                                      MEM_RESERVE | MEM_COMMIT, PAGE_READWRITE);
            return new (memory) Callbacks;
        }();
        return table;
    }

    static void Note(const char* name, const char* text) {
        // Both "SrEvt" and "SwEvt" have five letters, so reading and writing give names of the
        // same form, such as "BeginDoc".
        const std::string event = std::string(name).substr(5);  // without "SrEvt"
        events += event + (text && *text ? std::string("(") + text + ")" : "") + ' ';
    }
    static int32_t Read(const char* script, uint64_t event, uint64_t object) {
        application = script;
        const HostReadEvent& record = *StructApiGetReadEvent(object);
        // The event passed as a number and the one got through the object must be the same record,
        // not a copy.
        EXPECT_EQ(reinterpret_cast<uint64_t>(&record), event);
        Note(SrEvtNameByCode(record.type), record.text);
        // Set again for each event, so a change that clears it skips the host's own handling for
        // this event only. 0 is then returned as success.
        convert = true;
        if (change) change(record.type, object, record.text ? record.text : "");
        return convert ? StructApiDefaultReadEvent(event, object) : 0;
    }
    static int32_t Write(const char* script, uint64_t event, uint64_t object) {
        application = script;
        const HostWriteEvent& record = *StructApiGetWriteEvent(object);
        Note(SwEvtNameByCode(record.type), record.text);
        // Write events of elements carry no name as text, so change gets the tag the element is
        // going to have. The string belongs to the caller and is freed by HostOwned.
        const HostOwned<char> tag(StructApiGetCVStructuredGi(object));
        convert = true;
        if (change) change(record.type, object, tag ? tag.get() : "");
        return convert ? StructApiDefaultWriteEvent(event, object) : 0;
    }
    // Sends the entity "f" to another file by putting "two" for the last "one" in the path;
    // searching from the end spares a folder that has "one" in its name. The null pointer leaves
    // the other entities where they are. The answer is a copy made by StrDup, for which the table
    // offers HostFree.
    static char* FindEntity(const char*, const char* name, int32_t, const char* file) {
        std::string other = file;
        if (std::string(name) != "f") return nullptr;
        other.replace(other.rfind("one"), 3, "two");
        return StrDup(other);
    }

    // The callbacks are plain functions without an object, so what they share with the tests has
    // to be static.
    static inline std::string events;
    static inline std::string application;
    static inline Change change;
    static inline bool convert;
};

TEST_F(XmlEvents, ComeInOrder) {
    OpenXml("<a x='1'><!--c--><p>t</p></a>");
    EXPECT_EQ(events,
              "BeginReader BeginDoc BeginElement(a) Comment(c) BeginElement(p) CData(t) "
              "EndElement(p) EndElement(a) EndDoc EndReader ");
    EXPECT_EQ(application, "a");
    events.clear();
    Saved();
    // The comment was read as a marker and so is told as one when written, while the elements come
    // without their names.
    EXPECT_EQ(events,
              "BeginWriter BeginDoc BeginElement Marker(c) BeginElement Text(t) EndElement "
              "EndElement EndDoc EndWriter ");
}

TEST_F(XmlEvents, ChangeWhatIsRead) {
    Store("one.xml", "<p>one</p>");
    Store("two.xml", "<p>two</p>");
    // On a begin event name is the tag; on others it is the text, so the word "secret" is replaced
    // when its characters come. "ignored" skips the default handling and gets no element, yet the
    // paragraph in it is still read.
    change = [](int32_t event, uint64_t object, const std::string& name) {
        if (event != StructReadEvent::SrEvtBeginElement) {
            if (name == "secret") StructApiSetCVFmText(object, "***");
            return;
        }
        if (name == "old") StructApiSetCVElementTag(object, "new");
        if (name == "wrapper") StructApiSetReadProcessingFlags(object, StructProcessing::Unwrap);
        if (name == "gone")
            StructApiSetReadProcessingFlags(object, StructProcessing::UnwrapAndDropContent);
        if (name == "empty") StructApiSetReadProcessingFlags(object, StructProcessing::DropContent);
        if (name == "ignored") convert = false;
        if (name != "marked") return;
        const HostReadEvent& source = *StructApiGetReadEvent(object);
        ASSERT_EQ(source.attributes.count, 1u);
        EXPECT_STREQ(source.attributes.items[0].name, "k");
        EXPECT_STREQ(StructApiStringListItem(source.attributes.items[0].values, 0), "v");
        // The attribute is a copy that belongs to this code. Its name is freed and replaced by an
        // allocated one, because StructApiFreeReadCVAttr frees it in the end. Set under the new
        // name, it comes beside k rather than in its place, hence both in the saved file.
        HostAttributeEx attribute = StructApiGetReadCVAttr(object, "k");
        HostFree(attribute.name);
        attribute.name = StrDup("l");
        EXPECT_EQ(StructApiSetReadCVAttr(object, &attribute), 0);
        StructApiFreeReadCVAttr(&attribute);
        StructApiSetReadPrivateData(object, StrDup("mine"));
        EXPECT_EQ(StructApiGetReadCVObjType(StructApiGetReadParent(object)),
                  StructReadObject::SrObjElement);
    };
    OpenXml(
        "<!DOCTYPE a [<!ENTITY f SYSTEM 'one.xml'>]><a>&f;<old>1</old><wrapper><p>2</p>"
        "</wrapper><gone><p>3</p></gone><empty>4</empty><ignored><p>5</p></ignored>"
        "<marked k='v'>secret</marked></a>");
    // Write calls change as well, and this one is made for objects of reading. The same goes for
    // the other tests that clear it before saving.
    change = nullptr;
    const std::string saved = Saved();
    EXPECT_EQ(saved.substr(saved.find("<a>")),
              "<a>\n&f;\n<new>1</new>\n<p>2</p>\n<empty/>\n<p>5</p>\n"
              "<marked k=\"v\" l=\"v\">***</marked>\n</a>\n");
}

TEST_F(XmlEvents, SayWhereReferencesLead) {
    change = [](int32_t event, uint64_t object, const std::string& name) {
        if (event != StructReadEvent::SrEvtBeginElement) return;
        // The values set here win over those in the source, and the saved attributes show them.
        if (name == "graphic") StructApiSetReadPropValue(object, StructProperty::File, "new.gif");
        if (name == "xref") StructApiSetReadPropValue(object, StructProperty::XRefID, "new");
    };
    OpenXml("<a><graphic fileref='old.gif'/><p>x<xref linkend='old'/></p></a>");
    change = nullptr;
    EXPECT_EQ(Saved(),
              "<a>\n<graphic fileref=\"new.gif\"/>\n<p>x<xref linkend=\"new\"/></p>\n</a>\n");
}

// The document is there while it is read: scripts work on it with all that they know.
TEST_F(XmlEvents, LetTheClientChangeTheDocument) {
    change = [this](int32_t event, uint64_t object, const std::string& name) {
        if (event != StructReadEvent::SrEvtEndElement || name != "p") return;
        const HostId read = StructApiGetReadCVDoc(object);
        const HostId element = StructApiGetCVElement(object);
        HostId wrapper = HostGetNamedObject(read, ObjectType::ElementDef, "item");
        // The second paragraph finds the definition that the first one made, so it isn't created
        // twice.
        if (!wrapper) wrapper = HostNewNamedObject(read, ObjectType::ElementDef, "item");
        // The range begins in front of the element and ends at the end of its parent. While it is
        // being read the element is the last child, so that is the element alone.
        const HostElementRange around{{HostGetId(read, element, ParentElement), element, 0},
                                      {HostGetId(read, element, ParentElement), 0, 0}};
        HostSetElementRange(read, read, ElementSelection, around);
        EXPECT_EQ(HostWrapElement(read, wrapper), 0);
    };
    OpenXml("<a><p>1</p><p>2</p></a>");
    change = nullptr;
    EXPECT_EQ(Saved(), "<a>\n<item>\n<p>1</p>\n</item>\n<item>\n<p>2</p>\n</item>\n</a>\n");
}

TEST_F(XmlEvents, ChangeWhatIsWritten) {
    OpenXml(
        "<!DOCTYPE a [<!ENTITY e 'ee'>]><a><old "
        "k='1'>x</old><gone>y</gone><wrapper><p>z</p></wrapper><p>&e;</p></a>");
    change = [](int32_t event, uint64_t object, const std::string& tag) {
        // The entity arrives as one item of kind 4. It is replaced by an item of kind 1 with the
        // text itself, so "plain" is written and the reference is gone. The list that was fetched
        // is freed here.
        if (event == StructWriteEvent::SwEvtVariable) {
            HostStructTextList texts = StructApiGetCVTextList(object);
            ASSERT_EQ(texts.count, 1u);
            EXPECT_EQ(texts.items[0].kind, 4u);
            StructApiFreeCVTextList(&texts);
            HostStructTextItem item{1, {const_cast<char*>("plain")}};
            const HostStructTextList plain{1, &item};
            EXPECT_EQ(StructApiSetCVTextList(object, &plain), 0);
        }
        if (event == StructWriteEvent::SwEvtEndElement)
            StructApiSetCVStructuredGi(object, "late");  // the tag is written already
        if (event != StructWriteEvent::SwEvtBeginElement) return;
        // This runs before the default handling writes the start tag, so the new name and
        // attributes still get into it, and the string written directly stands in front of it. The
        // two values of l are joined by a blank.
        if (tag == "old") {
            StructApiSetCVStructuredGi(object, "new");
            EXPECT_EQ(StructApiDeleteCVAttr(object, "k"), 0);
            char* values[] = {const_cast<char*>("2"), const_cast<char*>("3")};
            const HostStringList list{2, values};
            EXPECT_EQ(StructApiAddCVAttr(object, "l", &list, 0), 0);
            StructApiWriteString(2, "<added/>");
        }
        if (tag == "gone")
            StructApiSetWriteProcessingFlags(object, StructProcessing::UnwrapAndDropContent);
        if (tag == "wrapper") StructApiSetWriteProcessingFlags(object, StructProcessing::Unwrap);
    };
    const std::string saved = Saved();
    EXPECT_EQ(saved.substr(saved.find("<a>")),
              "<a><added/>\n<new l=\"2 3\">x</new>\n<p>z</p>\n<p>plain</p>\n</a>\n");
    // The old file stands when the new one would not be XML.
    change = [](int32_t event, uint64_t, const std::string& tag) {
        if (event == StructWriteEvent::SwEvtBeginElement && tag == "p")
            StructApiWriteString(2, "<open>");
    };
    // The added "<open>" is never closed. Saving notices that before it replaces b.xml, so the
    // file must still be the one of the successful saving.
    const std::string before = Stored("b.xml");
    EXPECT_EQ(Saved(), "error " + std::to_string(HostErrors::FailedExportedFileInvalid));
    EXPECT_EQ(Stored("b.xml"), before);
}

TEST_F(XmlEvents, ReferToOtherEntities) {
    OpenXml("<!DOCTYPE a [<!ENTITY e 'ee'><!ENTITY f 'ff'>]><a>&e;</a>");
    std::string name = "f";
    // name is captured by reference, so changing it below also changes what this function sets at
    // the next saving.
    change = [&](int32_t event, uint64_t object, const std::string&) {
        if (event == StructWriteEvent::SwEvtVariable)
            StructApiSetCVEntityName(object, name.c_str());
    };
    const std::string saved = Saved();
    EXPECT_EQ(saved.substr(saved.find("<a>")), "<a>&f;</a>\n");
    // Nobody knows its text, and without one the word would be gone.
    name = "unknown";
    EXPECT_EQ(Saved(), "error " + std::to_string(HostErrors::FailedExportedFileInvalid));
}

TEST_F(XmlEvents, NameEntitiesOfTheSameFile) {
    Store("part.xml", "<p/>");
    OpenXml(
        "<!DOCTYPE a [<!ENTITY one SYSTEM 'part.xml'><!ENTITY two SYSTEM 'part.xml'>]>"
        "<a>&one;&two;</a>");
    // Both entities have the same file, so the file can't tell which one is meant. Each reference
    // must come with its own name.
    EXPECT_NE(events.find("BeginEntity(one)"), events.npos) << events;
    EXPECT_NE(events.find("BeginEntity(two)"), events.npos) << events;
}

TEST_F(XmlEvents, CanCancel) {
    // Canceled in the middle, when the document and its first elements exist already. Opening
    // gives 0, reports that the client canceled, and leaves no document open.
    change = [](int32_t event, uint64_t, const std::string&) {
        if (event == StructReadEvent::SrEvtCData) StructApiCancelReadOperation();
    };
    EXPECT_EQ(OpenXml("<a><p>1</p></a>"), 0u);
    EXPECT_EQ(HostError(), HostErrors::CanceledByClient);
    EXPECT_EQ(status, std::vector<int32_t>{OpenStatus::UserCanceled});
    EXPECT_EQ(HostGetId(0, 0, FirstOpenDoc), 0u);
    change = nullptr;
    OpenXml("<a><p>1</p></a>");
    change = [](int32_t, uint64_t, const std::string&) { StructApiCancelWriteOperation(); };
    EXPECT_EQ(Saved(), "error " + std::to_string(HostErrors::CanceledByClient));
    // Nobody has an object any more.
    StructApiSetErrorCode(0);
    EXPECT_EQ(StructApiGetCurReadConvObj(), 0u);
    // 1234 is no object of a conversion that is going on. The call answers with a null pointer and
    // sets an error instead of following the number; the code was cleared before, so it is from
    // here.
    EXPECT_EQ(StructApiGetCVElementTag(1234), nullptr);
    EXPECT_EQ(StructApiGetErrorCode(), StructApiError::InvalidConversionObject);
}

TEST_F(XmlEvents, TellOfColumns) {
    OpenXml(
        "<a><table><tgroup cols='2'><colspec colname='x' colwidth='1*'/><colspec colname='y'/>"
        "<tbody><row><entry>1</entry><entry>2</entry></row></tbody></tgroup></table></a>");
    std::string widths;
    change = [&](int32_t event, uint64_t object, const std::string&) {
        if (event != StructWriteEvent::SwEvtBeginColspec) return;
        // A column without a width gives a null pointer, noted as "-". The first column has "1*"
        // and the second none, which makes "1*-".
        const char* width = StructApiGetWritePropValue(object, StructProperty::ColWidth);
        widths += width ? width : "-";
        // A column specification has nothing inside, so unwrapping it leaves it out of the file
        // altogether.
        if (!width) StructApiSetWriteProcessingFlags(object, StructProcessing::Unwrap);
    };
    const std::string saved = Saved();
    EXPECT_EQ(widths, "1*-");
    EXPECT_NE(saved.find("<colspec colname=\"x\" colwidth=\"1*\"/>\n<tbody>"), saved.npos) << saved;
}

TEST_F(XmlEvents, LeavePartsOfTablesOut) {
    const std::string row = "<row>\n<entry>2</entry>\n</row>\n";
    const std::string xml = "<a>\n<table>\n<tgroup cols=\"1\">\n<colspec colname=\"c\"/>\n";
    change = [](int32_t, uint64_t object, const std::string& name) {
        // Only the row with an id has attributes. It is dropped with its cell, which leaves two of
        // the three rows.
        if (name == "row" && StructApiGetReadEvent(object)->attributes.count)
            StructApiSetReadProcessingFlags(object, StructProcessing::UnwrapAndDropContent);
    };
    OpenXml(xml + "<thead>" + row + "</thead><tbody>" + row +
            "<row id='x'><entry>3</entry></row></tbody></tgroup></table></a>");
    EXPECT_EQ(HostGetInt(document, HostGetId(document, document, FirstTblInDoc), TblNumRows), 2);
    // The heading is left out of the file but not of the document, so just the body with its row
    // is written.
    change = [](int32_t event, uint64_t object, const std::string&) {
        if (event == StructWriteEvent::SwEvtBeginTableHeading)
            StructApiSetWriteProcessingFlags(object, StructProcessing::UnwrapAndDropContent);
    };
    EXPECT_EQ(Saved(), xml + "<tbody>\n" + row + "</tbody>\n</tgroup>\n</table>\n</a>\n");
}

TEST_F(XmlEvents, KeepTheOrderOfRows) {
    const std::string begin =
        "<a>\n<table>\n<tgroup cols=\"1\">\n<colspec "
        "colname=\"c1\"/>\n<tbody>\n<row>\n<entry>1</entry>\n</row>\n";
    const std::string end =
        "<row>\n<entry>2</entry>\n</row>\n</tbody>\n</tgroup>\n</table>\n</a>\n";
    change = [](int32_t event, uint64_t object, const std::string& name) {
        if (event != StructReadEvent::SrEvtEndElement || name != "row") return;
        const HostId read = StructApiGetReadCVDoc(object), row = StructApiGetCVFmObj(object);
        // A row is added above the one just read, while the next is still to come. The rows of the
        // file must keep their order all the same, and the added ones, which have no elements,
        // aren't written.
        EXPECT_EQ(StructApiAddTableRows(read, row, HostConstant::Above, 1), 0);
    };
    OpenXml(begin + end);
    change = nullptr;
    EXPECT_EQ(Saved(), begin + end);
}

TEST_F(XmlEvents, GoOnBehindWhatIsDeletedMeanwhile) {
    OpenXml("<a><p>1</p><p>2</p><p>3</p></a>");
    int32_t left = 1;
    change = [&](int32_t event, uint64_t object, const std::string& tag) {
        // The condition counts left down only at paragraphs, so the first one is deleted and the
        // rest are left alone, also at the second saving. The event already under way still writes
        // its element; writing then goes on with the next, and the second file lacks the deleted
        // one.
        if (event == StructWriteEvent::SwEvtBeginElement && tag == "p" && left-- > 0)
            HostDeleteObject(document, StructApiGetCVElement(object));
    };
    EXPECT_EQ(Saved(), "<a>\n<p>1</p>\n<p>2</p>\n<p>3</p>\n</a>\n");
    EXPECT_EQ(Saved(), "<a>\n<p>2</p>\n<p>3</p>\n</a>\n");
}

// Whatever scripts do while they hear of an event.
TEST_F(XmlEvents, OutliveAnyChangeOfTheDocument) {
    std::mt19937 random;
    // limit must not be 0, which the callers see to: any returns early when it has found nothing.
    auto below = [&](size_t limit) { return static_cast<int32_t>(random() % limit); };
    constexpr HostObjectType types[] = {
        ObjectType::Pgf,  ObjectType::Element, ObjectType::Marker,
        ObjectType::Fn,   ObjectType::Tbl,     ObjectType::Row,
        ObjectType::Cell, ObjectType::Var,     ObjectType::ElementDef};
    HostId busy = 0;
    int rarely = 4;
    // Picks a random object of the type from the document in busy, or 0 if it has none. The edits
    // below are called with 0 as well.
    auto any = [&](HostObjectType type) -> HostId {
        framemaker::Contents* contents = framemaker::FindContents(busy);
        std::vector<HostId> all;
        for (auto* each = contents->First(type); each; each = contents->Next(each->id))
            all.push_back(each->id);
        return all.empty() ? 0 : all[below(all.size())];
    };
    change = [&](int32_t, uint64_t, const std::string&) {
        // Acts on one event in rarely on average and lets the others pass.
        if (below(rarely)) return;
        busy = StructApiGetMainDocBook();
        // Once in about forty edits the document itself is closed while the event is being told.
        if (!below(40)) return void(HostClose(busy, true));
        const HostId paragraph = any(ObjectType::Pgf);
        // Deleting has two of the four cases and so comes twice as often as adding or removing
        // text. Results are ignored, since ranges may be the wrong way round or objects 0; what
        // counts is that the host survives.
        switch (below(4)) {
            case 0:
            case 1:
                return void(HostDeleteObject(busy, any(types[below(std::size(types))])));
            case 2:
                return void(HostAddText(busy, {paragraph, 0}, "x\ny"));
            default:
                return void(HostDeleteText(busy, {{any(ObjectType::Pgf), 0}, {paragraph, 1}}));
        }
    };
    const char* const row = "<row><entry>1</entry><entry>2<footnote>3</footnote></entry></row>";
    const std::string xml =
        std::string("<a><p>x<b>y</b></p><?i j?><table><title>t</title><tgroup cols='2'><thead>") +
        row + "</thead><tbody>" + row + row +
        "</tbody></tgroup></table><p>&#x3a9;<xref linkend='i'/></p><s><p>1</p><p>2</p></s></a>";
    // Kept aside because change is taken out and put back in every round.
    const auto edit = change;
    for (int seed = 0; seed < 60; ++seed) {
        // Seeded anew for each round, so a round that fails can be repeated alone. rarely goes
        // from 2 to 14, from a change at every other event to a few in the whole file.
        random.seed(seed);
        rarely = 2 + seed % 13;
        events.clear();
        // Even rounds read undisturbed, so that saving starts with the whole document. Odd ones
        // are disturbed while reading too.
        change = seed % 2 ? edit : nullptr;
        OpenXml(xml);
        change = edit;
        // document is 0 when a disturbed opening failed, and then there is nothing to save.
        if (document) Save(document, "b.xml");
        change = nullptr;
        // The host is asked what is open, since an edit may have closed the document and left its
        // id here.
        if (HostGetId(0, 0, FirstOpenDoc)) HostClose(HostGetId(0, 0, FirstOpenDoc), true);
    }
    // By now nothing is open, so no id of a closed document is left to the teardown.
    document = 0;
}

}  // namespace
