/*
 * Converts the fields of script values to those of host records and back, and puts two records in
 * order. Small templates each make a row of three functions, which read, make and compare one kind
 * of field, and the tables at the end join such rows into classes. ReadFields, WriteFields and
 * CompareFields walk a table from top to bottom through Rows. The order of the rows therefore
 * matters twice: an earlier field weighs more in a comparison, and a later field may rely on what
 * an earlier one has stored.
 */
#include "vm/values/fields.h"

#include <cstring>

#include "base/strings.h"

namespace KyxFm {

namespace {

// Gives exactly -1, 0 or 1, as the rows promise: for 5 and 3 the first test fails and 3 < 5 turns
// into 1, while equal numbers give 0.
template <class Number>
int Order(Number a, Number b) {
    return a < b ? -1 : b < a;
}

// A missing text comes first.
int OrderTexts(const char* a, const char* b) {
    // Keeps null away from strcmp. A null against a text compares false with true and gives -1;
    // two nulls give 0.
    if (!a || !b) return Order(a != nullptr, b != nullptr);
    // strcmp may answer any negative or positive number, so its sign is brought down to -1 or 1.
    return Order(std::strcmp(a, b), 0);
}

// The shorter list comes first, whatever its texts: one text "z" stands before the two texts "a"
// and "b". Items are compared only when the counts are equal, so the index fits both lists, and
// the first difference ends the loop.
int OrderLists(const HostStringList& a, const HostStringList& b) {
    int order = Order(a.count, b.count);
    for (uint32_t i = 0; !order && i < a.count; ++i) order = OrderTexts(a.items[i], b.items[i]);
    return order;
}

// ---- One kind of field each ----

template <auto member>
struct MemberOf;
// Takes a pointer to member apart into its record and its type, so that a row needs to name only
// the member. The general template has no body, so a value that is no pointer to member does not
// compile.
template <class Record, class Type, Type Record::*member>
struct MemberOf<member> {
    using Owner = Record;
    using Value = Type;
};
template <auto member>
using Owner = typename MemberOf<member>::Owner;

// A row for a number. Scripts see it as a signed 32-bit integer and it is compared as one, so an
// unsigned member that holds 0xFFFFFFFF reads as -1 and comes before 0.
template <auto member>
constexpr FieldRow<Owner<member>> NumberField(const char16_t* name) {
    using Record = Owner<member>;
    // The functions capture nothing, as the member is a template argument. Only so can they become
    // the plain function pointers of a FieldRow.
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                record.*member =
                    static_cast<typename MemberOf<member>::Value>(session.ToInteger(value));
            },
            [](const KYxSessionT& session, const Record& record) {
                return session.NewInteger(static_cast<int32_t>(record.*member));
            },
            [](const Record& a, const Record& b) {
                return Order(static_cast<int32_t>(a.*member), static_cast<int32_t>(b.*member));
            }};
}

// A truth, or one bit of several.
template <auto member, uint32_t bit>
bool Holds(const Owner<member>& record) {
    // Bit 0 stands for no bit at all: then any value but 0 in the whole member counts as true.
    return bit ? (record.*member & bit) != 0 : record.*member != 0;
}

template <auto member, uint32_t bit = 0>
constexpr FieldRow<Owner<member>> TruthField(const char16_t* name) {
    using Record = Owner<member>;
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                const bool truth = session.ToBoolean(value);
                // Without a bit the truth fills the whole member. With one, that bit is cleared
                // and then set again if wanted, so its neighbours keep their state: flags 5 with
                // bit 4 set to false become 1.
                if (!bit)
                    record.*member = truth;
                else
                    record.*member = (record.*member & ~bit) | (truth ? bit : 0);
            },
            [](const KYxSessionT& session, const Record& record) {
                return session.NewBoolean(Holds<member, bit>(record));
            },
            [](const Record& a, const Record& b) {
                // Compares truths and not the stored numbers, so for a whole member 1 and 2 are
                // equal.
                return Order(Holds<member, bit>(a), Holds<member, bit>(b));
            }};
}

