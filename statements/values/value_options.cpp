#include "statements/values/value_options.h"

#include <algorithm>

bool IsOptionOfValues(const ZymCommandOption& option) {
    static constexpr const char* names[] = {
        "NewVar",   "Value",     "Val",    PositionalOptionName,
        "IntValue", "CharValue", "X",      "Y",
        "Tab",      "TabLeader", "Leader", "TabDecimal",
        "Decimal",  "TabType",   "Type",   "DocObject",
        "Object",   "Offset",    "Begin",  "End",
        "TextLoc",  "Parent",    "Child",
    };
    return std::ranges::any_of(
        names, [&](const char* name) { return StrEqualNoCase(name, option.name.c_str()); });
}
