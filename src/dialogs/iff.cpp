#include "dialogs/runner.h"
#include "formats/iff/globals.h"

namespace Project {

bool RunAIFFFormatDialog(AIFFGlobals&)
{
    return RunFormatDialog();
}

}  // namespace Project
