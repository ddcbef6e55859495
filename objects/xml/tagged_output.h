// A document's nodes as XML or INI text. The tree calls the operations in the order of the text;
// what a form can't say it leaves out.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/streams.h"
#include "objects/xml/nodes.h"

class TaggedOutputStream {
  public:
    virtual ~TaggedOutputStream() = default;

    virtual void OpenStartTag(std::string_view name) = 0;
    virtual void PutAttribute(std::string_view name, std::string_view value) = 0;
    virtual void CloseStartTag(bool hasChildren) = 0;
    virtual void PutEndTag(std::string_view name, bool hasChildren) = 0;
    virtual void PutText(const EXMLNode& node) = 0;
    // CDATA sections, comments, instructions and declarations.
    virtual void PutItem(const EXMLNode& node) = 0;
    virtual void OpenDocType(const EXMLNode& node) = 0;
    virtual void CloseDocType(bool hasChildren) = 0;
    // Behind each node inside an element. Nothing may come between nodes that are joined: it would
    // belong to the text.
    virtual void EndNode(bool isJoined) = 0;

  protected:
    explicit TaggedOutputStream(OutputTextStream& output) : output_(output) {}

    OutputTextStream& output_;
};

class XMLTaggedOutputStream : public TaggedOutputStream {
  public:
    explicit XMLTaggedOutputStream(OutputTextStream& output) : TaggedOutputStream(output) {}

    void OpenStartTag(std::string_view name) override;
    void PutAttribute(std::string_view name, std::string_view value) override;
    void CloseStartTag(bool hasChildren) override;
    void PutEndTag(std::string_view name, bool hasChildren) override;
    void PutText(const EXMLNode& node) override;
    void PutItem(const EXMLNode& node) override;
    void OpenDocType(const EXMLNode& node) override;
    void CloseDocType(bool hasChildren) override;
    void EndNode(bool isJoined) override;

  private:
    void Put(std::string_view text);
    void PutLines(std::string_view text);
    void EndLine();
    void BreakLongLine();

    size_t column_ = 0;
    bool isJoined_ = false;
};

// `[name]` for the document element, a line `ATTR-name=value` for each of its attributes and a line
// `key=value` for each of its children. The text of deeper elements belongs to the child's value.
class INITaggedOutputStream : public TaggedOutputStream {
  public:
    explicit INITaggedOutputStream(OutputTextStream& output) : TaggedOutputStream(output) {}

    void OpenStartTag(std::string_view name) override;
    void PutAttribute(std::string_view name, std::string_view value) override;
    void CloseStartTag(bool) override {}
    void PutEndTag(std::string_view name, bool hasChildren) override;
    void PutText(const EXMLNode& node) override;
    void PutItem(const EXMLNode& node) override;
    void OpenDocType(const EXMLNode& node) override { PutItem(node); }
    void CloseDocType(bool) override {}
    void EndNode(bool) override {}

  private:
    void PutLine(std::string line);

    int32_t depth_ = 0;
    std::string value_;  // of the child that is open
};
