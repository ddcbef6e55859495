/*
 * Keeps the values of a script's collection as member objects in a doubly linked list, and finds
 * them by key, by value or from either end. InsertMember and RemoveMember keep three things in
 * step: the list, the references between a collection and its members, and a hash index of the
 * keys. The index is made by the first search for a key that needs it. Storing a value or turning
 * it into text can run scripts, so no place in the list may be remembered across such a step.
 */
#include "values/collection.h"

#include "base/status.h"
#include "base/strings.h"
#include "values/conversions.h"

namespace {

Value ValueOf(const CollectionMemberLink* link) {
    return link ? Value(link->member) : Value();
}

CollectionMemberLink* Neighbour(EDoubleListObject* link) {
    return static_cast<CollectionMemberLink*>(link);
}

}  // namespace

// ---- Members by their keys ----

static bool IsSameKey(const Value& a, const Value& b) {
    // Keys of different types are different keys here: the integer 1 does not match the text "1".
    if (a.Type() != b.Type()) return false;
    return a.Is(DataType::Integer) ? a.AsInteger() == b.AsInteger() : a.AsText() == b.AsText();
}

uint32_t MemberIndex::HashOf(const Value& key) {
    if (key.Is(DataType::String)) return HashOfName(key.AsText());
    // Only the low bits choose a place, so the shift, which binds before the ^, mixes the high
    // bits into them.
    const uint32_t mixed = static_cast<uint32_t>(key.AsInteger()) * 0x9e3779b9;
    return mixed ^ mixed >> 16;
}

size_t MemberIndex::PlaceOf(const Value& key, uint32_t hash) const {
    // Walks from the key's own place to its entry or to the first free one, which is where it
    // would go. The mask wraps the walk: with a LastPlace of 7, it goes from 7 on to 0. It ends
    // because Add never lets more than half of the table fill up.
    for (size_t place = hash;; ++place) {
        const Entry& entry = entries_[place & LastPlace()];
        if (!entry.first || (entry.hash == hash && IsSameKey(entry.first->key, key)))
            return place & LastPlace();
    }
}

void MemberIndex::Add(CollectionMemberZymObject* member) {
    if (!Covers(member->key)) return;
    // Comes before the search for a place, because growing moves the entries. A table of 16 with 8
    // in use becomes one of 32.
    if (used_ * 2 == entries_.size()) MakeRoom();
    const uint32_t hash = HashOf(member->key);
    Entry& entry = entries_[PlaceOf(member->key, hash)];
    // Members with the same key share one entry: the first to come stays in it, and the others
    // only raise the count.
    if (!entry.first) {
        entry = {member, 0, hash};
        ++used_;
    }
    ++entry.count;
}

void MemberIndex::MakeRoom() {
    std::vector<Entry> former(entries_.size() * 2);
    former.swap(entries_);
    // The kept hash saves working it out again, and the counts move along with their entries.
    for (const Entry& entry : former)
        if (entry.first) entries_[PlaceOf(entry.first->key, entry.hash)] = entry;
}

void MemberIndex::Remove(const CollectionMemberZymObject* member) {
    if (!Covers(member->key)) return;
    // The member has to have been added with this same key, so a key must not change while it is
    // in the index.
    const size_t place = PlaceOf(member->key, HashOf(member->key));
    Entry& entry = entries_[place];
    if (--entry.count == 0) return Free(place);
    if (entry.first != member) return;
    // Others with this key are left, and the next of them takes over the entry. The walk needs the
    // member still linked and the others behind it, which holds as long as members with such keys
    // are only appended.
    const CollectionMemberLink* link = &member->link;
    do link = Neighbour(link->next);
    while (!IsSameKey(link->member->key, member->key));
    entry.first = link->member;
}

// The entries behind that would rather stand there move up.
void MemberIndex::Free(size_t place) {
    // A gap would end the walk in PlaceOf too early and hide the entries behind it. Say place 3 of
    // 8 falls free: an entry at 4 with hash 3 is 1 away from its own place, no less than the 1
    // from the gap, so it moves up. One at 4 with hash 4 is 0 away and stays. After a move the gap
    // is where that entry stood, and the walk goes on to the next free place.
    for (size_t next = place + 1; entries_[next & LastPlace()].first; ++next) {
        const Entry& entry = entries_[next & LastPlace()];
        const size_t distance = (next - entry.hash) & LastPlace();
        if (distance < ((next - place) & LastPlace())) continue;
        entries_[place] = entry;
        place = next & LastPlace();
    }
    entries_[place] = {};
    --used_;
}

