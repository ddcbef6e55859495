// Links: how something is referred to that may die first.
//
// Slots, script objects, scripts and runs can disappear while values still point at them: a local
// variable at the end of its Sub, an object that a script deletes. Nobody keeps their bare address
// across code that can run a script. Instead the target makes, when it is first pointed at, one
// small record that holds its address; everybody who refers to the target holds the record. When
// the target dies it empties the record, when it moves it corrects it, and the record itself goes
// with its last holder. A holder that finds it empty reads Null.
#pragma once

#include <cstdint>
#include <utility>

#include "hostkit/memory.h"

// A block that its holders share. It is freed with the last of them.
struct SharedBlock {
    uint32_t holders = 1;
};

struct LinkRecord : SharedBlock, SmallObject {
    explicit LinkRecord(void* target) : target(target) {}

    static LinkRecord* Hold(LinkRecord* record) {
        if (record) ++record->holders;
        return record;
    }
    static void Release(LinkRecord* record) {
        if (record && --record->holders == 0) delete record;
    }
    template <class Target>
    static Target* Follow(const LinkRecord* record) {
        return record ? static_cast<Target*>(record->target) : nullptr;
    }

    void* target;
};

// The part of a target that owns its record. Derive from it, or keep it as a member.
template <class Target>
class LinkTarget {
  public:
    LinkTarget() = default;
    LinkTarget(const LinkTarget&) {}  // a copy is a new target
    LinkTarget& operator=(const LinkTarget&) { return *this; }
    ~LinkTarget() { EmptyLinks(); }

    // The record of this target, made on first use; the caller gets a hold of it.
    LinkRecord* HoldLink(Target* self) {
        if (!record_) record_ = new LinkRecord(self);
        return LinkRecord::Hold(record_);
    }
    // How many refer to the target.
    uint32_t CountHolders() const { return record_ ? record_->holders - 1 : 0; }
    // From now on everybody who points here reads Null.
    void EmptyLinks() {
        if (!record_) return;
        record_->target = nullptr;
        LinkRecord::Release(std::exchange(record_, nullptr));
    }

  private:
    LinkRecord* record_ = nullptr;
};

// A holder for C++ code: `Link<EVarData> slot(target)`, then `slot.Get()`, which may be null.
template <class Target>
class Link {
  public:
    Link() = default;
    explicit Link(Target* target) : record_(target ? target->HoldLink() : nullptr) {}
    Link(const Link& other) : record_(LinkRecord::Hold(other.record_)) {}
    Link(Link&& other) noexcept : record_(std::exchange(other.record_, nullptr)) {}
    Link& operator=(Link other) noexcept {
        std::swap(record_, other.record_);
        return *this;
    }
    ~Link() { LinkRecord::Release(record_); }

    Target* Get() const { return LinkRecord::Follow<Target>(record_); }
    explicit operator bool() const { return Get() != nullptr; }

  private:
    LinkRecord* record_ = nullptr;
};
