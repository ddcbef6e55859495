// The search of clients: from a place on through all paragraphs, and round to the place again.
#include <algorithm>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/find_criteria.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/selected_elements.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

// Visits the paragraph of the start twice: first for the matches ahead of the start and, after the
// round, for the remaining ones. Each call of FindText makes its own.
class Search {
  public:
    Search(const Contents& contents, const FindCriteria& criteria, Place start, bool isBehind)
        : contents_(contents), criteria_(criteria), start_(start), isBehind_(isBehind) {}

    // The match that comes first on the way.
    std::optional<Match> Run() const {
        // The holder must be a paragraph; FindText sees to that.
        auto* first = static_cast<const Paragraph*>(start_.holder);
        if (auto match = Choose(*first, true)) return match;
        const Paragraph* paragraph = first;
        while (const Paragraph* next = Next(*paragraph)) {
            paragraph = next;
            // Asks for just those matches that the first visit passed over, and ends the round. A
            // document with one paragraph gets here at once, as Next leads back to it.
            if (paragraph == first) return Choose(*first, false);
            if (auto match = Choose(*paragraph, std::nullopt)) return match;
        }
        return std::nullopt;
    }

  private:
    // Whether it is reached before the search comes round to its start again.
    bool IsAhead(const Match& match) const {
        // Backward, a match has to end at or before the start. An anchored object can end in
        // another paragraph, where offsets can't be compared, so the end's object is checked too.
        if (criteria_.IsBackward()) {
            const HostTextLocation& end = match.range.end;
            return end.object == start_.holder->id && end.offset <= start_.offset;
        }
        return match.range.begin.offset >= start_.offset && !isBehind_;
    }

    // Of the paragraph's matches, those ahead of the start, those behind it or all of them.
    std::optional<Match> Choose(const Paragraph& paragraph, std::optional<bool> ahead) const {
        std::vector<Match> matches = criteria_.FindIn(paragraph);
        // FindIn keeps the order of the text; reversed, the match nearest to the start comes
        // first.
        if (criteria_.IsBackward()) std::ranges::reverse(matches);
        for (const Match& match : matches)
            if (!ahead || IsAhead(match) == *ahead) return match;
        return std::nullopt;
    }

    const Paragraph* Next(const Paragraph& paragraph) const {
        bool back = criteria_.IsBackward();
        Object* next = back ? contents_.Previous(paragraph.id) : contents_.Next(paragraph.id);
        // Without wrapping the null ends the search at the last paragraph, or backward at the
        // first.
        if (!next && criteria_.Wraps())
            next = back ? contents_.Last(ObjectType::Pgf) : contents_.First(ObjectType::Pgf);
        return static_cast<const Paragraph*>(next);
    }

    const Contents& contents_;
    const FindCriteria& criteria_;
    const Place start_;
    const bool isBehind_;  // the paragraph of the start
};

HostTextRange FindText(HostId document, HostTextLocation start, const HostPropValList& entries) {
    Contents* contents = FindContents(document);
    if (!contents) return {};
    Paragraph* first = static_cast<Paragraph*>(contents->First(ObjectType::Pgf));
    Place place = start.object ? FindPlace(*contents, start) : Place{};
    if (start.object && !place.holder) return {};
    // No start, or one in something other than a paragraph, means the begin of the first
    // paragraph. That is null in a document without any, and the search is then skipped.
    if (!place.holder || place.holder->Type() != ObjectType::Pgf) place = {first, 0};
    FindCriteria criteria(*contents, entries);
    if (criteria.IsWrong()) return Fail(HostErrors::InvalidString), HostTextRange{};
    std::optional<Match> match;
    if (first && !criteria.IsEmpty())
        match = Search(*contents, criteria, place, IsEndOfObject(start)).Run();
    if (!match) return Fail(HostErrors::NotFound), HostTextRange{};
    // An element is shown by selecting it. The range returned is empty, so the client learns of
    // the element from the selection.
    if (match->element) {
        SelectElements(*contents, match->element, match->element);
        return {};
    }
    Value range(HostTypedValue{.type = DataType::TextRange, .range = match->range});
    // Text that was found becomes the selection as well as the result.
    WriteProperty(document, document, PropertyCode::TextSelection, std::move(range));
    return match->range;
}

}  // namespace

void ServeFind(HostCallTable& calls) {
    calls.FindText = FindText;
}

}  // namespace framemaker
