// What the extension library tells of its object types. It answers from its own tables, and needs
// no engine for that.
#include <algorithm>
#include <memory>

#include "corvak/data/odbc_info.h"
#include "corvak/data/query.h"
#include "corvak/forms/control.h"
#include "corvak/forms/menu.h"
#include "corvak/iface/ext_types.h"
#include "editor/lexers/host_names.h"
#include "reference/language.h"

namespace {

// "USER|USERID"
Term TermOf(std::string_view names) {
    Term term;
    // The last name has no bar behind it, so substr takes all that is left, and size() + 1 would
    // step one past the end, which remove_prefix mustn't do. With "USER|USERID" the first round
    // removes 5 characters, the second 6 and not 7.
    while (!names.empty()) {
        const std::string name(names.substr(0, names.find('|')));
        names.remove_prefix(std::min(name.size() + 1, names.size()));
        if (term.name.empty())
            term.name = name;
        else
            term.otherNames.push_back(name);
    }
    return term;
}

// The library's names are in capitals; the editor knows how people write them.
std::string WrittenName(const std::string& name) {
    // A name without a row stays in capitals as the library has it.
    const HostNameRow* row = FindHostName(name.c_str());
    return row ? row->name : name;
}

// "FORMATSTR, LANG|LANGUAGE" -> "{FormatStr, Lang}"
std::string ParametersOf(std::string_view names, const Texts& texts) {
    std::string parameters;
    while (!names.empty()) {
        const std::string_view first = names.substr(0, names.find(", "));
        // Two characters go with each parameter but the last, for the comma and the blank behind
        // it.
        names.remove_prefix(std::min(first.size() + 2, names.size()));
        Term parameter{.name = std::string(first.substr(0, first.find('|')))};
        // This may change the name to the spelling in the texts, so it has to come before the name
        // is appended.
        texts.Describe(parameter, {"parameters"});
        parameters += (parameters.empty() ? "" : ", ") + parameter.name;
    }
    // A method without arguments gets "{}", not an empty string.
    return '{' + parameters + '}';
}

// What many types share is told once.
const char* OwnerOf(const corvak::Members* members, const corvak::Members* common) {
    // Tables are told apart by their address, not by what they contain. The empty string at the
    // end means that the members are the type's own.
    if (members == &corvak::EControl::members) return "every control";
    if (members == &corvak::EWindow::members) return "every form, panel and control";
    return members == common ? "every object of the extension library" : "";
}

ObjectEntry Describe(const char* type, const corvak::ExtObject& object, const Texts& texts) {
    ObjectEntry entry{.type = {.name = WrittenName(type)}};
    entry.isOfForms = dynamic_cast<const corvak::EWindow*>(&object) ||
                      dynamic_cast<const corvak::EMenu*>(&object) ||
                      dynamic_cast<const corvak::EMenuItem*>(&object);
    // The texts are looked up by the name of the type, which must be set by now.
    DescribeObject(entry, texts);
    const auto add = [&](std::vector<Term>& terms, Term term, const char* owner) {
        // The answer is the place of the section that had a text: 0 is the type's own, 1 and 2 are
        // the shared ones, and 3 means none. A member described under its type therefore counts as
        // its own, even if the table is that of a base.
        const bool isItsOwn = texts.Describe(term, {entry.type.name, "members of extensions",
                                                    "members of forms"}) == 0;
        if (!isItsOwn) term.owner = owner;
        // The base has some of the names, too.
        const auto isSame = [&](const Term& each) { return each.name == term.name; };
        // Names are compared as the texts write them. The walk goes from the type to its bases, so
        // the entry nearest to the type stays.
        if (std::ranges::none_of(terms, isSame)) terms.push_back(std::move(term));
    };
    // A list of fields has what all objects have, and nothing else.
    corvak::EQuery query;
    const corvak::EQueryFieldList plain(query);
    const corvak::Members* const common = &plain.GetMembers();
    // At the end of a chain of bases the common table follows, unless the walk is there already. A
    // type A with the base B is read as A, B, common; then common, having no base, gives null and
    // ends the loop.
    for (const corvak::Members* members = &object.GetMembers(); members;
         members = members->base || members == common ? members->base : common) {
        const char* const owner = OwnerOf(members, common);
        for (const corvak::Property& property : members->properties)
            add(entry.properties, TermOf(property.names), owner);
        for (const corvak::Method& method : members->methods) {
            Term term = TermOf(method.names);
            term.parameters = ParametersOf(method.arguments, texts);
            add(entry.methods, std::move(term), owner);
        }
    }
    return entry;
}

}  // namespace

std::vector<ObjectEntry> AskExtension(const Texts& texts) {
    // The field is made from the list and the list from the query, so they are declared in this
    // order and destroyed in the reverse one.
    corvak::EQuery query;
    corvak::EQueryFieldList fields(query);
    const corvak::EQueryFieldItem field(fields, 1);
    std::vector<ObjectEntry> objects;
    for (const corvak::ExtType& type : corvak::ExtTypeTable()) {
        // The temporary pointer owns the new object until the whole statement is done, so it
        // outlives the call of Describe.
        if (type.make)
            objects.push_back(Describe(
                type.name, *std::unique_ptr<corvak::ExtObject>(type.make(type.id)), texts));
        // Scripts get these from others.
        else if (type.id == corvak::ExtTypeId::OdbcInfo)
            objects.push_back(Describe(type.name, corvak::EOdbcInfo::Get(), texts));
        else if (type.id == corvak::ExtTypeId::QueryFieldList)
            objects.push_back(Describe(type.name, fields, texts));
        else if (type.id == corvak::ExtTypeId::QueryFieldItem)
            objects.push_back(Describe(type.name, field, texts));
    }
    // A type that can't be made and is none of the three above has no entry.
    return objects;
}
