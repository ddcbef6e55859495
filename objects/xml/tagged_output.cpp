/*
 * Writes the nodes of a document as XML or INI text, piece by piece, as the caller walks the tree.
 * The XML form counts the characters of the current line and breaks it ahead of a piece once it is
 * long, except directly behind a node that is joined to the next. The INI form tracks only the
 * depth: the first level makes the section, the second the keys, and text from deeper down is
 * gathered until the key's element ends. That form needs start and end calls in pairs, or the
 * depth drifts.
 */
#include "objects/xml/tagged_output.h"

#include <algorithm>
#include <utility>

namespace {

constexpr size_t LongLine = 60;

struct Escape {
    char character;
    std::string_view reference;
};
// A NUL is an "&" that the document's source had as the start of a reference.
constexpr Escape Escapes[] = {{'>', "&gt;"},   {'<', "&lt;"},    {'&', "&amp;"},
                              {'"', "&quot;"}, {'\'', "&apos;"}, {'\0', "&"}};
// The length is given because the last character is a NUL, at which a plain literal would end. The
// characters must be those of Escapes: PutText uses the row it finds without a check.
constexpr std::string_view Escaped("><&\"'\0", 6);

// What stands around a node's name and text.
struct Item {
    EXMLNodeType type;
    std::string_view xmlStart;
    std::string_view xmlEnd;
    std::string_view iniStart;
};
constexpr Item Items[] = {
    {EXMLNodeType::Comment, "<!--", "-->", ";"},
    {EXMLNodeType::CDataSection, "<![CDATA[", "]]>", ""},
    {EXMLNodeType::ProcessingInstruction, "<?", "?>", ";?"},
    {EXMLNodeType::DocType, "<!DOCTYPE ", ">", ";!DOCTYPE "},
    {EXMLNodeType::ElementDef, "<!ELEMENT ", ">", ";!ELEMENT "},
    {EXMLNodeType::AttList, "<!ATTLIST ", ">", ";!ATTLIST "},
    {EXMLNodeType::Entity, "<!ENTITY ", ">", ";!ENTITY "},
    {EXMLNodeType::Notation, "<!NOTATION ", ">", ";!NOTATION "},
    {EXMLNodeType::Text, "", "", ""},
};

// The type must have a row in Items, as the result of the search is used unchecked.
const Item& ItemOf(const EXMLNode& node) {
    return *std::ranges::find(Items, node.type, &Item::type);
}

// "% " for a parameter entity, the name and a blank before the text.
std::string NameOf(const EXMLNode& node) {
    std::string name = node.isParameterEntity ? "% " : "";
    name += node.name;
    if (!name.empty()) name += ' ';
    return name;
}

}  // namespace

// ---- XML ----

void XMLTaggedOutputStream::Put(std::string_view text) {
    output_.WriteString(text);
    column_ += text.size();
}

// Inside a line ends with LF, in the file with CR LF.
void XMLTaggedOutputStream::PutLines(std::string_view text) {
    for (size_t end; (end = text.find('\n')) != std::string_view::npos;
         text.remove_prefix(end + 1)) {
        Put(text.substr(0, end));
        EndLine();
    }
    Put(text);
}

void XMLTaggedOutputStream::EndLine() {
    output_.WriteNewline();
    column_ = 0;
}

void XMLTaggedOutputStream::BreakLongLine() {
    // The test comes before a piece is written and looks only at what the line already holds, so
    // lines can grow past the limit: at column 60 the piece still joins the line, at 61 it starts
    // a new one.
    if (column_ > LongLine && !isJoined_) EndLine();
    // A join covers only the first piece that follows; the attributes of a joined start tag may
    // break the line again.
    isJoined_ = false;
}

void XMLTaggedOutputStream::EndNode(bool isJoined) {
    if (!isJoined) EndLine();
    isJoined_ = isJoined;
}

void XMLTaggedOutputStream::OpenStartTag(std::string_view name) {
    BreakLongLine();
    Put("<");
    Put(name);
}

