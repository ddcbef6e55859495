#include "standin/framemaker/structured/reading.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "host/symbols/symbols.h"
#include "standin/framemaker/documents/editing.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/documents/fields.h"
#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/services.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/table_rows.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace StructReadEvent;
using namespace StructReadObject;

int32_t Number(const std::string& text, int32_t usual) {
    int32_t number = usual;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

// ---- Element definitions, made from what the file shows of its elements ----

class Definitions {
  public:
    Definitions(Contents& contents, const std::vector<SourceEvent>& events) : contents_(contents) {
        for (const SourceEvent& event : events) {
            if (event.type != SrEvtBeginElement) continue;
            Known& known = known_[event.text];
            known.isInline = event.isInline;
            for (const SourceAttribute& attribute : event.attributes)
                if (std::ranges::find(known.attributes, attribute.name, &SourceAttribute::name) ==
                    known.attributes.end())
                    known.attributes.push_back(attribute);
        }
    }

    const Object& Get(const std::string& tag, int32_t type) {
        Known& known = known_[tag];
        const Object* found = contents_.Find(known.definition);
        if (!found) found = contents_.FindNamed(ObjectType::ElementDef, tag);
        if (!found) found = &Make(tag, type, known);
        known.definition = found->id;
        return *found;
    }
    // Whether the definition says the same of an attribute that the file left out.
    bool IsUsual(const std::string& tag, const ConversionAttribute& attribute) const {
        auto known = known_.find(tag);
        if (known == known_.end() || attribute.flags & StructAttributeFlag::ValueSpecified)
            return false;
        auto usual =
            std::ranges::find(known->second.attributes, attribute.name, &SourceAttribute::name);
        return usual != known->second.attributes.end() && usual->value == attribute.Value();
    }

  private:
    struct Known {
        std::vector<SourceAttribute> attributes;
        bool isInline = false;
        HostId definition = 0;
    };

    Object& Make(const std::string& tag, int32_t type, const Known& known) {
        const HostId document = contents_.file.id;
        const HostId id = Services().NewNamedObject(document, ObjectType::ElementDef, tag.c_str());
        Object& made = *contents_.Find(id);
        made.Set(ElementDefType, Value::Integer(type));
        made.Set(ElementInCatalog, Value::Integer(1));
        if (contents_.FindNamed(ObjectType::PgfFmt, tag))
            made.Set(ElementPgfFormat, Value::String(tag));
        SetAttributes(made, known.attributes);
        if (!known.isInline) return made;
        const HostId rule = Services().NewSubObject(document, id, TextFmtRules);
        const HostId clause = Services().NewSubObject(document, rule, FmtRuleClauses);
        contents_.Find(clause)->Set(IsTextRange, Value::Integer(1));
        return made;
    }
    static void SetAttributes(Object& definition, const std::vector<SourceAttribute>& attributes) {
        std::vector<HostAttributeDef> definitions;
        std::vector<char*> usual;
        usual.reserve(attributes.size());  // its items are pointed to
        for (const SourceAttribute& attribute : attributes) {
            using namespace StructAttributeFlag;
            const int32_t type = attribute.flags & IsId      ? HostConstant::ATUNIQUEID
                                 : attribute.flags & IsIDRef ? HostConstant::ATUNIQUEIDREF
                                                             : HostConstant::ATSTRING;
            HostAttributeDef made{.name = const_cast<char*>(attribute.name.c_str()),
                                  .type = static_cast<uint32_t>(type)};
            usual.push_back(const_cast<char*>(attribute.value.c_str()));
            if (!(attribute.flags & ValueSpecified)) made.defaults = {1, &usual.back()};
            definitions.push_back(made);
        }
        HostTypedValue value{.type = DataType::AttributeDefs};
        value.attributeDefs = {static_cast<uint32_t>(definitions.size()), definitions.data()};
        definition.Set(AttributeDefs, Value::Of(value));
    }

    Contents& contents_;
    std::map<std::string, Known> known_;  // by tag
};

// ---- The import ----

class XmlImport final : public Conversion {
  public:
    XmlImport(HostId document, const std::string& file, const std::string& name)
        : Conversion(true, document, file) {
        application = name;
    }
    ~XmlImport() override { ForgetTableParts(document); }

    bool Read(std::string_view bytes);
    bool Import();
    int32_t Convert(ConversionObject& object) override;

  private:
    Contents& DocumentContents() const { return *FindContents(document); }

    void Tell(const SourceEvent& source, ConversionObject& object);
    void TellOf(int32_t type, ConversionObject& object) { Tell({.type = type}, object); }
    // An event that is over at once.
    ConversionObject& OpenFor(const SourceEvent& source, int32_t type, ConversionField field);

    // These answer the number of the next event.
    size_t Handle(size_t index);
    size_t BeginElement(size_t index);
    size_t BeginEntity(size_t index);
    void EndElement(const SourceEvent& source);

    int32_t TypeOf(size_t index) const;
    void DescribeTable(ConversionObject& object, size_t index) const;

    // The usual processing of each kind of object.
    int32_t Make(ConversionObject& object);
    Element& MakeElement(ConversionObject& object, int32_t definitionType);
    void MakeTable(ConversionObject& object);
    void MakeTablePart(ConversionObject& object);
    HostId MakeRoot(ConversionObject& object, int32_t definitionType);
    void MakeCell(ConversionObject& object);
    void MakeTitle(ConversionObject& object);
    void MakeFootnote(ConversionObject& object);
    void MakeXRef(ConversionObject& object);
    void MakeGraphic(ConversionObject& object);
    void KeepTableMarkup(ConversionObject& object);
    int32_t InsertText(ConversionObject& object);
    int32_t InsertVariable(ConversionObject& object);
    int32_t InsertMarker(ConversionObject& object);

    Place PlaceFor(ConversionObject& object);
    Place EndOfContent(ConversionObject* around);
    void SetAttributes(Object& element, const ConversionObject& object);
    HostId MakeTextlessElement(const ConversionObject& object, int32_t definitionType,
                               HostId ofObject);
    // Makes the object that an element stands for, and links the two.
    HostId AttachObject(ConversionObject& object, HostId made);
    ConversionObject* TableAround() const { return FindOfType(SrObjTable); }

    StructClient client_;
    XmlSource source_;
    std::optional<Definitions> definitions_;
    std::vector<TableImport> tables_;  // that are open, the inner one last
    std::map<std::string, std::pair<std::string, std::string>> spans_;  // names of columns
    std::string previousTag_;
    bool hasBegun_ = false;  // the uppermost element
};

bool XmlImport::Read(std::string_view bytes) {
    source_ = ReadXml(file, bytes, [this](const std::string& entity, const std::string& path) {
        return client_.FindFile(*this, entity, path);
    });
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
    if (IsAlive()) TellOf(SrEvtBeginDoc, whole);
    for (size_t i = 0; i < source_.events.size() && IsAlive();) i = Handle(i);
    if (IsAlive()) TellOf(SrEvtEndDoc, whole);
    while (Innermost() != &session) Close();
    if (IsAlive()) TellOf(SrEvtEndReader, session);
    Close();
    if (!IsAlive()) return false;

    const std::pair<HostProperty, std::string> kept[] = {
        {StructuredApplication, application}, {XmlDocType, declarations.docType},
        {XmlPublicId, declarations.publicId}, {XmlSystemId, declarations.systemId},
        {XmlVersion, source_.version},        {XmlEncoding, source_.encoding},
    };
    Object& file = DocumentContents().file;
    for (auto& [property, text] : kept) file.Set(property, Value::String(text));
    file.Set(XmlStandAlone, Value::Integer(source_.standalone));
    DocumentContents().markup.subset = declarations.subset;
    RefreshXRefs(DocumentContents());
    return true;
}

// ---- Events ----

void XmlImport::Tell(const SourceEvent& source, ConversionObject& object) {
    if (source.line) line = source.line;
    const bool isEnd = source.type == SrEvtEndElement;
    std::vector<ConversionAttribute> attributes;
    for (const SourceAttribute& one :
         isEnd ? source_.events[source.partner].attributes : source.attributes)
        attributes.push_back({one.name, {one.value}, one.flags});
    const AttributeRecords records(attributes);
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
            Tell(source, *Innermost());
            Close();
            break;
        case SrEvtCData:
            if (source.text.empty()) break;
            Tell(source, OpenFor(source, SrObjText, FmText));
            Close();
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
            Close();
            break;
        }
        default:
            Tell(source, Open(SrObjCDataSection));
            Close();
    }
    return index + 1;
}

