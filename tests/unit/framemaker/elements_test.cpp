// The structure of documents and books, called as the engine calls the host.
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

// SetUp makes a Section with two Para elements. Tree follows the links between elements and Text
// reads the items of the flow, so a test can check that both views agree after a change.
class Elements : public DocumentFixture {
  protected:
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }
    HostId Define(const char* name) {
        return HostNewNamedObject(document, ObjectType::ElementDef, name);
    }
    // Last in its parent.
    HostId New(HostId definition, HostId parent) {
        // The child 0 names no element to stand in front of, so the new one goes to the end. With
        // parent 0 too, as for root, it becomes the highest element.
        return HostNewElementInHierarchy(document, definition, {parent, 0, 0});
    }
    // A section with two paragraphs.
    void SetUp() override {
        DocumentFixture::SetUp();
        root = New(Define("Section"), 0);
        one = New(Define("Para"), root);
        // Takes the definition that one already has, so both share a single Para definition.
        two = New(Get(one, ElementDef), root);
        Write(one, "one");
        Write(two, "two");
    }
    void Write(HostId element, const char* text) {
        // Text goes in by paragraph and offset, so the start of the element is translated into
        // such a place first.
        HostAddText(document, HostElementToTextLocation(document, {element, 0, 0}), text);
    }

    // "Section(Para Para(Section))"
    std::string Tree(HostId element) {
        // Works depth first: each child gives its own subtree, a blank stands only between
        // siblings, and an element without children gets no parentheses.
        std::string text = TextAndFree(HostGetString(document, Get(element, ElementDef), Name));
        std::string children;
        for (HostId child = Get(element, FirstChildElement); child;
             child = Get(child, NextSiblingElement))
            children += (children.empty() ? "" : " ") + Tree(child);
        return children.empty() ? text : text + '(' + children + ')';
    }
    // "<Section<Para one>|<Para two>>", as the text has it.
    std::string Text() {
        // Items come in the order of the flow, so element borders and paragraph ends appear where
        // they lie in the text. An empty Para reads "<Para >", because the blank follows the name
        // in any case.
        HostId flow = Get(document, MainFlowInDoc);
        HostTextItemList items =
            HostGetTextItems(document, flow,
                             TextItemType::String | TextItemType::ElementBegin |
                                 TextItemType::ElementEnd | TextItemType::PgfEnd,
                             0);
        std::string text;
        for (const HostTextItem& item : std::span(items.items, items.count)) {
            if (item.type == TextItemType::String) text += item.text;
            if (item.type == TextItemType::PgfEnd) text += '|';
            if (item.type == TextItemType::ElementEnd) text += '>';
            if (item.type == TextItemType::ElementBegin)
                text += '<' +
                        TextAndFree(HostGetString(document, Get(item.object, ElementDef), Name)) +
                        ' ';
        }
        FreeRecord(items);
        return text;
    }
    // Selects the siblings from the first to the last one given. The range ends in front of the
    // sibling behind the last, and 0 there means the end of the parent. Select(two, two) gives
    // {root, two, 0} to {root, 0, 0}. Both must have the same parent, since only that of the first
    // is read.
    void Select(HostId from, HostId to) {
        HostElementLocation begin{Get(from, ParentElement), from, 0};
        HostSetElementRange(document, document, ElementSelection,
                            {begin, {begin.parent, Get(to, NextSiblingElement), 0}});
    }

    HostId root = 0;
    HostId one = 0;
    HostId two = 0;
};

TEST_F(Elements, AreParagraphsInATree) {
    // The first paragraph ends between the two Para elements, the last one behind the end of
    // Section, hence the final bar outside.
    EXPECT_EQ(Text(), "<Section <Para one>|<Para two>>|");
    EXPECT_EQ(Tree(root), "Section(Para Para)");
    EXPECT_EQ(Get(Get(document, MainFlowInDoc), HighestLevelElement), root);
    EXPECT_EQ(Get(root, NextElementDFS), one);
    EXPECT_EQ(Get(two, PrevElementDFS), one);
    // Here a child is named, so the Note goes in front of it instead of to the end.
    HostId before = HostNewElementInHierarchy(document, Define("Note"), {root, one, 0});
    // A line break inside an element starts a new paragraph but no new element: the one Note now
    // spans "x" and "y".
    Write(before, "x\ny");
    EXPECT_EQ(Text(), "<Section <Note x|y>|<Para one>|<Para two>>|");
    EXPECT_EQ(Tree(root), "Section(Note Para Para)");

    EXPECT_EQ(HostDeleteObject(document, before), 0);
    EXPECT_EQ(HostDeleteObject(document, two), 0);
    EXPECT_EQ(Text(), "<Section <Para one>>|");
    // Deleting the highest element takes its children along, so one is no longer valid. A single
    // empty paragraph remains, as the flow still needs one.
    EXPECT_EQ(HostDeleteObject(document, root), 0);
    EXPECT_EQ(HostIsValidObject(document, one), 0);
    EXPECT_EQ(Text(), "|");
    EXPECT_EQ(Get(Get(document, MainFlowInDoc), HighestLevelElement), 0u);
}