// Values are written as they are, so a quote in one decides which quotes stand around it.
void XMLTaggedOutputStream::PutAttribute(std::string_view name, std::string_view value) {
    BreakLongLine();
    const bool hasQuote = value.find('"') != std::string_view::npos;
    const bool hasBoth = hasQuote && value.find('\'') != std::string_view::npos;
    // A value such as say "hi" gets single quotes, and one without a double quote gets double
    // ones. With both kinds inside, double quotes stand around it and the loop below writes each
    // inner one as &quot;, which ReadValue turns back.
    const std::string_view quote = hasQuote && !hasBoth ? "'" : "\"";
    Put(" ");
    Put(name);
    Put("=");
    Put(quote);
    for (size_t at; hasBoth && (at = value.find('"')) != std::string_view::npos;) {
        Put(value.substr(0, at));
        Put("&quot;");
        value.remove_prefix(at + 1);
    }
    Put(value);
    Put(quote);
}

void XMLTaggedOutputStream::CloseStartTag(bool hasChildren) {
    // PutEndTag must be told the same: after "/>" it writes nothing.
    Put(hasChildren ? ">" : "/>");
    EndLine();
}

void XMLTaggedOutputStream::PutEndTag(std::string_view name, bool hasChildren) {
    if (!hasChildren) return;
    Put("</");
    Put(name);
    Put(">");
    EndLine();
}

void XMLTaggedOutputStream::PutText(const EXMLNode& node) {
    BreakLongLine();
    std::string_view text = node.RawText();
    for (size_t at; (at = text.find_first_of(Escaped)) != std::string_view::npos;) {
        PutLines(text.substr(0, at));
        Put(std::ranges::find(Escapes, text[at], &Escape::character)->reference);
        text.remove_prefix(at + 1);
    }
    PutLines(text);
}

void XMLTaggedOutputStream::PutItem(const EXMLNode& node) {
    BreakLongLine();
    const Item& item = ItemOf(node);
    Put(item.xmlStart);
    Put(NameOf(node));
    PutLines(node.RawText());
    Put(item.xmlEnd);
}

void XMLTaggedOutputStream::OpenDocType(const EXMLNode& node) {
    BreakLongLine();
    Put(ItemOf(node).xmlStart);
    Put(NameOf(node));
    PutLines(node.RawText());
    // The ">" is left to CloseDocType with or without children, so the row's xmlEnd isn't used
    // here.
    if (!node.firstChild) return;
    BreakLongLine();
    Put(" [ ");
}

void XMLTaggedOutputStream::CloseDocType(bool hasChildren) {
    Put(hasChildren ? " ] >" : ">");
}

// ---- INI ----

void INITaggedOutputStream::PutLine(std::string line) {
    // One entry is one line here, so a line end inside a value would cut it in two.
    std::ranges::replace(line, '\n', ' ');
    output_.WriteString(line);
    output_.WriteNewline();
}

void INITaggedOutputStream::OpenStartTag(std::string_view name) {
    if (++depth_ == 1) PutLine("[" + std::string(name) + "]");
}

void INITaggedOutputStream::PutAttribute(std::string_view name, std::string_view value) {
    if (depth_ == 1) PutLine("ATTR-" + std::string(name) + "=" + std::string(value));
}

void INITaggedOutputStream::PutEndTag(std::string_view name, bool) {
    // With "<r><a>x<b>y</b></a></r>", the end of b leads to depth 2 and writes nothing, and the
    // end of a leads to depth 1 and writes "a=xy". Taking the value out leaves it empty for the
    // next child.
    if (--depth_ == 1) PutLine(std::string(name) + "=" + std::exchange(value_, {}));
}

void INITaggedOutputStream::PutText(const EXMLNode& node) {
    std::string text = node.WithLetters(node.RawText());  // there are no references in this form
    if (depth_ > 1)
        value_ += text;
    else
        PutLine(std::move(text));
}

void INITaggedOutputStream::PutItem(const EXMLNode& node) {
    if (node.type == EXMLNodeType::CDataSection) return PutText(node);
    // This goes out at once, so a comment inside a child stands above the child's own line, which
    // is written when the child ends.
    PutLine(std::string(ItemOf(node).iniStart) + NameOf(node) + std::string(node.RawText()));
}
