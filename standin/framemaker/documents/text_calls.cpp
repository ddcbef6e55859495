// Text that clients add and delete.
#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

Place InsertText(Contents& contents, Place place, std::string_view text) {
    PropertyBag look = place.holder->runs.PropertiesOfNewText(place.offset);
    bool hasParagraphs = place.holder->Type() == ObjectType::Pgf;
    while (true) {
        size_t end = hasParagraphs ? text.find('\n') : text.npos;
        std::string_view line = text.substr(0, end);
        if (!line.empty()) place = InsertRuns(contents, place, {Run::Of(line, look)});
        if (end == text.npos) return place;
        auto& paragraph = static_cast<Paragraph&>(*place.holder);
        place = {&SplitParagraph(contents, paragraph, place.offset), 0};
        text.remove_prefix(end + 1);
    }
}

HostTextLocation AddText(HostId document, HostTextLocation location, const char* text) {
    Contents* contents = FindContents(document);
    Place place = contents ? FindPlace(*contents, location) : Place{};
    if (!place.holder) return {};
    place = InsideElements(*contents, AfterField(place));
    place = InsertText(*contents, place, text ? text : "");
    MarkModified(document);
    return {place.holder->id, place.offset};
}

int32_t DeleteText(HostId document, const HostTextRange& range) {
    Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    Place begin, end;
    if (int32_t error = FindRange(*contents, range, begin, end)) return error;
    if (begin.holder == end.holder) {
        // The elements that the paragraph is in stay.
        begin = InsideElements(*contents, begin);
        end = InsideElements(*contents, end);
        if (begin.offset == end.offset) return 0;
    }
    std::vector<HostId> doomed;
    CutText(*contents, BeforeField(begin), AfterField(end), doomed);
    DeleteFrom(document, std::move(doomed));
    MarkModified(document);
    return 0;
}

}  // namespace

void ServeText(HostCallTable& calls) {
    calls.AddText = AddText;
    calls.DeleteText = DeleteText;
}

}  // namespace framemaker
