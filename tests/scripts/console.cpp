#include "tests/scripts/console.h"

#include <utility>

#include "engine/run/execution.h"
#include "engine/run/run_state.h"
#include "standin/framemaker/session.h"

RecordedConsole::RecordedConsole(std::string folder) : folder_(std::move(folder)) {
    framemaker::TheSession().consoleOutput = [this](const char* text) { Print(text); };
}

RecordedConsole::~RecordedConsole() {
    framemaker::TheSession().consoleOutput = nullptr;
}

void RecordedConsole::Print(std::string text) {
    const ZymCommand* statement = execution.run ? execution.run->currentStatement : nullptr;
    const std::string script = execution.script ? execution.script->Name() : "";
    for (const char character : text) {
        if (character != '\n') {
            line_ += character;
            continue;
        }
        if (line_.ends_with('\r')) line_.pop_back();
        for (size_t at; (at = line_.find(folder_)) != std::string::npos;)
            line_.erase(at, folder_.size());
        printed[script][statement ? statement->line : 0].push_back(std::exchange(line_, ""));
    }
}
