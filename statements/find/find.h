// Find has two forms. With FromTextLoc the host searches a document for what its own Find looks
// for: texts, tags, objects, looks. Otherwise the engine searches a text, a list or a document's
// text.
//
// An option without a name is a word of the form or, when the form doesn't know it, the text to
// find. A second text is refused: it is a misspelt word.
#pragma once

#include <algorithm>
#include <cstddef>

#include "engine/run/executor.h"
#include "statements/option_rows.h"

int32_t HostFind(THRSTR* run, ZymCommand* command);
int32_t EngineFind(THRSTR* run, ZymCommand* command);

// `Search` has a `pattern`, the text to find.
template <class Search>
int32_t TakePattern(THRSTR* run, ZymCommandOption& option, Search& search) {
    if (search.pattern) return InvalidOption(run, search.command, option);
    return TakeOption<GetArgAsString>(run, option, &search.pattern);
}

// The rows of a form, and one for the text to find. A known word that needs a value and has none is
// never that text, so both are told to miss something: such a word, and a value that no word takes.
template <class Search, size_t count>
struct FindOptions {
    consteval explicit FindOptions(const OptionRow<Search> (&known)[count]) {
        std::ranges::copy(known, rows);
        for (OptionRow<Search>& row : rows) {
            if (!row.take) row.take = Miss;
            if (!row.takeWord) row.takeWord = Miss;
        }
        rows[count] = {PositionalOptionName, TakePattern};
    }
    OptionRow<Search> rows[count + 1]{};
};
