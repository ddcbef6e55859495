#include "standin/framemaker/structured/xml_export.h"

#include <algorithm>
#include <utility>

#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/documents/tracked_changes.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/instruction_spans.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructWriteEvent;
using namespace StructWriteObject;

constexpr int32_t intoDeclarations = 1;

// ---- The whole ----

XmlExport::XmlExport(HostId document, const std::string& file, const std::string& name,
                     StructClient client)
    : Conversion(false, document, file), contents_(*FindContents(document)), client_(client) {
    const Object& saved = DocumentContents().file;
    application = !name.empty() ? name : saved.Text(StructuredApplication);
    if (application.empty()) application = saved.Text(XmlDocType);
    docTypeSysId = saved.Text(XmlSystemId);
    docTypePubId = saved.Text(XmlPublicId);
    // Elsewhere the references would lead to other files, or to none.
    if (IsSameFile(FullName("x", file), FullName("x", contents_.entityUses.file))) {
        for (const EntityUse& use : contents_.entityUses.all) {
            if (use.around) aroundEntities_.insert(use.around);
            for (HostId item : {use.first, use.last})
                if (item) entityEnds_[item] = {};
        }
    }
    if (saved.Text(XmlDocType).empty()) return;
    // Clients may ask what the document declares.
    const std::string type = NameToXml(saved.Text(XmlDocType));
    const std::string declared =
        DocTypeToXml(type, "", docTypeSysId, contents_.markup.subset) + '<' + type + "/>";
    declarations =
        ReadXml(saved.Text(Name), declared, [](const SourceEntity&, const std::string& path) {
            return path;
        }).declarations;
}

bool XmlExport::Export() {
    ConversionObject& session = Open(SwObjSession);
    TellOf(SwEvtBeginWriter, session);
    ConversionObject& whole = Open(SwObjDocument);
    TellOf(SwEvtBeginDoc, whole);
    if (IsAlive()) {
        Contents& contents = DocumentContents();
        const TextObject* flow = FindTextObject(contents, contents.file.Id(MainFlowInDoc));
        if (flow) WriteText(*flow);
    }
    TellOf(SwEvtEndDoc, whole);
    while (Innermost() != &session) Close();
    TellOf(SwEvtEndWriter, session);
    Close();
    return IsAlive();
}

void XmlExport::LearnEntities() {
    isLearning_ = true;
    Export();
    std::erase_if(contents_.entityUses.all, [](const EntityUse& use) { return use.xml.empty(); });
}

std::string XmlExport::Whole() const {
    const Contents& contents = DocumentContents();
    const Markup& markup = contents.markup;
    std::string xml = contents.file.Int(XmlUseBOM) ? "\xEF\xBB\xBF" : "";
    const int32_t standalone = contents.file.Int(XmlStandAlone);
    xml += "<?xml version=\"1.0\" encoding=\"UTF-8\"";
    if (standalone == HostConstant::XMLSTANDALONEYES) xml += " standalone=\"yes\"";
    if (standalone == HostConstant::XMLSTANDALONENO) xml += " standalone=\"no\"";
    xml += "?>\n" + markup.before;
    for (HostId condition : hidden_)
        if (const Object* found = contents.Find(condition)) xml += HiddenConditionToXml(*found);
    const std::string subset = markup.subset + declared_;
    const bool hasDocType = !contents.file.Text(XmlDocType).empty() || !subset.empty() ||
                            !docTypeSysId.empty() || !docTypePubId.empty();
    if (hasDocType && writeSettings.includeDtd)
        xml += DocTypeToXml(firstTag_, docTypePubId, docTypeSysId, subset) + '\n';
    return xml + content_ + '\n' + markup.after;
}

void XmlExport::Tell(HostWriteEvent event, ConversionObject& object) {
    if (!IsAlive()) return;
    const Object* element = DocumentContents().Find(object.element);
    const Value* attributes = element ? element->Find(AttributesEx) : nullptr;
    const Value kept = attributes ? *attributes : Value();
    event.element = object.element;
    event.object = event.object ? event.object : object.object;
    if (attributes) event.attributes = kept.Record().attributesEx;
    const int32_t answer = client_.Tell(*this, event, object);
    if (answer > 0) LogConversion(file, StructApiErrorText(answer));
}

void XmlExport::Append(std::string_view xml) {
    if (std::exchange(isTagOpen_, false)) content_ += '>';
    content_ += xml;
}

void XmlExport::Write(int32_t context, const std::string& xml) {
    context == intoDeclarations ? void(declared_ += xml) : Append(xml);
}

