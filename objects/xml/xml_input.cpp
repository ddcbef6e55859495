/*
 * Cuts XML text into tokens, one for each call. A call answers first with a token that was given
 * back, then with an end token that is due, and otherwise lets the mode choose the reader that
 * goes on from where the last one stopped. Comments, CDATA sections, instructions and declarations
 * come as a start, a text and an end over several calls, so what is open is kept in members
 * between them. All readers take their characters through Read and put back what they looked at
 * too early, which lets each begin exactly at its own first character.
 */
#include <algorithm>
#include <iterator>

#include "base/strings.h"
#include "objects/xml/tagged_input.h"

namespace {

constexpr char End = 0;
// There is no CR here because Read has already made every line end an LF.
constexpr std::string_view Blanks = " \t\n";

bool IsBlank(char character) {
    return Blanks.find(character) != std::string_view::npos;
}
bool IsQuote(char character) {
    return character == '"' || character == '\'';
}

// A text of nothing but these characters becomes empty: the search then answers npos, and npos + 1
// is 0.
void TrimEnd(std::string& text, std::string_view characters) {
    text.erase(text.find_last_not_of(characters) + 1);
}

struct Reference {
    std::string_view name;
    char character;
};
constexpr Reference KnownReferences[] = {
    {"gt", '>'}, {"lt", '<'}, {"amp", '&'}, {"quot", '"'}, {"apos", '\''}};

// The declarations of a document type.
struct Declaration {
    std::string_view word;
    TaggedToken start;
    // It can't be derived with After as for comments: the number behind EntityStart is
    // ParamEntityStart, and both kinds of entity share EntityText.
    TaggedToken text;
};
constexpr Declaration Declarations[] = {
    {"ENTITY", TaggedToken::EntityStart, TaggedToken::EntityText},
    {"NOTATION", TaggedToken::NotationStart, TaggedToken::NotationText},
    {"ELEMENT", TaggedToken::ElementDeclStart, TaggedToken::ElementDeclText},
    {"ATTLIST", TaggedToken::AttListStart, TaggedToken::AttListText},
};

// The start, the text and the end of a piece have numbers that follow each other.
TaggedToken After(TaggedToken token) {
    // Depends on the order in TaggedToken: CommentStart is 4, CommentText 5 and CommentEnd 6. A
    // token put between them would break Finish and Enclose.
    return static_cast<TaggedToken>(static_cast<int>(token) + 1);
}

}  // namespace

TaggedToken TaggedInputStream::NextToken(std::string& text) {
    // This path leaves the ampersand positions alone, so they still belong to the token that was
    // last read from the input.
    if (!pushedBack_.empty()) {
        auto [token, pushed] = std::move(pushedBack_.back());
        pushedBack_.pop_back();
        text = std::move(pushed);
        return token;
    }
    // The readers append to the text and test whether it is empty, so it has to be cleared before
    // each of them runs.
    text.clear();
    bareAmpersands_.clear();
    return ReadToken(text);
}

TaggedToken XMLTaggedInputStream::ReadToken(std::string& text) {
    // The value 0 is free to mean that no end is due, since the tokens start at 1.
    if (end_ != TaggedToken{}) return std::exchange(end_, TaggedToken{});
    switch (mode_) {
        case Mode::Tag:
            return ReadTag(text);
        case Mode::Enclosed:
            return ReadEnclosed(text);
        case Mode::Instruction:
            return ReadInstruction(text);
        case Mode::DocType:
            return ReadDocType(text);
        case Mode::Declaration:
            return ReadDeclaration(text);
        default:
            return ReadContent(text);
    }
}

// ---- Characters ----

char XMLTaggedInputStream::Read() {
    if (!unread_.empty()) {
        const char character = unread_.back();
        // The end is never taken off, so each later call answers it again without asking the
        // input. Characters put back after it lie on top and are still read first.
        if (character != End) unread_.pop_back();
        return character;
    }
    const char character = static_cast<char>(input_.ReadByte());
    if (character == End) unread_ += End;
    if (character != '\r') return character;
    // CR LF and a lone CR both become one LF.
    if (input_.PeekByte() == '\n') input_.ReadByte();
    return '\n';
}

void XMLTaggedInputStream::Unread(char character) {
    // Read has already stored the end in unread_; adding it here would pile up one more with each
    // Peek.
    if (character != End) unread_ += character;
}

