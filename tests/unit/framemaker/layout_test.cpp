// Pages, frames and what is drawn in them, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

// Checks how pages, frames and graphics hang together: their order, what belongs to what, and what
// goes along when something is deleted. SetUp looks up the first body page, its page frame and the
// text frame in that, and the tests build on these. Chain follows a property from object to object
// until it gives 0, so that a whole order can be compared with one list of ids. Within a test the
// later checks often depend on what was moved or deleted before, so the steps can't be freely
// reordered.
class Layout : public DocumentFixture {
  protected:
    void SetUp() override {
        DocumentFixture::SetUp();
        page = Get(document, FirstBodyPageInDoc);
        frame = Get(page, PageFrame);
        textFrame = Get(frame, FirstGraphicInFrame);
    }
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
    // The new page goes in directly behind previous, or in front of the others when that is 0.
    HostId NewPage(HostId previous) {
        return HostNewSeriesObject(document, ObjectType::BodyPage, previous);
    }
    HostId Draw(HostObjectType type, HostId parent) {
        return HostNewGraphicObject(document, type, parent);
    }
    // A start of 0 gives an empty list. The loop ends only at 0, so a chain that closed into a
    // ring would never return.
    std::vector<HostId> Chain(HostId first, HostProperty next) {
        std::vector<HostId> chain;
        for (HostId id = first; id; id = Get(id, next)) chain.push_back(id);
        return chain;
    }

    using Ids = std::vector<HostId>;
    HostId page = 0;
    HostId frame = 0;
    HostId textFrame = 0;
};

TEST_F(Layout, BodyPagesKeepTheirOrderAndNumbers) {
    HostSetInt(0, document, FirstPageNum, 7);
    HostId last = NewPage(page);
    // Goes in behind page as well and so comes before last, which was made earlier.
    HostId second = NewPage(page);
    HostId first = NewPage(0);
    EXPECT_EQ(Chain(Get(document, FirstBodyPageInDoc), PageNext), Ids({first, page, second, last}));
    EXPECT_EQ(Get(document, LastBodyPageInDoc), last);
    EXPECT_EQ(Get(second, PagePrev), page);
    // Four pages counted from 7 end at 10.
    EXPECT_EQ(TextAndFree(HostGetString(document, last, PageNumString)), "10");
    HostSetId(0, document, CurrentPage, page);
    EXPECT_EQ(HostDeleteObject(document, page), 0);
    // The page takes its frame along, and being current passes on to the page behind it.
    EXPECT_EQ(HostIsValidObject(document, frame), 0);
    EXPECT_EQ(Get(document, CurrentPage), second);
    // PageNum counts from 0 and takes no notice of the 7 set above: first is 0, second 1 and last
    // 2.
    EXPECT_EQ(HostGetInt(document, last, PageNum), 2);
}

TEST_F(Layout, TheMainFlowGoesOnThroughBodyPages) {
    // The last page is made before the first, so the text frames must be linked in the order of
    // the pages, not in that of their making.
    HostId last = NewPage(page), first = NewPage(0);
    HostId flow = Get(document, MainFlowInDoc);
    Ids frames;
    for (HostId one : {first, page, last})
        frames.push_back(Get(Get(one, PageFrame), FirstGraphicInFrame));
    EXPECT_EQ(Chain(Get(flow, FirstTextFrameInFlow), NextTextFrameInFlow), frames);
    EXPECT_EQ(Get(flow, LastTextFrameInFlow), frames[2]);
    EXPECT_EQ(HostGetMetric(document, frames[2], Width), HostGetMetric(document, textFrame, Width));
    // Deleted pages leave the text to the others.
    HostId text = Get(document, FirstPgfInDoc);
    HostDeleteObject(document, first);
    HostDeleteObject(document, page);
    EXPECT_EQ(Get(text, InTextFrame), frames[2]);
}

TEST_F(Layout, TheCurrentPageIsTheOneWithTheSelection) {
    HostId last = NewPage(page);
    HostId line = Draw(ObjectType::TextLine, Get(last, PageFrame));
    HostId anchored = HostNewAnchoredObject(document, ObjectType::AFrame, {first, 0});
    // Text in an anchored frame counts as being on the page where the anchor stands, here the one
    // with the first paragraph.
    HostId inner = Get(Draw(ObjectType::TextFrame, anchored), FirstPgf);
    // The line comes up twice so that another page is current again before the first paragraph is
    // selected; otherwise the last check would hold without any change.
    for (auto [text, itsPage] :
         {std::pair{line, last}, {inner, page}, {line, last}, {first, page}}) {
        HostSetTextRange(0, document, TextSelection, {{text, 0}, {text, 0}});
        EXPECT_EQ(Get(document, CurrentPage), itsPage);
    }
}

