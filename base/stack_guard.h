// How deep scripts and their values may nest. A script that calls itself for ever, and a list that
// holds a list and so on, must end in an error or a shortened text, not in a stack overflow that
// takes FrameMaker down.
#pragma once

// Is there room to go one level deeper, with all that a statement may do below it?
bool HasStackLeft();
