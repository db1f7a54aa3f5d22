#include "controls/text/edit_string.h"

#include "controls/text/static_text.h"
#include "drawing/cursor/cursor.h"
#include "drawing/paint/colour.h"
#include "drawing/scale/pixel_rounding.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/error/system_alert.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/input_state.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr double kFrameSize = 2;
constexpr double kScrollBarWidth = 16;

DWORD GetWindowStyle(const EditStyle& style)
{
    const auto has = [&](uint32_t option) { return (style.options & option) != 0; };
    DWORD bits = has(kEdit_MultiLine) ? ES_MULTILINE | ES_AUTOVSCROLL : ES_AUTOHSCROLL;
    if (has(kEdit_MultiLine) && has(kEdit_CanScroll))
        bits |= WS_VSCROLL;
    if (has(kEdit_ReadOnly))
        bits |= ES_READONLY;
    if (has(kEdit_Password))
        bits |= ES_PASSWORD;
    if (style.align != TextAlign::Left)
        bits |= style.align == TextAlign::Centre ? ES_CENTER : ES_RIGHT;
    return bits;
}

ViewPlacement ForField(ViewPlacement placement)
{
    placement.options |= kView_TabStop;
    return placement;
}

// What a field needs around its text on both sides together.
constexpr double GetFrameRoom(bool isFramed)
{
    return isFramed ? 2 + 2 * kFrameSize : 2;
}

}  // namespace

CEditString::CEditString(CView& enclosingView, const ViewPlacement& placement, const CFont& font,
                         const EditStyle& style)
    : CSystemControl(enclosingView, ForField(placement), font)
    , m_style(style)
{
    CreateNative(L"EDIT", GetWindowStyle(style));

    const CRectD native = GetNativeRect();
    const CRectI text = ToIntRect(
        ScaleRoundRect({1, 0, native.right - native.left - 1, native.bottom - native.top}, GetScaleFactor()));
    SendMessageW(GetControlWindow(), EM_SETRECTNP, 0, reinterpret_cast<LPARAM>(&text));
    Grow();
}

LRESULT CEditString::OnOtherMessage(const MSG& message)
{
    const LRESULT result = CSystemControl::OnOtherMessage(message);
    if (message.message == WM_SETFONT) {
        // The system has taken margins that suit the font. Ours are a unit wide with each.
        const auto margin = static_cast<WORD>(GetScaleFactor());
        SendMessageW(message.hwnd, EM_SETMARGINS, EC_LEFTMARGIN | EC_RIGHTMARGIN, MAKELPARAM(margin, margin));
    }
    return result;
}

// ---- the text --------------------------------------------------------------------------------------------

void CEditString::SetText(const CString& text)
{
    if (!GetControlWindow() || text == GetText())
        return;
    const CQuiet quiet(*this);
    SetWindowTextW(GetControlWindow(), text.GetWString().c_str());
    Grow();
}

void CEditString::SetEditOption(uint32_t options, bool on)
{
    SetFlagBit(m_style.options, options, on);
    SendMessageW(GetControlWindow(), EM_SETREADONLY, IsReadOnly(), 0);
    Grow();
}

void CEditString::SetGrowLimits(const EditGrowth& growth)
{
    m_style.growth = growth;
    Grow();
}

bool CEditString::CanInsertCharacter() const
{
    if (m_style.maximumCharacters < 1)
        return true;
    const int64_t kept = static_cast<int64_t>(GetText().GetLength()) - GetSelection().GetLength();
    return kept < m_style.maximumCharacters;
}

TextRange CEditString::GetSelection() const
{
    DWORD start = 0;
    DWORD end = 0;
    SendMessageW(GetControlWindow(), EM_GETSEL, reinterpret_cast<WPARAM>(&start),
                 reinterpret_cast<LPARAM>(&end));
    return {static_cast<int32_t>(start), static_cast<int32_t>(end)};
}

void CEditString::SetSelection(int32_t start, int32_t end)
{
    SendMessageW(GetControlWindow(), EM_SETSEL, start, end);
}

int32_t CEditString::GetLineCount() const
{
    return std::max(static_cast<int32_t>(SendMessageW(GetControlWindow(), EM_GETLINECOUNT, 0, 0)), 1);
}

bool CEditString::CanPaste() const
{
    return !IsReadOnly() && IsClipboardFormatAvailable(CF_TEXT);
}

void CEditString::Undo()
{
    SendMessageW(GetControlWindow(), EM_UNDO, 0, 0);
}

