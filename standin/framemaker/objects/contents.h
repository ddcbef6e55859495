// What a document or book holds: its objects, and what is no object.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "standin/framemaker/books/conditions.h"
#include "standin/framemaker/documents/selection.h"
#include "standin/framemaker/objects/object.h"

namespace framemaker {

// What an XML file said beside its elements, in UTF-8 and as it stood there.
struct Markup {
    std::string subset;  // declarations
    std::string before;  // comments and instructions before and after the uppermost element
    std::string after;
    std::string entities;  // that other files declare, or nobody: " name name "
};

// Where the elements of entities stand, so that the references to them can be written again.
struct EntityUse {
    std::string name;
    HostId around = 0;  // the element that holds nothing else
    HostId first = 0;   // or the elements or markers in it; 0 where it begins or ends with a text
    HostId last = 0;
    std::string xml;  // as an export writes it
};
struct EntityUses {
    std::string file;            // that declares them
    std::vector<EntityUse> all;  // outer ones before those in them
};

// How the text file was written that a document came from, to be written so again.
struct TextForm {
    uint32_t encoding;  // hostkit/encodings.h
    bool hasMark = false;
    std::string lineEnd = "\r\n";
    bool endsLine = true;  // the last one, too
    bool isWhole = true;   // the host has all of its characters
    PropertyBag look;      // of its paragraphs
};

// Markers in the order of their texts (documents/xref_sources.h). Some may have gone.
struct MarkersByText {
    std::set<std::pair<std::string, HostId>> entries;
    HostId last = 0;  // later ones have no entry yet
};

struct Contents : ObjectSpace {
    explicit Contents(Object& file) : file(file) {}

    Object& file;  // the document or book
    Selection selection;
    Conditions conditions;
    Markup markup;
    EntityUses entityUses;
    std::optional<TextForm> textForm;
    std::string firstNumbers;  // of paragraphs that go on from another file of a book
    mutable MarkersByText markersByText;
    mutable uint64_t numberedAfter = 0;  // so many changes (documents/numbering.h)
};

}  // namespace framemaker
