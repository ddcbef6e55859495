#include "objects/model/built_in_types.h"

#include "base/program_info.h"
#include "engine/client/startup.h"
#include "engine/services/vm_services.h"
#include "objects/extensions/library.h"
#include "objects/services/debug_object.h"
#include "objects/services/options_object.h"
#include "objects/services/parser_object.h"
#include "objects/services/string_object.h"
#include "objects/services/system_object.h"
#include "objects/services/utility_object.h"
#include "objects/structured/struct_objects.h"
#include "objects/xml/expat_object.h"
#include "objects/xml/xml_objects.h"
#include "values/collection.h"
#include "values/list_objects.h"
#include "values/object_manager.h"
#include "values/structure.h"

static void RegisterBuiltInTypes(ZymObjectManager& manager) {
    manager.AddService(std::make_unique<OptionsZymObject>());
    manager.AddService(std::make_unique<EStringZymObject>());
    manager.AddService(std::make_unique<EDataZymObject>());
    auto system = std::make_unique<ESystemObject>();
    manager.AddFactory(new ESystemObjectFactory("eSys", system.get()));
    manager.AddFactory(new ESystemObjectFactory("eSystem", system.get()));
    manager.AddService(std::move(system));
    manager.AddFactory(new EDebugObjectFactory("eDebug"));
    manager.AddFactory(new StructObjectFactory("EStructure"));
    manager.AddFactory(new FixedArrayObjectFactory("EArray"));
    manager.AddFactory(new VectorObjectFactory("EVector"));
    manager.AddFactory(new StackListObjectFactory("EStackList"));
    manager.AddFactory(new CollectionObjectFactory("ECollection"));
    manager.AddService(std::make_unique<ESrwZymObject>());
    manager.AddService(std::make_unique<EXRConvZymObject>());
    manager.AddService(std::make_unique<EXWConvZymObject>());
    manager.AddFactory(new EXmlDocObjectFactory("EXmlDoc"));
    manager.AddFactory(new ExPatObjectFactory("EExPatXml"));
    manager.AddFactory(new ParserObjectFactory("ETextParser"));
    if (ZymObjectFactory* factory = vmServices.newFactory()) manager.AddFactory(factory);
}

void RegisterObjectTypes(ZymObjectManager& manager) {
    RegisterBuiltInTypes(manager);
    constexpr char Library[] = "CorvakW_64.dll";
    auto library = std::make_unique<ZymObjectWinDll>();
    library->Load(Library, manager);
    if (!library->IsLoaded()) manager.missingLibrary = programInfo.engineDirectory + Library;
    manager.AddLibrary(std::move(library));
}

void ProvideObjectTypes() {
    registerObjectTypes = RegisterObjectTypes;
}
