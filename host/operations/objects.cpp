#include "host/operations/objects.h"

#include <cstring>
#include <string>

#include "base/data_types.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/memory.h"
#include "hostkit/record_copies.h"
#include "hostkit/records.h"

// ---- Properties ----

void GetTypedPropValue(HostTypedValue* value, HostId document, HostId object, uint32_t valueType,
                       HostProperty property) {
    *value = {};
    value->type = valueType;
    HostSetError(0);
    switch (valueType) {
        case DataType::Integer:
            value->integer = HostGetInt(document, object, property);
            break;
        case DataType::Metric:
            value->metric = HostGetMetric(document, object, property);
            break;
        case DataType::String:
            value->text = ConvGetString(document, object, property);
            break;
        case DataType::Id:
            value->object = HostGetId(document, object, property);
            break;
        case DataType::Metrics:
            value->metrics = HostGetMetrics(document, object, property);
            break;
        case DataType::Strings:
            value->strings = ConvGetStrings(document, object, property);
            break;
        case DataType::Points:
            value->points = HostGetPoints(document, object, property);
            break;
        case DataType::Tabs:
            value->tabs = ConvGetTabs(document, object, property);
            break;
        case DataType::TextLoc:
            value->location = HostGetTextLocation(document, object, property);
            break;
        case DataType::TextRange:
            value->range = HostGetTextRange(document, object, property);
            break;
        case DataType::ElementCatalog:
            value->elementCatalog = HostGetElementCatalog(document);
            break;
        case DataType::Ints:
            value->ints = HostGetInts(document, object, property);
            break;
        case DataType::AttributeDefs:
            value->attributeDefs = ConvGetAttributeDefs(document, object);
            break;
        case DataType::Attributes:
            value->attributes = ConvGetAttributes(document, object);
            break;
        case DataType::ElementRange: {
            HostElementRange range = HostGetElementRange(document, object, property);
            value->elementRange = &range;
            if (!MakeOwnCopy(value->elementRange)) HostSetError(HostErrors::SystemError);
            break;
        }
        case DataType::AttributesEx:
            value->attributesEx = ConvGetAttributesEx(document, object);
            break;
        default:
            value->type = 0;
            HostSetError(HostErrors::BadPropType);
    }
    if (HostError()) FreeRecord(*value);
}

HostByteList GetWholeUBytesProp(HostId document, HostId object, HostPropertyIdentifier property) {
    HostByteList bytes = {};
    HostSetError(0);
    for (;;) {
        HostByteList chunk = property.number ? HostGetBytes(document, object, property.number)
                                             : HostGetBytesByName(document, object, property.name);
        const uint32_t count = HostError() ? 0 : chunk.count;
        void* grown = count ? HostReallocate(bytes.items, size_t{bytes.count} + count) : nullptr;
        if (grown) {
            bytes.items = static_cast<uint8_t*>(grown);
            std::memcpy(bytes.items + bytes.count, chunk.items, count);
            bytes.count += count;
        } else if (count) {
            HostSetError(HostErrors::SystemError);
        }
        FreeRecord(chunk);
        if (!grown) return bytes;
    }
}

