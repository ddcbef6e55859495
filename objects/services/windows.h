// Top-level windows and their messages. A window's handle is a number for scripts; 0 is none.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>

// The first window with that title, or whose title begins so.
int32_t FindWindowByTitle(const std::string& title, bool ignoresCase, bool isPrefix);
// Nothing without a window, or for an unknown name of a message.
std::optional<int32_t> SendMessageToWindow(int32_t window, const std::string& message,
                                           int32_t wParam, int32_t lParam);
// A text is sent by its address.
std::optional<int32_t> SendMessageToControl(int32_t dialog, int32_t control, int32_t message,
                                            int32_t wParam,
                                            const std::variant<int32_t, std::string>& lParam);
std::optional<int32_t> DrawMenuBarOf(int32_t window);
