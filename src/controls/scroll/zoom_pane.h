#pragma once
// A scale pane with one zoom for both axes, as previews have it. It zooms along a ladder of steps: by clicks
// and the wheel with the modifier keys, or to a rectangle that is dragged with the command key; with the
// space bar held the content is dragged.

#include "controls/scroll/scale_pane.h"

namespace Velmar {

class CLayoutContext;

struct ZoomRange {
    double minimum = 0.0625;
    double maximum = 16;
};

ZoomRange GetLayoutZoomRange(const CLayoutContext& context);

class CZoomPane : public CScalePane {
public:
    // The zoom is the scale's. The range is narrowed so that the source neither vanishes nor outgrows the
    // view's coordinates.
    CZoomPane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale,
              const ZoomRange& range = {}, double cushion = 0);
    ~CZoomPane() override;

    double GetZoom() const { return m_zoom; }
    double GetMinimumZoom() const { return m_range.minimum; }
    double GetMaximumZoom() const { return m_range.maximum; }

    // The anchor, a point of the source, comes to the middle of the pane; without one the middle stays.
    void SetZoom(double zoom, const std::optional<CPointD>& anchor = {});
    void ZoomIn(const std::optional<CPointD>& anchor = {});
    void ZoomOut(const std::optional<CPointD>& anchor = {});
    // The rectangle, in view coordinates, fills the pane. With the limit nothing happens when that would take
    // a zoom above 1.
    void ZoomToRect(const CRectD& rect, bool limitToActual = false);
    void ZoomToFit(bool limitToActual = false);
    void ActualPixels();
    // At 72 pixels to the inch, whatever the source's resolution.
    void SetPrintSize(bool on);
    double GetFitZoom() const;

    // The steps next to a zoom; the zoom itself at the end of the range.
    virtual double NextZoomStepUp(double zoom) const;
    virtual double NextZoomStepDown(double zoom) const;

    // The tracker of a zoom rectangle has ended there. A tiny rectangle counts as a click.
    void ZoomRectOrPoint(const CPointD& point, const CRectD& rect);

    // The size in pixels in which the source has to be computed for the present zoom, and where a rectangle
    // of such a picture lies in the view.
    CPointD GetRenderSize() const;
    CRectD RenderToView(const CRectD& rect) const;

    void FitScaleNow(bool limitToActual) override;

protected:
    virtual void ZoomChanged() {}
    virtual bool ShowsBackdrop() const { return true; }  // around a source smaller than the pane
    virtual void ZoomClick(const CMouseEvent& event, bool zoomOut);
    virtual void Pan(const CMouseEvent& event);
    virtual void PlainMouseDown(const CMouseEvent&) {}

    // The source or a resolution has changed: what the range allows now.
    void UpdateZoomLimits();
    void StoreZoom(double zoom) { m_zoom = zoom; }  // for who sets the scale itself

    void SourceChanged() override;
    void DrawContentArea(const CViewRegion& request) override;
    void DrawFrameArea(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override;
    void MouseExit() override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool WheelHook(const CEventRecord& event, int32_t axis, int32_t amount) override;

private:
    void SuppressSpaceKey(bool suppress);
    bool IsSpaceForButton() const;
    void WheelZoom(int32_t amount);

    double m_zoom;
    ZoomRange m_wantedRange;
    ZoomRange m_range;
    bool m_isPrintSize = false;
    bool m_suppressesSpaceKey = false;  // while the pointer is over the pane
};

}  // namespace Velmar
