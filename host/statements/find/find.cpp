/*
 * Hands a Find command to HostFind if one of its options, bare or named, is FromTextLoc, and to
 * EngineFind otherwise, which includes a command without options.
 */
#include "host/statements/find/find.h"

static bool IsStart(const ZymCommandOption& option) {
    static constexpr CodeNameRow words[] = {{1, "FromTextLoc"}, {0, nullptr}};
    return option.IsPositional() ? LookupCodeByName(words, option.value.c_str())
                                 : EqualNoCase(option.name, words[0].name);
}

int32_t ExecFindCommand(THRSTR* run, ZymCommand* command) {
    for (const ZymCommandOption& option : command->options)
        if (IsStart(option)) return HostFind(run, command);
    return EngineFind(run, command);
}