template <auto member>
constexpr FieldRow<Owner<member>> MetricField(const char16_t* name) {
    using Record = Owner<member>;
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                // The units are dealt with on the way in and out; the comparison below works on
                // the stored numbers.
                record.*member = ReadVmMetric(session, value);
            },
            [](const KYxSessionT& session, const Record& record) {
                return MakeVmMetric(session, record.*member);
            },
            [](const Record& a, const Record& b) { return Order(a.*member, b.*member); }};
}

// A value without a text leaves none. Scripts see that as null, or as an empty text.
template <auto member, bool isEmptyWithout = false>
constexpr FieldRow<Owner<member>> TextField(const char16_t* name) {
    using Record = Owner<member>;
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                // The old text is freed before the pointer to it is overwritten, or it would leak.
                FreeRecord(record.*member);
                if (const auto text = session.FindString(value))
                    record.*member = NewHostText(*text);
            },
            [](const KYxSessionT& session, const Record& record) {
                // With isEmptyWithout a null member goes through View to an empty text instead of
                // null.
                return record.*member || isEmptyWithout ? session.NewString(View(record.*member))
                                                        : session.NewNull();
            },
            [](const Record& a, const Record& b) { return OrderTexts(a.*member, b.*member); }};
}

// Null, a text, or an Array of several.
template <auto member>
constexpr FieldRow<Owner<member>> TextsField(const char16_t* name) {
    using Record = Owner<member>;
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                // The old list goes first, in the null case too, so that null empties the field.
                FreeRecord(record.*member);
                if (!session.IsNull(value)) ReadVmStringList(session, value, record.*member);
            },
            [](const KYxSessionT& session, const Record& record) {
                const HostStringList& texts = record.*member;
                // The count decides the form: none gives null, one a plain text, several an Array.
                // An Array with a single text is therefore read back as that text.
                if (!texts.count) return session.NewNull();
                return texts.count == 1 ? session.NewString(View(texts.items[0]))
                                        : MakeVmStringArray(session, texts);
            },
            [](const Record& a, const Record& b) { return OrderLists(a.*member, b.*member); }};
}

// ---- Fields of places ----

int OrderIds(HostId documentA, HostId a, HostId documentB, HostId b) {
    // The document weighs more than the id, since ids of two documents say nothing about each
    // other: document 1 with id 9 comes before document 2 with id 3.
    const int order = Order(documentA, documentB);
    return order ? order : Order(a, b);
}

// Fits each record that has a location with an offset, here the places in texts and in elements.
template <class Record>
constexpr FieldRow<Record> OffsetField() {
    return {u"offset",
            [](const KYxSessionT& session, KyxHandle value, Record& record) {
                record.location.offset = Narrow32(session.ToInteger(value));
            },
            [](const KYxSessionT& session, const Record& record) {
                return session.NewInteger(record.location.offset);
            },
            [](const Record& a, const Record& b) {
                return Order(a.location.offset, b.location.offset);
            }};
}

template <HostId HostElementLocation::*member>
constexpr FieldRow<ElementLocValue> ElementField(const char16_t* name) {
    return {name,
            [](const KYxSessionT& session, KyxHandle value, ElementLocValue& record) {
                // Cleared first, so null leaves no element. The document is then kept as it is,
                // because the record's other element may have set it.
                record.location.*member = 0;
                if (session.IsNull(value)) return;
                if (!session.IsInstanceOf(value, u"FmElement"))
                    throw VmError{KyxStatus::InvalidDataType};
                const VmObjectIds ids = GetObjectIds(session, value);
                record.location.*member = ids.object;
                // Parent and child share one document. The child's row comes later, so its
                // document stays when both are given.
                record.document = ids.document;
            },
            [](const KYxSessionT& session, const ElementLocValue& record) {
                const HostId element = record.location.*member;
                return element ? MakeVmObject(session, record.document, element)
                               : session.NewNull();
            },
            [](const ElementLocValue& a, const ElementLocValue& b) {
                return OrderIds(a.document, a.location.*member, b.document, b.location.*member);
            }};
}

