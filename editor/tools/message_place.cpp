#include "editor/tools/message_place.h"

#include <algorithm>
#include <iterator>

#include "base/numbers.h"
#include "base/utilities.h"

namespace {

constexpr size_t None = std::string_view::npos;

// Tools count lines from 1.
int32_t LineNumberAt(std::string_view text, size_t at) {
    return ParseInteger(std::string(text.substr(std::min(at, text.size()))).c_str()) - 1;
}

// The text between two marks, which must come in this order, and the number behind the second.
bool DecodeBetween(std::string_view text, std::string_view before, std::string_view after,
                   MessagePlace& place) {
    size_t start = text.find(before);
    if (start == None) return false;
    start += before.size();
    size_t end = text.find(after, start);
    if (end == None) return false;
    place.file = text.substr(start, end - start);
    place.line = LineNumberAt(text, end + after.size());
    return true;
}

// The position of the n-th blank, counted from 1.
size_t FindBlank(std::string_view text, int32_t n) {
    size_t at = text.find(' ');
    while (--n > 0 && at != None) at = text.find(' ', at + 1);
    return at;
}

// The bracket that closes the one at the place; names of folders may have brackets, too.
size_t FindClosingBracket(std::string_view text, size_t open) {
    int32_t depth = 0;
    for (size_t at = open; at < text.size(); ++at) {
        if (text[at] == '(') ++depth;
        if (text[at] == ')' && --depth == 0) return at;
    }
    return None;
}

// ---- One rule a tool ----

//   File "a.py", line 3
void DecodePython(std::string_view text, MessagePlace& place) {
    size_t open = text.find('"'), close = open == None ? None : text.find('"', open + 1);
    if (close == None) return;
    size_t number = text.find_first_of("0123456789", close);
    if (number == None) return;
    place.file = text.substr(open + 1, close - open - 1);
    place.line = LineNumberAt(text, number);
}

//   a.c:3: error
void DecodeGcc(std::string_view text, MessagePlace& place) {
    if (text.starts_with('\t')) text.remove_prefix(1);
    for (size_t colon = text.find(':'); colon != None; colon = text.find(':', colon + 1)) {
        if (colon + 1 == text.size() || !IsDigit(text[colon + 1])) continue;
        place.file = text.substr(0, colon);
        place.line = LineNumberAt(text, colon + 1);
        return;
    }
}

//   a.cpp(3) : error
void DecodeMicrosoft(std::string_view text, MessagePlace& place) {
    text = TrimBlanks(text, true, false);
    size_t bracket = text.find('(');
    // A folder may have brackets in its name, but behind the number stands a colon.
    for (size_t open = bracket; open != None; open = text.find('(', open + 1)) {
        size_t end = text.find_first_not_of("0123456789,", open + 1);
        if (end == open + 1 || end == None || text[end] != ')') continue;
        if (!TrimBlanks(text.substr(end + 1), true, false).starts_with(':')) continue;
        bracket = open;
        break;
    }
    if (bracket == None) return;
    place.file = text.substr(0, bracket);
    place.line = LineNumberAt(text, bracket + 1);
}

//   Error E2268 C:\a.cpp 3: ...
void DecodeBorland(std::string_view text, MessagePlace& place) {
    size_t at = text.find(' ');
    if (at == None) return;
    at = text.find_first_not_of(' ', at);
    at = at == None ? None : text.find(' ', at);
    at = at == None ? None : text.find_first_not_of(' ', at);
    if (at == None || text.size() - at < 3) return;
    text.remove_prefix(at);
    size_t colon = text.find(':', 2);  // not that of a drive
    size_t blank = colon == None ? None : text.rfind(' ', colon);
    if (blank == None || blank == 0) return;
    place.file = text.substr(0, blank);
    place.line = LineNumberAt(text, blank + 1);
}

//   ... at a.pl line 3.
void DecodePerl(std::string_view text, MessagePlace& place) {
    if (DecodeBetween(text, " at ", " line ", place) && place.file.empty()) place = {};
}

//   ... at line 3 of file 'a.lua'
void DecodeLua(std::string_view text, MessagePlace& place) {
    constexpr std::string_view File = "file ", Line = "at line ";
    size_t file = text.find(File), line = text.find(Line);
    if (file == None || line == None) return;
    size_t name = file + File.size() + 1;
    size_t quote = text.find('\'', name);
    if (quote != None) place.file = text.substr(name, quote - name);
    place.line = LineNumberAt(text, line + Line.size());
}

//   ... in a.cs:line 3
void DecodeNet(std::string_view text, MessagePlace& place) {
    if (!DecodeBetween(text, " in ", ":line ", place)) DecodeLua(text, place);
}

//   ... in a.php on line 3
void DecodePhp(std::string_view text, MessagePlace& place) {
    DecodeBetween(text, " in ", " on line ", place);
}

//   name<tab>a.c<tab>/^int name/ : what stands behind the file tells the line
void DecodeCtags(std::string_view text, MessagePlace& place) {
    for (size_t tab = text.find('\t'); tab != None; tab = text.find('\t', tab + 1)) {
        std::string_view address = text.substr(tab + 1);
        if (!address.starts_with("/^") && (address.empty() || !IsDigit(address[0]))) continue;
        std::string_view before = text.substr(0, tab);
        place.file = before.substr(before.find_last_of("\t\n\r \"$%'*,;<>?[]^`{}|") + 1);
        place.line = 0;
        return;
    }
    DecodePhp(text, place);
}

//   +++ a.c<tab>2020-01-01
void DecodeDiff(std::string_view text, MessagePlace& place) {
    constexpr size_t Name = 4;
    size_t tab = text.find('\t');
    if (tab == None) return;
    if (tab > Name) place.file = text.substr(Name, tab - Name);
    place.line = 0;
}

//   Line 3, file a.f
void DecodeLahey(std::string_view text, MessagePlace& place) {
    size_t number = FindBlank(text, 1), name = FindBlank(text, 3);
    if (FindBlank(text, 2) == None) return;
    if (name != None) place.file = TrimBlanks(text.substr(name));
    place.line = LineNumberAt(text, number + 1);
}

//   Error 71 at (3:a.f90) : ...
void DecodeIfc(std::string_view text, MessagePlace& place) {
    size_t open = text.find('('), colon = open == None ? None : text.find(':', open);
    size_t close = colon == None ? None : text.find(')', colon);
    if (close == None) return;
    place.file = text.substr(colon + 1, close - colon - 1);
    place.line = LineNumberAt(text, open + 1);
}

//   fortcom: Error: a.f90, line 3: ...
void DecodeIfort(std::string_view text, MessagePlace& place) {
    constexpr std::string_view Line = ", line ";
    size_t line = text.find(Line), colon = text.rfind(':');
    if (line != None && colon > line) DecodeBetween(text, ": Error: ", Line, place);
}

//   cf90-113 f90fe: ERROR SHF3D, File = a.f90, Line = 3, Column = 1
void DecodeAbsoft(std::string_view text, MessagePlace& place) {
    DecodeBetween(text, " File = ", ", Line = ", place);
}

//   line 3 column 1 - Warning: ...
void DecodeTidy(std::string_view text, MessagePlace& place) {
    if (FindBlank(text, 4) == None) return;
    place.line = LineNumberAt(text, FindBlank(text, 1) + 1);
    place.column = LineNumberAt(text, FindBlank(text, 3) + 1);
}

//   at a.b.c(a.java:3)
void DecodeJava(std::string_view text, MessagePlace& place) {
    size_t open = text.rfind('('), colon = open == None ? None : text.find(':', open);
    if (colon == None || colon == open + 1) return;
    place.file = text.substr(open + 1, colon - open - 1);
    place.line = LineNumberAt(text, colon + 1);
}

//   ... At Line(3) in File(C:\a.dvq)
void DecodeEngine(std::string_view text, MessagePlace& place) {
    constexpr std::string_view File = "File(", Line = "Line(";
    // What went wrong stands in front, and may hold anything.
    const size_t named = text.find(" in File("), file = text.find(File, named == None ? 0 : named);
    if (file == None) return;
    size_t line = text.rfind(Line, file);
    if (line == None) line = text.find(Line);
    if (line == None) return;
    size_t bracket = file + File.size() - 1, close = FindClosingBracket(text, bracket);
    if (close == None) close = text.find_last_not_of("\r\n") + 1;
    place.file = text.substr(bracket + 1, close - bracket - 1);
    place.line = LineNumberAt(text, line + Line.size());
}

// The component gives the engine's messages whatever style their beginning reminds it of. Lines of
// scripts have such words, too: Read File(vIn) MaxLine(80)
bool IsOfEngine(std::string_view text) {
    const size_t file = text.find(" in File(");
    return file != None && text.rfind("Line(", file) != None;
}

//   C:\a (2)\b.dvq:3:text, as a search in files prints it
bool IsFoundLine(std::string_view text) {
    if (!text.starts_with("\\\\") && text.find(":\\") != 1) return false;
    const size_t colon = text.find(':', 2);
    if (colon == None) return false;
    const size_t end = text.find_first_not_of("0123456789", colon + 1);
    return end != None && end > colon + 1 && text[end] == ':';
}

// By style. Those without a rule are command lines and changed lines, which are no messages.
using Rule = void (*)(std::string_view, MessagePlace&);
constexpr Rule Rules[] = {
    nullptr,      DecodePython, DecodeGcc,  DecodeMicrosoft, nullptr,   DecodeBorland,
    DecodePerl,   DecodeNet,    DecodeLua,  DecodeCtags,     nullptr,   nullptr,
    nullptr,      DecodeDiff,   DecodePhp,  DecodeLahey,     DecodeIfc, DecodeIfort,
    DecodeAbsoft, DecodeTidy,   DecodeJava, DecodeEngine,
};

}  // namespace

bool IsMessageStyle(int32_t style) {
    return style == MessageStyle::Default ||
           (style > 0 && style < std::ssize(Rules) && Rules[style]);
}

MessagePlace DecodeMessageLine(std::string_view text, int32_t style) {
    // The component takes a folder with brackets in its name for no message at all.
    if (IsFoundLine(text))
        style = MessageStyle::Gcc;
    else if (style == MessageStyle::Default || IsOfEngine(text))
        style = MessageStyle::Engine;
    MessagePlace place;
    if (IsMessageStyle(style)) Rules[style](text, place);
    return place;
}
