// Demoting, promoting, splitting, merging, wrapping and unwrapping the selected elements. Their
// ends move through the text and their places in the tree follow. In a book there is only the tree.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/selected_elements.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace TextItemType;

// Each operation changes both the items in the text and the links of the tree, then sets the
// selection anew. It answers false only before its first change, so a refusal leaves the document
// as it was. In a book the places have no holder, and the steps in the text fall away.
class Operation {
  public:
    Operation(Contents& contents, bool asText)
        : contents_(contents),
          selected_(FindSelectedElements(contents, asText)),
          tree_(ElementsOf(contents, RootOf(contents, selected_))) {}

    // Without text there is nothing to ask about, and the answer is 0. The qualified name is
    // needed because this method hides the function.
    int32_t CheckLock() const {
        const Place begin = selected_.begin;
        return begin.holder ? framemaker::CheckLock(contents_, begin, selected_.end) : 0;
    }
    bool Demote();
    bool Promote();
    bool Split();
    bool MergeIntoFirst();
    bool MergeIntoLast();
    bool Wrap(HostId definition);
    bool Unwrap();

  private:
    // Static, because the constructor calls it while tree_ doesn't exist yet.
    static Object& RootOf(Contents& contents, const SelectedElements& selected) {
        if (!selected.begin.holder || selected.begin.holder->Type() != ObjectType::Pgf)
            return contents.file;
        return *static_cast<Paragraph*>(selected.begin.holder)->container;
    }
    // The id must be that of an existing element, so the operations test for 0 before they come
    // here.
    Element& Get(HostId element) const { return *FindElement(contents_, element); }
    HostId Parent(HostId element) const { return Get(element).Id(ParentElement); }
    HostId Previous(HostId element) const { return Get(element).Id(PrevSiblingElement); }

    // The selection hears of the removal by the offsets that hold before the cut. An item takes
    // one character.
    Run CutItem(Place place) {
        contents_.selection.Removed(place.holder->id, place.offset, place.offset + 1);
        return std::move(place.holder->runs.Cut(place.offset, place.offset + 1).front());
    }
    // The cut comes before the insertion, so a target further on in the same paragraph shifts: an
    // item moved from 3 to 7 is inserted at 6.
    void MoveItem(Place from, Place to) {
        if (!from.holder || !to.holder) return;
        if (from.holder == to.holder && to.offset > from.offset) --to.offset;
        InsertRuns(contents_, to, {CutItem(from)});
    }
    // Where the end item stands. What is inserted there becomes the last content of the element.
    static Place EndItem(const Element& element) {
        return element.end ? ContentEnd(element) : Place{};
    }
    static Place BeginItem(const Element& element) {
        return element.begin ? Place{element.begin, LocationOf(element).offset} : Place{};
    }
    static Place After(const Element& element) {
        return element.end ? Place{element.end, RangeOf(element).end.offset} : Place{};
    }

    // A previous of 0 makes the element the first child.
    void MoveInTree(HostId parent, HostId previous, HostId element) {
        tree_.Remove(element);
        tree_.Insert(parent, previous, element);
    }
    // The element, and those that follow it there, go to the end of another one's children.
    void MoveRest(HostId first, HostId parent) {
        // The next one is read before the move, since the move changes that link.
        for (HostId next; first; first = next) {
            next = tree_.Next(first);
            MoveInTree(parent, tree_.Last(parent), first);
        }
    }

    // The order of these three matters: members are initialized as declared, and tree_ is built
    // from selected_.
    Contents& contents_;
    SelectedElements selected_;
    Tree tree_;
};

// The elements become the last children of the sibling before them, whose end item moves behind
// them: <A></A><B></B> with B selected turns into <A><B></B></A>. Without such a sibling the
// operation is refused.
bool Operation::Demote() {
    if (selected_.elements.empty()) return false;
    HostId parent = Previous(selected_.elements.front());
    if (!parent) return false;
    MoveItem(EndItem(Get(parent)), After(Get(selected_.elements.back())));
    for (HostId element : selected_.elements) MoveInTree(parent, tree_.Last(parent), element);
    SelectElements(contents_, selected_.elements.front(), selected_.elements.back());
    return true;
}

