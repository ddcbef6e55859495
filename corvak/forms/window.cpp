#include "corvak/forms/window.h"

#include "base/format.h"

namespace corvak {

// ---- Places and sizes ----

template <Axis axis, Measure Extent::*measure, auto part>
static int32_t ReadMeasure(ExtObject& object, Result& result) {
    return result.Set(static_cast<EWindow&>(object).Along(axis).*measure.*part);
}

// The rule that was set last holds.
template <Axis axis, Measure Extent::*which, auto part, Rule rule>
static int32_t WriteMeasure(ExtObject& object, const Value& value) {
    Measure& measure = static_cast<EWindow&>(object).Along(axis).*which;
    if (const int32_t status = value.Get(measure.*part)) return status;
    measure.rule = rule;
    if (rule == Rule::Fixed) measure.actual = measure.fixed;
    return 0;
}

template <Axis axis, Measure Extent::*measure, auto part, Rule rule>
static constexpr Property MeasureRow(const char* name) {
    return {name, ReadMeasure<axis, measure, part>, WriteMeasure<axis, measure, part, rule>};
}

void EWindow::ComputeSize(Axis axis) {
    Along(axis).ComputeSize(Available(axis), Content(axis));
}

RECT EWindow::ActualRectangle() const {
    const Extent &across = Along(Across), &down = Along(Down);
    return {across.place.actual, down.place.actual, across.place.actual + across.size.actual,
            down.place.actual + down.size.actual};
}

// ---- Members ----

static const char* const shown[] = {"Name",
                                    "Caption",
                                    "ToolTipText",
                                    "Top",
                                    "TopLocFromBottom",
                                    "TopLocPercent",
                                    "TopLocCompute",
                                    "Left",
                                    "LeftLocFromRight",
                                    "LeftLocPercent",
                                    "LeftLocCompute",
                                    "Height",
                                    "HeightMinus",
                                    "HeightPercent",
                                    "HeightCompute",
                                    "Width",
                                    "WidthMinus",
                                    "WidthPercent",
                                    "WidthCompute",
                                    "FontName",
                                    "FontSize",
                                    "FontWeight",
                                    "FontAngle",
                                    "FontCharset",
                                    "MinWidth",
                                    "MaxWidth",
                                    "MinHeight",
                                    "MaxHeight",
                                    "ActualTop",
                                    "ActualLeft",
                                    "ActualHeight",
                                    "ActualWidth",
                                    nullptr};

const Property EWindow::properties[] = {
    {"Name", Reads<&EWindow::name_>, Writes<&EWindow::name_>},
    {"Caption", Reads<&EWindow::caption_>, Writes<&EWindow::SetCaption>},
    {"ToolTipText", Reads<&EWindow::toolTipText_>, Writes<&EWindow::toolTipText_>},

    MeasureRow<Down, &Extent::place, &Measure::fixed, Rule::Fixed>("TOP"),
    {"ActualTop", ReadMeasure<Down, &Extent::place, &Measure::actual>},
    MeasureRow<Down, &Extent::place, &Measure::fromFarEdge, Rule::FromFarEdge>("TOPLOCFROMBOTTOM"),
    MeasureRow<Down, &Extent::place, &Measure::percent, Rule::Percent>("TOPLOCPERCENT"),
    MeasureRow<Down, &Extent::place, &Measure::compute, Rule::Compute>("TOPLOCCOMPUTE"),

    MeasureRow<Across, &Extent::place, &Measure::fixed, Rule::Fixed>("LEFT"),
    {"ActualLeft", ReadMeasure<Across, &Extent::place, &Measure::actual>},
    MeasureRow<Across, &Extent::place, &Measure::fromFarEdge, Rule::FromFarEdge>(
        "LEFTLOCFROMRIGHT"),
    MeasureRow<Across, &Extent::place, &Measure::percent, Rule::Percent>("LEFTLOCPERCENT"),
    MeasureRow<Across, &Extent::place, &Measure::compute, Rule::Compute>("LEFTLOCCOMPUTE"),

    MeasureRow<Down, &Extent::size, &Measure::fixed, Rule::Fixed>("HEIGHT"),
    {"ActualHeight", ReadMeasure<Down, &Extent::size, &Measure::actual>},
    MeasureRow<Down, &Extent::size, &Measure::fromFarEdge, Rule::FromFarEdge>("HEIGHTMINUS"),
    MeasureRow<Down, &Extent::size, &Measure::percent, Rule::Percent>("HEIGHTPERCENT"),
    MeasureRow<Down, &Extent::size, &Measure::compute, Rule::Compute>("HEIGHTCOMPUTE"),

    MeasureRow<Across, &Extent::size, &Measure::fixed, Rule::Fixed>("WIDTH"),
    {"ActualWidth", ReadMeasure<Across, &Extent::size, &Measure::actual>},
    MeasureRow<Across, &Extent::size, &Measure::fromFarEdge, Rule::FromFarEdge>("WIDTHMINUS"),
    MeasureRow<Across, &Extent::size, &Measure::percent, Rule::Percent>("WIDTHPERCENT"),
    MeasureRow<Across, &Extent::size, &Measure::compute, Rule::Compute>("WIDTHCOMPUTE"),

    {"FontName", Reads<&EWindow::GetFont<&FontChoice::name>>,
     Writes<&EWindow::SetFont<&FontChoice::name>>},
    {"FontSize", Reads<&EWindow::GetFont<&FontChoice::size>>,
     Writes<&EWindow::SetFont<&FontChoice::size>>},
    {"FontWeight", Reads<&EWindow::GetFont<&FontChoice::weight>>,
     Writes<&EWindow::SetFont<&FontChoice::weight>>},
    {"FontAngle", Reads<&EWindow::GetFont<&FontChoice::angle>>,
     Writes<&EWindow::SetFont<&FontChoice::angle>>},
    {"FontCharset", Reads<&EWindow::GetFont<&FontChoice::charset>>,
     Writes<&EWindow::SetFont<&FontChoice::charset>>},
    {"FontCodePage", Reads<&EWindow::GetFont<&FontChoice::codePage>>,
     Writes<&EWindow::SetFont<&FontChoice::codePage>>},

    {"ForegroundColor", Reads<&EWindow::GetColour<&EWindow::foreground_>>,
     Writes<&EWindow::SetColour<&EWindow::foreground_>>},
    {"BackgroundColor", Reads<&EWindow::GetColour<&EWindow::background_>>,
     Writes<&EWindow::SetColour<&EWindow::background_>>},

    {"MinWidth", Reads<&EWindow::GetLimit<Across, &Extent::minimum>>,
     Writes<&EWindow::SetLimit<Across, &Extent::minimum>>},
    {"MaxWidth", Reads<&EWindow::GetLimit<Across, &Extent::maximum>>,
     Writes<&EWindow::SetLimit<Across, &Extent::maximum>>},
    {"MinHeight", Reads<&EWindow::GetLimit<Down, &Extent::minimum>>,
     Writes<&EWindow::SetLimit<Down, &Extent::minimum>>},
    {"MaxHeight", Reads<&EWindow::GetLimit<Down, &Extent::maximum>>,
     Writes<&EWindow::SetLimit<Down, &Extent::maximum>>},
};
const Members EWindow::members{properties, {}, shown};

int32_t EWindow::SetCaption(const std::string& caption) {
    caption_ = caption;
    ApplyCaption();
    return 0;
}

template <EWindow::Colour EWindow::*colour>
void EWindow::SetColour(int32_t value) {
    this->*colour = {value, false};
    if (HWND window = GetWindow()) InvalidateRect(window, nullptr, true);
}

// ---- Dumps ----

void PrintLine(const std::string& line) {
    HostPrintText(line);
    HostPrintText("\n");
}

namespace {
// How a measure is written, by its rule. What is computed isn't written.
struct MeasureTexts {
    const char *none, *fixed, *fromFarEdge, *percent;
};
}  // namespace

static std::string Describe(const Measure& measure, const MeasureTexts& texts) {
    switch (measure.rule) {
        case Rule::None:
            return texts.none + std::string(" ");
        case Rule::Fixed:
            return FormatText("%s(%d) ", texts.fixed, measure.fixed);
        case Rule::FromFarEdge:
            return FormatText("%s(%d) ", texts.fromFarEdge, measure.fromFarEdge);
        case Rule::Percent:
            return FormatText("%s(%1.3f) ", texts.percent, measure.percent);
        case Rule::Compute:
            break;
    }
    return "";
}

std::string EWindow::DescribeLayout(int32_t indent) const {
    const Extent &across = Along(Across), &down = Along(Down);
    return std::string(indent, ' ') + ClassName() + "{\"" + caption_ + "\"}" +
           FormatText("(%d,%d,%d,%d) ", across.place.actual, down.place.actual, across.size.actual,
                      down.size.actual) +
           Describe(across.place, {"NoLeft", "Left", "LeftLocFromRight", "LeftLocPercent"}) +
           Describe(down.place, {"NoTop", "Top", "TopLocFromBottom", "TopLocPercent"}) +
           Describe(across.size, {"WidthFromContent", "Width", "WidthMinus", "WidthPercent"}) +
           Describe(down.size, {"HeightFromContent", "Height", "HeightMinus", "HeightPercent"});
}

}  // namespace corvak
