/*
 * Shows tips through the system's tooltip control and help lines through the view's window.
 * Activate replaces the current tip and Show builds a control for the new one; RelayEvent then
 * feeds it the pointer's movements, and HandleTextRequest answers when it asks for a text. The
 * active tip and its control are kept apart: a press destroys the control while the tip stays
 * active. The help line has its own pointer, s_helping, and doesn't depend on tips being enabled.
 */
#include "windows/tips/tip.h"

#include "drawing/text/font.h"
#include "foundation/error/reporter.h"
#include "foundation/run/thread_variable.h"
#include "foundation/start/activation_context.h"
#include "foundation/text/locale.h"
#include "windows/window/window.h"

#include <commctrl.h>
#include <utility>

namespace Velmar {

namespace {

constexpr int kMaximumWidth = 300;

CThreadVariable<HWND> s_tipWindow;          // the active tip's
CThreadVariable<std::wstring> s_shownText;  // in it

void DestroyTipWindow()
{
    if (!s_tipWindow)
        return;
    SendMessageW(s_tipWindow, TTM_POP, 0, 0);
    DestroyWindow(s_tipWindow);
    s_tipWindow = nullptr;
}

// Its handle must live as long as a window shows it.
CFont& GetTipFont()
{
    static CFont font(GetDefaultFontFace(), static_cast<int32_t>(GetMinimumFontSize(10)), kFontStyle_Plain);
    return font;
}

HWND CreateTipWindow(float scale)
{
    const CActivationContext manifest;  // or the host's would choose the looks
    const HWND window =
        CreateWindowExW(0, TOOLTIPS_CLASSW, nullptr, TTS_ALWAYSTIP, CW_USEDEFAULT, CW_USEDEFAULT,
                        CW_USEDEFAULT, CW_USEDEFAULT, nullptr, nullptr, nullptr, nullptr);
    if (!window)
        return nullptr;
    SetWindowPos(window, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    const HFONT font = scale > 1.01f ? GetTipFont().GetScaledHandle(scale) : GetTipFont().GetHandle();
    SendMessageW(window, WM_SETFONT, reinterpret_cast<WPARAM>(font), FALSE);
    // A maximum width also lets the control break the text into lines.
    SendMessageW(window, TTM_SETMAXTIPWIDTH, 0, kMaximumWidth);
    return window;
}

// A release may belong to a press elsewhere, such as the one that has opened the window.
bool IsPress(UINT message)
{
    switch (message) {
    case WM_KEYDOWN:
    case WM_SYSKEYDOWN:
    case WM_LBUTTONDOWN:
    case WM_RBUTTONDOWN:
    case WM_MBUTTONDOWN:
    case WM_XBUTTONDOWN:
    case WM_MOUSEWHEEL:
    case WM_MOUSEHWHEEL:
        return true;
    default:
        return false;
    }
}

}  // namespace

// Both pointers are raw, so a tip must take itself out of them before it goes.
CTip::~CTip()
{
    if (s_active == this)
        HideActive();
    if (s_helping == this)
        s_helping = nullptr;  // the view has left its window before
}

void CTip::Activate(const CTip* tip)
{
    // While tips are disabled, any request counts as one to hide.
    if (!s_areEnabled)
        tip = nullptr;
    // Also keeps a tip that a press has hidden from coming up again.
    if (tip == s_active)
        return;
    DestroyTipWindow();
    s_active = tip;
    if (tip)
        tip->Show();
}

void CTip::EnableTips(bool enable)
{
    if (!enable)
        HideActive();
    s_areEnabled = enable;
}

// The system's tip window comes up by itself as soon as a movement over the rectangle is relayed to it.
void CTip::Show() const
{
    auto* window = m_view.GetWindow();
    // An empty rectangle, as the constructor's default leaves it, means that the view is asked.
    const CRectD rect = m_view.LocalToPort(m_rect == CRectD() ? m_view.GetTipRect(*this) : m_rect);
    if (!window || !window->GetHWND() || rect.right <= rect.left || rect.bottom <= rect.top)
        return;
    const float scale = window->GetScaleFactor();
    s_tipWindow = CreateTipWindow(scale);
    if (!s_tipWindow)
        return;

    CString localised = m_text;
    localised.Localize();
    std::wstring text = localised.GetWString();
    const HWND control = m_view.GetNativeWindow();
    // A disabled control leaves the pointer to the window.
    const bool isControl = control && control != window->GetHWND() && IsWindowEnabled(control);
    TTTOOLINFOW tool = {};
    // This size leaves out the structure's last field, which the common controls before version 6
    // don't accept.
    tool.cbSize = TTTOOLINFOW_V2_SIZE;
    tool.uFlags = TTF_TRANSPARENT | (isControl ? TTF_IDISHWND : 0);
    tool.hwnd = window->GetHWND();
    tool.uId = isControl ? reinterpret_cast<UINT_PTR>(control) : m_kind;
    // Port coordinates become pixels here. The control ignores the rectangle when the tool is a
    // window.
    tool.rect =
        ToIntRect(CRectD{rect.left * scale, rect.top * scale, rect.right * scale, rect.bottom * scale});
    // The callback value makes the control ask for the text, which HandleTextRequest supplies.
    tool.lpszText = text.empty() ? LPSTR_TEXTCALLBACKW : text.data();
    SendMessageW(s_tipWindow, TTM_ADDTOOLW, 0, reinterpret_cast<LPARAM>(&tool));
    SendMessageW(s_tipWindow, TTM_SETDELAYTIME, TTDT_INITIAL, 0);
}

void CTip::RelayEvent(const MSG& message)
{
    if (!s_active)
        return;
    if (s_tipWindow && message.message == WM_MOUSEMOVE) {
        DWORD process = 0;
        GetWindowThreadProcessId(message.hwnd, &process);
        if (process == GetCurrentProcessId())
            SendMessageW(s_tipWindow, TTM_RELAYEVENT, 0, reinterpret_cast<LPARAM>(&message));
    }
    // It stays the active one, so that it doesn't come back before the pointer does.
    if (IsPress(message.message))
        DestroyTipWindow();
}

void CTip::HandleTextRequest(NMTTDISPINFOW& request)
{
    if (!s_active)
        return;
    CString text;
    s_active->m_view.GetTipText(**s_active, text);
    if (text.IsEmpty())
        return;
    // The control gets a pointer into this string, so it must outlast the call; a local string
    // would be gone too early.
    s_shownText = text.GetWString();
    SendMessageW(request.hdr.hwndFrom, TTM_SETMAXTIPWIDTH, 0, kMaximumWidth);
    request.lpszText = s_shownText->data();
    // Lets the control keep the text instead of asking again each time.
    request.uFlags |= TTF_DI_SETITEM;
}

void CTip::ShowHelpText(const CTip& tip)
{
    if (s_helping == &tip)
        return;
    // Comes first, as the former tip may belong to another window, whose line would otherwise
    // stay.
    ClearHelpText();
    CString text = tip.m_text;
    text.Localize();
    if (text.IsEmpty())
        tip.m_view.AdjustHelpText(tip, text);
    s_helping = &tip;
    if (auto* window = tip.m_view.GetWindow())
        window->ShowHelpText(text);
}

void CTip::ClearHelpText()
{
    // The pointer is cleared before the window is called, so s_helping is null even if that call
    // throws.
    const CTip* former = std::exchange(*s_helping, nullptr);
    if (auto* window = former ? former->m_view.GetWindow() : nullptr)
        ReportExceptions([=] { window->ShowHelpText({}); });
}

void CTip::ClearHelpTextOf(const CView& view)
{
    if (s_helping && &s_helping->m_view == &view)
        ClearHelpText();
}

}  // namespace Velmar
