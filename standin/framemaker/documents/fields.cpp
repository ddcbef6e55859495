/*
 * Expands the formats of variables and cross-references and puts the result between the begin and
 * end item of each field. RefreshField works out a variable from its own document and a
 * cross-reference from the document that SourceOf finds; both go through Block for each building
 * block and end in Replace. A cross-reference takes its format from the document that it stands
 * in, while its blocks are read from the source. The setters named in AddFieldRules store a new
 * value first and refresh then, because the expansion reads it back from the object.
 */
#include "standin/framemaker/documents/fields.h"

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/building_blocks.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/number_text.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/xref_sources.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/files/opening.h"
#include "standin/framemaker/files/updating.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// End items don't count. BeforeField relies on that to tell a place inside a field from one right
// behind it.
bool IsField(uint32_t item) {
    return item == TextItemType::VarBegin || item == TextItemType::XRefBegin;
}

// What leads to a paragraph that is hidden names it all the same.
std::string VisibleText(const Contents& contents, const TextHolder& holder) {
    // When the whole paragraph is hidden, the runs are no longer tested one by one, or nothing
    // would be left of its text.
    const bool isHidden = IsHidden(contents, holder);
    std::string text;
    for (const Run& run : holder.runs.All())
        if (!run.item && (isHidden || !IsHidden(contents, run.properties))) text += run.text;
    return text;
}

std::string FileOf(const Object& document, bool withFolder) {
    std::string file = document.Text(Name);
    // Without a separator find_last_of gives npos, and npos + 1 wraps round to 0, so the whole
    // name stays.
    return withFolder ? file : file.substr(file.find_last_of("\\/:") + 1);
}

// Pages count from 0 in the document, which says how its numbers look.
std::string PageText(const Object& document, int32_t page) {
    // With a FirstPageNum of 5, page 2 shows as 7.
    return NumberText(document.Int(FirstPageNum) + page, document.Int(PageNumStyle));
}

// The page of a paragraph, or nothing.
std::string PageOf(const Contents& contents, const Paragraph& paragraph) {
    Value frame = ReadProperty(contents.file.id, paragraph.id, InTextFrame, DataType::Id);
    // Climbs from the text frame to the outermost frame, whose PageFramePage is read. An id that
    // leads nowhere on the way ends in an empty string.
    const Object* object = contents.Find(frame.Record().object);
    while (object && object->Id(FrameParent)) object = contents.Find(object->Id(FrameParent));
    const Object* page = object ? contents.Find(object->Id(PageFramePage)) : nullptr;
    if (!page) return {};
    return PageText(contents.file, page->Int(PageNum));
}

// "Chapter 1.2:" without all before the first digit and behind the last one.
std::string WithoutWords(const std::string& number) {
    constexpr const char* digits = "0123456789";
    // In "Chapter 1.2:" the digits begin at 8 and end at 10, so three characters from 8 on remain:
    // "1.2". A number without digits comes back whole.
    const size_t begin = number.find_first_of(digits), end = number.find_last_of(digits);
    return begin == number.npos ? number : number.substr(begin, end + 1 - begin);
}

// "paratext[Title]": the first paragraph with that tag.
const Paragraph* FindTagged(const Contents& contents, std::string_view block) {
    size_t begin = block.find('['), end = block.find(']');
    // The order of the brackets matters as well: with the closing one first, the length below
    // would wrap round to a huge number.
    if (begin == block.npos || end == block.npos || end < begin) return nullptr;
    return static_cast<Paragraph*>(
        contents.FindNamed(ObjectType::Pgf, block.substr(begin + 1, end - begin - 1)));
}