char XMLTaggedInputStream::Peek() {
    const char character = Read();
    Unread(character);
    return character;
}

char XMLTaggedInputStream::ReadPastBlanks() {
    char character;
    do character = Read();
    while (IsBlank(character));
    return character;
}

// Up to a blank or one of the stops, which is read next.
std::string XMLTaggedInputStream::ReadName(std::string_view stops) {
    std::string name;
    char character;
    while ((character = Read()) != End && !IsBlank(character) &&
           stops.find(character) == std::string_view::npos)
        name += character;
    Unread(character);
    return name;
}

// ---- Content ----

// Line ends beside a tag lay out the file and don't count.
TaggedToken XMLTaggedInputStream::ReadContent(std::string& text) {
    while (true) {
        const char character = Read();
        // Only line ends are dropped, and only before the first other character: the indentation
        // in "<a>", LF, "  x" stays in the text.
        if (character == '\n' && text.empty() && besideTag_) continue;
        if (character == '&') {
            ReadReference(text);
        } else if (character == '<') {
            const char next = Peek();
            // A "<" before a blank or the end can't begin markup, so "a < b" is one text.
            if (IsBlank(next) || next == End) {
                text += character;
                continue;
            }
            // Line ends before a tag are layout, but before a comment or an instruction they are
            // kept, because the text may go on behind it.
            if (next != '!' && next != '?') TrimEnd(text, "\n");
            if (text.empty()) return ReadMarkup(text);
            // The text has to be delivered first. The next call meets the same "<" with an empty
            // text and goes on to ReadMarkup.
            Unread(character);
            return TaggedToken::TextData;
        } else if (character == End) {
            TrimEnd(text, "\n");
            return text.empty() ? TaggedToken::EndOfInput : TaggedToken::TextData;
        } else {
            text += character;
        }
    }
}

// The "&" has been read. A reference that isn't known stays as it is written.
void XMLTaggedInputStream::ReadReference(std::string& text) {
    constexpr size_t longestName = 4;
    std::string name;
    char character = Read();
    while (name.size() < longestName && character >= 'A') {
        name += character;
        character = Read();
    }
    const auto known = std::ranges::find_if(
        KnownReferences, [&](const Reference& row) { return EqualNoCase(row.name, name); });
    // A line end or the end of the input also closes a reference, but isn't part of it and is put
    // back below.
    const bool complete = character == ';' || character == '\n' || character == End;
    if (complete && known != std::end(KnownReferences)) {
        text += known->character;
        if (character != ';') Unread(character);
        return;
    }
    // What is put back last is read first, so the character goes before the name. For "a &copy;"
    // the position 2 is noted, "&" is added, and "copy;" is read again as plain text.
    Unread(character);
    Unread(name);
    bareAmpersands_.push_back(text.size());
    text += '&';
}

// The "<" has been read, and what follows is neither a blank nor the end.
TaggedToken XMLTaggedInputStream::ReadMarkup(std::string& text) {
    switch (const char character = Read()) {
        case '!':
            return ReadExclamation(text);
        case '?':
            return StartInstruction(text);
        case '/':
            return ReadEndTag(text);
        default:
            text = character;
            text += ReadName("/>");
            mode_ = Mode::Tag;
            return TaggedToken::StartTag;
    }
}

TaggedToken XMLTaggedInputStream::ReadExclamation(std::string& text) {
    besideTag_ = false;
    if (Peek() == '[') {
        Read();
        std::string word = ReadName("[>");
        const char stop = ReadPastBlanks();
        // Blanks are allowed before the second "["; anything else found there belongs to the text
        // that follows.
        if (stop != '[') Unread(stop);
        if (EqualNoCase(word, "CDATA")) return Enclose(TaggedToken::CDataStart, Mode::Content);
        // The word has been read already, so it is handed to ReadEnclosed as the start of the
        // comment's text.
        beginning_ = std::move(word);
        return Enclose(TaggedToken::CommentStart, Mode::Content);
    }
    if (Peek() == '-' || Peek() == '>') return StartComment(Mode::Content);
    if (!EqualNoCase(ReadName("/>"), "DOCTYPE"))
        return Enclose(TaggedToken::CommentStart, Mode::Content);
    Unread(ReadPastBlanks());
    text = ReadName("/>[");
    mode_ = Mode::DocType;
    inSubset_ = false;
    return TaggedToken::DocTypeStart;
}

