// docs/reference/: a page for each kind of thing, as Markdown.
#include <algorithm>
#include <fstream>
#include <iterator>

#include "editor/files/ascii_case.h"
#include "reference/language.h"

namespace {

std::string Joined(const std::vector<std::string>& names, const char* separator) {
    std::string text;
    for (const std::string& name : names) text += (text.empty() ? "" : separator) + name;
    return text;
}

std::string Named(const Term& term) {
    std::string text = "`" + term.name + (term.arguments ? "{" + *term.arguments + "}`" : "`");
    for (const std::string& other : term.otherNames) text += ", `" + other + "`";
    return text;
}

class Page {
  public:
    Page(const std::filesystem::path& file, const std::string& title, const std::string& about)
        : out_(file, std::ios::binary) {
        out_ << "<!-- Made by the build: see reference/. -->\n# " << title << "\n\n"
             << about << "\n";
    }

    void Heading(int level, const std::string& text) {
        out_ << '\n' << std::string(level, '#') << ' ' << text << "\n";
    }
    void Text(const std::string& text) {
        if (!text.empty()) out_ << '\n' << text << "\n";
    }
    void Example(const std::vector<std::string>& lines) {
        if (lines.empty()) return;
        out_ << '\n';
        for (const std::string& line : lines) out_ << "    " << line << "\n";
    }
    void Table(const std::string& title, const std::vector<Term>& terms) {
        if (terms.empty()) return;
        const bool typed = !terms.front().type.empty();
        out_ << "\n| " << title << (typed ? " | value" : "") << " | |\n| --- | "
             << (typed ? "--- | " : "") << "--- |\n";
        for (const Term& term : terms) {
            out_ << "| " << Named(term) << " | ";
            if (typed) out_ << term.type << " | ";
            out_ << term.about << " |\n";
        }
    }

  private:
    std::ofstream out_;
};

bool HaveSameOptions(const Form& a, const Form& b) {
    return std::equal(
        a.options.begin(), a.options.end(), b.options.begin(), b.options.end(),
        [](const Term& x, const Term& y) { return x.name == y.name && x.about == y.about; });
}

// Forms with the same options share a table.
void WriteForms(Page& page, const StatementEntry& statement) {
    std::vector<const Form*> rest;
    for (const Form& form : statement.forms) rest.push_back(&form);
    while (!rest.empty()) {
        const Form& first = *rest.front();
        std::vector<Term> subjects;
        std::erase_if(rest, [&](const Form* form) {
            if (!HaveSameOptions(*form, first)) return false;
            if (!form->subject.name.empty()) subjects.push_back(form->subject);
            if (!form->objectType.empty())
                subjects.back().about +=
                    " [Properties](framemaker-objects.md#" + AsciiLower(form->objectType) + ")";
            return true;
        });
        page.Table(statement.keyword.name + " ...", subjects);
        page.Table("option", first.options);
    }
}

void WriteStatements(const Language& language, const std::filesystem::path& folder) {
    Page page(folder / "statements.md", "Statements",
              "Every statement with its options, `Name(value)` or the name alone. Case doesn't "
              "matter, and a semicolon ends a statement.");
    for (const StatementEntry& statement : language.statements) {
        page.Heading(2, Joined(statement.keyword.otherNames.empty()
                                   ? std::vector{statement.keyword.name}
                                   : std::vector{statement.keyword.name + ", " +
                                                 Joined(statement.keyword.otherNames, ", ")},
                               ", "));
        page.Text(statement.keyword.about);
        page.Example(statement.examples);
        WriteForms(page, statement);
    }
}

// What only this type has, or what all types with the same owner have.
std::vector<Term> Owned(const std::vector<Term>& terms, const std::string& owner) {
    std::vector<Term> owned;
    std::ranges::copy_if(terms, std::back_inserter(owned),
                         [&](const Term& term) { return term.owner == owner; });
    return owned;
}

// "What every control has", and the link that leads there.
class SharedMembers {
  public:
    // Leads from an object to what it shares with others.
    std::string Mention(const ObjectEntry& object) {
        std::vector<std::string> links;
        for (const std::vector<Term>* terms : {&object.properties, &object.methods}) {
            for (const Term& term : *terms) {
                const std::string link = term.owner.empty() ? "" : Link(term.owner);
                if (!link.empty() && std::ranges::find(links, link) == links.end())
                    links.push_back(link);
            }
        }
        Collect(object);
        return links.empty() ? "" : "Also: " + Joined(links, "; ") + ".";
    }
    void Write(Page& page) const {
        for (const ObjectEntry& owner : owners_) {
            page.Heading(2, "What " + owner.type.name + " has");
            page.Table("property", owner.properties);
            page.Table("method", owner.methods);
        }
    }

