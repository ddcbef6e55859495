// The language as the built engine knows it: what the reference, the editor's catalogue and its
// completion are made of.
//
// Names come from the engine alone. What is said about them stands in texts/, and a name without a
// text is listed all the same.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

// A name with what else it may be called and what it means.
struct Term {
    std::string name;
    std::vector<std::string> otherNames;
    std::string type;  // of its value, where there is one
    std::string about;
    std::string owner;  // who has it, when several types of objects do: "every control"
    std::optional<std::string> parameters{};  // of a method: "{text, first, last}"
    bool isRare = false;                      // an option that few scripts need
};

// One thing that a statement can be about: "Document" in `Open Document File(...)`.
struct Form {
    Term subject;  // without a name when the statement has one form only
    std::vector<Term> options;
    std::string objectType;  // whose properties are options, too
    std::string notes;       // such as what it can't do without
};

struct StatementEntry {
    Term keyword;
    std::vector<std::string> examples;
    std::vector<Form> forms;
    std::string notes;
    std::vector<Term> loops;  // of `Loop`: what `ForEach` finds in objects of a type
};

struct ObjectEntry {
    Term type;
    std::vector<std::string> examples;
    std::vector<Term> properties, methods;
    std::vector<Term> readOnly;  // members that the engine works out
    std::vector<Term> options;   // of `New`, beside the properties
    bool isService = false;      // there is one, and its name stands for it
    bool isSecondName = false;   // of another one, which tells its members
    bool isOfForms = false;      // a form, or a part of one
};

// Of the second language.
struct ClassEntry {
    std::string name, about, base, hostType;  // that its objects have properties of
    std::vector<Term> members, methods, classMethods;
};

struct EventEntry {
    Term event;
    std::vector<Term> variables;
};

struct Language {
    std::vector<StatementEntry> statements;
    std::vector<ObjectEntry> hostObjects;    // FrameMaker's
    std::vector<ObjectEntry> scriptObjects;  // `New EVector`, `eSys`
    std::vector<ClassEntry> classes;
    std::vector<ObjectEntry> values;  // what else a variable may hold: places, tabs, records
    std::vector<Term> valueMembers;   // that every value has
    std::vector<Term> nameMembers;    // that every name has
    std::vector<Term> systemVariables;
    std::vector<EventEntry> events;
    std::vector<Term> notifications;
    // Names of structured import and export, by what they name.
    std::vector<std::pair<std::string, std::vector<std::string>>> structured;
    std::vector<Term> constants, commands;                                    // with their numbers
    std::vector<std::pair<std::string, std::vector<Term>>> errors, statuses;  // by who tells them
    std::vector<Term> settings;  // of the options file: "General.Encoding", with their defaults
};

// What texts/ says: sections of lines "name: text", and a text for the section itself. A method's
// name may have its parameters behind it: "SubString{text, first, last}: text".
class Texts {
  public:
    struct Section {
        std::vector<std::string> names;  // of the things that it is about
        std::string about;
        std::string notes;  // lines of Markdown that begin with "! "
        std::vector<std::string> examples;
        std::vector<Term> terms;
        mutable bool isRead = false;

        // One of the names as people write it.
        std::string WrittenName(const std::string& name) const;
    };

    explicit Texts(const std::filesystem::path& folder);
    // Null without one. Sections may be named by several words: "New Point".
    const Section* Find(const std::string& name) const;
    // The sections whose names begin with the word, which is taken off.
    std::vector<Section> Group(const std::string& word) const;
    // Gives a term the text of the first section that has one, and its name as it is written there.
    // Answers the section's place, or their number.
    size_t Describe(Term& term, const std::vector<std::string>& sections) const;
    // Sections that nobody has looked for, by their first names: nothing is called like that.
    std::vector<std::string> Unread() const;

  private:
    std::vector<Section> sections_;
};

// What the texts say of a script object by its name.
void DescribeObject(ObjectEntry& object, const Texts& texts);

// "FirstPgfInDoc" -> "First paragraph in document"
std::string WordsOfName(const std::string& name, const Texts& texts);

Language AskEngine(const Texts& texts);
std::vector<ObjectEntry> AskExtension(const Texts& texts);

void WritePages(const Language& language, const std::filesystem::path& editorSettings,
                const std::filesystem::path& folder);
// The pages again, as the editor's help.
void WriteHelp(const std::filesystem::path& pages, const std::filesystem::path& folder);
void WriteCatalogue(const Language& language, const std::filesystem::path& folder);
// The names that the editor completes, and the call tips of those that take arguments.
void WriteCompletion(const Language& language, const std::filesystem::path& folder);
