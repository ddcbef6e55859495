// Values as places: objects of FrameMaker, locations and ranges in text and among elements.
//
// A value that names no document means the one in front, and one that names no object means the
// place of that document's selection.
#include "base/numbers.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "values/conversions.h"
#include "values/converters.h"

namespace {

// Puts the active document in place of a 0. A document that is already named is left as it is and
// not checked. False means that no document is active, and `*document` is then still 0.
bool CompleteDocument(uint32_t* document) {
    if (!*document) *document = HostGetId(0, 0, PropertyCode::ActiveDoc);
    return *document != 0;
}

// An item of type String has no object to name, so it counts as object 0.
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
            // A real is judged by its whole-number form, as it would be if converted to an
            // integer.
            return RealToInteger(value.AsReal()) == 0;
        case DataType::String:
            // Only the empty text passes: "0" is a text with content and stands for something.
            return value.AsText().empty();
    }
    return false;
}

// Of a place its document and its first object.
bool ReadId(const Value& value, IdValue* id) {
    // Returns true so that each case below can fill the id and answer in one statement.
    const auto set = [id](uint32_t document, uint32_t object) {
        *id = {document, object};
        return true;
    };
    switch (value.Type()) {
        case DataType::Id:
            *id = value.AsId();
            return true;
        case DataType::TextLoc: {
            const auto& [document, location] = value.As<DataType::TextLoc>();
            return set(document, location.object);
        }
        case DataType::TextRange: {
            const auto& text = value.As<DataType::TextRange>();
            return set(text.document, text.range.begin.object);
        }
        case DataType::ElementLoc: {
            const auto& [document, location] = value.As<DataType::ElementLoc>();
            // For element places the object is the parent, not the child next to the location.
            return set(document, location.parent);
        }
        case DataType::ElementRange: {
            const auto& [document, range] = value.As<DataType::ElementRange>();
            return set(document, range.begin.parent);
        }
        case DataType::TextItem: {
            const auto& [document, item] = value.As<DataType::TextItem>();
            return set(document, ObjectOf(item));
        }
        case DataType::TextItemList: {
            const auto& [document, list] = value.As<DataType::TextItemList>();
            // An empty list still succeeds: it names its document but no object.
            return set(document, list.count ? ObjectOf(list.items[0]) : 0);
        }
    }
    // The id is zeroed before the test, so it is defined even when the answer is false. A null, a
    // 0 or an empty text succeeds with document 0 and object 0; the number 5 fails.
    return set(0, 0) && StandsForNoObject(value);
}

// ---- Text ----

// Items that have a place of their own in the text
bool IsPlacedItem(uint32_t type) {
    // Only these items can be turned into a text location; ReadTextRange refuses a text item of
    // another type.
    return type == TextItemType::PgfBegin || type == TextItemType::PgfEnd ||
           type == TextItemType::TextObjId;
}

}  // namespace

// The common first step of the text conversions. A single place becomes a range that begins and
// ends there. The document and the object may still be 0 on success, and callers have to complete
// them before they ask the host about the range.
bool ReadTextRange(const Value& value, TextRangeValue* range) {
    const auto setBoth = [&](uint32_t document, HostTextLocation location) {
        *range = {document, {location, location}};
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
            const auto& [document, location] = value.As<DataType::TextLoc>();
            return setBoth(document, location);
        }
        case DataType::ElementLoc: {
            // Taken as a copy, not a reference, because CompleteDocument may change the document.
            // It has to be completed already here, since the host needs it to translate an element
            // place into a text place.
            auto [document, location] = value.As<DataType::ElementLoc>();
            return CompleteDocument(&document) &&
                   setBoth(document, HostElementToTextLocation(document, location));
        }
        case DataType::ElementRange: {
            auto [document, elements] = value.As<DataType::ElementRange>();
            if (!CompleteDocument(&document)) return false;
            *range = {document,
                      {HostElementToTextLocation(document, elements.begin),
                       HostElementToTextLocation(document, elements.end)}};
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
            // An object by itself means its very beginning, offset 0.
            return setBoth(value.AsId().document, {value.AsId().object, 0});
    }
    int32_t offset;
    // What is left is tried as a number, which becomes an offset without document or object: 5
    // gives document 0 and a range from offset 5 to offset 5 in object 0.
    return ReadInteger(value, &offset) && setBoth(0, {0, offset});
}

Result ConvertToId(THRSTR*, const Value& value) {
    IdValue id;
    return ReadId(value, &id) ? Result(Value(id)) : NoSuchForm;
}

Result ConvertToTextLoc(THRSTR*, const Value& value) {
    TextRangeValue text;
    if (!ReadTextRange(value, &text) || !CompleteDocument(&text.document)) return NoSuchForm;
    const uint32_t document = text.document;
    HostTextLocation location = text.range.begin;
    // Without an object the whole location is replaced by the start of the selection, so an offset
    // that came from a plain number is not used here. ConvertToTextRange does keep it.
    if (!location.object)
        location = HostGetTextRange(document, document, PropertyCode::TextSelection).begin;
    return location.object ? Result(Value(TextLocValue{document, location})) : NoSuchForm;
}

