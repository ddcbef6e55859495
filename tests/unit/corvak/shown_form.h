// A form on the screen, for tests that use its controls as their user would.
#pragma once

#include "core/windows_api.h"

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

    // 10,000 steps, of which the last may not take much longer than the first.
    template <class Step>
    static void ExpectSteadyPace(Step step) {
        constexpr int32_t part = 2500;
        ULONGLONG times[4];
        for (int32_t i = 0; i < 4; ++i) {
            const ULONGLONG start = GetTickCount64();
            for (int32_t number = 1; number <= part; ++number) step(i * part + number);
            times[i] = GetTickCount64() - start;
        }
        EXPECT_LT(times[3], times[0] * 4 + 100);
    }

    const Object form = New("EFORM", {{"Caption", "Shown form"}, {"Width", 500}, {"Height", 400}});
    HWND window = nullptr;
};
