#include "engine/language/report_output.h"

#include "core/text.h"
#include "hostkit/calls.h"

void ReportToConsole(std::string text) {
    ConvertToHostCharset(text.data());
    HostPrintToConsole(text.c_str());
}

int32_t ReportInAlert(std::string text, int32_t style) {
    ConvertToHostCharset(text.data());
    return HostAlert(text.c_str(), style);
}
