#include "corvak/forms/growth.h"

#include <algorithm>
#include <span>
#include <vector>

#include "corvak/forms/form.h"
#include "corvak/forms/panel.h"

namespace corvak {

namespace {

constexpr Axis axes[] = {Across, Down};

int64_t CommonArea(const RECT& a, const RECT& b) {
    const int64_t width = std::min(a.right, b.right) - std::max(a.left, b.left);
    const int64_t height = std::min(a.bottom, b.bottom) - std::max(a.top, b.top);
    return width > 0 && height > 0 ? width * height : 0;
}
int64_t Area(const RECT& area) {
    return CommonArea(area, area);
}
bool Contains(const RECT& outer, const RECT& inner) {
    return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
           outer.bottom >= inner.bottom;
}

// Tries layouts, and compares them with the one in which nothing grows.
class Growth {
  public:
    Growth(EForm& form, bool keepsSize) : form_(form), keepsSize_(keepsSize) {
        Remember(form);
        form.MainPanel()->Find([&](EControl& control) {
            if (!control.Handle()) return false;
            Remember(control);
            control.AllowGrowth(false);
            if (HasPlace(control))
                places_.push_back({&control, dynamic_cast<EPanel*>(&control) != nullptr});
            return false;
        });
    }
    ~Growth() { Restore(); }

    void Choose() {
        Arrange(true);
        const int32_t former[2] = {form_.Along(Across).size.actual, form_.Along(Down).size.actual};
        for (Place& place : places_) place.before = place.now;
        viewBefore_ = view_;
        for (Former& former : former_)
            for (const Axis axis : axes)
                former.place[axis] = former.window->Along(axis).place.actual;
        std::vector<EControl*> growing;
        for (const Place& place : places_)
            if (!place.isPanel && WouldGrow(place)) growing.push_back(place.control);
        if (!growing.empty()) {
            Allow(growing);
            Arrange();  // the last attempt may have failed
        }
        if (keepsSize_) return;
        for (const Axis axis : axes)
            form_.GrownBy(axis) = form_.Along(axis).size.actual - former[axis];
    }

  private:
    struct Place {
        EControl* control;
        bool isPanel;
        RECT before{}, now{};
    };
    struct Former {
        EWindow* window;
        int32_t place[2], size[2];
    };

    // What is hidden may be shown later without another layout, unless the panel around it is
    // hidden, too: that is another page.
    static bool HasPlace(const EControl& control) {
        const EPanel* panel = control.GetPanel();
        return panel && panel->IsShown() && (control.IsVisible() || panel->IsDirect());
    }

    void Remember(EWindow& window) {
        Former former{&window};
        for (const Axis axis : axes) {
            former.place[axis] = window.Along(axis).place.actual;
            former.size[axis] = window.Along(axis).size.actual;
        }
        former_.push_back(former);
    }
    // What has no room for its place stays where it was, so each layout begins with the same
    // places: those that everything had before something grew.
    void Restore() const {
        for (const Former& former : former_)
            for (const Axis axis : axes) {
                former.window->Along(axis).place.actual = former.place[axis];
                former.window->Along(axis).size.actual = former.size[axis];
            }
    }

    // A text on one line needs no others when all of it can be seen.
    bool WouldGrow(const Place& place) const {
        EControl& control = *place.control;
        const int32_t width = control.ContentWidth(), height = control.ContentHeight();
        control.AllowGrowth(true);
        const int32_t newWidth = control.ContentWidth(), newHeight = control.ContentHeight();
        control.AllowGrowth(false);
        const bool isNarrower = newWidth < width && control.Along(Across).size.rule == Rule::None;
        return isNarrower ? !IsWhole(place) : newWidth != width || newHeight != height;
    }
    bool IsWhole(const Place& place) const {
        return Contains(viewBefore_, place.before) &&
               std::ranges::none_of(places_, [&](const Place& other) {
                   return &other != &place && !other.isPanel &&
                          !Contains(other.before, place.before) &&
                          CommonArea(place.before, other.before);
               });
    }