namespace {

// One step from object to object; 0 leads nowhere.
HostId Next(HostId document, HostId object, HostProperty property) {
    return object ? HostGetId(document, object, property) : 0;
}

HostId Next(HostId document, HostId object, HostProperty property, int32_t steps) {
    for (; object && steps > 0; --steps) object = HostGetId(document, object, property);
    return object;
}

// The way from an object to what it stands in.
struct ContainerStep {
    HostObjectType type;
    HostProperty property;
};

constexpr ContainerStep ContainerSteps[] = {
    {ObjectType::UFrame, PropertyCode::FrameParent},
    {ObjectType::Group, PropertyCode::FrameParent},
    {ObjectType::Arc, PropertyCode::FrameParent},
    {ObjectType::Rectangle, PropertyCode::FrameParent},
    {ObjectType::Ellipse, PropertyCode::FrameParent},
    {ObjectType::RoundRect, PropertyCode::FrameParent},
    {ObjectType::Polyline, PropertyCode::FrameParent},
    {ObjectType::Polygon, PropertyCode::FrameParent},
    {ObjectType::Line, PropertyCode::FrameParent},
    {ObjectType::TextLine, PropertyCode::FrameParent},
    {ObjectType::TextFrame, PropertyCode::FrameParent},
    {ObjectType::Inset, PropertyCode::FrameParent},
    {ObjectType::Math, PropertyCode::FrameParent},
    {ObjectType::AFrame, PropertyCode::InTextFrame},
    {ObjectType::Fn, PropertyCode::InTextFrame},
    {ObjectType::Pgf, PropertyCode::InTextFrame},
    {ObjectType::Cell, PropertyCode::InTextFrame},
    {ObjectType::Marker, PropertyCode::TextLoc},
    {ObjectType::XRef, PropertyCode::TextRange},
    {ObjectType::Var, PropertyCode::TextRange},
    {ObjectType::Element, PropertyCode::TextRange},
    {ObjectType::TiFlow, PropertyCode::TextRange},
    {ObjectType::TiText, PropertyCode::TextRange},
    {ObjectType::TiTextTable, PropertyCode::TextRange},
    {ObjectType::TiApiClient, PropertyCode::TextRange},
    {ObjectType::Flow, PropertyCode::FirstTextFrameInFlow},
    {ObjectType::Row, PropertyCode::FirstCellInRow},
    {ObjectType::Tbl, PropertyCode::FirstRowInTbl},
    {ObjectType::SubCol, PropertyCode::ParentTextFrame},
};

HostId ContainerOf(HostId document, HostId object) {
    const auto* step = std::ranges::find(ContainerSteps, HostTypeOf(object), &ContainerStep::type);
    if (step == std::end(ContainerSteps)) return 0;
    switch (step->property) {
        case PropertyCode::TextLoc:
            return HostGetTextLocation(document, object, step->property).object;
        case PropertyCode::TextRange:
            return HostGetTextRange(document, object, step->property).begin.object;
        default:
            return HostGetId(document, object, step->property);
    }
}

}  // namespace

// ---- Where an object stands ----

HostId GetObjectPage(HostId document, HostId object) {
    const HostObjectType type = HostTypeOf(object);
    if (type >= ObjectType::BodyPage && type <= ObjectType::HiddenPage) return object;
    HostId outermost = object;
    while (HostId container = ContainerOf(document, outermost)) outermost = container;
    // The frame at the top of the tree knows its page.
    const HostId page = Next(document, outermost, PropertyCode::PageFramePage);
    HostSetError(0);
    return page;
}

HostId GetObjectPgf(HostId document, HostId object) {
    HostId paragraph = 0;
    while (object && !paragraph) {
        switch (HostTypeOf(object)) {
            case ObjectType::Pgf:
                paragraph = object;
                break;
            case ObjectType::Cell:
                object = GetCellTable(document, object);
                break;
            case ObjectType::Row:
                object = Next(document, object, PropertyCode::RowTbl);
                break;
            default:
                paragraph = HostGetTextLocation(document, object, PropertyCode::TextLoc).object;
                if (!paragraph)
                    paragraph =
                        HostGetTextRange(document, object, PropertyCode::TextRange).begin.object;
                if (!paragraph) object = Next(document, object, PropertyCode::FrameParent);
        }
    }
    HostSetError(0);
    return paragraph;
}

// ---- Tables ----

HostId GetCellTable(HostId document, HostId cell) {
    return Next(document, Next(document, cell, PropertyCode::CellRow), PropertyCode::RowTbl);
}

HostId GetNthCellInRow(HostId document, HostId row, int32_t n) {
    return Next(document, Next(document, row, PropertyCode::FirstCellInRow),
                PropertyCode::NextCellInRow, n);
}

bool IsRowOfTable(HostId document, HostId row, HostId table) {
    return row && HostGetId(document, row, PropertyCode::RowTbl) == table;
}

HostId GetNthRowInTable(HostId document, HostId table, int32_t n) {
    return Next(document, Next(document, table, PropertyCode::FirstRowInTbl),
                PropertyCode::NextRowInTbl, n);
}

HostId GetLastCellInRow(HostId document, HostId row) {
    const HostId table = Next(document, row, PropertyCode::RowTbl);
    const int32_t columns = table ? HostGetInt(document, table, PropertyCode::TblNumCols) : 0;
    return columns > 0 ? GetNthCellInRow(document, row, columns - 1) : 0;
}

HostId GetFirstCellInTable(HostId document, HostId table) {
    return GetNthCellInRow(document, GetNthRowInTable(document, table, 0), 0);
}

HostId GetLastCellInTable(HostId document, HostId table) {
    return GetLastCellInRow(document, Next(document, table, PropertyCode::LastRowInTbl));
}

