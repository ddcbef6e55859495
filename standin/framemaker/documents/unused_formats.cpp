// Deleting the formats that nothing in a document uses.
#include <algorithm>
#include <string>
#include <string_view>
#include <unordered_set>

#include "host/symbols/numbers.h"
#include "standin/framemaker/documents/rules.h"
#include "standin/framemaker/documents/text.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// Properties that name a format by its tag. All other references are ids.
struct TagRow {
    HostObjectType format;
    HostProperty tag;
    HostObjectType user;  // 0 for all that have the property
};
constexpr TagRow tags[] = {
    {ObjectType::PgfFmt, Name, ObjectType::Pgf},
    {ObjectType::PgfFmt, NextTag, 0},
    {ObjectType::PgfFmt, FnFmt, 0},
    {ObjectType::PgfFmt, TblFnFmt, 0},
    {ObjectType::PgfFmt, ElementPgfFormat, 0},
    {ObjectType::PgfFmt, PgfCatalogReference, 0},
    {ObjectType::PgfFmt, FormatTag, 0},
    {ObjectType::CharFmt, CharTag, 0},
    {ObjectType::CharFmt, AutoNumChar, 0},
    {ObjectType::CharFmt, FormatTag, 0},
    {ObjectType::TblFmt, TblTag, ObjectType::Tbl},
    {ObjectType::TblFmt, TiTblTag, 0},
    {ObjectType::TblFmt, FormatTag, 0},
    {ObjectType::GraphicsFmt, StyleTag, 0},
};

constexpr HostObjectType formatTypes[] = {
    ObjectType::XRefFmt,    ObjectType::VarFmt,          ObjectType::PgfFmt,
    ObjectType::CharFmt,    ObjectType::CondFmt,         ObjectType::Color,
    ObjectType::TblFmt,     ObjectType::RulingFmt,       ObjectType::GraphicsFmt,
    ObjectType::MarkerType, ObjectType::CombinedFontDefn};

class Usage {
  public:
    Usage(const Contents& contents, HostObjectType type) : type_(type) {
        Add(contents.file.properties, contents.file);
        for (HostObjectType each = 1; each < 256; ++each)
            for (const Object* object = contents.First(each); object;
                 object = contents.Next(object->id))
                Add(contents, *object);
    }

    // What belongs to the host is always in use.
    bool Has(const Object& format) const {
        return ids_.contains(format.id) || names_.contains(format.Text(Name)) ||
               format.Int(SystemVar) || format.Int(ReservedColor) ||
               !format.Text(InvariantName).empty();
    }

  private:
    void Add(const Contents& contents, const Object& object) {
        Add(object.properties, object);
        if (const TextHolder* holder = FindTextHolder(contents, object.id))
            for (const Run& run : holder->runs.All()) {
                Add(run.properties, object);
                AddBlocks(run.text);  // of a list's entries, on a reference page
            }
    }

    // A format that names itself isn't in use for that.
    void Add(const PropertyBag& properties, const Object& user) {
        for (const PropertyBag::Entry& entry : properties.Entries()) {
            const HostTypedValue& value = entry.value.Record();
            if (value.type == DataType::Id && HostTypeOf(value.object) == type_)
                ids_.insert(value.object);
            if (entry.property == InCond)
                ids_.insert(value.ints.items, value.ints.items + value.ints.count);
            if (value.type != DataType::String || !value.text) continue;
            if (IsTag(entry.property, user.Type()) &&
                (user.Type() != type_ || user.Text(Name) != value.text))
                names_.insert(value.text);
            if (entry.property == Fmt || entry.property == MarkerText) AddBlocks(value.text);
        }
    }

    // "<Emphasis>" in a variable, a cross-reference or an entry of an index.
    void AddBlocks(std::string_view text) {
        if (type_ != ObjectType::CharFmt) return;
        for (size_t begin = text.find('<'); begin != text.npos; begin = text.find('<', begin)) {
            ++begin;
            names_.emplace(text.substr(begin, text.find('>', begin) - begin));
        }
    }

    bool IsTag(HostProperty property, HostObjectType user) const {
        return std::ranges::any_of(tags, [&](const TagRow& row) {
            return row.format == type_ && row.tag == property && (!row.user || row.user == user);
        });
    }

    HostObjectType type_;
    std::unordered_set<HostId> ids_;
    std::unordered_set<std::string> names_;
};

int32_t DeleteUnusedFormats(HostId document, HostObjectType type) {
    const Contents* contents = FindContents(document);
    if (!contents) return TheSession().error;
    if (std::ranges::count(formatTypes, type) == 0) return 0;
    Usage usage(*contents, type);
    std::vector<HostId> unused;
    for (const Object* format = contents->First(type); format; format = contents->Next(format->id))
        if (!usage.Has(*format)) unused.push_back(format->id);
    if (unused.empty()) return 0;
    DeleteFrom(document, std::move(unused));
    MarkModified(document);
    return 0;
}

}  // namespace

void ServeUnusedFormats(HostCallTable& calls) {
    calls.DeleteUnusedFormats = DeleteUnusedFormats;
}

}  // namespace framemaker
