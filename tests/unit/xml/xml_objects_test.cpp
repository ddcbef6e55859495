// Objects of documents and nodes, dropped and deleted in every order.
#include <gtest/gtest.h>

#include <optional>

#include "objects/model/built_in_types.h"
#include "tests/unit/objects/object_script.h"

namespace {

class XmlObjects : public testing::Test {
  protected:
    XmlObjects() {
        // The manager has to know the types before it is asked for an EXmlDoc below.
        RegisterObjectTypes(manager);
        document.emplace(manager, "EXmlDoc");
        document->Call("LoadXML", {"<a x='1'><b/><c>t</c></a>"});
    }
    ~XmlObjects() override {
        // The objects that a test held are gone by now, and this drops the last one. Nodes and
        // documents that keep each other alive have to fall to the collection, or the count is not
        // 0.
        document.reset();
        CollectAllGarbage();
        EXPECT_EQ(CountLiveObjects(), 0);
    }
    ScriptObject Root() { return ScriptObject(document->Read("DocumentElement").Take()); }

    ZymObjectManager manager;
    // Optional, so that a test can drop the document while it still holds nodes.
    std::optional<ScriptObject> document;
};

}  // namespace

TEST_F(XmlObjects, KeepTheirDocument) {
    ScriptObject root = Root();
    ScriptObject children(root.Read("ChildNodes").Take());
    // From here on only the nodes keep the document alive.
    document.reset();
    CollectAllGarbage();
    EXPECT_EQ(children.Get("Length"), "2");
    EXPECT_EQ(ScriptObject(root.Read("OwnerDocument").Take()).Get("NodeName"), "#document");
    // With the root dropped too, the list of children has to reach its nodes alone.
    root.value = {};
    CollectAllGarbage();
    EXPECT_EQ(ScriptObject(*ObjectCall(children.Object())->GetValueByIndex(nullptr, Value(1)))
                  .Get("Text"),
              "");
}

TEST_F(XmlObjects, AreOneForEachNode) {
    ScriptObject root = Root();
    // While an object for a node lives, each read gives that same object, so the pointers can be
    // compared.
    EXPECT_EQ(Root().Object(), root.Object());
    EXPECT_EQ(root.Read("Attributes")->AsObject(), root.Read("Attributes")->AsObject());
    EXPECT_EQ(ScriptObject(root.Read("FirstChild").Take()).Read("ParentNode")->AsObject(),
              root.Object());
    // One that a script deleted is made anew.
    ZymObjectInterface* former = root.Object();
    // The node itself stays in the document. Only its object goes, and root then holds null
    // instead of a stale pointer.
    DeleteZymObject(nullptr, former);
    EXPECT_EQ(root.Object(), nullptr);
    EXPECT_EQ(Root().Get("NodeName"), "a");
    CollectAllGarbage();
    EXPECT_EQ(Root().Get("NodeName"), "a");
}

TEST_F(XmlObjects, OutliveTheTextThatTheirDocumentHad) {
    ScriptObject root = Root();
    ScriptObject former(root.Read("Attributes").Take());
    ScriptObject nodes(document->Read("ChildNodes").Take());
    for (const char* text : {"<!--c--><y/>", "<!--c--><z/>"}) {
        EXPECT_EQ(document->Call("LoadXML", {text}), "0");
        // A load that finds no file leaves the nodes of the text above in place and the Url empty.
        EXPECT_EQ(document->Call("Load", {"none"}), "0");
        CollectAllGarbage();
        // Eight characters of comment and a bracket come first, so place 9 holds the element's
        // name, y or z.
        EXPECT_EQ(Root().Get("NodeName"), std::string(1, text[9]));
        // This list was read before the new text and yet follows the document: it counts the
        // comment and the element.
        EXPECT_EQ(nodes.Get("Length"), "2");
        EXPECT_EQ(document->Get("Url"), "");
    }
    // Objects of the first text still see their own nodes, not those of the new text.
    EXPECT_EQ(former.Get("Length"), "1");
    EXPECT_EQ(ScriptObject(root.Read("LastChild").Take()).Get("NodeName"), "c");
    EXPECT_EQ(root.Read("OwnerDocument")->AsObject(), document->Object());
    // Dropping references leaves the nodes usable, but deleting the document ends even those of a
    // former text.
    DeleteZymObject(nullptr, document->Object());
    EXPECT_EQ(root.Get("NodeName"), "status -2527");
}

TEST_F(XmlObjects, OutliveADocumentThatIsDeleted) {
    ScriptObject root = Root();
    ScriptObject attributes(root.Read("Attributes").Take());
    DeleteZymObject(nullptr, document->Object());
    // The second pass asks again after a collection: the answers may not depend on whether the
    // deleted document has been cleared away yet.
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_EQ(root.Get("NodeName"), "status -2527");
        EXPECT_EQ(root.Call("Save", {"x"}), "status -2405");
        EXPECT_EQ(root[0], "status -2528");
        EXPECT_EQ(attributes.Get("Length"), "status -2527");
        EXPECT_EQ(attributes[0], "Null");
        CollectAllGarbage();
    }
}

TEST_F(XmlObjects, AnswerLikeTheirTables) {
    ScriptObject root = Root();
    EXPECT_EQ(document->Get("Url"), "");
    EXPECT_EQ(document->Call("Load", {{"Path", "x"}}), "0");
    EXPECT_EQ(document->Call("Save", {"none\\x.xml"}), "-2404");
    EXPECT_EQ(root.Call("AppendChild"), "Null");
    EXPECT_EQ(root.Call("NoMethod"), "status -2405");
    EXPECT_EQ(root.Set("NodeValue", 1), 0);
    EXPECT_EQ(root.Get("None"), "status -2527");
    ScriptObject children(root.Read("ChildNodes").Take());
    // The list has two children, numbered from 0, so -1 and 2 are the nearest places outside. Both
    // give Null rather than a failure.
    EXPECT_EQ(children.Call("Item", {-1}), "Null");
    EXPECT_EQ(children.Call("Item", {2}), "Null");
    // Length refuses to be set, while ErrorCode takes a number and gives it back.
    EXPECT_EQ(children.Set("Length", 1), -2523);
    EXPECT_EQ(children.Set("ErrorCode", 7), 0);
    EXPECT_EQ(children.Get("ErrorCode"), "7");
    EXPECT_EQ(children.Call("GetNamedItem"), "Null");
}
