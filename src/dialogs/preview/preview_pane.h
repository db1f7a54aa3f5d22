#pragma once
// The live preview in a filter's dialog. The host delivers the pixels of what is in view, already reduced to
// the zoom; the dialog runs the filter's own code on them; the host paints the result. All of this happens
// when the pane is drawn, and only what has changed since then is asked for and computed again.
//
// The user drags the image, and sees it unfiltered meanwhile. With Control or Alt held a click zooms, as the
// wheel does with Alt; the right button opens the zoom menu.

#include "controls/scroll/zoom_pane.h"
#include "dialogs/preview/preview_image.h"
#include "host/frame/dialog.h"

namespace Project {

class PPreviewPane : public Velmar::CZoomPane, public PFramePreview {
public:
    PPreviewPane(Velmar::CView& enclosingView, const Velmar::ViewPlacement& placement, PDialog& dialog,
                 FilterRecord& record, const Velmar::ZoomRange& range, double cushion);

    // The filter's values have changed.
    void Refresh();

    // ---- for dialogs that paint the preview themselves (PDialog::DrawPreview) ----

    // The host delivers the whole area once, as the record's input and output, reduced by the smallest factor
    // by which it fits the size. The pane neither zooms nor scrolls from then on.
    void FitRecordToArea(int32_t width, int32_t height);
    enum class Pixels { Input, Output };
    // Paints the record's pixels in the middle of the pane, and tells where.
    Velmar::CRectD DrawHostProxy(const Velmar::CViewRegion& request, Pixels pixels = Pixels::Output) const;

    // ---- zooming; steps go along a ladder of zooms that show pixels as they are ----

    bool CanZoomIn() const override { return !m_isFixed && GetZoom() < GetMaximumZoom(); }
    bool CanZoomOut() const override { return !m_isFixed && GetZoom() > GetMinimumZoom(); }
    void ZoomIn() override;
    void ZoomOut() override;
    void FitInView() override;
    void ShowActualPixels() override;
    void BecomeTargetIfEnabled() override;

    std::span<const double> GetZoomSteps() const override;

    // The image, reduced by a whole number; so the last pixel may be a part of one.
    Velmar::CRectD GetRenderRect() const override;

protected:
    void Initialize() override;
    void DrawContentArea(const Velmar::CViewRegion& request) override;
    bool MoveForScroll(double dx, double dy) override;
    void ZoomChanged() override;
    void FrameChanged(const Velmar::CRectD& delta) override;
    void SetWorldScale(float oldScale, float newScale) override;

    void PrimaryMouseDown(const Velmar::CMouseEvent& event) override;
    void ContextMouseDown(const Velmar::CMouseEvent& event) override;
    void Pan(const Velmar::CMouseEvent& event) override;
    bool WheelHook(const Velmar::CEventRecord& event, int32_t axis, int32_t amount) override;
    void UpdateCursor(const Velmar::CEventRecord& event) override;

private:
    class CPreviewPanner;

    void ShowAllOfPane();
    int32_t GetReduction() const;
    PreviewArea GetVisibleArea() const;
    void DrawNotice(const Velmar::CViewRegion& request) const;

    PDialog& m_dialog;
    FilterRecord& m_record;
    PreviewImage m_image;
    ResultCode m_failure = kNoError;  // has ended the preview for good
    bool m_isPanning = false;
    bool m_isFixed = false;
};

}  // namespace Project
