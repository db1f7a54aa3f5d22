/*
 * Draws buttons and follows the mouse and the keyboard without a system control. A mouse press
 * starts a tracker, which calls TrackBegin, TrackStep and TrackEnd; the space bar and the hot key
 * go through Press instead, and both ways end in Clicked. m_isPressed is shared between them: it
 * gives the pressed look, and at the end of a track it decides whether there was a click. CButton
 * keeps this behaviour and hands the drawing of its face to a graphic. The builders at the end
 * make both kinds from layout texts.
 */
#include "controls/buttons/custom_button.h"

#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "windows/track/view_tracker.h"
#include "windows/window/window.h"

namespace Velmar {

static constexpr double kDefaultSize = 18;
static constexpr double kLabelInset = 2;
static constexpr DWORD kPressTime = 200;  // in milliseconds, for a press without the mouse

CCustomButton::CCustomButton(CView& enclosingView, const ViewPlacement& placement, uint32_t kind,
                             EButtonValue value, const CString& label)
    : CPane(enclosingView, placement)
    , CButtonControl(kind)
    , m_value(value)
    , m_label(label)
{
    // Localised first, because the hot key is the underlined letter of the translated label.
    m_label.Localize();
    SetHotKey(m_label.GetMnemonic());
}

void CCustomButton::SetValue(EButtonValue value)
{
    Change(m_value, value);
}

// ---- clicks ----------------------------------------------------------------------------------------------

void CCustomButton::Clicked(uint32_t modifiers, double time)
{
    // A radio button sends its command but doesn't change its own value here. A kCTAGroupButton
    // does neither.
    if (GetKind() == kCheckButton) {
        ToggleAndReport(*this, modifiers, time);
    } else if (GetKind() == kPushButton || GetKind() == kRadioButton) {
        CCommandMessage message(this, modifiers, time, GetId());
        PassCommandUp(message);
    }
}

bool CCustomButton::Press()
{
    if (!IsVisible() || !IsActive() || !IsEnabled())
        return false;
    // Set directly and redrawn at once: Sleep blocks the thread, so a mere invalidation wouldn't
    // be painted before the button is up again. It is released before Clicked, so that whoever
    // handles the command finds it up.
    m_isPressed = true;
    RedrawVisible(true);
    Sleep(kPressTime);
    SetPressed(false);
    Clicked(GetModifierState(true), CProcess::Current()->GetLastMessageTime());
    return true;
}

// The key that the user pressed to come back to the window isn't for the button.
bool CCustomButton::HandleKey(CKeyboardMessage& message)
{
    if (IsTarget() && message.GetWhat() == kMessage_KeyDown &&
        message.GetKeyStroke().virtualKey == VK_SPACE) {
        // The exchange clears the flag as it reads it, so just one space is dropped. That one, and
        // a space that Press refuses, go on to the base class.
        if (!std::exchange(m_ignoresNextSpace, false) && Press())
            return true;
    }
    return CPane::HandleKey(message);
}

void CCustomButton::Deactivated()
{
    CPane::Deactivated();
    // Only the button that has the target would receive the returning key. The |= keeps a flag
    // that is still waiting from an earlier time.
    m_ignoresNextSpace |= IsTarget();
}

void CCustomButton::PrimaryMouseDown(const CMouseEvent& event)
{
    if (IsActive() && IsEnabled())
        CViewTracker::Start(*this, event);
}

bool CCustomButton::TrackBegin(CViewTracker&)
{
    SetPressed(true);
    return true;
}

bool CCustomButton::TrackStep(CViewTracker& tracker, bool, bool)
{
    const CPointD& point = tracker.GetCurrentEvent().position;
    // Leaving the shape lifts the button and coming back presses it again, while the track goes
    // on. Rounding down matters left of and above zero: -0.5 becomes -1, whereas cutting off the
    // fraction would give 0.
    SetPressed(GetShapeRegion().ContainsPoint({Floor(point.x), Floor(point.y)}));
    return true;
}

void CCustomButton::TrackEnd(CViewTracker& tracker, bool cancelled)
{
    // Read before SetPressed clears it. Letting go outside the shape, or a cancelled track, is no
    // click.
    const bool isClick = m_isPressed && !cancelled;
    SetPressed(false);
    if (isClick)
        Clicked(tracker.GetCurrentEvent().modifiers, tracker.GetCurrentEvent().time);
}

void CCustomButton::TargetFocused()
{
    CPane::TargetFocused();
    // Draw shows the focus from IsTarget, so the button has to be painted again when that changes.
    InvalidateVisible();
}

void CCustomButton::TargetUnfocused()
{
    CPane::TargetUnfocused();
    InvalidateVisible();
}

// ---- look ------------------------------------------------------------------------------------------------

void CCustomButton::Draw(const CViewRegion& request)
{
    DrawEnclosingBackground(request);
    // A button that is on looks pressed, and one under the pointer looks focused.
    CWidgetSkin(request.port, GetBackgroundBrush().GetColour())
        .DrawButtonFace(GetBounds(), {.enabled = IsEnabled() && IsActive(),
                                      .pressed = m_isPressed || IsOn(),
                                      .focused = IsTarget() || m_isRollover});
    DrawLabel(request, GrowRect(GetBounds(), -kLabelInset));
}

void CCustomButton::DrawLabel(const CViewRegion& request, const CRectD& rect)
{
    const auto* window = GetWindow();
    uint32_t flags = kText_Mnemonics;
    // Without a window, or while it hides its accelerator cues, the letter isn't underlined.
    if (!window || !window->AreAcceleratorCuesShown())
        flags |= kText_HideMnemonics;
    const bool isUsable = IsEnabled() && IsActive();
    request.port.SelectPen(CPen(CDrawTools::Get().GetColour(kColour_Text), 1, 1));
    request.port.DrawTextInRect(m_label, rect, GetFont(), TextAlign::Centre, TextLine::Centre,
                                flags | (isUsable ? kText_PenColour : kText_ThemeColour));
}

// ---- buttons with a face ---------------------------------------------------------------------------------

CButton::CButton(CView& enclosingView, const ViewPlacement& placement,
                 std::unique_ptr<CButtonGraphic> graphic, uint32_t kind, EButtonValue value)
    : CCustomButton(enclosingView, placement, kind, value)
    , m_graphic(std::move(graphic))
{
}

CPointD CButton::GetFaceRoom() const
{
    // The graphic is used without a test here and in Draw, so a CButton must not be built with a
    // null one. Insets of 3 and 4 at the sides and 2 above and below give {7, 4}.
    const CRectD insets = m_graphic->GetContentInsets();
    return {insets.left + insets.right, insets.top + insets.bottom};
}

CPointD CButton::GetMinimumSize() const
{
    return m_graphic->GetMinimumContentSize() + GetFaceRoom();
}

void CButton::Draw(const CViewRegion& request)
{
    // The graphic knows nothing of the button, so place, state, value and background are handed
    // over on each draw, before it is asked whether it needs a background and where its content
    // goes.
    m_graphic->SetRect(GetBounds());
    m_graphic->SetState(IsEnabled(), IsActive(), IsPressed(), IsRollover(), IsTarget());
    m_graphic->SetValue(static_cast<int32_t>(GetValue()));
    m_graphic->SetBackground(GetBackgroundBrush());
    if (m_graphic->NeedsBackground())
        DrawEnclosingBackground(request);
    request.port.DrawGraphic(*m_graphic);
    DrawLabel(request, m_graphic->GetContentRect());
}

// ---- in layout texts -------------------------------------------------------------------------------------

std::unique_ptr<CButtonGraphic> GetLayoutButtonGraphic(const CLayoutContext& context)
{
    // A class name wins over the style number, which is read only when there is no name.
    const CString className = context.GetString("button_style_class");
    auto graphic = className.IsEmpty()
                       ? std::make_unique<CButtonGraphic>(GetButtonStyle(context.GetInteger("button_style")))
                       : CButtonGraphic::CreateByName(className);
    graphic->SetShiftOnClick(context.GetFlag("shift_on_click", true));
    return graphic;
}

uint32_t GetLayoutButtonKind(const CLayoutContext& context)
{
    return static_cast<uint32_t>(context.GetInteger("button_kind"));
}

EButtonValue GetLayoutButtonValue(const CLayoutContext& context)
{
    return static_cast<EButtonValue>(context.GetInteger("button_value"));
}

template <>
class CPaneBuilder<CCustomButton> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CCustomButton")
    {
    }
    void FindDefaultSize(CLayoutContext& context) override
    {
        // A size given in the text stays; a missing one becomes 18. Both are filled in before the
        // base class works with them.
        context.geometry.width = context.geometry.width.value_or(kDefaultSize);
        context.geometry.height = context.geometry.height.value_or(kDefaultSize);
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CCustomButton>(parent, GetLayoutPlacement(context, parent),
                                        GetLayoutButtonKind(context), GetLayoutButtonValue(context),
                                        context.GetString("button_label"));
    }
};

void CPaneBuilder<CButton>::FindDefaultSize(CLayoutContext& context)
{
    // This graphic is made only to be measured and is gone after the line; Build makes its own.
    // The text's width comes first, then its interior_width, then the graphic's minimum without
    // the fraction, so 20.7 gives 20. The height goes the same way.
    const CPointD content = GetLayoutButtonGraphic(context)->GetMinimumContentSize();
    auto& geometry = context.geometry;
    geometry.width =
        geometry.width.value_or(context.GetInteger("interior_width", TruncateToInt32(content.x)));
    geometry.height =
        geometry.height.value_or(context.GetInteger("interior_height", TruncateToInt32(content.y)));
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

CPane* CPaneBuilder<CButton>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CButton>(parent, GetLayoutPlacement(context, parent), GetLayoutButtonGraphic(context),
                              GetLayoutButtonKind(context), GetLayoutButtonValue(context));
}

static CPaneBuilder<CCustomButton> s_customButtonBuilder;
static CPaneBuilder<CButton> s_buttonBuilder;

}  // namespace Velmar
