/*
 * Passes messages to the Scintilla component and keeps their arguments within what it can bear.
 * Attach fetches the component's function and instance from its window. Send then calls that
 * function directly, after numeric settings were brought into their ranges and positions into the
 * text. Scintilla_DirectFunction and SendAsWindowMessage pass their arguments on as they are.
 */
#include "editor/core/panes.h"

#include <algorithm>
#include <optional>

#include "base/windows_api.h"
#include "editor/settings/command_names.h"

namespace {

// Null until the first Attach. The instance that goes with each call tells the panes apart.
ScintillaDirectFunction directFunction;  // one for all panes

// What the component takes for a setting.
struct Range {
    // Both ends are allowed values.
    intptr_t least, most;
};
constexpr Range Switch{0, 1}, Opacity{0, 256}, Zoom{-10, 100}, Pixels{0, 100000};

// For messages that carry the setting in their first argument. A message that isn't listed gets no
// range, and its argument stays as it is; a new setting that comes from a property file needs a
// line here or in RangeOfSecond.
std::optional<Range> RangeOfFirst(uint32_t message) {
    switch (message) {
        case SCI_AUTOCSETCHOOSESINGLE:
        case SCI_AUTOCSETIGNORECASE:
        case SCI_SETBACKSPACEUNINDENTS:
        case SCI_SETBUFFEREDDRAW:
        case SCI_SETENDATLASTLINE:
        case SCI_SETHSCROLLBAR:
        case SCI_SETTABINDENTS:
        case SCI_SETTWOPHASEDRAW:
        case SCI_SETUSETABS:
        case SCI_SETVIEWEOL:
            return Switch;
        case SCI_SETCARETSTICKY:
        case SCI_SETEDGEMODE:
            return Range{0, 2};
        case SCI_SETCARETWIDTH:
        case SCI_SETINDENTATIONGUIDES:
        case SCI_SETLAYOUTCACHE:
        case SCI_SETWRAPMODE:
        case SCI_SETWRAPVISUALFLAGSLOCATION:
            return Range{0, 3};
        case SCI_SETPRINTCOLOURMODE:
            return Range{0, 4};
        case SCI_SETWRAPVISUALFLAGS:
            return Range{0, 7};
        case SCI_SETFOLDFLAGS:
            return Range{0, 255};
        case SCI_SETCARETLINEBACKALPHA:
        case SCI_SETSELALPHA:
            return Opacity;
        case SCI_SETPRINTMAGNIFICATION:
        case SCI_SETZOOM:
            return Zoom;
        case SCI_SETTABWIDTH:
            return Range{1, 1000};
        case SCI_SETINDENT:
        case SCI_SETWRAPSTARTINDENT:
        case SCI_SETEDGECOLUMN:
            return Range{0, 1000};
        case SCI_SETSCROLLWIDTH:
            return Range{1, Pixels.most};
        case SCI_SETCARETPERIOD:
        case SCI_SETMOUSEDWELLTIME:
            return Range{0, 10000000};  // the most is "never"
        default:
            return {};
    }
}

// For messages that carry the value in their second argument. The first, such as the number of a
// marker, margin or style, isn't checked.
std::optional<Range> RangeOfSecond(uint32_t message) {
    switch (message) {
        case SCI_MARKERSETALPHA:
            return Opacity;
        case SCI_SETMARGINLEFT:
        case SCI_SETMARGINRIGHT:
        case SCI_SETMARGINWIDTHN:
        case SCI_SETXCARETPOLICY:
        case SCI_SETYCARETPOLICY:
        case SCI_SETVISIBLEPOLICY:
            return Pixels;
        case SCI_STYLESETSIZE:
            return Range{1, 1000};
        default:
            return {};
    }
}

// Property files may say anything, and a number out of its range may end the program.
void KeepInRange(const std::optional<Range>& range, auto& argument) {
    if (!range) return;
    // The first argument is unsigned, so a zoom of -3 arrives as a huge number. As a signed one it
    // is -3 again and lies within -10 to 100.
    const auto number = static_cast<intptr_t>(argument);
    // A switch takes any number but 0 as on: -1 becomes 1, where clamping would make it 0. Others
    // go to the nearest end, so an opacity of 300 becomes 256.
    argument = range->most == 1 ? number != 0 : std::clamp(number, range->least, range->most);
}

}  // namespace

