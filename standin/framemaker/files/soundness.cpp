/*
 * Checks that the objects of a document or book link up, and puts saved texts into their
 * paragraphs and text lines. Structure walks the chains from their holders and notes what it
 * reaches; its later checks use these notes and follow links that the walk has proved. Texts takes
 * runs out of the saved map in the order of the text and tracks which spanning objects are begun
 * but not ended. Both stop at the first failure, so a failed PutTextsIn can leave part of the
 * texts in place.
 */
#include "standin/framemaker/files/soundness.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <unordered_set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/layout/tables.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// ---- Links ----

// Children of one kind and their holder. Those at the top of a book have the book itself.
struct Chain {
    // The type that owns the chain. First and last are read from the holder; next, previous and
    // parent from the children.
    HostObjectType holder;
    HostProperty first;
    HostProperty last;  // 0 when the holder doesn't know it
    HostProperty next;
    HostProperty previous;
    // Also names the kind of chain in linked_ and in CanBeIn. Chains with the same parent property
    // are one kind, and an object can be in one of them at most.
    HostProperty parent;
};
// Graphics in a group have a parent property of their own, so the same graphic can be reached once
// through a frame and once through a group. An entry with a new parent property needs its own case
// in CanBeIn, or its children are taken for graphics.
constexpr Chain chains[] = {
    {ObjectType::Tbl, FirstRowInTbl, LastRowInTbl, NextRowInTbl, PrevRowInTbl, RowTbl},
    {ObjectType::Row, FirstCellInRow, 0, NextCellInRow, PrevCellInRow, CellRow},
    {ObjectType::Tbl, FirstColumnInTbl, LastColumnInTbl, NextColumnInTbl, PrevColumnInTbl,
     ColumnTbl},
    {ObjectType::UFrame, FirstGraphicInFrame, LastGraphicInFrame, NextGraphicInFrame,
     PrevGraphicInFrame, FrameParent},
    {ObjectType::AFrame, FirstGraphicInFrame, LastGraphicInFrame, NextGraphicInFrame,
     PrevGraphicInFrame, FrameParent},
    {ObjectType::Group, FirstGraphicInGroup, LastGraphicInGroup, NextGraphicInGroup,
     PrevGraphicInGroup, GroupParent},
    {ObjectType::TextFrame, FirstSubCol, LastSubCol, NextSubCol, PrevSubCol, ParentTextFrame},
    {ObjectType::Flow, FirstTextFrameInFlow, LastTextFrameInFlow, NextTextFrameInFlow,
     PrevTextFrameInFlow, Flow},
    {ObjectType::Book, FirstComponentInBook, 0, NextComponentInBook, PrevComponentInBook,
     BookComponentParent},
    {ObjectType::BookComponent, FirstComponentInBookComponent, 0, NextComponentInBook,
     PrevComponentInBook, BookComponentParent},
    {ObjectType::Book, HighestLevelElement, 0, NextSiblingElement, PrevSiblingElement,
     ParentElement},
    {ObjectType::Element, FirstChildElement, LastChildElement, NextSiblingElement,
     PrevSiblingElement, ParentElement},
};

// The objects that may be linked in such a chain.
bool CanBeIn(const Chain& chain, HostObjectType type) {
    switch (chain.parent) {
        case RowTbl:
            return type == ObjectType::Row;
        case CellRow:
            return type == ObjectType::Cell;
        case ColumnTbl:
            return type == ObjectType::Column;
        case ParentTextFrame:
            return type == ObjectType::SubCol;
        case Flow:
            return type == ObjectType::TextFrame;
        case BookComponentParent:
            return type == ObjectType::BookComponent;
        case ParentElement:
            return type == ObjectType::Element;
        default:
            // Both frames and groups end up here. The range relies on the numeric order of the
            // graphic types, and MathML lies outside it.
            return (type >= ObjectType::UFrame && type <= ObjectType::Math) ||
                   type == ObjectType::MathML;
    }
}

// Good for one run: linked_ keeps its entries, so a second IsSound would take links it has already
// seen for doubled ones.
class Structure {
  public:
    explicit Structure(const Contents& contents) : contents_(contents) {}

