#pragma once
// A scroll pane that shows a source, such as an image in pixels, at a scale. Points and rectangles of the
// source map to the pane's own coordinates and back.

#include "controls/scroll/scroll_pane.h"

#include <optional>

namespace Velmar {

// How a source is shown. Along each axis a unit of it takes local resolution / base resolution * scale units
// of the view.
struct SourceScale {
    CRectD source = {};
    CPointD scale = {1, 1};
    CPointD baseResolution = {72, 72};
    CPointD localResolution = {72, 72};

    CPointD GetEffective() const;

    friend bool operator==(const SourceScale&, const SourceScale&) = default;
};

class CScalePane : public CScrollPane {
public:
    // Along an axis that doesn't scroll, the source is as large as the pane. The cushion is the distance that
    // a fitted source keeps from the pane's edges.
    CScalePane(CView& enclosingView, const ViewPlacement& placement, const SourceScale& scale,
               double cushion = 0);

    const SourceScale& GetScale() const { return m_scale; }
    double GetCushion() const { return m_cushion; }

    // Scales and resolutions that aren't positive, and axes that don't scroll, stay as they are. The anchor,
    // a point of the source, comes to lie at these fractions of the pane's bounds; without one, what lies in
    // the middle stays there.
    virtual void SetScale(const SourceScale& scale, const std::optional<CPointD>& anchor = {},
                          const CPointD& fractions = {0.5, 0.5});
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

    // What of the source is needed to draw this part of the view, and where that lies in the view.
    struct Coverage {
        CRectD source;
        CRectD view;
    };
    Coverage GetSourceCoverage(const CRectD& viewRect) const;
    void RedrawSource(const CRectD& sourceRect, bool now);

protected:
    // The scale at which the source is as wide or as high as this; 1 when there is none.
    double ScaleForWidth(double width) const;
    double ScaleForHeight(double height) const;
    // At which both sides have at least, or at most, this length.
    double MaxScaleFor(double length) const;
    double MinScaleFor(double length) const;

    virtual void SourceChanged() {}  // after every SetScale

    void FrameChanged(const CRectD& delta) override;
    void UpdateImageRect() override;

private:
    SourceScale Merge(const SourceScale& scale) const;
    double GetFitScale(const SourceScale& scale) const;

    SourceScale m_scale;
    double m_cushion;
    bool m_fitsInView = false;
};

}  // namespace Velmar
