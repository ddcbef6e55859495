/*
 * Keeps script values in a doubly linked list of member objects that scripts can hold and walk.
 * New members are made by MakeMember, given a key if there is one, and joined by LinkIn; they
 * leave through RemoveMember. Those last two keep the list, the references between member and
 * collection, and the key index in step. A lookup by key walks a short list and asks the index in
 * a longer one. The index can be dropped at any moment, as the next long lookup builds it again
 * from the list.
 */
#include "objects/containers/collection.h"

#include "core/conversions.h"
#include "objects/containers/argument_names.h"

namespace {

int32_t GiveMember(THRSTR* run, const CollectionMemberLink* link, DataPacket* result) {
    return link ? result->SetObject(run, link->member) : result->SetNull(run);
}

// The cast holds because LinkIn puts nothing but CollectionMemberLink into the list. A null
// neighbour stays null.
CollectionMemberLink* Neighbour(EDoubleListObject* link) {
    return static_cast<CollectionMemberLink*>(link);
}

}  // namespace

// ---- Members by their keys ----

MemberIndex::Key MemberIndex::KeyOf(const DPKTSTR* key) {
    // Covers must have accepted the key before. The number 5 and the text "5" land in different
    // alternatives of the variant, so they never match. For a text the result is a view, so a key
    // in the index must keep its packet until the member is taken out.
    if (key->typeCode == DataType::Integer) return key->value.integer;
    return View(key->value.text);
}

CollectionMemberZymObject* MemberIndex::Find(const DPKTSTR* key) const {
    const auto found = members_.find(KeyOf(key));
    return found == members_.end() ? nullptr : found->second;
}

bool MemberIndex::Add(CollectionMemberZymObject* member) try {
    // try_emplace leaves an existing entry alone, so of two members with the same key the earlier
    // one stays. The later one is recorded only by the flag. A key that is not covered counts as
    // success: such keys are found by walking.
    if (Covers(member->key.data) && !members_.try_emplace(KeyOf(member->key.data), member).second)
        hasDuplicates_ = true;
    return true;
} catch (const std::bad_alloc&) {
    return false;
}

bool MemberIndex::Remove(const CollectionMemberZymObject* member) {
    const DPKTSTR* key = member->key.data;
    // A member with an uncovered key, or a later one with a repeated key, has no entry of its own,
    // so the index stays right without it.
    if (!Covers(key) || Find(key) != member) return true;
    members_.erase(KeyOf(key));
    // The flag covers the whole index, not one key. With keys A, A, B, removing the second A keeps
    // the index, but removing the first A or B answers false and the caller drops it.
    return !hasDuplicates_;
}

// ---- The collection ----

CollectionZymObject::CollectionZymObject() : ObjectWithMembers("ECollection") {
    kind = ObjectKind::ECollection;
    freedWithoutReferences = true;
}

std::span<const CollectionZymObject::Property> CollectionZymObject::Properties() {
    using Collection = CollectionZymObject;
    // Assigning to FirstMember or LastMember does not replace that member but adds a new one at
    // that end. The rows without a third entry have no setter.
    static constexpr Property rows[] = {
        {"FirstMember", &Collection::GetFirst, &Collection::PushFrontValue},
        {"LastMember", &Collection::GetLast, &Collection::PushBackValue},
        {"ObjectName", &Collection::GetObjectName},
        {"ObjectSize", &Collection::GetCount},
        {"Size", &Collection::GetCount},
        {"Count", &Collection::GetCount},
    };
    return rows;
}

std::span<const CollectionZymObject::Method> CollectionZymObject::Methods() {
    using Collection = CollectionZymObject;
    static constexpr Method rows[] = {
        {"PopBack", &Collection::PopBack},       {"PopFront", &Collection::PopFront},
        {"PushBack", &Collection::PushBack},     {"PushFront", &Collection::PushFront},
        {"FindMember", &Collection::FindMember},
    };
    return rows;
}

void CollectionZymObject::MarkChildren() {
    // A member marks its collection in turn, so whichever of them is reached first leads to the
    // other, and through the collection to the neighbours.
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members)) link.held.Mark();
}

int32_t CollectionZymObject::FreeContents() {
    // Dropped first, so that RemoveMember does not update an index for members that all leave.
    index_.reset();
    while (CollectionMemberLink* link = members.First()) RemoveAndRetire(link->member);
    return 0;
}

