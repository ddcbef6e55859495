// Turns the properties into the state of the panes and the options of the editor. It runs whenever
// another file is shown or properties were read, and looks everything up for that file.
#pragma once

class ZedOVOved;

// What the window must know before it is made.
void ReadStartupFlags(ZedOVOved& editor);
void ApplyAllSettings(ZedOVOved& editor);
// Once, after the first pass: what the user can change by menu while the editor runs.
void ApplyStartupSettings(ZedOVOved& editor);
