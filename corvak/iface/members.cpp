#include "corvak/iface/members.h"

#include <charconv>

#include "core/status.h"

namespace corvak {

static char Lower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character + 32) : character;
}

static bool SameName(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (size_t i = 0; i < a.size(); ++i)
        if (Lower(a[i]) != Lower(b[i])) return false;
    return true;
}

// Takes the first piece off the text.
static std::string_view NextPiece(std::string_view& text, std::string_view separator) {
    const size_t end = text.find(separator);
    const std::string_view piece = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + separator.size());
    return piece;
}

bool IsOneOf(std::string_view names, std::string_view name) {
    while (!names.empty())
        if (SameName(NextPiece(names, "|"), name)) return true;
    return false;
}

int32_t ArgumentPlace(std::string_view names, std::string_view name) {
    constexpr std::string_view positional = "FuncArg";
    int32_t number = 0;
    if (SameName(name.substr(0, positional.size()), positional)) {
        const char* end = name.data() + name.size();
        if (std::from_chars(name.data() + positional.size(), end, number).ptr != end) number = 0;
    }
    for (int32_t place = 0; !names.empty(); ++place)
        if (IsOneOf(NextPiece(names, ", "), name) || number == place + 1) return place;
    return -1;
}

template <class Row>
static const Row* FindRow(std::span<const Row> rows, std::string_view name) {
    for (const Row& row : rows)
        if (IsOneOf(row.names, name)) return &row;
    return nullptr;
}

const Property* Members::FindProperty(std::string_view name) const {
    const Property* row = FindRow(properties, name);
    return row || !base ? row : base->FindProperty(name);
}

const Method* Members::FindMethod(std::string_view name) const {
    const Method* row = FindRow(methods, name);
    return row || !base ? row : base->FindMethod(name);
}

int32_t members::Bind(std::string_view names, ArgumentRule rule, Arguments arguments,
                      std::span<Target> targets) {
    int32_t status = 0;
    for (const extension::NamedArg& argument : arguments) {
        const int32_t place = ArgumentPlace(names, argument.name ? argument.name : "");
        if (place < 0 || static_cast<size_t>(place) >= targets.size()) {
            if (rule == RefuseUnknown) status = Status::InvalidParameter;
            continue;
        }
        Target& target = targets[place];
        if (target.given && rule == FirstCounts) continue;
        target.given = true;
        const int32_t answer = target.read(target.place, Value(argument.value));
        if (!status || rule == RefuseUnknown) status = answer;
    }
    return status;
}

}  // namespace corvak
