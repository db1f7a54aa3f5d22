#pragma once
// A scroll pane that shows a source, such as an image in pixels, at a scale. Points and rectangles of the
// source map to the pane's own coordinates and back.

#include "controls/scroll/scroll_pane.h"

#include <optional>

namespace Velmar {

class CLayoutContext;

// How a source is shown. Along each axis a unit of it takes local resolution / base resolution * scale units
// of the view.
struct SourceScale {
    CRectD source = {};
    CPointD scale = {1, 1};
    CPointD baseResolution = {72, 72};
    CPointD localResolution = {72, 72};

    CPointD GetEffective() const;
    // The scale at which the source is so wide or high in the view; 1 when it has no extent.
    double GetScaleForWidth(double width) const;
    double GetScaleForHeight(double height) const;

    friend bool operator==(const SourceScale&, const SourceScale&) = default;
};

SourceScale GetLayoutSourceScale(const CLayoutContext& context);

// A part of a source, and where it appears in the view.
struct CoveredPart {
    CRectD source;
    CRectD view;
};

// What a rectangle of the view shows of a source that fills the layout, and a unit more on each side.
CoveredPart GetCoveredPart(const CRectD& rect, const CRectD& layout, const CRectD& source);

class CScalePane : public CScrollPane {
public:
    // Along an axis that doesn't scroll, the source is as large as the pane. The cushion is the distance that
    // a fitted source keeps from the pane's edges.
    CScalePane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale,
               double cushion = 0);

    const SourceScale& GetScale() const { return m_scale; }

    // Scales and resolutions that aren't positive, and axes that don't scroll, stay as they are. The anchor,
    // a point of the source, comes to the middle of the pane; without one, what lies in the middle stays
    // there.
    virtual void SetScale(const SourceScale& scale, const std::optional<CPointD>& anchor = {});
    void SetScaleValue(const CPointD& scale, const std::optional<CPointD>& anchor = {});

    // All of the source shows, and goes on doing so when the pane's size changes, until a scale is set.
    virtual void FitInView();
    bool IsFitInView() const { return m_fitsInView && IsXScrollable() && IsYScrollable(); }
    // Only now; when asked to, not larger than life.
    virtual void FitScaleNow(bool limitToActual);

    CPointD SourceToView(const CPointD& point) const;
    CRectD SourceToView(const CRectD& rect) const;
    CPointD ViewToSource(const CPointD& point) const;
    CRectD ViewToSource(const CRectD& rect) const;
    CoveredPart SourceCoverage(const CRectD& viewRect) const;
    // A part of the source has changed.
    void RedrawSource(const CRectD& sourceRect, bool now);

protected:
    CPointD GetRoom() const;  // for a fitted source
    double GetFitScale(const SourceScale& scale) const;

    virtual void SourceChanged() {}  // after every SetScale

    void FrameChanged(const CRectD& delta) override;
    void UpdateImageRect() override;

private:
    SourceScale Merge(const SourceScale& scale) const;

    SourceScale m_scale;
    double m_cushion;
    bool m_fitsInView = false;
};

}  // namespace Velmar
