#include "standin/framemaker/documents/building_blocks.h"

#include "base/windows_api.h"

namespace framemaker {

namespace {

constexpr const char* months[] = {"January",   "February", "March",    "April",
                                  "May",       "June",     "July",     "August",
                                  "September", "October",  "November", "December"};
constexpr const char* days[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                "Thursday", "Friday", "Saturday"};

struct NumberBlock {
    std::string_view name;
    WORD SYSTEMTIME::*part;
    int digits;  // at least so many
};
constexpr NumberBlock numberBlocks[] = {
    {"year", &SYSTEMTIME::wYear, 4},        {"monthnum", &SYSTEMTIME::wMonth, 1},
    {"monthnum01", &SYSTEMTIME::wMonth, 2}, {"daynum", &SYSTEMTIME::wDay, 1},
    {"daynum01", &SYSTEMTIME::wDay, 2},     {"hour24", &SYSTEMTIME::wHour, 1},
    {"hour24_01", &SYSTEMTIME::wHour, 2},   {"minute", &SYSTEMTIME::wMinute, 1},
    {"minute00", &SYSTEMTIME::wMinute, 2},  {"second", &SYSTEMTIME::wSecond, 1},
    {"second00", &SYSTEMTIME::wSecond, 2},
};

std::string Digits(int number, int digits) {
    std::string text = std::to_string(number);
    return text.size() < size_t(digits) ? std::string(digits - text.size(), '0') + text : text;
}

}  // namespace

std::string ExpandBlocks(std::string_view format,
                         const std::function<std::string(std::string_view block)>& expand) {
    std::string text;
    while (true) {
        size_t begin = format.find('<');
        size_t end = begin == format.npos ? format.npos : format.find('>', begin);
        text += format.substr(0, end == format.npos ? end : begin);
        if (end == format.npos) return text;
        std::string_view block = format.substr(begin + 1, end - begin - 1);
        if (block.starts_with('$')) text += expand(block.substr(1));
        format.remove_prefix(end + 1);
    }
}

std::string DateBlock(std::string_view block) {
    SYSTEMTIME now;
    GetLocalTime(&now);
    for (const NumberBlock& row : numberBlocks)
        if (row.name == block) return Digits(now.*row.part, row.digits);
    if (block == "shortyear") return Digits(now.wYear % 100, 2);
    if (block == "monthname") return months[now.wMonth - 1];
    if (block == "shortmonthname") return std::string(months[now.wMonth - 1], 3);
    if (block == "dayname") return days[now.wDayOfWeek];
    if (block == "shortdayname") return std::string(days[now.wDayOfWeek], 3);
    if (block == "hour") return Digits((now.wHour + 11) % 12 + 1, 1);
    if (block == "hour01") return Digits((now.wHour + 11) % 12 + 1, 2);
    if (block == "ampm") return now.wHour < 12 ? "am" : "pm";
    if (block == "AMPM") return now.wHour < 12 ? "AM" : "PM";
    return {};
}

}  // namespace framemaker
