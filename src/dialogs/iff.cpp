#include "dialogs/runner.h"
#include "formats/iff/globals.h"

namespace Project {

namespace {

const Velmar::CObjID kPlatformGroup = Velmar::RegisterItemId("IFFFormat/PlatformGroup");
const Velmar::CObjID kAmiga = Velmar::RegisterItemId("IFFFormat/Amiga");
const Velmar::CObjID kMaya = Velmar::RegisterItemId("IFFFormat/Maya");

}  // namespace

class PDialogAIFF : public PDialog {
public:
    explicit PDialogAIFF(Velmar::CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/AIFF/DialogName/Name=IFF Options")
    {
        bool& isTiled = aiffGlobals->isTiled;
        EditRadio(kPlatformGroup, isTiled, isTiled, {{kAmiga, false}, {kMaya, true}});
    }

protected:
    void Initialize() override
    {
        PDialog::Initialize();
        EnableControl(kAmiga, AIFFCanWritePlanes(*aiffGlobals));
        EnableControl(kMaya, AIFFCanWriteTiles(*aiffGlobals));
    }
};

bool RunAIFFFormatDialog(AIFFGlobals&)
{
    return RunFormatDialog(DialogFrom<PDialogAIFF>("aiff.ulm"));
}

}  // namespace Project
