#include "base/format.h"
#include "base/log_file.h"
#include "base/program_info.h"
#include "engine/language/errors.h"
#include "engine/language/report_output.h"
#include "engine/language/script_settings.h"
#include "engine/services/editor_services.h"

namespace {

void ReportLine(const std::string& text, const char* consoleFormat) {
    const ErrorSwitches& switches = scriptSettings.compileErrors;
    if (switches.console) ReportToConsole(FormatText(consoleFormat, text));
    if (switches.logFile) WriteLogLine(text.c_str(), false, false);
}

}  // namespace

void ReportCompileErrors(const ZymErrorHandler& errors, bool fromFile, bool toEditor) {
    if (errors.count == 0) return;
    reportedErrors += errors.count;
    const ErrorSwitches& switches = scriptSettings.compileErrors;
    const std::string& product = programInfo.productName;
    EStrBuf text;
    if (switches.console || switches.logFile) {
        ReportLine(FormatText("**%s Compile %s*******************************", product,
                              errors.count == 1 ? "Error" : "Errors"),
                   "\n%s\n\n");
        for (const ZymErrorListItem& error : Items<ZymErrorListItem>(errors)) {
            error.FormatWithPosition(text, fromFile);
            ReportLine(text.String(), "Compile Error--%s\n");
            if (toEditor) EditorAppendOutput(text.TextOrEmpty());
        }
        ReportLine(std::string(61, '*'), "%s\n");
    }
    if (!switches.display) return;
    static_cast<const ZymErrorListItem*>(errors.head)->FormatWithPosition(text, fromFile);
    ReportInAlert(
        errors.count == 1
            ? FormatText("%s-Compile error occured.\n%s", product, text.String())
            : FormatText("%s-%ld Compile errors occured.\n%s\n (See console for more errors!)",
                         product, errors.count, text.String()),
        AlertStyle::Warning);
}

void ReportCompileWarnings(const ZymErrorHandler& errors, bool toEditor) {
    for (const std::string& warning : errors.warnings) {
        ReportLine(warning, "Compile Warning--%s\n");
        if (toEditor) EditorAppendOutput(FormatText("Warning: %s", warning).c_str());
    }
}
