#pragma once
// A button that shows an icon: for tool bars and small controls.

#include "controls/buttons/custom_button.h"
#include "controls/layout_icon.h"
#include "layout/build/layout_properties.h"

namespace Velmar {

class CIconButton : public CButton {
public:
    CIconButton(CView& enclosingView, const ViewPlacement& placement, std::unique_ptr<CButtonGraphic> graphic,
                const CStateIcon& icon, const CPointD& iconOffset = {}, uint32_t kind = kPushButton,
                EButtonValue value = kOff);

    void SetIcon(const CStateIcon& icon);
    void SetIconOffset(const CPointD& offset);  // from the middle of the face

    CPointD GetMinimumSize() const override;
    bool ScalesIconsWithFont() const override { return true; }

protected:
    void DrawLabel(const CViewRegion& request, const CRectD& rect) override;
    // That of the button's state. One that is on looks as if the pointer were over it.
    const CPicture& GetPictureOf(const CStateIcon& icon) const;

private:
    CStateIcon m_icon;
    CPointD m_iconOffset;
};

template <>
class CPaneBuilder<CIconButton> : public CPaneBuilder<CButton> {
public:
    explicit CPaneBuilder(const char* className = "CIconButton")
        : CPaneBuilder<CButton>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

template <class Button>
Button& MakeLayoutIconButton(CView& parent, const CLayoutContext& context)
{
    const ViewPlacement placement = GetLayoutPlacement(context, parent);
    auto& button = MakePane<Button>(parent, placement, GetLayoutButtonGraphic(context),
                                    GetLayoutIcon(context, "icon"), GetLayoutPair(context, "icon_offset"),
                                    GetLayoutButtonKind(context), GetLayoutButtonValue(context));
    button.SetOption(kView_NoScaleUIForFont, placement.options & kView_NoScaleUIForFont);
    return button;
}

}  // namespace Velmar
