#include <algorithm>
#include <charconv>
#include <iterator>
#include <optional>
#include <utility>

#include "base/encodings.h"
#include "base/status.h"
#include "base/strings.h"
#include "base/text_settings.h"
#include "base/utf8.h"
#include "objects/xml/document.h"

namespace {

constexpr uint32_t BufferSize = 5000;

// The nodes that a token of their own begins, and where they may stand.
struct NodeStart {
    TaggedToken token;
    EXMLNodeType type;
    bool inDocument;
    bool inElement;
    bool inDocType;
};
constexpr NodeStart NodeStarts[] = {
    {TaggedToken::StartTag, EXMLNodeType::Element, true, true, false},
    {TaggedToken::DocTypeStart, EXMLNodeType::DocType, true, false, false},
    {TaggedToken::CommentStart, EXMLNodeType::Comment, true, true, true},
    {TaggedToken::PIStart, EXMLNodeType::ProcessingInstruction, true, true, true},
    {TaggedToken::CDataStart, EXMLNodeType::CDataSection, false, true, false},
    {TaggedToken::EntityStart, EXMLNodeType::Entity, false, false, true},
    {TaggedToken::ParamEntityStart, EXMLNodeType::Entity, false, false, true},
    {TaggedToken::NotationStart, EXMLNodeType::Notation, false, false, true},
    {TaggedToken::ElementDeclStart, EXMLNodeType::ElementDef, false, false, true},
    {TaggedToken::AttListStart, EXMLNodeType::AttList, false, false, true},
};

constexpr std::string_view Digits = "0123456789";
constexpr std::string_view HexDigits = "0123456789ABCDEFabcdef";
constexpr std::string_view NameCharacters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz_:0123456789.-";
constexpr std::string_view NameStarts = NameCharacters.substr(0, 54);

// Does "&name;", "&#12;" or "&#xC;" stand here? Every character beyond ASCII may be part of a name.
bool IsReference(std::string_view text) {
    size_t start = text.starts_with("&#x") ? 3 : text.starts_with("&#") ? 2 : 1;
    const std::string_view characters = start == 3   ? HexDigits
                                        : start == 2 ? Digits
                                                     : NameCharacters;
    size_t end = start;
    while (end < text.size() &&
           (characters.find(text[end]) != std::string_view::npos || (start == 1 && text[end] < 0)))
        ++end;
    if (end == start || end == text.size() || text[end] != ';') return false;
    return start > 1 || text[1] < 0 || NameStarts.find(text[1]) != std::string_view::npos;
}

// Of the character that "#228;" or "#xE4;" stands for, at the text's start; 0 for none.
uint32_t CodeOf(std::string_view reference) {
    const size_t start = reference.starts_with("#x") ? 2 : 1;
    const size_t stop = reference.find(';');
    if (!reference.starts_with('#') || stop == std::string_view::npos) return 0;
    const char* const last = reference.data() + stop;
    uint32_t code = 0;
    const auto [end, error] =
        std::from_chars(reference.data() + start, last, code, start == 2 ? 16 : 10);
    const bool isCharacter = code >= ' ' || code == '\t' || code == '\n' || code == '\r';
    const bool isHalf = code >= 0xD800 && code < 0xE000;
    const bool isKnown = error == std::errc() && end == last && code <= 0x10FFFF;
    return isKnown && isCharacter && !isHalf ? code : 0;
}

// The whole file in UTF-8 when it is in UTF-16, which begins with a mark or with a "<".
std::optional<std::string> ReadWideFile(InputTextStream& file) {
    const uint8_t first = file.ReadByte();
    const uint8_t second = file.PeekByte();
    file.Rewind();
    const Utf16 order = first == '<' && second == 0   ? Utf16::LittleEndian
                        : first == 0 && second == '<' ? Utf16::BigEndian
                                                      : FindUtf16Mark(file);
    if (order == Utf16::None) return std::nullopt;
    return WideToUtf8(ReadUtf16(file, order));
}

}  // namespace

// ---- Files and texts ----

int32_t EXMLDocument::LoadFromFile(const char* path) {
    hasFileName_ = path;
    fileName_ = View(path);
    return LoadDocumentFile(path, DocFormat::ByPath) == 0;
}

int32_t EXMLDocument::LoadDocumentFile(const char* path, DocFormat format) {
    FileInputTextStream file;
    if (int32_t status = file.Open(path, BufferSize)) return status;
    if (const std::optional<std::string> text = ReadWideFile(file)) {
        MemBufInputTextStream converted;
        if (converted.Open(text->data(), text->size(), BufferSize)) return Status::MemoryFailure;
        return Read(converted, FormatOf(path, format));
    }
    file.SkipByteOrderMark();
    return Read(file, FormatOf(path, format));
}

