/*
 * Fills a document from XML in two steps: Read parses the bytes into source_.events and has to
 * succeed before Import walks them. Handle takes one event and answers the number of the next,
 * opening and closing conversion objects so that Innermost is the object in which the walk stands.
 * Events reach the client through Tell, and Convert makes the matching thing in the document when
 * it is called for an object. Begin and end events name each other by partner, an index into the
 * same list, so the code can look ahead or skip content.
 */
#include "standin/framemaker/structured/xml_import.h"

#include <algorithm>
#include <utility>

#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/instruction_spans.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructReadEvent;
using namespace StructReadObject;

bool XmlImport::Read(std::string_view bytes) {
    source_ = ReadXml(file, bytes, [this](const SourceEntity& entity, const std::string& path) {
        return client_.FindFile(*this, entity, path);
    });
    for (const auto& [place, text] : source_.warnings) LogConversion(place, text);
    if (!source_.error.empty()) {
        LogConversion(source_.errorFile + ':' + std::to_string(source_.errorLine), source_.error);
        return false;
    }
    declarations = source_.declarations;
    definitions_.emplace(DocumentContents(), source_.events);
    return true;
}

bool XmlImport::Import() {
    ConversionObject& session = Open(SrObjSession);
    TellOf(SrEvtBeginReader, session);
    ConversionObject& whole = Open(SrObjDocument);
    TellOf(SrEvtBeginDoc, whole);
    // Handle answers where to go on, which can be far ahead when the content of an element is
    // dropped. The walk also stops as soon as the import is no longer alive.
    for (size_t i = 0; i < source_.events.size() && IsAlive();) i = Handle(i);
    TellOf(SrEvtEndDoc, whole);
    while (Innermost() != &session) Close();
    TellOf(SrEvtEndReader, session);
    Close();
    if (!IsAlive()) return false;

    const std::pair<HostProperty, std::string> kept[] = {
        {StructuredApplication, application}, {XmlDocType, declarations.docType},
        {XmlPublicId, declarations.publicId}, {XmlSystemId, declarations.systemId},
        {XmlVersion, source_.version},        {XmlEncoding, source_.encoding},
    };
    // This local hides the member of the same name, so the path of the file is this->file below.
    Object& file = DocumentContents().file;
    for (auto& [property, text] : kept) file.Set(property, Value::String(text));
    file.Set(XmlStandAlone, Value::Integer(source_.standalone));
    Markup& markup = DocumentContents().markup;
    markup.subset = declarations.subset;
    // With the blank in front and one behind each name, every name stands between blanks: a and b
    // give " a b ".
    markup.entities = " ";
    for (const SourceEntity& entity : declarations.entities)
        if (entity.declaredIn != this->file && !entity.isParameter)
            markup.entities += entity.name + ' ';
    for (const std::string& name : declarations.unknownEntities) markup.entities += name + ' ';
    RestoreSpans(DocumentContents(), this->file);
    RefreshXRefs(DocumentContents());
    // A use is kept if it fills an element of its own, or if both its first and last item are
    // known.
    std::erase_if(entityUses_,
                  [](const EntityUse& use) { return !use.around && !(use.first && use.last); });
    DocumentContents().entityUses = {this->file, std::move(entityUses_)};
    return true;
}

// ---- Events ----

void XmlImport::Tell(const SourceEvent& source, ConversionObject& object) {
    if (!IsAlive()) return;
    // Events made by TellOf have no line, so the last known one stays for messages.
    if (source.line) line = source.line;
    // An end event has no attributes of its own; the client gets those of the begin event, found
    // through partner.
    const bool isEnd = source.type == SrEvtEndElement;
    std::vector<ConversionAttribute> attributes;
    for (const SourceAttribute& one :
         isEnd ? source_.events[source.partner].attributes : source.attributes)
        attributes.push_back({one.name, {one.value}, one.flags});
    const AttributeRecords records(attributes);
    // The event only points to the text and the records, so it holds good for this call and no
    // longer.
    const HostReadEvent event{source.type, source.text.c_str(), records.list};
    const int32_t answer = client_.Tell(*this, event, object);
    if (answer > 0) LogConversion(file + ':' + std::to_string(line), StructApiErrorText(answer));
}

ConversionObject& XmlImport::OpenFor(const SourceEvent& source, int32_t type,
                                     ConversionField field) {
    ConversionObject& object = Open(type);
    object.texts[field] = source.text;
    return object;
}