// The begin or the end of a range. The document is that of the end.
template <class Place, auto member, class Range>
constexpr FieldRow<Range> PlaceField(const char16_t* name) {
    return {name,
            [](const KYxSessionT& session, KyxHandle value, Range& record) {
                // Only an object of the right class is read as a place; anything else throws
                // before the range is changed.
                if (!IsRecord<Place>(session, value)) throw VmError{KyxStatus::InvalidDataType};
                // Starts at zero, because ReadFields skips the fields that the object lacks.
                Place place = {};
                ReadFields(session, value, place);
                record.range.*member = place.location;
                record.document = place.document;
            },
            [](const KYxSessionT& session, const Range& record) {
                // A range keeps its document once, so it is joined with one end to make a full
                // place for the script.
                return MakeRecord(session, Place{record.document, record.range.*member});
            },
            [](const Range& a, const Range& b) {
                // Uses the place's own rows, so a range in a text is ordered by document, then
                // object, then offset of this end.
                return CompareFields(Place{a.document, a.range.*member},
                                     Place{b.document, b.range.*member});
            }};
}

// ---- The data of a text item depends on its type ----

void ReadItemData(const KYxSessionT& session, KyxHandle value, TextItemValue& record) {
    // Relies on the item's type being set already, which holds because dataType stands before data
    // in the table. Data that does not suit the type is passed over: a text for an item of another
    // type, or an integer for a text item, changes nothing, and neither does null.
    HostTextItem& item = record.item;
    const bool wantsText = item.type == 1;
    if (session.IsNull(value)) return;
    if (session.IsString(value)) {
        if (wantsText) {
            FreeRecord(item.text);
            item.text = NewHostText(session.ToString(value));
        }
    } else if (session.IsInteger(value)) {
        if (!wantsText) item.object = static_cast<uint32_t>(session.ToInteger(value));
    } else {
        const VmObjectIds ids = ReadVmObjectIds(session, value);
        // An object brings its document along, for later use by MakeItemData, which needs both to
        // make the object again.
        record.document = ids.document;
        if (!wantsText) item.object = ids.object;
    }
}

// The same member of the item is a number for some types and an object's id for others, so the
// type chooses the form. The beginning of a line has no data and gives null whatever the member
// holds; the types without a case of their own give an object, or null for id 0.
KyxHandle MakeItemData(const KYxSessionT& session, const TextItemValue& record) {
    constexpr uint32_t lineBegin = 2, lineEnd = 4, charPropsChange = 0x200000;
    const HostTextItem& item = record.item;
    switch (item.type) {
        case 1:
            return session.NewString(View(item.text));
        case lineBegin:
            return session.NewNull();
        case lineEnd:
        case charPropsChange:
            return session.NewInteger(static_cast<int32_t>(item.object));
        default:
            return item.object ? MakeVmObject(session, record.document, item.object)
                               : session.NewNull();
    }
}

// Does what NumberField does, one level deeper: the member belongs to the host's item, while the
// row must take the record around it, which also knows the document.
template <auto member>
constexpr FieldRow<TextItemValue> ItemNumberField(const char16_t* name) {
    return {name,
            [](const KYxSessionT& session, KyxHandle value, TextItemValue& record) {
                record.item.*member =
                    static_cast<typename MemberOf<member>::Value>(session.ToInteger(value));
            },
            [](const KYxSessionT& session, const TextItemValue& record) {
                return session.NewInteger(static_cast<int32_t>(record.item.*member));
            },
            [](const TextItemValue& a, const TextItemValue& b) {
                return Order(static_cast<int32_t>(a.item.*member),
                             static_cast<int32_t>(b.item.*member));
            }};
}

// ---- The classes ----

