#include "dialogs/runner.h"
#include "formats/png/globals.h"

namespace Project {

bool RunPNGFormatDialog(PNGGlobals&)
{
    return RunFormatDialog();
}

}  // namespace Project
