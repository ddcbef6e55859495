#include "standin/framemaker/objects/open_files.h"

#include <ranges>

#include "host/symbols/numbers.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/contents.h"
#include "standin/framemaker/objects/properties.h"
#include "standin/framemaker/session.h"

namespace framemaker {

namespace {

using namespace PropertyCode;

HostProperty ActiveProperty(HostObjectType type) {
    return type == ObjectType::Book ? ActiveBook : ActiveDoc;
}

void ChangeActive(HostProperty property, HostId file) {
    if (SessionObject().Id(property) == file) return;
    std::erase(TheSession().front, file);
    if (file) TheSession().front.push_back(file);
    SessionObject().Set(property, Value::Id(file));
    if (property == ActiveDoc && file) TellClient(Notification::NotePostActiveDocChange, file);
}

// `IsOnScreen` tells visible files from invisible ones.
HostId LastInFront(HostObjectType type) {
    for (HostId id : TheSession().front | std::views::reverse)
        if (HostTypeOf(id) == type && SessionObjects().Find(id)->Int(IsOnScreen)) return id;
    Object* file = SessionObjects().First(type);
    while (file && !file->Int(IsOnScreen)) file = SessionObjects().Next(file->id);
    return file ? file->id : 0;
}

template <HostObjectType type>
Value GetFirstOpen(const Target&) {
    return IdOrNone(SessionObjects().First(type));
}

template <HostObjectType type>
Value GetActive(const Target&) {
    const Value* active = SessionObject().Find(ActiveProperty(type));
    return active ? *active : Value::Id(0);
}

template <HostObjectType type>
int32_t SetActive(const Target&, const Value& value) {
    HostId file = value.Record().object;
    if (HostTypeOf(file) != type || !SessionObjects().Find(file)) return HostErrors::BadDocId;
    Activate(file);
    return 0;
}

}  // namespace

Object& OpenNew(HostObjectType type, bool visible) {
    Object& file = SessionObjects().Make(type);
    UnfinishedFile unfinished(file.id);
    file.contents = std::make_unique<Contents>(file);
    if (visible) Show(file.id);
    unfinished.Finish();
    return file;
}

void CloseAndForget(HostId file) {
    HostObjectType type = HostTypeOf(file);
    HostProperty active = ActiveProperty(type);
    std::erase(TheSession().front, file);
    SessionObjects().Delete(file);
    if (SessionObject().Id(active) == file) ChangeActive(active, LastInFront(type));
}

void Activate(HostId file) {
    ChangeActive(ActiveProperty(HostTypeOf(file)), file);
}

void Show(HostId file) {
    SessionObjects().Find(file)->Set(IsOnScreen, Value::Integer(1));
    Activate(file);
}

void AddOpenFileRules(PropertyRules& rules) {
    constexpr HostObjectType session = ObjectType::Session;
    constexpr HostObjectType doc = ObjectType::Doc;
    constexpr HostObjectType book = ObjectType::Book;
    rules.Derive(session, ActiveDoc, GetActive<doc>, SetActive<doc>);
    rules.Derive(session, ActiveBook, GetActive<book>, SetActive<book>);
    rules.Derive(session, FirstOpenDoc, GetFirstOpen<doc>);
    rules.Derive(session, FirstOpenBook, GetFirstOpen<book>);
    rules.Derive(doc, NextOpenDocInSession, GetNextInSession);
    for (HostObjectType type : {doc, book})
        for (HostProperty property : {IsOnScreen, ScreenX, ScreenY, ScreenWidth, ScreenHeight})
            rules.KeepsFile(type, property);
    rules.KeepsFile(doc, DocIsModified);
    rules.KeepsFile(book, BookIsModified);
    rules.Derive(book, NextOpenBookInSession, GetNextInSession);
}

}  // namespace framemaker
