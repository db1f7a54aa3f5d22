/*
 * Keeps a native control in step with the pane around it and leads its messages through the pane.
 * CreateNative makes the window, marks it by its id, stores the pane in its user data and puts
 * ControlWindowProc in place of its own procedure. From there messages reach HandleWindowMessage,
 * and CallDefault hands them to the saved procedure. Changes of frame, window, scale or visibility
 * arrive through the pane's overrides and end in PlaceNative, UpdateNativeRegion or ShowNative.
 * ReleaseNative undoes the link and empties m_control, so code that runs afterwards has to expect
 * null.
 */
#include "controls/native/system_control.h"

#include "drawing/scale/pixel_rounding.h"
#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/window_names.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/start/activation_context.h"
#include "foundation/start/library_entry.h"
#include "windows/window/window.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>

namespace Velmar {

namespace {

// See GetWindowKindCode.
constexpr uint32_t kFirstControlKind = 1;
// FromHandle tries each kind up to this one, so a new kind beyond it would not be recognised.
constexpr uint32_t kLastControlKind = 4;

// The comparison is exact, capitals included: L"Static" would count as kind 2, like an edit field.
uint32_t GetControlKind(std::wstring_view className)
{
    if (className == L"STATIC")
        return 1;
    return className == L"COMBOBOX" ? 3 : 2;
}

// Where a native window is put that must not be seen.
constexpr CPointD kOutOfSight = {4096, 4096};

// Stands in for the control's own procedure. A window without a pane in its user data gets 0 for
// every message, and so does a message whose handler throws, since result is then never assigned.
LRESULT CALLBACK ControlWindowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto* control = static_cast<CSystemControl*>(CNativeControl::FromHandle(window));
    LRESULT result = 0;
    if (control)
        ReportExceptions([&] {
            result = control->HandleWindowMessage({window, message, wParam, lParam, 0, {}});
        });
    return result;
}

}  // namespace

// ---- the mark on native windows --------------------------------------------------------------------------

CNativeControl* CNativeControl::FromHandle(HWND window)
{
    // The word of another process would be an address there.
    if (!window || GetWindowThreadProcessId(window, nullptr) != GetCurrentThreadId())
        return nullptr;
    // The id holds the code that CreateNative passed in the menu parameter, which for a child
    // window is its id. User data is read as a pointer only when that code fits, because other
    // windows may keep anything there. After Detach the code still fits, but the pointer read is
    // null.
    const auto code = static_cast<uint32_t>(GetWindowLongPtrW(window, GWLP_ID));
    for (uint32_t kind = kFirstControlKind; kind <= kLastControlKind; ++kind) {
        if (code == GetWindowKindCode(kind))
            return reinterpret_cast<CNativeControl*>(GetWindowLongPtrW(window, GWLP_USERDATA));
    }
    return nullptr;
}

void CNativeControl::Attach(HWND window)
{
    SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(this));
}

void CNativeControl::Detach(HWND window)
{
    SetWindowLongPtrW(window, GWLP_USERDATA, 0);
}

// ---- life ------------------------------------------------------------------------------------------------

static ViewPlacement ForNativeControl(ViewPlacement placement)
{
    placement.options |= kView_InvalidOnActivate;
    placement.binding |= kBind_PortCoordinates;
    return placement;
}

CSystemControl::CSystemControl(CView& enclosingView, const ViewPlacement& placement, const CFont& font)
    : CPane(enclosingView, ForNativeControl(placement))
    , m_font(font)
{
}

CSystemControl::~CSystemControl()
{
    // After Dispose or WM_NCDESTROY m_control is null already, and this does nothing.
    DestroyNative();
}

void CSystemControl::Dispose()
{
    // Comes before the base's part because ReleaseNative still asks the pane for its window.
    DestroyNative();
    CPane::Dispose();
}

