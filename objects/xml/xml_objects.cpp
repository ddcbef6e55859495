/*
 * Shows an XML tree to scripts as objects for its nodes and for the lists of their children and
 * attributes. The document's object holds the tree and makes the others on demand through
 * ObjectOf, which remembers them by node and place, so that the same node is answered with the
 * same object while that lives. An object that goes away takes itself out with Forget. Loading
 * reads into a new tree and puts it in place only on success. Property getters rely on Members,
 * which offers them only while there is a node.
 */
#include "objects/xml/xml_objects.h"

#include "base/status.h"
#include "engine/state/run_state.h"
#include "hostkit/calls.h"
#include "values/conversions.h"
#include "values/engine_services.h"

XmlPlaceObject::XmlPlaceObject(const char* typeName, EXmlNodeObject* document, EXMLNode* node,
                               XmlPlace place)
    : ZymObjectInterface(typeName), document_(document), node_(node), place_(place) {
    freedWithoutReferences = true;
    // The node's tree must already be owned by a shared pointer, as those made here with
    // make_shared are; otherwise shared_from_this throws.
    if (node) treeOfNode_ = node->owner->shared_from_this();
}

XmlPlaceObject::~XmlPlaceObject() {
    // The part of a derived class is already gone in this destructor, so the call names the base's
    // own Document. Without a document there is nothing to be taken out of.
    if (EXmlNodeObject* document = XmlPlaceObject::Document())
        document->Forget(node_, place_, this);
}

// Null without a document. An object with no node_ of its own stands for the document's node and
// asks for it at each call instead of keeping a pointer.
EXMLNode* XmlPlaceObject::Node() const {
    const EXmlNodeObject* document = Document();
    return !document ? nullptr : node_ ? node_ : document->Node();
}

// ---- Documents ----

EXmlNodeObject::EXmlNodeObject()
    : XmlPlaceObject("EXmlNode", nullptr, nullptr, XmlPlace::Node),
      tree_(std::make_shared<EXMLDocument>()) {
    kind = ObjectKind::EXmlNode;
}

// For a node within the tree of another object. It makes no tree of its own, unlike the
// constructor above.
EXmlNodeObject::EXmlNodeObject(EXmlNodeObject* document, EXMLNode* node)
    : XmlPlaceObject("EXmlNode", document, node, XmlPlace::Node) {
    kind = ObjectKind::EXmlNode;
}

Value EXmlNodeObject::ObjectOf(EXMLNode* node, XmlPlace place) {
    if (!node) return Value();
    if (node->type == EXMLNodeType::Document) {
        if (place == XmlPlace::Node) return Value(this);
        // The lists of the document node are kept under a null node, which makes their Node() ask
        // the document.
        node = nullptr;
    }
    XmlPlaceObject*& object = objects_[node][static_cast<size_t>(place)];
    // An object that is no longer live or is marked as deleted isn't handed out again. A new one
    // takes its entry, even if the old one's destructor has yet to run.
    if (object && object->IsLive() && !object->deleted) return Value(object);
    if (place == XmlPlace::Node)
        object = new EXmlNodeObject(this, node);
    else
        object = new EXmlNodeListObject(this, node, place);
    return Value(object);
}

void EXmlNodeObject::Forget(EXMLNode* node, XmlPlace place, const XmlPlaceObject* object) {
    const auto places = objects_.find(node);
    if (places == objects_.end()) return;
    XmlPlaceObject*& known = places->second[static_cast<size_t>(place)];
    // The entry may already belong to a successor made by ObjectOf, which must not be lost when
    // the old object goes.
    if (known == object) known = nullptr;
    // Without this an entry of three null pointers would remain for each node a script has
    // visited.
    if (places->second == std::array<XmlPlaceObject*, 3>{}) objects_.erase(places);
}

int32_t EXmlNodeObject::FreeContents() {
    // A second call finds no tree and does nothing, so the message appears once for a tree.
    if (!tree_) return 0;
    HostPrintToConsole("ClearData EXML_NODE_DOCUMENT\n");  // never fails: a collection can't
    // The entries are plain pointers: the objects are forgotten here, not deleted. Their
    // destructors can still call Forget, which then finds no entry.
    objects_.clear();
    tree_.reset();
    return 0;
}

