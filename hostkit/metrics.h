// Arithmetic on metrics: lengths in fixed point, 65536 a point. Products and quotients are computed
// in 64 bits and wrap to 32, as the host's own do.
#pragma once

#include <cstdint>

#include "hostkit/records.h"

inline constexpr HostMetric HostOnePoint = 65536;

// value * multiplier / divisor, toward zero; 0 when the divisor is 0.
constexpr HostMetric HostMultiplyDivide(HostMetric value, int32_t multiplier, int32_t divisor) {
    return divisor ? static_cast<HostMetric>(int64_t{value} * multiplier / divisor) : 0;
}

// The host reckons points in single precision, and so do the numbers that scripts see.
constexpr double HostMetricToPoints(HostMetric metric) {
    return static_cast<float>(metric) * (1.0f / HostOnePoint);
}
