/*
 * Turns documents into text, and the bytes of text files into lines for the host. PlainText
 * gathers the visible runs in the host's own characters, LinesOf makes UTF-8 of them, and
 * WriteLines adds the line ends, mark and encoding of a TextForm. KeepTextForm records that form
 * once a document has been made from a file; TextFileOf and IsMereText later use it to judge what
 * writing the document back as text would lose.
 */
#include "standin/framemaker/files/plain_text.h"

#include <algorithm>
#include <utility>

#include "base/utf8.h"
#include "base/utilities.h"
#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr std::string_view utf8Mark = "\xEF\xBB\xBF";

// In files, texts of one byte a character are in the Windows code page.
uint32_t FileEncoding() {
    uint32_t encoding = TextEncoding();
    return encoding == HostEncoding::FrameRoman ? HostEncoding::Ansi : encoding;
}

// Files say rarely what they are. What can be read as UTF-8 is nothing else.
uint32_t EncodingOf(std::string_view bytes) {
    // Bytes below 128 don't tell these encodings apart, so such a file goes by the encoding in
    // use. Bytes that aren't UTF-8 count as Ansi even when the encoding in use is UTF-8.
    const bool isAscii = std::ranges::all_of(bytes, [](char one) { return one >= 0; });
    if (isAscii) return FileEncoding();
    if (IsUtf8(bytes)) return HostEncoding::Utf8;
    return TextEncoding() == HostEncoding::Utf8 ? HostEncoding::Ansi : FileEncoding();
}

// The host's own characters for a tab and for a line that ends within its paragraph.
constexpr char tab = '\x08';
constexpr char lineBreak = '\x09';

class PlainText {
  public:
    explicit PlainText(const Contents& contents) : contents_(contents) {}

    void Add(const TextObject& container, std::string_view lineEnd) {
        for (const Paragraph* one = container.first; one; one = one->next) {
            if (one->previous) text += lineEnd;
            Add(*one, lineEnd);
        }
    }
    void Add(const Paragraph& paragraph, std::string_view lineEnd) {
        // Tables and footnotes wait until the paragraph's own runs are through, so that its line
        // isn't torn apart; they then follow in the order of their anchors. Anchors in hidden or
        // deleted runs are passed over with all that hangs on them.
        std::vector<const Object*> below;
        for (const Run& run : paragraph.runs.All()) {
            if (IsHidden(contents_, run.properties)) continue;
            if (IsDeletedText(contents_, run.properties)) continue;
            text += run.text;
            if (run.item == TextItemType::TblAnchor || run.item == TextItemType::FnAnchor)
                below.push_back(contents_.Find(run.object));
        }
        for (const Object* object : below)
            AddBelow(static_cast<const TextObject&>(*object), lineEnd);
    }

    std::string text;

  private:
    // A footnote, or the title of a table and its rows.
    void AddBelow(const TextObject& object, std::string_view lineEnd) {
        const bool isTitleBelow = object.Int(TblTitlePosition) == HostConstant::TBLTITLEBELOW;
        if (isTitleBelow) AddRows(object, lineEnd);
        // A single paragraph without runs is an empty title and gets no line.
        if (object.first && (object.first->next || object.first->runs.Length())) {
            text += lineEnd;
            Add(object, lineEnd);
        }
        if (!isTitleBelow) AddRows(object, lineEnd);
    }
    void AddRows(const Object& table, std::string_view lineEnd) {
        for (HostId row = table.Id(FirstRowInTbl); row;
             row = contents_.Find(row)->Id(NextRowInTbl)) {
            const std::vector<Cell*> cells = ShownCells(contents_, *contents_.Find(row));
            for (const Cell* cell : cells) {
                // The first shown cell opens the row's line, the others follow a tab. Paragraphs
                // within a cell are joined by a space, or one cell would spread the row over
                // several lines.
                text += cell == cells.front() ? lineEnd : std::string_view(&tab, 1);
                Add(*cell, " ");
            }
        }
    }

    const Contents& contents_;
};

// In UTF-8, with "\n" between the lines.
std::string LinesOf(const Contents& contents) {
    PlainText plain(contents);
    for (Object* flow = contents.First(ObjectType::Flow); flow; flow = contents.Next(flow->id)) {
        // A break goes between flows, not before the first. It is the host's character, as
        // TextToUtf8 converts the whole text at once.
        if (contents.Previous(flow->id)) plain.text += lineBreak;
        plain.Add(*FindTextObject(contents, flow->id), {&lineBreak, 1});
    }
    return TextToUtf8(plain.text);
}