// The name may be empty: whoever reads it ends the innermost element.
TaggedToken XMLTaggedInputStream::ReadEndTag(std::string& text) {
    char character;
    while ((character = Read()) != End && character != '>') text += character;
    TrimEnd(text, Blanks);
    mode_ = Mode::Content;
    besideTag_ = true;
    return TaggedToken::EndTag;
}

// ---- Inside a start tag ----

TaggedToken XMLTaggedInputStream::ReadTag(std::string& text) {
    switch (const char character = ReadPastBlanks()) {
        case End:
            return TaggedToken::EndOfInput;
        case '/':
            return ReadEndTag(text);
        case '=':
            return ReadValue(text);
        case '>':
            mode_ = Mode::Content;
            besideTag_ = true;
            // The ">" has no token of its own, so the call goes straight on to what follows the
            // tag.
            return ReadContent(text);
        default:
            text = character;
            text += ReadName("=/>?");
            return TaggedToken::AttrName;
    }
}

// Values stay as they are written, but for the quotes that the writer hides (tagged_output.cpp).
TaggedToken XMLTaggedInputStream::ReadValue(std::string& text) {
    char character = ReadPastBlanks();
    if (!IsQuote(character)) {
        Unread(character);
        // An "=" without a value gives no AttrValue; the tag simply goes on.
        if (character == End || character == '/' || character == '>') return ReadTag(text);
        text = ReadName("/>?\"'");
        // A quote that closes a value without having opened it is swallowed, or it would begin the
        // next attribute's name.
        if (IsQuote(Peek())) Read();
        return TaggedToken::AttrValue;
    }
    constexpr std::string_view hiddenQuote = "&quot;";
    const char quote = character;
    while ((character = Read()) != End && character != quote) {
        // A line end or a tab inside quotes becomes a blank.
        text += IsBlank(character) ? ' ' : character;
        // Tested at each ";", so the reference is replaced as soon as it is complete. The quote
        // made here can't end the value, since only characters read from the input are compared
        // with the opening one.
        if (character == ';' && text.ends_with(hiddenQuote))
            text.replace(text.size() - hiddenQuote.size(), hiddenQuote.size(), 1, '"');
    }
    return TaggedToken::AttrValue;
}

// ---- Comments, CDATA sections and instructions ----

// The text is delivered; its end follows by itself.
TaggedToken XMLTaggedInputStream::Finish(std::string_view text, TaggedToken token, Mode outside) {
    mode_ = outside;
    const TaggedToken end = After(token);
    // An instruction without data goes from its start directly to its end, while an empty comment
    // or CDATA section still gets a text token.
    if (text.empty() && token == TaggedToken::PIData) return end;
    end_ = end;
    return token;
}

// The text of a comment or a CDATA section comes next.
TaggedToken XMLTaggedInputStream::Enclose(TaggedToken start, Mode outside) {
    body_ = After(start);
    outside_ = outside;
    mode_ = Mode::Enclosed;
    return start;
}

// The "<!" has been read. "<!>" and "<!->" are empty comments.
TaggedToken XMLTaggedInputStream::StartComment(Mode outside) {
    int dashes = 0;
    for (; dashes < 2 && Peek() == '-'; ++dashes) Read();
    // ReadEnclosed looks for "--" before the ">". Supplying the dashes lets it end at once on the
    // ">" that comes next.
    if (dashes < 2 && Peek() == '>') beginning_ = "--";
    return Enclose(TaggedToken::CommentStart, outside);
}

TaggedToken XMLTaggedInputStream::ReadEnclosed(std::string& text) {
    const std::string_view end = body_ == TaggedToken::CDataText ? "]]" : "--";
    text = std::exchange(beginning_, {});
    char character;
    while ((character = Read()) != End) {
        if (character == '>' && text.ends_with(end)) {
            text.resize(text.size() - end.size());
            return Finish(text, body_, outside_);
        }
        text += character;
    }
    // When the input ends inside the piece, the text read so far is delivered without an end
    // token. The next call finds nothing more and answers EndOfInput.
    return text.empty() ? TaggedToken::EndOfInput : body_;
}

TaggedToken XMLTaggedInputStream::StartInstruction(std::string& text) {
    besideTag_ = false;
    // This has to be looked up before the mode changes: an instruction in a document type must
    // lead back there.
    outside_ = mode_ == Mode::DocType ? Mode::DocType : Mode::Content;
    text = ReadName("?>");
    Unread(ReadPastBlanks());
    mode_ = Mode::Instruction;
    return TaggedToken::PIStart;
}