// Without an object the range reaches from the asked offset in the selected text to the end of the
// selection. Without a selection it stands at that offset in the first paragraph.
static bool CompleteObjects(uint32_t document, HostTextRange* range) {
    // Clears what an earlier call may have left, so that the check of HostError below speaks of
    // this selection only.
    HostSetError(0);
    const HostTextRange selection =
        HostGetTextRange(document, document, PropertyCode::TextSelection);
    // Only the object is replaced; the offset asked for stays. With the number 5 and a selection
    // from offset 2 to 9 in one paragraph, the range runs from 5 to 9.
    range->begin.object = selection.begin.object;
    range->end = selection.end;
    // Without an error the selection decides alone: if it has no object the answer is false, and
    // the first paragraph is not tried.
    if (!HostError()) return range->begin.object != 0;
    // A missing selection is an expected case here, so its error must not stay behind for later
    // callers.
    HostSetError(0);
    range->begin.object = HostGetId(document, document, PropertyCode::FirstPgfInDoc);
    // Copied after the object has been set, so both ends share object and offset: the number 5
    // gives an empty range at offset 5.
    range->end = range->begin;
    return range->begin.object != 0;
}

Result ConvertToTextRange(THRSTR*, const Value& value) {
    TextRangeValue text;
    // The order matters: CompleteObjects asks the host about the document, so that must be known
    // first. It is called only when the beginning has no object; a range that names one is kept as
    // it is.
    const bool isComplete =
        ReadTextRange(value, &text) && CompleteDocument(&text.document) &&
        (text.range.begin.object || CompleteObjects(text.document, &text.range));
    return isComplete ? Result(Value(text)) : NoSuchForm;
}

// ---- Elements ----

static bool ReadElementRange(const Value& value, ElementRangeValue* range) {
    // Completes the document in the result, so a range that was read successfully names one. False
    // when none is named and none is active.
    const auto set = [&](uint32_t document, const HostElementRange& elements) {
        *range = {document, elements};
        return CompleteDocument(&range->document);
    };
    switch (value.Type()) {
        case DataType::ElementRange: {
            const auto& [document, elements] = value.As<DataType::ElementRange>();
            return set(document, elements);
        }
        case DataType::ElementLoc: {
            const auto& [document, location] = value.As<DataType::ElementLoc>();
            return set(document, {location, location});
        }
        // Text places are translated by the host, which needs the document, so it is completed
        // before the calls and not only in `set`.
        case DataType::TextLoc:
        case DataType::TextRange: {
            TextRangeValue text;
            if (!ReadTextRange(value, &text) || !CompleteDocument(&text.document)) return false;
            return set(text.document, {HostTextToElementLocation(text.document, text.range.begin),
                                       HostTextToElementLocation(text.document, text.range.end)});
        }
    }
    IdValue id;
    // Other values count as an object: it is put at both ends with parent 0 and offset 0. Since
    // ReadId accepts a null or a 0, these give a range without an element in the active document,
    // not a failure.
    return ReadId(value, &id) && set(id.document, {{0, id.object, 0}, {0, id.object, 0}});
}

Result ConvertToElementLoc(THRSTR*, const Value& value) {
    ElementRangeValue elements;
    if (!ReadElementRange(value, &elements)) return NoSuchForm;
    return Value(ElementLocValue{elements.document, elements.range.begin});
}
Result ConvertToElementRange(THRSTR*, const Value& value) {
    ElementRangeValue elements;
    return ReadElementRange(value, &elements) ? Result(Value(elements)) : NoSuchForm;
}

// Gives 0 for a value that names no document; the active one is not put in its place. Property
// lists are handled first because ReadId does not know them.
uint32_t DocumentOfValue(const Value& value) {
    if (value.Is(DataType::PropertyList)) return value.As<DataType::PropertyList>().document;
    IdValue id{};
    return IsOfDocument(value.Type()) && ReadId(value, &id) ? id.document : 0;
}

// ReadId must succeed and give object 0. Element places are left out of this test, so one with
// parent 0 is not reported as lacking an object.
bool LacksObject(const Value& value) {
    const bool isPlace =
        value.Is(DataType::Id) || value.Is(DataType::TextLoc) || value.Is(DataType::TextRange);
    IdValue id{};
    return value.NamesNothing() || (isPlace && ReadId(value, &id) && !id.object);
}

// Beyond what names nothing, only the integer 0 counts as no file name.
bool LacksFileName(const Value& value) {
    return value.NamesNothing() || (value.Is(DataType::Integer) && !value.AsInteger());
}
