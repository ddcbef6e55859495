// Paragraphs and their text, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/framemaker/document_fixture.h"
#include "tests/unit/support/cpu_time.h"

namespace {

using namespace PropertyCode;

// The helpers pass the fixture's document to the host, so a test names just paragraphs and
// offsets. They hand results on unchecked: a refused insertion comes back as a location with
// object 0 and leaves its code in HostError, while a refused deletion returns the code itself.
class Text : public DocumentFixture {
  protected:
    HostTextLocation Type(HostId paragraph, int32_t offset, const char* text) {
        return HostAddText(document, {paragraph, offset}, text);
    }
    int32_t Delete(HostId begin, int32_t beginOffset, HostId end, int32_t finalOffset) {
        return HostDeleteText(document, {{begin, beginOffset}, {end, finalOffset}});
    }
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
};

TEST_F(Text, ANewDocumentHasAnEmptyParagraphWithTheCursor) {
    HostId flow = Get(document, MainFlowInDoc);
    HostId textFrame = Get(flow, FirstTextFrameInFlow);
    EXPECT_EQ(Get(textFrame, FirstPgf), first);
    EXPECT_EQ(Get(textFrame, LastPgf), first);
    EXPECT_EQ(Get(first, InTextFrame), textFrame);
    // The text frame doesn't lie on the page directly: its parent is the page frame, and that one
    // knows its page.
    EXPECT_EQ(Get(Get(textFrame, FrameParent), PageFramePage), Get(document, FirstBodyPageInDoc));
    EXPECT_EQ(TextAndFree(HostGetString(document, first, Name)), "Body");
    HostTextRange selection = HostGetTextRange(document, document, TextSelection);
    EXPECT_EQ(selection.begin.object, first);
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 0);
    EXPECT_EQ(HostGetId(0, 0, ActiveDoc), document);
}

// Clients may name a document without itself.
TEST_F(Text, DocumentsTellAllOfThemselves) {
    HostAddText(document, {first, 0}, "text");
    for (HostId file : {document, HostNewBook()}) {
        HostPropValList own = HostGetProps(file, file), alone = HostGetProps(0, file);
        EXPECT_EQ(own.count, alone.count);
        // A document takes its own property list back without an error, though it is named by 0.
        EXPECT_EQ(HostSetProps(0, file, own), 0);
        FreeRecord(own);
        FreeRecord(alone);
    }
    HostTextItemList items = HostGetTextItems(0, document, 1, 0);
    EXPECT_EQ(items.count, 1u);
    FreeRecord(items);
    framemaker::CloseAndForget(HostGetId(0, 0, ActiveBook));
    EXPECT_EQ(HostError(), 0);
}

TEST_F(Text, LineEndsMakeParagraphs) {
    Type(first, 0, "onefour");
    // The line end cuts "onefour" at offset 3: "one" and " two" stay in the first paragraph, and
    // "three " goes in front of "four" in a new one. The returned location lies behind the last
    // inserted character, so it is offset 6 of the new paragraph.
    HostTextLocation after = Type(first, 3, " two\nthree ");
    EXPECT_EQ(TextFrom(first), "one two|three four");
    EXPECT_EQ(after.object, Get(first, NextPgfInFlow));
    EXPECT_EQ(after.offset, 6);
    EXPECT_EQ(Get(first, NextPgfInDoc), after.object);
    EXPECT_EQ(Get(after.object, PrevPgfInFlow), first);
    EXPECT_EQ(HostGetInt(document, document, DocIsModified), 1);
    // "one two" has 7 characters. endOffset stands for the end, so the "!" goes in at 7 and the
    // answer is 8.
    EXPECT_EQ(Type(first, endOffset, "!").offset, 8);
    // A flow may stand in place of a paragraph; offset 0 is then the start of its first paragraph.
    EXPECT_EQ(Type(Get(document, MainFlowInDoc), 0, ">").offset, 1);
    EXPECT_EQ(TextFrom(first), ">one two!|three four");
}

TEST_F(Text, DeletingJoinsParagraphs) {
    Type(first, 0, "one\ntwo\nthree\nfour");
    HostId two = Get(first, NextPgfInFlow);
    HostId three = Get(two, NextPgfInFlow);
    // "on" is left of the first paragraph and "ree" of the third. The paragraph where the range
    // begins lives on with both, and the ids of the other two become invalid.
    EXPECT_EQ(Delete(first, 2, three, 2), 0);
    EXPECT_EQ(TextFrom(first), "onree|four");
    EXPECT_EQ(HostIsValidObject(document, two), 0);
    EXPECT_EQ(HostIsValidObject(document, three), 0);
    EXPECT_EQ(HostDeleteObject(document, first), 0);
    HostId last = Get(document, FirstPgfInDoc);
    EXPECT_EQ(TextFrom(last), "four");
    EXPECT_EQ(HostDeleteObject(document, last), 0);  // a flow is never without a paragraph
    EXPECT_EQ(TextFrom(Get(document, FirstPgfInDoc)), "");
}

