#include "statements/find/find.h"

static bool IsStart(const ZymCommandOption& option) {
    static constexpr CodeNameRow words[] = {{1, "FromTextLoc"}, {0, nullptr}};
    return option.IsPositional() ? LookupCodeByName(words, option.value.c_str())
                                 : EqualNoCase(option.name, words[0].name);
}

// Scripts loop until there is nothing more to find, so a search that fails has found nothing, too.
static void TellNothingFound(THRSTR* run, const ZymCommand& command) {
    for (const ZymCommandOption& option : command.options)
        for (const char* result : {"ReturnStatus", "ReturnPos"})
            if (StrEqualNoCase(result, option.name.c_str()) && !option.value.empty())
                SetVarAsInt(run, &option, 0);
}

int32_t ExecFindCommand(THRSTR* run, ZymCommand* command) {
    bool isOfHost = false;
    for (const ZymCommandOption& option : command->options) isOfHost |= IsStart(option);
    const int32_t status = isOfHost ? HostFind(run, command) : EngineFind(run, command);
    if (status) TellNothingFound(run, *command);
    return status;
}
