#pragma once
// Somebody in front of the dialogs that a plug-in shows. The host's thread is busy with the dialog meanwhile,
// so this is a thread of its own:
//
//     DialogUser user([](HWND dialog) { WritePicture("dialog.png", TakePicture(dialog)); PressKey(VK_RETURN);
//     }); filter.Run(document, {.playInfo = kPlay_ShowDialog});

#include "foundation/base/platform.h"

#include "standin/host/picture.h"

#include <atomic>
#include <functional>
#include <thread>

namespace StandIn {

class DialogUser {
public:
    // Acts on every dialog that comes up, message boxes included, when it is painted and gets the keys. What
    // is still open some seconds later is closed, so that the host goes on.
    explicit DialogUser(std::function<void(HWND dialog)> act);
    ~DialogUser();
    DialogUser(const DialogUser&) = delete;
    DialogUser& operator=(const DialogUser&) = delete;

    int DialogCount() const { return m_dialogCount; }
    // Whether one had to be closed, because the user had left it open.
    bool HasLeftOpen() const { return m_hasLeftOpen; }

private:
    void Attend();

    std::function<void(HWND dialog)> m_act;
    HWND m_hostWindow;  // made by the host's thread, as it goes with the thread that made it
    std::atomic<bool> m_isDone = false;
    std::atomic<int> m_dialogCount = 0;
    std::atomic<bool> m_hasLeftOpen = false;
    std::thread m_thread;  // the last member, as it uses the others
};

// With Enter, as it is. Where a file is to be chosen, it's cancelled.
void AcceptDialog(HWND dialog);

// Until the window, with all that is in it, has nothing left to draw.
void WaitUntilPainted(HWND window);

// The window with its frame, as the screen shows it.
Picture TakePicture(HWND window);
// When nothing changes any more: previews go on painting after the rest, and the screen follows later.
Picture TakeFinishedPicture(HWND window);

}  // namespace StandIn
