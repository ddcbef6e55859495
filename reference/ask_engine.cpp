// Asks the engine for what it knows. It answers a name that nobody has with those that there are
// (`unknownNameAsked`), so every statement gets such an option, and every object such a member.
#include <algorithm>
#include <fstream>
#include <functional>

#include "base/ascii_case.h"
#include "base/data_types.h"
#include "editor/lexers/host_names.h"
#include "engine/client/options_file.h"
#include "engine/language/script.h"
#include "engine/members/member_rows.h"
#include "engine/members/members.h"
#include "engine/run/for_each.h"
#include "engine/state/engine_state.h"
#include "host/symbols/tables.h"
#include "include/zym_client.h"
#include "reference/language.h"
#include "standin/framemaker/callbacks.h"
#include "standin/framemaker/session.h"
#include "statements/new_rows.h"
#include "tests/scripts/script_host.h"
#include "values/object_manager.h"
#include "vm/binding/class_rows.h"
#include "vm/classes/class_methods.h"

namespace {

// The word that scripts and finders are given in place of a real name. The hook in `EngineProbe`
// drops what is reported for other names, so this must not be a name the engine knows: a known
// word would be carried out and no list would come back.
constexpr char Unknown[] = "ZzzUnknown";

using Names = std::vector<Term>;

// Looks at the first name and the other names alike, and upper or lower case doesn't matter. That
// makes it fit for recognising a list by one name known to stand in it.
bool Has(const Names& names, const std::string& name) {
    return std::any_of(names.begin(), names.end(), [&](const Term& each) {
        return EqualNoCase(each.name, name) ||
               std::any_of(each.otherNames.begin(), each.otherNames.end(),
                           [&](const std::string& other) { return EqualNoCase(other, name); });
    });
}

// Stricter than `Has`: case and order count, and other names are left out of the comparison. It is
// meant for two lists that come from the same table of the engine.
bool HaveSameNames(const Names& a, const Names& b) {
    return std::ranges::equal(a, b, {}, &Term::name, &Term::name);
}

// Names with the same code mean the same.
Names GroupByCode(std::span<const CodeNameRow> rows) {
    // `places` maps a code to the index of its term. Rows A=1, B=2, C=1 give two terms: A with the
    // other name C, and B. The first row of a code gives the main name. A further name for a known
    // code is dropped if it already stands anywhere in the list.
    Names names;
    std::map<int32_t, size_t> places;
    for (const CodeNameRow& row : rows) {
        const auto [place, isNew] = places.emplace(row.code, names.size());
        if (isNew)
            names.push_back({.name = row.name});
        else if (!Has(names, row.name))
            names[place->second].otherNames.push_back(row.name);
    }
    return names;
}

// Puts the questions and gathers the answers into one `Language`. A question is a short script
// with the unknown word in it; the hook stores the lists that the engine offers in `answers`, and
// the `Add...` methods turn them into entries with descriptions from the texts. What no script can
// ask for is read from the engine's tables instead.
class EngineProbe {
  public:
    // Sets a hook that is global to the engine, so two probes must not live at the same time: the
    // first to go would take the hook from the other. The texts are held by reference and have to
    // outlive the probe.
    explicit EngineProbe(const Texts& texts) : texts_(texts) {
        unknownNameAsked = [](const char* name, std::span<const CodeNameRow> known) {
            if (!name || !StrEqualNoCase(name, Unknown) || known.empty()) return;
            // A list is known by its first name. The engine may report the same table several
            // times during one script, and it is kept once. Neither side can be empty here, as
            // empty lists are turned away above.
            const bool isNew = std::none_of(answers.begin(), answers.end(), [&](const Names& each) {
                return each.front().name == known.front().name;
            });
            if (isNew) answers.push_back(GroupByCode(known));
        };
    }
    ~EngineProbe() { unknownNameAsked = nullptr; }

    // Can be called once for a probe, as the result is moved out at the end. The first run has to
    // come before the rest because it fills `keywords_`. `AddExtensionObjects` has to follow the
    // two other methods that add script objects, since it also sorts them.
    Language Ask() {
        // A lone unknown word could be a keyword or a variable, so both lists come back from this
        // one script. They are told apart by a name that stands in them: `EndIf` for the keywords,
        // `ErrorCode` for the system variables.
        Run(std::string(Unknown) + ";");
        const std::vector<Names> lists = answers;
        for (const Names& list : lists) {
            if (Has(list, "EndIf")) keywords_ = list;
            if (Has(list, "ErrorCode")) language_.systemVariables = list;
        }
        for (Term& each : language_.systemVariables) texts_.Describe(each, {"system variables"});
        for (const Term& keyword : keywords_) AddStatement(keyword);
        AddHostObjects();
        AddValues();
        AddScriptObjects();
        AddConversionObjects();
        AddExtensionObjects();
        AddClasses();
        AddEvents();
        AddStructuredNames();
        AddNumbers();
        // Sorting waits until here because `AddStatement` may replace the engine's spelling of a
        // keyword by that of the texts, and the comparison heeds case.
        std::sort(language_.statements.begin(), language_.statements.end(),
                  [](const StatementEntry& a, const StatementEntry& b) {
                      return a.keyword.name < b.keyword.name;
                  });
        return std::move(language_);
    }

