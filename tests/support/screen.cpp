#include "support/screen.h"

#include <iterator>
#include <vector>

// Of the window's thread.
static HWND GetFocusBeside(HWND window)
{
    GUITHREADINFO info = {};
    info.cbSize = sizeof(info);
    GetGUIThreadInfo(GetWindowThreadProcessId(window, nullptr), &info);
    return info.hwndFocus;
}

// A window shows before its thread has got around to the focus, and until then keys are lost.
static HWND WaitForFocusBeside(HWND window)
{
    HWND focus = GetFocusBeside(window);
    for (int tries = 0; tries < 100 && !focus; ++tries) {
        Sleep(10);
        focus = GetFocusBeside(window);
    }
    return focus;
}

HWND WaitForWindow(const wchar_t* title)
{
    for (int tries = 0; tries < 1000; ++tries) {
        HWND window = FindWindowW(nullptr, title);
        if (window && window == GetForegroundWindow()) {
            SendMessageW(window, WM_NULL, 0, 0);  // comes back when the window is ready
            WaitForFocusBeside(window);
            return window;
        }
        Sleep(10);
    }
    return nullptr;
}

RECT WaitForMenu()
{
    HWND menu = nullptr;
    for (int tries = 0; tries < 500 && !IsWindowVisible(menu); ++tries) {
        Sleep(10);
        menu = FindWindowW(L"#32768", nullptr);
    }
    Sleep(100);  // Wine takes the mouse a moment later
    RECT frame = {};
    GetWindowRect(menu, &frame);
    return frame;
}

std::wstring GetTitle(HWND window)
{
    wchar_t text[1000] = {};
    GetWindowTextW(window, text, std::size(text));
    return text;
}

std::wstring GetChildText(HWND window, const wchar_t* className)
{
    HWND child = nullptr;
    while ((child = FindWindowExW(window, child, className, nullptr))) {
        if (const auto text = GetTitle(child); !text.empty())
            return text;
    }
    return {};
}

bool HasKeys(HWND window)
{
    return GetFocusBeside(window) == window;
}

int GetFocusedItem(HWND dialog)
{
    const HWND focus = WaitForFocusBeside(dialog);
    return focus ? GetDlgCtrlID(focus) : 0;
}

void MovePointer(POINT position, DWORD button)
{
    const auto scale = [](int value, int size) { return (value * 65536 + size - 1) / size; };
    INPUT input = {};
    input.type = INPUT_MOUSE;
    input.mi.dx = scale(position.x, GetSystemMetrics(SM_CXSCREEN));
    input.mi.dy = scale(position.y, GetSystemMetrics(SM_CYSCREEN));
    input.mi.dwFlags = MOUSEEVENTF_ABSOLUTE | MOUSEEVENTF_MOVE | button;
    SendInput(1, &input, sizeof(INPUT));
}

void ClickAt(POINT position)
{
    MovePointer(position);
    MovePointer(position, MOUSEEVENTF_LEFTDOWN);
    MovePointer(position, MOUSEEVENTF_LEFTUP);
}

void Click(HWND window)
{
    RECT bounds;
    GetWindowRect(window, &bounds);
    ClickAt({(bounds.left + bounds.right) / 2, (bounds.top + bounds.bottom) / 2});
}

static INPUT MakeKeyInput(WORD virtualKey, bool isDown)
{
    constexpr UINT kExtended = 0xE000;  // of the arrows and their neighbours
    const UINT scanCode = MapVirtualKeyW(virtualKey, MAPVK_VK_TO_VSC_EX);
    INPUT input = {};
    input.type = INPUT_KEYBOARD;
    input.ki.wVk = virtualKey;
    input.ki.wScan = scanCode & 0xFF;
    input.ki.dwFlags = (isDown ? 0 : KEYEVENTF_KEYUP) | (scanCode & kExtended ? KEYEVENTF_EXTENDEDKEY : 0);
    return input;
}

void SendKey(WORD virtualKey, bool isDown)
{
    INPUT input = MakeKeyInput(virtualKey, isDown);
    SendInput(1, &input, sizeof(INPUT));
}

void PressKey(WORD virtualKey)
{
    PressTogether({virtualKey});
}

void PressTogether(std::initializer_list<WORD> virtualKeys)
{
    std::vector<INPUT> inputs;
    for (const WORD key : virtualKeys)
        inputs.push_back(MakeKeyInput(key, true));
    for (const WORD key : virtualKeys)
        inputs.push_back(MakeKeyInput(key, false));
    SendInput(static_cast<UINT>(inputs.size()), inputs.data(), sizeof(INPUT));
}

void ClickWith(WORD virtualKey, POINT position)
{
    MovePointer(position);  // first, as Wine may release the key when the pointer comes to another window
    const HeldKey held(virtualKey);
    ClickAt(position);
}

// Soon after a click, or when the pointer has come to another window, Wine takes over the keys of the real
// keyboard, where this one isn't down. How soon depends on the thread whose window it is.
HeldKey::HeldKey(WORD virtualKey)
    : m_virtualKey(virtualKey)
{
    for (int look = 0; look < 15; ++look) {
        if (GetAsyncKeyState(m_virtualKey) >= 0) {
            SendKey(m_virtualKey, true);
            look = 0;
        }
        SendMessageTimeoutW(GetForegroundWindow(), WM_NULL, 0, 0, SMTO_NORMAL, 1000, nullptr);
        Sleep(10);
    }
}

void TypeText(const std::wstring& text)
{
    for (const wchar_t unit : text) {
        INPUT inputs[2] = {};
        for (auto& input : inputs) {
            input.type = INPUT_KEYBOARD;
            input.ki.wScan = unit;
            input.ki.dwFlags = KEYEVENTF_UNICODE;
        }
        inputs[1].ki.dwFlags |= KEYEVENTF_KEYUP;
        SendInput(std::size(inputs), inputs, sizeof(INPUT));
    }
}
