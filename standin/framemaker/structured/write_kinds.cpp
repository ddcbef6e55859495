#include "standin/framemaker/structured/write_kinds.h"

#include <algorithm>
#include <iterator>

namespace framemaker {

using namespace PropertyCode;
using namespace StructWriteEvent;
using namespace StructWriteObject;

constexpr WriteKind kinds[] = {
    {0, SwObjElement, SwEvtBeginElement, SwEvtEndElement},
    {ObjectType::Tbl, SwObjTable, SwEvtBeginTable, SwEvtEndTable},
    {ObjectType::Cell, SwObjTableCell, SwEvtBeginTableCell, SwEvtEndTableCell},
    {ObjectType::Fn, SwObjFootnote, SwEvtBeginFootnote, SwEvtEndFootnote},
    {ObjectType::XRef, SwObjXRef, SwEvtXRef, 0},
    {ObjectType::AFrame, SwObjGraphic, SwEvtGraphic, 0},
};

constexpr WriteKind titleKind{0, SwObjTableTitle, SwEvtBeginTableTitle, SwEvtEndTableTitle};

constexpr PartKind partKinds[3] = {
    {StructTablePart::Heading,
     HostConstant::ROWHEADING,
     TblHeaderElement,
     "thead",
     {0, SwObjTableHeading, SwEvtBeginTableHeading, SwEvtEndTableHeading}},
    {StructTablePart::Footing,
     HostConstant::ROWFOOTING,
     TblFooterElement,
     "tfoot",
     {0, SwObjTableFooting, SwEvtBeginTableFooting, SwEvtEndTableFooting}},
    {StructTablePart::Body,
     HostConstant::ROWBODY,
     TblBodyElement,
     "tbody",
     {0, SwObjTableBody, SwEvtBeginTableBody, SwEvtEndTableBody}},
};
constexpr WriteKind columnKind{0, SwObjColSpec, SwEvtBeginColspec, SwEvtEndColspec};
constexpr WriteKind rowKind{0, SwObjTableRow, SwEvtBeginTableRow, SwEvtEndTableRow};

const WriteKind& KindOfObject(HostObjectType type) {
    auto kind = std::ranges::find(kinds, type, &WriteKind::object);
    return kind != std::end(kinds) ? *kind : kinds[0];
}

bool IsEnd(int32_t event) {
    auto isEnd = [=](const WriteKind& kind) { return kind.end && kind.end == event; };
    return std::ranges::any_of(kinds, isEnd) || isEnd(titleKind) || isEnd(columnKind) ||
           isEnd(rowKind) || std::ranges::any_of(partKinds, isEnd, &PartKind::kind);
}

}  // namespace framemaker