void CEditString::Cut()
{
    if (!IsReadOnly() && HasSelection())
        SendMessageW(GetControlWindow(), WM_CUT, 0, 0);
}

void CEditString::Copy()
{
    if (HasSelection())
        SendMessageW(GetControlWindow(), WM_COPY, 0, 0);
}

void CEditString::Paste()
{
    if (!IsReadOnly())
        SendMessageW(GetControlWindow(), WM_PASTE, 0, 0);
}

void CEditString::Clear()
{
    if (!IsReadOnly() && HasSelection())
        SendMessageW(GetControlWindow(), WM_CLEAR, 0, 0);
}

// ---- editing and what is reported of it ------------------------------------------------------------------

void CEditString::SetEditing(bool editing)
{
    if (m_isEditing == editing)
        return;
    m_isEditing = editing;
    if (editing)
        BeginEditing();
    else
        EndEditing();
}

void CEditString::SendValue(uint32_t kind)
{
    if (!GetId())
        return;
    CValueMessage message(this, GetId(), kind);
    PassValueUp(message);
}

void CEditString::TextChanged()
{
    if (!m_isQuiet)
        SendValue(kValue_TextChanged);
}

bool CEditString::Commit()
{
    if (m_isQuiet)
        return true;
    const CQuiet quiet(*this);  // an alert of the validator takes the keys away
    if (!IsValid())
        return false;
    SendValue(kValue_EditEnd);
    return true;
}

bool CEditString::IsValid()
{
    if (!m_validator)
        return true;
    const CMessengerWatch self(*this);
    const Validator validator = m_validator;  // its alert may take the field away
    return validator(*this, MayAlert()) && self.IsThere();
}

bool CEditString::MayAlert() const
{
    const auto* process = CProcess::Current();
    return process && process->IsOpen() && IsVisible() && IsEnabled() && IsActive();
}

bool CEditString::SendCommand()
{
    if (!GetId())
        return false;
    CCommandMessage message(this, GetId());
    return PassCommandUp(message);
}

bool CEditString::HandleNotification(uint16_t code)
{
    switch (code) {
    case EN_SETFOCUS:
        if (BecomeTarget(false))
            Invalidate();
        break;
    case EN_KILLFOCUS:
        Invalidate();
        break;
    case EN_CHANGE:
        Grow();
        TextChanged();
        break;
    }
    return false;
}

// ---- keys and commands -----------------------------------------------------------------------------------

static bool IsCharacter(const CKeyboardMessage& message)
{
    return message.GetWhat() == kMessage_KeyChar || message.GetWhat() == kMessage_KeyDeadChar;
}

// The key that gives the third characters of a keyboard, such as @ on a German one, counts as Control with
// Alt.
static bool IsTypedWithAltGr(const CKeyboardMessage& message)
{
    constexpr uint32_t kAltGr = kModifier_Control | kModifier_Alt;
    return IsCharacter(message) && message.GetKeyStroke().IsPrintable() &&
           (message.GetModifiers() & kAltGr) == kAltGr;
}

bool CEditString::IsKeyForWindow(const CKeyboardMessage& message) const
{
    const CKeyStroke& key = message.GetKeyStroke();
    if (message.GetWhat() == kMessage_KeyDown)
        return (HasEditOption(kEdit_PassHorizontalArrows) && key.IsHorizontalArrow()) ||
               (HasEditOption(kEdit_PassVerticalArrows) && key.IsVerticalArrow()) ||
               (HasEditOption(kEdit_IgnoreFKeys) && key.IsFunctionKey());
    return (!HasEditOption(kEdit_KeepEscape) && message.IsEscape()) ||
           (!HasEditOption(kEdit_KeepTab) && message.IsCharOf(VK_TAB)) ||
           (HasEditOption(kEdit_PassReturn) && message.IsCharOf(VK_RETURN));
}