  private:
    // The console's text; what was told stands in `answers`.
    std::string Run(const std::string& script) {
        // Without this the lists of the former script would mix with the new ones, and a list with
        // a known first name would not be stored again. Whoever needs the answers beyond the next
        // run has to copy them.
        answers.clear();
        framemaker::CallBack([&] { ZYMrunmemscript(script.c_str(), nullptr); });
        const std::string console = framemaker::TheSession().console;
        host_.TidyUp();
        return console;
    }
    // Without the keywords of statements, which the compiler looks through.
    std::vector<Names> AnswersTo(const std::string& script) {
        // The console's text is of no use here. The lists keep the order in which the engine
        // reported them, which `AddScriptObjects` relies on to tell properties from methods.
        Run(script);
        std::vector<Names> lists;
        for (const Names& list : answers)
            if (!Has(list, "EndIf")) lists.push_back(list);
        return lists;
    }

    void AddStatement(const Term& keyword);
    void AddForms(StatementEntry& statement);
    void AddNewForms(StatementEntry& statement);
    std::vector<Term> OptionsOf(const std::string& statement, const std::string& subject);
    Names SeparateDescribed(const Names& options, const std::vector<std::string>& sections) const;
    void AddLoops(StatementEntry& statement);
    void AddHostObjects();
    void ShareProperties();
    void AddValues();
    void AddScriptObjects();
    void DescribeMembers(ObjectEntry& object);
    void AddConversionObjects();
    void AddExtensionObjects();
    void AddClasses();
    std::vector<Term> MembersOf(const std::string& className);
    void AddEvents();
    void AddStructuredNames();
    void AddNumbers();