// `about` is the paragraph that a cross-reference leads to, if any.
std::string Block(const Contents& contents, const Paragraph* about, std::string_view block) {
    // A tag in brackets outweighs the target of the cross-reference. The block is then cut to its
    // bare name for the comparisons below. When no paragraph has the tag, the brackets stay on and
    // none of these names match.
    if (const Paragraph* tagged = FindTagged(contents, block)) {
        about = tagged;
        block = block.substr(0, block.find('['));
    }
    // For a variable there is no paragraph unless a tag names one, so these blocks fall through to
    // the ones below.
    if (about) {
        if (block == "paratext" || block == "elemtext") return VisibleText(contents, *about);
        if (block == "paratag") return about->Text(Name);
        if (block == "paranum") return NumberOf(contents, *about);
        if (block == "paranumonly") return WithoutWords(NumberOf(contents, *about));
        if (block == "pagenum") return PageOf(contents, *about);
    }
    if (block == "filename") return FileOf(contents.file, false);
    if (block == "fullfilename") return FileOf(contents.file, true);
    if (block == "curpagenum") return PageText(contents.file, 0);
    // PageText counts from 0, hence the 1 less: three pages with a FirstPageNum of 1 give page 2,
    // shown as 3.
    if (block == "lastpagenum") return PageText(contents.file, CountPages(contents) - 1);
    // An empty answer hands the block on to DateBlock, which has the last word.
    const std::string number = FileNumberText(contents.file, block);
    return number.empty() ? DateBlock(block) : number;
}

// The document itself, or an open one; null when its file is closed or missing.
const Contents* SourceOf(const Contents& contents, const Object& xref) {
    const std::string file = xref.Text(XRefFile);
    if (file.empty()) return &contents;
    // The name is completed with the help of the document's own one. Something open that isn't a
    // document, such as a book, counts as no source.
    const HostId open = FindOpenFile(FullName(file, contents.file.Text(Name)));
    return HostTypeOf(open) == ObjectType::Doc ? FindContents(open) : nullptr;
}

// The two items of the field stay and only what is between them changes. A field from 10 to 18 has
// its items at 10 and 17, so 11 to 17 is cut and the new text goes in at 11. An empty text leaves
// the items side by side.
void Replace(Contents& contents, Anchored& field, const std::string& text) {
    if (!field.begin) return;
    HostTextRange range = RangeOf(field);
    Place begin{field.begin, range.begin.offset + 1};
    // The new text takes its properties from the begin item, which outlasts the cut, and not from
    // the old text.
    PropertyBag look = field.begin->runs.PropertiesAt(range.begin.offset);
    std::vector<HostId> nothing;
    CutText(contents, begin, {field.end, range.end.offset - 1}, nothing);
    if (!text.empty()) InsertRuns(contents, begin, {Run::Of(text, look)});
}

// ---- Changes that show in the text ----

template <HostProperty property>
int32_t SetAndRefresh(const Target& target, const Value& value) {
    // Has to come first: SourceOf and the refresh read the property from the object. If the source
    // isn't open after the change, the refresh goes through its file instead.
    target.object->Set(property, value);
    Contents& contents = *FindContents(target.document);
    if (target.object->Type() == ObjectType::XRef && !SourceOf(contents, *target.object))
        RefreshFromFile(target.document, target.object->id);
    else
        RefreshField(contents, static_cast<Anchored&>(*target.object));
    return 0;
}

// The format must be an object of the right type in the same document. Otherwise nothing is stored
// and the field keeps its format.
template <HostProperty property, HostObjectType formatType>
int32_t SetFormat(const Target& target, const Value& value) {
    const Object* format = FindContents(target.document)->Find(value.Record().object);
    if (!format || format->Type() != formatType) return HostErrors::BadObjId;
    return SetAndRefresh<property>(target, Value::Id(format->id));
}

// A format has no list of its fields, so all fields of that type are gone through and those that
// name it are refreshed.
template <HostObjectType fieldType, HostProperty property>
int32_t SetDefinition(const Target& target, const Value& value) {
    target.object->Set(Fmt, value);
    Contents& contents = *FindContents(target.document);
    for (Object* field = contents.First(fieldType); field; field = contents.Next(field->id))
        if (field->Id(property) == target.object->id)
            RefreshField(contents, static_cast<Anchored&>(*field));
    return 0;
}

}  // namespace

int32_t CountPages(const Contents& contents) {
    // PageNum counts from 0, so a last page with number 4 makes five pages.
    const Object* last = contents.Last(ObjectType::BodyPage);
    return last ? last->Int(PageNum) + 1 : 0;
}

std::string Describe(const Contents& contents, const Paragraph& paragraph,
                     std::string_view format) {
    // The paragraph stands in for the target of a cross-reference, so a format reads here as it
    // would in one that leads to it.
    return ExpandBlocks(format,
                        [&](std::string_view block) { return Block(contents, &paragraph, block); });
}

