// Every chain of objects that scripts can loop over, in a document that has all of them.
#include "hostkit/error_word.h"
#include "tests/unit/framemaker/document_fixture.h"

namespace {

using namespace PropertyCode;

class Chains : public DocumentFixture {
  protected:
    void SetUp() override {
        DocumentFixture::SetUp();
        HostAddText(document, {first, 0}, "text");
        flow = Get(document, MainFlowInDoc);
        textFrame = Get(flow, FirstTextFrameInFlow);
        column = Get(textFrame, FirstSubCol);
        table = HostNewTable(document, "", 2, 2, 0, 0, {first, 1});
        row = Get(table, FirstRowInTbl);
        cell = Get(row, FirstCellInRow);
        for (HostId place : {first, cell}) {
            note = HostNewAnchoredObject(document, ObjectType::Fn, {place, 0});
            HostNewAnchoredObject(document, ObjectType::Fn, {place, 0});
        }
        for (HostObjectType type : {ObjectType::AFrame, ObjectType::Marker})
            HostNewAnchoredObject(document, type, {first, 0});
        HostNewAnchoredFormattedObject(document, ObjectType::Var, "Page Count", {first, 0});
        HostNewAnchoredFormattedObject(document, ObjectType::XRef, "Heading & Page", {first, 0});
        for (HostObjectType type : {ObjectType::ElementDef, ObjectType::FmtChangeList})
            HostNewNamedObject(document, type, "Part");
        HostId definition = HostGetNamedObject(document, ObjectType::ElementDef, "Part");
        element = HostNewElement(document, definition, {first, 0});
        HostNewElement(document, definition, {first, 1});
    }
    HostId Get(HostId object, HostProperty property) {
        return HostGetId(document, object, property);
    }

    HostId flow, textFrame, column, table, row, cell, note, element;
};

TEST_F(Chains, LeadToObjectsOfTheirTypeAndEnd) {
    struct Case {
        HostObjectType type;
        HostId holder;
        HostProperty first, next;
    };
    const Case cases[] = {
        {ObjectType::Pgf, document, FirstPgfInDoc, NextPgfInDoc},
        {ObjectType::MarkerType, document, FirstMarkerTypeInDoc, NextMarkerTypeInDoc},
        {ObjectType::Marker, document, FirstMarkerInDoc, NextMarkerInDoc},
        {ObjectType::Var, document, FirstVarInDoc, NextVarInDoc},
        {ObjectType::VarFmt, document, FirstVarFmtInDoc, NextVarFmtInDoc},
        {ObjectType::XRef, document, FirstXRefInDoc, NextXRefInDoc},
        {ObjectType::XRefFmt, document, FirstXRefFmtInDoc, NextXRefFmtInDoc},
        {ObjectType::Fn, document, FirstFnInDoc, NextFnInDoc},
        {ObjectType::Tbl, document, FirstTblInDoc, NextTblInDoc},
        {ObjectType::Flow, document, FirstFlowInDoc, NextFlowInDoc},
        {ObjectType::PgfFmt, document, FirstPgfFmtInDoc, NextPgfFmtInDoc},
        {ObjectType::CharFmt, document, FirstCharFmtInDoc, NextCharFmtInDoc},
        {ObjectType::CondFmt, document, FirstCondFmtInDoc, NextCondFmtInDoc},
        {ObjectType::TblFmt, document, FirstTblFmtInDoc, NextTblFmtInDoc},
        {ObjectType::RulingFmt, document, FirstRulingFmtInDoc, NextRulingFmtInDoc},
        {ObjectType::Color, document, FirstColorInDoc, NextColorInDoc},
        {ObjectType::BodyPage, document, FirstBodyPageInDoc, PageNext},
        {ObjectType::MasterPage, document, FirstMasterPageInDoc, PageNext},
        {ObjectType::RefPage, document, FirstRefPageInDoc, PageNext},
        {ObjectType::CombinedFontDefn, document, FirstCombinedFontDefnInDoc,
         NextCombinedFontDefnInDoc},
        {ObjectType::ElementDef, document, FirstElementDefInDoc, NextElementDefInDoc},
        {ObjectType::FmtChangeList, document, FirstFmtChangeListInDoc, NextFmtChangeListInDoc},
        {ObjectType::Pgf, cell, FirstPgf, NextPgfInFlow},
        {ObjectType::Pgf, note, FirstPgf, NextPgfInFlow},
        {ObjectType::Pgf, column, FirstPgf, NextPgfInFlow},
        {ObjectType::Pgf, textFrame, FirstPgf, NextPgfInFlow},
        {ObjectType::AFrame, textFrame, FirstAFrame, NextAFrame},
        {ObjectType::AFrame, column, FirstAFrame, NextAFrame},
        {ObjectType::Fn, column, FirstFn, NextFn},
        {ObjectType::Fn, table, FirstFn, NextFn},
        {ObjectType::Fn, textFrame, FirstFn, NextFn},
        {ObjectType::Cell, textFrame, FirstCell, NextCell},
        {ObjectType::Cell, column, FirstCell, NextCell},
        {ObjectType::SubCol, textFrame, FirstSubCol, NextSubCol},
        {ObjectType::TextFrame, flow, FirstTextFrameInFlow, NextTextFrameInFlow},
        {ObjectType::Cell, row, FirstCellInRow, NextCellInRow},
        {ObjectType::Row, table, FirstRowInTbl, NextRowInTbl},
        {ObjectType::Element, element, FirstChildElement, NextSiblingElement},
    };
    for (const Case& one : cases) {
        int steps = 0;
        for (HostId id = Get(one.holder, one.first); id && steps < 1000; id = Get(id, one.next)) {
            EXPECT_EQ(HostTypeOf(id), one.type);
            ++steps;
        }
        EXPECT_TRUE(steps > 0 && steps < 1000) << one.type << " in " << HostTypeOf(one.holder);
        EXPECT_EQ(HostError(), 0);
    }
}

}  // namespace
