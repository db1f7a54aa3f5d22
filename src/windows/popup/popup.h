#pragma once
// A small window that opens beside the view that it belongs to: drop-down lists, sliders of number fields. It
// closes when the user clicks elsewhere, presses Enter or Escape, or turns to another application; its owner
// then gets the command kMessage_PopupClosed.
//
// Popups may open others. The open ones form a chain in which newer ones close before older ones.

#include "windows/window/window.h"

namespace Velmar {

class CPopup : public CWindow {
public:
    // From a layout text: nobody owns it. The placement's type is ignored.
    CPopup(CExecutable* supervisor, WindowPlacement placement);
    // Its messages go to the owner, which must outlive it.
    CPopup(CView& owner, uint32_t features, CObjID id = {});
    ~CPopup() override;

    // Opens with the point (in pixels of the screen) at the fractions ax and ay of the popup: (0, 0) is its
    // top left corner, (1, 0) the top right one. Where the screen has no room for it below its owner it opens
    // above. Does nothing when it is open.
    void Place(const CPointD& anchor, double ax, double ay);
    // Follows the press that has opened the popup, so that the user can drag into it and release there. The
    // event's position is the screen's.
    void Open(const CMouseEvent& event);
    void Popup(const CPointD& anchor, double ax, double ay, const CMouseEvent& event);

    // Tags of the tracks in the popup.
    enum TrackTag : uint32_t { kTrack_Click = 0, kTrack_Opening = 1 };
    // The press that has opened a popup means something in it only when it goes on as a drag.
    static bool IsOpeningClick(const CViewTracker& tracker);

    // ---- all that are open ----

    static bool AnyOpen();
    static size_t CountOpen();
    static CPopup* GetLast();
    static bool IsOwnerOfOpenPopup(const CView* view);

    // Each closes the newest first and answers whether there was one.
    static bool CloseAll();
    static bool CloseNewerThan(const CPopup* popup);  // all when it isn't open
    static bool CloseFrom(const CPopup& popup);       // also that one
    static bool CloseHidden();
    static void StopAll();
    // Those that a view has opened, once they are done with what they do: whoever hears of a choice in one
    // may hide or disable its owner.
    static void StopOf(const CView& owner);
    // Hidden ones stay open. Both answer whether there was one to hide or to show.
    static bool HideAll();
    static bool ShowAll();

    // Sees every message before its window does. False swallows it.
    static bool OfferMessage(const MSG& message);
    // A button went down in a window, at a point of the screen.
    static bool HandleClickOutside(CWindow* window, const CPointD& point);

    bool HandleKey(CKeyboardMessage& message) override;

protected:
    // False closes the popup by a click outside and swallows that.
    virtual bool KeepsOpenOnClick(const CPointD& /*screenPoint*/) { return true; }
    // Follows the press that has opened the popup.
    virtual CView* GetTrackingView(const CMouseEvent& /*event*/) { return this; }
    virtual CPointD GetPopupSize() { return {100, 100}; }

    void PrimaryMouseDown(const CMouseEvent& event) override;
    void OpenAndSelect() override;
    void EnterHook() override;
    void LeaveHook() override;

private:
    CPointD GetCorner(const CPointD& anchor, double ax, double ay);

    CView* m_owner = nullptr;
};

}  // namespace Velmar
