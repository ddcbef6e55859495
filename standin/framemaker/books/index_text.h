// An index from the texts of its markers.
//
// "apples:green;fruit" makes two entries, of which the first has two levels. "apples[aa]" is sorted
// as "aa". <$startrange> and <$endrange> enclose pages, and <$nopage> leaves the page out. A
// backslash takes the meaning from the character behind it.
#pragma once

#include <string>
#include <vector>

namespace framemaker {

struct IndexMarker {
    std::string text;
    std::string page;
};
struct IndexLine {
    int level;  // from 1; 0 is the title of a group, such as "A"
    std::string text;
};
std::vector<IndexLine> MakeIndex(const std::vector<IndexMarker>& markers);

}  // namespace framemaker
