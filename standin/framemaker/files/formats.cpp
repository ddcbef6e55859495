// Formats and element definitions that one document takes over from another.
#include <algorithm>
#include <map>
#include <span>
#include <string>
#include <utility>

#include "standin/framemaker/books/book_files.h"
#include "standin/framemaker/documents/character_properties.h"
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/copies.h"
#include "standin/framemaker/documents/format_rules.h"
#include "standin/framemaker/documents/numbering.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/files/updating.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// By the bits of the call.
struct FormatRow {
    uint32_t flag;
    HostObjectType type;
};
constexpr FormatRow formats[] = {
    {1, ObjectType::PgfFmt},
    {2, ObjectType::CharFmt},
    {4, ObjectType::MasterPage},
    {8, ObjectType::RulingFmt},
    {8, ObjectType::TblFmt},
    {16, ObjectType::CondFmt},
    {32, ObjectType::RefPage},
    {64, ObjectType::VarFmt},
    {128, ObjectType::XRefFmt},
    {256, ObjectType::Color},
    {2048, ObjectType::CombinedFontDefn},
    {4096, ObjectType::AttrCondExpr},
    {8192, ObjectType::GraphicsFmt},
};

// The target's own one of that name, or a new one.
Object& Namesake(const Object& source, Contents& target) {
    Object* found = target.FindNamed(source.Type(), source.Text(Name));
    if (found) return *found;
    Object& made = IsPage(source.Type())
                       ? AddPage(target.file.id, source.Type(), target.Last(source.Type()))
                       : target.Add(MakeObject(target.NextId(source.Type())));
    made.Set(Name, Value::String(source.Text(Name)));
    return made;
}

// All that is drawn on a page is in its frame.
void TakeOverFrame(Copier& copier, const Object& sourceFrame, Contents& target, Object& page) {
    DeleteFrom(target.file.id, page.Id(PageFrame));
    Object& frame = copier.CopyObject(sourceFrame);
    frame.Set(PageFramePage, Value::Id(page.id));
    page.Set(PageFrame, Value::Id(frame.id));
}

void TakeOver(const Contents& source, Contents& target, HostObjectType type) {
    Copier copier(source, target);
    for (Object* from = source.First(type); from; from = source.Next(from->id)) {
        if (from->Text(Name).empty()) continue;  // a part of something else
        Object& to = Namesake(*from, target);
        CopyDefinition(copier, source, *from, target, to);
        if (IsPage(type)) TakeOverFrame(copier, *source.Find(from->Id(PageFrame)), target, to);
    }
}

// Both documents; null with the error word set.
struct Pair {
    Pair(HostId targetId, HostId sourceId)
        : target(FindContents(targetId)), source(target ? FindContents(sourceId) : nullptr) {}

    Contents* target;
    Contents* source;
};

enum FormatFlag : uint32_t {
    ParagraphFormats = 1,
    CharacterFormats = 2,
    TableFormats = 8,
    VariableFormats = 64,
    CrossReferenceFormats = 128,
    EquationSizes = 512,
    DocumentProperties = 1024,
    RemovePageBreaks = 16384,
    RemoveExceptions = 32768,
};

// What has the tag of a format looks as the format says.
struct FollowerRow {
    uint32_t flag;
    HostObjectType format;
    HostObjectType type;
    HostProperty tag;
};
constexpr FollowerRow followers[] = {
    {ParagraphFormats, ObjectType::PgfFmt, ObjectType::Pgf, Name},
    {TableFormats, ObjectType::TblFmt, ObjectType::Tbl, TblTag},
};

// Paragraphs, tables and text look as their formats say now, but for what somebody has set on them
// alone. Each has the same value as its format where nobody did.
class FollowerUpdate {
  public:
    explicit FollowerUpdate(const Contents& contents) : contents_(contents) {
        for (const FollowerRow& row : followers)
            ForEach(row.format, [&](const Object& format) {
                before_[{row.format, format.Text(Name)}] = format.properties;
            });
        ForEach(ObjectType::CharFmt, [&](const Object& format) {
            before_[{ObjectType::CharFmt, format.Text(Name)}] = TextLook(format);
        });
    }

    void Run(uint32_t flags) {
        for (const FollowerRow& row : followers)
            ForEach(row.type, [&](Object& one) {
                const Object* format = contents_.FindNamed(row.format, one.Text(row.tag));
                if (format) Update(one, *format, row, flags);
            });
        if (flags & CharacterFormats) UpdateText();
        NumbersHaveChanged();
    }

  private:
    template <class Visit>
    void ForEach(HostObjectType type, Visit visit) const {
        for (Object* one = contents_.First(type); one; one = contents_.Next(one->id)) visit(*one);
    }

