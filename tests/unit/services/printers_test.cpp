// Printers, the host's print setup and fonts. The test makes a printer of its own.
#include "objects/services/printers.h"

#include <winsock2.h>
#include <winspool.h>

#include "base/encodings.h"
#include "base/windows_api.h"
#include "hostkit/calls.h"
#include "objects/services/fonts.h"
#include "tests/unit/support/test_folder.h"

#include <commdlg.h>

namespace {

// Makes a second movable block with the same bytes, which belongs to the caller. The block passed
// in stays the owner's and is left unlocked.
HGLOBAL Copy(HGLOBAL block) {
    HGLOBAL copy = GlobalAlloc(GMEM_MOVEABLE, GlobalSize(block));
    std::copy_n(static_cast<char*>(GlobalLock(block)), GlobalSize(block),
                static_cast<char*>(GlobalLock(copy)));
    GlobalUnlock(block);
    GlobalUnlock(copy);
    return copy;
}

// A host with nothing but a print setup.
class Printing : public TestFolder {
  protected:
    Printing() {
        table_.size = sizeof table_;
        // The table takes plain functions, so the lambdas capture nothing and the two blocks are
        // static. The caller gets copies and may free them without touching the setup; -1 tells
        // that there is none.
        table_.GetPrintSetup = [](void** mode, void** names) {
            if (!mode_) return -1;
            *mode = Copy(mode_);
            *names = Copy(names_);
            return 0;
        };
        table_.SetPrintSetup = [](void* mode, void* names) {
            // Frees the old blocks before copying, so the ones passed in must not be mode_ and
            // names_ themselves.
            Free();
            mode_ = Copy(mode);
            names_ = Copy(names);
            return 0;
        };
        hostCalls = &table_;
        // GHND fills the block with zeros, so no field is marked as set and settings read as
        // "none" at first.
        mode_ = GlobalAlloc(GHND, sizeof(DEVMODEA));
        names_ = GlobalAlloc(GHND, sizeof(DEVNAMES) + 1);
    }
    ~Printing() override {
        // The table goes with the fixture, so the global pointer must not outlast it.
        hostCalls = nullptr;
        Free();
    }
    static void Free() {
        // The pointer becomes null as the block is freed, so a second call does nothing.
        // HasSettings calls this itself before the destructor does.
        if (mode_) GlobalFree(std::exchange(mode_, nullptr));
        if (names_) GlobalFree(std::exchange(names_, nullptr));
    }

    // Turns each outcome into a text that can be compared: "no setup" if reading fails, "none" if
    // it works but there is no value, and otherwise the text or the number in digits.
    static std::string Setting(PrintSettingName name) {
        std::optional<PrintSetting> setting;
        if (ReadPrintSetting(name, &setting)) return "no setup";
        if (!setting) return "none";
        const auto* text = std::get_if<std::string>(&*setting);
        return text ? *text : std::to_string(std::get<int32_t>(*setting));
    }

    // Wine's driver takes a description of a PostScript printer, which it has in itself.
    void AddPrinters(std::initializer_list<const wchar_t*> names) {
        HMODULE library = LoadLibraryW(L"winspool.drv");
        HRSRC resource = FindResourceW(library, MAKEINTRESOURCEW(1), L"PPDFILE");
        ASSERT_TRUE(resource);
        // The resource is part of the loaded library, so it has to be stored before the library is
        // freed.
        Store("generic.ppd",
              {static_cast<const char*>(LockResource(LoadResource(library, resource))),
               SizeofResource(library, resource)});
        FreeLibrary(library);
        std::wstring ppd = (folder_ / "generic.ppd").wstring();
        // The records take pointers to writable text, so these strings are variables that last
        // until the calls are done.
        std::wstring driver = L"wineps.drv", type = L"RAW", name = L"Zym Test Driver";
        std::wstring processor = L"WinPrint", port = (folder_ / "out.ps").wstring();
        DRIVER_INFO_3W drivers{};
        drivers.cVersion = 3;
        drivers.pName = name.data();
        drivers.pDriverPath = drivers.pConfigFile = driver.data();
        drivers.pDataFile = ppd.data();
        drivers.pDefaultDataType = type.data();
        ASSERT_TRUE(AddPrinterDriverExW(nullptr, 3, reinterpret_cast<BYTE*>(&drivers),
                                        APD_COPY_NEW_FILES | APD_COPY_FROM_DIRECTORY));
        for (std::wstring printer : names) {
            PRINTER_INFO_2W info{};
            info.pPrinterName = printer.data();
            info.pPortName = port.data();
            info.pDriverName = name.data();
            info.pPrintProcessor = processor.data();
            info.pDatatype = type.data();
            HANDLE handle = AddPrinterW(nullptr, 2, reinterpret_cast<BYTE*>(&info));
            // A printer left by an earlier run is as good as a new one. There is no handle to
            // close then.
            EXPECT_TRUE(handle || GetLastError() == ERROR_PRINTER_ALREADY_EXISTS);
            if (handle) ClosePrinter(handle);
        }
    }