int32_t CollectionZymObject::ConvertToDataType(THRSTR* run, uint32_t target, DataPacket* result) {
    if (target != DataType::Strings)
        return ZymObjectInterface::ConvertToDataType(run, target, result);
    HostStringList texts{};
    InitStringsList(&texts, members.count);
    // A count of zero means failure only when there are members; an empty collection goes on and
    // gives an empty list.
    if (!texts.count && members.count) return Status::MemoryFailure;
    uint32_t filled = 0;
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members)) {
        DPKTSTR* value = link.member->value.GetData();
        char* text = value ? value->GetTextCopy(run) : nullptr;
        // A member without a value or text still fills its slot, so the texts keep the positions
        // of their members.
        texts.items[filled++] = text ? text : StrDup("");
    }
    return result->AdoptStrings(run, &texts);
}

int32_t CollectionZymObject::GetCount(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, members.count);
}
int32_t CollectionZymObject::GetFirst(THRSTR* run, DataPacket* result) {
    return GiveMember(run, members.First(), result);
}
int32_t CollectionZymObject::GetLast(THRSTR* run, DataPacket* result) {
    return GiveMember(run, members.Last(), result);
}

int32_t CollectionZymObject::GetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* result) {
    CollectionMemberZymObject* member = FindMemberByKey(run, index);
    return GiveMember(run, member ? &member->link : nullptr, result);
}

int32_t CollectionZymObject::SetValueByIndex(THRSTR* run, DataPacket* index, DataPacket* value) {
    // A known key gets its value changed in place, an unknown one joins at the end. With an empty
    // key nothing is found, so a new member without a key is added.
    if (CollectionMemberZymObject* member = FindMemberByKey(run, index))
        return member->StoreValue(run, value);
    return AddMemberAtTail(run, value, index);
}

// ---- Members come and go ----

CollectionMemberZymObject* CollectionZymObject::Find(EVarData CollectionMemberZymObject::*slot,
                                                     DataPacket* wanted) {
    if (!wanted->packet) return nullptr;
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members)) {
        // Members whose slot is empty are passed over and never match.
        DPKTSTR* held = (link.member->*slot).GetData();
        if (held && ComparePackets(held, wanted->packet, nullptr, 1, 0) == 0) return link.member;
    }
    return nullptr;
}
// Without memory there is no index, and the members are walked.
bool CollectionZymObject::HasIndex() {
    if (index_) return true;
    index_.reset(new (std::nothrow) MemberIndex);
    // Walking from the front makes the first of several equal keys the one that is kept, as in
    // Find. If an Add fails, the index is reset and the null check skips the remaining members.
    for (CollectionMemberLink& link : Items<CollectionMemberLink>(members))
        if (index_ && !index_->Add(link.member)) index_.reset();
    return index_ != nullptr;
}
CollectionMemberZymObject* CollectionZymObject::FindMemberByKey(THRSTR*, DataPacket* key) {
    constexpr int32_t longWalk = 16;
    // With 16 members the list is still walked, with 17 the index is used. The order of the tests
    // matters: HasIndex builds the index, so it is asked last. Both ways give the same member.
    if (members.count > longWalk && MemberIndex::Covers(key->packet) && HasIndex())
        return index_->Find(key->packet);
    return Find(&CollectionMemberZymObject::key, key);
}
CollectionMemberZymObject* CollectionZymObject::FindMemberByValue(THRSTR*, DataPacket* value) {
    return Find(&CollectionMemberZymObject::value, value);
}

ObjectReference CollectionZymObject::MakeMember(THRSTR* run, DataPacket* value, int32_t* status) {
    auto* member = new (std::nothrow) CollectionMemberZymObject;
    const ObjectReference held(member);
    *status = held ? member->StoreValue(run, value) : Status::InternalError;
    return held;
}

// Without `after` the new member becomes the first.
void CollectionZymObject::LinkIn(const ObjectReference& held, CollectionMemberLink* after) {
    CollectionMemberLink& link = static_cast<CollectionMemberZymObject*>(held.Get())->link;
    members.InsertAfter(&link, after);
    link.held = held;
    link.parent = ObjectReference(this);
    // Add reads the member's key, so the key must be set before LinkIn is called. If it cannot be
    // added, the whole index goes, because an incomplete one would miss members.
    if (index_ && !index_->Add(link.member)) index_.reset();
}

