#include "controls/buttons/native_button.h"
#include "foundation/run/modality.h"
#include "support/screen.h"
#include "windows/window/dialog.h"
#include "windows/window/test_window.h"

#include <gtest/gtest.h>
#include <thread>

using namespace Velmar;

TEST(WindowRunDisplay, RunsUntilTheUserClosesIt)
{
    CProcess process;
    {
        CTestWindow owner(PlaceWindow(kWin_Document, kWin_CanBullseye, {50, 50, 450, 350}));
        owner.SetTitle("Owner");
        owner.Enter();

        CDialog dialog(&owner, {.features = kWin_CanMove | kWin_CanClose | kWin_CanBullseye,
                                .state = CWindowState(0, CPointD{200, 100}, {-50, -33})});
        dialog.SetTitle("Question");
        dialog.Create();
        const auto log = MakePane<CNotingPane>(dialog, CRectD{0, 0, 200, 100}, kView_TabStop).log;

        std::thread person([&] {
            const HWND window = WaitForWindow(L"Question");
            EXPECT_FALSE(IsWindowEnabled(FindWindowW(nullptr, L"Owner")));
            RECT area;
            GetClientRect(window, &area);
            MapWindowPoints(window, nullptr, reinterpret_cast<POINT*>(&area), 2);
            ClickAt({area.left + 30, area.top + 40});
            PressKey('K');
            keybd_event(VK_CONTROL, 0, 0, 0);
            PressKey(VK_F4);
            keybd_event(VK_CONTROL, 0, KEYEVENTF_KEYUP, 0);
            for (int tries = 0; tries < 500 && IsWindow(window); ++tries)
                Sleep(10);
            EXPECT_FALSE(IsWindow(window));
            PostMessageW(window, WM_CLOSE, 0, 0);
        });
        dialog.Run();
        person.join();
        EXPECT_EQ(*log, "down 30,40 up 30,40 key ");
        EXPECT_EQ(dialog.GetHWND(), nullptr);
        EXPECT_TRUE(IsWindowEnabled(owner.GetHWND()));
        EXPECT_EQ(GetActiveWindow(), owner.GetHWND());
        EXPECT_TRUE(owner.IsActive());
        EXPECT_FALSE(IsModal());
    }
    CService::DestroyAll();
}

TEST(WindowRun, ADocumentOutlivesTheOneThatWasActive)
{
    CProcess process;
    CTestWindow first;
    first.Create();
    first.BringToFront();
    CTestWindow second;
    second.Create();
    first.Close();
    EXPECT_TRUE(IsWindow(second.GetHWND()));
}

TEST(WindowRun, EndsWhenAHandlerDeletesTheDialog)
{
    CProcess process;
    {
        struct Owner : CTestWindow {
            using CTestWindow::CTestWindow;
            bool HandleCommand(CCommandMessage& message) override
            {
                if (message.GetWhat() == 7)
                    dialog = nullptr;
                return true;
            }
            std::unique_ptr<CDialog> dialog;
        } owner(PlaceWindow(kWin_Document, kWin_CanBullseye, {50, 50, 450, 350}));
        owner.Enter();
        owner.dialog = std::make_unique<CDialog>(
            &owner, WindowPlacement{.features = kWin_CanMove | kWin_CanBullseye,
                                    .state = CWindowState(0, CPointD{200, 100}, {-50, -33})});
        owner.dialog->Create();
        auto& button = MakePane<CPushButton>(*owner.dialog, ViewPlacement{.frame = {10, 10, 90, 36}, .id = 7},
                                             CFont(), "Done", PushButtonRole());
        PostMessageW(button.GetControlWindow(), BM_CLICK, 0, 0);
        owner.dialog->Run();
        EXPECT_FALSE(owner.dialog);
        EXPECT_TRUE(IsWindowEnabled(owner.GetHWND()));
        EXPECT_FALSE(IsModal());
    }
    CService::DestroyAll();
}