// "?>" ends an instruction, and so does a ">" when markup begins before the next "?>".
TaggedToken XMLTaggedInputStream::ReadInstruction(std::string& text) {
    char character;
    size_t given = std::string::npos;  // where the first ">" stands
    while ((character = Read()) != End) {
        if (character == '>' && text.ends_with('?')) {
            text.pop_back();
            return Finish(text, TaggedToken::PIData, outside_);
        }
        if (character == '>' && given == std::string::npos) given = text.size();
        // In "<?x a><b/>" the data is "a" and the "<" of the next tag ends the instruction. In
        // "<?x a>b ?>" no markup comes before the "?>", so the data is "a>b " with its ">".
        if (character == '<' && given != std::string::npos) break;
        text += character;
    }
    if (given == std::string::npos)
        return text.empty() ? TaggedToken::EndOfInput : TaggedToken::PIData;
    // Put back in reverse, so the text behind the first ">" is read before this character. The ">"
    // itself is dropped.
    Unread(character);
    Unread(std::string_view(text).substr(given + 1));
    text.resize(given);
    return Finish(text, TaggedToken::PIData, outside_);
}

// ---- The document type ----

// What stands in the internal subset without being a declaration, such as "%name;", is `TextData`.
TaggedToken XMLTaggedInputStream::ReadDocType(std::string& text) {
    char quote = 0;
    char character = ReadPastBlanks();
    for (; character != End; character = Read()) {
        if (quote || IsQuote(character)) {
            // A quote opens, the same quote closes, and the other kind inside is plain text. So
            // the ">" in "x>y" doesn't end the document type.
            quote = !quote ? character : character == quote ? 0 : quote;
        } else if (std::string_view("<>[]").find(character) != std::string_view::npos) {
            // Text before a bracket is delivered first. The bracket is put back and handled by the
            // next call, which starts with an empty text.
            if (!text.empty()) break;
            if (character == '>') {
                mode_ = Mode::Content;
                besideTag_ = true;
                return end_ = TaggedToken::DocTypeEnd;
            }
            if (character == '<' && inSubset_ && (Peek() == '!' || Peek() == '?'))
                return StartDeclaration(text);
            if (character != '<') {
                // Only "[" and "]" get here: the first opens the internal subset, the second
                // closes it.
                inSubset_ = character == '[';
                Unread(ReadPastBlanks());
                continue;
            }
        }
        text += character;
    }
    if (text.empty()) return TaggedToken::EndOfInput;
    Unread(character);
    // The text begins with a character that isn't blank, so trimming can't empty it.
    TrimEnd(text, Blanks);
    return inSubset_ ? TaggedToken::TextData : TaggedToken::DocTypeText;
}

// The "<" has been read.
TaggedToken XMLTaggedInputStream::StartDeclaration(std::string& text) {
    if (Read() == '?') return StartInstruction(text);
    if (Peek() == '-') return StartComment(Mode::DocType);
    const std::string word = ReadName("/>");
    const auto row = std::ranges::find_if(
        Declarations, [&](const Declaration& row) { return EqualNoCase(row.word, word); });
    if (row == std::end(Declarations)) return Enclose(TaggedToken::CommentStart, Mode::DocType);

    TaggedToken start = row->start;
    char first = ReadPastBlanks();
    // For "<!ENTITY % p "v">" the answer is ParamEntityStart with the name "p", and the quoted
    // value follows as EntityText.
    if (first == '%' && start == TaggedToken::EntityStart) {
        start = TaggedToken::ParamEntityStart;
        first = ReadPastBlanks();
    }
    Unread(first);
    text = ReadName("/>");
    Unread(ReadPastBlanks());
    body_ = row->text;
    mode_ = Mode::Declaration;
    return start;
}

TaggedToken XMLTaggedInputStream::ReadDeclaration(std::string& text) {
    char quote = 0;
    char character;
    while ((character = Read()) != End && (quote || character != '>')) {
        if (quote || IsQuote(character))
            quote = !quote ? character : character == quote ? 0 : quote;
        text += character;
    }
    // Unlike a comment, a declaration cut off by the end of the input still gets its end token, as
    // long as it has some text.
    if (character == End && text.empty()) return TaggedToken::EndOfInput;
    return Finish(text, body_, Mode::DocType);
}
