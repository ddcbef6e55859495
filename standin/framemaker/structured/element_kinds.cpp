/*
 * Looks up by exact name, in a fixed table, what an element becomes.
 */
#include "standin/framemaker/structured/element_kinds.h"

namespace framemaker {

// Case counts, so "Table" is a container. The result refers to static data and stays valid.
const ElementKind& KindOfElement(std::string_view name) {
    using namespace HostConstant;
    using namespace StructReadObject;
    // Names must be unique, since the first match wins. Colspec and spanspec are defined as
    // containers but still have read objects of their own, so that clients can tell them from
    // other elements.
    static constexpr ElementKind kinds[] = {
        {"table", FOTBL, SrObjTable, ""},
        {"informaltable", FOTBL, SrObjTable, ""},
        {"thead", FOTBLHEADING, SrObjTableHeading, ""},
        {"tbody", FOTBLBODY, SrObjTableBody, ""},
        {"tfoot", FOTBLFOOTING, SrObjTableFooting, ""},
        {"row", FOTBLROW, SrObjTableRow, ""},
        {"entry", FOTBLCELL, SrObjTableCell, ""},
        {"colspec", FOCONTAINER, SrObjColSpec, ""},
        {"spanspec", FOCONTAINER, SrObjSpanSpec, ""},
        {"footnote", FOFOOTNOTE, SrObjFootnote, ""},
        {"xref", FOXREF, SrObjXRef, "linkend"},
        {"graphic", FOGRAPHIC, SrObjGraphic, "fileref"},
        {"inlinegraphic", FOGRAPHIC, SrObjGraphic, "fileref"},
        {"imagedata", FOGRAPHIC, SrObjGraphic, "fileref"},
    };
    static constexpr ElementKind container{"", FOCONTAINER, SrObjElement, ""};
    for (const ElementKind& kind : kinds)
        if (name == kind.name) return kind;
    return container;
}

}  // namespace framemaker
