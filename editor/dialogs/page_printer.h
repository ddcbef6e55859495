// Puts a text on pages, whatever the device is: a printer, or a picture in memory.
#pragma once

#include <cstdint>
#include <optional>
#include <utility>

class DialogOwner;
struct HDC__;
struct tagRECT;

struct PrintedPages {
    int32_t start, end;  // of the text
    std::optional<std::pair<int32_t, int32_t>> range;
};

// The margins are told in the device's pixels. Answers the number of pages that were printed.
int32_t PrintPages(DialogOwner& editor, HDC__* device, const tagRECT& margins,
                   const PrintedPages& pages);
