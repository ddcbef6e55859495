// Scripts compiled from texts, with include files in memory, and their listings.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/streams.h"
#include "engine/language/compiler.h"
#include "engine/language/listing.h"

using Texts = std::map<std::string, std::string>;

class IncludeTexts : public IncludeFiles {
  public:
    explicit IncludeTexts(Texts texts = {}) : texts_(std::move(texts)) {}

    std::string Find(const std::string& name, const std::string&) override {
        return texts_.contains(name) ? name : "";
    }
    std::unique_ptr<InputTextStream> Open(const std::string& path) override {
        auto stream = std::make_unique<MemBufInputTextStream>();
        stream->Open(texts_[path].data(), texts_[path].size(), 16);
        return stream;
    }

  private:
    Texts texts_;
};

struct CompiledText {
    explicit CompiledText(const std::string& text, IncludeTexts includes = IncludeTexts(),
                          bool debug = false)
        : owner(new ZymScript("test", text.c_str())), script(*owner) {
        MemBufInputTextStream stream;
        stream.Open(text.data(), text.size(), 16);
        stream.SetName("test");
        script.debug = debug;
        status = CompileScriptText(script, stream, errors, includes);
    }

    ScriptHold owner;  // runs hold the script, too, and the last holder deletes it
    ZymScript& script;
    ZymErrorHandler errors;
    int32_t status;
};

// The procedures of a script in a listing, with single line feeds.
inline std::string Listing(const ZymScript& script) {
    std::string text(1 << 16, '\0');
    MemBufOutputTextStream file;
    file.Open(text.data(), text.size(), 4096);
    WriteScriptListing(script, "Zym", file);
    text.resize(text.find('\0'));
    std::erase(text, '\r');
    text.erase(0, text.find("*/\n") + 3);
    return text.starts_with('\n') ? text.substr(1) : text;
}
