// Frames, groups and what is drawn in them: trees that end at the frame of a page or at an anchored
// frame. Later objects are drawn over earlier ones.
//
// The members of a group stand in the group's own chain. Their frame is still the one around the
// group, so that the way up to the page is the same for all objects.
#pragma once

#include "standin/framemaker/documents/text.h"

namespace framemaker {

struct Graphic : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

struct TextLine : TextHolder {
    using TextHolder::TextHolder;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

struct AnchoredFrame : Anchored {
    using Anchored::Anchored;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

Object& AddPageFrame(Contents& contents, HostId page);
// In front of all others in a frame or group. A text frame stands in no flow yet.
Object& AddGraphic(Contents& contents, HostObjectType type, Object& parent);

// The page that a frame or graphic stands on; 0 inside of an anchored frame.
HostId PageOfGraphic(const Contents& contents, const Object& graphic);
// What it belongs to: an anchored frame, a footnote or a table, or itself when it is anchored; null
// for all that stands on a page.
const Anchored* AnchorAround(const Contents& contents, const Object& object);
// The page with a text, through all frames that are anchored in others.
HostId PageOfText(const Contents& contents, const TextHolder& text);

}  // namespace framemaker
