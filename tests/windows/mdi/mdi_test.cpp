#include "windows/mdi/mdi_frame.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/ident/identifiers.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "layout/build/layout_generator.h"
#include "standin/host/screens.h"
#include "windows/mdi/mdi_pane.h"
#include "windows/popup/window_kinds.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(MDI, DocumentsLieInThePaneOfTheirFrame)
{
    CProcess process;
    const auto built = CreateWindowFromLayout(
        "CMDIFrame(window_can_size: true) {"
        "    CMDIPane(view_id: 'Velmar/MDIFrame/MDIPane', width: 300, height: 200); }");
    auto& frame = dynamic_cast<CMDIFrame&>(*built);
    frame.Show();
    CMDIPane* pane = frame.GetMDIPane();
    ASSERT_NE(pane, nullptr);
    const HWND client = pane->GetClientWindow();
    EXPECT_EQ(frame.GetMDIClient(), client);
    EXPECT_TRUE(IsWindowVisible(client));

    {
        CDocumentWindow document(&frame, {.features = kWin_CanClose | kWin_CanMove | kWin_CanZoom});
        document.Create();
        EXPECT_EQ(document.GetType(), kWin_MDIDocument);
        EXPECT_EQ(GetParent(document.GetHWND()), client);

        document.Show();
        document.Maximize();
        CRectI room = {};
        GetClientRect(client, &room);
        MapWindowPoints(client, nullptr, reinterpret_cast<POINT*>(&room), 2);
        EXPECT_EQ(document.GetContentScreenRect(), ToDoubleRect(room)) << "the document fills the pane";
    }
    pane->SetFrame({10, 10, 110, 60});
    RECT rect;
    GetClientRect(client, &rect);
    EXPECT_EQ(rect.right, 100);
    StandIn::MoveToScreenOfScale(frame.GetHWND(), 1.5);
    GetClientRect(client, &rect);
    EXPECT_EQ(rect.right, 150);
    StandIn::MoveToScreenOfScale(frame.GetHWND(), 1);
    pane->Disable();
    EXPECT_FALSE(IsWindowEnabled(client));
    pane->Hide();
    EXPECT_FALSE(IsWindowVisible(client));
    frame.Close();
    EXPECT_FALSE(IsWindow(client));
}

TEST(MDI, TheDocumentAreaMayHaveAClassOfItsOwn)
{
    struct COwnArea : CMDIPane {
        using CMDIPane::CMDIPane;
        std::string log;

        bool HandleClientCommand(uint16_t, uint16_t code) override
        {
            log += "command " + std::to_string(code) + " ";
            return true;
        }
        LRESULT HandleClientMessage(const MSG& message) override
        {
            if (message.message != WM_LBUTTONDBLCLK)
                return CMDIPane::HandleClientMessage(message);
            log += "new document ";
            return 0;
        }
    };
    CProcess process;
    CMDIFrame frame(&process, {.features = kWin_CanSize, .state = CWindowState(0, {50, 50, 450, 350})});
    frame.Create();
    auto& area = MakePane<COwnArea>(frame, ViewPlacement{.frame = {0, 0, 400, 300}, .id = kMDIFrame_MDIPane});
    const HWND client = area.GetClientWindow();
    SendMessageW(client, WM_LBUTTONDBLCLK, MK_LBUTTON, MAKELPARAM(200, 200));
    SendMessageW(frame.GetHWND(), WM_COMMAND, MAKEWPARAM(0, 7), reinterpret_cast<LPARAM>(client));
    EXPECT_EQ(area.log, "new document command 7 ");
}
