// Saved documents mean the same to another reader as the files that they were read from.
#include "tests/unit/xml/other_reader.h"

#include <objbase.h>

#include <random>

#include "base/encodings.h"
#include "objects/xml/document.h"
#include "tests/unit/support/test_folder.h"

namespace {

// Makes small documents of everything that XML has.
class Generator {
  public:
    // The seed alone feeds the choices, so a failing document can be made again from its number.
    explicit Generator(uint32_t seed) : random_(seed) {}

    // Characters above 7F stand here as single bytes of ISO-8859-1. The caller has to turn the
    // whole text into the encoding that the declaration names.
    std::string Document(const std::string& encoding) {
        std::string text = "<?xml version='1.0' encoding='" + encoding + "'?>\n";
        if (Pick(2)) text += Remark();
        if (Pick(2))
            text +=
                "<!DOCTYPE list SYSTEM 'none.dtd' [<!ELEMENT list ANY>\n<!ATTLIST b c CDATA 'd>'>"
                "<!-- > --> <!ENTITY % p '<!ENTITY q \"r\">'> <!NOTATION n SYSTEM 'o'>]\n>";
        return text + Element(0) + (Pick(2) ? "\n" + Remark() : "");
    }

  private:
    uint32_t Pick(uint32_t count) { return random_() % count; }
    // The length comes from the list at the call, so a list can grow without another change.
    template <size_t Count>
    std::string One(const char* const (&texts)[Count]) {
        return texts[Pick(Count)];
    }

    std::string Remark() { return One({"<!-- a - b\n> -->", "<!---->", "<?p a > b?>", "<?q?>"}); }

    std::string Content(uint32_t depth) {
        // Cases 0 to 5 end here, and 6 to 8 go one element deeper. From depth 5 on only the first
        // six can be picked, which ends the recursion.
        switch (Pick(depth < 5 ? 9 : 6)) {
            case 0:
                return One({"text", " a  b ", "\nlines\n and lines\n", "\xE4\xF6"});
            case 1:
                return One(
                    {"&lt;b&gt;", "&amp;amp;", "&#228;", "&#x3b1;", "&quot;&apos;", "]]&gt;"});
            case 2:
                return One({"<![CDATA[<c>]]>", "<![CDATA[ &amp;\n\n]]>", "<![CDATA[-->]]>",
                            "<![CDATA[]]]]>"});
            case 3:
                return Remark();
            case 4:
                return One({"\n", "  ", "\n  "});
            case 5:
                return "x";
            default:
                return Element(depth + 1);
        }
    }

    std::string Element(uint32_t depth) {
        // The root has the name that the document type gives.
        const std::string name = depth ? One({"a", "b", "long-name", "c.d", "_e"}) : "list";
        std::string text = "<" + name;
        for (const char* attribute : {"x", "y", "zebra"}) {
            // An attribute is kept one time in three. Each name comes up once in the loop, since
            // XML forbids an attribute twice in one tag.
            if (Pick(3)) continue;
            text += One({" ", "\n", "  \n "}) + attribute + One({"=", " = "});
            text += One({"''", "\"it's\"", "'\"'", "'&quot;&apos;'", "'a\nb'", "'&lt;&amp;&#65;>'",
                         "'\xE4'"});
        }
        // One element in four is closed at once. The others get none to eight pieces of content,
        // so a start and an end tag with nothing between them occur too.
        if (!Pick(4)) return text + One({"/>", " />"});
        text += One({">", "\n>"});
        for (uint32_t count = Pick(9); count > 0; --count) text += Content(depth);
        return text + "</" + name + ">";
    }

    std::mt19937 random_;
};

class OtherReader : public TestFolder {
  protected:
    // COM is initialized for each thread, and ReadByOther needs it on the one that runs the test.
    // It has released its interfaces by the time the destructor closes COM.
    OtherReader() { CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED); }
    ~OtherReader() override { CoUninitialize(); }
};

}  // namespace

TEST_F(OtherReader, ReadsWhatIsSaved) {
    struct Encoding {
        const char* name;
        // Takes the bytes of ISO-8859-1 that Generator makes and gives those to store.
        std::string (*encode)(const std::string& latin);
    };
    const Encoding encodings[] = {
        {"ISO-8859-1", [](const std::string& latin) { return latin; }},
        {"UTF-8",
         [](const std::string& latin) { return WideToUtf8(CodePageToWide(latin, 28591)); }},
        {"UTF-16",
         [](const std::string& latin) {
             // The byte order mark goes first. A wchar_t has two bytes on Windows, hence twice the
             // size below.
             const std::wstring text = L'\xFEFF' + CodePageToWide(latin, 28591);
             return std::string(reinterpret_cast<const char*>(text.data()), text.size() * 2);
         }},
    };
    for (uint32_t seed = 0; seed < 120; ++seed) {
        // The encodings take turns, so each of the three gets 40 of the 120 documents.
        const Encoding& encoding = encodings[seed % std::size(encodings)];
        const std::string source = Generator(seed).Document(encoding.name);
        Store("a.xml", encoding.encode(source));
        const auto meaning = ReadByOther((folder_ / "a.xml").wstring());
        // The source has to pass the other reader first, or there would be nothing to compare
        // with.
        ASSERT_TRUE(meaning) << source;

        EXMLDocument document;
        // The two calls report success differently: loading gives 1, saving 0.
        ASSERT_EQ(document.LoadFromFile(Path("a.xml").c_str()), 1);
        ASSERT_EQ(document.SaveToFile(Path("b.xml").c_str()), 0);
        const auto saved = ReadByOther((folder_ / "b.xml").wstring());
        ASSERT_TRUE(saved) << source << "\n----\n" << Stored("b.xml");
        // The saved bytes may differ from the source; what the other reader finds in them may not.
        ASSERT_EQ(WideToUtf8(*saved), WideToUtf8(*meaning)) << source << "\n----\n"
                                                            << Stored("b.xml");

        EXMLDocument again;
        again.LoadFromFile(Path("b.xml").c_str());
        again.SaveToFile(Path("c.xml").c_str());
        // Once saved, a document is settled: to load and save it again must not change a byte.
        ASSERT_EQ(Stored("c.xml"), Stored("b.xml")) << source;
    }
}
