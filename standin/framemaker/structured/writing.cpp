#include "standin/framemaker/structured/writing.h"

#include <algorithm>

#include "host/symbols/symbols.h"
#include "hostkit/encodings.h"
#include "standin/framemaker/documents/anchors.h"
#include "standin/framemaker/documents/characters.h"
#include "standin/framemaker/documents/elements.h"
#include "standin/framemaker/files/disk.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/client_events.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/element_kinds.h"
#include "standin/framemaker/structured/xml_characters.h"

namespace framemaker {

namespace {

using namespace PropertyCode;
using namespace StructWriteEvent;
using namespace StructWriteObject;

constexpr int32_t intoDeclarations = 1;

// What an element is when it stands for an object, and the events at its begin and end.
struct WriteKind {
    HostObjectType object;  // 0 for containers
    int32_t type;           // of StructWriteObject
    int32_t begin;
    int32_t end;  // 0 for elements without content
};
constexpr WriteKind kinds[] = {
    {0, SwObjElement, SwEvtBeginElement, SwEvtEndElement},
    {ObjectType::Tbl, SwObjTable, SwEvtBeginTable, SwEvtEndTable},
    {ObjectType::Cell, SwObjTableCell, SwEvtBeginTableCell, SwEvtEndTableCell},
    {ObjectType::Fn, SwObjFootnote, SwEvtBeginFootnote, SwEvtEndFootnote},
    {ObjectType::XRef, SwObjXRef, SwEvtXRef, 0},
    {ObjectType::AFrame, SwObjGraphic, SwEvtGraphic, 0},
};
constexpr WriteKind titleKind{0, SwObjTableTitle, SwEvtBeginTableTitle, SwEvtEndTableTitle};

struct PartKind {
    int32_t part;  // of StructTablePart
    int32_t rowType;
    HostProperty element;
    const char* tag;
    WriteKind kind;
};
constexpr PartKind partKinds[] = {
    {StructTablePart::Heading,
     HostConstant::ROWHEADING,
     TblHeaderElement,
     "thead",
     {0, SwObjTableHeading, SwEvtBeginTableHeading, SwEvtEndTableHeading}},
    {StructTablePart::Footing,
     HostConstant::ROWFOOTING,
     TblFooterElement,
     "tfoot",
     {0, SwObjTableFooting, SwEvtBeginTableFooting, SwEvtEndTableFooting}},
    {StructTablePart::Body,
     HostConstant::ROWBODY,
     TblBodyElement,
     "tbody",
     {0, SwObjTableBody, SwEvtBeginTableBody, SwEvtEndTableBody}},
};
constexpr WriteKind rowKind{0, SwObjTableRow, SwEvtBeginTableRow, SwEvtEndTableRow};

class XmlExport final : public Conversion {
  public:
    XmlExport(HostId document, const std::string& file, const std::string& name)
        : Conversion(false, document, file) {
        const Object& saved = DocumentContents().file;
        application = !name.empty() ? name : saved.Text(StructuredApplication);
        if (application.empty()) application = saved.Text(XmlDocType);
        docTypeSysId = saved.Text(XmlSystemId);
        docTypePubId = saved.Text(XmlPublicId);
    }

    bool Export();
    std::string Whole() const;

    int32_t Convert(ConversionObject& object) override;
    void Write(int32_t context, const std::string& xml) override;
    int32_t Scan(HostId element) override;

  private:
    Contents& DocumentContents() const { return *FindContents(document); }

    int32_t Tell(HostWriteEvent event, ConversionObject& object);
    void TellOf(int32_t type, ConversionObject& object) { Tell({.type = type}, object); }

    void WriteText(const TextObject& text);
    void WriteBetween(Place begin, Place end);
    void WriteRun(const TextHolder& holder, int32_t offset, const Run& run);
    void WriteCharacters(const TextHolder& holder, int32_t offset, const Run& run);
    void WriteVariable(const Object& variable);
    void WriteMarker(const Object& marker);
    void WriteFootnote(const TextObject& footnote);

    void BeginElement(const Element& element);
    void EndElement(const Element& element);
    WriteKind KindOf(const Element& element) const;
    bool IsTransparent(const Element& element) const;
    ConversionObject& BeginObject(const WriteKind& kind, const std::string& tag,
                                  const Object* element, bool isInline);
    void EndObject(const WriteKind& kind);
    void DescribeObject(ConversionObject& object, const Element& element);

