#include "standin/framemaker/documents/catalogues.h"

#include "host/symbols/numbers.h"
#include "hostkit/metrics.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace HostConstant;

Object& AddNamed(Contents& contents, HostObjectType type, const char* name) {
    Object& object = contents.Make(type);
    object.Set(Name, Value::String(name));
    return object;
}

// ---- Colours: parts of 100 ----

struct ColorRow {
    int32_t reserved;
    const char* name;
    int32_t cyan, magenta, yellow, black;
};
constexpr ColorRow colors[] = {
    {COLORBLACK, "Black", 0, 0, 0, 100},
    {COLORWHITE, "White", 0, 0, 0, 0},
    {COLORRED, "Red", 0, 100, 100, 0},
    {COLORGREEN, "Green", 100, 0, 100, 0},
    {COLORBLUE, "Blue", 100, 100, 0, 0},
    {COLORCYAN, "Cyan", 100, 0, 0, 0},
    {COLORMAGENTA, "Magenta", 0, 100, 0, 0},
    {COLORYELLOW, "Yellow", 0, 0, 100, 0},
    {COLORDARKGREY, "Dark Grey", 0, 0, 0, 66},
    {COLORPALEGREEN, "Pale Green", 40, 0, 40, 0},
    {COLORFORESTGREEN, "Forest Green", 76, 0, 76, 45},
    {COLORROYALBLUE, "Royal Blue", 71, 53, 0, 12},
    {COLORMAUVE, "Mauve", 12, 31, 0, 0},
    {COLORLIGHTSALMON, "Light Salmon", 0, 37, 52, 0},
    {COLORDARKYELLOW, "Dark Yellow", 0, 20, 100, 20},
    {COLORSALMON, "Salmon", 0, 49, 54, 2},
};

void AddColors(Contents& contents) {
    for (const ColorRow& row : colors) {
        Object& color = AddNamed(contents, ObjectType::Color, row.name);
        color.Set(ReservedColor, Value::Integer(row.reserved));
        color.Set(Cyan, Value::Metric(row.cyan * HostOnePoint));
        color.Set(Magenta, Value::Metric(row.magenta * HostOnePoint));
        color.Set(Yellow, Value::Metric(row.yellow * HostOnePoint));
        color.Set(Black, Value::Metric(row.black * HostOnePoint));
    }
}

// ---- Variables of the system ----

struct VariableRow {
    int32_t number;
    const char* name;
    const char* definition;
};
constexpr VariableRow variables[] = {
    {VARCURRENTPAGENUM, "Current Page #", "<$curpagenum>"},
    {VARPAGECOUNT, "Page Count", "<$lastpagenum>"},
    {VARCURRENTDATELONG, "Current Date (Long)", "<$monthname> <$daynum>, <$year>"},
    {VARCURRENTDATESHORT, "Current Date (Short)", "<$monthnum>/<$daynum>/<$shortyear>"},
    {VARMODIFICATIONDATELONG, "Modification Date (Long)", "<$monthname> <$daynum>, <$year>"},
    {VARMODIFICATIONDATESHORT, "Modification Date (Short)", "<$monthnum>/<$daynum>/<$shortyear>"},
    {VARCREATIONDATELONG, "Creation Date (Long)", "<$monthname> <$daynum>, <$year>"},
    {VARCREATIONDATESHORT, "Creation Date (Short)", "<$monthnum>/<$daynum>/<$shortyear>"},
    {VARFILENAMELONG, "Filename (Long)", "<$fullfilename>"},
    {VARFILENAMESHORT, "Filename (Short)", "<$filename>"},
    {VARHEADERFOOTER1, "Running H/F 1", "<$paratext[Title]>"},
    {VARHEADERFOOTER2, "Running H/F 2", "<$paratext[Heading1]>"},
    {VARHEADERFOOTER3, "Running H/F 3", "<$marker1>"},
    {VARHEADERFOOTER4, "Running H/F 4", "<$marker2>"},
    {VARHEADERFOOTER5, "Running H/F 5", ""},
    {VARHEADERFOOTER6, "Running H/F 6", ""},
    {VARHEADERFOOTER7, "Running H/F 7", ""},
    {VARHEADERFOOTER8, "Running H/F 8", ""},
    {VARHEADERFOOTER9, "Running H/F 9", ""},
    {VARHEADERFOOTER10, "Running H/F 10", ""},
    {VARHEADERFOOTER11, "Running H/F 11", ""},
    {VARHEADERFOOTER12, "Running H/F 12", ""},
    {VARHEADERFOOTER13, "Running H/F 13", ""},
    {VARHEADERFOOTER14, "Running H/F 14", ""},
    {VARHEADERFOOTER15, "Running H/F 15", ""},
    {VARHEADERFOOTER16, "Running H/F 16", ""},
    {VARHEADERFOOTER17, "Running H/F 17", ""},
    {VARHEADERFOOTER18, "Running H/F 18", ""},
    {VARTABLECONTINUATION, "Table Continuation", " (Continued)"},
    {VARTABLESHEET, "Table Sheet", " (Sheet <$tblsheetnum> of <$tblsheetcount>)"},
    {VARCHAPTERNUM, "Chapter Number", "<$chapnum>"},
    {VARVOLUMENUM, "Volume Number", "<$volnum>"},
};

