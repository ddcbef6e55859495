// What the user has selected, for a statement that must select something else: kept while this
// lives, and selected again at its end.
//
// The structure of the document may change in between. The begins and ends of elements take places
// in a text, so an offset names other characters afterwards, and a split paragraph goes on in a new
// one. Therefore a text is found again by its characters. When it is gone, a cursor is left: the
// next Cut must not take what the user hasn't chosen.
#pragma once

#include "hostkit/calls.h"
#include "hostkit/record_copies.h"

class KeptSelection {
  public:
    explicit KeptSelection(HostId documentOrBook);
    KeptSelection(const KeptSelection&) = delete;
    KeptSelection& operator=(const KeptSelection&) = delete;
    ~KeptSelection();

  private:
    struct Cells {
        HostId table = 0;  // 0 for none
        int32_t top = 0;
        int32_t bottom = 0;
        int32_t left = 0;
        int32_t right = 0;
    };
    // Siblings that are selected as a whole; 0 for none.
    struct Elements {
        HostId first = 0;
        HostId last = 0;
    };
    // An end of the selected text, and the begins and ends of elements in its paragraph.
    struct Edge {
        HostTextLocation place{};
        OwnedRecord<HostTextItemList> marks;
    };

    void KeepCells(HostId table);
    void KeepElements();
    void KeepText();

    void SelectCells() const;
    bool SelectElements() const;
    void SelectText() const;
    HostTextLocation FindAgain(const Edge& edge, bool isBeforeText) const;

    const HostId document_;
    Cells cells_;
    Elements elements_;
    Edge begin_;
    Edge end_;
};
