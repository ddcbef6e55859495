// Find has two forms. With FromTextLoc the host searches a document for what its own Find looks
// for: texts, tags, objects, looks. Otherwise the engine searches a text, a list or a document's
// text.
//
// An option without a name is a word of the form or, when the form doesn't know it, the text to
// find. A second text is refused: it is a misspelt word.
#pragma once

#include "engine/run/executor.h"
#include "statements/option_rows.h"

int32_t HostFind(THRSTR* run, ZymCommand* command);
int32_t EngineFind(THRSTR* run, ZymCommand* command);

// `Search` has a `pattern`, the text to find.
template <class Search, size_t count>
int32_t ReadFindOptions(THRSTR* run, ZymCommand* command, const OptionRow<Search> (&rows)[count],
                        Search& search) {
    command->ClearOptionUsedFlags();
    for (ZymCommandOption& option : command->options) {
        const bool bare = option.IsPositional();
        const char* name = bare ? option.value.c_str() : option.name.c_str();
        for (size_t i = 0; option.cachedCode < 0 && i < count; ++i)
            if (StrEqualNoCase(rows[i].name, name)) option.cachedCode = static_cast<int32_t>(i);
        int32_t status = 0;
        if (option.cachedCode >= 0) {
            const OptionRow<Search>& row = rows[option.cachedCode];
            const auto take = bare ? row.takeWord : row.take;
            option.used = 1;
            status = take ? take(run, option, search)
                          : ReportCommandParmError(run, command, nullptr, name);
        } else {
            TellKnownNames(name, rows);
            status = bare && !search.pattern
                         ? TakeOption<GetArgAsString>(run, option, &search.pattern)
                         : InvalidOption(run, command, option);
        }
        if (status) return status;
    }
    return 0;
}
