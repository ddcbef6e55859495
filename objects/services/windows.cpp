#include "objects/services/windows.h"

#include "base/code_names.h"
#include "base/encodings.h"
#include "base/guarded.h"
#include "base/text_search.h"
#include "base/windows_api.h"

namespace {

constexpr CodeNameRow Messages[] = {
    {WM_COMMAND, "COMMAND"},   {WM_CLOSE, "CLOSE"},         {WM_PAINT, "PAINT"},
    {WM_ACTIVATE, "ACTIVATE"}, {WM_SETREDRAW, "SETREDRAW"}, {0, nullptr},
};

HWND WindowOf(int32_t handle) {
    return reinterpret_cast<HWND>(intptr_t{handle});
}

struct Search {
    const std::string& title;
    SearchWay way;
    bool isPrefix;
    HWND found = nullptr;
};

BOOL CALLBACK Look(HWND window, LPARAM parameter) {
    auto& search = *reinterpret_cast<Search*>(parameter);
    wchar_t wide[256];
    const int length = GetWindowTextW(window, wide, 256);
    const bool fits = Guarded(false, [&] {
        const std::string title = WideToText({wide, static_cast<size_t>(length)});
        return !title.empty() && HasPrefix(title.c_str(), search.title.c_str(), search.way) &&
               (search.isPrefix || HasPrefix(search.title.c_str(), title.c_str(), search.way));
    });
    if (fits) search.found = window;
    return !fits;
}

}  // namespace

int32_t FindWindowByTitle(const std::string& title, bool ignoresCase, bool isPrefix) {
    Search search{title, {.ignoresCase = ignoresCase}, isPrefix};
    EnumWindows(Look, reinterpret_cast<LPARAM>(&search));
    return static_cast<int32_t>(reinterpret_cast<intptr_t>(search.found));
}

std::optional<int32_t> SendMessageToWindow(int32_t window, const std::string& message,
                                           int32_t wParam, int32_t lParam) {
    uint32_t isFound = 0;
    const int32_t number = LookupCodeByName(Messages, message.c_str(), &isFound);
    if (!window || !isFound) return std::nullopt;
    return static_cast<int32_t>(SendMessageA(WindowOf(window), number, wParam, lParam));
}

std::optional<int32_t> SendMessageToControl(int32_t dialog, int32_t control, int32_t message,
                                            int32_t wParam,
                                            const std::variant<int32_t, std::string>& lParam) {
    if (!dialog) return std::nullopt;
    const HWND window = WindowOf(dialog);
    const auto* text = std::get_if<std::string>(&lParam);
    if (!text)
        return static_cast<int32_t>(
            SendDlgItemMessageA(window, control, message, wParam, std::get<int32_t>(lParam)));
    const std::wstring wide = TextToWide(text->c_str());
    // Windows translates the texts of its own messages; others want what their number says, which
    // is the code page for most.
    if (message < WM_USER)
        return static_cast<int32_t>(SendDlgItemMessageW(window, control, message, wParam,
                                                        reinterpret_cast<LPARAM>(wide.c_str())));
    return static_cast<int32_t>(SendDlgItemMessageA(
        window, control, message, wParam, reinterpret_cast<LPARAM>(WideToCodePage(wide).c_str())));
}

std::optional<int32_t> DrawMenuBarOf(int32_t window) {
    if (!window) return std::nullopt;
    return DrawMenuBar(WindowOf(window));
}
