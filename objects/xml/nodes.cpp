#include "objects/xml/nodes.h"

#include <algorithm>

#include "base/status.h"
#include "base/strings.h"
#include "objects/xml/document.h"

namespace {

enum class Value : uint8_t { None, Own, Empty };

struct Kind {
    EXMLNodeType type;
    const char* className;
    const char* nodeName;  // null: the node's own name
    bool canHaveChildren;
    bool canHaveAttributes;
    Value value;
    bool isFoundByName;
};

constexpr Kind Kinds[] = {
    {EXMLNodeType::Element, "eXmlElement", nullptr, true, true, Value::None, true},
    {EXMLNodeType::Attribute, "eXmlAttribute", nullptr, true, false, Value::Own, false},
    {EXMLNodeType::Text, "eXmlText", "#text", false, false, Value::Own, false},
    {EXMLNodeType::CDataSection, "eXmlCDataSection", "#cdata-section", false, false, Value::Own,
     false},
    {EXMLNodeType::Entity, "eXmlEntity", nullptr, true, false, Value::None, true},
    {EXMLNodeType::ProcessingInstruction, "eXmlProcessingInstruction", nullptr, false, false,
     Value::Own, true},
    {EXMLNodeType::Comment, "eXmlComment", "#comment", false, false, Value::Own, false},
    {EXMLNodeType::Document, "eXmlDocument", "#document", true, true, Value::None, false},
    {EXMLNodeType::DocType, "eXmlDoctype", nullptr, true, false, Value::Empty, false},
    {EXMLNodeType::DocumentFragment, "eXmlDocumentFragment", "#document-fragment", true, true,
     Value::None, false},
    {EXMLNodeType::Notation, "eXmlNotation", nullptr, false, true, Value::Empty, true},
    {EXMLNodeType::ElementDef, "eXmlElementDef", "#elementdef", false, false, Value::Own, false},
    {EXMLNodeType::AttList, "eXmlAttList", "#attlist", false, false, Value::Own, false},
    {EXMLNodeType::NamedNodeMap, "eXmlNamedNodeMap", "#namednodemap", true, false, Value::None,
     false},
};

const Kind& KindOf(const EXMLNode& node) {
    return *std::ranges::find(Kinds, node.type, &Kind::type);
}

// Without its line ends, but with a blank where two words would become one. The other word may
// stand in the next text, behind a comment or an instruction.
std::string InOneLine(const EXMLNode& node) {
    const auto isBlank = [](char letter) {
        return letter == ' ' || letter == '\t' || letter == '\n';
    };
    const auto isUnseen = [](const EXMLNode* other) {
        return other && (other->type == EXMLNodeType::Comment ||
                         other->type == EXMLNodeType::ProcessingInstruction);
    };
    const EXMLNode* before = node.GetPreviousSibling();
    while (isUnseen(before)) before = before->GetPreviousSibling();
    const EXMLNode* after = node.next;
    while (isUnseen(after)) after = after->next;

    // An element has no text itself, but may begin or end with a word.
    const std::string_view textBefore = before ? before->RawText() : " ";
    const std::string_view textAfter = after ? after->RawText() : " ";
    const size_t end = textBefore.find_last_not_of('\n');
    const char last = end == textBefore.npos ? '>' : textBefore[end];
    const char next = textAfter.empty() ? '<' : textAfter[0];

    std::string_view rest = node.RawText();
    std::string line;
    for (size_t at; (at = rest.find('\n')) != rest.npos; rest.remove_prefix(at + 1)) {
        line += rest.substr(0, at);
        if (!isBlank(line.empty() ? last : line.back()) &&
            !isBlank(at + 1 < rest.size() ? rest[at + 1] : next))
            line += ' ';
    }
    line += rest;
    return line;
}

}  // namespace

// ---- What a node is ----

const char* EXMLNode::GetClassName() const {
    return KindOf(*this).className;
}

const char* EXMLNode::GetNodeName() const {
    const Kind& kind = KindOf(*this);
    return kind.nodeName ? kind.nodeName : name;
}

std::string EXMLNode::WithLetters(std::string_view rest) const {
    if (!hasReferences) return std::string(rest);
    const bool isOfAttribute =
        type == EXMLNodeType::Attribute || (parent && parent->type == EXMLNodeType::Attribute);
    std::string value;
    for (size_t at; (at = rest.find(isOfAttribute ? '&' : '\0')) != std::string_view::npos;) {
        value += rest.substr(0, at);
        rest.remove_prefix(at + 1);
        // In a text it is a letter since the file was read.
        const std::string letter = rest.starts_with("apos;") ? "'" : owner->ReadNumbered(rest);
        if (!letter.empty()) rest.remove_prefix(rest.find(';') + 1);
        value += letter.empty() ? "&" : letter;
    }
    return value.append(rest);
}