// Elements of tables mean something only there, and a table of another kind is no table here.
int32_t XmlImport::TypeOf(size_t index) const {
    const std::vector<SourceEvent>& events = source_.events;
    const int32_t type = KindOfElement(events[index].text).readObject;
    const bool isInTable = TableAround() != nullptr;
    if (type == SrObjTable) {
        for (size_t i = index + 1; i < events[index].partner; ++i) {
            if (events[i].type != SrEvtBeginElement) continue;
            if (events[i].text == "tgroup") return type;
            i = events[i].partner;
        }
        return SrObjElement;
    }
    if (isInTable && events[index].text == "title" && Innermost()->type == SrObjTable)
        return SrObjTableTitle;
    const bool isPart = type >= SrObjTableTitle && type <= SrObjSpanSpec;
    return isPart && !isInTable ? static_cast<int32_t>(SrObjElement) : type;
}

size_t XmlImport::BeginElement(size_t index) {
    const SourceEvent& source = source_.events[index];
    const int32_t type = TypeOf(index);
    ConversionObject& object = OpenFor(source, type, ElementTag);
    object.isInline = source.isInline;
    object.texts[PrevStructuredGi] = previousTag_;
    for (const SourceAttribute& one : source.attributes)
        object.attributes.push_back({one.name, {one.value}, one.flags});
    SetPropertiesFromAttributes(object);
    if (type == SrObjTable) DescribeTable(object, index);
    if (source.text == "tgroup" && TableAround()) object.flags = StructProcessing::Unwrap;
    Tell(source, object);
    return object.flags & StructProcessing::DropContent ? source.partner : index + 1;
}

