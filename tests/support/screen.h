#pragma once
// What a person does with the screen, for tests whose suite ends in "Display". The person is a thread of its
// own, because the framework's thread is busy with its dialog.

#include "foundation/base/platform.h"

#include <initializer_list>
#include <string>

// Waits until a window of this title is up and gets the keys; null after ten seconds.
HWND WaitForWindow(const wchar_t* title);
// Waits until a menu is up, and gives its frame.
RECT WaitForMenu();

std::wstring GetTitle(HWND window);
// The text of the first child of a class that has one.
std::wstring GetChildText(HWND window, const wchar_t* className);

// Whether the window gets the keys.
bool HasKeys(HWND window);
// Which of a dialog's controls gets the keys; 0 when none does.
int GetFocusedItem(HWND dialog);

// The pointer moves there, and a button goes down or up (MOUSEEVENTF_LEFTDOWN and its companions).
void MovePointer(POINT position, DWORD button = 0);
// The pointer moves there, and the left button goes down and up.
void ClickAt(POINT position);
// Into the middle of a window.
void Click(HWND window);
// With the keys' own scan codes, as a keyboard does.
void SendKey(WORD virtualKey, bool isDown);
void PressKey(WORD virtualKey);
// A shortcut such as {VK_CONTROL, 'Z'}: all go down, then up, so fast that Wine can't release one in between.
void PressTogether(std::initializer_list<WORD> virtualKeys);
// A click while the key is held.
void ClickWith(WORD virtualKey, POINT position);

// While it exists. A shortcut is safer with PressTogether.
class HeldKey {
public:
    explicit HeldKey(WORD virtualKey);
    ~HeldKey() { SendKey(m_virtualKey, false); }
    HeldKey(const HeldKey&) = delete;
    HeldKey& operator=(const HeldKey&) = delete;

private:
    WORD m_virtualKey;
};

// Into what has the keys, in place of what is selected there.
void TypeText(const std::wstring& text);

// Asks again until the answer is yes; false after five seconds.
template <typename Question>
bool WaitFor(const Question& question)
{
    for (int tries = 0; tries < 500; ++tries, Sleep(10)) {
        if (question())
            return true;
    }
    return false;
}
