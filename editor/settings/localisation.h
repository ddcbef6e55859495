// The editor's texts in the user's language. A localisation file is a property file whose names are
// the English texts, in any case and without "&" and "...":
//
//     open file=&Datei öffnen
//
// One line serves "&Open File..." in a menu and "Open File" on a button.
#pragma once

#include <string>
#include <string_view>

class PropertySets;

// The file that "locale.properties" names, in the home directory.
void LoadTranslations(PropertySets& settings);

// Without a translation it is the text itself, unless "translation.missing" says what to show.
// Those who want to know whether there was one don't keep the missing ones, which are empty then.
std::string Translate(const PropertySets& settings, std::string_view text, bool keepMissing = true);

// The texts take the places of "^0", "^1" and "^2"; a null one leaves its place as it is.
std::string FormatTranslatedMessage(const PropertySets& settings, std::string_view text,
                                    const char* first = nullptr, const char* second = nullptr,
                                    const char* third = nullptr);

// For names in menus, tabs and tool tips, where a single "&" underlines the next letter.
std::string DoubleAmpersands(std::string text);
