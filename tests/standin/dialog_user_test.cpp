/*
 * Lets a DialogUser answer two message boxes in turn. MessageBoxW blocks, so the callback has to
 * act while it waits.
 */
#include "standin/host/dialog_user.h"

#include "tests/support/screen.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace StandIn;

TEST(DialogUserDisplay, ActsOnOneDialogAfterAnother)
{
    std::vector<std::wstring> titles;
    Picture picture;
    DialogUser user([&](HWND dialog) {
        titles.push_back(GetTitle(dialog));
        picture = TakePicture(dialog);
        PressKey(VK_RETURN);
    });
    EXPECT_EQ(MessageBoxW(nullptr, L"Go on?", L"First", MB_OKCANCEL), IDOK);
    // Return presses the default button, here the second one, hence Cancel.
    EXPECT_EQ(MessageBoxW(nullptr, L"Go on?", L"Second", MB_OKCANCEL | MB_DEFBUTTON2), IDCANCEL);
    EXPECT_EQ(titles, (std::vector<std::wstring>{L"First", L"Second"}));
    EXPECT_GT(picture.width, 50);
    // Fails if the whole picture has one value, as a blank one would.
    EXPECT_NE(std::ranges::count(picture.samples, picture.samples[0]), std::ssize(picture.samples));
    EXPECT_FALSE(user.HasLeftOpen());
}
