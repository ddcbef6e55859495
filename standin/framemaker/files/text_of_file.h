// The text of a file, to go into a document: that of a flow with all that is anchored in it, or the
// lines of a plain text.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "standin/framemaker/clipboard/clip.h"

namespace framemaker {

struct TextSource {
    std::string file;
    std::string flow;         // its tag; empty for the main one
    std::string application;  // for XML
};

class TextOfFile {
  public:
    TextOfFile(const TextSource& source, std::string_view bytes);

    // 0, or why there is no text to be had: the file is damaged or has no such flow.
    int32_t Error() const { return error_; }
    void PutInto(Contents& contents, HostTextLocation location) const;

  private:
    int32_t error_ = 0;
    bool isPlain_ = false;
    std::string lines_;                 // as the host keeps texts
    std::shared_ptr<const Clip> clip_;  // null for an empty flow
};

}  // namespace framemaker
