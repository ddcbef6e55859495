#include "tests/unit/corvak/shown_form.h"
#include "tests/unit/support/test_folder.h"

using ControlsTextTest = WithFolder<ShownFormTest>;

// The same steps give the same text with a window and without.
TEST_F(ControlsTextTest, EditsAlikeWithAndWithoutAWindow) {
    for (const bool shown : {false, true}) {
        if (shown) Show();
        for (const char* type : {"EEDIT", "EMEdit", "ERichEdit"}) {
            SCOPED_TRACE(type + std::string(shown ? " shown" : ""));
            const Object edit = Control(type, {{"Text", "abcdef"}});
            form.Call("RecalcLayout");
            edit.Set("EndSel", 4);
            edit.Set("StartSel", 2);
            EXPECT_EQ(edit["SelText"], "bc");
            EXPECT_EQ(edit.Call("Copy"), 0);
            EXPECT_EQ(edit.Call("Clear"), 0);
            EXPECT_EQ(edit["Text"], "adef");
            edit.Set("EndSel", 1);
            edit.Call("Paste");
            edit.Call("InsertText", {{"FuncArg1", "X"}});
            EXPECT_EQ(edit["Text"], "bcXadef");
            edit.Call("SelectAll");
            EXPECT_EQ(edit["StartSel"], 1);
            EXPECT_EQ(edit["SelectedText"], "bcXadef");
            edit.Set("SelText", "new");
            EXPECT_EQ(edit["Text"], "new");
            edit.Set("StartSel", 0);
            EXPECT_EQ(edit["StartSel"], 1);
            EXPECT_EQ(edit.Call("InsertText"), 0);
            EXPECT_EQ(edit.Call("Undo"), shown ? 0 : -2522);
            EXPECT_EQ(lastStatus, 0);
        }
    }
}

TEST_F(ControlsTextTest, FindsLines) {
    const std::string longLine(70000, 'x');
    for (const char* type : {"EMEdit", "ERichEdit"}) {
        const Object edit = Control(type, {{"Text", "one\n" + longLine}});
        const auto check = [&] {
            EXPECT_EQ(edit.Call("GetLine"), "one");
            EXPECT_EQ(edit.Call("GetLine", {{"Number", 2}}), longLine);
            for (const int32_t number : {0, 3}) {
                edit.Call("GetLine", {{"Number", number}});
                EXPECT_EQ(lastStatus, -2528);
            }
        };
        edit.Set("HorzAutoScroll", 1);
        check();
        EXPECT_EQ(edit["CurrentLine"], 1);
        Show();
        check();
        EXPECT_EQ(edit["LineCount"], 2);
        edit.Set("CurrentLine", 99);
        EXPECT_EQ(edit["CurrentLine"], 2);
        edit.Set("CurrentCol", 1000000);
        EXPECT_EQ(edit["CurrentCol"], 70001);
        edit.Set("CurrentLine", 0);
        edit.Set("CurrentCol", 3);
        edit.Call("InsertText", {{"Text", "!"}});
        EXPECT_EQ(edit.Call("GetLine"), "on!e");
        Close();
        EXPECT_EQ(edit["LineCount"], 2);
    }
}

// A line costs no more when there is much text behind it.
TEST_F(ControlsTextTest, GivesLinesFast) {
    fakeEngine.encoding = 16;
    for (const char* type : {"EMEdit", "ERichEdit"}) {
        int64_t times[2];
        for (const int32_t more : {0, 1}) {
            std::string text;
            for (int32_t line = 1; line <= 1000; ++line)
                text += "\xC4\x80\xE2\x82\xAC " + std::to_string(line) + "\n";
            for (int32_t line = 0; more && line < 400; ++line) text += std::string(500, 'x') + "\n";
            const Object edit = Control(type, {{"Text", text}, {"Width", 400}});
            Show();
            const int64_t start = Milliseconds();
            for (int32_t line = 1; line <= 1000; ++line)
                EXPECT_EQ(edit.Call("GetLine", {{"Number", line}}),
                          "\xC4\x80\xE2\x82\xAC " + std::to_string(line));
            times[more] = Milliseconds() - start;
            Close();
        }
        EXPECT_LT(times[1], times[0] * 2 + 300) << type;
    }
}