int32_t CollectionZymObject::AddMemberAtTail(THRSTR* run, DataPacket* value, DataPacket* key) {
    int32_t status = 0;
    // Storing the value can run scripts, so the key's packet is held until it has been copied into
    // or set on the member.
    const PacketGuard heldKey(key->packet);
    const ObjectReference member = MakeMember(run, value, &status);
    if (status) return status;
    static_cast<CollectionMemberZymObject*>(member.Get())->key.SetData(run, key->packet);
    LinkIn(member, members.Last());
    return 0;
}

int32_t CollectionZymObject::PushBackValue(THRSTR* run, DataPacket* value) {
    DataPacket noKey;
    return AddMemberAtTail(run, value, &noKey);
}
int32_t CollectionZymObject::PushFrontValue(THRSTR* run, DataPacket* value) {
    int32_t status = 0;
    const ObjectReference member = MakeMember(run, value, &status);
    if (!status) LinkIn(member, nullptr);
    return status;
}
int32_t CollectionZymObject::InsertMember(THRSTR* run, CollectionMemberZymObject* anchor,
                                          bool before, DataPacket* value) {
    int32_t status = 0;
    const ObjectReference member = MakeMember(run, value, &status);
    if (status) return status;
    // Checked after MakeMember, because a script run by it may have taken the anchor out. An
    // anchor from another collection is refused here too.
    if (anchor->link.owner != &members) return Status::OutOfRange;
    // In A, B, inserting before B links after A. Before A there is no previous link, and the null
    // makes the new member the first.
    LinkIn(member, before ? Neighbour(anchor->link.prev) : &anchor->link);
    return 0;
}

int32_t CollectionZymObject::RemoveMember(CollectionMemberZymObject* member) {
    if (member->link.owner != &members) return Status::OutOfRange;
    members.Remove(&member->link);
    // The index finds its entry through the member's key, so this must come before the key is
    // released.
    if (index_ && !index_->Remove(member)) index_.reset();
    // Without a parent, Collection() gives null, so a later FreeContents of the member does not
    // try to remove it again.
    member->link.parent = ObjectReference();
    member->link.held = ObjectReference();
    return 0;
}

void CollectionZymObject::RemoveAndRetire(CollectionMemberZymObject* member) {
    if (RemoveMember(member) == 0) DeleteZymObject(nullptr, member);
}

// ---- Methods ----

int32_t CollectionZymObject::Pop(THRSTR* run, CollectionMemberLink* link, DataPacket* result) {
    if (!link) return result->SetNull(run);
    // The value is detached before the member is retired, so that it outlives the member and goes
    // to the caller.
    result->packet = link->member->value.DetachData();
    RemoveAndRetire(link->member);
    return 0;
}
int32_t CollectionZymObject::PopBack(THRSTR* run, NamedArgList*, DataPacket* result) {
    return Pop(run, members.Last(), result);
}
int32_t CollectionZymObject::PopFront(THRSTR* run, NamedArgList*, DataPacket* result) {
    return Pop(run, members.First(), result);
}

int32_t CollectionZymObject::PushBack(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    int32_t status = 0;
    // Argument names play no part here. SetUp uses this too, so a collection created with
    // arguments starts with them in their order.
    for (const NamedArg& argument : Arguments(arguments)) {
        DataPacket held(argument.value);
        status = PushBackValue(run, &held);
    }
    return status;
}

// From the last to the first, so that they end up in their own order.
int32_t CollectionZymObject::PushFront(THRSTR* run, NamedArgList* arguments, DataPacket*) {
    int32_t status = 0;
    // For three arguments i runs 2, 1, 0. Without a list it starts at 0 and the body never runs.
    for (int32_t i = arguments ? arguments->count : 0; i-- > 0;) {
        DataPacket held(arguments->items[i].value);
        status = PushFrontValue(run, &held);
    }
    return status;
}

int32_t CollectionZymObject::FindMember(THRSTR* run, NamedArgList* arguments, DataPacket* result) {
    DataPacket wanted;
    for (const NamedArg& argument : Arguments(arguments)) {
        // One argument with another name fails the whole call, even after a valid one. If both
        // names are given, the later one counts.
        if (!IsNamed(argument, {"Value", "FuncArg1"})) return Status::InvalidParameter;
        wanted.packet = argument.value;
    }
    // Without a value to look for the result is left untouched; a value that is not found gives
    // Null.
    if (!wanted.packet) return 0;
    CollectionMemberZymObject* member = FindMemberByValue(run, &wanted);
    return GiveMember(run, member ? &member->link : nullptr, result);
}

// ---- A member ----

CollectionMemberZymObject::CollectionMemberZymObject() : ObjectWithMembers("ECollectionMember") {
    freedWithoutReferences = true;
    value.container = key.container = this;
}