void XmlImport::DescribeTable(ConversionObject& object, size_t index) const {
    for (; source_.events[index].text != "tgroup"; ++index) {
    }
    for (const SourceAttribute& one : source_.events[index].attributes)
        if (one.name == "cols") object.properties[StructProperty::Columns] = one.value;
}

void XmlImport::EndElement(const SourceEvent& source) {
    ConversionObject& object = *Innermost();
    Tell(source, object);
    if (!IsAlive()) return;
    previousTag_ = source.text;
    const bool isTable =
        object.type == SrObjTable && !tables_.empty() && tables_.back().Table() == object.object;
    if (isTable) {
        tables_.back().End();
        tables_.pop_back();
    }
    const bool wasParagraph = object.element && !object.isInline;
    Close();
    if (Innermost()) Innermost()->endsInParagraph = wasParagraph;
}

// A mere text is a variable; markup comes as the events that follow.
size_t XmlImport::BeginEntity(size_t index) {
    const SourceEvent& source = source_.events[index];
    const bool isText = source.partner == index + 1;
    Tell(source, OpenFor(source, isText ? SrObjVariable : SrObjEntity, VariableName));
    return index + 1;
}

int32_t XmlImport::Convert(ConversionObject& object) {
    const auto* event = static_cast<const HostReadEvent*>(object.event);
    if (!event || !IsAlive()) return StructApiError::CommandFailure;
    switch (event->type) {
        case SrEvtBeginElement:
            hasBegun_ = true;
            return object.element || object.object ? 0 : Make(object);
        case SrEvtCData:
            return InsertText(object);
        case SrEvtBeginEntity:
            return object.type == SrObjVariable ? InsertVariable(object) : 0;
        case SrEvtPI:
        case SrEvtComment:
            return InsertMarker(object);
        default:
            return 0;
    }
}