    void Update(Object& one, const Object& format, const FollowerRow& row, uint32_t flags) {
        auto take = [&](HostProperty code) {
            if (code != row.tag) Take(one, format, code);
        };
        if (flags & RemovePageBreaks) take(PropertyCode::Start);
        const PropertyBag& before = before_[{row.format, format.Text(Name)}];
        if (flags & row.flag && before != format.properties)
            for (const PropertyBag* bag : {&before, &format.properties})
                for (const PropertyBag::Entry& entry : bag->Entries())
                    if (!IsException(one, before, entry.property)) take(entry.property);
        if (flags & RemoveExceptions)
            for (const Property& property : PropertiesOf(row.type)) take(property.code);
    }
    static bool IsException(const Object& one, const PropertyBag& before, HostProperty property) {
        const Value* own = one.Find(property);
        const Value* usual = before.Find(property);
        if (!own || !usual) return (own && !own->IsEmpty()) || (usual && !usual->IsEmpty());
        return !(*own == *usual);
    }
    void Take(Object& one, const Object& format, HostProperty code) const {
        const Property* property = FindProperty(one.Type(), code);
        const bool isCommon = property && !property->readOnly && code != Name &&
                              code != UserString && FindProperty(format.Type(), code);
        if (!isCommon) return;
        const Value* found = format.Find(code);
        const Value value = found ? *found : EmptyValue(property->type);
        // A title and its text stay, whatever the format says.
        if (code == TblTitlePosition && value.Record().integer == HostConstant::TBLNOTITLE) return;
        if (property->set)
            property->set({contents_.file.id, &one}, value);
        else
            one.Set(code, value);
    }

    // ---- Text: a format may leave properties to the paragraph ----

    PropertyBag TextLook(const Object& format) const {
        return LookOfFormat(contents_.file.id, format.id);
    }
    void UpdateText() {
        struct Change {
            PropertyBag before;
            PropertyBag now;
        };
        std::map<std::string, Change> changes;
        ForEach(ObjectType::CharFmt, [&](const Object& format) {
            const PropertyBag& before = before_[{ObjectType::CharFmt, format.Text(Name)}];
            const PropertyBag now = TextLook(format);
            if (before != now) changes[format.Text(Name)] = {before, now};
        });
        auto find = [&](const PropertyBag& look) {
            const Value* tag = look.Find(CharTag);
            const auto change =
                tag && tag->Record().text ? changes.find(tag->Record().text) : changes.end();
            return change != changes.end() ? &change->second : nullptr;
        };
        for (HostObjectType type : {ObjectType::Pgf, ObjectType::TextLine})
            ForEach(type, [&](Object& object) {
                Runs& runs = static_cast<TextHolder&>(object).runs;
                if (std::ranges::any_of(runs.All(),
                                        [&](const auto& run) { return find(run.properties); }))
                    runs.ChangeProperties(0, runs.Length(), [&](PropertyBag& look) {
                        if (const Change* change = find(look))
                            look = Updated(look, change->before, change->now);
                    });
            });
    }
    static PropertyBag Updated(const PropertyBag& look, const PropertyBag& before,
                               const PropertyBag& now) {
        auto follows = [&](HostProperty code) {
            const Value* own = look.Find(code);
            const Value* usual = before.Find(code);
            return own && usual ? *own == *usual : !own && (!usual || usual->IsEmpty());
        };
        PropertyBag updated;
        for (const auto& [code, value] : look.Entries())
            if (!follows(code)) updated.Set(code, value);
        for (const auto& [code, value] : now.Entries())
            if (follows(code)) updated.Set(code, value);
        return updated;
    }

    const Contents& contents_;
    std::map<std::pair<HostObjectType, std::string>, PropertyBag> before_;  // by tag
};

void TakeOverProperties(const Object& source, Object& target, std::span<const HostProperty> codes) {
    for (HostProperty code : codes) {
        const Value* value = source.Find(code);
        target.Set(code, value ? *value : EmptyValue(FindProperty(ObjectType::Doc, code)->type));
    }
}

constexpr HostProperty equationSizes[] = {
    EqnIntegralSizeLarge, EqnIntegralSizeMed,    EqnIntegralSizeSmall, EqnLevel1SizeLarge,
    EqnLevel1SizeMed,     EqnLevel1SizeSmall,    EqnLevel2SizeLarge,   EqnLevel2SizeMed,
    EqnLevel2SizeSmall,   EqnLevel3SizeLarge,    EqnLevel3SizeMed,     EqnLevel3SizeSmall,
    EqnSigmaSizeLarge,    EqnSigmaSizeMed,       EqnSigmaSizeSmall,    HorizontalSpreadLarge,
    HorizontalSpreadMed,  HorizontalSpreadSmall, VerticalSpreadLarge,  VerticalSpreadMed,
    VerticalSpreadSmall};