    static void ArrangeAll(EPanel& panel) {
        panel.Arrange();
        for (EControl* child : panel.Children())
            if (auto* inner = dynamic_cast<EPanel*>(child)) ArrangeAll(*inner);
    }
    // What the form is larger by, since something in it has grown, is no room that it always had.
    void Arrange(bool asBefore = false) {
        Restore();
        int32_t inside[2];
        for (const Axis axis : axes) {
            if (!keepsSize_)
                form_.ComputeSize(axis);
            else if (asBefore)
                form_.Along(axis).size.actual -= form_.GrownBy(axis);
            inside[axis] = form_.InsideSize(axis);
            form_.MainPanel()->Along(axis).size.actual = inside[axis];
        }
        ArrangeAll(*form_.MainPanel());
        view_ = {0, 0, std::min(inside[Across], form_.RoomOnScreen(Across)),
                 std::min(inside[Down], form_.RoomOnScreen(Down))};
        for (Place& place : places_) {
            const EControl& control = *place.control;
            const POINT origin = control.GetPanel()->Origin();
            place.now = control.ActualRectangle();
            place.now.bottom = place.now.top + control.CoveredSize(Down);
            OffsetRect(&place.now, origin.x, origin.y);
        }
    }

    // One after the other would take long in a large form.
    void Allow(std::span<EControl* const> growing) {
        for (EControl* control : growing) control->AllowGrowth(true);
        Arrange();
        if (std::ranges::all_of(places_, [&](const Place& place) { return LosesNothing(place); }))
            return;
        for (EControl* control : growing) control->AllowGrowth(false);
        if (growing.size() == 1) return;
        Allow(growing.first(growing.size() / 2));
        Allow(growing.subspan(growing.size() / 2));
    }

    bool LosesNothing(const Place& place) const {
        const EControl& control = *place.control;
        if (place.isPanel) return true;
        const int64_t seen = CommonArea(place.now, view_);
        if (seen < CommonArea(place.before, viewBefore_)) return false;
        // Of a text some lines are enough. But a box shows the middle of its text.
        if (!control.OnlyShows() && Contains(viewBefore_, place.before) && seen < Area(place.now))
            return false;
        if (!control.MayGrow() && !KeepsSize(place)) return false;
        return std::ranges::all_of(places_, [&](const Place& other) {
            return &other == &place || GetsAlong(place, other);
        });
    }
    // In a panel of equal sizes a button would become as high as a text.
    static bool KeepsSize(const Place& place) {
        const auto isFree = [&](Axis axis) {
            const Rule rule = place.control->Along(axis).size.rule;
            return rule == Rule::FromFarEdge || rule == Rule::Percent;
        };
        const auto size = [](const RECT& area) {
            return SIZE{area.right - area.left, area.bottom - area.top};
        };
        const SIZE before = size(place.before), now = size(place.now);
        return (isFree(Across) || now.cx == before.cx) && (isFree(Down) || now.cy == before.cy);
    }
    // Panels and frames go on being around what stands in them. Others cover no more of it, and
    // what grows is free.
    static bool GetsAlong(const Place& place, const Place& other) {
        const bool grows = place.control->MayGrow(), otherGrows = other.control->MayGrow();
        if (!otherGrows && Contains(other.before, place.before))
            return Contains(other.now, place.now);
        if (other.isPanel || (!grows && Contains(place.before, other.before))) return true;
        const int64_t covered = grows || otherGrows ? 0 : CommonArea(place.before, other.before);
        return CommonArea(place.now, other.now) <= covered;
    }

    EForm& form_;
    const bool keepsSize_;
    std::vector<Former> former_;
    std::vector<Place> places_;
    RECT view_{}, viewBefore_{};  // what can be seen of the form's inside
};

}  // namespace

void ChooseGrowth(EForm& form, bool keepsSize) {
    if (form.MainPanel()) Growth(form, keepsSize).Choose();
}

}  // namespace corvak
