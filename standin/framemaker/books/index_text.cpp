#include "standin/framemaker/books/index_text.h"

#include <algorithm>
#include <map>
#include <utility>

#include "base/windows_api.h"
#include "hostkit/characters.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"

namespace framemaker {

namespace {

// By language, then exactly, so that the order never depends on the markers' own.
struct SortKey {
    std::string order;
    std::string text;
    auto operator<=>(const SortKey&) const = default;
};

struct Page {
    std::string text;
    std::string link;
};
struct Pages {
    std::vector<Page> all;  // in the order of the book
    std::string rangeBegin;
    size_t rangeAt = 0;
    bool isInRange = false;
};
struct Node {
    std::map<SortKey, Node> children;
    std::string text;
    std::string group;
    Pages pages;
};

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

void AddPage(Pages& pages, Entry::Use use, const std::string& page, const std::string& link) {
    auto add = [&] {
        auto known = std::ranges::find(pages.all, page, &Page::text);
        if (known == pages.all.end()) known = pages.all.insert(known, {page, link});
        return known - pages.all.begin();
    };
    switch (use) {
        case Entry::Use::NoPage:
            return;
        case Entry::Use::RangeBegin:
            pages.isInRange = true;
            pages.rangeBegin = page;
            pages.rangeAt = add();
            return;
        case Entry::Use::RangeEnd: {
            if (!std::exchange(pages.isInRange, false)) {
                add();
                return;
            }
            const std::string dash =
                HostConvertText("\xE2\x80\x93", HostEncoding::Utf8, TextEncoding());
            if (page == pages.rangeBegin) return;
            pages.all[pages.rangeAt].text = pages.rangeBegin + dash + page;
            pages.all.resize(pages.rangeAt + 1);  // those between are in the range
            return;
        }
        default:
            add();
    }
}

std::string GroupOf(const std::string& text) {
    const std::u32string characters = UnicodeOf(text);
    const char32_t first = characters.empty() ? U' ' : characters[0];
    if (first >= '0' && first <= '9') return "Numerics";
    if (!HostIsLetterOrDigitCode(first)) return "Symbols";
    constexpr size_t letterWeight = 2;
    const std::string weight = OrderOf(text).substr(0, letterWeight);
    for (char letter = 'A'; letter <= 'Z'; ++letter)
        if (OrderOf({letter}).starts_with(weight)) return {letter};
    if (first > 0xFFFF) return text.substr(0, BytesOfCharacters(text, 1));
    // A letter of another script, without its marks.
    const wchar_t whole = static_cast<wchar_t>(HostUpperCaseCode(first));
    wchar_t parts[8] = {whole};
    FoldStringW(MAP_COMPOSITE, &whole, 1, parts, static_cast<int>(std::size(parts)));
    return HostTextFromWide({parts, 1}, TextEncoding());
}

void Write(const std::map<SortKey, Node>& nodes, int level, std::vector<IndexLine>& lines) {
    std::string group;
    for (auto& [key, node] : nodes) {
        if (level == 1) {
            if (std::exchange(group, node.group) != node.group)
                lines.push_back({0, node.group, {}});
        }
        IndexLine line{level, node.text, {}};
        for (const Page& page : node.pages.all) {
            line.text += &page == &node.pages.all.front() ? " " : ", ";
            if (!page.link.empty()) line.links.push_back({CountCharacters(line.text), page.link});
            line.text += page.text;
        }
        lines.push_back(std::move(line));
        Write(node.children, level + 1, lines);
    }
}

}  // namespace

std::string OrderOf(const std::string& text) {
    constexpr DWORD flags = LCMAP_SORTKEY | NORM_IGNORECASE | SORT_STRINGSORT;
    const std::wstring wide = HostTextToWide(text, TextEncoding());
    if (wide.empty()) return {};
    auto map = [&](std::string& key) {
        return LCMapStringEx(LOCALE_NAME_INVARIANT, flags, wide.data(),
                             static_cast<int>(wide.size()), reinterpret_cast<wchar_t*>(key.data()),
                             static_cast<int>(key.size()), nullptr, nullptr, 0);
    };
    std::string key;
    key.resize(map(key));
    map(key);
    return key;
}

std::vector<IndexLine> MakeIndex(const std::vector<IndexMarker>& markers) {
    Node root;
    for (const IndexMarker& marker : markers) {
        for (const Entry& entry : ReadMarker(marker.text)) {
            Node* node = &root;
            for (size_t i = 0; i < entry.levels.size(); ++i) {
                const std::string& text = entry.levels[i];
                const bool hasKey = i < entry.keys.size() && !entry.keys[i].empty();
                const std::string& sorted = hasKey ? entry.keys[i] : text;
                node = &node->children[{OrderOf(sorted), text}];
                node->text = text;
                if (i == 0) node->group = GroupOf(sorted);
            }
            if (!node->text.empty()) AddPage(node->pages, entry.use, marker.page, marker.link);
        }
    }
    root.children.erase({OrderOf(""), ""});
    std::vector<IndexLine> lines;
    Write(root.children, 1, lines);
    return lines;
}

}  // namespace framemaker
