// What the user chose for printing, kept from one time to the next.
#pragma once

#include <cstdint>

struct PageSetup {
    PageSetup() = default;
    PageSetup(const PageSetup&) = delete;
    PageSetup& operator=(const PageSetup&) = delete;
    ~PageSetup();

    // Thousandths of an inch, or hundredths of a millimetre where these are in use. All 0: as the
    // printer has them.
    int32_t left = 0, top = 0, right = 0, bottom = 0;
    void* printerMode = nullptr;  // global blocks of the system
    void* printerNames = nullptr;
};