CEditString::KeyAnswer CEditString::HandleEditKey(const CKeyboardMessage& message)
{
    const CKeyStroke& key = message.GetKeyStroke();
    if (message.GetWhat() == kMessage_KeyDown) {
        const bool isCommand = SameModifierKeys(message.GetModifiers(), kModifier_Command);
        const bool takesFunctionKeys =
            !HasEditOption(kEdit_IgnoreFKeys) && SameModifierKeys(message.GetModifiers(), 0);
        const auto isPressed = [&](uint32_t letter, uint32_t functionKey) {
            return (isCommand && key.virtualKey == letter) ||
                   (takesFunctionKeys && key.virtualKey == functionKey);
        };
        if (isPressed('X', VK_F2))
            Cut();
        else if (isPressed('C', VK_F3))
            Copy();
        else if (isPressed('V', VK_F4))
            Paste();
        else if (isCommand && key.virtualKey == 'A')
            SelectAll();
        else
            return KeyAnswer::Ignored;
        return KeyAnswer::Handled;
    }

    // Control with C gives the character of the Enter key.
    const bool isEnterKey = key.character == 3 && key.virtualKey != 'C';
    const bool isReturn = key.character == '\r' && (!IsMultiLine() || HasEditOption(kEdit_ReturnIsEnter));
    if (message.GetWhat() != kMessage_KeyChar || !(isEnterKey || isReturn))
        return KeyAnswer::Ignored;
    const CMessengerWatch self(*this);
    const bool wasTaken = !Commit() || !self.IsThere() || SendCommand() || !self.IsThere();
    return wasTaken ? KeyAnswer::Handled : KeyAnswer::HandledButWindowToo;
}

LRESULT CEditString::OnKey(const MSG& message)
{
    const CKeyboardMessage key(message.message, message.wParam, message.lParam, false);
    if (!m_isEditing || IsKeyForWindow(key))
        return CSystemControl::OnKey(message);

    KeyAnswer answer = HandleEditKey(key);
    if (answer == KeyAnswer::Ignored) {
        if ((key.GetModifiers() & kModifier_Command) && !key.GetKeyStroke().IsHorizontalArrow() &&
            !IsTypedWithAltGr(key))
            return CSystemControl::OnKey(message);
        if (IsCharacter(key)) {
            if (!AcceptsCharacter(key))
                return CSystemControl::OnKey(message);
            if (key.GetKeyStroke().IsPrintable() && !CanInsertCharacter()) {
                Beep();
                answer = KeyAnswer::Handled;
            }
        }
    }
    if (answer == KeyAnswer::HandledButWindowToo)
        PassKeyToWindow(message);
    const LRESULT result = answer == KeyAnswer::Ignored ? CallDefault(message) : 0;
    CWindow::ResetKeyRepeat();
    return result;
}

bool CEditString::HandleCommand(CCommandMessage& message)
{
    const CObjID command = message.GetWhat();
    if (m_isEditing && command == kCommand_Undo && CanUndo())
        Undo();
    else if (m_isEditing && command == kCommand_Cut)
        Cut();
    else if (m_isEditing && command == kCommand_Copy)
        Copy();
    else if (m_isEditing && command == kCommand_Paste)
        Paste();
    else if (m_isEditing && command == kCommand_Clear)
        Clear();
    else if (m_isEditing && command == kCommand_SelectAll)
        SelectAll();
    else
        return CSystemControl::HandleCommand(message);
    return true;
}

bool CEditString::HandleMenuMessage(CMenuMessage& message)
{
    const CObjID item = message.GetWhat();
    bool isPossible = true;
    if (m_isEditing && CanUndo() && (item == kCommand_Undo || item == kCommand_Redo))
        isPossible = item == kCommand_Undo;
    else if (m_isEditing && item == kCommand_Copy)
        isPossible = HasSelection();
    else if (m_isEditing && (item == kCommand_Cut || item == kCommand_Clear))
        isPossible = HasSelection() && !IsReadOnly();
    else if (m_isEditing && item == kCommand_Paste)
        isPossible = CanPaste();
    else if (!m_isEditing || (item != kMenu_Edit && item != kCommand_SelectAll))
        return CSystemControl::HandleMenuMessage(message);
    if (isPossible)
        message.SetItemState(true);
    return true;
}

// ---- look ------------------------------------------------------------------------------------------------

CRectD CEditString::GetNativeInsets() const
{
    if (!IsFramed())
        return {};
    const CRectD& space = m_style.whiteSpace;
    return {kFrameSize + space.left, kFrameSize + space.top, kFrameSize + space.right,
            kFrameSize + space.bottom};
}

HBRUSH CEditString::GetControlBrush(HDC dc)
{
    const auto& tools = CDrawTools::Get();
    const uint32_t background = tools.GetColour(CanBeEdited() ? kColour_Face : kColour_DisabledFace);
    SetTextColor(
        dc, RgbToPaletteColorRef(tools.GetColour(CanBeEdited() ? kColour_LabelText : kColour_DisabledText)));
    SetBkColor(dc, RgbToPaletteColorRef(background));
    m_background.SetColour(background);
    return m_background.GetHandle();
}