size_t XmlImport::Handle(size_t index) {
    const SourceEvent& source = source_.events[index];
    switch (source.type) {
        case SrEvtBeginElement:
            return BeginElement(index);
        case SrEvtEndElement:
            EndElement(source);
            break;
        case SrEvtBeginEntity:
            return BeginEntity(index);
        case SrEvtEndEntity:
            // The innermost object has to be the one that BeginEntity opened, so all that the
            // entity held must be closed by now.
            Tell(source, *Innermost());
            CloseItem();
            break;
        case SrEvtCData:
            if (source.text.empty()) break;
            Tell(source, OpenFor(source, SrObjText, FmText));
            CloseItem();
            break;
        case SrEvtPI:
        case SrEvtComment: {
            ConversionObject& object = OpenFor(source, SrObjMarker, FmText);
            const MarkerMarkup marker = source.type == SrEvtPI
                                            ? MarkerFromInstruction(source.text)
                                            : MarkerMarkup{commentMarker, source.text};
            object.properties[StructProperty::MarkerType] = marker.type;
            object.properties[StructProperty::Markertext] = marker.text;
            Tell(source, object);
            CloseItem();
            break;
        }
        default:
            // The two ends of a CDATA section are told as separate objects that close at once.
            // Close is used instead of CloseItem, so they never become the first or last item of
            // an entity.
            Tell(source, Open(SrObjCDataSection));
            Close();
    }
    return index + 1;
}

// Elements of tables mean something only there, and a table of another kind is no table here.
// Tables and footnotes in very many others are mere elements, too: whoever walks through a document
// takes a part of the stack for each text that is in another one.
int32_t XmlImport::TypeOf(size_t index) {
    constexpr int32_t mostTexts = 100;
    const std::vector<SourceEvent>& events = source_.events;
    const ElementKind& kind = KindOfElement(events[index].text);
    const int32_t type = kind.readObject;
    // Other vocabularies have elements of these names that refer in another way, or hold text.
    if (*kind.attribute) {
        const bool refers = std::ranges::count(events[index].attributes, kind.attribute,
                                               &SourceAttribute::name) != 0;
        // To refer, the element needs the attribute and must be empty: a begin event at 7 needs
        // its partner at 8.
        return refers && events[index].partner == index + 1 ? type : SrObjElement;
    }
    if (Innermost()->depth >= mostTexts && (type == SrObjTable || type == SrObjFootnote))
        return SrObjElement;
    const bool isInTable = TableAround() != nullptr;
    if (type == SrObjTable) return IsTable(index) ? type : static_cast<int32_t>(SrObjElement);
    if (isInTable && events[index].text == "title" && Innermost()->type == SrObjTable)
        return SrObjTableTitle;
    // Relies on the values from SrObjTableTitle to SrObjSpanSpec being exactly the parts of a
    // table, without a gap.
    const bool isPart = type >= SrObjTableTitle && type <= SrObjSpanSpec;
    return isPart && !isInTable ? static_cast<int32_t>(SrObjElement) : type;
}

// A table of the document has one group of columns, and no rows within a row.
bool XmlImport::IsTable(size_t index) const {
    const std::vector<SourceEvent>& events = source_.events;
    int32_t groups = 0;
    for (size_t i = index + 1; i < events[index].partner; ++i) {
        if (events[i].type != SrEvtBeginElement) continue;
        if (events[i].text == "entrytbl") return false;
        if (events[i].text == "tgroup") ++groups;
        // Jumps over a table within the table, whose tgroup would otherwise be counted for the
        // outer one.
        if (KindOfElement(events[i].text).readObject == SrObjTable) i = events[i].partner;
    }
    return groups == 1;
}

bool XmlImport::IsMereWrapper(size_t index) const {
    const std::vector<SourceEvent>& events = source_.events;
    int32_t elements = 0;
    for (size_t i = index + 1; i < events[index].partner; ++i) {
        if (events[i].type == SrEvtCData && !events[i].text.empty()) return false;
        if (events[i].type != SrEvtBeginElement) continue;
        ++elements;
        // Goes on behind the child, so only direct children count and text deeper down doesn't
        // matter.
        i = events[i].partner;
    }
    return elements == 1;
}

size_t XmlImport::BeginElement(size_t index) {
    const SourceEvent& source = source_.events[index];
    const TextObject* flow =
        FindTextObject(DocumentContents(), DocumentContents().file.Id(MainFlowInDoc));
    // True only while the flow has no uppermost element yet. An element a that holds just b isn't
    // needed, as b can take that place; with b and c in it, a is needed to hold both.
    isNeeded_ = flow && !flow->Id(HighestLevelElement) && !IsMereWrapper(index);
    const int32_t type = TypeOf(index);
    ConversionObject& object = OpenFor(source, type, ElementTag);
    if (KindOfElement(source.text).readObject == SrObjTable && type != SrObjTable)
        object.table = nullptr;
    object.isInline = source.isInline;
    object.texts[PrevStructuredGi] = previousTag_;
    for (const SourceAttribute& one : source.attributes)
        object.attributes.push_back({one.name, {one.value}, one.flags});
    SetPropertiesFromAttributes(object);
    if (type == SrObjTable) DescribeTable(object, index);
    if (source.text == "tgroup" && TableAround()) object.flags = StructProcessing::Unwrap;
    Tell(source, object);
    // The flags are read after Tell, when the client has had its turn. Dropping content goes to
    // the end event, not behind it, so that EndElement still closes the object.
    return object.flags & StructProcessing::DropContent ? source.partner : index + 1;
}

