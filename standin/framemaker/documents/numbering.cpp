/*
 * Works out the automatic numbers of a document's paragraphs in one walk over its flows and leaves
 * each number in its paragraph. A count of changes, shared by all documents, is compared with the
 * one noted in the contents at the last walk, so that a read walks again only after a change. The
 * setters entered at the end store a property and raise that count. LastNumbers makes a walk of
 * its own for the counters that remain behind it.
 */
#include "standin/framemaker/documents/numbering.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <sstream>

#include "standin/framemaker/documents/number_text.h"
#include "standin/framemaker/documents/rules.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// One count serves all documents, so a change in one makes the others number anew, too, when they
// are next asked.
uint64_t changes = 1;

// A single walk: the counters start from `firstNumbers` and run on from flow to flow, so a second
// Go() would count on from the first.
class Numbering {
  public:
    explicit Numbering(const Contents& contents) : contents_(contents) {
        // "H 1 2 0 ;" for each series
        std::istringstream text(contents.firstNumbers);
        // "H 1 2 0 ;" gives series H the counters 1, 2 and 0. A "-" stands for the series without
        // a letter, kept under '\0'. Counters are read up to the next blank, so the ";" needs one
        // before it.
        for (char series; text >> series;)
            for (std::string counter; text >> counter && counter != ";";)
                counters_[series == '-' ? '\0' : series].push_back(std::atoi(counter.c_str()));
    }

    void Go() {
        for (Object* flow = contents_.First(ObjectType::Flow); flow;
             flow = contents_.Next(flow->id))
            Number(static_cast<const TextObject&>(*flow));
    }
    // Writes what the constructor reads: 3 in the nameless series and 1, 2 in H give "- 3 ; H 1 2
    // ; ".
    std::string Last() const {
        std::string text;
        for (auto& [series, counters] : counters_) {
            text += series ? series : '-';
            for (int32_t counter : counters) text += ' ' + std::to_string(counter);
            text += " ; ";
        }
        return text;
    }

  private:
    void Number(const TextObject& text) {
        // A table is counted at its anchor: after the paragraph that holds it and before the next
        // one.
        for (Paragraph* one = text.first; one; one = one->next) {
            const bool isNumbered = one->Int(PgfIsAutoNum);
            // Without automatic numbers a paragraph loses the number it had, and moves no counter.
            one->number = isNumbered ? Next(one->Text(AutoNumString)) : "";
            for (const Run& run : one->runs.All())
                if (run.item == TextItemType::TblAnchor)
                    NumberTable(static_cast<const TextObject&>(*contents_.Find(run.object)));
        }
    }
    void NumberTable(const TextObject& table) {
        Number(table);
        std::vector<const Object*> cells;
        for (HostId row = table.Id(FirstRowInTbl); row; row = contents_.Find(row)->Id(NextRowInTbl))
            for (HostId cell = contents_.Find(row)->Id(FirstCellInRow); cell;
                 cell = cells.back()->Id(NextCellInRow))
                cells.push_back(contents_.Find(cell));
        // The cells were collected row by row. The sort is stable, so within a column they keep
        // the order of their rows.
        if (table.Int(TblNumbering) == HostConstant::TBLNUMBYCOL)
            std::ranges::stable_sort(cells, {},
                                     [](const Object* cell) { return cell->Int(CellColNum); });
        for (const Object* cell : cells) Number(static_cast<const TextObject&>(*cell));
    }

