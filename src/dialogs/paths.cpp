#include "dialogs/runner.h"
#include "formats/paths/globals.h"

namespace Project {

bool RunPathsExportDialog()
{
    return RunExportDialog();
}

}  // namespace Project
