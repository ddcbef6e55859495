// Changes scripts and compiled scripts at random, and runs them: whatever a file holds, it may not
// crash the host, hang it or leave memory behind.
#include <gtest/gtest.h>

#include <cctype>
#include <fstream>

#include "engine/client/engine_state.h"
#include "engine/client/installed_scripts.h"
#include "tests/robustness/file_fence.h"
#include "tests/robustness/impatient_user.h"
#include "tests/robustness/sample_blocks.h"
#include "tests/scripts/script_host.h"
#include "tests/unit/engine/compiled_fixture.h"
#include "tests/unit/engine/script_fixture.h"
#include "tests/unit/support/leaks.h"
#include "tests/unit/support/mutator.h"
#include "tests/unit/support/test_run.h"

namespace {

constexpr int Rounds = 10'000;
constexpr size_t MostMemory = 32 << 20;  // texts that double in a loop take long enough in that

// Lengths, counts and marks.
const std::vector<std::string> Numbers = {
    std::string("\xFF\xFF\xFF\x7F", 4), std::string("\0\0\0\0", 4),
    std::string("\xFD\xFF\xFF\x0F", 4), std::string("\x0F\0\0\0", 4), std::string("\x12\0\0\0", 4)};

std::vector<std::string> Compiled(const std::vector<Words>& scripts) {
    std::vector<std::string> files;
    for (const Words& script : scripts) {
        const CompiledText compiled(Join(script));
        if (!compiled.errors.count) files.push_back(Unscrambled(CompiledBytes(compiled.script)));
    }
    return files;
}

// Most changes make a file that is refused. In its texts they come to be run, even where no
// compiler would have let them pass.
void ChangeTexts(std::string& file, Mutator<std::string>& random) {
    std::vector<char*> places;
    for (char& character : file)
        if (std::isgraph(static_cast<unsigned char>(character))) places.push_back(&character);
    for (size_t changes = 1 + random.Below(6); changes > 0; --changes)
        *places[random.Below(places.size())] = *places[random.Below(places.size())];
}

class ChangedScripts : public testing::Test {
  protected:
    ChangedScripts() {
        std::filesystem::create_directory(folder_);
        ConfineFiles(ScriptHost::Folder());
        SetHeapLimit(MostMemory);
    }
    void Run(const std::string& name, const std::string& content) {
        const std::string path = (folder_ / name).string();
        std::ofstream(path, std::ios::binary) << content;
        SetHeapNote("It ran " + path);
        ExpectNoLeak([&] {
            user_.BeginRun();
            host_.Run(path);
        });
        ASSERT_FALSE(HasFailure()) << path;
    }

    const std::vector<Words> samples_ = ReadSampleBlocks({SCRIPTS, EXAMPLES});
    ScriptHost host_;
    ImpatientUser user_;
    const std::filesystem::path folder_ = ScriptHost::Folder() / "Scripts";
};

TEST_F(ChangedScripts, DoNoHarm) {
    Mutator<Words> mutator(samples_, {{";"}, {"'"}, {"{", "}"}});
    for (int round = 0; round < Rounds && !HasFailure(); ++round) {
        Words script = mutator.Sample();
        for (size_t more = mutator.Below(3); more > 0; --more) {
            const Words& block = mutator.Sample();
            script.insert(script.end(), block.begin(), block.end());
        }
        mutator.Change(script, mutator.Below(5));
        Run("changed.dvq", Join(script));
    }
    Mutator<std::string> files(Compiled(samples_), Numbers);
    for (int round = 0; round < Rounds && !HasFailure(); ++round) {
        std::string file = files.Next();
        if (round % 2) ChangeTexts(file = files.Sample(), files);
        Run("changed.dvp", file);
    }
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    BeginTestOnHeap();
    return RUN_ALL_TESTS();
}
