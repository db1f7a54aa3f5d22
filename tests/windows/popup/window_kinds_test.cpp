#include "windows/popup/window_kinds.h"

#include "foundation/run/process.h"

#include <gtest/gtest.h>

using namespace Velmar;

TEST(Documents, EndWithTheFirstWindowThatIsClosed)
{
    CProcess process;
    CDocument document(&process);
    const WindowPlacement placement = {.features = kWin_CanClose | kWin_CanBullseye,
                                       .state = CWindowState(0, {50, 50, 250, 150}),
                                       .opensWithParent = true};
    CDocumentWindow picture(&document, placement);
    CDocumentWindow same(&document, placement);
    document.Enter();
    EXPECT_TRUE(same.IsTarget()) << "windows of documents get the keys";
    PostMessageW(picture.GetHWND(), WM_CLOSE, 0, 0);
    document.Run();
    EXPECT_EQ(picture.GetHWND(), nullptr);
    EXPECT_EQ(same.GetHWND(), nullptr);
}
