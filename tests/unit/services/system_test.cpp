// The services of the system behind script objects, on the real system.
#include <cstdio>

#include "base/encodings.h"
#include "base/paths.h"
#include "base/platform.h"
#include "base/text_settings.h"
#include "base/windows_api.h"
#include "objects/services/files.h"
#include "objects/services/fonts.h"
#include "objects/services/ini_files.h"
#include "objects/services/registry.h"
#include "objects/services/windows.h"
#include "tests/unit/support/test_folder.h"

namespace {

using System = TestFolder;
using Names = std::vector<std::string>;

struct Utf8Mode {
    Utf8Mode() { textSettings = {EncodingModes::Utf8, 5}; }
    ~Utf8Mode() { textSettings = before; }
    const TextSettings before = textSettings;
};

}  // namespace

TEST_F(System, HasAnEnvironment) {
    EXPECT_EQ(SetEnvironmentText("ZymTest", std::string(2000, 'x')), 0u);
    EXPECT_EQ(ExpandEnvironmentText("<%ZymTest%>"), "<" + std::string(2000, 'x') + ">");
    EXPECT_EQ(CopyEnvironmentVariable("ZymTest").size(), 2000u);
    EXPECT_EQ(SetEnvironmentText("a=b", "x"), DWORD{ERROR_INVALID_PARAMETER});
    EXPECT_FALSE(UserName().empty());
    EXPECT_FALSE(ComputerName().empty());
    EXPECT_TRUE(PathExists(WindowsDirectory().c_str()));

    const std::string before = CurrentDirectory();
    EXPECT_EQ(SetCurrentDirectoryText(folder_.string()), 0u);
    EXPECT_EQ(FullPathname("a.txt"), Path("a.txt"));
    EXPECT_NE(SetCurrentDirectoryText("none"), 0u);
    EXPECT_EQ(CurrentDirectory(), folder_.string());
    SetCurrentDirectoryText(before);
}

TEST_F(System, RunsPrograms) {
    int32_t code = 0;
    EXPECT_EQ(RunProgram("cmd /c exit 3", -1, &code), 0u);
    EXPECT_EQ(code, 3);
    EXPECT_EQ(RunProgram("cmd /c ping -n 2 127.0.0.1 >nul", 0, &code), 0u);
    EXPECT_EQ(code, 259);
    EXPECT_EQ(RunProgram("no such program", -1, &code), DWORD{ERROR_FILE_NOT_FOUND});
}

TEST_F(System, WorksOnFiles) {
    const uint32_t quiet = FileOperationFlag("noconfirm") | FileOperationFlag("SILENT") |
                           FileOperationFlag("NOERRORUI");
    EXPECT_EQ(FileOperationFlag("other"), 0u);
    std::string message;
    const auto operate = [&](FileOperation operation, const char* from, const char* to) {
        return OperateOnFiles(operation, Path(from), Path(to), quiet, "", &message);
    };
    Store("a.txt", "text");
    EXPECT_EQ(operate(FileOperation::Copy, "a.txt", "b.txt"), 0u);
    EXPECT_EQ(operate(FileOperation::Rename, "b.txt", "c.txt"), 0u);
    EXPECT_EQ(CreateDirectoryText(Path("d")), 0u);
    EXPECT_EQ(CreateDirectoryText(Path("d")), DWORD{ERROR_ALREADY_EXISTS});
    EXPECT_EQ(operate(FileOperation::Move, "c.txt", "d\\e.txt"), 0u);
    EXPECT_EQ(Stored("d/e.txt"), "text");
    EXPECT_EQ(DeleteDirectoryText(Path("d")), DWORD{ERROR_DIR_NOT_EMPTY});
    for (const FileOperation each :
         {FileOperation::Delete, FileOperation::Move, FileOperation::Rename})
        for (const char* folder : {"d\\", "d/"})
            EXPECT_EQ(operate(each, folder, "f"), DWORD{ERROR_INVALID_NAME}) << folder;
    EXPECT_EQ(operate(FileOperation::Delete, "d\\*.*", ""), 0u);
    EXPECT_EQ(DeleteDirectoryText(Path("d")), 0u);
    const std::string longName(1000, 'x');
    for (const FileOperation each :
         {FileOperation::Copy, FileOperation::Delete, FileOperation::Move, FileOperation::Rename}) {
        EXPECT_EQ(operate(each, "none", "f"), DWORD{ERROR_FILE_NOT_FOUND});
        EXPECT_EQ(operate(each, longName.c_str(), "f"), DWORD{ERROR_FILENAME_EXCED_RANGE});
    }
    EXPECT_EQ(Count(), 1u);
}

