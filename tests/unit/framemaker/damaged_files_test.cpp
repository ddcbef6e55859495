// Saved documents that somebody has changed: whatever they hold now, the host refuses or opens
// them, and lives on.
#include <functional>
#include <sstream>

#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/files/saved_document.h"
#include "tests/checking_heap/checking_heap.h"
#include "tests/unit/framemaker/file_fixture.h"
#include "tests/unit/support/mutator.h"

namespace {

using namespace PropertyCode;

// SetUp builds a document whose objects refer to each other: paragraphs, a table, a footnote, a
// marker, a frame with graphics, and nested elements. The tests save it, then change the words of
// the file, let memory run out while it is opened, or compare what comes back.
class DamagedFiles : public FileFixture {
  protected:
    void SetUp() override {
        FileFixture::SetUp();
        // The two line breaks split the first paragraph, so first keeps "one" and the paragraph
        // behind it holds "two".
        HostAddText(document, {first, 0}, "one\ntwo\nthree");
        HostId second = HostGetId(document, first, NextPgfInFlow);
        HostId table = HostNewTable(document, "Format A", 2, 2, 1, 0, {first, 1});
        cell = HostGetId(document, HostGetId(document, table, LastRowInTbl), FirstCellInRow);
        HostAddText(document, {cell, 0}, "cell");
        HostNewAnchoredObject(document, ObjectType::Fn, {second, 1});
        HostNewAnchoredObject(document, ObjectType::Marker, {second, 1});
        HostId frame = HostNewAnchoredObject(document, ObjectType::AFrame, {second, 0});
        HostNewGraphicObject(document, ObjectType::TextFrame, frame);
        HostNewGraphicObject(document, ObjectType::Line, frame);
        definition = HostNewNamedObject(document, ObjectType::ElementDef, "Section");
        HostId root = HostNewElement(document, definition, {first, 0});
        HostNewElementInHierarchy(document, definition, {root, 0, 0});
    }
    // All that a client reads, and some changes.
    static void Use(HostId used) {
        // A changed document may have nothing in one of these chains. The id is then 0 and goes
        // into the calls as it is, which the host has to bear.
        for (HostProperty chain : {FirstPgfInDoc, FirstTblInDoc, FirstFlowInDoc, FirstGraphicInDoc,
                                   FirstBodyPageInDoc, FirstElementDefInDoc, FirstMarkerInDoc}) {
            const HostId one = HostGetId(used, used, chain);
            const OwnedRecord<HostPropValList> properties(HostGetProps(used, one));
            const OwnedRecord<HostTextItemList> items(HostGetTextItems(used, one, ~0u, ~0u));
        }
        const HostId paragraph = HostGetId(used, used, FirstPgfInDoc);
        const HostId table = HostGetId(used, used, FirstTblInDoc);
        HostAddText(used, {paragraph, 0}, "new\n");
        HostAddRows(used, HostGetId(used, table, FirstRowInTbl), HostConstant::Below, 1);
        HostAddColumns(used, table, 0, HostConstant::Right, 1);
        // Each id is asked for only when its turn comes, so an object that went away together with
        // an earlier one is not named again.
        for (HostProperty chain : {FirstTblInDoc, FirstMarkerInDoc, FirstFnInDoc, FirstPgfInDoc,
                                   FirstGraphicInDoc, FirstElementDefInDoc, FirstFlowInDoc})
            HostDeleteObject(used, HostGetId(used, used, chain));
    }

