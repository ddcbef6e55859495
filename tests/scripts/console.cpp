#include "tests/scripts/console.h"

#include <utility>

#include "base/format.h"
#include "engine/state/execution.h"
#include "engine/state/run_state.h"
#include "standin/framemaker/session.h"

static void Remove(std::string& text, const std::string& part) {
    if (part.empty()) return;
    for (size_t at; (at = text.find(part)) != std::string::npos;) text.erase(at, part.size());
}

RecordedConsole::RecordedConsole() {
    framemaker::TheSession().consoleOutput = [this](const char* text) { Print(text); };
}

RecordedConsole::~RecordedConsole() {
    framemaker::TheSession().consoleOutput = nullptr;
}

void RecordedConsole::Print(const char* text) {
    const ZymCommand* statement = execution.run ? execution.run->currentStatement : nullptr;
    const int32_t place = statement ? statement->line : 0;
    std::string script = execution.script ? execution.script->Name() : "";
    if (statement && statement->includeFile) script = statement->includeFile;
    for (; *text; ++text) {
        if (*text != '\n') {
            line_ += *text;
            continue;
        }
        if (line_.ends_with('\r')) line_.pop_back();
        Remove(line_, FormatText(" At Line(%d) in File(%s)", place, script));
        Remove(line_, FormatText(" (Line(%d) Col(0) in File(%s))", place, script));
        Remove(line_, script.substr(0, script.rfind('\\') + 1));
        printed[script][place].push_back(std::exchange(line_, ""));
    }
}
