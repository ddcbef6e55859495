// The script object types that the system brings along, and those of the extension library.
#pragma once

class ZymObjectManager;

void RegisterObjectTypes(ZymObjectManager& manager);
// The engine calls it at its start from then on.
void ProvideObjectTypes();
