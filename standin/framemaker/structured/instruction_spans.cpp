#include "standin/framemaker/structured/instruction_spans.h"

#include <algorithm>
#include <map>
#include <tuple>
#include <vector>

#include "standin/framemaker/call_families.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

constexpr std::string_view conditionBegin = "Fm Condstart ", conditionEnd = "Fm Condend ",
                           xrefBegin = "Fm XRefstart ", xrefEnd = "Fm XRefend";

std::string Instruction(std::string_view kind, const std::string& rest) {
    return MarkerToXml(instructionMarker, std::string(kind) + rest);
}

struct Mark {
    Anchored* marker;
    TextObject* container;
    std::string text;
};

// In the order of the text, those of one text after the other.
std::vector<Mark> FindMarks(const Contents& contents) {
    std::vector<Mark> marks;
    const Object* type = contents.FindNamed(ObjectType::MarkerType, instructionMarker);
    for (Object* one = type ? contents.First(ObjectType::Marker) : nullptr; one;
         one = contents.Next(one->id)) {
        const std::string text = one->Text(MarkerText);
        auto& marker = static_cast<Anchored&>(*one);
        TextObject* container = ContainerOf(marker);
        if (container && one->Id(MarkerTypeId) == type->id && text.starts_with("Fm "))
            marks.push_back({&marker, container, text});
    }
    std::ranges::sort(marks, {}, [](const Mark& mark) {
        return std::tuple(mark.container->id, static_cast<Paragraph*>(mark.marker->begin)->rank,
                          LocationOf(*mark.marker).offset);
    });
    return marks;
}

Place Behind(const Anchored& marker) {
    return {marker.end, RangeOf(marker).end.offset};
}
Place Before(const Anchored& marker) {
    return {marker.begin, LocationOf(marker).offset};
}

void RestoreCondition(Contents& contents, const Mark& begin, const Mark& end,
                      const std::string& name) {
    const Object* known = contents.FindNamed(ObjectType::CondFmt, name);
    const HostId condition =
        known ? known->id
              : Services().NewNamedObject(contents.file.id, ObjectType::CondFmt, name.c_str());
    if (condition) SetCondition(Behind(*begin.marker), Before(*end.marker), condition, true);
}

// Its own text stays until it is updated.
bool RestoreXRef(Contents& contents, const Mark& begin, const Mark& end, const std::string& file) {
    const Place first = Behind(*begin.marker), last = Before(*end.marker);
    const Object* format = contents.First(ObjectType::XRefFmt);
    if (first.holder != last.holder || !format) return false;
    for (const Run& run : first.holder->runs.Copy(first.offset, last.offset))
        if (run.item) return false;
    auto& xref = contents.Make<Anchored>(ObjectType::XRef);
    for (const ConversionAttribute& said : AttributesFromXml(begin.text.substr(xrefBegin.size()))) {
        const std::string value = said.Value();
        if (said.name == "file") xref.Set(XRefFile, Value::String(FullName(value, file)));
        if (said.name == "element" || said.name == "marker") {
            xref.Set(XRefSrcText, Value::String(value));
            xref.Set(XRefSrcIsElem, Value::Integer(said.name == "element"));
        }
        if (const Object* known = contents.FindNamed(ObjectType::XRefFmt, value);
            known && said.name == "format")
            format = known;
    }
    xref.Set(XRefFmt, Value::Id(format->id));
    const AnchorItems& items = *AnchorItemsOf(ObjectType::XRef);
    const PropertyBag look = first.holder->runs.PropertiesAt(first.offset);
    InsertRuns(contents, last, {Run::Item(items.end, xref.id, look)});
    InsertRuns(contents, first, {Run::Item(items.begin, xref.id, look)});
    return true;
}

}  // namespace

std::string ConditionToXml(const Object& condition, bool isBegin) {
    return Instruction(isBegin ? conditionBegin : conditionEnd, condition.Text(Name));
}
std::string HiddenConditionToXml(const Object& condition) {
    return Instruction("Fm Condition ", condition.Text(Name) + " HIDE") + '\n';
}

bool LeadsToOwnElement(const Object& xref) {
    return xref.Text(XRefFile).empty() &&
           (xref.Int(XRefSrcIsElem) || xref.Text(XRefSrcText).empty());
}
std::string XRefToXml(const Contents& contents, const Object& xref, const std::string& file,
                      const std::string& text) {
    const Object* format = contents.Find(xref.Id(XRefFmt));
    std::vector<ConversionAttribute> said{
        {xref.Int(XRefSrcIsElem) ? "element" : "marker", {xref.Text(XRefSrcText)}},
        {"format", {format ? format->Text(Name) : ""}}};
    if (const std::string source = xref.Text(XRefFile); !source.empty())
        said.insert(said.begin(), {"file", {NameSeenFrom(file, source)}});
    const std::string attributes = NameFromXml(AttributesToXml(said)).substr(1);
    return Instruction(xrefBegin, attributes) + TextToXml(text) + Instruction(xrefEnd, "");
}

void RestoreSpans(Contents& contents, const std::string& file) {
    std::vector<HostId> restored;
    std::map<std::string, const Mark*> begun;  // conditions by their name, and a cross-reference
    const TextObject* container = nullptr;
    const std::vector<Mark> marks = FindMarks(contents);
    for (const Mark& mark : marks) {
        if (mark.container != container) begun.clear();
        container = mark.container;
        const std::string_view text = mark.text;
        if (text.starts_with(conditionBegin))
            begun[mark.text.substr(conditionBegin.size())] = &mark;
        if (text.starts_with(xrefBegin)) begun[""] = &mark;
        const bool endsCondition = text.starts_with(conditionEnd);
        if (!endsCondition && text != xrefEnd) continue;
        const auto begin =
            begun.extract(endsCondition ? mark.text.substr(conditionEnd.size()) : "");
        if (begin.empty()) continue;
        if (endsCondition)
            RestoreCondition(contents, *begin.mapped(), mark, begin.key());
        else if (!RestoreXRef(contents, *begin.mapped(), mark, file))
            continue;
        restored.insert(restored.end(), {begin.mapped()->marker->id, mark.marker->id});
    }
    DeleteFrom(contents.file.id, std::move(restored));
    std::string& before = contents.markup.before;
    for (Object* one = contents.First(ObjectType::CondFmt); one; one = contents.Next(one->id)) {
        const std::string hidden = HiddenConditionToXml(*one);
        const size_t at = before.find(hidden);
        if (at == before.npos) continue;
        before.erase(at, hidden.size());
        one->Set(CondFmtIsShown, Value::Integer(0));
    }
}

}  // namespace framemaker
