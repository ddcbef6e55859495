#include "standin/framemaker/structured/writing.h"

#include "standin/framemaker/session.h"
#include "standin/framemaker/structured/xml_export.h"

namespace framemaker {

using namespace PropertyCode;

bool IsStructured(HostId document) {
    const Contents* contents = SessionObjects().Find(document)->contents.get();
    const TextObject* flow =
        contents ? FindTextObject(*contents, contents->file.Id(MainFlowInDoc)) : nullptr;
    return flow && flow->Id(HighestLevelElement);
}

WrittenXml DocumentToXml(HostId document, const std::string& file, const std::string& application) {
    XmlExport written(document, file, application);
    if (!written.Export()) return {.text = "", .error = HostErrors::CanceledByClient};
    if (!written.Lost().empty()) {
        LogConversion(file, "XML has no room for " + written.Lost());
        return {.text = "", .error = HostErrors::FailedExportedFileInvalid};
    }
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
