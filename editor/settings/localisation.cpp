/*
 * Looks up English texts in a translation file and gives them back with the marks that the
 * caller's text had. Translate turns the text into the form of the names that
 * LocalisationProperties holds, and FormatTranslatedMessage fills the places in its result.
 * LoadTranslations takes the file's name from EditorProperties, so the settings have to be loaded
 * before it.
 */
#include "editor/settings/localisation.h"

#include "base/ascii_case.h"
#include "base/utilities.h"
#include "editor/settings/property_sets.h"

namespace {

constexpr std::string_view Ellipsis = "...", AccessKey = "&";
constexpr std::string_view LineBreak = "\n", WrittenLineBreak = "\\n";

bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

// Some languages add the key behind the text: "Öffnen(&O)".
void RemoveAccessKey(std::string& text) {
    size_t group = text.find("(&");
    // "Öffnen(&O)" loses the four characters from "(" on. A text that is nothing but "(&O)" isn't
    // emptied but becomes "(O)".
    if (group != std::string::npos && group > 0 && text.find(')', group) == group + 3) {
        text.erase(group, 4);
    } else {
        ReplaceAllOccurrences(text, AccessKey, "");
    }
}

}  // namespace

void LoadTranslations(PropertySets& settings) {
    std::string name = settings.EditorProperties.LookupExpanded("locale.properties");
    if (name.empty()) name = "locale.properties";
    settings.LocalisationProperties.Clear();
    settings.LocalisationProperties.ReadPropertyFile(
        FilePath(settings.homeDirectory, name), settings.homeDirectory, &settings.ImportedFiles);
}

std::string Translate(const PropertySets& settings, std::string_view text, bool keepMissing) {
    std::string key = AsciiLower(text);
    for (std::string_view mark : {Ellipsis, AccessKey}) ReplaceAllOccurrences(key, mark, "");
    // A name in a property file can't hold a line break, so the key has a backslash and an "n"
    // there.
    ReplaceAllOccurrences(key, LineBreak, WrittenLineBreak);

    std::string translation = settings.LocalisationProperties.Lookup(key);
    if (translation.empty()) {
        translation = settings.EditorProperties.Lookup("translation.missing");
    } else {
        if (Contains(text, Ellipsis)) translation += Ellipsis;
        // A button's text has no "&", so it must not get one from the line that it shares with a
        // menu.
        if (!Contains(text, AccessKey)) RemoveAccessKey(translation);
        ReplaceAllOccurrences(translation, WrittenLineBreak, LineBreak);
    }
    return translation.empty() && keepMissing ? std::string(text) : translation;
}

std::string FormatTranslatedMessage(const PropertySets& settings, std::string_view text,
                                    const char* first, const char* second, const char* third) {
    std::string message = Translate(settings, text), result;
    const char* const values[] = {first, second, third};
    for (size_t at = 0; at < message.size(); ++at) {
        // A character below "0" wraps round to a huge number and fails the test below, as the 9
        // does. Values are appended and not searched, so a "^1" inside one stays.
        size_t place = message[at] == '^' && at + 1 < message.size() ? message[at + 1] - '0' : 9;
        if (place < std::size(values) && values[place]) {
            result += values[place];
            ++at;
        } else {
            result += message[at];
        }
    }
    return result;
}

std::string DoubleAmpersands(std::string text) {
    // Stepping by 2 passes over both: "a&b" becomes "a&&b", and the search goes on at "b".
    for (size_t at = 0; (at = text.find('&', at)) != text.npos; at += 2) text.insert(at, 1, '&');
    return text;
}