// What followed the elements belongs to the last of them afterwards.
bool Operation::Promote() {
    // The parent needs a parent itself, or the elements would end up beside the uppermost one.
    HostId parent = selected_.parent;
    if (selected_.elements.empty() || !parent || !Parent(parent)) return false;
    HostId last = selected_.elements.back();
    // With S selected in <P>a<S>b</S>c</P>, the first move gives <P>a<S>bc</S></P> and the second
    // <P>a</P><S>bc</S>. In the other order, the end of P would no longer mark where S has to end.
    MoveItem(EndItem(Get(last)), EndItem(Get(parent)));
    MoveItem(EndItem(Get(parent)), BeginItem(Get(selected_.elements.front())));
    // This must happen while the last element is still among its old siblings, as its next link
    // leads to those that follow.
    MoveRest(tree_.Next(last), last);
    HostId previous = parent;
    for (HostId element : selected_.elements) {
        MoveInTree(Parent(parent), previous, element);
        previous = element;
    }
    SelectElements(contents_, selected_.elements.front(), last);
    return true;
}

// At the begin of the selection; the second part is a new element like the first.
bool Operation::Split() {
    // The uppermost element can't be split, because the text would then have two of them.
    HostId parent = selected_.parent;
    if (!parent || !Parent(parent)) return false;
    Element& first = Get(parent);
    auto& second = contents_.Make<Element>(ObjectType::Element);
    // The copy brings the child links along. They are emptied, since the children stay with the
    // first part until MoveRest.
    second.properties = first.properties;
    second.Set(FirstChildElement, Value::Id(0));
    second.Set(LastChildElement, Value::Id(0));
    second.root = first.root;
    HostId child = selected_.elements.empty() ? 0 : selected_.elements.front();
    if (Place place = selected_.begin; place.holder) {
        // The first child behind the place is looked up before the items move, as the answer
        // depends on them.
        child = ToElementLocation(contents_, place).child;
        PropertyBag look = LookOfNewText(contents_, place);
        // An element that filled its paragraphs goes on doing so: its second part gets a paragraph
        // of its own.
        bool wasParagraph = IsFirstInParagraph(BeginItem(first)) && IsLastInParagraph(After(first));
        // From <F>ab|cd</F> this makes <F>ab|cd</S></F>, and the move then <F>ab</F>cd</S>. The
        // place stays valid, as both changes lie behind it; one step on, it is past the end of F,
        // where the begin of S goes.
        InsertRuns(contents_, EndItem(first), {Run::Item(ElementEnd, second.id, look)});
        MoveItem(EndItem(first), place);
        ++place.offset;
        if (wasParagraph)
            place = {
                &SplitParagraph(contents_, static_cast<Paragraph&>(*place.holder), place.offset),
                0};
        InsertRuns(contents_, place, {Run::Item(ElementBegin, second.id, look)});
    }
    tree_.Insert(Parent(parent), parent, second.id);
    MoveRest(child, second.id);
    SelectElements(contents_, second.id, second.id);
    return true;
}

// With the first one taken off the list, Demote finds it as the previous sibling and puts the
// others into it. Dissolving them leaves their content there: <A>1</A><B>2</B> becomes
// <A>1<B>2</B></A>, then <A>12</A>.
bool Operation::MergeIntoFirst() {
    if (selected_.elements.size() < 2) return false;
    HostId first = selected_.elements.front();
    selected_.elements.erase(selected_.elements.begin());
    Demote();
    for (HostId element : selected_.elements) Dissolve(contents_, Get(element));
    SelectElements(contents_, first, first);
    return true;
}

// The mirror image, but the begin item of the last element moves to the front. The others become
// its first children, in their old order, before they are dissolved.
bool Operation::MergeIntoLast() {
    if (selected_.elements.size() < 2) return false;
    HostId last = selected_.elements.back();
    selected_.elements.pop_back();
    MoveItem(BeginItem(Get(last)), BeginItem(Get(selected_.elements.front())));
    HostId previous = 0;
    for (HostId element : selected_.elements) {
        MoveInTree(last, previous, element);
        previous = element;
    }
    for (HostId element : selected_.elements) Dissolve(contents_, Get(element));
    SelectElements(contents_, last, last);
    return true;
}

