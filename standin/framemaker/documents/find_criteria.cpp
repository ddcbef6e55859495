/*
 * Sorts the entries of a request into filters and finds where a paragraph meets them. The
 * constructor fills the fields once, and FindIn then first rules out paragraphs by tag and
 * override. After that it takes a single way: anchored objects if any were asked for, else text,
 * else looks, else the whole paragraph. Looks also narrow a search for text, through FitsLook.
 * IsWrong has to be asked before FindIn, since a pattern that failed leaves its text behind as a
 * plain one.
 */
#include "standin/framemaker/documents/find_criteria.h"

#include <algorithm>
#include <span>

#include "host/symbols/numbers.h"
#include "hostkit/characters.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/character_properties.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/overrides.h"
#include "standin/framemaker/objects/properties.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// The entries that aren't properties of characters under their own codes.
enum FindEntry : uint32_t {
    FindString = 1,
    FindElement = 2,
    FindPgfTag = 4,
    FindCharTag = 5,
    FindTableTag = 6,
    FindKind = 8,
    FindMarkerType = 9,
    FindMarkerText = 10,
    FindXRefFormat = 11,
    FindVariable = 12,
    FindInConditions = 13,
    FindNotInConditions = 14,
    FindFlags = 15,
    FindWrap = 16,
    FindFlavour = 17,
    FindObjectStyle = 18,
};
// Bits that can be combined. The 8 is missing here because IsBackward tests it.
enum FindFlag { MindCase = 1, WholeWords = 2, Wildcards = 4, Expression = 16 };

std::string Text(const Value& value) {
    // A value of another type or a null text counts as "", so that no null pointer gets into a
    // string.
    bool isText = value.Record().type == DataType::String && value.Record().text;
    return isText ? value.Record().text : "";
}

std::vector<std::string> Texts(const Value& value) {
    std::vector<std::string> texts;
    if (value.Record().type != DataType::Strings) return texts;
    const HostStringList& list = value.Record().strings;
    // A null becomes "" and isn't left out: FitsElement reads the texts by their position.
    for (const char* text : std::span(list.items, list.count)) texts.push_back(text ? text : "");
    return texts;
}

bool IsAboutObjects(uint32_t code) {
    // The last comparison takes in 9 to 12: marker type, marker text, cross-reference format and
    // variable.
    return code == FindElement || code == FindTableTag || code == FindKind ||
           code == FindObjectStyle || (code >= FindMarkerType && code <= FindVariable);
}

bool IsInset(HostObjectType type) {
    // Rests on the numbers of the inset types lying together between these two.
    return type >= ObjectType::TiFlow && type <= ObjectType::TiApiClient;
}

// A format's own properties that paragraphs or characters have otherwise.
bool IsOverride(int32_t kind) {
    // These two go to overrides_ and not to objects_, as they tell of paragraphs or characters and
    // not of an anchor.
    return kind == HostConstant::FindPgfFormatOverride ||
           kind == HostConstant::FindCharacterFormatOverride;
}

// Kinds that need a layout are found nowhere.
bool IsOfKind(const Contents& contents, const Object& object, int32_t kind) {
    using namespace HostConstant;
    switch (kind) {
        case FindAnyMarker:
            return object.Type() == ObjectType::Marker;
        case FindAnyXRef:
            return object.Type() == ObjectType::XRef;
        case FindUnresolvedXRef:
            return object.Type() == ObjectType::XRef && object.Int(XRefIsUnresolved);
        case FindAnyTextInset:
            return IsInset(object.Type());
        case FindUnresolvedTextInset:
            return IsInset(object.Type()) && object.Int(TiIsUnresolved);
        case FindAnyVariable:
            return object.Type() == ObjectType::Var;
        case FindAnchoredFrame:
            return object.Type() == ObjectType::AFrame;
        case FindFootnote:
            return object.Type() == ObjectType::Fn;
        case FindAnyTable:
            return object.Type() == ObjectType::Tbl;
        case FindTableFormatOverride:
            return object.Type() == ObjectType::Tbl && HasOverride(contents, object);
        default:
            // The entry still stands in objects_, so a kind not listed here makes the search find
            // nothing rather than being passed over.
            return false;
    }
}

