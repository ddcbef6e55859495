// How a panel places what is in it. Pure arithmetic: windows follow afterwards.
#pragma once

#include <cstdint>
#include <span>

#include "corvak/forms/extent.h"

namespace corvak {

class EControl;

enum class Orientation : int32_t { Direct, Row, Column };
// To the left or the top, to the right or the bottom ...
enum class Alignment : int32_t { Near = 1, Far, Center, Fill };

struct Arrangement {
    Orientation orientation = Orientation::Direct;
    Alignment alignAcross = Alignment::Near;
    Alignment alignDown = Alignment::Near;
    int32_t spacing = 2;
    int32_t leftMargin = 2;
    int32_t topMargin = 2;
    int32_t rightMargin = 2;
    int32_t bottomMargin = 2;
    bool sameWidths = false;
    bool sameHeights = false;

    // Gives every child its place and size in a panel that is `width` times `height` large.
    void Arrange(std::span<EControl* const> children, int32_t width, int32_t height) const;
    // The size that the children need.
    int32_t WantedSize(std::span<EControl* const> children, Axis axis) const;

    // The settings along one of the axes.
    Alignment Align(Axis axis) const { return axis == Across ? alignAcross : alignDown; }
    int32_t NearMargin(Axis axis) const { return axis == Across ? leftMargin : topMargin; }
    int32_t FarMargin(Axis axis) const { return axis == Across ? rightMargin : bottomMargin; }
    bool HasSameSizes(Axis axis) const { return axis == Across ? sameWidths : sameHeights; }

  private:
    void ArrangeDirect(std::span<EControl* const> children, const int32_t (&panel)[2]) const;
    void ArrangeLine(std::span<EControl* const> children, const int32_t (&panel)[2]) const;
};

}  // namespace corvak
