// Runs every script of this folder, and every example, as a test of its own:
// scripts_test --gtest_filter=*.loops
// What a script does must not depend on when values are collected, so CTest runs this program with
// the first and the last of all thresholds, which may stand behind its name.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>

#include "engine/client/script_requests.h"
#include "standin/framemaker/session.h"
#include "tests/scripts/console.h"
#include "tests/scripts/expectations.h"
#include "tests/scripts/script_test.h"
#include "tests/unit/support/test_run.h"

namespace fs = std::filesystem;

namespace {

std::string ReadWhole(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

class FileTest : public testing::Test {
  public:
    FileTest(ScriptHost& host, fs::path path) : host_(host), path_(std::move(path)) {}

  protected:
    // Everything that is printed, without the places in reports of errors.
    std::string PrintedBy(const fs::path& script) {
        std::string printed;
        framemaker::TheSession().consoleOutput = [&](const char* text) { printed += text; };
        host_.Run(script.string());
        framemaker::TheSession().consoleOutput = nullptr;
        static const std::regex place(
            R"( At Line\(-?\d+\) in File\([^)]*\)| \(Line\(-?\d+\) Col\(0\) in File\([^)]*\)\))");
        return std::regex_replace(printed, place, "");
    }

    ScriptHost& host_;
    const fs::path path_;
};

// A compiled file does what its source does.
class CompiledTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        // Only that such a file tells nothing about itself.
        if (ReadWhole(path_).find("eDebug") != std::string::npos) return;
        const fs::path folder = ScriptHost::Folder() / "compiled";
        fs::copy(path_.parent_path(), folder,
                 fs::copy_options::recursive | fs::copy_options::skip_existing);
        const fs::path compiled = folder / path_.filename().replace_extension("dvp");
        ASSERT_EQ(CompileScriptFile(path_.string().c_str(), compiled.string().c_str()), 0);
        EXPECT_EQ(PrintedBy(compiled), PrintedBy(path_));
    }
};

// An example's output stands in a file of its name, since comments would make it harder to read.
class ExampleTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        const fs::path output = SOURCE "/tests/scripts/examples" / path_.stem();
        EXPECT_EQ(PrintedBy(path_), ReadWhole(output.string() + ".txt"));
    }
};

// A page for people. Its indented lines are one script; in a copy they keep their numbers. Beside
// it stand sample.inc and what the page has between fences, under the name behind the first one.
class PageTest : public FileTest {
  public:
    using FileTest::FileTest;
    void TestBody() override {
        const fs::path script = CopyOfPage();
        Compare(path_.string(), ReadExpectations(script), Run(script)[script.string()]);
    }

  protected:
    fs::path CopyOfPage() {
        const fs::path folder = ScriptHost::Folder();
        const fs::path script = folder / path_.filename().replace_extension("dvq");
        fs::copy_file(SOURCE "/examples/sample.inc", folder / "sample.inc",
                      fs::copy_options::overwrite_existing);
        std::ifstream page(path_);
        std::ofstream copy(script), named;
        for (std::string line; std::getline(page, line);) {
            const bool isScript = !named.is_open() && line.starts_with("    ");
            copy << (isScript ? line : "") << '\n';
            if (!line.starts_with("```"))
                named << line << '\n';
            else if (named.is_open())
                named.close();
            else
                named.open(folder / line.substr(3));
        }
        return script;
    }
    std::map<std::string, LinesBySource> Run(const fs::path& script) {
        RecordedConsole console;
        host_.Run(script.string());
        return console.printed;
    }
};

// The same lines must not harm what real documents have: real_document.inc includes them.
class RealDocumentTest : public PageTest {
  public:
    using PageTest::PageTest;
    void TestBody() override {
        const fs::path page = CopyOfPage();
        const fs::path script = ScriptHost::Folder() / "real_document.dvq";
        fs::copy_file(SOURCE "/tests/scripts/real_document.inc", script,
                      fs::copy_options::overwrite_existing);
        auto printed = Run(script);
        Compare(script.string(), ReadExpectations(script), printed[script.string()]);
        for (const auto& [line, texts] : printed[page.string()])
            for (const std::string& text : texts)
                EXPECT_FALSE(text.starts_with("Dorvish: ")) << path_ << ':' << line << ' ' << text;
    }
};

// What the reference says must be so. Its scripts begin with what reference_examples.inc makes.
class ReferenceTest : public testing::Test {
  public:
    explicit ReferenceTest(ScriptHost& host) : host_(host) {}