TEST(Paths, AreTakenApart) {
    struct Row {
        const char *path, *directory, *extension, *replaced;
    };
    const Row rows[] = {
        {"C:\\a\\b.c.d", "C:\\a\\", "d", "C:\\a\\b.c.txt"},
        {"C:b", "C:\\", "", "C:b.txt"},
        {"b.c", "", "c", "b.txt"},
        {"C:\\a.b\\c", "C:\\a.b\\", "", "C:\\a.b\\c.txt"},
        {"C:\\a\\b.c/d", "C:\\a\\b.c/", "", "C:\\a\\b.c/d.txt"},
    };
    for (const Row& row : rows) {
        EXPECT_EQ(ExtractPathname(row.path), row.directory);
        EXPECT_EQ(ExtractFileExtension(row.path), row.extension);
        EXPECT_EQ(RemoveFileExtension(row.path, "txt"), row.replaced);
        EXPECT_EQ(RemoveFileExtension(row.path, ".txt"), row.replaced);
    }
    EXPECT_EQ(RemoveFileExtension("a.b", ""), "a");
}

TEST(Registry, KeepsValuesOfEveryType) {
    const Utf8Mode utf8;
    EXPECT_FALSE(FindRegistryPlace("none", "a"));
    EXPECT_FALSE(FindRegistryPlace("LocalMachine", "a")->isProducts);
    const RegistryPlace test = *FindRegistryPlace("zym", "Test");
    EXPECT_EQ(test.path, FindRegistryPlace(nullptr, "\\Test")->path);
    EXPECT_TRUE(test.isProducts);

    const std::pair<const char*, RegistryValue> values[] = {
        {"number", -5},
        {"text", std::string(5000, 'x') + "\xCE\xB1"},
        {"texts", Names{"a", "\xCE\xB1"}},
        {"", std::string("default")},
    };
    for (const auto& [name, value] : values) {
        EXPECT_EQ(WriteRegistryValue(test, name, value), 0u);
        std::optional<RegistryValue> read;
        EXPECT_EQ(ReadRegistryValue(test, name, &read), 0u);
        EXPECT_EQ(read, value) << name;
    }
    std::optional<Names> names;
    EXPECT_EQ(ListRegistryValues(test, &names), 0u);
    EXPECT_EQ(names->size(), 4u);

    std::optional<RegistryValue> value;
    EXPECT_EQ(ReadRegistryValue(test, "none", &value), DWORD{ERROR_FILE_NOT_FOUND});
    EXPECT_FALSE(value);
    RegSetKeyValueW(test.root, CodePageToWide(test.path).c_str(), L"path", REG_EXPAND_SZ, L"%OS%!",
                    14);
    ReadRegistryValue(test, "path", &value);
    EXPECT_EQ(value, RegistryValue(CopyEnvironmentVariable("OS") + "!"));
    EXPECT_EQ(DeleteRegistryValue(test, "text"), 0u);
    EXPECT_EQ(DeleteRegistryValue(test, "text"), DWORD{ERROR_FILE_NOT_FOUND});

    EXPECT_EQ(CreateRegistryKey(test, "b"), 0u);
    EXPECT_EQ(CreateRegistryKey(test, "c\\d"), 0u);
    EXPECT_EQ(ListRegistryKeys(test, &names), 0u);
    EXPECT_EQ(names, (Names{"b", "c"}));
    names.reset();
    EXPECT_NE(ListRegistryKeys(*FindRegistryPlace(nullptr, "Test\\none"), &names), 0u);
    EXPECT_FALSE(names);
    EXPECT_EQ(ReadRegistryValue(*FindRegistryPlace(nullptr, "Test\\b"), "", &value), 0u);
    EXPECT_EQ(value, RegistryValue(std::string()));
    EXPECT_NE(DeleteRegistryKey(test, "c"), 0u);
    for (const char* key : {"c\\d", "c", "b"}) EXPECT_EQ(DeleteRegistryKey(test, key), 0u);
    EXPECT_EQ(DeleteRegistryKey(*FindRegistryPlace(nullptr, nullptr), "Test"), 0u);
}

