// The host's console while a script runs: each line with the statement that printed it.
#pragma once

#include <map>
#include <string>

#include "tests/scripts/expectations.h"

class RecordedConsole {
  public:
    // `folder` is left out of what is printed, so that error reports are the same everywhere.
    explicit RecordedConsole(std::string folder);
    RecordedConsole(const RecordedConsole&) = delete;
    RecordedConsole& operator=(const RecordedConsole&) = delete;
    ~RecordedConsole();

    std::map<std::string, LinesBySource> printed;  // by the path of the script

  private:
    void Print(std::string text);

    std::string folder_;
    std::string line_;  // without an end so far
};
