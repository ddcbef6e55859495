/*
 * Sizes and places the children of a panel and works out how much room they want. Arrange picks
 * one of two methods; each first has the children compute their sizes and finds the largest on
 * either axis, then writes final sizes and places into their extents. In a line, AlignLine turns
 * the room left over into a start and a gap. WantedSize works from the children's wishes instead.
 */
#include "corvak/forms/arrangement.h"

#include <algorithm>

#include "corvak/forms/control.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

static constexpr Axis axes[] = {Across, Down};

static Axis Other(Axis axis) {
    return axis == Across ? Down : Across;
}

void Arrangement::Arrange(std::span<EControl* const> children, int32_t width,
                          int32_t height) const {
    // Indexed by Axis, so the width has to stand at Across and the height at Down.
    const int32_t panel[2] = {width, height};
    if (orientation == Orientation::Direct)
        ArrangeDirect(children, panel);
    else
        ArrangeLine(children, panel);
}

// ---- Each child where it says ----

static void AlignInPanel(Alignment align, int32_t panel, EControl& child, Axis axis) {
    // In a panel of 200, a child of 50 goes to 150 for Far and to 75 for Center or Fill. One
    // larger than the panel goes to 0 for Far and otherwise keeps its place.
    const int32_t room = panel - child.CoveredSize(axis);
    int32_t& place = child.Along(axis).place.actual;
    if (align == Alignment::Far)
        place = std::max(room, 0);
    else if (align != Alignment::Near && room > 0)
        place = room / 2;
}

void Arrangement::ArrangeDirect(std::span<EControl* const> children,
                                const int32_t (&panel)[2]) const {
    // Two passes are needed, as the largest size is known only once every child has computed its
    // own. Hidden children count here, unlike in a line.
    int32_t largest[2] = {};
    for (EControl* child : children)
        for (const Axis axis : axes) {
            child->ComputeSize(axis);
            largest[axis] = std::max(largest[axis], child->CoveredSize(axis));
        }
    for (EControl* child : children) {
        const auto isPlaced = [&](Axis axis) {
            return child->Along(axis).place.rule != Rule::None;
        };
        // A control that says nothing stays where it is.
        if (!isPlaced(Across) && !isPlaced(Down)) continue;
        for (const Axis axis : axes) {
            Extent& extent = child->Along(axis);
            // A drop-down box that is made higher would only drop down further.
            const bool keepsSize = axis == Down && child->TypeId() == ExtTypeId::DropDownBox;
            if (HasSameSizes(axis) && !keepsSize) extent.size.actual = largest[axis];
            // A child that sets its place on one axis only is aligned by the panel on the other.
            if (isPlaced(axis))
                child->ComputePlace(axis);
            else
                AlignInPanel(Align(axis), panel[axis], *child, axis);
        }
    }
}

// ---- One after the other ----

namespace {
// Where a line of children begins, and what lies between them.
struct Line {
    int32_t begin;
    int32_t gap;
};
}  // namespace

// `room` is what the children leave free, `gaps` what lies between them unless they fill the line.
// Stored forms rely on these differences between rows and columns: in a row only a filled line
// begins behind the margin, in a column only the first child moves to fill it.
static Line AlignLine(const Arrangement& panel, Axis axis, int32_t room, int32_t gaps,
                      int32_t children) {
    const int32_t margin = panel.NearMargin(axis);
    const int32_t offset = axis == Across ? 0 : margin;
    // Further on, the last child would stick out.
    const int32_t last = std::max(margin + room - gaps, margin);
    // With a margin of 10, a room of 100, two children and a spacing of 5, Far begins a row at 100
    // and a column at 105, where last stops it. Fill begins both at 10 + 100 / 3 = 43, with gaps
    // of 33 in the row and 5 in the column. std::clamp needs ordered bounds, so last is at least
    // margin.
    switch (panel.Align(axis)) {
        case Alignment::Fill: {
            const int32_t part = room / (children + 1);
            return {margin + part, axis == Across ? part : panel.spacing};
        }
        case Alignment::Far:
            return {std::clamp(offset + room, margin, last), panel.spacing};
        case Alignment::Center:
            return {std::clamp(offset + room / 2, margin, last), panel.spacing};
        case Alignment::Near:
            break;
    }
    return {margin, panel.spacing};
}

