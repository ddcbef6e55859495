#include "base/encodings.h"
#include "base/strings.h"
#include "base/utf8.h"
#include "objects/xml/document.h"

namespace {

constexpr uint32_t BufferSize = 5000;

class TextOutput : public OutputTextStream {
  public:
    TextOutput() { Start(0, BufferSize); }
    std::string text;

  protected:
    size_t WriteTarget(const void* bytes, size_t count) override {
        text.append(static_cast<const char*>(bytes), count);
        return count;
    }
};

// Does the XML declaration name UTF-16?
bool IsWide(EXMLDocument& document) {
    const EXMLNode* first = document.Node()->firstChild;
    return first && first->type == EXMLNodeType::ProcessingInstruction &&
           EqualNoCase(first->name, "xml") &&
           FoldedText(first->RawText()).find(FoldedText("UTF-16")) != std::string::npos;
}

// Inside an element only tags may have a line of their own; between other nodes a line end would be
// text.
bool IsJoinedToNext(const EXMLNode* node) {
    return node->next && node->parent->type == EXMLNodeType::Element &&
           node->type != EXMLNodeType::Element && node->next->type != EXMLNodeType::Element;
}

bool IsOpen(const EXMLNode* node) {
    return node->type == EXMLNodeType::Element || node->type == EXMLNodeType::DocType;
}

void Begin(const EXMLNode* node, TaggedOutputStream& output) {
    switch (node->type) {
        case EXMLNodeType::Element:
            output.OpenStartTag(node->name);
            for (EXMLNode* attribute = node->GetFirstAttribute(); attribute;
                 attribute = attribute->next)
                output.PutAttribute(attribute->name, attribute->RawText());
            return output.CloseStartTag(node->firstChild);
        case EXMLNodeType::DocType:
            return output.OpenDocType(*node);
        case EXMLNodeType::Text:
            if (node->parent->type == EXMLNodeType::Element) return output.PutText(*node);
            [[fallthrough]];
        default:
            return output.PutItem(*node);
    }
}

void End(const EXMLNode* node, TaggedOutputStream& output) {
    if (node->type == EXMLNodeType::Element) return output.PutEndTag(node->name, node->firstChild);
    if (node->type == EXMLNodeType::DocType) output.CloseDocType(node->firstChild);
    output.EndNode(IsJoinedToNext(node));
}

}  // namespace

// Follows the links instead of calling itself: files can be nested as deeply as they like.
void EXMLDocument::Write(TaggedOutputStream& output) {
    for (const EXMLNode* node = node_.firstChild; node;) {
        Begin(node, output);
        if (node->firstChild && IsOpen(node)) {
            node = node->firstChild;
            continue;
        }
        End(node, output);
        while (!node->next && node->parent != &node_) End(node = node->parent, output);
        node = node->next;
    }
}

int32_t EXMLDocument::SaveDocumentFile(const char* path, DocFormat format) {
    FileOutputTextStream file;
    if (int32_t status = file.Open(path, BufferSize, false)) return status;
    if (FormatOf(path, format) == DocFormat::Ini) {
        INITaggedOutputStream output(file);
        Write(output);
    } else if (IsWide(*this)) {
        TextOutput text;
        XMLTaggedOutputStream output(text);
        Write(output);
        text.Close();
        // What a script has put in is in the engine's encoding.
        const std::wstring wide =
            L'\xFEFF' + (IsUtf8(text.text) ? Utf8ToWide(text.text) : TextToWide(text.text.c_str()));
        file.WriteBlock(wide.data(), wide.size() * sizeof(wchar_t));
    } else {
        XMLTaggedOutputStream output(file);
        Write(output);
    }
    return file.Close();
}
