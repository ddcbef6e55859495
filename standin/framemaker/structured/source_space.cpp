// Which elements of an XML file are paragraphs, and which white space means something.
//
// A declaration that would tell may be missing, so the file itself tells: an element with text of
// its own is a paragraph, or stands in one when there is text around it. Only a few names are
// known.
#include <algorithm>
#include <set>

#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/xml_source.h"

namespace framemaker {

namespace {

using namespace StructReadEvent;

constexpr std::string_view blanks = " \x08\t\n\r";  // tabs and line ends as the host writes them

bool IsBlank(const std::string& text) {
    return text.find_first_not_of(blanks) == text.npos;
}

bool IsUsualParagraph(std::string_view name) {
    constexpr std::string_view names[] = {"para", "simpara", "p", "title"};
    return std::ranges::count(names, name) != 0;
}

// These keep their lines.
bool KeepsLines(const SourceEvent& element) {
    constexpr std::string_view names[] = {"programlisting", "screen",  "literallayout",
                                          "synopsis",       "address", "pre",
                                          "codeblock",      "lines",   "msgblock"};
    for (const SourceAttribute& attribute : element.attributes)
        if (attribute.name == "xml:space") return attribute.value == "preserve";
    return std::ranges::count(names, element.text) != 0;
}

class Spaces {
  public:
    explicit Spaces(std::vector<SourceEvent>& events) : events_(events) {}

    void Settle() {
        FindMixed([this](const SourceEvent& event, const SourceEvent& around) {
            return (event.type == SrEvtBeginEntity && IsEmpty(event)) || IsInline(event) ||
                   (event.type == SrEvtCData && (!IsBlank(event.text) || IsGap(event, around)));
        });
        FindHolders();
        FindKeptBlanks();
        FindInline();
        FindMixed([this](const SourceEvent& event, const SourceEvent&) { return IsInline(event); });
        for (SourceEvent& event : events_)
            event.isInline = (event.type == SrEvtBeginElement || event.type == SrEvtEndElement) &&
                             inline_.contains(event.text);
        DropBlanks();
    }

  private:
    // Calls `visit` for each event with the element around it, null outside of all.
    template <class Visit>
    void Walk(Visit visit) {
        std::vector<SourceEvent*> open;
        for (SourceEvent& event : events_) {
            if (event.type == SrEvtEndElement) open.pop_back();
            visit(event, open.empty() ? nullptr : open.back());
            if (event.type == SrEvtBeginElement) open.push_back(&event);
        }
    }

    size_t IndexOf(const SourceEvent& event) const { return &event - events_.data(); }
    // Whether it ends at once: an entity that is a mere text does, too. So does an element with
    // nothing but comments and instructions.
    bool IsEmpty(const SourceEvent& event) const {
        size_t next = IndexOf(event) + 1;
        while (event.type == SrEvtBeginElement &&
               (events_[next].type == SrEvtComment || events_[next].type == SrEvtPI))
            ++next;
        return event.partner == next;
    }
    static bool IsFootnote(const SourceEvent& element) {
        return KindOfElement(element.text).definitionType == HostConstant::FOFOOTNOTE;
    }

    bool IsInline(const SourceEvent& event) const {
        return event.type == SrEvtBeginElement && inline_.contains(event.text);
    }
    // Blanks between two words, each in an element of its own, and not between two lines.
    static bool IsGap(const SourceEvent& blanks, const SourceEvent& around) {
        return IsUsualParagraph(around.text) && blanks.text.find('\t') == blanks.text.npos;
    }

    template <class IsText>
    void FindMixed(IsText isText) {
        Walk([&](SourceEvent& event, SourceEvent* around) {
            if (around && isText(event, *around)) around->isMixed = true;
        });
    }

    // Blanks are text in elements that keep their lines, unless those hold paragraphs.
    void FindKeptBlanks() {
        const SourceEvent* end = nullptr;  // of the outermost such element
        Walk([&](SourceEvent& event, SourceEvent* around) {
            if (!end && event.type == SrEvtBeginElement && KeepsLines(event) &&
                !holders_[IndexOf(event)]) {
                end = &events_[event.partner];
                event.isMixed = true;
            }
            if (&event == end) end = nullptr;
            if (end && event.type == SrEvtCData) around->isMixed = true;
        });
    }

