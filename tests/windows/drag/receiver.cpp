// Another program, which takes the texts that are dropped on its window.

#include "support/program.h"
#include "windows/drag/text_drag.h"

using namespace Velmar;

static void Receive()
{
    CProcess process;
    CTestWindow window(PlaceWindow(kWin_Document, kWindowFeatures, {300, 300, 500, 500}));
    window.Create();
    MakePane<CTextTarget>(window, ViewPlacement{.frame = {0, 0, 200, 200}});
    window.SetTitle("Receiver");
    window.Run();
}

static const bool isRole = ProgramRoles().emplace("drop-target", Receive).second;