TEST_F(ControlsTextTest, FindsTexts) {
    const Object edit = Control("ERichEdit", {{"Text", "The cat concatenates the Cat"}});
    EXPECT_EQ(edit.Call("FindText", {{"Text", "cat"}}), -1);
    EXPECT_EQ(lastStatus, -2522);
    Show();
    const struct {
        NamedThings arguments;
        int32_t place;
        int32_t status = 0;
    } cases[] = {
        {{{"Text", "cat"}, {"StartPos", 0}}, 4},
        {{{"Text", "cat"}, {"StartPos", 5}}, 11},
        {{{"Text", "cat"}, {"StartPos", 5}, {"Word", 1}, {"NoCase", 1}}, 25},
        {{{"FuncArg1", "CAT"}, {"FuncArg2", 0}, {"FuncArg3", "nocase"}}, 4},
        {{{"Text", "CAT"}, {"StartPos", 0}, {"Case", 1}}, -1},
        {{{"Text", "cat"}, {"Back", 1}}, 4},  // from the selection on, and forwards
        {{{"FuncArg1", "cat"}, {"FuncArg2", "loud"}}, -1, -2408},
        {{{"Text", "cat"}, {"Colour", 1}}, -1, -2408},
        {{{"StartPos", 1}}, -1, -2407},
    };
    for (const auto& [arguments, place, status] : cases) {
        EXPECT_EQ(edit.Call("FindText", arguments), place) << arguments[0].second;
        EXPECT_EQ(lastStatus, status);
    }
    edit.Call("FindText", {{"Text", "concat"}, {"StartPos", 0}});
    EXPECT_EQ(edit["SelText"], "concat");
}

TEST_F(ControlsTextTest, TellsOfChanges) {
    const Object edit = Control("EEDIT", {{"OnChange", Routine{"Changed"}}, {"Text", "a"}});
    const Object rich = Control("ERichEdit", {{"OnSelChange", Routine{"Moved"}}, {"Text", "abc"}});
    std::string calls;
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings&) {
        calls += routine.name + " ";
        return 0;
    };
    Show();
    EXPECT_EQ(calls, "");  // restoring the texts is no change
    SendMessageW(WindowOf(edit), WM_CHAR, 'b', 0);
    EXPECT_EQ(calls, "Changed ");
    rich.Set("EndSel", 3);
    EXPECT_EQ(calls, "Changed Moved ");

    // What a handler corrects in its own field isn't told to it, but to others.
    edit.Set("OnChange", Routine{"Correct"});
    const Object copy = Control("EEDIT", {{"OnChange", Routine{"Copied"}}});
    calls.clear();
    fakeEngine.onCall = [&](const Routine& routine, const NamedThings&) {
        calls += routine.name + " ";
        if (routine.name == "Correct") {
            edit.Set("Text", edit["Text"].As<std::string>() + "!");
            copy.Set("Text", edit["Text"]);
        }
        return 0;
    };
    SendMessageW(WindowOf(edit), WM_CHAR, 'c', 0);
    EXPECT_EQ(calls, "Correct Copied ");
    EXPECT_EQ(copy["Text"], edit["Text"]);
    SendMessageW(WindowOf(edit), WM_CHAR, 'd', 0);
    EXPECT_EQ(calls, "Correct Copied Correct Copied ");

    constexpr WPARAM ctrlA = 1;
    BYTE keys[256] = {};
    keys[VK_CONTROL] = 0x80;
    SetKeyboardState(keys);
    SendMessageW(WindowOf(edit), WM_CHAR, ctrlA, 0);
    keys[VK_CONTROL] = 0;
    SetKeyboardState(keys);
    EXPECT_EQ(edit["SelText"], edit["Text"]);
}

static void Type(HWND window, const std::string& text) {
    for (const char character : text) SendMessageW(window, WM_CHAR, character, 0);
}

