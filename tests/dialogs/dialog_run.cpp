/*
 * Helps tests to run a filter while a simulated user works in its dialog. RunWithDialog sets up
 * the user and runs the filter; the user's actions find controls with FindControl, fill them with
 * EnterText and wait for a picture with WaitUntilShown. Failed expectations are reported here, but
 * the helpers still return.
 */
#include "tests/dialogs/dialog_run.h"

#include <gtest/gtest.h>

#include <cstring>

using namespace StandIn;

namespace {

struct Search {
    std::wstring className;
    const wchar_t* text;
    int index;
    HWND found = nullptr;
};

BOOL CALLBACK CheckChild(HWND child, LPARAM parameter)
{
    auto& search = *reinterpret_cast<Search*>(parameter);
    wchar_t name[100] = {};
    GetClassNameW(child, name, std::size(name));
    const bool fits = IsWindowVisible(child) && search.className == name &&
                      (!search.text || GetTitle(child) == search.text);
    // The index counts down only for children that fit, so 1 finds the second of them.
    if (fits && search.index-- == 0)
        search.found = child;
    // Returning FALSE ends the enumeration, which keeps the first find.
    return !search.found;
}

bool HasAt(const Picture& screen, const Picture& part, int32_t x, int32_t y)
{
    for (int32_t row = 0; row < part.height; ++row) {
        if (std::memcmp(screen.Row(y + row) + x * screen.PixelBytes(), part.Row(row), part.RowBytes()))
            return false;
    }
    return true;
}

bool Has(const Picture& screen, const Picture& part)
{
    // The bounds keep HasAt within the screen; a part larger than the screen is never compared and
    // counts as not found.
    for (int32_t y = 0; y + part.height <= screen.height; ++y) {
        for (int32_t x = 0; x + part.width <= screen.width; ++x) {
            if (HasAt(screen, part, x, y))
                return true;
        }
    }
    return false;
}

// Where somebody has moved and sized them.
void ForgetLastDialogs()
{
    std::filesystem::remove_all(std::filesystem::path(_wgetenv(L"APPDATA")) / "Tarvik");
}

}  // namespace

HWND FindControl(HWND dialog, const wchar_t* className, const wchar_t* text, int index)
{
    Search search = {className, text, index};
    // This visits nested children too, so controls inside panes are found.
    EnumChildWindows(dialog, CheckChild, reinterpret_cast<LPARAM>(&search));
    EXPECT_TRUE(search.found) << "the dialog has no such control";
    return search.found;
}

void EnterText(HWND field, const std::wstring& text)
{
    if (!HasKeys(field)) {
        Click(field);
        EXPECT_TRUE(WaitFor([&] { return HasKeys(field); }));
    }
    // Selects the whole text, so that typing replaces it.
    SendMessageW(field, EM_SETSEL, 0, -1);
    TypeText(text);
}

FilterOutcome RunWithDialog(Filter& filter, Document& document, std::function<void(HWND dialog)> act,
                            RunOptions options, LastDialogs lastDialogs)
{
    if (lastDialogs == LastDialogs::Forgotten)
        ForgetLastDialogs();
    // The options are a copy, so the caller's stay as they are.
    options.playInfo = kPlay_ShowDialog;
    DialogUser user(std::move(act));
    const FilterOutcome outcome = filter.Run(document, options);
    EXPECT_EQ(user.DialogCount(), 1);
    EXPECT_FALSE(user.HasLeftOpen());
    return outcome;
}

bool WaitUntilShown(HWND dialog, const Picture& picture)
{
    // Gives the dialog about two seconds to paint. The picture must match byte for byte.
    for (int tries = 0; tries < 40; ++tries, Sleep(50)) {
        if (Has(TakePicture(dialog), picture))
            return true;
    }
    return false;
}
