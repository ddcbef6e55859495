// The host's console while a script runs: each line with the statement that printed it. A report of
// an error in that very statement goes without its place.
#pragma once

#include <map>
#include <string>

#include "tests/scripts/expectations.h"

class RecordedConsole {
  public:
    RecordedConsole();
    RecordedConsole(const RecordedConsole&) = delete;
    RecordedConsole& operator=(const RecordedConsole&) = delete;
    ~RecordedConsole();

    std::map<std::string, LinesBySource> printed;  // by the path of the script

  private:
    void Print(const char* text);

    std::string line_;  // without an end so far
};
