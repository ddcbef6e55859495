// Tables of an export.
#include <algorithm>
#include <utility>

#include "standin/framemaker/documents/conditional_text.h"
#include "standin/framemaker/structured/column_markup.h"
#include "standin/framemaker/structured/conversion_properties.h"
#include "standin/framemaker/structured/element_attributes.h"
#include "standin/framemaker/structured/xml_characters.h"
#include "standin/framemaker/structured/xml_export.h"

namespace framemaker {

using namespace PropertyCode;
using namespace StructWriteEvent;
using namespace StructWriteObject;

// Gives a cell without an element the attributes that its straddling calls for. Rows and columns
// count the cell itself: 3 rows give morerows 2, while 1 gives none.
void XmlExport::DescribeCell(ConversionObject& object, const Object& cell) {
    // Removes an old value first, so a name never stands twice, and an empty value just removes
    // it. That is how spanname goes, since namest and nameend take its place.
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
    std::string first, last;
    if (columns > 1) {
        const std::vector<std::string> names = ColumnMarkupOf(contents, table).names;
        // Column numbers start at 0: a cell at column 1 that spans 2 columns takes names[1] and
        // names[2].
        first = names[cell.Int(CellColNum)];
        last = names[cell.Int(CellColNum) + columns - 1];
    }
    set("namest", first);
    set("nameend", last);
}

// Writes the columns and then the parts, within the table's own element or within an object begun
// here. Whatever is begun here is ended here, also when TellBegin says that it isn't to be
// written.
void XmlExport::WriteTable(const TextObject& table) {
    const WriteKind& kind = KindOfObject(ObjectType::Tbl);
    const bool hasElement = table.Id(PropertyCode::Element) != 0;  // which has written the title
    if (!hasElement) {
        if (!TellBegin(kind.begin, BeginObject(kind, "table", nullptr, false))) return EndObject();
        WriteTitle(table);
    }
    const Contents& contents = DocumentContents();
    for (const auto& [first, next] :
         {std::pair(FirstRowInTbl, NextRowInTbl), std::pair(FirstColumnInTbl, NextColumnInTbl)})
        for (const Object* part = contents.Find(table.Id(first)); part;
             part = contents.Find(part->Id(next)))
            if (!ConditionsOf(part->properties).empty())
                lost_ = "the conditions of rows or columns of a table";
    // Innermost is the table in either case. Its scan order is read only now, after the begin was
    // told.
    ConversionObject& object = *Innermost();
    WriteColumns(table);
    for (const int32_t wanted : object.scanOrder.parts)
        for (const PartKind& part : partKinds)
            if (part.part == wanted) WriteTablePart(table, part);
    // Parts that the scan order leaves out follow in their usual order, so no rows are dropped.
    for (const PartKind& part : partKinds)
        if (!std::ranges::count(object.scanOrder.parts, part.part)) WriteTablePart(table, part);
    // Closes what WriteColumns opened. The flag then lets the table's end tag start on a line of
    // its own, so it has to be set before EndObject.
    Append("\n</tgroup>");
    object.endsInParagraph = true;
    if (!hasElement) EndObject();
}

// A title with an element brings its tags along with its text; otherwise a title object is put
// around it. A table without title text gets neither.
void XmlExport::WriteTitle(const TextObject& table) {
    if (!table.first) return;
    const bool hasElement = table.Id(HighestLevelElement) != 0;
    if (hasElement || TellBegin(titleKind.begin, BeginObject(titleKind, "title", nullptr, false)))
        WriteText(table);
    if (!hasElement) EndObject();
}

void XmlExport::WriteColumns(const Object& table) {
    const Object* element = DocumentContents().Find(table.Id(PropertyCode::Element));
    const std::vector<ConversionAttribute> kept =
        element ? AttributesOf(*element) : std::vector<ConversionAttribute>();
    auto keptMarkup = [&](std::string_view name) {
        auto found = std::ranges::find(kept, name, &ConversionAttribute::name);
        return found != kept.end() ? found->values : std::vector<std::string>();
    };
    const std::vector<std::string> group = keptMarkup("tgroup");
    // The kept value has no leading space. Adding one lets the search below find cols even if it
    // comes first.
    std::string attributes = group.empty() ? "" : ' ' + NameToXml(group[0]);
    // The count comes from the table as it is now, so the kept one is cut out. The 7 skips the
    // searched text: in ' cols="3" align="left"' the closing quote is at 8, so 9 characters go and
    // ' align="left"' remains.
    if (const size_t at = attributes.find(" cols=\""); at != attributes.npos)
        attributes.erase(at, attributes.find('"', at + 7) + 1 - at);
    const int32_t count = table.Int(TblNumCols);
    Append("\n<tgroup cols=\"" + std::to_string(count) + '"' + attributes + '>');
    for (const std::string& column : ColumnMarkupOf(DocumentContents(), table).attributes) {
        // Each column is an object of its own, so clients hear of it. Properties are derived from
        // the attributes and thus have to be set after them and before the event.
        ConversionObject& object = BeginObject(columnKind, "colspec", nullptr, false);
        object.attributes = AttributesFromXml(column);
        SetPropertiesFromAttributes(object);
        TellOf(columnKind.begin, object);
        EndObject();
    }
    // Spans are written just as they were kept, without an object or an event.
    for (const std::string& span : keptMarkup("spanspec"))
        Append("\n<spanspec " + NameToXml(span) + "/>");
}

// Collects the rows of one type before anything is told, so a part without rows gets no tag and no
// event. Ids are kept rather than pointers: each row is looked up again when its turn comes, and
// one that is gone by then is skipped.
void XmlExport::WriteTablePart(const Object& table, const PartKind& part) {
    const Contents& contents = DocumentContents();
    std::vector<HostId> rows;
    for (HostId row = table.Id(FirstRowInTbl); row; row = contents.Find(row)->Id(NextRowInTbl))
        if (contents.Find(row)->Int(RowType) == part.rowType) rows.push_back(row);
    if (rows.empty()) return;
    const Object* element = contents.Find(table.Id(part.element));
    ConversionObject& object =
        BeginObject(part.kind, element ? TagOf(element) : part.tag, element, false);
    const bool isWritten = TellBegin(part.kind.begin, object);
    for (HostId row : rows)
        if (const Object* found = isWritten && IsAlive() ? DocumentContents().Find(row) : nullptr)
            WriteRow(*found);
    EndObject();
}

// Cells are written in order until the row ends, the export stops or a cell can't be found.
// EndObject runs in each case, to match BeginObject.
void XmlExport::WriteRow(const Object& row) {
    const Contents& contents = DocumentContents();
    const Object* element = contents.Find(row.Id(PropertyCode::Element));
    ConversionObject& object =
        BeginObject(rowKind, element ? TagOf(element) : "row", element, false);
    object.object = row.id;
    const bool isWritten = TellBegin(rowKind.begin, object);
    for (HostId id = row.Id(FirstCellInRow); id && isWritten && IsAlive();) {
        const Object* found = DocumentContents().Find(id);
        if (!found) break;
        const Object& cell = *found;
        // Taken before the cell is written, because cell may no longer be valid afterwards.
        id = cell.Id(NextCellInRow);
        // A covered cell has no entry of its own; the attributes of the straddling cell account
        // for it.
        if (cell.Int(CellIsStraddled)) continue;
        const WriteKind& kind = KindOfObject(ObjectType::Cell);
        const bool hasElement = cell.Id(HighestLevelElement) != 0;
        bool isCellWritten = true;
        if (!hasElement) {
            ConversionObject& entry = BeginObject(kind, "entry", nullptr, false);
            entry.object = cell.id;
            // Comes before TellBegin, so that the event already shows the straddling. A cell with
            // an element skips all this, as WriteText brings its tags.
            DescribeCell(entry, cell);
            isCellWritten = TellBegin(kind.begin, entry);
        }
        if (isCellWritten) WriteText(static_cast<const TextObject&>(cell));
        if (!hasElement) EndObject();
    }
    EndObject();
}

}  // namespace framemaker