std::optional<std::string> EXMLNode::GetNodeValue() const {
    if (KindOf(*this).value != Value::Own || !textLength) return std::nullopt;
    if (!owner->IsXml()) return WithLetters(RawText());
    std::string value =
        type == EXMLNodeType::Text ? WithLetters(InOneLine(*this)) : WithLetters(RawText());
    // As a character it would break a line of FrameMaker's documents. A saved file keeps it.
    std::ranges::replace(value, '\t', ' ');
    return value;
}

std::optional<std::string> EXMLNode::GetText() const {
    if (KindOf(*this).value == Value::Empty) return std::string();
    return GetNodeValue();
}

bool EXMLNode::CanHaveChildren() const {
    return KindOf(*this).canHaveChildren;
}

bool EXMLNode::CanHaveAttributes() const {
    return KindOf(*this).canHaveAttributes;
}

// ---- Children ----

EXMLNode* EXMLNode::GetFirstChild() {
    if (!firstChild && type == EXMLNodeType::Attribute && text) {
        EXMLNode* value = owner->CreateNode(EXMLNodeType::Text, {}, RawText());
        value->hasReferences = hasReferences;
        value->parent = this;
        firstChild = value->previous = value;
        childCount = 1;
    }
    return firstChild;
}

EXMLNode* EXMLNode::GetChildAt(int32_t index) {
    if (index < 0 || static_cast<uint32_t>(index) >= GetChildCount()) return nullptr;
    return owner->ChildAt(this, index);
}

int32_t EXMLNode::AppendChild(EXMLNode* node) {
    return InsertAfter(GetLastChild(), node);
}

int32_t EXMLNode::PrependChild(EXMLNode* node) {
    return InsertAfter(nullptr, node);
}

int32_t EXMLNode::InsertBefore(EXMLNode* reference, EXMLNode* node) {
    return InsertAfter(reference ? reference->GetPreviousSibling() : nullptr, node);
}

// Without a reference the node becomes the first child.
int32_t EXMLNode::InsertAfter(EXMLNode* reference, EXMLNode* node) {
    if (!CanHaveChildren() || type == EXMLNodeType::Attribute) return Status::MissingSubroutine;
    if (!node) return -1;
    node->parent = this;
    node->next = reference ? reference->next : firstChild;
    node->previous = reference ? reference : firstChild ? firstChild->previous : node;
    (reference ? reference->next : firstChild) = node;
    (node->next ? node->next : firstChild)->previous = node;
    ++childCount;
    owner->ForgetPlaces(this);
    return 0;
}

EXMLNode* EXMLNode::RemoveChild(EXMLNode* node) {
    if (!node || node->parent != this) return nullptr;
    EXMLNode* before = node->GetPreviousSibling();
    (before ? before->next : firstChild) = node->next;
    if (EXMLNode* after = node->next ? node->next : firstChild) after->previous = node->previous;
    node->parent = nullptr;
    --childCount;
    owner->ForgetPlaces(this);
    return node;
}

int32_t EXMLNode::RemoveChildren(int32_t type) {
    if (!CanHaveChildren()) return Status::MissingSubroutine;
    for (EXMLNode *node = GetFirstChild(), *after; node; node = after) {
        after = node->next;
        if (type == AllNodeTypes || type == static_cast<int32_t>(node->type)) RemoveChild(node);
    }
    return 0;
}

// Follows the links instead of calling itself: files can be nested as deeply as they like.
EXMLNode* EXMLNode::FindChild(std::string_view name, int32_t type, bool recursive) {
    EXMLNode* node = GetFirstChild();
    while (node) {
        const bool wanted = !type || type == static_cast<int32_t>(node->type);
        if (wanted && KindOf(*node).isFoundByName && EqualNoCase(node->name, name)) return node;
        if (wanted && recursive && node->type == EXMLNodeType::Element && node->firstChild) {
            node = node->firstChild;
            continue;
        }
        while (!node->next && node->parent != this) node = node->parent;
        node = node->next;
    }
    return nullptr;
}

// ---- Attributes ----

EXMLNode* EXMLNode::SetAttribute(std::string_view name, std::string_view value) {
    if (!CanHaveAttributes()) return nullptr;
    if (!attributes) attributes = owner->CreateNode(EXMLNodeType::NamedNodeMap);
    const char* kept = owner->KeepName(name);
    EXMLNode* attribute = attributes->firstChild;
    while (attribute && attribute->name != kept) attribute = attribute->next;
    if (!attribute) {
        attribute = owner->CreateNode(EXMLNodeType::Attribute);
        attribute->name = kept;
        attributes->AppendChild(attribute);
    }
    owner->SetText(attribute, value);
    attribute->hasReferences = value.find('&') != std::string_view::npos;
    attribute->firstChild = nullptr;
    return attribute;
}

EXMLNode* EXMLNode::GetAttributeNode(std::string_view name) const {
    EXMLNode* attribute = GetFirstAttribute();
    while (attribute && attribute->name != name) attribute = attribute->next;
    return attribute;
}
