#include "tests/scripts/script_test.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "tests/scripts/console.h"

static std::string Join(const std::vector<std::string>& lines) {
    std::string text;
    for (std::string line : lines) {
        line.erase(line.find_last_not_of(' ') + 1);
        text += "\n    " + line;
    }
    return text.empty() ? " nothing" : text;
}

void Compare(const std::string& path, const LinesBySource& expected, const LinesBySource& printed) {
    std::set<int32_t> places;
    for (const LinesBySource* lines : {&expected, &printed})
        for (const auto& entry : *lines) places.insert(entry.first);
    for (const int32_t place : places) {
        auto textOf = [place](const LinesBySource& lines) {
            const auto found = lines.find(place);
            return found == lines.end() ? Join({}) : Join(found->second);
        };
        if (textOf(expected) != textOf(printed))
            ADD_FAILURE_AT(path.c_str(), place)
                << "  expected:" << textOf(expected) << "\n  printed: " << textOf(printed);
    }
}

void ScriptTest::TestBody() {
    RecordedConsole console;
    host_.Run(path_.string());
    // What goes with the run tells it when no script is left.
    std::vector<std::string>& outside = console.printed[path_.string()][0];
    std::ranges::move(console.printed[""][0], std::back_inserter(outside));
    console.printed.erase("");
    for (const auto& [path, printed] : console.printed)
        Compare(path, ReadExpectations(path), printed);
}
