// `EMENUBAR`, `EMENU`, `EMENUITEM` and `EMENUSEPARATOR`: the menus of forms.
//
// The objects form trees of their own. A form's window shows one as its menu bar, and others as
// pop-up menus; Windows menus are made from the tree each time. While a tree is shown its objects
// know the form.
#pragma once

#include "base/windows_api.h"

#include <functional>
#include <vector>

#include "corvak/iface/events.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

class EForm;
class EMenu;
class EMenuItem;

inline constexpr int32_t firstMenuBarCommand = 3000;
inline constexpr int32_t firstPopupCommand = 2200;

// What menus, items and separators have in common.
class EMenuEntry : public ExtObject {
  public:
    using ExtObject::ExtObject;
    ~EMenuEntry() override;

    std::string Text() const override;
    void MarkChildren() override;
    int32_t Run(std::string_view method, Arguments arguments, Result& result) override;

    EMenu* ParentMenu() const { return parent_; }
    const std::string& Name() const { return name_; }
    const std::string& Caption() const { return caption_; }
    bool IsEnabled() const { return enabled_; }
    UINT StateFlags() const {
        return (enabled_ ? MF_ENABLED : MF_GRAYED) | (checked_ ? MF_CHECKED : MF_UNCHECKED);
    }
    bool IsSeparator() const { return TypeId() == ExtTypeId::MenuSeparator; }

  protected:
    friend class EMenu;
    void LeaveParent();
    EForm* GetForm() const;
    // The form that shows the entry, or its whole tree.
    EForm* FindForm() const;
    int32_t MoveTo(EMenu* menu, EMenuEntry* before);

    int32_t SetCaption(const std::string& caption);
    template <bool EMenuEntry::*state>
    int32_t SetState(const Value& value);
    int32_t SetParent(const Value& value);
    template <int32_t step>
    EMenuEntry* Sibling() const;
    int32_t Insert(Value before, Result& result);
    int32_t Append(Value to, Result& result);
    int32_t Remove(Result& result);

    std::string name_;
    std::string caption_;
    bool enabled_ = true;
    bool checked_ = false;

  private:
    void ShowState() const;

    EMenu* parent_ = nullptr;  // which tells when it goes
    ObjectLink<EForm> form_;
    HMENU menu_ = nullptr;  // the Windows menu in which the form shows it
    int32_t position_ = -1;
};

class EMenuItem : public EMenuEntry {
  public:
    explicit EMenuItem(int32_t typeId) : EMenuEntry(typeId) {}

    const Members& GetMembers() const override { return members; }
    void MarkChildren() override;

    int32_t Command() const { return command_; }
    bool FireClick();  // true when the routine ran

  private:
    friend class EMenu;
    void SetShortcut(const std::string& shortcut);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    EventHandler onClick_;
    std::string shortcut_;
    int32_t key_ = 0;
    int32_t flags_ = 0;
    int32_t command_ = 0;
};

class EMenu : public EMenuEntry {
  public:
    explicit EMenu(int32_t typeId) : EMenuEntry(typeId) {}
    ~EMenu() override;

    const Members& GetMembers() const override { return members; }
    void MarkChildren() override;

    const std::vector<EMenuEntry*>& Children() const { return children_; }
    // The Windows menu of the whole tree. Commands are numbered from the first one on.
    HMENU BuildMenu(EForm& form, int32_t firstCommand);

    // The first item or separator of the tree that fits.
    EMenuItem* Find(const std::function<bool(const EMenuItem&)>& condition) const;
    EMenuItem* FindCommand(int32_t command) const;
    EMenuItem* FindShortcut(const std::function<bool(int32_t key, int32_t flags)>& condition) const;

  private:
    friend class EMenuEntry;
    HMENU BuildLevel(EForm& form, int32_t& nextCommand);
    int32_t CountChildren() const { return static_cast<int32_t>(children_.size()); }
    EMenuEntry* FirstChild() const { return children_.empty() ? nullptr : children_.front(); }
    EMenuEntry* LastChild() const { return children_.empty() ? nullptr : children_.back(); }
    int32_t FindByName(const std::string& name, Result& result);
    int32_t Popup(Value form, Result& result);

    static const Property properties[];
    static const Method methods[];
    static const Members members;

    std::vector<EMenuEntry*> children_;
};

}  // namespace corvak
