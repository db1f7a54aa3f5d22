#include "windows/mdi/mdi_frame.h"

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
