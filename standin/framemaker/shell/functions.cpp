/*
 * Runs functions by code and wraps each in a question to the client before it and a note after it.
 * A code first counts as a client's command and is passed to ChooseCommand; otherwise only the
 * quit code has an effect. Hypertext commands go through the same question and note, with their
 * text instead of a code.
 */
#include "standin/framemaker/shell/functions.h"

#include <span>

#include "host/symbols/numbers.h"
#include "standin/framemaker/call_families.h"
#include "standin/framemaker/control.h"
#include "standin/framemaker/notifications.h"
#include "standin/framemaker/objects/object.h"
#include "standin/framemaker/session.h"
#include "standin/framemaker/shell/lifetime.h"

namespace framemaker {

namespace {

bool IsClientCommand(int32_t code) {
    ObjectSpace& objects = SessionObjects();
    Object* command = objects.First(ObjectType::Command);
    while (command && command->Int(PropertyCode::CommandNum) != code)
        command = objects.Next(command->id);
    // Code 0 is refused because the standard menus hold commands whose CommandNum is 0.
    return command && code;
}

int32_t ExecuteFunctionCodes(const HostIntList& codes) {
    for (int32_t code : std::span(codes.items, codes.count)) {
        // Read before the function runs, which may change the active document, so that both
        // notifications name the same one.
        HostId document = SessionObject().Id(PropertyCode::ActiveDoc);
        Verdict verdict = AskClient(Notification::NotePreFunction, document, {}, code);
        // A cancel also drops the codes that remain, while a skip passes over this one alone.
        if (verdict == Verdict::Cancelled) return HostErrors::CanceledByClient;
        if (verdict == Verdict::Skip) continue;
        RunFunction(code);
        TellClient(Notification::NotePostFunction, document, {}, code);
    }
    return 0;
}

int32_t RunHypertextCommand(HostId document, const char* command) {
    if (!FindObject(document, document)) return TheSession().error;
    std::string text = command ? command : "";
    switch (AskClient(Notification::NotePreHypertext, document, text)) {
        case Verdict::Cancelled:
            return HostErrors::CanceledByClient;
        case Verdict::Skip:
            return 0;
        case Verdict::GoOn:
            TellClient(Notification::NotePostHypertext, document, text);
    }
    return 0;
}

}  // namespace

bool HasFunction(int32_t code) {
    return IsClientCommand(code) || code == CommandCode::KBDQUITALL;
}

void RunFunction(int32_t code) {
    if (IsClientCommand(code))
        ChooseCommand(code);
    else if (code == CommandCode::KBDQUITALL)
        QuitSession(false);
}

void ServeFunctions(HostCallTable& calls) {
    calls.ExecuteFunctionCodes = ExecuteFunctionCodes;
    calls.RunHypertextCommand = RunHypertextCommand;
}

}  // namespace framemaker