int32_t XmlExport::Scan(HostId id) {
    const Element* element = FindElement(DocumentContents(), id);
    if (!element || !element->begin) return FailStruct(StructApiError::InvalidValue);
    if (IsTransparent(*element))
        WriteText(static_cast<const TextObject&>(*element->root));
    else
        WriteFrom({element->begin, RangeOf(*element).begin.offset}, true);
    return 0;
}

// ---- Text ----

void XmlExport::WriteText(const TextObject& text) {
    if (text.first) WriteFrom({text.first, 0}, false);
}

namespace {

// After one that may have been deleted since.
Paragraph* NextParagraph(const TextObject& text, const Paragraph& previous) {
    if (previous.container) return previous.next;
    Paragraph* next = text.first;
    while (next && next->rank < previous.rank) next = next->next;
    return next;
}

}  // namespace

// A script may have deleted the end of an object, or moved it to where the export was before.
bool XmlExport::EndsBefore(HostId anchored, const Paragraph& paragraph) const {
    const auto* object = static_cast<const Anchored*>(DocumentContents().Find(anchored));
    const auto* last = object ? static_cast<const Paragraph*>(object->end) : nullptr;
    return !last || (last->container == paragraph.container && last->rank < paragraph.rank);
}
void XmlExport::CloseEnded(const Paragraph& paragraph) {
    if (skipped_ && EndsBefore(skipped_, paragraph)) skipped_ = 0;
    while (Innermost() != around_ && EndsBefore(Innermost()->element, paragraph)) EndObject();
}

void XmlExport::WriteFrom(Place begin, bool isElementOnly) {
    const ConversionObject* outside = std::exchange(around_, Innermost());
    std::unordered_set<HostId> begunOutside = std::exchange(begun_, {});
    std::vector<HostId> conditions = conditions_;
    if (!isElementOnly) conditions_.clear();
    auto* paragraph = static_cast<Paragraph*>(begin.holder);
    const TextObject& text = *paragraph->container;
    for (bool isOver = false; paragraph && !isOver;) {
        int32_t offset = paragraph == begin.holder ? begin.offset : 0;
        const std::vector<Run> runs = paragraph->runs.Copy(offset, paragraph->runs.Length());
        for (const Run& run : runs) {
            isOver = isOver || !IsAlive();
            if (!isOver) {
                WriteRun(*paragraph, offset, run);
                isOver = isElementOnly && Innermost() == around_;
            }
            offset += run.length;
        }
        if (isOver) break;
        paragraph = NextParagraph(text, *paragraph);
        if (paragraph) CloseEnded(*paragraph);
        if (paragraph && Innermost()->hasText && !skipped_) {
            TellOf(SwEvtEop, Open(SwObjRe));
            Close();
        }
    }
    while (Innermost() != around_) EndObject();
    ChangeConditions(isElementOnly ? conditions : std::vector<HostId>());
    conditions_ = std::move(conditions);
    around_ = outside;
    begun_ = std::move(begunOutside);
}

void XmlExport::WriteRun(const TextHolder& holder, int32_t offset, const Run& run) {
    using namespace TextItemType;
    Contents& contents = DocumentContents();
    const Object* object = contents.Find(run.object);
    if (skipped_) {
        const bool isEnd = run.object == skipped_ && IsEndItem(run.item);
        if (!isEnd) return;
        skipped_ = 0;
        if (run.item != ElementEnd) return;
    }
    if (run.item && !object) return;
    // The uppermost element has nothing around it.
    const bool isUppermost =
        HostTypeOf(run.object) == ObjectType::Element && !object->Id(ParentElement);
    if (IsDeletedText(contents, run.properties) && !isUppermost)
        lost_ = "the text that was deleted while changes are tracked: accept or reject that first";
    ChangeConditions(isUppermost ? std::vector<HostId>() : ConditionsOf(run.properties));
    switch (run.item) {
        case 0:
            return WriteCharacters(holder, offset, run);
        case ElementBegin:
            return BeginElement(static_cast<const Element&>(*object));
        case ElementEnd:
            return EndElement(static_cast<const Element&>(*object));
        case VarBegin:
            skipped_ = run.object;
            return WriteVariable(*object);
        case MarkerAnchor:
            return WriteMarker(*object);
        case TblAnchor:
            return WriteTable(static_cast<const TextObject&>(*object));
        case FnAnchor:
            return WriteFootnote(static_cast<const TextObject&>(*object));
        case FrameAnchor:
            return WriteReference(*object, "graphic");
        case XRefBegin:
            skipped_ = run.object;
            return WriteReference(*object, "xref");
        default:
            return;
    }
}

