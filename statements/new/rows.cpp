#include "host/symbols/numbers.h"
#include "statements/new/makers.h"
#include "statements/new_rows.h"
#include "statements/open_close.h"

namespace {

int32_t NewFile(THRSTR* run, ZymCommand* command, int32_t) {
    return ExecOpenCommand(run, command, true);
}

constexpr NewRow Rows[] = {
    {"Document", NewFile},
    {"Doc", NewFile},
    {"TextFile", NewFile},
    {"Xml", NewXmlDocument},

    {"Variable", NewHostObject, ObjectType::Var},
    {"Var", NewHostObject, ObjectType::Var},
    {"CrossReference", NewHostObject, ObjectType::XRef},
    {"CrossRef", NewHostObject, ObjectType::XRef},
    {"XReference", NewHostObject, ObjectType::XRef},
    {"XRef", NewHostObject, ObjectType::XRef},
    {"Table", NewHostObject, ObjectType::Tbl},
    {"TableRows", NewHostObject, ObjectType::Row},
    {"TableCols", NewHostObject, ObjectType::Cell},
    {"AFrame", NewHostObject, ObjectType::AFrame},
    {"AnchoredFrame", NewHostObject, ObjectType::AFrame},
    {"Footnote", NewHostObject, ObjectType::Fn},
    {"Marker", NewHostObject, ObjectType::Marker},
    {"MarkerType", NewHostObject, ObjectType::MarkerType},
    {"TiApiClient", NewHostObject, ObjectType::TiApiClient},
    {"InlineComponent", NewHostObject, ObjectType::InlineComponent},
    {"Paragraph", NewHostObject, ObjectType::Pgf},
    {"Pgf", NewHostObject, ObjectType::Pgf},

    {"Arc", NewHostObject, ObjectType::Arc},
    {"Ellipse", NewHostObject, ObjectType::Ellipse},
    {"Flow", NewHostObject, ObjectType::Flow},
    {"Group", NewHostObject, ObjectType::Group},
    {"Inset", NewHostObject, ObjectType::Inset},
    {"Line", NewHostObject, ObjectType::Line},
    {"Math", NewHostObject, ObjectType::Math},
    {"MathML", NewHostObject, ObjectType::MathML},
    {"Polyline", NewHostObject, ObjectType::Polyline},
    {"Polygon", NewHostObject, ObjectType::Polygon},
    {"Rectangle", NewHostObject, ObjectType::Rectangle},
    {"RoundRect", NewHostObject, ObjectType::RoundRect},
    {"TextFrame", NewHostObject, ObjectType::TextFrame},
    {"TextLine", NewHostObject, ObjectType::TextLine},
    {"UnanchoredFrame", NewHostObject, ObjectType::UFrame},

    {"CharacterFormat", NewHostObject, ObjectType::CharFmt},
    {"CharFmt", NewHostObject, ObjectType::CharFmt},
    {"Color", NewHostObject, ObjectType::Color},
    {"ConditionFormat", NewHostObject, ObjectType::CondFmt},
    {"CondFmt", NewHostObject, ObjectType::CondFmt},
    {"ParagraphFormat", NewHostObject, ObjectType::PgfFmt},
    {"PgfFmt", NewHostObject, ObjectType::PgfFmt},
    {"RulingFormat", NewHostObject, ObjectType::RulingFmt},
    {"TableFormat", NewHostObject, ObjectType::TblFmt},
    {"TblFmt", NewHostObject, ObjectType::TblFmt},
    {"VariableFormat", NewHostObject, ObjectType::VarFmt},
    {"VarFmt", NewHostObject, ObjectType::VarFmt},
    {"XRefFormat", NewHostObject, ObjectType::XRefFmt},
    {"XRefFmt", NewHostObject, ObjectType::XRefFmt},
    {"GraphicsFmt", NewHostObject, ObjectType::GraphicsFmt},
    {"AttrCondExpr", NewHostObject, ObjectType::AttrCondExpr},
    {"MasterPage", NewHostObject, ObjectType::MasterPage},
    {"ReferencePage", NewHostObject, ObjectType::RefPage},
    {"BodyPage", NewHostObject, ObjectType::BodyPage},

    {"ElementDef", NewHostObject, ObjectType::ElementDef},
    {"Element", NewHostObject, ObjectType::Element},
    {"FormatRule", NewHostObject, ObjectType::FmtRule},
    {"FormatRuleClause", NewHostObject, ObjectType::FmtRuleClause},
    {"FormatChangeList", NewHostObject, ObjectType::FmtChangeList},

    {"Book", NewHostObject, ObjectType::Book},
    {"BookComponent", NewHostObject, ObjectType::BookComponent},

    {"Text", NewTextCommand},
    {"Menu", NewMenuObject, ObjectType::Menu},
    {"Command", NewMenuObject, ObjectType::Command},
    {"MenuItemSeparator", NewMenuObject, ObjectType::MenuItemSeparator},

    {"Rubi", nullptr},
    {"CombinedFontDef", nullptr},
    {"KeyCatalog", nullptr},
};

}  // namespace

const std::span<const NewRow> NewHostObjectRows = Rows;
