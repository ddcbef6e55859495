// How deep scripts may nest. A script that calls itself for ever must end in an error of its own,
// not in a stack overflow that takes FrameMaker down.
#pragma once

// Is there room for another call, with all that a statement may do below it?
bool HasStackLeft();