    static inline HGLOBAL mode_ = nullptr;
    static inline HGLOBAL names_ = nullptr;
    HostCallTable table_{};
};

}  // namespace

TEST_F(Printing, HasSettings) {
    using enum PrintSettingName;
    EXPECT_EQ(Setting(Orientation), "none");
    // Case does not matter when a setting is written, and reading gives the usual spelling.
    EXPECT_EQ(WritePrintSetting(Orientation, "landscape"), 0);
    EXPECT_EQ(Setting(Orientation), "Landscape");
    // A word that is not known is refused, and the setting before it stays.
    EXPECT_EQ(WritePrintSetting(Orientation, "Sideways"), -2506);
    EXPECT_EQ(Setting(Orientation), "Landscape");
    EXPECT_EQ(WritePrintSetting(PaperSize, "PEnv10Rotated"), 0);
    // Windows gives DMPAPER_LAST the same number as the rotated envelope. One number has two
    // names, so another one comes back than was written.
    EXPECT_EQ(Setting(PaperSize), "Last");
    EXPECT_TRUE(IsPrintSettingNumber(NumCopies));
    EXPECT_EQ(WritePrintSetting(NumCopies, 3), 0);
    EXPECT_EQ(Setting(NumCopies), "3");
    EXPECT_EQ(WritePrintSetting(Quality, "Draft"), 0);
    auto* mode = static_cast<DEVMODEA*>(GlobalLock(mode_));
    // A quality above zero is a resolution in dots per inch and not one of the named grades, so
    // there is no word for it.
    mode->dmPrintQuality = 600;
    GlobalUnlock(mode_);
    EXPECT_EQ(Setting(Quality), "");

    // Nothing has been saved yet. After the save below, the 3 comes back although 9 was written in
    // between.
    EXPECT_EQ(RestoreCurrPrintInfo(), -3);
    EXPECT_EQ(SaveCurrPrintInfo(), 0);
    EXPECT_EQ(WritePrintSetting(NumCopies, 9), 0);
    EXPECT_EQ(RestoreCurrPrintInfo(), 0);
    EXPECT_EQ(Setting(NumCopies), "3");
    // Takes the setup away from the host, so that saving, reading and writing all have to report
    // it.
    Free();
    EXPECT_EQ(SaveCurrPrintInfo(), -2);
    EXPECT_EQ(Setting(NumCopies), "no setup");
    EXPECT_EQ(WritePrintSetting(NumCopies, 9), -2510);
}

TEST_F(Printing, ChoosesPrinters) {
    AddPrinters({L"Zym One", L"Zym Two"});
    const std::vector<std::string> printers = LocalPrinters();
    // The machine may have printers of its own, so two is the least and not the exact number.
    EXPECT_GE(printers.size(), 2u);
    // With two names in turn, the second round has to change what the first one set.
    for (const char* name : {"Zym One", "Zym Two"}) {
        SetDefaultPrinterText(name);
        EXPECT_EQ(DefaultPrinter(), name);
        EXPECT_EQ(WriteCurrentPrinter(name), 0);
        std::string current;
        EXPECT_EQ(ReadCurrentPrinter(&current), 0);
        EXPECT_EQ(current, name);
    }
    // Choosing a printer brings in its own settings, so the paper size is known now without having
    // been written.
    EXPECT_NE(Setting(PrintSettingName::PaperSize), "none");
    EXPECT_EQ(WriteCurrentPrinter("none"), -2506);
}

TEST(Fonts, TellWhatTheyHave) {
    HWND window = CreateWindowA("EDIT", "Zym", WS_OVERLAPPEDWINDOW, 0, 0, 10, 10, nullptr, nullptr,
                                nullptr, nullptr);
    const std::vector<std::string> fonts = GetFontInfo("");
    ASSERT_FALSE(fonts.empty());
    const std::string& first = fonts.front();
    // The name follows nine characters and ends at the first semicolon. If that is at 14, the name
    // is the five characters from 9 to 13.
    const std::string name = first.substr(9, first.find(';') - 9);
    EXPECT_FALSE(GetFontCharsetList(name).empty()) << first;
    // A name narrows the list, while the empty name above gave the fonts without a choice.
    EXPECT_LT(GetFontInfo(name).size(), fonts.size());
    EXPECT_TRUE(GetFontInfo("no such font").empty());
    DestroyWindow(window);
}
