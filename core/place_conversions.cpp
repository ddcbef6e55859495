// Values as places: objects of FrameMaker, locations and ranges in text and among elements.
//
// A value that names no document means the one in front, and one that names no object means the
// place of that document's selection.
#include "core/converters.h"
#include "core/numbers.h"
#include "core/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/kit.h"

namespace {

bool CompleteDocument(uint32_t* document) {
    if (!*document) *document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return *document != 0;
}

// All places begin with their document and their first object.
bool IsPlace(uint32_t type) {
    switch (type) {
        case DataType::Id:
        case DataType::TextLoc:
        case DataType::TextRange:
        case DataType::ElementLoc:
        case DataType::ElementRange:
            return true;
    }
    return false;
}

uint32_t ObjectOf(const HostTextItem& item) {
    return item.type == TextItemType::String ? 0 : item.object;
}

// Numbers and texts stand for no object, provided that they are 0 or empty.
bool StandsForNoObject(const DPKTSTR& cell) {
    switch (cell.typeCode) {
        case DataType::Null:
        case DataType::Integer:
        case DataType::Metric:
        case DataType::Tab:
        case DataType::Point:
            return cell.value.integer == 0;
        case DataType::Real:
            return RealToInteger(cell.value.real) == 0;
        case DataType::String:
            return View(cell.value.text).empty();
    }
    return false;
}

bool ReadId(const DPKTSTR& cell, IdValue* id) {
    const DPKTSTR::Value& value = cell.value;
    if (IsPlace(cell.typeCode)) {
        *id = value.id;
        return true;
    }
    if (cell.typeCode == DataType::TextItem) {
        *id = {value.textItem.document, ObjectOf(value.textItem.item)};
        return true;
    }
    if (cell.typeCode == DataType::TextItemList) {
        const HostTextItemList& list = value.textItems.list;
        *id = {value.textItems.document, list.count ? ObjectOf(list.items[0]) : 0};
        return true;
    }
    *id = {};
    return StandsForNoObject(cell);
}

// ---- Between the text and the elements over it ----

HostTextLocation ToText(uint32_t document, uint32_t parent, uint32_t child, int32_t offset) {
    return HostElementToTextLocation(document, {parent, child, offset});
}
HostElementLocation ToElements(uint32_t document, uint32_t object, int32_t offset) {
    return HostTextToElementLocation(document, {object, offset});
}

// ---- Text ----

// Items that have a place of their own in the text
bool IsPlacedItem(uint32_t type) {
    return type == TextItemType::PgfBegin || type == TextItemType::PgfEnd ||
           type == TextItemType::TextObjId;
}

// The locations as the value has them: 0 where it names no document or no object.
bool ReadTextRange(const DPKTSTR& cell, TextRangeValue* range) {
    const DPKTSTR::Value& value = cell.value;
    const auto setBoth = [&](uint32_t document, HostTextLocation location) {
        *range = {document, location.object, location.offset, location.object, location.offset};
        return true;
    };
    const auto setToItem = [&](uint32_t document, const HostTextItem& item) {
        return IsPlacedItem(item.type) && setBoth(document, {item.object, item.offset});
    };
    switch (cell.typeCode) {
        case DataType::TextRange:
            *range = value.textRange;
            return true;
        case DataType::TextLoc:
            return setBoth(value.textLoc.document, {value.textLoc.object, value.textLoc.offset});
        case DataType::ElementLoc: {
            ElementLocValue location = value.elementLoc;
            return CompleteDocument(&location.document) &&
                   setBoth(location.document, ToText(location.document, location.parent,
                                                     location.child, location.offset));
        }
        case DataType::ElementRange: {
            ElementRangeValue elements = value.elementRange;
            if (!CompleteDocument(&elements.document)) return false;
            const HostTextLocation begin = ToText(elements.document, elements.beginParent,
                                                  elements.beginChild, elements.beginOffset);
            const HostTextLocation end = ToText(elements.document, elements.endParent,
                                                elements.endChild, elements.endOffset);
            *range = {elements.document, begin.object, begin.offset, end.object, end.offset};
            return true;
        }
        case DataType::TextItem:
            return setToItem(value.textItem.document, value.textItem.item);
        case DataType::TextItemList:
            return value.textItems.list.count &&
                   setToItem(value.textItems.document, value.textItems.list.items[0]);
        case DataType::Id:
            return setBoth(value.id.document, {value.id.object, 0});
    }
    int32_t offset;
    return ReadInteger(cell, &offset) && setBoth(0, {0, offset});
}

}  // namespace

