/*
 * Enters the property rules and host calls of graphics and pages, no others.
 */
#include "standin/framemaker/layout/layout.h"

namespace framemaker {

void AddLayoutRules(PropertyRules& rules) {
    AddGraphicRules(rules);
    AddPageRules(rules);
}

void ServeLayout(HostCallTable& calls) {
    ServeGraphics(calls);
    ServePages(calls);
}

}  // namespace framemaker