    HostId cell = 0;
    HostId definition = 0;
};

TEST_F(DamagedFiles, EndNothing) {
    Save(document, "good.fm");
    HostId book = HostNewBook();
    HostId component = HostNewBookComponent(book, "good.fm", {}, 0);
    HostNewBookComponent(book, "other.fm", {0, component, 0}, 0);
    Save(book, "good.book");
    HostClose(book, true);
    // Words are changed for others, so that many lines still can be read.
    std::vector<std::vector<std::string>> samples;
    for (const char* name : {"good.fm", "good.book"}) {
        std::string saved = Stored(name);
        // The proof at the end belongs to the old words. It is cut off here, and each changed text
        // gets a new one, or opening would stop at the checksum and never reach the damaged
        // content.
        saved.resize(saved.rfind("end "));
        std::istringstream text(saved);
        auto& words = samples.emplace_back();
        // getline drops the blank, so each word gets it back, and joining the words restores the
        // text. Line breaks stay inside the words.
        for (std::string word; std::getline(text, word, ' ');) words.push_back(word + ' ');
        words.back().pop_back();  // the blank
    }
    Mutator<std::vector<std::string>> mutator(samples, {{"0 "}, {"1 "}, {"-1 "}, {"Pgf 1 "}});
    int opened = 0;
    for (int round = 0; round < 1500; ++round) {
        std::string text;
        for (const std::string& word : mutator.Next()) text += word;
        framemaker::AppendProof(text);
        Store("changed.fm", text);
        const HostId changed = Open("changed.fm", {{OpenParameter::MakeVisible, 0}});
        // A refusal is a good answer too. Only what the host did open is used and closed.
        if (!changed) continue;
        ++opened;
        // A changed book may open as well, but Use asks for things of a document.
        if (HostTypeOf(changed) == ObjectType::Doc) Use(changed);
        HostClose(changed, true);
    }
    // Without this bound the test would also pass if the host refused each file, and nothing would
    // have been read or changed.
    EXPECT_GT(opened, 10);

    // A first line with a valid proof and nothing else. Whether it opens does not matter, only
    // that the host goes on.
    std::string oneLine = "FrameMaker stand-in Doc";
    framemaker::AppendProof(oneLine);
    Store("changed.fm", oneLine);
    HostClose(Open("changed.fm"), true);
}

TEST_F(DamagedFiles, AreNotLeftHalfOpenWhenMemoryRunsOut) {
    HostDeleteObject(document, HostGetId(document, document, FirstTblInDoc));
    Save(document, "good.fm");
    // No document may be open from here on, since the loop below takes any open one for a
    // leftover.
    HostClose(document, true);
    Store("text.txt", "one\ntwo");
    Store("a.xml", "<!DOCTYPE a [<!ENTITY e 'ee'>]><a k='v'><p>x &e;</p><p><b>y</b>z</p></a>");
    const std::function<HostId()> ways[] = {
        [&] { return Open("good.fm"); },
        [&] { return Open("text.txt"); },
        [&] { return Open("a.xml"); },
        [&] { return HostNewCustomDocument(framemaker::UsualPageLayout()); },
    };
    for (auto& open : ways) {
        HostId made = 0;
        // The number grows by one at first and faster later: 0, 1, 2 up to 8, then 10, 12, 14, 16,
        // 19. The loop ends with the first attempt that makes a document.
        for (int64_t after = 0; !made; after += 1 + after / 8) {
            {
                // The inner block ends the failing before the assertion, which may need memory
                // itself.
                const FailingAllocation failing(after);
                made = open();
            }
            if (!made) {
                ASSERT_EQ(HostGetId(0, 0, FirstOpenDoc), 0u) << &open - ways << ' ' << after;
            }
        }
        HostClose(made, true);
    }
}

// A text that one element spans, through two cells that are one now.
TEST_F(DamagedFiles, StraddledCellsComeBack) {
    const HostId next = HostGetId(document, cell, NextCellInRow);
    HostAddText(document, {next, 0}, "next");
    HostAddText(document, {cell, 0}, "first\n");
    // One row and two columns become one cell, and the text of the neighbour follows that of cell.
    // Its paragraphs are then "first", "cell" and "next".
    ASSERT_EQ(HostStraddleCells(document, cell, 1, 2), 0);
    const HostId element =
        HostNewElement(document, definition, {HostGetId(document, cell, FirstPgf), 0});
    ASSERT_NE(Save(document, "a.fm"), 0u);
    HostClose(document, true);
    document = Open("a.fm");
    // Ids are kept in the file, so those from before the closing can be compared directly.
    EXPECT_EQ(HostGetId(document, cell, HighestLevelElement), element);
    EXPECT_EQ(TextFrom(HostGetId(document, cell, FirstPgf)), "first|cell|next");
}

}  // namespace
