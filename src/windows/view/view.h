#pragma once
// The base of everything that is seen: windows, panes and controls. A view is a rectangle in its parent with
// coordinates of its own. It owns its subviews; the first of them lies on top. Interface thread only.
//
// Four rectangles describe a view, all in interface units:
//   frame    where it lies in its parent: its position and the size of its bounds
//   bounds   what shows of it, in its own coordinates; scrolling moves the bounds over the image
//   image    all there is to scroll over
//   layout   the area in which the subviews are laid out and which they follow
//
// A view invalidates what has changed; it draws only when its window asks. Whoever hears of its messages may
// delete it (see CMessengerWatch), so a new control gets a line in tests/controls/reports_test.cpp.

#include "drawing/port/system_port.h"
#include "foundation/run/event_record.h"
#include "foundation/run/messenger.h"
#include "windows/view/view_options.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace Velmar {

class CContext;
class CDrop;
class CPane;
class CTip;
class CViewTracker;
class CWindow;

// Where a new view stands and what it is told.
struct ViewPlacement {
    CRectD frame = {};  // in the parent's coordinates
    uint32_t options = kView_NoOptions;
    uint32_t binding = kBind_Fixed;
    CObjID id = {};
    std::optional<CPointD> imageSize = {};  // of a view that scrolls; else the frame's
};

// Of a tip: for any state of the view, or only while it is enabled or disabled.
enum TipKind : uint32_t {
    kTip_Always = 1,
    kTip_Enabled = 2,
    kTip_Disabled = 3,
    kTip_Help = 10,  // a line of help text that the window shows
    kTip_HelpEnabled = 11,
    kTip_HelpDisabled = 12,
};

// The direction that a wheel's turn stands for.
enum WheelAxis : int32_t { kWheel_Horizontal = 1, kWheel_Vertical = 2 };

class CView : public virtual CMessenger {
public:
    ~CView() override;

    // ---- the tree ----

    CContext* GetContext() const { return m_context; }  // the window; null for a view that has none yet
    CWindow* GetWindow() const;
    CExecutable* GetExecutable() const;
    // Where brushes, fonts, tips and help come from that this view has none of. Null at the top.
    virtual CView* GetEnclosingView() const { return nullptr; }

    size_t CountSubviews() const { return m_subviews.size(); }
    CPane* GetSubview(size_t index) const { return m_subviews[index]; }
    size_t IndexOfSubview(const CPane* pane) const;  // the count when it is none
    // Takes the pane over. Removing gives it back to the caller.
    void AppendSubview(CPane* pane) { InsertSubview(CountSubviews(), pane); }
    void InsertSubview(size_t index, CPane* pane);
    void RemoveSubview(CPane* pane);
    void DeleteSubviews();  // from last to first

    // Direct subviews come before deeper ones.
    CView* FindViewById(CObjID id, bool deep = true) const;
    template <class T>
    T* FindView(CObjID id) const
    {
        return dynamic_cast<T*>(FindViewById(id));
    }
    CView* FindAncestorById(CObjID id, bool all) const;
    CMessenger* FindMessengerById(CObjID id) override;

    // Runs Initialize once for each view, after its subviews, when the whole tree is built.
    void InitializeTree();
    bool IsInitialized() const { return Has(kInitialised); }

    // ---- state: what the view itself is told, together with what holds for its parents ----

    bool IsVisible() const { return Has(kShown) && Has(kShownInParent); }
    bool IsShown() const { return Has(kShown); }
    void SetShown(bool shown) { shown ? Show() : Hide(); }
    virtual void Show();
    virtual void Hide();
    void SetShownInParent(bool shown);

    bool IsEnabled() const { return Has(kEnabledSelf) && Has(kEnabledInParent); }
    void SetEnabled(bool enabled) { enabled ? Enable() : Disable(); }
    virtual void Enable();
    virtual void Disable();
    void SetEnabledInParent(bool enabled);

    bool IsActive() const { return Has(kActiveWindow); }  // the window is the active one
    void SetActive(bool active) { active ? Activate() : Deactivate(); }
    virtual void Activate();
    virtual void Deactivate();

