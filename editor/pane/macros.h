// Records what is done in the editor pane, and performs single steps of it. Macros are kept and
// played by an extension; without one only the state of recording is here.
#pragma once

#include <string>
#include <string_view>

class ZedOVOved;

struct MacroState {
    bool enabled = false;    // there is somebody who keeps macros
    bool recording = false;  // no typing aids meanwhile
    std::string current;
};

void StartMacroRecording(ZedOVOved& editor);
void StopMacroRecording(ZedOVOved& editor);

// "2170;0S0;0;text" is message 2170, what it answers, the kinds of its two arguments, and these:
// a text, a number, or nothing. Steps come from other programs, too, so only what can be recorded
// is performed, with arguments of its own kind.
void PerformMacroStep(ZedOVOved& editor, std::string_view step);
