/*
 * Drives an XmlEventParser with buffers and files and compares what its listener hears, the text
 * that each parse returns and the code that stays behind. The fixture's listener appends to one
 * string: the event's number, a name and its texts for each argument, and a closing bar. Hear has
 * to choose an event before the parse that should tell it, and the choice may change between two
 * pieces of one document.
 */
#include "objects/xml/event_parser.h"

#include "tests/unit/support/test_folder.h"

namespace {

class Events : public TestFolder {
  protected:
    static void Write(std::string& log, XmlEvent event, std::span<const XmlArgument> arguments) {
        log += std::to_string(static_cast<int>(event));
        for (const XmlArgument& argument : arguments) {
            log += std::string(" ") + argument.name + "=";
            for (const std::string& text : argument.texts) log += text + ",";
        }
        log += "|";
    }
    void HearAll() {
        for (int event = 0; event < static_cast<int>(XmlEvent::Count); ++event)
            parser.Hear(static_cast<XmlEvent>(event), true);
    }

    std::string log;
    // The listener writes to log through this, so log is declared first: it is built before the
    // parser and destroyed after it.
    XmlEventParser parser{[this](XmlEvent event, std::span<const XmlArgument> arguments) {
        Write(log, event, arguments);
    }};
};

}  // namespace

TEST_F(Events, AreToldWithTheirArguments) {
    parser.Hear(XmlEvent::ElementStart, true);
    parser.Hear(XmlEvent::ElementEnd, true);
    // The false says that more of the document follows, so an element that is still open is no
    // error yet.
    EXPECT_EQ(parser.ParseBuffer("<a x='1'>", false), "Success");
    // Starts fall silent halfway through the document, so b tells only its end.
    parser.Hear(XmlEvent::ElementStart, false);
    EXPECT_EQ(parser.ParseBuffer("<b/></a>"), "Success");
    EXPECT_EQ(log, "0 pvEltName=a, pvAttrList=x,1,|1 pvEltName=b,|1 pvEltName=a,|");

    log.clear();
    HearAll();
    EXPECT_EQ(
        parser.ParseBuffer("<!DOCTYPE a [<!ENTITY e SYSTEM 'f'>]><a><?p q?><!--c--><![CDATA[d]]>"
                           "&e;</a>"),
        "error in processing external entity reference at line 1\n");
    EXPECT_EQ(parser.ErrorCode(), 21);
    // Leaves out what the document type told before the start of a.
    EXPECT_EQ(log.substr(log.find("0 ")),
              "0 pvEltName=a, pvAttrList=|3 pvTarget=p, pvData=q,|4 pvData=c,|5|2 pvCharData=d,|6|"
              "9 pvContext=e, pvBase=, pvSystemId=f, pvPublicId=,|");
    // A failed parse leaves nothing behind: the next buffer begins a new document, and its success
    // sets the code back to 0.
    EXPECT_EQ(parser.ParseBuffer("<a>\n<b>\n</a>"), "mismatched tag at line 3\n");
    EXPECT_EQ(parser.ParseBuffer("<a/>"), "Success");
    EXPECT_EQ(parser.ErrorCode(), 0);
}

TEST_F(Events, ComeFromFiles) {
    parser.Hear(XmlEvent::ElementStart, true);
    EXPECT_EQ(parser.ParseFile(Path("none").c_str()), "File Open Error");
    // Exactly two blocks.
    std::string text = "<a>";
    // 3 characters of the start tag, 131065 blanks and 4 of the end tag make 131072, twice 64 KiB,
    // so the file ends just where a block does.
    text += std::string(2 * 64 * 1024 - 7, ' ') + "</a>";
    Store("a.xml", text);
    EXPECT_EQ(parser.ParseFile(Path("a.xml").c_str()), "Success");
    Store("a.xml", "<a>");
    EXPECT_EQ(parser.ParseFile(Path("a.xml").c_str()), "no element found at line 1\n");
}

// Whatever a listener does, the library stays whole.
TEST_F(Events, MayBeHeardByAnybody) {
    int mode = 0;
    std::string nested;
    // The listener needs the parser that it is handed to, so it goes through a pointer that is set
    // once the parser exists.
    XmlEventParser* self = nullptr;
    XmlEventParser wild([&](XmlEvent, std::span<const XmlArgument>) {
        if (mode == 0) nested = self->ParseBuffer("<x/>");
        if (mode == 1) throw std::bad_alloc();
    });
    self = &wild;
    wild.Hear(XmlEvent::ElementStart, true);
    EXPECT_EQ(wild.ParseBuffer("<a/>"), "Success");
    EXPECT_EQ(nested, "Parser is in use");
    mode = 1;
    // The exception comes out of ParseBuffer as it was thrown. The parse after it succeeds, so the
    // parser does not stay in use.
    EXPECT_THROW(wild.ParseBuffer("<a><b/></a>"), std::bad_alloc);
    mode = 2;
    EXPECT_EQ(wild.ParseBuffer("<a/>"), "Success");
}