TEST_F(Elements, StandForObjects) {
    struct {
        int32_t elementType;
        HostObjectType object;
    } cases[] = {{HostConstant::FOMARKER, ObjectType::Marker},
                 {HostConstant::FOFOOTNOTE, ObjectType::Fn},
                 {HostConstant::FOTBL, ObjectType::Tbl},
                 {HostConstant::FOXREF, ObjectType::XRef}};
    for (auto [elementType, type] : cases) {
        HostId definition = Define(("Type" + std::to_string(elementType)).c_str());
        // The type must be set before the element is made, for it decides which object comes with
        // the element.
        HostSetInt(document, definition, ElementDefType, elementType);
        HostId element = New(definition, one);
        HostId object = Get(element, Object);
        EXPECT_EQ(HostTypeOf(object), type);
        EXPECT_EQ(Get(object, Element), element);
        // Object and element live and die together. This also puts the text back for the next
        // case, which the comparison behind the loop confirms.
        EXPECT_EQ(HostDeleteObject(document, object), 0);
        EXPECT_EQ(HostIsValidObject(document, element), 0);
    }
    EXPECT_EQ(Text(), "<Section <Para one>|<Para two>>|");
}

TEST_F(Elements, TextStaysInThem) {
    HostId paragraph = HostGetTextRange(document, two, TextRange).begin.object;
    // Offset 0 lies in front of the beginning of two, and endOffset behind its end, yet both
    // characters have to land inside the element.
    HostAddText(document, {paragraph, 0}, ">");
    HostAddText(document, {paragraph, endOffset}, "<");
    // Only the characters of the range go. The borders of Section and of one lie in it too, but
    // stay.
    HostDeleteText(document, {{first, 0}, {first, endOffset}});
    // A new paragraph behind the last one takes over the end of Section, and one put at the start
    // of the flow takes over its beginning. The Para elements stay in their own paragraphs.
    HostNewSeriesObject(document, ObjectType::Pgf, paragraph);
    HostNewSeriesObject(document, ObjectType::Pgf, Get(document, MainFlowInDoc));
    // The inner ">" and "<" around "two" are the typed characters, not borders.
    EXPECT_EQ(Text(), "<Section |<Para >|<Para >two<>|>|");
    // With the paragraph that held only the end of Section gone, that end moves back into the
    // paragraph before it. Deleting the first paragraph below moves the beginning forward in the
    // same way.
    HostDeleteObject(document, Get(paragraph, NextPgfInFlow));
    EXPECT_EQ(Text(), "<Section |<Para >|<Para >two<>>|");
    HostDeleteObject(document, Get(document, FirstPgfInDoc));
    EXPECT_EQ(Text(), "<Section <Para >|<Para >two<>>|");
}

TEST_F(Elements, EachPlaceHasOneLocation) {
    for (HostId paragraph = first; paragraph; paragraph = Get(paragraph, NextPgfInFlow)) {
        HostAddText(document, {paragraph, endOffset}, "!");
        // Runs until the host reports an error, which it does for an offset behind the paragraph.
        // The error is cleared each time, or an old one would end the loop early.
        for (int32_t offset = 0;; ++offset) {
            HostSetError(0);
            HostElementLocation location = HostTextToElementLocation(document, {paragraph, offset});
            if (HostError()) break;
            if (!location.parent && !location.child) continue;  // behind the structure
            HostTextLocation back = HostElementToTextLocation(document, location);
            EXPECT_EQ(back.object, paragraph) << offset;
            EXPECT_EQ(back.offset, offset);
        }
    }
    // The beginning of two takes offset 0 of its paragraph. Offset 2 is therefore behind the "t",
    // which is offset 1 within the element.
    HostElementLocation inTwo = HostTextToElementLocation(document, {Get(first, NextPgfInFlow), 2});
    EXPECT_EQ(inTwo.parent, two);
    EXPECT_EQ(inTwo.child, 0u);
    EXPECT_EQ(inTwo.offset, 1);

    // A cursor that was set among the elements moves on with the text that is typed.
    HostSetElementRange(document, document, ElementSelection, {{two, 0, 0}, {two, 0, 0}});
    // The selection was set by elements and is read back as a text location. Two characters typed
    // there move the element offset from 0 to 2.
    HostAddText(document, HostGetTextRange(document, document, TextSelection).begin, "ab");
    EXPECT_EQ(HostGetElementRange(document, document, ElementSelection).begin.offset, 2);
}

