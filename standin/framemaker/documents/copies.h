// Copies of objects with all that belongs to them, from one document into another: a table with its
// cells, an anchored frame with its drawing, a text with what is anchored in it.
//
// References among the copies lead to the copies. References to a colour, a format or another
// object of a catalogue lead to the one of that name, which is copied as well if the other document
// lacks it. All others are gone.
#pragma once

#include <unordered_map>
#include <vector>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

class Copier {
  public:
    Copier(const Contents& from, Contents& to) : from_(from), to_(to) {}

    // Objects whose items stand in the runs must do so with both of their ends. Their copies are
    // anchored when the runs are inserted.
    std::vector<Run> CopyRuns(std::vector<Run> runs);
    // Into a text object that holds nothing but an empty paragraph.
    void CopyText(const TextObject& from, TextObject& to);
    // It stands nowhere yet.
    Object& CopyObject(const Object& object);
    // All that a client could set on the other object, too.
    void CopyLook(const Object& from, Object& to);
    // The same for a row of a table, with its element.
    void CopyRowLook(const Object& from, Object& to);
    // For the columns of a table from a number on, with their widths.
    void CopyColumnLooks(const Object& from, int32_t first, int32_t count, Object& to,
                         int32_t firstThere);

  private:
    void Add(HostId object);
    void AddParts(const Object& object);
    void FillAdded();
    void Fill(const Object& object, Object& copy);
    std::vector<Run> Translate(std::vector<Run> runs);
    PropertyBag Translate(const PropertyBag& properties);
    Value Translate(HostProperty property, const Value& value);
    HostId Translate(HostId reference);

    const Contents& from_;
    Contents& to_;
    std::unordered_map<HostId, HostId> copies_;
    std::vector<HostId> added_;  // that are still empty
};

}  // namespace framemaker
