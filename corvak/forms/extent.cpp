#include "corvak/forms/extent.h"

#include <algorithm>

namespace corvak {

static int32_t PercentOf(int32_t available, double percent) {
    return static_cast<int32_t>(available * std::clamp(percent, 0.0, 1.0));
}

void Extent::ComputePlace(int32_t available) {
    switch (place.rule) {
        case Rule::Fixed:
            place.actual = place.fixed;
            break;
        case Rule::FromFarEdge:
            place.actual = available - place.fromFarEdge;
            break;
        case Rule::Percent:
            place.actual = PercentOf(available, place.percent);
            break;
        case Rule::None:
        case Rule::Compute:
            break;
    }
}

void Extent::ComputeSize(int32_t available, int32_t content) {
    switch (size.rule) {
        case Rule::None:
            size.actual = content;
            break;
        case Rule::Fixed:
            size.actual = size.fixed;
            break;
        case Rule::FromFarEdge:
            size.actual = std::max(available - size.fromFarEdge, 0);
            break;
        case Rule::Percent:
            size.actual = PercentOf(available, size.percent);
            break;
        case Rule::Compute:
            break;
    }
    size.actual = Limit(size.actual);
}

int32_t Extent::Limit(int32_t wanted) const {
    if (minimum > 0) wanted = std::max(wanted, minimum);
    if (maximum > 0) wanted = std::min(wanted, maximum);
    return wanted;
}

int32_t Extent::WantedSize(int32_t content) const {
    return Limit(size.rule == Rule::Fixed ? size.fixed : content);
}

}  // namespace corvak
