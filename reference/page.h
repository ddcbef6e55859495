// A page of docs/reference/: Markdown with its contents at the top.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "reference/language.h"

std::string Joined(const std::vector<std::string>& names, const char* separator);
// "`EndIf`, `IfEnd`"
std::string Named(const Term& term);
// What GitHub makes of a heading, for links.
std::string AnchorOf(std::string_view heading);

class Page {
  public:
    Page(std::filesystem::path file, std::string title, std::string about);
    Page(const Page&) = delete;
    ~Page();  // writes it

    // Those of the second level stand in the contents, by a shorter name if there is one.
    void Heading(int level, const std::string& text, const std::string& shortName = "");
    void Text(const std::string& text);
    void Example(const std::vector<std::string>& lines);
    void Table(const std::string& title, const std::vector<Term>& terms,
               const char* typeTitle = "value");
    // What few people want to see, behind its title.
    void BeginFolded(const std::string& title);
    void EndFolded();

  private:
    const std::filesystem::path file_;
    const std::string title_, about_;
    std::vector<std::string> contents_;
    std::string body_;
};

// Errors, constants, commands and settings.
void WriteLookupPages(const Language& language, const std::filesystem::path& editorSettings,
                      const std::filesystem::path& folder);
