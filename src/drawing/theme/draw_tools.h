#pragma once
// The drawing objects of the interface's theme. They are made when first asked for and kept; those that
// depend on the brightness of the host's interface are made anew when it has changed. What the getters answer
// belongs to the service and is good for the current drawing call; keep a copy for longer. Interface thread
// only.
//     port.DrawRect(bounds, &CDrawTools::Get().GetBrush(kBrush_Window));
//
// Every object has a number of its own in the theme, whatever its kind.

#include "drawing/paint/brush.h"
#include "drawing/paint/pen.h"
#include "drawing/text/font.h"
#include "imaging/picture/picture.h"
#include "imaging/picture/state_icon.h"

#include <array>
#include <optional>

namespace Velmar {

enum ThemeColour : int32_t {
    kColour_Panel = 1,  // what views stand on
    kColour_Field = 2,  // previews, zoom panes, size bars
    kColour_Workspace = 3,
    kColour_DarkShadow = 5,
    kColour_Shadow = 6,
    kColour_LightEdge = 7,
    kColour_Highlight = 8,
    kColour_Text = 9,
    kColour_SelectedText = 10,
    kColour_DisabledText = 11,
    kColour_Selection = 12,
    kColour_SoftSelection = 13,
    kColour_FrontTabText = 16,
    kColour_BackTabText = 17,
    kColour_TabLine = 20,
    kColour_TabBar = 21,
    kColour_FrontTab = 22,

    // Push buttons of dialogs
    kColour_PushEdge = 23,
    kColour_PressedPush = 24,
    kColour_DefaultPushEdge = 25,
    kColour_PressedDefaultPush = 26,
    kColour_HoveredPush = 27,
    kColour_FocusedPushEdge = 28,
    kColour_DisabledPushEdge = 29,
    kColour_PressedPushText = 31,

    kColour_LabelText = 30,

    // Check boxes and radio buttons
    kColour_BoxFace = 32,
    kColour_BoxEdge = 33,
    kColour_PressedBoxFace = 34,
    kColour_PressedBoxEdge = 35,
    kColour_DisabledBoxFace = 36,
    kColour_DisabledBoxEdge = 37,
    kColour_CheckedBox = 38,
    kColour_PressedCheckedBox = 39,
    kColour_DisabledCheckedBox = 40,
    kColour_Tick = 41,
    kColour_FocusedBoxEdge = 42,

    // Other buttons, popups, combo boxes and edit fields
    kColour_Face = 43,
    kColour_Edge = 44,
    kColour_PressedFace = 45,
    kColour_PressedEdge = 46,
    kColour_DisabledFace = 47,
    kColour_DisabledEdge = 48,
    kColour_Chevron = 49,
    kColour_FocusedEdge = 50,

    kColour_PressedItem = 51,  // of combo boxes

