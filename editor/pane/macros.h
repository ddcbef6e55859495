// Macros: what is done in the editor pane, recorded and played again. An extension keeps them, such
// as another program's (extensions/director_extension.h). It is told
//
//     macro:record      a step: "2170;0;1;text" is message 2170, its number, 1 for a text, and that
//     macro:stoprecord  the last one came
//     macro:getlist     the user wants to choose one; it answers "macrolist:"
//     macro:run         the name of the one to play, step for step as "macrocommand:"
//
// Without an extension only the state of recording is here.
#pragma once

#include <string>
#include <string_view>

class ZedOVOved;
struct SCNotification;

struct MacroState {
    bool enabled = false;    // there is somebody who keeps macros
    bool recording = false;  // no typing aids meanwhile
    std::string current;
};

void StartMacroRecording(ZedOVOved& editor);
void RecordMacroStep(ZedOVOved& editor, const SCNotification& told);
void StopMacroRecording(ZedOVOved& editor);

void RequestMacroList(ZedOVOved& editor);
void ShowMacroList(ZedOVOved& editor, const std::string& words);  // between blanks
inline constexpr int MacroListType = 2;
void PlayChosenMacro(ZedOVOved& editor, const std::string& name);
void PlayMacro(ZedOVOved& editor);  // the current one

// "2170;00S;0;text" is message 2170, what it shall answer, the kinds of its two arguments, and
// these: a text, a number, or nothing. The answer comes as "macro:stringinfo:" (S) or
// "macro:intinfo:" (I). Steps come from other programs, too, so only what can be recorded is
// performed, with arguments of its own kind, and only what changes nothing is asked.
void PerformMacroStep(ZedOVOved& editor, std::string_view step);
