#pragma once
// What a window deals with that is built above it: menus, buttons and native controls implement these.

#include "drawing/port/system_port.h"

#include <cstdint>
#include <memory>

namespace Velmar {

class CPane;
class CWindow;

class CWindowMenuBar {
public:
    virtual ~CWindowMenuBar() = default;

    virtual HMENU GetMenuHandle() const = 0;
    virtual void SetWindow(CWindow* window) = 0;  // null when the window lets go of it
    virtual void UpdateItems() = 0;
    // The system reports a command by a number of its own. False when no item has it.
    virtual bool DispatchNativeCommand(uint32_t number) = 0;
};

// An item of a menu that draws itself. The system keeps its address as the item's data.
class COwnerDrawnItem {
public:
    virtual CPointD Measure(CSystemPort& port) = 0;
    virtual void DrawItem(CSystemPort& port, const CRectD& rect, uint32_t state) = 0;  // ODS_ bits

protected:
    ~COwnerDrawnItem() = default;
};

// A push button that Enter or Escape may press.
class CRoleButton {
public:
    virtual CPane& GetButtonPane() = 0;
    virtual bool IsDefaultButton() const = 0;
    virtual bool IsCancelButton() const = 0;
    virtual void SetDefaultButton(bool isDefault) = 0;
    virtual void SetCancelButton(bool isCancel) = 0;
    virtual void SetDefaultLook(bool looksDefault) = 0;
    virtual bool Press() = 0;  // false when it can't be pressed now

protected:
    ~CRoleButton() = default;
};

// In between, the space bar presses no buttons: something under the pointer needs it. Pairs may nest.
void SuppressButtonSpaceKey();
void ResumeButtonSpaceKey();

// The pane around a control of the system's own. Its native window bears one of the framework's kind codes.
class CNativeControl {
public:
    // Null when the window is none of the framework's controls.
    static CNativeControl* FromHandle(HWND window);
    void Attach(HWND window);
    static void Detach(HWND window);

    virtual CPane& GetControlPane() = 0;
    virtual HBRUSH GetControlBrush(HDC /*dc*/) { return nullptr; }  // null leaves the colours to the system
    virtual bool DrawItem(const DRAWITEMSTRUCT&) { return false; }
    virtual bool HandleNotification(uint16_t /*code*/) { return false; }
    virtual bool HandleScroll(uint16_t /*code*/, int32_t /*position*/) { return false; }

protected:
    ~CNativeControl() = default;
};

// The grip in the corner of a window that can be resized. The window owns it.
CPane& MakeSizeBox(CWindow& window, const CRectD& frame);

// A window's registration as a place where things can be dropped. It ends with the object.
class CDropRegistration {
public:
    virtual ~CDropRegistration() = default;
};
std::unique_ptr<CDropRegistration> RegisterDropTarget(CWindow& window);

}  // namespace Velmar
