/*
 * Shows a row of tabs above a set of panes and switches between them by a click. Each pane tells
 * its frame when its title or icon changes; the frame then drops its placement, and PlaceTabs
 * works it out again when it is next needed. Drawing, hit testing and tab rectangles share the
 * lists m_tabs and m_places, so PlaceTabs has to run before these are read. A click goes through
 * PrimaryMouseDown to SelectTab, which shows the pane and then reports it to the supervisors. The
 * builders at the end create both classes from layout texts.
 */
#include "sheets/tabs/tabbed_frame.h"

#include "drawing/theme/draw_tools.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/messenger_watch.h"
#include "foundation/run/process.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"
#include "windows/track/view_tracker.h"
#include "windows/view/context.h"

#include <algorithm>
#include <vector>

namespace Velmar {

namespace {

constexpr double kBorder = 1;

// The bar of icons: their row, and below it the caption.
constexpr double kIconRowHeight = 25;
// Serves as the wanted width and as the minimum, so icon tabs aren't to become narrower when room
// is short.
constexpr double kIconTabWidth = 22;

constexpr uint32_t kIconBarLine = 0x505050;
constexpr uint32_t kIconBarCaption = 0x202020;
// For the lines as well as the caption, when the frame is disabled or inactive.
constexpr uint32_t kInactiveIconBar = 0x808080;

}  // namespace

// ---- the panes behind the tabs ---------------------------------------------------------------------------

CTabbedPane::CTabbedPane(CView& enclosingView, const ViewPlacement& placement, const CString& title,
                         const CStateIcon& icon)
    : CCasePane(enclosingView, placement, title)
    , m_icon(icon)
    , m_titleTip(*this, {}, kTip_Always)
{
    TabChanged();
}

// The frame's m_tabs holds a plain pointer to this pane. Dropping the placement makes PlaceTabs
// gather the list anew, even if a later pane should get the same address.
CTabbedPane::~CTabbedPane()
{
    TabChanged();
}

void CTabbedPane::SetTitle(const CString& title)
{
    CCasePane::SetTitle(title);
    TabChanged();
}

void CTabbedPane::SetIcon(const CStateIcon& icon)
{
    m_icon = icon;
    TabChanged();
}

// Does nothing if the pane lies in another kind of view.
void CTabbedPane::TabChanged()
{
    if (auto* frame = dynamic_cast<CTabbedFrame*>(GetEnclosingView()))
        frame->InvalidateLayout();
}

// A tip of the pane's own for its present state goes first; the fallback takes its text from
// GetTipText, so it follows the title.
const CTip& CTabbedPane::GetTabTip() const
{
    const CTip* tip = FindTip(IsEnabled() ? kTip_Enabled : kTip_Disabled, kTip_Always);
    return tip ? *tip : m_titleTip;
}

CRectD CTabbedPane::GetTipRect(const CTip& tip) const
{
    auto* frame = dynamic_cast<CTabbedFrame*>(GetEnclosingView());
    if (!frame)
        return CCasePane::GetTipRect(tip);
    // The frame gives the rectangle in its own coordinates, the tip needs those of the pane. With
    // the pane's origin at (2, 20), a tab at (50, 1) comes out at (48, -19), above the pane.
    return MoveRect(frame->GetTabRect(*this), -GetOriginInParent());
}

// ---- the frame -------------------------------------------------------------------------------------------

CTabbedFrame::CTabbedFrame(CView& enclosingView, const ViewPlacement& placement, CObjID firstPane,
                           TabStyle style, const TabFonts& fonts)
    : CSwitchPane(enclosingView, placement, firstPane)
    , m_style(style)
    , m_fonts(fonts)
    , m_barHeight(GetBarHeight(style, *GetContext(), fonts.selected))
    , m_menuButton(*this)
{
    SetOption(kView_DrawBuffer, true);
}

// Static, because the layout builder needs the height before there is a frame. With icons, a font
// height of 14.6 gives 14 + 30 = 44: 25 for the icons, 18 for the caption and 1 for the line below
// it.
double CTabbedFrame::GetBarHeight(TabStyle style, CSystemPort& port, const CFont& selectedFont)
{
    if (style == TabStyle::Icons)
        return Floor(port.GetFontMetrics(selectedFont).GetHeight()) + 30;
    return CProcess::Current()->GetLgtbSetting() ? 28 : 18;
}

CRectD CTabbedFrame::GetFrameInside() const
{
    return GrowRect(GetLayoutRect(), -kBorder);
}

CRectD CTabbedFrame::GetBarRect() const
{
    CRectD bar = GetFrameInside();
    bar.bottom = bar.top + m_barHeight;
    return bar;
}

// Has to agree with the margins in FindDefaultSize. In a frame of 200 by 100 with a bar of 18, the
// border leaves 1 to 199 across, the bar ends at 19, and one more unit on each side gives left 2,
// top 20, right 198, bottom 98.
CRectD CTabbedFrame::GetInteriorRect(uint32_t) const
{
    CRectD inside = GetFrameInside();
    inside.top += m_barHeight;
    return GrowRect(inside, -1);
}

CRectD CTabbedFrame::GetMenuButtonRect() const
{
    CRectD button = GetBarRect();
    button.left = button.right - CTabMenuButton::kWidth;
    // In the icon style the button shares the row of the caption and leaves out the line below it.
    if (m_style == TabStyle::Icons) {
        button.top += kIconRowHeight;
        button.bottom -= 1;
    }
    return button;
}

// A brush set for the frame goes first. The current tab and the body both paint with the result,
// so that they look like one piece.
CBrush CTabbedFrame::GetBackgroundBrush(CPointD* origin) const
{
    if (HasBackgroundBrush(IsEnabled()))
        return CSwitchPane::GetBackgroundBrush(origin);
    if (origin)
        *origin = {};
    return CDrawTools::Get().GetBrush(kBrush_FrontTab);
}

// ---- the tabs --------------------------------------------------------------------------------------------

std::vector<CTabbedPane*> CTabbedFrame::GetTabs() const
{
    std::vector<CTabbedPane*> tabs;
    // Case numbers begin with 1. Cases that aren't tabbed panes, or are out of the bar, get no
    // tab.
    for (uint32_t number = 1; number <= CountCases(); ++number) {
        auto* tab = dynamic_cast<CTabbedPane*>(GetCase(number));
        if (tab && tab->IsInBar())
            tabs.push_back(tab);
    }
    return tabs;
}

void CTabbedFrame::PlaceTabs()
{
    auto tabs = GetTabs();
    const CRectD inside = GetFrameInside();
    // The comparison notices other tabs and another frame size, but not a new title, icon or font.
    // For those InvalidateLayout has to clear m_placedIn.
    if (tabs == m_tabs && inside == m_placedIn)
        return;
    m_tabs = std::move(tabs);
    m_placedIn = inside;

    CRectD row = GetBarRect();
    // From the last row of the bar down to the border; the minimum keeps it from turning over when
    // the frame is lower than its bar.
    const CRectD band = {row.left, std::min(row.bottom - 1, inside.bottom), row.right, inside.bottom};
    if (m_style == TabStyle::Icons) {
        const std::vector<double> widths(m_tabs.size(), kIconTabWidth);
        // Insets of 2 at the sides and 1 at the top leave room for the ground that DrawIconTab
        // paints around the current tab.
        row = {row.left + 2, row.top + 1, row.right - 2, row.top + kIconRowHeight};
        m_places = Velmar::PlaceTabs(
            row, widths,
            {.minimumWidth = kIconTabWidth, .sliver = 10, .gap = 2, .reach = {-2, 0, 2, 0}, .band = band});
        return;
    }
    std::vector<double> widths;
    // Measured in the font of the current tab for all of them, so that the widths don't change
    // with the selection. The bar's height is added as a margin: a title of 60 in a bar of 18
    // gives 78.
    for (const auto* tab : m_tabs)
        widths.push_back(GetContext()->MeasureText(tab->GetTitle(), m_fonts.selected) + m_barHeight);
    m_places = Velmar::PlaceTabs(
        row, widths, {.minimumWidth = m_barHeight + 6, .sliver = 8, .reach = {-1, 0, -6, 0}, .band = band});
}

// An index into m_tabs, so only right after PlaceTabs. It is kNoTab when no pane shows, or when
// the current one is out of the bar.
size_t CTabbedFrame::FindCurrentTab() const
{
    const auto found = std::ranges::find(m_tabs, GetCurrentTab());
    return found == m_tabs.end() ? kNoTab : static_cast<size_t>(found - m_tabs.begin());
}

CRectD CTabbedFrame::GetTabRect(const CTabbedPane& tab)
{
    PlaceTabs();
    const auto found = std::ranges::find(m_tabs, &tab);
    return found == m_tabs.end() ? CRectD() : m_places[static_cast<size_t>(found - m_tabs.begin())].rect;
}

void CTabbedFrame::SelectTab(CObjID id)
{
    if (id == GetCurrentCaseId())
        return;
    ShowCaseById(id);
    // Sent after the switch, so that supervisors find the new pane in place. They may delete the
    // frame in answer, so nothing here touches it afterwards.
    CValueMessage message(this, GetId(), kValue_Committed);
    PassValueUp(message);
}

void CTabbedFrame::SetTabInBar(CTabbedPane& tab, bool inBar)
{
    if (tab.m_isInBar == inBar)
        return;
    // Gathered before the flag changes, as the tab must still be in the list for its neighbour to
    // be found.
    const auto tabs = GetTabs();
    const bool isCurrent = &tab == GetCurrentTab();
    tab.m_isInBar = inBar;
    // No InvalidateLayout is needed: PlaceTabs sees that the list of tabs differs.
    Invalidate();
    if (inBar)
        return;
    tab.Hide();
    if (!isCurrent)
        return;
    const auto place = std::ranges::find(tabs, &tab);
    // The left neighbour follows, for the first tab the right one. Of A, B and C, taking out B
    // shows A, and taking out A shows B. If it was the only tab, the result is the end of the
    // list, and an empty id is selected.
    const auto neighbour = place == tabs.begin() ? place + 1 : place - 1;
    SelectTab(neighbour == tabs.end() ? CObjID() : (*neighbour)->GetId());
}

void CTabbedFrame::SetFonts(const TabFonts& fonts)
{
    m_fonts = fonts;
    InvalidateLayout();
}

void CTabbedFrame::InvalidateLayout()
{
    m_placedIn = {};
    Invalidate();
}

// ---- the pointer -----------------------------------------------------------------------------------------

CTabbedPane* CTabbedFrame::FindTabUnder(const CPointD& point)
{
    PlaceTabs();
    CRectD row = GetBarRect();
    // The regions of the tabs reach down over the whole body, so the point is first held to the
    // row itself. The last row of the bar is left out, and with icons the caption too.
    row.bottom = m_style == TabStyle::Icons ? row.top + kIconRowHeight - 1 : row.bottom - 1;
    const size_t index =
        CBRVRegion(row).ContainsPoint(point) ? FindTabAt(m_places, FindCurrentTab(), point) : kNoTab;
    return index == kNoTab ? nullptr : m_tabs[index];
}

CMenu* CTabbedFrame::GetCurrentMenu() const
{
    const auto* tab = GetCurrentTab();
    return tab && tab->IsInBar() ? tab->GetMenu() : nullptr;
}

void CTabbedFrame::SetHotTab(const CTabbedPane* tab)
{
    // Pointer moves come often; without this each of them would redraw the bar.
    if (m_hotTab == tab)
        return;
    m_hotTab = tab;
    if (IsVisible())
        InvalidateRegion(CBRVRegion(GetBarRect()));
}

void CTabbedFrame::MouseMoved(const CEventRecord& event)
{
    SetHotTab(FindTabUnder(event.position));
    m_menuButton.PointerMoved(GetMenuButtonRect(), GetCurrentMenu(), event.position);
}

void CTabbedFrame::MouseExit()
{
    SetHotTab(nullptr);
    m_menuButton.PointerLeft(GetMenuButtonRect());
}

// The titles say by themselves what the tips of the icons do.
void CTabbedFrame::ShowTip(const CEventRecord& event)
{
    const auto* tab = m_style == TabStyle::Icons ? FindTabUnder(event.position) : nullptr;
    CTip::Activate(tab ? &tab->GetTabTip() : nullptr);
}

void CTabbedFrame::PrimaryMouseDown(const CMouseEvent& event)
{
    if (!IsEnabled() || !IsActive() || !CBRVRegion(GetBarRect()).ContainsPoint(event.position))
        return;
    auto* current = GetCurrentTab();
    // The button is asked before the tabs, as it is drawn on top of them at the end of the bar.
    if (current && m_menuButton.Press(GetMenuButtonRect(), GetCurrentMenu(), *current, event))
        return;
    PlaceTabs();
    const size_t index = FindTabAt(m_places, FindCurrentTab(), event.position);
    if (index == kNoTab)
        return;
    // Kept until TrackFinish; the icon of this tab is drawn pressed meanwhile.
    m_pressedTab = m_tabs[index];
    InvalidateVisible();
    // SelectTab sends a message whose receivers may delete this frame, and tracking must not start
    // on one that is gone.
    const CMessengerWatch self(*this);
    SelectTab(m_tabs[index]->GetId());
    if (self.IsThere())
        CViewTracker::Start(*this, event);
}

void CTabbedFrame::TrackFinish(CViewTracker&)
{
    m_pressedTab = nullptr;
    InvalidateVisible();
}

// ---- look ------------------------------------------------------------------------------------------------

void CTabbedFrame::Draw(const CViewRegion& request)
{
    // The methods for the bar and the body read m_tabs and m_places without placing the tabs
    // themselves.
    PlaceTabs();
    CSystemPort& port = request.port;
    const CBrush line(CDrawTools::Get().GetColour(kColour_TabLine));
    port.DrawFrameBand(GetLayoutRect(), {kBorder, kBorder, kBorder, kBorder}, line, false);

    const CRectD bar = GetBarRect();
    if (request.region.IntersectsRect(bar))
        m_style == TabStyle::Icons ? DrawIconBar(port) : DrawTitleBar(port);
    const CRectD body = {bar.left, bar.bottom, bar.right, GetFrameInside().bottom};
    if (request.region.IntersectsRect(body))
        DrawBody(port, body);
}

void CTabbedFrame::DrawBody(CSystemPort& port, const CRectD& body)
{
    CBrush brush = GetBackgroundBrush();
    // Without a current tab there is no pane for the body to join, so it takes a colour of the
    // bar, which depends on whether there are tabs at all.
    if (FindCurrentTab() == kNoTab)
        brush = CDrawTools::Get().GetBrush(m_tabs.empty() ? kBrush_EmptyTabBar : kBrush_TabBar);
    port.DrawRect(body, &brush);
}

void CTabbedFrame::DrawTitleBar(CSystemPort& port)
{
    const CBrush& ground = CDrawTools::Get().GetBrush(kBrush_EmptyTabBar);
    const CRectD bar = GetBarRect();
    port.DrawRect(bar, &ground);
    const size_t current = FindCurrentTab();
    // From the deepest to the current one, as each tab paints over those before it.
    for (const size_t index : GetTabDrawingOrder(m_tabs.size(), current))
        DrawTitleTab(port, index, index == current);
    // The tabs have painted over the last row of the bar, too. With no current tab to join the
    // body, that row gets the colour of the empty bar back.
    if (current == kNoTab)
        port.DrawRect({bar.left, bar.bottom - 1, bar.right, bar.bottom}, &ground);
    else if (GetCurrentMenu())
        m_menuButton.Draw(port, GetMenuButtonRect(), CDrawTools::Get().GetBrush(kBrush_FrontTab));
}

void CTabbedFrame::DrawTitleTab(CSystemPort& port, size_t index, bool isCurrent)
{
    CDrawTools& tools = CDrawTools::Get();
    const CRectD& tab = m_places[index].rect;
    const CBrush ground = isCurrent ? GetBackgroundBrush() : tools.GetBrush(kBrush_EmptyTabBar);
    port.DrawRect(tab, &ground);
    if (isCurrent) {
        // The row between the bar and the pane belongs to the pane.
        const CRectD bar = GetBarRect();
        const double end = bar.right - (GetCurrentMenu() ? CTabMenuButton::kShapeWidth : 0);
        const CBrush& behind = HasBackgroundBrush(IsEnabled()) ? ground : tools.GetBrush(kBrush_EmptyTabBar);
        port.DrawRect({bar.left, tab.bottom - 1, tab.left, tab.bottom}, &ground);
        port.DrawRect({tab.right, tab.bottom - 1, end, tab.bottom}, &behind);
    }
    const CBrush line(tools.GetColour(kColour_TabLine));
    port.DrawRect({tab.right - 1, tab.top, tab.right, tab.bottom}, &line);

    const CFont& font = isCurrent ? m_fonts.selected : m_fonts.label;
    // A copy, as it is cut to the width of the tab. When room is short, the tab may be narrower
    // than its title.
    CString title = m_tabs[index]->GetTitle();
    port.TruncateText(title, font, RectWidth(tab) - 2, TextTrim::End);
    port.SelectBrush(tools.GetBrush(isCurrent ? kBrush_FrontTabText : kBrush_BackTabText));
    port.DrawTextInRect(title, tab, font, TextAlign::Centre, TextLine::Centre, kText_BrushColour);
}

void CTabbedFrame::DrawIconBar(CSystemPort& port)
{
    CDrawTools& tools = CDrawTools::Get();
    const CRectD bar = GetBarRect();
    const CRectD icons = {bar.left, bar.top, bar.right, bar.top + kIconRowHeight};
    CRectD caption = {bar.left, icons.bottom, bar.right, bar.bottom - 1};
    const bool isActive = IsEnabled() && IsActive();
    port.DrawRect(bar, &tools.GetBrush(kBrush_FrontTab));
    port.DrawPicture(tools.GetPicture(isActive ? kPicture_IconTabFillTop : kPicture_IconTabFillTopFront),
                     icons);
    port.DrawPicture(tools.GetPicture(isActive ? kPicture_IconTabFillBottom : kPicture_IconTabFillTopFront),
                     caption);
    const CPen line(isActive ? kIconBarLine : kInactiveIconBar, 1, 1);
    // One line in the last row of the icons, one just below the caption. The tabs come later, so
    // that the ground of the current one can cover the upper line.
    for (const double y : {icons.bottom - 1, caption.bottom})
        port.DrawLine({bar.left, y}, {bar.right - 1, y}, line);

    const size_t current = FindCurrentTab();
    for (const size_t index : GetTabDrawingOrder(m_tabs.size(), current))
        DrawIconTab(port, index, index == current);
    // The index is used for m_tabs below, where kNoTab would be out of range.
    if (current == kNoTab)
        return;
    const uint32_t captionColour = isActive ? kIconBarCaption : kInactiveIconBar;
    if (GetCurrentMenu()) {
        const CRectD button = GetMenuButtonRect();
        const CPicture& flyout = m_menuButton.GetPictureOf(tools.GetIcon(kIcon_IconTabFlyout));
        // The bar is light whatever the theme is, so its sign is as dark as the caption.
        port.DrawPictureMask(flyout,
                             AnchoredRect(GetCentre(button), flyout.GetWidth(), flyout.GetHeight(), 0.5, 0.5),
                             CBrush(captionColour));
        // The title is centred in what the button leaves of the row.
        caption.right = button.left;
    }
    CString title = m_tabs[current]->GetTitle();
    port.TruncateText(title, m_fonts.selected, RectWidth(caption) - 4, TextTrim::End);
    port.SelectPen(CPen(captionColour, 1, 1));
    port.DrawTextInRect(title, caption, m_fonts.selected, TextAlign::Centre, TextLine::Centre,
                        kText_PenColour);
}

void CTabbedFrame::DrawIconTab(CSystemPort& port, size_t index, bool isCurrent)
{
    CDrawTools& tools = CDrawTools::Get();
    const CTabbedPane* tab = m_tabs[index];
    const CRectD& place = m_places[index].rect;
    const CRectD box = {place.left, place.top, place.right, place.bottom - 2};
    if (isCurrent) {
        // Covers the gap of 2 on both sides and the inset at the top, so for the first tab it
        // begins right at the edge of the bar.
        const CRectD around = {place.left - 2, place.top - 1, place.right + 2, place.bottom};
        const CBrush ground = GetBackgroundBrush();
        port.DrawRect(around, &ground);
        // The picture would hide a background that was set for the frame.
        if (!HasBackgroundBrush(IsEnabled()))
            port.DrawPicture(tools.GetPicture(kPicture_IconTabFillTopFront), around);
    }
    port.DrawPicture(tools.GetIcon(kIcon_IconTabBox).GetPictureFor(IsEnabled(), IsActive(), isCurrent, false),
                     box);
    // The box shows whether the tab is the current one, the icon whether it is pressed or under
    // the pointer.
    port.DrawPictureAt(
        tab->GetIcon().GetPictureFor(IsEnabled(), IsActive(), tab == m_pressedTab, tab == m_hotTab),
        GetCentre(box), 0.5, 0.5);
}

// ---- in layout texts -------------------------------------------------------------------------------------

template <>
class CPaneBuilder<CTabbedPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CTabbedPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CTabbedPane>(parent, GetLayoutPlacement(context, parent), context.GetString("title"),
                                      context.GetIcon("icon"));
    }
};

