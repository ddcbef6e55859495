#include "corvak/forms/controls/text_in_file.h"

#include "base/encodings.h"
#include "base/status.h"
#include "base/streams.h"
#include "base/windows_api.h"
#include "corvak/iface/callbacks.h"

namespace corvak {

static constexpr uint32_t bufferSize = 4000;

int32_t ReadText(const std::string& fileName, std::string& text) {
    FileInputTextStream file;
    if (const int32_t status = file.OpenUtf8(WideToUtf8(TextToWide(fileName)).c_str(), bufferSize))
        return status;
    file.SkipByteOrderMark();
    std::string read;
    read.reserve(file.TotalSize());
    for (uint8_t byte = file.ReadByte(); !file.AtEnd(); byte = file.ReadByte()) {
        if (byte == '\r') {
            byte = '\n';
            if (file.PeekByte() == '\n') file.ReadByte();
        }
        read += static_cast<char>(byte);
    }
    if (file.SystemError()) return Status::BadIo;
    text = std::move(read);
    return 0;
}

int32_t WriteText(const std::string& text, const std::string& fileName, bool append) {
    const std::wstring path = TextToWide(fileName);
    const bool exists = GetFileAttributesW(path.c_str()) != INVALID_FILE_ATTRIBUTES;
    FileOutputTextStream file;
    if (const int32_t status =
            file.OpenUtf8(WideToUtf8(path).c_str(), bufferSize, append && exists))
        return status;
    file.WriteString(text);
    return file.Close();
}

}  // namespace corvak
