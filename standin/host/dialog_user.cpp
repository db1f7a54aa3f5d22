#include "standin/host/dialog_user.h"

#include "standin/host/host.h"

#include <dlgs.h>

namespace StandIn {

namespace {

constexpr DWORD kStep = 10;             // milliseconds
constexpr int kStepsUntilClosed = 500;  // a filter may still compute when its dialog has gone

// The one that gets the keys; none when that is the host's own window or another program's.
HWND FindDialog(HWND hostWindow)
{
    const HWND window = GetForegroundWindow();
    DWORD process = 0;
    GetWindowThreadProcessId(window, &process);
    const bool isDialog = process == GetCurrentProcessId() && window != hostWindow &&
                          IsWindowVisible(window) && IsWindowEnabled(window);
    return isDialog ? window : nullptr;
}

// Answers through the flag, as the list of children goes on while this is true.
BOOL CALLBACK CheckPainted(HWND child, LPARAM isPainted)
{
    const bool isWaiting = IsWindowVisible(child) && GetUpdateRect(child, nullptr, false);
    if (isWaiting)
        *reinterpret_cast<bool*>(isPainted) = false;
    return !isWaiting;
}

bool WaitUntilClosed(HWND window)
{
    for (int step = 0; step < kStepsUntilClosed; ++step) {
        if (!IsWindow(window) || !IsWindowVisible(window))
            return true;
        Sleep(kStep);
    }
    return false;
}

}  // namespace

void AcceptDialog(HWND dialog)
{
    const bool choosesFile = GetDlgItem(dialog, cmb13);
    const BYTE key = choosesFile ? VK_ESCAPE : VK_RETURN;
    keybd_event(key, 0, 0, 0);
    keybd_event(key, 0, KEYEVENTF_KEYUP, 0);
}

void WaitUntilPainted(HWND window)
{
    bool isPainted = false;
    while (IsWindow(window) && !isPainted) {
        SendMessageW(window, WM_NULL, 0, 0);  // comes back when its thread is free
        Sleep(kStep);
        isPainted = !GetUpdateRect(window, nullptr, false);
        EnumChildWindows(window, CheckPainted, reinterpret_cast<LPARAM>(&isPainted));
    }
    SendMessageW(window, WM_NULL, 0, 0);  // what doesn't wait any more may be on its way
}

DialogUser::DialogUser(std::function<void(HWND dialog)> act)
    : m_act(std::move(act))
    , m_hostWindow(static_cast<HWND>(ThePlatformData()->window))
    , m_thread([this] { Attend(); })
{
}

DialogUser::~DialogUser()
{
    m_isDone = true;
    m_thread.join();
}

void DialogUser::Attend()
{
    for (; !m_isDone; Sleep(kStep)) {
        const HWND dialog = FindDialog(m_hostWindow);
        if (!dialog)
            continue;
        WaitUntilPainted(dialog);
        ++m_dialogCount;
        m_act(dialog);
        while (!WaitUntilClosed(dialog)) {
            m_hasLeftOpen = true;
            const HWND front = FindDialog(m_hostWindow);  // an alert that has come up over it goes first
            PostMessageW(front ? front : dialog, WM_CLOSE, 0, 0);
        }
    }
}

Picture TakePicture(HWND window)
{
    RECT bounds;
    GetWindowRect(window, &bounds);
    const int32_t width = bounds.right - bounds.left;
    const int32_t height = bounds.bottom - bounds.top;
    BITMAPINFO format = {};
    format.bmiHeader.biSize = sizeof(BITMAPINFOHEADER);
    format.bmiHeader.biWidth = width;
    format.bmiHeader.biHeight = -height;  // from the top
    format.bmiHeader.biPlanes = 1;
    format.bmiHeader.biBitCount = 32;
    const HDC screen = GetDC(nullptr);
    const HDC memory = CreateCompatibleDC(screen);
    void* bits = nullptr;
    const HBITMAP bitmap = CreateDIBSection(screen, &format, DIB_RGB_COLORS, &bits, nullptr, 0);
    const HGDIOBJ before = SelectObject(memory, bitmap);
    BitBlt(memory, 0, 0, width, height, screen, bounds.left, bounds.top, SRCCOPY);
    GdiFlush();

    Picture picture(width, height, 3);
    const auto* source = static_cast<const uint8_t*>(bits);
    uint8_t* target = picture.Row(0);
    for (int32_t i = 0; i < width * height; ++i, source += 4, target += 3) {
        target[0] = source[2];
        target[1] = source[1];
        target[2] = source[0];
    }
    SelectObject(memory, before);
    DeleteObject(bitmap);
    DeleteDC(memory);
    ReleaseDC(nullptr, screen);
    return picture;
}

Picture TakeFinishedPicture(HWND window)
{
    Picture picture = TakePicture(window);
    for (int tries = 0; tries < 50; ++tries) {
        for (int turn = 0; turn < 10; ++turn) {
            Sleep(kStep);
            SendMessageW(window, WM_NULL, 0, 0);  // on a busy machine its thread may have had no turn
        }
        Picture next = TakePicture(window);
        if (next == picture)
            break;
        picture = std::move(next);
    }
    return picture;
}

}  // namespace StandIn