void XmlExport::WriteCharacters(const TextHolder& holder, int32_t offset, const Run& run) {
    if (run.text.empty()) return;
    ConversionObject& object = Open(SwObjText);
    object.content = {{plainText, run.text}};
    object.parent->hasText = true;
    const Value* tag = run.properties.Find(CharTag);
    Tell({.type = SwEvtText,
          .textObject = holder.id,
          .textOffset = offset,
          .element = 0,
          .attributes = {},
          .object = holder.id,
          .text = run.text.c_str(),
          .character = static_cast<uint8_t>(run.text[0]),
          .characterTag = tag ? tag->Record().text : ""},
         object);
    Close();
}

void XmlExport::ChangeConditions(std::vector<HostId> conditions) {
    const Contents& contents = DocumentContents();
    // Attributes hide elements again by themselves.
    std::erase_if(conditions, [&](HostId id) {
        const Object* condition = contents.Find(id);
        return !condition || condition->Text(Name) == hidingCondition;
    });
    auto write = [&](const std::vector<HostId>& ones, const std::vector<HostId>& others,
                     bool isBegin) {
        for (HostId id : ones)
            if (const Object* one = contents.Find(id); one && !std::ranges::count(others, id)) {
                Append(ConditionToXml(*one, isBegin));
                PropertyBag look;
                look.Set(InCond, Value::Ints({static_cast<int32_t>(id)}));
                if (IsHidden(contents, look)) hidden_.insert(id);
            }
    };
    write(conditions_, conditions, false);
    write(conditions, conditions_, true);
    conditions_ = std::move(conditions);
}

namespace {

std::string TextOfField(const Object& field) {
    const auto& anchored = static_cast<const Anchored&>(field);
    const HostTextRange range = RangeOf(anchored);
    const Runs& runs = anchored.begin->runs;
    const int32_t end = anchored.end == anchored.begin ? range.end.offset : runs.Length();
    std::string text;
    for (const Run& run : runs.Copy(range.begin.offset, end)) text += run.text;
    return text;
}

}  // namespace

void XmlExport::WriteVariable(const Object& variable) {
    const Object* format = DocumentContents().Find(variable.Id(VarFmt));
    ConversionObject& object = Open(SwObjVariable);
    object.object = variable.id;
    object.parent->hasText = true;
    const std::string name = format ? format->Text(Name) : "";
    const bool isReference = name.starts_with("#x") || IsXmlName(name);
    if (isReference && !(format && format->Int(SystemVar)) && writeSettings.includeDtd) {
        object.texts[EntityName] = name;
        object.content = {{entityReference, name}};
    } else {
        object.content = {{plainText, TextOfField(variable)}};
    }
    TellOf(SwEvtVariable, object);
    Close();
}

void XmlExport::WriteMarker(const Object& marker) {
    const Object* type = DocumentContents().Find(marker.Id(MarkerTypeId));
    const std::string typeName = type ? type->Text(Name) : "";
    ConversionObject& object = Open(typeName == instructionMarker ? SwObjPI
                                    : typeName == commentMarker   ? SwObjComment
                                                                  : SwObjMarker);
    object.object = marker.id;
    object.texts[ProcessingInstruction] = marker.Text(MarkerText);
    object.properties[StructProperty::MarkerType] = typeName;
    object.properties[StructProperty::Markertext] = marker.Text(MarkerText);
    const size_t begin = content_.size() + isTagOpen_;
    Tell({.type = SwEvtMarker, .text = object.texts[ProcessingInstruction].c_str()}, object);
    Close();
    NoteItem(marker.id, begin);
}

// ---- Elements ----

std::string XmlExport::TagOf(const Object* element) const {
    const Object* definition = element ? DocumentContents().Find(element->Id(ElementDef)) : nullptr;
    return definition ? definition->Text(Name) : "";
}

// The text of a footnote has an uppermost element of its own, which repeats the one outside.
bool XmlExport::IsTransparent(const Element& element) const {
    if (element.Id(ParentElement) || !element.root || element.root->Type() != ObjectType::Fn)
        return false;
    return TagOf(DocumentContents().Find(element.root->Id(PropertyCode::Element))) ==
           TagOf(&element);
}

WriteKind XmlExport::KindOf(const Element& element) const {
    HostObjectType object = HostTypeOf(element.Id(PropertyCode::Object));
    const bool isUppermost = !element.Id(ParentElement) && element.root;
    if (isUppermost && element.root->Type() == ObjectType::Tbl) return titleKind;
    if (isUppermost && element.root->Type() == ObjectType::Cell) object = ObjectType::Cell;
    return KindOfObject(object);
}

ConversionObject& XmlExport::BeginObject(const WriteKind& kind, const std::string& tag,
                                         const Object* element, bool isInline) {
    ConversionObject& object = Open(kind.type);
    object.texts[StructuredGi] = tag;
    object.isInline = isInline;
    object.endEvent = kind.end;
    if (element) {
        object.element = element->id;
        object.object = element->Id(PropertyCode::Object);
        object.attributes = AttributesOf(*element);
        begun_.insert(element->id);
    }
    return object;
}

