#include <gtest/gtest.h>

#include "editor/settings/command_names.h"
#include "editor/settings/localisation.h"
#include "editor/settings/property_sets.h"
#include "editor/settings/style_spec.h"
#include "tests/unit/support/test_folder.h"

namespace {

TEST(Shortcuts, AreParsed) {
    constexpr uint32_t Ctrl = KeyModifier::Control << 16, Shift = KeyModifier::Shift << 16,
                       Alt = KeyModifier::Alt << 16;
    struct Case {
        const char* text;
        uint32_t key;
    };
    for (const Case& each : std::initializer_list<Case>{{"Ctrl+Shift+F5", Ctrl | Shift | 116},
                                                        {"F5Ctrl+Shift+", Ctrl | Shift | 116},
                                                        {"Alt+A", Alt | 'A'},
                                                        {"a", 'A'},
                                                        {"F13", 0},
                                                        {"F", 'F'},
                                                        {"V200", 200},
                                                        {"V0", 0},
                                                        {"Keypad5", 101},
                                                        {"Keypad12", 0},
                                                        {"KeypadPlus", 107},
                                                        {"Ctrl+PageDown", Ctrl | 34},
                                                        {"pagedown", 0},
                                                        {"Alt+", 0},
                                                        {"", 0}}) {
        EXPECT_EQ(ParseShortcutKey(each.text), each.key) << each.text;
    }
    EXPECT_TRUE(ShortcutMatches(Ctrl | 116, 116, KeyModifier::Control));
    EXPECT_FALSE(ShortcutMatches(Ctrl | 116, 116, 0));
    EXPECT_FALSE(ShortcutMatches(Ctrl | 17, 17, KeyModifier::Control));
    EXPECT_FALSE(ShortcutMatches(0, 0, 0));

    EXPECT_EQ(ParseUserShortcuts("F5|IDM_GO").size(), 0u);
    auto shortcuts = ParseUserShortcuts("F5|IDM_GO|F6|2024|F7|");
    ASSERT_EQ(shortcuts.size(), 2u);
    EXPECT_EQ(CommandIdFromName(shortcuts[0].command), 303);
    EXPECT_EQ(CommandIdFromName(shortcuts[1].command), 2024);
    EXPECT_EQ(CommandIdFromName("idm_go"), 0);
}

TEST(StyleSpec, SaysWhatItChanges) {
    StyleSpec spec("font:Courier New|Mono,size:x,fore:#ff0000,back:#0000FF,bold,notbold,case:up,?");
    EXPECT_EQ(spec.font, "Courier New,Mono");
    EXPECT_EQ(spec.size, 0);
    EXPECT_EQ(spec.ForeColour(), 0xFFu);
    EXPECT_EQ(spec.BackColour(), 0xFF0000u);
    EXPECT_FALSE(spec.bold);
    EXPECT_EQ(spec.letterCase, 1);
    EXPECT_EQ(spec.specified, StyleSpec::Font | StyleSpec::Size | StyleSpec::Fore |
                                  StyleSpec::Back | StyleSpec::Bold | StyleSpec::Case);
    spec.Parse("notvisible,case,,fore:#12");
    EXPECT_FALSE(spec.visible);
    EXPECT_EQ(spec.letterCase, 0);
    EXPECT_EQ(spec.ForeColour(), 0x12u);
    EXPECT_EQ(StyleSpec("").specified, 0u);
}

class SettingsFiles : public TestFolder {
  protected:
    PropertySets settings{folder_.string(), folder_.string()};
};

TEST_F(SettingsFiles, NameALibraryToLoadUnlessTheyLieBesideTheScript) {
    const std::string wish = "lexerpath.*.dvq=planted.dll\nlexers=planted\nwidth=8\n";
    Store("work/NorvStudio.properties", wish);
    Store("work/NorvStudioDirectory.properties", wish);
    Store("NorvStudioGlobal.properties", "properties.directory.enable=1\nlexers=lexers\n");
    const auto library = [&] {
        settings.LoadEmbeddedDefaults("");
        settings.LoadGlobalAndUserFiles();
        settings.LoadLocalFile(Path("work\\script.dvq"));
        return settings.LexerLibrary("script.dvq");
    };
    EXPECT_EQ(library(), "");
    EXPECT_EQ(settings.EditorProperties.Lookup("width"), "8");
    EXPECT_EQ(settings.DirectoryProperties.Lookup("width"), "8");
    Store("NorvStudioUser.properties", "lexerpath.*.dvq=$(RorudAdivuvaZira)\\$(lexers)\\dvq.dll\n");
    EXPECT_EQ(library(), Path("lexers\\dvq.dll"));
}

// Where the product is installed, they can't write.
TEST_F(SettingsFiles, AreTheUsersOwnAndThoseOfAllUsers) {
    for (const char* name : {"NorvStudioUser.properties", "abbrev.properties"}) {
        Store((std::string("home/") + name).c_str(), "one=all\ntwo=all\n");
        Store((std::string("user/") + name).c_str(), "two=own\n");
    }
    PropertySets both(Path("home"), Path("user"));
    EXPECT_EQ(both.UserFile().Text(), Path("user\\NorvStudioUser.properties"));
    both.AbbreviationFile = both.DefaultAbbreviationFile();
    both.LoadGlobalAndUserFiles();
    both.LoadAbbreviationFile();
    for (const EditorPropertyFile* set : {&both.UserProperties, &both.AbbreviationProperties}) {
        EXPECT_EQ(set->Lookup("one"), "all");
        EXPECT_EQ(set->Lookup("two"), "own");
    }
}

TEST_F(SettingsFiles, TranslateTexts) {
    Store("de.properties",
          "Open File=&Datei \xF6"
          "ffnen\nsave=Speichern(&S)\ntwo\\nlines=Zwei\\nZeilen\n"
          "could not save '^0' as ^1=^1 statt ^0 && ^2\n");
    settings.EditorProperties.Define("locale.properties", "de.properties");
    LoadTranslations(settings);
    struct Case {
        const char *text, *translation;
    };
    for (const Case& each : std::initializer_list<Case>{{"&Open File...",
                                                         "&Datei \xF6"
                                                         "ffnen..."},
                                                        {"open file",
                                                         "Datei \xF6"
                                                         "ffnen"},
                                                        {"&Save", "Speichern(&S)"},
                                                        {"Save", "Speichern"},
                                                        {"Two\nLines", "Zwei\nZeilen"},
                                                        {"&Missing...", "&Missing..."}}) {
        EXPECT_EQ(Translate(settings, each.text), each.translation);
    }
    EXPECT_EQ(Translate(settings, "Missing", false), "");
    EXPECT_EQ(FormatTranslatedMessage(settings, "Could not save '^0' as ^1", "^1", "b"),
              "b statt ^1  ^2");
    settings.EditorProperties.Define("translation.missing", "?");
    EXPECT_EQ(Translate(settings, "Missing"), "?");
}

}  // namespace
