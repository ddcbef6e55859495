// What an export writes for each object: tags, text and references.
#include <utility>

#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/instruction_spans.h"
#include "standin/framemaker/structured/xml_characters.h"
#include "standin/framemaker/structured/xml_export.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructWriteObject;

// Whether the frame holds anything but a single picture from a file.
static bool HasDrawing(const Contents& contents, HostId frame) {
    // A frame that is missing or empty has no drawing. One object is fine if it has a file, but as
    // soon as first and last differ there is more than a single picture.
    const Object* found = contents.Find(frame);
    const Object* first = found ? contents.Find(found->Id(FirstGraphicInFrame)) : nullptr;
    return first && (first->Text(InsetFile).empty() || first->id != found->Id(LastGraphicInFrame));
}

// Writes one object for the event it carries. Without an event, or when the export is no longer
// alive, nothing is written and the command counts as failed.
int32_t XmlExport::Convert(ConversionObject& object) {
    const auto* event = static_cast<const HostWriteEvent*>(object.event);
    if (!event || !IsAlive()) return StructApiError::CommandFailure;
    switch (object.type) {
        case SwObjSession:
        case SwObjDocument:
            return 0;
        case SwObjRe:
            Append("\n");
            return 0;
        case SwObjText:
        case SwObjVariable:
            for (const ConversionText& item : object.content) WriteItem(item);
            return 0;
        case SwObjMarker:
        case SwObjPI:
        case SwObjComment: {
            const std::string& text = object.texts[ProcessingInstruction];
            Append(MarkerToXml(object.properties[StructProperty::MarkerType], text));
            return 0;
        }
        case SwObjGraphic:
            // The tag can only name a file, so anything else in the frame is noted as lost, while
            // the export goes on.
            if (HasDrawing(DocumentContents(), object.object))
                lost_ = "what is drawn in an anchored frame, only for a picture from a file";
            WriteStartTag(object);
            return 0;
        case SwObjXRef:
            // A reference that leads to an element of this document is written as a tag by the
            // default case, and so is one whose object isn't found. Others go out as their own
            // markup with the text they show.
            if (const Object* xref = DocumentContents().Find(object.object);
                xref && !LeadsToOwnElement(*xref)) {
                const std::string text = object.content.empty() ? "" : object.content[0].text;
                Append(XRefToXml(DocumentContents(), *xref, file, text));
                // Marks the parent as mixed content, so that no line breaks are put between its
                // children, where they would count as text.
                object.parent->hasText = true;
                return 0;
            }
            [[fallthrough]];
        default:
            IsEnd(event->type) ? WriteEndTag(object) : WriteStartTag(object);
            return 0;
    }
}

// Does nothing if the tag is open already. An unwrapped object gets no tag, and as its openTag
// stays empty, WriteEndTag leaves it out too.
void XmlExport::WriteStartTag(ConversionObject& object) {
    if (!object.openTag.empty() || object.flags & StructProcessing::Unwrap) return;
    const std::string tag = NameToXml(object.texts[StructuredGi]);
    const bool isFirst = firstTag_.empty();
    if (isFirst) firstTag_ = tag;
    // Every object that isn't inline needs a parent here, even the first, because the parent is
    // asked before isFirst.
    if (!object.isInline && !object.parent->hasText && !isFirst) Append("\n");
    // Has no text of its own, but lets the bracket of a tag still open go out, so that begin falls
    // on the new one.
    Append("");
    object.begin = content_.size();
    Append('<' + tag +
           RestoreEntities(AttributesToXml(object.attributes), contents_.markup.entities));
    isTagOpen_ = true;
    // The closing bracket is still to come, hence the 1. If content_ holds 10 characters and "<p"
    // is added, begin is 10, the size 12 and the content starts at 13.
    object.contentBegin = content_.size() + 1;
    object.openTag = tag;
    // These have no content, so they are closed at once. That empties openTag, and a later end
    // event writes nothing.
    if (object.type == SwObjXRef || object.type == SwObjGraphic) WriteEndTag(object);
}

