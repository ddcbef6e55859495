// The objects of FrameMaker. Each is a bag of typed values: the properties that its type has in
// host/symbols/properties.txt. What was never set reads 0, "" or an empty list.
//
// The session holds documents, books, menus, commands and separators; each document and book holds
// what belongs to it. An object stands still in memory until it is deleted, but a callback may
// delete it: look it up again by its id afterwards.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "standin/framemaker/ids.h"
#include "standin/framemaker/objects/value.h"

namespace framemaker {

struct Contents;

class Object {
  public:
    explicit Object(HostId id);
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    HostObjectType Type() const { return HostTypeOf(id); }
    // Leaves the chains and trees that it stands in, before it is deleted.
    virtual void Detach(HostId /*document*/) {}

    const Value* Find(HostProperty property) const;  // null when it was never set
    void Set(HostProperty property, Value value);

    int32_t Int(HostProperty property) const;  // of Integer, Metric and Id properties
    HostId Id(HostProperty property) const { return static_cast<HostId>(Int(property)); }
    std::string Text(HostProperty property) const;

    const HostId id;
    std::unique_ptr<Contents> contents;  // of a document or book

  private:
    struct Entry {
        HostProperty property;
        Value value;
    };
    std::vector<Entry> entries_;  // in the order of the codes
};

// Objects by their ids, found in the same time however many there are.
class ObjectSpace {
  public:
    Object& Make(HostObjectType type) { return Add(std::make_unique<Object>(NextId(type))); }
    HostId NextId(HostObjectType type) { return ids_.Next(type); }
    // For types of objects that keep more than their properties.
    Object& Add(std::unique_ptr<Object> object);
    Object* Find(HostId id) const;
    void Delete(HostId id);

    // In the order in which they were made; null at the end.
    Object* First(HostObjectType type) const { return Next(type << 24); }
    Object* Next(HostId id) const;
    Object* FindNamed(HostObjectType type, const std::string& name) const;

  private:
    IdCounter ids_;
    // The number in an id is the place in the list of its type. Deleted objects leave an empty
    // place.
    std::array<std::vector<std::unique_ptr<Object>>, 256> objects_;
};

ObjectSpace& SessionObjects();
// The session itself is an object, too: id 0.
Object& SessionObject();

// What a call is about.
struct Target {
    HostId document;  // 0 for objects of the session
    Object* object;
};
// Null, with the error word set, when there is no such object. Documents and books may be given as
// their own document, menu items with a menu that holds them.
Object* FindObject(HostId document, HostId object);
// The objects of an open document or book; null, with the error word set, when it isn't open.
Contents* FindContents(HostId document);

}  // namespace framemaker
