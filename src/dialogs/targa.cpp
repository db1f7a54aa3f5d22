#include "dialogs/runner.h"
#include "formats/targa/globals.h"

namespace Project {

bool RunTargaFormatDialog(TargaGlobals&)
{
    return RunFormatDialog();
}

}  // namespace Project