intptr_t Scintilla_DirectFunction(void* pane, uint32_t message, uintptr_t first, intptr_t second) {
    return directFunction ? directFunction(pane, message, first, second) : 0;
}

// Has to come before Send, which does nothing and returns 0 until then.
void Pane::Attach(HWND window) {
    window_ = window;
    function_ = reinterpret_cast<ScintillaDirectFunction>(
        SendMessageA(window, SCI_GETDIRECTFUNCTION, 0, 0));
    instance_ = reinterpret_cast<void*>(SendMessageA(window, SCI_GETDIRECTPOINTER, 0, 0));
    directFunction = function_;
}

bool Pane::HasFocus() const {
    return window_ && GetFocus() == window_;
}

// The component may end the program when it is to look at or change what lies outside of the text.
void Pane::KeepInside(uint32_t message, uintptr_t& first, intptr_t& second) const {
    // Asks the component directly, not through Send, which would come back here. The length is
    // read only for the messages that need it.
    const auto length = [&] { return function_(instance_, SCI_GETLENGTH, 0, 0); };
    const auto clamp = [](auto& argument, intptr_t most) {
        // std::clamp needs an upper end that isn't below the lower one, hence the max. An unsigned
        // argument is compared as a signed number, so -5 becomes 0.
        argument = std::clamp<intptr_t>(argument, 0, std::max<intptr_t>(most, 0));
    };
    switch (message) {
        case SCI_INSERTTEXT:
            if (static_cast<intptr_t>(first) != -1) clamp(first, length());  // -1: at the caret
            break;
        case SCI_SETTARGETSTART:
        case SCI_SETTARGETEND:
        case SCI_STARTSTYLING:
            clamp(first, length());
            break;
        case SCI_SETTARGETRANGE:
            clamp(first, length());
            clamp(second, length());
            break;
        case SCI_DELETERANGE:
        case SCI_INDICATORFILLRANGE:
        case SCI_INDICATORCLEARRANGE:
            // The start comes first, because the length may only reach from there to the end of
            // the text: with 100 bytes, a start of 90 and a length of 50, 10 remain.
            clamp(first, length());
            clamp(second, length() - static_cast<intptr_t>(first));
            break;
        case SCI_SETSTYLING:
        case SCI_SETSTYLINGEX:
            // Styling goes on from where it last ended. If 80 of 100 bytes are styled, at most 20
            // more can be.
            clamp(first, length() - function_(instance_, SCI_GETENDSTYLED, 0, 0));
            break;
        case SCI_ENSUREVISIBLE:
        case SCI_ENSUREVISIBLEENFORCEPOLICY:
            // Lines count from 0, so the last one is the count less 1.
            clamp(first, function_(instance_, SCI_GETLINECOUNT, 0, 0) - 1);
            break;
        default:
            break;
    }
}

intptr_t Pane::Send(uint32_t message, uintptr_t first, intptr_t second) const {
    if (!function_) return 0;
    // It would try for ever to replace a line end that it may not.
    if (message == SCI_CONVERTEOLS && function_(instance_, SCI_GETREADONLY, 0, 0)) return 0;
    // Both arguments are copies, so the caller's values don't change. A message without a range or
    // a case in KeepInside goes through as it came.
    KeepInRange(RangeOfFirst(message), first);
    KeepInRange(RangeOfSecond(message), second);
    KeepInside(message, first, second);
    return function_(instance_, message, first, second);
}

// Goes through the window procedure, so that a subclass of the window sees the message as well. No
// argument is brought into range.
intptr_t Pane::SendAsWindowMessage(uint32_t message, uintptr_t first, intptr_t second) const {
    return SendMessageA(window_, message, first, second);
}

// Any id other than these two means the pane that Focused returns.
const Pane& Panes::ById(int32_t id) const {
    if (id == IDM_SRCWIN) return editor;
    if (id == IDM_RUNWIN) return output;
    return Focused();
}
