// Texts at the border to FrameMaker.
//
// FrameMaker keeps single-byte text in its own character set, FrameRoman, and so do scripts unless
// a run asks for the Windows code page. The texts of such a run are converted on their way to the
// host and back.
#pragma once

#include "base/text.h"
#include "hostkit/record_copies.h"

// Shows a text, or every text that a record owns, to `visit`. The names of properties are no texts.
template <class Visit>
void VisitTexts(char*& text, Visit visit) {
    visit(text);
}
template <class Record, class Visit>
void VisitTexts(Record& record, Visit visit);
template <class Visit>
void VisitTexts(HostPropVal& property, Visit visit) {
    VisitTexts(property.value, visit);
}
template <class Item, class Visit>
void VisitTexts(HostList<Item>& list, Visit visit) {
    for (uint32_t i = 0; i < list.count; ++i) VisitTexts(list.items[i], visit);
}
template <class Record, class Visit>
void VisitTexts(Record& record, Visit visit) {
    OwnedParts(record, [&](auto& part) { VisitTexts(part, visit); });
}

// Whatever the run wants: a text, a list or a record, in place.
template <class Record>
void ConvertToHostInPlace(Record& record) {
    VisitTexts(record, ConvertToHostCharset);
}
template <class Record>
void ConvertFromHostInPlace(Record& record) {
    VisitTexts(record, ConvertFromHostCharset);
}

// A text or a record of the script as the host wants it: the given one, or a converted copy that
// lives as long as this.
template <class Record>
class ToHost {
  public:
    explicit ToHost(const Record& given, bool convert = ConvertsTexts())
        : record_(given), owned_(convert) {
        if (!convert) return;
        complete_ = MakeOwnCopy(record_);
        ConvertToHostInPlace(record_);
    }
    ToHost(const ToHost&) = delete;
    ToHost& operator=(const ToHost&) = delete;
    ~ToHost() {
        if (owned_) FreeRecord(record_);
    }
    const Record& Get() const { return record_; }
    bool IsComplete() const { return complete_; }  // false when memory was short

  private:
    Record record_;
    bool owned_;
    bool complete_ = true;
};