// Needs a context with a window: Windows refuses to make a WS_CHILD window without a parent.
// Subclasses call it from their constructors, so the virtual methods it uses, such as
// GetNativeInsets, don't reach overrides of classes derived further.
void CSystemControl::CreateNative(const wchar_t* className, DWORD style, DWORD extendedStyle,
                                  double extraHeight)
{
    CRectD rect = LocalToPort(GetNativeRect());
    // Added before scaling, so it is in interface units: 100 more at scale 1.5 become about 150
    // pixels.
    rect.bottom += extraHeight;
    const CRectI pixels = ToDevicePixels(rect);
    const HWND parent = GetContext() ? GetContext()->GetHWND() : nullptr;
    const uint32_t code = GetWindowKindCode(GetControlKind(className));
    const auto mark = reinterpret_cast<HMENU>(static_cast<uintptr_t>(code));
    const CActivationContext manifest;  // or the host's would choose the looks
    m_control = CreateWindowExW(extendedStyle, className, nullptr, WS_CHILD | WS_CLIPSIBLINGS | style,
                                pixels.left, pixels.top, pixels.right - pixels.left,
                                pixels.bottom - pixels.top, parent, mark, GetModuleInstance(), nullptr);
    OSThrowLastNull(m_control);

    // The pane must be stored before the procedure is exchanged, as ControlWindowProc swallows
    // messages for which it finds no pane.
    Attach(m_control);
    m_procedure = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(m_control, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(ControlWindowProc)));
    SendFont();
    if (auto* window = GetWindow())
        window->AddChildWindowView(*this);
    // Unless the caller's style has WS_VISIBLE, the window starts hidden, and this shows it if the
    // pane can be seen.
    UpdateNativeRegion();
    UpdateNativeEnabled();
}

void CSystemControl::DestroyNative()
{
    // Released before it is destroyed, so the messages of its destruction go to the control's own
    // procedure and not to a pane that may be half gone.
    if (m_control)
        DestroyWindow(ReleaseNative());
}

// From then on the native window is an ordinary one.
HWND CSystemControl::ReleaseNative()
{
    if (auto* window = GetWindow())
        window->RemoveChildWindowView(*this);
    // m_procedure keeps its value here, because CallDefault still needs it when WM_NCDESTROY has
    // led to the release.
    Detach(m_control);
    SetWindowLongPtrW(m_control, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(m_procedure));
    return std::exchange(m_control, nullptr);
}

HWND CSystemControl::GetNativeWindow()
{
    return m_control ? m_control : CPane::GetNativeWindow();
}

// ---- font and text ---------------------------------------------------------------------------------------

void CSystemControl::SetFont(const CFont& font)
{
    m_font = font;
    if (m_control)
        SendFont();
    if (IsVisible())
        InvalidateVisible();
}

void CSystemControl::SendFont()
{
    // Up to a scale of 1.01 the font is sent as it is; above that, its scaled handle is used.
    const float scale = GetScaleFactor();
    // A copy of the scaled font: the shared one changes when a window of another scale asks for it.
    const CFont font = scale > 1.01f ? CFont(m_font.GetScaledHandle(scale)) : m_font;
    SendMessageW(m_control, WM_SETFONT, reinterpret_cast<WPARAM>(font.GetHandle()), FALSE);
    // WM_SETFONT doesn't pass on ownership, so the font has to be kept while the control draws
    // with it. The previous one is replaced only now, when the control has already changed over.
    m_nativeFont = font;
}

void CSystemControl::SetNativeText(const CString& text)
{
    if (!m_control)
        return;
    SetWindowTextW(m_control, CString(text).Localize().GetWString().c_str());
    if (IsVisible())
        InvalidateVisible();
}

CString CSystemControl::GetNativeText() const
{
    if (!m_control)
        return {};
    // One more for the closing null, which GetWindowTextW writes but doesn't count. For "abc" the
    // buffer has 4 characters and is then cut to the 3 that were copied.
    std::wstring text(GetWindowTextLengthW(m_control) + 1, L'\0');
    text.resize(GetWindowTextW(m_control, text.data(), static_cast<int>(text.size())));
    return text;
}

