// What cross-references lead to: markers by their text, and elements by the attribute that tells
// them from all others.
#pragma once

#include <string>
#include <unordered_map>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// A marker that may be known by its former text.
void ChangeMarkerText(Contents& contents, Object& marker, const Value& text);

// The paragraph that a cross-reference leads to in this document; null for none.
const Paragraph* FindXRefSource(const Contents& source, const Object& xref);

// The same for many cross-references: all is looked up once.
class XRefSources {
  public:
    explicit XRefSources(const Contents& source);
    const Paragraph* Find(const Object& xref) const;

  private:
    using Paragraphs = std::unordered_map<std::string, const Paragraph*>;
    Paragraphs byMarker_;
    Paragraphs byElement_;
};

}  // namespace framemaker