TEST_F(ControlsTextTest, TakesMoreThanItShows) {
    const std::string text = "a text that is much longer than its field";
    const Object fields[] = {Control("EEDIT", {{"Width", 60}}),
                             Control("EDROPDOWNBOX", {{"Width", 60}, {"EditBox", 1}})};
    const Object lines = Control("EMEdit", {{"Width", 60}});
    Show();
    for (const Object& field : fields) {
        SetFocus(WindowOf(field));
        Type(GetFocus(), text);
        SendMessageW(GetFocus(), WM_KEYDOWN, VK_HOME, 0);
        Type(GetFocus(), "- ");
        EXPECT_EQ(field["Text"], "- " + text);
    }
    EXPECT_EQ(fields[0]["HorzAutoScroll"], 0);
    for (const int32_t scroll : {1, 0}) fields[0].Set("HorzAutoScroll", scroll);
    Type(WindowOf(fields[0]), "more");
    EXPECT_EQ(fields[0]["Text"], "- more" + text);

    Type(WindowOf(lines), text);
    EXPECT_EQ(lines["Text"], text);
    EXPECT_GT(lines["LineCount"].As<int32_t>(), 2);
}

// A handler that puts a text right as it is typed, here with a comma before the last three digits.
TEST_F(ControlsTextTest, KeepsTheCaretWhileTheTextIsCorrected) {
    const char* const types[] = {"EEDIT", "EMEdit", "ERichEdit"};
    std::vector<Object> fields;
    for (const char* type : types)
        fields.push_back(Control(type, {{"OnChange", Routine{"Correct"}}, {"Width", 200}}));
    Show();
    fakeEngine.onCall = [](const Routine&, const NamedThings& variables) {
        const Object field(variables.at(1).second);
        auto text = field["Text"].As<std::string>();
        std::erase(text, ',');
        if (text.size() > 3) text.insert(text.size() - 3, ",");
        return field.Set("Text", text);
    };
    for (const Object& field : fields) {
        Type(WindowOf(field), "1234");
        EXPECT_EQ(field["Text"], "1,234") << field["ObjectName"];
        field.Set("EndSel", 2);
        Type(WindowOf(field), "56");
        EXPECT_EQ(field["Text"], "156,234");
        EXPECT_EQ(field["StartSel"], 4);
        EXPECT_EQ(field["IsModified"], 1);
    }
}

// Positions are those of the text that scripts read, whatever the window makes of it.
TEST_F(ControlsTextTest, CountsCharacters) {
    fakeEngine.encoding = 16;
    const std::string smile = "\xF0\x9F\x98\x80", alpha = "\xCE\xB1";
    for (const bool shown : {false, true}) {
        if (shown) Show();
        for (const char* type : {"EEDIT", "EMEdit", "ERichEdit"})
            for (const std::string lineEnd : {"\n", "\r\n"}) {
                if (type == std::string("EEDIT") && lineEnd != "\n") continue;
                SCOPED_TRACE(type + std::to_string(shown) + std::to_string(lineEnd.size()));
                const int32_t end = static_cast<int32_t>(lineEnd.size());
                const Object edit = Control(
                    type, {{"Text", smile + lineEnd + alpha + smile + "x"}, {"Width", 200}});
                form.Call("RecalcLayout");
                EXPECT_EQ(edit["Text"], smile + lineEnd + alpha + smile + "x");
                edit.Set("EndSel", 4 + end);
                edit.Set("StartSel", 3 + end);
                EXPECT_EQ(edit["SelText"], smile);
                EXPECT_EQ(edit["StartSel"], 3 + end);
                EXPECT_EQ(edit["EndSel"], 4 + end);
                if (!shown || type == std::string("EEDIT")) continue;
                EXPECT_EQ(edit["CurrentCol"], 2);
                edit.Set("CurrentCol", 3);
                edit.Call("InsertText", {{"Text", "!"}});
                EXPECT_EQ(edit.Call("GetLine", {{"Number", 2}}), alpha + smile + "!x");
                if (type != std::string("ERichEdit")) continue;
                EXPECT_EQ(edit.Call("FindText", {{"Text", "x"}, {"StartPos", 0}}), 4 + end);
                EXPECT_EQ(edit.Call("FindText", {{"Text", "!"}, {"StartPos", 4 + end}}), -1);
            }
    }
}

