// What places and ranges do with the documents that they stand in: the native functions that
// value_classes.cpp and the property lists of scripts register.
//
// The host's failures are told in the result, as its error or as the special value; a status tells
// what is wrong with the call.
#pragma once

#include "hostkit/error_word.h"
#include "vm/values/objects.h"
#include "vm/values/property_list.h"

namespace KyxFm {

// The new object, or the special value when the host made none.
KyxHandle ObjectOrSpecial(const KYxSessionT& session, HostId document, HostId object);
// The place, or the special value when the host gave none.
KyxHandle TextLocOrSpecial(const KYxSessionT& session, const TextLocValue& place);
inline KyxHandle ErrorResult(const KYxSessionT& session) {
    return session.NewInteger(HostError());
}

// Inserts the text that the call has, and moves the place behind it. False for null, which is none.
bool InsertText(const VmCall& call, HostId document, HostTextLocation& place);

// ---- FmTextLoc ----
KyxHandle AddTextAtLoc(VmCall& call);
KyxHandle GetTextProp(VmCall& call);
KyxHandle GetTextProps(VmCall& call);
KyxHandle ImportFile(VmCall& call);
KyxHandle FindFromLoc(VmCall& call);
KyxHandle MakeAtLoc(VmCall& call);  // the tag is the type of the new object
KyxHandle MakeTable(VmCall& call);
KyxHandle TextLocToElementLoc(VmCall& call);

// ---- FmTextRange ----
KyxHandle AddTextToRange(VmCall& call);
KyxHandle AppendTextToRange(VmCall& call);
KyxHandle SetTextProp(VmCall& call);
KyxHandle SetTextProps(VmCall& call);
KyxHandle TextRangeToElementRange(VmCall& call);
KyxHandle ListTextItems(VmCall& call);
KyxHandle ReadText(VmCall& call);
KyxHandle DeleteRange(VmCall& call);
KyxHandle ScrollToRange(VmCall& call);

// ---- FmElementLoc and FmElementRange ----
KyxHandle AddTextAtElementLoc(VmCall& call);
KyxHandle ElementLocToTextLoc(VmCall& call);
KyxHandle MakeElementInHierarchy(VmCall& call);
KyxHandle MakeBookComponentInHierarchy(VmCall& call);
KyxHandle AddTextToElementRange(VmCall& call);
KyxHandle AppendTextToElementRange(VmCall& call);
KyxHandle ElementRangeToTextRange(VmCall& call);

// ---- FmPropVals: an object with a property list of its own ----
KyxHandle InitPropVals(VmCall& call);
KyxHandle DeletePropVals(VmCall& call);
MemberRow FindPropValsMember(const std::string& name);
// Takes the list over.
KyxHandle MakeVmPropVals(const KYxSessionT& session, HostId document, HostPropValList& list);
// Null for an object that has none.
FmPropValsBuilder* PropertyListOf(const KYxSessionT& session, KyxHandle propVals);

// The definition of that name, made when there is none. 0 when the host refuses.
HostId FindOrMakeElementDef(HostId document, const std::string& name);

}  // namespace KyxFm
