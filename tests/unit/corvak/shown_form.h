// A form on the screen, for tests that use its controls as their user would.
#pragma once

#include "base/windows_api.h"

#include <gtest/gtest.h>

#include "tests/unit/corvak/fake_engine.h"

class ShownFormTest : public CorvakTest {
  protected:
    ~ShownFormTest() override { fakeEngine.onCall = nullptr; }

    Object Control(const char* type, NamedThings settings = {}) {
        settings.insert(settings.begin(), {"Form", form});
        return New(type, settings);
    }
    void Show() {
        form.Call("ShowModeless");
        window = FindWindowW(L"#32770", L"Shown form");
        ASSERT_TRUE(window);
    }
    void Close() {
        form.Set("CloseForm", 1);
        EXPECT_FALSE(IsWindow(window));
    }
    HWND WindowOf(const Object& control) const {
        return GetDlgItem(window, control["Number"].As<int32_t>());
    }
    // What waits for the message loop.
    static void HandleMessages() {
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) DispatchMessageW(&message);
    }

    // Of the processor, for this program; what others do meanwhile doesn't count.
    static int64_t Milliseconds() {
        FILETIME unused, times[2] = {};
        GetProcessTimes(GetCurrentProcess(), &unused, &unused, &times[0], &times[1]);
        int64_t ticks = 0;
        for (const FILETIME& time : times)
            ticks += static_cast<int64_t>(time.dwHighDateTime) << 32 | time.dwLowDateTime;
        return ticks / 10000;
    }
    // 10,000 steps, of which the last may not take much longer than the first.
    template <class Step>
    static void ExpectSteadyPace(Step step) {
        constexpr int32_t part = 2500;
        int64_t times[4];
        for (int32_t i = 0; i < 4; ++i) {
            const int64_t start = Milliseconds();
            for (int32_t number = 1; number <= part; ++number) step(i * part + number);
            times[i] = Milliseconds() - start;
        }
        EXPECT_LT(times[3], times[0] * 4 + 100);
    }

    const Object form = New("EFORM", {{"Caption", "Shown form"}, {"Width", 500}, {"Height", 400}});
    HWND window = nullptr;
};