    // In the text of another element, with text or with nothing in them; then those that hold such
    // elements only.
    void FindInline() {
        std::vector<SourceEvent*> groups;
        Walk([&](SourceEvent& event, SourceEvent* around) {
            if (event.type != SrEvtBeginElement || !around) return;
            // A usual paragraph may hold all of its text in one such element.
            const bool isItsText =
                IsUsualParagraph(around->text) && event.isMixed && !KeepsLines(event);
            if ((!around->isMixed && !isItsText) || IsUsualParagraph(event.text)) return;
            if (event.isMixed || IsEmpty(event) || IsFootnote(event))
                inline_.insert(event.text);
            else
                groups.push_back(&event);
        });
        FindParagraphs();
        FindHolders();
        std::vector<bool> isSeen(events_.size());  // with an outer group
        for (const SourceEvent* group : groups) {
            if (holders_[IndexOf(*group)]) continue;
            for (size_t i = IndexOf(*group); i < group->partner && !isSeen[i]; ++i) {
                isSeen[i] = true;
                if (events_[i].type != SrEvtBeginElement) continue;
                inline_.insert(events_[i].text);
                if (IsFootnote(events_[i])) i = events_[i].partner;
            }
        }
    }

    // The names of elements with text that stand in no other text.
    void FindParagraphs() {
        for (size_t i = 0; i < events_.size(); ++i) {
            if (!events_[i].isMixed || inline_.contains(events_[i].text)) continue;
            paragraphs_.insert(events_[i].text);
            i = events_[i].partner;
        }
    }

    // The elements that hold a paragraph or are one. Those in footnotes don't count outside.
    void FindHolders() {
        holders_.assign(events_.size(), false);
        Walk([&](const SourceEvent& event, const SourceEvent* around) {
            if (event.type == SrEvtBeginElement)
                holders_[IndexOf(event)] =
                    KindOfElement(event.text).definitionType == HostConstant::FOTBL ||
                    IsUsualParagraph(event.text) || paragraphs_.contains(event.text);
            if (event.type == SrEvtEndElement && around && !IsFootnote(*around) &&
                holders_[event.partner])
                holders_[IndexOf(*around)] = true;
        });
    }

    void DropBlanks() {
        std::vector<bool> keeps;      // the lines, in the elements around
        SourceEvent* last = nullptr;  // text of the same paragraph
        bool isAtBegin = true;        // of a paragraph
        auto endParagraph = [&] {
            if (last && !(keeps.size() && keeps.back()))
                last->text.erase(last->text.find_last_not_of(' ') + 1);
            last = nullptr;
            isAtBegin = true;
        };
        Walk([&](SourceEvent& event, SourceEvent* around) {
            const bool isBegin = event.type == SrEvtBeginElement;
            const bool isEnd = event.type == SrEvtEndElement;
            if ((isBegin || isEnd) && !event.isInline) endParagraph();
            if (isBegin) keeps.push_back((keeps.size() && keeps.back()) || KeepsLines(event));
            if (isEnd) keeps.pop_back();
            // Something stands here, though it has no text; that of a footnote is elsewhere.
            const bool isNote = (isBegin || isEnd) && event.isInline && IsFootnote(event);
            if (isNote && isEnd) endParagraph();
            if (isNote || (isBegin && event.isInline && IsEmpty(event)) ||
                event.type == SrEvtBeginEntity) {
                isAtBegin = isNote && isBegin;
                last = nullptr;
            }
            if (event.type != SrEvtCData) return;
            if (!around || !around->isMixed) event.text.clear();
            if (keeps.empty() || !keeps.back()) event.text = Collapse(event.text, isAtBegin);
            if (event.text.empty()) return;
            isAtBegin = false;
            last = &event;
        });
    }
    static std::string Collapse(const std::string& text, bool isAtBegin) {
        std::string collapsed;
        for (char character : text) {
            const bool isBlank = blanks.find(character) != blanks.npos;
            const bool isNeeded = collapsed.empty() ? !isAtBegin : !collapsed.ends_with(' ');
            if (!isBlank)
                collapsed += character;
            else if (isNeeded)
                collapsed += ' ';
        }
        return collapsed;
    }

    std::vector<SourceEvent>& events_;
    // Names of elements. The first ones may stand in a paragraph without any text beside them.
    std::set<std::string> inline_{"emphasis", "inlinegraphic", "ulink", "xref"};
    std::set<std::string> paragraphs_;
    std::vector<bool> holders_;  // by the number of their begin
};

}  // namespace

void SettleSpace(std::vector<SourceEvent>& events) {
    Spaces(events).Settle();
}

}  // namespace framemaker
