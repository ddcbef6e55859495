#include "editor/catalogue/catalogue_file.h"

#include <gtest/gtest.h>

#include "editor/catalogue/tool_window.h"
#include "tests/unit/support/test_folder.h"

namespace {

// "label=value" for an item, "label(...)" for a group.
std::string Listing(const CatalogueNode& node) {
    std::string text;
    for (const auto& child : node.children) {
        if (!text.empty()) text += ' ';
        text += child->label + (child->isGroup ? "(" + Listing(*child) + ")" : "=" + child->value);
    }
    return text;
}

class Catalogue : public TestFolder {
  protected:
    std::string Read(const std::string& text) {
        Store("list.xml", text);
        return Listing(ReadCatalogueFile(Path("list.xml")));
    }
};

TEST_F(Catalogue, IsReadAsFarAsItGoes) {
    EXPECT_EQ(Read("<ItemList><Item Label='lost'/><itemgroup LABEL='A &amp; B'>"
                   "<Item Label='x' Value='X()'/><Item Value='none'/><Other/>"
                   "<ItemGroup Label='C'><Item Label='y'/></ItemGroup></itemgroup></ItemList>"),
              "A & B(x=X() C(y=))");
    EXPECT_EQ(Read("<ItemList Label='All'><ItemGroup><Item Label='x'/></ItemGroup><oops"),
              "All(x=)");
    std::string deep = "x=";
    std::string text = "<Item Label='x'/>";
    for (int i = 0; i < 12; ++i) {
        deep = "g(" + deep + ")";
        text = "<ItemGroup Label='g'>" + text + "</ItemGroup>";
    }
    EXPECT_EQ(Read(text), deep);
    EXPECT_EQ(Listing(ReadCatalogueFile(Path("missing.xml"))), "");
}

TEST(ValueCatalogue, ListsEachNameOnce) {
    const CatalogueNode values = ValueCatalogue();
    ASSERT_EQ(values.children.size(), 6u);
    EXPECT_EQ(values.children[0]->children.size(), 138u);
    // A page is a type of objects as well as a constant.
    EXPECT_EQ(values.children[1]->children[5]->label, "BodyPage");
}

}  // namespace