DPKTSTR* ConvertPacketToId(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    IdValue id;
    return ReadId(*cell, &id) ? MakeResultId(run, cell, id, error, mode) : NoSuchForm(error);
}

DPKTSTR* ConvertPacketToTextLoc(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    TextRangeValue range;
    if (!ReadTextRange(*cell, &range) || !CompleteDocument(&range.document))
        return NoSuchForm(error);
    TextLocValue location{range.document, range.beginObject, range.beginOffset};
    if (!location.object) {
        const HostTextLocation begin =
            HostGetTextRange(location.document, location.document, PropertyCode::TextSelection)
                .begin;
        location.object = begin.object;
        location.offset = begin.offset;
    }
    return location.object ? MakeResultTextLoc(run, cell, location, error, mode)
                           : NoSuchForm(error);
}

// Without an object the range reaches from the asked offset in the selected text to the end of the
// selection. Without a selection it stands at that offset in the first paragraph.
static bool CompleteObjects(TextRangeValue* range) {
    HostSetError(0);
    const HostTextRange selection =
        HostGetTextRange(range->document, range->document, PropertyCode::TextSelection);
    range->beginObject = selection.begin.object;
    range->endObject = selection.end.object;
    range->endOffset = selection.end.offset;
    if (!HostError()) return range->beginObject != 0;
    HostSetError(0);
    range->beginObject = range->endObject =
        HostGetId(range->document, range->document, PropertyCode::FirstPgfInDoc);
    range->endOffset = range->beginOffset;
    return range->beginObject != 0;
}

DPKTSTR* ConvertPacketToTextRange(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    TextRangeValue range;
    if (!ReadTextRange(*cell, &range) || !CompleteDocument(&range.document) ||
        (!range.beginObject && !CompleteObjects(&range)))
        return NoSuchForm(error);
    return MakeResultTextRange(run, cell, range, error, mode);
}

// ---- Elements ----

static bool ReadElementRange(const DPKTSTR& cell, ElementRangeValue* range) {
    const DPKTSTR::Value& value = cell.value;
    const auto set = [&](uint32_t document, HostElementLocation begin, HostElementLocation end) {
        *range = {document,   begin.parent, begin.child, begin.offset,
                  end.parent, end.child,    end.offset};
        return CompleteDocument(&range->document);
    };
    switch (cell.typeCode) {
        case DataType::ElementRange:
            *range = value.elementRange;
            return CompleteDocument(&range->document);
        case DataType::ElementLoc: {
            const auto& [document, parent, child, offset] = value.elementLoc;
            return set(document, {parent, child, offset}, {parent, child, offset});
        }
        case DataType::TextLoc:
        case DataType::TextRange: {
            TextRangeValue text;
            if (!ReadTextRange(cell, &text) || !CompleteDocument(&text.document)) return false;
            return set(text.document, ToElements(text.document, text.beginObject, text.beginOffset),
                       ToElements(text.document, text.endObject, text.endOffset));
        }
    }
    IdValue id;
    return ReadId(cell, &id) && set(id.document, {0, id.object, 0}, {0, id.object, 0});
}

DPKTSTR* ConvertPacketToElementLoc(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    ElementRangeValue range;
    if (!ReadElementRange(*cell, &range)) return NoSuchForm(error);
    return MakeResultElementLoc(
        run, cell, {range.document, range.beginParent, range.beginChild, range.beginOffset}, error,
        mode);
}

DPKTSTR* ConvertPacketToElementRange(THRSTR* run, DPKTSTR* cell, int32_t* error, uint32_t mode) {
    ElementRangeValue range;
    return ReadElementRange(*cell, &range) ? MakeResultElementRange(run, cell, range, error, mode)
                                           : NoSuchForm(error);
}