// ---- place and visibility --------------------------------------------------------------------------------

CRectD CSystemControl::GetNativeRect() const
{
    const CRectD& layout = GetLayoutRect();
    const CRectD insets = GetNativeInsets();
    CRectD rect = {layout.left + insets.left, layout.top + insets.top, layout.right - insets.right,
                   layout.bottom - insets.bottom};
    // Insets wider than the pane give an empty rectangle, not a reversed one: a width of 10 with
    // insets of 6 on both sides gives left 6 and right 4, and right is raised to 6.
    rect.right = std::max(rect.left, rect.right);
    rect.bottom = std::max(rect.top, rect.bottom);
    return rect;
}

CRectI CSystemControl::ToDevicePixels(const CRectD& portRect) const
{
    return ToIntRect(ScaleRoundRect(portRect, GetScaleFactor()));
}

// Whether the place lies within the view around the pane, at least in part.
bool CSystemControl::IsInSight() const
{
    // The native rectangle is moved into the parent's coordinates before it is compared with the
    // parent's bounds. Without a parent the answer is false.
    const CView* parent = GetEnclosingView();
    return parent && RectsOverlap(MoveRect(GetNativeRect(), GetOriginInParent()), parent->GetBounds());
}

// Moves the native window to where the pane is now, then clips and shows it. Out of sight it keeps
// its size, and only its corner goes to kOutOfSight.
void CSystemControl::PlaceNative()
{
    if (!m_control)
        return;
    const CRectD rect = GetNativeRect();
    const CPointD corner = IsInSight() ? LocalToPort(TopLeft(rect)) : kOutOfSight;
    const CRectI place = ToDevicePixels(RectFromCorners(corner, corner + RectSize(rect)));
    // Hidden before the move, so that it doesn't flash up at the new place.
    if (!IsVisible())
        ShowNative(false);
    // Remembers the new place and moves the window only if that differs from the last one asked
    // for, which spares the control needless size messages.
    if (std::exchange(m_place, place) != place)
        MoveWindow(m_control, place.left, place.top, place.right - place.left, place.bottom - place.top,
                   FALSE);
    UpdateNativeRegion();
}

void CSystemControl::UpdateNativeRegion()
{
    if (!m_control)
        return;
    // An empty region stands for a pane that is hidden or out of sight, and the window is then
    // hidden instead of clipped.
    const CBRVRegion visible = IsVisible() && IsInSight() ? GetBoundsRegion() : CBRVRegion();
    if (visible.IsEmpty())
        return ShowNative(false);
    // Rounded where it is in the port, like the control, so that both end at the same pixel.
    const CRectI native = ToDevicePixels(LocalToPort(GetNativeRect()));
    const CRectI area = ToDevicePixels(LocalToPort(visible.GetBounds()));
    // A window region counts from the window's own corner. With the native window at 10 and the
    // visible area from 15 to 60, the clip runs from 5 to 50.
    const CRectI clip{area.left - native.left, area.top - native.top, area.right - native.left,
                      area.bottom - native.top};
    CRectI present;
    // GetWindowRgnBox answers ERROR when no region has been set yet. An unchanged clip is not set
    // again, as SetWindowRgn redraws the window here.
    if (GetWindowRgnBox(m_control, &present) == ERROR || present != clip)
        SetWindowRgn(m_control, CreateRectRgnIndirect(&clip), TRUE);  // the system's from now on
    ShowNative(true);
}

void CSystemControl::ShowNative(bool show)
{
    // Reads the window's own style bit, since IsWindowVisible would also answer no when merely a
    // parent is hidden. With a null handle the style is 0 and nothing is shown. SW_SHOWNA leaves
    // the activation as it is.
    const bool isShown = GetWindowLongPtrW(m_control, GWL_STYLE) & WS_VISIBLE;
    if (m_control && show != isShown)
        ShowWindow(m_control, show ? SW_SHOWNA : SW_HIDE);
}