bool IsLetterOrDigit(char32_t character) {
    return HostIsLetterOrDigitCode(character);
}

}  // namespace

FindCriteria::FindCriteria(const Contents& contents, const HostPropValList& entries)
    : contents_(contents) {
    std::string text;
    // A repeated text, tag or flag replaces the one before, while entries about objects and looks
    // add up and must all be met. A code that no branch knows is taken for a property of
    // characters; FindFlavour is dropped.
    for (const HostPropVal& entry : std::span(entries.items, entries.count)) {
        uint32_t code = entry.identifier.number;
        Value value = Value::Of(entry.value);
        if (code == FindString)
            text = Text(value);
        else if (code == FindPgfTag)
            pgfTag_ = Text(value);
        else if (code == FindFlags)
            flags_ = value.Record().integer;
        else if (code == FindWrap)
            wraps_ = value.Record().integer != 0;
        else if (code == FindKind && IsOverride(value.Record().integer))
            overrides_ = value.Record().integer;
        else if (IsAboutObjects(code))
            objects_.push_back({code, value});
        else if (code != FindFlavour)
            looks_.push_back({code == FindCharTag ? CharTag : code, value});
    }
    // Waits until the loop is over because Comparable depends on the flags, which may come behind
    // the text. It is filled for patterns too, since IsEmpty and FindIn go by it.
    text_ = Comparable(text);
    if (text.empty() || !(flags_ & (Wildcards | Expression))) return;
    const bool mindCase = flags_ & MindCase;
    // An expression wins if both flags are set. The pattern gets the text as it was written and is
    // told about case separately.
    pattern_ = flags_ & Expression ? Pattern::FromExpression(UnicodeOf(text), mindCase)
                                   : Pattern::FromWildcards(UnicodeOf(text), mindCase);
    isWrong_ = !pattern_;
}

// Puts exactly one character in the place of each, so positions stay the same. FindText needs that
// to get from a character back to its offset.
std::u32string FindCriteria::Comparable(std::string_view text) const {
    std::u32string characters = UnicodeOf(text);
    if (flags_ & MindCase) return characters;
    for (char32_t& character : characters) {
        bool isAscii = character < 0x80;
        if (!isAscii)
            character = HostFoldCaseCode(character);
        else if (character >= 'A' && character <= 'Z')
            character += 'a' - 'A';
    }
    return characters;
}

std::vector<Match> FindCriteria::FindIn(const Paragraph& paragraph) const {
    if (pgfTag_ && paragraph.Text(Name) != *pgfTag_) return {};
    // An override of the paragraph's format is met by the paragraph as a whole. One of a character
    // format is left to FitsLook.
    const bool isWhole = overrides_ == HostConstant::FindPgfFormatOverride;
    if (isWhole && !HasOverride(contents_, paragraph)) return {};
    // From here on the first kind that was asked for decides: with objects, neither text nor looks
    // are considered.
    if (!objects_.empty()) return FindObjects(paragraph);
    if (!text_.empty()) return FindText(paragraph);
    if (!looks_.empty() || (overrides_ && !isWhole)) return FindLooks(paragraph);
    // The end of an empty paragraph is behind it, so that a search from there goes on.
    int32_t length = paragraph.runs.Length();
    // Only a tag or an override of the paragraph's format was asked for, so all of the paragraph
    // is one match.
    return {{{{paragraph.id, 0}, {paragraph.id, length ? length : HostConstant::OBJENDOFFSET}}}};
}

// ---- What is anchored in the text ----

