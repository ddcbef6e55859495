// Which documents and books are open, and which of them are active. A document and a book can be
// active at the same time.
#pragma once

#include <utility>

#include "standin/framemaker/objects/object.h"

namespace framemaker {

// A document or book with room for its objects. An invisible one doesn't become active.
Object& OpenNew(HostObjectType type, bool visible);
// Forgets it with all that it holds. The visible one that was active before becomes it again.
void CloseAndForget(HostId file);

// A file that is being made. Unless it is finished it is forgotten, as when memory runs out.
class UnfinishedFile {
  public:
    explicit UnfinishedFile(HostId file) : file_(file) {}
    UnfinishedFile(const UnfinishedFile&) = delete;
    ~UnfinishedFile() {
        if (file_) CloseAndForget(file_);
    }
    HostId Id() const { return file_; }
    HostId Finish() { return std::exchange(file_, 0); }

  private:
    HostId file_;
};

void Activate(HostId file);
void Show(HostId file);  // on the screen, where it becomes active

}  // namespace framemaker
