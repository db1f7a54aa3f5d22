#include "controls/text/static_text.h"

#include "controls/control_window.h"
#include "controls/text/edit_number.h"
#include "drawing/port/memory_port.h"
#include "drawing/theme/draw_tools.h"
#include "standin/host/screens.h"
#include "windows/pane/frame_pane.h"

using namespace Velmar;

namespace {

class Labels : public Controls {
protected:
    CEditNumber& MakeField(CObjID id)
    {
        return MakePane<CEditNumber>(window, At({100, 10, 190, 32}, id), font, EditStyle{}, NumberStyle{}, 5);
    }
};

}  // namespace

TEST_F(Labels, LeadTheKeysToTheirField)
{
    auto& label = MakePane<CStaticText>(window, At({10, 10, 90, 32}, 1), "&Radius", font,
                                        StaticTextStyle{.hotKeyId = 7});
    CEditNumber& next = MakeField(6);
    CEditNumber& field = MakeField(7);
    EXPECT_EQ(label.GetHotKey(), 'R');
    EXPECT_TRUE(label.TakeTarget());
    EXPECT_TRUE(field.IsTarget());

    field.Disable();
    EXPECT_FALSE(label.TakeTarget());

    // A new text with a letter leads to whatever comes after the label.
    label.SetText("&Amount");
    EXPECT_EQ(label.GetHotKey(), 'A');
    EXPECT_TRUE(label.TakeTarget());
    EXPECT_TRUE(next.IsTarget());
    label.SetText("Black && White");
    EXPECT_EQ(label.GetHotKey(), 0u);
}

TEST_F(Labels, FindTheirFieldWhereverItIs)
{
    auto& row = MakePane<CFramePane>(window, At({10, 10, 90, 32}, 2));
    auto& label =
        MakePane<CStaticText>(row, At({0, 0, 80, 22}, {}), "Radius", font, StaticTextStyle{.hotKeyId = 7});
    auto& column = MakePane<CFramePane>(window, At({100, 0, 200, 100}, 3));
    CEditNumber& field =
        MakePane<CEditNumber>(column, At({0, 10, 90, 32}, 7), font, EditStyle{}, NumberStyle{}, 5);
    // A label without an identifier of its own keeps its field when it gets another text.
    label.SetText("&Amount");
    EXPECT_EQ(label.GetHotKey(), 'A');
    EXPECT_EQ(label.GetMinimumSize().x, window.MeasureText("&Amount", font, kText_Mnemonics) + 4);
    EXPECT_TRUE(label.TakeTarget());
    EXPECT_TRUE(field.IsTarget());
}

TEST_F(Labels, NeedTheRoomOfTheirText)
{
    const CString text = "A label with several words";
    auto& line = MakePane<CStaticText>(window, At({10, 10, 90, 32}, 1), text, font);
    auto& lines = MakePane<CStaticText>(window, At({10, 40, 90, 62}, 2), text, font,
                                        StaticTextStyle{.options = kStatic_Wrap});
    const double lineHeight = window.GetFontMetrics(font).GetLineHeight();
    EXPECT_EQ(line.GetMinimumSize(), (CPointD{window.MeasureText(text, font) + 4, lineHeight}));
    EXPECT_LE(lines.GetMinimumSize().x, 80);
    EXPECT_GE(lines.GetMinimumSize().y, 2 * lineHeight);
    line.SetText("Short");
    EXPECT_EQ(line.GetMinimumSize().x, window.MeasureText("Short", font) + 4);

    line.SetText(text);
    line.SetWrap(true);
    EXPECT_EQ(line.GetMinimumSize(), lines.GetMinimumSize());
    const CFont& small = CDrawTools::Get().GetFont(kFont_UI);
    line.SetWrap(false);
    line.SetFont(small);
    EXPECT_EQ(line.GetMinimumSize().x, window.MeasureText(text, small) + 4);
}

TEST_F(Labels, HaveRoomForWholeLettersOnEnlargedScreens)
{
    StandIn::MoveToScreenOfScale(window.GetHWND(), 2);
    for (const ThemeFont size : {kFont_UI, kFont_UISmall, kFont_UIMicro}) {
        const CFont& plain = CDrawTools::Get().GetFont(size);
        const CFont enlarged(plain.GetFaceName(), 2 * plain.GetHeight(), kFontStyle_Plain);
        const auto& label = MakePane<CStaticText>(window, At({10, 10, 90, 32}, 1), "Types", plain);
        EXPECT_GE(2 * label.GetMinimumSize().y, window.GetFontMetrics(enlarged).GetHeight());
    }
    StandIn::SetScreenScale(1);
}

TEST_F(Labels, ShowWholeLettersOnLargerScreensThanTheyWereMadeFor)
{
    class CVisibleText : public CStaticText {
    public:
        using CStaticText::CStaticText;
        using CStaticText::Draw;
    };
    const CFont& small = CDrawTools::Get().GetFont(kFont_UIMicro);
    const double height = window.GetFontMetrics(small).GetLineHeight();
    for (const TextLine alignY : {TextLine::Top, TextLine::Centre, TextLine::Bottom}) {
        auto& label = MakePane<CVisibleText>(window, At({0, 0, 30, height}, 1), "gjpqy", small,
                                             StaticTextStyle{.alignY = alignY});
        MemoryPort port(2);
        label.Draw({port, CBRVRegion(label.GetBounds())});
        EXPECT_LE(port.GetInk().bottom, 2 * height);
    }
}