// ---- Places ----

// Behind all that the innermost element holds, so that scripts may change what is there already.
Place XmlImport::EndOfContent(ConversionObject* around) {
    Contents& contents = DocumentContents();
    HostId text = contents.file.Id(MainFlowInDoc);
    for (; around; around = around->parent) {
        if (around->text) {
            text = around->text;
            break;
        }
        const Element* element = FindElement(contents, around->element);
        if (element && element->begin) return ContentEnd(*element);
    }
    const TextObject* container = FindTextObject(contents, text);
    if (!container) return {};
    const Element* root = FindElement(contents, container->Id(HighestLevelElement));
    if (root) return ContentEnd(*root);
    return {container->last, container->last->runs.Length()};
}

Place XmlImport::PlaceFor(ConversionObject& object) {
    constexpr int32_t amongElements = 3, marker = 4;
    const HostInsertLocation& wanted = object.insertLocation;
    Contents& contents = DocumentContents();
    if (object.isPlaced && wanted.kind == amongElements) {
        Place place = ToPlace(contents, {wanted.object, wanted.child, wanted.offset});
        if (place.holder) return place;
    }
    if (object.isPlaced && wanted.kind == marker) {
        Object* found = contents.Find(wanted.object);
        if (found && found->Type() == ObjectType::Marker) {
            const HostTextRange range = RangeOf(static_cast<Anchored&>(*found));
            return FindPlace(contents, range.end);
        }
    }
    return EndOfContent(object.parent);
}

// ---- Elements ----

void XmlImport::SetAttributes(Object& element, const ConversionObject& object) {
    std::vector<ConversionAttribute> set = object.attributes;
    std::erase_if(set, [&](const ConversionAttribute& attribute) {
        return definitions_->IsUsual(object.texts.at(ElementTag), attribute);
    });
    if (!set.empty()) StoreAttributes(element, set);
}

Element& XmlImport::MakeElement(ConversionObject& object, int32_t definitionType) {
    Contents& contents = DocumentContents();
    const Object& definition = definitions_->Get(object.texts[ElementTag], definitionType);
    Element& element = InsertElement(contents, definition, PlaceFor(object), !object.isInline);
    SetAttributes(element, object);
    object.element = element.id;
    return element;
}

HostId XmlImport::MakeTextlessElement(const ConversionObject& object, int32_t definitionType,
                                      HostId ofObject) {
    Contents& contents = DocumentContents();
    const Object& definition = definitions_->Get(object.texts.at(ElementTag), definitionType);
    auto& element = contents.Make<Element>(ObjectType::Element);
    element.Set(ElementDef, Value::Id(definition.id));
    element.Set(PropertyCode::Object, Value::Id(ofObject));
    SetAttributes(element, object);
    return element.id;
}

HostId XmlImport::AttachObject(ConversionObject& object, HostId made) {
    Contents& contents = DocumentContents();
    if (!made) return 0;
    contents.Find(made)->Set(PropertyCode::Element, Value::Id(object.element));
    contents.Find(object.element)->Set(PropertyCode::Object, Value::Id(made));
    return object.object = made;
}

HostTextLocation LocationIn(const Element& element) {
    const Place place = ContentBegin(element);
    return {place.holder->id, place.offset};
}