// As it was written at the begin, whatever a client has changed since.
void XmlExport::WriteEndTag(ConversionObject& object) {
    const std::string tag = std::exchange(object.openTag, {});
    if (tag.empty()) return;
    // The tag is still open, so nothing came between. This goes past Append, which would close the
    // tag first.
    if (std::exchange(isTagOpen_, false)) return void(content_ += "/>");
    // Must come before the end tag, as the content is taken to reach to the end of content_.
    ReferToEntities(object);
    if (object.endsInParagraph && !object.hasText) Append("\n");
    Append("</" + tag + '>');
}

// To be called once the item is written, since its span ends at the present size. Only items at
// the first or last place of an entity's use are known here.
void XmlExport::NoteItem(HostId item, size_t begin) {
    const auto known = entityEnds_.find(item);
    if (known == entityEnds_.end()) return;
    known->second = {Innermost()->element, begin, content_.size()};
    aroundEntities_.insert(Innermost()->element);
}

// Puts references in place of content that came from entities, for the element about to end. Inner
// elements end earlier, so their references are already in the text when the outer one is
// compared.
void XmlExport::ReferToEntities(const ConversionObject& around) {
    if (!aroundEntities_.contains(around.element) || !writeSettings.includeDtd) return;
    std::string written;
    size_t done = 0;  // up to here
    for (EntityUse& use : contents_.entityUses.all) {
        Span span{use.around, around.contentBegin, content_.size()};
        // Without an element that it fills, a use reaches from its first item to its last. If
        // these lie in different elements, around becomes 0 and the use is skipped below.
        if (!use.around) {
            const Span &first = entityEnds_[use.first], &last = entityEnds_[use.last];
            span = {first.around == last.around ? first.around : 0, first.begin, last.end};
        }
        if (span.around != around.element || span.begin < done || span.end <= span.begin) continue;
        const std::string xml = content_.substr(span.begin, span.end - span.begin);
        // A learning run records what each use looks like. In other runs, content that differs
        // from the record has been changed, so it stays written out.
        if (isLearning_) use.xml = xml;
        if (xml != use.xml) continue;
        // With "<p>to abcd now" and a span from 6 to 10 for the entity co, written becomes "<p>to
        // &co;" and done 10. The rest, " now", is added after the loop.
        written += content_.substr(done, span.begin - done) + '&' + NameToXml(use.name) + ';';
        done = span.end;
    }
    if (done) content_ = written + content_.substr(done);
}

void XmlExport::WriteItem(const ConversionText& item) {
    switch (item.kind) {
        case numericReference:
            // One decimal reference for each character: é gives &#233;.
            for (char32_t character : UnicodeOf(item.text))
                Append("&#" + std::to_string(static_cast<uint32_t>(character)) + ';');
            return;
        case namedReference:
        case entityReference:
            return Append(EntityText(item.text));
        default:
            return Append(TextToXml(item.text));
    }
}

// A reference. The entity is declared unless somebody else does it: an unknown one can't be.
std::string XmlExport::EntityText(const std::string& name) {
    const std::string xmlName = NameToXml(name);
    const std::string reference = '&' + xmlName + ';';
    const Contents& contents = DocumentContents();
    const std::string declaration = "<!ENTITY " + xmlName + ' ';
    const Object* format = contents.FindNamed(ObjectType::VarFmt, name);
    // The space at the end of the declaration keeps the name "ab" from matching "abc". Names with
    // a number sign are character references, which need none, and with an external DTD the
    // declaration is left to that.
    const bool isDeclared = !format || name.starts_with('#') || !docTypeSysId.empty() ||
                            contents.markup.subset.find(declaration) != std::string::npos ||
                            contents.markup.entities.find(' ' + name + ' ') != std::string::npos ||
                            declared_.find(declaration) != std::string::npos;
    if (isDeclared) return reference;
    // What the variable shows, wherever it stands: XML knows no building blocks.
    const auto& paragraph = static_cast<const Paragraph&>(*contents.First(ObjectType::Pgf));
    const std::string text = Describe(contents, paragraph, format->Text(Fmt));
    // The next use of the name finds this and adds no second declaration.
    declared_ += '\n' + declaration + '"' + EntityToXml(text) + "\">";
    return reference;
}

}  // namespace framemaker