bool FindCriteria::FitsElement(const Object& element, const Value& names) const {
    using namespace HostConstant;
    std::vector<std::string> wanted = Texts(names);
    // Entries that the client left off become "", and an empty one asks for nothing.
    wanted.resize(NumFindElementItems);
    const Object* definition = contents_.Find(element.Id(ElementDef));
    const std::string& tag = wanted[FindElemTag];
    if (!tag.empty() && (!definition || definition->Text(Name) != tag)) return false;
    const std::string &name = wanted[FindAttrName], &content = wanted[FindAttrValue];
    // The attributes are fetched only if one was asked for.
    if (name.empty() && content.empty()) return true;
    OwnedRecord<HostAttributeList> attributes(
        Services().GetAttributes(contents_.file.id, element.id));
    auto isWanted = [&](const HostAttribute& attribute) {
        std::span values(attribute.values.items, attribute.values.count);
        // Name and value have to be met by the same attribute. With the name left empty, the value
        // may belong to any of them.
        return (name.empty() || name == attribute.name) &&
               (content.empty() || std::ranges::find(values, content) != values.end());
    };
    return std::ranges::any_of(std::span(attributes.record.items, attributes.record.count),
                               isWanted);
}

bool FindCriteria::FitsObject(const Object& object, const Entry& entry) const {
    auto hasFormat = [&](HostObjectType type, HostProperty format) {
        // The object holds the id of its format, whose name is compared. If the format is gone,
        // nothing matches.
        const Object* found = object.Type() == type ? contents_.Find(object.Id(format)) : nullptr;
        return found && found->Text(Name) == Text(entry.value);
    };
    switch (entry.code) {
        case FindElement:
            return object.Type() == ObjectType::Element && FitsElement(object, entry.value);
        case FindTableTag:
            return object.Type() == ObjectType::Tbl && object.Text(TblTag) == Text(entry.value);
        case FindKind:
            return IsOfKind(contents_, object, entry.value.Record().integer);
        case FindMarkerType:
            return hasFormat(ObjectType::Marker, MarkerTypeId);
        case FindMarkerText:
            // Part of the marker's text is enough, and case counts only with MindCase. An empty
            // wanted text is found in every marker.
            return object.Type() == ObjectType::Marker &&
                   Comparable(object.Text(MarkerText)).find(Comparable(Text(entry.value))) !=
                       std::u32string::npos;
        case FindXRefFormat:
            return hasFormat(ObjectType::XRef, XRefFmt);
        case FindVariable:
            return hasFormat(ObjectType::Var, VarFmt);
        default:
            // Stands for FindObjectStyle, the one code left of those that IsAboutObjects lets
            // through. A code added there needs its own case here, or it is compared as a frame's
            // style.
            return object.Type() == ObjectType::AFrame &&
                   object.Text(StyleTag) == Text(entry.value);
    }
}

std::vector<Match> FindCriteria::FindObjects(const Paragraph& paragraph) const {
    std::vector<Match> found;
    for (const Run& run : paragraph.runs.All()) {
        // An object with a begin and an end item is taken at its begin, so that it isn't found
        // twice. A single item is both and mustn't be skipped.
        if (!run.item || (IsEndItem(run.item) && !IsSingleItem(run.item))) continue;
        // Relies on each item having its object in the contents.
        const Object& object = *contents_.Find(run.object);
        // One object has to meet all entries: marker type and marker text together find markers
        // with both, but an element and a marker together find nothing.
        if (!std::ranges::all_of(objects_, [&](const Entry& e) { return FitsObject(object, e); }))
            continue;
        bool isElement = object.Type() == ObjectType::Element;
        // The id is passed on for elements alone; FindText in the search selects the element when
        // it is set.
        found.push_back({RangeOf(static_cast<const Anchored&>(object)), isElement ? object.id : 0});
    }
    return found;
}

// ---- Text and its look ----

