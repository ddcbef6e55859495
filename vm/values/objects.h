// FrameMaker's values as values of the virtual machine, and back.
//
// Make<...> gives a new value. Read<...> fills a record that begins empty and stays its owner's
// whatever happens; a value of another kind is a VmError.
#pragma once

#include <string>

#include "hostkit/records.h"
#include "values/value_records.h"
#include "vm/binding/native_call.h"

namespace KyxFm {

// ---- FrameMaker's objects ----

// An object of the script class carries both ids in its native word. Documents and books stand in
// no document.
struct VmObjectIds {
    HostId document;
    HostId object;
    bool operator==(const VmObjectIds&) const = default;

    uint64_t Packed() const { return uint64_t{document} << 32 | object; }
    // Menus and what stands in them belong to the session. What stands in place of their document
    // is the menu that they were reached from.
    bool IsOfMenu() const;
    // What the members of this object belong to.
    HostId DocumentOfMembers() const;
};

// 0 for an object without a type, and for one whose type has no class.
KyxHandle MakeVmObject(const KYxSessionT& session, HostId document, HostId object);
VmObjectIds GetObjectIds(const KYxSessionT& session, KyxHandle value);  // its class isn't checked
VmObjectIds ReadVmObjectIds(const KYxSessionT& session, KyxHandle value);
// "FmPgf(A,1F000003))". The brackets are those that scripts know.
std::string FormatObjectName(const KYxSessionT& session, HostId document, HostId object);

// ---- Values ----

KyxHandle MakeVmMetric(const KYxSessionT& session, HostMetric metric);
KyxHandle MakeVmTextLoc(const KYxSessionT& session, const TextLocValue& place);
KyxHandle MakeVmTextRange(const KYxSessionT& session, const TextRangeValue& range);
KyxHandle MakeVmElementLoc(const KYxSessionT& session, const ElementLocValue& place);
KyxHandle MakeVmElementRange(const KYxSessionT& session, const ElementRangeValue& range);
KyxHandle MakeVmStringArray(const KYxSessionT& session, const HostStringList& list);
KyxHandle MakeVmIntArray(const KYxSessionT& session, const HostIntList& list);
KyxHandle MakeVmObjectArray(const KYxSessionT& session, HostId document, const HostIntList& list);
KyxHandle MakeVmTextItemArray(const KYxSessionT& session, HostId document,
                              const HostTextItemList& list);
KyxHandle MakeVmAttributeArray(const KYxSessionT& session, const HostAttributeList& list);
KyxHandle MakeVmAttributeExArray(const KYxSessionT& session, const HostAttributeExList& list);
KyxHandle MakeVmAttributeDefArray(const KYxSessionT& session, const HostAttributeDefList& list);

// Integers, and what can pass for one: truths, null, numbers and, if wanted, the id of an object.
int32_t ReadVmInteger(const KYxSessionT& session, KyxHandle value, bool objectsAllowed);
HostMetric ReadVmMetric(const KYxSessionT& session, KyxHandle value);
// Ranges, locations and objects with text stand for each other where that makes sense.
TextLocValue ReadVmTextLoc(const KYxSessionT& session, KyxHandle value);
TextRangeValue ReadVmTextRange(const KYxSessionT& session, KyxHandle value);
ElementLocValue ReadVmElementLoc(const KYxSessionT& session, KyxHandle value);
ElementRangeValue ReadVmElementRange(const KYxSessionT& session, KyxHandle value);
// A value that is no Array counts as a list of one.
void ReadVmStringList(const KYxSessionT& session, KyxHandle value, HostStringList& list);
void ReadVmAttributeList(const KYxSessionT& session, KyxHandle value, HostAttributeList& list);

char* NewHostText(const std::string& text);  // throws without memory

// ---- Values of any type ----

// The value in the type that a property has. False for types that scripts can't set.
bool ReadVmValueAs(const KYxSessionT& session, KyxHandle value, uint32_t type,
                   HostTypedValue& result);
// In the type that the value itself suggests; type 0 when it suggests none.
void ReadVmTypedValue(const KYxSessionT& session, KyxHandle value, HostId& document,
                      HostTypedValue& result);
// Lists of numbers are lists of objects where `areObjects` says so.
KyxHandle MakeVmFromTypedValue(const KYxSessionT& session, HostId document, bool areObjects,
                               const HostTypedValue& value);

// ---- Properties: `code` is a TypedPropertyCode (names.h) ----

// The value as a property of that type takes it, with formats and colours as objects of the
// document. False when there is nothing to set; the error word is set when the document lacks one.
bool ReadVmProperty(const KYxSessionT& session, KyxHandle value, uint32_t type, HostId document,
                    HostTypedValue& result);
KyxHandle GetFmPropertyAsVm(const KYxSessionT& session, const VmObjectIds& object, int32_t code);
void SetFmPropertyFromVm(const KYxSessionT& session, const VmObjectIds& object, int32_t code,
                         KyxHandle value);

}  // namespace KyxFm