  private:
    static std::string Link(const std::string& owner) {
        const std::string title = "what " + owner + " has";
        std::string anchor = title;
        std::erase(anchor, ',');
        std::ranges::replace(anchor, ' ', '-');
        return "[" + title + "](#" + anchor + ")";
    }
    void Collect(const ObjectEntry& object) {
        const auto collect = [this](const std::vector<Term>& from,
                                    std::vector<Term> ObjectEntry::*list) {
            for (const Term& term : from) {
                if (term.owner.empty()) continue;
                std::vector<Term>& terms = Owner(term.owner).*list;
                const auto isSame = [&](const Term& each) { return each.name == term.name; };
                if (std::ranges::none_of(terms, isSame)) terms.push_back(term);
            }
        };
        collect(object.properties, &ObjectEntry::properties);
        collect(object.methods, &ObjectEntry::methods);
    }
    ObjectEntry& Owner(const std::string& name) {
        const auto isOwner = [&](const ObjectEntry& owner) { return owner.type.name == name; };
        const auto found = std::ranges::find_if(owners_, isOwner);
        if (found != owners_.end()) return *found;
        owners_.push_back({.type = {.name = name}});
        return owners_.back();
    }

    std::vector<ObjectEntry> owners_;
};

void WriteObjects(Page& page, const std::vector<ObjectEntry>& objects) {
    SharedMembers shared;
    for (const ObjectEntry& object : objects) {
        page.Heading(2, object.type.name);
        page.Text(object.type.about);
        if (object.isSecondName) continue;
        page.Table("property", Owned(object.properties, ""));
        page.Table("read only", object.readOnly);
        page.Table("method", Owned(object.methods, ""));
        page.Text(shared.Mention(object));
    }
    shared.Write(page);
}

}  // namespace

void WritePages(const Language& language, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    WriteStatements(language, folder);
    {
        Page page(
            folder / "script-objects.md", "Script objects",
            "`New EVector NewVar(vList);` makes one. A type whose name begins with a small "
            "`e` has a single object, which its name stands for. Methods take their arguments "
            "in braces: `vList.PushBack{5}`.");
        WriteObjects(page, language.scriptObjects);
    }
    {
        Page page(folder / "values.md", "Values",
                  "What variables hold beside numbers, texts, lists and script objects. One leads "
                  "to the next: `vMarker.TextLoc.Object.Name`. Case doesn't matter.");
        WriteObjects(page, language.values);
        page.Heading(2, "What every value has");
        page.Table("member", language.valueMembers);
    }
    {
        Page page(
            folder / "framemaker-objects.md", "FrameMaker's objects",
            "The properties of everything in documents and books: `ActiveDoc.Name`, "
            "`vPgf.FontWeight`. What all of them have [stands with the values](values.md#id).");
        WriteObjects(page, language.hostObjects);
    }
    {
        Page page(folder / "events.md", "Events",
                  "An installed script has a procedure for each event that it wants to hear of.");
        for (const EventEntry& event : language.events) {
            page.Heading(2, event.event.name);
            page.Text(event.event.about);
            page.Table("variable", event.variables);
        }
        page.Heading(2, "All notifications");
        page.Table("event", language.notifications);
        for (const auto& [title, names] : language.structured) {
            page.Heading(2, title);
            page.Text('`' + Joined(names, "`, `") + '`');
        }
    }
    Page(folder / "system-variables.md", "System variables", "Names that always have a value.")
        .Table("variable", language.systemVariables);

    {
        Page page(
            folder / "classes.md", "Classes of the second language",
            "What scripts of the virtual machine (`.ulx`) know of FrameMaker. "
            "`FmMetric(12, \"mm\")` makes an object of a class; what a class is made of stands "
            "behind its name.");
        for (const ClassEntry& entry : language.classes) {
            page.Heading(2, entry.name);
            page.Text(entry.about);
            if (!entry.base.empty()) page.Text("Has everything that `" + entry.base + "` has.");
            if (!entry.hostType.empty())
                page.Text("Its objects have the properties of [" + entry.hostType +
                          "](framemaker-objects.md#" + AsciiLower(entry.hostType) + ").");
            page.Table("member", entry.members);
            page.Table("method", entry.methods);
            page.Table("method of the class itself", entry.classMethods);
        }
    }

    Page index(folder / "README.md", "Reference",
               "What scripts can say, as the engine itself tells it.");
    index.Text(
        "- [Statements](statements.md) with their options\n"
        "- [Values](values.md) and their members: places in texts, tabs, attributes\n"
        "- [Script objects](script-objects.md): lists, structures, services\n"
        "- [FrameMaker's objects](framemaker-objects.md) and their properties\n"
        "- [Events](events.md) and the variables that come with them\n"
        "- [System variables](system-variables.md)\n"
        "- [Classes of the second language](classes.md)");
}
