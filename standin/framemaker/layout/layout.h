// The parts of the layout. Each enters its calls and the rules of its properties.
#pragma once

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

void AddGraphicRules(PropertyRules& rules);
void AddExtentRules(PropertyRules& rules);
void AddPageRules(PropertyRules& rules);
void AddTableRules(PropertyRules& rules);
void AddCellRules(PropertyRules& rules);
void AddStraddleRules(PropertyRules& rules);
void AddCellSelectionRules(PropertyRules& rules);

void ServeGraphics(HostCallTable& calls);
void ServeInsets(HostCallTable& calls);
void ServePages(HostCallTable& calls);
void ServeTables(HostCallTable& calls);
void ServeStraddles(HostCallTable& calls);
void ServeCellSelection(HostCallTable& calls);

}  // namespace framemaker
