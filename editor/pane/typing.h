// What happens after each character that is typed.
#pragma once

class ZedOVOved;

// Call tips, completion lists and indentation in the editor pane.
void HandleCharAdded(ZedOVOved& editor, char typed);
// In the output pane, "$(" offers the names of all properties.
void HandleOutputCharAdded(ZedOVOved& editor, char typed);
