#pragma once
// A frame around one scroll pane, with the bars that scroll it. Whatever moves, the bars or the pane, the
// other follows. Beside the bars gaps may be left, for a zoom panel or the like.
//
//     auto& scroller = MakePane<CScroller>(parent, placement, ScrollerControls{.attributes =
//     kScroller_YBar}); MakePane<CScrollPane>(scroller, ViewPlacement{.frame = scroller.GetInteriorRect(0),
//     ...});

#include "layout/build/pane_builder.h"
#include "windows/pane/frame_pane.h"

namespace Velmar {

class CScrollbarControl;
class CScrollPane;

enum ScrollerAttribute : uint32_t {
    kScroller_NoControls = 0,
    kScroller_XBar = 0x1,
    kScroller_YBar = 0x2,
    kScroller_SizeBox = 0x4,
    kScroller_WellFrame = 0x8,  // unless it has another frame
    kScroller_AutoHideScrollBars = 0x10,
    kScroller_AllControls = kScroller_XBar | kScroller_YBar | kScroller_SizeBox,
};

struct ScrollerControls {
    uint32_t attributes = kScroller_AllControls;
    uint32_t barStyle = 0;  // of the scroll-bar styles; 0 makes native bars
    CRectD gaps = {};       // beside the ends of the bars
};

class CScroller : public CFramePane {
public:
    // Of GetInteriorRect, beside those of the frame. The interior, part 0, is the room for the pane.
    enum Part : uint32_t { kGapLeft = 5, kGapTop = 6, kGapRight = 7, kGapBottom = 8 };

    CScroller(CView& enclosingView, const ViewPlacement& placement, const ScrollerControls& controls = {},
              uint32_t frameStyle = 0, const CRectD& frameSize = {});

    void SetScrolledPaneId(CObjID id);
    CScrollPane* GetScrolledPane() const;
    // Null where there is none.
    CScrollbarControl* GetHorizontalBar() const;
    CScrollbarControl* GetVerticalBar() const;
    CPane* GetSizeBox() const;

    // The pane has another content or another size.
    void UpdateScrollBars();

    void LineUp();
    void LineDown();
    void PageUp();
    void PageDown();
    void ScrollHome();
    void ScrollEnd();

    CRectD GetInteriorRect(uint32_t part) const override;
    bool HandleValueMessage(CValueMessage& message) override;
    bool HandleOtherMessage(CMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;

protected:
    void FrameChanged(const CRectD& delta) override;
    bool WheelHook(const CEventRecord& event, int32_t axis, int32_t amount) override;

private:
    // One of the two axes: its bar and what hiding that changes.
    struct Axis;

    bool Has(uint32_t attribute) const { return m_controls.attributes & attribute; }
    CRectD GetContentRect() const { return CFramePane::GetInteriorRect(0); }
    double GetBarWidth() const;  // as much of it as lies inside the frame
    void MakeControls();
    void MakeBar(CObjID id, const CRectD& frame, uint32_t binding, uint32_t orientation);
    void UpdateBar(const Axis& axis);
    void ShowBar(const Axis& axis, bool show);
    void ScrollBy(double dy);

    ScrollerControls m_controls;
    CObjID m_paneId;
    bool m_isHorizontalBarHidden = false;  // as there is nothing to scroll
    bool m_isVerticalBarHidden = false;
    bool m_isHiding = false;
};

// Under other names, too: a layout text may call its scroller as it likes.
template <>
class CPaneBuilder<CScroller> : public CPaneBuilder<CFramePane> {
public:
    explicit CPaneBuilder(const char* className = "CScroller")
        : CPaneBuilder<CFramePane>(className)
    {
    }
    void FindDefaultSize(CLayoutContext& context) override;
    CPane* Build(CView& parent, const CLayoutContext& context) override;
};

}  // namespace Velmar
