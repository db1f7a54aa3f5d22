#include "dialogs/common/edit_slider.h"

#include "controls/slider/tarvik_slider.h"
#include "controls/text/edit_number.h"
#include "controls/text/static_text.h"
#include "foundation/ident/identifiers.h"
#include "layout/build/layout_properties.h"

namespace Velmar {

namespace {

const CObjID kEditSlider_Unit = RegisterItemId("velmar/editSlider/text");

CString GetUnit(const CLayoutContext& context)
{
    return context.GetString("label", "$$$/TarvikPlugin/Shared/Percentage=%").Localize();
}

double GetUnitWidth(const CLayoutContext& context)
{
    return context.GetMeasuringContext().MeasureText(GetUnit(context),
                                                     GetLayoutFont(context, "control_font")) +
           2;
}

}  // namespace

PEditSlider::PEditSlider(CView& enclosingView, const CLayoutContext& context)
    : CEditSlider(enclosingView, context)
{
    const double width = GetUnitWidth(context);
    const CRectD& area = GetLayoutRect();
    const CRectD& field = GetField().GetBounds();
    MakePane<CStaticText>(*this,
                          ViewPlacement{.frame = {area.right - width, area.top, area.right,
                                                  area.top + field.bottom - field.top},
                                        .binding = kBind_Top | kBind_Right,
                                        .id = kEditSlider_Unit},
                          GetUnit(context), GetLayoutFont(context, "control_font"),
                          StaticTextStyle{.alignX = TextAlign::Right, .alignY = TextLine::Centre});
    GetField().ChangeFrame({-width, 0, -width, 0});
    if (context.GetInteger("slider_edit_pos") == kPosEdit_Right)
        GetSlider().ChangeFrame({0, 0, -width, 0});
}

template <>
class CPaneBuilder<PEditSlider> : public CPaneBuilder<CEditSlider> {
public:
    CPaneBuilder()
        : CPaneBuilder<CEditSlider>("PEditSlider")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        constexpr int32_t kIndent = 10;
        SetDefaultSize(context, kIndent, GetUnitWidth(context));
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<PEditSlider>(parent, context);
    }
};

static CPaneBuilder<PEditSlider> s_editSliderBuilder;

}  // namespace Velmar
