/*
 * Searches and changes one vector sorted by property code, so a lookup halves the range and Set
 * inserts where its search ended. Set writes only to a vector that no other bag holds, and copies
 * a shared one first.
 */
#include "standin/framemaker/objects/property_bag.h"

#include <algorithm>

namespace framemaker {

std::span<const PropertyBag::Entry> PropertyBag::Entries() const {
    if (!entries_) return {};
    return *entries_;
}

const Value* PropertyBag::Find(HostProperty property) const {
    auto entries = Entries();
    auto entry = std::ranges::lower_bound(entries, property, {}, &Entry::property);
    return entry != entries.end() && entry->property == property ? &entry->value : nullptr;
}

void PropertyBag::Set(HostProperty property, Value value) {
    if (!entries_)
        entries_ = std::make_shared<std::vector<Entry>>();
    else if (entries_.use_count() > 1)
        entries_ = std::make_shared<std::vector<Entry>>(*entries_);
    auto entry = std::ranges::lower_bound(*entries_, property, {}, &Entry::property);
    if (entry != entries_->end() && entry->property == property)
        entry->value = std::move(value);
    else
        entries_->insert(entry, {property, std::move(value)});
}

bool PropertyBag::operator==(const PropertyBag& other) const {
    // Bags that still share a vector are equal without a look at the entries.
    return entries_ == other.entries_ || std::ranges::equal(Entries(), other.Entries());
}

}  // namespace framemaker