    bool IsSound() {
        // Has to come first. It fills linked_, which HasParent and AreTreesFinite read, and it
        // shows that the ids on a chain exist, which Count takes for granted.
        for (const Chain& chain : chains)
            if (!AreChained(chain)) return false;
        return All(ObjectType::Tbl, &Structure::IsTable) && ArePagesSound() &&
               All(ObjectType::Flow, &Structure::IsFlow) &&
               All(ObjectType::Cell, &Structure::IsCell) &&
               All(ObjectType::Fn, &Structure::HoldsText) &&
               All(ObjectType::Row, &Structure::HasParent<RowTbl>) &&
               All(ObjectType::Column, &Structure::HasParent<ColumnTbl>) &&
               All(ObjectType::SubCol, &Structure::HasParent<ParentTextFrame>) &&
               All(ObjectType::Pgf, &Structure::IsInText) && AreTreesFinite();
    }

  private:
    template <class Check>
    bool All(HostObjectType type, Check check) {
        // True when there is no object of the type.
        for (Object* object = contents_.First(type); object; object = contents_.Next(object->id))
            if (!(this->*check)(*object)) return false;
        return true;
    }

    bool AreChained(const Chain& chain) {
        const Object& file = contents_.file;
        // The book is the file itself and not in the lists of objects. Its top children name 0 as
        // their parent, not the book's id. For a document these chains are skipped.
        if (chain.holder == ObjectType::Book)
            return file.Type() != ObjectType::Book || IsChained(chain, file, 0);
        for (Object* holder = contents_.First(chain.holder); holder;
             holder = contents_.Next(holder->id))
            if (!IsChained(chain, *holder, holder->id)) return false;
        return true;
    }

    // Each object leads back to the one before it, so no chain meets itself or another one.
    bool IsChained(const Chain& chain, const Object& holder, HostId parent) {
        // The elements of a text are chained anew, as they stand in it.
        if (chain.parent == ParentElement && contents_.file.Type() != ObjectType::Book) return true;
        // The first child must therefore have no previous one.
        HostId previous = 0;
        for (HostId id = holder.Id(chain.first); id;) {
            const Object* child = contents_.Find(id);
            // Take A, then B, with B leading on to A again: A's previous is 0 and not B, so the
            // walk stops here instead of going round. The insertion fails for an object that
            // another chain of this kind already holds.
            if (!child || !CanBeIn(chain, child->Type()) || child->Id(chain.previous) != previous ||
                child->Id(chain.parent) != parent || !linked_.emplace(id, chain.parent).second)
                return false;
            previous = id;
            id = child->Id(chain.next);
        }
        // For an empty chain this demands that the last one is 0 as well.
        return !chain.last || holder.Id(chain.last) == previous;
    }

    template <HostProperty parent>
    bool HasParent(const Object& object) {
        // Being in linked_ is enough, as the parent's id was compared when the object was reached.
        // An object that names a parent but is missing from its chain fails.
        return linked_.contains({object.id, parent});
    }

    bool HoldsText(const Object& object) {
        return static_cast<const TextObject&>(object).first != nullptr;
    }
    bool IsInText(const Object& object) {
        return static_cast<const Paragraph&>(object).container != nullptr;
    }

    // A flow needs a paragraph and also a text frame to show it in.
    bool IsFlow(const Object& flow) { return HoldsText(flow) && flow.Id(FirstTextFrameInFlow); }
    bool IsCell(const Object& cell) { return HasParent<CellRow>(cell) && HoldsText(cell); }

