#include "standin/framemaker/files/plain_text.h"

#include "host/symbols/numbers.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/text.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr std::string_view utf8Mark = "\xEF\xBB\xBF";

// In files, texts of one byte a character are in the Windows code page.
uint32_t FileEncoding() {
    uint32_t encoding = TextEncoding();
    return encoding == HostEncoding::FrameRoman ? HostEncoding::Ansi : encoding;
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
        std::vector<HostId> tables;
        for (const Run& run : paragraph.runs.All()) {
            if (IsHidden(contents_, run.properties)) continue;
            text += run.text;
            if (run.item == TextItemType::TblAnchor) tables.push_back(run.object);
        }
        for (HostId table : tables) AddTable(*contents_.Find(table), lineEnd);
    }

    std::string text;

  private:
    void AddTable(const Object& table, std::string_view lineEnd) {
        for (Object* row = Follow(table, FirstRowInTbl); row; row = Follow(*row, NextRowInTbl)) {
            text += lineEnd;
            for (Object* cell = Follow(*row, FirstCellInRow); cell;
                 cell = Follow(*cell, NextCellInRow)) {
                if (cell->id != row->Id(FirstCellInRow)) text += tab;
                Add(*FindTextObject(contents_, cell->id), " ");
            }
        }
    }

    Object* Follow(const Object& object, HostProperty link) const {
        return contents_.Find(object.Id(link));
    }

    const Contents& contents_;
};

}  // namespace

std::string PlainTextOf(const Contents& contents) {
    PlainText plain(contents);
    for (Object* flow = contents.First(ObjectType::Flow); flow; flow = contents.Next(flow->id)) {
        plain.Add(*FindTextObject(contents, flow->id), "\r\n");
        plain.text += "\r\n";
    }
    std::string text;
    for (char character : plain.text) {
        if (character == lineBreak)
            text += "\r\n";
        else
            text += character == tab ? '\t' : character;
    }
    return HostConvertText(text, TextEncoding(), FileEncoding());
}

std::string PlainTextOf(const Contents& contents, const Paragraph& paragraph) {
    PlainText plain(contents);
    plain.Add(paragraph, " ");
    return plain.text;
}

std::string TextFromFile(std::string_view bytes) {
    bool isUtf8 = bytes.starts_with(utf8Mark);
    if (isUtf8) bytes.remove_prefix(utf8Mark.size());
    std::string converted =
        HostConvertText(bytes, isUtf8 ? HostEncoding::Utf8 : FileEncoding(), TextEncoding());
    std::string text;
    for (size_t at = 0; at < converted.size(); ++at) {
        bool endsLine = converted[at] == '\r';
        text += endsLine ? '\n' : converted[at] == '\t' ? tab : converted[at];
        if (endsLine && converted[at + 1] == '\n') ++at;
    }
    if (text.ends_with('\n')) text.pop_back();
    return text;
}

bool IsText(std::string_view bytes) {
    return bytes.find('\0') == std::string_view::npos;
}

}  // namespace framemaker
