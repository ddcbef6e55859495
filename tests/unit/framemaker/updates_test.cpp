// What a document shows of itself and of other files, brought up to date.
#include "tests/unit/framemaker/file_fixture.h"

namespace {

using namespace PropertyCode;

// Mark and Refer make the two ends of a cross reference, which belong together by their text.
// References stand in the first paragraph, and Next leads from there to the paragraphs that they
// show.
class Updates : public FileFixture {
  protected:
    // The marker is anchored at the end of the paragraph, so it moves none of the text in front of
    // it. Refer finds it by the same text.
    HostId Mark(HostId paragraph, const char* text) {
        const HostId marker =
            HostNewAnchoredObject(document, ObjectType::Marker, {paragraph, endOffset});
        HostSetString(document, marker, MarkerText, text);
        return marker;
    }
    // An empty file means this document. The file is set before the text, so that it is known
    // where to look once the text is there. The tests read what the reference shows right
    // afterwards, without an update.
    HostId Refer(int32_t offset, const char* text, const std::string& file = "") {
        const HostId xref = HostNewAnchoredFormattedObject(document, ObjectType::XRef,
                                                           "Heading & Page", {first, offset});
        HostSetString(document, xref, XRefFile, file.c_str());
        HostSetString(document, xref, XRefSrcText, text);
        return xref;
    }
    HostId Next(HostId paragraph) { return HostGetId(document, paragraph, NextPgfInFlow); }
};

TEST_F(Updates, CrossReferencesShowWhatTheyLeadTo) {
    // The first three bits choose references by where they lead: into this document, into open
    // files or into closed ones. force reaches locked references too, and it does so without one
    // of the other bits.
    enum : uint32_t { internal = 1, open = 2, closed = 4, force = 8 };
    // The leading line end leaves the first paragraph empty for the reference and puts "Title"
    // into the next one.
    HostAddText(document, {first, 0}, "\nTitle");
    const HostId title = Next(first);
    Mark(title, "t");
    const HostId xref = Refer(0, "t");
    EXPECT_EQ(TextOf(first), "Title on page 1");
    HostAddText(document, {title, 0}, "New ");
    EXPECT_EQ(TextOf(first), "Title on page 1");
    // The reference leads into its own document, so an update of those to other files passes it by
    // and the old title stays.
    EXPECT_EQ(HostUpdateXRefs(document, open | closed), 0);
    EXPECT_EQ(TextOf(first), "Title on page 1");
    EXPECT_EQ(HostUpdateXRefs(document, internal), 0);
    EXPECT_EQ(TextOf(first), "New Title on page 1");
    HostSetInt(document, xref, Locked, 1);
    HostAddText(document, {title, 0}, "Very ");
    EXPECT_EQ(HostUpdateXRefs(document, 0), 0);
    EXPECT_EQ(TextOf(first), "New Title on page 1");
    EXPECT_EQ(HostUpdateXRefs(document, force), 0);
    EXPECT_EQ(TextOf(first), "Very New Title on page 1");

    // What leads nowhere any more keeps its text.
    HostDeleteObject(document, title);
    // The paragraph took its marker along. The update reports that something is unresolved and
    // marks the reference, which goes on showing the last text it had.
    EXPECT_EQ(HostUpdateXRefs(document, force), HostErrors::SomeUnresolved);
    EXPECT_EQ(HostGetInt(document, xref, XRefIsUnresolved), 1);
    EXPECT_EQ(TextOf(first), "Very New Title on page 1");
}

TEST_F(Updates, CrossReferencesLeadToOtherFiles) {
    HostAddText(document, {first, 0}, "There");
    Mark(first, "x");
    Save(document, "other.fm");
    // With its target closed, the reference has to get the text from the saved file.
    HostClose(document, true);
    document = HostNewCustomDocument({612 << 16, 792 << 16, 1, 0, 0, 0, 0, 0, 0, true});
    first = HostGetId(document, document, FirstPgfInDoc);
    const HostId xref = Refer(0, "x", Path("other.fm"));
    EXPECT_EQ(TextOf(first), "There on page 1");
    HostSetString(document, HostGetId(document, xref, XRefFmt), Fmt, "<$paratext>");
    EXPECT_EQ(HostGetInt(document, xref, XRefIsUnresolved), 0);
    // 4 stands for references to closed files. The changed format has only the paragraph text, so
    // " on page 1" goes.
    EXPECT_EQ(HostUpdateXRefs(document, 4), 0);
    EXPECT_EQ(TextOf(first), "There");
    // No second document is open: the file that was read for the reference isn't left behind in
    // the session.
    EXPECT_EQ(HostGetId(0, document, NextOpenDocInSession), 0u);
}

TEST_F(Updates, TextInsetsBringWhatTheirFileHoldsNow) {
    Store("a.txt", "one");
    // The defaults are changed to import by reference. That makes an inset that remembers its file
    // and can be updated.
    Parameters import(HostGetImportDefaults(),
                      {{ImportParameter::HowToImport, HostConstant::DoByRef}});
    HostAddText(document, {first, 0}, "<>");
    // The inset goes between "<" and ">", which show below that an update replaces its own text
    // and nothing beside it.
    const HostId inset = HostImport(document, {first, 1}, Path("a.txt").c_str(), import.list.record,
                                    &import.returned.record);
    // The carriage return and line feed count as one line end, so two paragraphs come of it and
    // not three.
    Store("a.txt", "two\r\nthree");
    EXPECT_EQ(HostUpdateTextInset(document, inset), 0);
    EXPECT_EQ(TextFrom(first), "<two|three>");
    std::filesystem::remove(Path("a.txt"));
    // 0 in place of an inset reaches the one of this document, whose file is gone by now. The
    // error is returned, the inset is marked unresolved, and its last text stays.
    EXPECT_EQ(HostUpdateTextInset(document, 0), HostErrors::MissingFile);
    EXPECT_EQ(HostGetInt(document, inset, TiIsUnresolved), 1);
    EXPECT_EQ(TextFrom(first), "<two|three>");
}

TEST_F(Updates, ParagraphsAreNumberedByTheirFormats) {
    // What stands before the colon names a series with counters of its own, so "F:" doesn't
    // disturb "H:". "<n+>" raises a counter and "<n>" shows it as it is. Raising the first one
    // starts the second anew: after "1.2 " and "2" comes "2.1 ". "<n=7>" sets a counter, "< +>"
    // shows nothing, and an unfinished block is shown as it is written.
    const struct {
        const char* format;
        const char* text;
    } cases[] = {
        {"H:<n+>", "1"},
        {"H:<n>.<n+> ", "1.1 "},
        {"H:<n>.<n+> ", "1.2 "},
        {"F:Figure <A+>", "Figure A"},
        {"H:<n+>", "2"},
        {"H:<n>.<n+> ", "2.1 "},
        {"H:<n>.<n=7>< +>", "2.7"},
        {"<$chapnum>-<r+>", "3-i"},
        {"<$chapnum>-<r+>", "3-ii"},
        {"H:<n", "<n"},
    };
    HostSetInt(document, document, ChapterNumber, 3);
    HostId paragraph = first;
    for (auto& [format, text] : cases) {
        // Every paragraph goes behind the one before, so the rows are also the order in which the
        // document counts.
        paragraph = HostNewSeriesObject(document, ObjectType::Pgf, paragraph);
        HostSetInt(document, paragraph, PgfIsAutoNum, 1);
        HostSetString(document, paragraph, AutoNumString, format);
        EXPECT_EQ(TextAndFree(HostGetString(document, paragraph, PgfNumber)), text) << format;
    }
    // This takes away the paragraph numbered "1". In the next one the first counter has not been
    // raised yet and shows 0, while its own "<n+>" gives 1.
    HostDeleteObject(document, Next(first));
    EXPECT_EQ(TextAndFree(HostGetString(document, Next(first), PgfNumber)), "0.1 ");
}

TEST_F(Updates, ExpressionsDecideWhatShows) {
    HostAddText(document, {first, 0}, "ab");
    // The property takes a list of condition ids as integers. entry merely points to this array,
    // so it has to exist until the property is set.
    int32_t condition[] = {
        static_cast<int32_t>(HostNewNamedObject(document, ObjectType::CondFmt, "Draft Text"))};
    HostPropVal entry{{InCond, nullptr}, {.type = DataType::Ints}};
    entry.value.ints = {1, condition};
    HostSetTextProperty(document, {{first, 0}, {first, 1}}, entry);
    auto isShown = [&] {
        return HostGetTextProperty(document, {first, 0}, CondFmtIsShown).integer;
    };
    // The text has the one condition "Draft Text", so that name is true and x and y are false. The
    // fourth row is "false or true and true", which shows the text. An expression that can't be
    // parsed can still be made active, and the text shows.
    const std::pair<const char*, int32_t> cases[] = {
        {"\"Draft Text\"", 1},
        {"not \"Draft Text\"", 0},
        {"NOT (\"x\" or \"Draft Text\")", 0},
        {"x or not y and \"Draft Text\"", 1},
        {"(broken", 1},
    };
    for (auto [expression, shown] : cases) {
        // The expression serves as its own name, so the next call can activate it by the same
        // string.
        HostAddBuildExpression(document, expression, expression);
        EXPECT_EQ(HostSetActiveBuildExpression(document, expression), 0);
        EXPECT_EQ(isShown(), shown) << expression;
    }
}

TEST_F(Updates, AttributesDecideWhichElementsShow) {
    HostAddText(document, {first, 0}, "a");
    const HostId definition = HostNewNamedObject(document, ObjectType::ElementDef, "p");
    const HostId root = HostNewElement(document, definition, {first, 0});
    std::vector<HostId> elements;
    for (const char* value : {"expert", "novice", ""}) {
        const HostId element = HostNewElementInHierarchy(document, definition, {root, 0, 1});
        const HostTextRange range = HostGetTextRange(document, element, TextRange);
        // The range of an element begins at its own boundary. One position further is inside it,
        // and isShown looks at the same place below.
        HostAddText(document, {range.begin.object, range.begin.offset + 1}, "text");
        elements.push_back(element);
        // The third element gets no attribute at all, for the case that an expression asks for
        // something that isn't there.
        if (!*value) continue;
        char* values[] = {const_cast<char*>(value)};
        HostAttribute attribute{const_cast<char*>("audience"), {1, values}, 0, 0};
        HostSetAttributes(document, element, {1, &attribute});
    }
    auto isShown = [&](HostId element) {
        const HostTextRange range = HostGetTextRange(document, element, TextRange);
        const HostTextLocation text{range.begin.object, range.begin.offset + 1};
        return HostGetTextProperty(document, text, CondFmtIsShown).integer;
    };
    const HostId expression = HostNewNamedObject(document, ObjectType::AttrCondExpr, "experts");
    HostSetString(document, expression, AttrCondExprStr, "audience=\"expert\"");
    EXPECT_EQ(HostApplyAttributeExpression(document, expression), 0);
    EXPECT_EQ(HostGetInt(document, expression, AttrCondExprIsActive), 1);
    EXPECT_EQ(isShown(elements[0]), 1);
    EXPECT_EQ(isShown(elements[1]), 0);
    // An element without the attribute isn't hidden, although its audience can't equal "expert".
    // Only the one with another value is.
    EXPECT_EQ(isShown(elements[2]), 1);

    const HostId condition = HostNewNamedObject(document, ObjectType::CondFmt, "C");
    // Here the elements that match get a condition instead of the others being hidden, so the
    // "expert" element must carry just this one.
    EXPECT_EQ(HostApplyAttributeExpressionAsCondition(document, expression, condition, false), 0);
    const HostTextRange range = HostGetTextRange(document, elements[0], TextRange);
    HostTypedValue conditions =
        HostGetTextProperty(document, {range.begin.object, range.begin.offset + 1}, InCond);
    ASSERT_EQ(conditions.ints.count, 1u);
    EXPECT_EQ(static_cast<HostId>(conditions.ints.items[0]), condition);
    FreeRecord(conditions);
    // The value after the equals sign is lacking, which applying the expression reports.
    HostSetString(document, expression, AttrCondExprStr, "audience=");
    EXPECT_EQ(HostApplyAttributeExpression(document, expression), HostErrors::BadExpression);
}

// ---- Changes ----

TEST_F(Updates, TrackedChangesAreAcceptedOrRejected) {
    for (bool isAccepted : {true, false}) {
        // Tracking is off while the text is set up again. Otherwise the remains of the first round
        // and the new "old text" would be changes themselves.
        HostSetInt(document, document, TrackChangesOn, 0);
        HostDeleteText(document, {{first, 0}, {first, endOffset}});
        HostAddText(document, {first, 0}, "old text");
        HostSetInt(document, document, TrackChangesOn, 1);
        HostAddText(document, {first, 3}, " and new");
        // A tracked deletion keeps its text until it is decided on, so "old" still shows and the
        // offsets below go on counting it: "old and new text" is 16 characters long.
        HostDeleteText(document, {{first, 0}, {first, 3}});
        HostAddText(document, {first, 16}, "!?");
        // The "?" was itself a tracked addition, so deleting it removes it at once and leaves
        // nothing to accept or reject.
        HostDeleteText(document, {{first, 17}, {first, 18}});  // added a moment ago
        EXPECT_EQ(TextOf(first), "old and new text!");
        EXPECT_EQ(isAccepted ? HostAcceptAllChanges(document) : HostRejectAllChanges(document), 0);
        EXPECT_EQ(TextOf(first), isAccepted ? " and new text!" : "old text");
    }
    HostPropVal bar{{ChangeBar, nullptr}, {.type = DataType::Integer, .integer = 1}};
    HostSetTextProperty(document, {{first, 0}, {first, 2}}, bar);
    EXPECT_EQ(HostClearChangeBars(document), 0);
    EXPECT_EQ(HostGetTextProperty(document, {first, 0}, ChangeBar).integer, 0);
}

// ---- Comparing ----

TEST_F(Updates, ComparedDocumentsTellWhatHasChanged) {
    HostAddText(document, {first, 0}, "same\nold words stay here\ngone\nlast");
    Save(document, "old.fm");
    const HostId older = document;
    // The saved file is opened as a new document beside the one it came from, so the edits below
    // leave the older one alone.
    Parameters open(HostGetOpenDefaults(), {{OpenParameter::NewDoc, 1}});
    document = HostOpen(Path("old.fm").c_str(), open.list.record, &open.returned.record);
    const HostId second = Next(first);
    HostDeleteText(document, {{second, 0}, {second, 3}});
    HostAddText(document, {second, 0}, "new");
    HostDeleteObject(document, Next(second));
    HostAddText(document, {Next(second), endOffset}, "\nadded");

    const HostComparison made = HostCompareDocuments(older, document, 0, "Ins", "", "", 75);
    // The helpers work on document, so it becomes the composite for now, while newer keeps the
    // edited one to be closed or restored later.
    const HostId newer = std::exchange(document, made.composite);
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)),
              "same|old new words stay here|gone|last|added");
    auto conditionAt = [&](HostId paragraph, int32_t offset) -> std::string {
        HostTypedValue value = HostGetTextProperty(document, {paragraph, offset}, InCond);
        if (!value.ints.count) return "";
        const auto condition = static_cast<HostId>(value.ints.items[0]);
        FreeRecord(value);
        return TextAndFree(HostGetString(document, condition, Name));
    };
    // The paragraph has the same id in the composite as in the newer document. Its text begins
    // "old new words": "old " fills 0 to 3, "new " 4 to 7, and offset 9 lies in "words", which
    // both have. The deleted part got no name in the call and is called "Deleted".
    EXPECT_EQ(conditionAt(second, 0), "Deleted");
    EXPECT_EQ(conditionAt(second, 4), "Ins");
    EXPECT_EQ(conditionAt(second, 9), "");
    HostClose(document, true);
    document = made.summary;
    // The replaced word counts once as an insertion and once as a deletion. The added and the
    // deleted paragraph make it two of each.
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)),
              "Insertions: 2, deletions: 2|Deleted: old |Inserted: new |Deleted: gone|"
              "Inserted: added");
    HostClose(document, true);
    HostClose(older, true);
    document = newer;
    // Several paragraphs for one come in their order.
    const HostId shorter =
        HostNewCustomDocument({612 << 16, 792 << 16, 1, 0, 0, 0, 0, 0, 0, false});
    HostAddText(shorter, {HostGetId(shorter, shorter, FirstPgfInDoc), 0}, "same");
    // Three paragraphs have nothing to match in the shorter document, and all of them fall behind
    // "same". They must not come out reversed.
    const HostComparison other = HostCompareDocuments(document, shorter, 0, "", "", "", 0);
    document = other.composite;
    EXPECT_EQ(TextFrom(HostGetId(document, document, FirstPgfInDoc)),
              "same|new words stay here|last|added");
    HostClose(document, true);
    HostClose(other.summary, true);
    HostClose(shorter, true);
    document = newer;
    // With this flag a document compared with itself gives no composite.
    EXPECT_EQ(HostCompareDocuments(document, document, 1, "", "", "", 75).composite, 0u);
}

}  // namespace
