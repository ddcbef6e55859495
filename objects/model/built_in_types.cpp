#include "objects/model/built_in_types.h"

#include "engine/vm_services.h"
#include "objects/containers/collection.h"
#include "objects/containers/list_objects.h"
#include "objects/containers/structure.h"
#include "objects/model/object_manager.h"
#include "objects/services/debug_object.h"
#include "objects/structured/struct_objects.h"

void RegisterBuiltInTypes(ZymObjectManager& manager) {
    manager.AddFactory(new EDebugObjectFactory("eDebug"));
    manager.AddFactory(new StructObjectFactory("EStructure"));
    manager.AddFactory(new FixedArrayObjectFactory("EArray"));
    manager.AddFactory(new VectorObjectFactory("EVector"));
    manager.AddFactory(new StackListObjectFactory("EStackList"));
    manager.AddFactory(new CollectionObjectFactory("ECollection"));
    manager.AddService(std::make_unique<ESrwZymObject>());
    manager.AddService(std::make_unique<EXRConvZymObject>());
    manager.AddService(std::make_unique<EXWConvZymObject>());
    if (ZymObjectFactory* factory = vmServices.newFactory()) manager.AddFactory(factory);
}

ZymObjectInterface* NewArgListObject(ZymParmDataSpace* parameters) {
    return new ArgListZymObject(parameters);
}