TEST_F(Layout, TheClientHearsOfBodyPages) {
    // The lambda captures nothing, so it reports through the console of the session, where the
    // test can read it.
    session.client.notify = [](int32_t code, uint32_t, const char*, int32_t id) {
        HostPrintToConsole(
            (std::to_string(code) + ":" + std::to_string(HostTypeOf(id)) + " ").c_str());
    };
    HostRequestNotification(Notification::NoteBodyPageAdded, true);
    HostRequestNotification(Notification::NoteBodyPageDeleted, true);
    HostDeleteObject(document, NewPage(page));
    // Only the two codes asked for arrive, although a page brings a frame with it. The type of the
    // page, 5, can still be told when its deletion is reported.
    EXPECT_EQ(session.console, "50:5 51:5 ");
}

TEST_F(Layout, PagesThatADocumentCantBeWithout) {
    HostId left = Get(document, LeftMasterPage);
    HostId other = HostNewNamedObject(document, ObjectType::MasterPage, "Other");
    // This is the only body page, so it has to stay, and its frame can't be deleted apart from it.
    // Of the master pages the left one is kept, while the added one may go.
    EXPECT_EQ(HostDeleteObject(document, page), HostErrors::BadPageDelete);
    EXPECT_EQ(HostDeleteObject(document, frame), HostErrors::PageFrame);
    EXPECT_EQ(HostDeleteObject(document, left), HostErrors::BadPageDelete);
    EXPECT_EQ(HostDeleteObject(document, other), 0);
    EXPECT_EQ(HostDeleteObject(document, Get(document, HiddenPage)), HostErrors::HiddenPage);
}

TEST_F(Layout, PageLayoutsBringSizeAndMaster) {
    HostId master = HostNewNamedObject(document, ObjectType::MasterPage, "Wide");
    HostSetMetric(document, master, PageWidth, 900 << 16);
    EXPECT_EQ(HostApplyPageLayout(document, page, master), 0);
    // The width set on the master page reaches the frame of the body page too.
    EXPECT_EQ(HostGetMetric(document, frame, Width), 900 << 16);
    EXPECT_EQ(TextAndFree(HostGetString(document, page, MasterPage)), "Wide");
    HostId next = NewPage(page);
    // A body page can be the source as well: next then gets the master page that page uses.
    EXPECT_EQ(HostApplyPageLayout(document, next, page), 0);
    EXPECT_EQ(TextAndFree(HostGetString(document, next, MasterPage)), "Wide");
    EXPECT_EQ(HostApplyPageLayout(document, page, 0), HostErrors::BadObjId);
}

TEST_F(Layout, PagesFollowTheirMaster) {
    auto masterOfPage = [&] { return TextAndFree(HostGetString(document, page, MasterPage)); };
    HostId master = HostNewNamedObject(document, ObjectType::MasterPage, "Wide");
    HostSetString(document, page, MasterPage, "Wide");
    HostSetString(document, master, Name, "Wider");
    // The page follows its master to the new name, so the old name is unknown afterwards.
    EXPECT_EQ(masterOfPage(), "Wider");
    session.error = 0;
    HostSetString(document, page, MasterPage, "Wide");
    EXPECT_EQ(session.error, HostErrors::NameNotFound);
    // A name that isn't found leaves the page with the master it had.
    EXPECT_EQ(masterOfPage(), "Wider");
    HostDeleteObject(document, master);
    // With its master gone the page falls back to the right one. It holds on to that by its side
    // and not by name, as it still says "Right" after that master is renamed to "Odd".
    EXPECT_EQ(masterOfPage(), "Right");
    HostSetString(document, Get(document, RightMasterPage), Name, "Odd");
    EXPECT_EQ(masterOfPage(), "Right");
}

TEST_F(Layout, PagesAreLeftOrRight) {
    HostSetInt(0, document, DocIsDoubleSided, 1);
    HostId next = NewPage(page);
    auto master = [&] { return TextAndFree(HostGetString(document, next, MasterPage)); };
    EXPECT_EQ(master(), "Left");
    // A page in front makes next the third instead of the second, which moves it to the right
    // side; deleting that page moves it back.
    HostId first = NewPage(0);
    EXPECT_EQ(master(), "Right");
    HostDeleteObject(document, first);
    EXPECT_EQ(master(), "Left");
    EXPECT_EQ(HostGetInt(document, next, PageIsRecto), 0);
    // When the first page is a left one, the second becomes a right one.
    HostSetInt(0, document, FirstPageVerso, 1);
    EXPECT_EQ(master(), "Right");
}