void XmlExport::BeginElement(const Element& element) {
    // Its begin comes again when a script has deleted the paragraph in which it was.
    if (begun_.contains(element.id) || IsTransparent(element)) return;
    const WriteKind kind = KindOf(element);
    const Object* definition = DocumentContents().Find(element.Id(ElementDef));
    const HostTextRange range = RangeOf(element);
    const bool isAlone = IsFirstInParagraph({element.begin, range.begin.offset}) &&
                         IsLastInParagraph({element.end, range.end.offset});
    const bool isParagraph = isAlone && definition &&
                             (IsParagraphElement(DocumentContents(), *definition) ||
                              kind.type == SwObjTable || kind.type == SwObjGraphic);
    ConversionObject& object = BeginObject(kind, TagOf(&element), &element, !isParagraph);
    DescribeObject(object, element);
    Tell({.type = kind.begin, .textObject = element.begin->id}, object);
    if (!kind.end || object.flags & StructProcessing::DropContent)
        skipped_ = element.id;
    else if (const TextObject* table = FindTextObject(DocumentContents(), object.object);
             table && kind.type == SwObjTable)
        WriteTitle(*table);
}

// A script may have taken the begin away, or the end of an element within.
void XmlExport::EndElement(const Element& element) {
    if (!begun_.contains(element.id)) return;
    while (Innermost()->element != element.id) EndObject();
    EndObject();
}

bool XmlExport::TellBegin(int32_t type, ConversionObject& object) {
    TellOf(type, object);
    return !(object.flags & StructProcessing::DropContent);
}

void XmlExport::EndObject() {
    ConversionObject& object = *Innermost();
    if (object.endEvent) TellOf(object.endEvent, object);
    const bool isParagraph = !object.isInline;
    begun_.erase(object.element);
    const HostId element = object.element;
    const size_t begin = object.begin;
    Close();
    NoteItem(element, begin);
    Innermost()->endsInParagraph = isParagraph;
}

// The attribute that says where an object refers to.
void XmlExport::DescribeReference(ConversionObject& object) {
    const Contents& contents = DocumentContents();
    const std::string reference = KindOfElement(object.texts[StructuredGi]).attribute;
    auto set = [&](const std::string& value) {
        if (reference.empty()) return;
        if (ConversionAttribute* old = object.FindAttribute(reference))
            old->values = {value};
        else
            object.attributes.push_back({reference, {value}, StructAttributeFlag::ValueSpecified});
    };
    const Object* made = contents.Find(object.object);
    if (object.type == SwObjXRef && made) {
        if (made->Int(XRefSrcIsElem)) set(made->Text(XRefSrcText));
        object.content = {{plainText, TextOfField(*made)}};
    }
    if (object.type == SwObjGraphic && made) {
        const Object* inset = contents.Find(made->Id(FirstGraphicInFrame));
        const std::string shown = inset ? inset->Text(InsetFile) : "";
        const std::string written = object.AttributeValue(reference);
        if (!shown.empty() && (written.empty() || !IsSameFile(FullName(written, file), shown)))
            set(NameSeenFrom(file, shown));
    }
}

// The attributes that say the same as the object.
void XmlExport::DescribeObject(ConversionObject& object, const Element& element) {
    DescribeReference(object);
    if (object.type == SwObjTableCell) {
        object.object = element.root->id;
        DescribeCell(object, *element.root);
    }
    SetPropertiesFromAttributes(object);
    if (object.type == SwObjTable)
        std::erase_if(object.attributes, [](const ConversionAttribute& attribute) {
            return std::ranges::count(tableMarkup, attribute.name) != 0;
        });
}

// A picture or a cross-reference that a script has put into the text has no element.
void XmlExport::WriteReference(const Object& made, const std::string& tag) {
    const WriteKind& kind = KindOfObject(made.Type());
    ConversionObject& object = BeginObject(kind, tag, nullptr, true);
    object.object = made.id;
    DescribeReference(object);
    TellOf(kind.begin, object);
    EndObject();
}

// A footnote without an element around it has the usual one.
void XmlExport::WriteFootnote(const TextObject& footnote) {
    const bool hasElement = footnote.Id(PropertyCode::Element) || footnote.Id(HighestLevelElement);
    const WriteKind& kind = KindOfObject(ObjectType::Fn);
    if (hasElement || TellBegin(kind.begin, BeginObject(kind, "footnote", nullptr, true)))
        WriteText(footnote);
    if (!hasElement) EndObject();
}

}  // namespace framemaker
