// The methods and members of FM and of the classes of FrameMaker's objects, for the class rows.
#pragma once

#include "vm/binding/native_call.h"

namespace KyxFm {

extern const std::span<const MethodRow> FmMethods;
extern const std::span<const MethodRow> FmObjectMethods;
extern const std::span<const MethodRow> FmFileMethods;
extern const std::span<const MethodRow> FmDocMethods;
extern const std::span<const MethodRow> FmBookMethods;
extern const std::span<const MethodRow> FmBookComponentMethods;
extern const std::span<const MethodRow> FmPageMethods;
extern const std::span<const MethodRow> FmBodyPageMethods;
extern const std::span<const MethodRow> FmFlowMethods;
extern const std::span<const MethodRow> FmPgfMethods;
extern const std::span<const MethodRow> FmTableMethods;
extern const std::span<const MethodRow> FmTableRowMethods;
extern const std::span<const MethodRow> FmElementDefMethods;
extern const std::span<const MethodRow> FmElementMethods;
extern const std::span<const MethodRow> FmMenuObjectMethods;
extern const std::span<const MethodRow> FmMenuMethods;
extern const std::span<const MethodRow> FmCommandMethods;
extern const std::span<const MethodRow> FmTextInsetMethods;

// Members that are computed. Classes with members of their own look there first, and then where
// every object's are found.
MemberRow FindFmMember(const std::string& name);
MemberRow FindObjectMember(const std::string& name);
MemberRow FindDocMember(const std::string& name);
MemberRow FindFlowMember(const std::string& name);
MemberRow FindPgfMember(const std::string& name);
MemberRow FindTableMember(const std::string& name);
MemberRow FindTableRowMember(const std::string& name);
MemberRow FindTableCellMember(const std::string& name);
MemberRow FindCommandMember(const std::string& name);

inline MemberRow FindOwnOrObjectMember(FmMemberTable rows, const std::string& name) {
    const MemberRow own = FindMemberRow(rows, name);
    return own.name ? own : FindObjectMember(name);
}

}  // namespace KyxFm