// ---- Nodes ----

namespace {

// The cast is unchecked, so functions that use it may stand only in the member tables of
// EXmlNodeObject.
EXmlNodeObject& Self(ZymObjectInterface& object) {
    return static_cast<EXmlNodeObject&>(object);
}

// Node() can be dereferenced here because Members offers these properties only while it isn't
// null. When the other node doesn't exist, ObjectOf turns the null into an empty value.
template <EXMLNode* (*Other)(EXMLNode&)>
Result GetNode(ZymObjectInterface& object, THRSTR*) {
    return Self(object).Document()->ObjectOf(Other(*Self(object).Node()));
}
EXMLNode* DocumentElement(EXMLNode& node) {
    return node.type == EXMLNodeType::Document ? node.owner->GetDocumentElement() : nullptr;
}
EXMLNode* FirstChild(EXMLNode& node) {
    return node.GetFirstChild();
}
EXMLNode* LastChild(EXMLNode& node) {
    return node.GetLastChild();
}
EXMLNode* NextSibling(EXMLNode& node) {
    // A node without a parent has no siblings, whatever its next pointer holds.
    return node.parent ? node.next : nullptr;
}
EXMLNode* PreviousSibling(EXMLNode& node) {
    return node.GetPreviousSibling();
}
EXMLNode* ParentNode(EXMLNode& node) {
    return node.parent;
}
EXMLNode* OwnerDocument(EXMLNode& node) {
    return node.owner->Node();
}

// Leaves have no lists.
template <XmlPlace Place>
Result GetList(ZymObjectInterface& object, THRSTR*) {
    EXMLNode* node = Self(object).Node();
    // The list is asked for with the node itself, also for attributes; EXmlNodeListObject::Parent
    // later picks the node that holds them.
    return node->CanHaveChildren() ? Self(object).Document()->ObjectOf(node, Place) : Value();
}

Result GetNodeName(ZymObjectInterface& object, THRSTR*) {
    return Value(Self(object).Node()->GetNodeName());
}
Result GetTypeText(ZymObjectInterface& object, THRSTR*) {
    return Value(Self(object).Node()->GetClassName());
}
Result GetType(ZymObjectInterface& object, THRSTR*) {
    return Value(static_cast<int32_t>(Self(object).Node()->type));
}
Result GetNodeValue(ZymObjectInterface& object, THRSTR*) {
    // A node without a value answers an empty string, not an empty value.
    return Value(Self(object).Node()->GetNodeValue().value_or(""));
}
Result GetText(ZymObjectInterface& object, THRSTR*) {
    return Value(Self(object).Node()->GetText().value_or(""));
}
Result GetUrl(ZymObjectInterface& object, THRSTR*) {
    const EXMLDocument* tree = Self(object).Tree();
    return Value(tree ? tree->GetUrl() : "");
}
Result GetErrorCode(ZymObjectInterface&, THRSTR*) {
    return Value(0);
}
Result GetErrorMessage(ZymObjectInterface&, THRSTR*) {
    return Value("No Error");
}
Result GetNothing(ZymObjectInterface&, THRSTR*) {
    return Value();
}

// ---- Methods ----

// A file that can't be read leaves the document as it was, and a script that doesn't look at the
// answer goes on with that.
int32_t LoadFile(EXmlNodeObject& document, THRSTR* run, const char* path) {
    run = RunOrCurrent(run);
    auto tree = std::make_shared<EXMLDocument>();
    // Not zero means success here, the opposite of LoadFromText below, and scripts get both
    // answers unchanged.
    const int32_t isRead = tree->LoadFromFile(path);
    if (isRead)
        document.SetTree(std::move(tree));
    else if (run && !run->UsesAnswers())
        run->Warn(std::string("Missing File: ") + path);
    return isRead;
}
int32_t LoadText(EXmlNodeObject& document, THRSTR*, const char* text) {
    auto tree = std::make_shared<EXMLDocument>();
    const int32_t status = tree->LoadFromText(text);
    // Zero means success. After a failure the new tree is dropped and the document keeps its old
    // one.
    if (!status) document.SetTree(std::move(tree));
    return status;
}
int32_t SaveFile(EXmlNodeObject& document, THRSTR*, const char* path) {
    return document.Tree()->SaveToFile(path);
}

// Names of the document object model that change nothing.
Result DoNothing(ZymObjectInterface&, THRSTR*, Arguments) {
    return Value();
}

// With an argument of another name, or none, nothing is done and the answer is 0.
template <int32_t (*Operation)(EXmlNodeObject& document, THRSTR* run, const char* text)>
Result OnDocument(ZymObjectInterface& object, THRSTR* run, Arguments arguments) {
    // The operation decides at compile time which name its argument may have: "Text" for LoadXML,
    // "FileName" for Load and Save. "FuncArg1" fits all three.
    constexpr bool takesText = Operation == LoadText;
    int32_t error = 0;
    std::optional<std::string> text;
    for (const NamedArgument& argument : arguments) {
        if (!IsNamed(argument, {"FuncArg1", takesText ? "Text" : "FileName"})) return Value(0);
        // With several accepted arguments the last one counts. A failed conversion is looked at
        // only after the loop.
        text = TakeArgAsString(run, argument, &error);
    }
    if (error || !text) return Value(0);
    EXmlNodeObject& self = Self(object);
    // The operations use the document's tree without a check, so an object without one is turned
    // away here.
    return Value(self.Tree() ? Operation(self, run, text->c_str()) : Status::MissingSubroutine);
}

}  // namespace

