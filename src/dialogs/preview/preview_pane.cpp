#include "dialogs/preview/preview_pane.h"

#include "controls/scroll/panner.h"
#include "controls/scroll/scroller.h"
#include "dialogs/common/dialog.h"
#include "dialogs/preview/own_colors.h"
#include "dialogs/preview/preview_record.h"
#include "drawing/cursor/cursor.h"
#include "drawing/theme/draw_tools.h"
#include "filters/common/preview.h"
#include "filters/common/tiles.h"
#include "foundation/error/exception.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/input_state.h"
#include "foundation/run/process.h"
#include "host/callbacks/tables.h"
#include "host/frame/filter.h"
#include "layout/build/layout_properties.h"
#include "layout/build/pane_builder.h"

#include <algorithm>

namespace Project {

using namespace Velmar;

namespace {

constexpr double kLargestFit = 12;

// The image as large as it is on a screen of that scale at a zoom of 1.
CRectD GetSourceRect(const FilterRecord& record, double scale)
{
    return {0, 0, record.imageSize.h / scale, record.imageSize.v / scale};
}

}  // namespace

class PPreviewPane::CPreviewPanner : public CPanner {
public:
    CPreviewPanner(PPreviewPane& pane, const CMouseEvent& event)
        : CPanner(pane, event)
        , m_pane(pane)
    {
        SetPanning(true);
    }

protected:
    void OnFinish() override { SetPanning(false); }

private:
    void SetPanning(bool isPanning)
    {
        m_pane.m_isPanning = isPanning;
        m_pane.InvalidateVisible();
    }

