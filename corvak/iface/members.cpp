#include "corvak/iface/members.h"

#include <algorithm>
#include <charconv>

#include "base/ascii_case.h"
#include "base/status.h"

namespace corvak {

// Every call of a member comes through here, some twenty times.
bool IsOneOf(std::string_view names, std::string_view name) {
    const char* at = names.data();
    const char* const end = at + names.size();
    for (;;) {
        size_t same = 0;
        while (same < name.size() && at + same < end &&
               AsciiLower(at[same]) == AsciiLower(name[same]))
            ++same;
        at += same;
        if (same == name.size() && (at == end || *at == '|')) return true;
        while (at < end && *at != '|') ++at;
        if (at == end) return false;
        ++at;
    }
}

int32_t ArgumentPlace(std::string_view names, std::string_view name) {
    constexpr std::string_view positional = "FuncArg";
    int32_t number = 0;
    if (IsOneOf(positional, name.substr(0, positional.size()))) {
        const char* end = name.data() + name.size();
        if (std::from_chars(name.data() + positional.size(), end, number).ptr != end) number = 0;
    }
    for (int32_t place = 0; !names.empty(); ++place) {
        const size_t end = std::min(names.find(','), names.size());
        if (number == place + 1 || IsOneOf(names.substr(0, end), name)) return place;
        names.remove_prefix(std::min(end + 2, names.size()));
    }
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
        int32_t answer = Status::InvalidParameter;
        if (place >= 0 && static_cast<size_t>(place) < targets.size()) {
            Target& target = targets[place];
            if (target.given && rule == FirstCounts) continue;
            target.given = true;
            answer = target.read(target.place, Value(argument.value));
        } else if (rule == SkipUnknown || rule == FirstCounts) {
            continue;
        }
        if (!status || rule == LastDecides) status = answer;
    }
    return status;
}

}  // namespace corvak