TEST_F(Elements, ChangeTheirPlaces) {
    struct {
        const char* name;
        // A plain function pointer, so the lambdas below cannot capture anything and get the
        // document as their argument.
        int32_t (*change)(HostId document);
        // Whether one and two are selected together, or two alone.
        bool both;
        const char* text;
    } cases[] = {
        {"merge into first", [](HostId id) { return HostMergeIntoFirst(id); }, true,
         "<Section <Para one|two>>|"},
        {"merge into last", [](HostId id) { return HostMergeIntoLast(id); }, true,
         "<Section <Para one|two>>|"},
        {"demote", [](HostId id) { return HostDemoteElement(id); }, false,
         "<Section <Para one|<Para two>>>|"},
        {"unwrap", [](HostId id) { return HostUnwrapElement(id); }, false,
         "<Section <Para one>|two>|"},
        {"wrap",
         [](HostId id) {
             // The definition is looked up by its name because the lambda cannot reach root.
             return HostWrapElement(id, HostGetNamedObject(id, ObjectType::ElementDef, "Section"));
         },
         true, "<Section <Section <Para one>|<Para two>>>|"},
    };
    for (const auto& [name, change, both, text] : cases) {
        // Each operation changes the tree, so each case starts with a new document and new ids in
        // root, one and two.
        SetUp();
        Select(both ? one : two, two);
        EXPECT_EQ(change(document), 0) << name;
        EXPECT_EQ(Text(), text) << name;
    }
}

TEST_F(Elements, SplitAndPromote) {
    // The beginnings of Section and Para take offsets 0 and 1, so offset 4 is behind "on" and
    // leaves "e" for the new element.
    HostSetTextRange(document, document, TextSelection, {{first, 4}, {first, 4}});
    EXPECT_EQ(HostSplitElement(document), 0);
    EXPECT_EQ(Text(), "<Section <Para on>|<Para e>|<Para two>>|");
    EXPECT_EQ(Tree(root), "Section(Para Para Para)");
    HostId middle = Get(one, NextSiblingElement);
    Select(middle, two);
    HostWrapElement(document, Get(root, ElementDef));
    // The wrapping Section took the place of the wrapped elements, so it is now the sibling behind
    // one.
    HostId inner = Get(one, NextSiblingElement);
    EXPECT_EQ(Tree(root), "Section(Para Section(Para Para))");
    Select(middle, middle);
    // The promoted element goes behind its old parent. Its following sibling two becomes its
    // child, so the order of the text does not change, and the old parent stays as an empty
    // element.
    EXPECT_EQ(HostPromoteElement(document), 0);  // takes what follows along
    EXPECT_EQ(Tree(root), "Section(Para Section Para(Para))");
    EXPECT_EQ(Text(), "<Section <Para on>|<Section ><Para e|<Para two>>>|");
    EXPECT_EQ(Get(inner, FirstChildElement), 0u);
    Select(root, root);
    // The highest element has no parent whose level it could reach.
    EXPECT_EQ(HostPromoteElement(document), HostErrors::BadSelectionForOperation);
}

TEST_F(Elements, StayBetweenOthersWhenTheyArePasted) {
    const HostId none = 0;
    const struct {
        // A reference, not a copy: SetUp gives one and two new ids in each round, and the case has
        // to see those. The constant none stays 0 and means the end of root.
        const HostId& next;
        const char* text;
    } cases[] = {
        {one, "<Section <Para two>|<Para one>|<Para two>>|"},
        {two, "<Section <Para one>|<Para two>|<Para two>>|"},
        {none, "<Section <Para one>|<Para two>|<Para two>>|"},
    };
    for (const auto& [next, text] : cases) {
        SetUp();
        Select(two, two);
        HostCopySelection(document, 0);
        const HostElementLocation place{root, next, 0};
        // Both ends are the same place, so this is a cursor between elements and pasting replaces
        // nothing.
        HostSetElementRange(document, document, ElementSelection, {place, place});
        EXPECT_EQ(HostPaste(document, 0), 0);
        EXPECT_EQ(Text(), text);
        EXPECT_EQ(Tree(root), "Section(Para Para Para)");
    }
}

