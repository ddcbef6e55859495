// Formats and element definitions that one document takes over from another.
#include <map>
#include <span>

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
    VariableFormats = 64,
    EquationSizes = 512,
    DocumentProperties = 1024,
    RemovePageBreaks = 16384,
    RemoveExceptions = 32768,
};

// Paragraphs look as their formats say now, but for what somebody has set on them alone. Each has
// the same value as its format where nobody did.
class ParagraphUpdate {
  public:
    explicit ParagraphUpdate(const Contents& contents) : contents_(contents) {
        for (Object* format = contents.First(ObjectType::PgfFmt); format;
             format = contents.Next(format->id))
            before_[format->Text(Name)] = format->properties;
    }

    void Run(uint32_t flags) {
        for (Object* one = contents_.First(ObjectType::Pgf); one; one = contents_.Next(one->id)) {
            const Object* format = contents_.FindNamed(ObjectType::PgfFmt, one->Text(Name));
            if (!format) continue;
            if (flags & RemovePageBreaks) Take(*one, *format, PropertyCode::Start);
            const PropertyBag& before = before_[format->Text(Name)];
            if (flags & ParagraphFormats && before != format->properties)
                for (const PropertyBag* bag : {&before, &format->properties})
                    for (const PropertyBag::Entry& entry : bag->Entries())
                        if (!IsException(*one, before, entry.property))
                            Take(*one, *format, entry.property);
            if (flags & RemoveExceptions)
                for (const Property& property : PropertiesOf(ObjectType::Pgf))
                    Take(*one, *format, property.code);
        }
        NumbersHaveChanged();
    }

  private:
    static bool IsException(const Object& paragraph, const PropertyBag& before,
                            HostProperty property) {
        const Value* own = paragraph.Find(property);
        const Value* usual = before.Find(property);
        if (!own || !usual) return (own && !own->IsEmpty()) || (usual && !usual->IsEmpty());
        return !(*own == *usual);
    }
    static void Take(Object& paragraph, const Object& format, HostProperty code) {
        const Property* property = FindProperty(ObjectType::Pgf, code);
        const bool isCommon = property && !property->readOnly && code != Name &&
                              code != UserString && FindProperty(ObjectType::PgfFmt, code);
        if (!isCommon) return;
        const Value* value = format.Find(code);
        paragraph.Set(code, value ? *value : EmptyValue(property->type));
    }

    const Contents& contents_;
    std::map<std::string, PropertyBag> before_;  // by tag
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

int32_t ImportFormats(HostId targetId, HostId sourceId, uint32_t flags) {
    Pair pair(targetId, sourceId);
    if (!pair.source) return TheSession().error;
    ParagraphUpdate paragraphs(*pair.target);
    if (pair.source != pair.target) {
        for (const FormatRow& row : formats)
            if (flags & row.flag) TakeOver(*pair.source, *pair.target, row.type);
        if (flags & EquationSizes)
            TakeOverProperties(pair.source->file, pair.target->file, equationSizes);
        if (flags & DocumentProperties)
            TakeOverProperties(pair.source->file, pair.target->file, documentProperties);
    }
    paragraphs.Run(flags);
    if (flags & VariableFormats) RefreshVariables(targetId);
    MarkModified(targetId);
    return 0;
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
    Pair pair(targetId, sourceId);
    if (!pair.source) return TheSession().error;
    if (pair.source != pair.target) {
        for (HostObjectType type : {ObjectType::FmtChangeList, ObjectType::ElementDef})
            TakeOver(*pair.source, *pair.target, type);
        MarkModified(targetId);
    }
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
