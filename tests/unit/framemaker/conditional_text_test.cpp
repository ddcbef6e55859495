// Conditions, text insets and unused formats, called as the engine calls the host.
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

class ConditionalText : public DocumentFixture {
  protected:
    void SetUp() override {
        DocumentFixture::SetUp();
        one = HostNewNamedObject(document, ObjectType::CondFmt, "One");
        other = HostNewNamedObject(document, ObjectType::CondFmt, "Other");
        HostAddText(document, {first, 0}, "plain ONE other BOTH");
        Tag(6, 10, {one});
        Tag(10, 16, {other});
        Tag(16, 20, {one, other});
    }
    void Tag(int32_t begin, int32_t end, std::vector<HostId> conditions) {
        HostPropVal entry = Conditions(conditions);
        HostSetTextProperty(document, {{first, begin}, {first, end}}, entry);
    }
    static HostPropVal Conditions(std::vector<HostId>& conditions) {
        HostPropVal entry{{InCond, nullptr}, {.type = DataType::Ints}};
        entry.value.ints = {static_cast<uint32_t>(conditions.size()),
                            reinterpret_cast<int32_t*>(conditions.data())};
        return entry;
    }
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }

    HostId one = 0;
    HostId other = 0;
};

TEST_F(ConditionalText, DeletedConditionsTakeTheirTextAlong) {
    struct Case {
        int32_t action;
        const char* answer;  // to the question that is asked
        int32_t result;
        const char* text;
    };
    for (const Case& each :
         {Case{2, "", 0, "plain other BOTH"}, Case{1, "", 0, "plain ONE other BOTH"},
          Case{0, "0", 0, "plain ONE other BOTH"}, Case{0, "1", 0, "plain other BOTH"},
          Case{0, "2", HostErrors::Canceled, "plain ONE other BOTH"},
          Case{3, "", HostErrors::BadParameter, "plain ONE other BOTH"}}) {
        TearDown();
        SetUp();
        if (*each.answer) session.answers.Queue(framemaker::Dialog::Alert, each.answer);
        EXPECT_EQ(HostDeleteConditionTag(document, one, each.action), each.result);
        EXPECT_EQ(TextOf(first), each.text);
        EXPECT_EQ(HostIsValidObject(document, one), each.result != 0);
    }
}

TEST_F(ConditionalText, DeletedConditionsTakeTheirRowsAlong) {
    HostId table = HostNewTable(document, "", 1, 2, 0, 0, {first, 0});
    HostId top = Get(table, FirstRowInTbl);
    std::vector<HostId> ids{one};
    HostPropVal entry = Conditions(ids);
    HostSetInts(document, top, InCond, entry.value.ints);
    HostDeleteConditionTag(document, one, 2);
    EXPECT_EQ(HostGetInt(document, table, TblNumRows), 1);
    ids = {other};
    HostSetInts(document, Get(table, FirstRowInTbl), InCond, entry.value.ints);
    HostDeleteConditionTag(document, other, 2);
    EXPECT_EQ(HostIsValidObject(document, table), 0);
}

TEST_F(ConditionalText, TextInsets) {
    HostId inset = HostNewAnchoredObject(document, ObjectType::TiApiClient, {first, 6});
    EXPECT_EQ(Get(document, FirstTiInDoc), inset);
    HostAddText(document, {first, 7}, "inset\ntext ");
    EXPECT_EQ(TextFrom(first), "plain inset|text ONE other BOTH");
    EXPECT_EQ(HostDeleteTextInsetContents(document, inset), 0);
    EXPECT_EQ(TextFrom(first), "plain ONE other BOTH");
    HostAddText(document, {first, 7}, "new ");
    EXPECT_EQ(HostConvertTextInsetToText(document, inset), 0);
    EXPECT_EQ(HostIsValidObject(document, inset), 0);
    EXPECT_EQ(TextFrom(first), "plain new ONE other BOTH");
    HostTextItemList items = HostGetTextItems(document, first, TextItemType::TextInsetBegin, 0);
    EXPECT_EQ(items.count, 0u);
    EXPECT_EQ(HostConvertTextInsetToText(document, first), HostErrors::BadObjId);
}

TEST_F(ConditionalText, UnusedFormats) {
    HostId unused = HostNewNamedObject(document, ObjectType::CondFmt, "Unused");
    HostId heading = HostNewNamedObject(document, ObjectType::PgfFmt, "Heading");
    HostId note = HostNewNamedObject(document, ObjectType::PgfFmt, "Note");
    HostSetString(document, first, Name, "Heading");
    for (HostObjectType type : {ObjectType::CondFmt, ObjectType::PgfFmt, ObjectType::Color,
                                ObjectType::VarFmt, ObjectType::Pgf})
        EXPECT_EQ(HostDeleteUnusedFormats(document, type), 0);
    EXPECT_EQ(HostIsValidObject(document, unused), 0);
    EXPECT_EQ(HostIsValidObject(document, note), 0);
    for (HostId used : {one, other, heading, first, Get(document, FirstColorInDoc),
                        Get(document, FirstVarFmtInDoc)})
        EXPECT_EQ(HostIsValidObject(document, used), 1);
}

}  // namespace
