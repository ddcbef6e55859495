// New objects in a series or in the text.
#include "host/symbols/numbers.h"
#include "standin/framemaker/books/books.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// After another paragraph, or first in a flow or another text object.
HostId NewParagraph(HostId document, HostId previousId) {
    Contents* contents = FindContents(document);
    if (!contents) return 0;
    HostId flow = previousId ? previousId : contents->file.Id(PropertyCode::MainFlowInDoc);
    Paragraph* previous = FindParagraph(*contents, flow);
    TextObject* container = previous ? previous->container : FindTextObject(*contents, flow);
    if (!container) return Fail(HostErrors::NotPgfOrFlow), 0;
    HostId made = AddParagraph(*contents, *container, previous).id;
    MarkModified(document);
    return made;
}

HostId NewSeriesObject(HostId document, HostObjectType type, HostId previous) {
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

}  // namespace

void ServeNewObjects(HostCallTable& calls) {
    calls.NewSeriesObject = NewSeriesObject;
}

}  // namespace framemaker
