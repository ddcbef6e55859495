#include "standin/framemaker/books/generated_lists.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/documents/text_insets.h"
#include "standin/framemaker/layout/tables.h"
#include "standin/framemaker/objects/parameter_lists.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace HostConstant;

constexpr ListKind kinds[] = {
    {BKTOC, "TOC", ListSource::Paragraphs, false, false, ""},
    {BKLISTFIGURE, "LOF", ListSource::Paragraphs, false, false, ""},
    {BKLISTTABLE, "LOT", ListSource::Paragraphs, false, false, ""},
    {BKLISTPGF, "LOP", ListSource::Paragraphs, false, false, ""},
    {BKLISTPGFALPHA, "APL", ListSource::Paragraphs, true, false, ""},
    {BKLISTMARKER, "LOM", ListSource::Markers, false, false, ""},
    {BKLISTMARKERALPHA, "AML", ListSource::Markers, true, false, ""},
    {BKLISTREFERENCES, "LOR", ListSource::References, false, false, ""},
    {BKLISTFORMATS, "LFO", ListSource::Formats, true, false, ""},
    {BKINDEXSTAN, "IX", ListSource::Markers, true, true, "Index"},
    {BKINDEXAUTHOR, "AIX", ListSource::Markers, true, true, "Author"},
    {BKINDEXSUBJECT, "SIX", ListSource::Markers, true, true, "Subject"},
    {BKINDEXMARKER, "IOM", ListSource::Markers, true, true, "Index"},
    {BKINDEXREFERENCES, "IOR", ListSource::References, true, true, ""},
    {BKINDEXFORMATS, "IOF", ListSource::Formats, true, true, ""},
};

std::vector<std::string> TagsIn(const Object& component, HostProperty property) {
    const Value* tags = component.Find(property);
    std::vector<std::string> wanted;
    if (tags)
        for (const char* tag :
             std::span(tags->Record().strings.items, tags->Record().strings.count))
            wanted.push_back(tag ? tag : "");
    return wanted;
}

std::vector<std::string> Wanted(const ListKind& kind, const Object& component) {
    std::vector<std::string> wanted = TagsIn(component, ExtractTags);
    if (wanted.empty() && *kind.markers) wanted = {kind.markers};
    return wanted;
}

// What a list is about: something with a text, at a paragraph.
struct Found {
    const Contents* document;
    const Paragraph* paragraph;
    std::string tag;
    std::string text;
};

class Search {
  public:
    Search(const ListKind& kind, const Object& component)
        : kind_(kind),
          wanted_(Wanted(kind, component)),
          wantedElements_(TagsIn(component, ExtractElementTags)) {}

    std::vector<Found> Go(const std::vector<const Contents*>& documents) {
        for (const Contents* document : documents) {
            contents_ = document;
            const Object* flow = document->Find(document->file.Id(MainFlowInDoc));
            if (flow) Walk(static_cast<const TextObject&>(*flow));
        }
        return std::move(found_);
    }

  private:
    bool IsWanted(const std::string& tag) const { return std::ranges::count(wanted_, tag) != 0; }

    // In the order of the text: tables and footnotes follow where their anchor is.
    void Walk(const TextObject& text) {
        for (const Paragraph* one = text.first; one; one = one->next) {
            if (!IsHidden(*contents_, *one)) Look(*one);
            for (const framemaker::Run& run : one->runs.All()) {
                if (!run.item || IsHidden(*contents_, run.properties)) continue;
                const Object* object = contents_->Find(run.object);
                if (run.item == TextItemType::TblAnchor)
                    WalkTable(static_cast<const TextObject&>(*object));
                else
                    Look(*one, *object);
                if (run.item == TextItemType::FnAnchor)
                    Walk(static_cast<const TextObject&>(*object));
            }
        }
    }
    void WalkTable(const TextObject& table) {
        Walk(table);
        for (HostId row = table.Id(FirstRowInTbl); row;
             row = contents_->Find(row)->Id(NextRowInTbl))
            for (const Cell* cell : ShownCells(*contents_, *contents_->Find(row))) Walk(*cell);
    }