// ---- The collection ----

CollectionZymObject::CollectionZymObject() : ZymObjectInterface("ECollection") {
    kind = ObjectKind::ECollection;
    freedWithoutReferences = true;
}

const ObjectMembers& CollectionZymObject::Members() const {
    using Collection = CollectionZymObject;
    // The tables are static because the caller gets a reference to them.
    static constexpr ObjectProperty properties[] = {
        {"FirstMember", Get<&Collection::GetFirst>, Set<&Collection::AddFirst>},
        {"LastMember", Get<&Collection::GetLast>, Set<&Collection::AddLast>},
        {"ObjectName", Get<&Collection::GetObjectName>},
        {"ObjectSize", Get<&Collection::GetCount>},
        {"Size", Get<&Collection::GetCount>},
        {"Count", Get<&Collection::GetCount>},
    };
    static constexpr ObjectMethod methods[] = {
        {"PopBack", Call<&Collection::PopBack>},       {"PopFront", Call<&Collection::PopFront>},
        {"PushBack", Call<&Collection::PushBack>},     {"PushFront", Call<&Collection::PushFront>},
        {"FindMember", Call<&Collection::FindMember>},
    };
    static constexpr const char* const shown[] = {"FirstMember", "LastMember", "ObjectName",
                                                  "Count"};
    static constexpr ObjectMembers rows{properties, methods, shown};
    return rows;
}

void CollectionZymObject::MarkChildren() {
    // Members refer back to their collection, a circle that counting references alone would not
    // free, so both sides mark each other.
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members)) link.held.Mark();
}

int32_t CollectionZymObject::FreeContents() {
    // Goes first, so that the removals below need not keep it up to date. Each round asks for the
    // first member again, since the last one has been unlinked.
    index_.reset();
    while (CollectionMemberLink* link = members.First()) RemoveAndRetire(link->member);
    return 0;
}

Result CollectionZymObject::ConvertToDataType(THRSTR* run, uint32_t target) {
    if (target != DataType::Strings) return ZymObjectInterface::ConvertToDataType(run, target);
    // An object's text can come from a script, which may change this very collection.
    std::vector<Value> shown;
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members))
        shown.push_back(link.member->value);
    std::vector<std::string> texts;
    for (const Value& value : shown) texts.push_back(TextOfValue(run, value));
    return Value::Adopt<DataType::Strings>(MakeHostStringList(texts));
}

Result CollectionZymObject::GetCount(THRSTR*) {
    return Value(members.count);
}
Result CollectionZymObject::GetFirst(THRSTR*) {
    return ValueOf(members.First());
}
Result CollectionZymObject::GetLast(THRSTR*) {
    return ValueOf(members.Last());
}

int32_t CollectionZymObject::AddFirst(THRSTR* run, Value value) {
    return InsertMember(run, nullptr, true, std::move(value));
}
int32_t CollectionZymObject::AddLast(THRSTR* run, Value value) {
    // Members appended this way all have the key 0, so a search for 0 finds the earliest of them.
    return InsertMember(run, nullptr, false, std::move(value), Value(0));
}

Result CollectionZymObject::GetValueByIndex(THRSTR*, const Value& index) {
    CollectionMemberZymObject* member = FindMemberByKey(index);
    return member ? Value(member) : Value::Missing(Absence::NeverSet);
}

ZymObjectInterface* CollectionZymObject::FindMemberObject(const Value& index) {
    return FindMemberByKey(index);
}

int32_t CollectionZymObject::SetValueByIndex(THRSTR* run, const Value& index, Value value) {
    // A key that is there gets the new value in place; otherwise a new member goes to the end.
    // Setting the same new key twice leaves one member with the second value.
    if (CollectionMemberZymObject* member = FindMemberByKey(index))
        return member->SetDefaultValue(run, std::move(value), 0);
    return InsertMember(run, nullptr, false, std::move(value), index);
}

// ---- Members come and go ----

