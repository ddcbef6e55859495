// `EWindow`: what forms, panels and controls have in common.
//
// Every object keeps its settings itself, so scripts may set and read them before a window exists
// and after it is gone. While there is a window, a setting that it shows is passed on to it.
#pragma once

#include "base/windows_api.h"

#include <string>

#include "corvak/forms/extent.h"
#include "corvak/forms/font.h"
#include "corvak/iface/ext_object.h"

namespace corvak {

class EWindow : public ExtObject {
  public:
    using ExtObject::ExtObject;

    virtual const char* ClassName() const = 0;
    virtual HWND GetWindow() const = 0;  // null while it isn't shown
    // The size of the panel or the form around it; of the screen, for a form.
    virtual int32_t AvailableWidth() const = 0;
    virtual int32_t AvailableHeight() const = 0;
    // The size that fits what is in it.
    virtual int32_t ContentWidth() const = 0;
    virtual int32_t ContentHeight() const = 0;
    virtual void ApplyFont() {}
    virtual void ApplyCaption() {}

    const std::string& Name() const { return name_; }
    const std::string& Caption() const { return caption_; }
    const std::string& ToolTipText() const { return toolTipText_; }
    const FontChoice& Font() const { return font_; }

    Extent& Along(Axis axis) { return extents_[axis]; }
    const Extent& Along(Axis axis) const { return extents_[axis]; }
    int32_t Available(Axis axis) const {
        return axis == Across ? AvailableWidth() : AvailableHeight();
    }
    int32_t Content(Axis axis) const { return axis == Across ? ContentWidth() : ContentHeight(); }
    void ComputePlace(Axis axis) { Along(axis).ComputePlace(Available(axis)); }
    virtual void ComputeSize(Axis axis);
    RECT ActualRectangle() const;

    struct Colour {
        int32_t value = 0;
        bool isDefault = true;  // then Windows chooses, and the value is only for scripts
    };
    const Colour& Foreground() const { return foreground_; }
    const Colour& Background() const { return background_; }

    static const Members members;

  protected:
    // The object's line in a dump of its form.
    std::string DescribeLayout(int32_t indent) const;

    std::string name_;
    std::string caption_;
    FontChoice font_;
    Colour background_{0x00D8E9EC};

  private:
    int32_t SetCaption(const std::string& caption);
    template <auto member>
    int32_t SetFont(const std::remove_cvref_t<decltype(FontChoice().*member)>& value) {
        font_.*member = value;
        ApplyFont();
        return 0;
    }
    template <auto member>
    const auto& GetFont() const {
        return font_.*member;
    }
    template <Colour EWindow::*colour>
    int32_t GetColour() const {
        return (this->*colour).value;
    }
    template <Colour EWindow::*colour>
    void SetColour(int32_t value);
    template <Axis axis, int32_t Extent::*limit>
    int32_t GetLimit() const {
        return extents_[axis].*limit;
    }
    template <Axis axis, int32_t Extent::*limit>
    void SetLimit(int32_t value) {
        if (value >= 0) extents_[axis].*limit = value;
    }

    static const Property properties[];

    std::string toolTipText_;
    Colour foreground_;
    Extent extents_[2];
};

// A dump's text goes to the console in pieces, each line and its end apart.
void PrintLine(const std::string& line);

}  // namespace corvak
