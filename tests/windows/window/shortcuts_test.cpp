// Keys that an application wants before its windows get them.

#include "controls/menu/menu_bar.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/run/message.h"
#include "foundation/run/process.h"
#include "layout/build/layout_generator.h"
#include "support/held_keys.h"
#include "windows/mdi/mdi_frame.h"
#include "windows/mdi/mdi_pane.h"
#include "windows/popup/window_kinds.h"

#include <gtest/gtest.h>

using namespace Velmar;

namespace {

// Types with Control held, as far as this thread can see.
void TypeWithControl(CProcess& process, HWND window, WORD key)
{
    // The object stays in scope until the loop below has run dry, so Control still counts as held
    // when the queued key is looked up.
    const HeldKeys control = {VK_CONTROL};
    // Posted rather than sent: shortcuts are translated from messages taken out of the queue, and
    // a sent message would go straight to the window procedure.
    PostMessageW(window, WM_KEYDOWN, key, 1);
    while (process.RunEventStep(CProcess::kStep_DontWait)) {
    }
}

class CEditorProcess : public CProcess {
public:
    CEditorProcess()
    {
        // With FVIRTKEY the 'K' is a virtual key code, so it matches the WM_KEYDOWN that
        // TypeWithControl posts. The command must fit into the 16 bits of a WORD.
        ACCEL key = {FVIRTKEY | FCONTROL, 'K', static_cast<WORD>(kCommand_Copy)};
        m_shortcuts = CreateAcceleratorTableW(&key, 1);
    }
    ~CEditorProcess() override { DestroyAcceleratorTable(m_shortcuts); }

    HWND GetMdiClient() const override { return frame ? frame->GetMDIClient() : nullptr; }
    HACCEL GetAccelerators(HWND& window) const override
    {
        // The command goes to the frame whichever document has the key, so the test sets frame
        // before it types.
        window = frame->GetHWND();
        return m_shortcuts;
    }
    bool HandleCommand(CCommandMessage& message) override
    {
        command = message.GetWhat();
        return true;
    }

    // Borrowed. It is null until the test has built its frame, and is cleared again before that
    // frame goes.
    CMDIFrame* frame = nullptr;
    CObjID command;

private:
    HACCEL m_shortcuts;
};

}  // namespace

TEST(Shortcuts, ReachDocumentsAndCommands)
{
    CEditorProcess process;
    const auto built = CreateWindowFromLayout(
        "CMDIFrame(window_can_size: true) {"
        "    CMDIPane(view_id: 'Velmar/MDIFrame/MDIPane', width: 300, height: 200); }");
    auto& frame = dynamic_cast<CMDIFrame&>(*built);
    frame.Show();
    process.frame = &frame;
    // Asks the MDI client itself, so the checks rest on the system's idea of the active document.
    const auto activeDocument = [&] {
        return reinterpret_cast<HWND>(SendMessageW(frame.GetMDIClient(), WM_MDIGETACTIVE, 0, 0));
    };
    CDocumentWindow first(&frame, {.features = kWin_CanClose});
    first.Create();
    first.Show();
    CDocumentWindow second(&frame, {.features = kWin_CanClose});
    second.Create();
    second.Show();
    ASSERT_EQ(activeDocument(), second.GetHWND());
    // Control+F6 is the system's key for the next MDI document. With two of them it leads from the
    // second to the first.
    TypeWithControl(process, second.GetHWND(), VK_F6);
    EXPECT_EQ(activeDocument(), first.GetHWND());
    first.Enter();
    // Control+F4 closes the active document, but here that ends in a request to stop: the object
    // lives on the stack and nothing deletes it.
    TypeWithControl(process, first.GetHWND(), VK_F4);
    EXPECT_TRUE(first.IsStopRequested()) << "it closes when its loop goes on";

    CMenuBar bar;
    bar.Add("&Edit", kMenu_Edit)
        .Add<CCommandItem>("Copy", kCommand_Copy, CKeyCommand(), kMenuItem_DefaultEnabled);
    frame.SetMenuBar(&bar);
    // The key is typed into a document, yet the command arrives at the process with the ID from
    // the accelerator table.
    TypeWithControl(process, second.GetHWND(), 'K');
    EXPECT_EQ(process.command, kCommand_Copy);
    // The process is declared first and so outlives the frame. Without this, GetMdiClient could
    // still reach for a destroyed one.
    process.frame = nullptr;
}
