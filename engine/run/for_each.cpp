#include "engine/run/for_each.h"

#include "base/status.h"
#include "base/strings.h"
#include "engine/members/members.h"
#include "engine/run/list_members.h"
#include "engine/state/file_channels.h"
#include "engine/state/run_state.h"
#include "host/operations/host_calls.h"
#include "host/operations/object_walk.h"
#include "host/symbols/numbers.h"
#include "host/symbols/symbols.h"
#include "hostkit/calls.h"
#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "hostkit/memory.h"
#include "values/conversions.h"

namespace {

// ---- Objects of the host ----

struct ObjectChain {
    uint32_t type;
    uint32_t container;
    int32_t first;  // property of the container
    int32_t next;   // property of the object before
};

// clang-format off
#define CHAIN(type, container, first, next) \
    {ObjectType::type, ObjectType::container, PropertyCode::first, PropertyCode::next}
constexpr ObjectChain Chains[] = {
    CHAIN(Doc, Session, FirstOpenDoc, NextOpenDocInSession),
    CHAIN(Book, Session, FirstOpenBook, NextOpenBookInSession),
    CHAIN(Menu, Session, FirstMenuItemInSession, NextMenuItemInSession),
    CHAIN(Command, Session, FirstCommandInSession, NextCommandInSession),
    CHAIN(Pgf, Doc, FirstPgfInDoc, NextPgfInDoc),
    CHAIN(MarkerType, Doc, FirstMarkerTypeInDoc, NextMarkerTypeInDoc),
    CHAIN(Marker, Doc, FirstMarkerInDoc, NextMarkerInDoc),
    CHAIN(Var, Doc, FirstVarInDoc, NextVarInDoc),
    CHAIN(VarFmt, Doc, FirstVarFmtInDoc, NextVarFmtInDoc),
    CHAIN(XRef, Doc, FirstXRefInDoc, NextXRefInDoc),
    CHAIN(XRefFmt, Doc, FirstXRefFmtInDoc, NextXRefFmtInDoc),
    CHAIN(Fn, Doc, FirstFnInDoc, NextFnInDoc),
    CHAIN(Tbl, Doc, FirstTblInDoc, NextTblInDoc),
    CHAIN(Flow, Doc, FirstFlowInDoc, NextFlowInDoc),
    CHAIN(PgfFmt, Doc, FirstPgfFmtInDoc, NextPgfFmtInDoc),
    CHAIN(CharFmt, Doc, FirstCharFmtInDoc, NextCharFmtInDoc),
    CHAIN(CondFmt, Doc, FirstCondFmtInDoc, NextCondFmtInDoc),
    CHAIN(TblFmt, Doc, FirstTblFmtInDoc, NextTblFmtInDoc),
    CHAIN(RulingFmt, Doc, FirstRulingFmtInDoc, NextRulingFmtInDoc),
    CHAIN(Color, Doc, FirstColorInDoc, NextColorInDoc),
    CHAIN(BodyPage, Doc, FirstBodyPageInDoc, PageNext),
    CHAIN(MasterPage, Doc, FirstMasterPageInDoc, PageNext),
    CHAIN(RefPage, Doc, FirstRefPageInDoc, PageNext),
    CHAIN(BookComponent, Book, FirstComponentInBook, NextBookComponentInDFSOrder),
    CHAIN(Pgf, Flow, FirstPgf, NextPgfInFlow),
    CHAIN(Pgf, Cell, FirstPgf, NextPgfInFlow),
    CHAIN(Pgf, Fn, FirstPgf, NextPgfInFlow),
    CHAIN(Pgf, SubCol, FirstPgf, NextPgfInFlow),
    CHAIN(Pgf, TextFrame, FirstPgf, NextPgfInFlow),
    CHAIN(AFrame, TextFrame, FirstAFrame, NextAFrame),
    CHAIN(AFrame, SubCol, FirstAFrame, NextAFrame),
    CHAIN(Fn, SubCol, FirstFn, NextFn),
    CHAIN(Fn, Tbl, FirstFn, NextFn),
    CHAIN(Fn, TextFrame, FirstFn, NextFn),
    CHAIN(Cell, TextFrame, FirstCell, NextCell),
    CHAIN(Cell, SubCol, FirstCell, NextCell),
    CHAIN(SubCol, TextFrame, FirstSubCol, NextSubCol),
    CHAIN(TextFrame, Flow, FirstTextFrameInFlow, NextTextFrameInFlow),
    CHAIN(Cell, Row, FirstCellInRow, NextCellInRow),
    CHAIN(Row, Tbl, FirstRowInTbl, NextRowInTbl),
    CHAIN(Menu, Menu, FirstMenuItemInMenu, NextMenuItemInMenu),
    CHAIN(CombinedFontDefn, Doc, FirstCombinedFontDefnInDoc, NextCombinedFontDefnInDoc),
    CHAIN(ElementDef, Doc, FirstElementDefInDoc, NextElementDefInDoc),
    CHAIN(ElementDef, Book, FirstElementDefInDoc, NextElementDefInDoc),
    CHAIN(FmtChangeList, Doc, FirstFmtChangeListInDoc, NextFmtChangeListInDoc),
    CHAIN(FmtChangeList, Book, FirstFmtChangeListInDoc, NextFmtChangeListInDoc),
    CHAIN(Element, Element, FirstChildElement, NextSiblingElement),
};
#undef CHAIN
// clang-format on

const ObjectChain* FindChain(uint32_t type, uint32_t container) {
    for (const ObjectChain& chain : Chains)
        if (chain.type == type && chain.container == container) return &chain;
    return nullptr;
}

class HostObjects : public ForEach {
  public:
    HostObjects(THRSTR* run, const ZymLoopCommand& loop, const ObjectChain& chain,
                IdValue container)
        : ForEach(run, loop),
          document_(container.document),
          walk_(GetHolder(chain, container), GetWalkDocument(chain, container), chain.first,
                chain.next) {}

