#include "engine/client/menus.h"

#include <algorithm>

#include "base/file_path.h"
#include "base/format.h"
#include "base/program_info.h"
#include "base/strings.h"
#include "base/text.h"
#include "engine/state/engine_state.h"
#include "host/symbols/numbers.h"
#include "hostkit/calls.h"

namespace {

constexpr int32_t NoMenu = -2;
constexpr int32_t MenuBar = 1;

constexpr struct {
    int32_t command;
    const char* tag;
    ProductMenuItem ProductMenu::*item;
    const char* shortcut;
} Commands[] = {
    {ProductCommand::Run, "ZYMMRUN", &ProductMenu::run, "\\!ES"},
    {ProductCommand::Install, "ZYMMREG", &ProductMenu::install, "\\!EI"},
    {ProductCommand::Uninstall, "ZYMMDREG", &ProductMenu::uninstall, "\\!EU"},
    {ProductCommand::ScriptWindow, "ZYMMSWIN", &ProductMenu::scriptWindow, "\\!EW"},
    {ProductCommand::Options, "ZYMMOPTS", &ProductMenu::options, "\\!EO"},
    {ProductCommand::Compile, "ZYMMCOMP", &ProductMenu::compile, "\\!EC"},
};

HostId AddCommand(HostId menu, int32_t command, const std::string& tag, const std::string& label,
                  const std::string& shortcut) {
    const HostId id =
        HostDefineCommand(command, tag.c_str(), ToHostCharset(label).c_str(), shortcut.c_str());
    if (id) HostAddToMenu(menu, id);
    return id;
}

HostId AddSubmenu(HostId menu, const std::string& tag, const std::string& label) {
    const HostId id = HostDefineMenu(tag.c_str(), ToHostCharset(label).c_str());
    if (id) HostAddToMenu(menu, id);
    return id;
}

// An item that exists keeps its place and gets the new path.
void ShowRecentScript(EngineState& state, size_t index) {
    ProductMenu& menus = state.menus;
    if (!menus.recentScripts.id) return;
    const std::string& path = state.recentScripts[index];
    if (menus.recentScriptIds.size() <= index) menus.recentScriptIds.resize(index + 1);
    HostId& id = menus.recentScriptIds[index];
    if (id) {
        HostSetString(0, id, PropertyCode::Label, ToHostCharset(path).c_str());
    } else {
        id = AddCommand(menus.recentScripts.id,
                        ProductCommand::FirstRecentScript + static_cast<int32_t>(index),
                        FormatText("ZYMMRU_%d", index + 1), path, FormatText("\\!EA%d", index + 1));
    }
}

// Everything in the product's menu. A second engine in the same host marks its tags.
void FillProductMenu(EngineState& state, const std::string& mark) {
    ProductMenu& menus = state.menus;
    for (const auto& row : Commands) {
        ProductMenuItem& item = menus.*row.item;
        if (item.isShown)
            item.id =
                AddCommand(menus.main.id, row.command, row.tag + mark, item.label, row.shortcut);
    }
    if (menus.scripts.isShown)
        menus.scripts.id = AddSubmenu(menus.main.id, "ZYMMSSMENU" + mark, menus.scripts.label);
    if (!menus.recentScripts.isShown) return;
    const std::string& label = menus.recentScripts.label;
    menus.recentScripts.id =
        AddSubmenu(menus.main.id, "ZYMMRECENT" + mark, label.empty() ? "Recently Used" : label);
    for (size_t i = 0; i < state.recentScripts.size(); ++i) ShowRecentScript(state, i);
}

void AddToMenuBars(HostId menu) {
    HostId item = HostGetId(0, 0, PropertyCode::FirstMenuItemInSession);
    while (item) {
        const bool isBar = HostTypeOf(item) == ObjectType::Menu &&
                           HostGetInt(0, item, PropertyCode::MenuType) == MenuBar;
        if (isBar) HostAddToMenu(item, menu);
        item = HostGetId(0, item, PropertyCode::NextMenuItemInSession);
    }
}

}  // namespace

int32_t BuildProductMenus(EngineState& state) {
    ProductMenu& menus = state.menus;
    // Another engine may have been here before.
    const bool isSecond = HostGetNamedObject(0, ObjectType::Menu, "ZYMMMENU") != 0;
    if (isSecond) {
        menus.main.id = HostGetNamedObject(0, ObjectType::Menu, "ZYMMMENU2");
        if (!menus.main.id) menus.main.id = HostDefineMenu("ZYMMMENU2", "AltDvq");
    } else {
        const std::string& title = menus.main.label;
        menus.main.id = HostDefineMenu(
            "ZYMMMENU", ToHostCharset(title.empty() ? programInfo.productName : title).c_str());
    }
    if (!menus.main.id) return NoMenu;
    FillProductMenu(state, isSecond ? "2" : "");
    AddToMenuBars(menus.main.id);
    return 0;
}

void AddRecentScript(EngineState& state, const std::string& path) {
    std::vector<std::string>& scripts = state.recentScripts;
    const auto isPath = [file = FilePath(path)](const std::string& each) {
        return file.SamePathAs(each);
    };
    if (std::any_of(scripts.begin(), scripts.end(), isPath)) return;
    scripts.insert(scripts.begin(), path);
    scripts.resize(std::min<size_t>(scripts.size(), state.recentScriptCapacity));
    for (size_t i = 0; i < scripts.size(); ++i) ShowRecentScript(state, i);
    programInfo.choicesChanged = true;
}

const std::string* FindRecentScript(const EngineState& state, int32_t command) {
    const size_t index = static_cast<size_t>(command) - ProductCommand::FirstRecentScript;
    return index < state.recentScripts.size() ? &state.recentScripts[index] : nullptr;
}
