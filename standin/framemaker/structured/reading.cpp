#include "standin/framemaker/structured/reading.h"

#include <algorithm>

#include "standin/framemaker/documents/new_document.h"
#include "standin/framemaker/objects/open_files.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/xml_characters.h"
#include "standin/framemaker/structured/xml_export.h"
#include "standin/framemaker/structured/xml_import.h"

namespace framemaker {

namespace {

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
    SessionObjects().Find(id)->Set(PropertyCode::DocIsModified, Value::Integer(1));
    XmlImport import(id, file, application.empty() ? FirstName(FileToUtf8(bytes)) : application);
    if (!import.Read(bytes)) return Fail(HostErrors::BadFileType), 0;
    if (!import.Import()) return Fail(HostErrors::CanceledByClient), 0;
    if (!FindContents(id)->entityUses.all.empty())
        XmlExport(id, file, "", StructClient(nullptr)).LearnEntities();
    return unfinished.Finish();
}

}  // namespace framemaker