int32_t EXMLDocument::LoadDocumentText(const char* text, DocFormat format) {
    if (!text) return 0;
    MemBufInputTextStream input;
    if (input.Open(text, View(text).size(), BufferSize)) return Status::MemoryFailure;
    return Read(input, format);
}

int32_t EXMLDocument::Read(InputTextStream& input, DocFormat format) {
    isXml_ = format != DocFormat::Ini;
    if (!isXml_) {
        INITaggedInputStream tokens(input);
        Read(tokens);
    } else {
        XMLTaggedInputStream tokens(input);
        Read(tokens);
    }
    return 0;
}

// ---- From tokens to nodes ----

void EXMLDocument::Read(TaggedInputStream& input) {
    std::string text;
    std::string value;
    std::string docType;  // comes in pieces
    EXMLNode* parent = &node_;
    EXMLNode* open = nullptr;  // a comment or the like, which gets its text next
    for (TaggedToken token; (token = input.NextToken(text)) != TaggedToken::EndOfInput;) {
        LearnEncoding(text);
        switch (token) {
            case TaggedToken::AttrName: {
                const TaggedToken next = input.NextToken(value);
                if (next != TaggedToken::AttrValue) input.PushBack(std::exchange(value, {}), next);
                LearnEncoding(value);
                if (parent->type == EXMLNodeType::Element) parent->SetAttribute(text, value);
                break;
            }
            case TaggedToken::TextData:
                ReadText(parent, text, input.BareAmpersands());
                break;
            case TaggedToken::EndTag:
                if (parent->type == EXMLNodeType::Element) parent = parent->parent;
                break;
            case TaggedToken::DocTypeText:
                if (parent->type != EXMLNodeType::DocType) break;
                if (!docType.empty()) docType += ' ';
                docType += text;
                break;
            case TaggedToken::DocTypeEnd:
                if (parent->type != EXMLNodeType::DocType) break;
                SetText(parent, std::exchange(docType, {}));
                parent = parent->parent;
                break;
            case TaggedToken::CommentText:
            case TaggedToken::PIData:
            case TaggedToken::CDataText:
            case TaggedToken::EntityText:
            case TaggedToken::NotationText:
            case TaggedToken::ElementDeclText:
            case TaggedToken::AttListText:
                if (open) SetText(std::exchange(open, nullptr), text);
                break;
            default:
                open = ReadNode(parent, token, text);
                if (open && open->CanHaveChildren() && token != TaggedToken::EntityStart &&
                    token != TaggedToken::ParamEntityStart)
                    parent = open;
        }
    }
    if (parent->type == EXMLNodeType::DocType) SetText(parent, docType);
}

void EXMLDocument::LearnEncoding(std::string_view text) {
    if (std::ranges::all_of(text, [](char byte) { return byte >= 0; })) return;
    (IsUtf8(text) ? hasUtf8_ : hasOtherBytes_) = true;
}

std::string EXMLDocument::ReadNumbered(std::string_view reference) const {
    const uint32_t code = CodeOf(reference);
    if (!code) return {};
    std::string character;
    AppendUtf8(character, code);
    const bool isUtf8 = hasUtf8_ || textSettings.EncodingMode == EncodingModes::Utf8;
    if (code < 0x80 || (isUtf8 && !hasOtherBytes_)) return character;
    const std::wstring wide = Utf8ToWide(character);
    const std::string other = WideToCodePage(wide);
    return CodePageToWide(other) == wide ? other : std::string();
}

// Null for a token that begins no node, or none that may stand here.
EXMLNode* EXMLDocument::ReadNode(EXMLNode* parent, TaggedToken token, std::string_view name) {
    const auto start = std::ranges::find(NodeStarts, token, &NodeStart::token);
    if (start == std::end(NodeStarts)) return nullptr;
    const bool fits = parent->type == EXMLNodeType::Document  ? start->inDocument
                      : parent->type == EXMLNodeType::DocType ? start->inDocType
                                                              : start->inElement;
    const bool isRoot = parent == &node_ && start->type == EXMLNodeType::Element;
    if (!fits || (isRoot && documentElement_)) return nullptr;
    EXMLNode* node = CreateNode(start->type, name);
    node->isParameterEntity = token == TaggedToken::ParamEntityStart;
    if (isRoot) documentElement_ = node;
    parent->AppendChild(node);
    return node;
}

// Blanks alone lay out the file.
void EXMLDocument::ReadText(EXMLNode* parent, std::string_view text,
                            const std::vector<size_t>& ampersands) {
    if (parent == &node_ || text.find_first_not_of(" \t\n") == std::string_view::npos) return;
    EXMLNode* node = CreateNode(EXMLNodeType::Text, {}, text);
    for (size_t at : ampersands) {
        if (!IsReference(text.substr(at))) continue;
        const_cast<char*>(node->text)[at] = 0;
        node->hasReferences = true;
    }
    parent->AppendChild(node);
}
