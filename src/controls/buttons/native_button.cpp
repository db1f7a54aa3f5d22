#include "controls/buttons/native_button.h"

#include "controls/native/control_painting.h"
#include "drawing/skin/widget_skin.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/run/input_state.h"
#include "foundation/run/process.h"
#include "foundation/run/thread_variable.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

namespace {

// Around the label of a push button.
constexpr double kPushPadX = 26;
constexpr double kPushPadY = 12;

// The box of check and radio buttons with the gap to the label, and the room behind that.
constexpr double kLabelIndent = 21;
constexpr double kLabelEnd = 6;

CThreadVariable<int> s_spaceKeyUsers;

ViewPlacement ForButton(ViewPlacement placement)
{
    placement.options |= kView_Target | kView_Bullseye | kView_TabStop;
    placement.options &= ~kView_DrawBuffer;  // the button paints itself
    return placement;
}

}  // namespace

void SuppressButtonSpaceKey()
{
    ++*s_spaceKeyUsers;
}

void ResumeButtonSpaceKey()
{
    s_spaceKeyUsers = std::max(*s_spaceKeyUsers - 1, 0);
}

// ---- all buttons -----------------------------------------------------------------------------------------

CSystemButton::CSystemButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                             uint32_t kind, const CString& label)
    : CSystemControl(enclosingView, ForButton(placement), font)
    , CButtonControl(kind)
{
    CreateNative(L"BUTTON", BS_NOTIFY | BS_MULTILINE | BS_OWNERDRAW);
    CSystemButton::SetNativeText(label);
}

void CSystemButton::SetNativeText(const CString& label)
{
    const CString text = CString(label).Localize();
    SetHotKey(text.GetMnemonic());
    CSystemControl::SetNativeText(text);
}

double CSystemButton::MeasureLabel() const
{
    return GetContext()->MeasureText(GetNativeText(), GetControlFont(), kText_Mnemonics);
}

bool CSystemButton::CanTabTo() const
{
    return CSystemControl::CanTabTo() && (GetKind() != kRadioButton || IsOn());
}

// ---- clicks and keys ----

bool CSystemButton::Press()
{
    if (!IsVisible() || !IsActive() || !IsEnabled())
        return false;
    if (IsTargetable() && !IsTarget() && !BecomeTarget(HasOption(kView_SupressSurrenders)))
        return false;
    Clicked(GetModifierState(true), CProcess::Current()->GetLastMessageTime());
    return true;
}

void CSystemButton::Clicked(uint32_t modifiers, double time)
{
    CCommandMessage message(this, modifiers, time, GetId());
    PassCommandUp(message);
}

bool CSystemButton::HandleNotification(uint16_t code)
{
    if (code == BN_SETFOCUS)
        BecomeTarget(false);
    if (code != BN_CLICKED)
        return false;
    Clicked(GetModifierState(true), CProcess::Current()->GetLastMessageTime());
    return true;
}

LRESULT CSystemButton::OnLeftDoubleClick(const MSG& message)
{
    return SendMessageW(message.hwnd, WM_LBUTTONDOWN, message.wParam, message.lParam);
}

LRESULT CSystemButton::OnKey(const MSG& message)
{
    // The key and the character have the same number.
    if (message.wParam == VK_SPACE && s_spaceKeyUsers == 0)
        return PassKeyToButton(message);
    return CSystemControl::OnKey(message);
}

LRESULT CSystemButton::PassKeyToButton(const MSG& message)
{
    const LRESULT result = CallDefault(message);
    CWindow::ResetKeyRepeat();
    return result;
}

// ---- painting ----

LRESULT CSystemButton::OnOtherMessage(const MSG& message)
{
    switch (message.message) {
    case WM_ERASEBKGND:
        return TRUE;
    case WM_ENABLE:
    case WM_UPDATEUISTATE:
        InvalidateRect(message.hwnd, nullptr, FALSE);
        return 0;
    default:
        return CallDefault(message);
    }
}

LRESULT CSystemButton::OnPaint(const MSG& message)
{
    const CPaintRequest request(message.hwnd);
    Paint(request.GetDC());
    return 0;
}

bool CSystemButton::DrawItem(const DRAWITEMSTRUCT& item)
{
    Paint(item.hDC);
    return true;
}

void CSystemButton::Paint(HDC dc)
{
    const HWND button = GetControlWindow();
    const WidgetState state = {
        .enabled = IsWindowEnabled(button) != FALSE,
        .pressed = (SendMessageW(button, BM_GETSTATE, 0, 0) & BST_PUSHED) != 0,
        .focused = GetFocus() == button,
    };
    PaintWindowBuffered(button, dc, GetScaleFactor(),
                        [&](CSystemPort& port, const CRectD& rect) { DrawButton(port, rect, state); });
}

