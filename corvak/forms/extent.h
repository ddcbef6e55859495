// Where a window begins and how large it is, along one of its two axes: what a script asked for,
// and what the last layout made of it.
#pragma once

#include <cstdint>
#include <string>

namespace corvak {

enum Axis { Across, Down };

enum class Rule : int32_t {
    None,  // the place stays as it is; the size is that of the content
    Fixed,
    FromFarEdge,  // what is left of the size around it
    Percent,
    Compute,  // a text for scripts to keep; the layout leaves the measure alone
};

struct Measure {
    Rule rule = Rule::None;
    int32_t actual = 0;
    int32_t fixed = 0;
    int32_t fromFarEdge = 0;
    double percent = 0;  // 1 for the whole
    std::string compute;
};

struct Extent {
    Measure place;
    Measure size;
    int32_t minimum = 0;  // no limits while they are 0
    int32_t maximum = 0;

    // `available` is the size of what the window stands in.
    void ComputePlace(int32_t available);
    void ComputeSize(int32_t available, int32_t content);
    int32_t Limit(int32_t size) const;
    // The size for a container that wants to know before anything is placed.
    int32_t WantedSize(int32_t content) const;
};

}  // namespace corvak
