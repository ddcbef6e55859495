#include "editor/pane/macros.h"

#include <algorithm>
#include <cstdlib>

#include "editor/pane/pane_text.h"
#include "editor/shell/zed_ovoved.h"

namespace {

enum class Arguments { None, Number, Text, LengthAndText };

// What the component records.
constexpr struct {
    uint32_t first, last;
    Arguments arguments;
} RecordedMessages[] = {
    {SCI_ADDTEXT, SCI_ADDTEXT, Arguments::LengthAndText},
    {SCI_INSERTTEXT, SCI_INSERTTEXT, Arguments::Text},
    {SCI_CLEARALL, SCI_CLEARALL, Arguments::None},
    {SCI_SELECTALL, SCI_SELECTALL, Arguments::None},
    {SCI_GOTOLINE, SCI_GOTOPOS, Arguments::Number},
    {SCI_REPLACESEL, SCI_REPLACESEL, Arguments::Text},
    {SCI_CUT, SCI_CLEAR, Arguments::None},
    {SCI_APPENDTEXT, SCI_APPENDTEXT, Arguments::LengthAndText},
    {2300, 2332, Arguments::None},  // the commands of keys, without zooming
    {2335, 2349, Arguments::None},
    {2354, 2354, Arguments::None},
    {2366, 2366, Arguments::None},  // the start of a search, which goes on with flags and a text
    {2367, 2368, Arguments::Text},
    {2390, 2393, Arguments::None},
    {2395, 2396, Arguments::None},
    {2404, 2404, Arguments::None},
    {2413, 2416, Arguments::None},
    {SCI_SETSELECTIONMODE, SCI_SETSELECTIONMODE, Arguments::Number},
    {2426, 2442, Arguments::None},
    {2450, 2455, Arguments::None},
    {2469, 2469, Arguments::None},
    {2518, 2519, Arguments::None},
    {2619, 2621, Arguments::None},
    {2628, 2629, Arguments::None},
    {2652, 2653, Arguments::None},
};

constexpr uint32_t FormerGoToLine = 92024;  // in older macros

std::string_view TakeField(std::string_view& step) {
    const size_t end = std::min(step.find(';'), step.size());
    const std::string_view field = step.substr(0, end);
    step.remove_prefix(std::min(end + 1, step.size()));
    return field;
}

int32_t NumberIn(std::string_view field) {
    return atoi(std::string(field).c_str());
}

}  // namespace

void StartMacroRecording(ZedOVOved& editor) {
    editor.macros.recording = true;
    editor.UpdateCommandStates();
    editor.panes.editor.Send(SCI_STARTRECORD);
}

void StopMacroRecording(ZedOVOved& editor) {
    editor.panes.editor.Send(SCI_STOPRECORD);
    editor.macros.recording = false;
    editor.UpdateCommandStates();
}

void PerformMacroStep(ZedOVOved& editor, std::string_view step) {
    uint32_t message = NumberIn(TakeField(step));
    if (message == FormerGoToLine) message = SCI_GOTOLINE;
    const auto row = std::ranges::find_if(RecordedMessages, [&](const auto& each) {
        return message >= each.first && message <= each.last;
    });
    if (row == std::end(RecordedMessages)) return;
    const std::string_view kinds = TakeField(step);
    const bool hasText = kinds.size() > 2 && kinds[2] == 'S';
    int32_t first = NumberIn(TakeField(step));
    const std::string text(step);
    const Pane& pane = editor.panes.editor;
    switch (row->arguments) {
        case Arguments::None:
            pane.Send(message);
            break;
        case Arguments::Number:
            pane.Send(message, first);
            break;
        case Arguments::LengthAndText:
            first = static_cast<int32_t>(text.size());
            [[fallthrough]];
        case Arguments::Text:
            if (message == SCI_INSERTTEXT) first = std::clamp(first, 0, DocumentLength(pane));
            if (hasText) pane.Send(message, first, text.c_str());
            break;
    }
}
