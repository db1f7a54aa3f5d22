#include "dialogs/runner.h"
#include "formats/png/globals.h"

namespace Project {

namespace {

const Velmar::CObjID kInterlaceGroup = Velmar::RegisterItemId("PngFormat/InterlaceGroup");
const Velmar::CObjID kNone = Velmar::RegisterItemId("PngFormat/None");
const Velmar::CObjID kInterlaced = Velmar::RegisterItemId("PngFormat/Interlaced");

const Velmar::CObjID kEffortGroup = Velmar::RegisterItemId("PngFormat/EffortGroup");
const Velmar::CObjID kFastest = Velmar::RegisterItemId("PngFormat/Fastest");
const Velmar::CObjID kSmallest = Velmar::RegisterItemId("PngFormat/Smallest");

}  // namespace

class PDialogPNG : public PDialog {
public:
    PDialogPNG(Velmar::CExecutable& plugin, PNGGlobals& globals)
        : PDialog(plugin, "$$$/TarvikPlugin/PNG/DialogName/Name=PNG Options")
    {
        PNGOptions& options = OptionsOf(globals);
        EditRecord(options, {.filterChoice = options.filterChoice});
        EditRadio(kInterlaceGroup, options.isInterlaced, {{kNone, false}, {kInterlaced, true}});
        std::vector<RadioValue> efforts = {{kFastest, 0}, {kSmallest, 9}};
        // A script may have asked for a level in between, which stays until the user chooses.
        if (options.compressionLevel > 0)
            efforts.push_back({kSmallest, static_cast<double>(options.compressionLevel)});
        EditRadio(kEffortGroup, options.compressionLevel, std::move(efforts));
    }
};

ResultCode RunPNGFormatDialog(PNGGlobals& globals)
{
    return RunFormatDialog(DialogFrom<PDialogPNG>("PNG.ulm", globals));
}

}  // namespace Project