constexpr HostProperty documentProperties[] = {
    AutoChangeBars,     ChangeBarDistance,  ChangeBarPosition, ChangeBarThickness, FnFmt,
    FnFirstNum,         FnNumStyle,         FnCustNumString,   FnInstancePosition, FnInstancePrefix,
    FnInstanceSuffix,   FnRefPosition,      FnRefPrefix,       FnRefSuffix,        TblFnFmt,
    TblFnNumStyle,      TblFnCustNumString, TblFnPosition,     TblFnPrefix,        TblFnSuffix,
    SmartQuotes,        SmartSpaces,        LineBreakAfter,    SmallCapsSize,      SmallCapsStretch,
    SubScriptShift,     SubScriptSize,      SubScriptStretch,  SuperScriptShift,   SuperScriptSize,
    SuperScriptStretch, PageNumStyle,       ChapterNumStyle,   VolumeNumStyle};

// Of a book those of its files that take part, open or not. Nothing has changed when one is
// missing.
template <class Import>
int32_t ImportIntoFiles(HostId bookId, Import import) {
    BookFiles book(bookId);
    const Contents& components = *FindContents(bookId);
    std::erase_if(book.files, [&](const BookFile& file) {
        return file.isText || !components.Find(file.component)->Int(ImportFmtInclude);
    });
    if (book.files.empty()) return Fail(HostErrors::BadOperation);
    if (const BookFile* missing = book.Missing()) {
        TheSession().journal.Note("not opened: " + missing->name);
        return Fail(HostErrors::MissingFile);
    }
    for (const BookFile& file : book.files)
        if (file.document) import(file.document);
    return book.Save() ? 0 : Fail(HostErrors::SystemError);
}

void ImportFormatsInto(HostId targetId, HostId sourceId, uint32_t flags) {
    const Pair pair(targetId, sourceId);
    FollowerUpdate update(*pair.target);
    if (pair.source != pair.target) {
        for (const FormatRow& row : formats)
            if (flags & row.flag) TakeOver(*pair.source, *pair.target, row.type);
        if (flags & EquationSizes)
            TakeOverProperties(pair.source->file, pair.target->file, equationSizes);
        if (flags & DocumentProperties)
            TakeOverProperties(pair.source->file, pair.target->file, documentProperties);
    }
    update.Run(flags);
    if (flags & VariableFormats) RefreshVariables(targetId);
    if (flags & CrossReferenceFormats) RefreshXRefsIn(targetId, InThisDocument | InOpenDocuments);
    MarkModified(targetId);
}

int32_t ImportFormats(HostId targetId, HostId sourceId, uint32_t flags) {
    if (!Pair(targetId, sourceId).source) return TheSession().error;
    if (HostTypeOf(sourceId) != ObjectType::Doc) return Fail(HostErrors::BadDocId);
    auto import = [&](HostId document) { ImportFormatsInto(document, sourceId, flags); };
    if (HostTypeOf(targetId) == ObjectType::Book) return ImportIntoFiles(targetId, import);
    import(targetId);
    return 0;
}

void ImportElementDefsInto(HostId targetId, HostId sourceId) {
    const Pair pair(targetId, sourceId);
    if (pair.source == pair.target) return;
    for (HostObjectType type : {ObjectType::FmtChangeList, ObjectType::ElementDef})
        TakeOver(*pair.source, *pair.target, type);
    MarkModified(targetId);
}

int32_t ImportElementDefs(HostId targetId, HostId sourceId, uint32_t flags) {
    constexpr uint32_t withoutNotice = 8;
    const bool isSilent = flags & withoutNotice;
    if (!Pair(targetId, sourceId).source) return TheSession().error;
    if (!isSilent) {
        Verdict verdict = AskClient(Notification::NotePreImportElemDefs, targetId, {},
                                    static_cast<int32_t>(sourceId));
        if (verdict != Verdict::GoOn)
            return verdict == Verdict::Skip ? 0 : HostErrors::CanceledByClient;
    }
    if (!Pair(targetId, sourceId).source) return TheSession().error;
    auto import = [&](HostId file) { ImportElementDefsInto(file, sourceId); };
    if (HostTypeOf(targetId) == ObjectType::Book)
        if (int32_t error = ImportIntoFiles(targetId, import)) return error;
    import(targetId);
    if (!isSilent)
        TellClient(Notification::NotePostImportElemDefs, targetId, {},
                   static_cast<int32_t>(sourceId));
    return 0;
}

}  // namespace

void ServeFormats(HostCallTable& calls) {
    calls.ImportFormats = ImportFormats;
    calls.ImportElementDefs = ImportElementDefs;
}

}  // namespace framemaker