    // Walks a chain that AreChained has passed, so the ids aren't tested. Given a number property,
    // it also wants the objects numbered from 0 without gaps, and answers -1 otherwise.
    int32_t Count(HostId first, HostProperty next, HostProperty number = 0) const {
        int32_t count = 0;
        for (HostId id = first; id; ++count) {
            const Object& object = *contents_.Find(id);
            if (number && object.Int(number) != count) return -1;
            id = object.Id(next);
        }
        return count;
    }
    bool IsTable(const Object& table) {
        const int32_t columns = table.Int(TblNumCols);
        // With 3 columns, ColumnNum must run 0, 1, 2, there must be 3 widths, and each row needs 3
        // cells numbered 0 to 2. At least one row is required. A column count of -1 can't pass by
        // matching Count's -1, since the number of widths is never negative.
        if (Count(table.Id(FirstRowInTbl), NextRowInTbl) < 1 ||
            Count(table.Id(FirstRowInTbl), NextRowInTbl) != table.Int(TblNumRows) ||
            Count(table.Id(FirstColumnInTbl), NextColumnInTbl, ColumnNum) != columns ||
            static_cast<int32_t>(WidthsOf(table).size()) != columns)
            return false;
        for (HostId row = table.Id(FirstRowInTbl); row; row = contents_.Find(row)->Id(NextRowInTbl))
            if (Count(contents_.Find(row)->Id(FirstCellInRow), NextCellInRow, CellColNum) !=
                columns)
                return false;
        return true;
    }

    bool ArePagesSound() {
        // Relies on the page types following one another from BodyPage on.
        for (HostObjectType type = ObjectType::BodyPage; IsPage(type); ++type)
            if (!All(type, &Structure::HasFrame)) return false;
        return All(ObjectType::UFrame, &Structure::IsFrame);
    }
    bool HasFrame(const Object& page) {
        const Object* frame = contents_.Find(page.Id(PageFrame));
        // Page and frame must name each other. This proves it from the page's side, IsFrame from
        // the frame's.
        return frame && frame->Type() == ObjectType::UFrame && frame->Id(PageFramePage) == page.id;
    }
    bool IsFrame(const Object& frame) {
        const Object* page = contents_.Find(frame.Id(PageFramePage));
        // A frame that names no page is an ordinary one and passes. Two frames that claim the same
        // page don't, since the page names one of them.
        return !frame.Id(PageFramePage) || (page && page->Id(PageFrame) == frame.id);
    }

    // Nothing is within itself. The members of a group are in the frame around it, too.
    bool AreTreesFinite() {
        // Sound chains don't rule this out: two groups that are each the other's only member pass
        // IsChained. The frame parent of a group's member is in no chain check, so its way up is
        // followed here.
        return std::ranges::all_of(linked_, [this](auto link) {
            return IsFinite(link.first, link.second) &&
                   (link.second != GroupParent || IsFinite(link.first, FrameParent));
        });
    }
    bool IsFinite(HostId id, HostProperty parent) {
        std::vector<HostId> path;
        // Stops early at an object whose way up is known to end, so shared ancestors are walked
        // once.
        for (HostId up = id; up && !finite_.contains({up, parent});
             up = contents_.Find(up)->Id(parent)) {
            // More steps than there are links means a circle. Two groups within each other make 2
            // links and are caught when the path holds 3 ids. A parent that doesn't exist fails as
            // well.
            if (path.size() > linked_.size() || !contents_.Find(up)) return false;
            path.push_back(up);
        }
        // Reached when the way has ended, so the whole path can be noted as finite.
        for (HostId seen : path) finite_.emplace(seen, parent);
        return true;
    }

    const Contents& contents_;
    std::set<std::pair<HostId, HostProperty>> linked_;  // to a parent of that kind
    std::set<std::pair<HostId, HostProperty>> finite_;
};

// ---- Texts ----

class Texts {
  public:
    Texts(Contents& contents, SavedTexts& texts) : contents_(contents), texts_(texts) {}

    bool PutIn() {
        // Tables are walked as texts, too. Text lines follow apart from these, as they have no
        // paragraphs.
        for (HostObjectType type :
             {ObjectType::Flow, ObjectType::Cell, ObjectType::Fn, ObjectType::Tbl})
            for (Object* object = contents_.First(type); object;
                 object = contents_.Next(object->id))
                if (!PutInto(static_cast<TextObject&>(*object))) return false;
        for (Object* line = contents_.First(ObjectType::TextLine); line;
             line = contents_.Next(line->id))
            if (!PutInto(static_cast<TextHolder&>(*line)) || !open_.empty()) return false;
        // Anything left in the map belongs to an id that is no paragraph or text line in these
        // texts, and makes the file unsound.
        return texts_.empty() && AreElementsInText();
    }

