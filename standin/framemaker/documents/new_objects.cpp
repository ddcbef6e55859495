// New objects in a series or in the text.
#include "host/symbols/numbers.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/books/generated_lists.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// After another paragraph, or first in a flow or another text object.
HostId NewParagraph(HostId document, HostId previousId) {
    Contents& contents = *FindContents(document);
    // Despite its name this may be the id of a paragraph, a flow or another text object; 0 stands
    // for the main flow. A paragraph leads to the text that contains it, and another id has to be
    // a text object itself.
    HostId flow = previousId ? previousId : contents.file.Id(MainFlowInDoc);
    if (!FindObject(document, flow)) return 0;
    Paragraph* previous = FindParagraph(contents, flow);
    TextObject* container = previous ? previous->container : FindTextObject(contents, flow);
    if (!container) return Fail(HostErrors::NotPgfOrFlow), 0;
    // The place where the new paragraph will begin: the end of the previous one, or the very start
    // of the text. It serves to ask whether the text there is locked.
    const Place place =
        previous ? Place{previous, previous->runs.Length()} : Place{container->first, 0};
    if (CheckLock(contents, place, place)) return 0;
    HostId made = AddParagraphInElements(contents, *container, previous).id;
    MarkModified(document);
    return made;
}

HostId NewSeriesObject(HostId document, HostObjectType type, HostId previous) {
    // Tested once for all types, because NewParagraph uses the contents without a test of its own.
    if (!FindContents(document)) return 0;
    switch (type) {
        case ObjectType::BookComponent:
            return NewComponent(document, previous);
        case ObjectType::BodyPage:
            return NewBodyPage(document, previous);
        case ObjectType::Pgf:
            return NewParagraph(document, previous);
        default:
            return Fail(HostErrors::BadNew), 0;
    }
}

// ---- In the text ----

Anchored& MakeAnchored(Contents& contents, HostObjectType type) {
    // The type must be one whose class is an Anchored, as the cast does not check it. Each caller
    // settles the type first. The object is in the contents after this but has no place in the
    // text until Anchor is called.
    return static_cast<Anchored&>(contents.Add(MakeObject(contents.NextId(type))));
}

HostId NewAnchoredObject(HostId document, HostObjectType type, HostTextLocation location) {
    Contents* contents = FindContents(document);
    // The place and the type are both settled before anything is made, so a refused call leaves no
    // object without an anchor.
    if (!contents || !CanAnchor(*contents, type, location)) return 0;
    if (type != ObjectType::AFrame && type != ObjectType::Marker && type != ObjectType::Fn &&
        type != ObjectType::TiApiClient)
        return Fail(HostErrors::BadNew), 0;
    Anchored& made = MakeAnchored(*contents, type);
    // A footnote is a text object, and other code uses the first and last paragraph of a text
    // without a test. It therefore gets its paragraph before it is anchored.
    if (type == ObjectType::Fn) AddParagraph(*contents, static_cast<TextObject&>(made), nullptr);
    // A new marker takes the first marker type of the document, since the caller names none.
    if (type == ObjectType::Marker)
        made.Set(MarkerTypeId, IdOrNone(contents->First(ObjectType::MarkerType)));
    Anchor(*contents, made, location);
    MarkModified(document);
    return made.id;
}

// Makes a variable or a cross-reference in the format of the given name. A null name is looked up
// as an empty one, and a name that is not found gives NameNotFound before anything is made.
HostId NewFormattedObject(HostId document, HostObjectType type, const char* formatName,
                          HostTextLocation location) {
    Contents* contents = FindContents(document);
    if (!contents || !CanAnchor(*contents, type, location)) return 0;
    bool isVariable = type == ObjectType::Var;
    if (!isVariable && type != ObjectType::XRef) return Fail(HostErrors::BadNew), 0;
    const Object* format = contents->FindNamed(
        isVariable ? ObjectType::VarFmt : ObjectType::XRefFmt, formatName ? formatName : "");
    if (!format) return Fail(HostErrors::NameNotFound), 0;
    Anchored& made = MakeAnchored(*contents, type);
    made.Set(isVariable ? VarFmt : XRefFmt, Value::Id(format->id));
    Anchor(*contents, made, location);
    // The field is refreshed last, when it has both its format and its place in the text.
    RefreshField(*contents, made);
    MarkModified(document);
    return made.id;
}

HostId NewInlineComponent(HostId document, int32_t componentType,
                          const HostStringList& paragraphFormats, bool hyperlinks,
                          HostTextLocation location) {
    constexpr HostObjectType type = ObjectType::InlineComponent;
    Contents* contents = FindContents(document);
    if (!contents || !CanAnchor(*contents, type, location)) return 0;
    Anchored& made = MakeAnchored(*contents, type);
    HostTypedValue tags{.type = DataType::Strings};
    tags.strings = paragraphFormats;
    // The tags, links and type are set before the refresh below, which is to find the component
    // complete.
    made.Set(ExtractTags, Value::Of(tags));
    made.Set(InsertLinks, Value::Integer(hyperlinks));
    made.Set(InlineComponentType, Value::Integer(componentType));
    Anchor(*contents, made, location);
    // Kept before the refresh, so that the answer does not depend on `made` after other objects
    // may have changed.
    const HostId id = made.id;
    RefreshInlineComponents(*contents);
    MarkModified(document);
    return id;
}

}  // namespace

void ServeNewObjects(HostCallTable& calls) {
    // NewObjectAt in new_elements.cpp makes the objects of elements through the two calls for
    // anchored objects. A change to what they refuse also affects new elements.
    calls.NewSeriesObject = NewSeriesObject;
    calls.NewAnchoredObject = NewAnchoredObject;
    calls.NewAnchoredFormattedObject = NewFormattedObject;
    calls.NewInlineComponent = NewInlineComponent;
}

}  // namespace framemaker