int32_t XmlImport::Make(ConversionObject& object) {
    const bool isUnwrapped = object.flags & StructProcessing::Unwrap;
    switch (object.type) {
        case SrObjTable:
            if (!isUnwrapped) MakeTable(object);
            return 0;
        case SrObjTableHeading:
        case SrObjTableBody:
        case SrObjTableFooting:
        case SrObjTableRow:
            MakeTablePart(object);
            return 0;
        case SrObjTableCell:
            MakeCell(object);
            return 0;
        case SrObjTableTitle:
            MakeTitle(object);
            return 0;
        case SrObjColSpec:
        case SrObjSpanSpec:
            KeepTableMarkup(object);
            return 0;
        case SrObjFootnote:
            if (!isUnwrapped) MakeFootnote(object);
            return 0;
        case SrObjXRef:
            if (!isUnwrapped) MakeXRef(object);
            return 0;
        case SrObjGraphic:
            if (!isUnwrapped) MakeGraphic(object);
            return 0;
        default:
            if (object.texts[ElementTag] == "tgroup" && TableAround()) KeepTableMarkup(object);
            if (!isUnwrapped) MakeElement(object, HostConstant::FOCONTAINER);
            return 0;
    }
}

// ---- Tables ----

void XmlImport::MakeTable(ConversionObject& object) {
    constexpr int32_t mostColumns = 255;
    const int32_t columns = Number(object.properties[StructProperty::Columns], 1);
    const Element& element = MakeElement(object, HostConstant::FOTBL);
    tables_.emplace_back(document, object.properties[StructProperty::TableFormat],
                         LocationIn(element), std::clamp(columns, 1, mostColumns));
    AttachObject(object, tables_.back().Table());
}

// Column specifications and the attributes of the group have no place of their own: they stay with
// the table's element, as they stand in the file.
void XmlImport::KeepTableMarkup(ConversionObject& object) {
    const ConversionObject* around = TableAround();
    Object* element = around ? DocumentContents().Find(around->element) : nullptr;
    if (!element || tables_.empty()) return;
    const int32_t number = AddTableMarkup(*element, object, object.texts[ElementTag]);
    using namespace StructProperty;
    std::map<int32_t, std::string>& said = object.properties;
    if (object.type == SrObjColSpec)
        tables_.back().NameColumn(said[ColName], Number(said[ColNum], number) - 1);
    if (object.type == SrObjSpanSpec) spans_[said[SpanName]] = {said[NameStart], said[NameEnd]};
}

void XmlImport::MakeTablePart(ConversionObject& object) {
    struct Part {
        int32_t type;
        int32_t rowType;
        int32_t definition;
        HostProperty element;
    };
    using namespace HostConstant;
    constexpr Part parts[] = {
        {SrObjTableHeading, ROWHEADING, FOTBLHEADING, TblHeaderElement},
        {SrObjTableBody, ROWBODY, FOTBLBODY, TblBodyElement},
        {SrObjTableFooting, ROWFOOTING, FOTBLFOOTING, TblFooterElement},
    };
    if (tables_.empty()) return;
    TableImport& table = tables_.back();
    Contents& contents = DocumentContents();
    for (const Part& part : parts) {
        if (part.type != object.type) continue;
        table.BeginPart(part.rowType);
        object.object = table.Table();
        object.element = MakeTextlessElement(object, part.definition, table.Table());
        contents.Find(table.Table())->Set(part.element, Value::Id(object.element));
        return;
    }
    object.object = table.BeginRow();
    Object* row = contents.Find(object.object);
    if (!row) return;
    object.element = MakeTextlessElement(object, FOTBLROW, row->id);
    row->Set(PropertyCode::Element, Value::Id(object.element));
}

// The uppermost element of the text that begins with the object.
HostId XmlImport::MakeRoot(ConversionObject& object, int32_t definitionType) {
    Contents& contents = DocumentContents();
    const Object& definition = definitions_->Get(object.texts[ElementTag], definitionType);
    TextObject& text = *FindTextObject(contents, object.text);
    Element& element = InsertElement(contents, definition, {text.first, 0}, true);
    SetAttributes(element, object);
    object.element = element.id;
    if (text.Type() == ObjectType::Cell) text.Set(PropertyCode::Element, Value::Id(element.id));
    return element.id;
}

