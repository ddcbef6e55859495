#include "corvak/iface/system_texts.h"

#include "base/windows_api.h"

#include "base/format.h"
#include "corvak/iface/callbacks.h"

namespace corvak {

std::string GetSystemErrorText(int32_t code) {
    wchar_t* message = nullptr;
    const DWORD length = FormatMessageW(
        FORMAT_MESSAGE_ALLOCATE_BUFFER | FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS,
        nullptr, code, 0, reinterpret_cast<wchar_t*>(&message), 0, nullptr);
    std::string text = length ? SystemTextFromWide({message, length}) : std::string();
    LocalFree(message);
    return text;
}

namespace {

struct StatusName {
    HRESULT code;
    const char* name;
};
constexpr StatusName statusNames[] = {
#define ROW(name) {name, #name},
#include "corvak/iface/com_status_names.inc"
#undef ROW
};

struct StatusRange {
    HRESULT low, high;
    const char* name;
};
#define RANGE(prefix)                                                              \
    {                                                                              \
        static_cast<HRESULT>(prefix##_FIRST), static_cast<HRESULT>(prefix##_LAST), \
            #prefix "_FIRST..." #prefix "_LAST"                                    \
    }
constexpr StatusRange statusRanges[] = {
    RANGE(CACHE_E),      RANGE(CACHE_S),      RANGE(CLASSFACTORY_E), RANGE(CLASSFACTORY_S),
    RANGE(CLIENTSITE_E), RANGE(CLIENTSITE_S), RANGE(CLIPBRD_E),      RANGE(CLIPBRD_S),
    RANGE(CONVERT10_E),  RANGE(CONVERT10_S),  RANGE(CO_E),           RANGE(CO_S),
    RANGE(DATA_E),       RANGE(DATA_S),       RANGE(DRAGDROP_E),     RANGE(DRAGDROP_S),
    RANGE(ENUM_E),       RANGE(ENUM_S),       RANGE(INPLACE_E),      RANGE(INPLACE_S),
    RANGE(MARSHAL_E),    RANGE(MARSHAL_S),    RANGE(MK_E),           RANGE(MK_S),
    RANGE(OLEOBJ_E),     RANGE(OLEOBJ_S),     RANGE(OLE_E),          RANGE(OLE_S),
    RANGE(REGDB_E),      RANGE(REGDB_S),      RANGE(VIEW_E),         RANGE(VIEW_S),
};
#undef RANGE

constexpr const char* facilityNames[] = {"FACILITY_NULL",    "FACILITY_RPC",   "FACILITY_DISPATCH",
                                         "FACILITY_STORAGE", "FACILITY_ITF",   "FACILITY_0x05",
                                         "FACILITY_0x06",    "FACILITY_WIN32", "FACILITY_WINDOWS"};

}  // namespace

std::string HResultText(int32_t code) {
    const auto number = static_cast<uint32_t>(code);
    for (const StatusName& row : statusNames)
        if (row.code == code) return FormatText("%s ($%08lX)", row.name, number);
    for (const StatusRange& row : statusRanges)
        if (code >= row.low && code <= row.high)
            return FormatText("range: %s ($%08lX)", row.name, number);
    const uint32_t facility = number >> 16 & 0x1FFF;
    return FormatText(
        "severity: %s, facility: %s ($%08lX)", code < 0 ? "SEVERITY_ERROR" : "SEVERITY_SUCCESS",
        facility < std::size(facilityNames) ? facilityNames[facility] : "<Unknown Facility>",
        number);
}

}  // namespace corvak
