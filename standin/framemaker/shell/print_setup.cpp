#include "standin/framemaker/shell/print_setup.h"

#include <cstring>
#include <string>
#include <string_view>

#include "base/windows_api.h"

#include <commdlg.h>

#include "host/symbols/numbers.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

std::string DefaultDeviceMode(std::string_view device) {
    DEVMODEA mode{};
    device.copy(reinterpret_cast<char*>(mode.dmDeviceName), CCHDEVICENAME - 1);
    mode.dmSpecVersion = DM_SPECVERSION;
    mode.dmSize = sizeof mode;
    mode.dmFields = DM_ORIENTATION | DM_PAPERSIZE | DM_SCALE | DM_COPIES | DM_DEFAULTSOURCE |
                    DM_PRINTQUALITY | DM_COLOR;
    mode.dmOrientation = DMORIENT_PORTRAIT;
    mode.dmPaperSize = DMPAPER_LETTER;
    mode.dmScale = 100;
    mode.dmCopies = 1;
    mode.dmDefaultSource = DMBIN_AUTO;
    mode.dmPrintQuality = DMRES_HIGH;
    mode.dmColor = DMCOLOR_COLOR;
    return {reinterpret_cast<char*>(&mode), sizeof mode};
}

// The names follow the header, each with a NUL; the header holds where they begin.
std::string DeviceNames(std::string_view driver, std::string_view device, std::string_view output) {
    DEVNAMES header{};
    auto place = [next = sizeof header](std::string_view name) mutable {
        size_t offset = next;
        next += name.size() + 1;
        return static_cast<WORD>(offset);
    };
    header.wDriverOffset = place(driver);
    header.wDeviceOffset = place(device);
    header.wOutputOffset = place(output);
    std::string names(reinterpret_cast<char*>(&header), sizeof header);
    for (std::string_view name : {driver, device, output}) names.append(name) += '\0';
    return names;
}

void* MovableCopy(const std::string& bytes) {
    HGLOBAL block = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    if (!block) return nullptr;
    std::memcpy(GlobalLock(block), bytes.data(), bytes.size());
    GlobalUnlock(block);
    return block;
}

bool ReadBlock(HGLOBAL block, size_t least, std::string& bytes) {
    size_t size = block ? GlobalSize(block) : 0;
    if (size < least) return false;
    bytes.assign(static_cast<const char*>(GlobalLock(block)), size);
    GlobalUnlock(block);
    return true;
}

}  // namespace

PrintSetup::PrintSetup()
    : deviceMode(DefaultDeviceMode("Standard Printer")),
      deviceNames(DeviceNames("winspool", "Standard Printer", "FILE:")) {}

int32_t GetPrintSetup(void** deviceMode, void** deviceNames) {
    const PrintSetup& setup = TheSession().printSetup;
    *deviceMode = MovableCopy(setup.deviceMode);
    *deviceNames = MovableCopy(setup.deviceNames);
    return 0;
}

int32_t SetPrintSetup(void* deviceMode, void* deviceNames) {
    PrintSetup given;
    if (!ReadBlock(deviceMode, offsetof(DEVMODEA, dmLogPixels), given.deviceMode) ||
        !ReadBlock(deviceNames, sizeof(DEVNAMES), given.deviceNames))
        return Fail(HostErrors::BadParameter);
    TheSession().printSetup = std::move(given);
    return 0;
}

}  // namespace framemaker
