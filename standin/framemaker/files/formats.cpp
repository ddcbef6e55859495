// Formats and element definitions that one document takes over from another.
#include "standin/framemaker/documents/classes.h"
#include "standin/framemaker/documents/copies.h"
#include "standin/framemaker/documents/format_rules.h"
#include "standin/framemaker/files/files.h"
#include "standin/framemaker/layout/pages.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

// By the bits of the call; the other bits are only noted.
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

int32_t ImportFormats(HostId targetId, HostId sourceId, uint32_t flags) {
    Pair pair(targetId, sourceId);
    if (!pair.source) return TheSession().error;
    if (pair.source == pair.target) return 0;
    for (const FormatRow& row : formats)
        if (flags & row.flag) TakeOver(*pair.source, *pair.target, row.type);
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