constexpr FieldRow<TextLocValue> TextLocFields[] = {
    {u"textObject",
     [](const KYxSessionT& session, KyxHandle value, TextLocValue& record) {
         const VmObjectIds ids = ReadVmObjectIds(session, value);
         // The document comes with the object, as an id means nothing without it. The offset has a
         // row of its own and is compared last.
         record.document = ids.document;
         record.location.object = ids.object;
     },
     [](const KYxSessionT& session, const TextLocValue& record) {
         return MakeVmObject(session, record.document, record.location.object);
     },
     [](const TextLocValue& a, const TextLocValue& b) {
         return OrderIds(a.document, a.location.object, b.document, b.location.object);
     }},
    OffsetField<TextLocValue>(),
};
// The begins are compared first and the ends only if those are equal: 3 to 9 comes before 3 to 12,
// and both before 4 to 5 in the same object.
constexpr FieldRow<TextRangeValue> TextRangeFields[] = {
    PlaceField<TextLocValue, &HostTextRange::begin, TextRangeValue>(u"beginLoc"),
    PlaceField<TextLocValue, &HostTextRange::end, TextRangeValue>(u"endLoc"),
};
// The child must stay below the parent, both for the comparison and for the document that the
// record ends up with.
constexpr FieldRow<ElementLocValue> ElementLocFields[] = {
    ElementField<&HostElementLocation::parent>(u"parent"),
    ElementField<&HostElementLocation::child>(u"child"),
    OffsetField<ElementLocValue>(),
};
constexpr FieldRow<ElementRangeValue> ElementRangeFields[] = {
    PlaceField<ElementLocValue, &HostElementRange::begin, ElementRangeValue>(u"beginLoc"),
    PlaceField<ElementLocValue, &HostElementRange::end, ElementRangeValue>(u"endLoc"),
};
constexpr FieldRow<HostAttribute> AttributeFields[] = {
    TextField<&HostAttribute::name>(u"name"),
    TextsField<&HostAttribute::values>(u"values"),
    NumberField<&HostAttribute::flags>(u"flags"),
    TruthField<&HostAttribute::allowed>(u"allowAsSpecial"),
};
// Adds two fields to those of a plain attribute. The last one is a truth to scripts: any kind but
// 0 reads as true, and true is stored as 1.
constexpr FieldRow<HostAttributeEx> AttributeExFields[] = {
    TextField<&HostAttributeEx::name>(u"name"),
    TextsField<&HostAttributeEx::values>(u"values"),
    TextsField<&HostAttributeEx::originalValues>(u"OrigValues"),
    NumberField<&HostAttributeEx::flags>(u"flags"),
    TruthField<&HostAttributeEx::allowed>(u"allowAsSpecial"),
    TruthField<&HostAttributeEx::overrideKind>(u"overriddenFlags"),
};
// Three bits of the same flags, each a field of its own to scripts. Fixed alone is 4 and hidden
// with readOnly is 3; the row for fixed stands first and already decides that the former is
// greater.
constexpr uint32_t ReadOnlyBit = 1, HiddenBit = 2, FixedBit = 4;
constexpr FieldRow<HostAttributeDef> AttributeDefFields[] = {
    TextField<&HostAttributeDef::name>(u"name"),
    NumberField<&HostAttributeDef::type>(u"attrType"),
    // The highest bit first: together they compare as one number.
    TruthField<&HostAttributeDef::flags, FixedBit>(u"fixed"),
    TruthField<&HostAttributeDef::flags, HiddenBit>(u"hidden"),
    TruthField<&HostAttributeDef::flags, ReadOnlyBit>(u"readOnly"),
    TruthField<&HostAttributeDef::required>(u"required"),
    TextsField<&HostAttributeDef::choices>(u"choices"),
    TextsField<&HostAttributeDef::defaults>(u"defValues"),
    TextField<&HostAttributeDef::rangeMinimum>(u"rangeMin"),
    TextField<&HostAttributeDef::rangeMaximum>(u"rangeMax"),
};
constexpr FieldRow<HostPoint> PointFields[] = {
    MetricField<&HostPoint::x>(u"x"),
    MetricField<&HostPoint::y>(u"y"),
};
constexpr FieldRow<HostTab> TabFields[] = {
    MetricField<&HostTab::position>(u"x"),
    NumberField<&HostTab::alignment>(u"type"),
    TextField<&HostTab::leader, true>(u"leader"),
    {u"decimal",
     [](const KYxSessionT& session, KyxHandle value, HostTab& tab) {
         // Only the first byte of the text is kept. A value without a text, or an empty one, gives
         // 0, since c_str() ends with a NUL that can be read even then.
         const std::string text = session.FindString(value).value_or("");
         tab.decimal = static_cast<uint8_t>(text.c_str()[0]);
     },
     [](const KYxSessionT& session, const HostTab& tab) {
         // A stored 0 is shown to scripts as a point.
         const char decimal = tab.decimal ? static_cast<char>(tab.decimal) : '.';
         return session.NewString({&decimal, 1});
     },
     [](const HostTab& a, const HostTab& b) { return Order(a.decimal, b.decimal); }},
};
// The type must stay above the data: ReadItemData looks at it, and CompareFields gets to the data
// only when the types are equal.
constexpr FieldRow<TextItemValue> TextItemFields[] = {
    ItemNumberField<&HostTextItem::type>(u"dataType"),
    ItemNumberField<&HostTextItem::offset>(u"offset"),
    {u"data", ReadItemData, MakeItemData,
     [](const TextItemValue& a, const TextItemValue& b) {
         // Texts are compared by content, as their pointers would say nothing; other data by
         // number, with the sign that scripts see.
         return a.item.type == 1 && b.item.type == 1 ? OrderTexts(a.item.text, b.item.text)
                                                     : Order(static_cast<int32_t>(a.item.object),
                                                             static_cast<int32_t>(b.item.object));
     }},
};
constexpr FieldRow<ElementCatalogEntryValue> CatalogEntryFields[] = {
    {u"eltDef",
     [](const KYxSessionT& session, KyxHandle value, ElementCatalogEntryValue& record) {
         // The class is checked before the record is touched, so a wrong value leaves the entry as
         // it was.
         if (!session.IsInstanceOf(value, u"FmElementDef"))
             throw VmError{KyxStatus::InvalidDataType};
         const VmObjectIds ids = GetObjectIds(session, value);
         record.document = ids.document;
         record.entry.object = ids.object;
     },
     [](const KYxSessionT& session, const ElementCatalogEntryValue& record) {
         return MakeVmObject(session, record.document, record.entry.object);
     },
     [](const ElementCatalogEntryValue& a, const ElementCatalogEntryValue& b) {
         return OrderIds(a.document, a.entry.object, b.document, b.entry.object);
     }},
    {u"type",
     [](const KYxSessionT& session, KyxHandle value, ElementCatalogEntryValue& record) {
         // The script's type is stored in the entry's flags. They are unsigned here but go out and
         // are compared as signed numbers.
         record.entry.flags = static_cast<uint32_t>(session.ToInteger(value));
     },
     [](const KYxSessionT& session, const ElementCatalogEntryValue& record) {
         return session.NewInteger(static_cast<int32_t>(record.entry.flags));
     },
     [](const ElementCatalogEntryValue& a, const ElementCatalogEntryValue& b) {
         return Order(static_cast<int32_t>(a.entry.flags), static_cast<int32_t>(b.entry.flags));
     }},
};

}  // namespace

// Defines the Rows that the header declares for each record. ValueClass is fully specialised
// there, so the definition takes no template line, and the array turns into a span that knows its
// length.
#define VALUE_CLASS(Record, rows)                                  \
    std::span<const FieldRow<Record>> ValueClass<Record>::Rows() { \
        return rows;                                               \
    }
// A record that the header lists but that has no line here would fail to link as soon as its
// fields are used.
VALUE_CLASS(TextLocValue, TextLocFields)
VALUE_CLASS(TextRangeValue, TextRangeFields)
VALUE_CLASS(ElementLocValue, ElementLocFields)
VALUE_CLASS(ElementRangeValue, ElementRangeFields)
VALUE_CLASS(HostAttribute, AttributeFields)
VALUE_CLASS(HostAttributeEx, AttributeExFields)
VALUE_CLASS(HostAttributeDef, AttributeDefFields)
VALUE_CLASS(HostPoint, PointFields)
VALUE_CLASS(HostTab, TabFields)
VALUE_CLASS(TextItemValue, TextItemFields)
VALUE_CLASS(ElementCatalogEntryValue, CatalogEntryFields)
#undef VALUE_CLASS

}  // namespace KyxFm