bool FindCriteria::FitsLook(const Paragraph& paragraph, const PropertyBag& look) const {
    // Asked ahead of the entries, so it also holds for a search for text without any.
    if (overrides_ == HostConstant::FindCharacterFormatOverride &&
        !HasOwnLook(contents_, paragraph, look))
        return false;
    auto isInOneOf = [&](const Value& names) {
        std::vector<std::string> wanted = Texts(names);
        // One shared condition is enough. Text without conditions is in none of them and so meets
        // FindNotInConditions.
        return std::ranges::any_of(ConditionsOf(look), [&](HostId id) {
            const Object* condition = contents_.Find(id);
            return condition && std::ranges::count(wanted, condition->Text(Name)) != 0;
        });
    };
    // Without entries everything fits, so that a plain search for text passes each run.
    return std::ranges::all_of(looks_, [&](const Entry& entry) {
        if (entry.code == FindInConditions) return isInOneOf(entry.value);
        if (entry.code == FindNotInConditions) return !isInOneOf(entry.value);
        return HasLook(paragraph, look, entry.code, entry.value);
    });
}

bool FindCriteria::FitsWord(const std::u32string& characters, Pattern::Span span) const {
    if (!(flags_ & WholeWords)) return true;
    // "cat" at 2 to 5 in "a cat." has a space and a full stop beside it and fits; in "cats" the s
    // rules it out. The begin and end of the text count as borders.
    return (span.begin == 0 || !IsLetterOrDigit(characters[span.begin - 1])) &&
           (span.end == characters.size() || !IsLetterOrDigit(characters[span.end]));
}

std::vector<Pattern::Span> FindCriteria::FindSpans(const std::u32string& characters) const {
    if (pattern_) return pattern_->FindAll(characters);
    std::vector<Pattern::Span> spans;
    // Goes on one character after each find and not behind it, so matches may overlap: "aa" is
    // found in "aaa" at 0 and at 1. The text must not be empty; FindIn sees to that.
    for (size_t at = characters.find(text_); at != characters.npos;
         at = characters.find(text_, at + 1))
        spans.push_back({at, at + text_.size()});
    return spans;
}

// Anchors between the characters don't matter.
std::vector<Match> FindCriteria::FindText(const Paragraph& paragraph) const {
    constexpr char32_t none = 0xFFFFFFFF;
    std::u32string characters;
    // The offset in the paragraph of each entry in `characters`. With "ab", an anchor of length 1
    // and "cd" it holds 0, 1, 3, 4.
    std::vector<int32_t> offsets;
    int32_t offset = 0;
    for (const Run& run : paragraph.runs.All()) {
        if (!run.item) {
            // What doesn't look as wanted holds no character that could be looked for.
            characters += FitsLook(paragraph, run.properties) ? Comparable(run.text)
                                                              : std::u32string(run.length, none);
            // One entry for each character, so run.length has to agree with the number of
            // characters added above.
            for (int32_t i = 0; i < run.length; ++i) offsets.push_back(offset + i);
        }
        // Items add no characters but take up room, so the offset moves on for them too.
        offset += run.length;
    }
    std::vector<Match> found;
    // In the example above "bc" is the span 1 to 3, which becomes the range from 1 to 4. The end
    // comes from the last character plus 1, so an anchor right behind the match stays outside. A
    // span needs at least one character for that.
    for (const Pattern::Span& span : FindSpans(characters))
        if (FitsWord(characters, span))
            found.push_back(
                {{{paragraph.id, offsets[span.begin]}, {paragraph.id, offsets[span.end - 1] + 1}}});
    return found;
}

// As far as the look goes on.
std::vector<Match> FindCriteria::FindLooks(const Paragraph& paragraph) const {
    std::vector<Match> found;
    int32_t offset = 0;
    bool goesOn = false;
    for (const Run& run : paragraph.runs.All()) {
        bool fits = run.length && FitsLook(paragraph, run.properties);
        // The end is left open here and set two lines on, then moved further with each run that
        // fits.
        if (fits && !goesOn) found.push_back({{{paragraph.id, offset}, {}}});
        offset += run.length;
        if (fits) found.back().range.end = {paragraph.id, offset};
        // A run that doesn't fit, or has no length, closes the match, and the next that fits
        // begins a new one.
        goesOn = fits;
    }
    return found;
}

}  // namespace framemaker
