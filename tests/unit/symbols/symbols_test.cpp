#include "host/symbols/symbols.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "core/data_types.h"
#include "core/strings.h"
#include "core/windows_api.h"  // no name of the host may clash with one of its macros
#include "host/symbols/numbers.h"
#include "host/symbols/tables.h"

namespace {

// A table that is out of order loses some of its names.
template <class Rows, class Find>
void ExpectFindsAll(const Rows& rows, Find find) {
    for (const CodeNameRow& row : rows) {
        if (!row.name) continue;
        std::string name(row.name);
        std::transform(name.begin(), name.end(), name.begin(), UpperCase);
        uint32_t found = 0;
        EXPECT_EQ(find(name.c_str(), &found), row.code) << row.name;
        EXPECT_EQ(found, 1u) << row.name;
    }
}

TEST(Symbols, FindEveryNameWhateverItsCase) {
    ExpectFindsAll(HostConstantTable, HostConstantByName);
    ExpectFindsAll(CommandCodeTable, FCodeByName);
    ExpectFindsAll(NotificationTable, NotificationCodeByName);
    ExpectFindsAll(ObjectTypeTable, ObjectTypeCodeByName);
    ExpectFindsAll(TextItemTypeTable, TextItemCodeByName);
    ExpectFindsAll(CharPropsFlagTable, CharPropsFlagCodeByName);
    for (const HostObjectTypeRow& type : HostObjectTypeIndex)
        for (const HostPropertyRow& row : std::span(type.properties, type.rowCount))
            EXPECT_EQ(FindObjectProperty(type.objectType, row.name), &row) << row.name;
    for (const HostPropertyRow& row : SaveParameterTable)
        EXPECT_EQ(FindScriptParamByName(row.name, ScriptParamKind::Save), &row) << row.name;
}

}  // namespace