CollectionMemberZymObject* CollectionZymObject::Find(Value CollectionMemberZymObject::*part,
                                                     const Value& wanted) {
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members)) {
        const Value& held = link.member->*part;
        // A member whose part is empty matches nothing, not even an empty value that is asked for.
        if (!held.IsEmpty() && CompareValues(held, wanted, true) == 0) return link.member;
    }
    return nullptr;
}
CollectionMemberZymObject* CollectionZymObject::FindMemberByKey(const Value& key) {
    constexpr int32_t longWalk = 16;
    // Up to 16 members, or with a key that the index does not cover, the list is walked, even when
    // an index exists.
    if (members.count <= longWalk || !MemberIndex::Covers(key))
        return Find(&CollectionMemberZymObject::key, key);
    if (!index_) {
        // Filled on the side and stored when complete, so that running out of memory leaves no
        // index with half of the members.
        auto index = std::make_unique<MemberIndex>();
        for (CollectionMemberLink& link : Items<CollectionMemberLink>(members))
            index->Add(link.member);
        index_ = std::move(index);
    }
    return index_->Find(key);
}
CollectionMemberZymObject* CollectionZymObject::FindMemberByValue(const Value& value) {
    return Find(&CollectionMemberZymObject::value, value);
}

// Storing the value can run scripts, so the place is looked for afterwards.
int32_t CollectionZymObject::InsertMember(THRSTR* run, CollectionMemberZymObject* anchor,
                                          bool before, Value value, Value key) {
    // Holds the new member until the list does, so that an early return leaves nothing behind.
    const ObjectReference<CollectionMemberZymObject> member(new CollectionMemberZymObject);
    if (const int32_t status = member->SetDefaultValue(run, std::move(value), 0)) return status;
    member->key = std::move(key);
    // A script may have taken the anchor out meanwhile, so its owner is checked now and not at the
    // start.
    if (anchor && anchor->link.owner != &members) return Status::OutOfRange;
    // Null stands for the front. In a list of A and B, before B means after A, and before A means
    // after nothing.
    CollectionMemberLink* after = nullptr;
    if (anchor)
        after = before ? Neighbour(anchor->link.prev) : &anchor->link;
    else if (!before)
        after = members.Last();
    // The index can run out of memory, so it goes before the list, which is still untouched then.
    if (index_) index_->Add(member.Get());
    CollectionMemberLink& link = member->link;
    members.InsertAfter(&link, after);
    // The list keeps the member alive through held, and parent keeps the collection alive for a
    // script that holds just a member.
    link.held = ObjectReference<>(member.Get());
    link.parent = ObjectReference<>(this);
    return 0;
}

int32_t CollectionZymObject::RemoveMember(CollectionMemberZymObject* member) {
    if (member->link.owner != &members) return Status::OutOfRange;
    // Has to come before the unlinking, because the index may follow the member's links to another
    // one with its key.
    if (index_) index_->Remove(member);
    members.Remove(&member->link);
    // Undoes both references that InsertMember set, or a removed member would go on holding its
    // collection.
    member->link.parent = {};
    member->link.held = {};
    return 0;
}

void CollectionZymObject::RemoveAndRetire(CollectionMemberZymObject* member) {
    if (RemoveMember(member) == 0) DeleteZymObject(nullptr, member);
}

// ---- Methods ----

Result CollectionZymObject::Pop(CollectionMemberLink* link) {
    if (!link) return Value::Missing();
    // Moved out first, because the next line deletes the member.
    Value value = std::move(link->member->value);
    RemoveAndRetire(link->member);
    return ReadPlace(std::move(value));
}
Result CollectionZymObject::PopBack(THRSTR*, Arguments) {
    return Pop(members.Last());
}
Result CollectionZymObject::PopFront(THRSTR*, Arguments) {
    return Pop(members.First());
}

Result CollectionZymObject::PushBack(THRSTR* run, Arguments arguments) {
    int32_t status = 0;
    for (NamedArgument& argument : arguments) status = AddLast(run, std::move(argument.value));
    return status ? Result(Failure{status}) : Value();
}

// From the last to the first, so that they end up in their own order.
Result CollectionZymObject::PushFront(THRSTR* run, Arguments arguments) {
    int32_t status = 0;
    // For the arguments 1, 2, 3 it puts 3 in front, then 2, then 1. The test comes before the
    // decrement, so an empty list ends at once and i never wraps.
    for (size_t i = arguments.size(); i-- > 0;)
        status = AddFirst(run, std::move(arguments[i].value));
    return status ? Result(Failure{status}) : Value();
}

Result CollectionZymObject::FindMember(THRSTR*, Arguments arguments) {
    const Value* wanted = nullptr;
    for (const NamedArgument& argument : arguments) {
        // Another name fails the call before anything is searched. Without arguments the answer is
        // empty.
        if (!IsNamed(argument, {"Value", "FuncArg1"})) return Failure{Status::InvalidParameter};
        wanted = &argument.value;
    }
    return wanted ? Value(FindMemberByValue(*wanted)) : Value();
}

