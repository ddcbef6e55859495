// A test with a folder of its own, whose files it writes and reads through streams.
#pragma once

#include "base/streams.h"
#include "tests/unit/support/test_folder.h"

class TemporaryFolder : public TestFolder {
  protected:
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
};
