// Documents in memory, and their way from and to files.
#include "objects/xml/document.h"

#include "base/text_settings.h"
#include "tests/unit/support/test_folder.h"

namespace {

using XmlFiles = TestFolder;

std::string Names(EXMLNode* parent) {
    std::string names;
    for (EXMLNode* node = parent->GetFirstChild(); node; node = node->next) names += node->name;
    std::string back;
    for (EXMLNode* node = parent->GetLastChild(); node; node = node->GetPreviousSibling())
        back.insert(0, node->name);
    EXPECT_EQ(names, back);
    EXPECT_EQ(names.size(), parent->GetChildCount());
    return names;
}

}  // namespace

TEST(XmlTree, KeepsItsListsInOrder) {
    EXMLDocument document;
    EXMLNode* a = document.CreateNode(EXMLNodeType::Element, "a");
    EXMLNode* text = document.CreateNode(EXMLNodeType::Text, {}, "t");
    EXMLNode* part[5];
    for (int i = 0; i < 5; ++i)
        part[i] = document.CreateNode(EXMLNodeType::Element, std::string(1, '1' + i));
    EXPECT_EQ(a->AppendChild(part[1]), 0);
    EXPECT_EQ(a->InsertBefore(part[1], part[0]), 0);
    EXPECT_EQ(a->InsertAfter(part[1], part[3]), 0);
    EXPECT_EQ(a->InsertBefore(part[3], part[2]), 0);
    EXPECT_EQ(a->InsertBefore(nullptr, part[4]), 0);
    EXPECT_EQ(Names(a), "51234");
    EXPECT_EQ(a->GetChildAt(0), part[4]);
    EXPECT_EQ(a->GetChildAt(4), part[3]);
    EXPECT_EQ(a->GetChildAt(5), nullptr);
    EXPECT_EQ(a->GetChildAt(-1), nullptr);

    EXPECT_EQ(a->AppendChild(nullptr), -1);
    EXPECT_EQ(text->AppendChild(a), -2405);
    EXPECT_EQ(text->RemoveChildren(), -2405);
    EXPECT_EQ(part[0]->RemoveChild(part[1]), nullptr);
    EXPECT_EQ(a->RemoveChild(part[3]), part[3]);
    EXPECT_EQ(a->RemoveChild(part[1]), part[1]);
    EXPECT_EQ(a->RemoveFirstChild(), part[4]);
    EXPECT_EQ(Names(a), "13");
    a->AppendChild(text);
    EXPECT_EQ(a->RemoveChildren(3), 0);
    EXPECT_EQ(Names(a), "13");
    EXPECT_EQ(a->RemoveChildren(), 0);
    EXPECT_EQ(Names(a), "");
}

TEST(XmlTree, AnswersNamesValuesAndAttributes) {
    EXMLDocument document;
    ASSERT_EQ(document.LoadFromText("<?p q?><!DOCTYPE r SYSTEM 's' [<!NOTATION n x>]>"
                                    "<r id='1' ID='' id='2'>&lt;&nbsp;<!--c--><B><n/></B></r>"),
              0);
    struct Row {
        EXMLNode* node;
        const char *className, *name, *value, *text;
    };
    EXMLNode* top = document.Node();
    EXMLNode* root = document.GetDocumentElement();
    EXMLNode* id = root->GetAttributeNode("id");
    ASSERT_TRUE(id);
    const Row rows[] = {
        {top, "eXmlDocument", "#document", nullptr, nullptr},
        {top->GetChildAt(0), "eXmlProcessingInstruction", "p", "q", "q"},
        {top->GetChildAt(1), "eXmlDoctype", "r", nullptr, ""},
        {top->GetChildAt(1)->firstChild, "eXmlNotation", "n", nullptr, ""},
        {root, "eXmlElement", "r", nullptr, nullptr},
        {root->firstChild, "eXmlText", "#text", "<&nbsp;", "<&nbsp;"},
        {root->GetChildAt(1), "eXmlComment", "#comment", "c", "c"},
        {id, "eXmlAttribute", "id", "2", "2"},
        {id->GetFirstChild(), "eXmlText", "#text", "2", "2"},
        {id->parent, "eXmlNamedNodeMap", "#namednodemap", nullptr, nullptr},
    };
    const auto text = [](const std::optional<std::string>& value) {
        return value.value_or("none");
    };
    for (const Row& row : rows) {
        EXPECT_STREQ(row.node->GetClassName(), row.className);
        EXPECT_STREQ(row.node->GetNodeName(), row.name);
        EXPECT_EQ(text(row.node->GetNodeValue()), row.value ? row.value : "none") << row.className;
        EXPECT_EQ(text(row.node->GetText()), row.text ? row.text : "none") << row.className;
    }
    EXPECT_EQ(root->attributes->GetChildCount(), 2u);
    EXPECT_FALSE(root->GetAttributeNode("ID")->GetNodeValue());
    EXPECT_EQ(root->firstChild->SetAttribute("a", "b"), nullptr);

    EXPECT_EQ(top->FindChild("b", 0, false), nullptr);
    EXPECT_EQ(top->FindChild("P", 0, false), top->firstChild);
    EXPECT_EQ(top->FindChild("N", 1, true), root->GetChildAt(2)->firstChild);
    EXPECT_EQ(top->FindChild("none", 0, true), nullptr);
}

