// Find has two forms. With FromTextLoc the host searches a document for what its own Find looks
// for: texts, tags, objects, looks. Otherwise the engine searches a text, a list or a document's
// text.
//
// An option without a name is a word of the form or, when the form doesn't know it, the text to
// find. A second text is refused: it is a misspelt word. A known word that needs a value and has
// none is never the text to find.
#pragma once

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
