#include "drawing/theme/draw_tools.h"
#include "foundation/error/service.h"
#include "foundation/run/process.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

class Host : public CProcess {
public:
    int32_t GetUiBrightness() const override { return brightness; }
    int32_t GetHlcrSetting() const override { return bluish; }
    bool IsHostPlugin() const override { return true; }
    CString GetUiLanguage() const override { return language; }
    bool LocalizeString(CString& text) override
    {
        for (const auto& [key, translation] : translations) {
            if (text.ContainsCString(key)) {
                text = translation;
                return true;
            }
        }
        return false;
    }

    void NoteUiFont(int32_t number, const CFont&) override
    {
        fonts.emplace_back(number, CDrawTools::Get().GetFontByIndex(number));
    }

    std::vector<std::pair<int32_t, CFont>> fonts;
    int32_t brightness = 2;
    int32_t bluish = 0;
    CString language = "en_US";
    std::vector<std::pair<const char*, const char*>> translations;
};

class Theme : public testing::Test {
protected:
    // Fonts and translations are kept for as long as a run lasts.
    Theme() { CService::DestroyAll(); }
    ~Theme() override { CService::DestroyAll(); }

    CDrawTools& Tools() { return CDrawTools::Get(); }

    Host host;
};

}  // namespace

TEST_F(Theme, TakesColoursOfTheBrightness)
{
    struct {
        int32_t brightness;
        int32_t bluish;
        ThemeColour colour;
        uint32_t expected;
    } cases[] = {
        {0, 0, kColour_Panel, 0xF0F0F0},
        {1, 0, kColour_Panel, 0xB8B8B8},
        {2, 0, kColour_Panel, 0x535353},
        {3, 0, kColour_Panel, 0x323232},
        {2, 0, kColour_LightEdge, 0x333333},
        {2, 1, kColour_LightEdge, 0x50667C},
        {3, 0, kColour_ScrollBarArrow, 0xA1A1A1},
        {7, 0, kColour_Chevron, 0xFF0000},
        {1, 0, kColour_SoftSelection, 0xB7D3EA},
        {2, 0, kColour_HoveredPush, 0x9E9E9E},
        {3, 0, kColour_PressedItem, 0xEEEEEE},
        {3, 0, kColour_HoveredSliderThumb, 0xF0F0F0},
        {0, 0, kColour_PressedSliderThumb, 0xF0F0F0},
        {2, 0, kColour_DialEdge, 0x7A7A7A},
        {0, 0, kColour_DialFace, 0xDEDEDE},
        {3, 0, kColour_PressedScrollBar, 0x1A1A1A},
    };
    for (const auto& c : cases) {
        host.brightness = c.brightness;
        host.bluish = c.bluish;
        EXPECT_EQ(Tools().GetColour(c.colour), c.expected) << c.colour << " at " << c.brightness;
    }
    const COLORREF shadow = GetSysColor(COLOR_3DDKSHADOW);
    EXPECT_EQ(Tools().GetColour(kColour_DarkShadow), ColorRefToArgb(shadow) & 0xFFFFFF);
}

TEST_F(Theme, MakesBrushesAnewForAnotherBrightness)
{
    const CBrush* panel = &Tools().GetBrush(kBrush_Panel);
    const CBrush copy = *panel;
    EXPECT_EQ(&Tools().GetBrush(kBrush_Panel), panel);
    host.brightness = 0;
    EXPECT_EQ(Tools().GetBrush(kBrush_Panel).GetColour(), 0xF0F0F0);
    EXPECT_EQ(Tools().GetPen(kPen_Text).GetColour(), 0x545454);
    EXPECT_EQ(copy.GetColour(), 0x535353);
}

TEST_F(Theme, HasFontsForTheLanguage)
{
    struct {
        const char* language;
        ThemeFont font;
        const char* description;
    } cases[] = {
        {"en_US", kFont_UI, "Tahoma (11, .......)"},
        {"en_US", kFont_UILargeBold, "Tahoma (12, B......)"},
        {"en_US", kFont_UIMediumItalic, "Tahoma (11, .I.....)"},
        {"en_US", kFont_UISmall, "Tahoma (10, .......)"},
        {"en_US", kFont_UIMicroBoldItalic, "Tahoma (9, BI.....)"},
        {"ja_JP", kFont_UIMicro, "Tahoma (11, .......)"},
        {"zh_CN", kFont_UI, "NSimSun-18030 (12, .......)"},
    };
    for (const auto& c : cases) {
        host.language = c.language;
        CDrawTools::Rebuild();
        EXPECT_EQ(Tools().GetFont(c.font).GetDescription(), c.description) << c.language << c.font;
    }
    host.fonts.clear();
    EXPECT_EQ(&Tools().GetFontByIndex(6), &Tools().GetFont(kFont_UILarge));
    EXPECT_EQ(host.fonts, (std::vector{std::pair{6, Tools().GetFont(kFont_UILarge)}})) << "heard of once";
    EXPECT_EQ(&Tools().GetFontByIndex(22), &Tools().GetFont(kFont_System));
    EXPECT_EQ(&Tools().GetFontByIndex(-1), &Tools().GetFont(kFont_System));
}

TEST_F(Theme, LetsTranslatorsChooseFonts)
{
    host.translations = {{"/UI/Size", "14"}, {"/UILarge/Name", "Arial"}, {"/UISmall/Size", "0"}};
    EXPECT_EQ(Tools().GetFont(kFont_UIBold).GetHeight(), 14);
    EXPECT_EQ(CFont(Tools().GetFont(kFont_UIBold).GetScaledHandle(2)).GetHeight(), 28);
    EXPECT_EQ(Tools().GetFont(kFont_UIBold).GetFaceName(), "Tahoma");
    EXPECT_EQ(Tools().GetFont(kFont_UILarge).GetHeight(), 12);
    EXPECT_EQ(Tools().GetFont(kFont_UILarge).GetFaceName(), "Arial");
    EXPECT_EQ(Tools().GetFont(kFont_UISmall).GetHeight(), 1);
}

TEST_F(Theme, HasAPictureForEveryIcon)
{
    constexpr ThemeIcon runs[][2] = {{kIcon_Plus, kIcon_DiscloseRight},
                                     {kIcon_DiscloseDown, kIcon_Trash},
                                     {kIcon_Tb2FrontLeftNoGrip, kIcon_QuibTabFlyoutL}};
    for (const auto& [first, last] : runs) {
        for (int32_t icon = first; icon <= last; ++icon)
            EXPECT_GT(Tools().GetIcon(static_cast<ThemeIcon>(icon)).GetWidth(), 0) << icon;
    }
}
