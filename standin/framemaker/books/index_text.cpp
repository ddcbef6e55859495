#include "standin/framemaker/books/index_text.h"

#include <algorithm>
#include <map>
#include <utility>

#include "hostkit/characters.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"

namespace framemaker {

namespace {

// Without regard to case, then exactly, so that the order never depends on the markers' own.
struct SortKey {
    std::u32string folded;
    std::string text;
    auto operator<=>(const SortKey&) const = default;
};

struct Pages {
    std::vector<std::string> texts;  // in the order of the book
    std::string rangeBegin;
    size_t rangeAt = 0;
    bool isInRange = false;
};
struct Node {
    std::map<SortKey, Node> children;
    std::string text;
    Pages pages;
};

SortKey KeyOf(const std::string& text) {
    std::u32string folded = UnicodeOf(text);
    for (char32_t& character : folded) character = HostLowerCaseCode(character);
    return {folded, text};
}

// Up to one of the ends, which a backslash makes a character like others.
std::string TakeUntil(std::string_view& rest, std::string_view ends) {
    std::string text;
    while (!rest.empty() && ends.find(rest[0]) == ends.npos) {
        if (rest[0] == '\\' && rest.size() > 1) rest.remove_prefix(1);
        text += rest[0];
        rest.remove_prefix(1);
    }
    return text;
}

struct Entry {
    std::vector<std::string> levels;
    std::vector<std::string> keys;
    enum class Use { Page, NoPage, RangeBegin, RangeEnd } use = Use::Page;
};

void ReadBlock(const std::string& block, Entry& entry) {
    if (block == "$nopage") entry.use = Entry::Use::NoPage;
    if (block == "$startrange") entry.use = Entry::Use::RangeBegin;
    if (block == "$endrange") entry.use = Entry::Use::RangeEnd;
}

std::vector<Entry> ReadMarker(std::string_view rest) {
    std::vector<Entry> entries(1);
    entries.back().levels.emplace_back();
    while (true) {
        Entry& entry = entries.back();
        entry.levels.back() += TakeUntil(rest, ":;[<");
        if (rest.empty()) return entries;
        const char end = rest[0];
        rest.remove_prefix(1);
        if (end == ':') {
            entry.levels.emplace_back();
        } else if (end == ';') {
            entries.emplace_back().levels.emplace_back();
        } else {
            std::string inner;
            const std::string_view closing = end == '[' ? ":]" : ">";
            do {
                inner = TakeUntil(rest, closing);
                if (end == '[') entry.keys.push_back(inner);
                const bool goesOn = rest.starts_with(':');
                rest.remove_prefix(std::min<size_t>(1, rest.size()));
                if (!goesOn) break;
            } while (true);
            if (end == '<') ReadBlock(inner, entry);
        }
    }
}

void AddPage(Pages& pages, Entry::Use use, const std::string& page) {
    auto add = [&](const std::string& text) {
        if (!std::ranges::count(pages.texts, text)) pages.texts.push_back(text);
    };
    switch (use) {
        case Entry::Use::NoPage:
            return;
        case Entry::Use::RangeBegin:
            pages.isInRange = true;
            pages.rangeBegin = page;
            add(page);
            pages.rangeAt = std::ranges::find(pages.texts, page) - pages.texts.begin();
            return;
        case Entry::Use::RangeEnd: {
            if (!std::exchange(pages.isInRange, false)) return add(page);
            const std::string dash =
                HostConvertText("\xE2\x80\x93", HostEncoding::Utf8, TextEncoding());
            if (page == pages.rangeBegin) return;
            pages.texts[pages.rangeAt] = pages.rangeBegin + dash + page;
            pages.texts.resize(pages.rangeAt + 1);  // those between are in the range
            return;
        }
        default:
            add(page);
    }
}

std::string GroupOf(const SortKey& key) {
    const char32_t first = key.folded.empty() ? U' ' : key.folded[0];
    if (first >= '0' && first <= '9') return "Numerics";
    if (!HostIsLetterOrDigitCode(first)) return "Symbols";
    const std::string letter = key.text.substr(0, BytesOfCharacters(key.text, 1));
    if (first >= 'a' && first <= 'z') return std::string(1, static_cast<char>(first - 'a' + 'A'));
    return letter;
}

void Write(const std::map<SortKey, Node>& nodes, int level, std::vector<IndexLine>& lines) {
    std::string group;
    for (auto& [key, node] : nodes) {
        if (level == 1) {
            const std::string its = GroupOf(key);
            if (std::exchange(group, its) != its) lines.push_back({0, its});
        }
        std::string text = node.text;
        for (const std::string& page : node.pages.texts)
            text += (&page == &node.pages.texts.front() ? " " : ", ") + page;
        lines.push_back({level, text});
        Write(node.children, level + 1, lines);
    }
}

}  // namespace

std::vector<IndexLine> MakeIndex(const std::vector<IndexMarker>& markers) {
    Node root;
    for (const IndexMarker& marker : markers) {
        for (const Entry& entry : ReadMarker(marker.text)) {
            Node* node = &root;
            for (size_t i = 0; i < entry.levels.size(); ++i) {
                const std::string& text = entry.levels[i];
                const bool hasKey = i < entry.keys.size() && !entry.keys[i].empty();
                SortKey key = KeyOf(hasKey ? entry.keys[i] : text);
                key.text = text;
                node = &node->children[key];
                node->text = text;
            }
            if (!node->text.empty()) AddPage(node->pages, entry.use, marker.page);
        }
    }
    root.children.erase(KeyOf(""));
    std::vector<IndexLine> lines;
    Write(root.children, 1, lines);
    return lines;
}

}  // namespace framemaker