    void Look(const Paragraph& paragraph) {
        const std::string tag = paragraph.Text(Name);
        if (kind_.source == ListSource::Paragraphs && IsWanted(tag))
            found_.push_back({contents_, &paragraph, tag, ""});
        if (kind_.source == ListSource::Formats && seen_.insert(tag).second)
            found_.push_back({contents_, &paragraph, "Format", tag});
    }
    void Look(const Paragraph& paragraph, const Object& object) {
        if (kind_.source == ListSource::Paragraphs && object.Type() == ObjectType::Element) {
            const Object* definition = contents_->Find(object.Id(ElementDef));
            const std::string tag = definition ? definition->Text(Name) : "";
            const bool begins = static_cast<const Anchored&>(object).begin == &paragraph;
            if (begins && std::ranges::count(wantedElements_, tag) &&
                seen_.insert(std::to_string(object.id)).second)
                found_.push_back({contents_, &paragraph, tag, ""});
        }
        if (kind_.source == ListSource::Markers && object.Type() == ObjectType::Marker) {
            const Object* type = contents_->Find(object.Id(MarkerTypeId));
            const std::string name = type ? type->Text(Name) : "";
            if (IsWanted(name))
                found_.push_back({contents_, &paragraph, name, object.Text(MarkerText)});
        }
        if (kind_.source != ListSource::References) return;
        std::string file;
        if (object.Type() == ObjectType::AFrame) {
            const Object* inset = contents_->Find(object.Id(FirstGraphicInFrame));
            file = inset ? inset->Text(InsetFile) : "";
        } else if (object.Type() >= ObjectType::TiFlow &&
                   object.Type() <= ObjectType::TiApiClient) {
            file = object.Text(TiFile);
        } else if (object.Type() == ObjectType::XRef) {
            file = object.Text(XRefFile);
        }
        const std::string key = file + '\n' + std::to_string(object.id);  // its begin and its end
        if (!file.empty() && seen_.insert(key).second)
            found_.push_back({contents_, &paragraph, "Reference", file});
    }

    const ListKind& kind_;
    const std::vector<std::string> wanted_;
    const std::vector<std::string> wantedElements_;
    const Contents* contents_ = nullptr;
    std::vector<Found> found_;
    std::set<std::string> seen_;
};

// The paragraph with this tag in the flow of a reference page that the list has to itself.
std::string FormatOf(const Contents& formats, const ListKind& kind, const std::string& tag) {
    const Object* flow = formats.FindNamed(ObjectType::Flow, kind.suffix);
    if (!flow) return {};
    for (const Paragraph* one = static_cast<const TextObject*>(flow)->first; one; one = one->next)
        if (one->Text(Name) == tag) return Describe(formats, *one, "<$paratext>");
    return {};
}

std::string EntryText(const Contents& formats, const ListKind& kind, const Found& found,
                      const std::string& tag) {
    std::string format = FormatOf(formats, kind, tag);
    if (format.empty()) {
        const std::string& number = NumberOf(*found.document, *found.paragraph);
        const bool isNumbered = kind.source == ListSource::Paragraphs && !number.empty();
        const char last = isNumbered ? number.back() : ' ';
        const bool isApart = last == ' ' || last == '\x08';
        format = isNumbered ? std::string("<$paranum>") + (isApart ? "" : " ") : "";
        format += "<$paratext> <$pagenum>";
    }
    if (kind.source == ListSource::Paragraphs)
        return Describe(*found.document, *found.paragraph, format);
    // The text of a marker or reference stands where that of a paragraph would.
    constexpr std::string_view text = "<$paratext>";
    const size_t at = format.find(text);
    if (at == format.npos) return Describe(*found.document, *found.paragraph, format);
    return Describe(*found.document, *found.paragraph, format.substr(0, at)) + found.text +
           Describe(*found.document, *found.paragraph, format.substr(at + text.size()));
}

std::string LinkTo(const Found& found) {
    return "openObjectId " + found.document->file.Text(Name) + ":31 " +
           std::to_string(NumberOf(found.paragraph->id));
}

