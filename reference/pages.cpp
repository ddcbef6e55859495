// docs/reference/: a page for each kind of thing, as Markdown.
#include <algorithm>
#include <iterator>

#include "base/ascii_case.h"
#include "reference/page.h"

namespace {

// ---- Statements ----

bool HaveSameRows(const std::vector<Term>& a, const std::vector<Term>& b) {
    // Order counts, and lists of different length differ. Types, parameters and other names are
    // not compared, so rows that differ in those alone pass as the same.
    return std::ranges::equal(
        a, b, [](const Term& x, const Term& y) { return x.name == y.name && x.about == y.about; });
}

std::vector<Term> Options(const Form& form, bool areRare) {
    std::vector<Term> options;
    std::ranges::copy_if(form.options, std::back_inserter(options),
                         [&](const Term& option) { return option.isRare == areRare; });
    return options;
}

// Writes the page of statements, with one call of Write for each. It remembers the statements and
// option tables already written, so that a repeated one can become a link to the first. It keeps
// pointers to the statements, which must therefore outlive it.
class StatementsPage {
  public:
    explicit StatementsPage(const std::filesystem::path& folder)
        : page_(folder / "statements.md", "Statements",
                "Every statement with its options, `Name(value)` or the name alone. Case doesn't "
                "matter, and a semicolon ends a statement.") {}

    void Write(const StatementEntry& statement) {
        std::vector<std::string> names{statement.keyword.name};
        std::ranges::copy(statement.keyword.otherNames, std::back_inserter(names));
        // The heading shows all names, the contents the first alone.
        page_.Heading(2, Joined(names, ", "), names.front());
        // One name more for another statement.
        const auto isSame = [&](const StatementEntry* before) {
            // Equal examples mark a second name. Statements without examples never count as the
            // same, or all of them would become names of the first.
            return !before->examples.empty() && before->examples == statement.examples;
        };
        const auto same = std::ranges::find_if(written_, isSame);
        if (same != written_.end()) {
            const std::string& name = (*same)->keyword.name;
            page_.Text("Another name of [" + name + "](#" + AnchorOf(name) + ").");
            return;
        }
        // Only statements written in full are remembered, so a link never leads to another
        // "Another name of".
        written_.push_back(&statement);
        page_.Text(statement.keyword.about);
        page_.Example(statement.examples);
        page_.Text(statement.notes);
        page_.Table("`ForEach` in", statement.loops);
        WriteForms(statement);
    }

  private:
    // Forms with the same options, under one heading.
    struct Group {
        // Points into the statement's forms, and supplies the options and notes for the whole
        // group.
        const Form* first;
        // Copies, because GroupForms adds links to their descriptions.
        std::vector<Term> subjects;
    };

    // With the keyword New and the subjects Row, Cell and Table this gives "New Row and others";
    // with the first two alone, "New Row, Cell". WriteForms uses it for both the links and the
    // headings, so their anchors agree.
    static std::string HeadingOf(const StatementEntry& statement, const Group& group) {
        std::string heading = statement.keyword.name;
        if (group.subjects.empty()) return heading;
        heading += ' ' + group.subjects[0].name;
        if (group.subjects.size() == 2) heading += ", " + group.subjects[1].name;
        if (group.subjects.size() > 2) heading += " and others";
        return heading;
    }

    // Puts forms with equal options and notes into one group, even if others stand between them.
    // Groups keep the order in which their first forms appear.
    static std::vector<Group> GroupForms(const StatementEntry& statement) {
        std::vector<Group> groups;
        for (const Form& form : statement.forms) {
            const auto isSame = [&](const Group& group) {
                return HaveSameRows(group.first->options, form.options) &&
                       group.first->notes == form.notes;
            };
            auto group = std::ranges::find_if(groups, isSame);
            // Inserting can move the vector's elements, so the iterator that insert returns
            // replaces the old one.
            if (group == groups.end()) group = groups.insert(group, {.first = &form});
            // A form without a subject still makes a group, for its options and notes, but adds no
            // row.
            if (form.subject.name.empty()) continue;
            Term subject = form.subject;
            if (!form.objectType.empty())
                subject.about +=
                    " [Properties](framemaker-objects.md#" + AsciiLower(form.objectType) + ")";
            group->subjects.push_back(std::move(subject));
        }
        return groups;
    }

