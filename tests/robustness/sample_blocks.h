// The scripts of the language tests and the examples, cut into blocks that mostly stand alone, and
// the blocks into words.
#pragma once

#include <string>
#include <vector>

using Words = std::vector<std::string>;

std::vector<Words> ReadSampleBlocks(const std::vector<std::string>& folders);
std::string Join(const Words& words);
