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
#include <string_view>
#include <unordered_map>
#include <vector>

#include "standin/framemaker/ids.h"
#include "standin/framemaker/objects/property_bag.h"

namespace framemaker {

struct Contents;

class Object {
  public:
    explicit Object(HostId id);
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    HostObjectType Type() const { return HostTypeOf(id); }
    // Leaves the chains and trees that it stands in, before it is deleted. What can't be without
    // it is added to the ids that are to be deleted as well.
    virtual void Detach(HostId /*document*/, std::vector<HostId>& /*doomed*/) {}

    const Value* Find(HostProperty property) const { return properties.Find(property); }
    void Set(HostProperty property, Value value);

    int32_t Int(HostProperty property) const;  // of Integer, Metric and Id properties
    HostId Id(HostProperty property) const { return static_cast<HostId>(Int(property)); }
    std::string Text(HostProperty property) const;

    const HostId id;
    bool isGoing = false;                // it is being deleted
    std::unique_ptr<Contents> contents;  // of a document or book
    PropertyBag properties;

  private:
    friend class ObjectSpace;
    Object* next_ = nullptr;  // of its type
    Object* previous_ = nullptr;
};

// Objects by their ids, found in the same time however many there are.
class ObjectSpace {
  public:
    // At the end of the chain of its type. Types that keep more than properties have a class.
    template <class Made = Object>
    Made& Make(HostObjectType type) {
        return static_cast<Made&>(Add(std::make_unique<Made>(NextId(type))));
    }
    HostId NextId(HostObjectType type) { return ids_.Next(type); }
    HostId LastId(HostObjectType type) const { return ids_.Last(type); }
    void KeepFree(HostId id) { ids_.Pass(id); }
    // It goes after another one of its type, or to the end of their chain.
    Object& Add(std::unique_ptr<Object> object, Object* previous = nullptr);
    // In the chain: after another one of its type, or first.
    void MoveAfter(Object& object, Object* previous);
    Object* Find(HostId id) const;
    void Delete(HostId id);

    // The chain of a type; null at its ends.
    Object* First(HostObjectType type) const { return chains_[type].first; }
    Object* Last(HostObjectType type) const { return chains_[type].last; }
    Object* Next(HostId id) const;
    Object* Previous(HostId id) const;
    Object* FindNamed(HostObjectType type, std::string_view name) const;

  private:
    struct Chain {
        Object* first = nullptr;
        Object* last = nullptr;
    };
    // After `previous`, or first.
    void Link(Object& object, Object* previous);
    void Unlink(Object& object);

    IdCounter ids_;
    std::unordered_map<HostId, std::unique_ptr<Object>> objects_;
    std::array<Chain, 256> chains_;
};

// While one is there, deleted objects stay in memory: for a walk that callbacks interrupt.
class DelayedDeletion {
  public:
    DelayedDeletion();
    DelayedDeletion(const DelayedDeletion&) = delete;
    ~DelayedDeletion();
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
// Nor when it is of another type.
Object* FindObject(HostId document, HostId object, HostObjectType type);
// The objects of an open document or book; null, with the error word set, when it isn't open.
Contents* FindContents(HostId document);

// Deletes objects of a document or book with all that can't be without them.
void DeleteFrom(HostId document, std::vector<HostId> objects);
inline void DeleteFrom(HostId document, HostId object) {
    DeleteFrom(document, std::vector{object});
}

}  // namespace framemaker