    // The window's size: its own, minimised or maximised.
    enum class Mode { None, Minimized, Maximized };
    Mode GetMode() const { return m_mode; }
    void SetMode(Mode mode);

    bool HasOption(uint32_t options) const { return m_options & options; }  // one of them
    void SetOption(uint32_t options, bool on);                              // all but those about the target
    void SetTargetOptions(bool target, bool bullseye, bool tabStop);
    // A control that is tagged reports kValue_TrackIdle again and again while it is dragged.
    virtual void Tag() { SetState(kTagged, true); }
    bool IsTagged() const { return Has(kTagged); }
    bool AcceptsMouseEvents() const { return !HasOption(kView_IgnoreMouseEvents); }

    // ---- geometry ----

    virtual CRectD GetFrame() const;
    void SetFrame(const CRectD& frame);
    virtual void SetSize(double width, double height);
    void ChangeFrame(const CRectD& delta);  // by how much each edge moves
    const CRectD& GetBounds() const { return m_bounds; }
    const CRectD& GetImageRect() const { return m_image; }
    const CRectD& GetLayoutRect() const { return m_layout; }
    // Views that consist of several parts, such as a frame with four sides, give the area of each.
    virtual CRectD GetInteriorRect(uint32_t /*part*/) const { return m_layout; }
    virtual CRectD GetParentLayoutRect() const = 0;

    uint32_t GetBinding() const { return m_binding; }
    void SetBinding(uint32_t binding) { m_binding = binding; }

    virtual CPointD GetMinimumSize() const { return {}; }
    virtual CPointD GetMaximumSize() const;
    virtual CPointD GetPreferredSize() const { return GetMinimumSize(); }

    CPointD GetOriginInParent() const { return {m_position.x - m_bounds.left, m_position.y - m_bounds.top}; }
    virtual CPointD GetOriginInPort() const = 0;
    CPointD GetDeviceOriginInPort() const;  // on the screen, in device pixels

    // Points and rectangles of this view in its parent's or its port's coordinates, and back.
    CPointD LocalToParent(const CPointD& point) const;
    CPointD ParentToLocal(const CPointD& point) const;
    CPointD LocalToPort(const CPointD& point) const;
    CPointD PortToLocal(const CPointD& point) const;
    CRectD LocalToPort(const CRectD& rect) const;
    CRectD PortToLocal(const CRectD& rect) const;

    float GetScaleFactor() const;  // device pixels to a unit; 1 without a window
    CPointD ViewToDevice(const CPointD& point) const;
    CRectD ViewToDevice(const CRectD& rect) const;
    CPointD DeviceToView(const CPointD& point) const;
    CRectD DeviceToView(const CRectD& rect) const;
    // Where a point lies on the screen, in device pixels.
    CPointD ViewToPortPoint(const CPointD& point) const;
    CPointD PortToViewPoint(const CPointD& point) const;
    void ScaleChanged(float oldScale, float newScale);  // of the monitor that the window stands on

    // ---- scrolling ----

    bool IsXScrollable() const { return m_binding & kBind_XScrollable; }
    bool IsYScrollable() const { return m_binding & kBind_YScrollable; }
    CPointD GetScrollPosition() const;  // from (0, 0) to the range
    CPointD GetScrollRange() const;
    CPointD GetBoundsSize() const;
    CPointD ClampScrollPosition(const CPointD& position) const;
    bool IsOutsideBounds(const CPointD& point) const;
    void SetScrollPosition(const CPointD& position);  // moves no pixels
    void ScrollTo(const CPointD& position, bool notify, bool useCurrentPortState);
    void ScrollBy(double dx, double dy, bool notify, bool useCurrentPortState);
    void ScrollRectIntoView(const CRectD& rect, bool keepInside, bool notify, bool useCurrentPortState);
    void CenterRectInView(const CRectD& rect, bool notify, bool useCurrentPortState);
    void RevealInScrollers();
    // Gives a view that scrolls another content. Either the position stays, or this point of the content
    // comes to lie at the fractions anchorX and anchorY of the bounds.
    void SetContentRect(const CRectD& rect, bool invalidate);
    virtual void SetContentRectAt(const CRectD& rect, const CPointD& point, double anchorX, double anchorY,
                                  bool invalidate);

