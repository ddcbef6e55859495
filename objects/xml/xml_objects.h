// EXmlDoc: documents, nodes and lists of nodes, as scripts see them.
//
// The object of a document owns the tree. The others stand for a node in it, and keep that object
// alive; if a script deletes it all the same, they have no node any more, and no members. Each node
// has one object, and one for each of its lists: the document's object knows those that there are.
//
// A document that reads another text gets another tree. Who has a node of the former one keeps that
// tree; the lists of the document itself show the new one.
#pragma once

#include <array>
#include <memory>
#include <unordered_map>

#include "objects/xml/document.h"
#include "values/object_manager.h"
#include "values/zym_object.h"

class EXmlNodeObject;

enum class XmlPlace : uint8_t { Node, Children, Attributes };

// What the objects of nodes and of lists have in common.
class XmlPlaceObject : public ZymObjectInterface {
  public:
    // Without a node it stands for the document itself.
    XmlPlaceObject(const char* typeName, EXmlNodeObject* document, EXMLNode* node, XmlPlace place);
    ~XmlPlaceObject() override;

    void MarkChildren() override { document_.Mark(); }
    EXMLNode* Node() const;
    EXmlNodeObject* Document() const { return document_.Get(); }

  protected:
    ObjectReference<EXmlNodeObject> document_;
    EXMLNode* node_;
    std::shared_ptr<EXMLDocument> treeOfNode_;
    XmlPlace place_;
};

class EXmlNodeObject : public XmlPlaceObject {
  public:
    EXmlNodeObject();  // an empty document
    EXmlNodeObject(EXmlNodeObject* document, EXMLNode* node);
    // A new document has nothing that could be set.
    int32_t SetUp(THRSTR*, Arguments arguments) {
        IgnoreAll(arguments);
        return 0;
    }

    const ObjectMembers& Members() const override;
    int32_t SetValueByProperty(THRSTR* run, const Value& name, Value value) override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;
    int32_t FreeContents() override;

    EXMLNode* Node() const { return tree_ ? tree_->Node() : XmlPlaceObject::Node(); }
    EXmlNodeObject* Document() { return tree_ ? this : XmlPlaceObject::Document(); }

    // ---- Of a document ----

    EXMLDocument* Tree() const { return tree_.get(); }
    void SetTree(std::shared_ptr<EXMLDocument> tree) { tree_ = std::move(tree); }
    // Null without a node.
    Value ObjectOf(EXMLNode* node, XmlPlace place = XmlPlace::Node);
    void Forget(EXMLNode* node, XmlPlace place, const XmlPlaceObject* object);

  private:
    std::shared_ptr<EXMLDocument> tree_;
    std::unordered_map<const EXMLNode*, std::array<XmlPlaceObject*, 3>> objects_;
};

class EXmlNodeListObject : public XmlPlaceObject {
  public:
    EXmlNodeListObject(EXmlNodeObject* document, EXMLNode* node, XmlPlace place);

    const ObjectMembers& Members() const override;
    Result GetValueByIndex(THRSTR* run, const Value& index) override;
    int32_t SetValueByIndex(THRSTR* run, const Value& index, Value value) override;

  private:
    EXMLNode* Parent() const;  // of the list's nodes; null for an element without attributes
    Value ItemAt(int32_t index) const;
    Result GetLength(THRSTR* run);
    Result GetErrorCode(THRSTR*) { return Value(errorCode_); }
    int32_t SetErrorCode(THRSTR* run, Value value);
    Result GetErrorMessage(THRSTR*) { return Value("No Error"); }
    Result Item(THRSTR* run, Arguments arguments);
    Result AnswerZero(THRSTR*, Arguments) { return Value(0); }
    Result FindNamed(THRSTR* run, Arguments arguments);

    int32_t errorCode_ = 0;
};

using EXmlDocObjectFactory = NewObjectFactory<EXmlNodeObject>;
