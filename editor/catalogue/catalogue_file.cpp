#include "editor/catalogue/catalogue_file.h"

#include <array>

#include "base/ascii_case.h"
#include "base/expat.h"
#include "base/guarded.h"
#include "base/whole_files.h"
#include "editor/lexers/host_names.h"

CatalogueNode* CatalogueNode::Add(std::string childLabel, bool childIsGroup,
                                  std::string childValue) {
    children.push_back(std::make_unique<CatalogueNode>(
        CatalogueNode{std::move(childLabel), childIsGroup, std::move(childValue), {}}));
    return children.back().get();
}

namespace {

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

CatalogueNode ReadCatalogueFile(const FilePath& path) {
    CatalogueNode root{.isGroup = true};
    std::string text;
    const ExpatLibrary* expat = LoadExpat();
    if (!expat || !ReadWholeFile(path, text)) return root;

    CatalogueReader reader(root);
    const XML_Parser parser = expat->ParserCreate(nullptr);
    if (!parser) return root;
    expat->SetUserData(parser, &reader);
    expat->SetStartElementHandler(
        parser, [](void* data, const char* name, const char** attributes) {
            Guarded([=] { static_cast<CatalogueReader*>(data)->Start(name, attributes); });
        });
    expat->SetEndElementHandler(parser, [](void* data, const char* name) {
        static_cast<CatalogueReader*>(data)->End(name);
    });
    expat->Parse(parser, text.data(), static_cast<int>(text.size()), true);
    expat->ParserFree(parser);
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