TEST_F(Elements, KeepAttributes) {
    char* values[] = {const_cast<char*>("red")};
    char* usual[] = {const_cast<char*>("blue")};
    // The definition gives "blue" as the default, which is shown for as long as the element has no
    // value of its own.
    HostAttributeDef definition{
        const_cast<char*>("Color"), 0, 0, 0, {}, {1, usual}, nullptr, nullptr};
    EXPECT_EQ(HostSetAttributeDefs(document, Get(one, ElementDef), {1, &definition}), 0);
    auto attributes = [&] {
        HostAttributeList list = HostGetAttributes(document, one);
        std::string text;
        for (const HostAttribute& item : std::span(list.items, list.count))
            text += std::string(item.name) + '=' + (item.values.count ? item.values.items[0] : "") +
                    ' ';
        FreeRecord(list);
        return text;
    };
    EXPECT_EQ(attributes(), "Color=blue ");
    HostAttribute set[] = {{const_cast<char*>("Color"), {1, values}, 0, 0},
                           {const_cast<char*>("Old"), {1, values}, 0, 0}};
    // "Old" is in no definition, yet it is kept and listed until it is deleted by name.
    EXPECT_EQ(HostSetAttributes(document, one, {2, set}), 0);
    EXPECT_EQ(attributes(), "Color=red Old=red ");
    EXPECT_EQ(HostDeleteUndefinedAttribute(document, "Old", 2, 0), 0);
    // An empty list of values takes the element's own value away, and the default appears again.
    set[0].values = {};
    EXPECT_EQ(HostSetAttributes(document, one, {1, set}), 0);
    EXPECT_EQ(attributes(), "Color=blue ");
}

TEST_F(Elements, TheClientCanRefuse) {
    // Writes down each code it hears, then answers two of them. The reply -10001 makes wrapping
    // fail with CanceledByClient. After -10004 the change of definition still returns 0, but the
    // element keeps its old one.
    session.client.notify = [](int32_t code, uint32_t, const char*, int32_t) {
        HostPrintToConsole((std::to_string(code) + " ").c_str());
        if (code == Notification::NotePreWrapElement) HostSetReply(-10001);
        if (code == Notification::NotePreChangeElement) HostSetReply(-10004);
    };
    for (int32_t code = 52; code <= 63; ++code) HostRequestNotification(code, true);
    HostId section = Get(root, ElementDef);
    New(section, root);
    Select(one, one);
    EXPECT_EQ(HostWrapElement(document, section), HostErrors::CanceledByClient);
    EXPECT_EQ(HostSetId(document, one, ElementDef, Get(one, ElementDef)), 0);
    EXPECT_EQ(HostSetId(document, one, ElementDef, section), 0);
    EXPECT_EQ(Tree(root), "Section(Para Para Section)");
    HostSetAttributes(document, one, {});
    // Code 56 has no partner behind it because wrapping was refused. The two calls that set a
    // definition leave a single 54.
    EXPECT_EQ(session.console, "52 53 56 54 62 63 ");
    // The closing in TearDown must not reach this client any more.
    session.client = {};
}

TEST_F(Elements, BooksHaveThemWithoutText) {
    HostId book = HostNewBook();
    HostId definition = HostNewNamedObject(book, ObjectType::ElementDef, "Book");
    HostId top = HostNewElementInHierarchy(book, definition, {});
    HostId chapter = HostNewElementInHierarchy(book, definition, {top, 0, 0});
    // No parent is given, only the child to stand in front of. The new element becomes the sibling
    // before chapter, which stays the last child of top.
    HostNewElementInHierarchy(book, definition, {0, chapter, 0});
    EXPECT_EQ(HostGetId(book, HostGetId(0, book, HighestLevelElement), LastChildElement), chapter);
    HostSetElementRange(book, book, ElementSelection, {{top, chapter, 0}, {top, 0, 0}});
    // Demoting puts chapter into the sibling before it, so it is now the first child of the first
    // child of top.
    EXPECT_EQ(HostDemoteElement(book), 0);
    EXPECT_EQ(HostGetId(book, HostGetId(book, top, FirstChildElement), FirstChildElement), chapter);
    EXPECT_EQ(HostDeleteObject(book, top), 0);
    // TearDown closes only document, so the book is closed here.
    framemaker::CloseAndForget(book);
}

}  // namespace
