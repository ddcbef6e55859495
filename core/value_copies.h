// What the values own that are made of a record of the host and its document. Whoever copies or
// frees such a value includes this file: without it the copy would share the record's blocks.
#pragma once

#include "core/packet.h"
#include "hostkit/record_copies.h"

template <class Visit>
void OwnedParts(PropertyValue& value, Visit visit) {
    visit(value.property);
}
template <class Visit>
void OwnedParts(PropertyListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(TextItemValue& value, Visit visit) {
    visit(value.item);
}
template <class Visit>
void OwnedParts(TextItemListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(CombinedFontListValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(ElementCatalogValue& value, Visit visit) {
    visit(value.list);
}
template <class Visit>
void OwnedParts(LibVarValue& value, Visit visit) {
    visit(value.path);
}
template <class Visit>
void OwnedParts(NameValue& value, Visit visit) {
    visit(value.text);
}
