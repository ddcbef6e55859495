// Comparing documents and books. A composite document is the newer one with what was inserted and
// what was deleted under conditions; a summary lists the changes.
#include <algorithm>

#include "standin/framemaker/books/book_files.h"
#include "standin/framemaker/clipboard/pasting.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/files/differences.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/plain_text.h"
#include "standin/framemaker/files/saved_document.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/element_attributes.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

enum Flag : uint32_t {
    SummaryOnly = 1,
    WithChangeBars = 2,
    WithHyperlinks = 4,
    ShowSummary = 8,
    ShowComposite = 16,
    WithAttributes = 32,
};

struct Choices {
    uint32_t flags;
    std::string insertTag;
    std::string deleteTag;
    std::string replacement;  // that stands for deleted text; empty for the text itself
    int32_t threshold;        // so many words of 100 may differ in a paragraph that has changed
};

struct Change {
    const char* what;
    std::string text;
    std::string link;
};

struct Word {
    std::string text;
    int32_t begin;  // characters of the paragraph
    int32_t end;
};

// Blanks belong to the word before them.
std::vector<Word> WordsOf(const Paragraph& paragraph) {
    std::vector<Word> words;
    int32_t offset = 0;
    for (const Run& run : paragraph.runs.All()) {
        const std::string& text = run.text;
        for (size_t begin = 0; begin < text.size();) {
            size_t end = text.find(' ', begin);
            end = std::min(text.find_first_not_of(' ', end == text.npos ? text.size() : end),
                           text.size());
            const int32_t length = Run::Of(text.substr(begin, end - begin), {}).length;
            words.push_back({text.substr(begin, end - begin), offset, offset + length});
            offset += length;
            begin = end;
        }
        if (run.item) offset += run.length;
    }
    return words;
}

std::vector<const Paragraph*> ParagraphsOf(const Contents& contents) {
    std::vector<const Paragraph*> paragraphs;
    const TextObject* flow = FindTextObject(contents, contents.file.Id(MainFlowInDoc));
    for (const Paragraph* one = flow ? flow->first : nullptr; one; one = one->next)
        paragraphs.push_back(one);
    return paragraphs;
}

template <class Item>
std::vector<std::string> TextsOf(const std::vector<Item>& items, auto text) {
    std::vector<std::string> texts;
    for (const Item& item : items) texts.push_back(text(item));
    return texts;
}

class DocumentComparison {
  public:
    DocumentComparison(const Contents& older, const Contents& newer, const Choices& choices)
        : older_(older), newer_(newer), choices_(choices) {}

    // `composite` is a copy of the newer document, whose paragraphs have the same ids; null for
    // none.
    std::vector<Change> Run(Contents* composite) {
        composite_ = composite;
        const std::vector<const Paragraph*> older = ParagraphsOf(older_);
        const std::vector<const Paragraph*> newer = ParagraphsOf(newer_);
        auto text = [](const Contents& contents) {
            return [&contents](const Paragraph* one) { return PlainTextOf(contents, *one); };
        };
        const auto differences =
            FindDifferences(TextsOf(older, text(older_)), TextsOf(newer, text(newer_)));
        // Backwards, so that what comes before a change stays where it is.
        for (auto one = differences.rbegin(); one != differences.rend(); ++one)
            Compare({older.begin() + one->olderBegin, older.begin() + one->olderEnd},
                    {newer.begin() + one->newerBegin, newer.begin() + one->newerEnd},
                    one->newerEnd < newer.size() ? newer[one->newerEnd] : nullptr);
        std::ranges::reverse(changes_);
        if (choices_.flags & WithAttributes) CompareAttributes();
        return std::move(changes_);
    }

  private:
    using Paragraphs = std::vector<const Paragraph*>;

    // `next` comes behind them in the newer document.
    void Compare(const Paragraphs& older, const Paragraphs& newer, const Paragraph* next) {
        const size_t pairs = std::min(older.size(), newer.size());
        for (size_t i = newer.size(); i-- > pairs;) Inserted(*newer[i]);
        Paragraph* behind = InComposite(next);
        for (size_t i = older.size(); i-- > pairs;) behind = Deleted(*older[i], next, behind);
        for (size_t i = pairs; i-- > 0;) {
            if (CompareWords(*older[i], *newer[i])) continue;
            Inserted(*newer[i]);
            Deleted(*older[i], newer[i], InComposite(newer[i]));
        }
    }

