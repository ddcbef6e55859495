/*
 * Builds a new document from a page layout. Clients come in through NewCustomDocument, which
 * checks the layout, while NewDocument takes it as given. NewDocument opens an empty document,
 * writes the layout, fills the catalogues and adds the master, reference and hidden pages; then it
 * adds a body page with the text frame of the main flow. The document counts as modified during
 * this work and as unmodified at its end, and is shown only when it is complete.
 */
#include "standin/framemaker/documents/new_document.h"

#include "host/symbols/numbers.h"
#include "hostkit/metrics.h"
#include "standin/framemaker/documents/catalogues.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/layout/graphics.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// A sidedness of 0 makes the document single-sided and any other value double-sided. Only 2 lets
// it begin with a left-hand page.
void SetLayout(Object& document, const HostPageLayout& layout) {
    const std::pair<HostProperty, HostMetric> lengths[] = {
        {PageWidth, layout.width},
        {PageHeight, layout.height},
        {ColGap, layout.columnGap},
        {TopMargin, layout.topMargin},
        {BottomMargin, layout.bottomMargin},
        {LeftMargin, layout.leftInsideMargin},
        {RightMargin, layout.rightOutsideMargin}};
    for (auto [property, length] : lengths) document.Set(property, Value::Metric(length));
    document.Set(NumCols, Value::Integer(layout.columns));
    document.Set(DocIsDoubleSided, Value::Integer(layout.sidedness != 0));
    document.Set(FirstPageVerso, Value::Integer(layout.sidedness == 2));
    document.Set(FirstPageNum, Value::Integer(1));
}

// Each master page goes behind the last one there is, so the order of the calls is the order of
// the pages.
void NameMasterPage(Contents& contents, const char* name) {
    Object* previous = contents.Last(ObjectType::MasterPage);
    AddPage(contents.file.id, ObjectType::MasterPage, previous).Set(Name, Value::String(name));
}

// The text frame fills the page inside the margins. With the usual layout it is 612 - 72 - 72 =
// 468 points wide and 792 - 72 - 72 = 648 points high.
void AddMainFlow(Contents& contents, const HostPageLayout& layout) {
    Object& page = AddPage(contents.file.id, ObjectType::BodyPage, nullptr);
    Object& textFrame =
        AddGraphic(contents, ObjectType::TextFrame, *contents.Find(page.Id(PageFrame)));
    textFrame.Set(LocX, Value::Metric(layout.leftInsideMargin));
    textFrame.Set(LocY, Value::Metric(layout.topMargin));
    textFrame.Set(
        Width, Value::Metric(layout.width - layout.leftInsideMargin - layout.rightOutsideMargin));
    textFrame.Set(Height, Value::Metric(layout.height - layout.topMargin - layout.bottomMargin));
    textFrame.Set(ColGapWidth, Value::Metric(layout.columnGap));
    TextFlow& flow = AddFlow(contents, textFrame);
    // Written through the property rules, because the number of columns is not stored but follows
    // from the column objects. AddFlow has already made the first column, so a layout of 3 columns
    // adds two more here.
    WriteProperty(contents.file.id, textFrame.id, NumColumns, Value::Integer(layout.columns));
    flow.Set(Name, Value::String("A"));
    flow.Set(FlowIsAutoConnect, Value::Integer(1));
    contents.file.Set(MainFlowInDoc, Value::Id(flow.id));
    // An empty selection at the start of the first paragraph, which AddFlow has made. The cursor
    // thus has a place in the text from the beginning.
    contents.selection.text = {{flow.first->id, 0}, {flow.first->id, 0}};
}

// Nothing may be left of the page.
bool IsPossible(const HostPageLayout& layout) {
    // Margins and gap may be 0 but not negative. The sums are made in 64 bits, since two large
    // margins could overflow the type of a length. The comparison is strict: margins of 306 points
    // on either side of a page 612 points wide are refused. It also rules out a width or height of
    // 0 or less.
    auto isLength = [](HostMetric length) { return length >= 0; };
    return isLength(layout.columnGap) && isLength(layout.topMargin) &&
           isLength(layout.bottomMargin) && isLength(layout.leftInsideMargin) &&
           isLength(layout.rightOutsideMargin) && layout.columns >= 1 &&
           int64_t{layout.leftInsideMargin} + layout.rightOutsideMargin < layout.width &&
           int64_t{layout.topMargin} + layout.bottomMargin < layout.height;
}

HostId NewCustomDocument(const HostPageLayout& layout) {
    if (!IsPossible(layout)) return Fail(HostErrors::BadParameter), 0;
    return NewDocument(layout);
}

}  // namespace

// The values are given by position and must stay in the order of the fields. At 72 points to the
// inch, 612 by 792 points are 8.5 by 11 inches.
HostPageLayout UsualPageLayout() {
    constexpr HostMetric inch = 72 * HostOnePoint;
    return {612 * HostOnePoint,
            792 * HostOnePoint,
            1,
            18 * HostOnePoint,
            inch,
            inch,
            inch,
            inch,
            0,
            true};
}

HostId NewDocument(const HostPageLayout& layout) {
    Object& document = OpenNew(ObjectType::Doc, false);
    UnfinishedFile unfinished(document.id);
    Contents& contents = *document.contents;
    document.Set(DocIsModified, Value::Integer(1));  // or the client hears of a first change
    SetLayout(document, layout);
    FillCatalogues(contents);
    NameMasterPage(contents, "Left");
    NameMasterPage(contents, "Right");
    AddPage(document.id, ObjectType::RefPage, nullptr).Set(Name, Value::String("Reference"));
    AddPage(document.id, ObjectType::HiddenPage, nullptr).Set(Name, Value::String("Hidden"));
    AddMainFlow(contents, layout);
    // Cleared after the last step that changes the document, so that a new one does not start out
    // as modified.
    document.Set(DocIsModified, Value::Integer(0));
    if (layout.visible) Show(document.id);
    return unfinished.Finish();
}

void ServeNewDocuments(HostCallTable& calls) {
    calls.NewCustomDocument = NewCustomDocument;
}

}  // namespace framemaker
