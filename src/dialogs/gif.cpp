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
    PDialogGIF(Velmar::CExecutable& plugin, GIFGlobals& globals)
        : PDialog(plugin, "$$$/TarvikPlugin/GIF/DialogName/Name=GIF Options")
    {
        EditRadio(kRowOrderGroup, EditRecord(FileOptionsOf(globals)).isInterlaced,
                  {{kNormal, false}, {kInterlaced, true}});
    }
};

ResultCode GIFRunOptionsDialog(GIFGlobals& globals)
{
    return RunFormatDialog(DialogFrom<PDialogGIF>("GIF.ulm", globals));
}

}  // namespace Project
