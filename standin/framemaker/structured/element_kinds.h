// What the elements of an XML file become when no template says so: the usual names for tables,
// cross-references, graphics and footnotes. All others are containers.
#pragma once

#include <string_view>

#include "host/symbols/numbers.h"

namespace framemaker {

struct ElementKind {
    const char* name;
    int32_t definitionType;  // of HostConstant: FOTBL, ...
    int32_t readObject;      // of StructReadObject
    const char* attribute;   // that says where it leads, if it does
};

// A container for names that mean nothing.
const ElementKind& KindOfElement(std::string_view name);

}  // namespace framemaker
