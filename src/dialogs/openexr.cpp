#include "formats/openexr/plugin.h"

#include "dialogs/runner.h"

namespace Project {

bool RunOpenEXRFormatDialog(OpenEXRGlobals&, OpenEXRTask task)
{
    if (auto* format = dynamic_cast<PFormatOpenEXR*>(Velmar::CLumenoFormat::Current()))
        format->ResetPreferences(task);
    return RunFormatDialog();
}

}  // namespace Project
