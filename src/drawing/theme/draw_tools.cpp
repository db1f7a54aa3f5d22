/*
 * Supplies the theme's colours, brushes, pens, fonts, pictures and icons by number. Colours are
 * read from tables by the current brightness, with the Windows system colours as the second
 * choice. The other kinds are made on demand by small functions handed to a cache for each kind,
 * keyed by number and brightness, and brushes get their colours through GetColour. A font is made
 * from a stock font or the default face, adjusted by translations, and announced to the process
 * once it is in the cache. Rebuild destroys the one shared instance, and the caches go with it.
 */
#include "drawing/theme/draw_tools.h"

#include "foundation/error/service.h"
#include "foundation/run/process.h"
#include "foundation/text/locale.h"

#include <algorithm>

namespace Velmar {

namespace {

// Index 0 is the lightest interface and 3 the darkest; a row with fewer values would be filled up
// with 0, which is black.
constexpr int32_t kLevelCount = 4;

// For the levels of brightness from the lightest interface to the darkest.
struct ColourRow {
    ThemeColour number;
    uint32_t levels[kLevelCount];
};

// Values are 0xRRGGBB. The rows are searched by number, so their order doesn't matter, but a
// number listed twice would give its first row. The panel at brightness 2 is 0x535353.
constexpr ColourRow kColours[] = {
    {kColour_Panel, {0xF0F0F0, 0xB8B8B8, 0x535353, 0x323232}},
    {kColour_Field, {0xE8E8E8, 0xB0B0B0, 0x4D4D4D, 0x2B2B2B}},
    {kColour_LightEdge, {0xBFBFBF, 0x8F8F8F, 0x333333, 0x474747}},
    {kColour_Text, {0x545454, 0x383838, 0xD6D6D6, 0xADADAD}},
    {kColour_DisabledText, {0xA8A8A8, 0x808080, 0x878787, 0x737373}},
    {kColour_Selection, {0x1E76E3, 0x1473E6, 0x1473E7, 0x0F64D2}},
    {kColour_SoftSelection, {0xB1CCEE, 0xB7D3EA, 0x3A7AB8, 0x2871AF}},
    {kColour_FrontTabText, {0x4B4B4B, 0x424242, 0xF0F0F0, 0xE1E1E1}},
    {kColour_BackTabText, {0x4B4B4B, 0x424242, 0xA0A0A0, 0xE1E1E1}},
    {kColour_TabLine, {0xCCCCCC, 0x949494, 0x383838, 0x212121}},
    {kColour_TabBar, {0xE3E3E3, 0xABABAB, 0x424242, 0x262626}},
    {kColour_FrontTab, {0xF0F0F0, 0xB8B8B8, 0x535353, 0x323232}},
    {kColour_PushEdge, {0xADADAD, 0x878787, 0x7D7D7D, 0x7D7D7D}},
    {kColour_PressedPush, {0xADADAD, 0x878787, 0x7D7D7D, 0x7D7D7D}},
    {kColour_DefaultPushEdge, {0x4B4B4B, 0x4B4B4B, 0xE1E1E1, 0xE1E1E1}},
    {kColour_PressedDefaultPush, {0x4B4B4B, 0x4B4B4B, 0xE1E1E1, 0xE1E1E1}},
    {kColour_HoveredPush, {0xE6E6E6, 0xADADAD, 0x9E9E9E, 0x3D3D3D}},
    {kColour_FocusedPushEdge, {0x1E76E3, 0x1473E6, 0x1473E7, 0x0F64D2}},
    {kColour_DisabledPushEdge, {0xE0E0E0, 0xADADAD, 0x5E5E5E, 0x474747}},
    {kColour_LabelText, {0x292929, 0x0F0F0F, 0xF0F0F0, 0xE1E1E1}},
    {kColour_PressedPushText, {0xFAFAFA, 0xDCDCDC, 0x323232, 0x323232}},
    {kColour_BoxFace, {0xFCFCFC, 0xD1D1D1, 0x454545, 0x323232}},
    {kColour_BoxEdge, {0xB1B1B1, 0x9D9D9D, 0x808080, 0x707070}},
    {kColour_PressedBoxFace, {0x303030, 0x404040, 0x383838, 0x242424}},
    {kColour_PressedBoxEdge, {0x303030, 0x404040, 0x727272, 0x666666}},
    {kColour_DisabledBoxFace, {0xF0F0F0, 0xB8B8B8, 0x4D4D4D, 0x323232}},
    {kColour_DisabledBoxEdge, {0xB5B5B5, 0x858585, 0x6F6F6F, 0x707070}},
    {kColour_CheckedBox, {0x6C6C6C, 0x535353, 0xB3B3B3, 0xCCCCCC}},
    {kColour_PressedCheckedBox, {0x303030, 0x404040, 0x878787, 0x707070}},
    {kColour_DisabledCheckedBox, {0xB5B5B5, 0x858585, 0x707070, 0x707070}},
    {kColour_Tick, {0xFFFFFF, 0xFFFFFF, 0x3F3F3F, 0x323232}},
    {kColour_FocusedBoxEdge, {0x1E76E3, 0x1473E6, 0x1473E7, 0x0F64D2}},
    {kColour_Face, {0xFCFCFC, 0xD1D1D1, 0x454545, 0x292929}},
    {kColour_Edge, {0xCCCCCC, 0x949494, 0x666666, 0x474747}},
    {kColour_PressedFace, {0xBFBFBF, 0x808080, 0x363636, 0x1F1F1F}},
    {kColour_PressedEdge, {0xB3B3B3, 0x7A7A7A, 0x636363, 0x3E3E3E}},
    {kColour_DisabledFace, {0xFAFAFA, 0xBDBDBD, 0x4D4D4D, 0x292929}},
    {kColour_DisabledEdge, {0xE0E0E0, 0x9E9E9E, 0x5E5E5E, 0x474747}},
    {kColour_Chevron, {0x787878, 0x616161, 0xCCCCCC, 0xCCCCCC}},
    {kColour_FocusedEdge, {0x1E76E3, 0x1473E6, 0x1473E7, 0x0F64D2}},
    {kColour_PressedItem, {0xEEEEEE, 0xEEEEEE, 0xEEEEEE, 0xEEEEEE}},
    {kColour_SliderTrack, {0xCCCCCC, 0x8F8F8F, 0x757575, 0x575757}},
    {kColour_SliderThumb, {0xF0F0F0, 0xF0F0F0, 0xF0F0F0, 0xF0F0F0}},
    {kColour_HoveredSliderThumb, {0xF0F0F0, 0xF0F0F0, 0xF0F0F0, 0xF0F0F0}},
    {kColour_PressedSliderThumb, {0xF0F0F0, 0xF0F0F0, 0xF0F0F0, 0xF0F0F0}},
    {kColour_SliderThumbEdge, {0xA4A4A4, 0xA4A4A4, 0x212121, 0x212121}},
    {kColour_FrameLine, {0xD9D9D9, 0x999999, 0x3E3E3E, 0x262626}},
    {kColour_DialEdge, {0xADADAD, 0x808080, 0x7A7A7A, 0x666666}},
    {kColour_DialFace, {0xDEDEDE, 0xADADAD, 0x666666, 0x3E3E3E}},
    {kColour_AngleDial, {0x787878, 0x787878, 0xCCCCCC, 0xADADAD}},
    {kColour_ScrollBar, {0xF2F2F2, 0xBABABA, 0x4A4A4A, 0x262626}},
    {kColour_IdleScrollBar, {0xF2F2F2, 0xBABABA, 0x505050, 0x2C2C2C}},
    {kColour_ScrollBarThumb, {0xCCCCCC, 0x949494, 0x696969, 0x3E3E3E}},
    {kColour_ScrollBarArrow, {0x787878, 0x787878, 0xCCCCCC, 0xA1A1A1}},
    {kColour_PressedScrollBar, {0xBFBFBF, 0xA1A1A1, 0x3B3B3B, 0x1A1A1A}},
};

// The light edge of an interface with bluish highlights.
constexpr ColourRow kBluishLightEdge = {kColour_LightEdge, {0xB3CBE7, 0x8AA3C1, 0x50667C, 0x314960}};

// For what the table above doesn't hold, or not for the brightness that an application may give.
struct SystemColourRow {
    ThemeColour number;
    int index;
};

// Panel, Field, LightEdge, Text, DisabledText and Selection stand in both tables and come from
// here only when the brightness is outside 0 to 3. The other five have no row above, so they
// follow the Windows settings at whatever brightness.
constexpr SystemColourRow kSystemColours[] = {
    {kColour_Panel, COLOR_BTNFACE},
    {kColour_Field, COLOR_WINDOW},
    {kColour_Workspace, COLOR_APPWORKSPACE},
    {kColour_DarkShadow, COLOR_3DDKSHADOW},
    {kColour_Shadow, COLOR_BTNSHADOW},
    {kColour_LightEdge, COLOR_3DLIGHT},
    {kColour_Highlight, COLOR_BTNHIGHLIGHT},
    {kColour_Text, COLOR_BTNTEXT},
    {kColour_SelectedText, COLOR_HIGHLIGHTTEXT},
    {kColour_DisabledText, COLOR_GRAYTEXT},
    {kColour_Selection, COLOR_HIGHLIGHT},
};

// Pure red, for a colour that neither table can give: kColour_Tick at brightness 4, for example,
// is out of range above and has no system row.
constexpr uint32_t kUnknownColour = 0xFF0000;

struct BrushRow {
    ThemeBrush number;
    ThemeColour colour;
};

// kBrush_White and kBrush_InvertCheckered aren't here because MakeBrush handles them itself.
// Several brushes share a colour: the panel and the window both use kColour_Panel.
constexpr BrushRow kBrushes[] = {
    {kBrush_Panel, kColour_Panel},
    {kBrush_Field, kColour_Field},
    {kBrush_Shadow, kColour_Shadow},
    {kBrush_LightEdge, kColour_LightEdge},
    {kBrush_Highlight, kColour_Highlight},
    {kBrush_Selection, kColour_Selection},
    {kBrush_Window, kColour_Panel},
    {kBrush_ProgressBar, kColour_Field},
    {kBrush_Workspace, kColour_Workspace},
    {kBrush_GroupFrame, kColour_FrameLine},
    {kBrush_DimFrame, kColour_Shadow},
    {kBrush_FrontTab, kColour_FrontTab},
    {kBrush_TabBar, kColour_TabBar},
    {kBrush_EmptyTabBar, kColour_TabBar},
    {kBrush_FrontTabText, kColour_FrontTabText},
    {kBrush_BackTabText, kColour_BackTabText},
    {kBrush_FrameLine, kColour_FrameLine},
};

struct FontFamily {
    const char* name;  // in the localisation keys
    double size;       // or larger, where the language needs it
};

// Each has a plain, a bold, an italic and a bold italic font.
constexpr FontFamily kFontFamilies[] = {
    {"UI", 11}, {"UILarge", 12}, {"UIMedium", 11}, {"UISmall", 10}, {"UIMicro", 9},
};

// Of the images that the theme's pictures and icons are made of.
struct ImageRow {
    // A plain integer, as ThemePicture and ThemeIcon numbers share the table. They mustn't
    // overlap, since FindRow stops at the first match.
    int32_t number;
    const char* name;
};

// GetPicture and GetIcon use the row they find without testing for null, so a new picture or icon
// needs its row here before anyone asks for it.
constexpr ImageRow kImages[] = {
    {kPicture_SliderGrooveLeft, "SliderGrooveLeft.png"},
    {kPicture_SliderGrooveHMid, "SliderGrooveHMid.png"},
    {kPicture_SliderGrooveRight, "SliderGrooveRight.png"},
    {kPicture_SliderGrooveTop, "SliderGrooveTop.png"},
    {kPicture_SliderGrooveVMid, "SliderGrooveVMid.png"},
    {kPicture_SliderGrooveBottom, "SliderGrooveBottom.png"},
    {kPicture_Slider2GrooveLeft, "Slider2GrooveLeft.png"},
    {kPicture_Slider2GrooveHMid, "Slider2GrooveHMid.png"},
    {kPicture_Slider2GrooveRight, "Slider2GrooveRight.png"},
    {kPicture_Slider2GrooveTop, "Slider2GrooveTop.png"},
    {kPicture_Slider2GrooveVMid, "Slider2GrooveVMid.png"},
    {kPicture_Slider2GrooveBottom, "Slider2GrooveBottom.png"},
    {kPicture_Slider3GrooveLeft, "Slider3GrooveLeft.png"},
    {kPicture_Slider3GrooveHMid, "Slider3GrooveHMid.png"},
    {kPicture_Slider3GrooveRight, "Slider3GrooveRight.png"},
    {kPicture_Slider3GrooveTop, "Slider3GrooveTop.png"},
    {kPicture_Slider3GrooveVMid, "Slider3GrooveVMid.png"},
    {kPicture_Slider3GrooveBottom, "Slider3GrooveBottom.png"},
    {kPicture_IconTabFillTop, "IconTabFillTop.png"},
    {kPicture_IconTabFillTopFront, "IconTabFillTopFront.png"},
    {kPicture_IconTabFillBottom, "IconTabFillBottom.png"},

    {kIcon_Plus, "Plus.png"},
    {kIcon_Minus, "Minus.png"},
    {kIcon_ZoomInMtn, "ZoomInMtn.png"},
    {kIcon_ZoomOutMtn, "ZoomOutMtn.png"},
    {kIcon_QUIBFlyout, "QUIBFlyout.png"},
    {kIcon_FlyoutX, "FlyoutX.png"},
    {kIcon_UpDnPopupArrows, "UpDnPopupArrows.png"},
    {kIcon_FolderClose, "FolderClose.png"},
    {kIcon_FolderOpen, "FolderOpen.png"},
    {kIcon_DiscloseChevronDown, "DiscloseChevronDown.png"},
    {kIcon_DiscloseChevronUp, "DiscloseChevronUp.png"},
    {kIcon_DiscloseRight, "DiscloseRight.png"},
    {kIcon_DiscloseDown, "DiscloseDown.png"},
    {kIcon_Eye, "Eye.png"},
    {kIcon_New, "New.png"},
    {kIcon_Trash, "Trash.png"},
    {kIcon_Tb2FrontLeftNoGrip, "Tb2FrontLeftNoGrip.png"},
    {kIcon_Tb2FrontLeftFill, "Tb2FrontLeftFill.png"},
    {kIcon_Tb2FrontCenter, "Tb2FrontCenter.png"},
    {kIcon_Tb2FrontCenterFill, "Tb2FrontCenterFill.png"},
    {kIcon_Tb2FrontRight, "Tb2FrontRight.png"},
    {kIcon_Tb2FrontRightFill, "Tb2FrontRightFill.png"},
    {kIcon_Tb2BackLeft, "Tb2BackLeft.png"},
    {kIcon_Tb2BackLeftFill, "Tb2BackLeftFill.png"},
    {kIcon_Tb2BackCenter, "Tb2BackCenter.png"},
    {kIcon_Tb2BackCenterFill, "Tb2BackCenterFill.png"},
    {kIcon_Tb2BackRight, "Tb2BackRight.png"},
    {kIcon_Tb2BackRightFill, "Tb2BackRightFill.png"},
    {kIcon_Tb2Cycle, "Tb2Cycle.png"},
    {kIcon_Tb2FlyoutShape, "Tb2FlyoutShape.png"},
    {kIcon_Tb2FlyoutShapeFill, "Tb2FlyoutShapeFill.png"},
    {kIcon_Tb2OptionFlyout, "Tb2OptionFlyout.png"},
    {kIcon_PopupDnArrowLg, "PopupDnArrowLg.png"},
    {kIcon_PopupDnArrowMd, "PopupDnArrowMd.png"},
    {kIcon_PopupDnArrowSm, "PopupDnArrowSm.png"},
    {kIcon_PopupLfArrowLg, "PopupLfArrowLg.png"},
    {kIcon_PopupLfArrowMd, "PopupLfArrowMd.png"},
    {kIcon_PopupLfArrowSm, "PopupLfArrowSm.png"},
    {kIcon_PopupRtArrowLg, "PopupRtArrowLg.png"},
    {kIcon_PopupRtArrowMd, "PopupRtArrowMd.png"},
    {kIcon_PopupRtArrowSm, "PopupRtArrowSm.png"},
    {kIcon_PopupUpArrowLg, "PopupUpArrowLg.png"},
    {kIcon_PopupUpArrowMd, "PopupUpArrowMd.png"},
    {kIcon_PopupUpArrowSm, "PopupUpArrowSm.png"},
    {kIcon_SliderDnButtonLg, "SliderDnButtonLg.png"},
    {kIcon_SliderDnButtonSm, "SliderDnButtonSm.png"},
    {kIcon_SliderLfButtonLg, "SliderLfButtonLg.png"},
    {kIcon_SliderLfButtonSm, "SliderLfButtonSm.png"},
    {kIcon_SliderRtButtonLg, "SliderRtButtonLg.png"},
    {kIcon_SliderRtButtonSm, "SliderRtButtonSm.png"},
    {kIcon_SliderUpButtonLg, "SliderUpButtonLg.png"},
    {kIcon_SliderUpButtonSm, "SliderUpButtonSm.png"},
    {kIcon_Slider2DnButton, "Slider2DnButton.png"},
    {kIcon_Slider2LfButton, "Slider2LfButton.png"},
    {kIcon_Slider2RtButton, "Slider2RtButton.png"},
    {kIcon_Slider2UpButton, "Slider2UpButton.png"},
    {kIcon_Slider3DnButton, "Slider3DnButton.png"},
    {kIcon_Slider3LfButton, "Slider3LfButton.png"},
    {kIcon_Slider3RtButton, "Slider3RtButton.png"},
    {kIcon_Slider3UpButton, "Slider3UpButton.png"},
    {kIcon_Dial, "Dial.png"},
    {kIcon_DialHub, "DialHub.png"},
    {kIcon_BSB1H_Track, "BSB1H_Track.png"},
    {kIcon_BSB1H_ThumbLeft, "BSB1H_ThumbLeft.png"},
    {kIcon_BSB1H_ThumbMid, "BSB1H_ThumbMid.png"},
    {kIcon_BSB1H_ThumbRight, "BSB1H_ThumbRight.png"},
    {kIcon_BSB1H_Grip, "BSB1H_Grip.png"},
    {kIcon_BSB1H_BtnLeft, "BSB1H_BtnLeft.png"},
    {kIcon_BSB1H_BtnRight, "BSB1H_BtnRight.png"},
    {kIcon_BSB1V_Track, "BSB1V_Track.png"},
    {kIcon_BSB1V_ThumbTop, "BSB1V_ThumbTop.png"},
    {kIcon_BSB1V_ThumbMid, "BSB1V_ThumbMid.png"},
    {kIcon_BSB1V_ThumbBottom, "BSB1V_ThumbBottom.png"},
    {kIcon_BSB1V_Grip, "BSB1V_Grip.png"},
    {kIcon_BSB1V_BtnUp, "BSB1V_BtnUp.png"},
    {kIcon_BSB1V_BtnDown, "BSB1V_BtnDown.png"},
    {kIcon_SBH_Background, "SBH_Background.png"},
    {kIcon_SBH_ThumbLeft, "SBH_ThumbLeft.png"},
    {kIcon_SBH_ThumbMid, "SBH_ThumbMid.png"},
    {kIcon_SBH_ThumbRight, "SBH_ThumbRight.png"},
    {kIcon_SBH_BtnLeft, "SBH_BtnLeft.png"},
    {kIcon_SBH_BtnRight, "SBH_BtnRight.png"},
    {kIcon_SBV_Background, "SBV_Background.png"},
    {kIcon_SBV_ThumbTop, "SBV_ThumbTop.png"},
    {kIcon_SBV_ThumbMid, "SBV_ThumbMid.png"},
    {kIcon_SBV_ThumbBottom, "SBV_ThumbBottom.png"},
    {kIcon_SBV_BtnUp, "SBV_BtnUp.png"},
    {kIcon_SBV_BtnDown, "SBV_BtnDown.png"},
    {kIcon_IconTabBox, "IconTabBox.png"},
    {kIcon_IconTabFlyout, "IconTabFlyout.png"},
    {kIcon_QuibTabBackCont, "QuibTabBackCont.png"},
    {kIcon_QuibTabBackEdge, "QuibTabBackEdge.png"},
    {kIcon_QuibTabFrontCont, "QuibTabFrontCont.png"},
    {kIcon_QuibTabFrontEdge, "QuibTabFrontEdge.png"},
    {kIcon_QuibTabDivider, "QuibTabDivider.png"},
    {kIcon_QuibTabFlyoutD, "QuibTabFlyoutD.png"},
    {kIcon_QuibTabFlyoutL, "QuibTabFlyoutL.png"},
};

// The rows may have any type with a number that converts to int32_t; converting it lets
// enumerators of different types be compared with the argument. Null means that there is no such
// row.
template <class Row, size_t Count>
const Row* FindRow(const Row (&rows)[Count], int32_t number)
{
    const auto row = std::ranges::find(rows, number, [](const Row& row) -> int32_t { return row.number; });
    return row == std::end(rows) ? nullptr : row;
}

int32_t GetBrightness()
{
    const CProcess* process = CProcess::Current();
    // Without a current process index 2 is used, the second darkest level.
    return process ? process->GetUiBrightness() : 2;
}

bool HasBluishHighlights()
{
    const CProcess* process = CProcess::Current();
    return process && process->GetHlcrSetting() == 1;
}

uint32_t GetSystemColour(int index)
{
    // The mask clears the top byte, so that the result has the 0x00RRGGBB form of the tables.
    return ColorRefToArgb(GetSysColor(index)) & 0xFFFFFF;
}

CBrush MakeBrush(const CDrawTools& tools, ThemeBrush number)
{
    // Each byte is the inverse of its neighbour: 0xAA is 10101010 and 0x55 is 01010101, so set and
    // clear bits alternate along a row and from one row to the next.
    constexpr PaintPattern checkered = {0xAA55AA55, 0xAA55AA55};
    switch (number) {
    case kBrush_White:
        return CBrush(kColour_White);
    case kBrush_InvertCheckered:
        return CBrush(checkered, kColour_Black, kColour_White, kTransfer_Invert);
    default:
        const BrushRow* row = FindRow(kBrushes, number);
        return CBrush(row ? tools.GetColour(row->colour) : kColour_Black);
    }
}

CFont CopyStockFont(int index, uint32_t style = kFontStyle_Plain)
{
    // CFont takes a copy, so the change below doesn't reach the stock font that the whole process
    // shares.
    CFont font(static_cast<HFONT>(GetStockObject(index)));
    // SetStyleBits with no bits would force the weight to FW_NORMAL; skipping it keeps the weight
    // and style that Windows gave the stock font.
    if (style != kFontStyle_Plain)
        font.SetStyleBits(style);
    return font;
}

// Translations may choose another face and another size.
CFont TranslateFont(const CFont& font, const char* family, uint32_t style)
{
    // The keys below carry this text after the equals sign, so getting it back means that no
    // translation has set the face or the size.
    const CString unchanged = "<default>";
    const CString key = CString("$$$/private/Velmar/Font/Win/") + family;
    const CString face = (key + "/Name=<default>").Localize();
    // A size of 0 or less is raised to 1 below, as an lfHeight of 0 would let Windows choose a
    // height of its own.
    const CString size = (key + "/Size=<default>").Localize();

    // With nothing translated the font keeps all of its description. The one made below takes over
    // only face, height and style, so its width, character set and quality come from the CFont
    // constructor.
    if (face == unchanged && size == unchanged)
        return font;
    // Made anew rather than changed, as scaled forms keep the size that a font was made with.
    const int32_t height = size == unchanged ? font.GetHeight() : std::max(size.ToInteger(), 1);
    // GetHeight may be negative for a stock font that is measured by whole lines. CFont negates it
    // once more, so -16 becomes an lfHeight of 16 and the measure stays.
    return CFont(face == unchanged ? font.GetFaceName() : face, height, style);
}

CFont MakeFont(ThemeFont number)
{
    // The two single fonts are dealt with first because the arithmetic further down needs numbers
    // from kFont_UI on.
    if (number == kFont_System)
        return TranslateFont(CopyStockFont(SYSTEM_FONT), "System", kFontStyle_Plain);
    if (number == kFont_Application)
        return TranslateFont(CopyStockFont(DEFAULT_GUI_FONT), "Application", kFontStyle_Plain);

    // Each family takes four numbers in a row, in the order of kFontFamilies: kFont_UI + 6 gives 6
    // / 4 = 1, UILarge, and 6 % 4 = 2, italic. A new family has to go into the enumeration and the
    // table at the same place, or later fonts get the wrong name and size.
    const FontFamily& family = kFontFamilies[(number - kFont_UI) / 4];
    const uint32_t style = (number - kFont_UI) % 4;  // bits of FontStyle
    const CProcess* process = CProcess::Current();
    // An application of its own looks like the system, except where its fonts would be too large.
    const bool likeSystem = number < kFont_UIMicro && process && !process->IsHostPlugin();
    // A stock font brings its own size, so UI, UILarge, UIMedium and UISmall are equally large
    // there unless a translation says otherwise. The UIMicro fonts, a plug-in and the lack of a
    // process take the second branch, where the cast cuts off fractions: 11.5 becomes 11.
    const auto font = likeSystem ? CopyStockFont(DEFAULT_GUI_FONT, style)
                                 : CFont(GetDefaultFontFace(),
                                         static_cast<int32_t>(GetMinimumFontSize(family.size)), style);
    return TranslateFont(font, family.name, style);
}

}  // namespace

CDrawTools& CDrawTools::Get()
{
    return *CServiceT<CDrawTools>::Instance();
}

void CDrawTools::Rebuild()
{
    // A brush, pen, font, picture or icon that was returned by reference mustn't be used after
    // this, as it belonged to the instance.
    CServiceT<CDrawTools>::DestroyInstance();
}

uint32_t CDrawTools::GetColour(ThemeColour colour) const
{
    const int32_t brightness = GetBrightness();
    const ColourRow* row = FindRow(kColours, colour);
    // The brightness is checked before it serves as an index, since it comes from the process and
    // may lie outside the table. A light edge at level 1 is 0x8AA3C1 with bluish highlights and
    // 0x8F8F8F without.
    if (row && brightness >= 0 && brightness < kLevelCount) {
        const bool isBluish = colour == kColour_LightEdge && HasBluishHighlights();
        return (isBluish ? kBluishLightEdge : *row).levels[brightness];
    }
    const SystemColourRow* systemRow = FindRow(kSystemColours, colour);
    return systemRow ? GetSystemColour(systemRow->index) : kUnknownColour;
}

const CBrush& CDrawTools::GetBrush(ThemeBrush brush)
{
    // The brightness is part of the key, so a change of it leads to another brush rather than one
    // in the old colours. MakeBrush asks GetColour, which reads the same setting.
    return m_brushes.Get(brush, GetBrightness(), [&] { return MakeBrush(*this, brush); });
}

const CPen& CDrawTools::GetPen(ThemePen pen)
{
    return m_pens.Get(pen, GetBrightness(),
                      [&] { return CPen(pen == kPen_Text ? GetColour(kColour_Text) : kColour_Black, 1, 1); });
}

const CFont& CDrawTools::GetFont(ThemeFont font)
{
    // Fonts don't depend on the brightness. With one fixed key they are made once, and a change of
    // brightness neither makes nor announces them again.
    constexpr int32_t anyBrightness = 0;
    bool isNew = false;
    const CFont& result = m_fonts.Get(font, anyBrightness, [&] {
        isNew = true;
        return MakeFont(font);
    });
    // It is in its place by now: whoever hears of it may ask for it here.
    if (auto* process = isNew ? CProcess::Current() : nullptr)
        process->NoteUiFont(font - kFont_System, result);
    // This reference is still used after NoteUiFont, during which more fonts may be asked for, so
    // the cache has to leave its entries where they are when it grows.
    return result;
}

const CFont& CDrawTools::GetFontByIndex(int32_t index)
{
    // The index counts from kFont_System, as does the one handed to NoteUiFont. The last valid one
    // belongs to kFont_UIMicroBoldItalic; -1 or anything beyond the end gives the system's font.
    const bool exists = index >= 0 && index <= kFont_UIMicroBoldItalic - kFont_System;
    return GetFont(exists ? static_cast<ThemeFont>(kFont_System + index) : kFont_System);
}

const CPicture& CDrawTools::GetPicture(ThemePicture picture)
{
    return m_pictures.Get(picture, GetBrightness(),
                          [=] { return CPicture(FindRow(kImages, picture)->name); });
}

const CStateIcon& CDrawTools::GetIcon(ThemeIcon icon)
{
    // One image name serves an icon in its various states; the caller picks the picture with
    // GetPicture and a state, as CFlyoutGraphic does.
    return m_icons.Get(icon, GetBrightness(), [=] { return CStateIcon(FindRow(kImages, icon)->name); });
}

}  // namespace Velmar
