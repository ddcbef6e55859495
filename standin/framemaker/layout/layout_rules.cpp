/*
 * Enters the property rules and the host calls of the layout parts through two functions; extents
 * and cells bring only rules, insets only calls.
 */
#include "standin/framemaker/layout/layout.h"

namespace framemaker {

void AddLayoutRules(PropertyRules& rules) {
    AddGraphicRules(rules);
    AddExtentRules(rules);
    AddPageRules(rules);
    AddTableRules(rules);
    AddCellRules(rules);
    AddStraddleRules(rules);
    AddCellSelectionRules(rules);
}

void ServeLayout(HostCallTable& calls) {
    ServeGraphics(calls);
    ServeInsets(calls);
    ServePages(calls);
    ServeTables(calls);
    ServeStraddles(calls);
    ServeCellSelection(calls);
}

}  // namespace framemaker
