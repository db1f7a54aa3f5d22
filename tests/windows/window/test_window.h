/*
 * Gives window tests a pane that writes down its input and a window that can be driven by hand. A
 * test places a CTestWindow with PlaceWindow, puts a CNotingPane into it and passes native
 * messages to Send. They run through the window procedure to the pane, whose overrides add to a
 * text log that the test compares and empties with TakeLog. Painting waits in the queue until Pump
 * is called.
 */
#pragma once

#include "foundation/error/service.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "windows/pane/pane.h"
#include "windows/window/window.h"

#include <memory>
#include <string>

namespace Velmar {

// A pane that notes what the user does to it.
class CNotingPane : public CPane {
public:
    CNotingPane(CView& parent, const CRectD& frame, uint32_t options = kView_NoOptions)
        : CPane(parent, ViewPlacement{.frame = frame, .options = options})
    {
    }

    // Hands out the text and leaves the log empty, so each check sees just what came since the
    // last one.
    std::string TakeLog() { return std::exchange(*log, {}); }

    // Outlives the pane.
    const std::shared_ptr<std::string> log = std::make_shared<std::string>();
    CBrush brush{kColour_White};

private:
    // Fractions are cut off, and a space ends the entry: "down " at (5, 20) becomes "down 5,20 ".
    void Note(const char* what, const CPointD& position)
    {
        *log += what + std::to_string(static_cast<int>(position.x)) + "," +
                std::to_string(static_cast<int>(position.y)) + " ";
    }

    void Draw(const CViewRegion& request) override { request.port.DrawRegion(request.region, &brush); }
    void PrimaryMouseDown(const CMouseEvent& event) override { Note("down ", event.position); }
    void PrimaryMouseUp(const CMouseEvent& event) override { Note("up ", event.position); }
    void ContextMouseDown(const CMouseEvent& event) override { Note("context ", event.position); }
    bool HandleWheel(const CEventRecord& event, int32_t axis, int32_t amount) override
    {
        // Axis and amount take the places of x and y. The modifiers follow without a space after
        // them, as in "wheel 2,-3 0", so take the log after each turn of the wheel.
        Note("wheel ", {static_cast<double>(axis), static_cast<double>(amount)});
        *log += std::to_string(event.modifiers);
        return true;
    }
    bool HandleKey(CKeyboardMessage& message) override
    {
        // Only 'k' is used up here. Other keys take the usual way through CPane and leave no
        // entry.
        if (!message.IsCharOf('k'))
            return CPane::HandleKey(message);
        *log += "key ";
        return true;
    }
};

class CTestWindow : public CWindow {
public:
    explicit CTestWindow(const WindowPlacement& placement = {}, CExecutable* supervisor = nullptr)
        : CWindow(supervisor, placement)
    {
    }

    void Pump()
    {
        // Takes messages for every window of this thread, not just this one, and returns when none
        // is left, which includes pending WM_PAINT. There is no TranslateMessage, so key messages
        // don't produce characters.
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
            DispatchMessageW(&message);
    }

    LRESULT HandleMessage(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // Not every system keeps this state.
        return message == WM_QUERYUISTATE ? hiddenCues : CWindow::HandleMessage(message, wParam, lParam);
    }

    LRESULT Send(UINT message, WPARAM wParam = 0, LPARAM lParam = 0)
    {
        return SendMessageW(GetHWND(), message, wParam, lParam);
    }

    // The answer to WM_QUERYUISTATE. Zero means that no focus frames or underlines are hidden.
    LRESULT hiddenCues = 0;
};

// The rectangle is that of the contents in screen coordinates. The frame and the title bar lie
// outside it.
inline WindowPlacement PlaceWindow(uint32_t type, uint32_t features, const CRectD& contents)
{
    WindowPlacement placement;
    placement.type = type;
    placement.features = features;
    placement.state = CWindowState(kWinState_Normal, contents);
    return placement;
}

}  // namespace Velmar
