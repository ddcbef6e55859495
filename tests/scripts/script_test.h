// Scripts as tests: what a script prints stands in comments beside the statements that print it.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "tests/scripts/expectations.h"
#include "tests/scripts/script_host.h"

// Blanks at the end of a line don't count, since nobody sees them in the script.
void Compare(const std::string& path, const LinesBySource& expected, const LinesBySource& printed);

class ScriptTest : public testing::Test {
  public:
    ScriptTest(ScriptHost& host, std::filesystem::path path)
        : host_(host), path_(std::move(path)) {}
    void TestBody() override;

  private:
    ScriptHost& host_;
    const std::filesystem::path path_;
};

template <class Test>
void Register(ScriptHost& host, const char* suite, const std::filesystem::path& file) {
    const std::filesystem::path path = std::filesystem::absolute(file).make_preferred();
    testing::RegisterTest(suite, path.stem().string().c_str(), nullptr, nullptr,
                          path.string().c_str(), 1,
                          [&host, path]() -> testing::Test* { return new Test(host, path); });
}

// Every script of the folder.
template <class Test>
void RegisterAll(ScriptHost& host, const char* suite, const char* folder) {
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".dvq") Register<Test>(host, suite, entry.path());
}
