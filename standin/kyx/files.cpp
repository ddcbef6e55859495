// Scripts in files, and the module that comes with the machine.
#include <algorithm>
#include <fstream>
#include <iterator>

#include "standin/kyx/evaluator.h"
#include "standin/kyx/machine.h"

#include <stringapiset.h>

namespace kyx {

namespace {

constexpr std::u16string_view EventManagerName = u"FmEventManager";

std::vector<std::u16string> Split(std::u16string_view text) {
    std::vector<std::u16string> parts;
    while (!text.empty()) {
        const size_t end = std::min(text.find(u';'), text.size());
        if (end) parts.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

bool IsFile(const std::filesystem::path& path) {
    std::error_code error;
    return std::filesystem::is_regular_file(path, error);
}

std::u16string FromUtf8(const std::string& bytes) {
    const int size = static_cast<int>(bytes.size());
    std::wstring text(size, L'\0');  // no character has fewer bytes than UTF-16 units
    text.resize(size ? MultiByteToWideChar(65001, 0, bytes.data(), size, text.data(), size) : 0);
    return {text.begin(), text.end()};
}

}  // namespace

std::optional<std::filesystem::path> Machine::FindFile(std::u16string_view name) const {
    if (name.find(u'\0') != name.npos) return {};
    const std::filesystem::path given(name);
    if (IsFile(given)) return given;
    const auto option = [&](const char16_t* key) {
        const auto found = options.find(key);
        return Split(found == options.end() ? std::u16string_view() : found->second);
    };
    std::vector<std::u16string> extensions = {u""};
    for (const std::u16string& extension : option(u"SearchExt"))
        extensions.push_back(u"." + extension);
    for (const std::u16string& folder : option(u"SearchPath"))
        for (const std::u16string& extension : extensions) {
            std::filesystem::path path = std::filesystem::path(folder) / given;
            path += std::filesystem::path(extension);
            if (IsFile(path)) return path;
        }
    return {};
}

Value Machine::RunFile(std::u16string_view name) {
    const auto path = FindFile(name);
    std::ifstream file;
    if (path) file.open(*path, std::ios::binary);
    if (!file.is_open())
        Throw(classes.runtimeError, "there is no script " + Narrow(name), KyxStatus::NoFile);
    const std::string bytes{std::istreambuf_iterator<char>(file), {}};
    return RunText(path->u16string(), FromUtf8(bytes));
}

Value Machine::Import(std::u16string_view module) {
    if (std::ranges::count(imported_, module)) return Value(Type::Null);
    imported_.emplace_back(module);
    try {
        if (module == EventManagerName)
            RunText(std::u16string(module), EventManagerModule);
        else
            RunFile(module);
    } catch (const Thrown&) {
        std::erase(imported_, module);
        throw;
    }
    return Value(Type::Null);
}

Value Machine::RunText(std::u16string file, std::u16string_view text) {
    CheckDepth();
    const std::u16string name = file;
    try {
        programs_.push_back(Parse(*this, std::move(file), text));
    } catch (const SyntaxError& error) {
        Thrown thrown =
            MakeThrown(classes.syntaxError, Widen(error.what()), KyxStatus::SyntaxError);
        thrown.file = name;
        thrown.line = error.line;
        throw thrown;
    }
    const Deeper deeper(callDepth_);
    Frame frame = {frame_, programs_.back().get(), 0, Value(root_), true, {}};
    return Evaluator(*this, frame).Run(frame.program->body);
}

}  // namespace kyx
