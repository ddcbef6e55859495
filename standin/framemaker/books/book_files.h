// The documents of a book, open for as long as something is done with all of them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "standin/framemaker/objects/open_files.h"

namespace framemaker {

struct BookFile {
    HostId component;
    std::string title;                     // as the book names it
    std::string name;                      // with its folder
    std::string place;                     // seen from the book, and the same in a copy of both
    HostId document = 0;                   // 0 when it can't be opened
    bool isMade = false;                   // there is such a file, whatever is in it
    bool isText = false;                   // plain text, which keeps no numbers
    bool isGenerated = false;              // a list or an index
    std::unique_ptr<UnfinishedFile> ours;  // null when it was open already
};

class BookFiles {
  public:
    // In the order of the book, without folders and what is excluded.
    explicit BookFiles(HostId book);

    std::vector<BookFile> files;
    // Those that were not open before are saved. False when one can't be written.
    bool Save();
    // The first one that can't be opened; null when all are.
    const BookFile* Missing() const;
};

}  // namespace framemaker
