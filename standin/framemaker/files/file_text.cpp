#include "standin/framemaker/files/file_text.h"

#include "base/strings.h"
#include "host/symbols/symbols.h"
#include "standin/framemaker/ids.h"

namespace framemaker {

namespace {

constexpr std::string_view none = "none";  // of a text; "" is another one

}  // namespace

// ---- Writing ----

// There is no object of a type without a name, whatever a client has set.
void FileWriter::Id(HostId id) {
    const char* type = id ? ObjectTypeNameByCode(static_cast<int32_t>(HostTypeOf(id))) : nullptr;
    if (type) Word(type);
    uint32_t number = type ? NumberOf(id) : 0;
    Write(number);
}

void FileWriter::Write(char*& given) {
    given ? Quote(given) : Word(none);
}

void FileWriter::Quote(std::string_view given) {
    text += '"';
    for (char character : given) {
        if (character == '\n')
            text += "\\n";
        else if (character == '"' || character == '\\')
            (text += '\\') += character;
        else
            text += character;
    }
    text += "\" ";
}

// ---- Reading ----

std::string_view FileReader::Word() {
    size_t start = rest_.find_first_not_of(" \n");
    if (start == std::string_view::npos) return Fail(), std::string_view();
    size_t end = rest_.find_first_of(" \n", start);
    std::string_view word = rest_.substr(start, end - start);
    rest_.remove_prefix(start + word.size());
    return word;
}

void FileReader::Id(HostId& id) {
    id = 0;
    std::string word(Word());
    if (word == "0" || word.empty()) return;
    uint32_t known = 0;
    int32_t type = ObjectTypeCodeByName(word.c_str(), &known);
    uint32_t number = 0;
    Read(number);
    if (!known || !number || number > highestNumber) return Fail();
    id = static_cast<HostId>(type) << 24 | number;
}

void FileReader::Read(char*& wanted) {
    wanted = nullptr;
    size_t start = rest_.find_first_not_of(" \n");
    if (start != std::string_view::npos && rest_.substr(start).starts_with(none)) {
        Word();
        return;
    }
    std::string text;
    Read(text);
    if (!HasFailed()) wanted = StrDup(text);
}

void FileReader::Read(std::string& wanted) {
    wanted.clear();
    size_t at = rest_.find_first_not_of(" \n");
    if (at == std::string_view::npos || rest_[at] != '"') return Fail();
    for (++at; at < rest_.size() && rest_[at] != '"'; ++at) {
        char character = rest_[at];
        if (character == '\\' && ++at < rest_.size())
            character = rest_[at] == 'n' ? '\n' : rest_[at];
        wanted += character;
    }
    if (at >= rest_.size()) return Fail();
    rest_.remove_prefix(at + 1);
}

}  // namespace framemaker