    // ---- regions, in the view's own coordinates ----

    virtual CBRVRegion GetShapeRegion() const;   // what it covers
    virtual CBRVRegion GetBoundsRegion() const;  // what shows of it, its subviews included
    CBRVRegion GetVisibleRegion() const;         // what shows of it without them
    void SubtractSubviews(CBRVRegion& region, const CPane* stop = nullptr) const;  // up to that one
    bool IsVisibleInWindow() const;

    // ---- invalidating, which never fails, and drawing at once ----

    virtual void Invalidate();
    void InvalidateRegionRaw(const CBRVRegion& region);
    void InvalidateInBounds(const CBRVRegion& region);
    void InvalidateBounds();
    void InvalidateRegion(const CBRVRegion& region);  // without what subviews cover
    void InvalidateVisible();

    void DrawNow(const CBRVRegion& region);
    virtual void DrawBoundsNow();
    void DrawVisibleNow();
    virtual void Refresh(bool now = true);

    // Draw at once, or invalidate. Nothing happens while the view isn't visible.
    virtual void Redraw(bool now);  // with its subviews and its frame
    void RedrawBounds(bool now);    // with its subviews
    void RedrawBoundsPart(const CBRVRegion& region, bool now);
    void RedrawVisible(bool now);
    void RedrawVisiblePart(const CBRVRegion& region, bool now);
    void RedrawContent(bool now);

    // ---- the drawing pass ----

    CSystemPort* GetPort() const { return m_port; }
    void FocusPort() const;  // drawing in the view's coordinates lands in place
    void ClipToBounds() const;
    void ClipToVisible() const;

    void DrawTree(const CViewRegion& request);
    void DrawView(const CViewRegion& request);

    // ---- paint ----

    // The view's own brush and pen for its state, else those of the views around it. The origin is where the
    // brush's pattern begins.
    virtual CBrush GetBackgroundBrush(CPointD* origin = nullptr) const;
    virtual CPen GetForegroundPen() const;
    virtual CFont GetFont() const;
    virtual CFont GetBoldFont() const;
    void SetBackgroundBrush(const CBrush& brush, bool enabled);
    void SetForegroundPen(const CPen& pen, bool enabled);
    bool HasBackgroundBrush(bool enabled) const;  // here or around it
    bool HasForegroundPen(bool enabled) const;
    // Icons made in this view grow with the interface.
    virtual bool ScalesIconsWithFont() const { return false; }

    // ---- the pointer ----

    // The deepest view there; never null.
    virtual CView* FindViewAt(const CPointD& point);
    static CView* FindViewAtScreenPoint(const CPointD& point);

    // Each gives the event to the subview under the pointer, or handles it here.
    void RouteMouseDown(const CMouseEvent& event);
    void RouteMouseUp(const CMouseEvent& event);
    void DispatchMouseMoved(const CEventRecord& event);

    static CView* GetMouseOverView();
    static void SetMouseOverView(CView* view, const CEventRecord& event);  // who hears of it may delete it
    static void ClearMouseOverView();
    static void ForgetMouseOverView(const CView& view);
    static void ResetClickCount();
    void BeginClickSequence(const CMouseEvent& event);

    // The axis is a WheelAxis; positive amounts go right and down. The answer is whether the view took it.
    virtual bool HandleWheel(const CEventRecord& event, int32_t axis, int32_t amount);
    virtual bool CanHandleWheel(const CEventRecord& event);

    // ---- the keyboard ----

    bool HandleKey(CKeyboardMessage& message) override;
    virtual bool CanTabTo() const;
    CView* FindFirstTabStop();
    CView* FindLastTabStop();
    virtual CView* FindNextTabStop(const CPane* current, bool forward);
    virtual CView* GetDefaultTabStop() { return FindFirstTabStop(); }
    virtual bool TakeFocus();
    virtual bool FocusFirstTabStop(bool forward);

    // ---- tips ----

