#pragma once
// A frame around one scroll pane, with the bars that scroll it. Whatever moves, the bars or the pane, the
// other follows. Beside the bars gaps may be left, for a zoom panel or the like.
//
//     auto& scroller = MakePane<CScroller>(parent, placement, ScrollerControls{kScroller_YBar});
//     const CRectD interior = scroller.GetInteriorRect(CScroller::kInterior);
//     MakePane<CScrollPane>(scroller, ViewPlacement{.frame = interior,
//                                                   .binding = kBind_Sizeable | kBind_Scrollable,
//                                                   .id = kList});
//
// The scroller knows its pane by its identifier, so that one is needed.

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
    uint32_t barStyle = 0;  // of the scroll-bar styles
    CRectD gaps = {};       // beside the ends of the bars

    bool Has(uint32_t attribute) const { return attributes & attribute; }
    uint32_t GetFrameStyle(uint32_t wanted) const;
};

class CScroller : public CFramePane {
public:
    // Of GetInteriorRect, beside the bands of the frame.
    enum Part : uint32_t { kInterior = 0, kGapLeft = 5, kGapTop = 6, kGapRight = 7, kGapBottom = 8 };

    CScroller(CView& enclosingView, const ViewPlacement& placement, const ScrollerControls& controls = {},
              uint32_t frameStyle = 0, const CRectD& frameSize = {});

    // Scroll panes do this themselves.
    void SetScrolledPaneId(CObjID id);
    CScrollPane* GetScrolledPane() const;
    // Null where there is none.
    CScrollbarControl* GetHorizontalBar() const;
    CScrollbarControl* GetVerticalBar() const;
    CPane* GetSizeBox() const;

    // The pane has another content or another size.
    void UpdateScrollBars();

    // As the keys do it: up and down by a step, to the top left, to the far end.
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
    bool HasCorner() const;  // where both bars end
    void MakeControls();
    void MakeBar(CObjID id, const CRectD& frame, uint32_t binding, uint32_t orientation);
    void UpdateBar(CScrollbarControl& bar, const CScrollPane* pane, double CPointD::*axis) const;
    void HideOrShowBar(CScrollbarControl* bar, CScrollbarControl* otherBar, double CRectD::*edge,
                       bool& isHiding);

    ScrollerControls m_controls;
    CObjID m_paneId;
    bool m_isHidingHorizontalBar = false;
    bool m_isHidingVerticalBar = false;
};

// A scroller may also have another class name in layout texts.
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
