// Property files as the user meets them: commands that open them for editing.
#pragma once

#include <cstdint>

class ZedOVOved;

// IDM_OPENLOCALPROPERTIES to IDM_OPENDIRECTORYPROPERTIES.
void EditPropertyFile(ZedOVOved& editor, int32_t command);

// Files that other property files import stand at the end of the Options menu.
void RebuildImportMenu(ZedOVOved& editor);
void OpenImportedFile(ZedOVOved& editor, int32_t index);
