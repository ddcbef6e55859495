// Windows' printers, and how FrameMaker prints now.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

std::vector<std::string> LocalPrinters();
std::string DefaultPrinter();
void SetDefaultPrinterText(const std::string& name);

// ---- FrameMaker's print setup: -2510 when it has none ----

enum class PrintSettingName : uint8_t {
    Orientation,
    PaperSize,
    Scale,
    NumCopies,
    PaperSource,
    Quality,
    Color,
};
// A number, or the name of what is chosen. The printer's driver says which it has; another one
// gives nothing.
using PrintSetting = std::variant<int32_t, std::string>;
bool IsPrintSettingNumber(PrintSettingName name);
int32_t ReadPrintSetting(PrintSettingName name, std::optional<PrintSetting>* setting);
// -2506 for a name or a number that the setting can't have.
int32_t WritePrintSetting(PrintSettingName name, const PrintSetting& setting);

int32_t ReadCurrentPrinter(std::string* name);
int32_t WriteCurrentPrinter(const std::string& name);  // -2506 without such a printer

// One setup can be kept for later. -2 when the host gives none.
int32_t SaveCurrPrintInfo();
// -3 when nothing is kept, -4 when the host refuses it.
int32_t RestoreCurrPrintInfo();
