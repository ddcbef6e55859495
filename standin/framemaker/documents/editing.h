// Changes of the text below the calls of clients: nothing is checked, nobody is notified. Anchors,
// the selection and all that stands in the text follow.
#pragma once

#include <vector>

#include "standin/framemaker/documents/text.h"

namespace framemaker {

// The place after them. Objects whose items stand in the runs are anchored here from now on.
Place InsertRuns(Contents& contents, Place place, std::vector<Run> runs);

// Moves the text of a paragraph after the offset, or all for -1, to another place.
void MoveText(Contents& contents, Paragraph& from, int32_t offset, Place to);
// What follows the offset goes into the new paragraph.
Paragraph& SplitParagraph(Contents& contents, Paragraph& paragraph, int32_t offset);

// Takes the text between two places out, joining their paragraphs. What is gone with it is added to
// the doomed; objects that reach out of the text keep both of their ends.
void CutText(Contents& contents, Place begin, Place end, std::vector<HostId>& doomed);

// An object that spans text no longer stands in it; the text stays.
void ReleaseText(Contents& contents, Anchored& object);

// Parts of these: objects lose their anchors in text that is already taken out. The second answers
// the ends of those that reach out of it.
void ReleaseAnchor(Contents& contents, HostId object, std::vector<HostId>& doomed);
std::vector<Run> ReleaseAnchors(Contents& contents, std::vector<Run> runs,
                                std::vector<HostId>& doomed);
void Unlink(Paragraph& paragraph);

// After `previous`, or first. What is anchored in it isn't in the container's index yet.
void Link(Paragraph& paragraph, TextObject& container, Paragraph* previous);
// All text of one container goes to the end of another one; an empty paragraph stays.
void MoveParagraphs(Contents& contents, TextObject& from, TextObject& to);

}  // namespace framemaker
