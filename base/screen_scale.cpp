#include "base/screen_scale.h"

#include <algorithm>

#include "base/windows_api.h"

static constexpr int32_t scriptDots = 96;

// Windows keeps the number as long as the program runs.
static int32_t ScreenDots() {
    static const int32_t dots = std::max<int32_t>(GetDpiForSystem(), scriptDots);
    return dots;
}

int32_t ToScreen(int32_t size) {
    return MulDiv(size, ScreenDots(), scriptDots);
}

int32_t ToScript(int32_t size) {
    return MulDiv(size, scriptDots, ScreenDots());
}
