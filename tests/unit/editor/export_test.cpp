#include <gtest/gtest.h>

#include <fstream>

#include "editor/export/exporters.h"
#include "editor/lexers/lexer.h"
#include "editor/settings/property_file.h"

namespace {

class Exporters : public testing::Test {
  protected:
    // A script with its colours and folds.
    static ExportedDocument Script(std::string_view text, uint32_t codePage = 1252) {
        LexerSettings lexer;
        std::string styles = ColourText(ScriptLexer, lexer, text, 0);
        ExportedDocument document("C:\\A & B\\x_<1>.dvq", text, styles, codePage);
        document.language = "dvq";
        document.foldLevels = FoldText(ScriptLexer, lexer, text, styles, 0, FoldLevel::Base);
        return document;
    }
    static std::string Body(const std::string& page) {
        size_t body = page.find('\n', page.find("<body")) + 1;
        return page.substr(body, page.find("\n</body>") - body);
    }
    void Define(std::string_view lines) { settings.ReadPropertyText(lines); }

    EditorPropertyFile settings;
};

TEST_F(Exporters, WriteHtml) {
    Define("style.*.32=font:Courier New,size:9,back:#FFFFFF\nstyle.dvq.6=fore:#0000FF,bold\n");
    std::string page = ExportHtml(Script("If  a<b\t&c\r\n   x;"), settings);
    EXPECT_NE(page.find("<title>x_&lt;1&gt;.dvq</title>\n"), std::string::npos);
    EXPECT_NE(page.find("span {\n\tfont-family: 'Courier New';\n\tcolor: #000000;\n"
                        "\tfont-size: 9pt;\n}\n"),
              std::string::npos);
    EXPECT_NE(page.find(".S6 {\n\tfont-weight: bold;\n\tcolor: #0000FF;\n}\n"), std::string::npos);
    EXPECT_EQ(Body(page),
              "<span><span class=\"S6\">If</span> &nbsp;a&lt;b&nbsp;&amp;c<br />\n"
              "&nbsp;&nbsp;&nbsp;x;</span>");

    Define("export.html.wysiwyg=0\nexport.html.folding=1\n");
    EXPECT_EQ(Body(ExportHtml(Script("If\nLoop\nx\nEndLoop EndIf\ny"), settings)),
              "<pre><span id=\"hd0\" onclick=\"toggle('1')\"><span id=\"bt0\">- </span>"
              "<span class=\"S6\">If</span></span>\n"
              "<span id=\"ln1\"><span id=\"hd1\" onclick=\"toggle('2')\"><span id=\"bt1\">- </span>"
              "<span class=\"S6\">Loop</span></span>\n"
              "<span id=\"ln2\">&nbsp; x</span></span>\n"
              "&nbsp; <span class=\"S6\">EndLoop</span> <span class=\"S6\">EndIf</span>\n"
              "&nbsp; y</pre>");
    EXPECT_EQ(Body(ExportHtml(Script(""), settings)), "<pre>&nbsp; </pre>");
}

TEST_F(Exporters, WriteRtf) {
    Define("style.*.32=size:9\nstyle.*.6=fore:#0000FF,bold\n");
    EXPECT_EQ(ExportRtf(Script("If {\\}\r\n\t\x80"), settings),
              "{\\rtf1\\ansi\\deff0\\deftab720{\\fonttbl{\\f0\\fnil\\fcharset1 Courier New;}}"
              "{\\colortbl\\red0\\green0\\blue0;\\red255\\green255\\blue255;"
              "\\red0\\green0\\blue255;}\n\\f0\\fs18\\cf0 "
              "\\cf2\\b If\\cf0\\b0  \\{\\\\\\}\\par\n    \\u8364?}");
    EXPECT_NE(ExportRtf(Script("\xF0\x9F\x98\x80", 65001), settings).find("\\u-10179?\\u-8704?"),
              std::string::npos);
}

TEST_F(Exporters, WriteXml) {
    std::string text = ExportXml(Script("\r\n\n    a#  \n b\n"), settings);
    EXPECT_NE(text.find("filename='x_&#60;1>.dvq'"), std::string::npos);
    EXPECT_EQ(text.substr(text.find("<text>")),
              "<text>\n<line/>\n<line n='3'><s n='4'/><t n='11'>a</t><t n='0'><h/></t></line>\n"
              "<line n='4'><s/><t n='11'>b</t></line>\n</text>\n</document>\n");
    Define("export.xml.collapse.spaces=0\nexport.xml.collapse.lines=0\n");
    text = ExportXml(Script("\n  \x01\xE9"), settings);
    EXPECT_EQ(text.substr(text.find("<text>")),
              "<text>\n<line n='1'/>\n<line n='2'><s/><s/><t n='11'>&#233;</t></line>\n</text>\n"
              "</document>\n");
}

TEST_F(Exporters, WriteTex) {
    Define("style.*.6=fore:#0080FF,bold\n");
    std::string text = ExportTex(Script("If  a^~\\<_\n"), settings);
    EXPECT_NE(text.find("\\newcommand{\\zarozg}[1]{\\noindent{\\ttfamily{\\textbf{\\textcolor[rgb]"
                        "{0.0, 0.5, 1.0}{\\colorbox[rgb]{1.0, 1.0, 1.0}{#1}}}}}}\n"),
              std::string::npos);
    EXPECT_NE(text.find("Source File: x\\_$<$1$>$.dvq\n"), std::string::npos);
    EXPECT_NE(text.find("\\zarozg{If}\n\\zaroza{{\\hspace*{1em}} }\n\\zarozl{a}\n"),
              std::string::npos);
    EXPECT_NE(text.find("\\^{}\\~{}"), std::string::npos);
    EXPECT_NE(ExportTex(Script("a = ''"), settings).find("{'{}'}"), std::string::npos);
}

TEST_F(Exporters, WritePdf) {
    Define("style.*.32=size:10\nstyle.*.6=fore:#0080FF,bold\nexport.pdf.font=Courier\n");
    std::string lines = "If (" + std::string(90, 'x') + "\n";
    std::string file = ExportPdf(Script(lines), settings);
    EXPECT_NE(file.find("BT 1 0 0 1 72 714 Tm\n/F1 10 Tf 0 0 0 rg /F2 10 Tf 0 0.502 1 rg (If)Tj\n"),
              std::string::npos);
    // 468 points have room for 78 characters.
    EXPECT_NE(file.find("(" + std::string(74, 'x') + ")Tj\n0 -12.0 TD\n(" + std::string(16, 'x')),
              std::string::npos);
    // Whatever becomes a bracket is no end of the text.
    EXPECT_NE(ExportPdf(Script("//\xEF\xBC\x88(\\\xEF\xBC\xBC", 65001), settings)
                  .find("(//\\(\\(\\\\\\\\)Tj"),
              std::string::npos);
    EXPECT_TRUE(HavePdfFontsAllOf(Script("// \xC3\xBC\xE2\x82\xAC", 65001)));
    for (const char* text : {"\xCE\xB1", "\xE6\x97\xA5", "\xF0\x9F\x98\x80"})
        EXPECT_FALSE(HavePdfFontsAllOf(Script(text, 65001))) << text;
    Define("style.*.6=italics\n");
    EXPECT_NE(ExportPdf(Script("If"), settings).find("/F3 10 Tf"), std::string::npos);
    // Readers want a page.
    EXPECT_NE(ExportPdf(Script(""), settings).find("/Count 1\n"), std::string::npos);
    // The table tells where each object begins.
    size_t table = file.find("xref\n");
    EXPECT_NE(file.find("startxref\n" + std::to_string(table) + "\n%%EOF\n"), std::string::npos);
    for (int32_t object = 1; object <= 9; ++object) {
        size_t offset = std::stoul(file.substr(table + 10 + 20 * object, 10));
        EXPECT_EQ(file.substr(offset, 8), std::to_string(object) + " 0 obj\n") << object;
    }
}

}  // namespace
