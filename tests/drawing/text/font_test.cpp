#include "drawing/port/memory_port.h"
#include "drawing/text/font.h"

#include <gtest/gtest.h>

namespace Velmar {

namespace {

LOGFONTW Describe(HFONT font)
{
    LOGFONTW description{};
    GetObjectW(font, sizeof description, &description);
    return description;
}

TEST(Font, BecomeWhatItIsMadeOf)
{
    const CFont font("$$$/Test/Face=Tahoma", 11, kFontStyle_Bold | kFontStyle_Underline);
    const LOGFONTW description = Describe(font.GetHandle());
    EXPECT_EQ(description.lfHeight, -11);
    EXPECT_EQ(description.lfWeight, FW_BOLD);
    EXPECT_FALSE(description.lfItalic);
    EXPECT_TRUE(description.lfUnderline);
    EXPECT_EQ(font.GetFaceName(), "Tahoma");
    EXPECT_EQ(font.GetHeight(), 11);
    EXPECT_EQ(font.GetStyle(), kFontStyle_Bold | kFontStyle_Underline);
    EXPECT_EQ(font.GetDescription(), "Tahoma (11, B.U....)");
    EXPECT_EQ(CFont("Tahoma", 9, kFontStyle_Italic | kFontStyle_StrikeOut).GetDescription(),
              "Tahoma (9, .I.K...)");
    // The system keeps 31 characters of a name.
    EXPECT_EQ(CFont("A face with a name of forty characters..", 11, 0).GetFaceName(),
              "A face with a name of forty cha");
}

TEST(Font, KeepCopiesAsTheyWere)
{
    const CFont font("Tahoma", 12, kFontStyle_Plain);
    CFont changed = font;
    changed.SetStyleBits(kFontStyle_Italic);
    changed.SetHeight(20);
    changed.SetFace("$$$/Test/OtherFace=Arial");
    EXPECT_FALSE(Describe(font.GetHandle()).lfItalic);
    EXPECT_EQ(font.GetHeight(), 12);
    EXPECT_EQ(font.GetFaceName(), "Tahoma");
    EXPECT_EQ(changed.GetFaceName(), "Arial");
    EXPECT_EQ(changed.GetStyle(), kFontStyle_Italic);
    EXPECT_EQ(changed.GetHeight(), 20);
    EXPECT_EQ(CFont(changed.GetHandle()).GetHeight(), 20);

    CFont red = font;
    EXPECT_EQ(red, font);
    red.SetTextColor(0xFF0000);
    EXPECT_NE(red, font);
    red.SetTextColor(kColour_Black);
    EXPECT_EQ(red, font);
    EXPECT_NE(CFont("Tahoma", 12, kFontStyle_Plain), font) << "made apart";
}

TEST(Font, ScaleTheSizeThatItWasMadeWith)
{
    CFont font("Tahoma", 11, kFontStyle_Plain);
    const HFONT scaled = font.GetScaledHandle(1.5);
    EXPECT_EQ(Describe(scaled).lfHeight, -16);
    EXPECT_EQ(font.GetScaledHandle(1.5), scaled);
    font.SetHeight(20);
    font.SetStyleBits(kFontStyle_Bold);
    EXPECT_EQ(Describe(font.GetScaledHandle(1.5)).lfHeight, -16);
    EXPECT_EQ(Describe(font.GetScaledHandle(1.5)).lfWeight, FW_BOLD);
}

TEST(Font, CopiesOfTheSystemsFontsScaleFromTheirOwnSize)
{
    const CFont original("Tahoma", 20, kFontStyle_Plain);
    EXPECT_EQ(Describe(CFont(original.GetHandle()).GetScaledHandle(1.5)).lfHeight, -30);
    for (const int stock : {SYSTEM_FONT, DEFAULT_GUI_FONT}) {
        const auto font = static_cast<HFONT>(GetStockObject(stock));
        const LOGFONTW scaled = Describe(CFont(font).GetScaledHandle(2));
        EXPECT_EQ(scaled.lfHeight, 2 * Describe(font).lfHeight) << stock;
        EXPECT_EQ(scaled.lfWidth, 2 * Describe(font).lfWidth) << stock;
        CFont larger(font);
        larger.SetHeight(3 * Abs(Describe(font).lfHeight));
        EXPECT_EQ(Describe(larger.GetHandle()).lfWidth, 3 * Describe(font).lfWidth) << stock;
    }
    EXPECT_EQ(Describe(CFont().GetScaledHandle(2)).lfHeight, 2 * Describe(CFont().GetHandle()).lfHeight);
}

TEST(Font, GoIntoADeviceContextWithItsColours)
{
    const MemoryPort port;
    CFont font("Tahoma", 11, kFontStyle_Plain);
    font.SetTextColor(0x112233);
    EXPECT_EQ(font.ApplyToPort(port, 1), port.GetDC());
    EXPECT_EQ(GetCurrentObject(port.GetDC(), OBJ_FONT), font.GetHandle());
    EXPECT_EQ(GetTextColor(port.GetDC()), 0x02332211u);
    EXPECT_EQ(GetBkMode(port.GetDC()), TRANSPARENT);
    CFont(true).ApplyToPort(port, 1);
    EXPECT_EQ(GetBkMode(port.GetDC()), OPAQUE);
    EXPECT_EQ(GetBkColor(port.GetDC()), 0x02FFFFFFu);
    CFont marked = font;
    marked.SetColors(0x445566, 0x778899);
    marked.SetOpaque(true);
    marked.ApplyToPort(port, 1);
    EXPECT_EQ(GetTextColor(port.GetDC()), 0x02665544u);
    EXPECT_EQ(GetBkColor(port.GetDC()), 0x02998877u);
    EXPECT_EQ(GetBkMode(port.GetDC()), OPAQUE);
    font.ApplyToPort(port, 2);
    EXPECT_EQ(GetCurrentObject(port.GetDC(), OBJ_FONT), font.GetScaledHandle(2));
}

}  // namespace

}  // namespace Velmar