    // "H:<n>.<n+>" with the counters 1, 2 in series H gives "1.3" and leaves 1, 3.
    std::string Next(std::string format) {
        char series = '\0';
        // Only a single character before the colon names a series; "AB:" is text in the nameless
        // one.
        if (format.size() > 1 && format[1] == ':') {
            series = format[0];
            format.erase(0, 2);
        }
        std::vector<int32_t>& counters = counters_[series];
        std::string text;
        size_t used = 0;
        // With the counters 2, 3, 4 the format "<n+>" leaves just 3, while "<n>" only shows the
        // first and keeps them all.
        bool hasChanged = false;
        for (size_t at = 0; at < format.size();) {
            if (format.compare(at, 2, "\\t") == 0) {
                text += '\x08';  // the host's tab
                at += 2;
                continue;
            }
            // A "<" that is never closed is text like any other character.
            const size_t end = format[at] == '<' ? format.find('>', at) : format.npos;
            if (end == format.npos) {
                text += format[at++];
                continue;
            }
            const std::string block = format.substr(at + 1, end - at - 1);
            at = end + 1;
            // Such a block takes no counter, so the blocks behind it keep their places.
            if (block.starts_with('$')) {
                text += FileNumberText(contents_.file, block.substr(1));
                continue;
            }
            // A counter begins at 0, so the first "<n+>" of a series shows 1.
            if (counters.size() <= used) counters.resize(used + 1);
            text += Apply(block, counters[used++], hasChanged);
        }
        // What is counted below a heading begins anew with the next one.
        if (hasChanged) counters.resize(used);
        return text;
    }
    // "n", "n+", "n=5"; with a blank in place of the letter the counter doesn't show.
    static std::string Apply(const std::string& block, int32_t& counter, bool& hasChanged) {
        using namespace HostConstant;
        const char letter = block.empty() ? ' ' : block[0];
        // The minimum keeps substr() within an empty block, "<>", which counts as a blank.
        const std::string change = block.substr(std::min<size_t>(1, block.size()));
        hasChanged = hasChanged || !change.empty();
        if (change == "+") ++counter;
        // Without digits behind the "=" the counter keeps its value.
        if (change.starts_with('='))
            std::from_chars(change.data() + 1, change.data() + change.size(), counter);
        switch (letter) {
            // The counter has been changed by now, so "< =0>" sets it back without showing
            // anything.
            case ' ':
                return {};
            case 'a':
                return NumberText(counter, NUMSTYLEALPHALC);
            case 'A':
                return NumberText(counter, NUMSTYLEALPHAUC);
            case 'r':
                return NumberText(counter, NUMSTYLEROMANLC);
            case 'R':
                return NumberText(counter, NUMSTYLEROMANUC);
            default:
                return std::to_string(counter);
        }
    }

    const Contents& contents_;
    // Within a series the index is the place of the block in the format, "$" blocks left out.
    std::map<char, std::vector<int32_t>> counters_;  // by series
};

Value GetNumber(const Target& target) {
    return Value::String(
        NumberOf(*FindContents(target.document), static_cast<Paragraph&>(*target.object)));
}

// The property is a template argument because a setter is handed only the target and the value.
template <HostProperty property>
int32_t SetAndRenumber(const Target& target, const Value& value) {
    target.object->Set(property, value);
    NumbersHaveChanged();
    return 0;
}

}  // namespace

const std::string& NumberOf(const Contents& contents, const Paragraph& paragraph) {
    static const std::string none;
    if (!paragraph.Int(PgfIsAutoNum)) return none;
    // Notes the present count and compares the earlier one in a single step; if they are equal,
    // the stored number still holds.
    if (std::exchange(contents.numberedAfter, changes) != changes) Numbering(contents).Go();
    return paragraph.number;
}

void NumbersHaveChanged() {
    ++changes;
}

std::string LastNumbers(const Contents& contents) {
    // Walks even if nothing has changed, since the counters themselves are not kept anywhere.
    Numbering numbering(contents);
    numbering.Go();
    return numbering.Last();
}

void AddNumberingRules(PropertyRules& rules) {
    rules.Derive(ObjectType::Pgf, PgfNumber, GetNumber);
    // The number depends on this property and those below, so setting one of them must raise the
    // count, or old numbers would go on being shown.
    rules.Derive(ObjectType::Pgf, AutoNumString, nullptr, SetAndRenumber<AutoNumString>);
    rules.Derive(ObjectType::Pgf, PgfIsAutoNum, nullptr, SetAndRenumber<PgfIsAutoNum>);
    rules.Derive(ObjectType::Tbl, TblNumbering, nullptr, SetAndRenumber<TblNumbering>);
    rules.Derive(ObjectType::Doc, ChapterNumber, nullptr, SetAndRenumber<ChapterNumber>);
    rules.Derive(ObjectType::Doc, ChapterNumStyle, nullptr, SetAndRenumber<ChapterNumStyle>);
    rules.Derive(ObjectType::Doc, ChapterNumText, nullptr, SetAndRenumber<ChapterNumText>);
    rules.Derive(ObjectType::Doc, VolumeNumber, nullptr, SetAndRenumber<VolumeNumber>);
}

}  // namespace framemaker