    bool HasItem() const override { return walk_.Object() != 0; }

    // The first object must be had; when a later one can't, the variable keeps the one before.
    int32_t MoveToNext() override {
        const bool isFirst = !started_;
        started_ = true;
        if (const int32_t error = walk_.MoveToNext()) return isFirst ? error : 0;
        return Give(SetVarAsId, IdValue{GetDocumentOf(walk_.Object()), walk_.Object()});
    }

  private:
    static IdValue GetHolder(const ObjectChain& chain, IdValue container) {
        if (chain.type == ObjectType::Pgf && chain.container == ObjectType::Flow)
            container.object =
                HostGetId(container.document, container.object, PropertyCode::FirstTextFrameInFlow);
        return container;
    }
    // An item can stand in several menus: only together with the menu it has a next one.
    static HostId GetWalkDocument(const ObjectChain& chain, IdValue container) {
        return chain.container == ObjectType::Menu ? container.object : container.document;
    }
    // Documents and books are their own documents, menus and commands belong to the session.
    HostId GetDocumentOf(HostId object) const {
        switch (HostTypeOf(object)) {
            case ObjectType::Doc:
            case ObjectType::Book:
                return object;
            case ObjectType::Menu:
            case ObjectType::Command:
            case ObjectType::MenuItemSeparator:
                return 0;
        }
        return document_;
    }

    HostId document_;
    ObjectWalk walk_;
    bool started_ = false;
};

// Without a container the session is meant, or the document or book in front.
int32_t FindDefaultContainer(uint32_t type, const ObjectChain** chain, IdValue* container) {
    *container = {};
    if ((*chain = FindChain(type, ObjectType::Session))) return 0;
    constexpr struct {
        uint32_t type;
        int32_t active;
    } Fronts[] = {{ObjectType::Doc, PropertyCode::ActiveDoc},
                  {ObjectType::Book, PropertyCode::ActiveBook}};
    int32_t status = Status::MissingObject;
    for (const auto& front : Fronts) {
        *chain = FindChain(type, front.type);
        if (!*chain) continue;
        const uint32_t document = HostGetId(0, 0, front.active);
        *container = {document, document};
        if (document) return 0;
        status = HostErrors::BadDocId;
    }
    return status;
}

int32_t MakeHostObjects(THRSTR* run, const ZymLoopCommand& loop, std::unique_ptr<ForEach>* items) {
    uint32_t isType = 0;
    const uint32_t type = ObjectTypeCodeByName(loop.forEachText->value.c_str(), &isType);
    if (!isType) return Status::MissingObject;
    const ObjectChain* chain = nullptr;
    IdValue container{};
    int32_t status = 0;
    if (loop.inText) {
        container = GetArgAsId(run, loop.inText, &status);
        chain = FindChain(type, HostTypeOf(container.object));
    } else {
        status = FindDefaultContainer(type, &chain, &container);
    }
    if (status) return status;
    if (!chain) return Status::MissingObject;
    *items = std::make_unique<HostObjects>(run, loop, *chain, container);
    return 0;
}

// ---- Files of a folder ----

class FileWalk : public ForEach {
  public:
    using ForEach::ForEach;
    ~FileWalk() override {
        if (folder_) HostCloseFolder(folder_);
    }