// The native window draws itself; what is left is the frame around it.
void CEditString::Draw(const CViewRegion& request)
{
    if (IsFramed()) {
        const auto& tools = CDrawTools::Get();
        const CBrush face(tools.GetColour(CanBeEdited() ? kColour_Face : kColour_DisabledFace));
        ThemeColour edge = kColour_DisabledEdge;
        if (CanBeEdited())
            edge = IsTarget() ? kColour_Selection : kColour_Edge;

        CBRVRegion band(GetLayoutRect());
        band.Subtract(CBRVRegion(GetNativeRect()));
        request.port.DrawRegion(band, &face);
        request.port.DrawFrameBand(GetLayoutRect(), {1, 1, 1, 1}, CBrush(tools.GetColour(edge)), true);
    }
    RedrawNative();
}

void CEditString::UpdateCursor(const CEventRecord& event)
{
    const bool isOverScrollBar =
        HasEditOption(kEdit_CanScroll) && event.position.x >= GetLayoutRect().right - kScrollBarWidth;
    CIconCursor::Get(CanBeEdited() && !isOverScrollBar ? kPointer_Text : kPointer_Arrow).Set();
}

double CEditString::GetLineHeight() const
{
    return GetContext()->GetFontMetrics(GetControlFont()).GetLineHeight();
}

CPointD CEditString::GetSizeFor(const CString& text) const
{
    if (!GetContext())
        return {};
    const double room = GetFrameRoom(IsFramed());
    return {GetContext()->MeasureText(text, GetControlFont()) + room + 2, GetLineHeight() + room};
}

CPointD CEditString::GetMinimumSize() const
{
    return GetSizeFor("00");
}

CPointD CEditString::GetPreferredSize() const
{
    return GetSizeFor(GetText());
}

// ---- who has the keys ------------------------------------------------------------------------------------

void CEditString::Enabled()
{
    CSystemControl::Enabled();
    if (IsActive() && IsTarget())
        SetEditing(true);
}

void CEditString::Disabled()
{
    CSystemControl::Disabled();
    SetEditing(false);
}

void CEditString::Activated()
{
    CSystemControl::Activated();
    if (IsEnabled() && IsTarget())
        SetEditing(true);
}

void CEditString::Deactivated()
{
    CSystemControl::Deactivated();
    SetEditing(false);
}

void CEditString::TargetFocused()
{
    CSystemControl::TargetFocused();
    Invalidate();
    if (!IsActive())
        return;
    const CMessengerWatch self(*this);
    SetEditing(true);
    if (self.IsThere())
        TargetMade();
}

void CEditString::TargetUnfocused()
{
    CSystemControl::TargetUnfocused();
    Invalidate();
    SetEditing(false);  // which reports the text
}

// ---- growing with the text -------------------------------------------------------------------------------

// Without a window it can't measure what it is given.
void CEditString::EnterWindow(CWindow& window)
{
    CSystemControl::EnterWindow(window);
    Grow();
}

void CEditString::Grow()
{
    if (!HasEditOption(kEdit_AutoGrow) || !GetControlWindow() || !GetContext())
        return;
    GrowWidth();
    if (IsMultiLine())
        GrowHeight();
}

void CEditString::GrowWidth()
{
    const EditGrowth& growth = m_style.growth;
    const double narrowest = std::max(growth.minimumWidth, 3.0) + (IsMultiLine() ? 4 : 0);
    const double widest = std::max(growth.maximumWidth, narrowest);
    const CString text = GetText();
    double textWidth = narrowest;
    if (text.IsNotEmpty()) {
        textWidth =
            4 + (IsMultiLine() ? GetContext()->MeasureTextBox(text, GetControlFont(), widest, kText_Wrap).x
                               : GetContext()->MeasureText(text, GetControlFont()));
    }

    const CRectD& space = m_style.whiteSpace;
    const double room = IsFramed() ? std::max(space.left + space.right + 2 * kFrameSize, 6.0)
                                   : std::max(space.left + space.right, 2.0);
    double width = std::clamp(textWidth, narrowest, widest) + room;
    if (IsMultiLine() && HasEditOption(kEdit_CanScroll))
        width += kScrollBarWidth + 1;

    CRectD frame = GetFrame();
    if (width != frame.right - frame.left) {
        const int32_t column = growth.anchor % 3;
        if (column == 1)
            frame.left = (frame.left + frame.right - width) * 0.5;
        else if (column == 2)
            frame.left = frame.right - width;
        frame.right = frame.left + width;
        SetFrameInParent(frame);
    }

    // The control scrolls the text back to its start where all of it fits.
    if (!IsMultiLine() && textWidth <= widest) {
        const TextRange selection = GetSelection();
        SetSelection(0, 0);
        SetSelection(selection.start, selection.end);
    }
}