HostId GetPrevCellInTable(HostId document, HostId cell) {
    if (HostId previous = Next(document, cell, PropertyCode::PrevCellInRow)) return previous;
    const HostId row = Next(document, cell, PropertyCode::CellRow);
    return GetLastCellInRow(document, Next(document, row, PropertyCode::PrevRowInTbl));
}

bool RowHasSelection(HostId document, HostId row, HostId table, HostId top, HostId bottom) {
    if (!table) table = Next(document, row, PropertyCode::RowTbl);
    if (!bottom) bottom = Next(document, table, PropertyCode::BottomRowSelection);
    if (!top) top = Next(document, table, PropertyCode::TopRowSelection);
    for (; top && top != row; top = Next(document, top, PropertyCode::NextRowInTbl))
        if (top == bottom) return false;
    return top != 0;
}

int32_t IsCellSelected(HostId document, HostId cell, HostId table, HostId top, HostId bottom) {
    const HostId row = Next(document, cell, PropertyCode::CellRow);
    if (!table) table = Next(document, row, PropertyCode::RowTbl);
    if (!row || !RowHasSelection(document, row, table, top, bottom)) return 0;
    const int32_t column = HostGetInt(document, cell, PropertyCode::CellColNum);
    return column >= HostGetInt(document, table, PropertyCode::LeftColNum) &&
                   column <= HostGetInt(document, table, PropertyCode::RightColNum)
               ? 1
               : -1;
}

namespace {

HostId SelectedCorner(HostId document, HostId table, HostProperty rowProperty,
                      HostProperty columnProperty) {
    const HostId row = Next(document, table, rowProperty);
    return row ? GetNthCellInRow(document, row, HostGetInt(document, table, columnProperty)) : 0;
}

// Passes over the cells beside the selected columns, and stops where the selected rows end.
template <class Step>
HostId NeighbourInSelection(HostId document, HostId cell, Step step) {
    const HostId table = GetCellTable(document, cell);
    const HostId top = Next(document, table, PropertyCode::TopRowSelection);
    const HostId bottom = Next(document, table, PropertyCode::BottomRowSelection);
    while ((cell = step(cell)))
        if (int32_t selected = IsCellSelected(document, cell, table, top, bottom); selected >= 0)
            return selected ? cell : 0;
    return 0;
}

}  // namespace

HostId GetFirstSelectedCell(HostId document, HostId table) {
    return SelectedCorner(document, table, PropertyCode::TopRowSelection, PropertyCode::LeftColNum);
}

HostId GetLastSelectedCell(HostId document, HostId table) {
    return SelectedCorner(document, table, PropertyCode::BottomRowSelection,
                          PropertyCode::RightColNum);
}

HostId GetNextSelectedCell(HostId document, HostId cell) {
    return NeighbourInSelection(document, cell, [&](HostId from) {
        return Next(document, from, PropertyCode::NextCellInTbl);
    });
}

HostId GetPrevSelectedCell(HostId document, HostId cell) {
    return NeighbourInSelection(document, cell,
                                [&](HostId from) { return GetPrevCellInTable(document, from); });
}

// ---- Text items ----

char* TextItemsToString(const HostTextItemList& items, int32_t* error) {
    std::string text;
    for (uint32_t i = 0; i < items.count; ++i)
        if (items.items[i].type == TextItemType::String) text += View(items.items[i].text);
    char* joined = StrDup(text);
    if (error) *error = joined ? 0 : Status::MemoryFailure;
    return joined;
}

TextRangeValue TextRangeOfChars(const TextItemListValue& items, IdValue object, int32_t first,
                                int32_t count, int32_t* error) {
    TextRangeValue found = {items.document, {}};
    auto& [begin, end] = found.range;
    HostId paragraph = object.object;
    const int32_t last = first + count - 1;
    int32_t start = 0;  // the index of the item's first character in the whole text
    bool begun = false;
    for (uint32_t i = 0; i < items.list.count; ++i) {
        const HostTextItem& item = items.list.items[i];
        if (item.type == TextItemType::PgfBegin) paragraph = item.object;
        if (item.type != TextItemType::String) continue;
        const int32_t next = start + CountChars(item.text);
        if (!begun && first < next) {
            begun = true;
            begin = {paragraph, item.offset + first - start};
        }
        if (last < next) {
            end = {paragraph, item.offset + last - start + 1};
            break;
        }
        start = next;
    }
    if (error) *error = begun ? 0 : Status::MissingObject;
    return found;
}
