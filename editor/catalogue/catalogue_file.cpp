#include "editor/catalogue/catalogue_file.h"

#include <array>

#include "core/encodings.h"
#include "core/windows_api.h"
#include "editor/files/ascii_case.h"
#include "editor/files/safe_file.h"
#include "editor/lexers/host_names.h"

CatalogueNode* CatalogueNode::Add(std::string childLabel, bool childIsGroup,
                                  std::string childValue) {
    children.push_back(std::make_unique<CatalogueNode>(
        CatalogueNode{std::move(childLabel), childIsGroup, std::move(childValue), {}}));
    return children.back().get();
}

namespace {

// Expat is a library of its own on every machine.
struct Expat {
    using Parser = void*;
    using StartElement = void (*)(void* reader, const char* name, const char** attributes);
    using EndElement = void (*)(void* reader, const char* name);

    explicit Expat(const FilePath& home) {
        const std::wstring own = TextToWide(FilePath(home, "libexpat.dll").AsText());
        HMODULE library = nullptr;
        if (home.IsAbsolute())
            library = LoadLibraryExW(own.c_str(), nullptr, LOAD_WITH_ALTERED_SEARCH_PATH);
        if (!library)
            library = LoadLibraryExW(L"libexpat.dll", nullptr, LOAD_LIBRARY_SEARCH_DEFAULT_DIRS);
        const auto find = [library](auto& function, const char* name) {
            using Function = std::remove_reference_t<decltype(function)>;
            function =
                library ? reinterpret_cast<Function>(GetProcAddress(library, name)) : nullptr;
            return function != nullptr;
        };
        isThere = find(create, "XML_ParserCreate") && find(setUserData, "XML_SetUserData") &&
                  find(setHandlers, "XML_SetElementHandler") && find(parse, "XML_Parse") &&
                  find(free, "XML_ParserFree");
    }

    Parser (*create)(const char* encoding);
    void (*setUserData)(Parser, void* data);
    void (*setHandlers)(Parser, StartElement, EndElement);
    int (*parse)(Parser, const char* text, int length, int isFinal);
    void (*free)(Parser);
    bool isThere;
};

class CatalogueReader {
  public:
    explicit CatalogueReader(CatalogueNode& root) : groups_{&root} {}

    void Start(std::string_view element, const char** attributes) {
        const bool isItem = EqualAsciiNoCase(element, "Item");
        if (!isItem && !IsGroup(element)) return;
        std::string label, value;
        for (; *attributes; attributes += 2) {
            if (EqualAsciiNoCase(attributes[0], "Label")) label = attributes[1];
            if (EqualAsciiNoCase(attributes[0], "Value")) value = attributes[1];
        }
        if (isItem) {
            // Items belong to a group.
            if (!label.empty() && groups_.back() != groups_[0])
                groups_.back()->Add(label, false, value);
        } else {
            groups_.push_back(label.empty() ? groups_.back() : groups_.back()->Add(label, true));
        }
    }
    void End(std::string_view element) {
        if (IsGroup(element) && groups_.size() > 1) groups_.pop_back();
    }

  private:
    static bool IsGroup(std::string_view element) {
        return EqualAsciiNoCase(element, "ItemGroup") || EqualAsciiNoCase(element, "ItemList");
    }

    std::vector<CatalogueNode*> groups_;  // the open ones
};

}  // namespace

CatalogueNode ReadCatalogueFile(const FilePath& path, const FilePath& home) {
    CatalogueNode root{.isGroup = true};
    std::string text;
    static const Expat expat(home);
    if (!expat.isThere || !ReadWholeFile(path, text)) return root;

    CatalogueReader reader(root);
    const Expat::Parser parser = expat.create(nullptr);
    if (!parser) return root;
    expat.setUserData(parser, &reader);
    expat.setHandlers(
        parser,
        [](void* data, const char* name, const char** attributes) {
            static_cast<CatalogueReader*>(data)->Start(name, attributes);
        },
        [](void* data, const char* name) { static_cast<CatalogueReader*>(data)->End(name); });
    expat.parse(parser, text.data(), static_cast<int>(text.size()), true);
    expat.free(parser);
    return root;
}

CatalogueNode ValueCatalogue() {
    struct Group {
        const char* label;
        uint32_t category;
    };
    // A name stands in the first group that it belongs to.
    constexpr Group Groups[] = {{"Notifications", NameCategory::Notification},
                                {"Fm Object Names", NameCategory::ObjectType},
                                {"Text Items", NameCategory::TextItem},
                                {"Char Props Change Items", NameCategory::CharacterProperty},
                                {"FCodes", NameCategory::Command},
                                {"Values", NameCategory::Constant}};
    CatalogueNode root{.isGroup = true};
    for (const Group& group : Groups) root.Add(group.label, true);
    for (const HostNameRow& row : HostConstantNames) {
        for (size_t i = 0; i < std::size(Groups); ++i) {
            if (!(row.category & Groups[i].category)) continue;
            root.children[i]->Add(row.name, false, row.name);
            break;
        }
    }
    return root;
}