    // Static because the hook is a lambda without captures and can't reach a probe's own members.
    // `Run` and `MembersOf` empty it before they ask.
    static inline std::vector<Names> answers;
    ScriptHost host_;
    const Texts& texts_;
    Names keywords_;
    Language language_;
};

// ---- Statements ----

void EngineProbe::AddStatement(const Term& keyword) {
    StatementEntry statement{.keyword = keyword};
    const Texts::Section* section = texts_.Find(keyword.name);
    if (section) {
        // The engine's spelling gives way to the one in the texts. The forms are asked for with
        // this spelling afterwards.
        statement.keyword.name = section->WrittenName(keyword.name);
        statement.keyword.about = section->about;
        statement.examples = section->examples;
        statement.notes = section->notes;
    }
    // Those that steer the script aren't asked: their forms are part of the grammar.
    const Texts::Section* grammar = texts_.Find("grammar");
    // Without a section `grammar` no statement counts as steering, and the engine is asked about
    // every one of them.
    const bool steers = grammar && Has(grammar->terms, keyword.name);
    if (steers) {
        statement.forms.push_back({.options = section ? section->terms : Names()});
        if (EqualNoCase(keyword.name, "Loop")) AddLoops(statement);
    } else {
        // A trial run with an unknown option. If the console then says that the statement is not
        // available, it is left out of the result altogether, since the return comes before the
        // entry is added.
        if (Run(keyword.name + " " + Unknown + "(1);").find("Not available") != std::string::npos)
            return;
        EqualNoCase(keyword.name, "New") ? AddNewForms(statement) : AddForms(statement);
    }
    language_.statements.push_back(std::move(statement));
}

// What `ForEach` finds, and where.
void EngineProbe::AddLoops(StatementEntry& statement) {
    // The types found in a container are joined in `about`: two types A and B give "`A`, `B`".
    for (const CodeNameRow& row : ObjectTypeTable) {
        Term container{.name = row.name ? row.name : ""};
        for (const uint32_t type : ListTypesIn(row.code))
            container.about += std::string(container.about.empty() ? "`" : ", `") +
                               ObjectTypeNameByCode(static_cast<int32_t>(type)) + '`';
        // A type may stand in the table under several names. The row kept is the one whose name
        // the engine itself gives for the code, so a type appears once. Types that hold no lists
        // are left out.
        const bool isFirstName = row.name && ObjectTypeNameByCode(row.code) == container.name;
        if (isFirstName && !container.about.empty()) statement.loops.push_back(container);
    }
}

// File operations have dozens of options. The first ones are those that the statement's own text
// tells of.
void TellRareOptions(std::vector<Term>& options, const std::vector<size_t>& sections,
                     bool hasOwnSection) {
    // `sections[i]` is the index that `OptionsOf` got for `options[i]`: 0 for the subject's own
    // text, 1 for the statement's, 2 for the general options. With an own section, 2 and above are
    // rare; without one, 3 and above. Lists of fewer than 20 options stay as they are. The
    // partition moves the options alone, so the two lists no longer match afterwards.
    constexpr size_t Many = 20;
    const size_t firstRare = hasOwnSection ? 2 : 3;
    if (options.size() < Many) return;
    for (size_t i = 0; i < options.size(); ++i) options[i].isRare = sections[i] >= firstRare;
    std::ranges::stable_partition(options, [](const Term& option) { return !option.isRare; });
}

// Names that go the same way stand together, unless they have texts of their own.
Names EngineProbe::SeparateDescribed(const Names& options,
                                     const std::vector<std::string>& sections) const {
    // Names A, B and C of one option, of which B alone has a text, give two terms: A, and B with
    // the other name C. A name without a text joins the term made last. An option whose one name
    // is `PositionalOptionName` vanishes, as nothing is left of it.
    Names separate;
    for (const Term& option : options) {
        std::vector<std::string> names = option.otherNames;
        names.insert(names.begin(), option.name);
        std::erase(names, PositionalOptionName);
        for (bool isFirst = true; const std::string& name : names) {
            Term term{.name = name};
            if (isFirst || texts_.Describe(term, sections) < sections.size())
                separate.push_back({.name = name});
            else
                separate.back().otherNames.push_back(name);
            isFirst = false;
        }
    }
    return separate;
}

// Asks for the options of a statement, or of one of its subjects; an empty subject means the
// statement by itself. The lists of the runs are merged, and the first of two options with the
// same name wins.
std::vector<Term> EngineProbe::OptionsOf(const std::string& statement, const std::string& subject) {
    Names options;
    std::vector<size_t> sections;  // where the options' texts stand
    const Texts::Section* const own = texts_.Find(statement + " " + subject);
    // The kinds of things that `New` makes share lists of options, and skip what means nothing to
    // them. Their sections name those that do.
    const bool isChosen = EqualNoCase(statement, "New") && own && !own->terms.empty();
    // The value in parentheses makes the unknown word an option. A bare word is asked for below
    // only behind a subject; without one it could be a subject itself, which `AddForms` sorts out.
    std::vector<Names> lists = AnswersTo(statement + " " + subject + " " + Unknown + "(1);");
    // Behind the subject stand words that have no value, too.
    if (!subject.empty())
        for (Names& words : AnswersTo(statement + " " + subject + " " + Unknown + ";"))
            lists.push_back(std::move(words));
    for (const Names& list : lists) {
        for (Term option : SeparateDescribed(list, {statement + " " + subject, statement})) {
            if (Has(options, option.name)) continue;
            // The index of the section that had a text for the option, or the number of sections
            // if none had. For a kind of `New` with listed terms only index 0 passes, which is the
            // kind's own section. A text of "-" leaves the option out.
            const size_t section =
                texts_.Describe(option, {statement + " " + subject, statement, "options",
                                         "operations", "answers to questions"});
            if ((isChosen && section > 0) || option.about == "-") continue;
            options.push_back(option);
            sections.push_back(section);
        }
    }
    TellRareOptions(options, sections, own);
    // In the order of their own texts, what one needs first in front.
    if (own)
        std::ranges::stable_sort(options, {}, [&](const Term& option) {
            // An option that the text doesn't list gets the number of terms as its key and so goes
            // to the end. With the terms B, A the options A, X, B become B, A, X. The sort is
            // stable, so rare options stay behind the others that aren't listed.
            return std::ranges::find(own->terms, option.name, &Term::name) - own->terms.begin();
        });
    return options;
}

// Finds out whether the statement takes subjects, and makes one form for each subject that has
// options. A statement without subjects gets a single form.
void EngineProbe::AddForms(StatementEntry& statement) {
    const std::string& keyword = statement.keyword.name;
    const std::vector<Term> common = OptionsOf(keyword, "");
    // A word without a value may say what the statement is about.
    const std::vector<Names> options = AnswersTo(keyword + " " + Unknown + "(1);");
    Names subjects;
    // A bare word may be an option or a subject, so the engine can report lists of both. Those
    // that also came for a word with a value are lists of options, as are those that begin with
    // the positional option. What remains holds the subjects; if several lists remain, the last
    // one counts.
    for (const Names& list : AnswersTo(keyword + " " + Unknown + ";")) {
        const auto isSame = [&](const Names& each) { return HaveSameNames(each, list); };
        if (std::ranges::none_of(options, isSame) && list.front().name != PositionalOptionName)
            subjects = list;
    }
    if (subjects.empty()) {
        statement.forms.push_back({.options = common});
        return;
    }
    for (Term& subject : subjects) {
        // Kept before `Describe`, which may change the spelling of the name. The engine is asked
        // with its own word.
        const std::string word = subject.name;
        texts_.Describe(subject, {keyword + " subjects", "subjects"});
        if (subject.about == "-") continue;
        Form form{.subject = subject, .options = OptionsOf(keyword, word)};
        if (const Texts::Section* section = texts_.Find(keyword + " " + word))
            form.notes = section->notes;
        // The statements share a list of words, and none knows all of them.
        if (!form.options.empty()) statement.forms.push_back(std::move(form));
    }
    // Without a subject most statements are about the usual one. Some are about something else.
    const auto isUsual = [&](const Form& form) {
        // The form without a subject is usual if some subject has all of its options, and then it
        // isn't listed again. With the common options A and B, a subject with A, B and C will do,
        // but one with A and C won't, and the common form goes in front. It is also added if no
        // subject was left.
        return std::all_of(common.begin(), common.end(),
                           [&](const Term& option) { return Has(form.options, option.name); });
    };
    if (std::none_of(statement.forms.begin(), statement.forms.end(), isUsual))
        statement.forms.insert(statement.forms.begin(), {.options = common});
}

// The kinds of things are read from the tables of `New`, not asked for. Words in successive rows
// that make the same thing become other names of one form.
void EngineProbe::AddNewForms(StatementEntry& statement) {
    for (const std::span<const NewRow>& rows : {NewHostObjectRows, NewValueRows}) {
        // Starts anew for each table, so a first row can't be joined to a form of the other one.
        // Once it is set, `forms.back()` is the form of that row. Rows of kind 0 aren't joined,
        // even if they share the function that makes them.
        const NewRow* before = nullptr;
        for (const NewRow& row : rows) {
            if (!row.make) continue;
            const bool isSame =
                before && before->make == row.make && before->kind == row.kind && row.kind;
            before = &row;
            if (isSame) {
                statement.forms.back().subject.otherNames.push_back(row.word);
                continue;
            }
            Form form{.subject = {.name = row.word}, .options = OptionsOf("New", row.word)};
            texts_.Describe(form.subject, {"New subjects", "subjects"});
            if (const Texts::Section* section = texts_.Find(std::string("New ") + row.word))
                form.notes = section->notes;
            uint32_t isObject = 0;
            // `kind` is looked up as an object type for the first table alone. `isObject` tells
            // whether the code has a name; without one the form names no type.
            if (rows.data() == NewHostObjectRows.data()) {
                const char* type = ObjectTypeNameByCode(row.kind, &isObject);
                if (isObject && row.kind) form.objectType = type;
            }
            statement.forms.push_back(std::move(form));
        }
    }
}

// ---- Objects ----

void EngineProbe::AddHostObjects() {
    // Reads the objects and their properties from the engine's own table, without a script. A type
    // that has no name there is entered as "Text location".
    for (const HostObjectTypeRow& row : HostObjectTypeIndex) {
        uint32_t found = 0;
        const char* name = ObjectTypeNameByCode(row.objectType, &found);
        ObjectEntry object{.type = {.name = found ? name : "Text location"}};
        texts_.Describe(object.type, {"FrameMaker objects"});
        if (object.type.about.empty()) object.type.about = WordsOfName(object.type.name, texts_);
        // If the words made from the name are the name itself, they tell the reader nothing, and
        // the description stays empty.
        if (object.type.about == object.type.name) object.type.about.clear();
        for (uint32_t i = 0; i < row.rowCount; ++i) {
            const HostPropertyRow& property = row.properties[i];
            // Scripts have objects where FrameMaker has their numbers.
            const bool isObject = property.type == DataType::Id;
            Term term{.name = property.name,
                      .type = isObject ? "Object" : DataTypeNameByCode(property.type)};
            // A text from the reference comes first. Failing that, `UseFont` would get "1: the
            // format sets `Font`.", and other names are split into words.
            texts_.Describe(term, {"FrameMaker properties"});
            // Formats say of each property whether it is theirs.
            if (term.about.empty() && term.name.starts_with("Use"))
                term.about = "1: the format sets `" + term.name.substr(3) + "`.";
            if (term.about.empty()) term.about = WordsOfName(term.name, texts_);
            object.properties.push_back(std::move(term));
        }
        for (const char* member : ComputedPropertyNames(row.objectType)) {
            Term& term = object.readOnly.emplace_back(member);
            texts_.Describe(term, {"worked out", "members of classes"});
            term.name = member;  // the classes write it in small letters
        }
        language_.hostObjects.push_back(std::move(object));
    }
    // Has to wait for the last object, because a property belongs to a group if every member of
    // the group has it.
    ShareProperties();
}

// What all objects of a group have belongs to the group. The texts name the groups, the largest
// first.
void EngineProbe::ShareProperties() {
    const Texts::Section* groups = texts_.Find("groups of objects");
    for (const Term& group : groups ? groups->terms : Names()) {
        // The description of a group is a list of type names with commas and no spaces. Commas are
        // put around both the list and the name, so that a name isn't found inside a longer one:
        // ",A," is not in ",AB,C,".
        std::vector<ObjectEntry*> objects;
        for (ObjectEntry& object : language_.hostObjects)
            if (("," + group.about + ",").find("," + object.type.name + ",") != std::string::npos)
                objects.push_back(&object);
        if (objects.empty()) continue;
        // A property that already has an owner isn't found again. This gives it to the first group
        // that claims it, which is why the order of the groups in the texts matters.
        const auto find = [](ObjectEntry& object, const Term& property) {
            const auto isSame = [&](const Term& each) {
                return each.name == property.name && each.type == property.type &&
                       each.owner.empty();
            };
            const auto found = std::ranges::find_if(object.properties, isSame);
            return found == object.properties.end() ? nullptr : &*found;
        };
        // Going through the first object is enough, since what all share must be there too.
        // Setting the owner leaves name and type alone, so the comparison with `property` still
        // holds for the objects that follow.
        for (const Term& property : objects.front()->properties) {
            const auto has = [&](ObjectEntry* object) { return find(*object, property); };
            if (!std::ranges::all_of(objects, has)) continue;
            for (ObjectEntry* object : objects) find(*object, property)->owner = group.name;
        }
    }
}

// The types of values that have members of their own. All pointers have those of the first.
void EngineProbe::AddValues() {
    for (const Member& member : MembersOfType(DataType::VarName)->rows)
        texts_.Describe(language_.nameMembers.emplace_back(member.name), {"members of names"});
    // Ends at the first pointer type, which speaks for the others. Names are handled above, and
    // the two structured objects in `AddConversionObjects`.
    for (uint32_t type = 1; type <= DataType::VarDataPointer; ++type) {
        const ValueMembers* members = MembersOfType(type);
        if (!members || members->rows.empty() || type == DataType::VarName ||
            type == DataType::StructReadObject || type == DataType::StructWriteObject)
            continue;
        ObjectEntry value{.type = {.name = DataTypeNameByCode(type)}};
        const std::string section = "members of " + value.type.name;
        if (const Texts::Section* text = texts_.Find(section)) value.type.about = text->about;
        for (const Member& member : members->rows) {
            // A member that can be neither read nor set is of no use to a script. One without a
            // setter, or whose setter is `RefuseChange`, goes to the read-only ones.
            if (!member.get && !member.set) continue;
            Term term{.name = member.name};
            if (member.synonym) term.otherNames.push_back(member.synonym);
            texts_.Describe(term, {section, "places"});
            const bool isReadOnly = !member.set || member.set == RefuseChange;
            (isReadOnly ? value.readOnly : value.properties).push_back(std::move(term));
        }
        language_.values.push_back(std::move(value));
    }
}

// A service without any property tells its methods alone.
bool HasMethodsOnly(const std::string& typeName) {
    // A failed request, or a value that is no object, counts as false. The caller then takes a
    // single list for properties.
    const Result service = engineState->objectManager->GetDefaultObject(nullptr, typeName, {});
    const ZymObjectInterface* object = service ? service->AsObject() : nullptr;
    return object && object->Members().properties.empty();
}

void EngineProbe::AddScriptObjects() {
    // The list with `IsValidFrameObject` is removed, because the number of lists left decides
    // below what is a property and what a method.
    const auto members = [this](const std::string& script) {
        std::vector<Names> lists = AnswersTo(script);
        std::erase_if(lists, [](const Names& list) { return Has(list, "IsValidFrameObject"); });
        return lists;
    };
    for (const Names& list : AnswersTo(std::string("x = 1; y = x.") + Unknown + ";"))
        if (Has(list, "IsObject")) language_.valueMembers = list;
    for (Term& member : language_.valueMembers) texts_.Describe(member, {"members of values"});

    // The editor has no colour for these.
    std::vector<std::string> names = {"EXmlDoc", "KyxVM"};
    for (const HostNameRow& row : HostConstantNames)
        if (row.category & NameCategory::ObjectClass) names.emplace_back(row.name);
    for (const std::string& name : names) {
        if (!engineState->HasObjectType(name)) continue;
        const std::string member = std::string(".") + Unknown + ";";
        // First the name is tried as a service that needs no `New`, as in `x =
        // EXmlDoc.ZzzUnknown;`. If no list comes back, an object is made in `v` and its member is
        // asked for. A name that answers neither way is left out.
        std::vector<Names> lists = members("x = " + name + member);
        const bool isService = !lists.empty();
        if (!isService) lists = members("New " + name + " NewVar(v); x = v" + member);
        if (lists.empty()) continue;
        ObjectEntry object{.type = {.name = name}, .isService = isService};
        object.isSecondName = name == "eSystem";
        DescribeObject(object, texts_);
        // Two lists are the properties and then the methods. With one list the object itself has
        // to tell: if it has no properties, the list holds methods; otherwise it holds properties,
        // and the methods stay empty.
        const bool hasProperties = lists.size() > 1 || !HasMethodsOnly(name);
        if (hasProperties) object.properties = lists[0];
        if (lists.size() > 1 || !hasProperties) object.methods = lists.back();
        DescribeMembers(object);
        language_.scriptObjects.push_back(std::move(object));
    }
    // Collections make these.
    ObjectEntry member{.type = {.name = "ECollectionMember"}, .isService = true};
    DescribeObject(member, texts_);
    // Such a member can't be made with `New`. The script gives a collection one by assigning to
    // it, then asks that member for an unknown name.
    for (const Names& list : members("New ECollection NewVar(v); v.FirstMember = 1; "
                                     "x = v.FirstMember." +
                                     std::string(Unknown) + ";"))
        member.properties = list;
    DescribeMembers(member);
    language_.scriptObjects.push_back(std::move(member));
}

// The object that is a second name finds its texts in the section of `eSys`, so they needn't be
// written twice.
void EngineProbe::DescribeMembers(ObjectEntry& object) {
    const std::string section = object.isSecondName ? "eSys" : object.type.name;
    for (Names* list : {&object.properties, &object.methods}) {
        for (Term& each : *list) {
            texts_.Describe(each, {section, "members", "members of values"});
            const bool isMethod = list == &object.methods;
            // Has to stand before the next step, which fills an empty `about`. A method that is
            // described but names no parameters has none, "{}"; one without a description may have
            // some, "{...}".
            if (isMethod && !each.parameters) each.parameters = each.about.empty() ? "{...}" : "{}";
            if (each.about.empty()) each.about = WordsOfName(each.name, texts_);
        }
    }
}

// They come with the events of structured import and export, and can't be asked for otherwise.
void EngineProbe::AddConversionObjects() {
    constexpr std::pair<const char*, uint32_t> Variables[] = {
        {"pvSrObject", DataType::StructReadObject},
        {"pvSwObject", DataType::StructWriteObject},
    };
    for (const auto& [name, type] : Variables) {
        ObjectEntry object{.type = {.name = name}, .isService = true};
        DescribeObject(object, texts_);
        // Read from the table of the type, and entered as properties without asking whether they
        // can be set.
        for (const Member& member : MembersOfType(type)->rows)
            texts_.Describe(object.properties.emplace_back(member.name), {name});
        language_.scriptObjects.push_back(std::move(object));
    }
}

void EngineProbe::AddExtensionObjects() {
    for (ObjectEntry& object : AskExtension(texts_))
        language_.scriptObjects.push_back(std::move(object));
    // Sorts the objects of all three methods together, regardless of case.
    std::sort(language_.scriptObjects.begin(), language_.scriptObjects.end(),
              [](const ObjectEntry& a, const ObjectEntry& b) {
                  return AsciiLower(a.type.name) < AsciiLower(b.type.name);
              });
}

// ---- Classes of the second language ----

std::string Narrow(const char16_t* name) {
    // Cuts each character down to one byte, which keeps names in ASCII intact. Null gives an empty
    // name.
    return name ? std::string(name, name + std::char_traits<char16_t>::length(name)) : "";
}

// Those that are worked out. The others are properties of FrameMaker's objects.
std::vector<Term> EngineProbe::MembersOf(const std::string& className) {
    // Ties a class to the function that looks up its members. Classes that aren't listed, among
    // them those that got the prefix "FM.", have no members here.
    struct Finder {
        std::string_view className;
        KyxFm::MemberRow (*find)(const std::string& name);
    };
    constexpr Finder Finders[] = {
        {"FM", KyxFm::FindFmMember},
        {"FmDoc", KyxFm::FindDocMember},
        {"FmFlow", KyxFm::FindFlowMember},
        {"FmPgf", KyxFm::FindPgfMember},
        {"FmTable", KyxFm::FindTableMember},
        {"FmTableRow", KyxFm::FindTableRowMember},
        {"FmTableCell", KyxFm::FindTableCellMember},
        {"FmCommand", KyxFm::FindCommandMember},
    };
    const auto finder = std::ranges::find(Finders, className, &Finder::className);
    if (finder == std::end(Finders)) return {};
    // No script runs here, so `Run` doesn't clear the list. Without this line `front()` could be
    // an answer to an earlier question. The finder reports its names through the same hook.
    answers.clear();
    finder->find(Unknown);
    std::vector<Term> members = answers.empty() ? Names() : answers.front();
    for (Term& member : members)
        texts_.Describe(member, {"methods of " + className, "members of classes"});
    return members;
}

void EngineProbe::AddClasses() {
    for (const KyxFm::ClassRow& row : KyxFm::ClassRows) {
        ClassEntry entry{.name = Narrow(row.name)};
        if (row.enclosing != KyxFm::FmClass::None) entry.name = "FM." + entry.name;
        if (const Texts::Section* section = texts_.Find("methods of " + entry.name))
            entry.about = section->about;
        // The value of `base` is used as an index, so the rows of the table must stand in the
        // order of `FmClass`.
        if (row.base != KyxFm::FmClass::None)
            entry.base = Narrow(KyxFm::ClassRows[static_cast<size_t>(row.base)].name);
        uint32_t isType = 0;
        const char* type = ObjectTypeNameByCode(row.type, &isType);
        if (row.type && isType) entry.hostType = type;
        for (const KyxFm::MethodRow& method : row.methods) {
            Term term{.name = Narrow(method.name)};
            // Operators, and what the machine calls when an object comes and goes.
            if (term.name[0] == '<' || term.name == "onInit" || term.name == "onDelete") continue;
            const std::vector<std::string> sections = {"methods of " + entry.name, "methods"};
            texts_.Describe(term, sections);
            // Methods with the same verb share their parameters in the texts. For `getName` the
            // entry `get...` is looked up, and its parameters are taken but not its description. A
            // name without a capital letter is used whole.
            if (!term.parameters) {
                const auto isUpper = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
                const std::string verb(term.name.begin(), std::ranges::find_if(term.name, isUpper));
                Term alike{.name = verb + "..."};
                texts_.Describe(alike, sections);
                term.parameters = alike.parameters;
            }
            if (term.about.empty()) term.about = WordsOfName(term.name, texts_);
            (method.isOfClass ? entry.classMethods : entry.methods).push_back(std::move(term));
        }
        entry.members = MembersOf(entry.name);
        language_.classes.push_back(std::move(entry));
    }
}

// ---- Events and structured names ----

void EngineProbe::AddEvents() {
    // Events are taken from the texts, not from the engine: a section is an event, and its terms
    // are the variables that come with it.
    for (const Texts::Section& section : texts_.Group("event"))
        language_.events.push_back(
            {.event = {.name = section.names.front(), .about = section.about},
             .variables = section.terms});
    // The table holds names of many sorts. A name is a notification if the engine finds a code for
    // it.
    for (const HostNameRow& row : HostConstantNames) {
        uint32_t found = 0;
        NotificationCodeByName(row.name, &found);
        if (!found) continue;
        Term term{.name = row.name};
        texts_.Describe(term, {"notifications"});
        language_.notifications.push_back(std::move(term));
    }
}

void EngineProbe::AddStructuredNames() {
    constexpr std::pair<const char*, const char*> Groups[] = {
        {"SrEvt", "Events of structured import"},
        {"SrObj", "Objects of structured import"},
        {"SwEvt", "Events of structured export"},
        {"SwObj", "Objects of structured export"},
    };
    for (const auto& [prefix, title] : Groups) {
        std::vector<std::string> names;
        // The comparison heeds case, and the names stay in the order of the table.
        for (const HostNameRow& row : HostConstantNames)
            if (std::string_view(row.name).starts_with(prefix)) names.push_back(row.name);
        language_.structured.emplace_back(title, std::move(names));
    }
}

// ---- Names with numbers ----

// As people write them.
std::vector<Term> NumbersOf(std::span<const CodeNameRow> rows) {
    // The number goes into `type` as text. The spelling known to the editor is preferred to the
    // table's, and rows without a name are skipped. Several names for one number all remain.
    std::vector<Term> terms;
    for (const CodeNameRow& row : rows) {
        if (!row.name) continue;
        const HostNameRow* known = FindHostName(row.name);
        terms.push_back({.name = known ? known->name : row.name, .type = std::to_string(row.code)});
    }
    std::ranges::sort(terms, {}, [](const Term& term) { return AsciiLower(term.name); });
    return terms;
}

// Messages belong to their numbers.
std::vector<Term> MessagesOf(std::span<const CodeNameRow> rows) {
    // Works on a copy, as the tables themselves stay unsorted. Code 0 and rows without a text are
    // left out.
    std::vector<CodeNameRow> sorted;
    std::ranges::copy_if(rows, std::back_inserter(sorted),
                         [](const CodeNameRow& row) { return row.name && row.code; });
    // The key is the negative of the size, sorted downwards, so small numbers come first whatever
    // their sign: -3, 2, -1 become -1, 2, -3. Turning positive codes negative, and not the
    // reverse, can't overflow. Codes 5 and -5 keep the order of the table.
    std::ranges::stable_sort(sorted, std::greater(), [](const CodeNameRow& row) {
        return row.code > 0 ? -row.code : row.code;
    });
    std::vector<Term> terms;
    for (const CodeNameRow& row : sorted)
        terms.push_back({.name = std::to_string(row.code), .about = row.name});
    return terms;
}

void EngineProbe::AddNumbers() {
    // The three tables are put in one vector, since `NumbersOf` takes one contiguous range and has
    // to sort them together.
    std::vector<CodeNameRow> constants(std::begin(BasicConstantTable),
                                       std::end(BasicConstantTable));
    for (const CodeNameRow& row : HostConstantTable) constants.push_back(row);
    for (const CodeNameRow& row : ExtraConstantTable) constants.push_back(row);
    language_.constants = NumbersOf(constants);
    language_.commands = NumbersOf(CommandCodeTable);
    language_.errors = {{"FrameMaker", MessagesOf(HostErrorsTable)},
                        {"The engine", MessagesOf(EngineErrorTable)},
                        {"Structured import and export", MessagesOf(StructApiErrorTable)}};
    language_.statuses = {{"Open", NumbersOf(OpenStatusTable)},
                          {"Save", NumbersOf(SaveStatusTable)},
                          {"Import", NumbersOf(ImportStatusTable)},
                          {"Export", NumbersOf(ExportStatusTable)},
                          {"Update Book", NumbersOf(UpdateBookStatusTable)}};
}

// The engine's options file as a new installation has it.
std::vector<Term> AskSettings(const Texts& texts) {
    // The file is written to the folder for temporary files, read back and removed. A file of the
    // same name there is overwritten.
    const std::string path = (std::filesystem::temp_directory_path() / "defaults.ini").string();
    EngineState state;
    WriteOptionsFile(state, path.c_str());
    std::vector<Term> settings;
    std::string section;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        // Takes off the carriage return of a line ending. In a line with nothing else, `npos + 1`
        // is 0, so the line becomes empty.
        line.erase(line.find_last_not_of("\r") + 1);
        const size_t sign = line.find('=');
        if (line.starts_with('[')) section = line.substr(1, line.size() - 2);
        // Sections of items are empty.
        if (line.starts_with('['))
            settings.push_back({.name = section + ".1"});
        else if (sign != std::string::npos) {
            if (settings.back().name == section + ".1") settings.pop_back();
            settings.push_back(
                {.name = section + "." + line.substr(0, sign), .type = line.substr(sign + 1)});
        }
    }
    // Windows doesn't remove a file that is still open here, so it is closed first.
    file.close();
    std::filesystem::remove(path);
    for (Term& setting : settings) texts.Describe(setting, {"options file"});
    return settings;
}

}  // namespace

Language AskEngine(const Texts& texts) {
    // The probe's own run has other settings.
    std::vector<Term> settings = AskSettings(texts);
    // The probe lives until the end of this statement. Its destructor then takes the hook away,
    // while the result has already been moved out of it.
    Language language = EngineProbe(texts).Ask();
    language.settings = std::move(settings);
    return language;
}
