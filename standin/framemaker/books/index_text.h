// An index from the texts of its markers.
//
// "apples:green;fruit" makes two entries, of which the first has two levels. "apples[aa]" is sorted
// as "aa". <$startrange> and <$endrange> enclose pages, and <$nopage> leaves the page out. A
// backslash takes the meaning from the character behind it.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace framemaker {

// A hypertext command at an offset in a line.
struct ListLink {
    int32_t offset;
    std::string command;
};

struct IndexMarker {
    std::string text;
    std::string page;
    std::string link;  // from its page; empty for none
};
struct IndexLine {
    int level;  // from 1; 0 is the title of a group, such as "A"
    std::string text;
    std::vector<ListLink> links;
};
std::vector<IndexLine> MakeIndex(const std::vector<IndexMarker>& markers);

// Texts are in the order of their language when these are in that of their bytes. Case doesn't
// count, and letters with marks stand beside those without.
std::string OrderOf(const std::string& text);

}  // namespace framemaker