    void AddTip(const CString& text, TipKind kind);
    void AttachTip(std::unique_ptr<CTip> tip);
    void RemoveAllTips();
    const CTip* FindTip(uint32_t kind, uint32_t fallback) const;
    virtual CRectD GetTipRect(const CTip&) const { return m_bounds; }
    virtual void GetTipText(const CTip&, CString& /*text*/) const {}  // for a tip that has none
    virtual void AdjustHelpText(const CTip&, CString& /*text*/) const {}

    // ---- dragging things in ----

    static CView* GetDropTargetView();
    static void SetDropTargetView(CView* view);
    // Tells the views that the drag has come to this one, or to none. Answers whether one is left.
    static bool DragOverView(CView* view, CDrop& drop);
    virtual CView* GetDropTarget(const CDrop&) { return nullptr; }
    virtual bool CanAcceptDrag(const CDrop&) { return true; }
    virtual void DragEnter(CDrop&) {}
    virtual void DragOver(CDrop&) {}
    virtual void DragLeave(CDrop&) {}
    virtual void Drop(CDrop&) {}

    // ---- following the pointer while a button is down, for views that do it themselves ----

    virtual void TrackPrepare(CViewTracker&) {}
    virtual bool TrackBegin(CViewTracker&) { return true; }
    virtual bool TrackStep(CViewTracker&, bool /*moved*/, bool /*modifiersChanged*/) { return true; }
    virtual bool TrackKey(CViewTracker&, CKeyboardMessage&) { return true; }
    virtual bool TrackButtonDown(CViewTracker&, const CMouseEvent&) { return true; }
    virtual bool TrackIdle(CViewTracker&, double /*time*/) { return true; }
    virtual void TrackEnd(CViewTracker&, bool /*cancelled*/) {}
    virtual void TrackFinish(CViewTracker&) {}

    // After the window has been shown: here and in every subview.
    virtual void WindowShown();

protected:
    // A context gives none: it is its own.
    CView(CMessenger* supervisor, CContext* context, const ViewPlacement& placement);

    // The view draws into the context's port from now on.
    void SetContext(CContext* context);
    // What holds for everything in the parent now holds for this view, too. Without a parent nothing does.
    void AdoptParentState(const CView* parent);

    // Without telling them.
    void MarkSubviewsHidden();
    // To nothing: no state, no size, no target.
    virtual void ResetView();
    // Brings the messenger in line: what isn't visible and enabled can't be the target.
    void UpdateMessengerState();

    // ---- geometry ----

    // The frame's edges have moved so far; the position is the new one already.
    virtual void FrameChanged(const CRectD& delta);
    virtual void FollowParent(const CRectD& delta);  // the edges of the parent's layout rectangle moved
    void LayoutRectChanged(const CRectD& old);       // the subviews follow it
    virtual void UpdateImageRect();  // brings image and layout rectangle in line with the bounds
    virtual void SetWorldScale(float oldScale, float newScale);

    // ---- the keyboard ----

    // In the subview of that index and those behind it, or in those before it, nearest first.
    CView* FindTabStopAfter(size_t index) const;
    CView* FindTabStopBefore(size_t index) const;

    // ---- drawing ----

    // Views are invalidated while they change and while they go, when it is too late for a failure. Without
    // the memory to reckon with the area, the whole window is drawn anew.
    void InvalidateArea(const std::function<CBRVRegion()>& getArea) noexcept;

    virtual void DrawSubviews(const CViewRegion& request);
    virtual void DrawContent(const CViewRegion& request);
    // What a view looks like. The base fills it with the background brush. A view with kView_DrawParts draws
    // its content area and what is around it in two steps.
    virtual void Draw(const CViewRegion& request);
    virtual void DrawContentArea(const CViewRegion& request);
    virtual void DrawFrameArea(const CViewRegion& request);

    // ---- hooks, each called after the change ----

    virtual void Initialize() {}
    virtual void Shown() {}
    virtual void Hidden() {}
    virtual void Enabled() {}
    virtual void Disabled() {}
    virtual void Activated() {}
    virtual void Deactivated() {}
    virtual void ModeChanged() {}

    virtual void WillScroll(double /*dx*/, double /*dy*/) {}
    virtual bool MoveForScroll(double /*dx*/, double /*dy*/) { return false; }  // true: draw the whole bounds
    virtual void AdjustScrollRegion(CBRVRegion&) {}
    virtual void ScrollChanged(const CPointD& /*delta*/) {}
    virtual void DidScroll(double /*dx*/, double /*dy*/) {}