// In text AddElement does the work for both items and tree, and an empty selection is refused.
// Elsewhere the new element takes the place of the selected ones in the tree and then receives
// them.
bool Operation::Wrap(HostId definition) {
    if (selected_.begin.holder) {
        bool isEmpty = selected_.begin.holder == selected_.end.holder &&
                       selected_.begin.offset == selected_.end.offset;
        if (isEmpty || selected_.begin.holder->Type() != ObjectType::Pgf) return false;
        const Element& made = AddElement(contents_, definition, selected_.begin, selected_.end);
        SelectElements(contents_, made.id, made.id);
        return true;
    }
    if (selected_.elements.empty()) return false;
    Element& made = contents_.Make<Element>(ObjectType::Element);
    made.Set(ElementDef, Value::Id(definition));
    // The element goes in before its children move, while their previous sibling still tells the
    // place.
    tree_.Insert(selected_.parent, Previous(selected_.elements.front()), made.id);
    for (HostId element : selected_.elements) MoveInTree(made.id, tree_.Last(made.id), element);
    SelectElements(contents_, made.id, made.id);
    return true;
}

// A text has one uppermost element, or none.
bool Operation::Unwrap() {
    if (selected_.elements.empty()) return false;
    HostId firstChild = tree_.First(selected_.elements.front());
    // Taking away the uppermost element lifts its children to the top, so it may have one child at
    // most.
    if (!selected_.parent && firstChild && tree_.Next(firstChild)) return false;
    for (HostId element : selected_.elements) Dissolve(contents_, Get(element));
    // The selected elements are gone, so the selection mustn't name them any longer.
    contents_.selection.elements = {};
    return true;
}

// ---- Calls ----

template <class Do>
int32_t Change(HostId document, bool asText, Do operate) {
    // The lock is asked before anything changes, and only a successful operation marks the
    // document as modified.
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    Operation operation(*contents, asText);
    if (int32_t error = operation.CheckLock()) return error;
    if (!operate(operation)) return Fail(HostErrors::BadSelectionForOperation);
    MarkModified(document);
    return 0;
}

template <bool (Operation::*operate)()>
int32_t Operate(HostId document) {
    // Split needs the place where the selection begins and not just whole elements, so it asks for
    // the selection as text, like Wrap.
    return Change(document, operate == &Operation::Split,
                  [](Operation& operation) { return (operation.*operate)(); });
}

int32_t WrapElement(HostId document, HostId definition) {
    // A wrong definition fails before a client is asked. The selection is read after the answer,
    // in Change.
    Object* found = FindObject(document, definition);
    if (!found) return TheSession().error;
    if (found->Type() != ObjectType::ElementDef) return Fail(HostErrors::BadElementDefId);
    switch (AskClient(Notification::NotePreWrapElement, document)) {
        case Verdict::Cancelled:
            return TheSession().error;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            break;
    }
    int32_t error =
        Change(document, true, [&](Operation& operation) { return operation.Wrap(definition); });
    if (error) return error;
    // Wrap has selected the new element, so its id is found in the selection.
    HostId made = FindContents(document)->selection.elements.begin.child;
    TellClient(Notification::NotePostWrapElement, document, {}, static_cast<int32_t>(made));
    return 0;
}

}  // namespace

// The children move up one by one behind the element and keep their order: A, E(B, C), D becomes
// A, E, B, C, D before E is deleted. They have to leave first, because the deletion of an element
// without text takes its children along.
void Dissolve(Contents& contents, Element& element) {
    Tree tree = ElementsOf(contents, element.root ? *element.root : contents.file);
    HostId previous = element.id;
    for (HostId next, child = tree.First(element.id); child; child = next) {
        next = tree.Next(child);
        tree.Remove(child);
        tree.Insert(element.Id(ParentElement), previous, child);
        previous = child;
    }
    // Once released, the element has no text that its deletion could take out.
    if (element.begin) ReleaseText(contents, element);
    DeleteFrom(contents.file.id, element.id);
}

// WrapElement stands apart from the template because it takes a definition and notifies clients.
void ServeElementOperations(HostCallTable& calls) {
    calls.DemoteElement = Operate<&Operation::Demote>;
    calls.PromoteElement = Operate<&Operation::Promote>;
    calls.SplitElement = Operate<&Operation::Split>;
    calls.MergeIntoFirst = Operate<&Operation::MergeIntoFirst>;
    calls.MergeIntoLast = Operate<&Operation::MergeIntoLast>;
    calls.WrapElement = WrapElement;
    calls.UnwrapElement = Operate<&Operation::Unwrap>;
}

}  // namespace framemaker