std::string WriteLines(std::string_view lines, const TextForm& form) {
    std::string text(lines);
    ReplaceAllOccurrences(text, "\n", form.lineEnd);
    if (form.endsLine) text += form.lineEnd;
    // The mark is added after the conversion and so keeps its three bytes whatever the encoding
    // is.
    return (form.hasMark ? std::string(utf8Mark) : "") +
           HostConvertText(text, HostEncoding::Utf8, form.encoding);
}

}  // namespace

std::string PlainTextOf(const Contents& contents) {
    return WriteLines(LinesOf(contents), {.encoding = FileEncoding(), .look = {}});
}

std::optional<std::string> TextFileOf(const Contents& contents) {
    if (!contents.textForm) return PlainTextOf(contents);
    const TextForm& form = *contents.textForm;
    const std::string lines = LinesOf(contents);
    const std::string bytes = HostConvertText(lines, HostEncoding::Utf8, form.encoding);
    // The text goes to the file's encoding and back; a character that the encoding lacks doesn't
    // return the same, and then there is no result. A form that couldn't reproduce the file it was
    // taken from is refused too.
    const bool isWhole =
        form.isWhole && HostConvertText(bytes, form.encoding, HostEncoding::Utf8) == lines;
    return isWhole ? std::optional(WriteLines(lines, form)) : std::nullopt;
}

bool IsMereText(const Contents& contents) {
    const Object* page = contents.First(ObjectType::BodyPage);
    const Object* frame = page ? contents.Find(page->Id(PageFrame)) : nullptr;
    // First and last are the same when the page frame holds one graphic or none.
    const bool isOnePage = frame && !contents.Next(page->id) &&
                           frame->Id(FirstGraphicInFrame) == frame->Id(LastGraphicInFrame);
    if (!isOnePage || !contents.textForm) return false;
    const HostId flow = contents.file.Id(MainFlowInDoc);
    for (const Object* one = contents.First(ObjectType::Pgf); one; one = contents.Next(one->id)) {
        const auto& paragraph = static_cast<const Paragraph&>(*one);
        // The paragraph must lie in the main flow and still have the look noted when the file was
        // read, and its runs may have neither items nor properties of their own.
        const bool isPlain = paragraph.container && paragraph.container->id == flow &&
                             paragraph.properties == contents.textForm->look &&
                             std::ranges::all_of(paragraph.runs.All(), [](const Run& run) {
                                 return !run.item && run.properties.Entries().empty();
                             });
        if (!isPlain) return false;
    }
    return true;
}

void KeepTextForm(Contents& contents, std::string_view bytes) {
    TextForm form{.encoding = EncodingOf(bytes), .look = {}};
    form.hasMark = bytes.starts_with(utf8Mark);
    form.endsLine = bytes.ends_with('\n') || bytes.ends_with('\r');
    // The first line end stands for all of them. A file without any leaves the form's default.
    if (const size_t end = bytes.find_first_of("\r\n"); end != bytes.npos)
        form.lineEnd = bytes.substr(end, bytes.substr(end).starts_with("\r\n") ? 2 : 1);
    // The document must have its text by now, with at least one paragraph: the properties of the
    // first become the look that IsMereText compares with.
    form.look = contents.First(ObjectType::Pgf)->properties;
    // But for the ends of lines, which may differ among themselves.
    auto characters = [](std::string text) {
        std::erase_if(text, [](char one) { return one == '\r' || one == '\n'; });
        return text;
    };
    // A trial: the document is written in the form just found and compared with the bytes.
    // "a\r\nb\n" would come out as "a\r\nb\r\n", and without line ends both are "ab".
    form.isWhole =
        characters(WriteLines(LinesOf(contents), form)) == characters(std::string(bytes));
    contents.textForm = std::move(form);
}

std::string PlainTextOf(const Contents& contents, const Paragraph& paragraph) {
    PlainText plain(contents);
    plain.Add(paragraph, " ");
    return plain.text;
}

std::string TextFromFile(std::string_view bytes) {
    const uint32_t encoding = EncodingOf(bytes);
    if (bytes.starts_with(utf8Mark)) bytes.remove_prefix(utf8Mark.size());
    const std::string converted = HostConvertText(bytes, encoding, TextEncoding());
    std::string text;
    for (size_t at = 0; at < converted.size(); ++at) {
        // Both "\r\n" and a lone "\r" become one "\n". At the last character converted[at + 1] is
        // the string's closing zero, so the look ahead needs no test of the length.
        bool endsLine = converted[at] == '\r';
        text += endsLine ? '\n' : converted[at] == '\t' ? tab : converted[at];
        if (endsLine && converted[at + 1] == '\n') ++at;
    }
    // Just one line end goes: "a\n\n" becomes "a\n" and keeps its empty last line.
    if (text.ends_with('\n')) text.pop_back();
    return text;
}

bool IsText(std::string_view bytes) {
    return bytes.find('\0') == std::string_view::npos;
}

}  // namespace framemaker
