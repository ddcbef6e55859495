// A test with a folder of its own, which goes when the test ends.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "core/streams.h"

class TemporaryFolder : public testing::Test {
  protected:
    TemporaryFolder() { std::filesystem::create_directories(folder_); }
    ~TemporaryFolder() override { std::filesystem::remove_all(folder_); }

    std::string Path(const char* name) const { return (folder_ / name).string(); }
    size_t Count() const {
        namespace fs = std::filesystem;
        return std::distance(fs::directory_iterator(folder_), fs::directory_iterator());
    }
    void Make(const std::string& path, std::string_view text = "text") {
        FileOutputTextStream file;
        ASSERT_EQ(file.Open(path.c_str(), 100, false), 0);
        ASSERT_EQ(file.WriteString(text), text.size());
        ASSERT_EQ(file.Close(), 0);
    }
    std::string Read(const std::string& path) {
        FileInputTextStream file;
        if (int32_t status = file.Open(path.c_str(), 7)) return "status " + std::to_string(status);
        std::string text(file.TotalSize() + 10, '\0');
        text.resize(file.ReadBlock(text.data(), text.size()));
        EXPECT_TRUE(file.AtEnd());
        return text;
    }

    std::filesystem::path folder_ = std::filesystem::temp_directory_path() / "zym core test";
};
