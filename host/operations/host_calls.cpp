#include "host/operations/host_calls.h"

#include <string>

#include "base/paths.h"
#include "base/program_info.h"
#include "base/strings.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"

int32_t RefuseHostCall() {
    HostSetError(HostErrors::SystemError);
    return HostErrors::SystemError;
}

int32_t SendToClient(const char* client, std::string_view message) {
    const ToHost<char*> name(const_cast<char*>(client));
    if (!name.IsComplete()) return RefuseHostCall();
    std::string text(message);
    if (ConvertsTexts()) text = ToHostCharset(std::move(text));
    text += '\0';
    return HostCallClient(name.Get(), text.c_str());
}

bool ConvPathExists(const char* path) {
    if (programServices.usesPlatformEncoding()) return PathExists(path);
    return PathExists(HeapText(DupConvertedFromHost(path)).get());
}
