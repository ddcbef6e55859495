// The host's search and the properties of characters, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

// Builds one small document and checks what a search with given entries finds in it, then how
// properties of single characters are set, inherited and read back. Search turns its result into a
// short text, so that the tables of cases can compare places and error numbers alike. A successful
// search also leaves its end in the fixture, from which a later one can go on. The expected
// offsets rest on the text, marker and character tag that SetUp puts in, so a change there shifts
// them.
HostPropVal TextEntry(uint32_t code, const char* text) {
    // The entry borrows the text without a copy, so the string must outlive the call that reads
    // it.
    return {{code, nullptr}, {.type = DataType::String, .text = const_cast<char*>(text)}};
}
HostPropVal NumberEntry(uint32_t code, int32_t number) {
    return {{code, nullptr}, {.type = DataType::Integer, .integer = number}};
}

class Find : public DocumentFixture {
  protected:
    // "one two One|Two twofold|"
    void SetUp() override {
        DocumentFixture::SetUp();
        // The two line breaks give three paragraphs, of which the last is empty.
        HostAddText(document, {first, 0}, "one two One\nTwo twofold\n");
        second = HostGetId(document, first, NextPgfInFlow);
        last = HostGetId(document, second, NextPgfInFlow);
        HostSetString(document, second, Name, "Heading");
        // The anchor takes up one offset: second becomes "Two", the anchor at 3, a space at 4 and
        // "twofold" from 5 to 12.
        marker = HostNewAnchoredObject(document, ObjectType::Marker, {second, 3});
        HostSetString(document, marker, MarkerText, "see this");
        HostSetTextProperty(document, {{first, 4}, {first, 7}}, TextEntry(CharTag, "Strong"));
    }

    // "0:4-7": in the first paragraph, from 4 to 7; the error when nothing is found.
    std::string Search(HostTextLocation start, std::vector<HostPropVal> entries) {
        // An error still set from an earlier call would be returned in place of this search's
        // result.
        HostSetError(0);
        HostTextRange found =
            HostFindText(document, start, {static_cast<uint32_t>(entries.size()), entries.data()});
        if (HostError()) return std::to_string(HostError());
        // Keeps the end of the former match when a search fails, since the error returns before
        // this line.
        end = found.end;
        // The paragraph is told by the difference of ids, which works because the three have
        // consecutive ones.
        return std::to_string(found.begin.object - first) + ':' +
               std::to_string(found.begin.offset) + '-' + std::to_string(found.end.offset);
    }

    HostId second = 0;
    HostId last = 0;
    HostId marker = 0;
    HostTextLocation end{};
};

// Without flags case is ignored and the search wraps round. From 5 in first, "two" finds "Two" at
// 1:0-3; minding case it goes on to "twofold" at 1:5-8, and with whole words as well it comes
// round to 0:4-7. Going back, a match that reaches past the start doesn't count, so from 2 in
// second the "Two" at 0 to 3 is left out.
TEST_F(Find, EntriesNarrowWhatIsFound) {
    constexpr int32_t mindCase = 1, wholeWords = 2, back = 8;
    // Entries given together must hold together: "two" with the paragraph tag Heading skips the
    // one in first. "Two t" has five characters but covers 0 to 6, as the anchor is passed over
    // yet counted. Marker text matches in part and without regard to case, "THIS" in "see this",
    // and an empty list finds nothing.
    HostPropVal two = TextEntry(1, "two");
    struct {
        const char* name;
        HostTextLocation start;
        std::vector<HostPropVal> entries;
        const char* found;
    } cases[] = {
        {"text", {first, 0}, {two}, "0:4-7"},
        {"from a place", {first, 5}, {two}, "1:0-3"},
        {"case", {first, 5}, {two, NumberEntry(15, mindCase)}, "1:5-8"},
        {"words", {first, 5}, {two, NumberEntry(15, mindCase | wholeWords)}, "0:4-7"},
        {"back", {second, 2}, {two, NumberEntry(15, back)}, "0:4-7"},
        {"back round the begin", {first, 2}, {two, NumberEntry(15, back)}, "1:5-8"},
        {"no wrap", {second, 9}, {two, NumberEntry(16, 0)}, "-95"},
        {"over an anchor", {first, 0}, {TextEntry(1, "Two t")}, "1:0-6"},
        {"paragraph", {first, 0}, {TextEntry(4, "Heading")}, "1:0-12"},
        {"text in a paragraph", {first, 0}, {two, TextEntry(4, "Heading")}, "1:0-3"},
        {"character tag", {first, 0}, {TextEntry(5, "Strong")}, "0:4-7"},
        {"text with a tag", {first, 5}, {two, TextEntry(5, "Strong")}, "0:4-7"},
        {"marker", {first, 0}, {NumberEntry(8, 0)}, "1:3-4"},
        {"marker type", {first, 0}, {TextEntry(9, "Index"), TextEntry(10, "THIS")}, "1:3-4"},
        {"other marker", {first, 0}, {TextEntry(9, "Comment")}, "-95"},
        {"nothing asked", {first, 0}, {}, "-95"},
    };
    for (const auto& [name, start, entries, found] : cases)
        EXPECT_EQ(Search(start, entries), found) << name;
}

