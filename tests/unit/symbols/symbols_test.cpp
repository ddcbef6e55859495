/*
 * Checks the lookups between names, codes and table rows of the host's symbols. The larger tables
 * are walked row by row, and each name must lead back to its own code or row, which also shows
 * that a table is in the order its search needs. Other tests pin single answers: what unknown
 * names and codes give, the texts of errors, and lists of names made from codes or bits.
 */
#include "host/symbols/symbols.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "base/data_types.h"
#include "base/strings.h"
#include "base/windows_api.h"  // no name of the host may clash with one of its macros
#include "host/symbols/numbers.h"
#include "host/symbols/tables.h"

namespace {

// A table that is out of order loses some of its names.
template <class Rows, class Find>
void ExpectFindsAll(const Rows& rows, Find find) {
    for (const CodeNameRow& row : rows) {
        // Rows without a name can't be looked up by one.
        if (!row.name) continue;
        std::string name(row.name);
        // The tables hold mixed case, so the upper-case name is found only by a search that
        // ignores case.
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
    // Addresses are compared, not codes: the row found must be the one in the table of that very
    // object type.
    for (const HostObjectTypeRow& type : HostObjectTypeIndex)
        for (const HostPropertyRow& row : std::span(type.properties, type.rowCount))
            EXPECT_EQ(FindObjectProperty(type.objectType, row.name), &row) << row.name;
    for (const HostPropertyRow& row : SaveParameterTable)
        EXPECT_EQ(FindScriptParamByName(row.name, ScriptParamKind::Save), &row) << row.name;
}

// A set refuses a code it already holds, so the second row with the same code is the one reported.
TEST(Symbols, KeepOneCodeForEachProperty) {
    std::set<int32_t> codes;
    for (const CodeNameRow& row : PropertyCodeTable)
        EXPECT_TRUE(codes.insert(row.code).second) << row.name;
}

TEST(Symbols, AnswerForWhatTheyDoNotKnow) {
    // Starts at 1 to show that a failed search writes 0. The returned 0 alone wouldn't tell, as a
    // known name can have the code 0 too.
    uint32_t found = 1;
    EXPECT_EQ(HostConstantByName("NoSuchName", &found), 0);
    EXPECT_EQ(found, 0u);
    EXPECT_EQ(DelimiterCodeByName("NoSuchName"), 32);
    EXPECT_EQ(ObjectTypeNameByCode(1000), nullptr);
    EXPECT_EQ(FindScriptParamByName("FileType", 9), nullptr);
    EXPECT_EQ(FindObjectProperty(ObjectType::Session, "FontSize"), nullptr);
    EXPECT_EQ(FindObjectProperty(22, "Name"), nullptr);
    EXPECT_EQ(FindObjectProperty(ObjectType::Session, nullptr), nullptr);
}

TEST(Symbols, SearchTheirTablesInOrder) {
    EXPECT_EQ(HostConstantByName("true"), 1);
    EXPECT_EQ(HostConstantByName("SrEvtComment"), 18);
    uint32_t found = 0;
    // This name is known and its code is 0, so only the second result tells it from an unknown
    // one.
    EXPECT_EQ(ProcessingFlagCodeByName("normal", &found), 0);
    EXPECT_EQ(found, 1u);
    EXPECT_STREQ(ObjectTypeNameByCode(23), "AFrame");
    EXPECT_STREQ(TextItemNameByCode(InlineComponentItem::RubiTextEnd), "RubiTextEnd");

    int32_t objectType = -1;
    // The search by name also gives an object type that has the property. Searches by code and by
    // that type must then end at the same row.
    const HostPropertyRow* fontSize = FindPropertyByName("fontsize", &objectType);
    ASSERT_TRUE(fontSize);
    EXPECT_EQ(fontSize->code, PropertyCode::FontSize);
    EXPECT_EQ(FindPropertyByCode(PropertyCode::FontSize, nullptr), fontSize);
    EXPECT_EQ(FindObjectProperty(objectType, "FontSize"), fontSize);
}

TEST(Symbols, HaveAMessageForEveryError) {
    const std::pair<int32_t, const char*> messages[] = {
        {-2404, "Missing File"}, {-110, "Accept Reject Called On Wrong Preview State"},
        {-1, "Transport"},       {0, "Success"},
        {1, "End of File"},      {-9999, "Unknown Error Code"}};
    // The last pair, -9999, stands for codes without a message, which get a general text instead
    // of null.
    for (auto [code, text] : messages) EXPECT_STREQ(ErrorCodeText(code), text);
    EXPECT_STREQ(StructApiErrorText(0), "Success");
    EXPECT_STREQ(StructApiErrorText(99), "Unknown Error");
}

TEST(Symbols, NameStatusCodesAndFlags) {
    // The code 9999 has no name and is left out: three codes give two names, in the order of the
    // codes.
    int32_t codes[] = {48, 3, 9999};
    const HostIntList statuses = {std::size(codes), codes};
    HostStringList names = OpenStatusNames(&statuses);
    ASSERT_EQ(names.count, 2u);
    EXPECT_STREQ(names.items[0], "FileWasInUse");
    EXPECT_STREQ(names.items[1], "FileAlreadyOpen");
    FreeHostStringList(&names);

    // 5 is 1 + 4, so two names come out, and turning them back into bits has to give 5 again.
    names = AttrFlagsToNameList(5);
    ASSERT_EQ(names.count, 2u);
    EXPECT_STREQ(names.items[1], "IsId");
    EXPECT_EQ(AttrFlagNamesToBits(names), 5u);
    FreeHostStringList(&names);

    // An empty list of codes gives a count of 0 and no array at all.
    const HostIntList none = {0, nullptr};
    names = OpenStatusNames(&none);
    EXPECT_EQ(names.count, 0u);
    EXPECT_EQ(names.items, nullptr);
}

}  // namespace
