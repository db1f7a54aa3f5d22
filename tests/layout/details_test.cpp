// A panel that shows what is known of a photograph. All its lines are panes of one class, which find their
// values in the photograph that the panel is built for.

#include "foundation/ident/identifiers.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_generator.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "tests/foundation/text/print_string.h"

#include <gtest/gtest.h>

#include <cmath>
#include <map>

using namespace Velmar;

namespace {

struct Photograph : CLayoutClient {
    // A missing name yields "-" instead of an error; the test relies on this for 'Place'. The text
    // is returned by value, as "-" has no entry that a reference could point to.
    CString GetDetail(const CString& name) const
    {
        const auto found = details.find(name);
        return found == details.end() ? CString("-") : found->second;
    }

    std::map<CString, CString> details;
};

// A label, and behind it the value of that name.
class CDetail : public CPane {
public:
    // The label width is handed in and not measured here, because the layout may have widened it
    // to match a neighbour's longer label.
    CDetail(CView& parent, const ViewPlacement& placement, const CString& label, double labelWidth,
            const CString& value, const CFont& font)
        : CPane(parent, placement)
        , m_label(label)
        , m_labelWidth(labelWidth)
        , m_value(value)
        , m_font(font)
    {
    }

    double GetLabelWidth() const { return m_labelWidth; }
    const CString& GetValue() const { return m_value; }

protected:
    void Draw(const CViewRegion& request) override
    {
        DrawEnclosingBackground(request);
        request.port.SelectPen(CPen(CDrawTools::Get().GetColour(kColour_LabelText), 1, 1));
        // This is a copy of the bounds. Moving its left edge by the label width, say from 0..180
        // to 50..180, shifts the value and leaves the pane as it is.
        CRectD rect = GetBounds();
        DrawTextIn(request.port, rect, m_label);
        rect.left += m_labelWidth;
        DrawTextIn(request.port, rect, m_value);
    }

private:
    void DrawTextIn(CSystemPort& port, const CRectD& rect, const CString& text) const
    {
        port.DrawTextInRect(text, rect, m_font, TextAlign::Left, TextLine::Top, kText_PenColour);
    }

    CString m_label;
    double m_labelWidth;
    CString m_value;
    CFont m_font;
};

}  // namespace

template <>
class Velmar::CPaneBuilder<CDetail> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CDetail")
    {
    }

    // Runs before the pane exists. What it stores as label_width is a proposal: the layout raises
    // it to the widest among the lines, and Build reads the result back. The font must be the one
    // that Build hands to the pane, or the texts won't fit what was measured here.
    void FindDefaultSize(CLayoutContext& context) override
    {
        const CFont font = GetLayoutFont(context.layout, "details_font");
        CContext& port = context.GetMeasuringContext();
        // The text width is rounded up before the gap of 8 is added, so a label of 41.3 gives 42 +
        // 8 = 50 and the cast to an integer below loses nothing.
        const double labelWidth = std::ceil(port.MeasureText(context.GetString("text"), font)) + 8;
        const double lineHeight = std::ceil(port.GetFontMetrics(font).GetLineHeight());
        context.geometry.width = labelWidth + std::ceil(port.MeasureText(GetValue(context), font));
        context.geometry.height = lineHeight;
        context.SetInteger("label_width", static_cast<int32_t>(labelWidth));
        // The panel's body sets vertical = align_fill; this bound keeps the pane at the height of
        // one line all the same.
        context.SetInteger("max_height", static_cast<int32_t>(lineHeight));
        // Goes to the layout's own properties and not to this pane's, so that views further down
        // in the text can compute with it, as 'Test/Gap' does with 2 * details_line. A view ahead
        // of the first CDetail would not find the name yet.
        context.layout.SetInteger("details_line", static_cast<int32_t>(lineHeight));
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CDetail>(parent, GetLayoutPlacement(context, parent), context.GetString("text"),
                                  context.GetInteger("label_width"), GetValue(context),
                                  GetLayoutFont(context.layout, "details_font"));
    }

private:
    // Without a photograph the value is empty and not "-", so the pane can be measured and built
    // with no client as well.
    static CString GetValue(const CLayoutContext& context)
    {
        const auto* photograph = context.GetClient<Photograph>();
        return photograph ? photograph->GetDetail(context.GetString("text")) : CString();
    }
};

// Nothing refers to this object; constructing it before the tests run is what makes the name
// CDetail known to layout texts.
static CPaneBuilder<CDetail> s_detailBuilder;

TEST(Details, StandBehindLabelsOfOneWidth)
{
    constexpr char layout[] = R"(
details_font = kFont_UILargeBold;
CFramePane(margin: 10, spacing: 4, height: 200)
{
    vertical = align_fill;
    CDetail(text: 'Lens', view_id: 'Test/Lens');
    CDetail(text: 'Exposure time', view_id: 'Test/Time');
    CDetail(text: 'Place', view_id: 'Test/Place');
    CPane(view_id: 'Test/Gap', height: 2 * details_line, vertical: align_top);
}
)";
    Photograph photograph;
    photograph.details = {{"Lens", "50 mm"}, {"Exposure time", "1/250 s"}};
    const auto window = CreateWindowFromLayout("CWindow(width: 400, height: 300);");
    // Both calls need the same photograph, since the widths of the values are part of the size.
    const CPointD size = MeasureLayout(layout, *window, &photograph);
    const auto* panel = BuildLayoutIntoView(layout, *window, &photograph);
    ASSERT_TRUE(panel);
    EXPECT_EQ(size, RectSize(panel->GetFrame()));

    const auto find = [&](const char* id) { return panel->FindView<CDetail>(RegisterItemId(id)); };
    const auto* lens = find("Test/Lens");
    const auto* time = find("Test/Time");
    EXPECT_EQ(lens->GetValue(), "50 mm");
    EXPECT_EQ(time->GetValue(), "1/250 s");
    EXPECT_EQ(find("Test/Place")->GetValue(), "-");
    EXPECT_EQ(lens->GetLabelWidth(), time->GetLabelWidth());

    const CFont font = CDrawTools::Get().GetFontByIndex(kFont_UILargeBold - kFont_System);
    const double lineHeight = std::ceil(window->GetFontMetrics(font).GetLineHeight());
    EXPECT_EQ(time->GetLabelWidth(), std::ceil(window->MeasureText("Exposure time", font)) + 8);
    EXPECT_EQ(RectHeight(lens->GetFrame()), lineHeight);  // there is room for more
    EXPECT_EQ(RectHeight(panel->FindViewById(RegisterItemId("Test/Gap"))->GetFrame()), 2 * lineHeight);
}