    void WriteTable(const TextObject& table);
    void WriteTitle(const TextObject& table);
    void WriteColumns(const Object& table);
    void WriteTablePart(const Object& table, const PartKind& part);
    void WriteRow(const Object& row);
    void DescribeCell(ConversionObject& object, const Object& cell);
    std::vector<std::string> ColumnNames(const Object& table) const;

    // The usual processing.
    void WriteStartTag(ConversionObject& object);
    void WriteEndTag(ConversionObject& object);
    void WriteItem(const ConversionText& item);
    std::string EntityText(const std::string& variable);

    void Append(std::string_view xml);
    std::string TagOf(const Object* element) const;

    StructClient client_;
    std::string content_;
    std::string declared_;  // beside what the document declares already
    std::string firstTag_;
    bool isTagOpen_ = false;  // its end depends on whether something follows
    HostId skipped_ = 0;      // the element or field whose content isn't written
};

// ---- The whole ----

bool XmlExport::Export() {
    ConversionObject& session = Open(SwObjSession);
    TellOf(SwEvtBeginWriter, session);
    ConversionObject& whole = Open(SwObjDocument);
    if (IsAlive()) TellOf(SwEvtBeginDoc, whole);
    if (IsAlive()) {
        Contents& contents = DocumentContents();
        WriteText(*FindTextObject(contents, contents.file.Id(MainFlowInDoc)));
    }
    if (IsAlive()) TellOf(SwEvtEndDoc, whole);
    while (Innermost() != &session) Close();
    if (IsAlive()) TellOf(SwEvtEndWriter, session);
    Close();
    return IsAlive();
}

std::string XmlExport::Whole() const {
    const Contents& contents = DocumentContents();
    const Markup& markup = contents.markup;
    std::string xml = contents.file.Int(XmlUseBOM) ? "\xEF\xBB\xBF" : "";
    xml += "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n" + markup.before;
    const std::string subset = markup.subset + declared_;
    const bool hasDocType = !contents.file.Text(XmlDocType).empty() || !subset.empty();
    if (hasDocType && writeSettings.includeDtd) {
        xml += "<!DOCTYPE " + firstTag_;
        const std::string systemId = '"' + ValueToXml(docTypeSysId) + '"';
        if (!docTypePubId.empty())
            xml += " PUBLIC \"" + ValueToXml(docTypePubId) + "\" " + systemId;
        else if (!docTypeSysId.empty())
            xml += " SYSTEM " + systemId;
        if (!subset.empty()) xml += " [" + subset + "]";
        xml += ">\n";
    }
    return xml + content_ + '\n' + markup.after;
}

int32_t XmlExport::Tell(HostWriteEvent event, ConversionObject& object) {
    const Object* element = DocumentContents().Find(object.element);
    const Value* attributes = element ? element->Find(AttributesEx) : nullptr;
    const Value kept = attributes ? *attributes : Value();
    event.element = object.element;
    event.object = event.object ? event.object : object.object;
    if (attributes) event.attributes = kept.Record().attributesEx;
    const int32_t answer = client_.Tell(*this, event, object);
    if (answer > 0) LogConversion(file, StructApiErrorText(answer));
    return answer;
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
    const HostTextRange range = RangeOf(*element);
    WriteBetween({element->begin, range.begin.offset}, {element->end, range.end.offset});
    return 0;
}

// ---- Text ----

void XmlExport::WriteText(const TextObject& text) {
    if (text.first) WriteBetween({text.first, 0}, {text.last, text.last->runs.Length()});
}

void XmlExport::WriteBetween(Place begin, Place end) {
    for (TextHolder* holder = begin.holder; holder;) {
        const std::vector<Run> runs = holder->runs.All();  // a script may change it
        int32_t offset = 0;
        for (const Run& run : runs) {
            if (!IsAlive()) return;
            const bool isWithin = (holder != begin.holder || offset >= begin.offset) &&
                                  (holder != end.holder || offset < end.offset);
            if (isWithin) WriteRun(*holder, offset, run);
            offset += run.length;
        }
        if (holder == end.holder || !IsAlive()) return;
        ConversionObject& around = *Innermost();
        if (around.hasText && !skipped_) {
            TellOf(SwEvtEop, Open(SwObjRe));
            Close();
        }
        holder = static_cast<Paragraph*>(holder)->next;
    }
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
        const auto& anchored = static_cast<const Anchored&>(variable);
        const HostTextRange range = RangeOf(anchored);
        std::string text;
        int32_t offset = 0;
        for (const Run& run : anchored.begin->runs.All()) {
            if (offset > range.begin.offset && offset < range.end.offset) text += run.text;
            offset += run.length;
        }
        object.content = {{plainText, text}};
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
    Tell({.type = SwEvtMarker, .text = object.texts[ProcessingInstruction].c_str()}, object);
    Close();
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
    auto kind = std::ranges::find(kinds, object, &WriteKind::object);
    return kind != std::end(kinds) ? *kind : kinds[0];
}

ConversionObject& XmlExport::BeginObject(const WriteKind& kind, const std::string& tag,
                                         const Object* element, bool isInline) {
    ConversionObject& object = Open(kind.type);
    object.texts[StructuredGi] = tag;
    object.isInline = isInline;
    if (element) {
        object.element = element->id;
        object.object = element->Id(PropertyCode::Object);
        object.attributes = AttributesOf(*element);
    }
    return object;
}

void XmlExport::BeginElement(const Element& element) {
    if (IsTransparent(element)) return;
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
    if (!kind.end || object.flags & StructProcessing::DropContent) skipped_ = element.id;
}

void XmlExport::EndElement(const Element& element) {
    if (IsTransparent(element)) return;
    EndObject(KindOf(element));
}

void XmlExport::EndObject(const WriteKind& kind) {
    ConversionObject& object = *Innermost();
    if (kind.end && IsAlive()) TellOf(kind.end, object);
    const bool isParagraph = !object.isInline;
    Close();
    Innermost()->endsInParagraph = isParagraph;
}

// The attributes that say the same as the object.
void XmlExport::DescribeObject(ConversionObject& object, const Element& element) {
    const Contents& contents = DocumentContents();
    auto set = [&](const std::string& name, const std::string& value) {
        if (name.empty()) return;
        if (ConversionAttribute* old = object.FindAttribute(name))
            old->values = {value};
        else
            object.attributes.push_back({name, {value}, StructAttributeFlag::ValueSpecified});
    };
    const char* reference = KindOfElement(object.texts[StructuredGi]).attribute;
    const Object* made = contents.Find(object.object);
    if (object.type == SwObjXRef && made && made->Int(XRefSrcIsElem))
        set(reference, made->Text(XRefSrcText));
    if (object.type == SwObjGraphic && made) {
        const Object* inset = contents.Find(made->Id(FirstGraphicInFrame));
        const std::string shown = inset ? inset->Text(InsetFile) : "";
        const std::string written = object.AttributeValue(reference);
        if (!shown.empty() && (written.empty() || !IsSameFile(FullName(written, file), shown)))
            set(reference, shown);
    }
    if (object.type == SwObjTableCell) DescribeCell(object, *element.root);
    SetPropertiesFromAttributes(object);
    if (object.type == SwObjTable)
        std::erase_if(object.attributes, [](const ConversionAttribute& attribute) {
            return std::ranges::count(tableMarkup, attribute.name) != 0;
        });
}

// A footnote without an element around it has the usual one.
void XmlExport::WriteFootnote(const TextObject& footnote) {
    const bool hasElement = footnote.Id(PropertyCode::Element) || footnote.Id(HighestLevelElement);
    const WriteKind& kind =
        *std::ranges::find(kinds, HostObjectType{ObjectType::Fn}, &WriteKind::object);
    if (!hasElement) TellOf(kind.begin, BeginObject(kind, "footnote", nullptr, true));
    WriteText(footnote);
    if (!hasElement) EndObject(kind);
}

// ---- Tables ----

std::vector<std::string> XmlExport::ColumnNames(const Object& table) const {
    std::vector<std::string> names;
    const Object* element = DocumentContents().Find(table.Id(PropertyCode::Element));
    for (const ConversionAttribute& attribute :
         element ? AttributesOf(*element) : std::vector<ConversionAttribute>()) {
        if (attribute.name != "colspec") continue;
        for (const std::string& column : attribute.values) {
            constexpr std::string_view begin = "colname=\"";
            const size_t at = column.find(begin);
            const size_t name = at + begin.size();
            names.push_back(at != column.npos ? column.substr(name, column.find('"', name) - name)
                                              : "");
        }
    }
    names.resize(table.Int(TblNumCols));
    for (size_t i = 0; i < names.size(); ++i)
        if (names[i].empty()) names[i] = "c" + std::to_string(i + 1);
    return names;
}

void XmlExport::DescribeCell(ConversionObject& object, const Object& cell) {
    auto set = [&](const char* name, const std::string& value) {
        std::erase_if(object.attributes, [&](auto& attribute) { return attribute.name == name; });
        if (!value.empty())
            object.attributes.push_back({name, {value}, StructAttributeFlag::ValueSpecified});
    };
    const int32_t rows = cell.Int(CellNumRowsStraddled), columns = cell.Int(CellNumColsStraddled);
    const Contents& contents = DocumentContents();
    const Object& table = *contents.Find(contents.Find(cell.Id(CellRow))->Id(RowTbl));
    set("morerows", rows > 1 ? std::to_string(rows - 1) : "");
    set("spanname", "");
    const std::vector<std::string> names = ColumnNames(table);
    const int32_t first = cell.Int(CellColNum);
    set("namest", columns > 1 ? names[first] : "");
    set("nameend", columns > 1 ? names[first + columns - 1] : "");
}

void XmlExport::WriteTable(const TextObject& table) {
    const WriteKind& kind =
        *std::ranges::find(kinds, HostObjectType{ObjectType::Tbl}, &WriteKind::object);
    const bool hasElement = table.Id(PropertyCode::Element) != 0;
    if (!hasElement) TellOf(kind.begin, BeginObject(kind, "table", nullptr, false));
    ConversionObject& object = *Innermost();
    WriteTitle(table);
    WriteColumns(table);
    for (const int32_t wanted : object.scanOrder.parts)
        for (const PartKind& part : partKinds)
            if (part.part == wanted) WriteTablePart(table, part);
    for (const PartKind& part : partKinds)
        if (!std::ranges::count(object.scanOrder.parts, part.part)) WriteTablePart(table, part);
    Append("\n</tgroup>");
    object.endsInParagraph = true;
    if (!hasElement) EndObject(kind);
}

void XmlExport::WriteTitle(const TextObject& table) {
    if (!table.first) return;
    const bool hasElement = table.Id(HighestLevelElement) != 0;
    if (!hasElement) TellOf(titleKind.begin, BeginObject(titleKind, "title", nullptr, false));
    WriteText(table);
    if (!hasElement) EndObject(titleKind);
}

// What the source said of the columns or, if their number has changed, their mere names.
void XmlExport::WriteColumns(const Object& table) {
    const Object* element = DocumentContents().Find(table.Id(PropertyCode::Element));
    const std::vector<ConversionAttribute> kept =
        element ? AttributesOf(*element) : std::vector<ConversionAttribute>();
    auto keptMarkup = [&](std::string_view name) {
        auto found = std::ranges::find(kept, name, &ConversionAttribute::name);
        return found != kept.end() ? found->values : std::vector<std::string>();
    };
    const std::vector<std::string> group = keptMarkup("tgroup");
    std::string attributes = group.empty() ? "" : ' ' + NameToXml(group[0]);
    if (const size_t at = attributes.find(" cols=\""); at != attributes.npos)
        attributes.erase(at, attributes.find('"', at + 7) + 1 - at);
    const int32_t count = table.Int(TblNumCols);
    Append("\n<tgroup cols=\"" + std::to_string(count) + '"' + attributes + '>');
    std::vector<std::string> columns = keptMarkup("colspec");
    if (std::ssize(columns) != count) {
        columns.clear();
        for (const std::string& name : ColumnNames(table))
            columns.push_back("colname=\"" + name + '"');
    }
    for (const std::string& column : columns) Append("\n<colspec " + NameToXml(column) + "/>");
    for (const std::string& span : keptMarkup("spanspec"))
        Append("\n<spanspec " + NameToXml(span) + "/>");
}

void XmlExport::WriteTablePart(const Object& table, const PartKind& part) {
    const Contents& contents = DocumentContents();
    std::vector<HostId> rows;
    for (HostId row = table.Id(FirstRowInTbl); row; row = contents.Find(row)->Id(NextRowInTbl))
        if (contents.Find(row)->Int(RowType) == part.rowType) rows.push_back(row);
    if (rows.empty()) return;
    const Object* element = contents.Find(table.Id(part.element));
    ConversionObject& object =
        BeginObject(part.kind, element ? TagOf(element) : part.tag, element, false);
    TellOf(part.kind.begin, object);
    for (HostId row : rows)
        if (const Object* found = IsAlive() ? DocumentContents().Find(row) : nullptr)
            WriteRow(*found);
    EndObject(part.kind);
}

void XmlExport::WriteRow(const Object& row) {
    const Contents& contents = DocumentContents();
    const Object* element = contents.Find(row.Id(PropertyCode::Element));
    ConversionObject& object =
        BeginObject(rowKind, element ? TagOf(element) : "row", element, false);
    object.object = row.id;
    TellOf(rowKind.begin, object);
    const bool isWritten = !(object.flags & StructProcessing::DropContent);
    for (HostId id = row.Id(FirstCellInRow); id && isWritten && IsAlive();) {
        const Object& cell = *DocumentContents().Find(id);
        id = cell.Id(NextCellInRow);
        if (cell.Int(CellIsStraddled)) continue;
        const WriteKind& kind =
            *std::ranges::find(kinds, HostObjectType{ObjectType::Cell}, &WriteKind::object);
        const bool hasElement = cell.Id(HighestLevelElement) != 0;
        if (!hasElement) {
            ConversionObject& entry = BeginObject(kind, "entry", nullptr, false);
            entry.object = cell.id;
            DescribeCell(entry, cell);
            TellOf(kind.begin, entry);
        }
        WriteText(static_cast<const TextObject&>(cell));
        if (!hasElement) EndObject(kind);
    }
    EndObject(rowKind);
}

// ---- The usual processing ----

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
        default: {
            auto isEnd = [&](const WriteKind& kind) { return kind.end == event->type; };
            const bool ends = std::ranges::any_of(kinds, isEnd) || isEnd(titleKind) ||
                              isEnd(rowKind) ||
                              std::ranges::any_of(partKinds, isEnd, &PartKind::kind);
            ends ? WriteEndTag(object) : WriteStartTag(object);
            return 0;
        }
    }
}