void AddVariables(Contents& contents) {
    for (const VariableRow& row : variables) {
        Object& format = AddNamed(contents, ObjectType::VarFmt, row.name);
        format.Set(SystemVar, Value::Integer(row.number));
        format.Set(Fmt, Value::String(row.definition));
    }
}

// ---- Marker types, by the numbers that older documents know them by ----

struct MarkerTypeRow {
    const char* name;
    int32_t oldNumber;
};
constexpr MarkerTypeRow markerTypes[] = {
    {"Index", 2},    {"Comment", 3},   {"Subject", 4},   {"Author", 5},           {"Glossary", 6},
    {"Equation", 7}, {"Hypertext", 8}, {"Cross-Ref", 9}, {"Conditional Text", 10}};

void AddMarkerTypes(Contents& contents) {
    for (const MarkerTypeRow& row : markerTypes) {
        Object& type = AddNamed(contents, ObjectType::MarkerType, row.name);
        type.Set(InvariantName, Value::String(row.name));
        type.Set(OldTypeNum, Value::Integer(row.oldNumber));
        type.Set(Public, Value::Integer(1));
    }
}

// ---- Formats ----

void SetFont(Object& format, HostId black) {
    format.Set(FontSize, Value::Metric(12 * HostOnePoint));
    format.Set(Stretch, Value::Metric(100 * HostOnePoint));
    format.Set(Color, Value::Id(black));
    format.Set(Language, Value::Integer(LANGENGLISH));
}

void AddFormats(Contents& contents) {
    HostId black = contents.First(ObjectType::Color)->id;
    Object& body = AddNamed(contents, ObjectType::PgfFmt, "Body");
    SetFont(body, black);
    body.Set(Leading, Value::Metric(2 * HostOnePoint));
    body.Set(Hyphenate, Value::Integer(1));

    Object& emphasis = AddNamed(contents, ObjectType::CharFmt, "Emphasis");
    SetFont(emphasis, black);
    emphasis.Set(FontAngle, Value::Integer(1));
    emphasis.Set(UseFontAngle, Value::Integer(1));

    AddNamed(contents, ObjectType::CondFmt, "Comment").Set(CondFmtIsShown, Value::Integer(1));

    Object& ruling = AddNamed(contents, ObjectType::RulingFmt, "Thin");
    ruling.Set(RulingPenWidth, Value::Metric(HostOnePoint / 2));
    ruling.Set(RulingLines, Value::Integer(1));

    AddTableFormat(contents).Set(Name, Value::String("Format A"));

    AddNamed(contents, ObjectType::XRefFmt, "Heading & Page")
        .Set(Fmt, Value::String("<$paratext> on page <$pagenum>"));
    AddNamed(contents, ObjectType::GraphicsFmt, "Frame");

    Object& font = AddNamed(contents, ObjectType::CombinedFontDefn, "Combined");
    font.Set(WesternSize, Value::Metric(100 * HostOnePoint));
}

}  // namespace

void FillCatalogues(Contents& contents) {
    AddColors(contents);
    AddFormats(contents);
    AddVariables(contents);
    AddMarkerTypes(contents);
}

}  // namespace framemaker