  protected:
    std::string PrintedBy(const std::string& lines) {
        const fs::path folder = ScriptHost::Folder() / "examples";
        fs::create_directory(folder);
        const fs::path script = folder / "example.dvq";
        const std::string text = ReadWhole(SOURCE "/tests/scripts/reference_examples.inc") + lines;
        std::ofstream(script) << std::regex_replace(text, std::regex(R"(C:\\)"),
                                                    folder.string() + "\\");
        std::string printed;
        framemaker::TheSession().consoleOutput = [&](const char* line) { printed += line; };
        host_.Run(script.string());
        framemaker::TheSession().consoleOutput = nullptr;
        fs::remove_all(folder);
        return printed;
    }

  private:
    ScriptHost& host_;
};

// The examples of a section report no error.
class SectionTest : public ReferenceTest {
  public:
    SectionTest(ScriptHost& host, std::string examples)
        : ReferenceTest(host), examples_(std::move(examples)) {}
    void TestBody() override {
        const std::string printed = PrintedBy(examples_ +
                                              "If ErrorCode Write 'Error ' + ErrorCode; EndIf\n"
                                              "Uninstall Script Name('Number');\n");
        EXPECT_EQ(printed.find("Error"), std::string::npos) << examples_ << printed;
    }

  private:
    const std::string examples_;
};

// Without what it needs a statement says that something is missing.
class NeedsTest : public ReferenceTest {
  public:
    using ReferenceTest::ReferenceTest;
    void TestBody() override {
        std::vector<std::string> statements;
        std::ifstream page(SOURCE "/docs/reference/statements.md");
        std::string heading, lines;
        for (std::string line; std::getline(page, line);) {
            if (line.starts_with("##")) heading = line.substr(line.find(' ') + 1);
            if (!line.starts_with("Needs ")) continue;
            // "New Variable, CrossReference", "New Arc and others"
            heading.erase(
                std::min({heading.size(), heading.find(" and others"), heading.find(',')}));
            statements.push_back(heading);
            lines += "Write '#'; " + statements.back() + ";\n";
        }
        ASSERT_FALSE(statements.empty());
        std::string printed = PrintedBy(lines);
        for (const std::string& statement : statements) {
            printed.erase(0, printed.find('#') + 1);
            const std::string answer = printed.substr(0, printed.find('#'));
            EXPECT_NE(answer.find("Missing"), std::string::npos) << statement << answer;
        }
    }
};

void RegisterExamples(ScriptHost& host, const std::string& page) {
    std::ifstream stream(page);
    std::map<std::string, std::string> examples;  // by the section's name
    std::string section;
    for (std::string line; std::getline(stream, line);) {
        if (line.starts_with("## ")) section = line.substr(3, line.find(',') - 3);
        if (line.starts_with("    ")) examples[section] += line + '\n';
    }
    examples.erase("Quit");  // would end the test
    for (const auto& [name, text] : examples)
        testing::RegisterTest(
            "Reference", name.c_str(), nullptr, nullptr, page.c_str(), 1,
            [&host, text]() -> testing::Test* { return new SectionTest(host, text); });
}

}  // namespace

int main(int count, char** words) {
    testing::InitGoogleTest(&count, words);
    const auto installed = [](const wchar_t* script, const wchar_t* name) {
        const fs::path path = fs::path(SOURCE) / script;
        return fs::absolute(path).make_preferred().wstring() + L',' + name;
    };
    const std::string threshold = count > 1 ? words[1] : "0";
    ScriptHost host(
        {{L"Defaults.GCThreshold", {threshold.begin(), threshold.end()}},
         {L"EventScriptsToInstall.1", installed(L"tests/scripts/resident.inc", L"resident")},
         {L"EventScriptsToInstall.2", installed(L"tests/scripts/structured_import.inc", L"manual")},
         {L"EventScriptsToInstall.3", installed(L"tests/scripts/structured_export.inc", L"report")},
         {L"EventScriptsToInstall.4", installed(L"examples/docbook.inc", L"article")},
         {L"EventScriptsToInstall.5", installed(L"examples/menu.dvq", L"checks")}});
    RegisterAll<ScriptTest>(host, "Scripts", SOURCE "/tests/scripts");
    RegisterAll<CompiledTest>(host, "Compiled", SOURCE "/tests/scripts");
    RegisterAll<ExampleTest>(host, "Examples", SOURCE "/examples");
    for (const char* page : {"language", "tasks", "second-language"})
        Register<PageTest>(host, "Pages", SOURCE "/docs/" + std::string(page) + ".md");
    Register<RealDocumentTest>(host, "RealDocument", SOURCE "/docs/tasks.md");
    // Small ones: when values are collected makes no difference to them.
    if (threshold != "0") {
        for (const char* page : {"statements", "script-objects"})
            RegisterExamples(host, SOURCE "/docs/reference/" + std::string(page) + ".md");
        testing::RegisterTest("Reference", "Needs", nullptr, nullptr, __FILE__, __LINE__,
                              [&host]() -> testing::Test* { return new NeedsTest(host); });
    }
    return RunTestsOnCheckingHeap();
}