void RefreshField(Contents& contents, Anchored& field) {
    if (field.Type() == ObjectType::Var) {
        const Object* format = contents.Find(field.Id(VarFmt));
        if (!format) return;
        return Replace(contents, field,
                       ExpandBlocks(format->Text(Fmt), [&](std::string_view block) {
                           return Block(contents, nullptr, block);
                       }));
    }
    // With a closed source nothing is touched, not even XRefIsUnresolved.
    if (const Contents* source = SourceOf(contents, field))
        RefreshXRef(contents, field, *source, FindXRefSource(*source, field));
}

// Goes backward from the newest and stops at the first id that isn't greater, which rests on
// variables being in the order of their ids.
void RefreshVariablesSince(Contents& contents, HostId last) {
    for (Object* variable = contents.Last(ObjectType::Var); variable && variable->id > last;
         variable = contents.Previous(variable->id))
        RefreshField(contents, static_cast<Anchored&>(*variable));
}

void RefreshXRef(Contents& contents, Anchored& xref, const Contents& source,
                 const Paragraph* paragraph) {
    // Set before the returns below, so that the flag is right even where the text stays.
    xref.Set(XRefIsUnresolved, Value::Integer(!paragraph));
    const HostTextRange range = RangeOf(xref);
    // The begin and end item take up 2 by themselves, so only a longer range has text in it.
    const bool hasText = xref.begin && range.end.offset - range.begin.offset > 2;
    const Object* format = contents.Find(xref.Id(XRefFmt));
    // A field without a target keeps the text it has. An empty one is filled all the same, with
    // what the format yields without a paragraph.
    if (!format || (!paragraph && hasText)) return;
    Replace(contents, xref, ExpandBlocks(format->Text(Fmt), [&](std::string_view block) {
                return Block(source, paragraph, block);
            }));
}

void RefreshXRefs(Contents& contents) {
    // Built once ahead of the loop and asked for each cross-reference.
    const XRefSources sources(contents);
    for (Object* xref = contents.First(ObjectType::XRef); xref; xref = contents.Next(xref->id))
        if (xref->Text(XRefFile).empty())
            RefreshXRef(contents, static_cast<Anchored&>(*xref), contents, sources.Find(*xref));
}

Place BeforeField(Place place) {
    // Looks back for the nearest item, past plain text. If that is the begin of a field, the place
    // is inside; right behind a field its end item is met first. With the begin at 10, a place at
    // 13 becomes 10.
    const auto [run, offset] =
        place.holder->runs.FindBefore(place.offset, ~uint32_t{TextItemType::String});
    return run && IsField(run->item) ? Place{place.holder, offset} : place;
}

Place AfterField(Place place) {
    Place begin = BeforeField(place);
    // The same offset means that the place isn't inside a field.
    if (begin.offset == place.offset) return place;
    // Text and begins are left out of the mask, so the next item met is the end of the field. The
    // place goes behind it, or to the end of the text if there is none.
    const auto [run, offset] = place.holder->runs.FindBehind(
        place.offset, ~(TextItemType::String | TextItemType::VarBegin | TextItemType::XRefBegin));
    return {place.holder, run ? offset + run->length : place.holder->runs.Length()};
}

void AddFieldRules(PropertyRules& rules) {
    constexpr HostObjectType xref = ObjectType::XRef, variable = ObjectType::Var;
    rules.Derive(variable, VarFmt, nullptr, SetFormat<VarFmt, ObjectType::VarFmt>);
    rules.Derive(xref, XRefFmt, nullptr, SetFormat<XRefFmt, ObjectType::XRefFmt>);
    // A client that changes both the file and the source text does so in two steps, each with its
    // own refresh. In between, an open file without such a source leaves the old text in place.
    rules.Derive(xref, XRefFile, nullptr, SetAndRefresh<XRefFile>);
    rules.Derive(xref, XRefSrcText, nullptr, SetAndRefresh<XRefSrcText>);
    rules.Derive(ObjectType::VarFmt, Fmt, nullptr, SetDefinition<variable, VarFmt>);
    rules.Derive(ObjectType::XRefFmt, Fmt, nullptr, SetDefinition<xref, XRefFmt>);
}

}  // namespace framemaker