    PPreviewPane& m_pane;
};

PPreviewPane::PPreviewPane(CView& enclosingView, const ViewPlacement& placement, PDialog& dialog,
                           FilterRecord& record, const ZoomRange& range, double cushion)
    : CZoomPane(enclosingView, placement, {.source = GetSourceRect(record, enclosingView.GetScaleFactor())},
                1, range, cushion)
    , m_dialog(dialog)
    , m_record(record)
    , m_image(dialog, record)
{
}

// Where the image is too large to fit, the filter's area is in the middle.
void PPreviewPane::Initialize()
{
    FitInView();
    const Rect16& area = m_record.filterRect;
    const double halfScale = GetScaleFactor() * 2;
    const CPointD middle = {(area.left + area.right) / halfScale, (area.top + area.bottom) / halfScale};
    ScrollTo(GetScrollPosition() + SourceToView(middle) - GetCentre(GetBounds()), true, false);
}

void PPreviewPane::Refresh()
{
    m_image.Invalidate();
    InvalidateVisible();
}

void PPreviewPane::BecomeTargetIfEnabled()
{
    if (IsTargetable())
        BecomeTarget(false);
}

// ---- pictures that the dialog paints ---------------------------------------------------------------------

// There is no image to zoom or to scroll: the pane is all content.
void PPreviewPane::ShowAllOfPane()
{
    const CPointD size = GetBoundsSize();
    SetScale({.source = {0, 0, size.x, size.y}});
}

void PPreviewPane::FitRecordToArea(int32_t width, int32_t height)
{
    m_isFixed = true;
    StoreZoom(1);
    ShowAllOfPane();
    if (!IsPresent(m_record.advanceState))
        return;
    ChooseProxyFactor(m_record.filterRect, m_record.inRect, m_record.inputRate, GetScaleFactor(), width,
                      height);
    m_record.maskRate = m_record.inputRate;
    m_record.outRect = m_record.inRect;
    m_record.inRect = GrowRect(m_record.outRect, m_dialog.GetPreviewNeeds().margins);
    AskForMask(m_record);
    m_failure = m_record.advanceState();
}

CRectD PPreviewPane::DrawHostProxy(const CViewRegion& request, Pixels pixels) const
{
    const bool isInput = pixels == Pixels::Input;
    const Rect16& area = isInput ? m_record.inRect : m_record.outRect;
    HostPixels shown = {
        .data = isInput ? m_record.inData : m_record.outData,
        .rows = area.bottom - area.top,
        .columns = area.right - area.left,
        .rowBytes = isInput ? m_record.inRowBytes : m_record.outRowBytes,
        .planes = isInput ? m_record.inHiPlane - m_record.inLoPlane + 1
                          : m_record.outHiPlane - m_record.outLoPlane + 1,
        .selection = m_record.isFloating && m_record.haveMask ? m_record.maskData : nullptr,
    };
    const double scale = GetScaleFactor();
    const CPointD size = {shown.columns / scale, shown.rows / scale};
    const CPointD room = GetBoundsSize() - size;
    const CPointD corner = TopLeft(GetBounds()) + CPointD{std::floor(room.x / 2), std::floor(room.y / 2)};
    const CRectD place = RectFromCorners(corner, corner + size);

    const bool showsTransparency = m_dialog.GetPreviewNeeds().showsTransparency;
    // Where the document protects it, the filter's output has no plane for it.
    if (!isInput && showsTransparency && !m_record.isFloating && m_record.inTransparencyMask &&
        !m_record.outTransparencyMask)
        shown.transparency = m_record.inData + m_record.inLayerPlanes * m_record.depth / 8;
    WorkBuffer<char> colors;
    const ResultCode failure =
        m_failure ? m_failure : CopyOwnColors(m_record, showsTransparency, shown, colors);
    CBRVRegion around = request.region;
    if (!failure)
        around.Subtract(CBRVRegion(place));
    const CBrush background = GetBackgroundBrush();
    request.port.DrawRegion(around, &background);
    if (!failure)
        DisplayHostPixels(m_record, shown, showsTransparency, request.port, corner);
    else if (failure == kOutOfMemory)
        DrawNotice(request);
    return place;
}

// ---- zooming ---------------------------------------------------------------------------------------------

void PPreviewPane::ZoomIn()
{
    if (CanZoomIn())
        CZoomPane::ZoomIn();
}

void PPreviewPane::ZoomOut()
{
    if (CanZoomOut())
        CZoomPane::ZoomOut();
}

void PPreviewPane::FitInView()
{
    if (m_isFixed)
        return;
    const double zoom = std::min(GetFitZoom(), kLargestFit);
    const auto steps = GetZoomSteps();
    const auto next = std::ranges::upper_bound(steps, zoom);
    SetZoom(zoom > GetMinimumZoom() && next > steps.begin() ? next[-1] : zoom);
}

void PPreviewPane::ShowActualPixels()
{
    if (!m_isFixed)
        SetZoom(1);
}

// Up to 1 the reciprocals of whole numbers, above it whole numbers: each pixel shows as one or as a square.
std::span<const double> PPreviewPane::GetZoomSteps() const
{
    static constexpr double kSteps[] = {0.001, 0.005, 0.01, 0.025, 0.0625, 0.125, 0.25, 1.0 / 3, 0.5,
                                        1,     2,     3,    4,     6,      8,     10,   12,      16};
    return kSteps;
}

void PPreviewPane::ZoomChanged()
{
    m_dialog.PreviewZoomChanged();
}

void PPreviewPane::FrameChanged(const CRectD& delta)
{
    CZoomPane::FrameChanged(delta);
    if (m_isFixed)
        ShowAllOfPane();
}

// The image keeps its size on the desk, as far as a step of the zoom comes near it.
void PPreviewPane::SetWorldScale(float oldScale, float newScale)
{
    CZoomPane::SetWorldScale(oldScale, newScale);
    if (oldScale == newScale)
        return;
    if (!m_isFixed) {
        const double wanted = std::clamp(GetZoom() * newScale / oldScale, GetMinimumZoom(), GetMaximumZoom());
        const auto isNearer = [&](double a, double b) { return Abs(a - wanted) < Abs(b - wanted); };
        const auto steps = GetZoomSteps();
        const double zoom = *std::min_element(steps.rbegin(), steps.rend(), isNearer);
        StoreZoom(zoom);
        SetScale({.source = GetSourceRect(m_record, newScale), .scale = {zoom, zoom}});
        UpdateZoomLimits();
        ZoomChanged();
    }
    m_dialog.PreviewScaleChanged();
}

// ---- drawing ---------------------------------------------------------------------------------------------

int32_t PPreviewPane::GetReduction() const
{
    return GetZoom() < 1 ? TruncateToInt32(RoundHalfAwayFromZero(1 / GetZoom())) : 1;
}

CRectD PPreviewPane::GetRenderRect() const
{
    const double reduction = GetReduction();
    return {0, 0, m_record.imageSize.h / reduction, m_record.imageSize.v / reduction};
}

PreviewArea PPreviewPane::GetVisibleArea() const
{
    const CRectD pixels = RenderCoverage(IntersectRects(GetLayoutRect(), GetBounds())).source;
    return {.pixels = {TruncateToInt32(std::floor(pixels.top)), TruncateToInt32(std::floor(pixels.left)),
                       TruncateToInt32(std::ceil(pixels.bottom)), TruncateToInt32(std::ceil(pixels.right))},
            .reduction = GetReduction(),
            .magnification = GetZoom() < 1 ? 1 : TruncateToInt32(GetZoom())};
}

void PPreviewPane::DrawContentArea(const CViewRegion& request)
{
    // What the filter would compute, nobody sees; or there are no pixels to be had.
    if (m_dialog.IsCancelled() || !IsPresent(m_record.advanceState)) {
        CZoomPane::DrawContentArea(request);
        return;
    }
    if (m_dialog.DrawPreview(request))
        return;

    const PreviewArea area = GetVisibleArea();
    ResultCode result = m_failure;
    if (!result) {
        result = m_image.Update(area, m_isPanning);
        if (result != kUserCancelled)  // he has something else to do first; the next drawing catches up
            m_failure = result;
    }
    if (!m_failure && m_image.Shows(area)) {
        const CPointD corner = {static_cast<double>(area.pixels.left), static_cast<double>(area.pixels.top)};
        m_image.Draw(request.port, RenderToViewPoint(corner));
        return;
    }
    CZoomPane::DrawContentArea(request);
    if (m_failure == kOutOfMemory)
        DrawNotice(request);
}

void PPreviewPane::DrawNotice(const CViewRegion& request) const
{
    const CPen white(kColour_White, 1, 1);
    request.port.DrawRegion(CBRVRegion(IntersectRects(GetLayoutRect(), GetBounds())), nullptr, &white);
    CString notice;
    for (const char* word : {"$$$/TarvikPlugin/Shared/Insufficient=Insufficient",
                             "$$$/TarvikPlugin/Shared/free=free", "$$$/TarvikPlugin/Shared/memory=memory."}) {
        if (!notice.IsEmpty())
            notice += " ";
        notice += CString(word).Localize();
    }
    request.port.DrawTextInRect(notice, GetBounds(), CDrawTools::Get().GetFont(kFont_System),
                                TextAlign::Centre, TextLine::Centre, kText_PenColour);
}

// The notice stands still, and so does the pattern behind transparent pixels.
bool PPreviewPane::MoveForScroll(double, double)
{
    return m_failure || m_record.inTransparencyMask || GetZoom() > 1;
}

// ---- the pointer -----------------------------------------------------------------------------------------

void PPreviewPane::PrimaryMouseDown(const CMouseEvent& event)
{
    if (m_dialog.PreviewMouseDown(event) || m_isFixed)
        return;
    const bool isAltHeld = event.modifiers & kModifier_Alt;
    const bool isCommandHeld = event.modifiers & kModifier_Command;
    if (isAltHeld && (CanZoomOut() || !isCommandHeld))
        CZoomPane::ZoomOut(ViewToSource(event.position));
    else if (isCommandHeld && !isAltHeld && CanZoomIn())
        CZoomPane::ZoomIn(ViewToSource(event.position));
    else
        Pan(event);
}

void PPreviewPane::Pan(const CMouseEvent& event)
{
    CIconCursor::Get(kPointer_ClosedHand).Set();
    CTracker::Start(std::make_shared<CPreviewPanner>(*this, event));
}

void PPreviewPane::ContextMouseDown(const CMouseEvent& event)
{
    constexpr double kMenuDistance = 4;  // so that the release chooses nothing
    CMenu& menu = m_dialog.GetZoomMenu();
    if (m_dialog.PreviewMouseDown(event) || m_isFixed || menu.ClosedSince(event.time))
        return;
    CMouseEvent place = event;
    place.position = ViewToPortPoint(event.position + CPointD{kMenuDistance, 0});
    menu.Popup(this, place);
}

// With the keys that zoom, or where the host's wheel zooms always.
bool PPreviewPane::WheelHook(const CEventRecord& event, int32_t axis, int32_t amount)
{
    auto* process = CProcess::Current();
    const bool zooms = event.modifiers & kModifier_Alt || (process && process->ZoomsWithScrollWheel());
    if (!zooms || !IsEnabled() || !IsActive())
        return CScrollPane::WheelHook(event, axis, amount);
    if (amount > 0)
        ZoomOut();
    else if (amount < 0)
        ZoomIn();
    return true;
}

void PPreviewPane::UpdateCursor(const CEventRecord& event)
{
    if (m_isPanning || m_dialog.SetPreviewCursor())
        return;
    const auto choose = [&] {
        if (m_isFixed)
            return kPointer_Arrow;
        if (event.modifiers & kModifier_Alt)
            return CanZoomOut() ? kPointer_ZoomOut : kPointer_Zoom;
        if (event.modifiers & kModifier_Command)
            return CanZoomIn() ? kPointer_ZoomIn : kPointer_Zoom;
        return kPointer_OpenHand;
    };
    CIconCursor::Get(choose()).Set();
}

}  // namespace Project

namespace Velmar {

template <>
class CPaneBuilder<Project::PPreviewPane> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("PPreviewPane")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        auto* dialog = dynamic_cast<Project::PDialog*>(parent.GetWindow());
        const auto* filter = CLumenoFilter::Current();
        if (!dialog || !filter)
            throw CError("$$$/Project/Preview/NoFilter=A preview can only be in the dialog of a filter.");
        return &MakePane<Project::PPreviewPane>(parent, GetLayoutPlacement(context, parent), *dialog,
                                                *filter->GetRecord(), GetLayoutZoomRange(context),
                                                context.GetDouble("fit_in_view_cushion"));
    }
};
static CPaneBuilder<Project::PPreviewPane> s_previewPaneBuilder;

// Layouts call the scroller around a preview so.
static CPaneBuilder<CScroller> s_previewScrollerBuilder("PPreviewScroller");

}  // namespace Velmar
