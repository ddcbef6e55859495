/*
 * Makes, numbers, sizes and takes out the pages of a document, and answers the page properties
 * that are worked out on reading. AddPage and Page::Detach both renumber the chain from the place
 * of the change, so that PageNum stays the position in it. The side of a page, its usual master
 * page and its printed number follow from PageNum and the document's settings. NewBodyPage builds
 * on AddPage and carries the main flow on. AddPageRules and ServePages tie these functions to the
 * properties and calls that reach them.
 */
#include "standin/framemaker/layout/pages.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/layout/graphics.h"
#include "standin/framemaker/layout/layout.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/names.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr HostObjectType pageTypes[] = {ObjectType::BodyPage, ObjectType::MasterPage,
                                        ObjectType::RefPage, ObjectType::HiddenPage};

// Numbers count from 0 in each chain of pages.
void NumberPages(const Contents& contents, Object* page, int32_t number) {
    // Goes on to the end of the chain, so whoever adds or takes out a page need only start at the
    // first page whose number changes. A null page, as after the last one, changes nothing.
    for (; page; page = contents.Next(page->id)) page->Set(PageNum, Value::Integer(number++));
}

// Writes a size to the page and its frame together, since the two must stay equal. PageFrame must
// already name the frame.
void SetSize(const Contents& contents, Object& page, HostMetric width, HostMetric height) {
    Object& frame = *contents.Find(page.Id(PageFrame));
    page.Set(PageWidth, Value::Metric(width));
    page.Set(PageHeight, Value::Metric(height));
    frame.Set(Width, Value::Metric(width));
    frame.Set(Height, Value::Metric(height));
}

int32_t SetPageWidth(const Target& target, const Value& width) {
    Object& page = *target.object;
    SetSize(*FindContents(target.document), page, width.Record().metric, page.Int(PageHeight));
    return 0;
}
int32_t SetPageHeight(const Target& target, const Value& height) {
    Object& page = *target.object;
    SetSize(*FindContents(target.document), page, page.Int(PageWidth), height.Record().metric);
    return 0;
}

// Without FirstPageVerso the first page, number 0, is even and so a right one, and number 1 is
// left; with it, 0 is left and 1 is right. In a document that is not double-sided no page is left.
bool IsLeft(const Object& document, const Object& page) {
    bool firstIsLeft = document.Int(FirstPageVerso) != 0;
    bool isOdd = page.Int(PageNum) % 2 != 0;
    return document.Int(DocIsDoubleSided) && isOdd != firstIsLeft;
}

// ---- The main flow, which goes on through the body pages ----

Object* MainFrameOn(const Contents& contents, const Object& page) {
    const Object* frame = contents.Find(page.Id(PageFrame));
    // Searches from the last graphic backwards, so of several frames of the main flow on one page
    // the last counts. Frames inside other frames are not looked at.
    HostId id = frame->Id(LastGraphicInFrame);
    HostId flow = contents.file.Id(MainFlowInDoc);
    while (Object* graphic = contents.Find(id)) {
        if (graphic->Type() == ObjectType::TextFrame && graphic->Id(Flow) == flow) return graphic;
        id = graphic->Id(PrevGraphicInFrame);
    }
    return nullptr;
}

// A new page has a text frame like the one before it or, on the first page, after it.
void ContinueMainFlow(Contents& contents, Object& page) {
    Object* flow = contents.Find(contents.file.Id(MainFlowInDoc));
    if (!flow || !flow->Int(FlowIsAutoConnect)) return;
    Object* previous = nullptr;
    // Goes back past pages without a frame of the main flow. If of pages 0, 1 and 2 only 0 has
    // one, a page after 2 continues from 0.
    for (Object* before = contents.Previous(page.id); before && !previous;
         before = contents.Previous(before->id))
        previous = MainFrameOn(contents, *before);
    // Chosen before the new frame joins the flow, as the flow's first frame may be the new one
    // afterwards. With no earlier frame, the flow must have one somewhere to copy.
    const Object& model = previous ? *previous : *contents.Find(flow->Id(FirstTextFrameInFlow));
    Object& frame = AddGraphic(contents, ObjectType::TextFrame, *contents.Find(page.Id(PageFrame)));
    JoinFlow(contents, frame, *flow, previous);
    for (HostProperty length : {LocX, LocY, Width, Height, ColGapWidth})
        frame.Set(length, Value::Metric(model.Int(length)));
    Value columns = ReadProperty(contents.file.id, model.id, NumColumns, DataType::Integer);
    WriteProperty(contents.file.id, frame.id, NumColumns, columns);
}

// ---- Calls ----

