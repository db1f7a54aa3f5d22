/*
 * Draws a text label, works out the room it needs, and lets it act for another pane. That pane is
 * known only by an identifier and is looked up again at each use, first among the views around the
 * label and then in ever wider surroundings. A hot key moves the target to it, and a drag on the
 * label sends it the horizontal movement as scrub steps between a begin and an end. The builder at
 * the end measures the same text with the same flags before a label exists, so its widths and
 * heights must agree with the margins used in drawing.
 */
#include "controls/text/static_text.h"

#include "controls/value_message.h"
#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/track/view_tracker.h"
#include "windows/window/window.h"

#include <algorithm>

namespace Velmar {

namespace {

// Where a label that wraps has no width of its own yet.
constexpr double kLongestLine = 256;

}  // namespace

TextAlign ToTextAlign(int32_t layoutAlign)
{
    // 2 is centre and 3 is right; everything else, a missing 0 included, falls back to left.
    if (layoutAlign == 2)
        return TextAlign::Centre;
    return layoutAlign == 3 ? TextAlign::Right : TextAlign::Left;
}

static TextLine ToTextLine(int32_t layoutAlign)
{
    if (layoutAlign == 2)
        return TextLine::Centre;
    return layoutAlign == 3 ? TextLine::Bottom : TextLine::Top;
}

static uint32_t GetLabelFlags(bool hasHotKey, bool wraps)
{
    // Mnemonics are switched on only for a label with a hot key identifier. Builder and label both
    // take their flags from here, so that they measure the text alike.
    return (hasHotKey ? kText_Mnemonics : kText_Plain) | (wraps ? kText_Wrap : kText_Plain);
}

// Enlarged, a line may need more than its enlarged height: every part of it is rounded to pixels.
static double GetLineHeight(CSystemPort& port, const CFont& font)
{
    // A single space is enough to measure one line, so an empty label still gets the height of a
    // line.
    return std::max(port.GetFontMetrics(font).GetLineHeight(),
                    port.MeasureTextBox(" ", font, kLongestLine, kText_Plain).y);
}

CStaticText::CStaticText(CView& enclosingView, const ViewPlacement& placement, const CString& text,
                         const CFont& font, const StaticTextStyle& style)
    : CPane(enclosingView, placement)
    , m_text(text)
    , m_font(font)
    , m_style(style)
{
    // The text colour depends on whether the label is active, so it must be drawn again when that
    // changes.
    SetOption(kView_InvalidOnActivate, true);
    // The mnemonic is read from the localized text, so this has to come first.
    m_text.Localize();
    if (m_style.hotKeyId)
        SetHotKey(m_text.GetMnemonic());
}

void CStaticText::SetText(const CString& text)
{
    m_text = text;
    m_text.Localize();
    // A text with a mnemonic makes a label that has an identifier use its own as the hot key
    // identifier; otherwise the one it had stays. With identifier 7 and hot key identifier 9, a
    // text with a mnemonic leads to 7, one without it keeps 9.
    SetHotKeyId(m_text.GetMnemonic() && GetId() ? GetId() : m_style.hotKeyId);
}

void CStaticText::SetHotKeyId(CObjID id)
{
    // An identifier of 0 takes the hot key away, and through the text flags the mnemonics as well.
    SetHotKey(id ? m_text.GetMnemonic() : 0);
    Change(m_style.hotKeyId, id);
}

// ---- size and look ---------------------------------------------------------------------------------------

uint32_t CStaticText::GetTextFlags() const
{
    return GetLabelFlags(m_style.hotKeyId, Wraps());
}

CPointD CStaticText::GetMinimumSize() const
{
    // The size is measured once and then kept. Without a context the answer is zero, which isn't
    // kept, so that a later call can still measure.
    if (m_minimumSize || !GetContext())
        return m_minimumSize.value_or(CPointD());
    CSystemPort& port = *GetContext();
    CPointD size = {0, GetLineHeight(port, m_font)};
    if (Wraps()) {
        const double width = GetLayoutRect().right - GetLayoutRect().left - 2;
        // The 2 are the margins of 1 that Draw leaves at the left and right. A label 100 wide is
        // measured for lines of 98; with 16 or less left, the width is taken as not settled yet
        // and kLongestLine is used.
        const CPointD box =
            port.MeasureTextBox(m_text, m_font, width > 16 ? width : kLongestLine, GetTextFlags());
        size = {box.x + 2, std::max(box.y, size.y)};
    } else {
        size.x = port.MeasureText(m_text, m_font, GetTextFlags()) + 4;
    }
    m_minimumSize = size;
    return size;
}

void CStaticText::SetWorldScale(float oldScale, float newScale)
{
    CPane::SetWorldScale(oldScale, newScale);
    // Rounding to pixels comes out differently at another scale, so the kept size no longer holds.
    m_minimumSize.reset();
}

uint32_t CStaticText::GetTextColour() const
{
    // A pen set for the label wins over all theme colours. After it, the disabled look goes before
    // the title colour.
    if (HasForegroundPen(IsEnabled()))
        return GetForegroundPen().GetColour();
    ThemeColour colour = kColour_Text;
    if (!IsActive() || !IsEnabled())
        colour = kColour_DisabledText;
    else if ((m_style.options & kStatic_GroupTitle) || dynamic_cast<const CTitleGround*>(GetEnclosingView()))
        colour = kColour_LabelText;
    return CDrawTools::Get().GetColour(colour);
}

void CStaticText::Draw(const CViewRegion& request)
{
    if (HasOption(kView_DrawBuffer))
        CView::Draw(request);
    else
        DrawEnclosingBackground(request);

    const CRectD& bounds = GetBounds();
    CRectD rect = {bounds.left + 1, bounds.top, bounds.right - 1, bounds.bottom};
    const auto* window = GetWindow();
    uint32_t flags = GetTextFlags() | kText_PenColour;
    if (!window || !window->AreAcceleratorCuesShown())
        flags |= kText_HideMnemonics;

    CSystemPort& port = request.port;
    port.SelectPen(CPen(GetTextColour(), 1, 1));
    if (Wraps()) {
        // Wrapped text is neither shortened nor placed by the vertical alignment.
        port.DrawWrappedText(m_text, rect, m_font, m_style.alignX, flags);
        return;
    }
    // On a larger screen than it was laid out for, the line may be a pixel higher than the label. No letter
    // reaches up there, but some reach down.
    if (const double missing = GetLineHeight(port, m_font) - RectHeight(rect); missing > 0 && missing < 1)
        rect.top -= missing;
    // Shortening changes the string, so it is done on a copy and m_text stays whole for a wider
    // label.
    CString line = m_text;
    port.TruncateText(line, m_font, rect.right - rect.left, m_style.trim, flags);
    port.DrawTextInRect(line, rect, m_font, m_style.alignX, m_style.alignY, flags);
}

// ---- the pane that the label serves ----------------------------------------------------------------------

// A pane around the label, else the one that is nearest to it.
CPane* CStaticText::FindServedPane(CObjID id) const
{
    if (!id)
        return nullptr;
    CView* pane = FindAncestorById(id, true);
    // Each round searches a larger surrounding, so the nearest match is found first. If the view
    // found isn't a pane, the answer is null and the search doesn't go on.
    for (const CView* view = GetEnclosingView(); view && !pane; view = view->GetEnclosingView())
        pane = view->FindViewById(id);
    return dynamic_cast<CPane*>(pane);
}

bool CStaticText::TakeTarget()
{
    CPane* target = FindHotKeyTarget();
    if (!target)
        return false;
    if (target != this)
        return target->TakeTarget();
    // A label that is its own hot key target passes the target to the view right after it among
    // its siblings. The order of subviews matters here; behind the last one there is nothing to
    // take it.
    const CView& around = *GetEnclosingView();
    const size_t next = around.IndexOfSubview(this) + 1;
    return next < around.CountSubviews() && around.GetSubview(next)->TakeTarget();
}

bool CStaticText::CanScrubNow() const
{
    // Label and target must both be active and enabled. The cursor and the mouse press ask this
    // same question, so the scrub cursor shows just where a drag can start.
    const CPane* target = FindScrubTarget();
    return IsActive() && IsEnabled() && target && target->IsVisible() && target->IsActive() &&
           target->IsEnabled() && target->CanScrub();
}

void CStaticText::UpdateCursor(const CEventRecord&)
{
    CIconCursor::Get(CanScrubNow() ? kPointer_ScrubNumber : kPointer_Arrow).Set();
}

void CStaticText::PrimaryMouseDown(const CMouseEvent& event)
{
    if (CanScrubNow())
        CViewTracker::Start(*this, event, IsTagged() ? kTrack_Idle : kTrack_NoOptions);
}

// The target may go while it is dragged.
void CStaticText::ScrubTarget(const CEventRecord& event, double delta, uint32_t kind)
{
    if (CPane* target = FindScrubTarget())
        target->Scrub(event, delta, kind);
}

bool CStaticText::TrackBegin(CViewTracker& tracker)
{
    ScrubTarget(tracker.GetCurrentEvent(), 0, kValue_TrackBegin);
    return true;
}

bool CStaticText::TrackStep(CViewTracker& tracker, bool, bool modifiersChanged)
{
    const CEventRecord& event = tracker.GetCurrentEvent();
    // The movement is counted from the previous event, not from the start: positions 100, 103 and
    // 101 give 3 and then -2. Vertical movement alone sends nothing, but a changed modifier key is
    // passed on even with a delta of 0.
    const double delta = event.position.x - tracker.GetPreviousEvent().position.x;
    if (delta != 0 || modifiersChanged)
        ScrubTarget(event, delta, kValue_TrackLive);
    return true;
}

bool CStaticText::TrackIdle(CViewTracker&, double)
{
    if (CPane* target = FindScrubTarget()) {
        // The message names the label as its sender but goes up from the target, so it reaches the
        // target's supervisors.
        CValueMessage message(this, GetId(), kValue_TrackIdle);
        target->PassValueUp(message);
    }
    return true;
}

void CStaticText::TrackEnd(CViewTracker& tracker, bool)
{
    ScrubTarget(tracker.GetCurrentEvent(), 0, kValue_TrackEnd);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CStaticText> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CStaticText")
    {
    }

    void FindDefaultSize(CLayoutContext& context) override
    {
        // Build hands over the raw text and the constructor localizes it, so the text must be
        // localized here too for the size to fit.
        const CString text = context.GetString("text").Localize();
        const CFont font = GetLayoutFont(context, "text_font");
        const bool wraps = GetLayoutStaticOptions(context) & kStatic_Wrap;
        const uint32_t flags = GetLabelFlags(context.GetItemId("hotkey_id"), wraps);
        CSystemPort& port = context.GetMeasuringContext();
        const double lineHeight = GetLineHeight(port, font);
        auto& width = context.geometry.width;
        auto& height = context.geometry.height;

        double textHeight = 0;
        if (!width) {
            if (wraps) {
                const CPointD box = port.MeasureTextBox(text, font, kLongestLine, flags);
                // Cutting off the fraction is made good by the 4: a box of 120.7 gives 124, of
                // which Draw leaves 122 for the text.
                width = std::trunc(box.x) + 4;
                textHeight = std::max(box.y, lineHeight);
            } else {
                width = port.MeasureText(text, font, flags) + 4;
                textHeight = lineHeight;
            }
            *width += context.GetInteger("pad_width");
        }
        if (!height) {
            // With a width from the layout nothing has been measured yet, so wrapped text is
            // measured for that width less the margins. This needs room for more than two of the
            // widest characters: if those are 20 wide, a width of 100 passes the limit of 42,
            // while 40 gets the height of one line.
            if (textHeight == 0 && wraps && *width > 2 * port.GetFontMetrics(font).maximumWidth + 2)
                textHeight = port.MeasureTextBox(text, font, *width - 2, flags).y;
            height = std::max(textHeight, lineHeight) + context.GetInteger("pad_height");
        }
        // The base class comes last, when width and height are filled in.
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        // The older of two spellings isn't assumed: text_align_x counts first, and text_align is
        // used where it is absent.
        const StaticTextStyle style = {
            .alignX = ToTextAlign(context.GetInteger("text_align_x", context.GetInteger("text_align"))),
            .alignY = ToTextLine(context.GetInteger("text_align_y")),
            .trim = static_cast<TextTrim>(context.GetInteger("text_trim")),
            .options = GetLayoutStaticOptions(context),
            .hotKeyId = context.GetItemId("hotkey_id"),
            .scrubId = context.GetItemId("scrub_id"),
        };
        return &MakePane<CStaticText>(parent, GetLayoutPlacement(context, parent), context.GetString("text"),
                                      GetLayoutFont(context, "text_font"), style);
    }
};

static CPaneBuilder<CStaticText> s_staticTextBuilder;

}  // namespace Velmar
