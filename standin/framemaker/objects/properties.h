// What the properties of each type of object do. A row of host/symbols/properties.txt is stored
// with its object unless a rule says otherwise:
//
//     void AddTableRules(PropertyRules& rules) {
//         rules.Derive(ObjectType::Tbl, PropertyCode::TblNumRows, CountRows);  // can't be set
//         rules.Derive(ObjectType::Cell, PropertyCode::CellWidth, GetWidth, SetWidth);
//     }
//
// Chains, which are Ids named First..., Next..., Prev... and Last..., can't be set by clients
// without such a rule.
#pragma once

#include <cstdint>
#include <span>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

struct Property {
    HostProperty code;
    uint32_t type;
    const char* name;
    bool readOnly;
    bool keepsFile = false;  // setting it doesn't make the file differ from what was saved
    Value (*get)(const Target& target) = nullptr;
    // 0, or the error.
    int32_t (*set)(const Target& target, const Value& value) = nullptr;
};

class PropertyRules {
  public:
    void Derive(HostObjectType type, HostProperty property, decltype(Property::get) get,
                decltype(Property::set) set = nullptr);
    // Only where that type has the property.
    void DeriveIfThere(HostObjectType type, HostProperty property, decltype(Property::get) get);
    // One that host/symbols/properties.txt lacks and clients read all the same: an Id.
    void Add(HostObjectType type, HostProperty property, const char* name,
             decltype(Property::get) get);
    // Stored, yet only the host changes it.
    void Protect(HostObjectType type, HostProperty property);
    // About the window or the selection: nothing that is saved.
    void KeepsFile(HostObjectType type, HostProperty property);
};

// Each family's own, called once. Later rules replace earlier ones.
void AddSessionRules(PropertyRules& rules);    // objects/session_object.cpp
void AddCatalogueRules(PropertyRules& rules);  // objects/catalogue.cpp
void AddOpenFileRules(PropertyRules& rules);   // objects/open_files.cpp
void AddBookRules(PropertyRules& rules);       // books/
void AddMenuRules(PropertyRules& rules);       // shell/menus.cpp
void AddLayoutRules(PropertyRules& rules);     // layout/
void AddDocumentRules(PropertyRules& rules);   // documents/

// Null when objects of that type have no such property. 1000 is the type of a place in a text.
const Property* FindProperty(HostObjectType type, HostProperty code);
std::span<const Property> PropertiesOf(HostObjectType type);  // in the order of the codes

// As the calls do it: answers are empty and the error word is set when it can't be done. An Integer
// and an Id stand for each other.
Value ReadProperty(HostId document, HostId object, HostProperty code, uint32_t type);
int32_t WriteProperty(HostId document, HostId object, HostProperty code, Value value);

// Whether a value of that type can be one of the wanted type.
bool Fits(uint32_t wanted, uint32_t type);
// The value of a property that was never set.
Value EmptyValue(uint32_t type);
inline Value IdOrNone(const Object* object) {
    return Value::Id(object ? object->id : 0);
}
// For rules: the next object of the same type, in the document or book or in the session.
inline Value GetNextInFile(const Target& target) {
    return IdOrNone(FindContents(target.document)->Next(target.object->id));
}
inline Value GetNextInSession(const Target& target) {
    return IdOrNone(SessionObjects().Next(target.object->id));
}

// Long values go to clients in parts, one a call, and an empty one at the end. Whoever reads
// another value before that begins anew.
HostByteList NextChunk(HostId document, HostId object, const std::string& property,
                       const HostByteList& bytes);

// The document or book differs from its file from now on.
void MarkModified(HostId file);
// The client hears of it when its call has been served: it may close the document then.
void TellOfChanges();

}  // namespace framemaker