    void WriteForms(const StatementEntry& statement) {
        const std::vector<Group> groups = GroupForms(statement);
        // With a single group there is nothing to choose from. Otherwise every subject gets a
        // link, and those of one group lead to the same heading.
        if (groups.size() > 1) {
            std::vector<std::string> links;
            for (const Group& group : groups)
                for (const Term& subject : group.subjects)
                    links.push_back("[" + subject.name + "](#" +
                                    AnchorOf(HeadingOf(statement, group)) + ")");
            page_.Text(statement.keyword.name + " ... " + Joined(links, " ·\n"));
        }
        for (const Group& group : groups) {
            const std::string heading = HeadingOf(statement, group);
            // A group without subjects has no heading of its own and goes on below that of the
            // statement.
            if (!group.subjects.empty()) page_.Heading(3, heading);
            // One subject without other names is already named by the heading, so its description
            // is enough as text. Other names would be lost that way and need the table, which
            // writes nothing if there are no subjects.
            if (group.subjects.size() == 1 && group.subjects[0].otherNames.empty())
                page_.Text(group.subjects[0].about);
            else
                page_.Table(statement.keyword.name + " ...", group.subjects);
            page_.Text(group.first->notes);
            WriteOptions(heading, Options(*group.first, false));
            WriteOptions(heading, Options(*group.first, true));
        }
    }

    // A long table stands once.
    void WriteOptions(const std::string& heading, const std::vector<Term>& options) {
        // Tables with fewer than 5 rows are written again; from 5 on, a link to the first one
        // replaces them.
        constexpr size_t Long = 5;
        // WriteForms passes options that are all rare or all not, so the first one speaks for the
        // list. An empty list counts as not rare and writes no table.
        const bool areRare = !options.empty() && options.front().isRare;
        const auto isSame = [&](const Table& table) { return HaveSameRows(table.rows, options); };
        const auto same = std::ranges::find_if(tables_, isSame);
        if (options.size() >= Long && same != tables_.end()) {
            page_.Text((areRare ? "Rarely needed: what [" : "Options: those of [") + same->heading +
                       "](#" + AnchorOf(same->heading) + ")" + (areRare ? " has." : "."));
            return;
        }
        // Short tables are stored too, but never linked to, as equal rows mean equal length.
        tables_.push_back({heading, options});
        if (areRare) page_.BeginFolded("Rarely needed");
        page_.Table("option", options);
        if (areRare) page_.EndFolded();
    }

    struct Table {
        std::string heading;
        std::vector<Term> rows;
    };

