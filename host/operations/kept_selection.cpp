#include "host/operations/kept_selection.h"

#include <span>

#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"

namespace {

using namespace PropertyCode;

bool IsBook(HostId document) {
    return HostTypeOf(document) == ObjectType::Book;
}

// ---- Paragraphs ----

std::span<const HostTextItem> Items(const HostTextItemList& list) {
    return {list.items, list.count};
}

// Its end closes the list.
HostTextItemList MarksOf(HostId document, HostId paragraph) {
    using namespace TextItemType;
    return HostGetTextItems(document, paragraph, ElementBegin | ElementEnd | PgfEnd, 0);
}

int32_t CharactersBefore(const HostTextItemList& marks, int32_t offset) {
    int32_t characters = offset;
    for (const HostTextItem& mark : Items(marks)) characters -= mark.offset < offset;
    return characters;
}
int32_t CharactersIn(const HostTextItemList& marks) {
    return marks.count ? CharactersBefore(marks, marks.items[marks.count - 1].offset) : 0;
}

const HostTextItem* FindMark(const HostTextItemList& marks, const HostTextItem& wanted) {
    for (const HostTextItem& mark : Items(marks))
        if (mark.type == wanted.type && mark.object == wanted.object) return &mark;
    return nullptr;
}

}  // namespace

KeptSelection::KeptSelection(HostId documentOrBook) : document_(documentOrBook) {
    const HostId table = IsBook(document_) ? 0 : HostGetId(document_, document_, SelectedTbl);
    if (table) {
        KeepCells(table);
    } else {
        if (!IsBook(document_)) KeepText();
        KeepElements();
    }
}

KeptSelection::~KeptSelection() {
    if (cells_.table)
        SelectCells();
    else if (!SelectElements())
        SelectText();
}

// ---- Cells ----

void KeptSelection::KeepCells(HostId table) {
    const auto numberOf = [&](HostProperty selectedRow) {
        const HostId wanted = HostGetId(document_, table, selectedRow);
        int32_t number = 0;
        for (HostId row = HostGetId(document_, table, FirstRowInTbl); row && row != wanted;
             row = HostGetId(document_, row, NextRowInTbl))
            ++number;
        return number;
    };
    cells_ = {table, numberOf(TopRowSelection), numberOf(BottomRowSelection),
              HostGetInt(document_, table, LeftColNum), HostGetInt(document_, table, RightColNum)};
}

void KeptSelection::SelectCells() const {
    HostSelectCells(document_, cells_.table, cells_.top, cells_.bottom, cells_.left, cells_.right);
}

// ---- Elements ----

void KeptSelection::KeepElements() {
    const auto [begin, end] = HostGetElementRange(document_, document_, ElementSelection);
    if (!begin.child || begin.child == end.child || begin.offset || end.offset) return;
    const HostId last = end.child      ? HostGetId(document_, end.child, PrevSiblingElement)
                        : begin.parent ? HostGetId(document_, begin.parent, LastChildElement)
                                       : begin.child;
    // Text beside them may be selected, too.
    if (!IsBook(document_)) {
        const HostTextLocation from = HostGetTextRange(document_, begin.child, TextRange).begin;
        const HostTextLocation to = HostGetTextRange(document_, last, TextRange).end;
        if (begin_.place != from || end_.place != to) return;
    }
    elements_ = {begin.child, last};
}

bool KeptSelection::SelectElements() const {
    if (!elements_.first) return false;
    HostSetError(0);
    const HostId parent = HostGetId(document_, elements_.first, ParentElement);
    const bool areSiblings = parent == HostGetId(document_, elements_.last, ParentElement);
    const HostId next = HostGetId(document_, elements_.last, NextSiblingElement);
    if (HostError() || !areSiblings) return false;
    HostSetElementRange(document_, document_, ElementSelection,
                        {{parent, elements_.first, 0}, {parent, next, 0}});
    return !HostError();
}

// ---- Text ----

void KeptSelection::KeepText() {
    HostSetError(0);
    const HostTextRange text = HostGetTextRange(document_, document_, TextSelection);
    if (HostError() || !text.begin.object) return;
    begin_.place = text.begin;
    end_.place = text.end;
    for (Edge* edge : {&begin_, &end_}) edge->marks.record = MarksOf(document_, edge->place.object);
}

// Marks can stand side by side between two characters. Those that were selected still are, and no
// others. A cursor stands behind what was before it.
HostTextLocation KeptSelection::FindAgain(const Edge& edge, bool isBeforeText) const {
    HostId paragraph = edge.place.object;
    if (!paragraph) return {};
    OwnedRecord<HostTextItemList> marks(MarksOf(document_, paragraph));
    int32_t characters = CharactersBefore(edge.marks.record, edge.place.offset);
    const int32_t length = CharactersIn(marks.record);
    if (length < CharactersIn(edge.marks.record) && characters + isBeforeText > length) {
        paragraph = HostGetId(document_, paragraph, NextPgfInFlow);
        FreeRecord(marks.record);
        marks.record = MarksOf(document_, paragraph);
        characters -= length;
    }

    int32_t offset = characters;
    int32_t passed = 0;
    for (const HostTextItem& mark : Items(marks.record)) {
        const int32_t charactersBefore = mark.offset - passed++;
        if (charactersBefore > characters || mark.type == TextItemType::PgfEnd) break;
        if (charactersBefore == characters) {
            const HostTextItem* old = FindMark(edge.marks.record, mark);
            if (old && old->offset >= edge.place.offset) break;
            if (!old && !isBeforeText) continue;
        }
        offset = characters + passed;
    }
    return {paragraph, offset};
}

void KeptSelection::SelectText() const {
    if (IsBook(document_))
        return void(HostSetElementRange(document_, document_, ElementSelection, {}));
    const bool isCursor = begin_.place == end_.place;
    HostSetError(0);
    HostTextRange text{FindAgain(begin_, !isCursor), FindAgain(end_, false)};
    if (!HostError()) HostSetTextRange(document_, document_, TextSelection, text);
    if (!HostError()) return;
    text = HostGetTextRange(document_, document_, TextSelection);
    HostSetTextRange(document_, document_, TextSelection, {text.begin, text.begin});
}