TEST_F(Text, WrongPlacesAreRefused) {
    Type(first, 0, "one\ntwo");
    HostId two = Get(first, NextPgfInFlow);
    // "one" has the offsets 0 to 3, so 4 is just behind the end. An empty range is a BadRange, not
    // a bad id, and a paragraph format is a valid object that holds no text.
    struct {
        HostTextRange range;
        int32_t error;
    } cases[] = {
        {{{first, 4}, {first, 4}}, HostErrors::OffsetNotFound},
        {{{first, -1}, {first, 1}}, HostErrors::OffsetNotFound},
        {{{first, 2}, {first, 1}}, HostErrors::BadRange},
        {{{two, 0}, {first, 1}}, HostErrors::BadRange},
        {{}, HostErrors::BadRange},
        {{{two + 9, 0}, {two + 9, 0}}, HostErrors::BadObjId},
        {{{Get(document, FirstPgfFmtInDoc), 0}, {first, 0}}, HostErrors::NotTextObject},
    };
    for (const auto& [range, error] : cases) EXPECT_EQ(HostDeleteText(document, range), error);
    EXPECT_EQ(Type(first, 4, "x").object, 0u);
    EXPECT_EQ(HostError(), HostErrors::OffsetNotFound);
    EXPECT_EQ(TextFrom(first), "one|two");
}

TEST_F(Text, TheSelectionFollowsTheText) {
    Type(first, 0, "one");
    // Gives the selection as "begin-end", with "next " in front when it doesn't begin in the first
    // paragraph. No selection at all has object 0 and so reads "next 0-0".
    auto selected = [&] {
        HostTextRange range = HostGetTextRange(document, document, TextSelection);
        std::string text = range.begin.object == first ? "" : "next ";
        return text + std::to_string(range.begin.offset) + "-" + std::to_string(range.end.offset);
    };
    EXPECT_EQ(selected(), "3-3");
    HostSetTextRange(document, document, TextSelection, {{first, 1}, {first, endOffset}});
    EXPECT_EQ(selected(), "1-3");
    Type(first, 1, "--");
    // Two characters at the very begin of the selection push both of its ends on, from 1-3 to 3-5.
    EXPECT_EQ(selected(), "3-5");
    Type(first, 2, "\n");
    // The paragraphs are now "o-" and "-ne", cut at 2, so 3-5 becomes 1-3 in the second one.
    EXPECT_EQ(selected(), "next 1-3");
    // Leaves "o" and "e" in one paragraph. The begin lay in the deleted part and falls to the
    // place of the deletion, 1; the end was one character behind that part and becomes 2.
    Delete(first, 1, Get(first, NextPgfInFlow), 2);
    EXPECT_EQ(selected(), "1-2");
    HostSetTextRange(document, document, TextSelection, {});
    HostSetError(0);
    EXPECT_EQ(selected(), "next 0-0");
    EXPECT_EQ(HostError(), HostErrors::PropNotSet);
}

// Whoever walks along the document in one of these steps takes a thousand times as long.
TEST_F(Text, LongDocumentsAreAsFastAsShortOnes) {
    const UncheckedBlocks fast;
    // Each round adds a paragraph at the end and one behind the first, and asks for neighbours,
    // frame and font size. The result is at least one CpuTick, so that the limit below can't
    // become 0.
    auto work = [&] {
        const double start = CpuSeconds();
        HostId last = HostGetId(document, Get(document, MainFlowInDoc), LastTextFrameInFlow);
        last = Get(last, LastPgf);
        for (int i = 0; i < 1000; ++i) {
            last = HostNewSeriesObject(document, ObjectType::Pgf, last);
            Type(last, 0, "A line of text");
            HostNewSeriesObject(document, ObjectType::Pgf, first);
            Get(Get(last, PrevPgfInFlow), NextPgfInDoc);
            Get(last, InTextFrame);
            HostGetMetric(document, last, FontSize);
            Delete(last, 1, last, 2);
        }
        return std::max(CpuSeconds() - start, CpuTick);
    };
    const double shortTime = work();
    // The first run goes from 1 paragraph to 2001; the second starts with 100000 more. Steps that
    // don't depend on the length stay far below the factor of 20.
    Type(first, 0, std::string(100000, '\n').c_str());
    EXPECT_LT(work(), 20 * shortTime);
}

TEST_F(Text, NamesOfACatalogueAreDifferent) {
    const HostId one = HostNewNamedObject(document, ObjectType::CharFmt, "One");
    const HostId other = HostNewNamedObject(document, ObjectType::CharFmt, "Other");
    EXPECT_EQ(HostSetString(document, other, Name, "One"), HostErrors::DupName);
    // A format's own name isn't a duplicate, so setting it again succeeds.
    EXPECT_EQ(HostSetString(document, other, Name, "Other"), 0);
    // All that another format has goes over, but its name.
    HostSetInt(document, one, FontWeight, 1);
    HostPropValList properties = HostGetProps(document, one);
    HostSetError(0);
    EXPECT_EQ(HostSetProps(document, other, properties), 0);
    EXPECT_EQ(HostError(), 0);
    EXPECT_EQ(HostGetInt(document, other, FontWeight), 1);
    EXPECT_EQ(TextAndFree(HostGetString(document, other, Name)), "Other");
    FreeRecord(properties);
}

}  // namespace
