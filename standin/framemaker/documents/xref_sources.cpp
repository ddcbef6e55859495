#include "standin/framemaker/documents/xref_sources.h"

#include "standin/framemaker/documents/elements.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

const Paragraph* ParagraphOf(const Contents& source, const Object& object) {
    return FindParagraph(source, LocationOf(static_cast<const Anchored&>(object)).object);
}

// New markers come behind all others, in their chain and by their ids.
void AddNewMarkers(const Contents& source) {
    MarkersByText& known = source.markersByText;
    const Object* marker = source.Last(ObjectType::Marker);
    const HostId last = marker ? marker->id : known.last;
    for (; marker && marker->id > known.last; marker = source.Previous(marker->id))
        known.entries.emplace(marker->Text(MarkerText), marker->id);
    known.last = last;
}

// The first marker with that text.
const Paragraph* FindMarked(const Contents& source, const std::string& text) {
    AddNewMarkers(source);
    auto& entries = source.markersByText.entries;
    for (auto entry = entries.lower_bound({text, 0});
         entry != entries.end() && entry->first == text;) {
        const Object* marker = source.Find(entry->second);
        if (!marker || marker->Text(MarkerText) != text) {
            entry = entries.erase(entry);
            continue;
        }
        if (const Paragraph* paragraph = ParagraphOf(source, *marker)) return paragraph;
        ++entry;
    }
    return nullptr;
}

// Calls `visit` with each text and its paragraph until that answers true.
template <class Visit>
void ForEachSource(const Contents& source, bool areElements, Visit visit) {
    const HostObjectType type = areElements ? ObjectType::Element : ObjectType::Marker;
    for (Object* one = source.First(type); one; one = source.Next(one->id)) {
        const Paragraph* paragraph = ParagraphOf(source, *one);
        if (paragraph &&
            visit(areElements ? IdValueOf(source, *one) : one->Text(MarkerText), paragraph))
            return;
    }
}

}  // namespace

void ChangeMarkerText(Contents& contents, Object& marker, const Value& text) {
    MarkersByText& known = contents.markersByText;
    const bool isKnown = marker.id <= known.last;
    if (isKnown) known.entries.erase({marker.Text(MarkerText), marker.id});
    marker.Set(MarkerText, text);
    if (isKnown) known.entries.emplace(marker.Text(MarkerText), marker.id);
}

const Paragraph* FindXRefSource(const Contents& source, const Object& xref) {
    const std::string wanted = xref.Text(XRefSrcText);
    if (wanted.empty()) return nullptr;
    if (!xref.Int(XRefSrcIsElem)) return FindMarked(source, wanted);
    const Paragraph* found = nullptr;
    ForEachSource(source, true, [&](const std::string& text, const Paragraph* paragraph) {
        if (text == wanted) found = paragraph;
        return found != nullptr;
    });
    return found;
}

XRefSources::XRefSources(const Contents& source) {
    for (auto [paragraphs, areElements] : {std::pair{&byMarker_, false}, {&byElement_, true}})
        ForEachSource(source, areElements, [&](std::string text, const Paragraph* paragraph) {
            if (!text.empty()) paragraphs->try_emplace(std::move(text), paragraph);
            return false;
        });
}

const Paragraph* XRefSources::Find(const Object& xref) const {
    const Paragraphs& paragraphs = xref.Int(XRefSrcIsElem) ? byElement_ : byMarker_;
    auto found = paragraphs.find(xref.Text(XRefSrcText));
    return found != paragraphs.end() ? found->second : nullptr;
}

}  // namespace framemaker