void XmlImport::MakeCell(ConversionObject& object) {
    if (tables_.empty()) return;
    using namespace StructProperty;
    std::map<int32_t, std::string>& said = object.properties;
    std::string first = said[NameStart].empty() ? said[ColName] : said[NameStart];
    std::string last = said[NameEnd];
    if (auto span = spans_.find(said[SpanName]); span != spans_.end())
        std::tie(first, last) = span->second;
    const int32_t rows = std::max(Number(said[MoreRows], 0), 0) + 1;
    object.object = object.text = tables_.back().AddCell(first, last, rows);
    if (!object.text || object.flags & StructProcessing::Unwrap) return;
    MakeRoot(object, HostConstant::FOTBLCELL);
}

void XmlImport::MakeTitle(ConversionObject& object) {
    if (tables_.empty()) return;
    Contents& contents = DocumentContents();
    TextObject* table = FindTextObject(contents, TableAround()->object);
    if (!table) return;
    if (!table->first) AddParagraph(contents, *table, nullptr);
    table->Set(TblTitlePosition, Value::Integer(HostConstant::TBLTITLEABOVE));
    object.object = object.text = table->id;
    const HostId element = MakeRoot(object, HostConstant::FOTBLTITLE);
    contents.Find(object.object)->Set(TblTitleElement, Value::Id(element));
}

// ---- Other objects ----

// The text of a footnote has an uppermost element of its own, of the same kind.
void XmlImport::MakeFootnote(ConversionObject& object) {
    object.isInline = true;
    const Element& element = MakeElement(object, HostConstant::FOFOOTNOTE);
    const HostId made = Services().NewAnchoredObject(document, ObjectType::Fn, LocationIn(element));
    if (!AttachObject(object, made)) return;
    object.text = made;
    Contents& contents = DocumentContents();
    TextObject& footnote = *FindTextObject(contents, made);
    const Object& definition =
        definitions_->Get(object.texts[ElementTag], HostConstant::FOFOOTNOTE);
    InsertElement(contents, definition, {footnote.first, 0}, true);
}

void XmlImport::MakeXRef(ConversionObject& object) {
    object.isInline = true;
    const Element& element = MakeElement(object, HostConstant::FOXREF);
    Contents& contents = DocumentContents();
    const std::string& wanted = object.properties[StructProperty::XRefFormat];
    const Object* format = contents.FindNamed(ObjectType::XRefFmt, wanted);
    if (!format) format = contents.First(ObjectType::XRefFmt);
    if (!format) return;
    const HostId made = Services().NewAnchoredFormattedObject(
        document, ObjectType::XRef, format->Text(Name).c_str(), LocationIn(element));
    if (!AttachObject(object, made)) return;
    Object& xref = *contents.Find(made);
    xref.Set(XRefSrcIsElem, Value::Integer(1));
    xref.Set(
        XRefSrcText,
        Value::String(object.AttributeValue(KindOfElement(object.texts[ElementTag]).attribute)));
}

void XmlImport::MakeGraphic(ConversionObject& object) {
    const Element& element = MakeElement(object, HostConstant::FOGRAPHIC);
    const HostId frame =
        Services().NewAnchoredObject(document, ObjectType::AFrame, LocationIn(element));
    if (!AttachObject(object, frame)) return;
    const std::string name =
        object.AttributeValue(KindOfElement(object.texts[ElementTag]).attribute);
    const HostId inset = Services().NewGraphicObject(document, ObjectType::Inset, frame);
    if (inset) DocumentContents().Find(inset)->Set(InsetFile, Value::String(FullName(name, file)));
}

// ---- Text ----

int32_t XmlImport::InsertText(ConversionObject& object) {
    Contents& contents = DocumentContents();
    Place place = PlaceFor(object);
    if (!place.holder) return StructApiError::CouldNotWriteToDocument;
    // Text after a paragraph begins another one.
    if (object.parent && std::exchange(object.parent->endsInParagraph, false))
        place = {&SplitParagraph(contents, static_cast<Paragraph&>(*place.holder), place.offset),
                 0};
    PropertyBag look = place.holder->runs.PropertiesOfNewText(place.offset);
    if (const std::string& format = object.texts[CharFormat]; !format.empty())
        look.Set(CharTag, Value::String(format));
    const std::string& text = object.texts[FmText];
    if (!text.empty()) InsertRuns(contents, place, {Run::Of(text, look)});
    return 0;
}

