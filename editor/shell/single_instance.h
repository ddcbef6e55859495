// Several editors on one desktop, of which one opens the files for all: the others hand their
// command lines over to it. A mutex says whether there is one, and a message finds its window.
#pragma once

#include <cstdint>
#include <string>

struct HWND__;

class UniqueInstance {
  public:
    UniqueInstance();
    UniqueInstance(const UniqueInstance&) = delete;
    UniqueInstance& operator=(const UniqueInstance&) = delete;
    ~UniqueInstance() { GiveUp(); }

    // Does this editor open files for others?
    bool AcceptsFiles() const { return accepts_; }
    // At the start: takes the role when it is free.
    void Initialise();
    // True when another editor has taken the command line; its window is in front then.
    bool HandOver(HWND__* own, const std::string& commandLine);
    // Takes the role, from another editor if need be, or gives it up.
    void Toggle(HWND__* own);
    // The message by which the editors find each other. A result that isn't 0 answers it.
    intptr_t HandleMessage(uint32_t message, intptr_t givesUp);

  private:
    bool Take();
    void GiveUp();
    HWND__* FindOther(HWND__* own) const;

    uint32_t message_;
    void* mutex_ = nullptr;
    bool accepts_ = false;
    bool otherHasIt_ = false;
};