template <>
class CPaneBuilder<CTabbedFrame> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CTabbedFrame")
    {
    }

    // Leaves room for the bar and the border.
    void FindDefaultSize(CLayoutContext& context) override
    {
        // Values in the layout go first; these only fill in what is missing. For a bar of 18 the
        // height becomes 22 and the margins 2, 20, 2 and 2, which leaves no room for contents but
        // agrees with GetInteriorRect.
        const double barHeight = CTabbedFrame::GetBarHeight(
            GetLayoutStyle(context), context.GetMeasuringContext(), GetLayoutFonts(context).selected);
        auto& geometry = context.geometry;
        geometry.width = geometry.width.value_or(4);
        geometry.height = geometry.height.value_or(barHeight + 4);
        auto& margin = geometry.margin;
        margin.left = margin.GetLeft(2);
        margin.top = margin.GetTop(barHeight + 2);
        margin.right = margin.GetRight(2);
        margin.bottom = margin.GetBottom(2);
        // Comes last, so that the base class finds the size and margins already filled in.
        CPaneBuilder<CPane>::FindDefaultSize(context);
    }

    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CTabbedFrame>(parent, GetLayoutPlacement(context, parent),
                                       context.GetItemId("case_id"), GetLayoutStyle(context),
                                       GetLayoutFonts(context));
    }

private:
    static TabStyle GetLayoutStyle(const CLayoutContext& context)
    {
        // The number isn't checked. The frame only asks whether the style is Icons, so any value
        // but 1 acts like Titles.
        return static_cast<TabStyle>(context.GetInteger("tab_style"));
    }
    static TabFonts GetLayoutFonts(const CLayoutContext& context)
    {
        return {.label = GetLayoutFont(context, "label_font"),
                .selected = GetLayoutFont(context, "bold_label_font", kFont_UIBold)};
    }
};

static CPaneBuilder<CTabbedPane> s_tabbedPaneBuilder;
static CPaneBuilder<CTabbedFrame> s_tabbedFrameBuilder;

}  // namespace Velmar