const ObjectMembers& EXmlNodeObject::Members() const {
    // The "::" before the two error getters selects the free functions above, even if the class
    // has members of the same names.
    static constexpr ObjectProperty properties[] = {
        {"Attributes", GetList<XmlPlace::Attributes>},
        {"ChildNodes", GetList<XmlPlace::Children>},
        {"DocType", GetNothing},
        {"DocumentElement", GetNode<DocumentElement>},
        {"FirstChild", GetNode<FirstChild>},
        {"Implementation", GetNothing},
        {"LastChild", GetNode<LastChild>},
        {"NamespaceURI", GetNothing},
        {"NextSibling", GetNode<NextSibling>},
        {"NodeName", GetNodeName},
        {"NodeTypeString", GetTypeText},
        {"NodeType", GetType},
        {"NodeValue", GetNodeValue},
        {"OwnerDocument", GetNode<OwnerDocument>},
        {"ParentNode", GetNode<ParentNode>},
        {"PreviousSibling", GetNode<PreviousSibling>},
        {"Text", GetText},
        {"Url", GetUrl},
        {"ErrorCode", ::GetErrorCode},
        {"ErrorMsg", ::GetErrorMessage},
    };
    static constexpr ObjectMethod methods[] = {
        {"AppendChild", DoNothing},     {"CloneNode", DoNothing},
        {"CreateAttribute", DoNothing}, {"CreateCDataSection", DoNothing},
        {"CreateComment", DoNothing},   {"CreateDocumentFragment", DoNothing},
        {"CreateElement", DoNothing},   {"CreateEntityReference", DoNothing},
        {"CreateNode", DoNothing},      {"CreateProcessingInstruction", DoNothing},
        {"CreateTextNode", DoNothing},  {"GetElementsByTagName", DoNothing},
        {"HasChildNodes", DoNothing},   {"InsertBefore", DoNothing},
        {"Load", OnDocument<LoadFile>}, {"LoadXML", OnDocument<LoadText>},
        {"RemoveChild", DoNothing},     {"ReplaceChild", DoNothing},
        {"Save", OnDocument<SaveFile>},
    };
    static constexpr ObjectMembers members{properties, methods};
    // Without a node only the base's members are offered. The getters above depend on this, as
    // they dereference Node() unchecked.
    return Node() ? members : ZymObjectInterface::Members();
}

// Everything is read only, and a script that assigns isn't told.
int32_t EXmlNodeObject::SetValueByProperty(THRSTR*, const Value& property, Value) {
    // The name isn't looked up, so assigning to an unknown property also answers 0; only something
    // that isn't a name is refused.
    return property.Is(DataType::VarName) ? 0 : Status::InvalidProperty;
}