// Here too case is ignored unless the flag says otherwise, and ^ and $ stand for the ends of a
// paragraph. "e.*?o" takes the shortest match, 2 to 7, where a greedy one would run on to the O at
// 8. "(x*)*w" has to come to an end although its inner part can match nothing.
TEST_F(Find, PatternsAndOverrides) {
    // Among wildcards "|" takes the space, so "t?o|o" covers "two O" from 4 to 9, while "t*" as a
    // whole word stops behind "two". A malformed expression gives -58, a valid one without a match
    // -95.
    constexpr int32_t mindCase = 1, wholeWords = 2, wildcards = 4, expression = 16;
    const struct {
        const char* pattern;
        int32_t flags;
        const char* found;
    } cases[] = {
        {"t.o", expression, "0:4-7"},
        {"o[n-w]+", expression, "0:0-2"},
        {"^two", expression, "1:0-3"},
        {"(one|two) O", expression | mindCase, "0:4-9"},
        {"\\bt\\w{4,}$", expression, "1:5-12"},
        {"(x*)*w", expression, "0:5-6"},
        {"e.*?o", expression, "0:2-7"},
        {"[^a-z ]n\\S", expression | mindCase, "0:8-11"},
        {"t*", wildcards | wholeWords, "0:4-7"},
        {"t?o|o", wildcards, "0:4-9"},
        {"(", expression, "-58"},
        {"a{3,1}", expression, "-58"},
        {"zzz+", expression, "-95"},
    };
    for (const auto& [pattern, flags, found] : cases)
        EXPECT_EQ(Search({first, 0}, {TextEntry(1, pattern), NumberEntry(15, flags)}), found)
            << pattern;

    using namespace HostConstant;
    // A tag alone is no override: second already bears Heading, yet nothing is found.
    EXPECT_EQ(Search({first, 0}, {NumberEntry(8, FindPgfFormatOverride)}), "-95");
    HostSetInt(document, second, KeepWithNext, 1);
    HostSetString(document, second, Name, "Body");
    EXPECT_EQ(Search({first, 0}, {NumberEntry(8, FindPgfFormatOverride)}), "1:0-12");
    // The character tag Strong in first doesn't count either; the weight set on a single character
    // below does.
    EXPECT_EQ(Search({first, 0}, {NumberEntry(8, FindCharacterFormatOverride)}), "-95");
    HostSetTextProperty(document, {{second, 1}, {second, 2}}, NumberEntry(FontWeight, 1));
    EXPECT_EQ(Search({first, 0}, {NumberEntry(8, FindCharacterFormatOverride)}), "1:1-2");
}

// As scripts do it: from the end of each match on.
TEST_F(Find, GoesOnBehindEachMatch) {
    HostSetString(document, last, Name, "Heading");
    // Wrapping is off, or the third search would come round to the first match again.
    std::vector entries{TextEntry(4, "Heading"), NumberEntry(16, 0)};
    EXPECT_EQ(Search({first, 0}, entries), "1:0-12");
    // The empty last paragraph matches too. Its end is an offset far beyond its text, and going on
    // from there finds nothing more.
    EXPECT_EQ(Search(end, entries), "2:0-1342177280");
    EXPECT_EQ(Search(end, entries), "-95");
    // A match becomes the selection, and the failed search after it leaves that in place.
    HostTextRange selected = HostGetTextRange(document, document, TextSelection);
    EXPECT_EQ(selected.begin.object, last);
}

