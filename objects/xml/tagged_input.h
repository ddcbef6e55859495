// XML and INI texts as one kind of token, so that one tree can be read from both.
//
// The readers are forgiving: nothing is an error. What a reader doesn't understand becomes text or
// a comment, and the end of the input ends whatever is open. Bytes stay as they are, whatever
// encoding they are in; only a zero byte reads as the end.
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <utility>
#include <vector>

#include "base/streams.h"

enum class TaggedToken : uint8_t {
    DocTypeStart = 1,
    DocTypeText,
    DocTypeEnd,
    CommentStart,
    CommentText,
    CommentEnd,
    NotationStart,
    NotationText,
    NotationEnd,
    EntityStart,
    ParamEntityStart,
    EntityText,
    EntityEnd,
    ElementDeclStart,
    ElementDeclText,
    ElementDeclEnd,
    AttListStart,
    AttListText,
    AttListEnd,
    PIStart,
    PIData,
    PIEnd,
    StartTag,
    AttrName,
    AttrValue,
    TextData,
    EndTag,
    CDataStart,
    CDataText,
    CDataEnd,
    EndOfInput,
};

class TaggedInputStream {
  public:
    virtual ~TaggedInputStream() = default;

    // The token's text replaces what `text` held. The last token is answered for ever.
    TaggedToken NextToken(std::string& text);
    // The next call answers this token; the last one given back comes first.
    void PushBack(std::string text, TaggedToken token) {
        pushedBack_.emplace_back(token, std::move(text));
    }
    // Where the last `TextData` has an "&" that its source had as such, and not as "&amp;": the
    // start of a reference that the reader doesn't know, or a bare character.
    const std::vector<size_t>& BareAmpersands() const { return bareAmpersands_; }

  protected:
    explicit TaggedInputStream(InputTextStream& input) : input_(input) {}
    virtual TaggedToken ReadToken(std::string& text) = 0;

    InputTextStream& input_;
    std::vector<size_t> bareAmpersands_;

  private:
    std::vector<std::pair<TaggedToken, std::string>> pushedBack_;
};

class XMLTaggedInputStream : public TaggedInputStream {
  public:
    explicit XMLTaggedInputStream(InputTextStream& input) : TaggedInputStream(input) {}

  protected:
    TaggedToken ReadToken(std::string& text) override;

  private:
    enum class Mode : uint8_t { Content, Tag, Enclosed, Instruction, DocType, Declaration };

    // Characters: 0 is the end, which stays; a line end is one LF.
    char Read();
    void Unread(char character);
    void Unread(std::string_view text) { unread_.append(text.rbegin(), text.rend()); }
    char Peek();
    char ReadPastBlanks();
    std::string ReadName(std::string_view stops);

    TaggedToken ReadContent(std::string& text);
    void ReadReference(std::string& text);
    TaggedToken ReadMarkup(std::string& text);
    TaggedToken ReadExclamation(std::string& text);
    TaggedToken StartInstruction(std::string& text);
    TaggedToken StartDeclaration(std::string& text);
    TaggedToken Enclose(TaggedToken start, Mode outside);
    TaggedToken StartComment(Mode outside);
    TaggedToken ReadEndTag(std::string& text);
    TaggedToken ReadTag(std::string& text);
    TaggedToken ReadValue(std::string& text);
    TaggedToken ReadEnclosed(std::string& text);
    TaggedToken ReadInstruction(std::string& text);
    TaggedToken ReadDocType(std::string& text);
    TaggedToken ReadDeclaration(std::string& text);
    TaggedToken Finish(std::string_view text, TaggedToken token, Mode outside);

    std::string unread_;  // the next character is the last one
    Mode mode_ = Mode::Content;
    Mode outside_ = Mode::Content;                 // around a comment or an instruction
    TaggedToken body_ = TaggedToken::CommentText;  // what the text of an open piece is
    TaggedToken end_ = TaggedToken{};              // what the next call answers at once
    std::string beginning_;                        // of a comment that was none
    bool besideTag_ = true;  // nothing stands between the last tag and the next text
    bool inSubset_ = false;  // of the document type
};

class INITaggedInputStream : public TaggedInputStream {
  public:
    explicit INITaggedInputStream(InputTextStream& input) : TaggedInputStream(input) {}

  protected:
    TaggedToken ReadToken(std::string& text) override;

  private:
    void ReadLine(std::string_view line);
    void StartSection(std::string_view name);
    void ReadKey(std::string_view line);

    std::deque<std::pair<TaggedToken, std::string>> ready_;
    std::string section_;
    bool inSection_ = false;
    int32_t madeKeys_ = 0;  // keys for lines without one
};
