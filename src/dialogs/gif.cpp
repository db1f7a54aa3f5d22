#include "dialogs/runner.h"
#include "formats/gif/globals.h"

namespace Project {

namespace {

const Velmar::CObjID kRowOrderGroup = Velmar::RegisterItemId("GifFormat/RowOrderGroup");
const Velmar::CObjID kNormal = Velmar::RegisterItemId("GifFormat/Normal");
const Velmar::CObjID kInterlaced = Velmar::RegisterItemId("GifFormat/Interlaced");

}  // namespace

class PDialogGIF : public PDialog {
public:
    explicit PDialogGIF(Velmar::CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/GIF/DialogName/Name=GIF Options")
    {
        EditRadio(kRowOrderGroup, FileOptionsOf(*gifGlobals).isInterlaced, false,
                  {{kNormal, false}, {kInterlaced, true}});
    }
};

bool GIFRunOptionsDialog(GIFGlobals&)
{
    return RunFormatDialog(DialogFrom<PDialogGIF>("GIF.ulm"));
}

}  // namespace Project
