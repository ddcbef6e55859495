// Body, master, reference and hidden pages. All that stands on a page is in its page frame, which
// has the size of the page.
#pragma once

#include "host/symbols/numbers.h"
#include "standin/framemaker/objects/contents.h"

namespace framemaker {

constexpr bool IsPage(HostObjectType type) {
    return type >= ObjectType::BodyPage && type <= ObjectType::HiddenPage;
}

struct Page : Object {
    using Object::Object;
    void Detach(HostId document, std::vector<HostId>& doomed) override;
};

// After another page of its type, or first. Its size is the document's PageWidth and PageHeight;
// its frame is empty.
Object& AddPage(HostId document, HostObjectType type, Object* previous);

// What a client does: a body page after another one, or first. It continues the main flow. The
// client hears of it.
HostId NewBodyPage(HostId document, HostId previous);

// 0, or why a client may not delete this page or page frame.
int32_t WhyPageStays(const Contents& contents, const Object& object);

}  // namespace framemaker