void CSystemControl::UpdateNativeEnabled()
{
    if (m_control)
        EnableWindow(m_control, IsNativeEnabled());
}

void CSystemControl::RedrawNative()
{
    if (m_control && IsWindowVisible(m_control)) {
        InvalidateRect(m_control, nullptr, FALSE);
        // Sends WM_PAINT right away instead of waiting for the message queue, so the control is
        // painted before this returns.
        UpdateWindow(m_control);
    }
}

// ---- messages of the native window -----------------------------------------------------------------------

LRESULT CSystemControl::HandleWindowMessage(const MSG& message)
{
    switch (message.message) {
    case WM_SETFOCUS:
        return OnSetFocus(message);
    case WM_KILLFOCUS:
        return OnKillFocus(message);
    case WM_PAINT:
        return OnPaint(message);
    case WM_CANCELMODE:
        return OnCancelMode(message);
    case WM_SETCURSOR:
        return OnSetCursor(message);
    case WM_KEYDOWN:
        CWindow::ForgetTakenKey();
        return OnKey(message);
    case WM_KEYUP:
    case WM_CHAR:
    case WM_DEADCHAR:
        return OnKey(message);
    case WM_SYSKEYDOWN:
    case WM_SYSKEYUP:
    case WM_SYSCHAR:
    case WM_SYSDEADCHAR:
        return OnSystemKey(message);
    case WM_LBUTTONDOWN:
        return OnLeftButtonDown(message);
    case WM_LBUTTONUP:
        return OnLeftButtonUp(message);
    case WM_LBUTTONDBLCLK:
        return OnLeftDoubleClick(message);
    case WM_RBUTTONDOWN:
        return OnRightButtonDown(message);
    case WM_RBUTTONUP:
        return OnRightButtonUp(message);
    case WM_RBUTTONDBLCLK:
        return OnRightDoubleClick(message);
    case WM_DPICHANGED:
        return 0;  // the window sees to it
    case WM_NCDESTROY:
        // The window that it lies in goes before the pane does.
        ReleaseNative();
        // m_control is null by now, but CallDefault works with the handle in the message and the
        // saved procedure.
        return CallDefault(message);
    default:
        return OnOtherMessage(message);
    }
}

LRESULT CSystemControl::CallDefault(const MSG& message)
{
    return CallWindowProcW(m_procedure, message.hwnd, message.message, message.wParam, message.lParam);
}

LRESULT CSystemControl::OnSetFocus(const MSG& message)
{
    // Both the control's own handling and BecomeTarget can run code that ends the pane, so the
    // watch is asked after each before a member is touched. The focus is checked too, because it
    // may have moved on during CallDefault.
    const CMessengerWatch self(*this);
    const LRESULT result = CallDefault(message);
    if (self.IsThere() && m_control && GetFocus() == m_control) {
        BecomeTarget(false);
        if (auto* window = self.IsThere() ? GetWindow() : nullptr)
            window->ShowFocusCues(true);
    }
    return result;
}

bool CSystemControl::PassKeyToWindow(const MSG& message, bool isSystemKey)
{
    auto* window = GetWindow();
    return window && window->HandleKeyMessage(message, isSystemKey);
}

LRESULT CSystemControl::OnKey(const MSG& message)
{
    // The answer is dropped: even a key that nobody took doesn't reach the control from here. A
    // subclass whose control should see it calls CallDefault.
    PassKeyToWindow(message);
    return 0;
}

LRESULT CSystemControl::OnSystemKey(const MSG& message)
{
    auto* window = GetWindow();
    if (window && message.message == WM_SYSKEYDOWN)
        window->ShowAcceleratorCues(true);
    // Unlike other keys, a system key that the window doesn't take goes on to the control, and so
    // to the system's usual handling.
    return PassKeyToWindow(message, true) ? 0 : CallDefault(message);
}

bool CSystemControl::MayTakeClick() const
{
    return IsTarget() || CanCurrentTargetResign(HasOption(kView_SupressSurrenders));
}

