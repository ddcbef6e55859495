#include "engine/language/report_output.h"

#include "base/text.h"
#include "hostkit/calls.h"

void ReportToConsole(const std::string& text) {
    HostPrintToConsole(ToHostCharset(text).c_str());
}

int32_t ReportInAlert(const std::string& text, int32_t style) {
    return HostAlert(ToHostCharset(text).c_str(), style);
}
