// Values by the codes of their properties. Copies share their entries until one of them changes, so
// a hundred thousand paragraphs of one format need little more room than one.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "standin/framemaker/ids.h"
#include "standin/framemaker/objects/value.h"

namespace framemaker {

class PropertyBag {
  public:
    struct Entry {
        HostProperty property;
        Value value;

        bool operator==(const Entry&) const = default;
    };

    const Value* Find(HostProperty property) const;  // null when it holds none
    void Set(HostProperty property, Value value);
    std::span<const Entry> Entries() const;  // in the order of the codes

    bool operator==(const PropertyBag& other) const;

  private:
    std::shared_ptr<std::vector<Entry>> entries_;
};

}  // namespace framemaker
