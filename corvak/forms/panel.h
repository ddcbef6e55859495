// `EPanel`: arranges the controls that stand in it, in a row, in a column or as each one says.
//
// A form has one that fills it, the main panel; others stand in that. All windows are the form
// window's own children, so a panel's place in the form is found through the panels around it.
#pragma once

#include <vector>

#include "corvak/forms/arrangement.h"
#include "corvak/forms/control.h"
#include "corvak/iface/ext_types.h"

namespace corvak {

class EPanel : public EControl {
  public:
    explicit EPanel(int32_t typeId = ExtTypeId::Panel) : EControl(typeId) {}
    ~EPanel() override;

    const Members& GetMembers() const override { return members; }
    const char* ClassName() const override { return "EPanel"; }
    void MarkChildren() override;
    int32_t ContentWidth() const override;
    int32_t ContentHeight() const override;
    const wchar_t* WindowClass() const override { return L"STATIC"; }
    DWORD WindowStyle() const override;
    bool OnlyShows() const override { return true; }
    void ApplyVisible() override;
    void ApplyEnabled() override;
    void LayoutChildren() override;
    void DumpControl(int32_t indent) const override;

    bool IsMainPanel() const { return isMainPanel_; }
    void SetMainPanelOf(EForm& form);
    // Gives the panel the whole of a form's inside.
    void Fit(int32_t width, int32_t height);
    void AddControl(EControl& control);
    void RemoveControl(EControl& control);
    const std::vector<EControl*>& Children() const { return children_; }
    // The one that comes `step` after it; null behind the ends.
    EControl* ChildBeside(const EControl& child, int32_t step) const;

    // The function may run scripts, which may delete controls and add others.
    template <class Function>
    void ForEachChild(Function function) const;
    // The panel itself, and everything in it; panels before what is in them.
    template <class Function>
    void ForEachControl(Function function);
    // The first one that fits: the panel itself, or what is in it. Null without one.
    template <class Condition>
    EControl* Find(Condition condition);
    EControl* FindControlByName(std::string_view name);
    EControl* FindControlByNumber(int32_t number);
    EControl* FindControlByWindow(HWND window);

    POINT Origin() const;  // in the form window
    RECT CreationRectangle(const EControl& child) const;
    // Windows that were made last lie below. Panels have to lie below what is in them.
    void MoveBehindControls();

    static const Members members;

  private:
    template <Axis axis>
    std::string GetAlignment() const;
    template <Axis axis>
    void SetAlignment(const std::string& name);
    std::string GetOrientation() const;
    void SetOrientation(const std::string& name);
    template <int32_t Arrangement::*distance>
    int32_t GetDistance() const {
        return arrangement_.*distance;
    }
    template <int32_t Arrangement::*distance>
    void SetDistance(int32_t value) {
        if (value >= 0) arrangement_.*distance = value;
    }
    void SetAllMargins(int32_t value);
    template <bool Arrangement::*same>
    int32_t GetSame() const {
        return arrangement_.*same;
    }
    template <bool Arrangement::*same>
    void SetSame(bool value) {
        arrangement_.*same = value;
    }
    void SetHasBorder(bool hasBorder);
    std::vector<EControl*> ArrangedChildren() const;
    EControl* FirstChild() const { return children_.empty() ? nullptr : children_.front(); }
    EControl* LastChild() const { return children_.empty() ? nullptr : children_.back(); }
    int32_t FindControl(const std::string& name, Result& result);
    void RecalcLayout(Result& result);

    static const Property properties[];
    static const Method methods[];

    std::vector<EControl*> children_;
    Arrangement arrangement_;
    bool isMainPanel_ = false;
    bool hasBorder_ = false;
};

template <class Function>
void EPanel::ForEachChild(Function function) const {
    const std::vector<ObjectLink<EControl>> children(children_.begin(), children_.end());
    for (const ObjectLink<EControl>& child : children) {
        if (!child || child->GetPanel() != this) continue;
        const ObjectCall call(*child.Get());
        function(*child.Get());
    }
}

template <class Function>
void EPanel::ForEachControl(Function function) {
    function(*this);
    ForEachChild([&](EControl& child) {
        if (auto* panel = dynamic_cast<EPanel*>(&child))
            panel->ForEachControl(function);
        else
            function(child);
    });
}

template <class Condition>
EControl* EPanel::Find(Condition condition) {
    if (condition(*this)) return this;
    for (EControl* child : children_) {
        auto* panel = dynamic_cast<EPanel*>(child);
        if (EControl* found = panel ? panel->Find(condition) : condition(*child) ? child : nullptr)
            return found;
    }
    return nullptr;
}

}  // namespace corvak