int32_t XmlImport::InsertVariable(ConversionObject& object) {
    const std::string& name = object.texts[VariableName];
    const Place place = PlaceFor(object);
    if (!place.holder || name.empty()) return StructApiError::InvalidValue;
    Contents& contents = DocumentContents();
    if (!contents.FindNamed(ObjectType::VarFmt, name)) {
        const SourceEntity* entity = declarations.FindEntity(name);
        const bool hasText = entity && !entity->isExternal;
        const std::string text = hasText          ? NameFromXml(entity->text)
                                 : name[0] == '#' ? "?"
                                                  : '&' + name + ';';
        const HostId format = Services().NewNamedObject(document, ObjectType::VarFmt, name.c_str());
        if (format) contents.Find(format)->Set(Fmt, Value::String(text));
    }
    object.object = Services().NewAnchoredFormattedObject(document, ObjectType::Var, name.c_str(),
                                                          {place.holder->id, place.offset});
    return object.object ? 0 : StructApiError::CouldNotWriteToDocument;
}

// Before and after the uppermost element there is no text to put them in.
int32_t XmlImport::InsertMarker(ConversionObject& object) {
    Contents& contents = DocumentContents();
    const std::string& type = object.properties[StructProperty::MarkerType];
    const std::string& text = object.properties[StructProperty::Markertext];
    if (!FindOfType(SrObjElement)) {
        std::string& around = hasBegun_ ? contents.markup.after : contents.markup.before;
        around += MarkerToXml(type, text) + '\n';
        return 0;
    }
    const Place place = PlaceFor(object);
    if (!place.holder) return StructApiError::CouldNotWriteToDocument;
    const Object* markerType = contents.FindNamed(ObjectType::MarkerType, type);
    const HostId typeId =
        markerType ? markerType->id
                   : Services().NewNamedObject(document, ObjectType::MarkerType, type.c_str());
    object.object = Services().NewAnchoredObject(document, ObjectType::Marker,
                                                 {place.holder->id, place.offset});
    if (!object.object) return StructApiError::CouldNotWriteToDocument;
    contents.Find(object.object)->Set(MarkerTypeId, Value::Id(typeId));
    contents.Find(object.object)->Set(MarkerText, Value::String(text));
    return 0;
}

// The type of the document or, without one, its uppermost element.
std::string FirstName(std::string_view xml) {
    constexpr std::string_view docType = "!DOCTYPE", blanks = " \t\r\n", ends = " \t\r\n/>[";
    for (size_t at = xml.find('<'); at != xml.npos; at = xml.find('<', at + 1)) {
        std::string_view tag = xml.substr(at + 1);
        if (tag.starts_with(docType))
            tag.remove_prefix(std::min(tag.find_first_not_of(blanks, docType.size()), tag.size()));
        else if (tag.starts_with('!') || tag.starts_with('?'))
            continue;
        return std::string(tag.substr(0, tag.find_first_of(ends)));
    }
    return {};
}

}  // namespace

HostId DocumentFromXml(const std::string& file, std::string_view bytes,
                       const std::string& application) {
    HostPageLayout layout = UsualPageLayout();
    layout.visible = false;
    UnfinishedFile unfinished(NewDocument(layout));
    const HostId id = unfinished.Id();
    SessionObjects().Find(id)->Set(DocIsModified, Value::Integer(1));
    XmlImport import(id, file, application.empty() ? FirstName(FileToUtf8(bytes)) : application);
    if (!import.Read(bytes)) return Fail(HostErrors::BadFileType), 0;
    if (!import.Import()) return Fail(HostErrors::CanceledByClient), 0;
    return unfinished.Finish();
}

}  // namespace framemaker
