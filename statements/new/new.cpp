/*
 * Runs the New statement by matching its first word to a row and calling that row's maker. A word
 * without a row goes to NewScriptObject if the engine knows it as an object type, and is refused
 * otherwise. The row's index is kept in the option, so a statement that runs again skips the
 * search.
 */
#include "base/format.h"
#include "base/strings.h"
#include "engine/language/errors.h"
#include "engine/state/engine_state.h"
#include "statements/new_rows.h"
#include "values/object_manager.h"

namespace {

// The rows of both lists count as one; the first option of a statement remembers its row.
const NewRow* RowAt(int32_t index) {
    // Indexes go through the host rows first: if there were 10 of them, index 12 would be row 2 of
    // NewValueRows.
    const auto hostRows = static_cast<int32_t>(NewHostObjectRows.size());
    return index < hostRows ? &NewHostObjectRows[index] : &NewValueRows[index - hostRows];
}

int32_t FindRow(const char* word) {
    const auto count = static_cast<int32_t>(NewHostObjectRows.size() + NewValueRows.size());
    for (int32_t i = 0; i < count; ++i)
        if (StrEqualNoCase(RowAt(i)->word, word)) return i;
    return -1;
}

}  // namespace

static int32_t RefuseType(THRSTR* run, const ZymCommand* command, const std::string& type) {
    const ZymObjectManager* types = engineState ? engineState->objectManager : nullptr;
    std::string problem = "There is no type " + type;
    if (types && !types->missingLibrary.empty())
        problem +=
            FormatText("; %s, which has more types, could not be loaded", types->missingLibrary);
    run->Fail(Status::InvalidParameter, problem);
    return ReportCommandParmError(run, command, nullptr, "Object Type");
}

int32_t ExecNewCommand(THRSTR* run, ZymCommand* command) {
    ZymCommandOption* word = command->options.first;
    if (!word) return 0;
    if (!word->IsPositional()) return ReportCommandParmError(run, command, nullptr, "Object Type");
    word->used = 0;
    // A negative code means no row is known, so a word that wasn't found is searched for again on
    // each run.
    if (word->cachedCode < 0) word->cachedCode = FindRow(word->value.c_str());
    if (word->cachedCode < 0)
        return engineState && engineState->HasObjectType(word->value)
                   ? NewScriptObject(run, word->value.c_str(), command)
                   : RefuseType(run, command, word->value);
    const NewRow* row = RowAt(word->cachedCode);
    if (row->make) return row->make(run, command, row->kind);
    ReportIgnoredOption(run, command, *word);
    return 0;
}