Result EXmlNodeObject::GetValueByIndex(THRSTR* run, const Value& index) {
    if (!Node()) return Failure{Status::OutOfRange};
    const Result number = ConvertValue(run, DataType::Integer, index);
    // A failed conversion is passed on as it is. A child that comes back as null becomes an empty
    // value in ObjectOf.
    return number ? Document()->ObjectOf(Node()->GetChildAt(number->AsInteger())) : number;
}
int32_t EXmlNodeObject::SetValueByIndex(THRSTR* run, const Value& index, Value) {
    // The index is converted only to report a bad one; the value is dropped.
    return Node() ? ConvertValue(run, DataType::Integer, index).Status() : Status::OutOfRange;
}

// ---- Lists ----

EXmlNodeListObject::EXmlNodeListObject(EXmlNodeObject* document, EXMLNode* node, XmlPlace place)
    : XmlPlaceObject("EXmlNodeList", document, node, place) {
    kind = ObjectKind::EXmlNodeList;
}

const ObjectMembers& EXmlNodeListObject::Members() const {
    using List = EXmlNodeListObject;
    // ErrorCode alone has a setter. What a script stores there stays with this list object and
    // doesn't touch the tree.
    static constexpr ObjectProperty properties[] = {
        {"Length", Get<&List::GetLength>},
        {"ErrorCode", Get<&List::GetErrorCode>, Set<&List::SetErrorCode>},
        {"ErrorMsg", Get<&List::GetErrorMessage>},
    };
    static constexpr ObjectMethod methods[] = {
        {"Item", Call<&List::Item>},
        {"NextNode", Call<&List::AnswerZero>},
        {"Reset", Call<&List::AnswerZero>},
        {"GetNamedItem", Call<&List::FindNamed>},
        {"GetQualifiedItem", Call<&List::FindNamed>},
        {"RemoveNamedItem", Call<&List::FindNamed>},
        {"RemoveQualifiedItem", Call<&List::FindNamed>},
        {"SetNamedItem", Call<&List::FindNamed>},
    };
    static constexpr ObjectMembers members{properties, methods};
    return Node() ? members : ZymObjectInterface::Members();
}

// The node whose children are the items of the list. Attributes are children of a separate node,
// which may be null, so callers have to test the answer.
EXMLNode* EXmlNodeListObject::Parent() const {
    EXMLNode* node = Node();
    return node && place_ == XmlPlace::Attributes ? node->attributes : node;
}

Value EXmlNodeListObject::ItemAt(int32_t index) const {
    EXMLNode* parent = Parent();
    return parent ? Document()->ObjectOf(parent->GetChildAt(index)) : Value();
}

Result EXmlNodeListObject::GetLength(THRSTR*) {
    EXMLNode* parent = Parent();
    return Value(parent ? static_cast<int32_t>(parent->GetChildCount()) : 0);
}
int32_t EXmlNodeListObject::SetErrorCode(THRSTR* run, Value value) {
    const Result code = ConvertValue(run, DataType::Integer, std::move(value));
    // A value that can't be converted leaves the old code in place, and the caller gets the status
    // of the conversion.
    if (code) errorCode_ = code->AsInteger();
    return code.Status();
}

Result EXmlNodeListObject::Item(THRSTR* run, Arguments arguments) {
    // Stays -1 when the call has no argument, and is then looked up like any other index. With
    // several arguments the last one counts.
    int32_t index = -1;
    for (const NamedArgument& argument : arguments) {
        if (!IsNamed(argument, {"FuncArg1", "Number"})) return Value();
        index = TakeArgAsInt(run, argument);
    }
    return ItemAt(index);
}

// These change nothing, and find nothing either.
Result EXmlNodeListObject::FindNamed(THRSTR*, Arguments) {
    // The two kinds of list differ in their answer: 0 for attributes, an empty value for children.
    return place_ == XmlPlace::Attributes ? Value(0) : Value();
}

Result EXmlNodeListObject::GetValueByIndex(THRSTR* run, const Value& index) {
    const Result number = ConvertValue(run, DataType::Integer, index);
    // Unlike the same access on a node, a failed conversion gives an empty value here and not a
    // failure. A missing node needs no test, since ItemAt covers it.
    return number ? ItemAt(number->AsInteger()) : Value();
}
int32_t EXmlNodeListObject::SetValueByIndex(THRSTR* run, const Value& index, Value) {
    return ConvertValue(run, DataType::Integer, index).Status();
}