    int32_t Open(const char* folder) {
        std::string path(View(folder));
        ConvertSlashesToBackslashes(path.data());
        folder_ = HostOpenFolder(HostPathOf(run_, path.c_str()).get());
        return folder_ ? 0 : Status::MissingFile;
    }
    bool HasItem() const override { return entry_ != nullptr; }
    int32_t MoveToNext() override {
        entry_ = HostNextEntry(folder_);
        return entry_ ? Give(SetVarAsString, TextOfHostPath(run_, entry_.get()).get()) : 0;
    }

  private:
    HostFolder* folder_ = nullptr;
    HostOwned<HostFilePath> entry_;
};

int32_t MakeFileWalk(THRSTR* run, const ZymLoopCommand& loop, std::unique_ptr<ForEach>* items) {
    int32_t status = 0;
    const HeapText folder(loop.inText ? GetArgAsString(run, loop.inText, &status)
                                      : ConvGetString(0, 0, PropertyCode::FMCurrentDir));
    if (status) return status;
    auto walk = std::make_unique<FileWalk>(run, loop);
    status = walk->Open(folder.get());
    *items = std::move(walk);
    return status;
}

// ---- Members of a list ----

// The list is the one that stands in its place at each round: the body may change it. It isn't held
// meanwhile, or each change would copy it. When the body puts something else there, the loop goes
// on with the list that it began with.
class MemberWalk : public ForEach {
  public:
    MemberWalk(THRSTR* run, const ZymLoopCommand& loop, Value place, Value list)
        : ForEach(run, loop),
          place_(std::move(place)),
          first_(std::move(list)),
          count_(GetValueSize(first_)) {}

    bool HasItem() const override { return hasItem_; }
    int32_t MoveToNext() override {
        const Value list = FindList();
        hasItem_ = ++index_ <= count_ && index_ <= GetValueSize(list);
        if (!hasItem_ || !loopVariable_) return 0;
        std::string_view text;
        if (FindTextElement(list, Value(index_), &text))
            return AssignToExprTarget(run_, loopVariable_, Value(text));
        return GetListMemberIntoVar(run_, list, index_, loopVariable_);
    }

  private:
    Value FindList() const {
        if (const Value* now = FindDesignated(place_); now && now->Type() == first_.Type())
            return *now;
        if (place_.IsReference())
            if (Result now = FollowReference(run_, place_, true);
                now && now->Type() == first_.Type())
                return now.Take();
        return first_;
    }

    const Value place_;
    const Value first_;
    const int32_t count_;
    int32_t index_ = 0;
    bool hasItem_ = false;
};

int32_t MakeMemberWalk(THRSTR* run, const ZymLoopCommand& loop, std::unique_ptr<ForEach>* items) {
    if (!loop.inText) return Status::MissingObject;
    Result place = EvalExprToTarget(run, loop.inText);
    Result list = place ? FollowReference(run, *place, true) : place;
    if (!list) return list.Status();
    *items = std::make_unique<MemberWalk>(run, loop, place.Take(), list.Take());
    return 0;
}

}  // namespace

std::vector<uint32_t> ListTypesIn(uint32_t container) {
    std::vector<uint32_t> types;
    for (const ObjectChain& chain : Chains)
        if (chain.container == container) types.push_back(chain.type);
    return types;
}

int32_t MakeForEach(THRSTR* run, const ZymLoopCommand& loop, std::unique_ptr<ForEach>* items) {
    const std::string& what = loop.forEachText->value;
    if (EqualNoCase(what, "FILE")) return MakeFileWalk(run, loop, items);
    if (EqualNoCase(what, "MEMBER")) return MakeMemberWalk(run, loop, items);
    return MakeHostObjects(run, loop, items);
}
