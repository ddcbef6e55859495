#include "objects/services/printers.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "base/code_names.h"
#include "base/encodings.h"
#include "base/status.h"
#include "base/windows_api.h"
#include "hostkit/calls.h"
#include "objects/services/print_names.h"

#include <commdlg.h>
#include <winspool.h>

// ---- Windows' printers ----

std::vector<std::string> LocalPrinters() {
    DWORD size = 0, count = 0;
    EnumPrintersW(PRINTER_ENUM_LOCAL, nullptr, 5, nullptr, 0, &size, &count);
    std::vector<BYTE> block(size);
    if (!EnumPrintersW(PRINTER_ENUM_LOCAL, nullptr, 5, block.data(), size, &size, &count))
        return {};
    std::vector<std::string> names;
    const auto* printers = reinterpret_cast<const PRINTER_INFO_5W*>(block.data());
    for (DWORD i = 0; i < count; ++i) names.push_back(WideToText(printers[i].pPrinterName));
    return names;
}

std::string DefaultPrinter() {
    wchar_t name[1024] = {};
    DWORD size = std::size(name);
    return GetDefaultPrinterW(name, &size) ? WideToText(name) : "";
}

void SetDefaultPrinterText(const std::string& name) {
    SetDefaultPrinterW(TextToWide(name.c_str()).c_str());
}

// ---- FrameMaker's print setup ----