TEST_F(ControlsTextTest, GoesToFilesAndBack) {
    const std::string path = Path("text.txt");
    const auto content = [&] { return Stored("text.txt"); };
    const Object edit = Control("EMEdit", {{"Text", "one\ntwo\r\nthree"}});
    EXPECT_EQ(edit.Call("SaveTextToFile", {{"Filename", path}}), 0);
    EXPECT_EQ(content(), "one\r\ntwo\r\nthree");
    edit.Set("Text", "!");
    EXPECT_EQ(edit.Call("SaveTextToFile", {{"FuncArg1", path}, {"FuncArg2", "append"}}), 0);
    EXPECT_EQ(content(), "one\r\ntwo\r\nthree!");
    EXPECT_EQ(edit.Call("SaveTextToFile", {{"FuncArg1", path}, {"FuncArg2", "yes"}}), -2408);
    Show();
    EXPECT_EQ(edit.Call("LoadFromTextFile", {{"Filename", path}}), 0);
    EXPECT_EQ(edit["Text"], "one\ntwo\nthree!");
    EXPECT_EQ(edit["LineCount"], 3);
    EXPECT_EQ(edit.Call("LoadTextFromFile", {{"Filename", Path("none.txt")}}), -2404);
    EXPECT_EQ(edit.Call("LoadTextFromFile"), -2404);
    EXPECT_EQ(edit.Call("SaveTextToFile"), -2404);
    EXPECT_EQ(edit["LineCount"], 3);
    edit.Set("Text", "!");
    EXPECT_EQ(edit.Call("SaveTextToFile", {{"Filename", path}}), 0);
    EXPECT_EQ(content(), "!");
}

// The bytes of each file, what scripts in UTF-8 read of it, and what comes back with one more
// letter: each that the encoding has, and one that the Windows code page lacks.
TEST_F(ControlsTextTest, KeepsTheEncodingsOfFiles) {
    using namespace std::string_literals;
    fakeEngine.encoding = 16;
    const struct {
        std::string file, text, withUmlaut, withOmega;
    } cases[] = {
        {"K\xE4se", "K\xC3\xA4se", "K\xE4se\xFC", "K\xC3\xA4se\xCE\xA9"},
        {"K\xC3\xA4se", "K\xC3\xA4se", "K\xC3\xA4se\xC3\xBC", "K\xC3\xA4se\xCE\xA9"},
        {"\xEF\xBB\xBF\xC3\xA4", "\xC3\xA4", "\xEF\xBB\xBF\xC3\xA4\xC3\xBC",
         "\xEF\xBB\xBF\xC3\xA4\xCE\xA9"},
        {"\xFF\xFE\xE4\0"s, "\xC3\xA4", "\xFF\xFE\xE4\0\xFC\0"s, "\xFF\xFE\xE4\0\xA9\x03"s},
        {"\xFE\xFF\0\xE4"s, "\xC3\xA4", "\xFE\xFF\0\xE4\0\xFC"s, "\xFE\xFF\0\xE4\x03\xA9"s},
    };
    const Object edit = Control("EMEdit");
    for (const auto& [file, text, withUmlaut, withOmega] : cases)
        for (const bool append : {false, true}) {
            SCOPED_TRACE(text + std::to_string(append));
            for (const auto& [letter, expected] :
                 {std::pair("\xC3\xBC", withUmlaut), std::pair("\xCE\xA9", withOmega)}) {
                Store("text.txt", file);
                edit.Call("LoadTextFromFile", {{"Filename", Path("text.txt")}});
                EXPECT_EQ(edit["Text"], text);
                edit.Set("Text", append ? letter : text + letter);
                NamedThings where = {{"Filename", Path("TEXT.txt")}};
                if (append) where.push_back({"Append", 1});
                EXPECT_EQ(edit.Call("SaveTextToFile", where), 0);
                EXPECT_EQ(Stored("text.txt"), expected);
            }
        }
    EXPECT_EQ(edit.Call("SaveTextToFile", {{"Filename", Path("other.txt")}}), 0);
    EXPECT_EQ(Stored("other.txt"), "\xCE\xA9");

    // UTF-16 without a mark is no text, but mustn't leave the field empty either.
    Store("text.txt", "\0a\0b"s);
    edit.Call("LoadTextFromFile", {{"Filename", Path("text.txt")}});
    EXPECT_EQ(edit["Text"], "ab");

    // Texts that a script has read itself.
    edit.Set("Text", "K\xE4se");
    EXPECT_EQ(edit["Text"], "K\xC3\xA4se");
}
