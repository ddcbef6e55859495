// Line breaks have no meaning, so behind a forgotten semicolon the next statement looks like
// options of the one before it, and would be lost without a word. Where it can't be an option it is
// refused: an assignment, a function that is called behind all that a statement takes, and the call
// of a Sub where any name would do. A function that is called there may be an argument of a Sub's
// call, so that is only told.
#pragma once

#include <string_view>
#include <vector>

#include "engine/language/script_source.h"

class LostStatements {
  public:
    LostStatements(ScriptSource& source, const ZymScript& script)
        : source_(source), script_(script) {}

    // Both answer 0 or the error's code.
    int32_t Refuse(const ZymCommand& command, bool isInFunction = false);
    int32_t RefuseCalls();  // at the end of the script, when it is known which names are Subs
    void LookAtParameters(const ZymOptionList& parameters);

  private:
    void KeepPossibleCalls(const ZymCommand& command);
    int32_t RefuseLine(const ZymCommandOption& option, std::string_view next);

    ScriptSource& source_;
    const ZymScript& script_;
    std::vector<const ZymCommandOption*> possibleCalls_;
};

// Reports the statement that begins there, and answers the error's code.
int32_t MissSemicolon(ScriptSource& source, std::string_view next, const char* file,
                      SourcePosition position);
