// What an import makes of tables.
#include <algorithm>
#include <tuple>

#include "standin/framemaker/structured/column_markup.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/xml_import.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructReadEvent;
using namespace StructReadObject;

void XmlImport::MakeTable(ConversionObject& object) {
    constexpr int32_t mostColumns = 255;
    const int32_t columns = NumberFrom(object.properties[StructProperty::Columns], 1);
    const Element& element = MakeElement(object, HostConstant::FOTBL);
    tables_.emplace_back(document, object.properties[StructProperty::TableFormat],
                         LocationIn(element), std::clamp(columns, 1, mostColumns));
    AttachObject(object, tables_.back().Table());
}

// Null where there is none, or a script has deleted it.
TableImport* XmlImport::OpenTable() {
    const bool isThere = !tables_.empty() && DocumentContents().Find(tables_.back().Table());
    return isThere ? &tables_.back() : nullptr;
}

// Column specifications and the attributes of the group have no place of their own: they stay with
// the table's element, as they stand in the file.
void XmlImport::KeepTableMarkup(ConversionObject& object) {
    const ConversionObject* around = TableAround();
    Object* element = around ? DocumentContents().Find(around->element) : nullptr;
    TableImport* table = OpenTable();
    if (!element || !table) return;
    const int32_t number = AddTableMarkup(*element, object, object.texts[ElementTag]);
    using namespace StructProperty;
    std::map<int32_t, std::string>& said = object.properties;
    if (object.type == SrObjColSpec) {
        const int32_t column = NumberFrom(said[ColNum], number) - 1;
        table->NameColumn(said[ColName], column);
        if (const HostMetric width = ColumnWidthFrom(said[ColWidth]))
            table->SetColumnWidth(column, width);
    }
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
    TableImport* table = OpenTable();
    if (!table) return;
    Contents& contents = DocumentContents();
    for (const Part& part : parts) {
        if (part.type != object.type) continue;
        table->BeginPart(part.rowType);
        object.object = table->Table();
        object.element = MakeTextlessElement(object, part.definition, table->Table());
        contents.Find(table->Table())->Set(part.element, Value::Id(object.element));
        return;
    }
    object.object = table->BeginRow();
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
    TableImport* table = OpenTable();
    if (!table) return;
    using namespace StructProperty;
    std::map<int32_t, std::string>& said = object.properties;
    std::string first = said[NameStart].empty() ? said[ColName] : said[NameStart];
    std::string last = said[NameEnd];
    if (auto span = spans_.find(said[SpanName]); span != spans_.end())
        std::tie(first, last) = span->second;
    const int32_t rows = std::max(NumberFrom(said[MoreRows], 0), 0) + 1;
    object.object = object.text = table->AddCell(first, last, rows);
    if (!object.text || object.flags & StructProcessing::Unwrap) return;
    MakeRoot(object, HostConstant::FOTBLCELL);
}

void XmlImport::MakeTitle(ConversionObject& object) {
    if (!OpenTable()) return;
    Contents& contents = DocumentContents();
    TextObject* table = FindTextObject(contents, TableAround()->object);
    if (!table) return;
    if (!table->first) AddParagraph(contents, *table, nullptr);
    table->Set(TblTitlePosition, Value::Integer(HostConstant::TBLTITLEABOVE));
    object.object = object.text = table->id;
    const HostId element = MakeRoot(object, HostConstant::FOTBLTITLE);
    contents.Find(object.object)->Set(TblTitleElement, Value::Id(element));
}

}  // namespace framemaker