void CEditString::GrowHeight()
{
    const EditGrowth& growth = m_style.growth;
    const int32_t fewest = std::max(growth.minimumLines, 1);
    const int32_t most = std::max(growth.maximumLines, fewest);

    const CRectD& space = m_style.whiteSpace;
    const double room = IsFramed() ? std::max(space.top + space.bottom + 2 * kFrameSize, 6.0)
                                   : std::max(space.top + space.bottom, 2.0);
    const double height = std::clamp(GetLineCount(), fewest, most) * GetLineHeight() + room;

    CRectD frame = GetFrame();
    if (height == frame.bottom - frame.top)
        return;
    const int32_t row = growth.anchor / 3;
    if (row == 1)
        frame.top = (frame.top + frame.bottom - height) * 0.5;
    else if (row == 2)
        frame.top = frame.bottom - height;
    frame.bottom = frame.top + height;
    SetFrameInParent(frame);
}

// Pushes the frame back inside the parent's bounds.
void CEditString::SetFrameInParent(CRectD frame)
{
    if (const CView* parent = GetEnclosingView()) {
        const auto hold = [](double& low, double& high, double lowest, double highest) {
            const double shift = std::max(lowest - low, 0.0) - std::max(high - highest, 0.0);
            low = std::clamp(low + shift, lowest, highest);
            high = std::clamp(high + shift, lowest, highest);
        };
        const CRectD& bounds = parent->GetBounds();
        hold(frame.left, frame.right, bounds.left, bounds.right);
        hold(frame.top, frame.bottom, bounds.top, bounds.bottom);
    }
    SetFrame(frame);
}

// ---- in layout texts -------------------------------------------------------------------------------------

EditStyle GetLayoutEditStyle(const CLayoutContext& context)
{
    return {
        .options = GetLayoutTextOptions(context),
        .align = ToTextAlign(context.GetInteger("text_align_x", context.GetInteger("text_align"))),
        .maximumCharacters = context.GetInteger("max_characters"),
        .whiteSpace = GetLayoutSides(context, "white_space", {1, 1, 1, 1}),
        .growth = {.anchor = context.GetInteger("grow_anchor"),
                   .minimumWidth = static_cast<double>(context.GetInteger("min_grow_width", 3)),
                   .maximumWidth = static_cast<double>(context.GetInteger("max_grow_width", 128)),
                   .minimumLines = context.GetInteger("min_grow_lines", 1),
                   .maximumLines = context.GetInteger("max_grow_lines", 3)},
    };
}

CPointD GetLayoutEditSize(const CLayoutContext& context, const CFont& font, bool isFramed,
                          const CRectD& whiteSpace)
{
    CSystemPort& port = context.GetMeasuringContext();
    const FontMetrics metrics = port.GetFontMetrics(font);
    const double digitWidth = port.MeasureText("0", font);
    const double textWidth = std::max({digitWidth, static_cast<double>(context.GetInteger("text_width")),
                                       context.GetInteger("text_digits") * digitWidth,
                                       context.GetInteger("text_characters") * metrics.averageWidth});
    const double frame = isFramed ? 2 * kFrameSize : 0;
    return {frame + textWidth + whiteSpace.left + whiteSpace.right + 2 + context.GetInteger("pad_width"),
            metrics.GetLineHeight() * std::max(1, context.GetInteger("text_lines", 1)) + frame +
                whiteSpace.top + whiteSpace.bottom + context.GetInteger("pad_height")};
}

CPane* CPaneBuilder<CEditString>::Build(CView& parent, const CLayoutContext& context)
{
    return &MakePane<CEditString>(parent, GetLayoutPlacement(context, parent),
                                  GetLayoutFont(context, "text_font"), GetLayoutEditStyle(context));
}

void CPaneBuilder<CEditString>::FindDefaultSize(CLayoutContext& context)
{
    const EditStyle style = GetLayoutEditStyle(context);
    const CPointD size = GetLayoutEditSize(context, GetLayoutFont(context, "text_font"),
                                           !(style.options & kEdit_NoFrame), style.whiteSpace);
    if (!context.geometry.width)
        context.geometry.width = size.x;
    if (!context.geometry.height)
        context.geometry.height = size.y;
    CPaneBuilder<CPane>::FindDefaultSize(context);
}

static CPaneBuilder<CEditString> s_editStringBuilder;

}  // namespace Velmar