void XmlImport::DescribeTable(ConversionObject& object, size_t index) const {
    // The loop has no check for the end of the list: it counts on the tgroup that IsTable has
    // found.
    for (; source_.events[index].text != "tgroup"; ++index) {
    }
    for (const SourceAttribute& one : source_.events[index].attributes)
        if (one.name == "cols") object.properties[StructProperty::Columns] = one.value;
}

void XmlImport::EndElement(const SourceEvent& source) {
    ConversionObject& object = *Innermost();
    Tell(source, object);
    // Nothing is closed here then; Import closes what is left.
    if (!IsAlive()) return;
    previousTag_ = source.text;
    const bool isTable =
        object.type == SrObjTable && !tables_.empty() && tables_.back().Table() == object.object;
    if (isTable) {
        tables_.back().End();
        tables_.pop_back();
    }
    // Has to be read before CloseItem, after which the object is gone and Innermost is the parent.
    const bool wasParagraph = object.element && !object.isInline;
    CloseItem();
    if (Innermost()) Innermost()->endsInParagraph = wasParagraph;
}

// A mere text is a variable; markup comes as the events that follow.
size_t XmlImport::BeginEntity(size_t index) {
    const SourceEvent& source = source_.events[index];
    // Nothing stands between begin and end for a mere text, for an undeclared name, or for an
    // external entity whose file couldn't be read. All of these become variables.
    const bool isText = source.partner == index + 1;
    Tell(source, OpenFor(source, isText ? SrObjVariable : SrObjEntity, VariableName));
    const SourceEntity* entity = isText ? nullptr : declarations.FindEntity(source.text);
    if (entity && entity->isExternal) {
        // Both neighbours exist, because the parser records references only within an element. If
        // these are its begin and end, the entity is its whole content.
        const bool isAlone = source_.events[index - 1].type == SrEvtBeginElement &&
                             source_.events[source.partner + 1].type == SrEvtEndElement;
        ConversionObject& object = *Innermost();
        // An index and not a pointer, since entityUses_ grows while this object is open.
        object.entityUse = static_cast<int32_t>(entityUses_.size());
        entityUses_.push_back(
            {.name = source.text, .around = isAlone ? object.parent->element : 0, .xml = {}});
    }
    return index + 1;
}

// Closes the innermost object and hands its id on to the entity around it. With items 11, 12 and
// 13 in an entity, first stays 11 and last ends as 13.
void XmlImport::CloseItem() {
    const ConversionObject& object = *Innermost();
    ConversionObject* around = object.parent;
    HostId first = object.element ? object.element : object.object, last = first;
    // An entity within an entity stands for the range of its own items, so the outer range reaches
    // over them.
    if (object.entityUse >= 0) {
        first = entityUses_[object.entityUse].first;
        last = entityUses_[object.entityUse].last;
    }
    if (around && around->entityUse >= 0) {
        EntityUse& use = entityUses_[around->entityUse];
        if (!std::exchange(around->hasItems, true)) use.first = first;
        use.last = last;
    }
    Close();
}

// Without a current event, a living import or a main flow there is nowhere to put anything, and
// the answer is an error.
int32_t XmlImport::Convert(ConversionObject& object) {
    const auto* event = static_cast<const HostReadEvent*>(object.event);
    const bool isThere =
        event && IsAlive() && DocumentContents().Find(DocumentContents().file.Id(MainFlowInDoc));
    if (!isThere) return StructApiError::CommandFailure;
    switch (event->type) {
        case SrEvtBeginElement:
            hasBegun_ = true;
            // Asking twice makes nothing twice: an object that already has its element or host
            // object is left alone.
            return object.element || object.object ? 0 : Make(object);
        case SrEvtCData:
            return InsertText(object);
        case SrEvtBeginEntity:
            // An entity with markup makes nothing itself; its content follows as events of its
            // own.
            return object.type == SrObjVariable ? InsertVariable(object) : 0;
        case SrEvtPI:
        case SrEvtComment:
            return InsertMarker(object);
        default:
            return 0;
    }
}

}  // namespace framemaker
