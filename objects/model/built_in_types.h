// The script object types that the system brings along.
#pragma once

class ZymObjectInterface;
class ZymObjectManager;
class ZymParmDataSpace;

void RegisterBuiltInTypes(ZymObjectManager& manager);
// The object that shows a procedure its parameters; it belongs to them.
ZymObjectInterface* NewArgListObject(ZymParmDataSpace* parameters);
