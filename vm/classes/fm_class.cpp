// The class FM: the services of FrameMaker's session. There are no objects of it.
#include "base/strings.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/files.h"
#include "hostkit/metrics.h"
#include "vm/classes/class_methods.h"
#include "vm/classes/object_call.h"
#include "vm/values/names.h"

namespace KyxFm {

namespace {

// ---- Messages and questions ----

KyxHandle Alert(VmCall& call) {
    const std::string message = call.TextAt(0, "<No Msg>");
    const int32_t style = call.IntegerAt(1, ExtraConstant::CONTINUENOTE);
    return call.session.NewInteger(ConvAlert(message.c_str(), style));
}

KyxHandle PrintText(VmCall& call) {
    return call.session.NewInteger(ConvPrintToConsole(call.TextAt(0).c_str()));
}
KyxHandle PrintLine(VmCall& call) {
    return call.session.NewInteger(ConvPrintToConsole((call.TextAt(0) + "\n").c_str()));
}

KyxHandle PromptInteger(VmCall& call) {
    const std::string message = call.TextAt(0, "Enter an integer value"), initial = call.TextAt(1);
    int32_t value = 0;
    // A 0 in value can be a genuine answer, so the error word is what tells a cancelled prompt
    // from an answered one; it has to be cleared first, or an old error would look like a
    // cancellation.
    HostSetError(0);
    ConvPromptInt(&value, message.c_str(), initial.c_str());
    return HostError() ? call.session.NewSpecialValue() : call.session.NewInteger(value);
}

KyxHandle PromptMetric(VmCall& call) {
    const std::string message = call.TextAt(0, "Enter a metric value"), initial = call.TextAt(1);
    HostMetric value = 0;
    const HostMetric unit = call.IntegerAt(2, HostOnePoint);
    HostSetError(0);
    ConvPromptMetric(&value, message.c_str(), initial.c_str(), unit);
    return HostError() ? call.session.NewSpecialValue() : MakeVmMetric(call.session, value);
}

KyxHandle PromptString(VmCall& call) {
    const std::string message = call.TextAt(0, "Enter text"), initial = call.TextAt(1);
    char* answer = nullptr;
    HostSetError(0);
    ConvPromptString(&answer, message.c_str(), initial.c_str());
    // Takes the host's text over as soon as the call is back, so it is freed on both ways out;
    // NewString has read it by then.
    const HeapText owned(answer);
    return HostError() ? call.session.NewSpecialValue() : call.session.NewString(View(answer));
}

KyxHandle ChooseFile(VmCall& call) {
    // The script gives mode, title, folder and name in that order, while the host takes the mode
    // after the three texts.
    const int32_t mode = call.IntegerAt(0, HostConstant::ChooseOpen);
    const std::string title = call.TextAt(1, "Select a file name");
    const std::string folder = call.TextAt(2), name = call.TextAt(3);
    char* path = nullptr;
    const int32_t isCancelled =
        ConvChooseFile(&path, title.c_str(), folder.c_str(), name.c_str(), mode, "", nullptr);
    const HeapText owned(path);
    return isCancelled ? call.session.NewSpecialValue() : call.session.NewString(View(path));
}

KyxHandle ChooseFromList(VmCall& call) {
    const std::string title = call.TextAt(0);
    OwnedRecord<HostStringList> items;
    if (call.Has(1)) ReadVmStringList(call.session, call.Argument(1), items.record);
    int32_t index = -1;
    const int32_t isCancelled =
        ConvScrollBox(&index, title.c_str(), items.record, call.IntegerAt(2, 0));
    // A cancelled box gives -1 whatever the host left in index, so scripts can tell it from a
    // choice of 0.
    return call.session.NewInteger(isCancelled ? -1 : index);
}

// ---- The host ----

KyxHandle CallClient(VmCall& call) {
    const std::string client = call.TextAt(0);
    return call.session.NewInteger(SendToClient(client.c_str(), call.TextAt(1)));
}

KyxHandle ExecFCodes(VmCall& call) {
    for (int32_t i = 0; call.Has(i); ++i) {
        int32_t code = call.IntegerAt(i, 0);
        // The codes go to the host one by one, so the first that fails stops the rest, while those
        // before it have been carried out: if the second of three fails, the first has run and the
        // third doesn't.
        if (HostExecuteFunctionCodes({1, &code})) throw VmError{KyxStatus::InvalidDataType};
    }
    return 0;
}

KyxHandle Quit(VmCall&) {
    HostClose(0, false);
    return 0;
}

KyxHandle Sleep(VmCall& call) {
    const int32_t seconds = call.IntegerAt(0, 1);
    HostSleepSeconds(seconds);
    return call.session.NewInteger(seconds);
}

// ---- Events ----

constexpr int32_t MessageEvent = -1;

// Messages aren't among the host's notifications, so they get a negative code of their own.
// Callers use the sign: above 0 is a notification to be switched on or off at the host, below 0 is
// messages. An unknown name is refused here.
int32_t EventByName(const VmCall& call, const std::string& name, const char16_t* complaint) {
    if (EqualNoCase(name, "message")) return MessageEvent;
    const int32_t code = NotificationCodeByName(name.c_str());
    if (!code) call.Raise(u"TypeError", complaint);
    return code;
}

KyxHandle AddEvent(VmCall& call) {
    KYxSessionT& session = call.session;
    if (!call.Has(1)) call.Raise(u"ParmMissingError", u"Missing arguments");
    const auto name = session.FindString(call.Argument(0));
    // The code below counts on Raise not coming back, since *name is read with no further test.
    if (!name || name->empty()) call.Raise(u"TypeError", u"Invalid notification name");
    const int32_t code = EventByName(call, *name, u"Invalid notification type");
    const KyxHandle method = call.Argument(1);
    if (session.IsNull(method)) call.Raise(u"ParmMissingError", u"Missing Method argument");
    const KyxHandle reference = ReadMethodRef(call, method);
    if (!reference) call.Raise(u"TypeError", u"Invalid method type");
    const KyxHandle manager = session.GetEventManager();
    if (!manager) return 0;
    // The host has no notification to switch on for messages, so the watcher is all they need.
    if (code == MessageEvent)
        return session.CallMethod(call.scope, manager, u"updateMessageWatcher", {reference});
    const KyxHandle watcher = session.CallMethod(call.scope, manager, u"updateNotifyWatcher",
                                                 {session.NewInteger(code), reference});
    // Comes after the watcher is in place, so that the first notification finds it; if
    // updateNotifyWatcher throws, the host is not asked for the notification at all.
    session.AddNotification(code);
    return watcher;
}

KyxHandle RemoveEvent(VmCall& call) {
    KYxSessionT& session = call.session;
    if (!call.Has(0)) return 0;
    const KyxHandle event = call.Argument(0);
    // An event can be given as its number or as the name that stands for it.
    const int32_t code =
        session.IsInteger(event)
            ? call.IntegerAt(0, 0)
            : EventByName(call, session.FindString(event).value_or(""), u"Invalid event type");
    if (!code) call.Raise(u"TypeError", u"Invalid event type");
    const KyxHandle manager = session.GetEventManager();
    if (!manager) return 0;
    // findNotifyWatcher is called with the code, findMessageWatcher is read like a member. Numbers
    // below 0 all lead to the message watcher, not just -1.
    const KyxHandle watcher = code > 0
                                  ? session.CallMethod(call.scope, manager, u"findNotifyWatcher",
                                                       {session.NewInteger(code)})
                                  : session.FindMember(call.scope, manager, u"findMessageWatcher");
    // With no watcher found the function ends before RemoveNotification, so an event that nobody
    // watches isn't switched off.
    if (!watcher || session.IsNull(watcher)) return 0;
    session.CallMethod(call.scope, manager, u"removeWatcher", {watcher});
    if (code > 0) session.RemoveNotification(code);
    return session.NewBoolean(true);
}

// ---- Menus ----

// A text that may be left out.
std::string OptionalText(const VmCall& call, int32_t index, const char16_t* complaint) {
    // An undefined argument counts as left out, so a script can pass over the name and still give
    // a shortcut: label, undefined, shortcut. A number in its place is refused.
    if (!call.Has(index) || call.session.IsUndefined(call.Argument(index))) return {};
    if (!call.session.IsString(call.Argument(index)))
        call.Raise(u"TypeError", complaint, KyxStatus::MissingParm);
    return call.TextAt(index);
}

std::string MenuLabel(const VmCall& call) {
    if (!call.Has(0) || !call.session.IsString(call.Argument(0)))
        call.Raise(u"ParmMissingError", u"Missing Label", KyxStatus::MissingParm);
    return call.TextAt(0);
}

KyxHandle MakeMenu(VmCall& call) {
    const std::string label = MenuLabel(call), name = OptionalText(call, 1, u"Invalid Name");
    const EFmMenuObjectT* menu = call.session.NewMenuObject(ObjectType::Menu, name, label, "");
    return menu ? MakeVmObject(call.session, 0, menu->id) : 0;
}

KyxHandle MakeMenuCommand(VmCall& call) {
    KYxSessionT& session = call.session;
    const std::string label = MenuLabel(call), name = OptionalText(call, 1, u"Invalid Name");
    const std::string shortcut = OptionalText(call, 2, u"Invalid shortcut value");
    KyxHandle method = 0;
    if (call.Has(3) && !session.IsUndefined(call.Argument(3))) {
        // Checked before NewMenuObject is called, so that a wrong method doesn't leave a command
        // behind.
        method = ReadMethodRef(call, call.Argument(3));
        if (!method) call.Raise(u"TypeError", u"Invalid method reference", KyxStatus::MissingParm);
    }
    const EFmMenuObjectT* made = session.NewMenuObject(ObjectType::Command, name, label, shortcut);
    if (!made) return 0;
    // The copy keeps the command's number and id at hand whatever BindCommand does to the record
    // that made points to.
    const EFmMenuObjectT command = *made;
    if (method) session.BindCommand(call.scope, command.commandNumber, method);
    return MakeVmObject(session, 0, command.id);
}

KyxHandle MakeMenuSeparator(VmCall& call) {
    const std::string name = OptionalText(call, 0, u"Invalid Name");
    const EFmMenuObjectT* separator =
        call.session.NewMenuObject(ObjectType::MenuItemSeparator, name, "", "");
    return separator ? MakeVmObject(call.session, 0, separator->id) : 0;
}

KyxHandle GetMenuItem(VmCall& call) {
    const std::string name = RequiredText(call, 0);
    HostSetError(0);
    // The row's tag says whether a menu, a command or a separator is wanted; the document is 0,
    // since these belong to the session.
    return ObjectOrSpecial(call.session, 0, ConvGetNamedObject(0, call.tag, name.c_str()));
}

// ---- Lists ----

KyxHandle ForEachInSession(VmCall& call) {
    // Both ids are 0 because the chain in call.tag starts at the session: with FirstOpenDoc for
    // forEachOpenDoc, say.
    return ForEachObject(call, 0, 0);
}

// Closes the folder on each way out of ForEachFile, also when the script's method throws in the
// middle of the loop.
struct FolderCloser {
    void operator()(HostFolder* folder) const { HostCloseFolder(folder); }
};

KyxHandle ForEachFile(VmCall& call) {
    const KYxSessionT& session = call.session;
    if (!call.Has(1)) return session.NewInteger(0);
    const std::string folderName = call.TextAt(0);
    const KyxHandle method = call.Argument(1);
    if (!session.IsInstanceOf(method, u"MethodClass")) throw VmError{KyxStatus::InvalidDataType};
    // A name that gives no path and a folder that doesn't open both leave folder null; the loop
    // isn't entered and the script gets 0.
    const auto path = HostPathFromText(folderName.c_str());
    const std::unique_ptr<HostFolder, FolderCloser> folder(path ? HostOpenFolder(path.get())
                                                                : nullptr);
    int32_t count = 0;
    while (folder) {
        const auto entry = HostNextEntry(folder.get());
        if (!entry) break;
        const HeapText name = HostTextFromPath(entry.get());
        // Counted before the method runs, so the entry that ends the loop is included: stopping at
        // the third gives 3.
        ++count;
        if (!InvokeWith(call, method, session.NewString(View(name.get())))) break;
    }
    return session.NewInteger(count);
}

// ---- Members ----

KyxHandle AccessSessionProperty(VmCall& call) {
    // Reading and writing share one function: an argument means writing. The value handed back
    // then is the script's own, not one read again from the host.
    if (!call.Has(0)) return GetFmPropertyAsVm(call.session, {0, 0}, call.tag);
    SetFmPropertyFromVm(call.session, {0, 0}, call.tag, call.Argument(0));
    return call.Argument(0);
}

KyxHandle GetErrorCode(VmCall& call) {
    return ErrorResult(call.session);
}
KyxHandle GetErrorMessage(VmCall& call) {
    return call.session.NewString(View(ErrorCodeText(HostError())));
}
KyxHandle GetClientFolder(VmCall& call) {
    // The temporary HeapText lives to the end of the whole expression, so NewString still finds
    // the text there.
    return call.session.NewString(View(HeapText(ConvGetClientDirectory()).get()));
}
KyxHandle GetClientName(VmCall& call) {
    return call.session.NewString(View(HeapText(ConvGetClientName()).get()));
}
KyxHandle AccessScriptName(VmCall& call) {
    // An empty text counts as reading, so the script name can't be blanked this way.
    if (const std::string name = call.TextAt(0); !name.empty()) call.session.scriptName = name;
    return call.session.NewString(call.session.scriptName);
}
KyxHandle AccessKeepActive(VmCall& call) {
    // The present value is its own default: a read writes back what was there.
    call.session.isKeptActive = call.TruthAt(0, call.session.isKeptActive);
    return call.session.NewBoolean(call.session.isKeptActive);
}

// The answer to the notification in progress.
KyxHandle SetReturnValue(VmCall& call) {
    constexpr CodeNameRow names[] = {
        {-10001, "Cancel"}, {-10010, "CancelInsertElement"}, {-10004, "SkipStep"}, {0, nullptr}};
    // Anything but a string is taken as the reply code itself.
    if (call.Has(0) && !call.session.IsString(call.Argument(0))) {
        HostSetReply(call.IntegerAt(0, 0));
    } else {
        uint32_t found = 0;
        const int32_t code = LookupCodeByName(names, call.TextAt(0).c_str(), &found);
        // found tells an unknown name from a code; for an unknown one no reply is set at all,
        // while Cancel sets -10001.
        if (found) HostSetReply(code);
    }
    return call.session.NewNull();
}

KyxHandle GetManager(VmCall& call) {
    return call.session.GetEventManager();
}

template <HostStringList (*names)()>
KyxHandle ListNames(VmCall& call) {
    const OwnedRecord<HostStringList> list(names());
    return MakeVmStringArray(call.session, list.record);
}

KyxHandle GetVersion(VmCall& call) {
    return call.session.NewInteger(0x15000000);
}

constexpr int32_t NoSession = KyxStatus::InternalError;

constexpr MemberRow Members[] = {
    {"errorCode", Native<GetErrorCode, NoSession>},
    {"errorMsg", Native<GetErrorMessage, NoSession>},
    {"clientDir", Native<GetClientFolder, NoSession>},
    {"clientName", Native<GetClientName, NoSession>},
    {"scriptName", Native<AccessScriptName, NoSession>},
    {"keepActive", Native<AccessKeepActive, NoSession>},
    {"returnValue", Native<SetReturnValue, NoSession>},
    {"evtMgr", Native<GetManager, NoSession>},
    {"textItemNameList", Native<ListNames<TextItemNameList>, NoSession>},
    {"notificationNameList", Native<ListNames<NotificationNameList>, NoSession>},
    {"charPropChangeNameList", Native<ListNames<CharPropsFlagNameList>, NoSession>},
    {"fdkVersion", Native<GetVersion, NoSession>},
};

// Sets the last field of each row, the one that make and makeDocByType also set: with no objects
// of FM, its services have no self to ask for.
template <NativeFunction function>
constexpr MethodRow Service(const char16_t* name, int32_t tag = 0) {
    return {name, Native<function, NoSession>, tag, true};
}

using namespace PropertyCode;

// The tag carries what a shared function needs: an object type for GetMenuItem, a chain for
// ForEachInSession.
constexpr MethodRow Methods[] = {
    Service<Alert>(u"alert"),
    Service<PrintText>(u"console"),
    Service<PrintLine>(u"consoleln"),
    Service<PromptInteger>(u"promptInteger"),
    Service<PromptMetric>(u"promptMetric"),
    Service<PromptString>(u"promptString"),
    Service<ChooseFile>(u"chooseFile"),
    Service<ChooseFromList>(u"scrollBox"),
    Service<CallClient>(u"callClient"),
    Service<ExecFCodes>(u"execFCodes"),
    Service<Quit>(u"quit"),
    Service<Sleep>(u"sleep"),
    Service<AddEvent>(u"addEvent"),
    Service<RemoveEvent>(u"removeEvent"),
    Service<MakeMenu>(u"makeMenu", ObjectType::Menu),
    Service<MakeMenuCommand>(u"makeMenuCommand", ObjectType::Command),
    Service<MakeMenuSeparator>(u"makeMenuSep", ObjectType::MenuItemSeparator),
    Service<GetMenuItem>(u"getMenu", ObjectType::Menu),
    Service<GetMenuItem>(u"getMenuCommand", ObjectType::Command),
    Service<GetMenuItem>(u"getMenuSep", ObjectType::MenuItemSeparator),
    Service<ForEachInSession>(u"forEachOpenDoc", Chain(FirstOpenDoc, NextOpenDocInSession)),
    Service<ForEachInSession>(u"forEachOpenBook", Chain(FirstOpenBook, NextOpenBookInSession)),
    Service<ForEachInSession>(u"forEachMenuItem",
                              Chain(FirstMenuItemInSession, NextMenuItemInSession)),
    Service<ForEachInSession>(u"forEachCommand",
                              Chain(FirstCommandInSession, NextCommandInSession)),
    Service<ForEachFile>(u"forEachFileInDir"),
};

}  // namespace

constinit const std::span<const MethodRow> FmMethods = Methods;

// Properties of the session come first.
MemberRow FindFmMember(const std::string& name) {
    bool found = false;
    const int32_t code = PropertyCodeByName(name, found);
    // The property's code travels as the tag to AccessSessionProperty. The name is empty but not
    // null, and null is what FindOwnOrObjectMember, for one, takes as not found.
    return found ? MemberRow{"", Native<AccessSessionProperty, NoSession>, code}
                 : FindMemberRow(Members, name);
}

}  // namespace KyxFm
