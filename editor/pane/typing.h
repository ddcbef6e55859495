// What happens after each character that is typed.
//
// The component tells the code of a character, which may be any of Unicode's.
#pragma once

#include <cstdint>

class ZedOVOved;

// Call tips, completion lists and indentation in the editor pane.
void HandleCharAdded(ZedOVOved& editor, int32_t character);
// In the output pane, "$(" offers the names of all properties.
void HandleOutputCharAdded(ZedOVOved& editor, int32_t character);
