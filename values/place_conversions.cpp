// Values as places: objects of FrameMaker, locations and ranges in text and among elements.
//
// A value that names no document means the one in front, and one that names no object means the
// place of that document's selection.
#include "base/numbers.h"
#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "values/conversions.h"
#include "values/converters.h"

namespace {

bool CompleteDocument(uint32_t* document) {
    if (!*document) *document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return *document != 0;
}

uint32_t ObjectOf(const HostTextItem& item) {
    return item.type == TextItemType::String ? 0 : item.object;
}

// Numbers and texts stand for no object, provided that they are 0 or empty.
bool StandsForNoObject(const Value& value) {
    switch (value.Type()) {
        case DataType::Null:
            return true;
        case DataType::Integer:
        case DataType::Metric:
            return value.AsInteger() == 0;
        case DataType::Tab:
            return value.As<DataType::Tab>().position == 0;
        case DataType::Point:
            return value.As<DataType::Point>().x == 0;
        case DataType::Real:
            return RealToInteger(value.AsReal()) == 0;
        case DataType::String:
            return value.AsText().empty();
    }
    return false;
}

// Of a place its document and its first object.
bool ReadId(const Value& value, IdValue* id) {
    const auto set = [id](uint32_t document, uint32_t object) {
        *id = {document, object};
        return true;
    };
    switch (value.Type()) {
        case DataType::Id:
            *id = value.AsId();
            return true;
        case DataType::TextLoc:
            return set(value.As<DataType::TextLoc>().document,
                       value.As<DataType::TextLoc>().object);
        case DataType::TextRange: {
            const TextRangeValue& range = value.As<DataType::TextRange>();
            return set(range.document, range.beginObject);
        }
        case DataType::ElementLoc: {
            const ElementLocValue& location = value.As<DataType::ElementLoc>();
            return set(location.document, location.parent);
        }
        case DataType::ElementRange: {
            const ElementRangeValue& range = value.As<DataType::ElementRange>();
            return set(range.document, range.beginParent);
        }
        case DataType::TextItem: {
            const TextItemValue& item = value.As<DataType::TextItem>();
            return set(item.document, ObjectOf(item.item));
        }
        case DataType::TextItemList: {
            const auto& [document, list] = value.As<DataType::TextItemList>();
            return set(document, list.count ? ObjectOf(list.items[0]) : 0);
        }
    }
    return set(0, 0) && StandsForNoObject(value);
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

}  // namespace

bool ReadTextRange(const Value& value, TextRangeValue* range) {
    const auto setBoth = [&](uint32_t document, HostTextLocation location) {
        *range = {document, location.object, location.offset, location.object, location.offset};
        return true;
    };
    const auto setToItem = [&](uint32_t document, const HostTextItem& item) {
        return IsPlacedItem(item.type) && setBoth(document, {item.object, item.offset});
    };
    switch (value.Type()) {
        case DataType::TextRange:
            *range = value.As<DataType::TextRange>();
            return true;
        case DataType::TextLoc: {
            const auto& [document, object, offset] = value.As<DataType::TextLoc>();
            return setBoth(document, {object, offset});
        }
        case DataType::ElementLoc: {
            ElementLocValue location = value.As<DataType::ElementLoc>();
            return CompleteDocument(&location.document) &&
                   setBoth(location.document, ToText(location.document, location.parent,
                                                     location.child, location.offset));
        }
        case DataType::ElementRange: {
            ElementRangeValue elements = value.As<DataType::ElementRange>();
            if (!CompleteDocument(&elements.document)) return false;
            const HostTextLocation begin = ToText(elements.document, elements.beginParent,
                                                  elements.beginChild, elements.beginOffset);
            const HostTextLocation end = ToText(elements.document, elements.endParent,
                                                elements.endChild, elements.endOffset);
            *range = {elements.document, begin.object, begin.offset, end.object, end.offset};
            return true;
        }
        case DataType::TextItem: {
            const auto& [document, item] = value.As<DataType::TextItem>();
            return setToItem(document, item);
        }
        case DataType::TextItemList: {
            const auto& [document, list] = value.As<DataType::TextItemList>();
            return list.count && setToItem(document, list.items[0]);
        }
        case DataType::Id:
            return setBoth(value.AsId().document, {value.AsId().object, 0});
    }
    int32_t offset;
    return ReadInteger(value, &offset) && setBoth(0, {0, offset});
}

Result ConvertToId(THRSTR*, const Value& value) {
    IdValue id;
    return ReadId(value, &id) ? Result(Value(id)) : NoSuchForm;
}

Result ConvertToTextLoc(THRSTR*, const Value& value) {
    TextRangeValue range;
    if (!ReadTextRange(value, &range) || !CompleteDocument(&range.document)) return NoSuchForm;
    TextLocValue location{range.document, range.beginObject, range.beginOffset};
    if (!location.object) {
        const HostTextLocation begin =
            HostGetTextRange(location.document, location.document, PropertyCode::TextSelection)
                .begin;
        location.object = begin.object;
        location.offset = begin.offset;
    }
    return location.object ? Result(Value(location)) : NoSuchForm;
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

Result ConvertToTextRange(THRSTR*, const Value& value) {
    TextRangeValue range;
    const bool isComplete = ReadTextRange(value, &range) && CompleteDocument(&range.document) &&
                            (range.beginObject || CompleteObjects(&range));
    return isComplete ? Result(Value(range)) : NoSuchForm;
}

// ---- Elements ----

static bool ReadElementRange(const Value& value, ElementRangeValue* range) {
    const auto set = [&](uint32_t document, HostElementLocation begin, HostElementLocation end) {
        *range = {document,   begin.parent, begin.child, begin.offset,
                  end.parent, end.child,    end.offset};
        return CompleteDocument(&range->document);
    };
    switch (value.Type()) {
        case DataType::ElementRange:
            *range = value.As<DataType::ElementRange>();
            return CompleteDocument(&range->document);
        case DataType::ElementLoc: {
            const auto& [document, parent, child, offset] = value.As<DataType::ElementLoc>();
            return set(document, {parent, child, offset}, {parent, child, offset});
        }
        case DataType::TextLoc:
        case DataType::TextRange: {
            TextRangeValue text;
            if (!ReadTextRange(value, &text) || !CompleteDocument(&text.document)) return false;
            return set(text.document, ToElements(text.document, text.beginObject, text.beginOffset),
                       ToElements(text.document, text.endObject, text.endOffset));
        }
    }
    IdValue id;
    return ReadId(value, &id) && set(id.document, {0, id.object, 0}, {0, id.object, 0});
}

Result ConvertToElementLoc(THRSTR*, const Value& value) {
    ElementRangeValue range;
    if (!ReadElementRange(value, &range)) return NoSuchForm;
    return Value(
        ElementLocValue{range.document, range.beginParent, range.beginChild, range.beginOffset});
}
Result ConvertToElementRange(THRSTR*, const Value& value) {
    ElementRangeValue range;
    return ReadElementRange(value, &range) ? Result(Value(range)) : NoSuchForm;
}

uint32_t DocumentOfValue(const Value& value) {
    if (value.Is(DataType::PropertyList)) return value.As<DataType::PropertyList>().document;
    const bool isPlace = value.Is(DataType::Id) || value.Is(DataType::TextLoc) ||
                         value.Is(DataType::TextRange) || value.Is(DataType::ElementLoc) ||
                         value.Is(DataType::ElementRange);
    IdValue id{};
    return isPlace && ReadId(value, &id) ? id.document : 0;
}