TEST_F(Find, SelectsElements) {
    HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "Section");
    HostId element = HostNewElement(document, definition, {first, 0});
    char* names[] = {const_cast<char*>("Section"), nullptr, nullptr};
    HostPropVal entry{{2, nullptr}, {.type = DataType::Strings}};
    entry.value.strings = {3, names};
    // The match is an element and not text, so the text range names object 0. Its difference to
    // first wraps round in unsigned arithmetic, which the expected text repeats.
    EXPECT_EQ(Search({first, 0}, {entry}), std::to_string(0u - first) + ":0-0");
    EXPECT_EQ(HostGetElementRange(document, document, ElementSelection).begin.child, element);
}

// ---- Properties of characters ----

TEST_F(Find, CharactersLookLikeTheirParagraphUntilTheyAreChanged) {
    auto size = [&](int32_t offset) {
        HostTypedValue value = HostGetTextProperty(document, {first, offset}, FontSize);
        return value.metric / 65536;
    };
    // The paragraph goes from 10 to 11 points later on, while the characters given 20 in between
    // must keep them.
    HostSetMetric(document, first, FontSize, 10 * 65536);
    HostPropVal large{{FontSize, nullptr}, {.type = DataType::Metric, .metric = 20 * 65536}};
    EXPECT_EQ(HostSetTextProperty(document, {{first, 0}, {second, 2}}, large), 0);
    HostSetMetric(document, first, FontSize, 11 * 65536);
    HostAddText(document, {first, endOffset}, "!");  // looks like what it follows
    // The paragraph had 11 characters, at 0 to 10, so the added one stands at 11.
    EXPECT_EQ(size(11), 20);
    // The end of a range isn't part of it: the range stopped at 2 in second, so the character
    // there keeps 12 points.
    EXPECT_EQ(HostGetTextProperty(document, {second, 2}, FontSize).metric, 12 * 65536);

    // A change of properties comes before the text that it applies to: the size, "one ", the
    // character tag, and then "tw", cut off at 6.
    HostTextItemList items =
        HostGetTextItemsInRange(document, {{first, 0}, {first, 6}},
                                TextItemType::String | TextItemType::CharPropsChange, 0);
    ASSERT_EQ(items.count, 4u);
    EXPECT_EQ(items.items[0].object, CharPropsFlag::SIZE);
    EXPECT_STREQ(items.items[1].text, "one ");
    EXPECT_EQ(items.items[2].object, CharPropsFlag::CHARTAG);
    FreeRecord(items);

    // Leading belongs to paragraphs, so asking a character for it gives a value without a type.
    EXPECT_EQ(HostGetTextProperty(document, {first, 0}, Leading).type, 0u);
    EXPECT_EQ(HostError(), HostErrors::BadPropNum);
    EXPECT_EQ(HostSetTextProperty(document, {{first, 0}, {first, 1}}, TextEntry(FontSize, "x")),
              HostErrors::BadPropType);
    EXPECT_EQ(HostSetTextProperty(document, {{first, 0}, {first, 1}}, NumberEntry(InTextObj, 0)),
              HostErrors::ReadOnly);
}

TEST_F(Find, FormatsFitTextAndParagraphs) {
    HostId bold = HostNewNamedObject(document, ObjectType::CharFmt, "Bold");
    HostSetInt(document, bold, FontWeight, 1);
    HostPropValList format = HostGetProps(document, bold);
    // A mere place means the character there.
    EXPECT_EQ(HostSetTextProperties(document, {{last, 0}, {last, 0}}, format), 0);
    // The paragraph was empty when the format was set, so its place has to keep the format for
    // text that comes later.
    HostAddText(document, {last, 0}, "typed");
    EXPECT_EQ(TextAndFree(HostGetTextProperty(document, {last, 3}, CharTag).text), "Bold");
    EXPECT_EQ(HostGetTextProperty(document, {last, 3}, FontWeight).integer, 1);
    EXPECT_EQ(HostGetTextProperty(document, {last, 3}, FontSize).metric, 12 * 65536);
    // The list belongs to the caller and has to be freed before the variable takes the next one.
    FreeRecord(format);

    HostId heading = HostNewNamedObject(document, ObjectType::PgfFmt, "Title");
    HostSetInt(document, heading, KeepWithNext, 1);
    format = HostGetProps(document, heading);
    // The list carries the name of the format as well, which becomes the tag of the paragraph.
    EXPECT_EQ(HostSetProps(document, last, format), 0);
    EXPECT_EQ(TextAndFree(HostGetString(document, last, Name)), "Title");
    EXPECT_EQ(HostGetInt(document, last, KeepWithNext), 1);
    FreeRecord(format);
}

}  // namespace