// The control hears of it after the pane, which may be gone then.
LRESULT CSystemControl::TakeClick(const MSG& message, void (CSystemControl::*handler)(const CMouseEvent&))
{
    // A refused click ends here, before the pane or the control has seen it.
    if (!MayTakeClick())
        return 0;
    const CMessengerWatch self(*this);
    // The call is virtual, so overrides of the mouse methods are reached. The event is an empty
    // one: a handler can't read the position or the keys from it.
    if (handler)
        (this->*handler)({});
    return self.IsThere() ? CallDefault(message) : 0;
}

LRESULT CSystemControl::OnLeftButtonDown(const MSG& message)
{
    return TakeClick(message, &CSystemControl::PrimaryMouseDown);
}

LRESULT CSystemControl::OnLeftButtonUp(const MSG& message)
{
    return TakeClick(message, &CSystemControl::PrimaryMouseUp);
}

LRESULT CSystemControl::OnLeftDoubleClick(const MSG& message)
{
    // Without a handler: the pane isn't told, and the control gets the message if the click may be
    // taken.
    return TakeClick(message);
}

LRESULT CSystemControl::OnRightButtonDown(const MSG& message)
{
    return TakeClick(message, &CSystemControl::ContextMouseDown);
}

LRESULT CSystemControl::OnRightButtonUp(const MSG& message)
{
    return TakeClick(message, &CSystemControl::ContextMouseUp);
}

LRESULT CSystemControl::OnRightDoubleClick(const MSG& message)
{
    return TakeClick(message);
}

// ---- the pane --------------------------------------------------------------------------------------------

void CSystemControl::FrameChanged(const CRectD& delta)
{
    CPane::FrameChanged(delta);
    PlaceNative();
}

void CSystemControl::SetWorldScale(float oldScale, float newScale)
{
    CPane::SetWorldScale(oldScale, newScale);
    // The same font again, so that SendFont makes a handle for the new scale. It goes in as a copy
    // because SetFont assigns to m_font.
    SetFont(CFont(m_font));
    PlaceNative();
}

bool CSystemControl::MoveForScroll(double, double)
{
    // The distances aren't needed, since PlaceNative works out the place afresh from the pane.
    FrameChanged({});
    return true;
}

void CSystemControl::EnterWindow(CWindow& window)
{
    CPane::EnterWindow(window);
    if (!m_control)
        return;
    // The parent comes first: the pixels of MoveWindow count from its client area, and font,
    // enabling and place are then brought up to date for the new window.
    SetParent(m_control, window.GetHWND());
    window.AddChildWindowView(*this);
    SendFont();
    UpdateNativeEnabled();
    PlaceNative();
}

// Without a window the control waits out of sight, or it would go with the one that it has left.
void CSystemControl::LeaveWindow(CWindow& window)
{
    CPane::LeaveWindow(window);
    if (!m_control)
        return;
    window.RemoveChildWindowView(*this);
    ShowNative(false);
    SetParent(m_control, HWND_MESSAGE);
}

void CSystemControl::WindowShown()
{
    CPane::WindowShown();
    UpdateNativeRegion();
}

void CSystemControl::Draw(const CViewRegion&)
{
    // The request is ignored, and the control repaints all of itself.
    RedrawNative();
}

void CSystemControl::Shown()
{
    CPane::Shown();
    PlaceNative();
}

void CSystemControl::Hidden()
{
    ShowNative(false);
    CPane::Hidden();
}

void CSystemControl::Enabled()
{
    CPane::Enabled();
    UpdateNativeEnabled();
}

void CSystemControl::Disabled()
{
    // IsNativeEnabled is asked afresh, so IsEnabled must already answer no when this is called.
    UpdateNativeEnabled();
    CPane::Disabled();
}

void CSystemControl::Activated()
{
    CPane::Activated();
    UpdateNativeEnabled();
}

void CSystemControl::Deactivated()
{
    UpdateNativeEnabled();
    CPane::Deactivated();
}

}  // namespace Velmar
