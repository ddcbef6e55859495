// The files that the editor reads: lists for its catalogue window (XML), and names for completion
// and call tips.
#include <fstream>
#include <set>

#include "base/strings.h"
#include "editor/lexers/host_names.h"
#include "reference/language.h"

namespace {

// The results stand in attributes with double quotes, where XML allows ">" and the apostrophe as
// they are. Each character is looked at once, so the "&" of a new entity isn't escaped again.
std::string Escaped(const std::string& text) {
    std::string escaped;
    for (char character : text) {
        switch (character) {
            case '&':
                escaped += "&amp;";
                break;
            case '<':
                escaped += "&lt;";
                break;
            case '"':
                escaped += "&quot;";
                break;
            default:
                escaped += character;
        }
    }
    return escaped;
}

// The object's lifetime is the root element: the constructor opens it and the destructor closes
// it, so the XML is whole once the object is gone. Groups aren't counted; whoever calls Begin must
// call End.
class CatalogueFile {
  public:
    // Binary keeps Windows from turning the line ends into "\r\n".
    explicit CatalogueFile(const std::filesystem::path& file) : out_(file, std::ios::binary) {
        out_ << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<ItemList>\n";
    }
    ~CatalogueFile() { out_ << "</ItemList>\n"; }

    void Begin(const std::string& label) {
        out_ << "<ItemGroup Label=\"" << Escaped(label) << "\">\n";
    }
    void End() { out_ << "</ItemGroup>\n"; }
    void Item(const std::string& label, const std::string& value) {
        out_ << "<Item Label=\"" << Escaped(label) << "\" Value=\"" << Escaped(value) << "\"/>\n";
    }
    void Terms(const std::string& label, const std::vector<Term>& terms) {
        // Without terms there is no group at all, rather than an empty one.
        if (terms.empty()) return;
        Begin(label);
        for (const Term& term : terms) Item(term.name, term.name);
        End();
    }

  private:
    std::ofstream out_;
};

// Called once for each value of areOfForms, this divides the objects between two files, with none
// in both.
void WriteObjects(CatalogueFile& file, const std::vector<ObjectEntry>& objects, bool areOfForms) {
    for (const ObjectEntry& object : objects) {
        if (object.isOfForms != areOfForms) continue;
        file.Begin(object.type.name);
        // A service is used by its name. Another object has to be made first: EVector is shown as
        // "New EVector" and inserts "New EVector NewVar()".
        file.Item(object.isService ? object.type.name : "New " + object.type.name,
                  object.isService ? object.type.name : "New " + object.type.name + " NewVar()");
        file.Terms("Properties", object.properties);
        file.Terms("Methods", object.methods);
        file.End();
    }
}

}  // namespace

void WriteCatalogue(const Language& language, const std::filesystem::path& folder) {
    // Opening a file doesn't create its folder, so this comes first. A folder that exists already
    // is no error.
    std::filesystem::create_directories(folder);
    {
        // The block around each file ends its lifetime, which writes the closing tag before the
        // next file is begun.
        CatalogueFile file(folder / "Commands.xml");
        for (const StatementEntry& statement : language.statements) {
            file.Begin(statement.keyword.name);
            file.Item(statement.keyword.name, statement.keyword.name);
            for (const Form& form : statement.forms) {
                // The form of a statement that has just one has no subject, so its options stand
                // directly in the statement's group, beside the statement itself.
                if (form.subject.name.empty()) {
                    for (const Term& option : form.options) file.Item(option.name, option.name);
                    continue;
                }
                // For "Open" with the subject "Document" this is "Open Document", a group inside
                // the group "Open". Its first item is the phrase itself, and the options follow.
                const std::string whole = statement.keyword.name + " " + form.subject.name;
                file.Begin(whole);
                file.Item(whole, whole);
                for (const Term& option : form.options) file.Item(option.name, option.name);
                file.End();
            }
            file.End();
        }
    }
    {
        CatalogueFile file(folder / "FmProps.xml");
        for (const ObjectEntry& object : language.hostObjects) {
            // A copy, as the language is const and the members that the engine works out are to
            // follow the properties in the same group.
            std::vector<Term> members = object.properties;
            members.insert(members.end(), object.readOnly.begin(), object.readOnly.end());
            file.Terms(object.type.name, members);
        }
    }
    {
        CatalogueFile file(folder / "ZymObjects.xml");
        WriteObjects(file, language.scriptObjects, false);
    }
    {
        CatalogueFile file(folder / "Forms.xml");
        WriteObjects(file, language.scriptObjects, true);
    }
    // The last file needs no block; it is closed when the function returns.
    CatalogueFile file(folder / "Struct.xml");
    for (const auto& [title, names] : language.structured) {
        file.Begin(title);
        for (const std::string& name : names) file.Item(name, name);
        file.End();
    }
}

