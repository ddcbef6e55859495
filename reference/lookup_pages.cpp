// Pages to look something up in: numbers of errors, constants, commands and settings.
#include <fstream>

#include "base/strings.h"
#include "reference/page.h"

namespace {

// A table for each letter.
void WriteNumbers(const std::filesystem::path& file, const char* title, const char* about,
                  const std::vector<Term>& names) {
    Page page(file, title, about);
    // No step stands here, because the inner loop moves i on. It takes at least one name each
    // time, since the letter comes from names[i] itself, so the outer loop ends.
    for (size_t i = 0; i < names.size();) {
        const char letter = UpperCase(names[i].name[0]);
        std::vector<Term> rows;
        // Neighbours are gathered and nothing is sorted, so names must come in the order of their
        // letters, ignoring case. "Left, lower, Main" gives L with two rows and M with one, but
        // "Left, Main, lower" would give L, M and L again.
        for (; i < names.size() && UpperCase(names[i].name[0]) == letter; ++i)
            rows.push_back(names[i]);
        page.Heading(2, std::string(1, letter));
        page.Table("name", rows, "number");
    }
}

// The file as it is: every line can be copied from the page.
void WriteEditorSettings(const std::filesystem::path& settings, const std::filesystem::path& file) {
    Page page(file, "Settings of the script editor",
              "How the editor behaves until you say otherwise. Copy a line into your own settings "
              "and change it there: the menu Options, Open User Properties opens them "
              "(`NorvStudioUser.properties`). A file `NorvStudio.properties` in a folder holds for "
              "the scripts in it. 1 is yes, 0 is no. What the menus change as well (bars, line "
              "numbers, margins, wrapping, white space, indentation, and `split.vertical`, "
              "`output.wrap` and `usemonofont`) the editor keeps when it closes, and that counts "
              "more than your settings: change it in the menus.");
    constexpr std::string_view rule = "# ---- ";
    std::vector<std::string> lines;
    // Ends a section: blank lines before the next rule are dropped, and the rest becomes one
    // block. The lines are cleared so that they don't come again below the next heading.
    const auto finish = [&] {
        while (!lines.empty() && lines.back().empty()) lines.pop_back();
        page.Example(lines);
        lines.clear();
    };
    std::ifstream stream(settings);
    bool isInside = false;  // behind what the file says of itself
    for (std::string line; std::getline(stream, line);) {
        if (line.starts_with(rule)) {
            finish();
            isInside = true;
            // In "# ---- Colours ----" the rule takes 7 characters and the last " ----" begins at
            // 14, so 14 - 7 = 7 characters are the heading. Without a closing rule, rfind finds
            // the one at 1; 1 - 7 wraps to a huge count, and substr stops at the end of the line.
            page.Heading(2, line.substr(rule.size(), line.rfind(" ----") - rule.size()));
        } else if (isInside) {
            lines.push_back(line);
        }
    }
    // No rule follows the last section, so it is ended here.
    finish();
}

}  // namespace

// Writes five pages into a folder that must exist already. The pages made here stand in blocks of
// their own, so that each is written at its closing brace.
void WriteLookupPages(const Language& language, const std::filesystem::path& editorSettings,
                      const std::filesystem::path& folder) {
    {
        Page page(folder / "errors.md", "Errors",
                  "`ErrorCode` holds the number of the last error, `ErrorMsg` its text. What "
                  "FrameMaker refuses prints nothing. What the engine refuses is printed with its "
                  "line. 0 means that all went well; nothing resets it but you.");
        for (const auto& [title, errors] : language.errors) {
            page.Heading(2, title);
            page.Table("number", errors);
        }
        page.Heading(2, "What ReturnStatus gets");
        page.Text(
            "`Open Document File(vFile) NewVar(vDoc) ReturnStatus(vNames);` puts the names "
            "of what was peculiar into a list of texts.");
        for (const auto& [title, names] : language.statuses) {
            page.Heading(3, "ReturnStatus of " + title);
            std::vector<std::string> texts;
            for (const Term& name : names) texts.push_back('`' + name.name + '`');
            page.Text(Joined(texts, ", "));
        }
    }
    WriteNumbers(folder / "constants.md", "Constants",
                 "Names for the numbers that properties and options take: "
                 "`vPgf.PgfAlignment = PgfRight;`. A property gives the number back. Dialogs "
                 "answer `YesButton`, "
                 "`NoButton` and so on: `vButton = Yes` is true after No.",
                 language.constants);
    WriteNumbers(folder / "commands.md", "Commands of FrameMaker",
                 "`Execute FrameCommand KbdCopy;` carries one out, as if the user had chosen it.",
                 language.commands);
    {
        Page page(
            folder / "options-file.md", "The options file",
            "What the engine reads when FrameMaker starts: `dorvis.ini` in the folder "
            "`ZymSession.UserSettingsDir`. `General.Encoding` is the line `Encoding=` below "
            "`[General]`. With `./run`, `--set General.Encoding=FrameRoman` sets an option for "
            "one run. Switches are `Yes` or `No`.");
        // What a setting starts with is in its type, hence the column's title. The column is left
        // out if no setting has one.
        page.Table("option", language.settings, "at first");
    }
    WriteEditorSettings(editorSettings, folder / "editor-settings.md");
}
