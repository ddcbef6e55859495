// What a client looks for: the entries of its request, and where they are met in a paragraph.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "standin/framemaker/documents/pattern.h"
#include "standin/framemaker/documents/text.h"

namespace framemaker {

struct Match {
    HostTextRange range;
    HostId element = 0;  // that was looked for
};

class FindCriteria {
  public:
    FindCriteria(const Contents& contents, const HostPropValList& entries);

    bool IsEmpty() const {
        return !pgfTag_ && text_.empty() && objects_.empty() && looks_.empty() && !overrides_;
    }
    bool IsWrong() const { return isWrong_; }  // a pattern that can't be read
    bool IsBackward() const { return (flags_ & 8) != 0; }
    bool Wraps() const { return wraps_; }
    // All that fits, in the order of the text.
    std::vector<Match> FindIn(const Paragraph& paragraph) const;

  private:
    struct Entry {
        uint32_t code;
        Value value;
    };
    bool FitsObject(const Object& object, const Entry& entry) const;
    bool FitsElement(const Object& element, const Value& names) const;
    bool FitsLook(const Paragraph& paragraph, const PropertyBag& look) const;
    bool FitsWord(const std::u32string& characters, Pattern::Span span) const;
    std::vector<Pattern::Span> FindSpans(const std::u32string& characters) const;
    std::u32string Comparable(std::string_view text) const;
    std::vector<Match> FindObjects(const Paragraph& paragraph) const;
    std::vector<Match> FindText(const Paragraph& paragraph) const;
    std::vector<Match> FindLooks(const Paragraph& paragraph) const;

    const Contents& contents_;
    std::optional<std::string> pgfTag_;
    std::u32string text_;
    std::vector<Entry> objects_;      // about what is anchored in the text
    std::vector<Entry> looks_;        // about properties of characters
    std::optional<Pattern> pattern_;  // instead of the text
    bool isWrong_ = false;
    int32_t overrides_ = 0;  // FindPgfFormatOverride or FindCharacterFormatOverride
    int32_t flags_ = 0;
    bool wraps_ = true;
};

}  // namespace framemaker