std::vector<ListEntry> MakeIndexEntries(const ListKind& kind, const std::vector<Found>& found,
                                        bool hasLinks) {
    std::vector<IndexMarker> markers;
    for (const Found& one : found)
        markers.push_back({one.text, Describe(*one.document, *one.paragraph, "<$pagenum>"),
                           hasLinks ? LinkTo(one) : ""});
    std::vector<ListEntry> entries;
    for (const IndexLine& line : MakeIndex(markers)) {
        const std::string tag = line.level ? "Level" + std::to_string(line.level) + kind.suffix
                                           : std::string("GroupTitles") + kind.suffix;
        entries.push_back({tag, line.text, line.links});
    }
    return entries;
}

}  // namespace

const ListKind* KindOfList(const Object& component) {
    auto kind = std::ranges::find(kinds, component.Int(BookComponentType), &ListKind::type);
    return kind != std::end(kinds) ? &*kind : nullptr;
}

std::vector<ListEntry> MakeList(const ListKind& kind, const Object& component,
                                const std::vector<const Contents*>& documents,
                                const Contents& formats) {
    const std::vector<Found> found = Search(kind, component).Go(documents);
    const bool hasLinks = component.Int(InsertLinks) != 0;
    if (kind.isIndex) return MakeIndexEntries(kind, found, hasLinks);
    std::vector<ListEntry> entries;
    for (const Found& one : found) {
        ListEntry& entry = entries.emplace_back();
        entry.tag = one.tag + kind.suffix;
        entry.text = EntryText(formats, kind, one, entry.tag);
        if (hasLinks) entry.links = {{0, LinkTo(one)}};
    }
    if (kind.isSorted)
        std::ranges::stable_sort(entries, {},
                                 [](const ListEntry& entry) { return OrderOf(entry.text); });
    return entries;
}

void RefreshInlineComponents(Contents& contents) {
    constexpr ListKind kind{BKTOC, "", ListSource::Paragraphs, false, false, ""};
    for (Object* one = contents.First(ObjectType::InlineComponent); one;
         one = contents.Next(one->id)) {
        auto& component = static_cast<Anchored&>(*one);
        if (!component.begin) continue;
        std::string text;
        const HostTextRange range = RangeOf(component);
        std::vector<HostId> doomed;
        CutText(contents, {component.begin, range.begin.offset + 1},
                {component.end, range.end.offset - 1}, doomed);
        DeleteFrom(contents.file.id, std::move(doomed));
        for (const ListEntry& entry : MakeList(kind, component, {&contents}, contents))
            text += (text.empty() ? "" : "\n") + entry.text;
        HostTextLocation location = LocationOf(component);
        ++location.offset;
        const LocksOff update;
        if (!text.empty()) Services().AddText(contents.file.id, location, text.c_str());
    }
}

void WriteList(Contents& contents, const std::vector<ListEntry>& entries) {
    const HostId document = contents.file.id;
    TextObject& flow = *FindTextObject(contents, contents.file.Id(MainFlowInDoc));
    std::vector<HostId> doomed;
    CutText(contents, {flow.first, 0}, {flow.last, flow.last->runs.Length()}, doomed);
    DeleteFrom(document, std::move(doomed));
    for (const ListEntry& entry : entries) {
        const bool isFirst = &entry == &entries.front();
        Paragraph& paragraph = isFirst ? *flow.first : AddParagraph(contents, flow, flow.last);
        Object* format = contents.FindNamed(ObjectType::PgfFmt, entry.tag);
        if (!format) {
            format = contents.Find(
                Services().NewNamedObject(document, ObjectType::PgfFmt, entry.tag.c_str()));
            format->Set(PgfIsAutoNum, Value::Integer(0));
        }
        paragraph.properties = format->properties;
        InsertRuns(contents, {&paragraph, 0}, {Run::Of(entry.text, {})});
        // Backwards, so that the offsets before a marker stay true.
        for (const ListLink& link : entry.links | std::views::reverse) {
            const HostId marker = Services().NewAnchoredObject(document, ObjectType::Marker,
                                                               {paragraph.id, link.offset});
            const Object* type = contents.FindNamed(ObjectType::MarkerType, "Hypertext");
            if (type) contents.Find(marker)->Set(MarkerTypeId, Value::Id(type->id));
            contents.Find(marker)->Set(MarkerText, Value::String(link.command));
        }
    }
    NumbersHaveChanged();
    MarkModified(document);
}

}  // namespace framemaker