TEST_F(Layout, GraphicsStandInFramesAndGroups) {
    HostId line = Draw(ObjectType::Line, frame);
    HostId group = Draw(ObjectType::Group, frame);
    HostId arc = Draw(ObjectType::Arc, group);
    HostId inner = Draw(ObjectType::UFrame, frame);
    HostId ellipse = Draw(ObjectType::Ellipse, inner);
    EXPECT_EQ(Chain(Get(frame, FirstGraphicInFrame), NextGraphicInFrame),
              Ids({textFrame, line, group, inner}));
    // A group is no frame, so the parent given for the arc is the frame around the group.
    EXPECT_EQ(Get(arc, FrameParent), frame);
    EXPECT_EQ(Get(ellipse, FrameParent), inner);
    EXPECT_EQ(Get(frame, PageFramePage), page);

    // The line leaves the frame's own chain and goes to the end of the group.
    EXPECT_EQ(HostSetId(document, line, GroupParent, group), 0);
    EXPECT_EQ(Chain(Get(group, FirstGraphicInGroup), NextGraphicInGroup), Ids({arc, line}));
    // The ellipse stands in another frame than the group, and in the next case the group would
    // hold itself.
    EXPECT_EQ(HostSetId(document, ellipse, GroupParent, group), HostErrors::BadNewGroup);
    EXPECT_EQ(HostSetId(document, group, GroupParent, group), HostErrors::BadNewGroup);
    // Out of the group the arc goes directly behind it, before inner, and not to the end of the
    // frame.
    EXPECT_EQ(HostSetId(document, arc, GroupParent, 0), 0);
    EXPECT_EQ(Chain(Get(frame, FirstGraphicInFrame), NextGraphicInFrame),
              Ids({textFrame, group, arc, inner}));

    // Takes the line along, as the next deletion takes the ellipse; neither may turn up in the
    // types listed below.
    HostDeleteObject(document, group);
    HostDeleteObject(document, inner);
    EXPECT_EQ(Get(frame, LastGraphicInFrame), arc);
    std::string types;
    for (HostId id : Chain(Get(document, FirstGraphicInDoc), NextGraphicInDoc))
        types += std::to_string(HostTypeOf(id)) + ' ';
    EXPECT_EQ(types, "9 9 9 9 9 11 19 ");  // a frame for each page, the arc, the text frame
}

TEST_F(Layout, GraphicsNeedAFrame) {
    struct Case {
        HostObjectType type;
        HostId parent;
        int32_t error;
    };
    // A page has a frame but isn't one, and 99 names no object. An anchored frame needs a place in
    // text, and a paragraph is no graphic, so even a proper frame as parent doesn't help them.
    for (Case one : {Case{ObjectType::Line, page, HostErrors::NotFrame},
                     Case{ObjectType::Line, 99, HostErrors::BadObjId},
                     Case{ObjectType::AFrame, frame, HostErrors::BadNew},
                     Case{ObjectType::Pgf, frame, HostErrors::BadNew}}) {
        session.error = 0;
        EXPECT_EQ(Draw(one.type, one.parent), 0u);
        EXPECT_EQ(HostError(), one.error);
    }
}

TEST_F(Layout, SelectedGraphics) {
    HostId line = Draw(ObjectType::Line, frame);
    // Stays unselected between the two others, so the chain of selected graphics has to pass over
    // it.
    Draw(ObjectType::Line, frame);
    HostId math = Draw(ObjectType::Math, frame);
    EXPECT_EQ(Get(document, FirstSelectedGraphicInDoc), 0u);
    HostSetInt(document, line, GraphicIsSelected, 1);
    HostSetInt(document, math, GraphicIsSelected, 1);
    EXPECT_EQ(Chain(Get(document, FirstSelectedGraphicInDoc), NextSelectedGraphicInDoc),
              Ids({line, math}));
}

TEST_F(Layout, InsetsHaveFacets) {
    HostId inset = Draw(ObjectType::Inset, frame);
    std::vector<uint8_t> picture(70000, 7);
    // Facets go by name, so their number is 0.
    HostPropVal facets[] = {
        {{0, const_cast<char*>("Pages")}, {.type = DataType::Integer, .integer = 3}},
        {{0, const_cast<char*>("Preview")}, {.type = DataType::UBytes}}};
    facets[1].value.bytes = {static_cast<uint32_t>(picture.size()), picture.data()};
    EXPECT_EQ(HostSetProps(document, inset, {2, facets}), 0);
    EXPECT_EQ(HostGetIntByName(document, inset, "Pages"), 3);
    size_t size = 0;
    // The bytes come in parts: each call gives the next one, and an empty part ends them. The 1
    // only lets the loop begin, since part is set anew before it is added to size.
    for (uint32_t part = 1; part; size += part) {
        HostByteList bytes = HostGetBytesByName(document, inset, "Preview");
        part = bytes.count;
        FreeRecord(bytes);
    }
    EXPECT_EQ(size, picture.size());
    HostPropValList all = HostGetProps(document, inset);
    // The facets close the list in the order in which they were set, so Pages is the last but one.
    EXPECT_STREQ(all.items[all.count - 2].identifier.name, "Pages");
    FreeRecord(all);
    EXPECT_EQ(HostError(), 0);
    // A facet of another type and a name that doesn't exist give different errors.
    HostGetMetricByName(document, inset, "Pages");
    EXPECT_EQ(HostError(), HostErrors::BadPropType);
    HostGetIntByName(document, inset, "None");
    EXPECT_EQ(HostError(), HostErrors::BadPropNum);
}

}  // namespace