// ---- A member ----

CollectionMemberZymObject::CollectionMemberZymObject() : ZymObjectInterface("ECollectionMember") {
    freedWithoutReferences = true;
}

const ObjectMembers& CollectionMemberZymObject::Members() const {
    using Member = CollectionMemberZymObject;
    static constexpr ObjectProperty properties[] = {
        {"Value", Get<&Member::GetValue>, Set<&Member::SetValue>},
        {"NextMember", Get<&Member::GetNext>, Set<&Member::SetNext>},
        {"PrevMember", Get<&Member::GetPrevious>, Set<&Member::SetPrevious>},
        {"IsMember", Get<&Member::GetIsMember>},
        {"Parent", Get<&Member::GetParent>},
        {"Index", Get<&Member::GetIndex>},
        {"ObjectName", Get<&Member::GetTypeName>},
        {"ObjectSize", Get<&Member::GetSize>},
        {"Size", Get<&Member::GetSize>},
        {"Count", Get<&Member::GetSize>},
    };
    static constexpr const char* const shown[] = {"Value",  "NextMember", "PrevMember", "IsMember",
                                                  "Parent", "Index",      "ObjectName", "Count"};
    static constexpr ObjectMembers rows{properties, {}, shown};
    return rows;
}

void CollectionMemberZymObject::MarkChildren() {
    value.Mark();
    key.Mark();
    // Through its collection a member that is in use also keeps its neighbours.
    link.parent.Mark();
}

int32_t CollectionMemberZymObject::FreeContents() {
    CollectionZymObject* collection = Collection();
    // A member that is deleted on its own takes itself out of the list. One that RemoveAndRetire
    // has unlinked belongs to no collection by now, and nothing is left to do.
    return collection ? collection->RemoveMember(this) : 0;
}

Value* CollectionMemberZymObject::FindPlace(const Value* part, bool isIndex) {
    // No part at all or the name Value gives the place itself, so that it can be changed there. An
    // index or another name gives null.
    const bool isValue =
        !part || (!isIndex && part->Is(DataType::VarName) && EqualNoCase(part->AsText(), "Value"));
    return isValue ? &value : nullptr;
}
// A script object gives its default value, if it has one.
int32_t CollectionMemberZymObject::SetDefaultValue(THRSTR* run, Value given, uint32_t) {
    if (ObjectCall object{given.AsObject()}) {
        // This call can run a script. An object without a default value is stored itself; a
        // negative status ends the call before the former value is touched.
        Result standsFor = object->GetDefaultValue(run);
        if (standsFor) given = standsFor.Take();
        if (standsFor.Status() < 0) return standsFor.Status();
    }
    value = std::move(given);
    return 0;
}

Result CollectionMemberZymObject::GetValue(THRSTR*) {
    return ReadPlace(value);
}
int32_t CollectionMemberZymObject::SetValue(THRSTR*, Value given) {
    // Unlike SetDefaultValue, this stores an object as it is and does not ask for its default
    // value.
    value = std::move(given);
    return 0;
}
Result CollectionMemberZymObject::GetTypeName(THRSTR*) {
    return Value("EMember");
}
Result CollectionMemberZymObject::GetSize(THRSTR*) {
    return Value(GetValueSize(value));
}
Result CollectionMemberZymObject::GetNext(THRSTR*) {
    return ValueOf(Neighbour(link.next));
}
int32_t CollectionMemberZymObject::SetNext(THRSTR* run, Value given) {
    CollectionZymObject* collection = Collection();
    // Setting the next member makes a new one behind this one, and the old neighbour moves on by
    // one. Without a collection nothing happens, and the answer is still 0.
    return collection ? collection->InsertMember(run, this, false, std::move(given)) : 0;
}
Result CollectionMemberZymObject::GetPrevious(THRSTR*) {
    return ValueOf(Neighbour(link.prev));
}
int32_t CollectionMemberZymObject::SetPrevious(THRSTR* run, Value given) {
    CollectionZymObject* collection = Collection();
    return collection ? collection->InsertMember(run, this, true, std::move(given)) : 0;
}
Result CollectionMemberZymObject::GetIsMember(THRSTR*) {
    return Value(1);
}
Result CollectionMemberZymObject::GetIndex(THRSTR*) {
    // The key that the member was stored under, not its position in the list.
    return ReadPlace(key);
}
Result CollectionMemberZymObject::GetParent(THRSTR*) {
    return Value(Collection());
}