// In the encoding of the texts around them, which a script converts as a whole.
TEST(XmlTree, ReadsNumberedCharacters) {
    const TextSettings before = textSettings;
    struct Row {
        int32_t mode;
        const char *source, *text;
    };
    const Row rows[] = {
        {EncodingModes::Utf8, "it&#39;s &#xE4;&#x1F600;&amp;#39;",
         "it's \xC3\xA4\xF0\x9F\x98\x80&#39;"},
        {EncodingModes::Utf8, "&#0;&#xD800;&#x110000;&#99999999999;&#9;\t.",
         "&#0;&#xD800;&#x110000;&#99999999999;  ."},
        {EncodingModes::Utf8, "\n  one\n\xC3\xA4\n&amp;\n\ttwo \n  three&#10;four\n",
         "  one \xC3\xA4 & two   three\nfour"},
        // The next word may stand behind a comment, and in an element.
        {EncodingModes::Utf8, "one\n<!--c-->two", "one "},
        {EncodingModes::Utf8, "one\n<!--c--><b>two</b>", "one "},
        {EncodingModes::Utf8, "one\n<!--c-->\n", "one"},
        {EncodingModes::Utf8, "K\xE4se&#228;&#945;", "K\xE4se\xE4&#945;"},
        {EncodingModes::FrameRoman, "&#228;", "\xE4"},
        {EncodingModes::FrameRoman, "\xC3\xB6&#228;", "\xC3\xB6\xC3\xA4"},
    };
    for (const auto& [mode, source, text] : rows) {
        textSettings.EncodingMode = mode;
        EXMLDocument document;
        document.LoadFromText(("<a>" + std::string(source) + "</a>").c_str());
        EXPECT_EQ(document.GetDocumentElement()->firstChild->GetText(), text) << source;
    }
    textSettings = before;
    EXMLDocument document;
    document.LoadFromText("<a b='&#65;&amp;&lt;&apos;'/>");
    EXMLNode* attribute = document.GetDocumentElement()->GetFirstAttribute();
    EXPECT_EQ(attribute->GetText(), "A&amp;&lt;'");
    EXPECT_EQ(attribute->GetFirstChild()->GetText(), "A&amp;&lt;'");
}