namespace {

// The names that the editor completes. With an argument there is a call tip, too.
class CompletionFile {
  public:
    void Add(const std::string& name, const std::string& rest = "") {
        // The whole line is kept for the file, but the name alone, with its case folded, for the
        // comparison in AddHostNames. A name added with two different tips gives two lines, while
        // equal lines become one.
        lines_.insert(name + rest);
        names_.insert(FoldedText(name));
    }
    // All other names that scripts know.
    void AddHostNames(uint32_t categories) {
        // This compares with the names added so far, so it must come after all calls of Add. A row
        // is taken if it shares at least one bit with the categories.
        for (const HostNameRow& row : HostConstantNames)
            if ((row.category & categories) && !names_.contains(FoldedText(row.name)))
                lines_.insert(row.name);
    }
    void Write(const std::filesystem::path& file) const {
        // The lines bring their own "\r\n"; in text mode Windows would write "\r\r\n".
        std::ofstream out(file, std::ios::binary);
        for (const std::string& line : lines_) out << line << "\r\n";
    }

  private:
    // The set sorts the lines and drops repeated ones, whatever the order of the calls. The folded
    // names are never written.
    std::set<std::string> lines_, names_;
};

void WriteScriptNames(const Language& language, const std::filesystem::path& path) {
    CompletionFile file;
    for (const StatementEntry& statement : language.statements) {
        file.Add(statement.keyword.name);
        // An option without a text has nothing to show as a tip and isn't added here, though
        // AddHostNames may still list its name.
        for (const Form& form : statement.forms)
            for (const Term& option : form.options)
                if (!option.about.empty()) file.Add(option.name, "(...) " + option.about);
    }
    for (const ObjectEntry& object : language.scriptObjects) {
        // Members of a service are completed behind its name, as in "eSys."; those of other
        // objects stand alone, because the variable in front may have any name.
        const std::string prefix = object.isService ? object.type.name + "." : "";
        for (const Term& each : object.properties) file.Add(prefix + each.name);
        // A method of a service gets two lines: one with the prefix for completion and one without
        // it for the call tip. "{...}" stands in where the parameters aren't known; known but
        // empty ones are shown as they are.
        for (const Term& each : object.methods) {
            if (object.isService) file.Add(prefix + each.name);
            // The word that a call tip is looked for by has no object in front. The blank keeps the
            // lines sorted by their names.
            file.Add(each.name, " " + each.parameters.value_or("{...}") + " " + each.about);
        }
    }
    for (const ObjectEntry& object : language.hostObjects) {
        // Host objects of other types add no properties here, as there is no fixed name to put in
        // front of them.
        for (const auto& [type, name] :
             {std::pair("Doc", "ActiveDoc."), std::pair("Book", "ActiveBook."),
              std::pair("Session", "Session.")}) {
            if (object.type.name != type) continue;
            for (const Term& each : object.properties) file.Add(name + each.name);
        }
    }
    // All bits are set, so any row with a category passes.
    file.AddHostNames(~0u);
    file.Write(path);
}

void WriteMachineNames(const Language& language, const std::filesystem::path& path) {
    CompletionFile file;
    for (const ClassEntry& entry : language.classes) {
        file.Add(entry.name);
        for (const Term& each : entry.members) file.Add(each.name);
        for (const Term& each : entry.methods)
            file.Add(each.name, each.parameters.value_or("(...)") + " " + each.about);
        // These are added with the class in front and not by their bare name. A host name that
        // equals the bare name is therefore still listed by AddHostNames.
        for (const Term& each : entry.classMethods)
            file.Add(entry.name + "." + each.name,
                     each.parameters.value_or("(...)") + " " + each.about);
    }
    // Here just these categories are wanted, unlike the script names, which take all of them.
    file.AddHostNames(NameCategory::Property | NameCategory::Constant | NameCategory::Command |
                      NameCategory::Notification | NameCategory::FileParameter |
                      NameCategory::FurtherConstant);
    file.Write(path);
}

}  // namespace

// Unlike WriteCatalogue, this doesn't create the folder, which must exist before the call.
void WriteCompletion(const Language& language, const std::filesystem::path& folder) {
    WriteScriptNames(language, folder / "dvq.api");
    WriteMachineNames(language, folder / "ulx.api");
}
