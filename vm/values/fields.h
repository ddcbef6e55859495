// The fields of the value classes: one row each says how it is read, made and compared. What a
// class needs besides is its constructor and its text (value_classes.cpp).
//
// The rows stand in the order in which the fields are compared.
#pragma once

#include <span>

#include "vm/values/objects.h"

namespace KyxFm {

template <class Record>
struct FieldRow {
    const char16_t* name;
    void (*read)(const KYxSessionT& session, KyxHandle value, Record& record);
    KyxHandle (*make)(const KYxSessionT& session, const Record& record);
    int (*compare)(const Record& a, const Record& b);  // -1, 0 or 1
};

// Specialised for each record: its class and its fields.
template <class Record>
struct ValueClass;

#define VALUE_CLASS(Record, cls)                         \
    template <>                                          \
    struct ValueClass<Record> {                          \
        static constexpr FmClass Class = FmClass::cls;   \
        static std::span<const FieldRow<Record>> Rows(); \
    };
VALUE_CLASS(TextLocValue, FmTextLoc)
VALUE_CLASS(TextRangeValue, FmTextRange)
VALUE_CLASS(ElementLocValue, FmElementLoc)
VALUE_CLASS(ElementRangeValue, FmElementRange)
VALUE_CLASS(HostAttribute, FmAttribute)
VALUE_CLASS(HostAttributeEx, FmAttributeEx)
VALUE_CLASS(HostAttributeDef, FmAttributeDef)
VALUE_CLASS(HostPoint, FmPoint)
VALUE_CLASS(HostTab, FmTab)
VALUE_CLASS(TextItemValue, FmTextItem)
VALUE_CLASS(ElementCatalogEntryValue, FmEltCatEntry)
#undef VALUE_CLASS

// A field that the object lacks leaves the record's as it is.
template <class Record>
void ReadFields(const KYxSessionT& session, KyxHandle object, Record& record) {
    for (const FieldRow<Record>& row : ValueClass<Record>::Rows())
        if (const KyxHandle value = session.FindField(object, row.name))
            row.read(session, value, record);
}

template <class Record>
void WriteFields(const KYxSessionT& session, KyxHandle object, const Record& record) {
    for (const FieldRow<Record>& row : ValueClass<Record>::Rows())
        session.SetField(object, row.name, row.make(session, record));
}

template <class Record>
KyxHandle MakeRecord(const KYxSessionT& session, const Record& record) {
    const KyxHandle object = session.NewObject(session.Class(ValueClass<Record>::Class));
    WriteFields(session, object, record);
    return object;
}

template <class Record>
int CompareFields(const Record& a, const Record& b) {
    for (const FieldRow<Record>& row : ValueClass<Record>::Rows())
        if (const int order = row.compare(a, b)) return order;
    return 0;
}

template <class Record>
bool IsRecord(const KYxSessionT& session, KyxHandle value) {
    return session.IsInstanceOf(value, ValueClass<Record>::Class);
}

}  // namespace KyxFm