TEST_F(XmlFiles, AreSavedAsTheyWereRead) {
    struct Row {
        const char *file, *source, *saved;
    };
    const Row rows[] = {
        {"a.xml", "\xEF\xBB\xBF<a  x='1' y=''><b>t</b><c></c></a>",
         "<a x=\"1\" y=\"\">\r\n<b>\r\nt\r\n</b>\r\n<c/>\r\n</a>\r\n"},
        {"quotes.xml", "<a x='\"' y=\"'\" z=\"'&quot;&apos;\"/>",
         "<a x='\"' y=\"'\" z=\"'&quot;&apos;\"/>\r\n"},
        {"references.xml", "<a>&#8211;&amp;#8211;&nbsp;&x &1; <![CDATA[ & ]]>&#xe4;</a>",
         "<a>\r\n&#8211;&amp;#8211;&nbsp;&amp;x &amp;1; <![CDATA[ & ]]>&#xe4;\r\n</a>\r\n"},
        // Nothing may come between text and what isn't a tag.
        {"joined.xml", "<a>b<!--c--><?d e?>f\n\tg<h/>i</a><!--j-->",
         "<a>\r\nb<!--c--><?d e?>f\r\n\tg\r\n<h/>\r\ni\r\n</a>\r\n<!--j-->\r\n"},
        {"type.xml", "<!DOCTYPE a SYSTEM 's' [ <!ENTITY % e \"v\"> %e; <!--c--> ] ><a/>",
         "<!DOCTYPE a SYSTEM 's' [ <!ENTITY % e \"v\">\r\n%e;\r\n<!--c-->\r\n ] >\r\n<a/>\r\n"},
        {"second.xml", "<a/><b>t<!--c--></b>", "<a/>\r\n<!--c-->\r\n"},
        {"open.xml", "<a><b>t</c>u", "<a>\r\n<b>\r\nt\r\n</b>\r\nu\r\n</a>\r\n"},
        {"empty.xml", "", ""},
        {"s.INI", "a=b\nc=\n[x]\nd=e", "[$$Section]\r\na=b\r\nc=\r\n"},
        {"ini", "<a>b</a>", "<a>\r\nb\r\n</a>\r\n"},
        {"t.x.ini", "[s]\nATTR-i=1\nk=v w\nline\n", "[s]\r\nATTR-i=1\r\nk=v w\r\nKEY1=line\r\n"},
    };
    for (const Row& row : rows) {
        Store(row.file, row.source);
        for (int pass = 0; pass < 2; ++pass) {
            EXMLDocument document;
            EXPECT_EQ(document.LoadFromFile(Path(row.file).c_str()), 1);
            EXPECT_STREQ(document.GetUrl(), Path(row.file).c_str());
            EXPECT_EQ(document.SaveToFile(Path(row.file).c_str()), 0);
            EXPECT_EQ(Stored(row.file), row.saved) << row.source;
        }
    }
    EXMLDocument document;
    document.LoadFromText("<a x='1'>t<b y='2'>u<c>v\nw\tx\n<![CDATA[y]]></c></b></a>");
    document.SaveToFile(Path("tree.ini").c_str());
    EXPECT_EQ(Stored("tree.ini"), "[a]\r\nATTR-x=1\r\nt\r\nb=uv w\tx y\r\n");
}

TEST_F(XmlFiles, AreReadInEveryForm) {
    const std::wstring text = L"<?xml version='1.0' encoding='utf-16'?><a>\x3B1</a>";
    std::string bytes(reinterpret_cast<const char*>(text.data()), text.size() * 2);
    Store("wide.xml", "\xFF\xFE" + bytes);
    for (size_t i = 0; i < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
    Store("swapped.xml", bytes);
    for (const char* name : {"wide.xml", "swapped.xml"}) {
        EXMLDocument document;
        EXPECT_EQ(document.LoadFromFile(Path(name).c_str()), 1);
        ASSERT_TRUE(document.GetDocumentElement());
        EXPECT_EQ(document.GetDocumentElement()->firstChild->GetText(), "\xCE\xB1");
        EXPECT_EQ(document.SaveToFile(Path("saved.xml").c_str()), 0);
        EXPECT_TRUE(Stored("saved.xml").starts_with(std::string_view("\xFF\xFE<\0?\0", 6)));
    }

    EXMLDocument document;
    EXPECT_EQ(document.GetUrl(), nullptr);
    EXPECT_EQ(document.LoadFromFile(Path("none").c_str()), 0);
    EXPECT_STREQ(document.GetUrl(), Path("none").c_str());
    EXPECT_EQ(document.LoadDocumentFile(Path("none").c_str(), DocFormat::Xml), -2404);
    EXPECT_EQ(document.LoadFromText(nullptr), 0);
    EXPECT_EQ(document.SaveToFile(Path("none\\a.xml").c_str()), -2404);
}

// Each piece must not copy those before it.
TEST_F(XmlFiles, CanHaveADocumentTypeOfManyPieces) {
    std::string source = "<!DOCTYPE a ";
    for (int i = 0; i < 300000; ++i) source += "x[]";
    EXMLDocument document;
    document.LoadFromText((source + "><a/>").c_str());
    EXPECT_EQ(document.Node()->firstChild->textLength, 599999u);
}

// A reader that calls itself would end the program.
TEST_F(XmlFiles, CanBeNestedDeeply) {
    constexpr int depth = 100000;
    std::string source;
    for (int i = 0; i < depth; ++i) source += "<a>";
    EXMLDocument document;
    document.LoadFromText(source.c_str());
    EXPECT_EQ(document.Node()->FindChild("none", 0, true), nullptr);
    EXPECT_EQ(document.SaveToFile(Path("deep.xml").c_str()), 0);
    EXPECT_EQ(Stored("deep.xml").size(), (depth - 1) * 11u + 6);
}
