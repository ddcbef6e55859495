// The tree of an XML document.
//
// One record serves every kind of node; what a kind can do stands in one row (nodes.cpp). The
// records live in the document's own memory, which goes as a whole: a node that is taken out of its
// list is still there as long as its document. Names are kept once a document, so that equal names
// have equal addresses.
//
// A file's node needs 80 bytes, since documents have millions: what few nodes need stands
// elsewhere.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

class EXMLDocument;

// The numbers that scripts see.
enum class EXMLNodeType : uint8_t {
    Element = 1,
    Attribute = 2,
    Text = 3,
    CDataSection = 4,
    Entity = 6,
    ProcessingInstruction = 7,
    Comment = 8,
    Document = 9,
    DocType = 10,
    DocumentFragment = 11,
    Notation = 12,
    ElementDef = 100,
    AttList = 101,
    NamedNodeMap = 102,
};
inline constexpr int32_t AllNodeTypes = 2000;

struct EXMLNode {
    EXMLNode* next = nullptr;
    EXMLNode* previous = nullptr;  // of the first child: the last one
    EXMLNode* parent = nullptr;    // null outside of any list
    EXMLNode* firstChild = nullptr;
    // Of an element: a `NamedNodeMap` whose children are its attributes; null without any.
    EXMLNode* attributes = nullptr;
    EXMLDocument* owner = nullptr;
    const char* name = "";       // tag, target, attribute or declaration
    const char* text = nullptr;  // null without one; see `hasReferences`
    uint32_t textLength = 0;
    uint32_t childCount = 0;
    EXMLNodeType type = EXMLNodeType::Element;
    bool isParameterEntity = false;
    // The text has an "&" that is saved as such. A NUL stands for it, in an attribute "&" itself.
    bool hasReferences = false;

    // ---- What the node is ----

    const char* GetClassName() const;
    const char* GetNodeName() const;
    // Nothing where the kind has no value, or the node an empty one. "&#228;" is a letter there,
    // and a tab of XML a blank.
    std::optional<std::string> GetNodeValue() const;
    // The value, or an empty text for a document type and a notation.
    std::optional<std::string> GetText() const;
    bool CanHaveChildren() const;
    bool CanHaveAttributes() const;

    // ---- Children ----

    // An attribute's value is a text node, which is made when somebody asks for it.
    EXMLNode* GetFirstChild();
    EXMLNode* GetLastChild() { return GetFirstChild() ? firstChild->previous : nullptr; }
    uint32_t GetChildCount() { return GetFirstChild() ? childCount : 0; }
    // From 0; null outside. Walking a long list by index takes time proportional to its length.
    EXMLNode* GetChildAt(int32_t index);
    EXMLNode* GetPreviousSibling() const {
        return parent && parent->firstChild != this ? previous : nullptr;
    }

    // The node must be in no list. 0; -1 without a node, -2405 when this one can't take children.
    int32_t AppendChild(EXMLNode* node);
    int32_t PrependChild(EXMLNode* node);
    int32_t InsertBefore(EXMLNode* reference, EXMLNode* node);
    int32_t InsertAfter(EXMLNode* reference, EXMLNode* node);
    // The node; null when it is no child of this one.
    EXMLNode* RemoveChild(EXMLNode* node);
    EXMLNode* RemoveFirstChild() { return RemoveChild(GetFirstChild()); }
    int32_t RemoveChildren(int32_t type = AllNodeTypes);

    // The first element, entity, instruction or notation of that name, in any case; null without
    // one. Type 0 looks at every child.
    EXMLNode* FindChild(std::string_view name, int32_t type, bool recursive);

    // ---- Attributes ----

    // Names are compared exactly. Null when the node can't have attributes.
    EXMLNode* SetAttribute(std::string_view name, std::string_view value);
    EXMLNode* GetAttributeNode(std::string_view name) const;
    EXMLNode* GetFirstAttribute() const { return attributes ? attributes->firstChild : nullptr; }

    std::string_view RawText() const { return {text, textLength}; }
    // Of the node's text, or of a part of it.
    std::string WithLetters(std::string_view text) const;
};
static_assert(sizeof(EXMLNode) <= 80);
