#include "standin/framemaker/books/books.h"

#include "host/symbols/numbers.h"
#include "hostkit/record_copies.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/objects/tree.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

Tree Components(Object& book) {
    return {*book.contents,
            book,
            {.parent = BookComponentParent,
             .firstChild = FirstComponentInBookComponent,
             .next = NextComponentInBook,
             .previous = PrevComponentInBook,
             .firstInRoot = FirstComponentInBook}};
}

// Null, with the error word set, when the open book has no such component.
Object* FindComponent(HostId book, HostId id) {
    Object* component = FindBook(book) ? FindObject(book, id) : nullptr;
    if (!component || component->Type() == ObjectType::BookComponent) return component;
    Fail(HostErrors::NotBookComponent);
    return nullptr;
}

Object& MakeComponent(Object& book) {
    ObjectSpace& contents = *book.contents;
    auto made = std::make_unique<Component>(contents.NextId(ObjectType::BookComponent));
    made->Set(BookParent, Value::Id(book.id));
    // Chapters, pages and paragraphs go on from the file before.
    for (HostProperty method : {ChapNumComputeMethod, PageNumComputeMethod, PgfNumComputeMethod})
        made->Set(method, Value::Integer(HostConstant::NUMCONTINUE));
    for (HostProperty method : {VolNumComputeMethod, SecNumComputeMethod, SubsecNumComputeMethod})
        made->Set(method, Value::Integer(HostConstant::NUMSAME));
    for (HostProperty included : {GenerateInclude, ImportFmtInclude})
        made->Set(included, Value::Integer(1));
    return contents.Add(std::move(made));
}

HostId NewBook() {
    return OpenNew(ObjectType::Book, true).id;
}

// Books without structure have no elements: there a location names the components themselves.
HostId ComponentAt(const Object& book, HostId elementOrComponent) {
    const Object* found = book.contents->Find(elementOrComponent);
    if (!found) return 0;
    return found->Type() == ObjectType::BookComponent ? found->id
                                                      : found->Id(PropertyCode::BookComponent);
}

// Before the component of the location's child element, else last in that of its parent element,
// else at the end of the book.
HostId NewBookComponent(HostId bookId, const char* file, const HostElementLocation& location,
                        int32_t componentType) {
    Object* book = FindBook(bookId);
    if (!book) return 0;
    Tree components = Components(*book);
    HostId next = ComponentAt(*book, location.child);
    HostId parent = ComponentAt(*book, location.parent);
    if (next) parent = book->contents->Find(next)->Id(BookComponentParent);
    HostId previous =
        next ? book->contents->Find(next)->Id(PrevComponentInBook) : components.Last(parent);
    Object& component = MakeComponent(*book);
    component.Set(Name, Value::String(file ? file : ""));
    component.Set(ComponentType, Value::Integer(componentType));
    components.Insert(parent, previous, component.id);
    MarkModified(bookId);
    return component.id;
}

std::string FileOf(HostId book, const Object& component) {
    return FullName(component.Text(Name), SessionObjects().Find(book)->Text(Name));
}

HostId OpenComponent(HostId bookId, HostId component) {
    const Object* found = FindComponent(bookId, component);
    if (!found) return 0;
    const std::string file = FileOf(bookId, *found);
    OwnedRecord<HostPropValList> parameters(Services().GetOpenDefaults()), returned;
    return Services().Open(file.c_str(), parameters.record, &returned.record);
}

int32_t OpenAllComponents(HostId bookId, HostStringList* names, HostStringList* opened) {
    Object* book = FindBook(bookId);
    if (!book) return TheSession().error;
    std::vector<HostId> all;
    Tree components = Components(*book);
    for (HostId id = components.First(0); id; id = components.NextInOrder(id)) all.push_back(id);
    std::vector<std::string> allNames, openedNames;
    for (HostId id : all) {
        Object* component = FindObject(bookId, id);  // opening files can run scripts
        if (!component) continue;
        allNames.push_back(component->Text(Name));
        const bool wasOpen = FindOpenFile(FileOf(bookId, *component)) != 0;
        if (OpenComponent(bookId, id) && !wasOpen) openedNames.push_back(allNames.back());
    }
    *names = Value::Strings(allNames).Release().strings;
    *opened = Value::Strings(openedNames).Release().strings;
    return 0;
}

int32_t MoveComponent(HostId bookId, HostId component, int32_t count) {
    if (!FindComponent(bookId, component)) return TheSession().error;
    Object& book = *FindBook(bookId);
    ObjectSpace& contents = *book.contents;
    HostProperty step = count > 0 ? NextComponentInBook : PrevComponentInBook;
    HostId target = component;
    for (int64_t i = std::abs(int64_t{count}); i > 0; --i) {
        HostId next = contents.Find(target)->Id(step);
        if (!next) break;
        target = next;
    }
    if (target == component) return 0;
    HostId previous = count > 0 ? target : contents.Find(target)->Id(PrevComponentInBook);
    HostId parent = contents.Find(component)->Id(BookComponentParent);
    Tree components = Components(book);
    components.Remove(component);
    components.Insert(parent, previous, component);
    MarkModified(bookId);
    return 0;
}

Value GetNextInOrder(const Target& target) {
    Object& book = *SessionObjects().Find(target.document);
    return Value::Id(Components(book).NextInOrder(target.object->id));
}
Value GetPreviousInOrder(const Target& target) {
    Object& book = *SessionObjects().Find(target.document);
    return Value::Id(Components(book).PreviousInOrder(target.object->id));
}

}  // namespace

Object* FindBook(HostId id) {
    if (!FindContents(id)) return nullptr;
    if (HostTypeOf(id) == ObjectType::Book) return SessionObjects().Find(id);
    Fail(HostErrors::BadBookId);
    return nullptr;
}

std::vector<const Object*> ComponentsInOrder(const Object& book) {
    std::vector<const Object*> components;
    const Tree tree = Components(const_cast<Object&>(book));
    for (HostId id = tree.First(0); id; id = tree.NextInOrder(id))
        components.push_back(book.contents->Find(id));
    return components;
}

void Component::Detach(HostId book, std::vector<HostId>& doomed) {
    Tree components = Components(*SessionObjects().Find(book));
    for (HostId child = components.First(id); child; child = components.Next(child))
        doomed.push_back(child);
    components.Remove(id);
}

HostId NewComponent(HostId bookId, HostId previous) {
    Object* book = FindBook(bookId);
    Object* neighbour = book && previous ? FindComponent(bookId, previous) : nullptr;
    if (!book || (previous && !neighbour)) return 0;
    HostId made = MakeComponent(*book).id;
    Components(*book).Insert(neighbour ? neighbour->Id(BookComponentParent) : 0, previous, made);
    MarkModified(bookId);
    return made;
}

void AddBookRules(PropertyRules& rules) {
    constexpr HostObjectType component = ObjectType::BookComponent;
    rules.Derive(component, NextBookComponentInDFSOrder, GetNextInOrder);
    rules.Derive(component, PrevBookComponentInDFSOrder, GetPreviousInOrder);
    rules.Protect(component, BookComponentParent);
    rules.Protect(component, BookParent);
}

void ServeBooks(HostCallTable& calls) {
    calls.NewBook = NewBook;
    calls.NewBookComponent = NewBookComponent;
    calls.OpenComponent = OpenComponent;
    calls.OpenAllComponents = OpenAllComponents;
    calls.MoveComponent = MoveComponent;
    ServeBookUpdates(calls);
}

}  // namespace framemaker
