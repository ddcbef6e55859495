#include "corvak/forms/menu.h"

#include <algorithm>

#include "base/format.h"
#include "corvak/forms/form.h"
#include "corvak/forms/form_window.h"

namespace corvak {

// ---- Members ----

static const char* const menuShown[] = {
    "Name",           "Caption",       "Enabled",        "Checked",        "MenuCount", "Parent",
    "FirstChildItem", "LastChildItem", "NextItemInMenu", "PrevItemInMenu", nullptr};

const Property EMenu::properties[] = {
    {"Name", Reads<&EMenu::name_>, Writes<&EMenu::name_>},
    {"Caption", Reads<&EMenu::caption_>, Writes<&EMenu::SetCaption>},
    {"Enabled", Reads<&EMenu::enabled_>, Writes<&EMenu::SetState<&EMenu::enabled_>>},
    {"Checked", Reads<&EMenu::checked_>, Writes<&EMenu::SetState<&EMenu::checked_>>},
    {"MenuCount", Reads<&EMenu::CountChildren>},
    {"AppendTo|AddTo|Parent", Reads<&EMenu::ParentMenu>, Writes<&EMenu::SetParent>},
    {"FirstChildItem", Reads<&EMenu::FirstChild>},
    {"LastChildItem", Reads<&EMenu::LastChild>},
    {"NextItemInMenu", Reads<&EMenu::Sibling<1>>},
    {"PrevItemInMenu", Reads<&EMenu::Sibling<-1>>},
};
const Method EMenu::methods[] = {
    {"Insert", Calls<&EMenu::Insert>, "Before"}, {"Append", Calls<&EMenu::Append>, "To|AppendTo"},
    {"Remove", Calls<&EMenu::Remove>},           {"Find", Calls<&EMenu::FindByName>, "Name"},
    {"PopUp", Calls<&EMenu::Popup>, "Form"},
};
const Members EMenu::members{properties, methods, menuShown};

static const char* const itemShown[] = {"Name",           "Caption", "Enabled",  "Checked",
                                        "Parent",         "OnClick", "Shortcut", "NextItemInMenu",
                                        "PrevItemInMenu", nullptr};

const Property EMenuItem::properties[] = {
    {"Name", Reads<&EMenuItem::name_>, Writes<&EMenuItem::name_>},
    {"Caption", Reads<&EMenuItem::caption_>, Writes<&EMenuItem::SetCaption>},
    {"Enabled", Reads<&EMenuItem::enabled_>, Writes<&EMenuItem::SetState<&EMenuItem::enabled_>>},
    {"Checked", Reads<&EMenuItem::checked_>, Writes<&EMenuItem::SetState<&EMenuItem::checked_>>},
    {"AppendTo|AddTo|Parent", Reads<&EMenuItem::ParentMenu>, Writes<&EMenuItem::SetParent>},
    {"OnClick", Reads<&EMenuItem::onClick_>, Writes<&EMenuItem::onClick_>},
    {"ShortCut", Reads<&EMenuItem::shortcut_>, Writes<&EMenuItem::SetShortcut>},
    {"NextItemInMenu", Reads<&EMenuItem::Sibling<1>>},
    {"PrevItemInMenu", Reads<&EMenuItem::Sibling<-1>>},
};
const Method EMenuItem::methods[] = {
    {"Insert", Calls<&EMenuItem::Insert>, "Before"},
    {"Append", Calls<&EMenuItem::Append>, "To|AppendTo"},
    {"Remove", Calls<&EMenuItem::Remove>},
};
const Members EMenuItem::members{properties, methods, itemShown};

std::string EMenuEntry::Text() const {
    return FormatText("%s{Name=%s}", ExtObject::Text(), name_);
}

int32_t EMenuEntry::Run(std::string_view method, Arguments arguments, Result& result) {
    if (!GetMembers().FindMethod(method)) return 0;
    return ExtObject::Run(method, arguments, result);
}

// ---- The tree ----

EMenuEntry::~EMenuEntry() {
    LeaveParent();
}

EMenu::~EMenu() {
    while (!children_.empty()) {
        EMenuEntry* child = children_.back();
        child->LeaveParent();
        ExtObject::Destroy(child);
    }
}

void EMenuEntry::MarkChildren() {
    for (const ExtObject* object :
         {static_cast<const ExtObject*>(form_.Get()), static_cast<const ExtObject*>(parent_)})
        if (object) MarkHostObject(object->Handle());
}

void EMenuItem::MarkChildren() {
    EMenuEntry::MarkChildren();
    onClick_.MarkData();
}

void EMenu::MarkChildren() {
    EMenuEntry::MarkChildren();
    for (const EMenuEntry* child : children_) MarkHostObject(child->Handle());
}

void EMenuEntry::LeaveParent() {
    if (parent_) std::erase(parent_->children_, this);
    parent_ = nullptr;
    form_ = {};
    menu_ = nullptr;
}

template <int32_t step>
EMenuEntry* EMenuEntry::Sibling() const {
    if (!parent_) return nullptr;
    const std::vector<EMenuEntry*>& siblings = parent_->children_;
    const auto at = std::find(siblings.begin(), siblings.end(), this);
    const size_t place = at - siblings.begin() + step;
    return at != siblings.end() && place < siblings.size() ? siblings[place] : nullptr;
}

// At the end, or before one of the menu's entries. A menu can't be in itself.
int32_t EMenuEntry::MoveTo(EMenu* menu, EMenuEntry* before) {
    for (const EMenu* around = menu; around; around = around->ParentMenu())
        if (around == this) return Status::InvalidParameter;
    if (before == this) return 0;
    LeaveParent();
    std::vector<EMenuEntry*>& entries = menu->children_;
    entries.insert(before ? std::find(entries.begin(), entries.end(), before) : entries.end(),
                   this);
    parent_ = menu;
    return 0;
}

int32_t EMenuEntry::SetParent(const Value& value) {
    auto* menu = value.Object<EMenu>();
    return menu ? MoveTo(menu, nullptr) : Status::InvalidParameter;
}

static int32_t CheckObject(const Value& value) {
    if (!value.Cell()) return Status::MissingRequiredParameter;
    return value.Is(extension::ZymTypeZymObject) ? 0 : Status::InvalidParameter;
}

static void ShowMenuBarAgain(EForm* form) {
    if (form && form->GetWindow()) form->Window()->InstallMenuBar();
}

int32_t EMenuEntry::Insert(Value value, Result& result) {
    if (const int32_t status = CheckObject(value)) return status;
    auto* before = value.Object<EMenuEntry>();
    if (!before || !before->ParentMenu()) return Status::InvalidParameter;
    EForm* former = FindForm();
    if (const int32_t status = MoveTo(before->ParentMenu(), before)) return status;
    ShowMenuBarAgain(former);
    if (FindForm() != former) ShowMenuBarAgain(FindForm());
    return result.Set(0);
}

int32_t EMenuEntry::Append(Value value, Result& result) {
    if (const int32_t status = CheckObject(value)) return status;
    EForm* former = FindForm();
    if (const int32_t status = SetParent(value)) return status;
    ShowMenuBarAgain(former);
    if (FindForm() != former) ShowMenuBarAgain(FindForm());
    return result.Set(0);
}

int32_t EMenuEntry::Remove(Result& result) {
    EForm* former = FindForm();
    LeaveParent();
    ShowMenuBarAgain(former);
    return result.Set(0);
}

EMenuItem* EMenu::Find(const std::function<bool(const EMenuItem&)>& condition) const {
    for (EMenuEntry* child : children_) {
        auto* item = dynamic_cast<EMenuItem*>(child);
        if (item && condition(*item)) return item;
        auto* menu = dynamic_cast<EMenu*>(child);
        if (EMenuItem* found = menu ? menu->Find(condition) : nullptr) return found;
    }
    return nullptr;
}

EMenuItem* EMenu::FindCommand(int32_t command) const {
    return Find(
        [&](const EMenuItem& item) { return item.command_ == command && !item.IsSeparator(); });
}

EMenuItem* EMenu::FindShortcut(
    const std::function<bool(int32_t key, int32_t flags)>& condition) const {
    return Find([&](const EMenuItem& item) { return condition(item.key_, item.flags_); });
}

int32_t EMenu::FindByName(const std::string& name, Result& result) {
    if (name.empty()) return Status::MissingRequiredParameter;
    return result.Set(Find([&](const EMenuItem& item) { return item.Name() == name; }));
}

// ---- Shortcuts ----

static const struct {
    const char* names;
    int32_t flag;
} modifiers[] = {{"ALT", FALT}, {"CTL|CTRL", FCONTROL}, {"SH|SHFT|SHIFT", FSHIFT}};

static const struct {
    const char* names;
    int32_t key;
} keys[] = {
    {"BKSP", VK_BACK},
    {"TAB", VK_TAB},
    {"SPACE", VK_SPACE},
    {"END", VK_END},
    {"HOME", VK_HOME},
    {"LEFT", VK_LEFT},
    {"UP", VK_UP},
    {"RIGHT", VK_RIGHT},
    {"DOWN", VK_DOWN},
    {"INS|INSERT", VK_INSERT},
    {"DEL|DELETE", VK_DELETE},
};

static int32_t KeyNamed(std::string_view name) {
    for (const auto& key : keys)
        if (IsOneOf(key.names, name)) return key.key;
    for (int32_t number = 1; number <= 24; ++number)
        if (name == "F" + std::to_string(number)) return VK_F1 + number - 1;
    return static_cast<unsigned char>(name.front());
}

void EMenuItem::SetShortcut(const std::string& shortcut) {
    shortcut_ = shortcut;
    for (char& letter : shortcut_)
        if (letter >= 'a' && letter <= 'z') letter -= 'a' - 'A';
    key_ = flags_ = 0;
    static constexpr std::string_view separators = " +-_,|";
    const std::string_view text = shortcut_;
    for (size_t at = 0; (at = text.find_first_not_of(separators, at)) != text.npos;) {
        const size_t end = std::min(text.find_first_of(separators, at), text.size());
        const std::string_view part = text.substr(at, end - at);
        const auto* modifier =
            std::find_if(std::begin(modifiers), std::end(modifiers),
                         [&](const auto& row) { return IsOneOf(row.names, part); });
        if (modifier != std::end(modifiers))
            flags_ |= modifier->flag;
        else
            key_ = KeyNamed(part);
        at = end;
    }
    if (key_) flags_ |= FVIRTKEY;
}

bool EMenuItem::FireClick() {
    if (!onClick_.IsSet()) return false;
    NamedVarArray variables;
    if (const EForm* form = GetForm()) variables.Add("EFORMVAR", form);
    variables.Add("EMENUITEMVAR", this);
    return FireEvent(*this, onClick_, variables) == 0;
}

// ---- In the form's window ----

EForm* EMenuEntry::GetForm() const {
    return form_.Get();
}

EForm* EMenuEntry::FindForm() const {
    for (const EMenuEntry* entry = this; entry; entry = entry->ParentMenu())
        if (EForm* form = entry->GetForm()) return form;
    return nullptr;
}

HMENU EMenu::BuildMenu(EForm& form, int32_t firstCommand) {
    return BuildLevel(form, firstCommand);
}

HMENU EMenu::BuildLevel(EForm& form, int32_t& nextCommand) {
    const HMENU menu = TypeId() == ExtTypeId::MenuBar ? CreateMenu() : CreatePopupMenu();
    form_ = &form;
    for (int32_t position = 0; position < CountChildren(); ++position) {
        EMenuEntry& child = *children_[position];
        child.form_ = &form;
        child.menu_ = menu;
        child.position_ = position;
        const std::wstring caption = TextToWide(child.Caption());
        if (auto* subMenu = dynamic_cast<EMenu*>(&child)) {
            AppendMenuW(menu, MF_POPUP | child.StateFlags(),
                        reinterpret_cast<UINT_PTR>(subMenu->BuildLevel(form, nextCommand)),
                        caption.c_str());
        } else if (child.IsSeparator()) {
            AppendMenuW(menu, MF_SEPARATOR, 0, nullptr);
        } else {
            int32_t& command = static_cast<EMenuItem&>(child).command_;
            command = nextCommand++;
            AppendMenuW(menu, MF_STRING | child.StateFlags(), command, caption.c_str());
        }
    }
    return menu;
}

int32_t EMenuEntry::SetCaption(const std::string& caption) {
    if (IsSeparator()) return 0;
    caption_ = caption;
    ShowState();
    return 0;
}

// A menu takes every text but "FALSE" for true; an item wants a number.
template <bool EMenuEntry::*state>
int32_t EMenuEntry::SetState(const Value& value) {
    if (IsSeparator()) return 0;
    bool wanted = false;
    std::string text;
    if (dynamic_cast<EMenu*>(this) && value.Is(extension::ZymTypeString) && !value.Get(text))
        wanted = !IsOneOf("FALSE", text);
    else if (value.Get(wanted))
        return Status::InvalidDataType;
    if (wanted == this->*state) return 0;
    this->*state = wanted;
    ShowState();
    return 0;
}

// Text and marks of an entry that a form shows at the moment.
void EMenuEntry::ShowState() const {
    if (!form_ || !form_->GetWindow() || !IsMenu(menu_)) return;
    std::wstring caption = TextToWide(caption_);
    MENUITEMINFOW info{};
    info.cbSize = sizeof info;
    info.fMask = MIIM_STRING | MIIM_STATE;
    info.fState = (enabled_ ? MFS_ENABLED : MFS_GRAYED) | (checked_ ? MFS_CHECKED : MFS_UNCHECKED);
    info.dwTypeData = caption.data();
    SetMenuItemInfoW(menu_, position_, true, &info);
    DrawMenuBar(form_->GetWindow());
}

int32_t EMenu::Popup(Value value, Result& result) {
    if (const int32_t status = CheckObject(value)) return status;
    auto* form = value.Object<EForm>();
    if (!form) return Status::InvalidParameter;
    if (!form->GetWindow()) return result.Set(0);
    const FormCall call(form);
    return result.Set(form->Window()->ShowPopupMenu(*this));
}

}  // namespace corvak
