// FmTable, FmTableRow and FmTableCell.
#include "host/operations/objects.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"

namespace KyxFm {

namespace {

// ---- Members: walks that want an object of one type ----

// `otherwise` is the status for an object of another type; 0 leaves the member without a value.
template <HostObjectType type, int32_t otherwise, HostId (*walk)(HostId document, HostId object)>
KyxHandle Walk(VmCall& call) {
    const VmObjectIds self = Self(call);
    // The type is checked before the walk, so the walk gets only objects it is meant for. Throwing
    // the status 0 ends the call early without an error.
    if (HostTypeOf(self.object) != type) throw VmError{otherwise};
    HostSetError(0);
    // A walk that finds nothing gives null, which a script can tell from the missing value of an
    // object of the wrong type.
    return ObjectOrNull(call.session, self.document, walk(self.document, self.object));
}

KyxHandle HasSelection(VmCall& call) {
    const VmObjectIds self = Self(call);
    // Asking something other than a row gives no value, whereas IsSelected throws for anything but
    // a cell.
    if (HostTypeOf(self.object) != ObjectType::Row) return 0;
    return call.session.NewBoolean(RowHasSelection(self.document, self.object));
}

KyxHandle IsSelected(VmCall& call) {
    const VmObjectIds self = Self(call);
    if (HostTypeOf(self.object) != ObjectType::Cell) throw VmError{KyxStatus::InvalidDataType};
    // Only an answer of exactly 1 counts as selected; other numbers become false.
    return call.session.NewBoolean(IsCellSelected(self.document, self.object) == 1);
}

// ---- Columns and rows ----

int32_t CountAt(const VmCall& call, int32_t index) {
    // The default of 0 makes a missing count fail the same test as 0 or -3, so all three end with
    // MissingParm.
    const int32_t count = call.IntegerAt(index, 0);
    if (count < 1) throw VmError{KyxStatus::MissingParm};
    return count;
}

// Both limits are allowed values, and a missing argument takes the usual one. The test is by
// range, so it relies on the host's constants between first and last all being places.
int32_t PlaceAt(const VmCall& call, int32_t index, int32_t first, int32_t last, int32_t usual) {
    const int32_t place = call.IntegerAt(index, usual);
    if (place < first || place > last) throw VmError{KyxStatus::InvalidDataType};
    return place;
}

// The error word is cleared directly before the operation, so the result tells about this change
// and not an earlier one. Arguments must be checked before this point.
template <class Operation>
KyxHandle Change(const VmCall& call, Operation operation) {
    HostSetError(0);
    operation();
    return ErrorResult(call.session);
}

KyxHandle AddColumns(VmCall& call) {
    const auto [document, self] = Self(call);
    const int32_t column = call.IntegerAt(0, 0);
    // The arguments are column, count and place, in that order. The place may be left out and is
    // then to the right of the column.
    const int32_t place =
        PlaceAt(call, 2, HostConstant::Left, HostConstant::Right, HostConstant::Right);
    const int32_t count = CountAt(call, 1);
    if (!self) throw VmError{KyxStatus::MissingParm};
    // The ids come from a structured binding, so they are copied into captures of their own, which
    // does not depend on the compiler letting a lambda capture such names.
    return Change(call, [&, document = document, self = self] {
        HostAddColumns(document, self, column, place, count);
    });
}

KyxHandle DeleteColumns(VmCall& call) {
    const auto [document, self] = Self(call);
    const int32_t column = call.IntegerAt(0, 0), count = CountAt(call, 1);
    return Change(call, [&, document = document, self = self] {
        HostDeleteColumns(document, self, column, count);
    });
}

KyxHandle AddRows(VmCall& call) {
    const auto [document, self] = Self(call);
    // Here the count comes first and the place second, unlike in AddColumns. Without a place the
    // rows go below this one.
    const int32_t place =
        PlaceAt(call, 1, HostConstant::Body, HostConstant::Below, HostConstant::Below);
    const int32_t count = CountAt(call, 0);
    return Change(
        call, [&, document = document, self = self] { HostAddRows(document, self, place, count); });
}

KyxHandle DeleteRows(VmCall& call) {
    const auto [document, self] = Self(call);
    const int32_t count = CountAt(call, 0);
    return Change(call, [&, document = document, self = self] {
        // The host wants the table as well as the row where the deletion starts. If the row has no
        // table, nothing is deleted and the result is whatever error the lookup left.
        const HostId table = HostGetId(document, self, PropertyCode::RowTbl);
        if (table) HostDeleteRows(document, table, self, count);
    });
}

// ---- The tables ----

constexpr MethodRow TableMethods[] = {
    {u"addColumns", Native<AddColumns>},
    {u"deleteColumns", Native<DeleteColumns>},
};
constexpr MethodRow RowMethods[] = {
    {u"addRows", Native<AddRows>},
    {u"deleteRows", Native<DeleteRows>},
};

// Members of a table have no value on an object of another type, as the status is Success. Those
// of a cell, below, fail there with InvalidDataType.
template <HostId (*walk)(HostId, HostId)>
constexpr KyxNative FromTable = Native<Walk<ObjectType::Tbl, KyxStatus::Success, walk>>;
template <HostId (*walk)(HostId, HostId)>
constexpr KyxNative FromCell = Native<Walk<ObjectType::Cell, KyxStatus::InvalidDataType, walk>>;

constexpr MemberRow TableMembers[] = {
    {"firstCellInTbl", FromTable<GetFirstCellInTable>},
    {"lastCellInTbl", FromTable<GetLastCellInTable>},
    {"firstSelectedCellInTbl", FromTable<GetFirstSelectedCell>},
    {"lastSelectedCellInTbl", FromTable<GetLastSelectedCell>},
};
// The two members treat an object that is no row differently: lastCellInRow throws MissingParm,
// and rowHasSelection just has no value.
constexpr MemberRow RowMembers[] = {
    {"lastCellInRow", Native<Walk<ObjectType::Row, KyxStatus::MissingParm, GetLastCellInRow>>},
    {"rowHasSelection", Native<HasSelection>},
};
constexpr MemberRow CellMembers[] = {
    {"nextSelectedCellInTbl", FromCell<GetNextSelectedCell>},
    {"prevSelectedCellInTbl", FromCell<GetPrevSelectedCell>},
    {"isCellSelected", Native<IsSelected>},
    {"prevCellInTbl", FromCell<GetPrevCellInTable>},
    {"cellTbl", FromCell<GetCellTable>},
};

}  // namespace

constinit const std::span<const MethodRow> FmTableMethods = TableMethods;
constinit const std::span<const MethodRow> FmTableRowMethods = RowMethods;

MemberRow FindTableMember(const std::string& name) {
    return FindOwnOrObjectMember(TableMembers, name);
}
MemberRow FindTableRowMember(const std::string& name) {
    return FindOwnOrObjectMember(RowMembers, name);
}
MemberRow FindTableCellMember(const std::string& name) {
    return FindOwnOrObjectMember(CellMembers, name);
}

}  // namespace KyxFm
