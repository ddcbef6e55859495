// Owns one reference to a COM object.
#pragma once

#include <utility>

namespace corvak {

// Takes over a reference that the caller already has, without adding one, and releases it at the
// end of its life. Moving leaves the source empty.
template <class Interface>
class ComReference {
  public:
    ComReference() = default;
    explicit ComReference(Interface* object) : object_(object) {}
    ComReference(ComReference&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    // Swaps, so the reference held before is released when the other one dies, not here.
    ComReference& operator=(ComReference&& other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~ComReference() {
        if (object_) object_->Release();
    }
    Interface* Get() const { return object_; }
    Interface* operator->() const { return object_; }
    explicit operator bool() const { return object_; }
    // For functions that answer an object.
    Interface** Place() { return &object_; }

  private:
    Interface* object_ = nullptr;
};

}  // namespace corvak
