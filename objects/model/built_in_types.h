// The script object types that the system brings along.
#pragma once

class ZymObjectManager;

void RegisterBuiltInTypes(ZymObjectManager& manager);
