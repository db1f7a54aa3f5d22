/*
 * Shows a slider in a popup window and provides the base of the controls that open it. The owner
 * creates the popup at the first Toggle, keeps it, and gives it the current values before each
 * opening. A report climbs from the slider to the popup and on to the owner, and both store the
 * value and relay it under their own identifier. The slider is made only with the native window,
 * so until then the popup holds the values alone.
 */
#include "controls/slider/slider_popup.h"

#include "controls/text/edit_number.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/message.h"
#include "windows/track/view_tracker.h"

#include <algorithm>

namespace Velmar {

namespace {

// Around the slider: at its ends, behind its thumb, and in front of it.
constexpr double kEnd = 3;
constexpr double kBack = 3;
constexpr double kFront = 6;

// The popup steps it by the arrow keys.
class CSliderInPopup : public CTarvikSlider {
public:
    using CTarvikSlider::CTarvikSlider;
    // Passes over the key handling of the slider, so that the arrows are left to
    // CSliderPopup::HandleKey, which knows the increments.
    bool HandleKey(CKeyboardMessage& message) override { return CPane::HandleKey(message); }
};

}  // namespace

SliderPopupStyle GetLayoutSliderPopupStyle(const CLayoutContext& context)
{
    SliderLook look = GetLayoutSliderLook(context);
    // The style and fill of the layout are for the control itself and are replaced here, while the
    // rest of the look carries over.
    look.style = kSlider_Standard;
    look.fill = {};
    const NumberStyle number = GetLayoutNumberStyle(context);
    return {.look = look,
            .positions = context.GetInteger("slider_positions", SliderPopupStyle().positions),
            .minorIncrement = number.minorIncrement,
            .majorIncrement = number.majorIncrement};
}

// ---- the popup -------------------------------------------------------------------------------------------

CSliderPopup::CSliderPopup(CView& owner, CObjID id, const SliderPopupStyle& style, const SliderValues& values)
    : CPopup(owner, kWin_CanBullseye, id)
    , CSliderControl(values.Clamped())
    , m_owner(owner)
    , m_style(style)
{
}

CPointD CSliderPopup::GetPopupSize()
{
    // A number of positions spans one unit less: 101 positions, a thumb of 10 and the ends of 3
    // make 116. Across, a thickness of 12 makes 21. Zero positions count like one.
    const double along = std::max(m_style.positions - 1, 0) + m_style.look.GetThumbLength() + 2 * kEnd;
    const double across = m_style.look.GetThickness() + kBack + kFront;
    return IsVerticalOrientation(m_style.look.orientation) ? CPointD{across, along} : CPointD{along, across};
}

void CSliderPopup::DidCreateNativeWindow()
{
    CPopup::DidCreateNativeWindow();
    const CRectD& bounds = GetBounds();
    const double thickness = m_style.look.GetThickness();
    const uint32_t orientation = m_style.look.orientation;
    // These two orientations swap the margins. In a popup 21 across, a slider 12 thick starts at 3
    // and leaves 6 beyond it, where the others start at 6 and leave 3.
    const bool isReversed = orientation == kControlOrient_Right || orientation == kControlOrient_Down;
    const double gap = isReversed ? kBack : kFront;
    const CRectD frame =
        IsVerticalOrientation(orientation)
            ? CRectD{bounds.left + gap, bounds.top + kEnd, bounds.left + gap + thickness,
                     bounds.bottom - kEnd}
            : CRectD{bounds.left + kEnd, bounds.top + gap, bounds.right - kEnd, bounds.top + gap + thickness};
    // Made from m_values as they are now, so changes that came before the window existed are not
    // lost.
    m_slider = &MakePane<CSliderInPopup>(*this,
                                         ViewPlacement{.frame = frame,
                                                       .options = kView_Bullseye,
                                                       .binding = kBind_XSizeable | kBind_Top,
                                                       .id = kSliderPopup_Slider},
                                         m_style.look, m_values);
}

void CSliderPopup::SetValues(const SliderValues& values)
{
    m_values = values.Clamped();
    // There is no slider before the native window is created. The stored values are enough until
    // then.
    if (m_slider)
        m_slider->SetValues(m_values);
}

bool CSliderPopup::HandleValueMessage(CValueMessage& message)
{
    const auto* report = dynamic_cast<const CValMsg<CNumber>*>(&message);
    if (!report || message.GetWhat() != kSliderPopup_Slider)
        return CPopup::HandleValueMessage(message);
    // The relayed report bears the identifier of the popup, which the owner compares with
    // m_popupId.
    RelayReport(*report);
    return true;
}

bool CSliderPopup::HandleKey(CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    const bool isArrow = key.IsHorizontalArrow() || key.IsVerticalArrow();
    if (message.GetWhat() != kMessage_KeyDown || !isArrow || !m_slider || !IsVisible() || !IsActive() ||
        !IsEnabled())
        return CPopup::HandleKey(message);
    // The minimum is at the left or at the top.
    const bool isVertical = IsVerticalOrientation(m_style.look.orientation);
    // Right raises the value in either orientation. Down raises a vertical slider and Up a
    // horizontal one, and the remaining arrows lower it.
    const bool isUp = key.virtualKey == VK_RIGHT || key.virtualKey == (isVertical ? VK_DOWN : VK_UP);
    const bool isMajor = message.GetModifiers() & kModifier_Shift;
    const double step = isMajor ? m_style.majorIncrement : m_style.minorIncrement;
    m_slider->StepBy(isUp ? step : -step);
    return true;
}

void CSliderPopup::TrackFinish(CViewTracker& tracker)
{
    // The owner decides whether the end of the drag closes the popup.
    m_owner.TrackFinish(tracker);
}

void CSliderPopup::Draw(const CViewRegion& request)
{
    CPopup::Draw(request);
    request.port.DrawFrameBand(GetBounds(), {1, 1, 1, 1}, CDrawTools::Get().GetBrush(kBrush_GroupFrame),
                               true);
}

// ---- the control that opens it ---------------------------------------------------------------------------

CSliderPopupOwner::CSliderPopupOwner(CView& enclosingView, ViewPlacement placement, CObjID popupId,
                                     const SliderPopupStyle& style, const SliderValues& values)
    : CPane(enclosingView, placement)
    , CSliderControl(values.Clamped())
    , m_popupId(popupId)
    , m_style(style)
{
}

void CSliderPopupOwner::SetValues(const SliderValues& values)
{
    m_values = values.Clamped();
    if (m_popup)
        m_popup->SetValues(m_values);
}

void CSliderPopupOwner::CloseOtherPopups() const
{
    // If the control itself sits in a popup, that one is passed and stays open, and only newer
    // ones close. In an ordinary window the cast gives null.
    CPopup::CloseNewerThan(dynamic_cast<const CPopup*>(GetWindow()));
}

void CSliderPopupOwner::ClosePopup()
{
    // Needs m_popup to exist, which holds from the first opening on.
    CPopup::CloseFrom(*m_popup);
}

void CSliderPopupOwner::Toggle(const CMouseEvent& press, const CPointD& anchor, const CPointD& fractions)
{
    if (IsOpen())
        return ClosePopup();
    // The popup is created once and reused, so its identifier and style are fixed at the first
    // opening, while the values are handed over each time.
    if (!m_popup)
        m_popup = std::make_unique<CSliderPopup>(*this, m_popupId, m_style, m_values);
    m_popup->SetValues(m_values);
    // Popup takes points of the port, not of the view. The press is const, so a copy gets the
    // converted position.
    CMouseEvent event = press;
    event.position = ViewToPortPoint(press.position);
    InvalidateVisible();
    m_popup->Popup(ViewToPortPoint(anchor), fractions.x, fractions.y, event);
}

void CSliderPopupOwner::TrackFinish(CViewTracker& tracker)
{
    // A press held longer than the double-click time counts as one gesture that ends on release,
    // while a short click leaves the popup open. With a limit of 0.5 seconds, letting go after 0.8
    // closes it and after 0.2 does not.
    if (tracker.GetTag() == CPopup::kTrack_Opening &&
        GetTimeSeconds() - tracker.GetStartEvent().time > GetDoubleClickSeconds())
        ClosePopup();
}

bool CSliderPopupOwner::HandleCommand(CCommandMessage& message)
{
    // The sender is compared as well, so the closing of some other popup goes on to the base
    // class.
    if (message.GetWhat() != kMessage_PopupClosed || !m_popup || message.GetSender() != m_popup.get())
        return CPane::HandleCommand(message);
    // The button may look different while open, so it is redrawn now as it was in Toggle.
    InvalidateVisible();
    return true;
}

bool CSliderPopupOwner::HandleValueMessage(CValueMessage& message)
{
    const auto* report = dynamic_cast<const CValMsg<CNumber>*>(&message);
    if (!report || message.GetWhat() != m_popupId)
        return CPane::HandleValueMessage(message);
    // This writes the value straight into m_values and does not go through SetValues, so the popup
    // is not set again in the middle of its own report.
    RelayReport(*report);
    return true;
}

}  // namespace Velmar