std::span<const CollectionMemberZymObject::Property> CollectionMemberZymObject::Properties() {
    using Member = CollectionMemberZymObject;
    static constexpr Property rows[] = {
        {"Value", &Member::GetValue, &Member::SetValue},
        {"NextMember", &Member::GetNext, &Member::SetNext},
        {"PrevMember", &Member::GetPrevious, &Member::SetPrevious},
        {"IsMember", &Member::GetIsMember},
        {"Parent", &Member::GetParent},
        {"Index", &Member::GetIndex},
        {"ObjectName", &Member::GetTypeName},
        {"ObjectSize", &Member::GetSize},
        {"Size", &Member::GetSize},
        {"Count", &Member::GetSize},
    };
    return rows;
}

void CollectionMemberZymObject::MarkChildren() {
    value.MarkData();
    key.MarkData();
    link.parent.Mark();
}

int32_t CollectionMemberZymObject::FreeContents() {
    CollectionZymObject* collection = Collection();
    // A member that is freed leaves its collection first, so the list keeps no link to it. The
    // destructor comes here as well, and then finds no collection if the member has already left.
    return collection ? collection->RemoveMember(this) : 0;
}

int32_t CollectionMemberZymObject::StoreValue(THRSTR* run, DataPacket* holder) {
    // GetObjectDefault works on the holder itself, so the packet it came with is held meanwhile,
    // and holder->packet is read again afterwards. Only a negative status stops the storing.
    const PacketGuard held(holder->packet);
    const int32_t status = holder->GetObjectDefault(run);
    return status < 0 ? status : value.SetData(run, holder->packet);
}

int32_t CollectionMemberZymObject::GetDataPointer(THRSTR* run, DataPacket* result) {
    return result->SetVarDataReference(run, &value);
}
int32_t CollectionMemberZymObject::SetDefaultValue(THRSTR* run, DataPacket* holder, uint32_t) {
    // Unlike StoreValue, this does not ask a script object for its default value but stores the
    // packet as it is.
    value.SetData(run, holder->packet);
    return 0;
}

int32_t CollectionMemberZymObject::GetValue(THRSTR*, DataPacket* result) {
    result->packet = value.GetData();
    return 0;
}
int32_t CollectionMemberZymObject::SetValue(THRSTR* run, DataPacket* holder) {
    return SetDefaultValue(run, holder, 0);
}
int32_t CollectionMemberZymObject::GetTypeName(THRSTR* run, DataPacket* result) {
    return result->SetString(run, "EMember");
}
int32_t CollectionMemberZymObject::GetSize(THRSTR* run, DataPacket* result) {
    // The size is that of the value, and 0 if there is none. Size, Count and ObjectSize all read
    // it.
    return result->SetInt(run, value.GetData() ? GetValueSize(value.data) : 0);
}
int32_t CollectionMemberZymObject::GetNext(THRSTR* run, DataPacket* result) {
    return GiveMember(run, Neighbour(link.next), result);
}
int32_t CollectionMemberZymObject::SetNext(THRSTR* run, DataPacket* holder) {
    CollectionZymObject* collection = Collection();
    // Inserts a new member and keeps the old neighbour: in A, C, setting NextMember of A to B
    // gives A, B, C. A member outside a collection ignores the assignment and answers 0.
    return collection ? collection->InsertAfterMember(run, this, holder) : 0;
}
int32_t CollectionMemberZymObject::GetPrevious(THRSTR* run, DataPacket* result) {
    return GiveMember(run, Neighbour(link.prev), result);
}
int32_t CollectionMemberZymObject::SetPrevious(THRSTR* run, DataPacket* holder) {
    CollectionZymObject* collection = Collection();
    return collection ? collection->InsertBeforeMember(run, this, holder) : 0;
}
int32_t CollectionMemberZymObject::GetIsMember(THRSTR* run, DataPacket* result) {
    return result->SetInt(run, 1);
}
int32_t CollectionMemberZymObject::GetIndex(THRSTR* run, DataPacket* result) {
    // Members that were pushed or inserted have no key and read Null; Index is the key, not a
    // position.
    if (!key.GetData()) return result->SetNull(run);
    result->packet = key.data;
    return 0;
}
int32_t CollectionMemberZymObject::GetParent(THRSTR* run, DataPacket* result) {
    CollectionZymObject* collection = Collection();
    return collection ? result->SetObject(run, collection) : result->SetNull(run);
}