void XmlExport::WriteStartTag(ConversionObject& object) {
    if (object.isConverted || object.flags & StructProcessing::Unwrap) return;
    const std::string tag = NameToXml(object.texts[StructuredGi]);
    const bool isFirst = firstTag_.empty();
    if (isFirst) firstTag_ = tag;
    if (!object.isInline && !object.parent->hasText && !isFirst) Append("\n");
    Append('<' + tag + AttributesToXml(object.attributes));
    isTagOpen_ = true;
    object.isConverted = true;
    if (object.type == SwObjXRef || object.type == SwObjGraphic) WriteEndTag(object);
}

// As it was written at the begin, whatever a client has changed since.
void XmlExport::WriteEndTag(ConversionObject& object) {
    if (!std::exchange(object.isConverted, false)) return;
    if (std::exchange(isTagOpen_, false)) return void(content_ += "/>");
    if (object.endsInParagraph && !object.hasText) Append("\n");
    Append("</" + NameToXml(object.texts[StructuredGi]) + '>');
}

void XmlExport::WriteItem(const ConversionText& item) {
    switch (item.kind) {
        case numericReference:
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

// A reference, whose entity is declared unless somebody else does it.
std::string XmlExport::EntityText(const std::string& name) {
    const std::string xmlName = NameToXml(name);
    const std::string reference = '&' + xmlName + ';';
    const Contents& contents = DocumentContents();
    const std::string declaration = "<!ENTITY " + xmlName + ' ';
    const Object* format = contents.FindNamed(ObjectType::VarFmt, name);
    const bool isDeclared = name.starts_with('#') || !docTypeSysId.empty() ||
                            contents.markup.subset.find(declaration) != std::string::npos ||
                            declared_.find(declaration) != std::string::npos;
    if (!isDeclared)
        declared_ += '\n' + declaration + '"' + ValueToXml(format ? format->Text(Fmt) : "") + "\">";
    return reference;
}

}  // namespace

bool IsStructured(HostId document) {
    const Contents* contents = SessionObjects().Find(document)->contents.get();
    const TextObject* flow =
        contents ? FindTextObject(*contents, contents->file.Id(MainFlowInDoc)) : nullptr;
    return flow && flow->Id(HighestLevelElement);
}

WrittenXml DocumentToXml(HostId document, const std::string& file, const std::string& application) {
    XmlExport written(document, file, application);
    if (!written.Export()) return {.text = "", .error = HostErrors::CanceledByClient};
    const std::string xml = written.Whole();
    int32_t line = 0;
    const std::string why = WhyNotWellFormed(xml, line);
    if (why.empty())
        return {
            .text = xml, .error = 0, .mayReplace = written.writeSettings.canOverwriteFiles != 0};
    LogConversion(file + ':' + std::to_string(line), why);
    return {.text = "", .error = HostErrors::FailedExportedFileInvalid};
}

}  // namespace framemaker
