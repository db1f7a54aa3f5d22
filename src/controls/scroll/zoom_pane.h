#pragma once
// A scale pane with one zoom for both axes, as previews have it. It zooms along a ladder of steps: by clicks
// and the wheel with the modifier keys, or to a rectangle that is dragged with the command key. With the
// space bar held, the content is dragged.

#include "controls/scroll/scale_pane.h"

#include <span>

namespace Velmar {

struct ZoomRange {
    double minimum = 0.0625;
    double maximum = 16;
};

ZoomRange GetLayoutZoomRange(const CLayoutContext& context);

class CZoomPane : public CScalePane {
public:
    // The range is narrowed so that the source neither vanishes nor outgrows the view's coordinates.
    CZoomPane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale, double zoom = 1,
              const ZoomRange& range = {}, double cushion = 0);
    ~CZoomPane() override;

    double GetZoom() const { return m_zoom; }
    double GetMinimumZoom() const { return m_range.minimum; }
    double GetMaximumZoom() const { return m_range.maximum; }

    // The anchor, a point of the source, comes to the middle of the pane; without one the middle stays.
    void SetZoom(double zoom, const std::optional<CPointD>& anchor = {});
    void ZoomIn(const std::optional<CPointD>& anchor = {});
    void ZoomOut(const std::optional<CPointD>& anchor = {});
    // The rectangle, in view coordinates, fills the pane. With the limit, nothing happens when that would
    // take a zoom above 1.
    void ZoomToRect(const CRectD& rect, bool limitToActual = false);
    void ZoomToFit(bool limitToActual = false) { ZoomToRect(GetLayoutRect(), limitToActual); }
    double GetFitZoom() const { return GetFitScale(GetScale()); }
    void ActualPixels();
    // As large as it is printed: at 72 units to the inch.
    void SetPrintSize(bool on);

    // The ladder of zooms, from small to large.
    virtual std::span<const double> GetZoomSteps() const;
    // The steps next to a zoom; the zoom itself at the end of the range.
    double NextZoomStepUp(double zoom) const;
    double NextZoomStepDown(double zoom) const;

    // The pixels in which the source has to be computed for the zoom: those of the view, but never more than
    // the source has.
    virtual CRectD GetRenderRect() const;
    CPointD RenderToViewPoint(const CPointD& point) const;
    CRectD RenderToViewRect(const CRectD& rect) const;
    CPointD ViewToRenderPoint(const CPointD& point) const;
    CRectD ViewToRenderRect(const CRectD& rect) const;
    CoveredPart RenderCoverage(const CRectD& viewRect) const;

    // A zoom rectangle has been dragged as far as the point. A tiny one counts as a click.
    void ZoomRectOrPoint(const CPointD& point, const CRectD& rect);

    void FitScaleNow(bool limitToActual) override;

protected:
    virtual void ZoomChanged() {}
    virtual bool ShowsBackdrop() const { return true; }  // around a source smaller than the pane
    virtual void ZoomClick(const CMouseEvent& event, bool zoomOut);
    virtual void Pan(const CMouseEvent& event);
    virtual void PlainMouseDown(const CMouseEvent&) {}

    // To be called when the source has another size or resolution.
    void UpdateZoomLimits();
    // For who sets the scale that belongs to it himself. ZoomChanged isn't called.
    void StoreZoom(double zoom) { m_zoom = zoom; }

    void SourceChanged() override;
    void DrawContentArea(const CViewRegion& request) override;
    void DrawFrameArea(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override;
    void MouseExit() override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool WheelHook(const CEventRecord& event, int32_t axis, int32_t amount) override;

private:
    void AdoptScale();
    void SuppressSpaceKey(bool suppress);
    bool IsSpaceForButton() const;
    void ZoomByNotch(bool zoomOut);

    double m_zoom;
    ZoomRange m_wantedRange;
    ZoomRange m_range;
    bool m_isPrintSize = false;
    bool m_suppressesSpaceKey = false;  // while the pointer is over the pane
};

}  // namespace Velmar