  private:
    // The elements of rows have no text of their own, and stand in no tree.
    static bool IsTablePart(const Object& element) {
        const HostObjectType type = HostTypeOf(element.Id(PropertyCode::Object));
        return (type == ObjectType::Row || type == ObjectType::Tbl) && !element.Id(ParentElement) &&
               !element.Id(FirstChildElement) && !element.Id(NextSiblingElement) &&
               !element.Id(PrevSiblingElement);
    }
    bool AreElementsInText() const {
        if (contents_.file.Type() == ObjectType::Book) return true;
        // Runs after the texts are in: an element that still has no beginning in them must belong
        // to a row or table.
        for (Object* element = contents_.First(ObjectType::Element); element;
             element = contents_.Next(element->id))
            if (!static_cast<Anchored*>(element)->begin && !IsTablePart(*element)) return false;
        return true;
    }
    bool PutInto(TextObject& container) {
        // The saved value is dropped, since the elements of a text are chained from its runs.
        container.Set(HighestLevelElement, Value::Id(0));
        for (Paragraph* paragraph = container.first; paragraph; paragraph = paragraph->next)
            if (!PutInto(*paragraph)) return false;
        // An element may span several paragraphs of one text, but nothing may stay open beyond the
        // text's end.
        return open_.empty();
    }
    bool PutInto(TextHolder& holder) {
        auto text = texts_.find(holder.id);
        // A holder without saved runs is simply empty.
        if (text == texts_.end()) return true;
        std::vector<Run> runs = std::move(text->second);
        // Taken out of the map, so that what remains at the end shows texts without a holder.
        texts_.erase(text);
        // Tests the whole holder before anything is inserted, so it gets either its full text or
        // none.
        for (const Run& run : runs)
            if (run.item && !Follows(run, holder)) return false;
        InsertRuns(contents_, {&holder, 0}, std::move(runs));
        return true;
    }

    // Elements stand in each other; what else spans text may overlap with them.
    bool Follows(const Run& run, const TextHolder& holder) {
        const Object* object = contents_.Find(run.object);
        const AnchorItems* items = object ? AnchorItemsOf(object->Type()) : nullptr;
        const bool isPlain = holder.Type() == ObjectType::TextLine;
        // Fails for objects that don't exist or can't be anchored. A text line takes variables and
        // nothing else.
        if (!items || (isPlain && object->Type() != ObjectType::Var)) return false;
        if (run.item == items->begin) {
            // The set spans all texts, so an object that is anchored in two cells is caught like
            // one that is doubled in a paragraph.
            if (!seen_.insert(run.object).second) return false;
            // Where begin and end are the same item, the object is one point in the text and has
            // nothing to close.
            if (items->begin != items->end) open_.push_back(run.object);
            return true;
        }
        const auto found = std::ranges::find(open_.rbegin(), open_.rend(), run.object);
        // An end needs a beginning that is still open in the same text.
        if (run.item != items->end || found == open_.rend()) return false;
        // The base of a reverse iterator lies one past its object, hence the step back.
        const auto begun = std::prev(found.base());
        const bool isElement = object->Type() == ObjectType::Element;
        // With element A, a spanning object M and element B begun in that order, M may end now,
        // but A may not before B has.
        const bool isLastElement = std::none_of(begun + 1, open_.end(), [](HostId other) {
            return HostTypeOf(other) == ObjectType::Element;
        });
        open_.erase(begun);
        return !isElement || isLastElement;
    }

    Contents& contents_;
    SavedTexts& texts_;
    std::unordered_set<HostId> seen_;
    std::vector<HostId> open_;  // begun in this text and not ended
};

}  // namespace

bool IsStructureSound(const Contents& contents) {
    return Structure(contents).IsSound();
}

// Empties the map as it goes, so the caller can't use the texts again after either result.
bool PutTextsIn(Contents& contents, SavedTexts& texts) {
    return Texts(contents, texts).PutIn();
}

}  // namespace framemaker