TEST_F(System, KeepsIniFiles) {
    Store("a.ini", "; theirs\r\n[one]\r\na=1\r\nunknown\r\n[two]\r\n");
    const std::string file = Path("a.ini");
    const std::string text(5000, 'x');
    EXPECT_EQ(GetIniValue({file, "one", "a"}, "b"), "1");
    EXPECT_EQ(GetIniValue({file, "one", "none"}, "b"), "b");
    EXPECT_EQ(GetIniValue({std::string(1000, 'x'), "one", "a"}, "b"), "b");
    EXPECT_EQ(SetIniValue({file, "one", "long"}, text), 0u);
    EXPECT_EQ(GetIniValue({file, "one", "long"}, ""), text);
    EXPECT_EQ(ListIniSections({file}), (Names{"one", "two"}));
    EXPECT_EQ(DeleteIniKey({file, "one", "long"}), 0u);
    EXPECT_EQ(DeleteIniSection({file, "two"}), 0u);
    EXPECT_EQ(Stored("a.ini").find("; theirs\r\n[one]\r\na=1\r\nunknown"), 0u) << Stored("a.ini");

    // Such a section isn't found again, unless it is there already.
    EXPECT_EQ(SetIniValue({file, "t]o", "a"}, "2"), DWORD{ERROR_INVALID_DATA});
    Store("two.ini", "[t]o]\r\n");
    EXPECT_EQ(SetIniValue({Path("two.ini"), "T]o", "a"}, "2"), 0u);
    EXPECT_EQ(GetIniValue({Path("two.ini"), "t]o", "a"}, ""), "2");

    std::string many = "[many]\r\n";
    for (int i = 0; i < 20000; ++i) many += "key" + std::to_string(i) + "=1\r\n";
    Store("many.ini", many);
    EXPECT_EQ(ListIniKeys({Path("many.ini"), "many"}).size(), 20000u);
    EXPECT_EQ(ListIniSections({Path("none.ini")}), Names());

    const Utf8Mode utf8;
    EXPECT_EQ(SetIniValue({file, "one", "a"}, "\xCE\xB1"), DWORD{ERROR_NO_UNICODE_TRANSLATION});
    EXPECT_EQ(GetIniValue({file, "one", "a"}, ""), "1");
    EXPECT_EQ(SetIniValue({Path("new.ini"), "one", "a"}, "\xCE\xB1"), 0u);
    EXPECT_EQ(GetIniValue({Path("new.ini"), "one", "a"}, ""), "\xCE\xB1");
    EXPECT_EQ(SetIniValue({file, "one", "a", true}, "\xCE\xB1"), 0u);
    EXPECT_NE(Stored("a.ini").find("a=\xCE\xB1"), std::string::npos);
}

TEST(Windows, LeaveTheLastMessageToTheirProgram) {
    PostQuitMessage(5);
    HandleOneMessage();
    MSG message;
    EXPECT_TRUE(PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, UINT{WM_QUIT});
    EXPECT_EQ(message.wParam, WPARAM{5});
}

TEST(Windows, AreFoundByTheirTitles) {
    HWND window = CreateWindowA("EDIT", "Zym Test Window", WS_OVERLAPPEDWINDOW, 0, 0, 10, 10,
                                nullptr, nullptr, nullptr, nullptr);
    ASSERT_TRUE(window);
    const HWND control = CreateWindowA("EDIT", "", WS_CHILD, 0, 0, 9, 9, window,
                                       reinterpret_cast<HMENU>(UINT_PTR{1}), nullptr, nullptr);
    const auto handle = static_cast<int32_t>(reinterpret_cast<intptr_t>(window));
    EXPECT_EQ(FindWindowByTitle("Zym Test Window", false, false), handle);
    EXPECT_EQ(FindWindowByTitle("zym test", true, true), handle);
    EXPECT_EQ(FindWindowByTitle("Zym Test", false, false), 0);
    EXPECT_EQ(FindWindowByTitle("Zym Test Window 2", false, true), 0);
    EXPECT_EQ(SendMessageToWindow(handle, "none", 0, 0), std::nullopt);
    EXPECT_EQ(SendMessageToWindow(0, "PAINT", 0, 0), std::nullopt);
    const Utf8Mode utf8;
    EXPECT_EQ(SendMessageToControl(handle, 1, WM_SETTEXT, 0, "\u65E5"), 1);
    wchar_t text[9] = L"";
    GetWindowTextW(control, text, std::size(text));
    EXPECT_STREQ(text, L"\u65E5");
    EXPECT_TRUE(SendMessageToWindow(handle, "close", 0, 0));
    EXPECT_FALSE(IsWindow(window));
}