// The place of one child across the line.
static int32_t AlignBesideLine(const Arrangement& panel, Axis axis, int32_t panelSize,
                               int32_t size) {
    const int32_t margin = panel.NearMargin(axis);
    // Negative for a child that does not fit between the margins, which then ends up at the near
    // one. A size of 30 in 100 with margins of 10 leaves 50: Far gives 50 across and 60 down.
    const int32_t room = panelSize - panel.FarMargin(axis) - margin - size;
    const int32_t offset = axis == Across ? 0 : margin;
    switch (panel.Align(axis)) {
        case Alignment::Far:
            return std::max(offset + room, margin);
        case Alignment::Center:
            return std::max(offset + room / 2, margin);
        case Alignment::Fill:
        case Alignment::Near:
            break;
    }
    return margin;
}

void Arrangement::ArrangeLine(std::span<EControl* const> children,
                              const int32_t (&panel)[2]) const {
    const Axis along = orientation == Orientation::Row ? Across : Down;
    const Axis beside = Other(along);
    int32_t largest[2] = {};
    for (EControl* child : children)
        for (const Axis axis : axes) {
            if (!child->IsVisible()) continue;
            child->ComputeSize(axis);
            largest[axis] = std::max(largest[axis], child->CoveredSize(axis));
        }

    const auto covered = [&](const EControl& child, Axis axis) {
        return HasSameSizes(axis) ? largest[axis] : child.CoveredSize(axis);
    };
    int32_t taken = 0, visible = 0;
    for (EControl* child : children) {
        if (!child->IsVisible()) continue;
        ++visible;
        for (const Axis axis : axes) {
            int32_t& size = child->Along(axis).size.actual;
            size = std::max(size, covered(*child, axis));
        }
        taken += covered(*child, along);
    }

    const int32_t room = panel[along] - FarMargin(along) - NearMargin(along) - taken;
    const int32_t gaps = std::max(visible - 1, 0) * spacing;
    Line line = AlignLine(*this, along, room, gaps, static_cast<int32_t>(children.size()));
    for (EControl* child : children) {
        if (!child->IsVisible()) continue;
        // A filled line short of room can begin below 0. In a row with a room of -90, a margin of
        // 10 and two children of 100, it begins at -20: the first child keeps its place, but the
        // line still moves on and the second goes to 50.
        if (line.begin >= 0) child->Along(along).place.actual = line.begin;
        line.begin += covered(*child, along) + line.gap;
        child->Along(beside).place.actual =
            AlignBesideLine(*this, beside, panel[beside], covered(*child, beside));
    }
}

// ---- The size of all ----

int32_t Arrangement::WantedSize(std::span<EControl* const> children, Axis axis) const {
    const bool isDirect = orientation == Orientation::Direct;
    const bool isAlong = orientation == (axis == Across ? Orientation::Row : Orientation::Column);
    int32_t sum = 0, largest = isDirect && axis == Across ? 50 : 0;
    for (const EControl* child : children) {
        if (!isDirect && !child->IsVisible()) continue;
        const Extent& extent = child->Along(axis);
        int32_t size = extent.WantedSize(child->Content(axis));
        // A fixed place counts as well, since the panel has to reach the child's far edge: a size
        // of 80 at 20 wants 100.
        if (isDirect && extent.place.rule == Rule::Fixed) size += extent.place.fixed;
        sum += size;
        largest = std::max(largest, size);
    }
    const int32_t margins = NearMargin(axis) + FarMargin(axis);
    // Sizes add up only along a line. Three visible children of 20, 30 and 40 with a spacing of 5
    // want 90 + 10, or 120 + 10 if they share one size.
    if (!isAlong) return margins + largest;
    const int32_t count = static_cast<int32_t>(children.size());
    return margins + (count - 1) * spacing + (HasSameSizes(axis) ? largest * count : sum);
}

}  // namespace corvak
