// The structure of a text: elements, which span it between a begin and an end item and stand in a
// tree. Each text object has one tree; the uppermost element spans all of its text. A book has one,
// too, without text.
#pragma once

#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/objects/tree.h"

namespace framemaker {

struct Element : Anchored {
    using Anchored::Anchored;
    void Detach(HostId document, std::vector<HostId>& doomed) override;

    TextObject* root = nullptr;  // whose tree it stands in; null for a book's
};

Tree ElementsOf(Contents& contents, Object& root);
// Null when there is no such element; no error is set.
Element* FindElement(const Contents& contents, HostId element);

// The value of the attribute that tells it from all others; "" without one.
std::string IdValueOf(const Contents& contents, const Object& element);

// A place among elements is {parent, next child, characters from the child before it or from the
// begin of the parent}. To each place in the text that elements are in belongs exactly one.
HostElementLocation ToElementLocation(const Contents& contents, Place place);
// `holder` is null, with the error word set, when there is no such place.
Place ToPlace(const Contents& contents, const HostElementLocation& location);

// A new paragraph, as AddParagraph makes it, in the elements that go on beyond its neighbour.
Paragraph& AddParagraphInElements(Contents& contents, TextObject& container, Paragraph* previous);
// What is added to a paragraph goes into the elements that begin and end with the paragraph, but
// for those that are stretches of its text or stand for an object.
Place InsideElements(const Contents& contents, Place place);
// Whether nothing but markers and the begins or ends of elements stand on that side.
bool IsFirstInParagraph(Place place);
bool IsLastInParagraph(Place place);

// The text of an element without its begin and end.
Place ContentBegin(const Element& element);
Place ContentEnd(const Element& element);

// An element that came with a text, from the clipboard or from a file, finds its place in the tree.
// They come in the order of the text.
void JoinTree(Contents& contents, Element& element);

// Containers are paragraphs of their own unless a rule of their definition makes them stretches of
// text.
bool IsParagraphElement(const Contents& contents, const Object& definition);

// A paragraph for such an element, with nothing in it but the elements around that place.
Place PlaceForParagraph(Contents& contents, Place place);
// An empty one, in a paragraph of its own or in the text there. The first one in a text is the
// uppermost one, and spans all of it.
Element& InsertElement(Contents& contents, const Object& definition, Place place, bool isParagraph);

// Takes the element away. Its children and its text stay in its place.
void Dissolve(Contents& contents, Element& element);

// With its begin and end at these places, around the children that they enclose.
Element& AddElement(Contents& contents, HostId definition, Place begin, Place end);

}  // namespace framemaker
