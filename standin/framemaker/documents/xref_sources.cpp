#include "standin/framemaker/documents/xref_sources.h"

#include "standin/framemaker/documents/elements.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Calls `visit` with each text and its paragraph until that answers true.
template <class Visit>
void ForEachSource(const Contents& source, bool areElements, Visit visit) {
    const HostObjectType type = areElements ? ObjectType::Element : ObjectType::Marker;
    for (Object* one = source.First(type); one; one = source.Next(one->id)) {
        const Paragraph* paragraph =
            FindParagraph(source, LocationOf(static_cast<Anchored&>(*one)).object);
        if (paragraph &&
            visit(areElements ? IdValueOf(source, *one) : one->Text(MarkerText), paragraph))
            return;
    }
}

}  // namespace

const Paragraph* FindXRefSource(const Contents& source, const Object& xref) {
    const std::string wanted = xref.Text(XRefSrcText);
    const Paragraph* found = nullptr;
    if (wanted.empty()) return nullptr;
    ForEachSource(source, xref.Int(XRefSrcIsElem),
                  [&](const std::string& text, const Paragraph* paragraph) {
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
