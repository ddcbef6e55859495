// What values know of a script: it is shared, goes with its last holder, and leaves the links to it
// empty.
#pragma once

#include "base/link.h"
#include "base/lists.h"

class ZymScript;

class SharedScript : public ENamedDoubleListObject {
  public:
    void Hold() { ++holders_; }
    void LetGo() {
        if (--holders_ == 0) delete this;
    }
    LinkRecord* HoldLink() { return links_.HoldLink(this); }

    // ZymScript derives from this class alone, so both stand at one address.
    static SharedScript* Of(ZymScript* script) { return reinterpret_cast<SharedScript*>(script); }
    static ZymScript* AsScript(SharedScript* shared) {
        return reinterpret_cast<ZymScript*>(shared);
    }

  private:
    uint32_t holders_ = 0;
    LinkTarget<SharedScript> links_;
};

// Keeps a script.
class SharedScriptHold {
  public:
    SharedScriptHold() = default;
    explicit SharedScriptHold(SharedScript* script) : script_(script) {
        if (script_) script_->Hold();
    }
    SharedScriptHold(const SharedScriptHold& other) : SharedScriptHold(other.script_) {}
    SharedScriptHold(SharedScriptHold&& other) noexcept
        : script_(std::exchange(other.script_, nullptr)) {}
    SharedScriptHold& operator=(SharedScriptHold other) noexcept {
        std::swap(script_, other.script_);
        return *this;
    }
    ~SharedScriptHold() {
        if (script_) script_->LetGo();
    }
    explicit operator bool() const { return script_ != nullptr; }

  private:
    SharedScript* script_ = nullptr;
};