    // False when too much has changed.
    bool CompareWords(const Paragraph& older, const Paragraph& newer) {
        const std::vector<Word> before = WordsOf(older), after = WordsOf(newer);
        auto text = [](const Word& word) { return word.text; };
        const auto differences = FindDifferences(TextsOf(before, text), TextsOf(after, text));
        size_t changed = 0;
        for (const Difference& one : differences)
            changed += std::max(one.olderEnd - one.olderBegin, one.newerEnd - one.newerBegin);
        if (differences.empty() ||
            changed * 100 > std::max(before.size(), after.size()) * std::max(choices_.threshold, 0))
            return false;
        for (auto one = differences.rbegin(); one != differences.rend(); ++one) {
            std::string inserted, deleted;
            for (size_t i = one->newerBegin; i < one->newerEnd; ++i) inserted += after[i].text;
            for (size_t i = one->olderBegin; i < one->olderEnd; ++i) deleted += before[i].text;
            const int32_t begin = one->newerBegin < after.size() ? after[one->newerBegin].begin
                                  : after.empty()                ? 0
                                                                 : after.back().end;
            if (!inserted.empty()) {
                Note("Inserted", inserted, &newer);
                Mark(newer, begin, after[one->newerEnd - 1].end);
            }
            if (!deleted.empty()) {
                Note("Deleted", deleted, &newer);
                AddDeleted(newer, begin, deleted);
            }
        }
        return true;
    }

    void Inserted(const Paragraph& paragraph) {
        Note("Inserted", PlainTextOf(newer_, paragraph), &paragraph);
        Mark(paragraph, 0, paragraph.runs.Length());
    }
    // Comes before another paragraph of the composite document, and answers itself.
    Paragraph* Deleted(const Paragraph& paragraph, const Paragraph* next, Paragraph* behind) {
        const std::string text = PlainTextOf(older_, paragraph);
        Note("Deleted", text, next);
        if (!composite_) return nullptr;
        TextObject& flow = *FindTextObject(*composite_, composite_->file.Id(MainFlowInDoc));
        Paragraph& made = AddParagraph(*composite_, flow, behind ? behind->previous : flow.last);
        AddDeletedTo(made, 0, text);
        return &made;
    }
    Paragraph* InComposite(const Paragraph* newer) const {
        return composite_ && newer ? FindParagraph(*composite_, newer->id) : nullptr;
    }

    // Of the elements that both documents have.
    void CompareAttributes() {
        for (Object* element = newer_.First(ObjectType::Element); element;
             element = newer_.Next(element->id)) {
            const Object* before = older_.Find(element->id);
            const Object* definition = newer_.Find(element->Id(ElementDef));
            if (!before || !definition) continue;
            const std::string old = AttributesToXml(AttributesOf(*before));
            const std::string now = AttributesToXml(AttributesOf(*element));
            if (old != now)
                changes_.push_back({"Attributes", definition->Text(Name) + old + " ->" + now, ""});
        }
    }

    void Note(const char* what, const std::string& text, const Paragraph* at) {
        const std::string link = at ? "openObjectId " + newer_.file.Text(Name) + ":31 " +
                                          std::to_string(NumberOf(at->id))
                                    : "";
        changes_.push_back({what, text, link});
    }

    // ---- In the composite document ----

    HostId Condition(const std::string& wanted, const char* usual) {
        const std::string name = wanted.empty() ? usual : wanted;
        Object* condition = composite_->FindNamed(ObjectType::CondFmt, name);
        if (!condition) {
            condition = &composite_->Make(ObjectType::CondFmt);
            condition->Set(PropertyCode::Name, Value::String(name));
            condition->Set(CondFmtIsShown, Value::Integer(1));
        }
        return condition->id;
    }
    void Mark(const Paragraph& newer, int32_t begin, int32_t end) {
        Paragraph* paragraph = InComposite(&newer);
        if (paragraph) MarkIn(*paragraph, begin, end, Condition(choices_.insertTag, "Inserted"));
    }
    void MarkIn(Paragraph& paragraph, int32_t begin, int32_t end, HostId condition) {
        SetCondition({&paragraph, begin}, {&paragraph, end}, condition, true);
        if (choices_.flags & WithChangeBars && begin < end)
            paragraph.runs.ChangeProperties(
                begin, end, [](PropertyBag& look) { look.Set(ChangeBar, Value::Integer(1)); });
    }
    void AddDeleted(const Paragraph& newer, int32_t offset, const std::string& text) {
        Paragraph* paragraph = InComposite(&newer);
        if (paragraph) AddDeletedTo(*paragraph, offset, text);
    }
    void AddDeletedTo(Paragraph& paragraph, int32_t offset, const std::string& text) {
        const std::string shown = choices_.replacement.empty() ? text : choices_.replacement;
        if (shown.empty()) return;
        const Place end = InsertRuns(*composite_, {&paragraph, offset}, {Run::Of(shown, {})});
        MarkIn(paragraph, offset, end.offset, Condition(choices_.deleteTag, "Deleted"));
    }

    const Contents& older_;
    const Contents& newer_;
    const Choices& choices_;
    Contents* composite_ = nullptr;
    std::vector<Change> changes_;
};

// ---- The documents that tell ----

HostId CopyOf(const Object& document) {
    const std::string saved = SavedText(document);
    return DocumentFromFile(document.Text(Name), saved, "");
}

