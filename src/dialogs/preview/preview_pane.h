#pragma once
// The live preview in a filter's dialog. The host delivers the pixels of what is in view, already reduced to
// the zoom; the dialog runs the filter's own code on them; the host paints the result. All of this happens
// when the pane is drawn, and only what has changed since then is asked for and computed again.
//
// The user drags the image, and sees it unfiltered meanwhile; clicks and the wheel zoom with the modifier
// keys; the right button opens the zoom menu.

#include "controls/scroll/zoom_pane.h"
#include "dialogs/preview/preview_image.h"
#include "host/frame/dialog.h"

namespace Project {

class PDialog;

class PPreviewPane : public Velmar::CZoomPane, public PFramePreview {
public:
    PPreviewPane(Velmar::CView& enclosingView, const Velmar::ViewPlacement& placement,
                 const Velmar::ZoomRange& range, double cushion);

    // The dialog's views are complete: shows the middle of what is to be filtered.
    void Start();
    // The filter's values have changed.
    void Refresh();

    // For dialogs that show the whole area at a fixed size and paint it themselves. The host delivers it
    // once, as the record's input and output, at the smallest whole factor by which it fits the size in
    // pixels of the screen. The pane then neither zooms nor scrolls.
    void FitRecordToArea(int32_t width, int32_t height);
    // Paints the record's output in the middle of the pane.
    void DrawHostProxy(const Velmar::CViewRegion& request);

    bool CanZoomIn() const override { return !m_isFixed && GetZoom() < GetMaximumZoom(); }
    bool CanZoomOut() const override { return !m_isFixed && GetZoom() > GetMinimumZoom(); }
    void ZoomIn() override;
    void ZoomOut() override;
    void FitInView() override;
    void ShowActualPixels() override;
    void BecomeTargetIfEnabled() override;

    double NextZoomStepUp(double zoom) const override;
    double NextZoomStepDown(double zoom) const override;

protected:
    void DrawContentArea(const Velmar::CViewRegion& request) override;
    void ZoomChanged() override;
    bool MoveForScroll(double, double) override { return true; }  // the image is drawn as a whole
    void SetWorldScale(float oldScale, float newScale) override;

    void PrimaryMouseDown(const Velmar::CMouseEvent& event) override;
    void ContextMouseDown(const Velmar::CMouseEvent& event) override;
    bool WheelHook(const Velmar::CEventRecord& event, int32_t axis, int32_t amount) override;
    void UpdateCursor(const Velmar::CEventRecord& event) override;

private:
    friend class CPreviewPanner;

    void PanEnded();

    PDialog* m_dialog = nullptr;
    PreviewImage m_image;
    bool m_isPanning = false;
    bool m_isFixed = false;
};

}  // namespace Project
