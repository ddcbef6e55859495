// A test with a folder of its own, which goes when the test ends.
#pragma once

#include <gtest/gtest.h>
#include <process.h>

#include <filesystem>
#include <string>

class TestFolder : public testing::Test {
  protected:
    TestFolder() {
        // A test program that crashed may have had the same number.
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
    }
    ~TestFolder() override { std::filesystem::remove_all(folder_); }

    std::string Path(const char* name) const { return folder_.string() + "\\" + name; }
    size_t Count() const {
        namespace fs = std::filesystem;
        return std::distance(fs::directory_iterator(folder_), fs::directory_iterator());
    }

    std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("zym test " + std::to_string(_getpid()));
};