int32_t ApplyPageLayout(HostId document, HostId pageId, HostId sourceId) {
    Object* page = FindObject(document, pageId);
    Object* source = page ? FindObject(document, sourceId) : nullptr;
    if (!source) return TheSession().error;
    if (!IsPage(page->Type()) || !IsPage(source->Type())) return Fail(HostErrors::BadParameter);
    SetSize(*FindContents(document), *page, source->Int(PageWidth), source->Int(PageHeight));
    // Only body pages are given a master page here. From another body page they take its stored
    // choice, which may be none, and from any other page that page's own name.
    if (page->Type() == ObjectType::BodyPage)
        page->Set(MasterPage, Value::String(source->Text(
                                  source->Type() == ObjectType::BodyPage ? MasterPage : Name)));
    MarkModified(document);
    return 0;
}

// ---- Derived properties ----

template <HostObjectType type>
Value GetFirst(const Target& target) {
    return IdOrNone(target.object->contents->First(type));
}
template <HostObjectType type>
Value GetLast(const Target& target) {
    return IdOrNone(target.object->contents->Last(type));
}
Value GetPrevious(const Target& target) {
    return IdOrNone(FindContents(target.document)->Previous(target.object->id));
}

constexpr const char* leftName = "Left";
constexpr const char* rightName = "Right";

Value GetLeftMaster(const Target& target) {
    return IdOrNone(target.object->contents->FindNamed(ObjectType::MasterPage, leftName));
}
Value GetRightMaster(const Target& target) {
    return IdOrNone(target.object->contents->FindNamed(ObjectType::MasterPage, rightName));
}

// The first one until another is chosen.
Value GetCurrentPage(const Target& target) {
    const Contents& contents = *target.object->contents;
    const Object* page = contents.Find(target.object->Id(CurrentPage));
    return IdOrNone(page ? page : contents.First(ObjectType::BodyPage));
}
int32_t SetCurrentPage(const Target& target, const Value& value) {
    HostId page = value.Record().object;
    if (!IsPage(HostTypeOf(page)) || !target.object->contents->Find(page))
        return HostErrors::BadObjId;
    target.object->Set(CurrentPage, value);
    return 0;
}

bool IsUsual(const Object& master) {
    return master.Text(Name) == leftName || master.Text(Name) == rightName;
}

// The left or the right one, unless a page was given another one that is still there.
Value GetMaster(const Target& target) {
    // Worked out at each reading. When the chosen master page is deleted, its body pages fall back
    // to Left or Right without being written to, and a page whose number turns from odd to even
    // changes sides by itself.
    const Contents& contents = *FindContents(target.document);
    const std::string chosen = target.object->Text(MasterPage);
    const bool isThere = contents.FindNamed(ObjectType::MasterPage, chosen);
    const char* usual = IsLeft(contents.file, *target.object) ? leftName : rightName;
    return Value::String(isThere ? chosen : usual);
}
int32_t SetMaster(const Target& target, const Value& value) {
    // An empty or null name takes the choice back, and the page follows its side again.
    const std::string_view name = value.Record().text ? value.Record().text : "";
    if (!name.empty() && !FindContents(target.document)->FindNamed(ObjectType::MasterPage, name))
        return HostErrors::NameNotFound;
    target.object->Set(MasterPage, value);
    return 0;
}
// Its pages go along. The usual ones are known by their names.
int32_t RenameMaster(const Target& target, const Value& value) {
    const Contents& contents = *FindContents(target.document);
    const Value before = Value::String(target.object->Text(Name));
    const bool isUsual = IsUsual(*target.object);
    // Rename goes first so that its own errors win. A usual master page may be given the name it
    // has, but a real change is undone and refused, because GetMaster falls back to Left and Right
    // by name.
    if (int32_t error = Rename(target, value)) return error;
    if (isUsual && target.object->Text(Name) != before.Record().text) {
        target.object->Set(Name, before);
        return HostErrors::ReadOnly;
    }
    for (Object* page = contents.First(ObjectType::BodyPage); page; page = contents.Next(page->id))
        if (!before.IsEmpty() && page->Text(MasterPage) == before.Record().text)
            page->Set(MasterPage, value);
    return 0;
}

Value GetIsRecto(const Target& target) {
    return Value::Integer(!IsLeft(*SessionObjects().Find(target.document), *target.object));
}

// The number that is printed on the page.
Value GetNumberText(const Target& target) {
    // PageNum counts from 0: with FirstPageNum 5, the page with PageNum 2 prints 7.
    int32_t first = SessionObjects().Find(target.document)->Int(FirstPageNum);
    return Value::String(std::to_string(first + target.object->Int(PageNum)));
}

}  // namespace

