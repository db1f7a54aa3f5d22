#pragma once
// A view inside a window: the base of all panes and controls. It draws into the port of its window and may
// have a border around it. It belongs to the view that it is made in.

#include "windows/pane/border.h"
#include "windows/view/view.h"

#include <utility>

namespace Velmar {

class CPane : public CView {
public:
    CPane(CView& enclosingView, const ViewPlacement& placement);
    // Before the subview of that index.
    CPane(CView& enclosingView, size_t index, const ViewPlacement& placement);
    ~CPane() override;

    // Tells the supervisors, deletes the subviews and leaves the enclosing view.
    virtual void Dispose();

    CView* GetEnclosingView() const override { return m_enclosingView; }
    void SetEnclosingView(CView* view);  // null takes it out

    // The key that gives the pane the target, with Alt: a default or cancel button, the letter of a label.
    uint32_t GetHotKey() const { return m_hotKey; }
    void SetHotKey(uint32_t key);
    // The hot key was pressed. Controls become the target, buttons are pressed.
    virtual bool TakeTarget();

    void SetBorder(std::unique_ptr<CBorder> border, bool redraw);

    CPointD GetOriginInPort() const override;
    CRectD GetParentLayoutRect() const override;

    // ---- regions: the pane is its interior and the frame around it ----

    virtual CBRVRegion GetPaneRegion() const;
    virtual CBRVRegion GetFrameRegion() const;
    CBRVRegion GetShapeRegion() const override;
    CBRVRegion GetBoundsRegion() const override;
    CBRVRegion GetUncoveredRegion() const;  // where nothing lies over the pane
    CBRVRegion GetVisiblePaneRegion() const;
    CBRVRegion GetVisibleFrameRegion() const;

    void Invalidate() override;
    void Refresh(bool now = true) override;
    void Redraw(bool now) override;

    virtual void DrawPane(const CViewRegion& request);
    // What lies under the pane shows through.
    void DrawEnclosingBackground(const CViewRegion& request);

    CFont GetFont() const override;
    CFont GetBoldFont() const override;
    CBrush GetBackgroundBrush(CPointD* origin = nullptr) const override;

    CView* FindViewAt(const CPointD& point) override;
    CView* FindNextTabStop(const CPane* current, bool forward) override;
    CView* GetDropTarget(const CDrop& drop) override;
    bool HandleWheel(const CEventRecord& event, int32_t axis, int32_t amount) override;
    bool CanHandleWheel(const CEventRecord& event) override;

    // Inside the pane, or on its frame.
    void PointerMoved(const CEventRecord& event);
    void MouseDown(const CMouseEvent& event);
    void MouseUp(const CMouseEvent& event);

    // The label of a number is dragged to change the number.
    virtual bool CanScrub() const { return false; }
    virtual void Scrub(const CEventRecord& /*event*/, double /*delta*/, uint32_t /*kind*/) {}

protected:
    void Draw(const CViewRegion& request) override;
    virtual void DrawPaneContent(const CViewRegion& request);
    virtual void DrawBorder(const CViewRegion& request);

    virtual void SetFrameCursor(const CEventRecord& event);
    virtual void FrameMouseDown(const CMouseEvent&) {}
    virtual void FrameMouseUp(const CMouseEvent&) {}

    // The pane comes into a window together with its subviews, and leaves it with them. What the window knows
    // of the pane ends there.
    virtual void EnterWindow(CWindow& window);
    virtual void LeaveWindow(CWindow& window);

    void Hidden() override;
    void Disabled() override;
    void Activated() override;
    void Deactivated() override;
    void TargetChainEntered() override;
    void TargetChainLeft() override;

private:
    friend class CTracker;

    void DrawFrame(const CViewRegion& request);
    bool IsInInterior(const CPointD& point) const;

    CView* m_enclosingView = nullptr;
    std::unique_ptr<CBorder> m_border;
    uint32_t m_hotKey = 0;
};

// Makes a pane in a view, which owns it from then on.
template <class Pane, class... Arguments>
Pane& MakePane(CView& enclosingView, Arguments&&... arguments)
{
    return *new Pane(enclosingView, std::forward<Arguments>(arguments)...);
}

}  // namespace Velmar