    kColour_SliderTrack = 52,
    kColour_SliderThumb = 53,
    kColour_HoveredSliderThumb = 54,
    kColour_PressedSliderThumb = 55,
    kColour_SliderThumbEdge = 56,
    kColour_FrameLine = 57,
    kColour_DialEdge = 58,
    kColour_DialFace = 59,
    kColour_AngleDial = 60,
    kColour_ScrollBar = 61,
    kColour_IdleScrollBar = 62,  // without a thumb
    kColour_ScrollBarThumb = 63,
    kColour_ScrollBarArrow = 64,
    kColour_PressedScrollBar = 65,
};

enum ThemeBrush : int32_t {
    kBrush_Black = 68,
    kBrush_White = 69,
    kBrush_InvertCheckered = 71,  // every other pixel
    kBrush_Panel = 72,            // what a view without a background of its own stands on
    kBrush_Field = 73,
    kBrush_Shadow = 77,
    kBrush_LightEdge = 78,  // also selected rows of list boxes
    kBrush_Highlight = 79,
    kBrush_Selection = 83,
    kBrush_Window = 86,
    kBrush_ProgressBar = 87,
    kBrush_Workspace = 88,
    kBrush_GroupFrame = 89,
    kBrush_DimFrame = 90,  // also separators of lists
    kBrush_FrontTab = 91,
    kBrush_TabBar = 92,
    kBrush_EmptyTabBar = 96,
    kBrush_FrontTabText = 97,
    kBrush_BackTabText = 98,
    kBrush_FrameLine = 101,
};

enum ThemePen : int32_t {
    kPen_Black = 109,
    kPen_Text = 114,
};

// In the order of the layouts' font constants, which count from 0.
enum ThemeFont : int32_t {
    kFont_System = 131,
    kFont_Application,
    kFont_UI,  // what controls use unless they are told otherwise
    kFont_UIBold,
    kFont_UIItalic,
    kFont_UIBoldItalic,
    kFont_UILarge = 137,
    kFont_UILargeBold,
    kFont_UILargeItalic,
    kFont_UILargeBoldItalic,
    kFont_UIMedium = 141,
    kFont_UIMediumBold,
    kFont_UIMediumItalic,
    kFont_UIMediumBoldItalic,
    kFont_UISmall = 145,
    kFont_UISmallBold,
    kFont_UISmallItalic,
    kFont_UISmallBoldItalic,
    kFont_UIMicro = 149,
    kFont_UIMicroBold,
    kFont_UIMicroItalic,
    kFont_UIMicroBoldItalic,
};

enum ThemePicture : int32_t {
    kPicture_SliderGrooveLeft = 153,
    kPicture_SliderGrooveHMid,
    kPicture_SliderGrooveRight,
    kPicture_SliderGrooveTop,
    kPicture_SliderGrooveVMid,
    kPicture_SliderGrooveBottom,
    kPicture_Slider2GrooveLeft = 159,
    kPicture_Slider2GrooveHMid,
    kPicture_Slider2GrooveRight,
    kPicture_Slider2GrooveTop,
    kPicture_Slider2GrooveVMid,
    kPicture_Slider2GrooveBottom,
    kPicture_Slider3GrooveLeft = 165,
    kPicture_Slider3GrooveHMid,
    kPicture_Slider3GrooveRight,
    kPicture_Slider3GrooveTop,
    kPicture_Slider3GrooveVMid,
    kPicture_Slider3GrooveBottom,
    kPicture_IconTabFillTop = 171,
    kPicture_IconTabFillTopFront,
    kPicture_IconTabFillBottom,
};

enum ThemeIcon : int32_t {
    kIcon_Plus = 174,
    kIcon_Minus,
    kIcon_ZoomInMtn,
    kIcon_ZoomOutMtn,
    kIcon_QUIBFlyout = 178,
    kIcon_FlyoutX = 179,
    kIcon_UpDnPopupArrows,
    kIcon_FolderClose,
    kIcon_FolderOpen,
    kIcon_DiscloseChevronDown = 183,
    kIcon_DiscloseChevronUp,
    kIcon_DiscloseRight = 185,
    kIcon_DiscloseDown = 187,
    kIcon_Eye,
    kIcon_New,
    kIcon_Trash,
    kIcon_Tb2FrontLeftNoGrip = 193,
    kIcon_Tb2FrontLeftFill,
    kIcon_Tb2FrontCenter,
    kIcon_Tb2FrontCenterFill,
    kIcon_Tb2FrontRight,
    kIcon_Tb2FrontRightFill,
    kIcon_Tb2BackLeft = 199,
    kIcon_Tb2BackLeftFill,
    kIcon_Tb2BackCenter,
    kIcon_Tb2BackCenterFill,
    kIcon_Tb2BackRight,
    kIcon_Tb2BackRightFill,
    kIcon_Tb2Cycle = 205,
    kIcon_Tb2FlyoutShape,
    kIcon_Tb2FlyoutShapeFill,
    kIcon_Tb2OptionFlyout,
    kIcon_PopupDnArrowLg = 209,
    kIcon_PopupDnArrowMd,
    kIcon_PopupDnArrowSm,
    kIcon_PopupLfArrowLg,
    kIcon_PopupLfArrowMd,
    kIcon_PopupLfArrowSm,
    kIcon_PopupRtArrowLg,
    kIcon_PopupRtArrowMd,
    kIcon_PopupRtArrowSm,
    kIcon_PopupUpArrowLg,
    kIcon_PopupUpArrowMd,
    kIcon_PopupUpArrowSm,
    kIcon_SliderDnButtonLg = 221,
    kIcon_SliderDnButtonSm,
    kIcon_SliderLfButtonLg,
    kIcon_SliderLfButtonSm,
    kIcon_SliderRtButtonLg,
    kIcon_SliderRtButtonSm,
    kIcon_SliderUpButtonLg,
    kIcon_SliderUpButtonSm,
    kIcon_Slider2DnButton,
    kIcon_Slider2LfButton,
    kIcon_Slider2RtButton,
    kIcon_Slider2UpButton,
    kIcon_Slider3DnButton,
    kIcon_Slider3LfButton,
    kIcon_Slider3RtButton,
    kIcon_Slider3UpButton,
    kIcon_Dial = 237,
    kIcon_DialHub,
    kIcon_BSB1H_Track = 239,
    kIcon_BSB1H_ThumbLeft,
    kIcon_BSB1H_ThumbMid,
    kIcon_BSB1H_ThumbRight,
    kIcon_BSB1H_Grip,
    kIcon_BSB1H_BtnLeft,
    kIcon_BSB1H_BtnRight,
    kIcon_BSB1V_Track = 246,
    kIcon_BSB1V_ThumbTop,
    kIcon_BSB1V_ThumbMid,
    kIcon_BSB1V_ThumbBottom,
    kIcon_BSB1V_Grip,
    kIcon_BSB1V_BtnUp,
    kIcon_BSB1V_BtnDown,
    kIcon_SBH_Background = 253,
    kIcon_SBH_ThumbLeft,
    kIcon_SBH_ThumbMid,
    kIcon_SBH_ThumbRight,
    kIcon_SBH_BtnLeft,
    kIcon_SBH_BtnRight,
    kIcon_SBV_Background = 259,
    kIcon_SBV_ThumbTop,
    kIcon_SBV_ThumbMid,
    kIcon_SBV_ThumbBottom,
    kIcon_SBV_BtnUp,
    kIcon_SBV_BtnDown,
    kIcon_IconTabBox = 265,
    kIcon_IconTabFlyout,
    kIcon_QuibTabBackCont = 267,
    kIcon_QuibTabBackEdge,
    kIcon_QuibTabFrontCont,
    kIcon_QuibTabFrontEdge,
    kIcon_QuibTabDivider,
    kIcon_QuibTabFlyoutD,
    kIcon_QuibTabFlyoutL,
};

class CDrawTools {
public:
    static CDrawTools& Get();
    // After a change of the system's theme: every object is made anew when it is next asked for.
    static void Rebuild();