    // Writes its file when the StatementsPage is destroyed.
    Page page_;
    std::vector<const StatementEntry*> written_;
    std::vector<Table> tables_;
};

// ---- Objects ----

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
    // Leads from an object to what it shares with others. `all` have the last link.
    std::string Mention(const ObjectEntry& object, const std::string& all) {
        std::vector<std::string> links;
        for (const std::vector<Term>* terms : {&object.properties, &object.methods}) {
            for (const Term& term : *terms) {
                // An empty owner marks a member of this object's own, which WriteObjects puts into
                // the object's tables. Ten members with one owner still give one link.
                const std::string link = term.owner.empty() ? "" : Link(term.owner);
                if (!link.empty() && std::ranges::find(links, link) == links.end())
                    links.push_back(link);
            }
        }
        // Mention also gathers the shared members for Write. An object that isn't mentioned adds
        // nothing to the sections at the end.
        Collect(object);
        if (!all.empty()) links.push_back(all);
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
    // For the owner "every control" the anchor is "what-every-control-has". Write begins its
    // heading with a capital, which AnchorOf lowers, so the link still fits.
    static std::string Link(const std::string& owner) {
        const std::string title = "what " + owner + " has";
        return "[" + title + "](#" + AnchorOf(title) + ")";
    }
    void Collect(const ObjectEntry& object) {
        const auto collect = [this](const std::vector<Term>& from,
                                    std::vector<Term> ObjectEntry::*list) {
            for (const Term& term : from) {
                if (term.owner.empty()) continue;
                // Owner may add to owners_ and so move its entries. This reference is therefore
                // fetched anew for each term and not kept.
                std::vector<Term>& terms = Owner(term.owner).*list;
                const auto isSame = [&](const Term& each) { return each.name == term.name; };
                // Several objects can bring the same shared member; the first description stays.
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
        // A new owner has a name and empty lists. Its place here decides the order of the sections
        // that Write makes.
        owners_.push_back({.type = {.name = name}});
        return owners_.back();
    }

    std::vector<ObjectEntry> owners_;
};

// Writes a section for each object, then one for each owner of shared members. The last argument
// is a link that ends the "Also:" line; left empty, it is dropped.
void WriteObjects(Page& page, const std::vector<ObjectEntry>& objects,
                  const std::string& all = "") {
    SharedMembers shared;
    for (const ObjectEntry& object : objects) {
        page.Heading(2, object.type.name);
        page.Text(object.type.about);
        page.Example(object.examples);
        // A second name gets its description and examples but no tables, and its members don't
        // reach SharedMembers.
        if (object.isSecondName) continue;
        page.Table("option of `New`", object.options);
        page.Table("property", Owned(object.properties, ""));
        page.Table("read only", object.readOnly);
        page.Table("method", Owned(object.methods, ""));
        page.Text(shared.Mention(object, all));
    }
    // Comes last, because the owners are complete only when the loop has gone through every
    // object.
    shared.Write(page);
}

}  // namespace

// Writes the whole reference into one folder. The blocks end the life of a page, and so write its
// file, before the next one begins.
void WritePages(const Language& language, const std::filesystem::path& editorSettings,
                const std::filesystem::path& folder) {
    // A file stream doesn't make folders, so this comes before the first page, and serves
    // WriteLookupPages too.
    std::filesystem::create_directories(folder);
    {
        StatementsPage page(folder);
        for (const StatementEntry& statement : language.statements) page.Write(statement);
    }
    WriteLookupPages(language, editorSettings, folder);
    {
        Page page(
            folder / "script-objects.md", "Script objects",
            "`New EVector NewVar(vList);` makes one. `New` takes the properties of forms, "
            "controls, menus, `EDB`, `EQuery`, `EExPatXml` and `ETextParser` as options; what it "
            "takes for others stands with them. A type whose name begins with a small `e` has a "
            "single object, which its name stands for. Methods take their arguments in braces: "
            "`vList.PushBack{5}`.");
        WriteObjects(page, language.scriptObjects);
    }
    {
        Page page(folder / "values.md", "Values",
                  "What variables hold beside numbers, texts, lists and script objects. One leads "
                  "to the next: `vMarker.TextLoc.Object.Name`. Case doesn't matter.");
        WriteObjects(page, language.values);
        page.Heading(2, "What every value has");
        page.Table("member", language.valueMembers);
        page.Heading(2, "What every name has");
        page.Table("member", language.nameMembers);
    }
    {
        Page page(folder / "framemaker-objects.md", "FrameMaker's objects",
                  "The properties of everything in documents and books: `ActiveDoc.Name`, "
                  "`vPgf.FontWeight`.");
        WriteObjects(page, language.hostObjects, "[what every object has](values.md#id)");
    }
    {
        Page page(
            folder / "events.md", "Events",
            "An installed script has a procedure for each event that it wants to hear of. It holds "
            "procedures alone: with a statement outside of them, even `GlobalVar`, it becomes an "
            "item of the menu Scripts, and hears of nothing. Subs "
            "that this one calls don't see the variables of the event: hand them on, as in "
            "`Run Check vDoc(FRAMEDOC);`.");
        for (const EventEntry& event : language.events) {
            page.Heading(2, event.event.name);
            page.Text(event.event.about);
            page.Table("variable", event.variables);
        }
        page.Heading(2, "All notifications");
        page.Table("event", language.notifications);
        for (const auto& [title, names] : language.structured) {
            page.Heading(2, title);
            // The separator closes one code span and opens the next, so each name stands in a span
            // of its own.
            page.Text('`' + Joined(names, "`, `") + '`');
        }
    }
    // The page is a temporary, so its file is written at the semicolon.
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
            if (!entry.base.empty())
                page.Text("Has everything that [" + entry.base + "](#" + AnchorOf(entry.base) +
                          ") has.");
            if (!entry.hostType.empty())
                page.Text("Its objects have the properties of [" + entry.hostType +
                          "](framemaker-objects.md#" + AsciiLower(entry.hostType) + ").");
            page.Table("member", entry.members);
            page.Table("method", entry.methods);
            page.Table("method of the class itself", entry.classMethods);
        }
    }

    // Without headings of level 2 this page gets no contents. It is written when the function
    // returns.
    Page index(folder / "README.md", "Reference",
               "What scripts can say, as the engine itself tells it.");
    index.Text(
        "- [Statements](statements.md) with their options\n"
        "- [Values](values.md) and their members: places in texts, tabs, attributes\n"
        "- [Script objects](script-objects.md): lists, structures, services\n"
        "- [FrameMaker's objects](framemaker-objects.md) and their properties\n"
        "- [Events](events.md) and the variables that come with them\n"
        "- [System variables](system-variables.md)\n"
        "- [Errors](errors.md) by their numbers\n"
        "- [Constants](constants.md) and [commands of FrameMaker](commands.md)\n"
        "- [The options file](options-file.md) and [the editor's settings](editor-settings.md)\n"
        "- [Classes of the second language](classes.md)");
}
