// A document: the memory and the names of its nodes, and its way from and to files.
//
// It is read from XML or INI texts, and what it saves reads back as the same tree. An XML file that
// it saves means the same to any other reader, but for line ends beside tags: each tag stands on a
// line of its own.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "objects/xml/nodes.h"
#include "objects/xml/tagged_input.h"
#include "objects/xml/tagged_output.h"

enum class DocFormat : int32_t {
    Xml = 1,
    Ini = 2,
    ByPath = 4,  // INI when the path ends in ".ini", in any case
};

// XML or INI.
DocFormat FormatOf(const char* path, DocFormat format);

class EXMLDocument : public std::enable_shared_from_this<EXMLDocument> {
  public:
    EXMLDocument() { node_.owner = this, node_.type = EXMLNodeType::Document; }
    EXMLDocument(const EXMLDocument&) = delete;
    EXMLDocument& operator=(const EXMLDocument&) = delete;

    EXMLNode* Node() { return &node_; }
    EXMLNode* GetDocumentElement() const { return documentElement_; }
    // The path that was last given to `LoadFromFile`; null before.
    const char* GetUrl() const { return hasFileName_ ? fileName_.c_str() : nullptr; }

    // For a document that is empty. 1 when the file could be read, else 0.
    int32_t LoadFromFile(const char* path);
    int32_t LoadFromText(const char* text) { return LoadDocumentText(text, DocFormat::Xml); }
    int32_t SaveToFile(const char* path) { return SaveDocumentFile(path, DocFormat::ByPath); }

    // 0, -2404 without such a file, -2801 without memory, -2402 when it could not be written whole.
    // An old file is then still there.
    int32_t LoadDocumentFile(const char* path, DocFormat format);
    int32_t LoadDocumentText(const char* text, DocFormat format);
    int32_t SaveDocumentFile(const char* path, DocFormat format);

    void Read(TaggedInputStream& input);
    void Write(TaggedOutputStream& output);
    bool IsXml() const { return isXml_; }  // the text that was read

    // ---- For the nodes ----

    EXMLNode* CreateNode(EXMLNodeType type, std::string_view name = {}, std::string_view text = {});
    void SetText(EXMLNode* node, std::string_view text);
    // The character of a reference, which begins with "#228;". Empty for what is none, and for a
    // character that the document's texts can't have.
    std::string ReadNumbered(std::string_view reference) const;
    const char* KeepName(std::string_view name);
    EXMLNode* ChildAt(EXMLNode* parent, uint32_t index);
    void ForgetPlaces(const EXMLNode* parent) {
        if (!places_.empty()) places_.erase(parent);
    }

  private:
    // Where a walk by index stands.
    struct Place {
        uint32_t index;
        EXMLNode* node;
    };

    int32_t Read(InputTextStream& input, DocFormat format);
    EXMLNode* ReadNode(EXMLNode* parent, TaggedToken token, std::string_view name);
    void ReadText(EXMLNode* parent, std::string_view text, const std::vector<size_t>& ampersands);
    void LearnEncoding(std::string_view text);
    void* Allocate(size_t size);

    EXMLNode node_;
    EXMLNode* documentElement_ = nullptr;
    std::string fileName_;
    bool hasFileName_ = false;
    bool isXml_ = false;
    // Texts stay in the encoding of their file, and scripts convert them. Beyond ASCII there are:
    bool hasUtf8_ = false;
    bool hasOtherBytes_ = false;

    std::vector<std::unique_ptr<char[]>> blocks_;
    char* free_ = nullptr;  // in the last block
    size_t freeSize_ = 0;
    std::unordered_set<std::string_view> names_;
    std::unordered_map<const EXMLNode*, Place> places_;
};
