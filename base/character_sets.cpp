// Between the Windows code page and FrameRoman, the host's single-byte encoding.
#include <cstdint>
#include <iterator>
#include <span>

#include "base/program_info.h"
#include "base/strings.h"
#include "base/text.h"
#include "base/text_settings.h"
#include "hostkit/encodings.h"

namespace {

template <uint8_t (*Map)(uint8_t)>
void ConvertCharset(std::span<char> text) {
    if (textSettings.EncodingMode != EncodingModes::FrameRoman) return;
    for (char& each : text) each = static_cast<char>(Map(static_cast<uint8_t>(each)));
}

}  // namespace

bool ConvertsTexts() {
    return textSettings.EncodingMode == EncodingModes::FrameRoman &&
           programServices.usesPlatformEncoding();
}

void ConvertToHostCharset(char* text) {
    ConvertCharset<AnsiToFrameRomanByte>({text, StrLength(text)});
}
void ConvertFromHostCharset(char* text) {
    ConvertCharset<FrameRomanToAnsiByte>({text, StrLength(text)});
}

std::string ToHostCharset(std::string text) {
    ConvertCharset<AnsiToFrameRomanByte>(text);
    return text;
}
std::string FromHostCharset(std::string text) {
    ConvertCharset<FrameRomanToAnsiByte>(text);
    return text;
}

char* DupConvertedToHost(const char* text) {
    char* copy = StrDup(text);
    ConvertToHostCharset(copy);
    return copy;
}

char* DupConvertedFromHost(const char* text) {
    char* copy = StrDup(text);
    ConvertFromHostCharset(copy);
    return copy;
}

uint32_t GetConversionEncoding(int32_t hostEncodingIndex) {
    using namespace HostEncoding;
    constexpr uint32_t ids[] = {FrameRoman,         Japanese,          Korean,
                                TraditionalChinese, SimplifiedChinese, Utf8};
    bool isKnown =
        hostEncodingIndex > 0 && hostEncodingIndex < static_cast<int32_t>(std::size(ids));
    return isKnown ? ids[hostEncodingIndex] : FrameRoman;
}

uint32_t GetRunConversionEncoding(bool platformEncodingMode) {
    uint32_t encoding = GetConversionEncoding(textSettings.HostEncodingIndex);
    bool isSingleByte = encoding == HostEncoding::FrameRoman;
    return isSingleByte && platformEncodingMode ? HostEncoding::Ansi : encoding;
}