// Runs while the page is still in its chain, as Next and Previous are asked from its id. The frame
// is doomed with the page. The pages after it move up by one: of 0, 1, 2, 3 without 1, the old 2
// and 3 become 1 and 2.
void Page::Detach(HostId document, std::vector<HostId>& doomed) {
    const Contents& contents = *FindContents(document);
    doomed.push_back(Id(PageFrame));
    Object* next = contents.Next(id);
    NumberPages(contents, next, Int(PageNum));
    Object& holder = *SessionObjects().Find(document);
    if (holder.Id(CurrentPage) != id) return;
    // The current page passes to the one after it, else to the one before. With neither, 0 is
    // stored and GetCurrentPage answers with the first body page.
    Object* neighbour = next ? next : contents.Previous(id);
    holder.Set(CurrentPage, Value::Id(neighbour ? neighbour->id : 0));
}

Object& AddPage(HostId document, HostObjectType type, Object* previous) {
    Contents& contents = *FindContents(document);
    Object& holder = *SessionObjects().Find(document);
    Object& page = contents.Add(std::make_unique<Page>(contents.NextId(type)), previous);
    if (!previous) contents.MoveAfter(page, nullptr);
    // The frame must be made and named before SetSize, which writes to it. Numbering starts at the
    // new page: after number 2 it gets 3, and the old 3 becomes 4.
    Object& frame = AddPageFrame(contents, page.id);
    page.Set(PageFrame, Value::Id(frame.id));
    SetSize(contents, page, holder.Int(PageWidth), holder.Int(PageHeight));
    NumberPages(contents, &page, previous ? previous->Int(PageNum) + 1 : 0);
    return page;
}

HostId NewBodyPage(HostId document, HostId previousId) {
    Object* previous = previousId ? FindObject(document, previousId) : nullptr;
    if (!FindContents(document) || (previousId && !previous)) return 0;
    if (previous && previous->Type() != ObjectType::BodyPage)
        return Fail(HostErrors::NotBodyPage), 0;
    Object& page = AddPage(document, ObjectType::BodyPage, previous);
    ContinueMainFlow(*FindContents(document), page);
    HostId id = page.id;  // a script may delete it at once
    MarkModified(document);
    TellClient(Notification::NoteBodyPageAdded, document, {}, static_cast<int32_t>(id));
    return id;
}

int32_t WhyPageStays(const Contents& contents, const Object& object) {
    if (object.Id(PageFramePage)) return HostErrors::PageFrame;
    switch (object.Type()) {
        case ObjectType::BodyPage:
            // First and last are the same when one body page is left, and a document keeps at
            // least one.
            return contents.First(object.Type()) == contents.Last(object.Type())
                       ? HostErrors::BadPageDelete
                       : 0;
        case ObjectType::MasterPage:
            return IsUsual(object) ? HostErrors::BadPageDelete : 0;
        case ObjectType::HiddenPage:
            return HostErrors::HiddenPage;
        default:
            return 0;
    }
}

void AddPageRules(PropertyRules& rules) {
    constexpr HostObjectType doc = ObjectType::Doc;
    rules.Derive(doc, FirstBodyPageInDoc, GetFirst<ObjectType::BodyPage>);
    rules.Derive(doc, LastBodyPageInDoc, GetLast<ObjectType::BodyPage>);
    rules.Derive(doc, FirstMasterPageInDoc, GetFirst<ObjectType::MasterPage>);
    rules.Derive(doc, LastMasterPageInDoc, GetLast<ObjectType::MasterPage>);
    rules.Derive(doc, FirstRefPageInDoc, GetFirst<ObjectType::RefPage>);
    rules.Derive(doc, LastRefPageInDoc, GetLast<ObjectType::RefPage>);
    rules.Derive(doc, HiddenPage, GetFirst<ObjectType::HiddenPage>);
    rules.Derive(doc, LeftMasterPage, GetLeftMaster);
    rules.Derive(doc, RightMasterPage, GetRightMaster);
    rules.Derive(doc, CurrentPage, GetCurrentPage, SetCurrentPage);
    rules.KeepsFile(doc, CurrentPage);
    for (HostObjectType type : pageTypes) {
        rules.Derive(type, PageNext, GetNextInFile);
        rules.Derive(type, PagePrev, GetPrevious);
        // Reading needs no function here, as SetSize stores both lengths; only writing must go
        // through it.
        rules.Derive(type, PageWidth, nullptr, SetPageWidth);
        rules.Derive(type, PageHeight, nullptr, SetPageHeight);
        rules.Protect(type, PageFrame);
        rules.Protect(type, PageNum);
    }
    rules.Derive(ObjectType::BodyPage, MasterPage, GetMaster, SetMaster);
    rules.Derive(ObjectType::MasterPage, Name, nullptr, RenameMaster);
    rules.Derive(ObjectType::BodyPage, PageIsRecto, GetIsRecto);
    rules.Derive(ObjectType::BodyPage, PageNumString, GetNumberText);
}

void ServePages(HostCallTable& calls) {
    calls.ApplyPageLayout = ApplyPageLayout;
}

}  // namespace framemaker
