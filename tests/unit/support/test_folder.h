// A test with a folder of its own, which goes when the test ends.
#pragma once

#include <gtest/gtest.h>
#include <process.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

template <class Fixture>
class WithFolder : public Fixture {
  protected:
    WithFolder() {
        // A test program that crashed may have had the same number.
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
    }
    ~WithFolder() override { std::filesystem::remove_all(folder_); }

    std::string Path(const char* name) const { return folder_.string() + "\\" + name; }
    size_t Count() const {
        namespace fs = std::filesystem;
        return std::distance(fs::directory_iterator(folder_), fs::directory_iterator());
    }
    void Store(const char* name, const std::string& bytes) const {
        const std::filesystem::path path = folder_ / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << bytes;
    }
    std::string Stored(const char* name) const {
        std::ifstream file(folder_ / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("zym test " + std::to_string(_getpid()));
};

using TestFolder = WithFolder<testing::Test>;
