/*
 * Reads a picture's width and height in dots from the first bytes of its file, picking the layout
 * by the marks with which the format begins, and turns them into lengths for the inset and its
 * frame. Bytes beyond the end count as 0 and unknown formats give 0 by 0; with either side 0 both
 * objects keep the sizes they have.
 */
#include "standin/framemaker/files/picture_size.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "host/symbols/numbers.h"
#include "hostkit/metrics.h"

namespace framemaker {

namespace {

struct Dots {
    int64_t width = 0;
    int64_t height = 0;
};

// 0 beyond the end.
int64_t NumberAt(std::string_view file, size_t at, size_t size, bool isHighFirst) {
    if (at + size > file.size()) return 0;
    int64_t number = 0;
    for (size_t i = 0; i < size; ++i)
        number = number << 8 | static_cast<uint8_t>(file[at + (isHighFirst ? i : size - 1 - i)]);
    return number;
}

// Segments, each with its length, until one that begins a picture.
Dots DotsOfJpeg(std::string_view file) {
    // Passes the two bytes that open the file. A segment's length counts its own two bytes but not
    // the marker's, hence the 2 added at each step. Past the end NumberAt gives 0, which ends the
    // loop.
    size_t at = 2;
    while (NumberAt(file, at, 1, true) == 0xFF) {
        const int64_t kind = NumberAt(file, at + 1, 1, true);
        // C4, C8 and CC lie in the same range but aren't frame headers, so they carry no size.
        const bool isPicture =
            (kind & 0xF0) == 0xC0 && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (isPicture) return {NumberAt(file, at + 7, 2, true), NumberAt(file, at + 5, 2, true)};
        at += 2 + NumberAt(file, at + 2, 2, true);
    }
    return {};
}

Dots DotsOf(std::string_view file) {
    if (file.starts_with("\x89PNG"))
        return {NumberAt(file, 16, 4, true), NumberAt(file, 20, 4, true)};
    if (file.starts_with("GIF8")) return {NumberAt(file, 6, 2, false), NumberAt(file, 8, 2, false)};
    if (file.starts_with("BM"))  // a negative height: its first line comes first
        return {NumberAt(file, 18, 4, false),
                std::abs(int64_t{static_cast<int32_t>(NumberAt(file, 22, 4, false))})};
    return file.starts_with("\xFF\xD8") ? DotsOfJpeg(file) : Dots{};
}

Value LengthOf(int64_t dots, int32_t dpi) {
    // 300 dots at 150 dpi make 300 * 72 / 150 = 144 points. Multiplying first keeps the fraction,
    // and what HostMetric can't hold is cut to its largest value.
    constexpr int64_t most = std::numeric_limits<HostMetric>::max();
    return Value::Metric(
        static_cast<HostMetric>(std::min(dots * 72 * HostOnePoint / (dpi > 0 ? dpi : 72), most)));
}

}  // namespace

void TakeSizeOfPicture(Contents& contents, Object& inset, std::string_view file, int32_t dpi) {
    const Dots dots = DotsOf(file);
    if (!dots.width || !dots.height) return;
    for (Object* object : {&inset, contents.Find(inset.Id(PropertyCode::FrameParent))}) {
        object->Set(PropertyCode::Width, LengthOf(dots.width, dpi));
        object->Set(PropertyCode::Height, LengthOf(dots.height, dpi));
    }
}

}  // namespace framemaker
