// What a script says that it prints. The text stands beside the statement, and further lines of the
// same statement below it:
//
//     Write 1 + 2;            // -> 3
//     Loop ForEach(Member) In(vNames) LoopVar(vName)
//       Write vName;          // -> Anna
//                             // -> Berta
//     EndLoop
//
// What is printed outside of any statement, such as a compile error, stands above the first one.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// The lines of the console by the line of the script that printed them; 0 for none.
using LinesBySource = std::map<int32_t, std::vector<std::string>>;

LinesBySource ReadExpectations(const std::filesystem::path& script);