void CSystemButton::DrawLabel(CSystemPort& port, const CRectD& rect, bool centred, uint32_t colour)
{
    const auto* window = GetWindow();
    uint32_t flags = kText_PenColour | kText_Mnemonics;
    if (!window || !window->AreAcceleratorCuesShown())
        flags |= kText_HideMnemonics;
    port.SelectPen(CPen(colour, 1, 1));
    port.DrawTextInRect(GetNativeText(), rect, GetControlFont(),
                        centred ? TextAlign::Centre : TextAlign::Left, TextLine::Centre, flags);
}

// ---- push buttons ----------------------------------------------------------------------------------------

CPushButton::CPushButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                         const CString& label, const PushButtonRole& role)
    : CSystemButton(enclosingView, placement, font, role.kind, label)
    , m_role(role)
    , m_looksDefault(role.isDefault)
{
    if (auto* window = GetWindow())
        window->AddButton(*this);
}

CPushButton::~CPushButton()
{
    if (auto* window = GetWindow())
        window->RemoveButton(*this);
}

void CPushButton::Dispose()
{
    if (auto* window = GetWindow())
        window->RemoveButton(*this);
    CSystemButton::Dispose();
}

void CPushButton::EnterWindow(CWindow& window)
{
    CSystemButton::EnterWindow(window);
    window.AddButton(*this);
}

void CPushButton::LeaveWindow(CWindow& window)
{
    window.RemoveButton(*this);
    CSystemButton::LeaveWindow(window);
}

void CPushButton::SetDefaultLook(bool looksDefault)
{
    if (m_looksDefault == looksDefault)
        return;
    m_looksDefault = looksDefault;
    InvalidateVisible();
}

void CPushButton::SetCustomPainter(const Painter& painter)
{
    m_customPainter = painter;
    InvalidateVisible();
}

void CPushButton::TargetFocused()
{
    CSystemButton::TargetFocused();
    InvalidateVisible();
}

void CPushButton::TargetUnfocused()
{
    CSystemButton::TargetUnfocused();
    InvalidateVisible();
}

CPointD CPushButton::GetMinimumSize() const
{
    if (!GetContext())
        return {};
    return {MeasureLabel() + kPushPadX,
            GetContext()->GetFontMetrics(GetControlFont()).GetLineHeight() + kPushPadY};
}

CPointD CPushButton::GetPreferredSize() const
{
    const CPointD size = GetMinimumSize();
    return {std::max(size.x, 80.0), size.y};
}

// The buttons that close a dialog, and those in a row with them, look alike.
bool CPushButton::HasDialogLook() const
{
    if (GetKind() == kCTAGroupButton || HasRole())
        return true;
    const CView* row = GetEnclosingView();
    for (size_t i = 0; row && i < row->CountSubviews(); ++i) {
        const auto* button = dynamic_cast<const CPushButton*>(row->GetSubview(i));
        if (button && button->HasRole())
            return true;
    }
    return false;
}

void CPushButton::DrawButton(CSystemPort& port, const CRectD& rect, const WidgetState& state)
{
    WidgetState look = state;
    look.isDefault = m_looksDefault;
    if (m_customPainter) {
        const CBrush background = GetBackgroundBrush();
        port.DrawRect(rect, &background);
        return m_customPainter(*this, port, rect, look);
    }
    const bool hasDialogLook = HasDialogLook();
    CWidgetSkin skin(port, GetBackgroundBrush().GetColour());
    if (hasDialogLook)
        skin.DrawOwnerButton(rect, look);
    else
        skin.DrawButtonFace(rect, look);

    ThemeColour colour = state.enabled ? kColour_LabelText : kColour_DisabledText;
    if (state.pressed && hasDialogLook)
        colour = kColour_PressedPushText;
    DrawLabel(port, rect, true, CDrawTools::Get().GetColour(colour));
}

// ---- check boxes and radio buttons -----------------------------------------------------------------------

CBoxButton::CBoxButton(CView& enclosingView, const ViewPlacement& placement, const CFont& font, uint32_t kind,
                       const CString& label, EButtonValue value)
    : CSystemButton(enclosingView, placement, font, kind, label)
    , m_value(value)
{
}

void CBoxButton::SetValue(EButtonValue value)
{
    if (GetKind() == kRadioButton && value != kOn)
        value = kOff;
    if (m_value == value)
        return;
    m_value = value;
    RedrawNative();
}

CPointD CBoxButton::GetMinimumSize() const
{
    if (!GetContext())
        return {};
    return {kLabelIndent + MeasureLabel() + kLabelEnd, CCheckButton::kBoxSize};
}

