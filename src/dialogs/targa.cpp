#include "dialogs/runner.h"
#include "formats/targa/globals.h"

namespace Project {

namespace {

const Velmar::CObjID kResolutionGroup = Velmar::RegisterItemId("TargaFormat/ResolutionGroup");
const Velmar::CObjID k16BitsPerPixel = Velmar::RegisterItemId("TargaFormat/16BitsPerPixel");
const Velmar::CObjID k24BitsPerPixel = Velmar::RegisterItemId("TargaFormat/24BitsPerPixel");
const Velmar::CObjID k32BitsPerPixel = Velmar::RegisterItemId("TargaFormat/32BitsPerPixel");
const Velmar::CObjID kCompressRLE = Velmar::RegisterItemId("TargaFormat/CompressRLE");

}  // namespace

class PDialogTarga : public PDialog {
public:
    PDialogTarga(Velmar::CExecutable& plugin, TargaGlobals& globals)
        : PDialog(plugin, "$$$/TarvikPlugin/Targa/DialogName/Name=Targa Options")
    {
        auto& options = EditRecord(OptionsOf<TargaOptions>(*globals.record));
        EditRadio(kResolutionGroup, options.bitsPerPixel,
                  {{k16BitsPerPixel, 16}, {k24BitsPerPixel, 24}, {k32BitsPerPixel, 32}});
        EditCheck(kCompressRLE, options.isRunLength);
    }
};

ResultCode RunTargaFormatDialog(TargaGlobals& globals)
{
    return RunFormatDialog(DialogFrom<PDialogTarga>("Targa.ulm", globals));
}

}  // namespace Project