    uint32_t GetColour(ThemeColour colour) const;  // 0x00RRGGBB
    const CBrush& GetBrush(ThemeBrush brush);
    const CPen& GetPen(ThemePen pen);
    const CFont& GetFont(ThemeFont font);
    // By the layouts' constant. The system's font when there is none of that number.
    const CFont& GetFontByIndex(int32_t index);
    const CPicture& GetPicture(ThemePicture picture);
    const CStateIcon& GetIcon(ThemeIcon icon);

private:
    // The objects of one kind, each with the brightness that it was made for.
    template <class T, int32_t First, int32_t Last>
    class CShelf {
    public:
        template <class Make>
        const T& Get(int32_t number, int32_t brightness, Make make)
        {
            auto& place = m_places[number - First];
            if (!place.object || place.brightness != brightness) {
                place.object = make();
                place.brightness = brightness;
            }
            return *place.object;
        }

    private:
        struct Place {
            std::optional<T> object;
            int32_t brightness = 0;
        };
        std::array<Place, Last - First + 1> m_places;
    };

    CShelf<CBrush, kBrush_Black, kBrush_FrameLine> m_brushes;
    CShelf<CPen, kPen_Black, kPen_Text> m_pens;
    CShelf<CFont, kFont_System, kFont_UIMicroBoldItalic> m_fonts;
    CShelf<CPicture, kPicture_SliderGrooveLeft, kPicture_IconTabFillBottom> m_pictures;
    CShelf<CStateIcon, kIcon_Plus, kIcon_QuibTabFlyoutL> m_icons;
};

}  // namespace Velmar
