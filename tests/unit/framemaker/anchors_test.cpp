// Objects that stand in a text, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/framemaker/document_fixture.h"
#include "tests/unit/support/cpu_time.h"

namespace {

using namespace PropertyCode;

class Anchors : public DocumentFixture {
  protected:
    HostId New(HostObjectType type, int32_t offset) {
        return HostNewAnchoredObject(document, type, {first, offset});
    }
    int32_t Offset(HostId object) { return HostGetTextLocation(document, object, TextLoc).offset; }
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
    // The strings and, by their numbers, the other items: "ab 4000 c".
    std::string Items(HostId object, uint32_t kinds) {
        HostTextItemList items = HostGetTextItems(document, object, kinds, 0);
        std::string text;
        for (const HostTextItem& item : std::span(items.items, items.count)) {
            char number[20];
            snprintf(number, sizeof number, "%X@%d", item.type, item.offset);
            text += (text.empty() ? "" : " ") + std::string(item.type == 1 ? item.text : number);
        }
        FreeRecord(items);
        return text;
    }
};

TEST_F(Anchors, TakeOneCharacterAndMoveWithTheText) {
    HostAddText(document, {first, 0}, "abcd");
    HostId marker = New(ObjectType::Marker, 2);
    HostId note = New(ObjectType::Fn, 5);
    EXPECT_EQ(Items(first, TextItemType::String | TextItemType::FnAnchor), "ab cd 1000@5");
    EXPECT_EQ(TextOf(first), "abcd");
    HostAddText(document, {first, 1}, "-\n");
    HostId second = Get(first, NextPgfInFlow);
    EXPECT_EQ(HostGetTextLocation(document, marker, TextLoc).object, second);
    EXPECT_EQ(Offset(marker), 1);
    EXPECT_EQ(Get(note, InTextFrame), Get(first, InTextFrame));
    EXPECT_EQ(Get(Get(note, FirstPgf), InTextObj), note);
    EXPECT_EQ(TextAndFree(HostGetString(document, Get(marker, MarkerTypeId), Name)), "Index");

    // Deleted with the text around it, or alone.
    HostDeleteText(document, {{first, 2}, {second, 2}});
    second = first;
    EXPECT_EQ(HostIsValidObject(document, marker), 0);
    HostId notePgf = Get(note, FirstPgf);
    EXPECT_EQ(HostDeleteObject(document, note), 0);
    EXPECT_EQ(HostIsValidObject(document, notePgf), 0);
    EXPECT_EQ(Items(second, ~0x201E), "1000000@0 a-cd");
}

TEST_F(Anchors, FollowEachOtherAsInTheText) {
    HostAddText(document, {first, 0}, "abcd\nefgh");
    HostId second = Get(first, NextPgfInFlow);
    HostId last = HostNewAnchoredObject(document, ObjectType::Fn, {second, 1});
    HostId middle = New(ObjectType::Fn, 4);
    HostId frame = New(ObjectType::AFrame, 3);
    HostId begin = New(ObjectType::Fn, 0);
    HostId textFrame = Get(first, InTextFrame);
    std::vector<HostId> notes;
    for (HostId id = Get(textFrame, FirstFn); id; id = Get(id, NextFn)) notes.push_back(id);
    EXPECT_EQ(notes, std::vector({begin, middle, last}));
    EXPECT_EQ(Get(textFrame, LastFn), last);
    EXPECT_EQ(Get(middle, PrevFn), begin);
    EXPECT_EQ(Get(textFrame, FirstAFrame), frame);
    EXPECT_EQ(HostGetInt(document, last, FnNum), 3);
    HostDeleteObject(document, middle);
    EXPECT_EQ(HostGetInt(document, last, FnNum), 2);
}

TEST_F(Anchors, VariablesAndReferencesShowTheirFormats) {
    HostAddText(document, {first, 0}, "ab");
    HostId format = HostNewNamedObject(document, ObjectType::VarFmt, "Product");
    HostSetString(document, format, Fmt, "Lamp<$none><Emphasis>");
    HostId variable =
        HostNewAnchoredFormattedObject(document, ObjectType::Var, "Product", {first, 1});
    EXPECT_EQ(TextOf(first), "aLampb");
    HostTextRange range = HostGetTextRange(document, variable, TextRange);
    EXPECT_EQ(range.begin.offset, 1);
    EXPECT_EQ(range.end.offset, 7);
    HostSetString(document, format, Fmt, "Light");
    EXPECT_EQ(TextOf(first), "aLightb");
    HostAddText(document, {first, 4}, "!");  // nobody types into a variable
    EXPECT_EQ(TextOf(first), "aLight!b");
    for (const auto& [begin, end] : {std::pair{0, 4}, {3, 4}, {4, 9}})
        EXPECT_EQ(HostDeleteText(document, {{first, begin}, {first, end}}), HostErrors::BadDelete);
    HostDeleteText(document, {{first, 1}, {first, 8}});  // it goes as a whole
    EXPECT_EQ(TextOf(first), "a!b");
    EXPECT_EQ(HostIsValidObject(document, variable), 0);
    EXPECT_EQ(HostNewAnchoredFormattedObject(document, ObjectType::Var, "None", {first, 0}), 0u);
    EXPECT_EQ(HostError(), HostErrors::NameNotFound);

    HostSetString(document, New(ObjectType::Marker, 0), MarkerText, "here");
    HostId reference = HostNewAnchoredFormattedObject(document, ObjectType::XRef, "Heading & Page",
                                                      {first, endOffset});
    EXPECT_EQ(HostGetInt(document, reference, XRefIsUnresolved), 1);
    HostSetString(document, reference, XRefSrcText, "here");
    EXPECT_EQ(HostGetInt(document, reference, XRefIsUnresolved), 0);
    EXPECT_TRUE(TextOf(first).ends_with(" on page 1"));
}

TEST_F(Anchors, ReferencesLeadToTheFirstMarkerWithTheirText) {
    HostAddText(document, {first, 0}, "a\nb\nc");
    const HostId second = Get(first, NextPgfInFlow), third = Get(second, NextPgfInFlow);
    HostSetString(document, HostNewNamedObject(document, ObjectType::XRefFmt, "Text"), Fmt,
                  "<$paratext>");
    const HostId reference =
        HostNewAnchoredFormattedObject(document, ObjectType::XRef, "Text", {third, 1});
    const auto find = [&](const char* text) {
        HostSetString(document, reference, XRefSrcText, text);
        return HostGetInt(document, reference, XRefIsUnresolved) ? "" : TextOf(third).substr(1);
    };
    const HostId early = New(ObjectType::Marker, 0);
    EXPECT_EQ(find("x"), "");
    const HostId late = HostNewAnchoredObject(document, ObjectType::Marker, {second, 0});
    HostSetString(document, late, MarkerText, "x");
    EXPECT_EQ(find("x"), "b");
    HostSetString(document, early, MarkerText, "x");
    EXPECT_EQ(find("x"), "a");
    HostSetString(document, early, MarkerText, "y");
    EXPECT_EQ(find("x"), "b");
    EXPECT_EQ(find("y"), "a");
    HostDeleteObject(document, late);
    EXPECT_EQ(find("x"), "");
}

// A walk through all markers for each reference would take minutes.
TEST_F(Anchors, AreFoundAsSoonAmongMany) {
    const UncheckedBlocks fast;
    constexpr int count = 20000;
    // In the same paragraph the reference would show its own text, too, and grow each time.
    const HostTextLocation behind = HostAddText(document, {first, 0}, "a\nb");
    for (int i = 0; i < count; ++i)
        HostSetString(document, New(ObjectType::Marker, 1), MarkerText, std::to_string(i).c_str());
    const HostId reference =
        HostNewAnchoredFormattedObject(document, ObjectType::XRef, "Heading & Page", behind);
    const double start = CpuSeconds();
    for (int i = 0; i < count; ++i)
        HostSetString(document, reference, XRefSrcText, std::to_string(i).c_str());
    EXPECT_LT(CpuSeconds() - start, 5);
    EXPECT_EQ(HostGetInt(document, reference, XRefIsUnresolved), 0);
}

}  // namespace
