#include "base/dde_request.h"

#include <cstdint>
#include <cstring>

#include "base/encodings.h"
#include "base/strings.h"
#include "base/text_settings.h"

// Most programs send the Windows code page, also to an engine that keeps its texts in UTF-8.
static std::string ToOwnEncoding(std::string_view sent) {
    const bool isOwn =
        textSettings.EncodingMode != EncodingModes::Utf8 || WideToUtf8(Utf8ToWide(sent)) == sent;
    return isOwn ? std::string(sent) : WideToText(CodePageToWide(sent));
}

std::optional<std::string> ReadDdeText(std::string_view data) {
    const std::wstring_view wide(reinterpret_cast<const wchar_t*>(data.data()), data.size() / 2);
    if (data.size() % 2 == 0 && !wide.empty() && data[1] == 0) {
        const size_t end = wide.find(L'\0');
        if (end != std::wstring_view::npos) return WideToText(wide.substr(0, end));
    }
    const size_t end = data.find('\0');
    if (end == std::string_view::npos) return std::nullopt;
    return ToOwnEncoding(data.substr(0, end));
}

namespace {

// False when the block ends before.
bool TakeNumber(std::string_view& block, int32_t& number) {
    if (block.size() < sizeof number) return false;
    std::memcpy(&number, block.data(), sizeof number);
    block.remove_prefix(sizeof number);
    return true;
}

}  // namespace

std::optional<DdeRequest> ReadDdeParameters(std::string_view block) {
    constexpr size_t unread = 12;
    int32_t count = 0;
    if (block.size() < unread) return std::nullopt;
    block.remove_prefix(unread);
    if (!TakeNumber(block, count)) return std::nullopt;

    DdeRequest request;
    for (; count > 0; --count) {
        int32_t type, length;
        if (!TakeNumber(block, type) || !TakeNumber(block, length)) return std::nullopt;
        if (length <= 0) continue;
        if (static_cast<size_t>(length) > block.size()) return std::nullopt;
        const std::string_view value = block.substr(0, length);
        block.remove_prefix(length);
        const char letter = UpperCase(static_cast<char>(type));
        if (std::string_view("APFS").find(letter) == std::string_view::npos) continue;
        const size_t end = value.find('\0');
        if (end == std::string_view::npos) return std::nullopt;
        std::string text = ToOwnEncoding(value.substr(0, end));
        if (letter == 'F')
            request.file = std::move(text);
        else if (letter == 'S')
            request.script = std::move(text);
        else
            request.arguments.push_back(std::move(text));
    }
    if (request.file.empty() && request.script.empty()) return std::nullopt;
    return request;
}