namespace {

// A movable block, as the host gives and takes them.
class Block {
  public:
    Block() = default;
    explicit Block(size_t size) : handle(GlobalAlloc(GHND, size)) {}
    Block(Block&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Block& operator=(Block&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Block() {
        if (handle) GlobalFree(handle);
    }
    HGLOBAL handle = nullptr;
};

// The block's contents, while this lives; null when it is smaller than it must be.
template <class Contents>
class Lock {
  public:
    Lock(const Block& block, size_t least) : handle_(block.handle) {
        if (handle_ && GlobalSize(handle_) >= least)
            contents_ = static_cast<Contents*>(GlobalLock(handle_));
    }
    Lock(const Lock&) = delete;
    ~Lock() {
        if (contents_) GlobalUnlock(handle_);
    }
    Contents* operator->() const { return contents_; }
    Contents* Get() const { return contents_; }
    explicit operator bool() const { return contents_; }

  private:
    HGLOBAL handle_;
    Contents* contents_ = nullptr;
};

struct PrintSetup {
    Block mode;   // a DEVMODEA
    Block names;  // a DEVNAMES with its texts

    // False when the host has none.
    bool Get() { return HostGetPrintSetup(&mode.handle, &names.handle) == 0 && mode.handle; }
    int32_t Set() const { return HostSetPrintSetup(mode.handle, names.handle); }
};

PrintSetup& KeptSetup() {
    static PrintSetup setup;
    return setup;
}

constexpr size_t LeastMode = offsetof(DEVMODEA, dmLogPixels);

struct Setting {
    DWORD field;
    short DEVMODEA::*value;
    CodeNameTable names;    // null: a number
    const char* otherwise;  // for a value without a name
};
// In the order of `PrintSettingName`.
const Setting Settings[] = {
    {DM_ORIENTATION, &DEVMODEA::dmOrientation, PrintOrientations, "Portrait"},
    {DM_PAPERSIZE, &DEVMODEA::dmPaperSize, PrintPaperSizes, ""},
    {DM_SCALE, &DEVMODEA::dmScale, nullptr, nullptr},
    {DM_COPIES, &DEVMODEA::dmCopies, nullptr, nullptr},
    {DM_DEFAULTSOURCE, &DEVMODEA::dmDefaultSource, PrintPaperSources, ""},
    {DM_PRINTQUALITY, &DEVMODEA::dmPrintQuality, PrintQualities, ""},
    {DM_COLOR, &DEVMODEA::dmColor, PrintColors, ""},
};

const Setting& SettingOf(PrintSettingName name) {
    return Settings[static_cast<size_t>(name)];
}

}  // namespace

bool IsPrintSettingNumber(PrintSettingName name) {
    return !SettingOf(name).names;
}

int32_t ReadPrintSetting(PrintSettingName name, std::optional<PrintSetting>* setting) {
    const Setting& row = SettingOf(name);
    PrintSetup setup;
    if (!setup.Get()) return Status::InvalidOperation;
    const Lock<DEVMODEA> mode(setup.mode, LeastMode);
    if (!mode) return Status::InvalidOperation;
    if (!(mode->dmFields & row.field)) return 0;
    const int32_t value = mode.Get()->*row.value;
    if (!row.names) {
        *setting = value;
        return 0;
    }
    uint32_t isFound = 0;
    const char* chosen = LookupNameByCode(row.names, value, &isFound);
    *setting = std::string(isFound ? chosen : row.otherwise);
    return 0;
}

int32_t WritePrintSetting(PrintSettingName name, const PrintSetting& setting) {
    const Setting& row = SettingOf(name);
    PrintSetup setup;
    if (!setup.Get()) return Status::InvalidOperation;
    uint32_t isFound = 1;
    const int32_t value =
        row.names ? LookupCodeByName(row.names, std::get<std::string>(setting).c_str(), &isFound)
                  : std::get<int32_t>(setting);
    const auto stored = static_cast<short>(value);
    if (!isFound || stored != value) return Status::UnknownProperty;
    {
        const Lock<DEVMODEA> mode(setup.mode, LeastMode);
        if (!mode) return Status::InvalidOperation;
        mode.Get()->*row.value = stored;
        mode->dmFields |= row.field;
    }
    setup.Set();
    return 0;
}

// ---- The printer that FrameMaker uses ----

int32_t ReadCurrentPrinter(std::string* name) {
    PrintSetup setup;
    if (!setup.Get()) return Status::InvalidOperation;
    const Lock<DEVNAMES> names(setup.names, sizeof(DEVNAMES));
    if (!names) return Status::InvalidOperation;
    const std::string_view block(reinterpret_cast<char*>(names.Get()),
                                 GlobalSize(setup.names.handle));
    const std::string_view rest =
        block.substr(std::min<size_t>(names->wDeviceOffset, block.size()));
    *name = WideToText(CodePageToWide(rest.substr(0, rest.find('\0'))));
    return 0;
}

namespace {

// The whole description of a printer; empty when there is none of that name.
std::vector<BYTE> DescribePrinter(const std::string& name) {
    std::string bytes = WideToCodePage(TextToWide(name.c_str()));
    HANDLE printer = nullptr;
    if (!OpenPrinterA(bytes.data(), &printer, nullptr)) return {};
    DWORD size = 0;
    GetPrinterA(printer, 2, nullptr, 0, &size);
    std::vector<BYTE> description(size);
    if (!GetPrinterA(printer, 2, description.data(), size, &size)) description.clear();
    ClosePrinter(printer);
    return description;
}

Block MakeNames(const PRINTER_INFO_2A& printer) {
    std::string texts;
    const auto add = [&](const char* text) {
        const size_t offset = sizeof(DEVNAMES) + texts.size();
        texts.append(View(text)) += '\0';
        return static_cast<WORD>(offset);
    };
    DEVNAMES header{};
    header.wDriverOffset = add(printer.pDriverName);
    header.wDeviceOffset = add(printer.pPrinterName);
    header.wOutputOffset = add(printer.pPortName);
    Block block(sizeof header + texts.size());
    if (const Lock<char> bytes(block, sizeof header); bytes) {
        std::memcpy(bytes.Get(), &header, sizeof header);
        std::memcpy(bytes.Get() + sizeof header, texts.data(), texts.size());
    }
    return block;
}

}  // namespace

int32_t WriteCurrentPrinter(const std::string& name) {
    const std::vector<BYTE> description = DescribePrinter(name);
    if (description.empty()) return Status::UnknownProperty;
    const auto& printer = *reinterpret_cast<const PRINTER_INFO_2A*>(description.data());
    if (!printer.pDevMode) return Status::UnknownProperty;
    // Behind the common part stands as much as the driver says.
    const size_t size = size_t{printer.pDevMode->dmSize} + printer.pDevMode->dmDriverExtra;
    PrintSetup setup{Block(size), MakeNames(printer)};
    if (const Lock<char> mode(setup.mode, size); mode)
        std::memcpy(mode.Get(), printer.pDevMode, size);
    setup.Set();
    return 0;
}

// ---- The setup that is kept ----

int32_t SaveCurrPrintInfo() {
    PrintSetup setup;
    if (!setup.Get()) return -2;
    KeptSetup() = std::move(setup);
    return 0;
}

int32_t RestoreCurrPrintInfo() {
    if (!KeptSetup().mode.handle) return -3;
    return KeptSetup().Set() ? -4 : 0;
}
