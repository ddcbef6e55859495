// What another program sends to start a script. It is checked before it is believed: what isn't
// whole is no request.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct DdeRequest {
    std::string file;  // empty: the script's text stands in `script`
    std::string script;
    std::vector<std::string> arguments;
};

// Up to a terminator, which must be there. A client may send UTF-16 or the Windows code page; the
// answer is in the engine's encoding, as are the texts of the request below.
std::optional<std::string> ReadDdeText(std::string_view data);

// A block of entries: 12 bytes that nobody reads, the number of entries, and each as its letter and
// length in 32 bits, and its text. A and P are arguments, F is a file, S a script; others are
// passed over. Nothing for a block without a script.
std::optional<DdeRequest> ReadDdeParameters(std::string_view block);
