// New Menu, New Command and New MenuItemSeparator: items for FrameMaker's menus. A command runs a
// procedure of the script that made it.
#include "base/format.h"
#include "base/status.h"
#include "base/text.h"
#include "engine/client/script_menu_items.h"
#include "host/operations/host_calls.h"
#include "host/symbols/numbers.h"
#include "hostkit/error_word.h"
#include "hostkit/records.h"
#include "statements/new/makers.h"
#include "statements/operation_parameters.h"

namespace {

struct MenuRequest {
    HeapText name;
    HeapText label;
    HeapText shortcut;
    const ZymCommandOption* procedure = nullptr;
    const ZymCommandOption* newVar = nullptr;
    // The menu that gets the item, by its id or by its tag; without one the item stands nowhere.
    bool isPlaced = false;
    HostId menu = 0;
    HeapText menuTag;
};

// The argument is either text, kept as the tag, or an id, kept as the menu. Both fields are filled
// from the same call, and AddToMenu lets the tag win.
int32_t TakeMenu(THRSTR* run, ZymCommandOption& option, MenuRequest& request) {
    option.used = 1;
    uint32_t kind = 0;
    IdValue id{};
    int32_t error = 0;
    request.menuTag.reset(GetArgAsIdOrString(run, &option, &kind, &id, &error));
    request.menu = id.object;
    request.isPlaced = true;
    return error;
}

constexpr OptionRow<MenuRequest> Options[] = {
    {"Name", FillField<GetArgAsString, &MenuRequest::name>},
    {"Label", FillField<GetArgAsString, &MenuRequest::label>},
    {"NewVar", FillTarget<&MenuRequest::newVar>},
    {"AddTo", TakeMenu},
    {"Shortcut", FillField<GetArgAsString, &MenuRequest::shortcut>},
    {"Code", FillTarget<&MenuRequest::procedure>},
    {"EventProc", FillTarget<&MenuRequest::procedure>},
};

bool IsEmpty(const HeapText& text) {
    return !text || !*text;
}

// A tag that no menu, command or separator has; counted through the whole process.
std::string MakeUniqueMenuTag(HostObjectType type) {
    static int32_t menus, commands, separators;
    const bool isMenu = type == ObjectType::Menu;
    const bool isCommand = type == ObjectType::Command;
    const char* kind = isMenu ? "ZYMMENU" : isCommand ? "ZYMMENUCMD" : "ZYMMENUSEP";
    // Each type counts for itself, and the reference makes the loop advance the right counter. The
    // first menu tries ZYMMENU1; if the host already has that tag, ZYMMENU2 is next. Numbers
    // aren't given back, so later calls go on from the last one tried.
    int32_t& number = isMenu ? menus : isCommand ? commands : separators;
    std::string tag;
    do tag = FormatText("%s%d", kind, ++number);
    while (ConvGetNamedObject(0, type, tag.c_str()));
    return tag;
}

// The name must not be null, since a std::string can't be built from a null pointer; both callers
// test for that first. A name that is too long is shortened to the limit, not refused.
std::string TagOf(const HeapText& name, size_t longest) {
    std::string tag = name.get();
    CutText(tag, longest);
    return tag;
}
constexpr size_t LongestMenuTag = 199;
constexpr size_t LongestItemTag = 99;

// The makers answer 0 where there is nothing to make: without a label, or for a command without a
// procedure of the running script.
HostId MakeNothing(THRSTR* run, std::string_view missing) {
    run->Warn(FormatText("Nothing is made without %s", missing));
    return 0;
}

HostId NewMenu(THRSTR* run, const MenuRequest& asked) {
    if (!asked.label) return MakeNothing(run, "Label");
    const std::string tag =
        asked.name ? TagOf(asked.name, LongestMenuTag) : MakeUniqueMenuTag(ObjectType::Menu);
    // The item holds bare pointers into tag and the label, so tag must be a named variable that
    // lives until MakeMenuItem returns.
    NewMenuItem item{
        .type = ObjectType::Menu, .tag = tag.c_str(), .label = asked.label.get(), .maker = run};
    return MakeMenuItem(item);
}

std::string ItemTag(const MenuRequest& asked, HostObjectType type) {
    return IsEmpty(asked.name) ? MakeUniqueMenuTag(type) : TagOf(asked.name, LongestItemTag);
}

HostId NewMenuSeparator(THRSTR* run, const MenuRequest& asked) {
    constexpr HostObjectType type = ObjectType::MenuItemSeparator;
    const std::string tag = ItemTag(asked, type);
    NewMenuItem item{.type = type, .tag = tag.c_str(), .maker = run};
    return MakeMenuItem(item);
}

HostId NewMenuCommand(THRSTR* run, const MenuRequest& asked) {
    if (IsEmpty(asked.label)) return MakeNothing(run, "Label");
    if (!asked.procedure) return MakeNothing(run, "Code");
    const std::string& procedure = asked.procedure->value;
    // The option's text is taken as the procedure's name and looked up in the main script before
    // anything is defined, so no command is made for a name that the script lacks.
    if (!FindScriptProc(run, run->mainScript.Get(), procedure.c_str()))
        return MakeNothing(run, procedure);
    // The temporary tag lives until the end of this full expression, which covers the call. The
    // shortcut may be null here, as nothing above requires one.
    return DefineMenuCommand(*run, ItemTag(asked, ObjectType::Command).c_str(), asked.label.get(),
                             asked.shortcut.get(), procedure.c_str());
}

// Runs after the item has been made. If the menu can't be found, NotMenu is returned, but the item
// stays and is still given to NewVar and the property options.
int32_t AddToMenu(const MenuRequest& asked, HostId item) {
    if (!asked.isPlaced) return 0;
    const HostId menu =
        asked.menuTag ? ConvGetNamedObject(0, ObjectType::Menu, asked.menuTag.get()) : asked.menu;
    return menu ? HostAddToMenu(menu, item) : HostErrors::NotMenu;
}

}  // namespace

int32_t NewMenuObject(THRSTR* run, ZymCommand* command, int32_t type) {
    MenuRequest asked;
    if (int32_t status = FillFromOptions(run, command, Options, asked, command->options.first,
                                         LeaveProperties(run, command, type)))
        return status;

    // When a maker stops for lack of a label or procedure, it only warns and answers 0. The status
    // is then read from the error word, so a value left by an earlier call would turn that warning
    // into a failure.
    HostSetError(0);
    const HostId made = type == ObjectType::Menu      ? NewMenu(run, asked)
                        : type == ObjectType::Command ? NewMenuCommand(run, asked)
                                                      : NewMenuSeparator(run, asked);
    int32_t status = made ? AddToMenu(asked, made) : HostError();
    // Menu items belong to no document, so the home is 0 here and in the property call. The
    // variable is set even when nothing was made.
    if (asked.newVar) KeepFirstFailure(status, SetVarAsId(run, asked.newVar, {0, made}));
    if (made) KeepFirstFailure(status, ApplyPropertyOptions(run, command, 0, made));
    return status;
}