    // ---- the pointer ----

    virtual void MouseEnter(const CEventRecord&) {}
    virtual void MouseHover(const CEventRecord& event);
    virtual void MouseMoved(const CEventRecord&) {}
    virtual void MouseExit() {}
    virtual void UpdateCursor(const CEventRecord& event);
    virtual void ShowTip(const CEventRecord& event);
    void UpdateHelpText();

    virtual void PrimaryMouseDown(const CMouseEvent&) {}
    virtual void ContextMouseDown(const CMouseEvent&) {}
    virtual void TertiaryMouseDown(const CMouseEvent&) {}
    virtual void BackwardMouseDown(const CMouseEvent&) {}
    virtual void ForwardMouseDown(const CMouseEvent&) {}
    virtual void PrimaryMouseUp(const CMouseEvent&) {}
    virtual void ContextMouseUp(const CMouseEvent&) {}
    virtual void TertiaryMouseUp(const CMouseEvent&) {}
    virtual void BackwardMouseUp(const CMouseEvent&) {}
    virtual void ForwardMouseUp(const CMouseEvent&) {}
    // The second click in a row, and further ones. False lets it count as a simple one.
    virtual bool PrimaryMultiClick(const CMouseEvent&, uint32_t /*count*/) { return false; }
    virtual bool ContextMultiClick(const CMouseEvent&, uint32_t /*count*/) { return false; }
    virtual bool TertiaryMultiClick(const CMouseEvent&, uint32_t /*count*/) { return false; }
    virtual bool BackwardMultiClick(const CMouseEvent&, uint32_t /*count*/) { return false; }
    virtual bool ForwardMultiClick(const CMouseEvent&, uint32_t /*count*/) { return false; }

    virtual bool WheelHook(const CEventRecord&, int32_t /*axis*/, int32_t /*amount*/) { return false; }
    virtual bool WheelQuery(const CEventRecord&) { return false; }

private:
    friend class CPane;     // takes itself out of its parent when it is destroyed
    friend class CTracker;  // draws a view in its place while it follows the pointer

    enum State : uint32_t {
        kShown = 1,
        kShownInParent = 2,
        kEnabledSelf = 4,
        kEnabledInParent = 8,
        kActiveWindow = 16,
        kInitialised = 32,
        kTagged = 64,
    };

    bool Has(State state) const { return m_state & state; }
    void SetState(State state, bool on);

    // The view is being destroyed: nothing that the pointer has to do with it remains.
    void LetGoOfPointer();

    void BroadcastWillScroll(double dx, double dy);
    bool OfferToSubviews(double dx, double dy);
    void MoveContent(double dx, double dy);
    void ScrollPixels(double dx, double dy, bool useCurrentPortState);

    void DrawAtOnce(const CBRVRegion& region, bool withSubviews);
    void DrawInParts(const CViewRegion& request);
    void DrawBuffered(const CViewRegion& request);
    void DrawInto(CSystemPort& port, const CBRVRegion& region);

    void RouteButton(const CMouseEvent& event, void (CPane::*toSubview)(const CMouseEvent&),
                     void (CView::*here)(const CMouseEvent&));
    void DispatchMouseDown(const CMouseEvent& event);
    void DispatchMouseUp(const CMouseEvent& event);
    bool TakeTargetForClick();
    bool HandleMultiClick(const CMouseEvent& event, uint32_t count);

    CContext* m_context;
    CSystemPort* m_port;
    CPointD m_position;
    CRectD m_bounds;
    CRectD m_image;
    CRectD m_layout;
    std::vector<CPane*> m_subviews;  // owned
    uint32_t m_state = 0;
    uint32_t m_options;
    uint32_t m_binding;
    Mode m_mode = Mode::None;
    std::vector<std::unique_ptr<CTip>> m_tips;  // the newest last
    std::unique_ptr<CBrush> m_brushes[2];       // for the disabled and the enabled state
    std::unique_ptr<CPen> m_pens[2];
};

}  // namespace Velmar