void AddLine(Contents& contents, const std::string& text, const std::string& link) {
    TextObject& flow = *FindTextObject(contents, contents.file.Id(MainFlowInDoc));
    const bool isFirst = flow.first == flow.last && !flow.first->runs.Length();
    Paragraph& paragraph = isFirst ? *flow.first : AddParagraph(contents, flow, flow.last);
    InsertRuns(contents, {&paragraph, 0}, {Run::Of(text, {})});
    if (link.empty()) return;
    const HostId document = contents.file.id;
    const HostId marker =
        Services().NewAnchoredObject(document, ObjectType::Marker, {paragraph.id, 0});
    const Object* type = contents.FindNamed(ObjectType::MarkerType, "Hypertext");
    if (type) contents.Find(marker)->Set(MarkerTypeId, Value::Id(type->id));
    contents.Find(marker)->Set(MarkerText, Value::String(link));
}

void AddChanges(Contents& summary, const std::vector<Change>& changes, const Choices& choices) {
    const auto count = [&](std::string_view what) {
        return std::to_string(std::ranges::count_if(
            changes, [&](const Change& change) { return change.what == what; }));
    };
    AddLine(summary, "Insertions: " + count("Inserted") + ", deletions: " + count("Deleted"), "");
    for (const Change& change : changes)
        AddLine(summary, std::string(change.what) + ": " + change.text,
                choices.flags & WithHyperlinks ? change.link : "");
}

HostId MakeEmpty() {
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    return NewDocument(layout);
}

void CompareFiles(const Contents& older, const Contents& newer, const Choices& choices,
                  Contents& summary, Contents* composite) {
    AddChanges(summary, DocumentComparison(older, newer, choices).Run(composite), choices);
}

// All files of a book follow each other in one composite document.
void AppendText(Contents& to, Contents& from) {
    TextObject& flow = *FindTextObject(from, from.file.Id(MainFlowInDoc));
    TextObject& target = *FindTextObject(to, to.file.Id(MainFlowInDoc));
    from.selection.text = {{flow.first->id, 0}, {flow.last->id, flow.last->runs.Length()}};
    const auto clip = CopySelected(from, false);
    if (!clip) return;
    const bool isFirst = target.first == target.last && !target.first->runs.Length();
    Paragraph& last = isFirst ? *target.first : AddParagraph(to, target, target.last);
    PasteText(to, *clip, {&last, 0});
}

void CompareBooks(HostId olderId, HostId newerId, const Choices& choices, Contents& summary,
                  Contents* composite) {
    const BookFiles older(olderId), newer(newerId);
    // Two versions of a book often lie in two folders.
    auto find = [](const BookFiles& book, const BookFile& file) {
        auto found = std::ranges::find_if(book.files, [&](const BookFile& other) {
            return IsSameFile(other.place, file.place) || IsSameFile(other.name, file.name);
        });
        return found != book.files.end() ? &*found : nullptr;
    };
    auto contentsOf = [](const BookFile* file) {
        return file && file->document ? FindContents(file->document) : nullptr;
    };
    for (const BookFile& file : older.files)
        if (!find(newer, file)) AddLine(summary, "Deleted file: " + file.title, "");
    for (const BookFile& file : newer.files) {
        const Contents* before = contentsOf(find(older, file));
        const Contents* after = contentsOf(&file);
        if (!before || !after) {
            AddLine(summary, (before ? "Missing file: " : "Inserted file: ") + file.title, "");
            continue;
        }
        AddLine(summary, "File: " + file.title, "");
        UnfinishedFile copy(composite ? CopyOf(after->file) : 0);
        Contents* marked = copy.Id() ? FindContents(copy.Id()) : nullptr;
        CompareFiles(*before, *after, choices, summary, marked);
        if (marked) AppendText(*composite, *marked);
    }
}

std::string Text(const char* text) {
    return text ? text : "";
}

HostComparison CompareDocuments(HostId olderId, HostId newerId, uint32_t flags,
                                const char* insertTag, const char* deleteTag,
                                const char* replacement, int32_t threshold) {
    const Contents* older = FindContents(olderId);
    const Contents* newer = older ? FindContents(newerId) : nullptr;
    if (!newer) return {};
    if (HostTypeOf(olderId) != HostTypeOf(newerId))
        return Fail(HostErrors::CompareTypes), HostComparison{};
    const bool areBooks = HostTypeOf(newerId) == ObjectType::Book;
    const Choices choices{flags, Text(insertTag), Text(deleteTag), Text(replacement), threshold};
    UnfinishedFile summary(MakeEmpty());
    UnfinishedFile composite(flags & SummaryOnly ? 0
                             : areBooks          ? MakeEmpty()
                                                 : CopyOf(newer->file));
    Contents& changes = *FindContents(summary.Id());
    Contents* marked = composite.Id() ? FindContents(composite.Id()) : nullptr;
    if (areBooks)
        CompareBooks(olderId, newerId, choices, changes, marked);
    else
        CompareFiles(*older, *newer, choices, changes, marked);
    const HostComparison made{summary.Finish(), composite.Finish()};
    if (made.summary && flags & ShowSummary) Show(made.summary);
    if (made.composite && flags & ShowComposite) Show(made.composite);
    return made;
}

}  // namespace

void ServeComparing(HostCallTable& calls) {
    calls.CompareDocuments = CompareDocuments;
}

}  // namespace framemaker