// The system keeps no value for buttons that it doesn't draw, but programs that read the screen ask for it.
LRESULT CBoxButton::OnOtherMessage(const MSG& message)
{
    if (message.message == BM_GETCHECK)
        return m_value;
    if (message.message != BM_SETCHECK)
        return CSystemButton::OnOtherMessage(message);
    if (message.wParam <= kNeutral || GetKind() == kRadioButton)
        SetValue(static_cast<EButtonValue>(message.wParam));
    return 0;
}

void CBoxButton::DrawButton(CSystemPort& port, const CRectD& rect, const WidgetState& state)
{
    CWidgetSkin skin(port, GetBackgroundBrush().GetColour());
    DrawBox(skin, rect, state);

    uint32_t colour = 0;
    if (HasForegroundPen(IsEnabled()))
        colour = GetForegroundPen().GetColour();
    else
        colour = CDrawTools::Get().GetColour(state.enabled ? kColour_LabelText : kColour_DisabledText);
    DrawLabel(port, {rect.left + kLabelIndent, rect.top, rect.right, rect.bottom}, false, colour);
}

void CCheckButton::DrawBox(CWidgetSkin& skin, const CRectD& rect, const WidgetState& state)
{
    skin.DrawCheckBox(rect, IsOn(), state);
}

void CCheckButton::Clicked(uint32_t modifiers, double time)
{
    ToggleAndReport(*this, modifiers, time);
}

LRESULT CCheckButton::OnKey(const MSG& message)
{
    const bool isSign = message.message == WM_CHAR &&
                        (message.wParam == '+' || message.wParam == '-' || message.wParam == '=');
    if (isSign && !(GetModifierState(true) & kModifier_Command))
        return PassKeyToButton(message);
    return CBoxButton::OnKey(message);
}

void CRadioButton::DrawBox(CWidgetSkin& skin, const CRectD& rect, const WidgetState& state)
{
    skin.DrawOwnerRadio(rect, IsOn(), state);
}

// ---- in layout texts -------------------------------------------------------------------------------------

namespace {

double MeasureLayoutLabel(const CLayoutContext& context, const CFont& font)
{
    return context.GetMeasuringContext().MeasureText(context.GetString("button_label").Localize(), font,
                                                     kText_Mnemonics);
}

}  // namespace

// The base of the others is no button that could be shown.
template <>
class CPaneBuilder<CSystemButton> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CSystemButton")
    {
    }
    CPane* Build(CView&, const CLayoutContext&) override { return nullptr; }
};

template <>
class CPaneBuilder<CPushButton> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CPushButton")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        const CFont font = GetLayoutFont(context, "push_button_font");
        auto& geometry = context.geometry;
        if (!geometry.width)
            geometry.width = context.GetInteger("pad_width", kPushPadX) + MeasureLayoutLabel(context, font);
        if (!geometry.height)
            geometry.height = context.GetInteger("pad_height", kPushPadY) +
                              context.GetMeasuringContext().GetFontMetrics(font).GetLineHeight();
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        const PushButtonRole role = {
            .kind = static_cast<uint32_t>(context.GetInteger("button_kind")),
            .isDefault = context.GetFlag("default_button", context.GetFlag("ok_button")),
            .isCancel = context.GetFlag("cancel_button"),
        };
        return &MakePane<CPushButton>(parent, GetLayoutPlacement(context, parent),
                                      GetLayoutFont(context, "push_button_font"),
                                      context.GetString("button_label"), role);
    }
};

// Of check boxes and radio buttons.
template <class Button>
class CBoxButtonBuilder : public CPaneBuilder<CPane> {
public:
    using CPaneBuilder<CPane>::CPaneBuilder;

    void FindDefaultSize(CLayoutContext& context) override
    {
        auto& geometry = context.geometry;
        if (!geometry.width)
            geometry.width = context.GetInteger("pad_width") + kLabelIndent + kLabelEnd +
                             MeasureLayoutLabel(context, GetLayoutFont(context, "control_font"));
        if (!geometry.height)
            geometry.height = context.GetInteger("pad_height") + CCheckButton::kBoxSize;
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<Button>(parent, GetLayoutPlacement(context, parent),
                                 GetLayoutFont(context, "control_font"), context.GetString("button_label"),
                                 static_cast<EButtonValue>(context.GetInteger("button_value")));
    }
};

static CPaneBuilder<CSystemButton> s_systemButtonBuilder;
static CPaneBuilder<CPushButton> s_pushButtonBuilder;
static CBoxButtonBuilder<CCheckButton> s_checkButtonBuilder("CCheckButton");
static CBoxButtonBuilder<CRadioButton> s_radioButtonBuilder("CRadioButton");

}  // namespace Velmar
